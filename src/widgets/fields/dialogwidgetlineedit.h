#pragma once

#include <QLineEdit>

/// A line edit that tells when it gets the focus.
class DialogWidgetLineEdit : public QLineEdit
{
    Q_OBJECT

public:
    using QLineEdit::QLineEdit;

signals:
    void sigFocus();

protected:
    void focusInEvent(QFocusEvent *event) override;
};
