#pragma once

#include "core/uavalue.h"
#include "widgets/fields/listtext.h"

#include <QLineEdit>

/// A Boolean, number or String as text; an array of them with commas between its elements.
class DialogWidgetNumericValues : public QLineEdit
{
    Q_OBJECT

public:
    DialogWidgetNumericValues(UaValue::ValueType type, int valueRank, QWidget *parent = nullptr);

    void setValueType(UaValue::ValueType type);
    /// Where the rank allows both a scalar and an array, the text is what was shown last.
    void setValueRank(int valueRank);

    /// Also for a text that is not valid: what is no number counts as 0.
    [[nodiscard]] UaValue value() const;
    /// The null value gives an empty text.
    void setValue(const UaValue &value);
    /// The number of elements; empty for a rank below 1 and for a text that is not valid.
    [[nodiscard]] QList<quint32> arrayDimensions() const;
    [[nodiscard]] bool isValid() const;

private:
    void sltTextChanged();

    [[nodiscard]] bool isList() const;
    /// The text of the scalar, or those of the elements.
    [[nodiscard]] QStringList parts() const;

    UaValue::ValueType m_eType;
    int m_iValueRank;
    bool m_bListShown = false;
    ListText m_strings;
};
