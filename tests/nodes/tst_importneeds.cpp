/*
 * Builds a small model in namespace 1, lets an object of namespace 2 use part of it and checks
 * which nodes ZuVideNode::needsImport then reports. The need spreads along links: from an object
 * to its type definition, to a child of that type, to the child's data type and on to the data
 * type of a field. setNamespaceToImport names the using namespace and is called before the
 * questions are asked. The nodes live in a store shared by the tests, so cleanup empties it after
 * each one.
 */
#include "support/datatypes.h"

#include <QTest>

using namespace Qt::StringLiterals;

/// Which nodes of lower models the model for which code is generated needs.
class tst_ImportNeeds : public QObject
{
    Q_OBJECT

private slots:
    void cleanup() { ZuVideNode::deleteAll(); }

    void needsImport()
    {
        DataTypes::createBase();
        // Namespace 1 offers types, namespace 2 uses some of them.
        DataTypes::addStructure(BaseNodeId::Structure, { 1, 1 }, u"Inner"_s, {});
        DataTypes::addStructure(BaseNodeId::Structure, { 2, 1 }, u"Outer"_s,
                                { DataTypes::field(u"Field"_s, UaNodeId(1, 1)) });
        DataTypes::addStructure(BaseNodeId::Structure, { 3, 1 }, u"Unused"_s, {});
        ZuVideNode *type = BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 4, 1 }, u"Type"_s);
        ZuVideNode *part
            = BaseModel::addChild(type, ZuVideNode::Variable, { 5, 1 }, u"Part"_s,
                                  BaseNodeId::BaseDataVariableType, BaseNodeId::Mandatory);
        // Nothing else leads from Type to Outer, and it is Outer's field that leads on to Inner.
        part->setDataTypeId(UaNodeId(2, 1));
        ZuVideNode *other = BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 6, 1 }, u"Other"_s);
        ZuVideNode *instance = BaseModel::add(ZuVideNode::Object, { 1, 2 }, u"Instance"_s);
        instance->setTypeDefinitionId(type->nodeId());

        const auto needed = [](quint16 namespaceIndex) {
            QList<quint32> ids;
            for (quint32 id = 1; id <= 6; ++id) {
                if (ZuVideNode::needsImport(ZuVideNode::findNode({ id, namespaceIndex })))
                    ids.append(id);
            }
            return ids;
        };
        ZuVideNode::setNamespaceToImport(2);
        // Instance needs its type 4, which needs its child 5, whose data type is 2, and the field
        // of 2 has data type 1. Unused (3) and Other (6) are on no such path.
        QCOMPARE(needed(1), (QList<quint32>{ 1, 2, 4, 5 }));
        // Asking a second time must not change the answers.
        QCOMPARE(needed(1), (QList<quint32>{ 1, 2, 4, 5 }));
        QVERIFY(ZuVideNode::needsImport(ZuVideNode::findNode(BaseNodeId::Structure)));
        QVERIFY(ZuVideNode::needsImport(ZuVideNode::findNode(BaseNodeId::BaseObjectType)));
        // No needed type derives from Enumeration, whereas Structure is the supertype of Inner and
        // Outer.
        QVERIFY(!ZuVideNode::needsImport(ZuVideNode::findNode(BaseNodeId::Enumeration)));
        // Instance lies in namespace 2 itself, so it is a user and nothing to import.
        QVERIFY(!ZuVideNode::needsImport(instance));
        QVERIFY(!ZuVideNode::needsImport(other));

        delete instance;
        // The namespace is selected anew after the deletion. Without Instance, nothing in
        // namespace 2 uses a node of namespace 1.
        ZuVideNode::setNamespaceToImport(2);
        QVERIFY(needed(1).isEmpty());
    }

    void enumValuesNeedTheirType()
    {
        DataTypes::createBase();
        DataTypes::add(BaseNodeId::Structure, BaseNodeId::EnumValueType, u"EnumValueType"_s);
        UaDataType *type = DataTypes::add(BaseNodeId::Enumeration, { 1, 1 }, u"Enumeration"_s);
        const ZuVideNode *valueType = ZuVideNode::findNode(BaseNodeId::EnumValueType);
        ZuVideNode::setNamespaceToImport(1);
        // An enumeration without a list of values does not need the type.
        QVERIFY(!ZuVideNode::needsImport(valueType));
        // The node belongs to namespace 1, but its browse name is the one from namespace 0, so the
        // two namespaces differ here.
        BaseModel::addChild(type, ZuVideNode::Variable, { 2, 1 }, u"EnumValues"_s,
                            BaseNodeId::PropertyType)
            ->setBrowseName({ u"EnumValues"_s, 0 });
        ZuVideNode::setNamespaceToImport(1);
        QVERIFY(ZuVideNode::needsImport(valueType));
    }
};

QTEST_GUILESS_MAIN(tst_ImportNeeds)
#include "tst_importneeds.moc"
