/*
 * Fetches a short text with the newest version and its page, compares it with the running version
 * and offers the page. Both the automatic check and the menu command go through request(), which
 * keeps one reply at a time. The reply ends in sltUpdateReplyFinished(), or in
 * sltUpdateReplyGrows() when too much arrives; both pass what they got to showResult().
 * m_bAutomatic decides whether the user sees a message or the log gets a line.
 */
#include "updatecheck.h"

#include "app/addresses.h"
#include "core/batchmode.h"
#include "core/quorvanesettings.h"
#include "core/trace.h"
#include "core/usermessage.h"
#include "core/versionnumber.h"
#include "widgets/desktop.h"

#include <QDateTime>
#include <QNetworkReply>
#include <QRegularExpression>
#include <QUrl>

using namespace Qt::StringLiterals;
using namespace QuorvaneSettings;

namespace {

constexpr int longestWait = 30'000; // milliseconds
constexpr qint64 longestAnswer = 4'096; // bytes; two lines are expected

struct Update
{
    QString version;
    QUrl page;
};

/// Lines V=1.2.3 and URL=http://..., the last of each kind.
Update readUpdate(const QByteArray &answer)
{
    // Exactly three numbers: V=1.2.3 matches, V=1.2 does not.
    static const QRegularExpression version(u"^V=(\\d+\\.\\d+\\.\\d+)$"_s);
    static const QRegularExpression page(u"^URL=(.+)$"_s);
    Update update;
    // With line ends of CR LF, the CR would keep the version from matching and would become part
    // of the address.
    const QString text = QString::fromUtf8(answer.constData()).remove(u'\r');
    for (const QString &line : text.split(u'\n', Qt::SkipEmptyParts)) {
        if (const auto match = version.match(line); match.hasMatch())
            update.version = match.captured(1);
        if (const auto match = page.match(line); match.hasMatch())
            update.page = QUrl(match.captured(1));
    }
    // The desktop opens the page: nothing from outside may choose a local file or a program.
    if (update.page.scheme() != "http"_L1 && update.page.scheme() != "https"_L1)
        update.page.clear();
    return update;
}

} // namespace

UpdateCheck::UpdateCheck(QObject *parent)
    : QObject(parent)
{
    m_network.setTransferTimeout(longestWait);
}

void UpdateCheck::checkForAutomaticUpdate()
{
    if (BatchMode::isActive()
        || !checkBooleanSetting(AutomaticUpdate_Group, AutomaticUpdate_Check,
                                AutomaticUpdate_Check_Default))
        return;
    SettingsStore settings;
    settings.beginGroup(AutomaticUpdate_Group);
    const int interval
        = settings.value(AutomaticUpdate_Interval, AutomaticUpdate_Interval_Default).toInt();
    const QDateTime last = settings.value(AutomaticUpdate_LastCheckForUpdate).toDateTime();
    const qint64 days = last.daysTo(QDateTime::currentDateTime());
    // Asks at once if no check was ever recorded or if the clock was set back, which makes days
    // negative. With an interval of 7, six days are too few and seven enough.
    if (!last.isValid() || days >= interval || days < 0)
        request(true);
}

void UpdateCheck::sltHelpCheckForUpdates()
{
    request(false);
}

void UpdateCheck::request(bool automatic)
{
    // Set even when a reply is pending: a menu command during an automatic check makes that check
    // answer the user.
    m_bAutomatic = automatic;
    if (m_pReply) // its answer will do
        return;
    m_pReply = m_network.get(QNetworkRequest(Addresses::update()));
    connect(m_pReply, &QNetworkReply::finished, this, &UpdateCheck::sltUpdateReplyFinished);
    connect(m_pReply, &QNetworkReply::readyRead, this, &UpdateCheck::sltUpdateReplyGrows);
}

/// Whoever answers may never end.
void UpdateCheck::sltUpdateReplyGrows()
{
    constexpr int firstError = 400;
    // A shorter answer is left to grow; sltUpdateReplyFinished() reads it when it is complete.
    if (m_pReply->bytesAvailable() < longestAnswer)
        return;
    if (m_pReply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt() >= firstError) {
        m_pReply->abort(); // sltUpdateReplyFinished() tells of it
        return;
    }
    QNetworkReply *reply = std::exchange(m_pReply, nullptr);
    // abort() emits finished(), and sltUpdateReplyFinished() would then work on the null m_pReply.
    reply->disconnect(this);
    const QByteArray answer = reply->read(longestAnswer);
    reply->abort();
    reply->deleteLater();
    // Keeps complete lines only, as the cut may fall inside the address. Without any line end,
    // lastIndexOf() gives -1, and the first 0 bytes remain.
    showResult(answer.first(answer.lastIndexOf('\n') + 1));
}

void UpdateCheck::sltUpdateReplyFinished()
{
    // Cleared first, so that the next request() can start. The reply is still emitting its signal,
    // hence deleteLater().
    QNetworkReply *reply = std::exchange(m_pReply, nullptr);
    reply->deleteLater();
    if (reply->error() == QNetworkReply::NoError)
        showResult(reply->readAll());
    else // a computer without network is no news
        Trace::writeLine(u"Error retrieving current version information: "_s + reply->errorString(),
                         m_bAutomatic ? Trace::Detail : Trace::Error);
}

void UpdateCheck::showResult(const QByteArray &answer)
{
    const Update update = readUpdate(answer);
    if (update.version.isEmpty() || update.page.isEmpty()) {
        Trace::writeLine(u"Could not retreive version or URL from server response"_s, Trace::Error);
        return;
    }

    // Only a usable answer counts as a check; after a failure the next start of the program tries
    // again.
    SettingsStore().setValue(AutomaticUpdate_Group + u'/' + AutomaticUpdate_LastCheckForUpdate,
                             QDateTime::currentDateTime());
    using Answer = UserMessage::Answer;
    if (VersionNumber::current() < VersionNumber::fromString(update.version)) {
        const UserMessage offer{ .title = tr("Update available"),
                                 .text = tr("An update of Quorvane is available: Quorvane V%1\n"
                                            "Click OK to download it now.")
                                             .arg(update.version),
                                 .answers = { Answer::Ok, Answer::Cancel } };
        if (offer.show() == Answer::Ok)
            Desktop::open(update.page);
    } else if (m_bAutomatic) {
        Trace::writeLine(u"The newest version of Quorvane is already installed"_s, Trace::Info);
    } else {
        UserMessage{ .title = tr("Already up to date"),
                     .text = tr("The newest version of Quorvane is already installed.") }
            .show();
    }
}

#include "moc_updatecheck.cpp"
