/*
 * Checks that UaQualifiedName sorts by name before namespace index and that changing one copy does
 * not reach another.
 */
#include "core/uaqualifiedname.h"

#include <QTest>

using namespace Qt::StringLiterals;

class tst_UaQualifiedName : public QObject
{
    Q_OBJECT

private slots:
    void ordersByNameFirst()
    {
        QVERIFY(UaQualifiedName(u"B"_s, 0) < UaQualifiedName(u"a"_s, 0));
        // The larger index 5 does not matter here, as "x" already comes before "y".
        QVERIFY(UaQualifiedName(u"x"_s, 5) < UaQualifiedName(u"y"_s, 1));
        QVERIFY(UaQualifiedName(u"x"_s, 1) < UaQualifiedName(u"x"_s, 2));
        QVERIFY(!(UaQualifiedName(u"x"_s, 1) < UaQualifiedName(u"x"_s, 1)));
    }

    void copiesAreIndependent()
    {
        const UaQualifiedName empty;
        const UaQualifiedName name(u"Motor"_s, 2);
        UaQualifiedName copy = name;
        copy.setName(u"Pump"_s);
        copy.setNamespaceIndex(3);
        QCOMPARE(name, UaQualifiedName(u"Motor"_s, 2));
        QCOMPARE(copy, UaQualifiedName(u"Pump"_s, 3));

        // Setting a name on one default-built value must not show in another, which it would if
        // both wrote to one shared empty state.
        UaQualifiedName fromEmpty;
        fromEmpty.setName(u"x"_s);
        QCOMPARE(empty, UaQualifiedName());
        QCOMPARE(empty.name(), QString());
    }
};

QTEST_GUILESS_MAIN(tst_UaQualifiedName)
#include "tst_uaqualifiedname.moc"
