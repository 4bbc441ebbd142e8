/*
 * Checks the texts made from numbers and the escaping of texts for C string literals and block
 * comments. A number gets the fewest digits that still lead back to it, and infinity and NaN get
 * words.
 */
#include "core/textforms.h"

#include <QTest>

#include <limits>

using namespace Qt::StringLiterals;

class tst_TextForms : public QObject
{
    Q_OBJECT

private slots:
    void numbers_data()
    {
        QTest::addColumn<double>("value");
        QTest::addColumn<QString>("text");
        QTest::newRow("tenth") << 0.1 << u"0.1"_s;
        QTest::newRow("plain") << 100.0 << u"100"_s;
        // The shorter notation wins: 1e+07 has 5 characters and 10000000 has 8, whereas 100 is
        // shorter than 1e+02.
        QTest::newRow("exponent") << 1e7 << u"1e+07"_s;
        QTest::newRow("largest Int32") << 2147483647.0 << u"2147483647"_s;
        QTest::newRow("sum of tenths") << 0.1 + 0.2 << u"0.30000000000000004"_s;
        QTest::newRow("not a number") << std::numeric_limits<double>::quiet_NaN() << u"nan"_s;
        QTest::newRow("infinity") << -std::numeric_limits<double>::infinity() << u"-inf"_s;
    }
    void numbers()
    {
        QFETCH(const double, value);
        QFETCH(const QString, text);
        QCOMPARE(TextForms::fromNumber(value), text);
    }

    void floatsNeedFewerDigits()
    {
        // Widened to double, 0.1f would need many more digits, so floats must be converted as
        // floats.
        QCOMPARE(TextForms::fromNumber(0.1f), u"0.1"_s);
        QCOMPARE(TextForms::fromNumber(16777216.0f), u"16777216"_s);
    }

    void literalCannotBeEnded()
    {
        // Backslashes and quotes are escaped one by one, and CR LF, a lone CR and a lone LF each
        // become a single \n.
        QCOMPARE(TextForms::cStringLiteral(u"a \\\"b\\\"\r\nc\rd\n"_s),
                 uR"(a \\\"b\\\"\nc\nd\n)"_s);
    }

    void commentCannotBeEnded()
    {
        QCOMPARE(TextForms::blockComment(u"a*/b**/ /*"_s), u"a* /b** / / *"_s);
    }
};

QTEST_GUILESS_MAIN(tst_TextForms)
#include "tst_textforms.moc"
