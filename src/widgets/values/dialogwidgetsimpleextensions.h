#pragma once

#include <QDomNode>
#include <QList>
#include <QWidget>

class DialogWidgetXmlEditor;
class QVBoxLayout;

/// Edits the free XML extensions of a model or a node, each in an editor of its own.
class DialogWidgetSimpleExtensions final : public QWidget
{
    Q_OBJECT

public:
    explicit DialogWidgetSimpleExtensions(QWidget *parent = nullptr);
    explicit DialogWidgetSimpleExtensions(const QString &defaultNamespace,
                                          QWidget *parent = nullptr);

    /// For the extensions that the user adds from now on.
    void setDefaultNamespace(const QString &defaultNamespace);

    void setExtensions(const QList<QDomNode> &extensions);
    /// Without the empty editors, and without those that hold no XML: these set ok to false.
    /// Nothing sets it to true.
    [[nodiscard]] QList<QDomNode> extensions(bool &ok) const;
    /// An empty editor is valid.
    [[nodiscard]] bool allValid() const;
    /// Whether a text was changed since setExtensions().
    [[nodiscard]] bool isModified() const { return m_bModified; }

    [[nodiscard]] QSize sizeHint() const override;

signals:
    void modified();

private:
    void addEditor(DialogWidgetXmlEditor *editor);
    void sltAddExtionsion();
    void sltValidate();
    void sltModified();

    QList<DialogWidgetXmlEditor *> m_lstEditors;
    QVBoxLayout *m_pEditorsLayout;
    QString m_strDefaultNamespace;
    bool m_bModified = false;
};
