#pragma once

#include <QObject>

class CodeGenerationRun;
class CrashRecovery;
class NodeDocuments;
class ProjectLifeCycle;

/// Generates the code of the open project from the window.
class CodeGeneration : public QObject
{
    Q_OBJECT

public:
    CodeGeneration(ProjectLifeCycle *lifeCycle, CrashRecovery *recovery, NodeDocuments *documents,
                   QWidget *window);

    [[nodiscard]] bool isRunning() const { return m_bRunning; }

    /// Saves everything first.
    void sltCompile();
    /// Ends the generation of the current model; the next one follows.
    void sltCancel();
    /// Ends the whole run.
    void abort();

    void sltSetOutputPath();
    void sltOpenOutputPath();
    /// Lets the user replace the files that the last run left as they were.
    void sltCopyTempFiles();

signals:
    /// Until finished() nothing else may change the models.
    void started();
    void finished();
    void projectModified();
    void statusChanged(const QString &text, int time);

private:
    [[nodiscard]] bool provideOutputPath();
    [[nodiscard]] bool run();

    ProjectLifeCycle *m_pLifeCycle;
    CrashRecovery *m_pRecovery;
    NodeDocuments *m_pDocuments;
    QWidget *m_pWindow;
    CodeGenerationRun *m_pRun = nullptr;
    bool m_bRunning = false;
};
