/*
 * Checks how copies in instances, in other types and in overriding subtypes follow a declaration
 * that is added, edited, moved, retyped or deleted, and what happens to values that were entered
 * in them. Before each test, init() builds a pump type, a plant type that holds pumps, and
 * instances of both. A test changes the types, lets Instantiator or NodeEdit carry the change on,
 * and looks up the results with part(). PartsThatGo, EnteredWork and DeletionPlan are asked what a
 * change would cost before it is made. The nodes are found through global state, so cleanup() has
 * to empty it between tests.
 */
#include "documentation/nodedocumentation.h"
#include "nodes/awaitedreferences.h"
#include "nodes/forwardreferences.h"
#include "project/modellocking.h"
#include "services/checks/consistencycheck.h"
#include "services/checks/propertyparts.h"
#include "services/edits/deletionplan.h"
#include "services/edits/enteredwork.h"
#include "services/edits/historyconfiguration.h"
#include "services/edits/nodeedit.h"
#include "services/edits/partsthatgo.h"
#include "services/edits/referenceediting.h"
#include "services/instances/additionalreferences.h"
#include "services/instances/componentbuilder.h"
#include "services/instances/declarationlinks.h"
#include "services/instances/holdingreference.h"
#include "services/instances/inheritedrecord.h"
#include "services/instances/instanceupdate.h"
#include "services/instances/instantiator.h"
#include "services/instances/nodememory.h"
#include "services/models/modelinformation.h"
#include "services/models/modifiednamespaces.h"
#include "support/basemodel.h"
#include "support/messages.h"
#include "support/reported.h"
#include "support/tracelines.h"

#include <QRandomGenerator>
#include <QRegularExpression>
#include <QTest>

using namespace Qt::StringLiterals;
using BaseModel::addChild;
using BaseModel::addSubtype;

/// Instances of a type that changes: a pump, alone and as a part of a plant.
class tst_InstanceMaintenance : public QObject
{
    Q_OBJECT

private slots:
    // Runs once, before the first test. cleanup() removes nodes but no namespaces, so a test that
    // registers a further namespace has to remove it itself.
    void initTestCase()
    {
        // The order gives the indexes that the tests write as plain numbers: 0 for the base model,
        // 1 for the types and 2 for the instances. A namespace that is registered later gets 3.
        for (const QString &uri : { u"urn:base"_s, u"urn:types"_s, u"urn:instances"_s })
            UaNodeId::createNamespaces(uri);
    }
    // Builds the model that the tests start from. Types come before instances, because an instance
    // is made from what its type declares at that moment.
    void init()
    {
        // Has to come first: the Objects folder and BaseObjectType, which the next lines look up
        // by NodeId, are made here.
        BaseModel::create();
        m_pObjects = ZuVideNode::findNode(BaseNodeId::ObjectsFolder);
        m_pPumpType = addSubtype(BaseNodeId::BaseObjectType, { 1001, 1 }, u"PumpType"_s);
        // Speed must be there before the plant type gets its parts. addPart() copies what the pump
        // type declares at that time, so Feed and <Pump> would otherwise have no Speed of their
        // own.
        m_pSpeed = addVariable(m_pPumpType, 6001, u"Speed"_s, BaseNodeId::Mandatory);
        m_pPlantType = addSubtype(BaseNodeId::BaseObjectType, { 1002, 1 }, u"PlantType"_s);
        addPart(m_pPlantType, 5001, u"Feed"_s, BaseNodeId::Mandatory);
        addPart(m_pPlantType, 5002, u"<Pump>"_s, BaseNodeId::OptionalPlaceholder);

        // The instances go to model 2 while the types are in model 1, which lets tests lock or
        // mark one without the other.
        m_pPump = createInstance(m_pPumpType);
        m_pPlant = createInstance(m_pPlantType);
        m_pFeed = part(m_pPlant, u"Feed"_s);
        // This pump is made under the Objects folder and then assigned to the plant by hand. It
        // gets the model parent and the link to the placeholder, but no reference from the plant,
        // so a test that needs one has to add it.
        m_pExtra = createInstance(m_pPumpType);
        m_pExtra->setModelParent(m_pPlant);
        m_pExtra->setInstanceDeclarationNode(part(m_pPlantType, u"<Pump>"_s));
    }
    // Also called by typesThatHoldEachOtherAtRandom() between its rounds. Deleting the two
    // singletons takes away locks and modification marks that a test left behind, which would
    // otherwise reach the next test.
    void cleanup()
    {
        ZuVideNode::deleteAll();
        ModelLocking::deleteInstance();
        ModifiedNamespaces::deleteInstance();
    }

    // A mandatory part that is new in a type has to arrive in its instances and in the pumps
    // declared inside other types, while an optional one stays away and a part of the instance's
    // own is left alone.
    void newComponentReachesAllInstances()
    {
        // Gets its NodeId in namespace 2, like the pump, and has no declaration in the type, so
        // nothing in the update may claim or remove it.
        ZuVideNode *own = addVariable(m_pPump, 6900, u"Note"_s, {});
        addVariable(m_pPumpType, 6002, u"Pressure"_s, BaseNodeId::Mandatory);
        addVariable(m_pPumpType, 6003, u"Spare"_s, BaseNodeId::Optional);
        // Clears the mark of model 2, so that the check below can show that modifyInstances() set
        // it again.
        ModifiedNamespaces::createInstance()->namespaceSaved(2);
        const QList<ZuVideNode *> changed = Instantiator::modifyInstances(m_pPumpType);

        // The five are m_pPump, m_pFeed and m_pExtra, and the declarations Feed and <Pump> in the
        // plant type.
        QCOMPARE(changed.size(), 5); // two of them declarations in the plant type
        QVERIFY(ModifiedNamespaces::getInstance()->isNamespaceModified(2));
        for (const ZuVideNode *pump : changed) {
            QVERIFY(part(pump, u"Pressure"_s));
            QVERIFY(!part(pump, u"Spare"_s));
        }
        // The copy in the plant is linked to the nearest declaration, which is Pressure below the
        // Feed of the plant type, and not to Pressure in the pump type. Later edits of either
        // reach it through that chain.
        QCOMPARE(part(m_pFeed, u"Pressure"_s)->instanceDeclarationNode(),
                 part(part(m_pPlantType, u"Feed"_s), u"Pressure"_s));
        QCOMPARE(part(m_pPump, u"Note"_s), own);
    }

    // A type that is applied without any effect must neither mark the instance model as modified
    // nor list the pump as changed, or users would be told to save files that are the same as
    // before.
    void onlyWhatChangesIsMarkedAndReported()
    {
        // The marks are kept for each namespace, so one entry has to be added for every index
        // before a model can be marked or queried.
        ModifiedNamespaces *models = ModifiedNamespaces::createInstance();
        for (int index = 0; index < UaNodeId::namespaceNumber(); ++index)
            models->addNamespace();
        // Starts from a clean mark, applies the pump type through a NodeEdit of its own and tells
        // whether model 2 was marked and m_pPump reported. report() has to run before the mark is
        // read, since it ends the edit.
        const auto isMarked = [&] {
            models->namespaceSaved(2);
            NodeEdit edit;
            edit.touchInstances(m_pPumpType);
            const bool isReported = edit.report().contains(m_pPump);
            return models->isNamespaceModified(2) && isReported;
        };
        // The result of this first run is ignored. It sets links that were left open, which would
        // count as a change in the runs that are compared below.
        isMarked(); // parts without a link get one
        // An optional part is not given to existing instances, so the run after it finds nothing
        // to do. The mandatory one after that has to be seen both in the mark and in the report.
        addVariable(m_pPumpType, 6002, u"Spare"_s, BaseNodeId::Optional);
        QVERIFY(!isMarked());
        addVariable(m_pPumpType, 6003, u"Pressure"_s, BaseNodeId::Mandatory);
        QVERIFY(isMarked());
    }

    // A value that was entered in an instance is kept when the declaration gets another one, but
    // the other attributes still follow, each for itself.
    void enteredValuesStay()
    {
        ZuVideNode *speed = part(m_pPump, u"Speed"_s);
        ZuVideNode *feedSpeed = part(m_pFeed, u"Speed"_s);
        speed->setValue(UaValue(7.5));
        // The pump has 7.5 entered and keeps it. The pump in the plant has no value of its own and
        // takes 1.0. The description was changed in neither, so it follows.
        edit(m_pSpeed, [this] {
            m_pSpeed->setValue(UaValue(1.0));
            m_pSpeed->setDescription({ u"In rpm"_s, {} });
        });
        Instantiator::modifyInstances(m_pPumpType);
        QCOMPARE(speed->value().getDouble(), 7.5);
        QCOMPARE(feedSpeed->value().getDouble(), 1.0);
        QCOMPARE(speed->description().text(), u"In rpm"_s);

        // A text type leaves no room for 7.5, so here the entered value gives way and the pump
        // takes the declared text instead.
        edit(m_pSpeed, [this] {
            m_pSpeed->setDataTypeId(BaseNodeId::String);
            m_pSpeed->setValue(UaValue(u"fast"_s));
        });
        QCOMPARE(speed->value().getString(), u"fast"_s);
    }

    /// As after an edit of a VariableType that was chosen for the variable alone.
    void valueThatDidNotFitBeforeStays()
    {
        // The variable is made to differ from its declaration before the edit starts: it holds a
        // text while the declaration is a Double. An edit that does not touch the DataType may not
        // use the occasion to correct that.
        ZuVideNode *speed = part(m_pPump, u"Speed"_s);
        speed->setDataTypeId(BaseNodeId::String);
        speed->setValue(UaValue(u"fast"_s));
        NodeEdit edit;
        // The declaration has to be remembered before its reference is exchanged, because the edit
        // finds out what changed by comparing with this state. Here that is the reference type
        // alone, from HasComponent to HasProperty.
        edit.remember(m_pSpeed);
        delete holdingReference(m_pSpeed);
        m_pPumpType->addReference(m_pSpeed, BaseNodeId::HasProperty);
        edit.touchInstances(m_pPumpType);
        edit.report();
        QCOMPARE(speed->value().getString(), u"fast"_s);
    }

    // An instance whose VariableType does not agree with its declaration keeps that choice until
    // the declaration's own type is changed. On the way, the test asks what another ObjectType for
    // the pump would take away.
    void chosenVariableTypeThatDidNotFitBeforeStays()
    {
        // Makes a VariableType in model 1 that allows a single value (ValueRank -1) of the given
        // DataType.
        const auto addType = [](quint32 id, const UaNodeId &dataTypeId) {
            ZuVideNode *type = addSubtype(BaseNodeId::BaseDataVariableType, { id, 1 }, u"Type"_s);
            type->setDataTypeId(dataTypeId);
            type->setValueRank(-1);
            return type->nodeId();
        };
        // Sets rule and VariableType in one edit and applies the pump type. Passing the type that
        // Speed has already makes it an edit of the rule alone, which must leave the VariableType
        // of the instances as it is.
        const auto editSpeed = [this](const UaNodeId &rule, const UaNodeId &type) {
            NodeEdit edit;
            edit.remember(m_pSpeed);
            m_pSpeed->setModellingRule(rule);
            m_pSpeed->setTypeDefinitionId(type);
            edit.touchInstances(m_pPumpType);
            edit.report();
        };
        const UaNodeId textType = addType(2001, BaseNodeId::String);
        ZuVideNode *speed = part(m_pPump, u"Speed"_s);
        speed->setTypeDefinitionId(textType);
        speed->setDataTypeId(BaseNodeId::String);
        // Both rules are tried, since each is a real change of the declaration and sends the edit
        // through the instances. The type with texts, chosen in the pump alone, has to survive
        // both.
        for (const UaNodeId rule : { BaseNodeId::Mandatory, BaseNodeId::Optional }) {
            editSpeed(rule, m_pSpeed->typeDefinitionId());
            QCOMPARE(speed->typeDefinitionId(), textType);
        }

        speed->setValue(UaValue(u"7"_s));
        // Another type with a Speed of its own. A pump that is retyped to it finds a declaration
        // of the same name, so its Speed node can stay, but a text does not fit into a Structure.
        ZuVideNode *otherType = addSubtype(BaseNodeId::BaseObjectType, { 1003, 1 }, u"OtherType"_s);
        addVariable(otherType, 6002, u"Speed"_s, BaseNodeId::Mandatory)
            ->setDataTypeId(BaseNodeId::Structure);
        // Only the question is asked, nothing is retyped. The two answers are separate: find()
        // gives nodes that would be deleted, emptied() gives nodes that stay but lose their value.
        PartsThatGo parts;
        parts.assumeRetyped(m_pPump, otherType->nodeId());
        QVERIFY(parts.find().isEmpty());
        QCOMPARE(parts.emptied(), QList<const ZuVideNode *>{ speed });
        speed->setValue({});

        // What stands below it needs its declaration all the same.
        addChild(m_pSpeed, ZuVideNode::Variable, { 6007, 1 }, u"Unit"_s, BaseNodeId::PropertyType,
                 BaseNodeId::Mandatory);
        // Makes the pump's Speed get the new Unit. The other type's Speed then gets the same
        // DataType as the pump type's, which leaves Unit as the one difference between the two
        // places.
        editSpeed(BaseNodeId::Mandatory, m_pSpeed->typeDefinitionId());
        part(otherType, u"Speed"_s)->setDataTypeId(m_pSpeed->dataTypeId());
        // Speed is declared in the other type as well and stays. Unit is declared only below the
        // Speed of the pump type, so it is what would go.
        PartsThatGo partsBelow;
        partsBelow.assumeRetyped(m_pPump, otherType->nodeId());
        QCOMPARE(partsBelow.find(), QList{ part(speed, u"Unit"_s) });

        // This time the VariableType of the declaration really changes, and the instance gives up
        // its choice: it takes the new type and, with it, the declared DataType.
        const UaNodeId declared = addType(2002, m_pSpeed->dataTypeId());
        editSpeed(BaseNodeId::Optional, declared);
        QCOMPARE(speed->typeDefinitionId(), declared);
        QCOMPARE(speed->dataTypeId(), m_pSpeed->dataTypeId());
    }

    // Decides which nodes may be deleted without asking. A copy that says no more than its
    // declaration is not the user's work, but an entered value, a right, an own reference or an
    // own documentation is.
    void whatOnlyRepeatsItsDeclarationIsNoWork()
    {
        ZuVideNode *speed = part(m_pPump, u"Speed"_s);
        speed->setInstanceDeclarationNode(nullptr); // as in files that lack the link
        Messages messages;
        // Asks about one node at a time with a fresh EnteredWork. The messages are collected in
        // the object above, so a silent consent can be told from a question that was refused.
        const auto mayGo = [&](ZuVideNode *node) {
            EnteredWork work;
            work.addNodes({ node });
            return work.mayGo({});
        };
        // The link was taken away, but the place and the name still lead to the declaration, so
        // the copy is recognized as a mere repetition and nobody is asked.
        QVERIFY(mayGo(speed) && messages.texts.isEmpty());
        speed->setValue(UaValue(7.5));
        QVERIFY(!mayGo(speed));
        // A node without a declaration in the type counts as work even when it is empty, since no
        // update would bring it back.
        QVERIFY(!mayGo(addVariable(m_pPump, 6900, u"Note"_s, {})));
        // One message for the changed value and one for the note. The first call, which was
        // allowed, added none.
        QCOMPARE(messages.texts.size(), 2);

        // A new pump, because the first one has an entered value that would hide the effect of
        // what follows.
        ZuVideNode *other = part(createInstance(m_pPumpType), u"Speed"_s);
        QVERIFY(mayGo(other));
        // Access rights are compared, too. They are reset right after the check, so that each of
        // the following steps tests one difference alone.
        NodeAccessInfo rights;
        rights.setSigningRequired(true);
        other->setNodeAccessInfo(rights);
        QVERIFY(!mayGo(other));
        other->setNodeAccessInfo({});
        other->setValue(UaValue(u""_s)); // as a field leaves it
        m_pSpeed->setDescription({ u"In rpm"_s, {} }); // files leave that out of copies
        m_pSpeed->setDocumentation(
            NodeDocumentation::NodeDocumentation::fromString(u"Of the shaft."_s).release());
        // The description and the documentation were changed in the declaration and not in the
        // copy. What a copy lacks is no entry of the user, so it may still go.
        QVERIFY(mayGo(other));
        const UaNodeId generatesEvent(41, 0);
        // A reference to the copy that its type does not have would be lost with it. Deleting it
        // again makes the last check depend on the documentation alone.
        QVERIFY(Instantiator::addReference(m_pPump, other, generatesEvent));
        QVERIFY(!mayGo(other));
        delete m_pPump->reference(other->nodeId(), generatesEvent, false);
        other->setDocumentation(
            NodeDocumentation::NodeDocumentation::fromString(u"Counted at the shaft."_s).release());
        QVERIFY(!mayGo(other));
    }

    // A name that was given to what fills a placeholder is lost with the node. It is no work only
    // where a new instance would get a node of that name by itself.
    void nameThatWasTypedForAPlaceholderIsWork()
    {
        // Moves the extra pump from the Objects folder into the plant, so that the reference that
        // holds it is not taken for something the user has drawn.
        m_pPlant->addReference(m_pExtra, BaseNodeId::HasComponent);
        delete m_pObjects->reference(m_pExtra->nodeId(), BaseNodeId::Organizes, false);
        const auto isWork = [this](const QString &name) {
            m_pExtra->setDisplayName({ name, {} });
            EnteredWork work;
            work.addNodes({ m_pExtra });
            return !work.isEmpty();
        };
        QVERIFY(isWork(u"Pump"_s)); // nobody gets an optional one unasked
        // A mandatory placeholder <Pump> gives new instances a part called Pump, the name without
        // its brackets. Deleting that one loses nothing, while Booster would not come back.
        part(m_pPlantType, u"<Pump>"_s)->setModellingRule(BaseNodeId::MandatoryPlaceholder);
        QVERIFY(!isWork(u"Pump"_s));
        QVERIFY(isWork(u"Booster"_s));
    }

    /// Its file renamed the declaration, and the override kept the name.
    void overrideOfRenamedDeclaration()
    {
        // The override stands in model 2 and the declaration in model 1, so the rename reaches
        // only one of the two.
        ZuVideNode *subtype = addSubtype(m_pPumpType->nodeId(), { 1003, 2 }, u"HotPumpType"_s);
        ZuVideNode *overriding = addVariable(subtype, 6006, u"Speed"_s, BaseNodeId::Mandatory);
        overriding->setOverridedNode(m_pSpeed);
        const ZuVideNode *former = createInstance(subtype);
        m_pSpeed->setBrowseName({ u"Pace"_s, 1 });

        // The link to the overridden node has to count more than the name. If names were compared,
        // Pace and Speed would be two parts, and an instance of the subtype would get both.
        Instantiator::modifyInstances(subtype);
        QVERIFY(DeclarationLinks::renewOverrides(subtype, {}).isEmpty());
        QCOMPARE(former->modelChildren().size(), 1);
        QCOMPARE(createInstance(subtype)->modelChildren().size(), 1);
    }

    // A part that has its link but still the old name counts as present. If complete() looked at
    // names alone, the pump would get a second Speed beside OldSpeed.
    void partUnderItsFormerNameIsNotMissing()
    {
        ZuVideNode *speed = part(m_pPump, u"Speed"_s);
        speed->setInstanceDeclarationNode(m_pSpeed);
        speed->setBrowseName({ u"OldSpeed"_s, 1 });
        // complete() adds what is missing in this one instance, so the single child shows that it
        // recognized the part by its link.
        InstanceUpdate().complete(m_pPump);
        QCOMPARE(m_pPump->modelChildren(), QList<QPointer<ZuVideNode>>{ speed });
    }

    // A change in a type of model 1 has to pass through the types of model 2 that build on it
    // before it can reach their instances.
    void ownTypesFollowLowerOnes()
    {
        ZuVideNode *subtype = addSubtype(m_pPumpType->nodeId(), { 1003, 2 }, u"HotPumpType"_s);
        ZuVideNode *plantType = addSubtype(BaseNodeId::BaseObjectType, { 1004, 2 }, u"HotPlant"_s);
        // addChild() makes the bare object without the parts of its type. What it and its instance
        // have in the end therefore comes from the check below.
        const ZuVideNode *declared = addChild(plantType, ZuVideNode::Object, { 5006, 2 }, u"Feed"_s,
                                              subtype->nodeId(), BaseNodeId::Mandatory);
        const ZuVideNode *feed = part(createInstance(plantType), u"Feed"_s);
        addVariable(m_pPumpType, 6002, u"Pressure"_s, BaseNodeId::Mandatory);
        Instantiator::checkTypesForDunmarrow();
        QVERIFY(part(declared, u"Pressure"_s));
        QVERIFY(part(feed, u"Pressure"_s));
    }

    /// Like the number that a state machine type gives each of its states.
    void valuesInsideTypesAreNotEmptied()
    {
        // The value stands in a declaration inside the plant type, where it is part of the type's
        // definition. The pump type has no value for it at first, and that must not be passed on
        // as an empty one.
        ZuVideNode *declared = part(part(m_pPlantType, u"Feed"_s), u"Speed"_s);
        declared->setValue(UaValue(7.5));
        Instantiator::modifyInstances(m_pPumpType);
        QCOMPARE(declared->value().getDouble(), 7.5);

        // The same once the pump type does have a value: 1.0 may not replace the 7.5 of the
        // declaration that is nearer to the instances.
        edit(m_pSpeed, [this] { m_pSpeed->setValue(UaValue(1.0)); });
        Instantiator::modifyInstances(m_pPumpType);
        QCOMPARE(declared->value().getDouble(), 7.5);
    }

    /// Each copy asks the one that it was made from, also when only its place tells which that is.
    void attributesFollowWhereTheyWereNotChanged()
    {
        ZuVideNode *subtype = addSubtype(m_pPumpType->nodeId(), { 1003, 1 }, u"HotPumpType"_s);
        // No link to the overridden node is set, here or for the pump's Speed below, so both have
        // to be matched by their place and name.
        ZuVideNode *overriding = addVariable(subtype, 6006, u"Speed"_s, BaseNodeId::Optional);
        ZuVideNode *hotSpeed = part(createInstance(subtype), u"Speed"_s);
        ZuVideNode *speed = part(m_pPump, u"Speed"_s);
        ZuVideNode *feedSpeed = part(m_pFeed, u"Speed"_s);
        speed->setInstanceDeclarationNode(nullptr);
        // The one follower with an access level of its own, 3 against the 1 that the declaration
        // will get. It must keep the level and still take the description.
        feedSpeed->setAccessLevel(3);
        constexpr quint8 historyRead = HistoryConfiguration::historyRead;
        addSubtype(BaseNodeId::BaseObjectType, BaseNodeId::HistoricalDataConfigurationType,
                   u"HistoricalDataConfigurationType"_s);
        // The pump's Speed records a history by itself, through its own configuration object. The
        // bit for that in the access level belongs to the instance and has to be kept when the
        // rest of the level follows.
        ZuVideNode *history = BaseModel::add(ZuVideNode::Object, { 5900, 2 }, u"History"_s);
        history->setTypeDefinitionId(BaseNodeId::HistoricalDataConfigurationType);
        speed->addReference(history, BaseNodeId::HasHistoricalConfiguration);
        speed->setAccessLevel(historyRead);
        // Sets the declaration to the rule that the override has. With that, the override agrees
        // with it before the edit and can follow it to Mandatory.
        m_pSpeed->setModellingRule(BaseNodeId::Optional);
        for (int model = 0; model < UaNodeId::namespaceNumber(); ++model)
            ModifiedNamespaces::createInstance()->addNamespace();

        edit(m_pSpeed, [this] {
            m_pSpeed->setDescription({ u"In rpm"_s, {} });
            m_pSpeed->setAccessLevel(1);
            m_pSpeed->setModellingRule(BaseNodeId::Mandatory);
        });
        // Expected access levels: the override and its copy take the declared 1, the pump adds its
        // history bit to it, and the pump in the plant keeps 3.
        const QList<std::pair<ZuVideNode *, quint8>> followers{
            { overriding, 1 }, { hotSpeed, 1 }, { speed, 1 | historyRead }, { feedSpeed, 3 }
        };
        for (const auto &[follower, accessLevel] : followers) {
            QCOMPARE(follower->description().text(), u"In rpm"_s);
            QCOMPARE(follower->accessLevel(), accessLevel);
        }
        ZuVideNode *feed = part(m_pPlantType, u"Feed"_s);
        // Objects follow in the same way. Feed in the plant type is edited, and its copy in the
        // plant takes the event notifier.
        edit(feed, [feed] { feed->setEventNotifier(1); });
        QCOMPARE(m_pFeed->eventNotifier(), quint8(1));
        QCOMPARE(overriding->modellingRule(), BaseNodeId::Mandatory);
        // A modelling rule is passed from declaration to override, but it has no place in an
        // instance outside of types.
        QVERIFY(!speed->hasModellingRule());
        QVERIFY(ModifiedNamespaces::getInstance()->isNamespaceModified(2));

        // Once its model is locked, the instance keeps the description although the declaration
        // has lost it.
        ModelLocking::createInstace()->lockModel(2);
        edit(m_pSpeed, [this] { m_pSpeed->setDescription({}); });
        QCOMPARE(speed->description().text(), u"In rpm"_s);
    }

    /// The declaration tries the same type and rule, and goes back.
    void chosenTypeAndRuleStayWhereTheDeclarationHadThemForAWhile()
    {
        const ZuVideNode *hotType
            = addSubtype(m_pPumpType->nodeId(), { 1003, 1 }, u"HotPumpType"_s);
        ZuVideNode *subtype = addSubtype(m_pPlantType->nodeId(), { 1004, 1 }, u"HotPlantType"_s);
        ZuVideNode *declared = part(m_pPlantType, u"Feed"_s);
        declared->setModellingRule(BaseNodeId::Optional);
        // The override chose its type and its rule itself, and both differ from those of the
        // declaration, which has the wider pump type and is optional.
        ZuVideNode *overriding = addPart(subtype, 5007, u"Feed"_s, BaseNodeId::Mandatory);
        overriding->setTypeDefinitionId(hotType->nodeId());
        // After the first round the declaration and the override are equal. If equality alone were
        // taken as a sign of inheritance, the second round would drag the override back to the
        // pump type and to Optional.
        for (const bool isSame : { true, false }) {
            edit(declared, [&] {
                declared->setTypeDefinitionId(isSame ? hotType->nodeId() : m_pPumpType->nodeId());
                declared->setModellingRule(isSame ? BaseNodeId::Mandatory : BaseNodeId::Optional);
            });
        }
        QCOMPARE(overriding->typeDefinitionId(), hotType->nodeId());
        QCOMPARE(overriding->modellingRule(), BaseNodeId::Mandatory);
    }

    // Narrowing the DataType of a VariableType has to reach its subtypes and the variables of both
    // where they no longer fit, but it leaves alone what did not fit before.
    void variablesTakeWhatTheirTypeForbidsThemNow()
    {
        ZuVideNode *type
            = addSubtype(BaseNodeId::BaseDataVariableType, { 2001, 1 }, u"LevelType"_s);
        ZuVideNode *subtype = addSubtype(type->nodeId(), { 2002, 1 }, u"FineLevelType"_s);
        // Positions 0 and 1 are the two types. The loop adds a variable with a Double at 2 and one
        // with a String at 3, whose NodeIds are 6902 and 6903 because the size of the list is
        // added.
        QList<ZuVideNode *> users{ type, subtype };
        for (const BaseNodeId dataType : { BaseNodeId::Double, BaseNodeId::String }) {
            users.append(BaseModel::add(ZuVideNode::Variable, { 6900 + quint32(users.size()), 2 },
                                        u"Level"_s));
            users.last()->setTypeDefinitionId(subtype->nodeId());
            users.last()->setDataTypeId(dataType); // a text was odd before, and may stay so
        }
        type->setDataTypeId(BaseNodeId::Number);
        subtype->setDataTypeId(BaseNodeId::Double);
        for (ZuVideNode *user : std::as_const(users))
            user->setValueRank(-1);
        users.at(2)->setValue(UaValue(5.0));
        // A Double is no kind of Int32, so the subtype and the Double variable are narrowed. Its
        // value 5.0 is a whole number and is converted to the integer 5 instead of being dropped.
        edit(type, [type] { type->setDataTypeId(BaseNodeId::Int32); });
        QCOMPARE(subtype->dataTypeId(), BaseNodeId::Int32);
        QCOMPARE(users.at(2)->dataTypeId(), BaseNodeId::Int32);
        QCOMPARE(users.at(2)->value(), UaValue(5));
        QCOMPARE(users.at(3)->dataTypeId(), BaseNodeId::String);
    }

    // A DataType from a namespace that is not loaded can't be compared with the declared one, so
    // it is kept. A missing type definition is different: there is nothing to lose, and the
    // declared one is filled in.
    void typesThatAreNotLoadedStay()
    {
        ZuVideNode *speed = part(m_pPump, u"Speed"_s);
        const UaNodeId elsewhere(3001, 9);
        speed->setDataTypeId(elsewhere);
        speed->setTypeDefinitionId({});
        Instantiator::modifyInstances(m_pPumpType);
        QCOMPARE(speed->dataTypeId(), elsewhere);
        QCOMPARE(speed->typeDefinitionId(), m_pSpeed->typeDefinitionId());
    }

    // Giving the declaration a narrower type and then the former one again must not replace the
    // nodes of the instances, since the user may have entered something in them.
    void nodesStayWhenTheirTypeIsNarrowed()
    {
        ZuVideNode *subtype = addSubtype(m_pPumpType->nodeId(), { 1003, 1 }, u"HotPumpType"_s);
        addVariable(subtype, 6005, u"Heat"_s, BaseNodeId::Mandatory);
        ZuVideNode *declared = part(m_pPlantType, u"Feed"_s);
        // QPointers turn null when their node is deleted, so the loop can tell a node that was
        // kept from one that was made again under the same name.
        const QPointer speed = part(m_pFeed, u"Speed"_s);
        const QPointer own = addVariable(m_pFeed, 6900, u"Note"_s, {});
        // The first round narrows Feed to the subtype and brings Heat. The second goes back to the
        // pump type, and Heat leaves again, while Speed and the user's Note are there in both.
        for (const ZuVideNode *type : { subtype, m_pPumpType }) {
            NodeEdit edit;
            edit.remember(declared);
            edit.setTypeDefinition(declared, type->nodeId());
            edit.touchInstances(declared);
            edit.report();
            QCOMPARE(m_pFeed->typeDefinitionId(), type->nodeId());
            QCOMPARE(part(m_pFeed, u"Speed"_s), speed.data());
            QVERIFY(own);
            QCOMPARE(bool(part(m_pFeed, u"Heat"_s)), type == subtype);
        }
    }

    /// They repeat what the holder's declaration has, which knows nothing of that type.
    void partsFitTheNarrowerTypeOfTheirHolder()
    {
        ZuVideNode *subtype = addSubtype(m_pPumpType->nodeId(), { 1003, 1 }, u"HotPumpType"_s);
        // The subtype narrows Speed from Double to Rpm. The feed of the plant gets this subtype by
        // itself, while the declaration in the plant type stays a plain pump.
        ZuVideNode *narrower = addVariable(subtype, 6005, u"Speed"_s, BaseNodeId::Mandatory);
        narrower->setOverridedNode(m_pSpeed);
        const ZuVideNode *rpm = addSubtype(BaseNodeId::Double, { 3001, 1 }, u"Rpm"_s);
        narrower->setDataTypeId(rpm->nodeId());
        ZuVideNode *speed = part(m_pFeed, u"Speed"_s);
        speed->setValue(UaValue(7.5));
        // Speed has to take Rpm from the type of its holder. Rpm is a kind of Double, so 7.5 still
        // fits and is kept.
        edit(m_pFeed, [&] { m_pFeed->setTypeDefinitionId(subtype->nodeId()); });
        QCOMPARE(speed->dataTypeId(), rpm->nodeId());
        QCOMPARE(speed->value(), UaValue(7.5));
        // Two declarations compete, the one below Feed in the plant type and the one in the
        // subtype. The narrower one has to decide.
        QCOMPARE(VariableShape::declarationOf(speed), narrower);

        ZuVideNode *type
            = addSubtype(BaseNodeId::BaseDataVariableType, { 2001, 1 }, u"LevelType"_s);
        edit(narrower, [&] { narrower->setTypeDefinitionId(type->nodeId()); });
        Instantiator::modifyInstances(subtype);
        QCOMPARE(speed->typeDefinitionId(), type->nodeId());
        // Deletes the part to see whether it comes back right: a new copy must get the narrower
        // VariableType at once, not the one that Feed in the plant type declares.
        delete speed;
        Instantiator::modifyInstances(subtype);
        QCOMPARE(part(m_pFeed, u"Speed"_s)->typeDefinitionId(), type->nodeId());

        ZuVideNode *feed = part(m_pPlantType, u"Feed"_s);
        ZuVideNode *plantType = addSubtype(m_pPlantType->nodeId(), { 1004, 1 }, u"BigPlantType"_s);
        // Now a type does the same as the instance above: its Feed overrides the declared one with
        // the narrower pump type. No parts are made below it yet, so the new plant has to find
        // them through the types.
        ZuVideNode *overriding = addChild(plantType, ZuVideNode::Object, { 5004, 1 }, u"Feed"_s,
                                          subtype->nodeId(), BaseNodeId::Mandatory);
        overriding->setOverridedNode(feed);
        const ZuVideNode *newSpeed = part(part(createInstance(plantType), u"Feed"_s), u"Speed"_s);
        QCOMPARE(newSpeed->typeDefinitionId(), type->nodeId());
        QCOMPARE(newSpeed->dataTypeId(), rpm->nodeId());

        // createComponents() copies the parts of the wider Feed, whose Speed knows nothing of the
        // narrower type. narrowParts() has to come after it, since it corrects parts that are
        // there already.
        ComponentBuilder builder(true);
        builder.createComponents(overriding, feed->nodeId());
        builder.narrowParts(overriding);
        QCOMPARE(part(overriding, u"Speed"_s)->typeDefinitionId(), type->nodeId());

        // The optional Note in the VariableType checks the last call: Speed is copied from the
        // wider declaration and gets the narrower type, but it must not bring optional parts
        // along.
        addVariable(type, 6006, u"Note"_s, BaseNodeId::Optional);
        delete part(overriding, u"Speed"_s);
        Instantiator::createComponentsRecursive(overriding, part(feed, u"Speed"_s),
                                                BaseNodeId::HasComponent, true, true);
        QCOMPARE(part(overriding, u"Speed"_s)->typeDefinitionId(), type->nodeId());
        QVERIFY(!part(part(overriding, u"Speed"_s), u"Note"_s));
    }

    /// Beside the nearer declaration of the place that they have in their holder.
    void partsFollowWhatTheirNarrowerTypeSaysBelowThem()
    {
        // Puts a Limit below Speed, so that the narrower types can differ from the wider one two
        // levels down instead of in the part itself.
        ZuVideNode *limit = addVariable(m_pSpeed, 6002, u"Limit"_s, BaseNodeId::Mandatory);
        limit->setDataTypeId(BaseNodeId::Number);
        Instantiator::modifyInstances(m_pPumpType);
        // Makes a subtype that overrides Speed and repeats Limit below it. For 1010 the NodeIds
        // are 1010, 1011 and 1012. limit is captured by reference and points to the newest Limit
        // afterwards, which the edits below rely on.
        const auto narrow = [&](const ZuVideNode *type, quint32 number) {
            ZuVideNode *subtype = addSubtype(type->nodeId(), { number, 1 }, u"HotPumpType"_s);
            ZuVideNode *speed = addVariable(subtype, number + 1, u"Speed"_s, BaseNodeId::Mandatory);
            speed->setOverridedNode(part(type, u"Speed"_s));
            limit = addVariable(speed, number + 2, u"Limit"_s, BaseNodeId::Mandatory);
            limit->setInstanceDeclarationNode(part(part(type, u"Speed"_s), u"Limit"_s));
            limit->setDataTypeId(BaseNodeId::Number);
            // Starts with the value of the declaration above it, so the new Limit has nothing of
            // its own until the test edits it.
            limit->setValue(limit->instanceDeclarationNode()->value());
            return subtype;
        };
        const ZuVideNode *subtype = narrow(m_pPumpType, 1010);
        ZuVideNode *plantType = addSubtype(m_pPlantType->nodeId(), { 1003, 1 }, u"BigPlantType"_s);
        ZuVideNode *overriding = addPart(plantType, 5006, u"Feed"_s, BaseNodeId::Mandatory);
        overriding->setOverridedNode(part(m_pPlantType, u"Feed"_s));
        overriding->setTypeDefinitionId(subtype->nodeId());
        Instantiator::modifyInstances(m_pPumpType);
        // The feed has its narrower type from the overriding declaration in BigPlantType, so its
        // Limit stands below two declarations, one in that Feed and one in the subtype.
        ZuVideNode *feed = part(createInstance(plantType), u"Feed"_s);
        ZuVideNode *ownLimit = part(part(feed, u"Speed"_s), u"Limit"_s);
        // The edit is made in the pump subtype, not in the plant type, and has to reach the
        // instance all the same.
        edit(limit, [&] { limit->setValue(UaValue(90.0)); });
        QCOMPARE(ownLimit->value(), UaValue(90.0));

        // A second level below the first subtype. The feed alone is given it, and from then on its
        // Limit has to follow the newest declaration.
        const ZuVideNode *narrowest = narrow(subtype, 1020);
        edit(feed, [&] { feed->setTypeDefinitionId(narrowest->nodeId()); });
        edit(limit, [&] { limit->setValue(UaValue(80.0)); });
        QCOMPARE(ownLimit->value(), UaValue(80.0));

        // With 7.5 entered, a change of the newest Limit to Int32 would keep the node but cost it
        // the value, as 7.5 is not a whole number.
        ownLimit->setValue(UaValue(7.5));
        PartsThatGo parts;
        parts.assumeReshaped(limit, limit->typeDefinitionId(), { BaseNodeId::Int32, -1, {} });
        QCOMPARE(parts.find(), QList<ZuVideNode *>());
        QCOMPARE(parts.emptied(), QList<const ZuVideNode *>{ ownLimit });
    }

    /// An instance has its declaration's DataType, even where their VariableType forbids that.
    void valuesThatTheVariableTypeKeptAreNotForgotten()
    {
        ZuVideNode *type = addSubtype(BaseNodeId::BaseDataVariableType, { 2001, 1 }, u"Type"_s);
        ZuVideNode *speed = part(m_pPump, u"Speed"_s);
        // All three agree on Double to begin with, so the value that is entered next fits its
        // variable, its declaration and the VariableType.
        for (ZuVideNode *node : { type, m_pSpeed, speed }) {
            node->setDataTypeId(BaseNodeId::Double);
            node->setValueRank(-1);
            if (node != type)
                node->setTypeDefinitionId(type->nodeId());
        }
        speed->setValue(UaValue(7.5));
        PartsThatGo parts;
        // A Boolean contradicts the VariableType, which says Double. The answer may not rely on
        // the VariableType to keep the old DataType, because the instance takes the declared one
        // and 7.5 is lost.
        parts.assumeReshaped(m_pSpeed, type->nodeId(), { BaseNodeId::Boolean, -1, {} });
        QCOMPARE(parts.find(), QList<ZuVideNode *>());
        QCOMPARE(parts.emptied(), QList<const ZuVideNode *>{ speed });
    }

    /// There a declaration keeps its wider DataType, and hides the narrower one from the instances.
    void valuesAboveALockedModelAreNotForgotten()
    {
        // A fourth namespace with index 3 for the plant, so that the types of model 2 stand
        // between the pump types and the instance.
        UaNodeId::createNamespaces(u"urn:above"_s);
        for (ZuVideNode *declared : { m_pSpeed, part(part(m_pPlantType, u"Feed"_s), u"Speed"_s) })
            declared->setDataTypeId(BaseNodeId::Number);
        ZuVideNode *hotType = addSubtype(m_pPumpType->nodeId(), { 1010, 1 }, u"HotPumpType"_s);
        ZuVideNode *hotSpeed = addVariable(hotType, 6010, u"Speed"_s, BaseNodeId::Mandatory);
        hotSpeed->setOverridedNode(m_pSpeed);
        hotSpeed->setDataTypeId(BaseNodeId::Number);
        ZuVideNode *plantType = addSubtype(m_pPlantType->nodeId(), { 1003, 2 }, u"BigPlantType"_s);
        ZuVideNode *feed = addChild(plantType, ZuVideNode::Object, { 5006, 2 }, u"Feed"_s,
                                    m_pPumpType->nodeId(), BaseNodeId::Mandatory);
        feed->setOverridedNode(part(m_pPlantType, u"Feed"_s));
        // The parts are made while the object is still a plain pump, and the narrower type is set
        // afterwards. That leaves a Speed below Feed which follows the wider declaration.
        Instantiator::createComponents(feed, m_pPumpType->nodeId(), true, false);
        feed->setTypeDefinitionId(hotType->nodeId());
        const ZuVideNode *plant
            = Instantiator::createInstance(m_pObjects, plantType->nodeId(), 3, false, {});
        ZuVideNode *speed = part(part(plant, u"Feed"_s), u"Speed"_s);
        speed->setValue(UaValue(7.5));

        // With model 2 locked, the Speed inside BigPlantType can't be narrowed and stays a Number.
        // The plant in model 3 is not locked and would still get Int32 from the pump subtype, and
        // so lose 7.5.
        ModelLocking::createInstace()->lockModel(2);
        PartsThatGo parts;
        parts.assumeReshaped(hotSpeed, hotSpeed->typeDefinitionId(), { BaseNodeId::Int32, -1, {} });
        QCOMPARE(parts.find(), QList<ZuVideNode *>());
        QCOMPARE(parts.emptied(), QList<const ZuVideNode *>{ speed });
        // cleanup() leaves namespaces alone, and the other tests count on three of them.
        UaNodeId::removeNamespace(u"urn:above"_s);
    }

    /// The edit reaches them through a type that has narrowed the part.
    void valuesBelowNarrowerTypesAreNotForgotten()
    {
        for (ZuVideNode *declared : { m_pSpeed, part(part(m_pPlantType, u"Feed"_s), u"Speed"_s) })
            declared->setDataTypeId(BaseNodeId::Number);
        // Overrides Speed in a new subtype of the type that holds the given one. With 1010 the
        // subtype is 1010 and its Speed 1011. The result can be passed in again, which builds a
        // chain.
        const auto overrideSpeed = [](ZuVideNode *speed, quint32 number, const UaNodeId &dataType) {
            ZuVideNode *subtype
                = addSubtype(speed->modelParent()->nodeId(), { number, 1 }, u"HotPumpType"_s);
            ZuVideNode *own = addVariable(subtype, number + 1, u"Speed"_s, BaseNodeId::Mandatory);
            own->setOverridedNode(speed);
            own->setDataTypeId(dataType);
            return own;
        };
        ZuVideNode *hotSpeed = overrideSpeed(m_pSpeed, 1010, BaseNodeId::Number);
        // The chain is Number, Number, Double. The plant's feed uses the lowest type, so the edit
        // of the middle one has to go through this Double.
        const ZuVideNode *narrowed = overrideSpeed(hotSpeed, 1020, BaseNodeId::Double);
        ZuVideNode *plantType = addSubtype(m_pPlantType->nodeId(), { 1003, 1 }, u"BigPlantType"_s);
        ZuVideNode *feed = addPart(plantType, 5006, u"Feed"_s, BaseNodeId::Mandatory);
        feed->setOverridedNode(part(m_pPlantType, u"Feed"_s));
        feed->setTypeDefinitionId(narrowed->modelParent()->nodeId());
        Instantiator::modifyInstances(m_pPumpType);
        ZuVideNode *speed = part(part(createInstance(plantType), u"Feed"_s), u"Speed"_s);
        speed->setValue(UaValue(7.5));

        PartsThatGo parts;
        // Int32 in the middle forbids the Double below it, which then has to follow. That takes
        // 7.5 from an instance that is not an instance of the edited type itself.
        parts.assumeReshaped(hotSpeed, hotSpeed->typeDefinitionId(), { BaseNodeId::Int32, -1, {} });
        QCOMPARE(parts.find(), QList<ZuVideNode *>());
        QCOMPARE(parts.emptied(), QList<const ZuVideNode *>{ speed });
    }

    /// An override keeps its narrower type, which alone says then what its instances have.
    void valuesBelowAnOverrideThatStaysAreNotForgotten()
    {
        ZuVideNode *hotType = addSubtype(m_pPumpType->nodeId(), { 1010, 1 }, u"HotPumpType"_s);
        ZuVideNode *hotSpeed = addVariable(hotType, 6010, u"Speed"_s, BaseNodeId::Mandatory);
        hotSpeed->setOverridedNode(m_pSpeed);
        ZuVideNode *plantType = addSubtype(m_pPlantType->nodeId(), { 1003, 1 }, u"BigPlantType"_s);
        ZuVideNode *feed = addPart(plantType, 5006, u"Feed"_s, BaseNodeId::Mandatory);
        feed->setOverridedNode(part(m_pPlantType, u"Feed"_s));
        feed->setTypeDefinitionId(hotType->nodeId());
        Instantiator::modifyInstances(m_pPumpType);
        ZuVideNode *speed = part(part(createInstance(plantType), u"Feed"_s), u"Speed"_s);
        speed->setValue(UaValue(7.5));
        // Set directly, without an edit, so the instance still has its Double and the 7.5 while
        // its declaration says String.
        hotSpeed->setDataTypeId(BaseNodeId::String); // as its VariableType may have done

        PartsThatGo parts;
        // Feed in the plant type would lose its pump parts. The override keeps its narrower pump
        // type and therefore its Speed, so the node stays, but the String that now decides alone
        // has no room for 7.5.
        parts.assumeRetyped(part(m_pPlantType, u"Feed"_s), BaseNodeId::BaseObjectType);
        QVERIFY(!parts.find().contains(speed));
        QVERIFY(parts.emptied().contains(speed));
    }

    /// A copy whose declaration goes follows the next one of its place, at every level.
    void copiesKeepTheirPlaces()
    {
        // Valve and State are declared twice, in the pump type and again in the subtype that
        // overrides them. This gives the copies in the hot pump a second declaration to fall back
        // on.
        ZuVideNode *valve = addPart(m_pPumpType, 5003, u"Valve"_s, BaseNodeId::Mandatory);
        addVariable(valve, 6004, u"State"_s, BaseNodeId::Mandatory);
        ZuVideNode *subtype = addSubtype(m_pPumpType->nodeId(), { 1003, 1 }, u"HotPumpType"_s);
        ZuVideNode *overriding = addChild(subtype, ZuVideNode::Object, { 5004, 1 }, u"Valve"_s,
                                          BaseNodeId::BaseObjectType, BaseNodeId::Mandatory);
        const QPointer overridingState
            = addVariable(overriding, 6005, u"State"_s, BaseNodeId::Mandatory);
        overriding->setOverridedNode(valve);
        // The valve is linked as an override, but the State below it as a copy of a declaration.
        // Both kinds of link have to be renewed when the upper nodes go.
        overridingState->setInstanceDeclarationNode(part(valve, u"State"_s));
        const QPointer hotValve = part(createInstance(subtype), u"Valve"_s);
        const QPointer hotState = part(hotValve, u"State"_s);
        Instantiator::modifyInstances(m_pPumpType);
        const QPointer pumpValve = part(m_pPump, u"Valve"_s);

        // Each deletion is an edit of its own that is reported at once, so the next step starts
        // from a finished state.
        const auto deleteNode = [](ZuVideNode *node) {
            Reported<NodeEdit> edit;
            edit.deleteBaseNode(node);
        };
        deleteNode(valve);
        // Without the declaration in the pump type, the plain pump loses its valve. The hot pump
        // keeps its own, since the subtype still declares one.
        QVERIFY(!pumpValve && overridingState && hotValve && hotState);
        // New nodes under the NodeIds of the deleted ones. The copies must find them by their
        // place, as the old links went with the old nodes.
        ZuVideNode *again = addPart(m_pPumpType, 5003, u"Valve"_s, BaseNodeId::Mandatory);
        const ZuVideNode *againState = addVariable(again, 6004, u"State"_s, BaseNodeId::Mandatory);
        deleteNode(overriding);
        QVERIFY(!overridingState && hotValve && hotState);
        // With the override gone, the hot valve moves on to the next declaration up the chain, and
        // the State below it does the same. Only when that one is deleted as well are both
        // removed.
        QCOMPARE(hotValve->instanceDeclarationNode(), again);
        QCOMPARE(hotState->instanceDeclarationNode(), againState);
        deleteNode(again);
        QVERIFY(!hotValve && !hotState);
    }

    // Moving a declaration into another part must move its copies along instead of deleting them
    // and making new ones, or their values would be lost.
    void copiesMoveWithTheirDeclaration()
    {
        ZuVideNode *folder = addPart(m_pPumpType, 5003, u"Sensors"_s, BaseNodeId::Mandatory);
        Instantiator::modifyInstances(m_pPumpType);
        // One pump by itself, one in a plant and one inside the plant type, so both instances and
        // declarations are covered.
        const QList<ZuVideNode *> pumps{ m_pPump, m_pFeed, part(m_pPlantType, u"Feed"_s) };
        QList<ZuVideNode *> copies;
        for (const ZuVideNode *pump : pumps)
            copies.append(part(pump, u"Speed"_s));
        move(m_pSpeed, folder);
        for (qsizetype i = 0; i < pumps.size(); ++i) {
            QVERIFY(!part(pumps.at(i), u"Speed"_s));
            // Compares pointers: the node found below Sensors has to be the very one that stood
            // beside it before the move.
            QCOMPARE(part(part(pumps.at(i), u"Sensors"_s), u"Speed"_s), copies.at(i));
        }
    }

    /// Into a folder of the supertype, from there into the one that overrides it, and back.
    void copiesMoveToAnotherLevelOfTypes()
    {
        ZuVideNode *folder = addPart(m_pPumpType, 5003, u"Sensors"_s, BaseNodeId::Mandatory);
        ZuVideNode *subtype = addSubtype(m_pPumpType->nodeId(), { 1003, 1 }, u"HotPumpType"_s);
        ZuVideNode *overriding = addChild(subtype, ZuVideNode::Object, { 5004, 1 }, u"Sensors"_s,
                                          BaseNodeId::BaseObjectType, BaseNodeId::Mandatory);
        overriding->setOverridedNode(folder);
        // Heat begins in the subtype. The loop takes it to the folder of the supertype, to the
        // folder that overrides it and back to the subtype, so the declaration changes its type
        // twice on the way.
        ZuVideNode *heat = addVariable(subtype, 6006, u"Heat"_s, BaseNodeId::Mandatory);
        ZuVideNode *hotPump = createInstance(subtype);
        const QPointer copy = part(hotPump, u"Heat"_s);
        for (ZuVideNode *parent : { folder, overriding, subtype }) {
            move(heat, parent);
            QVERIFY(copy);
            // In an instance of the subtype both folders are one and the same Sensors, so the
            // first two moves lead to the same place for the copy.
            QCOMPARE(copy->modelParent(),
                     parent == subtype ? hotPump : part(hotPump, u"Sensors"_s));
        }
    }

    /// The subtype overrides the folder, and what the declaration leaves there goes along.
    void whatAnOverrideRepeatsMovesToAnotherLevelOfTypes()
    {
        ZuVideNode *subtype = addSubtype(m_pPumpType->nodeId(), { 1003, 1 }, u"HotPumpType"_s);
        ZuVideNode *folder = addPart(subtype, 5003, u"Sensors"_s, BaseNodeId::Mandatory);
        ZuVideNode *heat = addVariable(folder, 6006, u"Heat"_s, BaseNodeId::Mandatory);
        ZuVideNode *narrower = addSubtype(subtype->nodeId(), { 1004, 1 }, u"BoilerType"_s);
        ZuVideNode *overriding = addChild(narrower, ZuVideNode::Object, { 5004, 1 }, u"Sensors"_s,
                                          BaseNodeId::BaseObjectType, BaseNodeId::Mandatory);
        overriding->setOverridedNode(folder);
        // A second Heat that repeats the declaration below the overriding folder, with a value of
        // its own. It is linked as a copy, which fits as long as the folder around it is the
        // override.
        ZuVideNode *repeated = addVariable(overriding, 6007, u"Heat"_s, BaseNodeId::Mandatory);
        repeated->setInstanceDeclarationNode(heat);
        repeated->setValue(UaValue(4.0));
        ZuVideNode *boiler = createInstance(narrower);
        // A group that the subtype does not override can't take the 4 from there.
        ZuVideNode *group = addPart(m_pPumpType, 5005, u"Group"_s, BaseNodeId::Mandatory);
        Instantiator::modifyInstances(m_pPumpType);
        // Only asks what would move. The subtype has no Group of its own that could take the
        // repeated Heat, so the answer has to be empty.
        QVERIFY(DeclarationLinks::copiesThatMove(heat, folder, group).isEmpty());
        // Out of the folder and up to the pump type. The repeated Heat leaves the overriding
        // folder too, stands directly in its type and is from then on itself an override, with 4.0
        // unchanged.
        move(heat, m_pPumpType);
        QCOMPARE(part(boiler, u"Heat"_s)->value(), UaValue(4.0));
        QCOMPARE(repeated->modelParent(), narrower);
        QCOMPARE(repeated->overridedNode(), heat);
        QCOMPARE(repeated->value(), UaValue(4.0));
    }

    /// The declaration moves into a folder and back.
    void whatAnOverrideDeclaresKeepsItsPlace()
    {
        ZuVideNode *folder = addPart(m_pPumpType, 5003, u"Sensors"_s, BaseNodeId::Mandatory);
        ZuVideNode *subtype = addSubtype(m_pPumpType->nodeId(), { 1003, 1 }, u"HotPumpType"_s);
        // The subtype has a Speed of its own that is not moved. Its instances therefore keep
        // theirs in the old place, whatever happens to the one in the pump type.
        ZuVideNode *overriding = addVariable(subtype, 6006, u"Speed"_s, BaseNodeId::Mandatory);
        overriding->setOverridedNode(m_pSpeed);
        ZuVideNode *hotPump = createInstance(subtype);
        const QPointer speed = part(hotPump, u"Speed"_s);
        speed->setValue(UaValue(7.5));
        for (ZuVideNode *parent : { folder, m_pPumpType }) {
            move(m_pSpeed, parent);
            QCOMPARE(part(hotPump, u"Speed"_s), speed.data());
            QCOMPARE(speed->value(), UaValue(7.5));
            // While the declaration is in the folder, the hot pump has two of them: its own Speed
            // and the new one below Sensors. After the move back the second one has to be gone.
            QCOMPARE(bool(part(part(hotPump, u"Sensors"_s), u"Speed"_s)), parent == folder);
        }
    }

    // A part that is added below a part has to reach every place where that part is repeated, also
    // inside the types.
    void newPartsComeAtEveryDepth()
    {
        // A spare pump inside the pump type itself. The type thus contains its own instance, which
        // is updated like others but must not be followed without end.
        ZuVideNode *spare = addChild(m_pPumpType, ZuVideNode::Object, { 5005, 1 }, u"Spare"_s,
                                     m_pPumpType->nodeId(), BaseNodeId::Optional);
        ZuVideNode *subtype = addSubtype(m_pPlantType->nodeId(), { 1003, 1 }, u"BigPlantType"_s);
        ZuVideNode *overriding = addPart(subtype, 5006, u"Feed"_s, BaseNodeId::Mandatory);
        overriding->setOverridedNode(part(m_pPlantType, u"Feed"_s));
        Instantiator::modifyInstances(m_pPumpType);
        addChild(m_pSpeed, ZuVideNode::Variable, { 6007, 1 }, u"Unit"_s, BaseNodeId::PropertyType,
                 BaseNodeId::Mandatory);
        NodeEdit edit;
        // The edit names Speed, the node that got the new child, and not the type that holds it.
        // The way up to the type has to be found from there.
        edit.touchInstances(m_pSpeed);
        edit.report();
        for (const ZuVideNode *pump :
             { m_pPump, m_pFeed, m_pExtra, part(m_pPlantType, u"Feed"_s), overriding, spare })
            QVERIFY(part(part(pump, u"Speed"_s), u"Unit"_s));
    }

    // Asks what would be deleted by a retyping or a move, without doing it. One PartsThatGo is
    // used for each question, because its assumptions add up.
    void partsThatWillGo()
    {
        ZuVideNode *feed = part(m_pPlantType, u"Feed"_s);
        ZuVideNode *subtype = addSubtype(m_pPumpType->nodeId(), { 1003, 1 }, u"HotPumpType"_s);
        const ZuVideNode *hotPump = createInstance(subtype);
        PartsThatGo ofRetyped;
        // BaseObjectType declares no Speed, so it would go from Feed in the plant type and from
        // its copy in the plant. The extra pump follows the placeholder and is not affected.
        ofRetyped.assumeRetyped(feed, BaseNodeId::BaseObjectType);
        QCOMPARE(ofRetyped.find(), (QList{ part(feed, u"Speed"_s), part(m_pFeed, u"Speed"_s) }));
        PartsThatGo ofNarrowed;
        // A subtype still has what its supertype declares, so narrowing takes nothing away.
        ofNarrowed.assumeRetyped(feed, subtype->nodeId());
        QCOMPARE(ofNarrowed.find(), QList<ZuVideNode *>());

        PartsThatGo ofMoved;
        // Speed would then be declared by the subtype alone: plain pumps lose it and hot pumps
        // keep it.
        ofMoved.assumeMoved(m_pSpeed, subtype);
        const QList<ZuVideNode *> going = ofMoved.find();
        QVERIFY(going.contains(part(m_pPump, u"Speed"_s)));
        QVERIFY(!going.contains(part(hotPump, u"Speed"_s)));
        PartsThatGo ofSubtype;
        // Taken out from under the pump type, the subtype no longer inherits Speed, and its
        // instance would lose it.
        ofSubtype.assumeMoved(subtype, ZuVideNode::findNode(BaseNodeId::BaseObjectType));
        QCOMPARE(ofSubtype.find(), QList{ part(hotPump, u"Speed"_s) });

        ZuVideNode *folder = addPart(m_pPumpType, 5003, u"Sensors"_s, BaseNodeId::Mandatory);
        Instantiator::modifyInstances(m_pPumpType);
        PartsThatGo ofMovedInside; // the copies move along
        ofMovedInside.assumeMoved(m_pSpeed, folder);
        QCOMPARE(ofMovedInside.find(), QList<ZuVideNode *>());
    }

    /// What declares them goes last in the longer of two chains of overrides.
    void partsThatWillGoFromOverriddenHolders()
    {
        // Makes a subtype of the type that holds the given part and overrides the part there, with
        // the parts of the former one below it. For 1010 the override gets the NodeId 6010.
        const auto override = [](ZuVideNode *declared, quint32 number, const UaNodeId &typeId) {
            ZuVideNode *subtype
                = addSubtype(declared->modelParent()->nodeId(), { number, 1 }, u"BigType"_s);
            ZuVideNode *own
                = addChild(subtype, ZuVideNode::Object, { 5000 + number, 1 },
                           declared->browseName().name(), typeId, BaseNodeId::Mandatory);
            own->setOverridedNode(declared);
            Instantiator::createComponents(own, declared->nodeId(), true, false);
            return own;
        };
        ZuVideNode *feed = part(m_pPlantType, u"Feed"_s);
        // Becomes the last of three overrides of Feed, each in a subtype of the one before.
        // Together with the override of Plant below, this makes two chains of different length.
        ZuVideNode *lowestFeed = feed;
        for (const quint32 number : { 1010, 1020, 1030 })
            lowestFeed = override(lowestFeed, number, m_pPumpType->nodeId());
        ZuVideNode *siteType = addSubtype(BaseNodeId::BaseObjectType, { 1003, 1 }, u"SiteType"_s);
        ZuVideNode *plant = addChild(siteType, ZuVideNode::Object, { 5003, 1 }, u"Plant"_s,
                                     m_pPlantType->nodeId(), BaseNodeId::Mandatory);
        Instantiator::createComponents(plant, m_pPlantType->nodeId(), true, false);
        // SiteType is overridden too, and there its Plant gets the lowest of the plant types. The
        // site therefore reaches the first Feed through both chains.
        const ZuVideNode *site = createInstance(
            override(plant, 1040, lowestFeed->modelParent()->nodeId())->modelParent());

        PartsThatGo parts;
        // The retyped Feed is at the far end of the longer chain. The search may not stop at the
        // overrides, as none of them holds the Speed by its own choice.
        parts.assumeRetyped(feed, BaseNodeId::BaseObjectType);
        QVERIFY(parts.find().contains(part(part(part(site, u"Plant"_s), u"Feed"_s), u"Speed"_s)));
    }

    /// Their holder has its narrower type only from what the type overrides.
    void partsThatWillGoWithAWiderHolder()
    {
        ZuVideNode *hotPump = addSubtype(m_pPumpType->nodeId(), { 1003, 1 }, u"HotPumpType"_s);
        addVariable(hotPump, 6005, u"Heat"_s, BaseNodeId::Mandatory);
        ZuVideNode *feed = part(m_pPlantType, u"Feed"_s);
        // Builds three plant types, each below the one before and each with a Feed of the hot pump
        // type, while Feed in the plant type stays a plain pump.
        for (const quint32 number : { 1010, 1020, 1030 }) {
            ZuVideNode *subtype
                = addSubtype(feed->modelParent()->nodeId(), { number, 1 }, u"BigPlantType"_s);
            ZuVideNode *own = addChild(subtype, ZuVideNode::Object, { 5000 + number, 1 }, u"Feed"_s,
                                       hotPump->nodeId(), BaseNodeId::Mandatory);
            // std::exchange() hands over the former Feed to be overridden and makes the new one
            // the start of the next round. After the loop, feed is the lowest override.
            own->setOverridedNode(std::exchange(feed, own));
            Instantiator::createComponents(own, hotPump->nodeId(), true, false);
        }
        // The highest of the three overrides. It is the first to give Feed the narrower type, so
        // the two below it only repeat that.
        ZuVideNode *highest = part(m_pPlantType, u"Feed"_s)->overridesNodes().first();
        ZuVideNode *bigPlant = feed->modelParent();
        ZuVideNode *annex = addChild(m_pPlantType, ZuVideNode::Object, { 5003, 1 }, u"Annex"_s,
                                     bigPlant->nodeId(), BaseNodeId::Optional);
        ZuVideNode *plant = createInstance(bigPlant);
        // Annex is optional, so createInstance() left it out. It is added by hand, and with it the
        // plant holds an instance of its own type.
        Instantiator::createComponentsRecursive(plant, annex, BaseNodeId::HasComponent, false,
                                                false);
        const auto heatIn
            = [](ZuVideNode *holder) { return part(part(holder, u"Feed"_s), u"Heat"_s); };

        PartsThatGo ofMoved;
        // Directly below the plant type, the lowest Feed would override the plain pump. Its
        // narrower type was only a repetition of what stood between, so it goes and takes Heat
        // along.
        ofMoved.assumeMoved(bigPlant, m_pPlantType);
        QVERIFY(ofMoved.find().contains(heatIn(plant)));
        PartsThatGo ofRemoved;
        // The same result when the first override is removed, and below when its whole type is
        // deleted. The last check looks into the Annex, where the lost type is reached through a
        // part.
        ofRemoved.assumeRemoved(highest);
        QVERIFY(ofRemoved.find().contains(heatIn(plant)));
        PartsThatGo ofDeleted;
        ofDeleted.assumeTypeRemoved(highest->modelParent());
        QVERIFY(ofDeleted.find().contains(heatIn(part(plant, u"Annex"_s))));
    }

    /// One edit gives both another type.
    void partsThatWillGoWithAPartAndItsHolder()
    {
        ZuVideNode *hotPump = addSubtype(m_pPumpType->nodeId(), { 1003, 1 }, u"HotPumpType"_s);
        addVariable(hotPump, 6005, u"Heat"_s, BaseNodeId::Mandatory);
        // The feed is narrowed in the instance alone, so its Heat comes from its own type and not
        // from the plant type.
        m_pFeed->setTypeDefinitionId(hotPump->nodeId());
        Instantiator::modifyInstances(hotPump);
        ZuVideNode *station = addSubtype(BaseNodeId::BaseObjectType, { 1004, 1 }, u"StationType"_s);
        addChild(station, ZuVideNode::Object, { 5003, 1 }, u"Feed"_s, m_pPumpType->nodeId(),
                 BaseNodeId::Mandatory);
        // Both assumptions go into one object and count together. The plant gets a type whose Feed
        // is a plain pump, and the feed itself becomes one, so nothing is left that would keep
        // Heat.
        PartsThatGo parts;
        parts.assumeRetyped(m_pPlant, station->nodeId());
        parts.assumeRetyped(m_pFeed, m_pPumpType->nodeId());
        QVERIFY(parts.find().contains(part(m_pFeed, u"Heat"_s)));
    }

    // Turning a variable into a property means giving up what stands below it, since properties
    // have no children. That holds for the copies as well, which may have parts that the
    // declaration does not have.
    void partsThatAPropertyCannotKeep()
    {
        ZuVideNode *copy = part(part(m_pPlantType, u"Feed"_s), u"Speed"_s);
        // The Limit is added to a copy inside the plant type. Speed in the pump type has nothing
        // below it, so looking at the edited node alone would find nothing to lose.
        addVariable(copy, 6005, u"Limit"_s, BaseNodeId::Mandatory);
        Instantiator::modifyInstances(m_pPlantType);
        part(part(m_pFeed, u"Speed"_s), u"Limit"_s)->setValue(UaValue(7.5));
        EnteredWork work;
        PropertyParts(m_pSpeed).addTo(work);
        QVERIFY(work.names().contains(u"Feed/Speed/Limit"_s));
        QCOMPARE(work.size(), 2); // the new part itself, and the value
    }

    // Tells which instances would lose an entered value through another DataType of the
    // declaration. The question must work without the link between the two and leave the nodes
    // untouched.
    void valuesThatWillGo()
    {
        ZuVideNode *speed = part(m_pPump, u"Speed"_s);
        speed->setInstanceDeclarationNode(nullptr); // as some files have it
        m_pSpeed->setValue(UaValue(1.0));
        speed->setValue(UaValue(7.5));
        part(m_pFeed, u"Speed"_s)->setValue(UaValue(1.0)); // the declared one
        // Each call asks about one DataType with a single value, against the VariableType that
        // Speed has already.
        const auto emptiedBy = [this](const UaNodeId &dataType) {
            PartsThatGo parts;
            parts.assumeReshaped(m_pSpeed, m_pSpeed->typeDefinitionId(), { dataType, -1, {} });
            return parts.emptied();
        };
        // A Float has room for 7.5, but an Int32 has not. The pump in the plant is not listed for
        // either, because its 1.0 only repeats the declaration.
        QCOMPARE(emptiedBy(BaseNodeId::Float), QList<const ZuVideNode *>());
        QCOMPARE(emptiedBy(BaseNodeId::Int32), QList<const ZuVideNode *>{ speed });
        QVERIFY(!speed->hasInstanceDeclarationNode()); // it only looked
    }

    /// The types of a lower model were changed elsewhere, and the one that the variable had only
    /// from its declaration is gone.
    void valueThatWillGoWithItsDataType()
    {
        ZuVideNode *speed = part(m_pPump, u"Speed"_s);
        speed->setValue(UaValue(7.5));
        speed->setDataTypeId({ 9001, 1 });
        // Records that the DataType was inherited and not chosen. As long as the declaration is a
        // Double, 7.5 fits what the variable will get, so nothing is found at first.
        NodeMemory::setAttributes(speed, {}, Attribute::DataType);
        QVERIFY(Instantiator::findValuesThatNoLongerFit().isEmpty());
        m_pSpeed->setDataTypeId(BaseNodeId::String);
        QVERIFY(!Instantiator::findValuesThatNoLongerFit().isEmpty());
    }

    // The dimensions belong to the list that is entered. An instance with a list of its own keeps
    // them, and one without takes the new ones together with the new value.
    void listKeepsItsDimensions()
    {
        // Sets dimensions and value together, so that they agree: a list of three gets the
        // dimension 3.
        const auto setList = [](ZuVideNode *node, const QList<double> &list) {
            node->setArrayDimensions({ quint32(list.size()) });
            UaValue value;
            value.toListOfDouble(list);
            node->setValue(value);
        };
        setList(m_pSpeed, { 1, 2, 3 });
        ZuVideNode *following = part(createInstance(m_pPumpType), u"Speed"_s);
        ZuVideNode *own = part(createInstance(m_pPumpType), u"Speed"_s);
        setList(own, { 5, 6, 7 });
        edit(m_pSpeed, [&] { setList(m_pSpeed, { 1, 2 }); });
        QCOMPARE(following->arrayDimensions(), QList<quint32>{ 2 });
        QCOMPARE(own->arrayDimensions(), QList<quint32>{ 3 });
        // The attributes that are about to be written to the own list already leave its dimensions
        // as they are, so 3 stands there and not the 2 of the declaration.
        QCOMPARE(FollowedAttributes::of(m_pSpeed).withoutOwnAttributes(own).arrayDimensions,
                 QList<quint32>{ 3 });
    }

    // A placeholder for any DataType may be filled with something narrower, here a list of
    // Doubles. Applying the type must not turn that back into a single value.
    void listStaysOneInAPlaceholderForAnyValue()
    {
        ZuVideNode *result
            = addVariable(m_pPumpType, 6002, u"<Result>"_s, BaseNodeId::OptionalPlaceholder);
        result->setDataTypeId(BaseNodeId::BaseDataType);
        ZuVideNode *curve = addVariable(m_pPump, 6900, u"Curve"_s, {});
        curve->setInstanceDeclarationNode(result);
        curve->setDataTypeId(BaseNodeId::Double);
        // A list with one dimension, while the placeholder was made for a single value (-1).
        curve->setValueRank(1);
        Instantiator::modifyInstances(m_pPumpType);
        QCOMPARE(curve->valueRank(), 1);

        UaValue value;
        value.toListOfDouble({ 1, 2 });
        curve->setValue(value);
        // The list may not be reported as unsuitable either, or the user would be asked about a
        // value that stays.
        QVERIFY(Instantiator::findValuesThatNoLongerFit().isEmpty());
    }

    // A mandatory placeholder gives new instances a part unless the type has filled it already.
    // What fills it has to be linked to the placeholder and be of a suitable type.
    void partWhosePlaceholderIsFilledInTheTypeGetsNoMore()
    {
        ZuVideNode *blade
            = addPart(m_pPumpType, 5003, u"<Blade>"_s, BaseNodeId::MandatoryPlaceholder);
        ZuVideNode *left
            = addPart(part(m_pPlantType, u"Feed"_s), 5004, u"Left"_s, BaseNodeId::Mandatory);
        // Makes a new plant for each question, because the answer is about what new instances get.
        // The placeholder <Blade> would appear there as Blade.
        const auto hasBlade = [this] {
            return part(part(createInstance(m_pPlantType), u"Feed"_s), u"Blade"_s) != nullptr;
        };
        QVERIFY(hasBlade());
        // Left is a pump, and the placeholder asks for a BaseObjectType, so it is a proper
        // filling. Once the placeholder asks for a folder, the pump no longer is, and Blade comes
        // back.
        left->setInstanceDeclarationNode(blade);
        QVERIFY(!hasBlade());
        blade->setTypeDefinitionId(BaseNodeId::FolderType);
        QVERIFY(hasBlade()); // the other one has not the type that is asked for
    }

    // When the overridden part becomes a placeholder and gets its brackets, an override that is
    // still mandatory stays a real part and must not be called <Valve>, and neither must its
    // instances.
    void mandatoryOverrideOfAPlaceholderKeepsItsName()
    {
        ZuVideNode *valve = addPart(m_pPumpType, 5003, u"Valve"_s, BaseNodeId::Optional);
        ZuVideNode *subtype = addSubtype(m_pPumpType->nodeId(), { 1003, 1 }, u"HotPumpType"_s);
        ZuVideNode *overriding = addChild(subtype, ZuVideNode::Object, { 5004, 1 }, u"Valve"_s,
                                          BaseNodeId::BaseObjectType, BaseNodeId::Mandatory);
        overriding->setOverridedNode(valve);
        const ZuVideNode *hotPump = createInstance(subtype);
        const QPointer hotValve = part(hotPump, u"Valve"_s);
        edit(valve, [valve] {
            valve->setModellingRule(BaseNodeId::OptionalPlaceholder);
            valve->setBrowseName({ u"<Valve>"_s, valve->browseName().namespaceIndex() });
        });
        Instantiator::modifyInstances(m_pPumpType);
        QCOMPARE(part(subtype, u"Valve"_s), overriding);
        QCOMPARE(part(hotPump, u"Valve"_s), hotValve.data());
    }

    // Follows a pump that fills a placeholder while the placeholder becomes a normal part and
    // turns back again. The link has to be dropped and restored to suit.
    void partOfAFormerPlaceholderFollowsItsOwnType()
    {
        ZuVideNode *placeholder = part(m_pPlantType, u"<Pump>"_s);
        ZuVideNode *speed = part(m_pExtra, u"Speed"_s);
        speed->setInstanceDeclarationNode(part(placeholder, u"Speed"_s));
        // A normal part stands for one node of its own name, which the extra pump is not. It loses
        // the link, and its Speed then follows the pump type directly.
        edit(placeholder, [placeholder] {
            placeholder->setModellingRule(BaseNodeId::Optional);
            placeholder->setBrowseName({ u"Pump"_s, placeholder->browseName().namespaceIndex() });
        });
        QVERIFY(!m_pExtra->instanceDeclarationNode());
        QCOMPARE(speed->instanceDeclarationNode(), m_pSpeed);

        // The narrower type is set without an edit. The pump can still follow the placeholder,
        // since a pump may become a hot pump without giving anything up.
        placeholder->setTypeDefinitionId(
            addSubtype(m_pPumpType->nodeId(), { 1003, 1 }, u"HotPumpType"_s)->nodeId());
        const auto setRule = [&](const UaNodeId &rule) {
            edit(placeholder, [&] { placeholder->setModellingRule(rule); });
        };
        setRule(BaseNodeId::OptionalPlaceholder);
        QCOMPARE(m_pExtra->instanceDeclarationNode(), placeholder);

        setRule(BaseNodeId::Optional);
        // A plant can't become a hot pump, so this time the link is not made again when the rule
        // goes back.
        m_pExtra->setTypeDefinitionId(m_pPlantType->nodeId());
        setRule(BaseNodeId::OptionalPlaceholder);
        QVERIFY(!m_pExtra->instanceDeclarationNode()); // it would have to give up its type
    }

    // A node can't change its class, so it is deleted with its copies and overrides and made anew.
    // The new declaration must bring back a follower wherever there was one.
    void anotherNodeClassReachesCopiesAndOverrides()
    {
        ZuVideNode *subtype = addSubtype(m_pPumpType->nodeId(), { 1003, 1 }, u"HotPumpType"_s);
        addVariable(subtype, 6006, u"Speed"_s, BaseNodeId::Mandatory)->setOverridedNode(m_pSpeed);
        ZuVideNode *hotPump = createInstance(subtype);
        ZuVideNode *bigPlant = addSubtype(m_pPlantType->nodeId(), { 1004, 1 }, u"BigPlantType"_s);
        ZuVideNode *feed = addPart(bigPlant, 5006, u"Feed"_s, BaseNodeId::Mandatory);
        feed->setOverridedNode(part(m_pPlantType, u"Feed"_s));
        NodeEdit edit;
        // Collects where followers stood before they are deleted. The result has to be kept until
        // the new declaration exists, and its QPointers turn null if a holder goes in the
        // meantime.
        const QList<QPointer<ZuVideNode>> holders = edit.deleteWithFollowers(m_pSpeed);
        // The rule is Optional, so an ordinary update would give the part to none of them. They
        // get it because their holders are in the list.
        ZuVideNode *speed = addPart(m_pPumpType, 5003, u"Speed"_s, BaseNodeId::Optional);
        edit.createFollowers(speed, holders);
        edit.report();
        QCOMPARE(part(subtype, u"Speed"_s)->overridedNode(), speed);
        for (const ZuVideNode *holder : { subtype, hotPump, m_pPump, m_pFeed, feed })
            QCOMPARE(part(holder, u"Speed"_s)->nodeClass(), ZuVideNode::Object);
    }

    /// As when a colleague deleted the declaration, and a new node got its NodeId.
    void copyWhoseDeclarationIsAnotherNodeNowStays()
    {
        ZuVideNode *speed = part(m_pPump, u"Speed"_s);
        // Links the pump's Speed to a variable of the plant type, which has no meaning for a pump.
        // The real declaration is then deleted without an edit.
        speed->setInstanceDeclarationNode(
            addVariable(m_pPlantType, 6002, u"Power"_s, BaseNodeId::Optional));
        delete m_pSpeed;
        // The part is kept, as its link does not show that its own declaration was deleted.
        // Removing it would destroy what might have been entered.
        Instantiator::modifyInstances(m_pPumpType);
        QCOMPARE(part(m_pPump, u"Speed"_s), speed);
    }

    /// As when two people gave one NodeId to different parts.
    void copyFollowsItsNameWhereBothAreDeclared()
    {
        ZuVideNode *speed = part(m_pPump, u"Speed"_s);
        // The link leads to Pressure while the part is called Speed, and the type declares both.
        // The name decides here; if the link did, Speed would be renamed and the real one would be
        // missing.
        speed->setInstanceDeclarationNode(
            addVariable(m_pPumpType, 6002, u"Pressure"_s, BaseNodeId::Mandatory));
        const TraceLines trace;
        Instantiator::checkTypesForDunmarrow();
        // The decision is written to the trace, so the user can find out about the contradiction.
        QVERIFY(trace.text().contains(u"Speed stays Speed, although Pressure has"_s));
        QCOMPARE(speed->browseName().name(), u"Speed"_s);
        QCOMPARE(speed->instanceDeclarationNode(), m_pSpeed);
        // Pressure is mandatory and was not present after all, so the same run has to create it.
        QVERIFY(part(m_pPump, u"Pressure"_s));
    }

    /// As when its NodeId went to the placeholder beside it.
    void copyIsNoFillingWhereItsNameIsDeclared()
    {
        // Both signs are false on purpose: the link points to the placeholder, and the type is no
        // pump. The name Feed is declared in the plant type, and that leads back to the right
        // declaration.
        m_pFeed->setInstanceDeclarationNode(part(m_pPlantType, u"<Pump>"_s));
        m_pFeed->setTypeDefinitionId(BaseNodeId::FolderType); // no pump
        Instantiator::checkTypesForDunmarrow();
        QCOMPARE(m_pFeed->instanceDeclarationNode(), part(m_pPlantType, u"Feed"_s));
    }

    /// As when the placeholder got another type in its file, and an own type uses the name.
    void fillingStaysOneWhereAnotherModelDeclaresItsName()
    {
        ZuVideNode *plantType = addSubtype(m_pPlantType->nodeId(), { 1003, 2 }, u"BigPlantType"_s);
        // Extra is declared here in model 2, with the same name and namespace as the pump gets
        // below, but optional and as a folder.
        addChild(plantType, ZuVideNode::Object, { 5003, 2 }, u"Extra"_s, BaseNodeId::FolderType,
                 BaseNodeId::Optional);
        m_pPlant->setTypeDefinitionId(plantType->nodeId());
        m_pPlant->addReference(m_pExtra, BaseNodeId::HasComponent);
        m_pExtra->setBrowseName({ u"Extra"_s, 2 });
        ZuVideNode *placeholder = part(m_pPlantType, u"<Pump>"_s);
        // The pump now has a type that the placeholder does not ask for, which might suggest that
        // Extra is its real declaration. As Extra belongs to another model than the placeholder,
        // the link has to stay.
        placeholder->setTypeDefinitionId(m_pPlantType->nodeId());
        Instantiator::checkTypesForDunmarrow();
        QCOMPARE(m_pExtra->instanceDeclarationNode(), placeholder);
    }

    // A browse name has a namespace and a text. If only the namespace differs, the name is
    // corrected quietly; a message that Speed is Speed now would help nobody.
    void nameInAnotherNamespaceIsNoOtherName()
    {
        ZuVideNode *speed = part(m_pPump, u"Speed"_s);
        speed->setBrowseName({ u"Speed"_s, 0 });
        const TraceLines trace;
        Instantiator::checkTypesForDunmarrow();
        QCOMPARE(speed->browseName(), m_pSpeed->browseName());
        QVERIFY(!trace.text().contains(u"Speed"_s));
    }

    // Deletes first a part of a part and then the part itself. Each time the copies go, while what
    // stands beside them stays.
    void deletedComponentGoes()
    {
        ZuVideNode *valve = addPart(m_pPumpType, 5003, u"Valve"_s, BaseNodeId::Mandatory);
        ZuVideNode *state = addVariable(valve, 6004, u"State"_s, BaseNodeId::Mandatory);
        Instantiator::modifyInstances(m_pPumpType);
        QVERIFY(part(part(m_pFeed, u"Valve"_s), u"State"_s));

        // The copies have to be removed before the declaration is deleted, because they are found
        // through it.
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
        // A child that the user built, with a name that the type declares only later. It has to
        // become the copy of the new declaration and keep its 3.0, instead of getting a second
        // Pressure beside it.
        ZuVideNode *own = addVariable(m_pPump, 6900, u"Pressure"_s, {});
        own->setValue(UaValue(3.0));
        const ZuVideNode *declared
            = addVariable(m_pPumpType, 6002, u"Pressure"_s, BaseNodeId::Mandatory);
        Instantiator::modifyInstances(m_pPumpType);
        QCOMPARE(part(m_pPump, u"Pressure"_s), own);
        QCOMPARE(own->instanceDeclarationNode(), declared);
        QCOMPARE(own->value().getDouble(), 3.0);
    }

    /// Instances may refer to the methods of their types instead of having their own.
    void sharedMethodIsNotChanged()
    {
        ZuVideNode *subtype = addSubtype(m_pPumpType->nodeId(), { 1003, 1 }, u"HotPumpType"_s);
        ZuVideNode *hotPump = createInstance(subtype);
        const auto addStart = [](ZuVideNode *type, quint32 id) {
            return addChild(type, ZuVideNode::Method, { id, 1 }, u"Start"_s, {},
                            BaseNodeId::Mandatory);
        };
        // The method belongs to the pump type, and the hot pump only refers to it. The subtype
        // then declares a Start of its own with a description.
        ZuVideNode *shared = addStart(m_pPumpType, 7001);
        addStart(subtype, 7002)->setDescription({ u"Heats first"_s, {} });
        hotPump->addReference(shared, BaseNodeId::HasComponent);
        // The shared method has the right name for a copy of the subtype's Start. Writing the
        // description into it would change the pump type and with it the other pumps.
        Instantiator::modifyInstances(subtype);
        QCOMPARE(shared->description().text(), QString());
        QVERIFY(!shared->hasInstanceDeclarationNode());
        QVERIFY(hotPump->reference(shared->nodeId(), BaseNodeId::HasComponent, false));
    }

    // When the declaration is held by another type of reference, its copies and overrides have to
    // be held by the same one, with their nodes unchanged and without the former reference.
    void referenceTypeFollows()
    {
        ZuVideNode *subtype = addSubtype(m_pPumpType->nodeId(), { 1003, 1 }, u"HotPumpType"_s);
        addVariable(subtype, 6006, u"Speed"_s, BaseNodeId::Mandatory)->setOverridedNode(m_pSpeed);
        // An instance of the type, a subtype with an override and an instance of that subtype. The
        // same positions are used in copies below.
        const QList<ZuVideNode *> holders{ m_pPump, subtype, createInstance(subtype) };
        QList<ZuVideNode *> copies;
        for (const ZuVideNode *holder : holders)
            copies.append(part(holder, u"Speed"_s));
        UaNodeId former = BaseNodeId::HasComponent;
        // Speed starts with HasComponent, so each of the three rounds is a real change. former
        // names the reference that has to be gone after the round.
        for (const UaNodeId type :
             { BaseNodeId::Organizes, BaseNodeId::HasComponent, BaseNodeId::HasProperty }) {
            edit(m_pSpeed, [&] {
                delete m_pPumpType->reference(m_pSpeed->nodeId(), former, false);
                m_pPumpType->addReference(m_pSpeed, type);
            });
            Instantiator::modifyInstances(m_pPumpType);
            for (qsizetype i = 0; i < holders.size(); ++i) {
                QCOMPARE(part(holders.at(i), u"Speed"_s), copies.at(i));
                QVERIFY(holders.at(i)->reference(copies.at(i)->nodeId(), type, false));
                QVERIFY(!holders.at(i)->reference(copies.at(i)->nodeId(), former, false));
            }
            former = type;
        }
    }

    // An existing copy that lacks an optional part may lack it on purpose. Only a part that the
    // current edit has added may come to the types that use this one.
    void optionalPartComesToOtherTypesWhenItIsNew()
    {
        ZuVideNode *valve = addPart(m_pPumpType, 5003, u"Valve"_s, BaseNodeId::Mandatory);
        addVariable(valve, 6005, u"Spare"_s, BaseNodeId::Optional);
        ZuVideNode *shopType = addSubtype(BaseNodeId::BaseObjectType, { 1005, 1 }, u"ShopType"_s);
        // The valve of a pump that stands in a third type. It was made after Spare, and without
        // it, because Spare is optional.
        const ZuVideNode *copy
            = part(addPart(shopType, 5010, u"Pump"_s, BaseNodeId::Mandatory), u"Valve"_s);
        // The edit is opened before the part is added. The second change below depends on that:
        // Note has to be seen as new and Spare as old.
        const auto change = [this](auto add) {
            NodeEdit edit;
            add();
            edit.touchInstances(m_pPumpType);
            edit.report();
        };
        change([this] { addVariable(m_pPumpType, 6006, u"Heat"_s, BaseNodeId::Mandatory); });
        QVERIFY(part(copy->modelParent(), u"Heat"_s) && !part(copy, u"Spare"_s));
        change([valve] { addVariable(valve, 6007, u"Note"_s, BaseNodeId::Optional); });
        QVERIFY(part(copy, u"Note"_s) && !part(copy, u"Spare"_s));
    }

    /// That type repeats it, and so the instance keeps it, though the copy beside it goes.
    void deletedPartStaysWhereItsHolderHasANarrowerType()
    {
        ZuVideNode *hotPump = addSubtype(m_pPumpType->nodeId(), { 1003, 1 }, u"HotPumpType"_s);
        addVariable(hotPump, 6005, u"Speed"_s, BaseNodeId::Mandatory)->setOverridedNode(m_pSpeed);
        // The feed gets the narrower pump type in the instance alone, so its Speed is declared
        // twice: below Feed in the plant type and in that type.
        edit(m_pFeed, [&] { m_pFeed->setTypeDefinitionId(hotPump->nodeId()); });
        const QPointer speed = part(m_pFeed, u"Speed"_s);
        // Speed in the hot pump type only lost what it overrides and goes on declaring the part.
        // The Feed in the plant type is a plain pump and has nothing else to keep its Speed.
        DeletionPlan(m_pSpeed).carryOut();
        QVERIFY(speed);
        QVERIFY(!part(part(m_pPlantType, u"Feed"_s), u"Speed"_s));
    }

    /// As those that an edit of types takes away while it goes on.
    void placesDoWithoutDeletedDeclarations()
    {
        const ZuVideNode *subtype
            = addSubtype(m_pPumpType->nodeId(), { 1003, 1 }, u"HotPumpType"_s);
        DeclaredPlaces places;
        // The first question lets the object learn the places of the pump type. After the deletion
        // it must not hand out the dead node when the subtype, which inherits from it, is asked
        // for.
        QCOMPARE(places.placeOfInstance(m_pPumpType->nodeId()).parts().size(), 1);
        delete m_pSpeed;
        QVERIFY(places.placeOfInstance(subtype->nodeId()).parts().isEmpty());
    }

    // A type that contains a part of its own type would go on for ever if each new part got all
    // parts again. The pump type holds itself here both directly and through the plant type.
    void typeInsideItselfGetsNoMoreLevels()
    {
        addChild(m_pPumpType, ZuVideNode::Object, { 5005, 1 }, u"Next"_s, m_pPumpType->nodeId(),
                 BaseNodeId::Mandatory);
        addChild(m_pPumpType, ZuVideNode::Object, { 5006, 1 }, u"Plant"_s, m_pPlantType->nodeId(),
                 BaseNodeId::Mandatory);
        applyUntilNothingComes({ m_pPumpType, m_pPlantType });
        // The pump in the plant still gets its Next, but the Next of a pump has none of its own.
        // The depth ends where a type would appear inside itself again.
        QVERIFY(part(m_pFeed, u"Next"_s));
        QVERIFY(!part(part(m_pPump, u"Next"_s), u"Next"_s));
    }

    // Looks for loops between types that nobody thought of. For each of twenty seeds, four types
    // get seven parts of each other's types, with rules drawn at random.
    void typesThatHoldEachOtherAtRandom()
    {
        using enum BaseNodeId;
        // Mandatory stands there twice, which gives it two chances in five. Mandatory parts are
        // the ones that drive the copying on.
        const BaseNodeId rules[]{ Mandatory, Mandatory, Optional, MandatoryPlaceholder,
                                  OptionalPlaceholder };
        for (quint32 seed = 1; seed <= 20; ++seed) {
            // Starts each round with a new model, since the NodeIds are the same in all rounds.
            // The seeds are fixed, so a round that fails comes up again in the next run.
            cleanup();
            init();
            QRandomGenerator random(seed);
            QList<ZuVideNode *> types;
            for (quint32 i = 0; i < 4; ++i)
                types.append(addSubtype(BaseObjectType, { 1100 + i, 1 }, u"T%1"_s.arg(i)));
            for (quint32 i = 0; i < 7; ++i) {
                addChild(types.at(random.bounded(4)), ZuVideNode::Object, { 5100 + i, 1 },
                         u"P%1"_s.arg(i), types.at(random.bounded(4))->nodeId(),
                         rules[random.bounded(5)]);
            }
            for (const ZuVideNode *type : std::as_const(types))
                createInstance(type);
            // Fails if the types go on producing nodes or leave instances that do not agree with
            // them.
            applyUntilNothingComes(types);
        }
    }

    /// The type has two parts of one name, and the second gives the first the narrower type.
    void missingPartsOfATypeThatHoldsItselfHaveAnEnd()
    {
        const ZuVideNode *hotPump
            = addSubtype(m_pPumpType->nodeId(), { 1003, 1 }, u"HotPumpType"_s);
        // Both parts are called Next, so one child of the pump matches both. Through the second,
        // that child would get the subtype, which inherits Next again; complete() has to come to
        // an end all the same.
        addPart(m_pPumpType, 5005, u"Next"_s, BaseNodeId::Mandatory);
        addPart(m_pPumpType, 5006, u"Next"_s, BaseNodeId::Mandatory)
            ->setTypeDefinitionId(hotPump->nodeId());
        InstanceUpdate().complete(m_pPump);
        QVERIFY(part(m_pPump, u"Next"_s));
    }

    // Here the loop is closed by types that were narrowed in a part: Next in the subtype is of the
    // subtype itself, and so is one of the parts inside it.
    void narrowerPartsThatHoldEachOtherHaveAnEnd()
    {
        ZuVideNode *next = addPart(m_pPumpType, 5005, u"Next"_s, BaseNodeId::Mandatory);
        ZuVideNode *subtype = addSubtype(m_pPumpType->nodeId(), { 1003, 1 }, u"HotPumpType"_s);
        // Two plain pumps whose names come from their NodeIds: P5006 and P5007.
        for (const quint32 number : { 5006, 5007 })
            addChild(subtype, ZuVideNode::Object, { number, 1 }, u"P%1"_s.arg(number),
                     m_pPumpType->nodeId(), BaseNodeId::Mandatory);
        ZuVideNode *overriding = addChild(subtype, ZuVideNode::Object, { 5008, 1 }, u"Next"_s,
                                          subtype->nodeId(), BaseNodeId::Mandatory);
        overriding->setOverridedNode(next);
        Instantiator::createComponents(overriding, subtype->nodeId(), true, false);
        // Narrowed only inside Next, not in the subtype that declares it. From here on the part
        // has to get what the subtype adds, including another Next.
        part(overriding, u"P5006"_s)->setTypeDefinitionId(subtype->nodeId());
        Instantiator::modifyInstances(m_pPumpType);
        // One more level has to be filled in, which shows that the update was not simply broken
        // off at the first repetition.
        QVERIFY(part(part(overriding, u"P5006"_s), u"Next"_s));
    }

    // The limit for types inside themselves must not hit a pump that really exists within a pump.
    // It fills a placeholder and is an instance in its own right, so it gets new parts.
    void instanceOfAPlaceholderOfItsOwnTypeGetsNewParts()
    {
        ZuVideNode *placeholder = addChild(m_pPumpType, ZuVideNode::Object, { 5005, 1 }, u"<Sub>"_s,
                                           m_pPumpType->nodeId(), BaseNodeId::OptionalPlaceholder);
        ZuVideNode *sub
            = addChild(m_pPump, ZuVideNode::Object, { 5900, 2 }, u"Sub1"_s, m_pPumpType->nodeId());
        sub->setInstanceDeclarationNode(placeholder);
        addVariable(m_pPumpType, 6002, u"Pressure"_s, BaseNodeId::Mandatory);
        Instantiator::modifyInstances(m_pPumpType);
        QVERIFY(part(sub, u"Pressure"_s));
    }

    // Deleting a declared folder takes away its copies. What a copy organizes goes along if it
    // belongs to the instance's model, but a node of another model is not the instance's to
    // delete.
    void whatAPartOnlyOrganizesStaysInItsModel()
    {
        ZuVideNode *folder = addPart(m_pPumpType, 5005, u"Folder"_s, BaseNodeId::Mandatory);
        Instantiator::modifyInstances(m_pPumpType);
        const QPointer standard = BaseModel::add(ZuVideNode::Object, { 2346, 0 }, u"Minimum"_s);
        const QPointer own = BaseModel::add(ZuVideNode::Object, { 5900, 2 }, u"Own"_s);
        // Both are held in the same way, by Organizes, so the namespace (0 against 2) is the one
        // thing that tells them apart.
        for (ZuVideNode *node : { standard, own })
            part(m_pPump, u"Folder"_s)->addReference(node, BaseNodeId::Organizes);

        Instantiator::modifyInstancesAfterDeletingInstance(folder);
        QVERIFY(!part(m_pPump, u"Folder"_s));
        QVERIFY(standard && !own);
    }

    // Instances of a deleted type fall back to its supertype. They lose what only the deleted type
    // declared and keep what the supertype declares as well.
    void deletedTypeLeavesItsSupertype()
    {
        ZuVideNode *subtype = addSubtype(m_pPumpType->nodeId(), { 1003, 1 }, u"HotPumpType"_s);
        addVariable(subtype, 6005, u"Heat"_s, BaseNodeId::Mandatory);
        ZuVideNode *overriding = addVariable(subtype, 6006, u"Speed"_s, BaseNodeId::Mandatory);
        ZuVideNode *hotPump = createInstance(subtype);
        // Makes sure that the Speed follows the override at first. After the deletion it has to
        // find the declaration of the pump type instead of going with the override.
        QCOMPARE(part(hotPump, u"Speed"_s)->instanceDeclarationNode(), overriding);

        // Has to run while the type is still there, because its supertype and its instances are
        // read from it.
        Instantiator::modifyTypeDefinitionsAfterDeletingType(subtype);
        delete subtype;
        QCOMPARE(hotPump->typeDefinitionId(), m_pPumpType->nodeId());
        QVERIFY(part(hotPump, u"Speed"_s));
        QVERIFY(!part(hotPump, u"Heat"_s));
    }

    // When the type of an overriding Feed is deleted, the Feed falls back to the type of what it
    // overrides. Heat goes there and in the instances, but what the override declares itself
    // stays.
    void overrideLosesWhatItsDeletedTypeDeclared()
    {
        ZuVideNode *hotPump = addSubtype(m_pPumpType->nodeId(), { 1003, 1 }, u"HotPumpType"_s);
        addVariable(hotPump, 6005, u"Heat"_s, BaseNodeId::Mandatory);
        ZuVideNode *bigPlant = addSubtype(m_pPlantType->nodeId(), { 1004, 1 }, u"BigPlantType"_s);
        ZuVideNode *feed = addPart(bigPlant, 5006, u"Feed"_s, BaseNodeId::Mandatory);
        feed->setOverridedNode(part(m_pPlantType, u"Feed"_s));
        edit(feed, [&] { feed->setTypeDefinitionId(hotPump->nodeId()); });
        const QPointer heat = part(part(createInstance(bigPlant), u"Feed"_s), u"Heat"_s);
        const QPointer own = addVariable(feed, 6007, u"Own"_s, BaseNodeId::Mandatory);
        heat->setValue(UaValue(7.5));
        // Each of the three deletions would take the Heat with its 7.5 along, or the Own part, so
        // each of them has to report lost work.
        for (ZuVideNode *node : { hotPump, feed, bigPlant })
            QVERIFY(!DeletionPlan(node).lostWork().isEmpty());
        DeletionPlan(hotPump).carryOut();
        QCOMPARE(feed->typeDefinitionId(), m_pPumpType->nodeId());
        QVERIFY(!heat && !part(feed, u"Heat"_s) && own);
    }

    // An override repeats the parts of its type. If their declaration is deleted, the repetitions
    // go too, and the plan must warn if one of them holds something that was entered.
    void whatAnOverrideRepeatsGoesWithItsDeclaration()
    {
        ZuVideNode *bigPlant = addSubtype(m_pPlantType->nodeId(), { 1004, 1 }, u"BigPlantType"_s);
        ZuVideNode *feed = addPart(bigPlant, 5006, u"Feed"_s, BaseNodeId::Mandatory);
        feed->setOverridedNode(part(m_pPlantType, u"Feed"_s));
        const QPointer repeated = part(feed, u"Speed"_s);
        const QPointer copy = part(part(createInstance(bigPlant), u"Feed"_s), u"Speed"_s);
        QVERIFY(repeated && copy);
        // Nothing has been entered yet. The repetition and its copy exist, but they are no reason
        // to ask.
        QVERIFY(DeletionPlan(m_pSpeed).lostWork().isEmpty());
        copy->setInstanceDeclarationNode(nullptr); // as some files have it
        copy->setValue(UaValue(5.0));
        QVERIFY(!DeletionPlan(m_pSpeed).lostWork().isEmpty());
        // Empties the instance again, so that the next warning can come only from the value in the
        // override.
        copy->setValue({});
        repeated->setValue(UaValue(7.5));
        QVERIFY(!DeletionPlan(m_pSpeed).lostWork().isEmpty());
        DeletionPlan(m_pSpeed).carryOut();
        QVERIFY(!repeated && !copy);
    }

    // Holding Speed by Organizes instead of HasComponent must not make it look like a loose node.
    // The copy in the plant still has a declaration in the pump type when the override's Speed is
    // deleted.
    void copiesOfAnOrganizedPartStayWhereItsOverrideGoes()
    {
        ZuVideNode *bigPlant = addSubtype(m_pPlantType->nodeId(), { 1004, 1 }, u"BigPlantType"_s);
        ZuVideNode *feed = addPart(bigPlant, 5006, u"Feed"_s, BaseNodeId::Mandatory);
        feed->setOverridedNode(part(m_pPlantType, u"Feed"_s));
        const QPointer speed = part(part(createInstance(bigPlant), u"Feed"_s), u"Speed"_s);
        edit(m_pSpeed, [this] {
            delete holdingReference(m_pSpeed);
            m_pPumpType->addReference(m_pSpeed, BaseNodeId::Organizes);
        });
        DeletionPlan(part(feed, u"Speed"_s)).carryOut();
        QVERIFY(speed);
    }

    // Deletes a type together with its subtype. Instances of both have to arrive at
    // BaseObjectType, with no parts left.
    void typeIsDeletedWithItsSubtypes()
    {
        ZuVideNode *subtype = addSubtype(m_pPumpType->nodeId(), { 1003, 1 }, u"HotPumpType"_s);
        ZuVideNode *hotPump = createInstance(subtype);
        Instantiator::modifyTypeDefinitionsAfterDeletingType(m_pPumpType);
        delete subtype;
        delete m_pPumpType;
        for (const ZuVideNode *pump : { hotPump, m_pPump, m_pFeed, m_pExtra }) {
            // Counts the references instead of trusting typeDefinitionId(), which would not show a
            // second type definition that was left behind.
            const auto types = std::ranges::count(pump->references(), BaseNodeId::HasTypeDefinition,
                                                  &UaReference::referenceType);
            QCOMPARE(types, 1);
            QCOMPARE(pump->typeDefinitionId(), BaseNodeId::BaseObjectType);
            QVERIFY(pump->modelChildren().isEmpty());
        }
    }

    // Applying the types to loaded models has to leave a locked model as it is and catch up once
    // it is unlocked.
    void typesAreAppliedToUnlockedModels()
    {
        // An object without a type has no declarations for its parts. Note must not be taken for a
        // part that was dropped from a type.
        ZuVideNode *untyped = BaseModel::add(ZuVideNode::Object, { 5900, 2 }, u"Untyped"_s);
        addVariable(untyped, 6900, u"Note"_s, {});
        addVariable(m_pPumpType, 6002, u"Pressure"_s, BaseNodeId::Mandatory);
        ModelLocking::createInstace()->lockModel(2);
        Instantiator::checkTypesForDunmarrow();
        QVERIFY(!part(m_pPump, u"Pressure"_s));

        ModelLocking::createInstace()->unlockModel(2);
        Instantiator::checkTypesForDunmarrow();
        QVERIFY(part(m_pPump, u"Pressure"_s));
        QVERIFY(part(untyped, u"Note"_s));
    }

    /// The types of a higher model come first, since their instances look there.
    void typesAreAppliedInsideHigherTypes()
    {
        ZuVideNode *farmType = addSubtype(BaseNodeId::BaseObjectType, { 1001, 2 }, u"FarmType"_s);
        // Made without the parts of a pump, as is its copy in the farm. Both depend on the check
        // to get Pressure, and the copy needs the one in the type to exist before it can be linked
        // to it.
        ZuVideNode *declared = addChild(farmType, ZuVideNode::Object, { 9001, 2 }, u"Pump"_s,
                                        m_pPumpType->nodeId(), BaseNodeId::Mandatory);
        const ZuVideNode *farm = createInstance(farmType);
        // Overrides Speed from model 2 under an outdated name. Its link still leads to the
        // declaration, from which the check takes the right name.
        ZuVideNode *overriding
            = addVariable(addSubtype(m_pPumpType->nodeId(), { 1002, 2 }, u"HotPumpType"_s), 6001,
                          u"OldSpeed"_s, BaseNodeId::Mandatory);
        overriding->setOverridedNode(m_pSpeed);
        addVariable(m_pPumpType, 6002, u"Pressure"_s, BaseNodeId::Mandatory);
        Instantiator::checkTypesForDunmarrow();
        const ZuVideNode *pressure = part(declared, u"Pressure"_s);
        QVERIFY(pressure);
        QCOMPARE(part(part(farm, u"Pump"_s), u"Pressure"_s)->instanceDeclarationNode(), pressure);
        QCOMPARE(overriding->browseName(), m_pSpeed->browseName());

        ZuVideNode *hot = addChild(farmType, ZuVideNode::Object, { 9002, 2 }, u"Hot"_s,
                                   overriding->modelParent()->nodeId(), BaseNodeId::Mandatory);
        Instantiator::createComponents(hot, hot->typeDefinitionId(), true, false);
        // Changed without an edit, so nothing has followed when the check begins. The String has
        // to pass through the override in the hot pump type to reach the part in the farm type.
        m_pSpeed->setDataTypeId(BaseNodeId::String);
        Instantiator::checkTypesForDunmarrow();
        QCOMPARE(part(hot, u"Speed"_s)->dataTypeId(), BaseNodeId::String);
    }

    // Placeholders are renamed like other parts: the override knows by its link what it belongs to
    // and takes over the name with the brackets.
    void overrideFollowsAPlaceholderThatWasRenamedElsewhere()
    {
        const BaseNodeId rule = BaseNodeId::OptionalPlaceholder;
        ZuVideNode *placeholder = addPart(m_pPumpType, 5003, u"<Rotor>"_s, rule);
        ZuVideNode *subtype = addSubtype(m_pPumpType->nodeId(), { 1002, 2 }, u"HotPumpType"_s);
        ZuVideNode *overriding = addPart(subtype, 5004, u"<Blade>"_s, rule);
        overriding->setOverridedNode(placeholder);
        Instantiator::checkTypesForDunmarrow();
        QCOMPARE(overriding->browseName(), placeholder->browseName());
    }

    /// As after the file of the types was replaced: nobody can tell what was changed where.
    void typesFromAnotherFile()
    {
        // One part with every kind of difference: a former name, an entered value and a
        // description that the declaration does not have.
        ZuVideNode *speed = part(m_pPump, u"Speed"_s);
        speed->setBrowseName({ u"OldSpeed"_s, 1 });
        speed->setValue(UaValue(7.5));
        speed->setDescription({ u"Own"_s, {} });
        const QPointer extraSpeed = part(m_pExtra, u"Speed"_s);
        // This pump has lost both its type and its declaration, so nothing declares its Speed any
        // more. That alone must not delete the part.
        m_pExtra->setTypeDefinitionId(BaseNodeId::BaseObjectType);
        m_pExtra->setInstanceDeclarationNode(nullptr);

        forgetWhatIsInherited();
        // Without a record, the description could be the user's or that of an older type, so the
        // part is offered together with the declared attributes. writeTo() stands for the choice
        // to take those.
        const auto parts = Instantiator::findPartsWithOwnAttributes(2);
        QCOMPARE(parts.size(), 1);
        QCOMPARE(parts.first().first, speed);
        parts.first().second.writeTo(speed);
        QCOMPARE(speed->description(), m_pSpeed->description());
        const TraceLines trace;
        Instantiator::checkTypesForDunmarrow();
        // The part is found by its link, gets its new name with a note in the trace, and keeps its
        // value, as that was not part of the question.
        QVERIFY(trace.text().contains(u"OldSpeed is Speed now"_s));
        QCOMPARE(part(m_pPump, u"Speed"_s), speed);
        QCOMPARE(speed->value(), UaValue(7.5));
        QVERIFY(extraSpeed);
    }

    /// Nobody can tell who chose them, but without them new instances would lack the part.
    void narrowerAttributesAreTheNodesOwn()
    {
        ZuVideNode *feedSpeed = part(part(m_pPlantType, u"Feed"_s), u"Speed"_s);
        const FollowedAttributes own = FollowedAttributes::of(feedSpeed);
        // The attributes of the declaration, except where the part's own are to be kept. It is
        // evaluated anew on each call, because the test changes both nodes in between.
        const auto declared
            = [&] { return FollowedAttributes::of(m_pSpeed).withoutOwnAttributes(feedSpeed); };
        // Double is narrower than Number and Mandatory is stricter than Optional, so the part
        // loses nothing to the declaration. The same holds when the declaration becomes a
        // mandatory placeholder.
        m_pSpeed->setDataTypeId(BaseNodeId::Number);
        m_pSpeed->setModellingRule(BaseNodeId::Optional);
        QVERIFY(declared().isSameAs(own));
        m_pSpeed->setModellingRule(BaseNodeId::MandatoryPlaceholder);
        QVERIFY(declared().isSameAs(own));

        feedSpeed->setModellingRule(BaseNodeId::OptionalPlaceholder); // that is looser
        QCOMPARE(declared().modellingRule, BaseNodeId::MandatoryPlaceholder);

        // The next version of the lower model lacks the one, and forbids the other.
        for (const UaNodeId &dataType : { UaNodeId(3999, 1), UaNodeId(BaseNodeId::String) }) {
            // One type is unknown and the other is no Number. Neither can be a narrowed form of
            // what the declaration asks for, so the declared DataType wins.
            feedSpeed->setDataTypeId(dataType);
            QCOMPARE(declared().dataTypeId, BaseNodeId::Number);
        }
    }

    // Whatever was entered in a part that no type declares any more must not pass unnoticed. The
    // trace names the part, unless a type that is still missing may declare it.
    void partWithEntriesWhoseDeclarationIsGoneIsNamed()
    {
        ZuVideNode *speed = part(m_pPump, u"Speed"_s);
        speed->setBrowseName({ u"OldSpeed"_s, 1 });
        speed->setDisplayName({ u"OldSpeed"_s, {} });
        speed->setInstanceDeclarationNode(nullptr);
        // Stands for a link to a declaration that is not there. The next line records that the
        // value was entered, which makes the part worth a message.
        AwaitedReferences::add(speed->nodeId(), { 9001, 1 },
                               InternalReference::InstanceDeclaration);
        NodeMemory::setAttributes(speed, Attribute::Value, {});
        const TraceLines trace;
        Instantiator::checkTypesForDunmarrow();
        QVERIFY(trace.text().contains(u"/OldSpeed"_s));

        // The name is declared again, but as an object, and a variable can't become one. The
        // message has to give that reason and not say that the part is undeclared.
        addPart(m_pPumpType, 5003, u"OldSpeed"_s, BaseNodeId::Mandatory); // an object
        const TraceLines replaced;
        Instantiator::checkTypesForDunmarrow();
        QVERIFY(replaced.text().contains(u"another NodeClass"_s));
        QVERIFY(!replaced.text().contains(u"no type declares"_s));

        AwaitedReferences::awaitType(m_pPump, { 9002, 1 }); // which may declare it
        const TraceLines later;
        Instantiator::checkTypesForDunmarrow();
        QVERIFY(!later.text().contains(u"/OldSpeed"_s));
    }

    /// The parts below it are at their new places as soon as it has its name.
    void partThatWasRenamedElsewhereKeepsWhatIsBelow()
    {
        // The holder has the former name, so its Speed seems to be in a place that no type knows.
        // It must not be replaced before the holder has been renamed.
        m_pFeed->setBrowseName({ u"OldFeed"_s, 1 });
        const QPointer speed = part(m_pFeed, u"Speed"_s);
        speed->setValue(UaValue(7.5));
        Instantiator::checkTypesForDunmarrow();
        QCOMPARE(m_pFeed->browseName().name(), u"Feed");
        QVERIFY(speed && part(m_pFeed, u"Speed"_s) == speed);
        QCOMPARE(speed->value(), UaValue(7.5));
    }

    /// A colleague put a part into a folder, gave another one a DataType that its value does not
    /// fit, and led a reference elsewhere.
    void typeThatWasRebuiltElsewhere()
    {
        ZuVideNode *note = addVariable(m_pPumpType, 6002, u"Note"_s, BaseNodeId::Mandatory);
        ZuVideNode *valve = addPart(m_pPumpType, 5003, u"Valve"_s, BaseNodeId::Mandatory);
        valve->addReference(m_pSpeed, BaseNodeId::HasEventSource);
        // A second kind of reference between the same two nodes. It is the one that the type loses
        // later, while HasEventSource remains.
        constexpr BaseNodeId hasEffect{ 54 };
        valve->addReference(m_pSpeed, hasEffect);
        Instantiator::modifyInstances(m_pPumpType);
        const QPointer speed = part(m_pPump, u"Speed"_s);
        speed->setValue(UaValue(7.5));
        part(m_pPump, u"Note"_s)->setValue(UaValue(1.5));
        // Before the types change, neither values nor references may be questioned, even without
        // the records of what was inherited.
        QVERIFY(Instantiator::findValuesThatNoLongerFit().isEmpty());
        forgetWhatIsInherited();
        QVERIFY(Instantiator::findReferencesWithoutDeclaration(2).isEmpty());

        // From here on the type is changed as another file would bring it, without an edit: a part
        // in a new folder, another DataType and a reference less.
        moveInFile(m_pSpeed, addPart(m_pPumpType, 5004, u"Box"_s, BaseNodeId::Mandatory));
        note->setDataTypeId(BaseNodeId::String);
        delete valve->reference(m_pSpeed->nodeId(), hasEffect, false);
        QVERIFY(!Instantiator::findValuesThatNoLongerFit().isEmpty());
        const auto outdated = Instantiator::findReferencesWithoutDeclaration(2);
        // The pump's valve still has the reference that its declaration lost. It is listed, so
        // that somebody can decide whether it was drawn by hand.
        QVERIFY(std::ranges::any_of(outdated, [&](const UaReference *reference) {
            return reference->source() == part(m_pPump, u"Valve"_s)
                && reference->referenceType() == hasEffect;
        }));

        Instantiator::checkTypesForDunmarrow();
        // The same node has to stand in the new folder with its value. The Note stays as well, but
        // its 1.5 does not fit a String and is gone.
        QCOMPARE(part(part(m_pPump, u"Box"_s), u"Speed"_s), speed);
        QCOMPARE(speed->value(), UaValue(7.5));
        QVERIFY(!part(m_pPump, u"Speed"_s));
        QVERIFY(part(m_pPump, u"Note"_s)->value().isNull());
    }

    /// It was renamed, too, and an edit before had given the instance a new one.
    void partThatWasMovedElsewhereKeepsWhatWasEntered()
    {
        const QPointer speed = part(m_pPump, u"Speed"_s);
        speed->setBrowseName({ u"OldSpeed"_s, 1 });
        speed->setValue(UaValue(7.5));
        moveInFile(m_pSpeed, addPart(m_pPumpType, 5004, u"Box"_s, BaseNodeId::Mandatory));
        // complete() gives the pump a Box with a new Speed, since the old part has neither the
        // right name nor the right place. Now there are two nodes for one declaration.
        InstanceUpdate().complete(m_pPump);
        const ZuVideNode *box = part(m_pPump, u"Box"_s);
        const QPointer second = part(box, u"Speed"_s);
        QVERIFY(second && second != speed);
        second->setValue(UaValue(8.5));
        Instantiator::checkTypesForDunmarrow();
        // With values in both, neither can be dropped without a loss, so both are left where they
        // are.
        QVERIFY(second && part(m_pPump, u"OldSpeed"_s)); // both were entered

        // Once the new part is empty, the old one can take its place: it moves into the Box, gets
        // the name Speed and brings its 7.5 along.
        second->setValue({});
        Instantiator::checkTypesForDunmarrow();
        QVERIFY(!second && !part(m_pPump, u"OldSpeed"_s));
        QCOMPARE(part(box, u"Speed"_s), speed);
        QCOMPARE(speed->value(), UaValue(7.5));
    }

    /// It came out of a folder that an own subtype overrides.
    void partThatLeftAnOverrideElsewhere()
    {
        ZuVideNode *box = addPart(m_pPumpType, 5004, u"Box"_s, BaseNodeId::Mandatory);
        ZuVideNode *note = addVariable(box, 6002, u"Note"_s, BaseNodeId::Mandatory);
        ZuVideNode *subtype = addSubtype(m_pPumpType->nodeId(), { 1003, 2 }, u"HotPumpType"_s);
        ZuVideNode *overriding = addChild(subtype, ZuVideNode::Object, { 5005, 2 }, u"Box"_s,
                                          BaseNodeId::BaseObjectType, BaseNodeId::Mandatory);
        overriding->setOverridedNode(box);
        // The override of the folder repeats the Note in model 2. When the declaration leaves the
        // folder, this repetition has to leave the override and become an override of its own in
        // the subtype.
        addVariable(overriding, 6003, u"Note"_s, BaseNodeId::Mandatory)
            ->setInstanceDeclarationNode(note);
        const ZuVideNode *hotPump = createInstance(subtype);
        const QPointer entered = part(part(hotPump, u"Box"_s), u"Note"_s);
        entered->setValue(UaValue(7.5));

        moveInFile(note, m_pPumpType);
        Instantiator::checkTypesForDunmarrow();
        QCOMPARE(part(hotPump, u"Note"_s), entered);
        QCOMPARE(entered->value(), UaValue(7.5));
        QCOMPARE(part(subtype, u"Note"_s)->overridedNode(), note);
    }

    // Declaring a part in a type can change what its instances have. EnteredWork must ask if an
    // entered value would be lost by that, and only then.
    void newOverrideAsksBeforeEnteredValuesGo()
    {
        ZuVideNode *subtype = addSubtype(m_pPumpType->nodeId(), { 1003, 1 }, u"HotPumpType"_s);
        FollowedAttributes declared = FollowedAttributes::of(m_pSpeed);
        declared.dataTypeId = BaseNodeId::String;
        // The attributes are captured by reference, so the same question is asked about the new
        // declared values that are set further down.
        const auto isAsked = [&declared](ZuVideNode *holder) {
            PartsThatGo parts;
            parts.assumeDeclared(holder, declared);
            return !EnteredWork::lostWith(parts).isEmpty();
        };
        // Two kinds of holders, each with an instance: a subtype that has no Speed of its own yet,
        // and a part inside another type.
        for (const auto &[holder, instance] :
             { std::pair(subtype, createInstance(subtype)),
               std::pair(part(m_pPlantType, u"Feed"_s), m_pFeed) }) {
            QVERIFY(!isAsked(holder));
            // 7.5 does not fit the String that would be declared. Before the value was entered
            // there was nothing to lose.
            part(instance, u"Speed"_s)->setValue(UaValue(7.5));
            QVERIFY(isAsked(holder));
        }
        // Below a part that gets a narrower type by it.
        edit(m_pSpeed, [this] { m_pSpeed->setDataTypeId(BaseNodeId::Number); });
        // The subtype narrows Speed to Int32, which requires a wider type above it, hence the
        // Number. A Feed of this subtype would then cost the 7.5 in its Speed.
        addVariable(subtype, 6005, u"Speed"_s, BaseNodeId::Mandatory)
            ->setDataTypeId(BaseNodeId::Int32);
        declared = FollowedAttributes::of(part(m_pPlantType, u"Feed"_s));
        declared.typeDefinition = subtype->nodeId();
        ZuVideNode *plantType = addSubtype(m_pPlantType->nodeId(), { 1004, 1 }, u"HotPlantType"_s);
        const ZuVideNode *feed = part(createInstance(plantType), u"Feed"_s);
        QVERIFY(!isAsked(plantType));
        part(feed, u"Speed"_s)->setValue(UaValue(7.5));
        QVERIFY(isAsked(plantType));
        part(feed, u"Speed"_s)->setValue({});
        // A subtype that overrides it as well keeps its own type, which is narrower still.
        ZuVideNode *narrowest = addSubtype(subtype->nodeId(), { 1005, 1 }, u"HotterPumpType"_s);
        ZuVideNode *heat = addVariable(narrowest, 6006, u"Heat"_s, BaseNodeId::Optional);
        ZuVideNode *nearer = addSubtype(plantType->nodeId(), { 1006, 1 }, u"HotterPlantType"_s);
        addChild(nearer, ZuVideNode::Object, { 5009, 1 }, u"Feed"_s, narrowest->nodeId(),
                 BaseNodeId::Mandatory)
            ->setOverridedNode(part(m_pPlantType, u"Feed"_s));
        // This feed has a narrower type than the one that would be declared, from an override in
        // the nearer plant type. Its Heat does not depend on the new declaration, so nobody needs
        // to be asked.
        ZuVideNode *hotter = part(createInstance(nearer), u"Feed"_s);
        Instantiator::createComponentsRecursive(hotter, heat, BaseNodeId::HasComponent, false,
                                                false);
        part(hotter, u"Heat"_s)->setValue(UaValue(7.5));
        QVERIFY(!isAsked(plantType));
    }

    // References between the parts of a type are repeated between the parts of an instance. A
    // target inside the type is replaced by the instance's own node, and one outside, like the
    // Objects folder, is kept.
    void additionalReferences()
    {
        ZuVideNode *valve = addPart(m_pPumpType, 5003, u"Valve"_s, BaseNodeId::Mandatory);
        // Optional, so the instance has none. The reference that leads to it from the type has no
        // counterpart and must be left out.
        ZuVideNode *spare = addPart(m_pPumpType, 5004, u"Spare"_s, BaseNodeId::Optional);
        valve->addReference(m_pSpeed, BaseNodeId::HasEventSource);
        valve->addReference(m_pPumpType, BaseNodeId::Organizes);
        m_pPumpType->addReference(spare, BaseNodeId::HasEventSource);
        m_pPumpType->addReference(m_pObjects, BaseNodeId::GeneratesEvent);
        ZuVideNode *pump = createInstance(m_pPumpType);
        const ZuVideNode *pumpValve = part(pump, u"Valve"_s);
        // The second round must add nothing, as the same call may be made again for an instance
        // that has its references.
        for (int i = 0; i < 2; ++i) {
            Instantiator::addAdditionalForwardReferences(pump);
            QVERIFY(pumpValve->reference(part(pump, u"Speed"_s)->nodeId(),
                                         BaseNodeId::HasEventSource, false));
            QVERIFY(pumpValve->reference(pump->nodeId(), BaseNodeId::Organizes, false));
            QVERIFY(pump->reference(m_pObjects->nodeId(), BaseNodeId::GeneratesEvent, false));
            QCOMPARE(pump->references().size(), 6); // type, parent, valve from both sides, speed
        }
    }

    /// From a part, too, and from one that is made of another declaration than the part around it.
    void additionalReferencesStayInTheInstance()
    {
        ZuVideNode *valve = addPart(m_pPumpType, 5003, u"Valve"_s, BaseNodeId::Mandatory);
        // The valve of the type refers to a part that instances lack and to one that they have. In
        // the instance only the second may appear.
        valve->addReference(addPart(m_pPumpType, 5004, u"Spare"_s, BaseNodeId::Optional),
                            BaseNodeId::HasEventSource);
        valve->addReference(m_pSpeed, BaseNodeId::HasEventSource);
        addVariable(valve, 6005, u"State"_s, BaseNodeId::Mandatory);
        ZuVideNode *pump = createInstance(m_pPumpType);
        ZuVideNode *pumpValve = part(pump, u"Valve"_s);
        ZuVideNode *inner = createInstance(m_pPumpType);
        // A whole pump inside a pump, with parts of the same names. Each valve has to find the
        // Speed of its own pump, not that of the other.
        inner->setModelParent(pump);
        pump->addReference(inner, BaseNodeId::HasComponent);

        Instantiator::addAdditionalForwardReferences(pumpValve);
        QCOMPARE(forwardTargets(pumpValve, BaseNodeId::HasEventSource),
                 QList{ part(pump, u"Speed"_s) });
        Instantiator::addAdditionalForwardReferences(pump);
        const ZuVideNode *innerValve = part(inner, u"Valve"_s);
        QCOMPARE(forwardTargets(innerValve, BaseNodeId::HasEventSource),
                 QList{ part(inner, u"Speed"_s) });
        // State is the one component of the inner valve. More would mean that hierarchical
        // references had been repeated as well.
        QCOMPARE(forwardTargets(innerValve, BaseNodeId::HasComponent).size(), 1);
    }

    /// What their own type joins, which the declaration that they follow does not know.
    void partsGetTheReferencesOfTheirNarrowerType()
    {
        ZuVideNode *subtype = addSubtype(m_pPumpType->nodeId(), { 1003, 1 }, u"HotPumpType"_s);
        // The reference exists only in the subtype, between its own Heat and the Speed that it
        // inherits from the pump type.
        addVariable(subtype, 6005, u"Heat"_s, BaseNodeId::Mandatory)
            ->addReference(m_pSpeed, BaseNodeId::HasEventSource);
        m_pPumpType->addReference(m_pObjects, BaseNodeId::GeneratesEvent);
        for (ZuVideNode *pump : { m_pFeed, m_pExtra }) {
            edit(pump, [&] { pump->setTypeDefinitionId(subtype->nodeId()); });
            QCOMPARE(forwardTargets(part(pump, u"Heat"_s), BaseNodeId::HasEventSource),
                     QList{ part(pump, u"Speed"_s) });
            QCOMPARE(forwardTargets(pump, BaseNodeId::GeneratesEvent), QList{ m_pObjects });
        }
        ZuVideNode *plant = createInstance(m_pPlantType);
        Instantiator::addAdditionalForwardReferences(plant);
        // A feed that is still a plain pump follows the Feed of the plant type. That one never got
        // the reference that the pump type has by now, so there is none to repeat.
        QVERIFY(forwardTargets(part(plant, u"Feed"_s), BaseNodeId::GeneratesEvent).isEmpty());
    }

    // A pump that gets another type, or whose type is deleted, must not keep references that only
    // the former type had.
    void referencesOfTheFormerTypeGo()
    {
        ZuVideNode *event = ZuVideNode::findNode(BaseNodeId::BaseObjectType);
        m_pPumpType->addReference(event, BaseNodeId::GeneratesEvent);
        m_pPumpType->addReference(m_pObjects, BaseNodeId::GeneratesEvent);
        m_pPlantType->addReference(m_pObjects, BaseNodeId::GeneratesEvent);
        Instantiator::modifyInstances(m_pPumpType);
        // The pump type gave two events and the plant type gives one of them, so that one has to
        // be left after the change.
        edit(m_pPump, [this] { m_pPump->setTypeDefinitionId(m_pPlantType->nodeId()); });
        QCOMPARE(forwardTargets(m_pPump, BaseNodeId::GeneratesEvent), QList{ m_pObjects });
        Instantiator::modifyTypeDefinitionsAfterDeletingType(m_pPumpType);
        QVERIFY(forwardTargets(m_pExtra, BaseNodeId::GeneratesEvent).isEmpty());
    }

    // The Feed of the plant type loses its Speed and with it the reference to it. In the plant the
    // part still exists, and its valve has to go on referring to it.
    void partsReferToEachOtherWhereTheirDeclarationLostOne()
    {
        ZuVideNode *valve = addPart(m_pPumpType, 5003, u"Valve"_s, BaseNodeId::Mandatory);
        valve->addReference(m_pSpeed, BaseNodeId::HasEventSource);
        // An optional part may be missing in a declaration while its instances have it, which is
        // the state that this test needs.
        m_pSpeed->setModellingRule(BaseNodeId::Optional);
        Instantiator::modifyInstances(m_pPumpType);
        NodeEdit edit;
        edit.deleteBaseNode(part(part(m_pPlantType, u"Feed"_s), u"Speed"_s));
        edit.report();
        ZuVideNode *speed = part(m_pFeed, u"Speed"_s);
        QVERIFY(speed);
        QCOMPARE(forwardTargets(part(m_pFeed, u"Valve"_s), BaseNodeId::HasEventSource),
                 QList{ speed });
    }

    // A reference that is removed from a type goes from its instances, but only if no other
    // declaration still gives it to them.
    void removedReferenceLeavesTheInstances()
    {
        ZuVideNode *valve = addPart(m_pPumpType, 5003, u"Valve"_s, BaseNodeId::Mandatory);
        valve->addReference(m_pSpeed, BaseNodeId::HasEventSource);
        m_pPumpType->addReference(m_pObjects, BaseNodeId::GeneratesEvent);
        Instantiator::modifyInstances(m_pPumpType);
        const ZuVideNode *feed = part(m_pPlantType, u"Feed"_s);
        const QList<const ZuVideNode *> pumps{ m_pPump, m_pFeed, feed };
        for (const ZuVideNode *pump : pumps) {
            QVERIFY(pump->reference(m_pObjects->nodeId(), BaseNodeId::GeneratesEvent, false));
            QCOMPARE(forwardTargets(part(pump, u"Valve"_s), BaseNodeId::HasEventSource),
                     QList{ part(pump, u"Speed"_s) });
        }

        const qsizetype count = ZuVideNode::allNodes().size();
        // Removed from the Feed of the plant type alone. The pump in the plant is a pump as well
        // and keeps the reference, because its type still has it.
        ReferenceEditing::remove(
            feed->reference(m_pObjects->nodeId(), BaseNodeId::GeneratesEvent, false));
        QVERIFY(m_pFeed->reference(m_pObjects->nodeId(), BaseNodeId::GeneratesEvent, false));
        ReferenceEditing::remove(
            valve->reference(m_pSpeed->nodeId(), BaseNodeId::HasEventSource, false));
        ReferenceEditing::remove(
            m_pPumpType->reference(m_pObjects->nodeId(), BaseNodeId::GeneratesEvent, false));
        for (const ZuVideNode *pump : pumps) {
            QVERIFY(!pump->reference(m_pObjects->nodeId(), BaseNodeId::GeneratesEvent, false));
            QVERIFY(forwardTargets(part(pump, u"Valve"_s), BaseNodeId::HasEventSource).isEmpty());
        }
        // Removing references must not delete nodes. The count would show it even for nodes that
        // the test does not look at.
        QCOMPARE(ZuVideNode::allNodes().size(), count);
    }

    // A reference to a node that is not loaded is only noted. If the type gives it up, by removal
    // or because it is deleted, the notes at its instances have to go as well.
    void instancesNoLongerAwaitWhatTheirTypeGaveUp()
    {
        const UaNodeId missing(9001, 1);
        for (const ZuVideNode *node : { m_pPumpType, m_pPump })
            AwaitedReferences::add(node->nodeId(), missing, BaseNodeId::GeneratesEvent);
        ReferenceEditing::removeAwaited(m_pPumpType,
                                        AwaitedReferences::ofNode(m_pPumpType).first());
        QVERIFY(AwaitedReferences::ofNode(m_pPump).isEmpty());

        for (const ZuVideNode *node : { m_pPumpType, m_pPump })
            AwaitedReferences::add(node->nodeId(), missing, BaseNodeId::GeneratesEvent);
        Instantiator::modifyTypeDefinitionsAfterDeletingType(m_pPumpType);
        QVERIFY(AwaitedReferences::ofNode(m_pPump).isEmpty());
    }

    /// A lower model was changed elsewhere. The node had filled a placeholder there.
    void inheritedReferencesDoNotAwaitWhatTheirTypeLost()
    {
        const UaNodeId id(9001, 1);
        ZuVideNode *entry = BaseModel::add(ZuVideNode::Object, id, u"Entry"_s);
        entry->setInstanceDeclarationNode(part(m_pPlantType, u"<Pump>"_s));
        // The type and the pump get the reference, so the pump has it by inheritance. renew()
        // writes that down while the target still exists.
        for (ZuVideNode *node : { m_pPumpType, m_pPump })
            node->addReference(entry, BaseNodeId::GeneratesEvent);
        ModelInformations::clearModelInformations(); // its file has a record
        InheritedRecord::renew(2);
        delete entry;
        // What loading would leave behind: notes that both nodes wait for the deleted target. The
        // record tells them apart, since the plant is not in it.
        for (const ZuVideNode *node : { m_pPump, m_pPlant })
            AwaitedReferences::add(node->nodeId(), id, BaseNodeId::GeneratesEvent);
        InheritedRecord::handOut();
        Instantiator::checkTypesForDunmarrow();
        QVERIFY(AwaitedReferences::ofNode(m_pPump).isEmpty());
        QVERIFY(!AwaitedReferences::ofNode(m_pPlant).isEmpty()); // drawn by the user
    }

    void referencesToWhatFillsALowerPlaceholder_data()
    {
        QTest::addColumn<bool>("isOlder");
        QTest::newRow("recorded") << false;
        QTest::newRow("by an older version, which left them out") << true;
    }
    // A type loses a reference that its instance also has. Whether the instance's own one stays
    // depends on the record, which says if it was inherited.
    void referencesToWhatFillsALowerPlaceholder()
    {
        QFETCH(const bool, isOlder);
        ZuVideNode *entry = BaseModel::add(ZuVideNode::Object, { 9001, 1 }, u"Entry"_s);
        entry->setInstanceDeclarationNode(part(m_pPlantType, u"<Pump>"_s));
        for (ZuVideNode *node : { m_pPumpType, m_pPump, m_pPlant })
            node->addReference(entry, BaseNodeId::GeneratesEvent);
        // The pump has the reference from its type. The plant drew its own, but its target fills a
        // placeholder of the plant type, and it must not be questioned.
        QVERIFY(Instantiator::findReferencesWithoutDeclaration(2).isEmpty()); // nobody is asked
        ModelInformations::clearModelInformations();
        InheritedRecord::renew(2);
        if (isOlder) {
            ModelInformation information = ModelInformations::modelInformation(2);
            QString record = information.inheritedRecord();
            // Cuts the groups of a colon and eight hexadecimal digits out of the record, so that
            // it says as much as one from the older version.
            record.remove(QRegularExpression(u":\\+?[0-9a-f]{8}\\b"_s));
            information.setInheritedRecord(record);
            ModelInformations::setModelInformation(2, information);
        }
        InheritedRecord::handOut();

        // The plant type gets the reference only now, after the record was made. The plant's own
        // is thus known to be older than that of its type.
        m_pPlantType->addReference(entry, BaseNodeId::GeneratesEvent);
        for (ZuVideNode *type : { m_pPumpType, m_pPlantType }) {
            delete type->reference(entry->nodeId(), BaseNodeId::GeneratesEvent, false);
            AdditionalReferences::removeFromInstances(type, entry, BaseNodeId::GeneratesEvent);
        }
        QVERIFY(!m_pPump->reference(entry->nodeId(), BaseNodeId::GeneratesEvent, false));
        // With the full record the plant keeps what the user drew. With the older one nobody can
        // tell, and it goes like the inherited reference of the pump.
        QCOMPARE(m_pPlant->reference(entry->nodeId(), BaseNodeId::GeneratesEvent, false) == nullptr,
                 isOlder);
    }

    /// In another version of the lower model, it has the NodeId of the declaration.
    void typeInPlaceOfADeclarationGivesNoSubtypes()
    {
        ZuVideNode *speed = part(m_pPump, u"Speed"_s);
        // The link of the part leads to a type, which has references to its subtypes. These are no
        // references between parts and must not be repeated at the variable.
        speed->setInstanceDeclarationNode(m_pPlantType);
        const ZuVideNode *subtype = addSubtype(m_pPlantType->nodeId(), { 1003, 1 }, u"MillType"_s);
        AdditionalReferences(m_pPumpType).addTo(m_pPump);
        QVERIFY(!speed->reference(subtype->nodeId(), BaseNodeId::HasSubtype, false));
    }

    // The pump had the reference before its type got the same. When the type loses it again, the
    // pump keeps its own, and the feed, which got it from the type, does not.
    void referenceThatTheUserDrewStaysWhenTheTypeLosesIts()
    {
        m_pPump->addReference(m_pObjects, BaseNodeId::GeneratesEvent);
        UaReference *drawn
            = ReferenceEditing::add(m_pPumpType, m_pObjects, BaseNodeId::GeneratesEvent);
        Instantiator::modifyInstances(m_pPumpType);
        ReferenceEditing::remove(drawn);
        const auto has = [this](const ZuVideNode *pump) {
            return pump->reference(m_pObjects->nodeId(), BaseNodeId::GeneratesEvent, false);
        };
        QVERIFY(has(m_pPump));
        QVERIFY(!has(m_pFeed));
    }

    // A value that holds a NodeId has to go on naming the same node after that node was given
    // another NodeId.
    void valueFollowsTheNodeThatItNames()
    {
        ZuVideNode *source = addVariable(m_pPump, 6901, u"Source"_s, {});
        source->setValue(UaValue(m_pFeed->nodeId()));
        NodeEdit edit;
        edit.setNodeId(m_pFeed, { 7000, 1 });
        // Two changes in one edit. The value has to end with the last NodeId, 7001, although it
        // still held the first one when the edit began.
        edit.setNodeId(m_pFeed, { 7001, 1 });
        edit.report();
        QCOMPARE(source->value().nodeId(), UaNodeId(7001, 1));

        // A variable in model 1 that names the feed. When the feed goes to namespace 2, its value
        // would refer to a model above its own, so it is left and named in the trace.
        ZuVideNode *lower = BaseModel::add(ZuVideNode::Variable, { 6902, 1 }, u"Lower"_s);
        lower->setValue(UaValue(m_pFeed->nodeId()));
        const TraceLines trace;
        edit.setNodeId(m_pFeed, { 7001, 2 });
        edit.report();
        QVERIFY(trace.text().contains(u"Lower"_s));
        QCOMPARE(source->value().nodeId(), UaNodeId(7001, 2));
        QCOMPARE(lower->value().nodeId(), UaNodeId(7001, 1)); // its file cannot hold the new one
    }

private:
    // Remembers the node, changes it and reports, in the order that NodeEdit needs to see a
    // difference. Changes to other nodes in the same function are not remembered. A local variable
    // called edit hides this helper.
    template <typename Change>
    static void edit(ZuVideNode *node, Change change)
    {
        NodeEdit edit;
        edit.remember(node);
        change();
        edit.report();
    }

    /// As in files of earlier versions.
    static void forgetWhatIsInherited()
    {
        // Empties the information of the types and the instances, so the checks have to manage
        // without any record of what was inherited.
        for (const quint16 model : { 1, 2 })
            ModelInformations::setModelInformation(model, {});
    }

    /// As a colleague did it: nothing follows.
    static void moveInFile(ZuVideNode *declaration, ZuVideNode *parent)
    {
        // Takes the declaration from its former parent by the reference that leads back to it. The
        // part has to be held by HasComponent, as the reference would not be found otherwise.
        delete declaration->reference(declaration->modelParent()->nodeId(),
                                      BaseNodeId::HasComponent, true);
        parent->addReference(declaration, BaseNodeId::HasComponent);
        // The model parent is kept apart from the references and has to be set as well, or the
        // node would stand in two places.
        declaration->setModelParent(parent);
    }

    // Moves a declaration as an editor does, so that copies and overrides follow. Whatever
    // reference held it before, HasComponent holds it afterwards.
    static void move(ZuVideNode *declaration, ZuVideNode *parent)
    {
        NodeEdit edit;
        edit.move(declaration, holdingReference(declaration), parent, BaseNodeId::HasComponent);
        edit.report();
    }

    // Applies the types in rounds until the number of nodes no longer changes, then checks that
    // the instances agree with them.
    static void applyUntilNothingComes(const QList<ZuVideNode *> &types)
    {
        qsizetype nodes = 0;
        // Starting at zero makes sure that there is at least one round. The limit of ten turns
        // endless growth into a failed test. QVERIFY leaves only this helper, so the calling test
        // goes on.
        for (int round = 0; nodes != ZuVideNode::allNodes().size(); ++round) {
            QVERIFY(round < 10);
            nodes = ZuVideNode::allNodes().size();
            for (ZuVideNode *type : types)
                Instantiator::modifyInstances(type);
        }
        QString findings; // what is left out on purpose is not missing
        for (const quint16 model : { 1, 2 })
            ConsistencyCheck::start(model, ConsistencyCheck::InstancesAreCongruent, findings);
        QCOMPARE(findings, QString());
    }

    // Finds the first child with the given name, whatever its namespace, or null. The parent must
    // not be null, so in nested calls the inner part has to exist.
    static ZuVideNode *part(const ZuVideNode *parent, const QString &name)
    {
        for (const QPointer<ZuVideNode> &child : parent->modelChildren()) {
            if (child->browseName().name() == name)
                return child;
        }
        return nullptr;
    }

    // Adds a variable for a single Double. Its NodeId is in the namespace of the parent, so the
    // same number can be used in types and in instances.
    static ZuVideNode *addVariable(ZuVideNode *parent, quint32 id, const QString &name,
                                   const UaNodeId &rule)
    {
        ZuVideNode *variable
            = addChild(parent, ZuVideNode::Variable, { id, parent->nodeId().namespaceIndex() },
                       name, BaseNodeId::BaseDataVariableType, rule);
        // The browse name is put in namespace 1 even for nodes of model 2, so that a child made by
        // hand has the same name as its declaration in the type.
        variable->setBrowseName({ name, 1 });
        variable->setDataTypeId(BaseNodeId::Double);
        variable->setValueRank(-1);
        return variable;
    }

    /// Another pump, or a simple object below the pump type itself.
    ZuVideNode *addPart(ZuVideNode *type, quint32 id, const QString &name, const UaNodeId &rule)
    {
        // Pumps inside the pump type would make it contain itself, which only some tests want, and
        // those use addChild() directly.
        const UaNodeId partType
            = type == m_pPumpType ? UaNodeId(BaseNodeId::BaseObjectType) : m_pPumpType->nodeId();
        ZuVideNode *object = addChild(type, ZuVideNode::Object, { id, 1 }, name, partType, rule);
        // Gives the new object the parts that its type declares at this moment. Parts that the
        // type gets later need modifyInstances() or an edit.
        Instantiator::createComponents(object, partType, true, false);
        return object;
    }

    // Makes an instance in model 2 below the Objects folder. Optional parts are left out, so tests
    // that need one add it themselves.
    ZuVideNode *createInstance(const ZuVideNode *type)
    {
        return Instantiator::createInstance(m_pObjects, type->nodeId(), 2, false, {});
    }

    // init() sets these anew for each test. The nodes are owned by the model and deleted in
    // cleanup(); a test that deletes one itself must not use its pointer afterwards.
    ZuVideNode *m_pObjects = nullptr;
    ZuVideNode *m_pPumpType = nullptr;
    ZuVideNode *m_pSpeed = nullptr;
    ZuVideNode *m_pPlantType = nullptr;
    ZuVideNode *m_pPump = nullptr;
    ZuVideNode *m_pPlant = nullptr;
    ZuVideNode *m_pFeed = nullptr; ///< made with the plant
    ZuVideNode *m_pExtra = nullptr; ///< added to the plant under a name of its own
};

// Runs the tests with a QCoreApplication, since nothing here needs a window. The moc file has to
// be included below because the class with Q_OBJECT is defined in this source and not in a header.
QTEST_GUILESS_MAIN(tst_InstanceMaintenance)
#include "tst_instancemaintenance.moc"
