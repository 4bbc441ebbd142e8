#pragma once

#include <QObject>
#include <QPoint>
#include <QPointer>
#include <QWidget>

class QMouseEvent;

/// Makes a double or triple click on a cell do what its first press does.
///
/// That one opens the cell, and the others land in the editor. There they would select a word, or
/// the digits behind the point, and what is typed next would replace only these.
class FurtherClicks final : public QObject
{
public:
    /// For each press on a cell of the table.
    void begin(const QMouseEvent &press);
    /// For each editor that opens there.
    void keepFrom(QWidget *editor);

protected:
    bool eventFilter(QObject *part, QEvent *event) override;

private:
    /// At once after the last one, and at its place.
    [[nodiscard]] bool follows(const QMouseEvent &press) const;

    QPointer<QWidget> m_pEditor;
    int m_iClicks = 0; ///< that belong together; none after one that stands for itself
    QPoint m_place;
    quint64 m_iTime = 0;
};
