/*
 * Drives four project dialogs through their own buttons, checkboxes and line edit, then checks
 * their results, the stored settings and the files on disk. Before each test and each data row,
 * init() makes a new temporary folder. It serves as the place for user settings and as the root of
 * the relative paths that write() and read() take. The dialogs are mostly left hidden, since
 * click() and accept() work without a window. Only the keyboard test shows one.
 */
#include "core/quorvanesettings.h"
#include "dialogs/project/dialogcopytempfiles.h"
#include "dialogs/project/dialogoutputpath.h"
#include "dialogs/project/dialogoverwritefiles.h"
#include "dialogs/project/dialogsavechanges.h"
#include "project/projectmodel.h"
#include "support/filecontent.h"
#include "support/messages.h"
#include "support/user.h"

#include <QCheckBox>
#include <QDir>
#include <QLineEdit>
#include <QPushButton>
#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

// Compares the whole text, including the ampersand that marks the shortcut key, because text()
// returns it unchanged. Callers use the result at once, so the text has to belong to a button that
// the dialog has already created.
template <typename Button>
static Button *button(const QDialog &dialog, const QString &text)
{
    for (Button *candidate : dialog.findChildren<Button *>()) {
        if (candidate->text() == text)
            return candidate;
    }
    return nullptr;
}

class Keep final : public OverwriteQuestion
{
public:
    // The qualifier is needed: inside this class the plain name Keep means the class itself, not
    // the enumerator.
    int answer(const QString &, bool) override { return OverwriteQuestion::Keep; }
};

class tst_OutputDialogs : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        m_pFolder = std::make_unique<QTemporaryDir>();
        // setPath() only affects QSettings objects created later, so it has to run before a test
        // makes a dialog or a SettingsStore.
        QSettings::setPath(QSettings::IniFormat, QSettings::UserScope, m_pFolder->path());
    }

    // An invalid QVariant in the last column means that the click stores no answer. "YesTo&All"
    // yields 1 or 2 depending on the implementation flag, yet both rows store 1, because the flag
    // is saved under a key of its own.
    void overwriteFiles_data()
    {
        QTest::addColumn<QString>("clicked");
        QTest::addColumn<bool>("implementation");
        QTest::addColumn<int>("answer");
        QTest::addColumn<QVariant>("stored");
        QTest::newRow("yes") << u"&Yes"_s << true << 0 << QVariant();
        QTest::newRow("yes to all") << u"YesTo&All"_s << false << 1 << QVariant(1);
        QTest::newRow("really all") << u"YesTo&All"_s << true << 2 << QVariant(1);
        QTest::newRow("no") << u"&No"_s << false << 3 << QVariant();
        QTest::newRow("no to all") << u"NoToAll"_s << true << 4 << QVariant(4);
    }
    // Clicks the same button twice on one dialog: first without the tick, which must leave the
    // settings alone, then with it, which must store the answer.
    void overwriteFiles()
    {
        QFETCH(const QString, clicked);
        QFETCH(const bool, implementation);

        DialogOverwriteFiles dialog(u"/out/pump.h"_s);
        dialog.setImplementationChecked(implementation);
        // focusWidget() also names the chosen child while the dialog is hidden. Implementation
        // files start on the cautious "&No", other files on "YesTo&All".
        QCOMPARE(dialog.focusWidget(),
                 button<QPushButton>(dialog, implementation ? u"&No"_s : u"YesTo&All"_s));
        button<QPushButton>(dialog, clicked)->click();
        QCOMPARE(dialog.result(), int(QDialog::Accepted));
        QTEST(int(dialog.overwiteResult()), "answer");
        QVERIFY(!SettingsStore().contains(u"Codegeneration/OverwriteFiles"_s));

        button<QCheckBox>(dialog, u"Don't ask again"_s)->click();
        button<QPushButton>(dialog, clicked)->click();
        QFETCH(const QVariant, stored);
        // Without a stored answer both sides turn into 0, so the rows "yes" and "no" pass when the
        // key is absent.
        QCOMPARE(SettingsStore().value(u"Codegeneration/OverwriteFiles"_s).toInt(), stored.toInt());
        if (stored.isValid())
            QCOMPARE(
                SettingsStore().value(u"Codegeneration/OverwriteImplementationFiles"_s).toBool(),
                implementation);
    }

    // Clicking the checkbox may move the focus, so Return goes to whichever child has it
    // afterwards. It must still give the answer that suits the kind of file: WriteAll for false,
    // Keep for true.
    void returnAfterATick()
    {
        for (const bool implementation : { false, true }) {
            DialogOverwriteFiles dialog(u"/out/pump.h"_s);
            dialog.setImplementationChecked(implementation);
            User::show(&dialog);
            User::click(&dialog, u"Don't ask again"_s);
            QTest::keyClick(dialog.focusWidget(), Qt::Key_Return);
            QCOMPARE(dialog.overwiteResult(),
                     implementation ? OverwriteQuestion::Keep : OverwriteQuestion::WriteAll);
        }
    }

    // Of five files in the work folder four are ticked. Two of them can be copied, c.h and
    // model.ua can't, and b.h is left out to show that unticked files stay untouched on both
    // sides.
    void copyTempFiles()
    {
        for (const QString &name : { u"a.h"_s, u"b.h"_s, u"c.h"_s, u"model.ua"_s, u"new.h"_s })
            write(u"work"_s, name, "new");
        for (const QString &name : { u"a.h"_s, u"b.h"_s, u"model.ua"_s })
            write(u"out"_s, name, "old");
        QVERIFY(QDir(m_pFolder->path()).mkpath(u"out/c.h"_s)); // can't be replaced
        ProjectModel project;
        // The project lists out/model.ua as one of its models. That is why the dialog must refuse
        // to replace this file although it is ticked.
        project.addModel(std::make_unique<ProjectModelNodeModel>(
            QString(), m_pFolder->filePath(u"out/model.ua"_s), QString()));

        const Messages messages;
        DialogCopyTempFiles dialog(m_pFolder->filePath(u"work"_s), m_pFolder->filePath(u"out"_s));
        for (const QString &name : { u"a.h"_s, u"c.h"_s, u"model.ua"_s, u"new.h"_s })
            button<QCheckBox>(dialog, name)->setChecked(true);
        dialog.accept();
        QCOMPARE(read(u"out/a.h"_s), "new"_ba);
        QCOMPARE(read(u"out/new.h"_s), "new"_ba);
        QCOMPARE(read(u"out/b.h"_s), "old"_ba);
        QCOMPARE(read(u"out/model.ua"_s), "old"_ba);
        // Copied files leave the work folder. The unticked b.h and the two that failed remain, in
        // the name order that entryList() uses by default.
        QCOMPARE(QDir(m_pFolder->filePath(u"work"_s)).entryList(QDir::Files),
                 (QStringList{ u"b.h"_s, u"c.h"_s, u"model.ua"_s }));
        // Both failures are looked for in the first message, so they must be reported together.
        // value(0) gives an empty text if there was no message, and the check then fails normally.
        QVERIFY(messages.texts.value(0).contains("c.h: "_L1));
        QVERIFY(messages.texts.value(0).contains("model.ua: "_L1));
    }

    /// Those that code generation held back, with the mark that it left beside them.
    void copiedFilesKeepWhatPeopleWrote()
    {
        GeneratedFiles files(m_pFolder->filePath(u"out"_s));
        Keep question;
        files.setWorkFolder(m_pFolder->filePath(u"work"_s));
        files.setQuestion(&question);
        QVERIFY(files.prepareWorkFolder());
        for (const QString &name : { u"a.h"_s, u"b.cpp"_s }) {
            write(u"out"_s, name, "old");
            QCOMPARE(files.add({ name, name == u"b.cpp"_s, u"new"_s }), QString());
        }
        // The question is answered with Keep, so the old files stay in "out" and the new texts
        // wait in the work folder for the dialog.
        QVERIFY(files.deliver());

        DialogCopyTempFiles dialog(m_pFolder->filePath(u"work"_s), m_pFolder->filePath(u"out"_s));
        for (const QString &name : { u"a.h"_s, u"b.cpp"_s })
            button<QCheckBox>(dialog, name)->setChecked(true);
        dialog.accept();
        QCOMPARE(read(u"out/b.cpp"_s), "new"_ba);
        QCOMPARE(read(u"out/b.cpp.orig"_s), "old"_ba);
        // The five entries are ".", "..", a.h, b.cpp and b.cpp.orig. So only b.cpp gets a backup,
        // and nothing else may be left behind.
        QCOMPARE(QDir(m_pFolder->filePath(u"out"_s)).count(), 5U); // with "." and ".."
    }

    void outputPath()
    {
        DialogOutputpath dialog(u"/no/such/folder"_s, m_pFolder->path());
        const auto *ok = button<QPushButton>(dialog, u"&Ok"_s);
        QVERIFY(!ok->isEnabled());
        auto *text = dialog.findChild<QLineEdit *>();
        text->clear();
        QVERIFY(!ok->isEnabled());
        // Cleaned up, this path would be the existing folder. As written it leads through "x",
        // which doesn't exist, so it is refused.
        text->setText(m_pFolder->path() + "/x/.."_L1);
        QVERIFY(!ok->isEnabled());
        text->setText(m_pFolder->path());
        QVERIFY(ok->isEnabled());
        QCOMPARE(dialog.outputPath(), m_pFolder->path() + u'/');
        // A relative path is resolved against the folder given as the second constructor argument,
        // hence the result "code/" below it at the end.
        text->setText(u"code"_s);
        QVERIFY(!ok->isEnabled());
        QVERIFY(QDir(m_pFolder->path()).mkdir(u"code"_s)); // outside the program
        // The text hasn't changed, so only the return of the focus can make the dialog look at the
        // disk again. The signal is emitted by hand to imitate that.
        emit qGuiApp->focusWindowChanged(nullptr);
        QVERIFY(ok->isEnabled());
        QCOMPARE(dialog.outputPath(), m_pFolder->filePath(u"code/"_s));
    }

    void saveQuestionKnowsItsAnswer()
    {
        using enum DialogSaveChanges::Answer;
        for (const auto &[text, answer] :
             { std::pair(u"&Save"_s, Save), std::pair(u"&Close"_s, Close),
               std::pair(u"&Cancel"_s, Cancel) }) {
            DialogSaveChanges dialog;
            button<QPushButton>(dialog, text)->click();
            QCOMPARE(dialog.answer(), answer);
            // Close counts as accepted just like Save, so a caller has to ask answer() to tell the
            // two apart.
            QCOMPARE(dialog.result() == QDialog::Accepted, answer != Cancel);
        }
    }

private:
    // Creates the folder first, so tests can name one that doesn't exist yet.
    void write(const QString &folder, const QString &name, const QByteArray &text) const
    {
        QVERIFY(QDir(m_pFolder->path()).mkpath(folder));
        QVERIFY(writeFile(m_pFolder->filePath(folder + u'/' + name), text));
    }
    QByteArray read(const QString &path) const { return fileContent(m_pFolder->filePath(path)); }

    std::unique_ptr<QTemporaryDir> m_pFolder;
};

QTEST_MAIN(tst_OutputDialogs)
#include "tst_outputdialogs.moc"
