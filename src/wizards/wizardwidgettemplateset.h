#pragma once

#include "project/templatesetproject.h"

#include <QWidget>

class QPlainTextEdit;
class QRadioButton;
class QScrollArea;
class QTreeView;
class WizardFolderModel;

/// Lets the user choose a template set: a tree of folders, and a button for each set in the
/// selected folder or below it.
class WizardWidgetTemplateSet : public QWidget
{
    Q_OBJECT

public:
    /// Starts with the set in that file, or else with the first folder.
    explicit WizardWidgetTemplateSet(const QString &templateSet, QWidget *parent = nullptr);

    /// The file of the chosen set; empty when there is none.
    [[nodiscard]] QString templateSet() const;
    [[nodiscard]] bool isComplete() const { return checkedChoice() != nullptr; }

signals:
    void completeChanged();

private:
    struct Choice
    {
        TemplateSetProject set;
        QRadioButton *button = nullptr;
    };

    void setFolderView(const QString &rootFolder);
    void showTemplateSets(const QStringList &files);
    [[nodiscard]] QRadioButton *createButton(const TemplateSetProject &set);
    [[nodiscard]] const Choice *preferredChoice() const;
    [[nodiscard]] const Choice *checkedChoice() const;

    void sltFolderChanged();
    void sltTemplateSetChanged();
    void sltBrowse();

    QString m_strPreselected;
    QTreeView *m_pFolderView;
    WizardFolderModel *m_pFolders = nullptr;
    QScrollArea *m_pButtonArea;
    QPlainTextEdit *m_pDescription;
    QList<Choice> m_lstChoices;
};
