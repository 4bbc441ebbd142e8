#pragma once

#include <QString>

#include <cstdio>
#include <functional>

using Work = std::function<void()>;

/// Runs from its construction on.
class Stopwatch
{
public:
    /// From now on all count the processor time of the program and its finished child processes.
    static void countProcessorTime() { ms_bProcessorTime = true; }

    [[nodiscard]] double milliseconds() const { return now() - m_dStart; }

private:
    [[nodiscard]] static double now();

    static inline bool ms_bProcessorTime = false;
    double m_dStart = now();
};

/// Keeps the compiler from leaving out work whose result nobody reads.
template <typename T>
inline void keep(const T &value)
{
    asm volatile("" : : "g"(&value) : "memory");
}

// All times are in milliseconds.

[[nodiscard]] double timeOf(const Work &work);
/// The shortest of three runs. What prepares each run does not count.
[[nodiscard]] double bestTimeOf(const Work &work, const Work &prepare = {});
/// For short work: the mean of as many runs as fit into a fifth of a second.
template <typename ShortWork>
[[nodiscard]] double meanTimeOf(ShortWork work)
{
    constexpr double enough = 200;
    long runs = 0;
    const Stopwatch watch;
    for (long batch = 1; watch.milliseconds() < enough; batch *= 2) {
        for (long i = 0; i < batch; ++i)
            work();
        runs += batch;
    }
    return watch.milliseconds() / double(runs);
}

/// What reading these files takes at least: the yardstick for loading, on any machine.
[[nodiscard]] double timeOfXmllint(const QStringList &files);

/// A line with the time in a unit that suits it.
void printTime(const char *name, double milliseconds);

template <typename ShortWork>
void printMeanTime(const char *name, ShortWork work)
{
    printTime(name, meanTimeOf(work));
}

/// Lets the program do what is waiting, until its windows are painted.
void paint();
