/*
 * Passes progress on to one shared display: construction starts it, destruction finishes it, and
 * without a display the calls do nothing.
 */
#include "progress.h"

ProgressDisplay *Progress::ms_pDisplay = nullptr;

Progress::Progress(const QString &title, int maximum)
{
    if (ms_pDisplay)
        ms_pDisplay->start(title, maximum);
}

Progress::~Progress()
{
    if (ms_pDisplay)
        ms_pDisplay->finish();
}

void Progress::setValue(int value)
{
    if (ms_pDisplay)
        ms_pDisplay->setValue(value);
}

void Progress::setDisplay(ProgressDisplay *display)
{
    ms_pDisplay = display;
}
