#pragma once

#include <QList>

/// A table of figures for 20,000 nodes beside those for 60,000. What grows like the number of nodes
/// has the factor 3, what grows with its square 9.
class Comparison
{
public:
    /// Runs the benchmark for each size. It has to add the same figures in the same order.
    static void print(const char *title, void (*benchmark)(Comparison &));
    /// In any table so far.
    [[nodiscard]] static bool isLimitMissed() { return ms_bLimitMissed; }

    [[nodiscard]] int nodes() const { return m_iNodes; }

    void addHeading(const char *text) const;
    /// The limit is what the figure should be at most; 0 for none.
    void add(const char *name, double milliseconds, double limit = 0);
    void addRatio(const char *name, double ratio, double limit);

private:
    void add(const char *name, double figure, const char *unit, double limit);

    static inline bool ms_bLimitMissed = false;

    int m_iNodes = 0;
    QList<double> m_lstSmallFigures;
};
