#pragma once

#include <QList>
#include <QRandomGenerator>

/// Choices that are the same in every run with the same seed.
class Dice
{
public:
    explicit Dice(quint32 seed)
        : m_generator(seed)
    {}

    int below(qsizetype count) { return m_generator.bounded(int(count)); }
    bool percent(int chance) { return below(100) < chance; }

    /// Null or empty when there is nothing to choose from.
    template <typename T>
    T oneOf(const QList<T> &choices)
    {
        return choices.isEmpty() ? T() : choices.at(below(choices.size()));
    }

private:
    QRandomGenerator m_generator;
};
