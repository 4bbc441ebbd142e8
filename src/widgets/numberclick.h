#pragma once

#include <QObject>
#include <QPoint>

class QWidget;

/// Lets a double click on a number select all of it. A field of one line would stop at its sign and
/// its point, and what is typed next would replace only a part.
class NumberClick final : public QObject
{
public:
    using QObject::QObject;

    /// For each widget that there is: only fields of one line are looked after.
    void watch(QWidget *widget);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    const QObject *m_pClicked = nullptr; ///< twice, and not released since
    QPoint m_place;
};
