/*
 * Declares a settings dialog split into pages, with a private add method for each topic. The
 * static ones have no dialog object to work on, so they cannot keep a control in a member.
 */
#pragma once

#include "dialogs/project/dialogbase.h"

class DialogWidgetUrl;
class DuzaToolBox;
class QCheckBox;
class QComboBox;
class SettingsPage;

/// Edits the user's preferences, and the default extension namespace of the open project.
class DialogEditSettings final : public DialogBase
{
    Q_OBJECT

public:
    explicit DialogEditSettings(QWidget *parent = nullptr);
    ~DialogEditSettings() override;

    void accept() override;

private:
    void createLayout(QBoxLayout *layout) override;
    SettingsPage *addPage(const QString &title);
    static void addUpdates(SettingsPage *page);
    void addCodeGeneration(SettingsPage *page);
    void addModeling(SettingsPage *page);
    static void addAccessRights(SettingsPage *page);
    void addExtensions(SettingsPage *page);
    static void addDocumentation(SettingsPage *page);
    void addMultipleNamespaces(SettingsPage *page);

    // Has no initializer, unlike the three pointers below, so it must be set before anything reads
    // it.
    DuzaToolBox *m_pPages;
    QComboBox *m_pOverwrite = nullptr;
    DialogWidgetUrl *m_pExtensionNamespace = nullptr;
    QCheckBox *m_pMultipleNamespaces = nullptr;
};
