#include "darklabel.h"

DarkLabel::DarkLabel(const QString &text, QWidget *parent)
    : QLabel(text, parent)
{
    setForegroundRole(QPalette::BrightText);
    setBackgroundRole(QPalette::Dark);
    setAutoFillBackground(true);
    setMargin(2);
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
}

#include "moc_darklabel.cpp"
