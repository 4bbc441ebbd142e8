/*
 * Runs a benchmark for a small and a large number of nodes and prints both figures side by side
 * with their ratio. One object serves both runs: the small run only stores its figures, and the
 * large run takes them out again one by one to complete each row. A figure is matched by its
 * position alone, not by its name.
 */
#include "bench/comparison.h"

#include <cstdio>

static constexpr int s_small = 20'000;
static constexpr int s_large = 60'000;

void Comparison::print(const char *title, void (*benchmark)(Comparison &))
{
    std::printf("%-55s%6d nodes%7d nodes  factor  at most\n", title, s_small, s_large);
    Comparison comparison;
    for (const int nodes : { s_small, s_large }) {
        comparison.m_iNodes = nodes;
        benchmark(comparison);
    }
}

void Comparison::addHeading(const char *text) const
{
    // Only the large run prints, so a heading appears once and above the rows that are added after
    // it.
    if (m_iNodes == s_large)
        std::printf("  %s\n", text);
}

void Comparison::add(const char *name, double milliseconds, double limit)
{
    add(name, milliseconds, "ms", limit);
}

void Comparison::addRatio(const char *name, double ratio, double limit)
{
    add(name, ratio, "x ", limit);
}

void Comparison::add(const char *name, double figure, const char *unit, double limit)
{
    if (m_iNodes == s_small) {
        m_lstSmallFigures.append(figure);
        return;
    }
    // The oldest stored figure is taken to be the partner of this one. If the large run added more
    // figures than the small one, the list would be empty here.
    const double small = m_lstSmallFigures.takeFirst();
    // The large figure decides for both columns. With 4.2 and 12 the row shows 4 and 12, but the
    // factor is still worked out from the unrounded values as 2.9.
    const int decimals = figure < 10 ? 2 : 0;
    std::printf("  %-53s%9.*f %s %9.*f %s %7.1f", name, decimals, small, unit, decimals, figure,
                unit, figure / small);
    // Only the figure of the large run is held against the limit; the small one is not checked.
    const bool isMissed = limit > 0 && figure > limit;
    if (limit > 0)
        std::printf(" %5g %s%s", limit, unit, isMissed ? "  MISSED" : "");
    std::printf("\n");
    // Once set, the flag stays set for all later tables.
    ms_bLimitMissed |= isMissed;
}
