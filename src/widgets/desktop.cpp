#include "desktop.h"

#include "core/trace.h"

#include <QDesktopServices>
#include <QFileInfo>
#include <QUrl>

using namespace Qt::StringLiterals;

void Desktop::open(const QUrl &url)
{
    // The desktop's helper is started and not waited for: it would fail on a missing file unseen.
    const bool isMissing = url.isLocalFile() && !QFileInfo::exists(url.toLocalFile());
    if (isMissing || !QDesktopServices::openUrl(url))
        Trace::writeLine(u"Could not open url %1"_s.arg(url.toDisplayString()), Trace::Info);
}
