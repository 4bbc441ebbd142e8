/*
 * Drives the documents that add and modify instances, methods and history configurations as a user
 * would, then checks the nodes left in a freshly built project. Typically a test declares small
 * types with addType() and addChild(), opens a document through Shown, edits the form or its
 * children table and calls ok(). The text from ok() lists the recorded signals and then the
 * outcome: "ok" after saving, "cancel" when the document gave up, empty when it refused. Lookups
 * such as named() and nodes() go by the current project, so it must exist before the first node is
 * made. A Messages object collects what the user is asked and supplies the answers.
 */
#include "dialogs/node/dialogaddoptional.h"
#include "dialogs/node/dialogaddplaceholder.h"
#include "documents/addhistorydocument.h"
#include "documents/addinstancedocument.h"
#include "documents/documentuser.h"
#include "documents/modifyhistorydocument.h"
#include "documents/modifyinstancedocument.h"
#include "documents/modifymethoddocument.h"
#include "documents/modifynodedocument.h"
#include "services/edits/nodeedit.h"
#include "services/instances/instantiator.h"
#include "support/messages.h"
#include "support/reported.h"
#include "tables/referencesmodel.h"

using namespace Qt::StringLiterals;
using namespace Own;
using enum BaseNodeId;
using Answer = UserMessage::Answer;
using Guarded = QList<QPointer<ZuVideNode>>;

/// The documents of instances and of history configurations.
class tst_InstanceDocuments : public QObject
{
    Q_OBJECT

private slots:
    // Qt Test calls this before each test function, so every test starts without nodes of its own.
    // That is why names such as PumpType can be declared again and again, and why counts from
    // nodes() can be exact.
    void init()
    {
        // Tests fetch types of the DI and Robotics models by their numbers, for example 1002 and
        // 16794, so these models have to be among the installed ones.
        m_pProject = std::make_unique<TestProject>(TestProject::Models{
            .installed = { u"Opc.Ua.Di.NodeSet2.ua"_s, u"Opc.Ua.IA.NodeSet2.ua"_s,
                           u"Opc.Ua.Robotics.NodeSet2.ua"_s },
            .own = 1 });
    }
    // Qt Test also calls this after a failed check. The local Shown objects of the test are gone
    // by then, so the project outlives the documents that work on it.
    void cleanup() { m_pProject.reset(); }

    // Takes one big type through the whole life of an instance: adding it, saving it with its type
    // changed and changed back, and finally giving it a type without these parts.
    void alarmGetsItsPartsAndKeepsThem()
    {
        ZuVideNode *alarmType = base({ 9906, 0 });
        Shown<AddInstanceDocument> add(base(ObjectsFolder));
        add.record(&AddInstanceDocument::instanceAdded, "added");
        add.browse(add.form->typeDefinition, alarmType);
        // The instance and 27 rows would make 28 nodes at most, while 35 are expected below, so
        // parts of parts have to be made too.
        QCOMPARE(add.form->childrenTable->rows().size(), 27);
        // No name was typed, so the document proposes that of the type without its ending:
        // NonExclusiveLimitAlarmType becomes NonExclusiveLimitAlarm. The signal reports the parent
        // first, then the new node, and comes before the document closes with "ok".
        QCOMPARE(add.ok(), u"added Objects NonExclusiveLimitAlarm, ok");
        QCOMPARE(TestProject::takeModified(), QList{ TestProject::own() });

        const QList<ZuVideNode *> made = nodes();
        QCOMPARE(made.size(), 35);
        // The three numbers pin down the order and the numbering: index 0 has 5001, index 30 has
        // 6030 and index 34 has 7004. That fits 1 + 30 + 4 = 35 nodes in three number ranges.
        QCOMPARE(made[0]->nodeId().numeric(), 5001);
        QCOMPARE(made[30]->nodeId().numeric(), 6030);
        QCOMPARE(made[34]->nodeId().numeric(), 7004);
        // A modelling rule tells what a type demands of its instances, so it stays with the
        // declarations and must not be copied to what is made from them.
        QVERIFY(std::ranges::none_of(made, &ZuVideNode::hasModellingRule));
        QVERIFY(base(ObjectsFolder)->reference(made[0]->nodeId(), Organizes, false));

        // A QPointer turns null when its node is destroyed. Comparing plain pointers would not be
        // enough, since a node made anew could get the address of the old one.
        const Guarded guarded(made.cbegin(), made.cend());
        // Choosing a type changes only the form and its table until OK. Going to BaseObjectType
        // and back therefore has to leave the 35 nodes as they are, not delete them and make equal
        // ones.
        Shown<ModifyInstanceDocument> modify(made[0]);
        modify.browse(modify.form->typeDefinition, base(BaseObjectType));
        QCOMPARE(modify.form->childrenTable->rows().size(), 1);
        modify.browse(modify.form->typeDefinition, alarmType);
        QCOMPARE(modify.ok(), u"ok");
        QVERIFY(!guarded.contains(nullptr));
        QCOMPARE(nodes(), made);

        // Now the other type is really saved. The parts of the alarm go and the instance itself
        // stays the same node, so 35 nodes shrink to the first one.
        modify.browse(modify.form->typeDefinition, base(FolderType));
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(nodes(), made.first(1));
        QVERIFY(made[0]->typeDefinitionId() == FolderType);
    }

    // A mandatory placeholder must be filled even if the user does nothing. The new part gets a
    // plain name without the brackets, here MotorIdentifier, and brings its own parts, which is
    // why nine nodes result.
    void mandatoryPlaceholderGetsARow()
    {
        Shown<AddInstanceDocument> add(base(ObjectsFolder));
        add.browse(add.form->typeDefinition, TestProject::node("Robotics/", 16794));
        QCOMPARE(add.form->childrenTable->rows().size(), 2);
        QCOMPARE(add.ok(), u"ok");
        QCOMPARE(childNames(named(u"PowerTrain"_s)), u"MotorIdentifier");
        QCOMPARE(nodes().size(), 9);
    }

    /// Some servers write no rule for what a subtype repeats.
    void mandatoryPartBelongsToTheNewInstanceWithoutARule()
    {
        // PumpType declares Speed as Mandatory, and FastPumpType repeats it below without saying
        // anything about a rule.
        ZuVideNode *pumpType = addType(u"PumpType"_s);
        addChild(pumpType, u"Speed"_s, BaseDataVariableType, Mandatory);
        ZuVideNode *fastPumpType = addType(u"FastPumpType"_s, pumpType->nodeId());
        // The rule argument is left out here. Setting the model parent states outright that this
        // Speed belongs to FastPumpType, which no modelling rule does for it.
        addChild(fastPumpType, u"Speed"_s, BaseDataVariableType)->setModelParent(fastPumpType);
        Shown<AddInstanceDocument> add(base(ObjectsFolder));
        add.browse(add.form->typeDefinition, fastPumpType);
        add.type(add.form->name, u"Pump"_s);
        QCOMPARE(add.ok(), u"ok");
        // Exactly one child is expected: Speed has to be made although the nearest declaration
        // names no rule, and it must not be made twice because two types declare it.
        QCOMPARE(named(u"Pump"_s)->modelChildren().size(), 1);

        // Neither the new Speed nor the one in FastPumpType names a rule, so the Mandatory in the
        // row can only have been found further up, in PumpType.
        Shown<ModifyInstanceDocument> modify(named(u"Pump"_s));
        const ModelNode *speed = modify.form->childrenTable->rows().first();
        QCOMPARE(speed->attributes().modellingRuleId, Mandatory);
    }

    // An edited row is carried over to the next chosen type. What the user entered has to stay,
    // while the modelling rule has to be taken from the new type.
    void editedPartIsAsOptionalAsInTheNextType()
    {
        // Gives the type a Speed of the abstract DataType Number, so that the Int32 entered later
        // is a permitted subtype in each of the types.
        const auto addSpeed = [](ZuVideNode *type, const UaNodeId &rule) {
            addChild(type, u"Speed"_s, BaseDataVariableType, rule)->setDataTypeId(Number);
            return type;
        };
        const ZuVideNode *pump = addSpeed(addType(u"PumpType"_s), Mandatory);
        ZuVideNode *fastPump = addSpeed(addType(u"FastPumpType"_s, pump->nodeId()), Optional);
        // FanType is no relative of the two pump types and shares only the name and kind of the
        // part, so the row has to be matched without a common declaration.
        ZuVideNode *fan = addSpeed(addType(u"FanType"_s), Optional);
        Shown<AddInstanceDocument> add(base(ObjectsFolder));
        add.browse(add.form->typeDefinition, fastPump);
        add.enter(u"Speed"_s, ModelNode::DataTypeColumn, u"Int32"_s);
        // The type changes after the edit but before any OK, so Int32 exists only in the table at
        // this point and would be lost if the rows were simply built anew.
        add.browse(add.form->typeDefinition, fan);
        const ModelNode *speed = add.form->childrenTable->rows().first();
        QCOMPARE(speed->dataType(), u"Int32"_s);
        QCOMPARE(speed->attributes().modellingRuleId, Optional);
    }

    // A browse name consists of a text and a namespace index. The name given by the placeholder
    // lies in the model of the type, but a name that the user chooses belongs to the model of the
    // instance, and both the table and the placeholder dialog must see to that.
    void ownNameOfWhatFillsAPlaceholderIsOfItsOwnModel()
    {
        Instantiator::createInstance(base(ObjectsFolder), TestProject::node("DI/", 1002)->nodeId(),
                                     TestProject::own(), true, Organizes);
        ZuVideNode *parameter = named(u"ParameterIdentifier"_s);
        parameter->setDataTypeId(Double);
        const UaQualifiedName given = parameter->browseName();
        // Without this difference the comparisons below could not tell whether the namespace was
        // kept or replaced.
        QVERIFY(given.namespaceIndex() != TestProject::own());
        Shown<ModifyInstanceDocument> modify(parameter->modelParent());
        // Renaming and then typing the old text again is no change in the end, so the original
        // namespace has to come back as well, not just the text.
        modify.enter(given.name(), ModelNode::NameColumn, u"Speed"_s);
        modify.enter(u"Speed"_s, ModelNode::NameColumn, given.name());
        QCOMPARE(modify.ok(), u"ok");
        QVERIFY(parameter->browseName() == given);
        // This time the new name remains, so the text and the namespace both change: Speed now
        // belongs to the test's own model.
        modify.enter(given.name(), ModelNode::NameColumn, u"Speed"_s);
        QCOMPARE(modify.ok(), u"ok");
        QVERIFY(parameter->browseName() == UaQualifiedName(u"Speed"_s, TestProject::own()));

        // Puts the first name back for the second way of renaming. A new document is opened
        // because the earlier one was filled while the node had another name.
        parameter->setBrowseName(given);
        Shown<ModifyInstanceDocument> again(parameter->modelParent());
        // The handler has to be in place before the click below, because the dialog is filled in
        // and confirmed while that click is still being handled.
        const User::NextDialog<DialogAddPlaceholder> next([](QDialog *dialog) {
            auto *view = User::field<QTreeView>(dialog);
            User::enter(view, User::cell(view, 0), u"Power"_s);
            User::click(dialog, u"OK"_s);
        });
        User::click(&again.document, u"Select Placeholder components"_s);
        QCOMPARE(again.ok(), u"ok");
        QVERIFY(parameter->browseName() == UaQualifiedName(u"Power"_s, TestProject::own()));
    }

    /// Some programs give what fills a placeholder the name of that, with its brackets.
    void copiedNameOfAPlaceholderCanBeChanged()
    {
        // Makes the instance together with its optional parts, so that there is a
        // ParameterIdentifier to work on.
        Instantiator::createInstance(base(ObjectsFolder), TestProject::node("DI/", 1002)->nodeId(),
                                     TestProject::own(), true, Organizes);
        ZuVideNode *parameter = named(u"ParameterIdentifier"_s);
        parameter->setDataTypeId(Double);
        // Copies the whole browse name of the declaration, with brackets and foreign namespace.
        // The part then has the very name that its type declares, yet it only fills a placeholder,
        // so its name must still be open to change.
        parameter->setBrowseName(parameter->instanceDeclarationNode()->browseName());
        Shown<ModifyInstanceDocument> modify(parameter->modelParent());
        modify.enter(parameter->browseName().name(), ModelNode::NameColumn, u"Speed"_s);
        QCOMPARE(modify.ok(), u"ok");
        QVERIFY(parameter->browseName() == UaQualifiedName(u"Speed"_s, TestProject::own()));
    }

    // A part that fills a placeholder can normally be renamed. Here the type also declares
    // something under exactly that name, and a rename would tear the part away from it, so the
    // name cell must be locked.
    void whatTheTypeNamesKeepsItsNameWhereItFillsAPlaceholder()
    {
        ZuVideNode *line = addType(u"LineType"_s);
        ZuVideNode *motor = addChild(line, u"<Motor>"_s, BaseObjectType, OptionalPlaceholder);
        ZuVideNode *instance = addChild(base(ObjectsFolder), u"Line"_s, line->nodeId());
        // Motor1 is linked to the placeholder <Motor>, while the next line gives the type a
        // mandatory Motor1 of its own. The equal name has to count for more than the link.
        addChild(instance, u"Motor1"_s, BaseObjectType)->setInstanceDeclarationNode(motor);
        addChild(line, u"Motor1"_s, BaseObjectType, Mandatory);
        // The second case needs only one declaration: a placeholder whose name has no brackets and
        // is equal to that of the part filling it.
        addChild(instance, u"Motor2"_s, BaseObjectType)
            ->setInstanceDeclarationNode(
                addChild(line, u"Motor2"_s, BaseObjectType, MandatoryPlaceholder));
        Shown<ModifyInstanceDocument> modify(instance);
        for (const QString &name : { u"Motor1"_s, u"Motor2"_s })
            QVERIFY(!(modify.cell(name, ModelNode::NameColumn).flags() & Qt::ItemIsEditable));
    }

    // Choosing a type rebuilds parts of the form. References that the user entered before that are
    // not connected with the type and have to be saved all the same, both for a new instance and
    // for an existing one.
    void enteredReferencesStayWithTheTypeThatIsChosenAfterThem()
    {
        ZuVideNode *first = addChild(base(ObjectsFolder), u"First"_s, BaseObjectType);
        // Writes straight to the table model instead of going through the cells, so the mark that
        // the table was modified has to be set by hand.
        const auto referTo = [](ZuVideNode *target, NodeForm *form) {
            auto *references = static_cast<ReferencesModel *>(form->referencesTable->tableModel());
            references->addReference(Organizes, target);
            references->setModified(true);
        };
        Shown<AddInstanceDocument> add(base(ObjectsFolder));
        add.type(add.form->name, u"Second"_s);
        referTo(first, add.form);
        // The type is chosen after the reference was entered. This order is the point: the other
        // way round nothing could overwrite the entry.
        add.browse(add.form->typeDefinition, base(FolderType));
        QVERIFY(add.form->referencesTable->isModified()); // else OK does not check them
        QCOMPARE(add.ok(), u"ok");
        ZuVideNode *second = named(u"Second"_s);
        QVERIFY(second->reference(first->nodeId(), Organizes, false));

        ZuVideNode *third = addChild(base(ObjectsFolder), u"Third"_s, BaseObjectType);
        // Does the same with a node that exists already. First was the target before and is now
        // the source, so the reference checked here cannot be the one from above.
        Shown<ModifyInstanceDocument> modify(first);
        referTo(third, modify.form);
        modify.browse(modify.form->typeDefinition, base(FolderType));
        QCOMPARE(modify.ok(), u"ok");
        QVERIFY(first->reference(third->nodeId(), Organizes, false));
    }

    // An instance's method carries no modelling rule itself. The form has to follow the link to
    // the declaration and show the rule found there, here Optional.
    void methodShowsTheRuleOfItsDeclaration()
    {
        ZuVideNode *type = addType(u"PumpType"_s);
        ZuVideNode *pump = addChild(base(ObjectsFolder), u"Pump"_s, type->nodeId());
        // The type definition is left empty because a Method has none in OPC UA.
        ZuVideNode *reset = addChild(pump, u"Reset"_s, {});
        reset->setInstanceDeclarationNode(addChild(type, u"Reset"_s, {}, Optional));
        const Shown<ModifyMethodDocument> modify(reset);
        QVERIFY(modify.form->modellingRule->modellingRuleId() == Optional);
    }

    // Combines two kinds of entered work: a row the user added, which no type knows, and an edited
    // row of the first type. Both have to outlive the change to a subtype.
    void whatWasTypedStaysWithTheTypeThatIsChosenAfterIt()
    {
        ZuVideNode *pump = addType(u"PumpType"_s);
        addChild(pump, u"Flow"_s, BaseDataVariableType, Mandatory)->setDataTypeId(Number);
        Shown<AddInstanceDocument> add(base(ObjectsFolder));
        add.addRow(u"Object"_s, u"Note"_s);
        add.browse(add.form->typeDefinition, pump);
        add.enter(u"Flow"_s, ModelNode::DataTypeColumn, u"Float"_s);
        // FastPumpType declares nothing itself and inherits Flow, so the edited row has to be
        // matched to an inherited declaration.
        add.browse(add.form->typeDefinition, addType(u"FastPumpType"_s, pump->nodeId()));
        QCOMPARE(add.cell(u"Flow"_s, ModelNode::DataTypeColumn).data().toString(), u"Float");
        QCOMPARE(add.ok(), u"ok");
        // The instance is still called Pump although FastPumpType was chosen last, so the name
        // proposed for the first type is not replaced. The names come back sorted: Note was
        // entered first but stands after Flow.
        QCOMPARE(childNames(named(u"Pump"_s)), u"Flow Note");
    }

    // Below a variable the document makes another variable, held by HasComponent and not by the
    // Organizes used below a folder. It also asks about an abstract DataType before saving.
    void variableHoldsVariablesAndAbstractTypesAreAskedOnce()
    {
        ZuVideNode *speed = addChild(base(ObjectsFolder), u"Speed"_s, BaseDataVariableType);
        Messages messages;
        Shown<AddInstanceDocument> add(speed);
        QCOMPARE(add.ok(), u""); // no name
        add.type(add.form->name, u"Limit"_s);
        // No answer has been prepared, so the question ends without consent. Saving must then fail
        // and leave the project alone, with Speed as its only node.
        QVERIFY(!add.document.saveDocument());
        QCOMPARE(messages.texts,
                 QStringList{ u"The chosen DataType is abstract (BaseDataType)"_s });
        QCOMPARE(nodes().size(), 1);

        // The second save asks once more and is told to ignore the matter. The count goes from 1
        // to 2, which shows that one save asks a single time.
        messages.answers = { Answer::Ignore };
        QVERIFY(add.document.saveDocument());
        QCOMPARE(messages.texts.size(), 2);
        QCOMPARE(named(u"Limit"_s)->nodeClass(), ZuVideNode::Variable);
        QVERIFY(speed->reference(named(u"Limit"_s)->nodeId(), HasComponent, false));
    }

    // The abstract type is not that of the instance or of a direct child but lies two levels down,
    // at Products/Product. The question has to name the path to it.
    void abstractTypesAreAskedForAtAnyDepth()
    {
        ZuVideNode *product = addType(u"ProductType"_s);
        product->setAbstract(true);
        ZuVideNode *preset = addType(u"PresetType"_s);
        ZuVideNode *products = addChild(preset, u"Products"_s, FolderType, Mandatory);
        addChild(products, u"<Product>"_s, product->nodeId(), MandatoryPlaceholder);
        // Spare has the same abstract type but is Optional and not selected, so it will not be
        // made and must not appear in the question.
        addChild(products, u"Spare"_s, product->nodeId(), Optional);

        Messages messages;
        Shown<AddInstanceDocument> add(base(ObjectsFolder));
        add.browse(add.form->typeDefinition, preset);
        QCOMPARE(add.ok(), u"");
        // The path says Product and not <Product>: it uses the name that the part filling the
        // placeholder is going to get.
        QCOMPARE(
            messages.texts,
            QStringList{ u"Child Products/Product has abstract TypeDefinition (ProductType)"_s });
        messages.answers = { Answer::Ignore };
        QCOMPARE(add.ok(), u"ok");
        QCOMPARE(messages.texts.size(), 2);
        QVERIFY(named(u"Product"_s));
    }

    // Drive takes its parts from two sources, its own type MotorType and the placeholder <Unit>
    // that it fills. Where both declare a part, the narrower type stays, and only if that one is
    // abstract may the user be asked.
    void abstractTypesAreAskedForWhereTheyStay()
    {
        ZuVideNode *label = addType(u"LabelType"_s);
        label->setAbstract(true);
        const ZuVideNode *plate = addType(u"PlateType"_s, label->nodeId());
        const UaNodeId discreteItemType{ 2372, 0 };
        ZuVideNode *rack = addType(u"RackType"_s);
        ZuVideNode *placeholder = addChild(rack, u"<Unit>"_s, BaseObjectType, OptionalPlaceholder);
        // Label is abstract here, but MotorType declares it with PlateType, a concrete subtype of
        // LabelType. PlateType wins, so Label gives no reason to ask.
        addChild(placeholder, u"Label"_s, label->nodeId(), Mandatory);
        // Mode goes the other way round: MotorType has the general BaseDataVariableType, and the
        // abstract DiscreteItemType given here is narrower. It stays, and so Mode is the one part
        // in the question.
        addChild(placeholder, u"Mode"_s, discreteItemType, Mandatory)->setDataTypeId(Number);
        ZuVideNode *motor = addType(u"MotorType"_s);
        addChild(motor, u"Label"_s, plate->nodeId(), Mandatory);
        addChild(motor, u"Mode"_s, BaseDataVariableType, Mandatory);
        ZuVideNode *line = addType(u"LineType"_s);
        ZuVideNode *units = addChild(line, u"Units"_s, rack->nodeId(), Mandatory);
        // The link to the placeholder is what brings the parts of <Unit> into play. Without it,
        // just those of MotorType would count, and none of these is abstract.
        addChild(units, u"Drive"_s, motor->nodeId(), Mandatory)
            ->setInstanceDeclarationNode(placeholder);

        const Messages messages;
        Shown<AddInstanceDocument> add(base(ObjectsFolder));
        add.browse(add.form->typeDefinition, line);
        QCOMPARE(add.ok(), u"");
        QCOMPARE(messages.texts,
                 QStringList{
                     u"Child Units/Drive/Mode has abstract TypeDefinition (DiscreteItemType)"_s });
    }

    // Saving a form that holds what the node already has must do nothing at all: no model is
    // marked as modified and no missing part is filled in. Both happen as soon as one value really
    // differs.
    void onlyAChangeMarksTheModelAndMakesMissingParts()
    {
        ZuVideNode *house = addType(u"HouseType"_s);
        ZuVideNode *vent = addChild(house, u"Vent"_s, BaseObjectType, Mandatory);
        const ZuVideNode *angle = addChild(vent, u"Angle"_s, BaseDataVariableType, Mandatory);
        ZuVideNode *instance = Instantiator::createInstance(base(ObjectsFolder), house->nodeId(),
                                                            TestProject::own(), false, Organizes);
        instance->setDescription({ u"Glass"_s, {} });
        // Removes the Angle that was made for the instance, the only node made from this
        // declaration so far. The instance now lacks a mandatory part two levels down.
        delete angle->similarNodes().first();
        // Taking the list also empties it, so the marks left by the preparation are not mistaken
        // for the work of the document below.
        TestProject::takeModified();

        Shown<ModifyInstanceDocument> modify(instance);
        // Types Foil and then Glass again. The field was edited, but ends with the value of the
        // node, so comparing values and not counting edits has to decide.
        for (const QString &text : { u"Foil"_s, u"Glass"_s })
            modify.type(modify.form->description, text);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(TestProject::takeModified(), QList<quint16>());
        QVERIFY(angle->similarNodes().isEmpty());

        // Now the description differs. The model is marked, and the same save also makes the
        // missing Angle again.
        modify.type(modify.form->description, u"Foil"_s);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(TestProject::takeModified(), QList{ TestProject::own() });
        QCOMPARE(angle->similarNodes().size(), 1);
    }

    // The document is opened for one parent, but the parent in the form at the time of OK is
    // decisive. If that node no longer exists, there is no place for the new one.
    void newNodeGoesBelowTheChosenParentOrNowhere()
    {
        ZuVideNode *first = addChild(base(ObjectsFolder), u"First"_s, FolderType);
        ZuVideNode *second = addChild(base(ObjectsFolder), u"Second"_s, FolderType);
        Shown<AddInstanceDocument> moved(first);
        moved.record(&AddInstanceDocument::instanceAdded, "added");
        moved.type(moved.form->name, u"Pump"_s);
        moved.browse(moved.form->parentNode, second);
        QCOMPARE(moved.ok(), u"added Second Pump, ok");
        QCOMPARE(childNames(second), u"Pump");

        Shown<AddInstanceDocument> orphan(first);
        orphan.type(orphan.form->name, u"Valve"_s);
        // The parent is deleted while the document is open. OK then gives up with "cancel" and
        // must not put Valve anywhere else.
        delete first;
        QCOMPARE(orphan.ok(), u"cancel");
        QVERIFY(!named(u"Valve"_s));
    }

    // Two parts filling one placeholder cannot share a name, so the dialog's result has to be made
    // unique. Once given, the names belong to the instance and do not follow a later rename of the
    // placeholder.
    void instancesOfAPlaceholderKeepTheirNames()
    {
        ZuVideNode *type = addType(u"LineType"_s);
        ZuVideNode *placeholder = addChild(type, u"<Motor>"_s, BaseObjectType, OptionalPlaceholder);
        Shown<AddInstanceDocument> add(base(ObjectsFolder));
        // The button depends on the chosen type. Before a type with a placeholder is chosen there
        // is nothing to select, so it has to be hidden.
        QVERIFY(!add.form->placeholderButton->isVisible());
        add.browse(add.form->typeDefinition, type);
        // Motor1 is entered twice. One of them keeps the name and the other becomes Motor1_2,
        // while Motor2 is a name that the dialog supplied itself, since nobody types it.
        const User::NextDialog<DialogAddPlaceholder> next([](QDialog *dialog) {
            auto *view = User::field<QTreeView>(dialog);
            User::enter(view, User::cell(view, 0), u"Motor1"_s);
            User::click(view, User::cell(view, 0, 2));
            User::enter(view, User::cell(view, 2), u"Motor1"_s);
            User::click(dialog, u"OK"_s);
        });
        User::click(&add.document, u"Select Placeholder components"_s);
        QCOMPARE(add.ok(), u"ok");
        QCOMPARE(childNames(named(u"Line"_s)), u"Motor1 Motor1_2 Motor2");

        // Renames the placeholder through the document of the type. The declaration changes to
        // <Drive>, but the three parts made from it keep the names they were given.
        Shown<ModifyNodeDocument> modify(type);
        modify.enter(u"<Motor>"_s, ModelNode::NameColumn, u"<Drive>"_s);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(placeholder->browseName().name(), u"<Drive>");
        QCOMPARE(childNames(named(u"Line"_s)), u"Motor1 Motor1_2 Motor2");
    }

    // Level is linked to the placeholder <Tag>. Full is not linked and is a Boolean, so it must be
    // left as a node of the user and not be drawn into the placeholder when the table is saved.
    void whatDoesNotFitAPlaceholderIsTheUsersOwn()
    {
        ZuVideNode *pumpType = addType(u"PumpType"_s);
        ZuVideNode *tag = addChild(pumpType, u"<Tag>"_s, BaseDataVariableType, OptionalPlaceholder);
        ZuVideNode *pump = addChild(base(ObjectsFolder), u"Pump"_s, pumpType->nodeId());
        addChild(pump, u"Level"_s, BaseDataVariableType)->setInstanceDeclarationNode(tag);
        addChild(pump, u"Full"_s, BaseDataVariableType)->setDataTypeId(Boolean);
        Shown<ModifyInstanceDocument> modify(pump);
        // Renaming the unlinked node is a plain rename: Full becomes Empty, no further node is
        // made, and Level stays as it was.
        modify.enter(u"Full"_s, ModelNode::NameColumn, u"Empty"_s);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(childNames(pump), u"Empty Level");
    }

    // The placeholder is mandatory, so something has to fill it. Once Tag is removed, the user's
    // own list has to be accepted for that, or a new Tag would be made beside it.
    void ownListFillsAPlaceholderForAnyValue()
    {
        ZuVideNode *pumpType = addType(u"PumpType"_s);
        ZuVideNode *tag
            = addChild(pumpType, u"<Tag>"_s, BaseDataVariableType, MandatoryPlaceholder);
        tag->setDataTypeId(BaseDataType);
        // In OPC UA a ValueRank of -1 means a scalar and 1 an array with one dimension. The ranks
        // of <Tag> and Curve differ, but a placeholder of BaseDataType takes any value, so a list
        // fits too.
        tag->setValueRank(-1);
        ZuVideNode *pump = addChild(base(ObjectsFolder), u"Pump"_s, pumpType->nodeId());
        addChild(pump, u"Tag"_s, BaseDataVariableType)->setInstanceDeclarationNode(tag);
        addChild(pump, u"Curve"_s, BaseDataVariableType)->setValueRank(1);
        Shown<ModifyInstanceDocument> modify(pump);
        modify.enter(u"Curve"_s, ModelNode::NameColumn, u"Ramp"_s);
        modify.removeRow(u"Tag"_s);
        QCOMPARE(modify.ok(), u"ok");
        // One name only: Tag was not made again, so Curve, now called Ramp, counts as what fills
        // the mandatory placeholder.
        QCOMPARE(childNames(pump), u"Ramp");
    }

    // Both line types have a <Motor>, the first for any Number and the second for Int32 only.
    // After the change, the part has to be tied to the placeholder of the new type.
    void nextTypeBoundsWhatFillsItsPlaceholder()
    {
        // Returns the placeholder and not the type, because the placeholder is needed for the
        // link. Callers reach the type through modelParent().
        const auto addLineType = [](const QString &name, const UaNodeId &dataType) {
            ZuVideNode *type = addType(name);
            ZuVideNode *motor
                = addChild(type, u"<Motor>"_s, BaseDataVariableType, OptionalPlaceholder);
            motor->setDataTypeId(dataType);
            return motor;
        };
        ZuVideNode *motor = addLineType(u"LineType"_s, Number);
        ZuVideNode *line = addChild(base(ObjectsFolder), u"Line"_s, motor->modelParent()->nodeId());
        addChild(line, u"Motor1"_s, BaseDataVariableType)->setInstanceDeclarationNode(motor);
        Shown<ModifyInstanceDocument> modify(line);
        modify.browse(modify.form->typeDefinition,
                      addLineType(u"CountingLineType"_s, Int32)->modelParent());
        // The row has the rule of a placeholder, so Motor1 still counts as filling one and was not
        // turned into a row of the user's own.
        const ModelNode *row = modify.form->childrenTable->rows().first();
        QCOMPARE(row->attributes().modellingRuleId, OptionalPlaceholder);
    }

    // Goes from a type with the placeholder over one without it to another that has it again. What
    // was entered for the placeholder has to wait meanwhile and come back with its edits.
    void whatFillsAPlaceholderStaysWithTheNextTypeThatHasIt()
    {
        ZuVideNode *line = addType(u"LineType"_s);
        addChild(line, u"<Motor>"_s, BaseDataVariableType, OptionalPlaceholder)
            ->setDataTypeId(Number);
        ZuVideNode *fastLine = addType(u"FastLineType"_s, line->nodeId());
        // Runs the same steps for adding and for modifying; the auto parameter takes both kinds of
        // Shown. At the end the named part must exist with the DataType Float that was entered
        // before the types changed.
        const auto fill = [](auto &shown, const QString &name, ZuVideNode *nextType) {
            const User::NextDialog<DialogAddPlaceholder> next([&name](QDialog *dialog) {
                auto *view = User::field<QTreeView>(dialog);
                // Enters the name in the last row. In the second run Motor1 is listed already, and
                // writing to row 0 would rename it instead of adding Motor2.
                User::enter(view, User::cell(view, view->model()->rowCount(view->rootIndex()) - 1),
                            name);
                User::click(dialog, u"OK"_s);
            });
            User::click(&shown.document, u"Select Placeholder components"_s);
            shown.enter(name, ModelNode::DataTypeColumn, u"Float"_s);
            shown.browse(shown.form->typeDefinition, base(FolderType));
            // FolderType does not know the placeholder, so what fills it leaves the table. In the
            // second run there are Motor1 and Motor2 at this point, and a single row cannot hold
            // both.
            QCOMPARE(shown.form->childrenTable->rows().size(), 1);
            shown.browse(shown.form->typeDefinition, nextType);
            QCOMPARE(shown.ok(), u"ok");
            QCOMPARE(named(name)->dataTypeId(), Float);
        };
        Shown<AddInstanceDocument> add(base(ObjectsFolder));
        add.browse(add.form->typeDefinition, line);
        add.type(add.form->name, u"Line1"_s);
        fill(add, u"Motor1"_s, fastLine);
        Shown<ModifyInstanceDocument> modify(named(u"Line1"_s));
        // Here the type goes back from FastLineType to LineType, where the placeholder is
        // declared, while the first run went down to the subtype that inherits it.
        fill(modify, u"Motor2"_s, line);
        QCOMPARE(childNames(named(u"Line1"_s)), u"Motor1 Motor2");
    }

    // A subtype can replace a placeholder by one of its own. What filled the old one has to fill
    // the new one too, or the instance would get a second, needless part.
    void whatFillsAPlaceholderFillsWhatOverridesThat()
    {
        ZuVideNode *turbine = addType(u"TurbineType"_s);
        ZuVideNode *blade = addChild(turbine, u"<Blade>"_s, BaseObjectType, MandatoryPlaceholder);
        ZuVideNode *next = addType(u"NextTurbineType"_s, turbine->nodeId());
        addChild(next, u"<Blade>"_s, FolderType, MandatoryPlaceholder)->setOverridedNode(blade);
        ZuVideNode *instance = Instantiator::createInstance(base(ObjectsFolder), turbine->nodeId(),
                                                            TestProject::own(), false, Organizes);
        // The part gets a name unlike the one derived from the placeholder, so a blade that was
        // wrongly made in addition would show up as Blade beside Blade1.
        named(u"Blade"_s)->setBrowseName({ u"Blade1"_s, TestProject::own() });
        Shown<ModifyInstanceDocument> modify(instance);
        modify.browse(modify.form->typeDefinition, next);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(childNames(instance), u"Blade1");

        ZuVideNode *farm = addType(u"FarmType"_s);
        ZuVideNode *main = addChild(farm, u"Main"_s, turbine->nodeId(), Mandatory);
        // The same question one level deeper: Left stands in a declaration inside FarmType and is
        // tied to <Blade> of TurbineType, so the part Main inherits this link only through the
        // farm.
        addChild(main, u"Left"_s, BaseObjectType, MandatoryPlaceholder)
            ->setInstanceDeclarationNode(blade);
        ZuVideNode *part = Instantiator::createInstance(base(ObjectsFolder), farm->nodeId(),
                                                        TestProject::own(), false, Organizes)
                               ->modelChildren()
                               .first();
        Shown<ModifyInstanceDocument> modifyPart(part);
        modifyPart.browse(modifyPart.form->typeDefinition, next);
        QCOMPARE(modifyPart.ok(), u"ok");
        QCOMPARE(childNames(part), u"Left");

        // Deletes Left and then goes back to TurbineType. The mandatory placeholder is empty now,
        // so a new part with the derived name Blade has to be made.
        Reported<NodeEdit>().deleteBaseNode(part->modelChildren().first());
        Shown<ModifyInstanceDocument> modifyBack(part);
        modifyBack.browse(modifyBack.form->typeDefinition, turbine);
        QCOMPARE(modifyBack.ok(), u"ok");
        QCOMPARE(childNames(part), u"Blade"); // what was there no more fills nothing
    }

    // A part can get placeholders from two places. Lines is a plain folder, and its <Line> comes
    // from the declaration in PlantType; Main is declared without any, and its <Motor> comes from
    // its type LineType.
    void partsOfferThePlaceholdersOfDeclarationAndType()
    {
        ZuVideNode *line = addType(u"LineType"_s);
        addChild(line, u"<Motor>"_s, BaseObjectType, OptionalPlaceholder);
        ZuVideNode *plant = addType(u"PlantType"_s);
        ZuVideNode *lines = addChild(plant, u"Lines"_s, FolderType, Mandatory);
        addChild(lines, u"<Line>"_s, line->nodeId(), OptionalPlaceholder);
        addChild(plant, u"Main"_s, line->nodeId(), Mandatory);
        const ZuVideNode *instance = Instantiator::createInstance(
            base(ObjectsFolder), plant->nodeId(), TestProject::own(), false, Organizes);
        for (ZuVideNode *part : instance->modelChildren()) {
            Shown<ModifyInstanceDocument> modify(part);
            const User::NextDialog<DialogAddPlaceholder> next([](QDialog *dialog) {
                auto *view = User::field<QTreeView>(dialog);
                User::enter(view, User::cell(view, 0), u"One"_s);
                User::click(dialog, u"OK"_s);
            });
            User::click(&modify.document, u"Select Placeholder components"_s);
            // If no dialog opened, the handler would never run. Checking this first tells a
            // missing offer apart from a name that was not saved.
            QVERIFY(next.came());
            QCOMPARE(modify.ok(), u"ok");
            QCOMPARE(childNames(part), u"One");
        }
    }

    // A copy has to be complete and independent: references inside it lead to the copied nodes and
    // not back to the original, and its parts are tied to the declarations that fit its new place.
    void copyOfAnInstanceStandsOnItsOwn()
    {
        ZuVideNode *motor = addType(u"MotorType"_s);
        ZuVideNode *declared = addChild(motor, u"Power"_s, BaseDataVariableType, Mandatory);
        ZuVideNode *type = addType(u"PlantType"_s);
        ZuVideNode *drive = addChild(type, u"Drive"_s, motor->nodeId(), Mandatory);
        Instantiator::createComponents(drive, motor->nodeId(), true, false);
        ZuVideNode *folder = addChild(base(ObjectsFolder), u"Plants"_s, FolderType);
        ZuVideNode *plant = Instantiator::createInstance(folder, type->nodeId(), TestProject::own(),
                                                         false, Organizes);
        // Sets a known name, so that the copy's name, Plant2, can be predicted. The display name
        // is kept in step with it.
        plant->setBrowseName({ u"Plant"_s, TestProject::own() });
        plant->setDisplayName({ u"Plant"_s, {} });
        ZuVideNode *power = plant->modelChildren().first()->modelChildren().first();
        // Adds a reference between two nodes that are both copied. In the copy it has to lead from
        // the copied Drive to the copied Power.
        plant->modelChildren().first()->addReference(power, HasEventSource);
        // The history configuration is something the user added and no type declares, so it can
        // reach the copy only if the nodes themselves are copied, not if the type is instantiated
        // again.
        Shown<AddHistoryDocument> history(power);
        history.type(history.form->name, u"History"_s);
        QCOMPARE(history.ok(), u"ok");

        Shown<ModifyInstanceDocument> ofFolder(folder);
        // Copying a row in the table of the folder copies the whole tree below it once OK is
        // pressed.
        User::click(ofFolder.form->childrenTable, ofFolder.cell(u"Plant"_s, ModelNode::CopyColumn));
        QCOMPARE(ofFolder.ok(), u"ok");
        const ZuVideNode *copiedDrive = named(u"Plant2"_s)->modelChildren().first();
        // The copied Drive is still the Drive that PlantType declares, because the copied plant
        // has the same type and the same inner path.
        QCOMPARE(copiedDrive->instanceDeclarationNode(), drive);
        const ZuVideNode *copiedPower = copiedDrive->modelChildren().first();
        QVERIFY(copiedDrive->reference(copiedPower->nodeId(), HasEventSource, false));
        QVERIFY(!copiedDrive->reference(power->nodeId(), HasEventSource, false));
        QCOMPARE(childNames(copiedPower), u"HA Configuration");
        QVERIFY(copiedPower->modelChildren().first() != power->modelChildren().first());

        Shown<ModifyInstanceDocument> ofPlant(plant);
        // Now a part is copied inside its plant. PlantType declares no Drive2, so the Power below
        // it must be tied to the declaration in MotorType instead.
        User::click(ofPlant.form->childrenTable, ofPlant.cell(u"Drive"_s, ModelNode::CopyColumn));
        QCOMPARE(ofPlant.ok(), u"ok");
        QCOMPARE(named(u"Drive2"_s)->modelChildren().first()->instanceDeclarationNode(), declared);
    }

    // Puts several kinds of change into one save: removing, renaming, adding, clearing a name, and
    // removing a node that another parent holds as well.
    void childrenOfAnInstanceComeAndGo()
    {
        ZuVideNode *plant = addChild(base(ObjectsFolder), u"Plant"_s, BaseObjectType);
        addChild(addChild(plant, u"Removed"_s, BaseObjectType), u"Below"_s, BaseObjectType);
        addChild(plant, u"Cleared"_s, BaseObjectType);
        addChild(plant, u"Old"_s, BaseObjectType);
        ZuVideNode *drawn = addChild(plant, u"Drawn"_s, BaseObjectType); // it stands elsewhere
        base(ObjectsFolder)->addReference(drawn, Organizes);
        Shown<ModifyInstanceDocument> modify(plant);
        modify.record(&ModifyInstanceDocument::instanceModified, "modified");
        modify.removeRow(u"Removed"_s);
        // Drawn also hangs below the Objects folder. Taking it out of the plant may cut only the
        // plant's reference and must not delete the node.
        modify.removeRow(u"Drawn"_s);
        modify.enter(u"Old"_s, ModelNode::NameColumn, u"Renamed"_s);
        modify.addRow(u"Object"_s, u"New"_s);
        // Emptying the name of a row counts as removing it.
        modify.enter(u"Cleared"_s, ModelNode::NameColumn, {});
        QCOMPARE(modify.ok(), u"modified Plant, ok");
        QCOMPARE(childNames(plant), u"New Renamed");
        // The four that remain are Plant, New, Renamed and Drawn. Below is gone together with
        // Removed, which held it.
        QCOMPARE(nodes().size(), 4);
        QVERIFY(base(ObjectsFolder)->reference(drawn->nodeId(), Organizes, false));
    }

    // The class of a node cannot be changed in place, so the child is replaced by a new node. The
    // user is asked only if something below it would be lost.
    void childIsMadeAnewAfterAQuestion()
    {
        ZuVideNode *plant = addChild(base(ObjectsFolder), u"Plant"_s, BaseObjectType);
        addChild(plant, u"Empty"_s, BaseObjectType);
        ZuVideNode *motor = addChild(plant, u"Motor"_s, BaseObjectType);
        addChild(motor, u"Speed"_s, BaseDataVariableType, Mandatory)->setValue(UaValue(5.0));
        Messages messages;
        Shown<ModifyInstanceDocument> modify(plant);
        // Empty has no children, so nothing is lost and no question may appear.
        modify.enter(u"Empty"_s, ModelNode::NodeClassColumn, u"Method"_s);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(messages.titles, QStringList());
        // Motor holds Speed with a value. Without a prepared answer the save is refused and Speed
        // has to be still there; the choice in the row remains, so the next OK can simply ask
        // again.
        modify.enter(u"Motor"_s, ModelNode::NodeClassColumn, u"Method"_s);
        QCOMPARE(modify.ok(), u"");
        QVERIFY(named(u"Speed"_s));
        messages.answers = { Answer::Yes };
        QCOMPARE(modify.ok(), u"ok");
        QVERIFY(!named(u"Speed"_s));
        QCOMPARE(named(u"Motor"_s)->nodeClass(), ZuVideNode::Method);
    }

    /// In the form and in the table of the folder. The new type has the part, but of another type.
    void anotherTypeAsksBeforeEnteredWorkGoes()
    {
        // Builds a unit type with one variable and a machine type with a part Unit of it. Mill and
        // Press thus both have a Unit, but the one holds Grain and the other Force.
        const auto addMachineType = [](const QString &name, const QString &value) {
            ZuVideNode *unit = addType(name + u"UnitType"_s);
            addChild(unit, value, BaseDataVariableType, Mandatory);
            ZuVideNode *machine = addType(name + u"Type"_s);
            Instantiator::createComponents(addChild(machine, u"Unit"_s, unit->nodeId(), Mandatory),
                                           unit->nodeId(), true, false);
            return machine;
        };
        const ZuVideNode *mill = addMachineType(u"Mill"_s, u"Grain"_s);
        ZuVideNode *press = addMachineType(u"Press"_s, u"Force"_s);
        ZuVideNode *folder = addChild(base(ObjectsFolder), u"Machines"_s, FolderType);
        ZuVideNode *machine = Instantiator::createInstance(folder, mill->nodeId(),
                                                           TestProject::own(), false, Organizes);
        // The value set here is the work that a change of type would destroy. The QPointer tells
        // afterwards whether the node was kept or deleted.
        const QPointer grain = machine->modelChildren().first()->modelChildren().first();
        grain->setValue(UaValue(5.0));

        Messages messages;
        Shown<ModifyInstanceDocument> form(machine);
        form.browse(form.form->typeDefinition, press);
        QCOMPARE(form.ok(), u"");
        // The folder's table can change the type of the machine as well, and it must ask just as
        // the form does. Two refused saves give two questions, and Grain is untouched.
        Shown<ModifyInstanceDocument> table(folder);
        table.enter(machine->browseName().name(), ModelNode::TypeDefinitionColumn, u"PressType"_s);
        QCOMPARE(table.ok(), u"");
        QCOMPARE(messages.titles.size(), 2);
        QVERIFY(grain);

        // With consent, Unit is fitted to the new type: Grain goes and Force takes its place.
        messages.answers = { Answer::Yes };
        QCOMPARE(form.ok(), u"ok");
        QVERIFY(!grain);
        QCOMPARE(childNames(machine->modelChildren().first()), u"Force");
    }

    // Choosing BaseObjectType takes Speed out of the table, but the user adds a variable of the
    // same name before OK. The existing node has to be used for it, so its value stays and there
    // is nothing to ask.
    void partThatIsTypedAgainForAnotherTypeStays()
    {
        ZuVideNode *pumpType = addType(u"PumpType"_s);
        addChild(pumpType, u"Speed"_s, BaseDataVariableType, Mandatory);
        ZuVideNode *pump = Instantiator::createInstance(base(ObjectsFolder), pumpType->nodeId(),
                                                        TestProject::own(), false, Organizes);
        const QPointer speed = pump->modelChildren().first();
        speed->setValue(UaValue(5.0));
        Messages messages;
        Shown<ModifyInstanceDocument> modify(pump);
        modify.browse(modify.form->typeDefinition, base(BaseObjectType));
        modify.addRow(u"Variable"_s, u"Speed"_s);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(messages.titles, QStringList());
        QVERIFY(speed);
        QCOMPARE(speed->value(), UaValue(5.0));
    }

    // BarnType declares Part only as a BaseObjectType, which alone would cost it the Speed of the
    // pump. The user gives Part its old PumpType back before OK, so the final state has to be
    // compared and nothing deleted on the way.
    void partKeepsItsTypeWhenItsHolderGetsAnother()
    {
        ZuVideNode *pump = addType(u"PumpType"_s);
        addChild(pump, u"Speed"_s, BaseDataVariableType, Mandatory);
        ZuVideNode *hall = addType(u"HallType"_s);
        Instantiator::createComponents(addChild(hall, u"Part"_s, pump->nodeId(), Mandatory),
                                       pump->nodeId(), true, false);
        ZuVideNode *barn = addType(u"BarnType"_s);
        addChild(barn, u"Part"_s, BaseObjectType, Mandatory);
        ZuVideNode *instance = Instantiator::createInstance(base(ObjectsFolder), hall->nodeId(),
                                                            TestProject::own(), false, Organizes);
        const QPointer speed = instance->modelChildren().first()->modelChildren().first();
        speed->setValue(UaValue(5.0));
        Messages messages;
        Shown<ModifyInstanceDocument> modify(instance);
        modify.browse(modify.form->typeDefinition, barn);
        modify.enter(u"Part"_s, ModelNode::TypeDefinitionColumn, u"PumpType"_s);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(messages.titles, QStringList()); // nothing goes
        QVERIFY(speed);
    }

    // The holder and its part change their types in the same save. The type entered in the row,
    // ValveType, has to win over both the old PumpType and the BaseObjectType that BarnType
    // declares.
    void partGetsAnotherTypeWithItsHolder()
    {
        ZuVideNode *pump = addType(u"PumpType"_s);
        ZuVideNode *valve = addType(u"ValveType"_s);
        ZuVideNode *hall = addType(u"HallType"_s);
        ZuVideNode *barn = addType(u"BarnType"_s);
        addChild(hall, u"Part"_s, pump->nodeId(), Mandatory);
        addChild(barn, u"Part"_s, BaseObjectType, Mandatory);
        ZuVideNode *instance = Instantiator::createInstance(base(ObjectsFolder), hall->nodeId(),
                                                            TestProject::own(), false, Organizes);
        Shown<ModifyInstanceDocument> modify(instance);
        modify.browse(modify.form->typeDefinition, barn);
        modify.enter(u"Part"_s, ModelNode::TypeDefinitionColumn, u"ValveType"_s);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(instance->modelChildren().first()->typeDefinitionId(), valve->nodeId());
    }

    // Rows that the user removed must not come back just because the next type offers them. The
    // exception is a part that the new type demands.
    void removedPartsStayAwayWithAnotherType()
    {
        ZuVideNode *pump = addType(u"PumpType"_s);
        addChild(pump, u"Note"_s, BaseDataVariableType, Optional);
        ZuVideNode *valve = addType(u"ValveType"_s);
        addChild(valve, u"Note"_s, BaseDataVariableType, Optional);
        addChild(valve, u"Speed"_s, BaseDataVariableType, Mandatory);
        ZuVideNode *instance = Instantiator::createInstance(base(ObjectsFolder), pump->nodeId(),
                                                            TestProject::own(), true, Organizes);
        addChild(instance, u"Own"_s, BaseDataVariableType);
        // Speed belongs to no declaration of PumpType, but ValveType has a mandatory part of this
        // name.
        ZuVideNode *speed = addChild(instance, u"Speed"_s, BaseDataVariableType);
        Shown<ModifyInstanceDocument> modify(instance);
        for (const QString &name : { u"Note"_s, u"Own"_s, u"Speed"_s })
            modify.removeRow(name);
        // Passing through a type without Note makes sure that the removal is remembered and not
        // merely read from the rows of the previous type.
        modify.browse(modify.form->typeDefinition, base(BaseObjectType)); // it has no Note
        modify.browse(modify.form->typeDefinition, valve);
        QCOMPARE(modify.ok(), u"ok");
        // Note stays away, as it is Optional in ValveType, and Own is gone. Speed is the same node
        // as before, not a new one of that name.
        QCOMPARE(instance->modelChildren(), Guarded{ speed }); // the new type needs it
    }

    // Both types declare a Speed, but in different namespaces, so these are two different parts in
    // spite of the equal text. The old one has to go and the new one has to be made from the new
    // declaration.
    void partOfAnotherModelsTypeIsNoneTypedAgain()
    {
        ZuVideNode *own = addType(u"OwnPumpType"_s);
        addChild(own, u"Speed"_s, BaseDataVariableType, Mandatory)
            ->setBrowseName({ u"Speed"_s, TestProject::own(2) });
        ZuVideNode *pump = Instantiator::createInstance(base(ObjectsFolder), own->nodeId(),
                                                        TestProject::own(2), false, Organizes);
        ZuVideNode *type = addType(u"PumpType"_s);
        const ZuVideNode *speed = addChild(type, u"Speed"_s, BaseDataVariableType, Mandatory);
        Shown<ModifyInstanceDocument> modify(pump);
        modify.browse(modify.form->typeDefinition, type);
        QCOMPARE(modify.ok(), u"ok");
        const QList<QPointer<ZuVideNode>> parts = pump->modelChildren();
        // One part alone is expected. Two would mean that the old Speed was left over, and a wrong
        // declaration that it was taken for the new one.
        QCOMPARE(parts.size(), 1);
        QCOMPARE(parts.first()->instanceDeclarationNode(), speed);
    }

    // A history configuration makes its variable's history readable, which shows in the access
    // level. In OPC UA the bit with the value 4 stands for reading history, 1 for reading and 2
    // for writing the current value.
    void historyConfigurationIsAddedAndMoved()
    {
        ZuVideNode *speed = addChild(base(ObjectsFolder), u"Speed"_s, BaseDataVariableType);
        ZuVideNode *level = addChild(base(ObjectsFolder), u"Level"_s, BaseDataVariableType);
        speed->setAccessLevel(1);
        level->setAccessLevel(3);
        Shown<AddHistoryDocument> add(speed);
        add.record(&AddHistoryDocument::nodeAdded, "added");
        add.type(add.form->name, u"History"_s);
        QCOMPARE(add.ok(), u"added Speed HA Configuration, ok");
        // Reading was allowed, so 1 becomes 1 + 4 = 5.
        QCOMPARE(speed->accessLevel(), 5);
        const QList<ZuVideNode *> made = nodes();
        QCOMPARE(made.size(), 2 + 7);
        // The typed text History is not the browse name. The first configuration of a variable
        // gets the fixed name HA Configuration, with namespace 0.
        ZuVideNode *configuration = named(u"HA Configuration"_s);
        QCOMPARE(configuration->browseName().namespaceIndex(), 0);
        QCOMPARE(childNames(configuration), u"AggregateConfiguration Stepped");
        // Speed has a configuration now, so the fixed name is taken, and a further configuration
        // has to allow another one.
        QVERIFY(Shown<AddHistoryDocument>(speed).form->browseName->isEnabled());

        const Guarded guarded(made.cbegin(), made.cend());
        Shown<ModifyHistoryDocument> modify(configuration);
        // The handler does nothing, so no optional component is chosen. The following OK must
        // neither remove nor replace any of the nine nodes.
        const User::NextDialog<DialogAddOptional> cancelled([](QDialog *) {});
        User::click(&modify.document, u"Select optional components"_s);
        QVERIFY(cancelled.came());
        QCOMPARE(modify.ok(), u"ok");
        QVERIFY(!guarded.contains(nullptr));
        QCOMPARE(nodes(), made);

        // Moves the configuration to another variable. The history bit moves along: Speed falls
        // from 5 to 1, and Level rises from 3 to 7 and keeps its write bit.
        modify.browse(modify.form->parentNode, level);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(configuration->modelParent(), level);
        QVERIFY(level->reference(configuration->nodeId(), HasHistoricalConfiguration, false));
        QCOMPARE(childNames(speed), u"");
        QCOMPARE(speed->accessLevel(), 1);
        QCOMPARE(level->accessLevel(), 7);
    }

    // A variable type can fix the ValueRank. The field then shows that rank and is locked, and it
    // has to be released when a type without such a limit is chosen.
    void valueRankFollowsTheVariableType()
    {
        Shown<AddInstanceDocument> add(base(ObjectsFolder));
        // The class has to be Variable before a variable type is chosen, since the form opens for
        // a folder and has to offer types of the right kind.
        User::choose(User::field<QComboBox>(add.form->nodeClass), u"Variable"_s);
        add.browse(add.form->typeDefinition, base({ 12029, 0 })); // YArrayItemType
        QCOMPARE(add.form->valueRank->valueRank(), 1);
        QVERIFY(!add.form->valueRank->isEnabled());
        add.browse(add.form->typeDefinition, base(BaseDataVariableType));
        QVERIFY(add.form->valueRank->isEnabled());
    }

    // A variable has to satisfy its type and its declaration at once. Level is declared with
    // Double, so LabelType, which demands String, cannot be applied to it, neither in its own form
    // nor in the table of the tank.
    void variableKeepsToItsTypeAndDeclaration()
    {
        ZuVideNode *label = addType(u"LabelType"_s, BaseDataVariableType);
        label->setDataTypeId(String);
        ZuVideNode *type = addType(u"TankType"_s);
        addChild(type, u"Level"_s, BaseDataVariableType, Mandatory);
        ZuVideNode *tank = Instantiator::createInstance(base(ObjectsFolder), type->nodeId(),
                                                        TestProject::own(), false, Organizes);
        ZuVideNode *level = tank->modelChildren().first();
        level->setValue(UaValue(2.5));
        Messages messages;

        Shown<ModifyInstanceDocument> part(level);
        part.browse(part.form->typeDefinition, label);
        QCOMPARE(part.ok(), u"");
        // The refused form still shows Double: the DataType is not silently changed to suit the
        // chosen type, which would leave the value 2.5 without a fitting DataType.
        QVERIFY(part.form->dataType->nodeId() == Double);
        Shown<ModifyInstanceDocument> whole(tank);
        whole.enter(u"Level"_s, ModelNode::TypeDefinitionColumn, u"LabelType"_s);
        QCOMPARE(whole.ok(), u"");
        QCOMPARE(messages.texts,
                 QStringList(2,
                             u"Level needs the DataType String or a subtype of it, because "
                             "LabelType has that."_s));
        // Takes the wrong type back, so that the remaining refusal is due to the new row Name
        // alone.
        whole.enter(u"Level"_s, ModelNode::TypeDefinitionColumn, u"BaseDataVariableType"_s);
        whole.addRow(u"Variable"_s, u"Name"_s);
        whole.enter(u"Name"_s, ModelNode::TypeDefinitionColumn, u"LabelType"_s);
        // Name has no declaration, but its LabelType demands String, so Double is refused here
        // too. Once String is entered, everything can be saved.
        whole.enter(u"Name"_s, ModelNode::DataTypeColumn, u"Double"_s);
        QCOMPARE(whole.ok(), u"");
        whole.enter(u"Name"_s, ModelNode::DataTypeColumn, u"String"_s);
        QCOMPARE(whole.ok(), u"ok");
        QVERIFY(named(u"Name"_s)->dataTypeId() == String);
        QCOMPARE(level->value(), UaValue(2.5));
    }

    /// Also what the declarations of the whole know nothing of.
    void partsFollowTheNarrowerTypeOfTheirHolder()
    {
        // TankType declares its parts with general types, and the instance's parts then get
        // narrower ones. Their own parts have to follow, even where TankType has no counterpart
        // for what the narrower type adds.
        const UaNodeId alarmType(2915, 0);
        const UaNodeId levelAlarmType(9482, 0);
        const UaNodeId hasTrueSubState(9004, 0);
        const UaNodeId stateMachineType(2299, 0);
        ZuVideNode *type = addType(u"TankType"_s);
        Instantiator::createComponents(addChild(type, u"Machine"_s, stateMachineType, Mandatory),
                                       stateMachineType, true, true);
        Instantiator::createComponents(
            addChild(type, u"<Alarm>"_s, alarmType, MandatoryPlaceholder), alarmType, true, true);
        ZuVideNode *tank = Instantiator::createInstance(base(ObjectsFolder), type->nodeId(),
                                                        TestProject::own(), false, Organizes);
        const auto change = [](ZuVideNode *part, const UaNodeId &typeId) {
            Shown<ModifyInstanceDocument> modify(part);
            modify.browse(modify.form->typeDefinition, base(typeId));
            return modify.ok();
        };
        // The model defaults to 0 because the inner parts come from the OPC UA base model. Machine
        // and Alarm are declared by the test, so their paths need its own namespace.
        const auto partOf = [](ZuVideNode *holder, const QString &name, quint16 model = 0) {
            return Instantiator::nodeWithPath(holder, { { name, model } });
        };

        // CurrentState exists already as a part of the general state machine. It has to be given
        // the narrower variable type that ProgramStateMachineType demands of it.
        ZuVideNode *machine = partOf(tank, u"Machine"_s, TestProject::own());
        QCOMPARE(change(machine, { 2391, 0 }), u"ok"); // a ProgramStateMachineType
        const ZuVideNode *state = partOf(machine, u"CurrentState"_s);
        QCOMPARE(base(state->typeDefinitionId())->browseName().name(), u"FiniteStateVariableType");

        // LimitState comes in with the narrower alarm type. The reference from ActiveState to it
        // must join the two parts of this alarm and not lead to the nodes of the type.
        ZuVideNode *alarm = partOf(tank, u"Alarm"_s, TestProject::own());
        QCOMPARE(change(alarm, levelAlarmType), u"ok");
        QCOMPARE(forwardTargets(partOf(alarm, u"ActiveState"_s), hasTrueSubState),
                 QList{ partOf(alarm, u"LimitState"_s) });
    }

    /// As a transition of a state machine leads to one state only.
    void partsReferToWhatTheirTypeOverridesAsLongAsItIsTheirs()
    {
        // In GateType, Opening refers to Ajar; the Opening of WideGateType overrides that and
        // refers to Shut. A part has to refer to the one that counts for its present type, not to
        // both.
        ZuVideNode *type = addType(u"GateType"_s);
        ZuVideNode *opening = addChild(type, u"Opening"_s, BaseObjectType, Mandatory);
        ZuVideNode *shut = addChild(type, u"Shut"_s, BaseObjectType, Mandatory);
        opening->addReference(addChild(type, u"Ajar"_s, BaseObjectType, Mandatory), HasEventSource);
        ZuVideNode *subtype = addType(u"WideGateType"_s, type->nodeId());
        ZuVideNode *overriding = addChild(subtype, u"Opening"_s, BaseObjectType, Mandatory);
        overriding->setOverridedNode(opening);
        overriding->addReference(shut, HasEventSource);
        ZuVideNode *belt = addType(u"BeltType"_s);
        // Places a gate inside another type, so that its parts are also tied to declarations in
        // BeltType, which know just the target of GateType.
        ZuVideNode *declared = addChild(belt, u"Gate"_s, type->nodeId(), Mandatory);
        Instantiator::createComponents(declared, type->nodeId(), true, true);
        Instantiator::addAdditionalForwardReferences(declared);
        const auto create = [](const ZuVideNode *ofType) {
            ZuVideNode *made = Instantiator::createInstance(base(ObjectsFolder), ofType->nodeId(),
                                                            TestProject::own(), false, Organizes);
            Instantiator::addAdditionalForwardReferences(made);
            return made;
        };

        // The first gate is an instance by itself and the second a part of a belt. Both have to
        // behave alike.
        const QList<ZuVideNode *> gates{ create(type), create(belt)->modelChildren().first() };
        for (ZuVideNode *gate : gates) {
            // Goes to the subtype, back, and to the subtype again, so the expected targets are
            // Shut, Ajar, Shut. The way back shows that the old reference is restored and the
            // other one removed.
            for (const ZuVideNode *other : { subtype, type, subtype }) {
                Shown<ModifyInstanceDocument> modify(gate);
                modify.browse(modify.form->typeDefinition, base(other->nodeId()));
                QCOMPARE(modify.ok(), u"ok");
                const ZuVideNode *part
                    = Instantiator::nodeWithPath(gate, { opening->browseName() });
                QStringList targets;
                for (const ZuVideNode *target : forwardTargets(part, HasEventSource))
                    targets << target->browseName().name();
                // The whole list is compared, so a leftover second target would fail as well as a
                // wrong one.
                QCOMPARE(targets, QStringList{ other == type ? u"Ajar"_s : u"Shut"_s });
            }
        }
        // Both gates have the subtype now. When it loses its own Opening, the inherited one counts
        // again, and the reference has to return from Shut to Ajar without the instances being
        // edited.
        Shown<ModifyNodeDocument> ofSubtype(subtype);
        ofSubtype.removeRow(u"Opening"_s);
        QCOMPARE(ofSubtype.ok(), u"ok");
        for (ZuVideNode *gate : gates) {
            const ZuVideNode *part = Instantiator::nodeWithPath(gate, { opening->browseName() });
            QCOMPARE(forwardTargets(part, HasEventSource).size(), 1);
            QCOMPARE(forwardTarget(part, HasEventSource, { u"Ajar"_s, TestProject::own() }),
                     forwardTargets(part, HasEventSource).first());
        }
    }

    // A value that still equals its declaration follows the type: 150 becomes 400 and back. A
    // value that the user entered, here 175, stays with every type.
    void partsTakeWhatTheOtherTypeDeclares()
    {
        ZuVideNode *zone = addType(u"ZoneType"_s);
        const auto declareHeat = [](ZuVideNode *type, double value) {
            ZuVideNode *heat = addChild(type, u"Heat"_s, BaseDataVariableType, Mandatory);
            heat->setValueRank(-1);
            heat->setValue(UaValue(value));
            return heat;
        };
        ZuVideNode *heat = declareHeat(zone, 150.0);
        ZuVideNode *large = addType(u"LargeZoneType"_s, zone->nodeId());
        // Held by a QPointer because this declaration is deleted near the end, when its row is
        // removed from the subtype.
        const QPointer overriding = declareHeat(large, 400.0);
        overriding->setOverridedNode(heat);
        ZuVideNode *oven = addType(u"OvenType"_s);
        Instantiator::createComponents(addChild(oven, u"Zone"_s, zone->nodeId(), Mandatory),
                                       zone->nodeId(), true, true);
        const auto create = [](const ZuVideNode *type) {
            return Instantiator::createInstance(base(ObjectsFolder), type->nodeId(),
                                                TestProject::own(), false, Organizes);
        };
        const auto heatOf = [](const ZuVideNode *node) { return node->modelChildren().first(); };
        const auto change = [](ZuVideNode *node, ZuVideNode *type) {
            Shown<ModifyInstanceDocument> modify(node);
            modify.browse(modify.form->typeDefinition, type);
            QCOMPARE(modify.ok(), u"ok");
        };

        ZuVideNode *alone = create(zone);
        // heatOf() simply returns the first child, so here it yields the Zone of the new oven. Its
        // Heat is reached by applying heatOf() once more, as for the other two nodes.
        ZuVideNode *part = heatOf(create(oven));
        ZuVideNode *entered = create(zone);
        heatOf(entered)->setValue(UaValue(175.0));
        for (ZuVideNode *type : { large, zone, large }) {
            for (ZuVideNode *node : { alone, part, entered })
                change(node, type);
            // Expects 400, 150 and 400 in turn for the two nodes without an entered value.
            const UaValue declared = type == large ? overriding->value() : heat->value();
            QCOMPARE(heatOf(alone)->value(), declared);
            QCOMPARE(heatOf(part)->value(), declared);
            QCOMPARE(heatOf(entered)->value(), UaValue(175.0));
        }

        // Removing Heat from LargeZoneType makes the declaration of ZoneType count again, so the
        // two untouched values fall back to 150, while 175 stays once more.
        Shown<ModifyNodeDocument> ofSubtype(large);
        ofSubtype.removeRow(u"Heat"_s);
        QCOMPARE(ofSubtype.ok(), u"ok");
        QCOMPARE(heatOf(alone)->value(), heat->value());
        QCOMPARE(heatOf(part)->value(), heat->value());
        QCOMPARE(heatOf(entered)->value(), UaValue(175.0));
    }

    // Tare is declared below the Scale of LineType and not in ScaleType. Choosing a subtype for
    // the row must not make the document look at that type alone, or Tare would be missing.
    void newPartOfANarrowerTypeHasWhatItsDeclarationHolds()
    {
        ZuVideNode *scale = addType(u"ScaleType"_s);
        addType(u"FineScaleType"_s, scale->nodeId());
        ZuVideNode *line = addType(u"LineType"_s);
        addChild(addChild(line, u"Scale"_s, scale->nodeId(), Mandatory), u"Tare"_s,
                 BaseDataVariableType, Mandatory);
        Shown<AddInstanceDocument> add(base(ObjectsFolder));
        add.browse(add.form->typeDefinition, line);
        add.enter(u"Scale"_s, ModelNode::TypeDefinitionColumn, u"FineScaleType"_s);
        QCOMPARE(add.ok(), u"ok");
        QCOMPARE(childNames(named(u"Line"_s)->modelChildren().first()), u"Tare");
    }

    // The opposite case: ServoType has a Motor with a Serial, of which the declaration in LineType
    // knows nothing. The new part has to combine both, so its Motor needs the Serial.
    void newPartHasWhatItsNarrowerTypeOverrides()
    {
        ZuVideNode *drive = addType(u"DriveType"_s);
        addChild(drive, u"Motor"_s, BaseObjectType, Mandatory);
        ZuVideNode *servo = addType(u"ServoType"_s, drive->nodeId());
        addChild(addChild(servo, u"Motor"_s, BaseObjectType, Mandatory), u"Serial"_s,
                 BaseDataVariableType, Mandatory);
        ZuVideNode *line = addType(u"LineType"_s);
        addChild(addChild(line, u"Drive"_s, drive->nodeId(), Mandatory), u"Motor"_s, BaseObjectType,
                 Mandatory);
        Shown<AddInstanceDocument> add(base(ObjectsFolder));
        add.browse(add.form->typeDefinition, line);
        add.enter(u"Drive"_s, ModelNode::TypeDefinitionColumn, u"ServoType"_s);
        QCOMPARE(add.ok(), u"ok");
        const ZuVideNode *made = named(u"Line"_s)->modelChildren().first();
        QCOMPARE(childNames(made->modelChildren().first()), u"Serial");
    }

    // After the change of type, the declared DataType is String, which contradicts both the Number
    // of the old declaration and the type that the part was given. The row has to show the new
    // DataType before OK, not only the saved node.
    void rowShowsWhatTheOtherTypeMakesOfAPart()
    {
        ZuVideNode *tank = addType(u"TankType"_s);
        addChild(tank, u"Level"_s, BaseDataVariableType, Mandatory)->setDataTypeId(Number);
        // This variable hides the helper function of the same name until the end of the test, so
        // the nodes are reached through pointers here.
        ZuVideNode *named = addType(u"NamedTankType"_s);
        addChild(named, u"Level"_s, BaseDataVariableType, Mandatory)->setDataTypeId(String);
        ZuVideNode *instance = Instantiator::createInstance(base(ObjectsFolder), tank->nodeId(),
                                                            TestProject::own(), false, Organizes);
        ZuVideNode *level = instance->modelChildren().first();
        level->setTypeDefinitionId({ 17497, 0 }); // an AnalogUnitRangeType, which needs a Number

        Shown<ModifyInstanceDocument> modify(instance);
        modify.browse(modify.form->typeDefinition, named);
        QCOMPARE(modify.cell(u"Level"_s, ModelNode::DataTypeColumn).data(), u"String"_s);
        // The AnalogUnitRangeType cannot stay with a String, so the part falls back to the
        // declared BaseDataVariableType.
        QCOMPARE(modify.ok(), u"ok");
        QVERIFY(level->dataTypeId() == String);
        QVERIFY(level->typeDefinitionId() == BaseDataVariableType);
    }

    // The chosen subtype adds the mandatory Retention. It has to appear beside the two parts that
    // a plain configuration gets anyway.
    void historyGetsThePartsOfTheChosenType()
    {
        ZuVideNode *type = addType(u"ArchiveType"_s, HistoricalDataConfigurationType);
        addChild(type, u"Retention"_s, PropertyType, Mandatory);
        Shown<AddHistoryDocument> add(
            addChild(base(ObjectsFolder), u"Level"_s, BaseDataVariableType));
        add.type(add.form->name, u"History"_s);
        add.browse(add.form->typeDefinition, type);
        QCOMPARE(add.ok(), u"ok");
        QCOMPARE(childNames(named(u"HA Configuration"_s)),
                 u"AggregateConfiguration Retention Stepped");
    }

    // Added inside a type, a configuration is itself a declaration. Its nodes need the rule
    // Mandatory at every depth, and the instances that exist already have to become readable for
    // history.
    void historyInsideATypeIsDeclared()
    {
        ZuVideNode *type = addType(u"TankType"_s);
        ZuVideNode *level = addChild(type, u"Level"_s, BaseDataVariableType, Mandatory);
        const ZuVideNode *tank = Instantiator::createInstance(base(ObjectsFolder), type->nodeId(),
                                                              TestProject::own(), false, Organizes);
        Shown<AddHistoryDocument> add(level);
        add.type(add.form->name, u"History"_s);
        QCOMPARE(add.ok(), u"ok");
        for (const QPointer<ZuVideNode> &part : level->modelChildrenAll())
            QVERIFY(part->modellingRule() == Mandatory);
        // Only the bit for reading history is checked, as the other bits of the access level are
        // of no interest here.
        QVERIFY(tank->modelChildren().first()->accessLevel() & 4);
    }

    // The type gives Level the access level 1, while the instance has 5 since it got its own
    // history. Applying the type again must not take the added 4 away.
    void historyStaysReadableWhenTheTypeIsApplied()
    {
        ZuVideNode *type = addType(u"TankType"_s);
        addChild(type, u"Level"_s, BaseDataVariableType, Mandatory)->setAccessLevel(1);
        const ZuVideNode *tank = Instantiator::createInstance(base(ObjectsFolder), type->nodeId(),
                                                              TestProject::own(), false, Organizes);
        ZuVideNode *level = tank->modelChildren().first();
        Shown<AddHistoryDocument> add(level);
        add.type(add.form->name, u"History"_s);
        QCOMPARE(add.ok(), u"ok");
        Instantiator::modifyInstances(type);
        QCOMPARE(level->accessLevel(), 5);
    }

    // The variable belongs to the base model, which must not change. The configuration's seven
    // nodes go to the test's own model, the access level stays as it was, and only the own model
    // is marked.
    void historyOfALockedVariableLiesInAnOwnModel()
    {
        ZuVideNode *serviceLevel = base({ 2267, 0 });
        const quint8 access = serviceLevel->accessLevel();
        Shown<AddHistoryDocument> add(serviceLevel);
        add.type(add.form->name, u"History"_s);
        QCOMPARE(add.ok(), u"ok");
        QCOMPARE(nodes().size(), 7);
        QCOMPARE(serviceLevel->accessLevel(), access);
        QCOMPARE(TestProject::takeModified(), QList{ TestProject::own() });
    }

    // Moves a variable from a folder into a type and renames it in the same save. It has to stay
    // the same node, become a part of the type and lose the reference from the folder.
    void partGoesBackFromAFolderOfTypes()
    {
        ZuVideNode *type = addType(u"ZoneType"_s);
        ZuVideNode *light
            = addChild(base(DataTypesFolder), u"Light"_s, BaseDataVariableType, Mandatory);
        light->setDataTypeId(Double);
        Shown<ModifyInstanceDocument> modify(light);
        modify.type(modify.form->name, u"Lamp"_s);
        modify.browse(modify.form->parentNode, type);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(childNames(type), u"Lamp");
        QCOMPARE(light->modelParent(), type);
        QVERIFY(!base(DataTypesFolder)->reference(light->nodeId(), HasComponent, false));
    }

private:
    // Owned here and replaced by init() for each test. The helper functions are called without it,
    // so nothing may use them after cleanup() has reset it.
    std::unique_ptr<TestProject> m_pProject;
};

// Supplies main() with the application object that the widgets need. The moc output has to be
// included after it because the class with Q_OBJECT is defined in a source file and not in a
// header.
QTEST_MAIN(tst_InstanceDocuments)
#include "tst_instancedocuments.moc"
