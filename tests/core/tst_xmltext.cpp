/*
 * Checks that XML text read into a QDomDocument is written back in one fixed layout. Each data row
 * is parsed and written, and the result is parsed and written again, so the expected text must
 * also reproduce itself. The other tests build a document by hand with characters that XML
 * forbids, and pass in text that must give an empty document.
 */
#include "core/xmltext.h"

#include <QTest>

using namespace Qt::StringLiterals;

class tst_XmlText : public QObject
{
    Q_OBJECT

private slots:
    void fromNode_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<QString>("expected");
        QTest::newRow("attributes sorted, levels indented")
            << u"<a z='1' b='\"&lt;&#10;'><c><d/></c></a>"_s
            << u"<a b=\"&quot;&lt;&#xa;\" z=\"1\">\n <c>\n  <d/>\n </c>\n</a>\n"_s;
        // A line break goes only where no text adjoins: none around x and y, one between the
        // closing c and the closing a.
        QTest::newRow("text stays as it is")
            << u"<a>x &amp; <b/>y<c>1</c></a>"_s << u"<a>x &amp; <b/>y<c>1</c>\n</a>\n"_s;
        QTest::newRow("a namespace is declared once")
            << u"<p:a xmlns:p='urn:p' p:k='1'><p:b/><c xmlns='urn:c'><d/></c></p:a>"_s
            << u"<p:a p:k=\"1\" xmlns:p=\"urn:p\">\n <p:b/>\n <c xmlns=\"urn:c\">\n"
               "  <d/>\n </c>\n</p:a>\n"_s;
        // The declaration of p moves from the root to each element with a value that starts with
        // "p:". The unused q disappears, and "http:" in a value gets no declaration.
        QTest::newRow("a prefix that only a value uses")
            << u"<a xmlns:p='urn:p' xmlns:q='urn:q'><b k='p:x'/><c k='p:y' l='http://z'/></a>"_s
            << u"<a>\n <b k=\"p:x\" xmlns:p=\"urn:p\"/>\n"
               " <c k=\"p:y\" l=\"http://z\" xmlns:p=\"urn:p\"/>\n</a>\n"_s;
    }
    void fromNode()
    {
        QFETCH(const QString, text);
        const QDomDocument document = XmlText::toDocument(text);
        QTEST(XmlText::fromNode(document), "expected");
        const QDomDocument again = XmlText::toDocument(XmlText::fromNode(document));
        QTEST(XmlText::fromNode(again), "expected");
        QTEST(XmlText::fromNode(document.documentElement()), "expected");
    }

    void forbiddenCharacters()
    {
        QDomDocument document;
        QDomElement element = document.createElement(u"a"_s);
        // XML 1.0 allows neither U+0001 nor U+FFFF, so both vanish and "12" remains. In the text
        // below, the surrogate pair of U+1F600 stays while the lone 0xD800 goes.
        element.setAttribute(u"k"_s, u"1"_s + QChar(1) + QChar(0xFFFF) + u'2');
        element.appendChild(document.createTextNode(u"x\U0001F600"_s + QChar(0xD800) + u"y"_s));
        document.appendChild(element);
        const QString text = XmlText::fromNode(document);
        QCOMPARE(text, u"<a k=\"12\">x\U0001F600y</a>\n"_s);
        QVERIFY(!XmlText::toDocument(text).isNull());
    }

    void unusableText()
    {
        QVERIFY(!XmlText::toDocument(u"<a>"_s).hasChildNodes());
        QVERIFY(!XmlText::toDocument(u"<a>"_s.repeated(100000)).hasChildNodes());
        // This text is well formed, yet 3000 nested levels are refused as a whole.
        QVERIFY(!XmlText::toDocument(u"<a>"_s.repeated(3000) + u"</a>"_s.repeated(3000))
                     .hasChildNodes());
    }
};

QTEST_GUILESS_MAIN(tst_XmlText)
#include "tst_xmltext.moc"
