#pragma once

#include "core/uaenumvaluetype.h"

#include <QWidget>

class DialogWidgetGenericValue;

/// Edits the EnumValues of an enumeration as a list of structures.
class DialogWidgetEnumValueTypeArray final : public QWidget
{
    Q_OBJECT

public:
    explicit DialogWidgetEnumValueTypeArray(QWidget *parent = nullptr);

    void setValues(const QList<UaEnumValueType> &values);
    [[nodiscard]] QList<UaEnumValueType> values() const;
    [[nodiscard]] int count() const;
    /// Whether an entry holds what the user entered, or the list was emptied.
    [[nodiscard]] bool isEntered() const;

signals:
    void valueChanged();

private:
    DialogWidgetGenericValue *m_pTree;
};
