/*
 * Supplies the clock, the repeated runs and the output that the benchmarks share. Stopwatch reads
 * either elapsed or processor time from now(), and the other functions build on it, so the choice
 * applies to all of them and has to be made before a watch starts.
 */
#include "bench/measure.h"

#include <QCoreApplication>
#include <QProcess>

#include <chrono>
#include <limits>
#include <sys/resource.h>

using namespace Qt::StringLiterals;

// Adds user and system time and turns both parts into milliseconds: 2 s and 500,000 µs give 2,500.
static double processorTime(int who)
{
    rusage usage{};
    getrusage(who, &usage);
    return double(usage.ru_utime.tv_sec + usage.ru_stime.tv_sec) * 1e3
        + double(usage.ru_utime.tv_usec + usage.ru_stime.tv_usec) / 1e3;
}

double Stopwatch::now()
{
    if (ms_bProcessorTime)
        return processorTime(RUSAGE_SELF) + processorTime(RUSAGE_CHILDREN);
    const auto time = std::chrono::steady_clock::now().time_since_epoch();
    return std::chrono::duration<double, std::milli>(time).count();
}

double timeOf(const Work &work)
{
    const Stopwatch watch;
    work();
    return watch.milliseconds();
}

double bestTimeOf(const Work &work, const Work &prepare)
{
    double best = std::numeric_limits<double>::max();
    for (int run = 0; run < 3; ++run) {
        // Stays outside timeOf(), so it is not counted; an empty function is skipped.
        if (prepare)
            prepare();
        best = std::min(best, timeOf(work));
    }
    return best;
}

double timeOfXmllint(const QStringList &files)
{
    return bestTimeOf([&files] {
        if (QProcess::execute(u"xmllint"_s, QStringList(u"--noout"_s) + files) != 0)
            qFatal("xmllint is missing, or could not read a file.");
    });
}

void printTime(const char *name, double milliseconds)
{
    if (milliseconds < 0.001)
        std::printf("  %-56s %9.1f ns\n", name, milliseconds * 1e6);
    else if (milliseconds < 1)
        std::printf("  %-56s %9.1f µs\n", name, milliseconds * 1e3);
    else
        std::printf("  %-56s %9.1f ms\n", name, milliseconds);
}

void paint()
{
    // Timers without delay lead to layouts, and those to painting.
    for (int round = 0; round < 4; ++round) {
        QCoreApplication::processEvents();
        // processEvents() leaves out deferred deletions when it is called outside an event loop,
        // so they are sent here.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
}
