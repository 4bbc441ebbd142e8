/*
 * Runs the consistency check on a small model and compares the complete report in the trace.
 * Rejecting the dialog must run no test, while accepting it runs the chosen ones in a fixed order,
 * and a failed test does not stop those after it.
 */
#include "dialogs/project/dialogconsistencycheck.h"
#include "support/basemodel.h"
#include "support/tracelines.h"

#include <QTest>

using namespace Qt::StringLiterals;

class tst_DialogConsistencyCheck : public QObject
{
    Q_OBJECT

private slots:
    void chosenTestsRunInTheirOrder()
    {
        BaseModel::create({ u"urn:base"_s, u"urn:own"_s });
        BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 1, 1 }, u"PumpType"_s);
        // Only the symbolic name differs. The test for unique names compares BrowseNames, so it
        // still reports the pair.
        BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 2, 1 }, u"PumpType"_s)
            ->setSymbolicName(u"Pump2Type"_s);

        TraceLines lines;
        DialogConsistencyCheck dialog(1);
        dialog.reject();
        QCOMPARE(lines.take(), QString());
        dialog.accept();
        QCOMPARE(lines.take(),
                 u"Test Congruency succedded.\n"
                 "Test UniqueTypeNames failed\n"
                 "Type Name PumpType exists twice (PumpType and PumpType)\n"
                 "Test TypesAreInherited succedded.\n"_s);
        QCOMPARE(dialog.result(), int(QDialog::Accepted));
        ZuVideNode::deleteAll();
    }
};

QTEST_MAIN(tst_DialogConsistencyCheck)
#include "tst_dialogconsistencycheck.moc"
