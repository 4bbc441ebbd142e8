/*
 * Runs the update check against a small HTTP server on the local machine and looks at the
 * messages, trace lines, opened pages and the stored date of the last check. Server writes its own
 * address into the settings, so it has to be created after init() has chosen the settings
 * directory and before the check starts. Web pages are not opened but collected by openPage().
 */
#include "app/updatecheck.h"
#include "core/batchmode.h"
#include "core/quorvanesettings.h"
#include "support/messages.h"
#include "support/tracelines.h"

#include <QDesktopServices>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;
using Answer = UserMessage::Answer;

/// Gives every request the same answer.
class Server : public QObject
{
    Q_OBJECT

public:
    /// The length may be more than comes.
    explicit Server(const QByteArray &answer, qsizetype length = 0)
        : m_answer("HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Length: "
                   + QByteArray::number(qMax(answer.size(), length)) + "\r\n\r\n" + answer)
        , m_bStaysOpen(length > answer.size())
    {
        connect(&m_server, &QTcpServer::newConnection, this, &Server::accept);
        // Without a port given, the system picks a free one. The address can therefore be stored
        // only after listen() has succeeded.
        if (!m_server.listen(QHostAddress::LocalHost))
            qFatal("no local server");
        SettingsStore().setValue(u"AutomaticUpdate/Address"_s,
                                 u"http://127.0.0.1:%1/version.txt"_s.arg(m_server.serverPort()));
    }

    // Counts connections, which equals requests here because the answer announces that the
    // connection closes.
    int requests = 0;

private:
    void accept()
    {
        ++requests;
        QTcpSocket *socket = m_server.nextPendingConnection();
        // The request is not read, since the answer is the same for any. The socket is a child of
        // m_server and goes with it at the latest.
        connect(socket, &QTcpSocket::readyRead, this, [this, socket] {
            socket->write(m_answer);
            // When more bytes are announced than sent, the connection stays open and the client
            // goes on waiting for the rest.
            if (!m_bStaysOpen)
                socket->disconnectFromHost();
        });
    }

    QTcpServer m_server;
    QByteArray m_answer;
    bool m_bStaysOpen;
};

class tst_UpdateCheck : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        // Gives the test an empty settings directory, so no address or date is left from the row
        // before.
        m_pSettings = std::make_unique<QTemporaryDir>();
        QSettings::setPath(QSettings::IniFormat, QSettings::UserScope, m_pSettings->path());
        m_openedPages.clear();
        QDesktopServices::setUrlHandler(u"https"_s, this, "openPage");
    }
    void cleanup() { QDesktopServices::unsetUrlHandler(u"https"_s); }

    void answers_data()
    {
        QTest::addColumn<QByteArray>("answer");
        QTest::addColumn<QString>("result");
        QTest::addColumn<QList<QUrl>>("opened");
        const QList<QUrl> page{ QUrl(u"https://velmora.example/new"_s) };
        const QString unusable = u"Could not retreive version or URL from server response\n"_s;
        const QByteArray url = "\r\nURL=https://velmora.example/new\r\n";
        // The parts of a version are compared as numbers. As text, 1.10.0 would come before 1.5.1
        // and count as older.
        QTest::newRow("newer") << "V=1.10.0" + url << u"Update available"_s << page;
        // Taken by its first line, 9.0.0, this answer would offer an update.
        QTest::newRow("the last line counts")
            << "V=9.0.0\nV=1.5.1" + url << u"Already up to date"_s << QList<QUrl>();
        QTest::newRow("older") << "V=1.4.9" + url << u"Already up to date"_s << QList<QUrl>();
        QTest::newRow("leading blank") << " V=1.5.2" + url << unusable << QList<QUrl>();
        QTest::newRow("no page") << "V=1.5.2\n"_ba << unusable << QList<QUrl>();
        // Only the address differs in kind from a usable answer. A file address is refused, and
        // nothing may be opened.
        QTest::newRow("local file")
            << "V=1.5.2\nURL=file:///usr/bin/x\n"_ba << unusable << QList<QUrl>();
    }
    void answers()
    {
        QFETCH(const QByteArray, answer);
        QFETCH(const QString, result);
        const Server server(answer);
        const Messages messages; // says OK
        TraceLines lines;
        UpdateCheck check;
        check.sltHelpCheckForUpdates();
        // Joins both channels, so a row also shows that the other one stayed silent: an unusable
        // answer gives a trace line but no message.
        QTRY_COMPARE(lines.text() + messages.titles.join(u' '), result);
        QTEST(m_openedPages, "opened");
        // The date is stored only after a usable answer, which is one that led to a message.
        QCOMPARE(lastCheck().isValid(), !messages.titles.isEmpty());
    }

    void anEndlessAnswerIsCutOff()
    {
        const Server server("V=1.5.1\nURL=https://velmora.example\n" + QByteArray(10'000, 'x'),
                            1'000'000'000);
        const Messages messages;
        UpdateCheck check;
        check.sltHelpCheckForUpdates();
        QTRY_COMPARE(messages.titles, QStringList(u"Already up to date"_s));
    }

    void oncePerInterval_data()
    {
        QTest::addColumn<QVariant>("daysAgo");
        QTest::addColumn<int>("requests");
        // An invalid value stands for no stored date. The rows with 6 and 7 days lie on both sides
        // of the limit, and -2 gives a date two days ahead, which must not hold back the check.
        QTest::newRow("first start") << QVariant() << 1;
        QTest::newRow("lately") << QVariant(6) << 0;
        QTest::newRow("a week ago") << QVariant(7) << 1;
        QTest::newRow("the clock went back") << QVariant(-2) << 1;
    }
    void oncePerInterval()
    {
        QFETCH(const QVariant, daysAgo);
        QFETCH(const int, requests);
        const Server server("V=1.5.1\nURL=https://velmora.example\n");
        if (daysAgo.isValid())
            SettingsStore().setValue(u"AutomaticUpdate/LastCheckForUpdate"_s,
                                     QDateTime::currentDateTime().addDays(-daysAgo.toInt()));
        const QDateTime before = lastCheck();
        const Messages messages;
        UpdateCheck check;
        // In batch mode no request may be sent, even when a check is due. The short wait gives a
        // wrong one time to arrive.
        BatchMode::setActive(true);
        check.checkForAutomaticUpdate();
        BatchMode::setActive(false);
        QTest::qWait(50);
        QCOMPARE(server.requests, 0);

        // The first start stores a new date if it asked the server, so the second must leave the
        // count as it is.
        for (int start = 0; start < 2; ++start) {
            check.checkForAutomaticUpdate();
            if (requests > 0)
                QTRY_VERIFY(lastCheck() != before);
            else
                QTest::qWait(50);
            QCOMPARE(server.requests, requests);
        }
        // An automatic check that finds nothing new stays silent, unlike the one started from the
        // menu.
        QCOMPARE(messages.titles, QStringList());
    }

public slots:
    // The URL handler calls this by its name, so it has to be a slot. It is not a private one,
    // because Qt Test would run it as a test.
    void openPage(const QUrl &url) { m_openedPages.append(url); }

private:
    static QDateTime lastCheck()
    {
        return SettingsStore().value(u"AutomaticUpdate/LastCheckForUpdate"_s).toDateTime();
    }

    std::unique_ptr<QTemporaryDir> m_pSettings;
    QList<QUrl> m_openedPages;
};

QTEST_MAIN(tst_UpdateCheck)
#include "tst_updatecheck.moc"
