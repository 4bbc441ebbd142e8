/*
 * Opens the handbook and the About box and switches the What's This mode, which Qt itself keeps
 * track of, so there is no state here.
 */
#include "help.h"

#include "app/addresses.h"
#include "dialogs/project/dialogabout.h"
#include "widgets/desktop.h"

#include <QApplication>
#include <QWhatsThis>

void Help::sltHelpContents()
{
    Desktop::open(Addresses::handbook());
}

void Help::sltHelpAbout()
{
    DialogAbout(QApplication::activeWindow()).exec();
}

void Help::sltHelpWhatsThis()
{
    if (QWhatsThis::inWhatsThisMode())
        QWhatsThis::leaveWhatsThisMode();
    else
        QWhatsThis::enterWhatsThisMode();
}
