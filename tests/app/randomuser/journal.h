#pragma once

#include <QStringList>

/// Prints each step before it is taken, so that the last line of a run that crashed names the
/// cause. While it lives, Qt's warnings count as faults, and a step that hangs ends the process.
class Journal
{
public:
    Journal();
    ~Journal();
    Q_DISABLE_COPY_MOVE(Journal)

    static void print(const QString &line);
    void step(const QString &text);
    void fault(const QString &text);

    /// The texts of the steps and the lines of the Output since the last call.
    QStringList takeLines() { return std::exchange(m_lstLines, {}); }
    /// Whether one of these lines tells of a model that was read.
    [[nodiscard]] bool hasLoadedModels() const;
    [[nodiscard]] int steps() const { return m_iSteps; }
    [[nodiscard]] const QStringList &faults() const { return m_lstFaults; }

private:
    static void handleMessage(QtMsgType type, const QMessageLogContext &, const QString &text);

    int m_iSteps = 0;
    int m_iLinesOfStep = 0;
    QStringList m_lstLines;
    QStringList m_lstFaults;
    QtMessageHandler m_formerHandler;

    static inline Journal *s_pCurrent = nullptr;
};
