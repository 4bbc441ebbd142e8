#pragma once

#include <QString>

/// A range of array indexes. Equal bounds mean a single index; 0..0 is the null range.
class UaNumericRange
{
public:
    UaNumericRange() = default;
    /// Bounds that do not ascend make the null range.
    UaNumericRange(int lower, int upper) { setBounds(lower, upper); }

    [[nodiscard]] static UaNumericRange fromString(const QString &text);
    [[nodiscard]] QString toString() const;

    [[nodiscard]] int lowerBound() const { return m_iLower; }
    [[nodiscard]] int upperBound() const { return m_iUpper; }
    [[nodiscard]] bool isNull() const { return m_iLower == 0 && m_iUpper == 0; }

    /// Refuses bounds that do not ascend and leaves the range as it was.
    bool setBounds(int lower, int upper);
    void setSingleValue(int value);

    bool operator==(const UaNumericRange &other) const = default;

private:
    int m_iLower = 0;
    int m_iUpper = 0;
};
