/*
 * Checks which nodes go along when one is deleted, first on small graphs written as text and then
 * on copies that instances have of a type's parts. NodeDeletion::withChildren() lists what would
 * go, and deleteBaseNode() then has to delete the same nodes. The map of named nodes links the
 * two, as its pointers turn null on deletion.
 */
#include "project/loadedmodels.h"
#include "services/edits/nodedeletion.h"
#include "services/edits/nodeedit.h"
#include "services/edits/partsthatgo.h"
#include "support/basemodel.h"
#include "support/reported.h"

#include <QRegularExpression>
#include <QTest>

using namespace Qt::StringLiterals;
using enum BaseNodeId;

class tst_NodeDeletion : public QObject
{
    Q_OBJECT

private slots:
    void init() { BaseModel::create({ u"http://opcfoundation.org/UA/"_s, u"urn:1"_s }); }
    void cleanup()
    {
        // The ids in node() come from the size of the map, so each data row has to start with an
        // empty one.
        m_mapNodes.clear();
        clearLoadedModels();
    }

    /// "A>B": A organizes B; "A=B": B is a model child of A. Old is deleted, and Other stays.
    void takesWhatNobodyElseHolds_data()
    {
        QTest::addColumn<QString>("references");
        QTest::addColumn<QString>("expected");
        QTest::newRow("two hold it") << u"Old>A Old>B A>C B>C"_s << u"A B C Old"_s;
        QTest::newRow("parts of two hold it")
            << u"Old>A Old>B A=P B=Q P>C Q>C C=D"_s << u"A B C D Old P Q"_s;
        QTest::newRow("circle") << u"Old>A A>B B>A"_s << u"A B Old"_s;
        // Other holds C, C holds A and A holds B, so the whole circle stays, although Old holds A.
        QTest::newRow("circle from elsewhere") << u"Old>A A>B B>C C>A Other>C"_s << u"Old"_s;
        QTest::newRow("held elsewhere, with all below")
            << u"Old>A Old>C Other=P P>A A>B B>C"_s << u"Old"_s;
        // The model parent decides over other references: A goes with Old though Other organizes
        // it, and in the next row it stays with Other though Old organizes it.
        QTest::newRow("model child") << u"Old=A Other>A A>B"_s << u"A B Old"_s;
        QTest::newRow("model child of another one") << u"Old>A Other=A A>B"_s << u"Old"_s;
    }
    void takesWhatNobodyElseHolds()
    {
        QFETCH(const QString, references);
        QFETCH(const QString, expected);
        node(u"Old"_s);
        node(u"Other"_s);
        for (const QString &reference : references.split(u' ')) {
            const qsizetype end = reference.indexOf(QRegularExpression(u"[>=]"_s));
            ZuVideNode *source = node(reference.first(end));
            ZuVideNode *target = node(reference.sliced(end + 1));
            source->addReference(target, reference.at(end) == u'=' ? HasComponent : Organizes);
            if (reference.at(end) == u'=')
                target->setModelParent(source);
        }
        for (const QString &name : { u"Old"_s, u"Other"_s })
            ZuVideNode::findNode(ObjectsFolder)->addReference(node(name), Organizes);

        QStringList going;
        for (const ZuVideNode *each : NodeDeletion::withChildren({ node(u"Old"_s) }))
            going.append(each->browseName().name());
        going.sort();
        QCOMPARE(going.join(u' '), expected);

        Reported<NodeEdit>().deleteBaseNode(node(u"Old"_s));
        // The map is read directly here, since node() would make a deleted node again.
        for (const auto &[name, each] : m_mapNodes.asKeyValueRange())
            QCOMPARE(!each, going.contains(name));
    }

    void copiesTakeAlongWhatTheyHold()
    {
        ZuVideNode *type = BaseModel::addSubtype(BaseObjectType, { 100, 1 }, u"PumpType"_s);
        ZuVideNode *motor = BaseModel::addChild(type, ZuVideNode::Object, { 101, 1 }, u"Motor"_s,
                                                BaseObjectType, Mandatory);
        ZuVideNode *pump = node(u"Pump"_s);
        pump->setTypeDefinitionId(type->nodeId());
        const QPointer copy
            = BaseModel::addChild(pump, ZuVideNode::Object, { 102, 1 }, u"Motor"_s, BaseObjectType);
        copy->setInstanceDeclarationNode(motor);
        const QPointer manual = node(u"Manual"_s); // all motors refer to it
        motor->addReference(manual, Organizes);
        copy->addReference(manual, Organizes);
        const QPointer spare = node(u"Spare"_s);
        copy->addReference(spare, Organizes);

        PartsThatGo parts;
        // As a plain BaseObjectType the pump loses its motor, and with it the spare that nothing
        // else holds. The manual is still held by the motor of the type.
        parts.assumeRetyped(pump, BaseObjectType);
        QCOMPARE(parts.find(), (QList<ZuVideNode *>{ copy, spare }));
        // So far nothing was deleted, as find() just lists. Without the motor of the type both
        // holders of the manual are gone, and it goes too.
        Reported<NodeEdit>().deleteBaseNode(motor);
        QVERIFY(!copy && !spare && !manual);
    }

private:
    /// Made when it is asked for first.
    ZuVideNode *node(const QString &name)
    {
        // The entry is inserted before size() is read, so ids start at 1. A deleted node that is
        // asked for again would get an id that may already be taken.
        QPointer<ZuVideNode> &node = m_mapNodes[name];
        if (!node) {
            node = BaseModel::add(ZuVideNode::Object, { quint32(m_mapNodes.size()), 1 }, name);
            node->setTypeDefinitionId(FolderType);
        }
        return node;
    }

    QMap<QString, QPointer<ZuVideNode>> m_mapNodes;
};

QTEST_GUILESS_MAIN(tst_NodeDeletion)
#include "tst_nodedeletion.moc"
