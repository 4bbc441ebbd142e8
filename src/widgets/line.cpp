/*
 * Draws the separator as the sunken horizontal line of a QFrame.
 */
#include "line.h"

Line::Line(QWidget *parent)
    : QFrame(parent)
{
    setFrameShape(HLine);
    setFrameShadow(Sunken);
}

#include "moc_line.cpp"
