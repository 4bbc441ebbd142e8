#pragma once

#include <QWidget>

class QComboBox;

/// Chooses one of the template sets that lie below the program's folder.
class DialogWidgetTemplateSetBox final : public QWidget
{
    Q_OBJECT

public:
    explicit DialogWidgetTemplateSetBox(QWidget *parent = nullptr);

    /// The path of the chosen set's file; empty when there is no set.
    [[nodiscard]] QString templateSet() const;
    [[nodiscard]] QString templateSetName() const;
    // A path or a name that no entry has changes nothing.
    void setTemplateSet(const QString &path);
    void setTemplateSetByName(const QString &name);

signals:
    void sigTemplateSetChanged(const QString &path);

private:
    void fillTemplateSets();
    void selectEntry(int index);
    void sltTemplateSetChanges(int index);

    QComboBox *m_pComboBox;
};
