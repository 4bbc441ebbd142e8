#pragma once

#include <QString>
#include <QStringList>

/// Where the lines of the log appear: the Output pane, stderr in batch runs, a list in tests.
class TraceOutput
{
public:
    virtual ~TraceOutput() = default;

    /// Appends the text as it is; line ends are part of it.
    virtual void addText(const QString &text) = 0;
    /// Whether the lines shall also go to the debug output, as those of the Output pane do.
    [[nodiscard]] virtual bool wantsDebugCopy() const { return false; }
};

/// Sends the log to stderr.
class StderrTraceOutput final : public TraceOutput
{
public:
    void addText(const QString &text) override;
};

/// The program's log.
class Trace
{
public:
    enum TraceLevel : int {
        Error = 0, ///< errors and warnings
        Info = 1, ///< notes and progress
        Detail = 3 ///< for diagnosis, not shown by default
    };

    /// The output stays the caller's; without one nothing is written.
    static void init(TraceOutput *output, TraceLevel level);
    /// Lets callers skip building costly detail texts.
    [[nodiscard]] static TraceLevel traceLevel() { return ms_traceLevel; }

    static void writeLine(const QString &text, TraceLevel level);
    /// All names, a few in each line behind the text. Nothing when there are none.
    static void writeList(const QString &text, const QStringList &names, TraceLevel level);
    static void write(const QString &text, TraceLevel level);
    static void writeLine(bool condition, const QString &text, TraceLevel level);
    static void write(bool condition, const QString &text, TraceLevel level);

private:
    static void write(const QString &text, const QString &lineEnd, TraceLevel level);

    static TraceOutput *ms_pTrace;
    static TraceLevel ms_traceLevel;
};
