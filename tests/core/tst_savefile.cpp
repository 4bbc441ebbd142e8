#include "core/savefile.h"
#include "support/filecontent.h"

#include <QFile>
#include <QScopedValueRollback>
#include <QTemporaryDir>
#include <QTest>

#include <cerrno>
#include <csignal>
#include <sys/resource.h>

using namespace Qt::StringLiterals;

static bool s_bSyncFails = false;

/// Takes the place of the system's.
extern "C" int fsync(int)
{
    errno = ENOSPC;
    return s_bSyncFails ? -1 : 0;
}

class tst_SaveFile : public QObject
{
    Q_OBJECT

private slots:
    void diskTurnsOutFullAtTheSync()
    {
        const QTemporaryDir folder;
        const QString fileName = folder.filePath(u"a"_s);
        QCOMPARE(saveFile(fileName, "old"), QString());
        const QScopedValueRollback fails(s_bSyncFails, true);
        QCOMPARE(saveFile(fileName, "new"), u"No space left on device"_s);
        QCOMPARE(fileContent(fileName), "old"_ba);
    }

    void fullDisk_data()
    {
        QTest::addColumn<int>("size");
        QTest::newRow("written when the file closes") << 1000;
        QTest::newRow("written at once") << 100000;
    }
    void fullDisk()
    {
        QFETCH(const int, size);
        const QTemporaryDir folder;
        const QString fileName = folder.filePath(u"a"_s);
        QCOMPARE(saveFile(fileName, "old"), QString());

        std::signal(SIGXFSZ, SIG_IGN);
        rlimit unlimited{};
        getrlimit(RLIMIT_FSIZE, &unlimited);
        const rlimit full{ 100, unlimited.rlim_max };
        setrlimit(RLIMIT_FSIZE, &full);
        const QString error = saveFile(fileName, QByteArray(size, 'x'));
        setrlimit(RLIMIT_FSIZE, &unlimited);

        QCOMPARE(error, u"File too large"_s);
        QFile file(fileName);
        QVERIFY(file.open(QIODevice::ReadOnly));
        QCOMPARE(file.readAll(), "old"_ba);
        QCOMPARE(QDir(folder.path()).entryList(QDir::Files).size(), 1);
    }
};

QTEST_GUILESS_MAIN(tst_SaveFile)
#include "tst_savefile.moc"
