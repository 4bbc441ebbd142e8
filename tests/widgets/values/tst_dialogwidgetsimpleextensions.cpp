/*
 * Checks the editor for XML extensions from the first typed letter to the nodes it returns. While
 * a tag is typed, the editor adds the closing tag and, on the root element, the default namespace.
 * Loaded documents have to come back unchanged, and text that is no XML has to be reported with
 * the number of its extension. Most tests go through add(), which presses the button for a new
 * extension and types into the editor that appears.
 */
#include "core/xmltext.h"
#include "support/messages.h"
#include "support/tracelines.h"
#include "support/user.h"
#include "widgets/values/dialogwidgetsimpleextensions.h"
#include "widgets/values/xmleditor.h"

using namespace Qt::StringLiterals;

class tst_DialogWidgetSimpleExtensions : public QObject
{
    Q_OBJECT

    static QPlainTextEdit *add(DialogWidgetSimpleExtensions &extensions, const QString &typed)
    {
        User::click(&extensions, u"Add Extension"_s);
        // The editor that was just added is the last child found. The text is then sent key by
        // key, because closing tags are added in answer to single letters and not to a text set as
        // a whole.
        QPlainTextEdit *editor = extensions.findChildren<QPlainTextEdit *>().constLast();
        QTest::keyClicks(editor, typed);
        return editor;
    }

private slots:
    void closesElements_data()
    {
        QTest::addColumn<QString>("typed");
        QTest::addColumn<QString>("text");
        // The ampersand of the namespace has to be escaped inside the attribute, so urn:a&b is
        // written as urn:a&amp;b.
        QTest::newRow("first") << u"<Root>"_s << uR"(<Root xmlns="urn:a&amp;b"></Root>)"_s;
        // Only the root gets the namespace. The cursor stays in front of the closing tags, so the
        // x lands inside b.
        QTest::newRow("nested") << uR"(<a><b c="1">x)"_s
                                << uR"(<a xmlns="urn:a&amp;b"><b c="1">x</b></a>)"_s;
        QTest::newRow("own namespace") << uR"(<a xmlns="u">)"_s << uR"(<a xmlns="u"></a>)"_s;
        QTest::newRow("single quotes") << u"<a xmlns='u'>"_s << u"<a xmlns='u'></a>"_s;
        // The namespace goes to the first element, past the declaration and the comment in front
        // of it.
        QTest::newRow("declaration and comment")
            << uR"(<?xml version="1.0"?><!-- c --><a>)"_s
            << uR"(<?xml version="1.0"?><!-- c --><a xmlns="urn:a&amp;b"></a>)"_s;
        QTest::newRow("empty element") << u"<a/>"_s << u"<a/>"_s;
    }
    void closesElements()
    {
        QFETCH(const QString, typed);
        DialogWidgetSimpleExtensions extensions(u"urn:a&b"_s);
        QTEST(add(extensions, typed)->toPlainText(), "text");
        QVERIFY(extensions.isModified());
        QVERIFY(extensions.allValid());
    }

    void marksTheTagAroundTheCursor()
    {
        XmlEditor editor;
        QTest::keyClicks(&editor, u"<a><bc/>"_s);
        // The cursor now stands between the slash and the closing bracket, so it is still inside
        // the inner tag. The marked text ends before that bracket.
        QTest::keyClick(&editor, Qt::Key_Left);
        editor.highlightTag();
        // value(0) gives an empty selection when nothing is marked, so the test then fails with a
        // comparison instead of a crash.
        QCOMPARE(editor.extraSelections().value(0).cursor.selectedText(), u"<bc/"_s);
    }

    void givesBackWhatWasLoaded()
    {
        // The no-break space is the hard part: toPlainText() of Qt's text documents turns it into
        // a plain space.
        const QString text = u"<a xmlns=\"u\">\n  <b>1\u00a0m</b>\n</a>\n"_s;
        DialogWidgetSimpleExtensions extensions;
        extensions.setExtensions({ XmlText::toDocument(text) });
        User::show(&extensions);
        // An added extension that stays empty is neither a change nor a node, so one node is
        // expected below.
        add(extensions, {});
        QCoreApplication::processEvents();
        QVERIFY(!extensions.isModified());

        bool ok = true;
        const QList<QDomNode> nodes = extensions.extensions(ok);
        // The widget is emptied before the node is read, so the node must not depend on the editor
        // it came from.
        extensions.setExtensions({});
        QVERIFY(ok);
        QCOMPARE(nodes.size(), 1);
        QCOMPARE(XmlText::fromNode(nodes.first(), 2), text);
    }

    void reportsWhatIsNoXml()
    {
        Messages messages;
        const TraceLines trace;
        DialogWidgetSimpleExtensions extensions;
        // The first is broken, the second valid and the third only a blank, which counts as an
        // error. So one node is returned, ok becomes false, and the errors name the extensions 1
        // and 3.
        for (const QString &typed : { u"<a"_s, u"<a/>"_s, u" "_s })
            add(extensions, typed);
        QVERIFY(!extensions.allValid());
        bool ok = true;
        QCOMPARE(extensions.extensions(ok).size(), 1);
        QVERIFY(!ok);
        QVERIFY(trace.text().contains(u"in line 1 and column 2"));

        User::click(&extensions, u"Validate Extensions"_s);
        // Both errors are gathered in one message.
        QCOMPARE(messages.titles, { u"Extension not valid"_s });
        QVERIFY(messages.texts.first().startsWith(u"Invalid XML Content in Extension 1: "));
        QVERIFY(messages.texts.first().contains(u"Extension 3: "));
    }
};

QTEST_MAIN(tst_DialogWidgetSimpleExtensions)
#include "tst_dialogwidgetsimpleextensions.moc"
