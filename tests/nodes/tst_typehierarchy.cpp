/*
 * Checks the questions ZuVideNode answers by following references: subtypes and supertypes, type
 * definition, modelling rule, properties and the nodes below a node. Many tests ask, change the
 * model and ask again, because an answer must fit the references as they are now. Others add
 * circles and ids without a node, which must neither trap a walk nor appear as loaded nodes. Each
 * test starts from a fresh base model.
 */
#include "support/basemodel.h"

#include <QTest>

using namespace Qt::StringLiterals;

class tst_TypeHierarchy : public QObject
{
    Q_OBJECT

    static QString names(const QList<UaNodeId> &ids)
    {
        QStringList result;
        // Each id must belong to a loaded node, since the result of findNode is used at once.
        for (const UaNodeId &id : ids)
            result.append(ZuVideNode::findNode(id)->displayName().text());
        return result.join(u' ');
    }
    static QString names(const QList<ZuVideNode *> &nodes)
    {
        QStringList result;
        for (const ZuVideNode *node : nodes)
            result.append(node->displayName().text());
        return result.join(u' ');
    }

private slots:
    // The tests add references to built-in nodes such as Int32 and HasComponent, so the base model
    // cannot be shared between them.
    void init() { BaseModel::create(); }
    void cleanup() { ZuVideNode::deleteAll(); }

    void subTypes()
    {
        using enum BaseNodeId;
        // The list goes level by level: Aggregates and HasSubtype stand directly below HasChild,
        // and the two types below Aggregates follow. The flag decides whether the type itself is
        // listed.
        QCOMPARE(names(ZuVideNode::allSubTypesOf(HasChild, true)),
                 u"HasChild Aggregates HasSubtype HasComponent HasProperty"_s);
        QCOMPARE(ZuVideNode::allSubTypesOf(HasProperty, false), QList<UaNodeId>());
        // An id without a node still counts as itself. The ids are compared here because names()
        // needs loaded nodes.
        QCOMPARE(ZuVideNode::allSubTypesOf({ 1, 5 }, true), QList<UaNodeId>({ { 1, 5 } }));

        // Answers that were given before follow the types.
        ZuVideNode *part = BaseModel::addSubtype(HasComponent, { 1, 2 }, u"HasPart"_s);
        QVERIFY(ZuVideNode::isTypeOrSubtype({ 1, 2 }, HasChild));
        // The question above was answered for the old id. After the change the old id must be
        // unknown and the new one must take its place.
        part->setNodeId({ 2, 2 });
        QVERIFY(!ZuVideNode::isTypeOrSubtype({ 1, 2 }, HasChild));
        QVERIFY(ZuVideNode::isTypeOrSubtype({ 2, 2 }, HasChild));
        delete part;
        QVERIFY(!ZuVideNode::isTypeOrSubtype({ 2, 2 }, HasChild));

        ZuVideNode *component = ZuVideNode::findNode(HasComponent);
        component->addReference(UaNodeId(3, 2), HasSubtype); // loaded later
        // A subtype that is known by id alone is not listed until its node exists.
        QVERIFY(ZuVideNode::allSubTypesOf(HasComponent, false).isEmpty());
        // Plain add() sets no supertype; the reference made before the node was there supplies it.
        BaseModel::add(ZuVideNode::ReferenceType, { 3, 2 }, u"HasPart"_s);
        QVERIFY(ZuVideNode::isTypeOrSubtype({ 3, 2 }, HasComponent));
    }

    void superType()
    {
        using enum BaseNodeId;
        const ZuVideNode *int32 = ZuVideNode::findNode(Int32);
        QCOMPARE(int32->superType(), ZuVideNode::findNode(Number));
        QVERIFY(int32->isSubtypeOf(BaseDataType, false));
        // The flag says whether a type counts as a subtype of itself.
        QVERIFY(int32->isSubtypeOf(Int32, true));
        QVERIFY(!int32->isSubtypeOf(Int32, false));
        QVERIFY(!int32->isSubtypeOf({ 1, 9 }, true));

        // A damaged file may hold a circle.
        ZuVideNode::findNode(Int32)->addReference(ZuVideNode::findNode(BaseDataType), HasSubtype);
        // BaseObjectType is not on the circle, so the climb finds no match and must end by itself.
        QVERIFY(!int32->isSubtypeOf(BaseObjectType, false));
        // The circle leads from Int32 back to the start, which must stay out of the list when the
        // flag is false.
        QVERIFY(!ZuVideNode::allSubTypesOf(BaseDataType, false).contains(BaseDataType));
    }

    void answersFollowTheReferences()
    {
        const UaNodeId refines(1, 1);
        // The reference type is itself a subtype of HasSubtype, so references of this type must
        // count as supertype links too.
        BaseModel::addSubtype(BaseNodeId::HasSubtype, refines, u"HasRefinement"_s);
        ZuVideNode *base = BaseModel::add(ZuVideNode::ObjectType, { 2, 1 }, u"Base"_s);
        ZuVideNode *type = BaseModel::add(ZuVideNode::ObjectType, { 3, 1 }, u"Type"_s);
        // Asked before the reference exists, so that an empty answer kept from here would show
        // below.
        QVERIFY(!type->superType());
        base->addReference(type, refines);
        QCOMPARE(type->superType(), base);
    }

    void typeDefinition()
    {
        using enum BaseNodeId;
        ZuVideNode *node = BaseModel::add(ZuVideNode::Object, { 1, 2 }, u"Node"_s);
        QVERIFY(node->typeDefinitionId().isNull());
        node->setTypeDefinitionId(BaseObjectType);
        // The second definition replaces the first, so one reference remains.
        node->setTypeDefinitionId(FolderType);
        QCOMPARE(node->typeDefinitionId(), UaNodeId(FolderType));
        QCOMPARE(node->references().size(), 1);
        // Both ends list the same object, not two equal ones.
        QCOMPARE(ZuVideNode::findNode(FolderType)->references().last(), node->references().first());
        // There is no node 9 in namespace 9. The answer is then a null id, neither the id that was
        // set nor the former FolderType.
        node->setTypeDefinitionId({ 9, 9 });
        QVERIFY(node->typeDefinitionId().isNull());
        node->setModellingRule(Mandatory);
        QVERIFY(node->hasModellingRule());
        QCOMPARE(node->modellingRule(), UaNodeId(Mandatory));
    }

    void propertiesAndComponents()
    {
        using enum BaseNodeId;
        ZuVideNode *type = BaseModel::addSubtype(BaseObjectType, { 1, 2 }, u"PumpType"_s);
        ZuVideNode *speed = BaseModel::addChild(type, ZuVideNode::Variable, { 2, 2 }, u"Speed"_s,
                                                BaseDataVariableType);
        ZuVideNode *unit
            = BaseModel::addChild(speed, ZuVideNode::Variable, { 3, 2 }, u"Unit"_s, PropertyType);
        QVERIFY(speed->isDataVariable() && !speed->isProperty());
        QVERIFY(unit->isProperty() && !unit->isDataVariable());
        // A reference type of another model with the number of HasProperty.
        BaseModel::add(ZuVideNode::ReferenceType, { 46, 2 }, u"Writes"_s);
        // The number alone must not decide: this type equals HasProperty in its number but lies in
        // namespace 2.
        type->addReference(speed, { 46, 2 });
        QVERIFY(!speed->isProperty());

        QCOMPARE(speed->getProperty(UaQualifiedName(u"Unit"_s, 2)), unit);
        // A property is found by name and namespace together; the same name in namespace 0 is
        // another one.
        QVERIFY(!speed->getProperty(UaQualifiedName(u"Unit"_s, 0)));
        ZuVideNode *newUnit = BaseModel::add(ZuVideNode::Variable, { 4, 2 }, u"Unit"_s);
        // The new node has the same browse name as the old one, so the old one must lose its place
        // for the lookup to be clear.
        QVERIFY(speed->setProperty(UaQualifiedName(u"Unit"_s, 2), newUnit));
        QCOMPARE(speed->getProperty(UaQualifiedName(u"Unit"_s, 2)), newUnit);
        // The old node still exists but is no longer the target of a property reference.
        QVERIFY(!unit->isProperty());
    }

    void nodesBelow()
    {
        using enum BaseNodeId;
        ZuVideNode *folder = BaseModel::add(ZuVideNode::Object, { 1, 2 }, u"Folder"_s);
        ZuVideNode *type = BaseModel::addSubtype(BaseObjectType, { 2, 2 }, u"PumpType"_s);
        BaseModel::addSubtype(type->nodeId(), { 3, 2 }, u"SmallPumpType"_s);
        ZuVideNode *speed = BaseModel::addChild(type, ZuVideNode::Variable, { 4, 2 }, u"Speed"_s,
                                                BaseDataVariableType);
        ZuVideNode *pump = BaseModel::add(ZuVideNode::Object, { 5, 2 }, u"Pump"_s);
        folder->addReference(type, Organizes); // a type is no child of its folder
        folder->addReference(pump, Organizes);
        pump->addReference(speed, HasComponent); // belongs to the type
        pump->addReference(folder, Organizes); // back up again

        // PumpType is left out as a type, and Speed because it belongs to that type. Folder
        // appears below itself because Pump refers back to it.
        QCOMPARE(names(folder->childNodes()), u"Pump Folder"_s);
        QCOMPARE(names(type->childNodes()), u"Speed"_s);
        // Unlike childNodes, this list includes the subtypes.
        QCOMPARE(names(type->addressChildNodes()), u"SmallPumpType Speed"_s);
        // Here types count too. The walk goes into depth: Pump leads back to Folder, that leads to
        // PumpType, and below it are SmallPumpType and Speed. Each node is listed once, which also
        // ends the circle.
        QCOMPARE(names(folder->hierarchicalReferencedNodes()),
                 u"Pump Folder PumpType SmallPumpType Speed"_s);
    }
};

QTEST_GUILESS_MAIN(tst_TypeHierarchy)
#include "tst_typehierarchy.moc"
