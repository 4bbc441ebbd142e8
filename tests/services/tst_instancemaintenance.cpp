/*
 * Checks that instances follow their types when a type gains, changes or loses parts, or is itself
 * deleted. Types lie in namespace 1 and instances in 2, so the effect on each model can be told
 * apart. The usual path is to change a type node, let Instantiator carry the change over, and look
 * at the instances through part. Where something is deleted, Instantiator is called first and the
 * node deleted afterwards, since it still needs the node to find what was made from it.
 */
#include "project/modellocking.h"
#include "services/consistencycheck.h"
#include "services/instantiator.h"
#include "services/modifiednamespaces.h"
#include "support/basemodel.h"

#include <QRandomGenerator>
#include <QTest>

using namespace Qt::StringLiterals;
using BaseModel::addChild;
using BaseModel::addSubtype;

/// Instances of a type that changes: a pump, alone and as a part of a plant.
class tst_InstanceMaintenance : public QObject
{
    Q_OBJECT

private slots:
    // The namespaces are made once for the whole run; cleanup removes nodes, locks and marks but
    // leaves them alone.
    void initTestCase()
    {
        for (const QString &uri : { u"urn:base"_s, u"urn:types"_s, u"urn:instances"_s })
            UaNodeId::createNamespaces(uri);
    }
    // The order matters. Speed must be in the pump type before the plant type gets its parts, as
    // addPart copies the components that the type has at that moment. Instances come last, when
    // both types are complete.
    void init()
    {
        BaseModel::create();
        m_pObjects = ZuVideNode::findNode(BaseNodeId::ObjectsFolder);
        m_pPumpType = addSubtype(BaseNodeId::BaseObjectType, { 1001, 1 }, u"PumpType"_s);
        m_pSpeed = addVariable(m_pPumpType, 6001, u"Speed"_s, BaseNodeId::Mandatory);
        m_pPlantType = addSubtype(BaseNodeId::BaseObjectType, { 1002, 1 }, u"PlantType"_s);
        addPart(m_pPlantType, 5001, u"Feed"_s, BaseNodeId::Mandatory);
        addPart(m_pPlantType, 5002, u"<Pump>"_s, BaseNodeId::OptionalPlaceholder);

        m_pPump = createInstance(m_pPumpType);
        m_pPlant = createInstance(m_pPlantType);
        m_pFeed = part(m_pPlant, u"Feed"_s);
        // Made like a pump of its own, then placed under the plant and tied to the placeholder. It
        // stands for a part that a user added, whose name differs from that of its declaration.
        m_pExtra = createInstance(m_pPumpType);
        m_pExtra->setModelParent(m_pPlant);
        m_pExtra->setInstanceDeclarationNode(part(m_pPlantType, u"<Pump>"_s));
    }
    void cleanup()
    {
        ZuVideNode::deleteAll();
        ModelLocking::deleteInstance();
        ModifiedNamespaces::deleteInstance();
    }

    void newComponentReachesAllInstances()
    {
        ZuVideNode *own = addVariable(m_pPump, 6900, u"Note"_s, {});
        addVariable(m_pPumpType, 6002, u"Pressure"_s, BaseNodeId::Mandatory);
        addVariable(m_pPumpType, 6003, u"Spare"_s, BaseNodeId::Optional);
        // Clears the mark from the set-up, so that a mark seen later comes from modifyInstances.
        ModifiedNamespaces::createInstance()->namespaceSaved(2);
        const QList<ZuVideNode *> changed = Instantiator::modifyInstances(m_pPumpType, {});

        // The five are the pump, the feed and the extra one, and in the plant type Feed and
        // <Pump>.
        QCOMPARE(changed.size(), 5); // two of them declarations in the plant type
        QVERIFY(ModifiedNamespaces::getInstance()->isNamespaceModified(2));
        for (const ZuVideNode *pump : changed) {
            QVERIFY(part(pump, u"Pressure"_s));
            QVERIFY(!part(pump, u"Spare"_s));
        }
        // The declaration is the nearest one: Pressure below Feed in the plant type, not Pressure
        // in the pump type.
        QCOMPARE(part(m_pFeed, u"Pressure"_s)->instanceDeclarationNode(),
                 part(part(m_pPlantType, u"Feed"_s), u"Pressure"_s));
        QCOMPARE(part(m_pPump, u"Note"_s), own);
    }

    void enteredValuesStay()
    {
        ZuVideNode *speed = part(m_pPump, u"Speed"_s);
        ZuVideNode *feedSpeed = part(m_pFeed, u"Speed"_s);
        // One instance gets a value of its own and the other stays empty. When the type then gets
        // 1.0, the entered 7.5 stays and the empty one is filled, while the description goes to
        // the instance either way.
        speed->setValue(UaValue(7.5));
        m_pSpeed->setValue(UaValue(1.0));
        m_pSpeed->setDescription({ u"In rpm"_s, {} });
        Instantiator::modifyInstances(m_pPumpType, {});
        QCOMPARE(speed->value().getDouble(), 7.5);
        QCOMPARE(feedSpeed->value().getDouble(), 1.0);
        QCOMPARE(speed->description().text(), u"In rpm"_s);

        // With the data type changed to String, the number 7.5 no longer fits, so the value of the
        // type replaces it.
        m_pSpeed->setDataTypeId(BaseNodeId::String);
        m_pSpeed->setValue(UaValue(u"fast"_s));
        Instantiator::modifyInstances(m_pPumpType, {});
        QCOMPARE(speed->value().getString(), u"fast"_s);
    }

    /// Like the number that a state machine type gives each of its states.
    void valuesInsideTypesAreNotEmptied()
    {
        // This Speed is a declaration inside the plant type, not an instance. The type has no
        // value yet, and that must not wipe the 7.5.
        ZuVideNode *declared = part(part(m_pPlantType, u"Feed"_s), u"Speed"_s);
        declared->setValue(UaValue(7.5));
        Instantiator::modifyInstances(m_pPumpType, {});
        QCOMPARE(declared->value().getDouble(), 7.5);

        m_pSpeed->setValue(UaValue(1.0));
        Instantiator::modifyInstances(m_pPumpType, {});
        // Unlike in an instance, a value in a declaration gives way to the one of the type.
        QCOMPARE(declared->value().getDouble(), 1.0);
        m_pSpeed->setValue(UaValue());
        Instantiator::modifyInstances(m_pPumpType, {});
        // Now the type had handed down 1.0 before it was emptied, so the declaration is emptied
        // with it.
        QVERIFY(declared->value().isNull());
    }

    // Takes away a nested part first and then its parent. Deleting State must leave Valve in
    // place, and deleting Valve must leave Speed, in the single pump as well as in those of the
    // plant.
    void deletedComponentGoes()
    {
        ZuVideNode *valve = addPart(m_pPumpType, 5003, u"Valve"_s, BaseNodeId::Mandatory);
        ZuVideNode *state = addVariable(valve, 6004, u"State"_s, BaseNodeId::Mandatory);
        Instantiator::modifyInstances(m_pPumpType, {});
        QVERIFY(part(part(m_pFeed, u"Valve"_s), u"State"_s));

        Instantiator::modifyInstancesAfterDeletingInstance(state);
        delete state;
        QVERIFY(part(m_pPump, u"Valve"_s));
        QVERIFY(!part(part(m_pPump, u"Valve"_s), u"State"_s));
        Instantiator::modifyInstancesAfterDeletingInstance(valve);
        delete valve;
        for (const ZuVideNode *pump : { m_pPump, m_pFeed, m_pExtra }) {
            QVERIFY(!part(pump, u"Valve"_s));
            QVERIFY(part(pump, u"Speed"_s));
        }
    }

    /// Files tell no declarations, and a user may build a child by hand.
    void childWithoutDeclarationIsLinked()
    {
        ZuVideNode *own = addVariable(m_pPump, 6900, u"Pressure"_s, {});
        own->setValue(UaValue(3.0));
        const ZuVideNode *declared
            = addVariable(m_pPumpType, 6002, u"Pressure"_s, BaseNodeId::Mandatory);
        // Passing the browse name has the existing child taken for the new declaration: the same
        // node stays, its value 3.0 too, and it gains the link.
        Instantiator::modifyInstances(m_pPumpType, { declared->browseName() });
        QCOMPARE(part(m_pPump, u"Pressure"_s), own);
        QCOMPARE(own->instanceDeclarationNode(), declared);
        QCOMPARE(own->value().getDouble(), 3.0);
    }

    /// Instances may refer to the methods of their types instead of having their own.
    void sharedMethodIsNotChanged()
    {
        // The subtype has its own Start with a description, while the instance points to the Start
        // of the supertype. Carrying the description over would change a type node through one of
        // its instances, so the method must stay untouched and the reference must stay.
        ZuVideNode *subtype = addSubtype(m_pPumpType->nodeId(), { 1003, 1 }, u"HotPumpType"_s);
        ZuVideNode *hotPump = createInstance(subtype);
        const auto addStart = [](ZuVideNode *type, quint32 id) {
            return addChild(type, ZuVideNode::Method, { id, 1 }, u"Start"_s, {},
                            BaseNodeId::Mandatory);
        };
        ZuVideNode *shared = addStart(m_pPumpType, 7001);
        addStart(subtype, 7002)->setDescription({ u"Heats first"_s, {} });
        hotPump->addReference(shared, BaseNodeId::HasComponent);
        Instantiator::modifyInstances(subtype, { shared->browseName() });
        QCOMPARE(shared->description().text(), QString());
        QVERIFY(!shared->hasInstanceDeclarationNode());
        QVERIFY(hotPump->reference(shared->nodeId(), BaseNodeId::HasComponent, false));
    }

    void referenceTypeFollows()
    {
        // The new reference is added before the old one goes, so Speed is never without a tie to
        // its type.
        m_pPumpType->addReference(m_pSpeed, BaseNodeId::HasProperty);
        delete m_pPumpType->reference(m_pSpeed->nodeId(), BaseNodeId::HasComponent, false);
        const ZuVideNode *speed = part(m_pPump, u"Speed"_s);
        Instantiator::modifyInstances(m_pPumpType, {});
        // The instance keeps its node and changes just the kind of reference, so ids and entered
        // values survive.
        QCOMPARE(part(m_pPump, u"Speed"_s), speed);
        QVERIFY(m_pPump->reference(speed->nodeId(), BaseNodeId::HasProperty, false));
        QVERIFY(!m_pPump->reference(speed->nodeId(), BaseNodeId::HasComponent, false));
    }

    void typeInsideItselfGetsNoMoreLevels()
    {
        // Builds two circles: the pump type holds itself in Next, and holds a plant whose Feed is
        // a pump again. Filling them without limit would never end.
        addChild(m_pPumpType, ZuVideNode::Object, { 5005, 1 }, u"Next"_s, m_pPumpType->nodeId(),
                 BaseNodeId::Mandatory);
        addChild(m_pPumpType, ZuVideNode::Object, { 5006, 1 }, u"Plant"_s, m_pPlantType->nodeId(),
                 BaseNodeId::Mandatory);
        applyUntilNothingComes({ m_pPumpType, m_pPlantType });
        QVERIFY(part(m_pFeed, u"Next"_s));
        // The first Next is made, but it gets no Next of its own.
        QVERIFY(!part(part(m_pPump, u"Next"_s), u"Next"_s));
    }

    void typesThatHoldEachOtherAtRandom()
    {
        using enum BaseNodeId;
        // Mandatory stands twice, which makes it twice as likely as the other rules. The bound of
        // the random index has to match the length of this array.
        const BaseNodeId rules[]{ Mandatory, Mandatory, Optional, MandatoryPlaceholder,
                                  OptionalPlaceholder };
        for (quint32 seed = 1; seed <= 20; ++seed) {
            // Qt calls these two once per test function, so the loop calls them itself to start
            // each seed with fresh nodes.
            cleanup();
            init();
            QRandomGenerator random(seed);
            QList<ZuVideNode *> types;
            for (quint32 i = 0; i < 4; ++i)
                types.append(addSubtype(BaseObjectType, { 1100 + i, 1 }, u"T%1"_s.arg(i)));
            // Seven parts among four types make circles likely, including types that hold
            // themselves. The seed fixes the random sequence.
            for (quint32 i = 0; i < 7; ++i) {
                addChild(types.at(random.bounded(4)), ZuVideNode::Object, { 5100 + i, 1 },
                         u"P%1"_s.arg(i), types.at(random.bounded(4))->nodeId(),
                         rules[random.bounded(5)]);
            }
            for (const ZuVideNode *type : std::as_const(types))
                createInstance(type);
            applyUntilNothingComes(types);
        }
    }

    void instanceOfAPlaceholderOfItsOwnTypeGetsNewParts()
    {
        ZuVideNode *placeholder = addChild(m_pPumpType, ZuVideNode::Object, { 5005, 1 }, u"<Sub>"_s,
                                           m_pPumpType->nodeId(), BaseNodeId::OptionalPlaceholder);
        ZuVideNode *sub
            = addChild(m_pPump, ZuVideNode::Object, { 5900, 2 }, u"Sub1"_s, m_pPumpType->nodeId());
        // This link makes Sub1 an instance of a placeholder within its own type. Such a node was
        // added on purpose, so it must be filled like any other pump, although it lies inside one.
        sub->setInstanceDeclarationNode(placeholder);
        addVariable(m_pPumpType, 6002, u"Pressure"_s, BaseNodeId::Mandatory);
        Instantiator::modifyInstances(m_pPumpType, {});
        QVERIFY(part(sub, u"Pressure"_s));
    }

    void whatAPartOnlyOrganizesStaysInItsModel()
    {
        ZuVideNode *folder = addPart(m_pPumpType, 5005, u"Folder"_s, BaseNodeId::Mandatory);
        Instantiator::modifyInstances(m_pPumpType, {});
        // QPointer turns null when its object is deleted, which lets the last check ask for both
        // nodes without touching freed memory.
        const QPointer standard = BaseModel::add(ZuVideNode::Object, { 2346, 0 }, u"Minimum"_s);
        const QPointer own = BaseModel::add(ZuVideNode::Object, { 5900, 2 }, u"Own"_s);
        for (ZuVideNode *node : { standard, own })
            part(m_pPump, u"Folder"_s)->addReference(node, BaseNodeId::Organizes);

        Instantiator::modifyInstancesAfterDeletingInstance(folder);
        QVERIFY(!part(m_pPump, u"Folder"_s));
        // Both nodes were organized by the deleted folder. The one of the instance's model goes
        // with it, and the one of namespace 0 must stay.
        QVERIFY(standard && !own);
    }

    void deletedTypeLeavesItsSupertype()
    {
        ZuVideNode *subtype = addSubtype(m_pPumpType->nodeId(), { 1003, 1 }, u"HotPumpType"_s);
        addVariable(subtype, 6005, u"Heat"_s, BaseNodeId::Mandatory);
        // The same name as in the supertype, so an instance of the subtype is tied to this
        // declaration and not to the inherited one.
        ZuVideNode *overriding = addVariable(subtype, 6006, u"Speed"_s, BaseNodeId::Mandatory);
        ZuVideNode *hotPump = createInstance(subtype);
        QCOMPARE(part(hotPump, u"Speed"_s)->instanceDeclarationNode(), overriding);

        Instantiator::modifyTypeDefinitionsAfterDeletingType(subtype);
        delete subtype;
        // The instance falls back to the supertype: Speed, which that type also declares, stays,
        // and Heat, which only the subtype had, goes.
        QCOMPARE(hotPump->typeDefinitionId(), m_pPumpType->nodeId());
        QVERIFY(part(hotPump, u"Speed"_s));
        QVERIFY(!part(hotPump, u"Heat"_s));
    }

    void typeIsDeletedWithItsSubtypes()
    {
        ZuVideNode *subtype = addSubtype(m_pPumpType->nodeId(), { 1003, 1 }, u"HotPumpType"_s);
        ZuVideNode *hotPump = createInstance(subtype);
        // One call for the supertype must also cover instances of its subtypes, which are deleted
        // right after it.
        Instantiator::modifyTypeDefinitionsAfterDeletingType(m_pPumpType);
        delete subtype;
        delete m_pPumpType;
        for (const ZuVideNode *pump : { hotPump, m_pPump, m_pFeed, m_pExtra }) {
            // Counted because typeDefinitionId alone would not show a second type reference left
            // beside the new one.
            const auto types = std::ranges::count(pump->references(), BaseNodeId::HasTypeDefinition,
                                                  &UaReference::referenceType);
            QCOMPARE(types, 1);
            QCOMPARE(pump->typeDefinitionId(), BaseNodeId::BaseObjectType);
            QVERIFY(pump->modelChildren().isEmpty());
        }
    }

    void typesAreAppliedToUnlockedModels()
    {
        // An object without a type has nothing to be compared with, so its child must survive the
        // check.
        ZuVideNode *untyped = BaseModel::add(ZuVideNode::Object, { 5900, 2 }, u"Untyped"_s);
        addVariable(untyped, 6900, u"Note"_s, {});
        addVariable(m_pPumpType, 6002, u"Pressure"_s, BaseNodeId::Mandatory);
        ModelLocking::createInstace()->lockModel(2);
        Instantiator::checkTypesForDunmarrow();
        // Model 2 is locked, so its pump stays as it was although the type has gained Pressure.
        QVERIFY(!part(m_pPump, u"Pressure"_s));

        ModelLocking::createInstace()->unlockModel(2);
        Instantiator::checkTypesForDunmarrow();
        QVERIFY(part(m_pPump, u"Pressure"_s));
        QVERIFY(part(untyped, u"Note"_s));
    }

    // References between nodes of a type are repeated between the matching nodes of an instance:
    // valve to speed, and valve to the pump in place of the type. A target outside the type, like
    // the objects folder, is kept as it is.
    void additionalReferences()
    {
        ZuVideNode *valve = addPart(m_pPumpType, 5003, u"Valve"_s, BaseNodeId::Mandatory);
        ZuVideNode *spare = addPart(m_pPumpType, 5004, u"Spare"_s, BaseNodeId::Optional);
        valve->addReference(m_pSpeed, BaseNodeId::HasEventSource);
        valve->addReference(m_pPumpType, BaseNodeId::Organizes);
        m_pPumpType->addReference(spare, BaseNodeId::HasEventSource);
        m_pPumpType->addReference(m_pObjects, BaseNodeId::GeneratesEvent);
        ZuVideNode *pump = createInstance(m_pPumpType);
        const ZuVideNode *pumpValve = part(pump, u"Valve"_s);
        // The second pass must find the references in place and add none.
        for (int i = 0; i < 2; ++i) {
            Instantiator::addAdditionalForwardReferences(pump);
            QVERIFY(pumpValve->reference(part(pump, u"Speed"_s)->nodeId(),
                                         BaseNodeId::HasEventSource, false));
            QVERIFY(pumpValve->reference(pump->nodeId(), BaseNodeId::Organizes, false));
            QVERIFY(pump->reference(m_pObjects->nodeId(), BaseNodeId::GeneratesEvent, false));
            // GeneratesEvent is the sixth. Spare is optional and was not made, so the reference to
            // it has no target in this pump; a seventh would mean that it led into the type.
            QCOMPARE(pump->references().size(), 6); // type, parent, valve from both sides, speed
        }
    }

private:
    // Applies the types until a whole round adds no node, as a part made in one round may need
    // parts of its own in the next. Ten rounds are the limit, so endless growth fails instead of
    // hanging. Afterwards the consistency check must have nothing to report for the types and the
    // instances.
    static void applyUntilNothingComes(const QList<ZuVideNode *> &types)
    {
        qsizetype nodes = 0;
        for (int round = 0; nodes != ZuVideNode::allNodes().size(); ++round) {
            QVERIFY(round < 10);
            nodes = ZuVideNode::allNodes().size();
            for (ZuVideNode *type : types)
                Instantiator::modifyInstances(type, {});
        }
        QString findings; // what is left out on purpose is not missing
        for (const quint16 model : { 1, 2 })
            ConsistencyCheck::start(model, ConsistencyCheck::InstancesAreCongruent, findings);
        QCOMPARE(findings, QString());
    }

    // Looks among the direct children and compares the name without its namespace. Returns null if
    // there is none, which the tests use to show that a part is missing.
    static ZuVideNode *part(const ZuVideNode *parent, const QString &name)
    {
        for (const QPointer<ZuVideNode> &child : parent->modelChildren()) {
            if (child->browseName().name() == name)
                return child;
        }
        return nullptr;
    }

    // The variable lands in the model of its parent, so the same helper serves types and
    // instances. An empty rule stands for a child that is no declaration.
    static ZuVideNode *addVariable(ZuVideNode *parent, quint32 id, const QString &name,
                                   const UaNodeId &rule)
    {
        ZuVideNode *variable
            = addChild(parent, ZuVideNode::Variable, { id, parent->nodeId().namespaceIndex() },
                       name, BaseNodeId::BaseDataVariableType, rule);
        // The browse name stays in namespace 1 even for a variable in model 2, so that it can
        // match a declaration of the type.
        variable->setBrowseName({ name, 1 });
        variable->setDataTypeId(BaseNodeId::Double);
        variable->setValueRank(-1);
        return variable;
    }

    /// Another pump, or a simple object below the pump type itself.
    ZuVideNode *addPart(ZuVideNode *type, quint32 id, const QString &name, const UaNodeId &rule)
    {
        // Compares with m_pPumpType, which init must therefore set before the first call. A pump
        // inside the pump type would make a circle, so that type gets plain objects.
        const UaNodeId partType
            = type == m_pPumpType ? UaNodeId(BaseNodeId::BaseObjectType) : m_pPumpType->nodeId();
        ZuVideNode *object = addChild(type, ZuVideNode::Object, { id, 1 }, name, partType, rule);
        // Fills the part at once, so that Feed in the plant type has a Speed of its own to serve
        // as a declaration.
        Instantiator::createComponents(object, partType, true, false);
        return object;
    }

    ZuVideNode *createInstance(const ZuVideNode *type)
    {
        return Instantiator::createInstance(m_pObjects, type->nodeId(), 2, false, {});
    }

    // The pointers are set anew by init and own nothing; deleteAll in cleanup frees the nodes
    // behind them.
    ZuVideNode *m_pObjects = nullptr;
    ZuVideNode *m_pPumpType = nullptr;
    ZuVideNode *m_pSpeed = nullptr;
    ZuVideNode *m_pPlantType = nullptr;
    ZuVideNode *m_pPump = nullptr;
    ZuVideNode *m_pPlant = nullptr;
    ZuVideNode *m_pFeed = nullptr; ///< made with the plant
    ZuVideNode *m_pExtra = nullptr; ///< added to the plant under a name of its own
};

// Runs without a GUI. The class with Q_OBJECT stands in this source file, so the moc output has to
// be included below it.
QTEST_GUILESS_MAIN(tst_InstanceMaintenance)
#include "tst_instancemaintenance.moc"
