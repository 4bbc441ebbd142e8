/*
 * Builds small type models in memory, lets Instantiator make or complete instances of them, and
 * checks the node trees that result. The base model is created before each test and all nodes are
 * deleted after it, so tests can use the same ids again without meeting each other's nodes. Most
 * tests declare types, create an instance below the Objects folder and then compare names, values
 * or the number of parts. Where types contain themselves or each other, the counts show that the
 * expansion ends and that applying a type again adds nothing.
 */
#include "services/instances/instanceupdate.h"
#include "services/instances/instantiator.h"
#include "support/basemodel.h"

#include <QTest>

using namespace Qt::StringLiterals;
using BaseModel::addChild;
using BaseModel::addSubtype;

// Ids are written as number, then namespace index: { 10 + i, 1 } gives the numbers 10, 11 and 12
// in namespace 1. Declarations stand in namespace 1. Instances are often made in namespace 2,
// which tells a newly made id from a browse name taken over from the declaration.
class tst_Instantiator : public QObject
{
    Q_OBJECT

private slots:
    // Runs once for all tests, while cleanup() removes nodes only. The tests refer to the three
    // namespaces by the indexes 0, 1 and 2, so the order of the URIs matters.
    void initTestCase()
    {
        for (const QString &uri :
             { u"http://opcfoundation.org/UA/"_s, u"urn:lower"_s, u"urn:own"_s })
            UaNodeId::createNamespaces(uri);
    }
    // The pointer has to be fetched again for each test, because cleanup() deletes the node it
    // refers to.
    void init()
    {
        BaseModel::create();
        m_pObjects = ZuVideNode::findNode(BaseNodeId::ObjectsFolder);
    }
    void cleanup() { ZuVideNode::deleteAll(); }

    // The paths are listed in sorted order because the test sorts what it finds. A placeholder
    // yields a part named without the angle brackets, so <Axis> becomes Drive/Axis. The optional
    // row adds Drive/Note and Motor but no Drive/Tool: the optional placeholder directly below the
    // type gets a part, the one inside Drive gets none.
    void instanceHasWhatTheRulesAskFor_data()
    {
        QTest::addColumn<bool>("optional");
        QTest::addColumn<QStringList>("paths");
        QTest::newRow("mandatory")
            << false << QStringList{ u"Drive"_s, u"Drive/Axis"_s, u"Status"_s };
        QTest::newRow("optional") << true
                                  << QStringList{ u"Drive"_s, u"Drive/Axis"_s, u"Drive/Note"_s,
                                                  u"Motor"_s, u"Status"_s };
    }
    // Joins the browse names of each part into a path relative to the instance, such as
    // Drive/Axis, and compares the sorted list with the row. The order in which parts are made
    // therefore does not matter, but a missing, surplus or misplaced one does.
    void instanceHasWhatTheRulesAskFor()
    {
        QFETCH(const bool, optional);
        QFETCH(const QStringList, paths);
        ZuVideNode *type = machineType();
        ZuVideNode *instance
            = Instantiator::createInstance(m_pObjects, type->nodeId(), 2, optional, {});

        QStringList found;
        for (const QPointer<ZuVideNode> &child : instance->modelChildrenAll()) {
            QStringList names;
            for (const UaQualifiedName &name : Instantiator::browsePathToRoot(child))
                names.append(name.name());
            found.append(names.join(u'/'));
            // Modelling rules belong to declarations. A part of an instance has none, but it keeps
            // a link to the declaration it was made from.
            QVERIFY(!child->hasModellingRule());
            // The id takes the namespace passed to createInstance, while the browse name keeps
            // that of the declaration. Lookups by browse path rely on the latter, childNamed()
            // among them.
            QCOMPARE(child->nodeId().namespaceIndex(), 2);
            QCOMPARE(child->browseName().namespaceIndex(), 1);
            QVERIFY(child->hasInstanceDeclarationNode());
        }
        found.sort();
        QCOMPARE(found, paths);
        QCOMPARE(instance->nodeClass(), ZuVideNode::Object);
        QCOMPARE(instance->browseName().name(), type->browseName().name());
        // The last argument false asks for the forward reference, from Objects to the instance.
        QVERIFY(m_pObjects->reference(instance->nodeId(), BaseNodeId::Organizes, false));
        // The subtype's own declaration hides the one it overrides.
        QCOMPARE(childNamed(instance, u"Status"_s)->instanceDeclarationNode(),
                 childNamed(type, u"Status"_s));
    }

    // Three parts share StateType, but each declares its own Number with its own value. The
    // instance has to take the values from the declarations inside DoorType: Shut is at index 1,
    // so its Number must be 1.0.
    void partsHaveTheValuesOfTheirOwnDeclarations()
    {
        using enum BaseNodeId;
        const ZuVideNode *state = addSubtype(BaseObjectType, { 1, 1 }, u"StateType"_s);
        ZuVideNode *number = addChild(ZuVideNode::findNode({ 1, 1 }), ZuVideNode::Variable,
                                      { 2, 1 }, u"Number"_s, PropertyType, Mandatory);
        ZuVideNode *door = addSubtype(BaseObjectType, { 3, 1 }, u"DoorType"_s);
        const QStringList names{ u"Ajar"_s, u"Shut"_s, u"Wide"_s };
        for (quint32 i = 0; i < 3; ++i) {
            ZuVideNode *part = addChild(door, ZuVideNode::Object, { 10 + i, 1 }, names.at(i),
                                        state->nodeId(), Mandatory);
            ZuVideNode *own = addChild(part, ZuVideNode::Variable, { 20 + i, 1 }, u"Number"_s,
                                       PropertyType, Mandatory);
            // All three link to the same declaration in StateType. That link alone cannot tell the
            // parts apart, so their place below Ajar, Shut or Wide has to decide.
            own->setInstanceDeclarationNode(number);
            own->setValue(UaValue(double(i)));
        }
        const ZuVideNode *made
            = Instantiator::createInstance(m_pObjects, door->nodeId(), 2, false, {});
        for (quint32 i = 0; i < 3; ++i)
            QCOMPARE(childNamed(childNamed(made, names.at(i)), u"Number"_s)->value(),
                     UaValue(double(i)));
    }

    // DriveType makes Axis mandatory, but the Drive declared in MachineType repeats it as
    // optional. The nearer declaration wins, and as createInstance is asked for no optional parts,
    // Axis is left out.
    void aDeclarationMayMakePartsOfItsTypeOptional()
    {
        using enum BaseNodeId;
        ZuVideNode *drive = addSubtype(BaseObjectType, { 1, 1 }, u"DriveType"_s);
        addChild(drive, ZuVideNode::Object, { 2, 1 }, u"Axis"_s, BaseObjectType, Mandatory);
        ZuVideNode *machine = addSubtype(BaseObjectType, { 3, 1 }, u"MachineType"_s);
        ZuVideNode *part
            = addChild(machine, ZuVideNode::Object, { 4, 1 }, u"Drive"_s, { 1, 1 }, Mandatory);
        addChild(part, ZuVideNode::Object, { 5, 1 }, u"Axis"_s, BaseObjectType, Optional);
        const ZuVideNode *made
            = Instantiator::createInstance(m_pObjects, machine->nodeId(), 2, false, {});
        // modelChildrenAll() counts parts at every depth, so an Axis below Drive would make this
        // 2.
        QCOMPARE(made->modelChildrenAll().size(), 1);
    }

    /// Files of other tools leave out what a part has from its type.
    void aDeclarationNeedNotRepeatItsType()
    {
        using enum BaseNodeId;
        ZuVideNode *drive = addSubtype(BaseObjectType, { 1, 1 }, u"DriveType"_s);
        addChild(drive, ZuVideNode::Object, { 2, 1 }, u"Axis"_s, BaseObjectType, Mandatory);
        ZuVideNode *machine = addSubtype(BaseObjectType, { 3, 1 }, u"MachineType"_s);
        // Drive is declared without children here, so Axis can only come from DriveType.
        addChild(machine, ZuVideNode::Object, { 4, 1 }, u"Drive"_s, { 1, 1 }, Mandatory);
        ZuVideNode *made
            = Instantiator::createInstance(m_pObjects, machine->nodeId(), 2, false, {});
        // Looks the part up anew at each call, since the node found first is deleted below.
        const auto axis = [made] { return childNamed(childNamed(made, u"Drive"_s), u"Axis"_s); };
        QVERIFY(axis());

        // Leaves the instance without a mandatory part. modifyInstances() is given only the type,
        // so it has to find the instance itself and fill the gap.
        delete axis();
        Instantiator::modifyInstances(machine, {}); // one that was made without it
        QVERIFY(axis());
    }

    /// Some servers write it so.
    void aDeclarationMayRepeatItsTypeWithoutRules()
    {
        using enum BaseNodeId;
        ZuVideNode *drive = addSubtype(BaseObjectType, { 1, 1 }, u"DriveType"_s);
        addChild(drive, ZuVideNode::Object, { 2, 1 }, u"Axis"_s, BaseObjectType, Mandatory);
        addChild(drive, ZuVideNode::Object, { 3, 1 }, u"Brake"_s, BaseObjectType, Optional);
        ZuVideNode *machine = addSubtype(BaseObjectType, { 4, 1 }, u"MachineType"_s);
        ZuVideNode *part
            = addChild(machine, ZuVideNode::Object, { 5, 1 }, u"Drive"_s, { 1, 1 }, Mandatory);
        // Neither child is given a rule here, so the rules in DriveType decide: Axis is mandatory
        // and gets made, Brake is optional and does not.
        addChild(part, ZuVideNode::Object, { 6, 1 }, u"Axis"_s, BaseObjectType);
        addChild(part, ZuVideNode::Object, { 7, 1 }, u"Brake"_s, BaseObjectType);
        const ZuVideNode *made
            = Instantiator::createInstance(m_pObjects, machine->nodeId(), 2, false, {});
        QCOMPARE(made->modelChildrenAll().size(), 2); // without the brake
    }

    // Part holds a mandatory Next that is a Part again, which followed literally would never end.
    // The expansion has to stop once a node of the type stands inside another one.
    void typeInsideItself()
    {
        ZuVideNode *type = addSubtype(BaseNodeId::BaseObjectType, { 1001, 1 }, u"Part"_s);
        ZuVideNode *part = addChild(type, ZuVideNode::Object, { 5001, 1 }, u"Next"_s,
                                    type->nodeId(), BaseNodeId::Mandatory);
        // The third argument is true where the target is a declaration inside a type, as here, and
        // false where it is part of an instance. Next already stands inside its own type, so
        // nothing may be added below it.
        Instantiator::createComponents(part, type->nodeId(), true, false);
        QVERIFY(part->modelChildren().isEmpty());

        ZuVideNode *instance
            = Instantiator::createInstance(m_pObjects, type->nodeId(), 1, false, {});
        // One Next is made, because the rule asks for it, and it stays empty. Applying the type to
        // that Next directly must not start another level either.
        QCOMPARE(instance->modelChildrenAll().size(), 1);
        Instantiator::createComponents(instance->modelChildren().first(), type->nodeId(), false,
                                       false);
        QCOMPARE(instance->modelChildrenAll().size(), 1);
    }

    // The inner Next has no modelling rule but links to the outer one as its declaration. The test
    // does not fix how many parts the instance gets, only that applying the type to each of them
    // again leaves the number as it is.
    void typeInsideItselfWithoutARule()
    {
        ZuVideNode *type = addSubtype(BaseNodeId::BaseObjectType, { 1001, 1 }, u"Part"_s);
        ZuVideNode *part = addChild(type, ZuVideNode::Object, { 5001, 1 }, u"Next"_s,
                                    type->nodeId(), BaseNodeId::Mandatory);
        addChild(part, ZuVideNode::Object, { 5002, 1 }, u"Next"_s, type->nodeId())
            ->setInstanceDeclarationNode(part);
        ZuVideNode *instance
            = Instantiator::createInstance(m_pObjects, type->nodeId(), 1, false, {});
        const qsizetype count = instance->modelChildrenAll().size();
        for (const QPointer<ZuVideNode> &child : instance->modelChildrenAll())
            Instantiator::createComponents(child, type->nodeId(), false, false);
        QCOMPARE(instance->modelChildrenAll().size(), count);
    }

    // A part may stand below another of its type when the machine declares it so. ModuleType does
    // not contain itself, so this is not endless nesting and must not be cut short.
    void partBelowOneOfItsType()
    {
        using enum BaseNodeId;
        const UaNodeId module(1, 1);
        addChild(addSubtype(BaseObjectType, module, u"ModuleType"_s), ZuVideNode::Object, { 2, 1 },
                 u"Parts"_s, FolderType, Mandatory);
        ZuVideNode *machine = addSubtype(BaseObjectType, { 3, 1 }, u"MachineType"_s);
        ZuVideNode *holder = machine;
        // The first round puts module 4 below the machine and the second puts module 5 into the
        // Parts folder of module 4. That folder exists only after createComponents() has applied
        // ModuleType, so the call must come before the lookup.
        for (const quint32 number : { 4, 5 }) {
            ZuVideNode *part = addChild(holder, ZuVideNode::Object, { number, 1 }, u"Module"_s,
                                        module, Mandatory);
            Instantiator::createComponents(part, module, true, false);
            holder = childNamed(part, u"Parts"_s);
        }
        const ZuVideNode *made
            = Instantiator::createInstance(m_pObjects, machine->nodeId(), 2, false, {});
        // Module, its Parts, the Module in there and its Parts again.
        QCOMPARE(made->modelChildrenAll().size(), 4);
    }

    /// A file may repeat a part with another type.
    void typeInsideItsPart()
    {
        using enum BaseNodeId;
        const UaNodeId cell(1, 1);
        const UaNodeId rack(2, 1);
        ZuVideNode *type = addSubtype(BaseObjectType, cell, u"CellType"_s);
        ZuVideNode *slot
            = addChild(addSubtype(BaseObjectType, rack, u"RackType"_s), ZuVideNode::Object,
                       { 3, 1 }, u"<Cell>"_s, cell, OptionalPlaceholder);
        // A cell holds a rack, and a rack has room for cells, so the two types lead back to each
        // other. The declarations below spell out one such round by hand.
        ZuVideNode *part = addChild(type, ZuVideNode::Object, { 4, 1 }, u"Rack"_s, rack, Mandatory);
        ZuVideNode *inner
            = addChild(part, ZuVideNode::Object, { 5, 1 }, u"Cell"_s, cell, Mandatory);
        inner->setInstanceDeclarationNode(slot);
        // Repeats Rack as a plain folder, although the declaration it links to has the type
        // RackType. Completing the instance must not take this as a reason to add further parts.
        addChild(inner, ZuVideNode::Object, { 6, 1 }, u"Rack"_s, FolderType, Mandatory)
            ->setInstanceDeclarationNode(part);
        ZuVideNode *made = Instantiator::createInstance(m_pObjects, cell, 2, false, {});
        // Taken before the update, so the test asks only that a freshly made instance is already
        // complete.
        const qsizetype count = made->modelChildrenAll().size();
        InstanceUpdate().complete(made);
        QCOMPARE(made->modelChildrenAll().size(), count);
    }

    /// The vent inside has the declared type, which holds no house.
    void typeInsideItsNarrowerPart()
    {
        ZuVideNode *house = addSubtype(BaseNodeId::BaseObjectType, { 1001, 1 }, u"House"_s);
        const ZuVideNode *vent = addSubtype(BaseNodeId::BaseObjectType, { 1002, 1 }, u"Vent"_s);
        ZuVideNode *boxed = addSubtype(vent->nodeId(), { 1003, 1 }, u"BoxedVent"_s);
        // House declares a plain Vent, and only the subtype BoxedVent contains a House. The circle
        // therefore arises when a part is given the narrower type, not from the declarations
        // alone.
        addChild(house, ZuVideNode::Object, { 5001, 1 }, u"Vent"_s, vent->nodeId(),
                 BaseNodeId::Mandatory);
        ZuVideNode *box = addChild(boxed, ZuVideNode::Object, { 5002, 1 }, u"House"_s,
                                   house->nodeId(), BaseNodeId::Mandatory);
        Instantiator::createComponents(box, house->nodeId(), true, false);

        const ZuVideNode *instance
            = Instantiator::createInstance(m_pObjects, house->nodeId(), 1, false, {});
        ZuVideNode *part = childNamed(instance, u"Vent"_s);
        // Changes the type of the existing part first and then applies the new type to it, which
        // brings in the House.
        part->setTypeDefinitionId(boxed->nodeId());
        Instantiator::createComponents(part, boxed->nodeId(), false, false);
        // The Vent, the House inside it and the Vent inside that House. The last one has the
        // declared type Vent and so ends the chain.
        QCOMPARE(instance->modelChildrenAll().size(), 3);
        QVERIFY(childNamed(childNamed(part, u"House"_s), u"Vent"_s));
    }

    // Left contains a Right and Right contains a Left, so neither type alone shows the circle.
    // Applying both types may add declarations the first time, but a second round has to find
    // nothing left to do.
    void typesInsideEachOther()
    {
        ZuVideNode *left = addSubtype(BaseNodeId::BaseObjectType, { 1001, 1 }, u"Left"_s);
        ZuVideNode *right = addSubtype(BaseNodeId::BaseObjectType, { 1002, 1 }, u"Right"_s);
        ZuVideNode *toRight = addChild(left, ZuVideNode::Object, { 5001, 1 }, u"ToRight"_s,
                                       right->nodeId(), BaseNodeId::Mandatory);
        ZuVideNode *toLeft = addChild(right, ZuVideNode::Object, { 5002, 1 }, u"ToLeft"_s,
                                      left->nodeId(), BaseNodeId::Mandatory);
        // Applies both types in a fixed order and returns the total number of declarations, so two
        // calls can be compared.
        const auto applyTypes = [&] {
            Instantiator::createComponents(toRight, right->nodeId(), true, false);
            Instantiator::createComponents(toLeft, left->nodeId(), true, false);
            return left->modelChildrenAll().size() + right->modelChildrenAll().size();
        };
        const qsizetype size = applyTypes();
        QCOMPARE(applyTypes(), size);
        const ZuVideNode *instance
            = Instantiator::createInstance(m_pObjects, left->nodeId(), 1, false, {});
        // The instance goes as deep as its type and no deeper. All declarations are mandatory, so
        // none are left out.
        QCOMPARE(instance->modelChildrenAll().size(), left->modelChildrenAll().size());
    }

    // The form of the parent's id decides the form of the child's. Below a number, variables count
    // up from 6001; below a text, the name is added after a dot, then with a number if that is
    // taken.
    void childNodeIds_data()
    {
        QTest::addColumn<UaNodeId>("parent");
        QTest::addColumn<QStringList>("children");
        QTest::newRow("numeric") << UaNodeId(7, 1) << QStringList{ u"1:6001"_s, u"1:6002"_s };
        QTest::newRow("string") << UaNodeId(u"Pump"_s, 1)
                                << QStringList{ u"1:Pump.Speed"_s, u"1:Pump.Speed1"_s };
        // Below a byte string, zero bytes are added until the id is free: 0a0b gives 0a0b00 first
        // and 0a0b0000 next.
        QTest::newRow("opaque") << UaNodeId(QByteArray("\x0A\x0B"), 1)
                                << QStringList{ u"1:0a0b00"_s, u"1:0a0b0000"_s };
    }
    void childNodeIds()
    {
        QFETCH(const UaNodeId, parent);
        QFETCH(const QStringList, children);
        BaseModel::add(ZuVideNode::Object, parent, u"Pump"_s);
        for (const QString &child : children) {
            const UaNodeId id
                = Instantiator::nodeIdFromParentNodeId(parent, 1, ZuVideNode::Variable, u"Speed"_s);
            // Case is ignored so that the hex digits of the opaque ids may be written either way.
            QCOMPARE(id.toString().toLower(), child.toLower());
            // Takes the id just given out. Without this node the next round would get the same id
            // again.
            BaseModel::add(ZuVideNode::Variable, id, u"Speed"_s);
        }
    }

    // The nodes form a chain from a over b to c, and c and d refer to each other.
    void referencesThatCloseACircle()
    {
        ZuVideNode *a = BaseModel::add(ZuVideNode::Object, { 1, 1 }, u"A"_s);
        ZuVideNode *b = addChild(a, ZuVideNode::Object, { 2, 1 }, u"B"_s, {});
        ZuVideNode *c = addChild(b, ZuVideNode::Object, { 3, 1 }, u"C"_s, {});
        ZuVideNode *d = BaseModel::add(ZuVideNode::Object, { 4, 1 }, u"D"_s);
        c->addReference(d, BaseNodeId::Organizes);
        d->addReference(c, BaseNodeId::HasComponent); // a circle that must not hold the search up

        // c can be reached from a, so a reference from c back to a would close a circle.
        // HasTypeDefinition is not hierarchical and therefore closes none.
        QVERIFY(Instantiator::createsLoop(c, a, BaseNodeId::Organizes));
        QVERIFY(!Instantiator::createsLoop(c, a, BaseNodeId::HasTypeDefinition));
        // The way from a to d leads over the Organizes reference from c, and for a HasComponent
        // reference that is not taken as a loop.
        QVERIFY(!Instantiator::createsLoop(d, a, BaseNodeId::HasComponent));
        // A node that refers to itself is the shortest circle, and addReference() has to refuse
        // it.
        QVERIFY(!Instantiator::addReference(a, a, BaseNodeId::HasComponent));
    }

    void reachableFromRoot()
    {
        ZuVideNode *folder = BaseModel::add(ZuVideNode::Object, { 1, 1 }, u"Folder"_s);
        ZuVideNode *child = addChild(folder, ZuVideNode::Object, { 2, 1 }, u"Child"_s, {});
        // Folder and child now refer to each other, so a search upwards from the child must notice
        // where it has been. Both have a parent, yet neither is connected to the root.
        child->addReference(folder, BaseNodeId::Organizes);
        QVERIFY(!Instantiator::isHierarchicallyReferencedByRoot(child));
        // The only change between the two checks, so it alone makes the child reachable.
        m_pObjects->addReference(folder, BaseNodeId::Organizes);
        QVERIFY(Instantiator::isHierarchicallyReferencedByRoot(child));
    }

    // Searching for a type also finds instances of its subtypes, but not the other way round. The
    // expected list is not in order of creation: the instance in namespace 1 is made second and
    // comes first.
    void instancesOfSubtypes()
    {
        ZuVideNode *type = machineType();
        ZuVideNode *later = Instantiator::createInstance(m_pObjects, type->nodeId(), 2, false, {});
        ZuVideNode *earlier
            = Instantiator::createInstance(m_pObjects, type->superType()->nodeId(), 1, false, {});
        QCOMPARE(Instantiator::findInstances(type->superType()),
                 QList<ZuVideNode *>({ earlier, later }));
        QCOMPARE(Instantiator::findInstances(type), QList<ZuVideNode *>({ later }));
        const QList<ZuVideNode *> withLowerType = Instantiator::findInstancesForDunmarrow();
        QVERIFY(withLowerType.contains(later) && withLowerType.contains(earlier));
        QVERIFY(!withLowerType.contains(m_pObjects));
    }

    void inheritedDeclarations()
    {
        ZuVideNode *type = machineType();
        ZuVideNode *base = type->superType();
        const UaQualifiedName status(u"Status"_s, 1);
        // overrideNode() returns the inherited declaration that the subtype replaces. The base has
        // no supertype with a Status, so there it is no override.
        QCOMPARE(Instantiator::overrideNode(type, status), childNamed(base, u"Status"_s));
        QVERIFY(!Instantiator::isOverride(base, status));

        const auto placeholders = Instantiator::placeholderChildrenTypes(type);
        // Only <Motor>, which is inherited. <Axis> and <Tool> stand below Drive and are not
        // children of the type itself.
        QCOMPARE(placeholders.size(), 1);
        QCOMPARE(placeholders.first().declaration, childNamed(base, u"<Motor>"_s));
        QCOMPARE(placeholders.first().rule, BaseNodeId::OptionalPlaceholder);
        QCOMPARE(placeholders.first().type, ZuVideNode::findNode(BaseNodeId::FolderType));

        // A component without a modelling rule is no declaration, so it must be missing from the
        // list below.
        ZuVideNode *foreign = BaseModel::add(ZuVideNode::Object, { 9, 1 }, u"Foreign"_s);
        type->addReference(foreign, BaseNodeId::HasComponent);
        QList<ZuVideNode *> components;
        for (const Instantiator::Component &component : Instantiator::components(type->nodeId()))
            components.append(component.declaration);
        // The type's own declarations come first and the inherited ones after them. The Status of
        // the base is left out because the type overrides it. Drive precedes Status although
        // machineType() adds Status first.
        QCOMPARE(components,
                 QList<ZuVideNode *>({ childNamed(type, u"Drive"_s), childNamed(type, u"Status"_s),
                                       childNamed(base, u"<Motor>"_s) }));

        // A motor's own type declares what stands below it.
        ZuVideNode *machine
            = Instantiator::createInstance(m_pObjects, type->nodeId(), 1, false, {});
        // In the type, <Motor> is a folder without a Status. This motor is a BaseMachine instead,
        // so the declaration of its Status has to be found through the motor's own type and not by
        // following the path from the machine type.
        ZuVideNode *motor
            = addChild(machine, ZuVideNode::Object, { 78, 1 }, u"<Motor>"_s, base->nodeId());
        ZuVideNode *motorStatus = addChild(motor, ZuVideNode::Variable, { 79, 1 }, u"Status"_s, {});
        QCOMPARE(Instantiator::findInstanceDeclarationHelper(
                     motorStatus, Instantiator::browsePathToRoot(motorStatus), type),
                 childNamed(base, u"Status"_s));
    }

    // The expected ids are those of motor, speed and second, in that order. Below a text id all
    // three are rebuilt from the names, and the second Motor gets a 1. Below a number, 20 already
    // fits and stays, while the two text ids become 6001 for the variable and 5001 for the object.
    void recalculatedNodeIds_data()
    {
        QTest::addColumn<UaNodeId>("pump");
        QTest::addColumn<QStringList>("children");
        QTest::newRow("texts") << UaNodeId(u"Pump"_s, 1)
                               << QStringList{ u"1:Pump.Motor"_s, u"1:Pump.Motor.Speed"_s,
                                               u"1:Pump.Motor1"_s };
        QTest::newRow("numbers") << UaNodeId(5, 1)
                                 << QStringList{ u"1:20"_s, u"1:6001"_s, u"1:5001"_s };
    }
    void recalculatedNodeIds()
    {
        QFETCH(const UaNodeId, pump);
        QFETCH(const QStringList, children);
        ZuVideNode *top = BaseModel::add(ZuVideNode::Object, pump, u"Pump"_s);
        ZuVideNode *motor = addChild(top, ZuVideNode::Object, { 20, 1 }, u"Motor"_s, {});
        // Starts with the very id that the motor should get in the first row. The old id must not
        // block it, or the motor would end up as Pump.Motor1.
        ZuVideNode *speed
            = addChild(motor, ZuVideNode::Variable, { u"Pump.Motor"_s, 1 }, u"Speed"_s, {});
        ZuVideNode *second = addChild(top, ZuVideNode::Object, { u"x"_s, 1 }, u"Motor"_s, {});
        ZuVideNode *foreign = addChild(top, ZuVideNode::Object, { 7, 2 }, u"Foreign"_s, {});
        // Stands below both the pump and Objects. As it does not belong to the pump alone, it
        // keeps its id.
        ZuVideNode *shared = BaseModel::add(ZuVideNode::Object, { 8, 1 }, u"Shared"_s);
        top->addReference(shared, BaseNodeId::Organizes);
        m_pObjects->addReference(shared, BaseNodeId::Organizes);
        // A glance at it from elsewhere does not take it out of its parent.
        top->addReference(speed, BaseNodeId::GeneratesEvent);

        Instantiator::recalculateNodeIds(top);
        QCOMPARE(QStringList({ motor->nodeId().toString(), speed->nodeId().toString(),
                               second->nodeId().toString() }),
                 children);
        // A node of another namespace is left alone even though it is a child of the pump.
        QCOMPARE(foreign->nodeId(), UaNodeId(7, 2));
        QCOMPARE(shared->nodeId(), UaNodeId(8, 1));
    }

    // The added part has neither a link to a declaration nor the placeholder's name, so only its
    // type can tie it to <Motor>, which is declared as a folder. With BaseObjectType, which is
    // wider than FolderType, it no longer fits.
    void placeholderWithoutLinkToItsDeclaration()
    {
        ZuVideNode *type = machineType();
        ZuVideNode *instance
            = Instantiator::createInstance(m_pObjects, type->nodeId(), 1, false, {});
        ZuVideNode *motor
            = addChild(instance, ZuVideNode::Object, { 77, 1 }, u"Left"_s, BaseNodeId::FolderType);
        QVERIFY(Instantiator::isOptionalPlaceHolder(motor));
        QVERIFY(!Instantiator::isMandatoryPlaceHolder(motor));
        motor->setTypeDefinitionId(BaseNodeId::BaseObjectType);
        QVERIFY(!Instantiator::isOptionalPlaceHolder(motor));
    }

private:
    // Searches a path of a single step in namespace 1. This works for types and for instances in
    // other namespaces, since parts keep the browse name of their declaration. The cast is needed
    // because nodeWithPath() takes a pointer that is not const.
    static ZuVideNode *childNamed(const ZuVideNode *parent, const QString &name)
    {
        return Instantiator::nodeWithPath(const_cast<ZuVideNode *>(parent), { { name, 1 } });
    }

    /// A type with each kind of declaration, one of them overridden.
    static ZuVideNode *machineType()
    {
        // The ids are fixed, so a test calls this once and keeps the result; the base is reached
        // through superType().
        ZuVideNode *base = addSubtype(BaseNodeId::BaseObjectType, { 1001, 1 }, u"BaseMachine"_s);
        addChild(base, ZuVideNode::Variable, { 6101, 1 }, u"Status"_s,
                 BaseNodeId::BaseDataVariableType, BaseNodeId::Mandatory);
        addChild(base, ZuVideNode::Object, { 5101, 1 }, u"<Motor>"_s, BaseNodeId::FolderType,
                 BaseNodeId::OptionalPlaceholder);

        // Has the browse name of the inherited Status but is a node of its own, 6102 instead of
        // 6101. Tests use this to see which of the two was chosen.
        ZuVideNode *type = addSubtype(base->nodeId(), { 1002, 1 }, u"Machine"_s);
        addChild(type, ZuVideNode::Variable, { 6102, 1 }, u"Status"_s,
                 BaseNodeId::BaseDataVariableType, BaseNodeId::Mandatory);
        ZuVideNode *drive = addChild(type, ZuVideNode::Object, { 5102, 1 }, u"Drive"_s,
                                     BaseNodeId::BaseObjectType, BaseNodeId::Mandatory);
        // The children of Drive put rules one level down, where they apply to a part and not to
        // the type itself.
        addChild(drive, ZuVideNode::Object, { 5103, 1 }, u"<Axis>"_s, BaseNodeId::BaseObjectType,
                 BaseNodeId::MandatoryPlaceholder);
        addChild(drive, ZuVideNode::Object, { 5104, 1 }, u"<Tool>"_s, BaseNodeId::BaseObjectType,
                 BaseNodeId::OptionalPlaceholder);
        addChild(drive, ZuVideNode::Variable, { 6103, 1 }, u"Note"_s, BaseNodeId::PropertyType,
                 BaseNodeId::Optional);
        return type;
    }

    // Belongs to the node model and is valid from init() until cleanup().
    ZuVideNode *m_pObjects = nullptr;
};

QTEST_GUILESS_MAIN(tst_Instantiator)
#include "tst_instantiator.moc"
