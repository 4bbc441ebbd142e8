#pragma once

#include <QList>
#include <QRandomGenerator>

/// Choices that are the same in every run with the same seed.
class Dice
{
public:
    /// Choices, each with its weight.
    template <typename T>
    using Odds = QList<std::pair<T, int>>;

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

    template <typename T>
    T oneOf(const Odds<T> &odds)
    {
        QList<T> lots;
        for (const auto &[choice, weight] : odds)
            lots.insert(0, weight, choice);
        return oneOf(lots);
    }

private:
    QRandomGenerator m_generator;
};
