#pragma once

#include <QObject>

class NodeDocuments;

/// The commands for the user's preferences, and for what the project keeps besides its models.
class SettingsCommands : public QObject
{
    Q_OBJECT

public:
    SettingsCommands(NodeDocuments *documents, QWidget *window);

    void sltEditSettings();

    // These need an open project.
    void sltEditNodeAccessInfoGroups();
    void sltSelectNodeIdNumbers();
    void sltImportDocumentation();

signals:
    void settingsChanged();
    void projectModified();

private:
    void reportProjectChanges();

    NodeDocuments *m_pDocuments;
    QWidget *m_pWindow;
};
