/*
 * Builds both addresses anew at every call, so a changed setting counts from the next call on.
 */
#include "addresses.h"

#include "core/quorvanesettings.h"

#include <QCoreApplication>
#include <QDir>

using namespace Qt::StringLiterals;

QUrl Addresses::update()
{
    using namespace QuorvaneSettings;
    return SettingsStore()
        .value(AutomaticUpdate_Group + "/Address"_L1,
               u"https://update.velmora.example/quorvane.txt"_s)
        .toUrl();
}

// For a program in /opt/app/bin this gives /opt/app/doc/html/index.html, since cleanPath()
// resolves the two dots.
QUrl Addresses::handbook()
{
    return QUrl::fromLocalFile(
        QDir::cleanPath(QCoreApplication::applicationDirPath() + "/../doc/html/index.html"_L1));
}
