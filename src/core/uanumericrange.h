#pragma once

#include <QString>

/// A range of array indexes. Equal bounds mean a single index; 0..0 is the null range.
class UaNumericRange
{
public:
    [[nodiscard]] static UaNumericRange fromString(const QString &text);
    [[nodiscard]] QString toString() const;

    /// Refuses bounds that do not ascend and leaves the range as it was.
    bool setBounds(int lower, int upper);
    void setSingleValue(int value);

private:
    int m_iLower = 0;
    int m_iUpper = 0;
};
