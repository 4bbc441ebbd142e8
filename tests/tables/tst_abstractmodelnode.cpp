/*
 * Checks how a name is counted up, and that rows, persistent indexes and the modified mark keep
 * pace when rows are moved and removed. It works on the model alone, so the program runs without a
 * GUI.
 */
#include "tables/placeholdermodel.h"

#include <QTest>

using namespace Qt::StringLiterals;

class tst_AbstractModelNode : public QObject
{
    Q_OBJECT

private slots:
    void incName_data()
    {
        QTest::addColumn<QString>("name");
        QTest::addColumn<QString>("next");
        QTest::newRow("empty") << QString() << u"1"_s;
        QTest::newRow("no number") << u"Level"_s << u"Level2"_s;
        QTest::newRow("carry") << u"Level9"_s << u"Level10"_s;
        QTest::newRow("placeholder") << u"<Level12>"_s << u"<Level13>"_s;
        QTest::newRow("only brackets") << u"<>"_s << u"<1>"_s;
        // A name that is nothing but a digit is not counted up: 1 is appended, so "9" gives "91"
        // and not "10".
        QTest::newRow("one digit") << u"9"_s << u"91"_s;
    }
    void incName()
    {
        QFETCH(const QString, name);
        QFETCH(const QString, next);
        QCOMPARE(AbstractModelNode::incName(name), next);
    }

    void indexesFollowTheirRows()
    {
        PlaceHolderModel model(nullptr, {}, 0);
        for (const QString &name : { u"A"_s, u"B"_s, u"C"_s })
            model.addChild(name, nullptr);
        const QModelIndex root = model.index(0, 0);
        const QPersistentModelIndex a = model.index(0, 0, root);
        const QPersistentModelIndex c = model.index(2, 1, root);
        // Every row must know its own position, and the index of C must follow its row. Once C is
        // gone, indexOf() gives -1, which is also the row of an invalid index.
        const auto verifyRows = [&](const QString &names) {
            QString found;
            for (const AbstractModelNode *row : model.children()) {
                QCOMPARE(model.root()->at(row->row()), row);
                found += row->name();
            }
            QCOMPARE(found, names);
            QCOMPARE(c.row(), names.indexOf(u'C'));
        };
        verifyRows(u"ABC"_s);

        // Position 2 is C, which changes places with B.
        model.root()->moveUp(2);
        verifyRows(u"ACB"_s);
        model.setModified(false);
        model.removeModelNode(a);
        verifyRows(u"CB"_s);
        QVERIFY(!a.isValid());
        QVERIFY(model.isModified());

        model.removeChildren();
        verifyRows({});
        QCOMPARE(model.childrenCount(), 1);
    }
};

QTEST_GUILESS_MAIN(tst_AbstractModelNode)
#include "tst_abstractmodelnode.moc"
