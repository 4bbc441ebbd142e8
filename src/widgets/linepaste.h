#pragma once

#include <QClipboard>
#include <QObject>

class QLineEdit;
class QWidget;

/// Takes the line ends off the end of what is pasted into fields of one line. They come with the
/// cells of a spreadsheet, and no such field would show them.
class LinePaste final : public QObject
{
public:
    using QObject::QObject;

    /// For each widget that there is: only fields of one line are looked after.
    void watch(QWidget *widget);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    /// False, and nothing is pasted, for a text without line ends at its end.
    static bool pasteShortened(QLineEdit *field, QClipboard::Mode mode);
    static void openMenu(QLineEdit *field, const QPoint &position);
};
