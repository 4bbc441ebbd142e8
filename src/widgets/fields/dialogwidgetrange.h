#pragma once

#include "core/uarange.h"

#include <QWidget>

class QLineEdit;

/// The two limits of a Range.
class DialogWidgetRange : public QWidget
{
    Q_OBJECT

public:
    explicit DialogWidgetRange(QWidget *parent = nullptr);

    /// A text that is no number counts as 0.
    [[nodiscard]] UaRange range() const;
    void setRange(const UaRange &range);
    /// Empties both fields.
    void clear();
    /// Whether both fields are empty.
    [[nodiscard]] bool isBlank() const;
    /// Whether both are numbers, and the high limit is not below the low one.
    [[nodiscard]] bool isValid() const;
    /// Whether a field holds a text that is no number. An empty one does not count.
    [[nodiscard]] bool hasWrongText() const;

signals:
    void edited();

private:
    QLineEdit *m_pLow;
    QLineEdit *m_pHigh;
};
