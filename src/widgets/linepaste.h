#pragma once

#include <QClipboard>
#include <QObject>

class QLineEdit;
class QWidget;

/// Takes away what no field of one line would show when something is pasted there: the line ends
/// that come with the cells of a spreadsheet, and the signs that break long words.
class LinePaste final : public QObject
{
public:
    using QObject::QObject;

    /// For each widget that there is: only fields of one line are looked after.
    void watch(QWidget *widget);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    /// False, and nothing is pasted, for a text that holds nothing of the kind.
    static bool pastePlain(QLineEdit *field, QClipboard::Mode mode);
    static void openMenu(QLineEdit *field, const QPoint &position);
};
