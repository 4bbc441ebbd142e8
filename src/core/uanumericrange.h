#pragma once

#include <QString>

/// A range of array indexes or of numeric NodeIds. Equal bounds mean a single index; 0..0 is the
/// null range.
class UaNumericRange
{
public:
    UaNumericRange() = default;
    /// Bounds that do not ascend make the null range.
    UaNumericRange(qint64 lower, qint64 upper) { setBounds(lower, upper); }

    [[nodiscard]] static UaNumericRange fromString(const QString &text);
    [[nodiscard]] QString toString() const;

    [[nodiscard]] qint64 lowerBound() const { return m_iLower; }
    [[nodiscard]] qint64 upperBound() const { return m_iUpper; }
    [[nodiscard]] bool isNull() const { return m_iLower == 0 && m_iUpper == 0; }

    /// Refuses bounds that do not ascend and leaves the range as it was.
    bool setBounds(qint64 lower, qint64 upper);
    void setSingleValue(qint64 value);

    bool operator==(const UaNumericRange &other) const = default;

private:
    qint64 m_iLower = 0;
    qint64 m_iUpper = 0;
};
