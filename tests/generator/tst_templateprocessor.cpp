/*
 * Runs small templates through TemplateProcessor and checks the trace and the files in the folder
 * "out". run() writes a signed main.tt2 and hands over to runMain(), which sets up a new processor
 * with a few variables, lets the test adjust it and processes the template. Answers plays the user
 * who is asked about overwriting, and FullDisk makes writing fail at a chosen moment. Together
 * they cover the language, its error messages, includes, and what happens to existing files when a
 * generation is delivered, held back, cancelled or fails.
 */
#include "generator/nodeidmodel.h"
#include "generator/templateprocessor.h"
#include "support/filecontent.h"
#include "support/testtemplates.h"

#include <QTemporaryDir>
#include <QTest>

#include <csignal>
#include <sys/resource.h>

using namespace Qt::StringLiterals;

namespace {

// Replies from a prepared list, front to back, and keeps the file once the list is empty. The
// questions are noted by file name, with "!" after those about an implementation.
class Answers final : public OverwriteQuestion
{
public:
    QList<int> answers;
    QStringList questions;
    // Runs in the middle of a question, when the new text has been generated but not yet
    // delivered. The tests fill the disk at this point.
    std::function<void()> whileAsking = [] {};

    int answer(const QString &fileName, bool implementation) override
    {
        questions.append(fileName.section(u'/', -1) + (implementation ? "!"_L1 : ""_L1));
        whileAsking();
        return answers.isEmpty() ? int(Keep) : answers.takeFirst();
    }
};

/// No file grows beyond 100 bytes while it lives.
class FullDisk
{
public:
    FullDisk()
    {
        // Exceeding the limit raises this signal, which ends the process by default. Ignored, it
        // lets the write fail with "File too large" instead.
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &m_old);
        // The hard limit stays as it was; the destructor could not raise the soft one again beyond
        // a lowered hard limit.
        const rlimit full{ 100, m_old.rlim_max };
        setrlimit(RLIMIT_FSIZE, &full);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &m_old); }
    Q_DISABLE_COPY_MOVE(FullDisk)

private:
    rlimit m_old{};
};

} // namespace

class tst_TemplateProcessor : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        m_pFolder = std::make_unique<QTemporaryDir>();
        QVERIFY(QDir().mkpath(m_pFolder->filePath(u"out"_s)));
        // Throws away what was traced before, so that a test can compare the whole trace with its
        // own lines.
        m_trace.take();
    }

    void text_data()
    {
        QTest::addColumn<QByteArray>("input");
        QTest::addColumn<QByteArray>("expected");

        // A lone $ is plain text, $${ gives ${ and %% at the start of a line gives %.
        QTest::newRow("escapes") << "${Name} costs $5, $${Name} too.\n%% of all\n"_ba
                                 << "Pump costs $5, ${Name} too.\n% of all\n"_ba;
        // A line that holds nothing but an empty expression vanishes, while the empty line written
        // after it stays. Instructions may be indented without leaving blanks behind.
        QTest::newRow("white space")
            << "int a;\n${Note}\n\n   % if Wide\nint b;\n   % else\nchar b;\n   % end\nint c; "
               "${Note}|\n"_ba
            << "int a;\n\nchar b;\nint c; |\n"_ba;
        QTest::newRow("Windows lines") << "  a\r\n\r\n% if Wide\r\n% end\r\n  b"_ba
                                       << "  a\n\n  b\n"_ba;
        // With n = 7 the division cuts off towards zero: 7 / 2 * 2 + 1 is 7 and -7 / 2 is -3. The
        // text "77" in m counts as a number, so m + 1 is 78.
        QTest::newRow("arithmetic")
            << "% set n = 7\n% set m = \"${n}${n}\"\n"
               "${n / 2 * 2 + 1} ${-n / 2} ${n > 10 or not (n == 7)} ${m + 1}\n"_ba
            << "7 -3 false 78\n"_ba;
        // An expression may stand inside a text in quotes and have quotes of its own; the escapes
        // around it are still resolved.
        QTest::newRow("quotes") << "${\"a \\\"${\"x\" == \"x\"}\\\" \\\\ $${\"}"_ba
                                << "a \"true\" \\ ${\n"_ba;
        QTest::newRow("branches")
            << "% for i in NodeIds\n% if i == 0\nnone\n% elif i == 1\none\n% else\nmore\n% end\n% end"_ba
            << "none\none\n"_ba;
        // The loop variable hides the n set before, which is 5 again after the loop. Comma is
        // empty for the last entry.
        QTest::newRow("loop") << "% set n = 5\n// ${NodeIds.Length}\n% for n in NodeIds\n"
                                 "${n.SymbolicName} = ${n.Identifier}${n.Comma}\n% end\n${n}\n"_ba
                              << "// 2\nPump = 1001,\nPump_Speed = 6001\n5\n"_ba;
        // Author is unknown and would be an error if it were read. The right side of "and" must
        // therefore be skipped when the left one is false.
        QTest::newRow("defined") << "${defined Name} ${defined Author and Author != \"\"}"_ba
                                 << "true false\n"_ba;
        // Properties of an empty value are empty too, at any depth, and are no error.
        QTest::newRow("empty stays empty") << "% set x = Note\n|${x.a.b}|"_ba
                                           << "||\n"_ba;
    }
    void text()
    {
        QFETCH(const QByteArray, input);
        QFETCH(const QByteArray, expected);
        // Wraps the input in a file block. Input without a final line break gets one, as the
        // closing instruction needs a line of its own.
        run("% file \"a\"\n" + input + (input.endsWith('\n') ? "% end\n" : "\n% end\n"));
        QCOMPARE(m_trace.take(),
                 u"Written: a\n1 files written, 0 unchanged, 0 not overwritten.\n"_s);
        QCOMPARE(output(u"a"_s), expected);
    }

    void errors_data()
    {
        QTest::addColumn<QByteArray>("input");
        QTest::addColumn<QString>("expected");

        // The expected text names the row and starts with the line in main.tt2 that the error has
        // to point to.
        const auto row = [](const char *input, const char *expected) {
            QTest::newRow(expected) << QByteArray(input) << QString::fromUtf8(expected);
        };
        row("% file \"a.h\"\nint a;\n% end\n% file \"b.h\"\n${Autor}\n% end",
            "5: unknown variable \"Autor\"");
        row("% set n = \"two\"\n% if n < 3\n% end", "2: \"two\" is not a whole number");
        row("\n% for x in NodeIds\n% if true\n% end", "2: \"for\" has no \"end\"");
        row("% if true\n% elif true\n% else\n\n", "1: \"if\" has no \"end\"");
        row("% if true\n% else\n% elif true\n% end", "3: \"elif\" without \"if\"");
        row("% end", "1: \"end\" without a block");
        row("% endif", "1: unknown instruction \"endif\"");
        row("% set a 5", "1: expected \"=\" before \"5\"");
        row("% set end = 5", "1: unexpected \"end\"");
        row("% message 1 +", "1: unexpected end of the line");
        row("% message \"a", "1: the text has no closing quote");
        row("% message 1 / 0", "1: division by zero");
        // The greatest signed number of 64 bits: the sum has to be refused and must not wrap
        // around.
        row("% message 9223372036854775807 + 1", "1: the number is out of range");
        row("% if \"yes\"\n% end", "1: \"yes\" is neither true nor false");
        row("% for x in M\n% end", "1: unknown list \"M\"");
        row("text", "1: text outside a file block");
        row("% file \"a\"\n% file \"b\"\n% end\n% end", "2: a file block inside a file block");
        row("% file \"a\"\n% end\n% file \"a\"\n% end", "3: \"a\" is written twice");
        row("% file \"../a.h\"\n% end", "1: \"../a.h\" is not a plain file name");
        // runMain() excludes this name, so that a template cannot overwrite the model it is
        // generated from.
        row("% file \"x.ua\"\n% end", "1: \"x.ua\" is a model file of this project");
        row("% include \"b.tt2\"", "1: cannot read \"b.tt2\"");
        row("% include \"plain.tt2\"", "1: \"plain.tt2\" is not signed with a known key");
        // The template includes itself, so without a limit it would not come to an end.
        row("% include \"main.tt2\"", "1: includes are nested more than 100 deep");
        // Nesting this deep would exhaust the stack if each bracket meant another call; it has to
        // end in an error and not in a crash.
        QTest::newRow("brackets") << "% message " + QByteArray(100000, '(')
                                  << u"1: the line is too long to calculate"_s;
        QTest::newRow("blocks") << "\n" + "% if true\n"_ba.repeated(100000)
                                << u"501: the blocks are nested too deeply"_s;
    }
    void errors()
    {
        QFETCH(const QByteArray, input);
        QFETCH(const QString, expected);
        // An empty file that was not written through m_templates and so has no signature, for the
        // row about plain.tt2.
        QFile plain(m_pFolder->filePath(u"plain.tt2"_s));
        QVERIFY(plain.open(QIODevice::WriteOnly));
        QVERIFY(!run(input));
        QCOMPARE(m_trace.take(), "main.tt2:"_L1 + expected + u'\n');
        QVERIFY(QDir(m_pFolder->filePath(u"out"_s)).isEmpty());
    }

    void includes()
    {
        QVERIFY(QDir().mkpath(m_pFolder->filePath(u"sub"_s)));
        // c.tt2 is named without its folder, since an include is looked up beside the template
        // that holds it.
        write(u"sub/b.tt2"_s, "x was ${x}\n% set x = x + 1\n% include \"c.tt2\"\n");
        write(u"sub/c.tt2"_s, "% # nothing but a comment\n");
        const QByteArray main = "% file \"a\"\n% set x = 1\n% include \"sub/b.tt2\"\n${x}\n% end\n";
        QVERIFY(run(main));
        // Included templates share the variables: x is still 1 in b.tt2 and 2 after it. c.tt2 adds
        // nothing, not even an empty line.
        QCOMPARE(output(u"a"_s), "x was 1\n2\n"_ba);
        QVERIFY(run(main, [](TemplateProcessor &processor) {
            processor.setGenerateDebugInformation(true);
        }));
        QCOMPARE(output(u"a"_s), "// sub/b.tt2:1\nx was 1\n// main.tt2:4\n2\n"_ba);

        write(u"sub/c.tt2"_s, "\n% endif\n");
        m_trace.take();
        QVERIFY(!run(main));
        QCOMPARE(m_trace.take(), u"sub/c.tt2:2: unknown instruction \"endif\"\n"_s);
    }

    /// Yesterday's file is no reason to write today's, or to ask.
    void datedLines()
    {
        const QByteArray main = "% file \"a\"\n// ${Date}\n${Name}\n% end\n";
        QVERIFY(run(main));
        const QByteArray today = output(u"a"_s);
        const QByteArray old = "// 1999-12-31\nPump\n";
        // Makes sure that the file really differs, or the comparison below would prove nothing.
        QVERIFY(today != old);
        writeOutput(u"a"_s, old);
        m_trace.take();
        QVERIFY(run(main));
        // The two texts differ in the date alone, so the old file stays with its old date.
        QCOMPARE(m_trace.take(), u"0 files written, 1 unchanged, 0 not overwritten.\n"_s);
        QCOMPARE(output(u"a"_s), old);

        // Here another line differs too, so the file is written, this time with today's date.
        writeOutput(u"a"_s, "// 1999-12-31\nValve\n");
        QVERIFY(run(main));
        QCOMPARE(output(u"a"_s), today);
    }

    void overwriting_data()
    {
        QTest::addColumn<QList<int>>("answers");
        QTest::addColumn<QStringList>("questions");
        QTest::addColumn<QString>("written"); ///< of the files a, b (implementation) and c

        // As the rows show, 0 writes the one file, 3 keeps it, 1 writes all files that are no
        // implementation, 2 writes those as well, and 4 keeps this file and the rest. After 1, 2
        // and 4 no further question follows.
        QTest::newRow("one by one")
            << QList{ 0, 3, 0 } << QStringList{ u"a"_s, u"b!"_s, u"c"_s } << u"ac"_s;
        QTest::newRow("all") << QList{ 1 } << QStringList{ u"a"_s } << u"ac"_s;
        QTest::newRow("all files") << QList{ 2 } << QStringList{ u"a"_s } << u"abc"_s;
        QTest::newRow("none") << QList{ 0, 4 } << QStringList{ u"a"_s, u"b!"_s } << u"a"_s;
    }
    void overwriting()
    {
        QFETCH(const QList<int>, answers);
        QFETCH(const QString, written);
        const QString work = m_pFolder->filePath(u"work"_s);
        QString files;
        QString kept;
        for (const QString &name : { u"a"_s, u"b"_s, u"c"_s }) {
            // Sorts the names into written and kept ones; the kept ones are expected in the work
            // folder at the end.
            writeOutput(name, "old");
            (written.contains(name) ? files : kept) += name;
        }
        Answers question;
        question.answers = answers;
        QVERIFY(run("% file \"a\"\nnew\n% end\n% file \"b\" implementation\nnew\n% end\n"
                    "% file \"c\"\nnew\n% end",
                    [&](TemplateProcessor &processor) {
                        processor.setWorkFolder(work);
                        processor.setOverwriteQuestion(&question);
                    }));
        QTEST(question.questions, "questions");
        for (const QString &name : { u"a"_s, u"b"_s, u"c"_s })
            QCOMPARE(output(name), written.contains(name) ? "new\n"_ba : "old"_ba);
        // The former text is saved beside an implementation that is overwritten. For a, an
        // ordinary file, there is no such copy, whatever the answer.
        QCOMPARE(output(u"a.orig"_s) + output(u"b.orig"_s),
                 written.contains(u'b') ? "old"_ba : QByteArray());
        QCOMPARE(QDir(work).entryList(QDir::Files).join(QString()), kept); // to copy by hand
    }

    /// Each model of a generation has a run: what one holds back outlasts the others.
    void heldBackFilesOfAllRuns()
    {
        const QString work = m_pFolder->filePath(u"work"_s);
        // Left over from an earlier generation, this file has to be gone at the end, while those
        // of the current runs stay.
        QVERIFY(QDir().mkpath(work) && writeFile(work + "/old"_L1, "of an earlier generation"));
        for (const QString &name : { u"shared"_s, u"1"_s, u"2"_s })
            writeOutput(name, "old");
        write(u"main.tt2"_s,
              "% file \"shared\"\nnew\n% end\n% file Name\nnew\n% end\n"
              "% if Name == \"3\"\n% error \"failed\"\n% end\n");
        Answers question;
        TemplateProcessor processor(&m_model, m_pFolder->filePath(u"out"_s), nullptr);
        processor.setWorkFolder(work);
        processor.setOverwriteQuestion(&question);
        // One processor does the three runs. The first asks about shared and 1, the second about 2
        // alone, since shared has been decided. The third fails before it delivers and must not
        // clear away what the others held back.
        for (const QString &name : { u"1"_s, u"2"_s, u"3"_s }) {
            processor.insertVariable(u"Name"_s, name);
            processor.processTemplate2(m_pFolder->filePath(u"main.tt2"_s));
        }
        QCOMPARE(question.questions, (QStringList{ u"shared"_s, u"1"_s, u"2"_s }));
        QCOMPARE(QDir(work).entryList(QDir::Files), (QStringList{ u"1"_s, u"2"_s, u"shared"_s }));
    }

    void withoutQuestionNobodysCodeIsLost()
    {
        writeOutput(u"a"_s, "old");
        writeOutput(u"b"_s, "old");
        QVERIFY(run("% file \"a\"\nnew\n% end\n% file \"b\" implementation\nnew\n% end"));
        QCOMPARE(output(u"a"_s), "new\n"_ba);
        // Without anyone to ask, an ordinary file is replaced but an implementation is kept and
        // reported.
        QCOMPARE(output(u"b"_s), "old"_ba);
        QVERIFY(m_trace.take().contains(u"Not overwritten: b\n"_s));
    }

    /// In files and folders of any name.
    void eachTextByHandStays()
    {
        // The first two rounds save two different texts under .orig and .orig2. The third finds
        // its text saved already, so no .orig3 is made. The %2 in the name would be replaced if it
        // got into a text that QString::arg() still has to fill.
        for (const QByteArray &text : { "first"_ba, "second"_ba, "first"_ba }) {
            writeOutput(u"b%2"_s, text);
            Answers question;
            question.answers = { OverwriteQuestion::WriteAllAndImplementation };
            QVERIFY(
                run("% file \"b%2\" implementation\nnew\n% end", [&](TemplateProcessor &processor) {
                    processor.setOverwriteQuestion(&question);
                }));
        }
        QCOMPARE(QDir(m_pFolder->filePath(u"out"_s)).entryList(QDir::Files),
                 (QStringList{ u"b%2"_s, u"b%2.orig"_s, u"b%2.orig2"_s }));
        QCOMPARE(output(u"b%2.orig"_s), "first"_ba);
        QCOMPARE(output(u"b%2.orig2"_s), "second"_ba);
        QVERIFY(m_trace.take().contains(u"What b%2 held before is now in b%2.orig2."_s));
    }

    void withoutRoomForTheTextByHandItStays()
    {
        const QByteArray old(1000, 'o');
        writeOutput(u"b"_s, old);
        std::optional<FullDisk> disk;
        Answers question;
        question.answers = { OverwriteQuestion::Write };
        // The limit starts with the question, so generating the short new text succeeds and saving
        // the 1000 bytes of the old one fails. As the old text has no copy then, the file must not
        // be overwritten.
        question.whileAsking = [&] { disk.emplace(); };
        QVERIFY(!run("% file \"b\" implementation\nnew\n% end", [&](TemplateProcessor &processor) {
            processor.setOverwriteQuestion(&question);
        }));
        // The optional lifts the limit when the test ends, also when a comparison returns early.
        QCOMPARE(output(u"b"_s), old);
        QVERIFY(m_trace.take().contains("b.orig: File too large"_L1));
    }

    void variablesOutliveRuns()
    {
        write(u"main.tt2"_s,
              "% if defined own\n% message \"lost\"\n% end\n"
              "% set own = 1\n% message Name\n% set Name = \"x\"\n");
        TemplateProcessor processor(&m_model, m_pFolder->filePath(u"out"_s), nullptr);
        processor.insertVariable(u"Name"_s, u"Pump"_s);
        processor.processTemplate2(m_pFolder->filePath(u"main.tt2"_s));
        processor.processTemplate2(m_pFolder->filePath(u"main.tt2"_s));
        // The template sets Name to "x" at its end, yet the second run prints Pump again: a value
        // inserted from outside is restored for the next run.
        QCOMPARE(m_trace.take().count(u"Pump\n"_s), 2);
    }

    void cancel()
    {
        write(u"b.tt2"_s, "never\n");
        const auto cancelSoon = [](TemplateProcessor &processor) {
            // The call waits in the event queue, so it takes effect once the processor handles
            // events, which has to happen before the first instruction prints its message.
            QMetaObject::invokeMethod(
                &processor, [&] { processor.sltCancel(); }, Qt::QueuedConnection);
        };
        QVERIFY(!run("% message \"never\"\n% file \"a\"\n% end\n", cancelSoon));
        QCOMPARE(m_trace.take(), u"Generating canceled by user.\n"_s);
        QVERIFY(QDir(m_pFolder->filePath(u"out"_s)).isEmpty());
    }

    /// The old file stays whole and what could not be written waits in the work folder.
    void fullDisk()
    {
        const QString work = m_pFolder->filePath(u"work"_s);
        std::optional<FullDisk> disk;
        Answers question;
        question.answers = { OverwriteQuestion::Write };
        question.whileAsking = [&] { disk.emplace(); };
        const auto setUp = [&](TemplateProcessor &processor) {
            processor.setWorkFolder(work);
            processor.setOverwriteQuestion(&question);
        };
        const QByteArray main = "% file \"a\"\n" + QByteArray(1000, 'x') + "\n% end\n";
        writeOutput(u"a"_s, "old");
        // Written before the limit exists, which is why the test calls runMain() and not run():
        // the template is longer than 100 bytes and could not be written again for the second run.
        write(u"main.tt2"_s, main);

        const bool delivered = runMain(setUp);
        const QString deliverTrace = m_trace.take();
        const QStringList waiting = QDir(work).entryList(QDir::Files);
        const bool generated = runMain(setUp);
        // The limit holds for the whole process, a log file of the tests included. It is lifted
        // before the first comparison can print something.
        disk.reset();

        QVERIFY(!delivered);
        QCOMPARE(deliverTrace,
                 "Cannot write "_L1 + m_pFolder->filePath(u"out/a"_s) + ": File too large\n"_L1);
        QCOMPARE(waiting, QStringList{ u"a"_s });
        QVERIFY(!generated);
        QCOMPARE(m_trace.take(), "main.tt2:1: cannot write "_L1 + work + "/a: File too large\n"_L1);
        QCOMPARE(output(u"a"_s), "old"_ba);
    }

private:
    // Returns whether the run succeeded; why it failed is in m_trace.
    bool run(
        const QByteArray &main,
        const std::function<void(TemplateProcessor &)> &setUp = [](TemplateProcessor &) {})
    {
        write(u"main.tt2"_s, main);
        return runMain(setUp);
    }
    bool runMain(const std::function<void(TemplateProcessor &)> &setUp)
    {
        // A new processor for each call, so variables set by a template do not reach the next run.
        TemplateProcessor processor(&m_model, m_pFolder->filePath(u"out"_s), nullptr);
        processor.insertVariable(u"Name"_s, u"Pump"_s);
        processor.insertVariable(u"Note"_s, QString());
        processor.insertVariable(u"Wide"_s, u"false"_s);
        processor.excludeFilenames({ m_pFolder->filePath(u"out/x.ua"_s) });
        // Comes after the defaults, so a test can replace them, and before the start, as the work
        // folder and the question have to be known by then.
        setUp(processor);
        processor.processTemplate2(m_pFolder->filePath(u"main.tt2"_s));
        return processor.succeeded();
    }
    // A failed QVERIFY returns from this function alone: the test is marked as failed but goes on
    // with its next line. The same holds for writeOutput().
    void write(const QString &name, const QByteArray &text)
    {
        QVERIFY(m_templates.write(m_pFolder->filePath(name), text));
    }
    QByteArray output(const QString &name)
    {
        // For a missing file the tests expect an empty text, so this cannot tell it from an empty
        // file.
        return fileContent(m_pFolder->filePath("out/"_L1 + name));
    }
    void writeOutput(const QString &name, const QByteArray &text)
    {
        QVERIFY(writeFile(m_pFolder->filePath("out/"_L1 + name), text));
    }

    TestTemplates m_templates;
    TraceLines m_trace;
    // Two entries, so that loops have a first and a last one; the expected numbers and names in
    // the tests come from here.
    NodeIdModel m_model{ { { u"Pump"_s, 1001, ZuVideNode::Object },
                           { u"Pump_Speed"_s, 6001, ZuVideNode::Variable } } };
    // Replaced by init() before each test, which removes the folder of the one before.
    std::unique_ptr<QTemporaryDir> m_pFolder;
};

QTEST_GUILESS_MAIN(tst_TemplateProcessor)
#include "tst_templateprocessor.moc"
