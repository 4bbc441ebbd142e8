#include "darklabel.h"

DarkLabel::DarkLabel(const QString &text, QWidget *parent)
    : QLabel(text, parent)
{
    QPalette colors; // those of a dark theme would leave no band
    colors.setColor(QPalette::Window, QColor(112, 112, 112));
    colors.setColor(QPalette::WindowText, Qt::white);
    colors.setColor(QPalette::Disabled, QPalette::WindowText, Qt::lightGray);
    setPalette(colors);
    setTextFormat(Qt::PlainText);
    setAutoFillBackground(true);
    setMargin(2);
    setIndent(5);
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
}

#include "moc_darklabel.cpp"
