/*
 * Reads ranges from text and checks the result by writing it out again.
 */
#include "core/uanumericrange.h"

#include <QTest>

using namespace Qt::StringLiterals;

class tst_UaNumericRange : public QObject
{
    Q_OBJECT

private slots:
    void fromString_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<QString>("expected");
        QTest::newRow("ascending") << u"-4:2"_s << u"-4:2"_s;
        // A range that runs downwards is not swapped, and one with three parts is not cut short:
        // both come out as "0".
        QTest::newRow("descending") << u"7:3"_s << u"0"_s;
        QTest::newRow("three parts") << u"1:2:3"_s << u"0"_s;
    }
    void fromString()
    {
        QFETCH(const QString, text);
        QFETCH(const QString, expected);
        QCOMPARE(UaNumericRange::fromString(text).toString(), expected);
    }
};

QTEST_GUILESS_MAIN(tst_UaNumericRange)
#include "tst_uanumericrange.moc"
