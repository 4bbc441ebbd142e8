#include "desktop.h"

#include "core/usermessage.h"

#include <QCoreApplication>
#include <QDesktopServices>
#include <QFileInfo>
#include <QUrl>

static QString tr(const char *text)
{
    return QCoreApplication::translate("Desktop", text);
}

void Desktop::open(const QUrl &url)
{
    const QString place = url.toDisplayString(QUrl::PreferLocalFile);
    if (url.isLocalFile() && !QFileInfo::exists(place))
        UserMessage::showWarning(tr("Not found"), tr("%1 does not exist.").arg(place));
    else if (!QDesktopServices::openUrl(url))
        UserMessage::showWarning(tr("Not opened"),
                                 tr("No program on this computer opens %1.").arg(place));
}
