#pragma once

#include <QElapsedTimer>

#include <chrono>
#include <cstdio>

/// Keeps the compiler from leaving out work whose result nobody reads.
template <typename T>
inline void keep(const T &value)
{
    asm volatile("" : : "g"(&value) : "memory");
}

/// Repeats the work for a fifth of a second and prints the nanoseconds that one run takes.
template <typename Work>
void measure(const char *name, Work work)
{
    using Clock = std::chrono::steady_clock;
    constexpr std::chrono::duration<double, std::nano> enough = std::chrono::milliseconds(200);

    long runs = 0;
    const Clock::time_point start = Clock::now();
    std::chrono::duration<double, std::nano> spent{};
    for (long batch = 1; spent < enough; batch *= 2) {
        for (long i = 0; i < batch; ++i)
            work();
        runs += batch;
        spent = Clock::now() - start;
    }
    std::printf("%-48s %12.1f ns\n", name, spent.count() / static_cast<double>(runs));
}

/// Prints the seconds since the last call and starts the next lap.
inline void printLap(const char *name, QElapsedTimer &timer)
{
    std::printf("%-48s %12.3f s\n", name, static_cast<double>(timer.restart()) / 1000.0);
}
