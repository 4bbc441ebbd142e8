#pragma once

#include "core/ualocalizedtext.h"

#include <QList>

#include <optional>

/// A value of an enumeration, or a bit of an option set, as it is edited.
struct EnumEntry
{
    [[nodiscard]] QString symbolicName() const
    {
        return explicitSymbolicName.isEmpty() ? name.text() : explicitSymbolicName;
    }
    void setSymbolicName(const QString &text)
    {
        explicitSymbolicName = text == name.text() ? QString() : text;
    }
    bool operator==(const EnumEntry &other) const = default;

    UaLocalizedText name;
    qint64 value = 0;
    UaLocalizedText description = {};
    QString explicitSymbolicName = {};
    /// The number under which values have it; a new entry has none.
    std::optional<qint64> storedValue = {};
};

/// All values of an enumeration, or all bits of an option set.
struct EnumContent
{
    enum Numbering : int {
        Ascending = 0, ///< 0, 1, 2 in their order
        Mask = 1, ///< 1, 2, 4 in their order
        Gaps = 2, ///< as the user likes
        FixedBits = 3, ///< each keeps its number, which nobody can change
    };

    [[nodiscard]] static qint64 maskValue(qsizetype position)
    {
        return qint64(quint64(1) << (position % 64));
    }

    QList<EnumEntry> entries;
    Numbering numbering = Ascending;
};
