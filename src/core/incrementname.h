#pragma once

#include <QString>

/// Counts the number at the end of a name up, or appends a 1. The first character never belongs to
/// the number, and an empty name stays empty.
[[nodiscard]] inline QString incrementName(const QString &name)
{
    if (name.isEmpty())
        return name;
    qsizetype start = name.size();
    while (start > 1 && name.at(start - 1).isDigit())
        --start;
    return name.left(start) + QString::number(name.mid(start).toULongLong() + 1);
}
