#include "trace.h"

#include <QDebug>

#include <cstdio>

using namespace Qt::StringLiterals;

TraceOutput *Trace::ms_pTrace = nullptr;
Trace::TraceLevel Trace::ms_traceLevel = Trace::Error;

void StderrTraceOutput::addText(const QString &text)
{
    std::fputs(qUtf8Printable(text), stderr);
}

void Trace::init(TraceOutput *output, TraceLevel level)
{
    ms_pTrace = output;
    ms_traceLevel = level;
}

void Trace::writeLine(const QString &text, TraceLevel level)
{
    write(text, u"\n"_s, level);
}

void Trace::writeList(const QString &text, const QStringList &names, TraceLevel level)
{
    constexpr qsizetype ofLine = 20;
    for (qsizetype first = 0; first < names.size(); first += ofLine)
        writeLine(u"%1: %2"_s.arg(text, names.mid(first, ofLine).join(u", "_s)), level);
}

void Trace::write(const QString &text, TraceLevel level)
{
    write(text, QString(), level);
}

void Trace::writeLine(bool condition, const QString &text, TraceLevel level)
{
    if (condition)
        writeLine(text, level);
}

void Trace::write(bool condition, const QString &text, TraceLevel level)
{
    if (condition)
        write(text, level);
}

void Trace::write(const QString &text, const QString &lineEnd, TraceLevel level)
{
    if (!ms_pTrace || level > ms_traceLevel)
        return;
    ms_pTrace->addText(text + lineEnd);
    if (ms_pTrace->wantsDebugCopy())
        qDebug("\"%s\" ", qUtf8Printable(text));
}
