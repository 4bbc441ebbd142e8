/*
 * Checks how documentation is parsed, stored and printed in the formats for C++, .NET and pages.
 * The documentation comes either from text by way of fromString() or from everyElement(), which
 * puts one of each kind of element together by hand. Printers are then fed with it and their
 * content() is compared, mostly with stored files. init() rebuilds the model before each test and
 * data row, so the node pointers held by the class always belong to the current model. Project and
 * the settings folder are set up once and shared by all tests.
 */
#include "core/openproject.h"
#include "core/quorvanesettings.h"
#include "documentation/attributesprinter.h"
#include "documentation/details.h"
#include "documentation/doxygenargumentprinter.h"
#include "documentation/htmldoxygenargumentsprinter.h"
#include "documentation/list.h"
#include "documentation/netprinter.h"
#include "documentation/nodedocumentation.h"
#include "documentation/paragraph.h"
#include "documentation/printerfactory.h"
#include "documentation/see.h"
#include "documentation/table.h"
#include "documentation/text.h"
#include "project/loadedmodels.h"
#include "support/basemodel.h"
#include "support/filecontent.h"

#include <QFile>
#include <QProcess>
#include <QStandardPaths>
#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;
namespace Doc = NodeDocumentation;

namespace {

// The least that OpenProject asks for. Everything is fixed except the template set, which
// templateSetChoosesPrinter() changes directly.
class Project final : public OpenProject
{
public:
    std::optional<quint32> ownStartingNodeId(int) const override { return {}; }
    QString templateSet() const override { return m_strTemplateSet; }
    QString modelVariable(const QString &name, int namespaceIndex) const override
    {
        // Only the demo model, with index 1, has variables. Unknown names and other namespaces
        // give an empty text.
        return namespaceIndex == 1 ? m_mapVariables.value(name) : QString();
    }
    QString modelFile(const QString &) const override { return {}; }
    bool isWritableModel(const QString &) const override { return true; }

    QString m_strTemplateSet;

private:
    QMap<QString, QString> m_mapVariables{
        { u"NamespacePrefix"_s, u"Demo"_s },
        { u"Organization"_s, u"Acme"_s },
        { u"Namespace"_s, u"Plant"_s },
    };
};

std::unique_ptr<Doc::Text> link(ZuVideNode *node)
{
    auto text = std::make_unique<Doc::LinkText>();
    text->setBaseNode(node);
    return text;
}

// The parts are passed without blanks at the seams, because the documentation classes put them in.
// Without a node the third argument is ignored.
std::unique_ptr<Doc::Paragraph> paragraph(const QString &before, ZuVideNode *node = nullptr,
                                          const QString &after = {})
{
    auto result = std::make_unique<Doc::Paragraph>();
    result->addText(std::make_unique<Doc::PlainText>(before));
    if (node) {
        result->addText(link(node));
        result->addText(std::make_unique<Doc::PlainText>(after));
    }
    return result;
}

// Adds a last bullet, "as" followed by a link to the node, so each list ends with a link.
std::unique_ptr<Doc::List> list(const QStringList &bullets, ZuVideNode *node)
{
    auto result = std::make_unique<Doc::List>();
    for (const QString &bullet : bullets)
        result->addBullet(paragraph(bullet));
    result->addBullet(paragraph(u"as"_s, node));
    return result;
}

} // namespace

class tst_NodeDocumentation : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        QSettings::setPath(QSettings::IniFormat, QSettings::UserScope, m_folder.path());
        OpenProject::setCurrent(&m_project);
    }
    void init()
    {
        BaseModel::create({ u"http://opcfoundation.org/UA/"_s, u"urn:example:demo"_s });
        m_pPump = BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 1001, 1 }, u"PumpType"_s);
        m_pSpeed = BaseModel::addChild(m_pPump, ZuVideNode::Variable, { 6001, 1 }, u"Speed"_s,
                                       BaseNodeId::BaseDataVariableType, BaseNodeId::Mandatory);
        m_pStart = BaseModel::addChild(m_pPump, ZuVideNode::Method, { 7001, 1 }, u"Start"_s, {},
                                       BaseNodeId::Mandatory);
        m_pStalled = BaseModel::addSubtype(BaseNodeId::BaseEventType, { 1002, 1 }, u"Stalled"_s);
    }
    void cleanup() { clearLoadedModels(); }

    // Rows made with same() must survive parsing and writing unchanged. The others show what is
    // tidied up: in "white space" outer blanks go, the tab becomes a blank and "-x" becomes a
    // proper bullet.
    void storedText_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<QString>("stored");
        const auto same
            = [](const char *name, const QString &text) { QTest::newRow(name) << text << text; };
        same("brief", u"Speed of the axis."_s);
        same("empty paragraph", u"One\n\nTwo"_s);
        same("everything",
             u"Speed of the axis.\nUnit is m/s.\n- first\n- second\n"
             "Name | Value\n-----|-------\na    | 1\nEnd."_s);
        // A dash line is as wide as the longest cell plus its blanks, and the backslash counts. "A
        // \| B" has six characters and one blank, which makes seven dashes; "y \| z" has a blank
        // on both sides, which makes eight.
        same("separator in cells", u"A \\| B | C\n-------|--------\nx      | y \\| z"_s);
        same("escaped separator outside a table", u"a \\| b"_s);
        same("list only", u"- a"_s);
        same("punctuation behind blanks", u"Needs .NET 8 ( x = a ? 1 : 2 )"_s);
        same("table without rows", u"Name | Value\n-----|-------"_s);
        QTest::newRow("white space") << u"  a\tb\n-  spaced\n-x"_s << u"a b\n- spaced\n-x"_s;
        // The header sets the number of columns. With A and B there are two, so the third cell "z"
        // is dropped.
        QTest::newRow("cells beyond the header")
            << u"A|B\n--|--\nx|y|z"_s << u"A | B\n--|---\nx | y"_s;
        // The input has no line of dashes below the header. It is still read as a table, and
        // writing it adds that line.
        QTest::newRow("table after list")
            << u"- a\nN|V\nx|1\n- b"_s << u"- a\nN | V\n--|---\nx | 1\n- b"_s;
    }
    void storedText()
    {
        QFETCH(const QString, text);
        QFETCH(const QString, stored);
        const auto documentation = Doc::NodeDocumentation::fromString(text);
        QCOMPARE(documentation->toString(), stored);
    }

    // The result is a null pointer, not an empty object, so callers have to test it before use.
    void emptyTextIsNoDocumentation() { QVERIFY(!Doc::NodeDocumentation::fromString(QString())); }

    /// One file for each printer shows a documentation with every kind of element.
    void printers_data()
    {
        QTest::addColumn<QString>("printer");
        for (const char *printer :
             { "doxygen", "argument", "net", "stored", "attributes", "page", "cell" })
            QTest::newRow(printer) << QString::fromLatin1(printer);
    }
    void printers()
    {
        QFETCH(const QString, printer);
        const auto documentation = everyElement();
        QString text;
        if (printer == "stored"_L1) {
            // "stored" is the form kept in text, which comes from the documentation itself and
            // needs no printer.
            text = documentation->toString();
        } else {
            const auto textPrinter = createPrinter(printer);
            textPrinter->writeNodeDocumentation(documentation.get());
            text = textPrinter->content();
        }

        const QString expected = "documentation/every-element."_L1 + printer + ".txt"_L1;
        QCOMPARE(text + u'\n', QString::fromUtf8(fileContent(expected)));
    }

    // Puts a printed comment into a small header and lets the real Doxygen judge it. The header
    // declares the classes and methods that the links name, since a link without a target would
    // cause a warning. Skipped where the program isn't installed.
    void doxygenUnderstandsComments()
    {
        const QString program = QStandardPaths::findExecutable(u"doxygen"_s);
        if (program.isEmpty())
            QSKIP("Doxygen is not installed.");

        Doc::DoxygenPrinter printer(Doc::DoxygenPrinter::Normal, 0);
        const auto documentation = everyElement();
        printer.writeNodeDocumentation(documentation.get());

        const QTemporaryDir directory;
        QFile header(directory.filePath(u"pump.h"_s));
        QVERIFY(header.open(QIODevice::WriteOnly));
        header.write(
            "/** The demo. */\nnamespace Demo {\n/** Event fields. */ class StalledData {};\n"
            "/** The base. */\nclass PumpTypeBase\n{\npublic:\n"
            "    /** Reads. */ double getSpeed() const;\n"
            "    /** Writes. */ void setSpeed(double speed);\n};\n"
            "/**\n");
        header.write(printer.content().toUtf8());
        header.write("\n */\nclass PumpType : public PumpTypeBase\n{\npublic:\n"
                     "    /** Starts. */ void Start();\n};\n}\n");
        // Closing writes out what is still buffered, before Doxygen opens the file.
        header.close();

        QProcess doxygen;
        doxygen.setWorkingDirectory(directory.path());
        // With "-" Doxygen reads its configuration from standard input. It waits for the end of
        // that input, so the write channel has to be closed below.
        doxygen.start(program, { u"-"_s });
        doxygen.write("INPUT = pump.h\nGENERATE_LATEX = NO\nQUIET = YES\nHAVE_DOT = "
                      "NO\nWARN_AS_ERROR = YES\n");
        doxygen.closeWriteChannel();
        QVERIFY(doxygen.waitForFinished());
        // Compared before the exit code, so that a failure shows the warnings themselves and not
        // just a number.
        QCOMPARE(QString::fromUtf8(doxygen.readAllStandardError()), QString());
        QCOMPARE(doxygen.exitCode(), 0);
    }

    // The links and the "see" element refer to nodes that no longer exist when the text is
    // written. The two halves of the first sentence must then meet with a single blank.
    void deletedNodesLeaveNoTrace()
    {
        const auto documentation = everyElement();
        ZuVideNode::deleteAll();
        const QString text = documentation->toString();
        QVERIFY(text.startsWith("Pumps water at until told otherwise."_L1));
    }

    void toDosCanBeSuppressed()
    {
        // Set before the documentation is built and kept until both outputs exist, so it doesn't
        // matter at which point the setting is read.
        SettingsStore().setValue(u"Codegeneration/SuppressToDos"_s, true);
        const auto documentation = everyElement();
        const auto printer = createPrinter(u"doxygen"_s);
        printer->writeNodeDocumentation(documentation.get());
        const QString texts = printer->content() + documentation->toString();
        // Cleared ahead of the check, because a failing QVERIFY leaves the function at once and
        // the setting would then reach the following tests.
        SettingsStore().clear();
        QVERIFY(!texts.contains("todo"_L1) && !texts.contains("Measure it."_L1));
    }

    void longLinkStaysInItsRow()
    {
        // Sixty characters make the row longer than a comment line normally gets. A table row ends
        // at a line break, so wrapping it would destroy the table.
        m_pSpeed->setSymbolicName(QString(60, u'S'));
        Doc::Table table({ u"Mode"_s, u"Meaning"_s });
        table.setTableElement(table.addRow(), 0, paragraph(u"see"_s, m_pSpeed));
        for (const QString &name : { u"doxygen"_s, u"net"_s, u"page"_s }) {
            const auto printer = createPrinter(name);
            printer->writeTable(&table);
            // Two line breaks mean three lines of output. A third break would show that the row
            // was wrapped.
            QCOMPARE(printer->content().count(u'\n'), 2);
        }
    }

    void netCommentsKeepBlanks()
    {
        const auto printer = createPrinter(u"net"_s);
        // Only the blanks next to the tags go. The one in front of ".NET" stays although a full
        // stop follows it, and the quotes and the ampersand are not escaped.
        printer->writeParagraph(paragraph(u"<para> The \"fast\" mode of .NET &c. </para>"_s).get());
        QCOMPARE(printer->content(), u"    /// <para>The \"fast\" mode of .NET &c.</para>"_s);
    }

    void templateSetChoosesPrinter_data()
    {
        QTest::addColumn<QString>("templateSet");
        QTest::addColumn<QString>("text");
        const QString cpp = u" *  a"_s;
        // The folder is called "net" but the file is for C++, which shows that the name of the
        // file decides and not the rest of the path. Without a template set the C++ printer is
        // used as well.
        QTest::newRow("C++") << u"/net/cpp.tt2setpro"_s << cpp;
        QTest::newRow("none") << QString() << cpp;
        QTest::newRow(".NET") << u"/sets/dotnet.tt2setpro"_s
                              << u"        /// <summary>\n        /// a\n        /// </summary>"_s;
    }
    void templateSetChoosesPrinter()
    {
        QFETCH(const QString, templateSet);
        QFETCH(const QString, text);
        m_project.m_strTemplateSet = templateSet;
        // The same 4 is passed in all rows. It leads to eight blanks before each .NET line, while
        // the C++ lines begin with their usual " *".
        const auto printer = Doc::PrinterFactory::createPrinter(m_pPump, 4);
        printer->writeNodeDocumentation(Doc::NodeDocumentation::fromString(u"a"_s).get());
        QCOMPARE(printer->content(), text);
    }

private:
    // Several tests and all the files named "every-element" depend on the exact words here, so a
    // change means updating those files too.
    std::unique_ptr<Doc::NodeDocumentation> everyElement() const
    {
        auto details = std::make_unique<Doc::Details>();
        // The "1." is placed in the middle of a long sentence. If wrapping moved it to the start
        // of a line, Markdown would take it for a numbered list.
        details->addElement(
            paragraph(u"It starts with"_s, m_pStart,
                      u"and reports a stall, together with the 1. reading that showed it, by"_s));
        details->addElement(list({ u"first this bullet, which is so long that a comment of eighty "
                                   "columns has to wrap it"_s,
                                   u"then that"_s },
                                 m_pStalled));
        auto table = std::make_unique<Doc::Table>(QStringList{ u"Mode"_s, u"Meaning"_s });
        // The row has to exist before its cells are set, as setTableElement() takes the index of a
        // row.
        table->addRow();
        table->setTableElement(0, 0, paragraph(u"0"_s));
        table->setTableElement(0, 1, paragraph(u"off, see"_s, m_pSpeed, u"."_s));
        details->addElement(std::move(table));
        auto toDo = std::make_unique<Doc::ToDo>();
        toDo->addText(std::make_unique<Doc::PlainText>(u"Measure it."_s));
        details->addElement(std::move(toDo));
        details->addElement(std::make_unique<Doc::See>(m_pStalled));

        auto documentation = std::make_unique<Doc::NodeDocumentation>();
        documentation->setBrief(
            paragraph(u"Pumps water at"_s, m_pSpeed, u"until told otherwise."_s));
        documentation->setDetails(std::move(details));
        return documentation;
    }

    // Gives each printer the arguments that its expected file was made with. "doxygen" has no
    // branch of its own: it reaches the last line, as would a misspelt name.
    static std::unique_ptr<Doc::AbstractTextPrinter> createPrinter(const QString &name)
    {
        const QMap<QString, QString> prefixes{ { u"urn:example:demo"_s, u"demo"_s } };
        if (name == "argument"_L1)
            return std::make_unique<Doc::DoxygenArgumentPrinter>(QString(12, u' '));
        if (name == "net"_L1)
            return std::make_unique<Doc::NetPrinter>(4, Doc::NetPrinter::CommentLines);
        if (name == "attributes"_L1)
            return std::make_unique<Doc::AttributesPrinter>();
        if (name == "page"_L1)
            return std::make_unique<Doc::HtmlDoxygenPrinter>(prefixes);
        if (name == "cell"_L1)
            return std::make_unique<Doc::HtmlDoxygenArgumentsPrinter>(prefixes);
        return std::make_unique<Doc::DoxygenPrinter>(Doc::DoxygenPrinter::Normal, 4);
    }

    QTemporaryDir m_folder;
    // OpenProject is given a pointer to this member, which therefore has to live as long as the
    // tests run.
    Project m_project;
    ZuVideNode *m_pPump = nullptr;
    ZuVideNode *m_pSpeed = nullptr;
    ZuVideNode *m_pStart = nullptr;
    ZuVideNode *m_pStalled = nullptr;
};

QTEST_GUILESS_MAIN(tst_NodeDocumentation)
#include "tst_nodedocumentation.moc"
