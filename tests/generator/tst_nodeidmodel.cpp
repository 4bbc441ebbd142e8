/*
 * Checks the model of node ids both as a table for a view and as a source of variables and lists
 * for templates.
 */
#include "generator/nodeidmodel.h"

#include <QAbstractItemModelTester>
#include <QTest>

using namespace Qt::StringLiterals;

class tst_NodeIdModel : public QObject
{
    Q_OBJECT

private slots:
    void table()
    {
        // Watches the model for breaches of the rules of QAbstractItemModel while the test uses
        // it.
        const QAbstractItemModelTester tester(&m_model);
        QCOMPARE(m_model.rowCount(), 2);
        const QModelIndex index = m_model.index(1, 1);
        QCOMPARE(index.data().toString(), u"6001"_s);
        QCOMPARE(index.data(Qt::ToolTipRole).toString(), u"Variable"_s);
        QCOMPARE(m_model.headerData(0, Qt::Horizontal, Qt::DisplayRole).toString(),
                 u"SymbolicName"_s);
    }

    void variables()
    {
        // A name is a row number and a column title. A prefix that is no number, such as x, is
        // answered from row 0, whereas rows outside 0 to 1, unknown columns and a missing column
        // give an empty text.
        QCOMPARE(m_model.getVariable(u"NodeIds.Length"_s), u"2"_s);
        QCOMPARE(m_model.getVariable(u"1.SymbolicName"_s), u"Pump_Speed"_s);
        QCOMPARE(m_model.getVariable(u"1.NodeClass"_s), u"Variable"_s);
        QCOMPARE(m_model.getVariable(u"x.Identifier"_s), u"1001"_s);
        for (const QString &name : { u"1"_s, u"2.Identifier"_s, u"-1.Identifier"_s, u"0.x"_s })
            QCOMPARE(m_model.getVariable(name), QString());
        QCOMPARE(m_model.getList(u"NodeIds"_s), (QStringList{ u"0"_s, u"1"_s }));
        QCOMPARE(m_model.getList(u"Nodes"_s), QStringList());
    }

private:
    NodeIdModel m_model{ { { u"Pump"_s, 1001, ZuVideNode::Object },
                           { u"Pump_Speed"_s, 6001, ZuVideNode::Variable } } };
};

QTEST_GUILESS_MAIN(tst_NodeIdModel)
#include "tst_nodeidmodel.moc"
