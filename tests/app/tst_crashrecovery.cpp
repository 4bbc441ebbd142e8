/*
 * Plays through what is left after a crash and what the next start makes of it. Destroying a
 * CrashRecovery without clear() stands for the crash, and a new object stands for the next start
 * or another window. projectOpened() comes first in most tests, then a change that
 * ModifiedNamespaces announces, then autoSave(), which writes the copies and their list
 * restore.ini. restoreModel() of a later object asks the user and returns the project to open, or
 * an empty text.
 */
#include "app/crashrecovery.h"
#include "core/savefile.h"
#include "modelfiles/binaryexporter.h"
#include "nodes/uadatatype.h"
#include "project/loadedmodels.h"
#include "project/projectmodel.h"
#include "services/models/modifiednamespaces.h"
#include "support/basemodel.h"
#include "support/filecontent.h"
#include "support/messages.h"
#include "support/tracelines.h"

#include <QDir>
#include <QSettings>
#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;
using Answer = UserMessage::Answer;

class tst_CrashRecovery : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        m_pFolder = std::make_unique<QTemporaryDir>();
        QVERIFY(QDir(m_pFolder->path()).mkpath(u"tmp"_s));
        QVERIFY(QDir(m_pFolder->path()).mkpath(u"other"_s));
        // The recovery folder lies below the temporary folder, so each test gets an empty one of
        // its own.
        qputenv("TMPDIR", QFile::encodeName(path(u"tmp"_s)));
        m_pProject = std::make_unique<ProjectModel>();
        BaseModel::create();
        for (const QString &uri : { u"urn:base"_s, u"urn:a"_s, u"urn:b"_s })
            UaNodeId::createNamespaces(uri);
        addModel(1, path(u"a.ua"_s));
        // Both model files are called a.ua, so their copies in the one recovery folder need
        // different names: a.ua and a-2.ua.
        addModel(2, path(u"other/a.ua"_s));
    }
    void cleanup()
    {
        m_pProject.reset();
        clearLoadedModels();
    }

    void restoresWhatACrashLeft()
    {
        const QByteArray first = changeAndCrash();
        QCOMPARE(copies(), (QStringList{ u"a-2.ua"_s, u"a.ua"_s }));
        const QByteArray second = fileContent(path(u"other/a.ua"_s));
        // Without its copy the second model cannot be restored, and its file must stay as it was
        // saved.
        QVERIFY(QFile::remove(copy(u"a-2.ua"_s)));
        QFile file(path(u"a.ua"_s)); // with another time, but the same content
        QVERIFY(file.open(QIODevice::ReadWrite));
        // What counts is that the file still has the content of the last saving; ten seconds of
        // difference must not prevent the restoring.
        QVERIFY(file.setFileTime(QDateTime::currentDateTime().addSecs(10),
                                 QFileDevice::FileModificationTime));
        file.close();

        Messages messages;
        messages.answers = { Answer::Yes };
        CrashRecovery recovery;
        QCOMPARE(recovery.restoreModel(), path(u"p.tt2pro"_s));
        QCOMPARE(messages.titles, QStringList{ u"Restore Unsaved Project"_s });
        QCOMPARE(fileContent(path(u"a.ua"_s)), first);
        QCOMPARE(fileContent(path(u"other/a.ua"_s)), second);
        QCOMPARE(copies(), QStringList());
        QVERIFY(QSettings(copy(u"restore.ini"_s), QSettings::IniFormat).allKeys().isEmpty());
        QCOMPARE(recovery.restoreModel(), QString());
        QCOMPARE(messages.titles.size(), 1);

        // The type dictionaries of the copy are those of the last saving.
        UaDataType::ms_lstNamespaces.append(u"urn:a"_s);
        // Opening the restored project writes a.bsd for the namespace just listed, and the model
        // does not count as modified through that.
        recovery.projectOpened(path(u"p.tt2pro"_s));
        QVERIFY(QFile::exists(path(u"a.bsd"_s)));
        QVERIFY(!ModifiedNamespaces::getInstance()->isNamespaceModified(1));
    }

    void answerNo()
    {
        const QByteArray saved = fileContent(path(u"a.ua"_s));
        (void)changeAndCrash();
        Messages messages;
        // No discards the copies for good, unlike Cancel in the next test.
        messages.answers = { Answer::No };
        QCOMPARE(CrashRecovery().restoreModel(), QString());
        QCOMPARE(fileContent(path(u"a.ua"_s)), saved);
        QCOMPARE(copies(), QStringList());
    }

    /// Whatever happens in the meantime.
    void aClosedQuestionComesAgain()
    {
        const QByteArray unsaved = changeAndCrash();
        Messages messages;
        // Each round is a start in which the question is closed and work goes on. Neither a new
        // automatic saving nor clear() may touch the copies that still wait for an answer.
        for (int start = 0; start < 2; ++start) {
            messages.answers = { Answer::Cancel };
            CrashRecovery recovery;
            QCOMPARE(recovery.restoreModel(), QString());
            recovery.projectOpened(path(u"p.tt2pro"_s));
            change(1);
            recovery.autoSave();
            recovery.clear();
        }
        QCOMPARE(CrashRecovery().restoreModel(), path(u"p.tt2pro"_s));
        QCOMPARE(fileContent(path(u"a.ua"_s)), unsaved);
    }

    void twoWindowsOnOneModel()
    {
        auto first = std::make_unique<CrashRecovery>();
        const QByteArray firstCopy = changeIn(*first, u"Fan"_s);
        auto second = std::make_unique<CrashRecovery>();
        const QByteArray secondCopy = changeIn(*second, u"Lamp"_s);
        // Both windows were alive together, so each has kept its own copy of a.ua. The file can
        // take one of them: the first is restored, the second is reported as not restored.
        first.reset();
        second.reset();
        const Messages messages;
        (void)CrashRecovery().restoreModel();
        QCOMPARE(messages.titles, (QStringList{ u"Restore Unsaved Project"_s, u"Not Restored"_s }));
        QCOMPARE(fileContent(path(u"a.ua"_s)), firstCopy);
        // The message has the path of the remaining copy after its first line break.
        QCOMPARE(fileContent(messages.texts.last().section(u'\n', 1)), secondCopy);
    }

    void triesAgainToListTheCopies()
    {
        TraceLines lines;
        {
            CrashRecovery recovery;
            recovery.projectOpened(path(u"p.tt2pro"_s));
            QVERIFY(QFile::remove(copy(u"restore.ini"_s)));
            // A folder with the name of the list makes writing the list fail, while the copy
            // itself can still be written. Once the folder is gone, the next autoSave() has to
            // make up for it.
            QVERIFY(QDir().mkdir(copy(u"restore.ini"_s)));
            change(1);
            recovery.autoSave();
            QVERIFY(lines.take().contains("After a crash the program would not know"_L1));
            QVERIFY(QDir().rmdir(copy(u"restore.ini"_s)));
            change(1);
            recovery.autoSave();
        }
        const Messages messages;
        QCOMPARE(CrashRecovery().restoreModel(), path(u"p.tt2pro"_s));
        QCOMPARE(fileContent(path(u"a.ua"_s)), BinaryExporter::fileContent(1));
    }

    void copiesAfterTheFolderWasCleaned()
    {
        {
            CrashRecovery recovery;
            recovery.projectOpened(path(u"p.tt2pro"_s));
            // Folder, list and copies vanish while the program runs, so the next autoSave() has to
            // create all of them again.
            QVERIFY(recoveryFolder().removeRecursively());
            change(1);
            recovery.autoSave();
        }
        const Messages messages;
        QCOMPARE(CrashRecovery().restoreModel(), path(u"p.tt2pro"_s));
        QCOMPARE(fileContent(path(u"a.ua"_s)), BinaryExporter::fileContent(1));
    }

    void anotherWindowTakesTheCleanedFolder()
    {
        CrashRecovery first;
        first.projectOpened(path(u"p.tt2pro"_s));
        QVERIFY(recoveryFolder().removeRecursively());
        CrashRecovery second;
        // The second window saves first and so gets the place that the first one had before the
        // cleaning. The first must notice this and move to window2, and its clear() must leave the
        // copy of the other alone.
        const QByteArray secondCopy = changeIn(second, u"Lamp"_s);
        const QByteArray firstCopy = changeIn(first, u"Fan"_s);
        QCOMPARE(fileContent(copy(u"a.ua"_s)), secondCopy);
        QCOMPARE(fileContent(copy(u"window2/a.ua"_s)), firstCopy);
        first.clear();
        QCOMPARE(fileContent(copy(u"a.ua"_s)), secondCopy);
    }

    /// Who cleans the folder takes the oldest files first.
    void aCopyThatWasCleanedIsWrittenAnew()
    {
        CrashRecovery recovery;
        const QByteArray unsaved = changeIn(recovery, u"Fan"_s);
        QVERIFY(QFile::remove(copy(u"a.ua"_s)));
        // The first model has not changed since its copy was lost, so no new change draws
        // attention to it.
        change(2);
        recovery.autoSave();
        // Qt sends this event to a window that a modal dialog blocks. Here it goes to a plain
        // object that the recovery watches as an event filter.
        QEvent dialogOpens(QEvent::WindowBlocked);
        QObject window;
        window.installEventFilter(&recovery);
        QCoreApplication::sendEvent(&window, &dialogOpens);
        QTRY_COMPARE(fileContent(copy(u"a.ua"_s)), unsaved);
    }

    // The only copy of somebody's work is never deleted, and never replaces what somebody else
    // wrote.
    void setsAside_data()
    {
        QTest::addColumn<QString>("fault");
        QTest::newRow("the file has moved") << u"moved"_s;
        QTest::newRow("the copy is damaged") << u"damaged"_s;
        QTest::newRow("the file was replaced") << u"replaced"_s;
        QTest::newRow("the copy lacks references") << u"incomplete"_s;
    }
    void setsAside()
    {
        QFETCH(const QString, fault);
        // Must be set before the copy is made, as the crash ends the object that knows of it.
        m_pProject->models().first()->setLostReferences(fault == "incomplete"_L1);
        (void)changeAndCrash();
        QVERIFY(QFile::remove(copy(u"a-2.ua"_s)));
        if (fault == "moved"_L1) {
            QVERIFY(QFile::remove(path(u"a.ua"_s)));
        } else if (fault == "damaged"_L1) {
            QCOMPARE(saveFile(copy(u"a.ua"_s), "nothing"), QString());
        } else if (fault == "replaced"_L1) {
            QVERIFY(writeFile(path(u"a.ua"_s), BinaryExporter::fileContent(2)));
        }
        // Both are read after the fault was made: even a damaged copy must be kept byte for byte,
        // and the model file must stay as the fault left it.
        const QByteArray before = fileContent(path(u"a.ua"_s));
        const QByteArray unsaved = fileContent(copy(u"a.ua"_s));

        const Messages messages; // says yes
        TraceLines lines;
        (void)CrashRecovery().restoreModel();
        // One is the question, the other tells where the copy was put.
        QCOMPARE(messages.titles.size(), 2);
        QCOMPARE(fileContent(path(u"a.ua"_s)), before);
        const QStringList kept = recoveryFolder().entryList({ u"a.ua.*.unrestored"_s });
        QCOMPARE(kept.size(), 1);
        QCOMPARE(fileContent(copy(kept.first())), unsaved);
        QVERIFY(lines.take().contains(kept.first()));
        QVERIFY(messages.texts.last().endsWith(kept.first()));
    }

    /// The model file is complete, the copy is still there, and so is the lock of the list.
    void crashAtTheEndOfSaving()
    {
        const QByteArray saved = changeAndCrash();
        QVERIFY(QFile::remove(copy(u"a-2.ua"_s)));
        // File and copy are now equal, so nothing is unsaved: the next start asks nothing and
        // removes the copy along with the lock.
        QCOMPARE(saveFile(path(u"a.ua"_s), saved), QString());
        QVERIFY(writeFile(copy(u"restore.ini.lock"_s), {}));
        const Messages messages;
        QCOMPARE(CrashRecovery().restoreModel(), QString());
        QCOMPARE(messages.titles, QStringList());
        QCOMPARE(recoveryFolder().entryList({ u"a.*"_s, u"*.lock"_s }), QStringList());
    }

    void nodeSetStaysNodeSet()
    {
        // The copy is in the binary format and must not end up in an XML file, so it is restored
        // beside it as a.restored.ua.
        m_pProject->models().first()->setFileName(path(u"a.xml"_s));
        QCOMPARE(saveFile(path(u"a.xml"_s), "<UANodeSet/>"), QString());
        const QByteArray unsaved = changeAndCrash();
        const Messages messages;
        (void)CrashRecovery().restoreModel();
        QCOMPARE(fileContent(path(u"a.xml"_s)), "<UANodeSet/>"_ba);
        QCOMPARE(fileContent(path(u"a.restored.ua"_s)), unsaved);
        QVERIFY(messages.texts.last().contains(path(u"a.restored.ua"_s)));
    }

    void savedAndClosed()
    {
        CrashRecovery recovery;
        recovery.projectOpened(path(u"p.tt2pro"_s));
        change(1);
        change(2);
        recovery.autoSave();
        ModifiedNamespaces::getInstance()->namespaceSaved(1);
        QCOMPARE(copies(), QStringList{ u"a-2.ua"_s });
        // QSettings gives a list with one entry back as a plain text, so the expected value is no
        // list. That entry is the second model, the one still unsaved.
        QCOMPARE(QSettings(copy(u"restore.ini"_s), QSettings::IniFormat).value(u"Models/Sources"_s),
                 QVariant(path(u"other/a.ua"_s)));
        recovery.clear();
        QCOMPARE(recoveryFolder().entryList({ u"*.ua"_s, u"*.tt2pro"_s }), QStringList());
    }

    /// What one holds back may have the name of another one's file.
    void projectsShareNoGeneratedFiles()
    {
        const auto folderOf = [this](const QString &project) {
            CrashRecovery recovery;
            recovery.projectOpened(path(project));
            return recovery.generatedFolder();
        };
        QVERIFY(folderOf(u"p.tt2pro"_s) != folderOf(u"q.tt2pro"_s));
        // Two objects in turn get the same folder, so a project finds its generated files again at
        // the next start.
        QCOMPARE(folderOf(u"p.tt2pro"_s), folderOf(u"p.tt2pro"_s));
    }

    void secondWindow()
    {
        auto first = std::make_unique<CrashRecovery>();
        auto second = std::make_unique<CrashRecovery>();
        QVERIFY(first->generatedFolder() != second->generatedFolder());
        change(1);
        // This window has opened no project, and its change is copied all the same.
        second->autoSave();
        Messages messages;
        QCOMPARE(first->restoreModel(), QString()); // the other one is alive
        QVERIFY(messages.titles.isEmpty());
        second.reset();
        (void)first->restoreModel();
        QCOMPARE(messages.titles.size(), 1);
    }

    void largeModelsWait()
    {
        for (quint32 i = 0; i < 10'000; ++i)
            BaseModel::add(ZuVideNode::Object, UaNodeId(6000 + i, 1), u"Pump"_s);
        CrashRecovery recovery;
        recovery.projectOpened(path(u"p.tt2pro"_s));
        QObject window;
        window.installEventFilter(&recovery);
        change(1);
        // The model is too large to be copied at once here, so autoSave() leaves it until a dialog
        // opens. Even then the copying starts later, with the next events.
        recovery.autoSave();
        QCOMPARE(copies(), QStringList());
        QEvent dialogOpens(QEvent::WindowBlocked);
        QCoreApplication::sendEvent(&window, &dialogOpens);
        QCOMPARE(copies(), QStringList()); // the dialog does not wait for it
        QTRY_COMPARE(copies(), QStringList{ u"a.ua"_s });
        QCOMPARE(fileContent(copy(u"a.ua"_s)), BinaryExporter::fileContent(1));

        change(1);
        QCoreApplication::sendEvent(&window, &dialogOpens);
        QCoreApplication::processEvents();
        // The half-made copy would mix two states. The notice after the deletion has to stop it,
        // and a new copy must follow without another dialog.
        delete ZuVideNode::findNode({ 6000, 1 }); // while it is being copied
        change(1);
        QTRY_COMPARE(fileContent(copy(u"a.ua"_s)), BinaryExporter::fileContent(1));

        delete ZuVideNode::findNode({ 6001, 1 });
        change(1);
        QCoreApplication::sendEvent(&window, &dialogOpens);
        QCoreApplication::processEvents();
        change(2); // nobody but the interrupted copy knows of the other model any more
        QTRY_COMPARE(fileContent(copy(u"a.ua"_s)), BinaryExporter::fileContent(1));

        change(1); // by the very command that opens the dialog
        QCoreApplication::sendEvent(&window, &dialogOpens);
        QCoreApplication::processEvents();
        ModifiedNamespaces::getInstance()->namespaceSaved(1); // while it is being copied
        // Nothing signals that a copy will not come, so many rounds of events give a late one the
        // chance to show up.
        for (int round = 0; round < 100; ++round)
            QCoreApplication::processEvents();
        QCOMPARE(copies(), QStringList{ u"a-2.ua"_s });
    }

    // Another user could have prepared the folder.
    void unsafeFolder()
    {
        // The link takes the usual name, and the recovery has to choose a folder with a longer
        // name instead of following it.
        QVERIFY(QFile::link(path(u"other"_s), path(u"tmp/velmora"_s)));
        CrashRecovery recovery;
        QVERIFY(recovery.generatedFolder().startsWith(path(u"tmp/velmora-"_s)));
        const QFileInfo folder(recovery.generatedFolder().section("/generated"_L1, 0, 0));
        // The mask 0xFFF drops the owner bits and keeps those for user, group and others. The
        // three user bits make 0x700, so group and others must have no rights.
        QCOMPARE(folder.permissions() & 0xFFF, QFile::ReadUser | QFile::WriteUser | QFile::ExeUser);
    }

private:
    QString path(const QString &name) const { return m_pFolder->filePath(name); }
    QDir recoveryFolder() const { return { path(u"tmp/velmora/quorvane"_s) }; }
    QString copy(const QString &name) const { return recoveryFolder().filePath(name); }
    // Sorted by name, which puts a-2.ua before a.ua. Copies in subfolders such as window2 and
    // files ending in .unrestored are not listed.
    QStringList copies() const { return recoveryFolder().entryList({ u"*.ua"_s }); }

    void addModel(quint16 index, const QString &fileName) const
    {
        const QString uri = UaNodeId::namespaceUri(index);
        BaseModel::add(ZuVideNode::Object, UaNodeId(5001, index), u"Pump"_s);
        // The file is saved with the name Pump, so later changes exist in memory alone until a
        // copy is made.
        QVERIFY(BinaryExporter().saveFile(fileName, uri));
        m_pProject->addModel(std::make_unique<ProjectModelNodeModel>(u"a"_s, fileName, uri));
    }

    static void change(quint16 index)
    {
        // A repeated call sets the same name, so the content stays equal, but the notice goes out
        // again.
        ZuVideNode::findNode({ 5001, index })->setBrowseName({ u"Valve"_s, index });
        ModifiedNamespaces::getInstance()->namespaceMofified(index);
    }

    /// Returns the copy.
    QByteArray changeIn(CrashRecovery &recovery, const QString &name) const
    {
        recovery.projectOpened(path(u"p.tt2pro"_s));
        ZuVideNode::findNode({ 5001, 1 })->setBrowseName({ name, 1 });
        ModifiedNamespaces::getInstance()->namespaceMofified(1);
        recovery.autoSave();
        // This is the model encoded from memory, which tests compare with the file that autoSave()
        // wrote.
        return BinaryExporter::fileContent(1);
    }

    /// Returns what the first model then was.
    QByteArray changeAndCrash() const
    {
        // Leaving the method destroys the recovery without clear(), so copies and list stay behind
        // as after a crash. The nodes in memory keep their changes.
        CrashRecovery recovery;
        recovery.projectOpened(path(u"p.tt2pro"_s));
        change(1);
        recovery.autoSave();
        change(2);
        recovery.autoSave();
        return BinaryExporter::fileContent(1);
    }

    std::unique_ptr<QTemporaryDir> m_pFolder;
    std::unique_ptr<ProjectModel> m_pProject;
};

QTEST_MAIN(tst_CrashRecovery)
#include "tst_crashrecovery.moc"
