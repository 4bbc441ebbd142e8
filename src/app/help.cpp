#include "help.h"

#include "app/addresses.h"
#include "dialogs/project/dialogabout.h"

#include <QDebug>
#include <QDesktopServices>
#include <QWhatsThis>

void Help::sltHelpContents()
{
    const QUrl handbook = Addresses::handbook();
    if (!QDesktopServices::openUrl(handbook))
        qDebug() << "Could not open url" << handbook;
}

void Help::sltHelpAbout()
{
    DialogAbout().exec();
}

void Help::sltHelpWhatsThis()
{
    if (QWhatsThis::inWhatsThisMode())
        QWhatsThis::leaveWhatsThisMode();
    else
        QWhatsThis::enterWhatsThisMode();
}
