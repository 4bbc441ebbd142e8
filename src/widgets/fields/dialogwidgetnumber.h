#pragma once

#include <QLineEdit>

/// A field for an unsigned number of 32 bits.
class DialogWidgetNumber : public QLineEdit
{
    Q_OBJECT

public:
    explicit DialogWidgetNumber(quint32 value, QWidget *parent = nullptr);

    /// 0 while the text is not valid.
    [[nodiscard]] quint32 number() const;
    /// A negative number is shown, and is not valid.
    void setNumber(qint64 number);
    [[nodiscard]] bool isValid() const;
};
