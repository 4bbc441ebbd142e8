/*
 * Checks the rules by which a reference between two nodes is accepted or refused with a text for
 * the user. An accepted reference is added to the model, and an empty text means success. All
 * tests work on the nodes 1 to 6 built once at the start, so references added by one row are still
 * there for the next.
 */
#include "services/checks/dialogcheck.h"
#include "support/basemodel.h"

#include <QTest>

using namespace Qt::StringLiterals;

class tst_DialogCheck : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        using BaseModel::add;
        BaseModel::create();
        // Set here for the row "abstract", which needs an abstract reference type.
        ZuVideNode::findNode(BaseNodeId::HasChild)->setAbstract(true);
        // Has the same number as HasComponent, 47, but in namespace 1. The last row uses it to
        // show that the namespace is compared too.
        add(ZuVideNode::ReferenceType, { 47, 1 }, u"ConnectedTo"_s);
        // This object already has a type definition and two children. The rows about a second type
        // definition and about a circle build on that.
        ZuVideNode *object = add(ZuVideNode::Object, { 1, 1 }, u"Object"_s);
        object->setTypeDefinitionId(BaseNodeId::BaseObjectType);
        BaseModel::addChild(object, ZuVideNode::Variable, { 2, 1 }, u"Property"_s,
                            BaseNodeId::PropertyType);
        BaseModel::addChild(object, ZuVideNode::Object, { 3, 1 }, u"Child"_s,
                            BaseNodeId::FolderType);
        add(ZuVideNode::View, { 4, 1 }, u"View"_s);
        add(ZuVideNode::Object, { 5, 1 }, u"Other"_s);
        add(ZuVideNode::Variable, { 6, 1 }, u"Variable"_s);
    }
    void cleanupTestCase() { ZuVideNode::deleteAll(); }

    void references_data()
    {
        QTest::addColumn<int>("source");
        QTest::addColumn<int>("target");
        QTest::addColumn<UaNodeId>("type");
        QTest::addColumn<QString>("refusal");
        const QString notAllowed = u"Failed: Reference type not allowed. "_s;
        const auto row = [](const char *name, int source, int target, const UaNodeId &type,
                            const QString &refusal) {
            QTest::newRow(name) << source << target << type << refusal;
        };
        row("second type definition", 1, 5, BaseNodeId::HasTypeDefinition,
            notAllowed
                + u"Source is already source of a reference with this type, but only one is allowed. "_s);
        row("component", 1, 5, BaseNodeId::HasComponent, {});
        // Two rules are broken at once, the class of the target and the property as source, and
        // both reasons stand in one text.
        row("property of a property", 2, 5, BaseNodeId::HasProperty,
            notAllowed
                + u"Target of HasProperty has to be a node with nodeClass Variable. Source is "
                  "already a property and properties must not have properties. "_s);
        // The target is a variable here, so the source alone is to blame. Variable 6 is no
        // property, and in the next row it may have a component.
        row("component of a property", 2, 6, BaseNodeId::HasComponent,
            notAllowed
                + u"Source has wrong nodeClass, neither Object nor ObjectType nor VariableType. "
                  "And it is not a DataVariable. "_s);
        row("component of a variable in a folder", 6, 2, BaseNodeId::HasComponent, {});
        row("component of a view", 4, 5, BaseNodeId::HasComponent,
            notAllowed + u"Source has wrong nodeClass, neither Object nor ObjectType. "_s);
        row("event of a view", 4, 5, BaseNodeId::GeneratesEvent,
            notAllowed + u"Reference type is not allowed for this source. "_s);
        // Object 1 already has 3 as its child, so the way back would close a loop. Organizes is no
        // subtype of HasChild, and the same pair is accepted with it.
        row("circle", 3, 1, BaseNodeId::HasComponent,
            u"Failed: (Subtype of) HasChild Reference not allowed here, because this reference "
            "would create a loop. "_s);
        row("circle of folders", 3, 1, BaseNodeId::Organizes, {});
        row("unknown", 1, 5, UaNodeId(9999, 1), u"Failed: Reference type not found."_s);
        row("abstract", 1, 5, BaseNodeId::HasChild, u"Failed: Reference type is abstract."_s);
        // Property 2 may not have components, so this passes only if 1:47 is not taken for
        // HasComponent.
        row("another model's type with a known number", 2, 5, UaNodeId(47, 1), {});
    }
    void references()
    {
        QFETCH(const int, source);
        QFETCH(const int, target);
        QFETCH(const UaNodeId, type);
        QFETCH(const QString, refusal);
        ZuVideNode *from = ZuVideNode::findNode({ quint32(source), 1 });
        ZuVideNode *to = ZuVideNode::findNode({ quint32(target), 1 });
        QCOMPARE(DialogCheck::checkReference(from, to, type), refusal);
        // Asks the model itself, so a refusal that still adds the reference fails as well. The
        // type has to match exactly: in the row "abstract", node 1 already has a HasComponent to
        // 5, which must not count as HasChild.
        QCOMPARE(from->reference(to->nodeId(), type, false) != nullptr, refusal.isEmpty());
    }

    /// Also one that the rules would not allow.
    void refusedChangeKeepsTheReference()
    {
        ZuVideNode *from = ZuVideNode::findNode({ 5, 1 });
        const UaNodeId to(2, 1);
        from->addReference(to, BaseNodeId::Organizes);
        // Looks the reference up anew each time, because a successful change leaves no Organizes
        // and a pointer kept from before could be stale.
        const auto organizes = [&] { return from->reference(to, BaseNodeId::Organizes, false); };
        QVERIFY(!DialogCheck::modifyReference(organizes(), BaseNodeId::HasSubtype).isEmpty());
        QVERIFY(organizes());
        // Object 5 may have variable 2 as component, so this change goes through and replaces the
        // old reference instead of adding a second one.
        QCOMPARE(DialogCheck::modifyReference(organizes(), BaseNodeId::HasComponent), QString());
        QVERIFY(!organizes());
        QVERIFY(from->reference(to, BaseNodeId::HasComponent, false));
    }
};

QTEST_GUILESS_MAIN(tst_DialogCheck)
#include "tst_dialogcheck.moc"
