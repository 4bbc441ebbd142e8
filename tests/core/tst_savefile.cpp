/*
 * Checks that saving a file either replaces its whole content or leaves the old one in place and
 * returns the system's error text. An empty text means success. Failures are provoked inside the
 * process: the fsync() defined here fails while s_bSyncFails is set, and a limit on the file size
 * stands in for a full disk. Both are states of the whole process, so the tests that set them also
 * put them back. Each test works in a temporary folder of its own.
 */
#include "core/knownfiles.h"
#include "core/savefile.h"
#include "support/filecontent.h"

#include <QDir>
#include <QFile>
#include <QScopedValueRollback>
#include <QTemporaryDir>
#include <QTest>

#include <cerrno>
#include <csignal>
#include <sys/resource.h>
#include <unistd.h>

using namespace Qt::StringLiterals;

static bool s_bSyncFails = false;

/// Takes the place of the system's.
extern "C" int fsync(int)
{
    // The code becomes the text that diskTurnsOutFullAtTheSync() expects, "No space left on
    // device".
    errno = ENOSPC;
    return s_bSyncFails ? -1 : 0;
}

class tst_SaveFile : public QObject
{
    Q_OBJECT

private slots:
    // The second comparison differs in the last of 100,000 bytes only, so a comparison that stops
    // after a first block, or looks at the size alone, would fail here.
    void comparesToTheEnd()
    {
        const QTemporaryDir folder;
        const QString fileName = folder.filePath(u"a"_s);
        const QByteArray content(100'000, 'x');
        QCOMPARE(saveFile(fileName, content), QString());
        QVERIFY(hasContent(fileName, content));
        QVERIFY(!hasContent(fileName, content.chopped(1) + 'y'));
    }

    void diskTurnsOutFullAtTheSync()
    {
        const QTemporaryDir folder;
        const QString fileName = folder.filePath(u"a"_s);
        QCOMPARE(saveFile(fileName, "old"), QString());
        // The rollback clears the flag even when a failing QCOMPARE leaves the function early.
        // Otherwise the tests after this one would fail as well.
        const QScopedValueRollback fails(s_bSyncFails, true);
        QCOMPARE(saveFile(fileName, "new"), u"No space left on device"_s);
        QCOMPARE(fileContent(fileName), "old"_ba);
        // The sync would still fail here, but this way of saving does not depend on it.
        QCOMPARE(saveWithoutWaiting(fileName, "new"), QString());
        QCOMPARE(fileContent(fileName), "new"_ba);
    }

    void keepsTheGroup()
    {
        const QTemporaryDir folder;
        const QString fileName = folder.filePath(u"a"_s);
        QVERIFY(writeFile(fileName, "old"));
        // A new file usually gets the group of the process, so only a different group can show
        // that saving keeps the one the file had. The uid -1 tells chown() to leave the owner
        // alone.
        const gid_t group = getegid() + 1;
        if (chown(QFile::encodeName(fileName), uid_t(-1), group) != 0)
            QSKIP("Only root may choose any group.");
        QCOMPARE(saveFile(fileName, "new"), QString());
        QCOMPARE(QFileInfo(fileName).groupId(), group);
    }

    /// "../" leads on from where the folder really is, not from where its name stands.
    void writesToTheEndOfALink_data()
    {
        QTest::addColumn<QString>("target");
        QTest::addColumn<bool>("exists");
        QTest::newRow("relative") << u"../shared/a"_s << true;
        QTest::newRow("target is gone") << u"../shared/a"_s << false;
        // The absolute path is known only once the temporary folder exists, so an empty target
        // stands for it.
        QTest::newRow("absolute") << QString() << true;
    }
    void writesToTheEndOfALink()
    {
        QFETCH(const QString, target);
        QFETCH(const bool, exists);
        const QTemporaryDir root;
        const QDir folder(root.path());
        for (const QString &name : { u"data/project"_s, u"data/shared"_s, u"home/shared"_s })
            QVERIFY(folder.mkpath(name));
        const QString real = folder.filePath(u"data/shared/a"_s);
        const QString other = folder.filePath(u"home/shared/a"_s);
        const QString link = folder.filePath(u"home/project/a"_s);
        // The link home/project/a really lies in data/project. From there "../shared/a" is
        // data/shared/a, the real file, while working on the names alone would give home/shared/a,
        // the other one.
        QVERIFY(QFile::link(u"../data/project"_s, folder.filePath(u"home/project"_s)));
        QVERIFY(QFile::link(target.isEmpty() ? real : target, link));
        // The other file is there in each row, so that a write to the wrong place shows in its
        // content.
        QVERIFY(writeFile(other, "other") && (!exists || writeFile(real, "old")));

        QCOMPARE(saveFile(link, "new"), QString());
        QCOMPARE(fileContent(real), "new"_ba);
        QCOMPARE(fileContent(other), "other"_ba);
        QVERIFY(QFileInfo(link).isSymLink());

        // Without its folder the target cannot be created. The save has to report that and must
        // not turn to the other file.
        QVERIFY(QFile::remove(real) && folder.rmdir(u"data/shared"_s));
        QCOMPARE(saveFile(link, "lost"), u"No such file or directory"_s);
        QCOMPARE(fileContent(other), "other"_ba);

        QVERIFY(!KnownFiles::isChanged(link));
        QVERIFY(writeFile(link, "a file in its place"));
        QVERIFY(KnownFiles::isChanged(link));
    }

    void fullDisk_data()
    {
        QTest::addColumn<int>("size");
        QTest::addColumn<bool>("waits");
        QTest::newRow("written when the file closes") << 1000 << true;
        QTest::newRow("written at once") << 100000 << true;
        QTest::newRow("without waiting") << 1000 << false;
    }
    void fullDisk()
    {
        QFETCH(const int, size);
        QFETCH(const bool, waits);
        const QTemporaryDir folder;
        const QString fileName = folder.filePath(u"a"_s);
        QCOMPARE(saveFile(fileName, "old"), QString());

        // By default this signal ends the process. Ignored, it lets the write fail with an error
        // instead.
        std::signal(SIGXFSZ, SIG_IGN);
        rlimit unlimited{};
        getrlimit(RLIMIT_FSIZE, &unlimited);
        // Only the soft limit drops to 100 bytes. The hard limit stays, because a process without
        // privileges could not raise it again.
        const rlimit full{ 100, unlimited.rlim_max };
        setrlimit(RLIMIT_FSIZE, &full);
        const QByteArray content(size, 'x');
        const QString error
            = waits ? saveFile(fileName, content) : saveWithoutWaiting(fileName, content);
        // This comes before the checks, since a failing one returns at once and would leave the
        // limit on for later tests.
        setrlimit(RLIMIT_FSIZE, &unlimited);

        QCOMPARE(error, u"File too large"_s);
        QFile file(fileName);
        QVERIFY(file.open(QIODevice::ReadOnly));
        QCOMPARE(file.readAll(), "old"_ba);
        // The failed save must not leave a partly written file beside the old one.
        QCOMPARE(QDir(folder.path()).entryList(QDir::Files).size(), 1);
    }
};

QTEST_GUILESS_MAIN(tst_SaveFile)
#include "tst_savefile.moc"
