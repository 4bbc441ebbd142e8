/*
 * Plays a user at the documents behind the dialogs for types, instance declarations, methods and
 * reference types. A test builds a small model with helpers such as addType() and addChild(),
 * opens a document in Shown, types or browses in its form, and presses OK. The text that ok() or
 * press() returns is a log of what the document reported: "ok" stands for an accepted edit, an
 * empty text for a refused one. Messages collects the questions and errors and holds the prepared
 * answers, and TraceLines collects the output. After that the nodes themselves are compared, often
 * on copies and instances that the edit had to reach indirectly.
 */
#include "dialogs/node/dialogaddoptional.h"
#include "documents/addnodedocument.h"
#include "documents/addreferencetypedocument.h"
#include "documents/documentuser.h"
#include "documents/modifyinstancedeclarationdocument.h"
#include "documents/modifymethoddocument.h"
#include "documents/modifyreferencetypedocument.h"
#include "documents/rowfactory.h"
#include "project/modellocking.h"
#include "services/checks/typenames.h"
#include "services/datatypes/methodarguments.h"
#include "services/edits/nodeedit.h"
#include "services/edits/referenceediting.h"
#include "services/instances/holdingreference.h"
#include "services/instances/instantiator.h"
#include "services/models/namespacebounds.h"
#include "support/messages.h"
#include "support/reported.h"
#include "support/tracelines.h"

using namespace Qt::StringLiterals;
using namespace Own;
using enum BaseNodeId;

/// The documents of types, of their declarations and of methods.
class tst_TypeDocuments : public QObject
{
    Q_OBJECT

private slots:
    // Qt Test runs this before each test function, so node ids, names and modified marks of one
    // test don't reach the next. Three own models are needed because tests move nodes between
    // own(), own(2) and own(3), where a higher model may refer to a lower one but not the other
    // way round.
    void init() { m_pProject = std::make_unique<TestProject>(TestProject::Models{ .own = 3 }); }
    // The old project goes here and not by the assignment in init(): make_unique would build the
    // new project before the assignment destroyed the old one, so two would exist for a moment.
    void cleanup() { m_pProject.reset(); }

    /// Else the type dictionaries describe two of them under one name.
    void dataTypesOfAModelDifferInMoreThanTheirNamespaces()
    {
        // The type lies in own(), so the checks below differ in just one argument at a time: the
        // model that is asked about, or the node that is left out.
        ZuVideNode *limits
            = BaseModel::addSubtype(Structure, { 1, TestProject::own() }, u"Limits"_s);
        // With Bounds as its symbolic name, the type can be found under Limits by its BrowseName
        // alone.
        limits->setSymbolicName(u"Bounds"_s);
        // Namespace 0 is not the model of the type. The name still counts as taken, which shows
        // that the text is compared and the namespace is not.
        const UaQualifiedName name(u"Limits"_s, 0);
        QVERIFY(isTypeNameTaken(name, u"Limits"_s, TestProject::own(), nullptr));
        // Another model may have a type of the same name, since the check looks at one model.
        QVERIFY(!isTypeNameTaken(name, u"Limits"_s, TestProject::own(2), nullptr));
        // The last argument is a node to leave out. An existing type that is edited without a new
        // name would otherwise collide with itself.
        QVERIFY(!isTypeNameTaken(name, u"Limits"_s, TestProject::own(), limits));
    }

    // Goes from a refused name to an accepted type in one open form. The refused attempt must
    // leave the form usable, because the second attempt changes just the name and the parent and
    // adds a row.
    void newTypeGetsItsDeclarations()
    {
        ZuVideNode *machine = addType(u"MachineType"_s);
        Messages messages;
        // The form starts below OtherType. That makes the later choice of MachineType as parent
        // visible in superType(), as the node that the document was opened with would give another
        // result.
        Shown<AddNodeDocument> add(addType(u"OtherType"_s));
        add.record(&AddNodeDocument::typeAdded, "added");
        add.chooseNamespace(TestProject::own());
        add.type(add.form->name, u"MachineType"_s);
        // An empty log shows that typeAdded was not emitted. The name collides with the
        // MachineType made above, and the single message says so.
        QCOMPARE(add.press(add.form->addSubtypeButton), u"");
        QCOMPARE(messages.takeTitles(), QStringList{ u"TypeName already exists"_s });

        add.type(add.form->name, u"PumpType"_s);
        add.browse(add.form->parentNode, machine);
        add.addRow(u"Variable"_s, u"Speed"_s);
        // The log keeps the order of what happened: the type is added first, with its parent and
        // itself as arguments, and then the new type is passed on for a subtype. There is no "ok"
        // in it, as the OK button was not pressed.
        QCOMPARE(add.press(add.form->addSubtypeButton),
                 u"added MachineType PumpType, subtype PumpType");
        QCOMPARE(named(u"PumpType"_s)->superType(), machine);
        QCOMPARE(named(u"Speed"_s)->modelParent(), named(u"PumpType"_s));
        // No rule was entered for the row, so Mandatory is what a typed row gets by default. Other
        // tests here rely on that as well.
        QVERIFY(named(u"Speed"_s)->modellingRule() == Mandatory);
        QCOMPARE(TestProject::takeModified(), QList{ TestProject::own() });
    }

    // The data type and rank must come from the supertype chosen last in the form, not from
    // BaseDataVariableType, with which the form was opened.
    void newVariableTypeFollowsAnotherSupertype()
    {
        ZuVideNode *speed = addType(u"SpeedType"_s, BaseDataVariableType);
        speed->setDataTypeId(Double);
        speed->setValueRank(-1);
        Shown<AddNodeDocument> add(base(BaseDataVariableType));
        add.type(add.form->name, u"RotationType"_s);
        add.chooseNamespace(TestProject::own());
        add.browse(add.form->parentNode, speed);
        // SpeedType has ValueRank -1, which is Scalar. A subtype may not widen that, so there is
        // nothing left to choose and the field is locked.
        QVERIFY(!add.form->valueRank->isEnabled());
        QCOMPARE(add.ok(), u"ok");
        QVERIFY(named(u"RotationType"_s)->dataTypeId() == Double);
        QCOMPARE(named(u"RotationType"_s)->valueRank(), -1);
    }

    // Follows a variable type through three choices of supertype. What a supertype displaces is
    // kept aside in the form until OK, so that choosing back restores it; after OK it is lost for
    // good, which is why a question comes first.
    void existingVariableTypeFollowsAnotherSupertype()
    {
        ZuVideNode *curve = addType(u"CurveType"_s, BaseDataVariableType);
        curve->setDataTypeId(Double);
        curve->setValueRank(1);
        ZuVideNode *label = addType(u"LabelType"_s, BaseDataVariableType);
        label->setDataTypeId(String);
        label->setValueRank(-1);
        label->setValue(UaValue(u"none"_s));
        TraceLines trace;
        Shown<ModifyNodeDocument> modify(label);
        // CurveType allows Double with one dimension. The label's String, its Scalar rank and its
        // value "none" all conflict with that, and the output tells the user about the data type
        // at once, before OK.
        modify.browse(modify.form->parentNode, curve);
        QVERIFY(trace.take().contains(u"CurveType does not allow the DataType String."));
        // BaseDataVariableType binds neither data type nor rank, so the displaced String and the
        // value can return, and nothing is left to report.
        modify.browse(modify.form->parentNode, base(BaseDataVariableType));
        QVERIFY(modify.form->dataType->nodeId() == String); // what was displaced comes back
        QCOMPARE(modify.form->value->value(), label->value());
        QCOMPARE(trace.take(), QString());
        modify.browse(modify.form->parentNode, curve);
        Messages messages;
        // The value "none" would be lost with the change to Double. Without this prepared Yes, the
        // edit would be refused, as other tests here show with the same question.
        messages.answers = { UserMessage::Answer::Yes };
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(messages.titles, QStringList{ u"Entered parts and values"_s });
        QVERIFY(label->dataTypeId() == Double);
        QCOMPARE(label->valueRank(), 1);
        // A text has no meaning as a list of Double, so the value is cleared instead of being left
        // with a type that its variable no longer has.
        QVERIFY(label->value().isNull());
    }

    // The name is typed without brackets and gets them because of the rule OptionalPlaceholder.
    // The namespace 0 of the old BrowseName has to survive, though the node itself lies in an own
    // model: only the text was edited.
    void renamedPlaceholderKeepsTheNamespaceOfItsName()
    {
        ZuVideNode *cell = addType(u"CellType"_s);
        ZuVideNode *device = addChild(cell, u"<Device>"_s, BaseObjectType, OptionalPlaceholder);
        device->setBrowseName({ u"<Device>"_s, 0 });
        Shown<ModifyNodeDocument> modify(cell);
        modify.enter(u"<Device>"_s, ModelNode::NameColumn, u"Drive"_s);
        QCOMPARE(modify.ok(), u"ok");
        QVERIFY(device->browseName() == UaQualifiedName(u"<Drive>"_s, 0));
    }

    // The copy is renamed away from its declaration and back within one edit. Comparing the whole
    // BrowseName also covers its namespace 0, which would differ if the second entry built a new
    // name in the namespace of the model.
    void copiedPlaceholderIsTheSameWhenItGetsItsNameBack()
    {
        ZuVideNode *device
            = addChild(addType(u"CellType"_s), u"<Device>"_s, BaseObjectType, OptionalPlaceholder);
        device->setBrowseName({ u"<Device>"_s, 0 });
        ZuVideNode *cell = addChild(addType(u"PlantType"_s), u"Cell"_s,
                                    device->modelParent()->nodeId(), Mandatory);
        ZuVideNode *copy = addChild(cell, u"<Device>"_s, BaseObjectType, OptionalPlaceholder);
        copy->setBrowseName(device->browseName());
        // The link tells the document that the copy stands for device, whose name it has to match.
        copy->setInstanceDeclarationNode(device);
        Shown<ModifyNodeDocument> modify(cell);
        modify.enter(u"<Device>"_s, ModelNode::NameColumn, u"Drive"_s);
        // The row is looked up by the name it has now. After the first entry that is <Drive>, with
        // the brackets that the placeholder rule added.
        modify.enter(u"<Drive>"_s, ModelNode::NameColumn, u"Device"_s);
        QCOMPARE(modify.ok(), u"ok");
        QVERIFY(copy->browseName() == device->browseName());
    }

    // Removing a row and typing its name again is treated as taking back the removal. The former
    // node stays, with its description and the parts below it, as long as the row can be what was
    // entered last.
    void rowThatIsTypedAgainIsTheFormerChild()
    {
        const UaNodeId analogItemType(2368, 0);
        ZuVideNode *machine = addType(u"MachineType"_s);
        // QPointer becomes null when its object is deleted, so these two show whether the nodes
        // were kept or merely replaced by equal ones.
        const QPointer speed = addChild(machine, u"Speed"_s, analogItemType, Optional);
        const QPointer limit = addChild(speed, u"Limit"_s, PropertyType, Mandatory);
        speed->setDescription({ u"In rpm"_s, {} });
        Shown<ModifyNodeDocument> modify(machine);
        modify.addRow(u"Variable"_s, u"Place"_s);
        modify.enter(u"Place"_s, ModelNode::TypeDefinitionColumn, u"BaseDataVariableType"_s);
        // The second typing takes both ways to a variable: first as an Object that is changed to a
        // Variable, then as a Variable from the start. Either way the type, rule and data type of
        // the former child must come back.
        for (const QString &firstClass : { u"Object"_s, u"Variable"_s }) {
            modify.removeRow(u"Speed"_s);
            modify.addRow(firstClass, u"Speed"_s);
            modify.enter(u"Speed"_s, ModelNode::NodeClassColumn, u"Variable"_s);
            QCOMPARE(User::rowText(modify.cell(u"Speed"_s, ModelNode::NodeClassColumn)),
                     u"Variable|Speed|AnalogItemType|Optional|Double");
        }
        // A change after the return is applied to the former node, so it ends with the old
        // description and the new rule.
        modify.enter(u"Speed"_s, ModelNode::ModellingRuleColumn, u"Mandatory"_s);
        QCOMPARE(modify.ok(), u"ok");
        // Limit was not in the table at all. It survives because Speed itself was never deleted.
        QVERIFY(limit);
        QCOMPARE(speed->description().text(), u"In rpm");
        QVERIFY(speed->modellingRule() == Mandatory);
        QCOMPARE(childNames(machine), u"Place Speed");

        // One that its declaration forbids to be what was entered does not come back as that.
        ZuVideNode *subtype = addType(u"BigMachineType"_s, machine->nodeId());
        // Here Speed overrides a declaration of type AnalogItemType, and an override needs that
        // type or a subtype of it.
        addChild(subtype, u"Speed"_s, analogItemType, Mandatory)->setOverridedNode(speed);
        Messages messages;
        Shown<ModifyNodeDocument> ofSubtype(subtype);
        ofSubtype.removeRow(u"Speed"_s);
        ofSubtype.addRow(u"Variable"_s, u"Speed"_s);
        // BaseDataVariableType is wider than AnalogItemType. The edit is refused, which shows that
        // the former type is not quietly put in place of the entered one.
        ofSubtype.enter(u"Speed"_s, ModelNode::TypeDefinitionColumn, u"BaseDataVariableType"_s);
        QCOMPARE(ofSubtype.ok(), QString());
        QCOMPARE(messages.takeTitles(), QStringList{ u"The edit is not possible"_s });
    }

    /// As files of other tools may have it.
    void anEditedRowKeepsAChildWithoutADisplayName()
    {
        ZuVideNode *tank = addType(u"TankType"_s);
        // With an empty DisplayName the row has to take its name from the BrowseName, by which
        // cell() finds it below.
        addChild(tank, u"Level"_s, BaseDataVariableType, Mandatory)->setDisplayName({});
        Shown<ModifyNodeDocument> edit(tank);
        const QModelIndex level = edit.cell(u"Level"_s, ModelNode::NodeClassColumn);
        // The edit touches another attribute, so the row is written back. If the missing
        // DisplayName were taken for an emptied row, the node would be gone after OK.
        User::enter(edit.form->childrenTable, User::cellBelow(level, u"Description"_s), u"Full"_s);
        QCOMPARE(edit.ok(), u"ok");
        QVERIFY(named(u"Level"_s));
    }

    /// Files elsewhere may still hold values for it.
    void onlyAPartOfTheSameNameGetsTheNodeIdOfADeletedOne()
    {
        ZuVideNode *machine = addType(u"MachineType"_s);
        addChild(machine, u"Speed"_s, BaseDataVariableType, Mandatory);
        // The instance lies in own(2), so its part has an id of another model than the part of the
        // type. Both have to be remembered separately.
        const ZuVideNode *press = Instantiator::createInstance(
            base(ObjectsFolder), machine->nodeId(), TestProject::own(2), false, {});
        // Gives the ids in a fixed order, the part of the type first and that of the instance
        // second. Either holder has a single component, so first() is enough. The nodes are looked
        // up anew on each call, as the edits in between replace them.
        const auto parts = [&] {
            return QList{ forwardTargets(machine, HasComponent).first()->nodeId(),
                          forwardTargets(press, HasComponent).first()->nodeId() };
        };
        // Removes one part and types another in the same edit. Each call opens a new document, so
        // what is known about deleted ids can't come from the state of one form.
        const auto replacePart = [&](const QString &name, const QString &newName) {
            Shown<ModifyNodeDocument> modify(machine);
            modify.removeRow(name);
            modify.addRow(u"Variable"_s, newName);
            QCOMPARE(modify.ok(), u"ok");
        };
        const QList<UaNodeId> before = parts();
        // Pressure is a different part, so neither id may be used for it. A client that still
        // holds values for Speed would otherwise show them as Pressure.
        replacePart(u"Speed"_s, u"Pressure"_s);
        for (const UaNodeId &id : parts())
            QVERIFY(!before.contains(id));
        // Speed was deleted two edits ago. Because parts() keeps its order, equal lists mean that
        // the type and the instance each got their own former id back, not each other's.
        replacePart(u"Pressure"_s, u"Speed"_s);
        QCOMPARE(parts(), before);
    }

    // A row counts as changed by comparison with what the node has, not by the number of entries
    // made. For that, whatever an intermediate choice pushes aside has to come back with the
    // return choice.
    void typesThatAreChosenBackChangeNothing()
    {
        ZuVideNode *machine = addType(u"MachineType"_s);
        ZuVideNode *curve = addChild(machine, u"Curve"_s, { 2368, 0 }, Mandatory);
        // The length 3 is the sensitive part: Scalar has no dimensions, so passing through it
        // drops the list, and a return to OneDimension alone would not bring the 3 back.
        curve->setArrayDimensions({ 3 });
        curve->setValueRank(1);
        addChild(machine, u"Serial"_s, PropertyType, Mandatory);
        Shown<ModifyNodeDocument> modify(machine);
        const ModelNode *row = modify.form->childrenTable->rows().first();
        // These attributes have no column of their own in the row. They stand in cells below it,
        // each found by its title.
        const auto choose = [&](const QString &child, const QString &title, const QString &text) {
            User::enter(modify.form->childrenTable,
                        User::cellBelow(modify.cell(child, ModelNode::NodeClassColumn), title),
                        text);
        };
        choose(u"Curve"_s, u"ReferenceType"_s, u"HasProperty"_s);
        choose(u"Curve"_s, u"ReferenceType"_s, u"HasComponent"_s);
        QVERIFY(!row->isChanged());
        // Serial is held by HasProperty, which can't hold a method, so the change of class also
        // changes the reference. Going through two component references before returning to
        // Variable must still end at the original HasProperty.
        modify.enter(u"Serial"_s, ModelNode::NodeClassColumn, u"Method"_s);
        for (const QString &type : { u"HasOrderedComponent"_s, u"HasComponent"_s })
            choose(u"Serial"_s, u"ReferenceType"_s, type);
        modify.enter(u"Serial"_s, ModelNode::NodeClassColumn, u"Variable"_s);
        QVERIFY(!modify.form->childrenTable->rows().at(1)->isChanged());
        choose(u"Curve"_s, u"ValueRank"_s, u"Scalar"_s);
        choose(u"Curve"_s, u"ValueRank"_s, u"OneDimension"_s);
        QVERIFY(!row->isChanged());
        modify.enter(u"Curve"_s, ModelNode::TypeDefinitionColumn, u"TwoStateDiscreteType"_s);
        // TwoStateDiscreteType fixes the data type to Boolean. The next entry leads back to
        // AnalogItemType, and the row must then have its former data type again to count as
        // unchanged.
        QVERIFY(row->attributes().dataTypeId == Boolean);
        modify.enter(u"Curve"_s, ModelNode::TypeDefinitionColumn, u"AnalogItemType"_s);
        QVERIFY(!row->isChanged());

        ZuVideNode *subtype = addType(u"BigMachineType"_s, machine->nodeId());
        addChild(subtype, u"Curve"_s, { 2368, 0 }, Mandatory)->setOverridedNode(curve);
        Shown<ModifyNodeDocument> ofSubtype(subtype);
        const ModelNode *override = ofSubtype.form->childrenTable->rows().first();
        // AnalogUnitRangeType is a subtype of AnalogItemType, so an override may take it. The way
        // back to the wider type must stay open too, since AnalogItemType is still what the
        // declaration has.
        for (const QString &type : { u"AnalogUnitRangeType"_s, u"AnalogItemType"_s }) {
            ofSubtype.enter(u"Curve"_s, ModelNode::TypeDefinitionColumn, type);
            QCOMPARE(override->typeDefinition(), type);
        }
    }

    /// In its form and in its row, and so do its copies. Nothing stands below a property.
    void variableAndPropertyGiveWayToEachOther()
    {
        ZuVideNode *motor = addType(u"MotorType"_s);
        ZuVideNode *speed = addChild(motor, u"Speed"_s, BaseDataVariableType, Mandatory);
        ZuVideNode *drive = addType(u"DriveType"_s);
        ZuVideNode *part = addChild(drive, u"Motor"_s, motor->nodeId(), Mandatory);
        // Makes the parts of the Motor from its type, so part gets its own Speed, linked to the
        // declaration in MotorType. The edits below must reach this copy.
        Instantiator::createComponents(part, motor->nodeId(), true, false);
        ZuVideNode *copy = part->modelChildren().first();
        // A property below the copy, not below the declaration. It is the thing that would be
        // lost, and the edit of the declaration has to find it there.
        const QPointer limit = addChild(copy, u"Limit"_s, PropertyType, Mandatory);

        Messages messages;
        Shown<ModifyInstanceDeclarationDocument> form(copy);
        form.browse(form.form->referenceType, base(HasProperty));
        QCOMPARE(form.ok(), u""); // its declaration is none
        QCOMPARE(messages.takeTitles(), QStringList{ u"The edit is not possible"_s });
        // The same form now shows the declaration in MotorType, which is free to become a property
        // because nothing above it binds it.
        form.document.setOtherTypeNode(speed);
        form.addRow(u"Variable"_s, u"Unit"_s);
        form.browse(form.form->referenceType, base(HasProperty));
        // HasProperty takes one row out of the table and HasComponent puts it back. A reference
        // that was chosen by mistake therefore costs no typed row.
        QCOMPARE(form.form->childrenTable->rows().size(), 1);
        form.browse(form.form->referenceType, base(HasComponent));
        QCOMPARE(form.form->childrenTable->rows().size(), 2);
        form.removeRow(u"Unit"_s);

        // A second document is open on the type that holds Speed, so the same change can be tried
        // from the row as well as from the form of the variable.
        Shown<ModifyNodeDocument> holder(motor);
        User::enter(
            holder.form->childrenTable,
            User::cellBelow(holder.cell(u"Speed"_s, ModelNode::NameColumn), u"ReferenceType"_s),
            u"HasProperty"_s);
        // No answer is prepared, so the question about the entered Limit is not agreed to and
        // nothing is written.
        QCOMPARE(holder.ok(), u"");
        form.browse(form.form->referenceType, base(HasProperty));
        QCOMPARE(form.ok(), u"");
        const QString title = u"Entered parts and values"_s;
        // Two attempts, one from the row and one from the form, and both asked the same question.
        // Limit is still there after them.
        QCOMPARE(messages.takeTitles(), (QStringList{ title, title }));
        QVERIFY(limit);
        messages.answers = { UserMessage::Answer::Yes };
        QCOMPARE(form.ok(), u"ok");
        // After Yes the part below the copy is deleted, and declaration and copy change together.
        // If just one of them changed, the copy would contradict its type.
        QVERIFY(!limit && speed->isProperty() && copy->isProperty());
        // The type definition goes along with the reference: PropertyType below HasProperty, and
        // BaseDataVariableType again after the way back to HasComponent.
        QVERIFY(speed->typeDefinitionId() == PropertyType);
        QVERIFY(copy->typeDefinitionId() == PropertyType);
        form.browse(form.form->referenceType, base(HasComponent));
        QCOMPARE(form.ok(), u"ok");
        QVERIFY(speed->typeDefinitionId() == BaseDataVariableType && !copy->isProperty());
    }

    // Sub overrides Own and Both of A and then gets B as supertype, which has Both alone. Own must
    // become a part in its own right, while Both is linked to the declaration in B, and the parts
    // below follow in the same way.
    void overridesFollowAnotherSupertype()
    {
        ZuVideNode *a = addType(u"A"_s);
        ZuVideNode *b = addType(u"B"_s);
        ZuVideNode *type = addType(u"Sub"_s, a->nodeId());
        ZuVideNode *onlyInA = addChild(a, u"Own"_s, BaseObjectType, Optional);
        ZuVideNode *ofA = addChild(a, u"Both"_s, BaseObjectType, Optional);
        ZuVideNode *ofB = addChild(b, u"Both"_s, BaseObjectType, Optional);
        ZuVideNode *own = addChild(type, u"Own"_s, BaseObjectType, Mandatory);
        own->setOverridedNode(onlyInA);
        ZuVideNode *inherited = addChild(onlyInA, u"Part"_s, BaseObjectType, Mandatory);
        // Own's Part in A has a declaration of its own in C. After the change the part below Sub's
        // Own must have no declaration at all, instead of moving on to this farther one.
        inherited->setInstanceDeclarationNode(
            addChild(addType(u"C"_s), u"Part"_s, BaseObjectType, Mandatory));
        ZuVideNode *ownPart = addChild(own, u"Part"_s, BaseObjectType, Mandatory);
        ownPart->setInstanceDeclarationNode(inherited);
        ZuVideNode *both = addChild(type, u"Both"_s, BaseObjectType, Mandatory);
        both->setOverridedNode(ofA);
        ZuVideNode *part = addChild(both, u"Part"_s, PropertyType, Mandatory);
        part->setInstanceDeclarationNode(addChild(ofA, u"Part"_s, PropertyType, Mandatory));
        const ZuVideNode *partOfB = addChild(ofB, u"Part"_s, PropertyType, Mandatory);

        Shown<ModifyNodeDocument> modify(type);
        modify.browse(modify.form->parentNode, b);
        // The form shows the result before OK: Own is bound to nothing in B, so its name may be
        // edited, while the name of Both is still fixed by a declaration.
        QVERIFY(modify.cell(u"Own"_s, ModelNode::NameColumn).flags() & Qt::ItemIsEditable);
        QVERIFY(!(modify.cell(u"Both"_s, ModelNode::NameColumn).flags() & Qt::ItemIsEditable));
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(both->overridedNode(), ofB);
        QVERIFY(!ownPart->hasInstanceDeclarationNode()); // else it would go with the next edit
        QCOMPARE(part->instanceDeclarationNode(), partOfB);
        // Proves that the link is really gone. If Own still followed the node in A, it would be
        // renamed here too.
        onlyInA->setBrowseName({ u"Renamed"_s, TestProject::own() });
        QCOMPARE(childNames(type), u"Both Own");
    }

    // An override with a narrower type has two sources of parts. Angle comes from ServoType, and
    // Place is declared below the Drive of A and known to no type of motor, so it has to come from
    // the overridden node.
    void overrideOfANarrowerTypeGetsItsParts()
    {
        ZuVideNode *motor = addType(u"MotorType"_s);
        addChild(addType(u"ServoType"_s, motor->nodeId()), u"Angle"_s, PropertyType, Mandatory);
        ZuVideNode *a = addType(u"A"_s);
        ZuVideNode *drive = addChild(a, u"Drive"_s, motor->nodeId(), Mandatory);
        addChild(drive, u"Place"_s, PropertyType, Mandatory);
        ZuVideNode *type = addType(u"Sub"_s, a->nodeId());
        Shown<ModifyNodeDocument> modify(type);
        addOverride(modify, drive);
        modify.enter(u"Drive"_s, ModelNode::TypeDefinitionColumn, u"ServoType"_s);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(childNames(type->modelChildren().first()), u"Angle Place");
    }

    void formerOverrideKeepsWhatStandsBelowIt()
    {
        ZuVideNode *motor = addType(u"MotorType"_s);
        addChild(motor, u"Speed"_s, BaseDataVariableType, Mandatory);
        ZuVideNode *plant = addType(u"PlantType"_s);
        ZuVideNode *drive = addChild(plant, u"Drive"_s, motor->nodeId(), Mandatory);
        Instantiator::createComponents(drive, motor->nodeId(), true, false);
        // The value is entered in the Drive of PlantType, not in MotorType. An override whose
        // parts were made from the type alone would lack it.
        drive->modelChildren().first()->setValue(UaValue(7.5));
        ZuVideNode *type = addType(u"BigPlantType"_s, plant->nodeId());
        Shown<ModifyNodeDocument> modify(type);
        addOverride(modify, drive);
        QCOMPARE(modify.ok(), u"ok");
        const ZuVideNode *speed = type->modelChildren().first()->modelChildren().first();
        // First the override loses its declaration, then it gets it back. Neither step may make
        // the parts again, as that would reset 7.5 to what MotorType says; the pointer to speed
        // stays in use throughout.
        for (ZuVideNode *supertype : { base(BaseObjectType), plant }) {
            modify.browse(modify.form->parentNode, supertype);
            QCOMPARE(modify.ok(), u"ok");
            QCOMPARE(speed->value(), UaValue(7.5));
        }
    }

    /// What the type between them overrides does not repeat it.
    void formerOverrideKeepsWhatOnlyAFartherDeclarationHas()
    {
        ZuVideNode *supertype = addType(u"MotorType"_s);
        ZuVideNode *speed = addChild(supertype, u"Speed"_s, BaseDataVariableType, Mandatory);
        // Limit is declared at the top of a chain of three Speeds. The one in PumpType lacks it,
        // and the one in BigPumpType links straight to this one.
        ZuVideNode *limit = addChild(speed, u"Limit"_s, PropertyType, Optional);
        for (const QString &name : { u"PumpType"_s, u"BigPumpType"_s }) {
            supertype = addType(name, supertype->nodeId());
            ZuVideNode *own = addChild(supertype, u"Speed"_s, BaseDataVariableType, Mandatory);
            // Links the new Speed to the one before and makes it the one to override next:
            // BigPumpType's Speed overrides PumpType's, and that one MotorType's. After the loop,
            // speed and supertype stand for BigPumpType.
            own->setOverridedNode(std::exchange(speed, own));
        }
        addChild(speed, u"Limit"_s, PropertyType, Mandatory)->setInstanceDeclarationNode(limit);
        const ZuVideNode *pump = Instantiator::createInstance(
            base(ObjectsFolder), supertype->nodeId(), TestProject::own(), false, Organizes);
        // The first child of the pump is its Speed, and the first child of that is its Limit. The
        // QPointer shows whether this very node outlives the edit.
        const QPointer entered = pump->modelChildren().first()->modelChildren().first();
        entered->setValue(UaValue(7.5));
        Shown<ModifyNodeDocument> modify(supertype);
        // With this supertype the declaration of Limit in MotorType is no longer inherited. The
        // Limit of BigPumpType has to stand for it, or the instance would lose its part together
        // with the entered 7.5.
        modify.browse(modify.form->parentNode, base(BaseObjectType));
        QCOMPARE(modify.ok(), u"ok");
        QVERIFY(entered);
    }

    /// The parts of the override go, and new ones are made from declarations beside them.
    void partGetsATypeThatHoldsATypeOfItsOverride()
    {
        ZuVideNode *motor = addType(u"MotorType"_s);
        addChild(motor, u"Speed"_s, BaseDataVariableType, Mandatory);
        addChild(addType(u"ServoType"_s, motor->nodeId()), u"Angle"_s, BaseDataVariableType,
                 Mandatory);
        ZuVideNode *machine = addType(u"MachineType"_s);
        ZuVideNode *drive = addChild(machine, u"Drive"_s, motor->nodeId(), Optional);
        Instantiator::createComponents(drive, motor->nodeId(), true, false);
        ZuVideNode *robot = addType(u"RobotType"_s, machine->nodeId());
        {
            // RobotType overrides Drive with the narrower ServoType, so later the type of the
            // declaration changes to one that the override can't keep.
            Shown<ModifyNodeDocument> modify(robot);
            addOverride(modify, drive);
            modify.enter(u"Drive"_s, ModelNode::TypeDefinitionColumn, u"ServoType"_s);
            modify.enter(u"Drive"_s, ModelNode::ModellingRuleColumn, u"Mandatory"_s);
            QCOMPARE(modify.ok(), u"ok");
        }
        const ZuVideNode *override = robot->modelChildren().first();
        // Something below the override that no declaration has. It goes when the parts of the
        // override are replaced, so the user has to agree.
        addChild(Instantiator::nodeWithPath(
                     robot, { override->browseName(), { u"Angle"_s, TestProject::own() } }),
                 u"Limit"_s, PropertyType, Mandatory);
        ZuVideNode *cell = addType(u"CellType"_s);
        Shown<ModifyNodeDocument> ofCell(cell);
        // Closes the circle that the test is about: CellType holds a Robot of RobotType, and
        // RobotType overrides the Drive that is about to become a CellType.
        ofCell.addRow(u"Object"_s, u"Robot"_s);
        ofCell.enter(u"Robot"_s, ModelNode::TypeDefinitionColumn, u"RobotType"_s);
        QCOMPARE(ofCell.ok(), u"ok");

        Messages messages;
        messages.answers = { UserMessage::Answer::Yes };
        Shown<ModifyInstanceDeclarationDocument> modify(drive);
        // ServoType is no subtype of CellType, so the override in RobotType has to take CellType
        // too. Its Angle goes and a Robot comes, made from declarations that belong to the tree
        // being changed.
        modify.browse(modify.form->typeDefinition, cell);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(childNames(override), u"Robot");
    }

    /// Each part that it makes below the robot's cell would be the declaration of a deeper one.
    void partGetsATypeThatHoldsThePartItself()
    {
        // Adds a part and fills it from its type at once. The order in which the test calls it
        // matters: a part gets what its type declares at that moment, and declarations added later
        // aren't in it.
        const auto addPart = [](ZuVideNode *holder, const QString &name, const ZuVideNode *type,
                                const UaNodeId &rule = Mandatory) {
            ZuVideNode *part = addChild(holder, name, type->nodeId(), rule);
            Instantiator::createComponents(part, type->nodeId(), true, false);
            return part;
        };
        ZuVideNode *station = addType(u"StationType"_s);
        ZuVideNode *tool = addPart(station, u"Tool"_s, base(BaseObjectType));
        ZuVideNode *cell = addType(u"CellType"_s, station->nodeId());
        ZuVideNode *toolOfCell = addPart(cell, u"Tool"_s, base(BaseObjectType));
        toolOfCell->setOverridedNode(tool);
        ZuVideNode *robot = addType(u"RobotType"_s, cell->nodeId());
        addPart(robot, u"Arm"_s, cell);
        // The Arm hangs below the Tool of StationType and is of RobotType, which itself inherits
        // from StationType. The types therefore contain each other, which the Optional rule makes
        // possible without an endless row of mandatory parts.
        const ZuVideNode *arm = addPart(tool, u"Arm"_s, robot, Optional);
        ZuVideNode *fineCell = addType(u"FineCellType"_s, cell->nodeId());
        {
            Shown<ModifyNodeDocument> modify(fineCell);
            // FineCellType narrows its Tool to RobotType, so a FineCellType brings a robot, which
            // in turn has an Arm.
            addOverride(modify, toolOfCell);
            modify.enter(u"Tool"_s, ModelNode::TypeDefinitionColumn, u"RobotType"_s);
            QCOMPARE(modify.ok(), u"ok");
        }

        ZuVideNode *armOfArm = arm->modelChildren().first();
        Shown<ModifyInstanceDeclarationDocument> modify(armOfArm);
        // The part gets a type whose Tool has the kind of part that is being edited. The edit has
        // to come to an end, though parts made on the way could serve as declarations for deeper
        // ones.
        modify.browse(modify.form->typeDefinition, fineCell);
        QCOMPARE(modify.ok(), u"ok");
        QVERIFY(armOfArm->typeDefinitionId() == fineCell->nodeId());
    }

    // The two values tell where a Speed came from: 11.0 is from MotorType, 22.0 from ServoType,
    // which overrides it. Once the Drive of PlantType is a ServoType like its override, both must
    // show 22.0.
    void overrideKeepsItsValuesWhenTheDeclarationGetsTheSameType()
    {
        const auto addSpeed = [](ZuVideNode *type, double value) {
            ZuVideNode *speed = addChild(type, u"Speed"_s, BaseDataVariableType, Mandatory);
            speed->setDataTypeId(Double);
            speed->setValueRank(-1);
            speed->setValue(UaValue(value));
            return speed;
        };
        ZuVideNode *motor = addType(u"MotorType"_s);
        ZuVideNode *servo = addType(u"ServoType"_s, motor->nodeId());
        ZuVideNode *speed = addSpeed(motor, 11.0);
        addSpeed(servo, 22.0)->setOverridedNode(speed);
        addChild(servo, u"Angle"_s, PropertyType, Mandatory);
        ZuVideNode *plant = addType(u"PlantType"_s);
        ZuVideNode *drive = addChild(plant, u"Drive"_s, motor->nodeId(), Mandatory);
        Instantiator::createComponents(drive, motor->nodeId(), true, false);
        ZuVideNode *type = addType(u"BigPlantType"_s, plant->nodeId());
        Shown<ModifyNodeDocument> ofType(type);
        addOverride(ofType, drive);
        // The override gets ServoType first. At this time the declaration is still a MotorType
        // whose Speed has 11.0.
        ofType.enter(u"Drive"_s, ModelNode::TypeDefinitionColumn, u"ServoType"_s);
        QCOMPARE(ofType.ok(), u"ok");

        Shown<ModifyInstanceDeclarationDocument> ofDrive(drive);
        // Now the declaration gets the type that its override already has. The override needs no
        // new parts, and the change of the declaration from 11.0 to 22.0 must not disturb what it
        // has.
        ofDrive.browse(ofDrive.form->typeDefinition, servo);
        QCOMPARE(ofDrive.ok(), u"ok");
        // data() turns the guarded pointer of modelChildren() into a plain one, so that both
        // entries of the list have the same type.
        for (ZuVideNode *holder : { drive, type->modelChildren().first().data() }) {
            // ServoType also brings Angle, so the position of Speed among the children says
            // nothing. The path finds it by its BrowseName.
            const ZuVideNode *part = Instantiator::nodeWithPath(holder, { speed->browseName() });
            QCOMPARE(part->value(), UaValue(22.0));
        }
    }

    /// Else new instances would lack it.
    void partWithAnEnteredValueBecomesNotOptional()
    {
        ZuVideNode *sensor = addType(u"SensorType"_s, BaseDataVariableType);
        ZuVideNode *other = addType(u"OtherSensorType"_s, BaseDataVariableType);
        for (const QString &name : { u"Range"_s, u"Unit"_s }) {
            // Both types have the same two parts and differ in the rule alone: Mandatory in
            // SensorType, Optional in OtherSensorType.
            addChild(sensor, name, PropertyType, Mandatory);
            addChild(other, name, PropertyType, Optional);
        }
        ZuVideNode *pump = addType(u"PumpType"_s);
        ZuVideNode *flow = addChild(pump, u"Flow"_s, sensor->nodeId(), Mandatory);
        Instantiator::createComponents(flow, sensor->nodeId(), true, false);
        // Unit is the last child and gets a value, Range stays without one. The two are otherwise
        // alike, so the value alone decides about their rules below.
        flow->modelChildren().last()->setValue(UaValue(u"%"_s));
        Shown<ModifyNodeDocument> modify(pump);
        modify.enter(u"Flow"_s, ModelNode::TypeDefinitionColumn, u"OtherSensorType"_s);
        QCOMPARE(modify.ok(), u"ok");
        // Range takes the rule of the new type. Unit stays Mandatory, as an optional part is left
        // out when an instance is made, and the entered "%" would be missing there.
        QVERIFY(flow->modelChildren().first()->modellingRule() == Optional);
        QVERIFY(flow->modelChildren().last()->modellingRule() == Mandatory);
    }

    // An instance has 7.5 where its type has no value. Changing the type from Double to Float
    // converts it, and the output lists just those variables whose values really differ from what
    // is declared now.
    void outputNamesNoVariableThatKeepsItsValue()
    {
        ZuVideNode *type = addType(u"PumpType"_s);
        ZuVideNode *speed = addChild(type, u"Speed"_s, BaseDataVariableType, Mandatory);
        speed->setDataTypeId(Double);
        speed->setValueRank(-1);
        const ZuVideNode *pump = Instantiator::createInstance(base(ObjectsFolder), type->nodeId(),
                                                              TestProject::own(), false, Organizes);
        pump->modelChildren().first()->setValue(UaValue(7.5));
        Shown<ModifyNodeDocument> modify(type);
        modify.enter(u"Speed"_s, ModelNode::DataTypeColumn, u"Float"_s);
        TraceLines trace;
        QCOMPARE(modify.ok(), u"ok");
        QVERIFY(!trace.take().contains(u"other declared values"));
        // The value was turned into a Float instead of being cleared or left as a Double, which
        // its variable would no longer allow.
        QCOMPARE(pump->modelChildren().first()->value().type(), UaValue::Float);
    }

    void variableTypeInheritsDataTypeAndRank()
    {
        // The form is opened directly on TwoStateDiscreteType, so data type and rank come from the
        // first supertype without any browsing.
        Shown<AddNodeDocument> add(base({ 2373, 0 })); // TwoStateDiscreteType
        add.type(add.form->name, u"SwitchType"_s);
        add.chooseNamespace(TestProject::own());
        QCOMPARE(add.ok(), u"ok");
        QVERIFY(named(u"SwitchType"_s)->dataTypeId() == Boolean);
        // ValueRank -2 means any rank. It is inherited as it is and not narrowed to Scalar for the
        // new type.
        QCOMPARE(named(u"SwitchType"_s)->valueRank(), -2);

        const Shown<AddNodeDocument> scalar(base({ 2755, 0 })); // StateVariableType
        // StateVariableType is Scalar. That locks the rank, and with it the array dimensions,
        // which a scalar can't have.
        QVERIFY(!scalar.form->valueRank->isEnabled() && !scalar.form->arrayDimensions->isEnabled());
    }

    // A row takes over the rank of its variable type as soon as the type is entered, and an
    // allowed data type is checked again at OK.
    void rowsKeepToWhatTheirVariableTypeAllows()
    {
        Shown<ModifyNodeDocument> modify(addType(u"A"_s));
        for (const QString &name : { u"Spectrum"_s, u"Level"_s }) {
            modify.addRow(u"Variable"_s, name);
            modify.enter(name, ModelNode::TypeDefinitionColumn, u"BaseDataVariableType"_s);
            // YArrayItemType is one-dimensional, so both rows go to rank 1 here.
            // BaseDataVariableType before it leaves the rank open, so the rank has to follow the
            // later choice.
            modify.enter(name, ModelNode::TypeDefinitionColumn, u"YArrayItemType"_s);
        }
        // Level leaves the array type again. At the end it must be Scalar with -1, while Spectrum,
        // which stayed, keeps 1.
        modify.enter(u"Level"_s, ModelNode::TypeDefinitionColumn, u"AnalogItemType"_s);
        TraceLines trace;
        modify.enter(u"Level"_s, ModelNode::DataTypeColumn, u"String"_s);
        QVERIFY(trace.take().contains(u"String cannot be chosen here, only Number or a subtype."));
        // The output already warned about String, but the row keeps it. OK is therefore refused
        // until Float, a subtype of Number, replaces it.
        QCOMPARE(modify.ok(), u"");
        modify.enter(u"Level"_s, ModelNode::DataTypeColumn, u"Float"_s);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(named(u"Spectrum"_s)->valueRank(), 1);
        QCOMPARE(named(u"Level"_s)->valueRank(), -1);
    }

    void declarationsKeepToWhatBindsThem()
    {
        ZuVideNode *speedType = addType(u"SpeedType"_s, BaseDataVariableType);
        speedType->setValueRank(-1);
        ZuVideNode *a = addType(u"A"_s);
        ZuVideNode *speed = addChild(a, u"Speed"_s, speedType->nodeId(), Mandatory);
        speed->setValueRank(-1);
        // The rank is bound by SpeedType, so it can't be chosen in the form of a declaration of
        // that type either.
        QVERIFY(!Shown<ModifyInstanceDeclarationDocument>(speed).form->valueRank->isEnabled());

        Shown<ModifyNodeDocument> modify(a);
        Messages messages;
        // Sets two dimensions on the row itself, past the cells of the table, which would not let
        // the user enter them. That leaves the check at OK as the one that has to find the
        // conflict.
        modify.form->childrenTable->rows().first()->setArrayDimensions({ 2, 2 });
        // The table hasn't seen the change on the row, so it is told here; otherwise there would
        // be nothing for OK to write.
        modify.form->childrenTable->setModified(true);
        QCOMPARE(modify.ok(), u"");
        QCOMPARE(messages.texts,
                 QStringList{ u"Speed needs the ValueRank Scalar, because SpeedType has that."_s });

        // Files need not link a copy to its declaration.
        ZuVideNode *part = addChild(addType(u"C"_s), u"Part"_s, a->nodeId(), Mandatory);
        ZuVideNode *copy = addChild(part, u"Speed"_s, BaseDataVariableType, Mandatory);
        // The copy is a plain BaseDataVariableType without a link. The bound is still found: its
        // holder is of type A, and A declares a Speed with Double.
        QVERIFY(VariableShape::of(copy).dataTypeBound() == Double);

        addChild(a, u"Stop"_s, {}, Mandatory);
        // B's Stop has no link to that of A either. The same name below a subtype is enough to
        // make it an override, whose mandatory rule can't be loosened, so the field is locked.
        ZuVideNode *stop = addChild(addType(u"B"_s, a->nodeId()), u"Stop"_s, {}, Mandatory);
        QVERIFY(!Shown<ModifyMethodDocument>(stop).form->modellingRule->isEnabled());
    }

    // Typing the name of an inherited part makes the row an override. It may tighten the rule of
    // the declaration but not loosen it, so Optional and None are both refused for the mandatory
    // Fan.
    void typedPartsAreNoLessMandatoryThanTheInheritedOnes()
    {
        ZuVideNode *type = addType(u"A"_s);
        addChild(type, u"Fan"_s, BaseObjectType, Mandatory);
        Messages messages;
        Shown<ModifyNodeDocument> modify(addType(u"B"_s, type->nodeId()));
        modify.addRow(u"Object"_s, u"Fan"_s);
        for (const QString &rule : { u"Optional"_s, u"None"_s }) {
            modify.enter(u"Fan"_s, ModelNode::ModellingRuleColumn, rule);
            QCOMPARE(modify.ok(), u"");
            QVERIFY(messages.texts.takeLast().contains(u"Fan is declared as mandatory"));
        }

        // Files may hold such a part.
        ZuVideNode *other = addType(u"C"_s, type->nodeId());
        // This Fan breaks the rule already before the edit. The document accepts the new Vent
        // nevertheless, since the check is for what the user entered and must not block unrelated
        // edits.
        addChild(other, u"Fan"_s, BaseObjectType, Optional);
        modify.document.setOtherTypeNode(other);
        modify.addRow(u"Object"_s, u"Vent"_s);
        QCOMPARE(modify.ok(), u"ok");
    }

    // Label moves from MotorType to a type below ServoType and is renamed in the same edit.
    // ServoType's override must not follow the new name, as the moved part is no longer above it.
    void overrideOfAPartThatMovesAndIsRenamedKeepsItsName()
    {
        ZuVideNode *motor = addType(u"MotorType"_s);
        ZuVideNode *label = addChild(motor, u"Label"_s, BaseDataVariableType, Mandatory);
        ZuVideNode *servo = addType(u"ServoType"_s, motor->nodeId());
        addChild(servo, u"Label"_s, BaseDataVariableType, Mandatory)->setOverridedNode(label);
        Shown<ModifyInstanceDeclarationDocument> modify(label);
        // OtherType is a subtype of ServoType, so the moved part now comes to lie below its own
        // former override.
        modify.browse(modify.form->parentNode, addType(u"OtherType"_s, servo->nodeId()));
        modify.type(modify.form->name, u"Text"_s);
        QCOMPARE(modify.ok(), u"ok");
        // ServoType keeps its Label; OtherType stands in the list too because a subtype counts as
        // a child here.
        QCOMPARE(childNames(servo), u"Label OtherType");
        QCOMPARE(label->overridedNode(), nullptr); // else instances of OtherType lack a Label
    }

    // Two changes in one edit: Speed becomes Pace, and the new supertype brings a Speed. Matching
    // by the old name would make Pace an override of the foreign Speed, and the instance would
    // have one part where two are due.
    void renamedPartOverridesNothingOfAnotherSupertype()
    {
        ZuVideNode *motor = addType(u"MotorType"_s);
        ZuVideNode *device = addType(u"DeviceType"_s);
        for (ZuVideNode *type : { motor, device })
            addChild(type, u"Speed"_s, BaseDataVariableType, Mandatory);
        const ZuVideNode *instance = Instantiator::createInstance(
            base(ObjectsFolder), motor->nodeId(), TestProject::own(), false, Organizes);
        Shown<ModifyNodeDocument> modify(motor);
        modify.enter(u"Speed"_s, ModelNode::NameColumn, u"Pace"_s);
        modify.browse(modify.form->parentNode, device);
        QCOMPARE(modify.ok(), u"ok");
        // Pace is the renamed part that was there, and Speed is added from DeviceType.
        QCOMPARE(childNames(instance), u"Pace Speed");
    }

    /// By a new row above them, and by another supertype.
    void partsBecomeMandatoryWithTheInheritedOnes()
    {
        ZuVideNode *motor = addType(u"MotorType"_s);
        ZuVideNode *servo = addType(u"ServoType"_s, motor->nodeId());
        ZuVideNode *other = addType(u"OtherType"_s);
        ZuVideNode *hall = addType(u"HallType"_s);
        // Gives the type an optional Gear and the hall a part of that type, which has no Gear at
        // first. The edit then brings a mandatory Gear into a supertype. Gear has to become
        // mandatory, and the part in the hall, which could do without it before, must receive one.
        const auto makeMandatory = [hall](ZuVideNode *type, const std::function<void()> &edit) {
            const ZuVideNode *gear = addChild(type, u"Gear"_s, BaseObjectType, Optional);
            const ZuVideNode *part
                = addChild(hall, type->browseName().name(), type->nodeId(), Mandatory);
            edit();
            QVERIFY(gear->modellingRule() == Mandatory);
            QCOMPARE(childNames(part), u"Gear");
            QVERIFY(part->modelChildren().first()->modellingRule() == Mandatory);
        };
        makeMandatory(servo, [motor] {
            Shown<ModifyNodeDocument> modify(motor);
            // A row without an entered rule is Mandatory, which is what forces the Gear of the
            // subtype to change as well.
            modify.addRow(u"Object"_s, u"Gear"_s);
            QCOMPARE(modify.ok(), u"ok");
        });
        // Relies on the call before it: MotorType has its mandatory Gear from there, and choosing
        // it as supertype is enough.
        makeMandatory(other, [motor, other] {
            Shown<ModifyNodeDocument> modify(other);
            modify.browse(modify.form->parentNode, motor);
            QCOMPARE(modify.ok(), u"ok");
        });
    }

    /// In a subtype, and in a part of that type.
    void typedPartsHaveTheRankOfTheInheritedOnes()
    {
        ZuVideNode *motor = addType(u"MotorType"_s);
        for (const QString &name : { u"Curve"_s, u"Limits"_s, u"Level"_s })
            addChild(motor, name, BaseDataVariableType, Optional)->setValueRank(1);
        // The first part is Curve, which also gets a length of 5, and the last is Level. Together
        // the three cover a fixed rank with a length, one without, and a rank that leaves a
        // choice.
        motor->modelChildren().first()->setArrayDimensions({ 5 });
        motor->modelChildren().last()->setValueRank(-3); // a list or not

        // Takes either kind of document, since a subtype and a part of the type should behave
        // alike. The second argument is the node whose components are compared at the end.
        const auto typeParts = [](auto &&shown, const ZuVideNode *holder) {
            const auto set = [&](const QString &child, const QString &title, const QString &text) {
                User::enter(shown.form->childrenTable,
                            User::cellBelow(shown.cell(child, ModelNode::NodeClassColumn), title),
                            text);
            };
            // The names repeat the inherited parts, so the rows stand for them and start from
            // their ranks where these are fixed.
            for (const QString &name : { u"Curve"_s, u"Limits"_s, u"Level"_s })
                shown.addRow(u"Variable"_s, name);
            set(u"Level"_s, u"ValueRank"_s, u"Scalar"_s);
            set(u"Limits"_s, u"Value"_s, u"7"_s);
            Messages messages;
            QCOMPARE(shown.ok(), u"");
            // One message for three rows: Level may be Scalar, since -3 allows a single value or a
            // list. Limits is bound to one dimension and was turned into a scalar by the entered
            // 7.
            QCOMPARE(messages.texts,
                     QStringList{ u"Limits needs the ValueRank OneDimension, because it is "
                                  "declared with that."_s });
            set(u"Limits"_s, u"ValueRank"_s, u"OneDimension"_s);
            // The renamed row stands for no inherited part any more and has to fall back to
            // Scalar. The new row under the old name takes up the rank 1 and the length 5 of Curve
            // in its place.
            shown.enter(u"Curve"_s, ModelNode::NameColumn, u"Speed"_s);
            shown.addRow(u"Variable"_s, u"Curve"_s);
            QCOMPARE(shown.ok(), u"ok");
            // Collected by name, so the comparison doesn't depend on the order of the components.
            QMap<QString, std::pair<int, QList<quint32>>> ranks;
            for (const ZuVideNode *part : forwardTargets(holder, HasComponent))
                ranks[part->browseName().name()] = { part->valueRank(), part->arrayDimensions() };
            // Speed has -1 although it began as Curve with rank 1. Level keeps the Scalar that was
            // entered, and Limits has one dimension without a length, as in MotorType.
            QCOMPARE(ranks,
                     (decltype(ranks){ { u"Curve"_s, { 1, { 5 } } },
                                       { u"Level"_s, { -1, {} } },
                                       { u"Limits"_s, { 1, {} } },
                                       { u"Speed"_s, { -1, {} } } }));
        };
        ZuVideNode *servo = addType(u"ServoType"_s, motor->nodeId());
        typeParts(Shown<ModifyNodeDocument>(servo), servo);
        // The same entries again below a part of type MotorType. Here the names are bound by the
        // type of the part instead of by a supertype.
        ZuVideNode *part
            = addChild(addType(u"DriveType"_s), u"Motor"_s, motor->nodeId(), Mandatory);
        typeParts(Shown<ModifyInstanceDeclarationDocument>(part), part);
    }

    /// By another supertype, or another parent.
    void existingPartsNeedTheRankOfInheritedOnes()
    {
        ZuVideNode *motor = addType(u"MotorType"_s);
        addChild(motor, u"Curve"_s, BaseDataVariableType, Mandatory)->setValueRank(1);
        ZuVideNode *servo = addType(u"ServoType"_s, motor->nodeId());
        ZuVideNode *other = addType(u"OtherType"_s);
        // This Curve was made on its own and is a scalar. It becomes a part that repeats an
        // inherited one only through the moves below, and the user has to be told, since nothing
        // says which rank was meant.
        ZuVideNode *curve = addChild(other, u"Curve"_s, BaseDataVariableType, Mandatory);

        // Moves by the parent field, which is the supertype for a type and the holder for a
        // declaration. Both must be refused with the same message.
        const auto moveTo = [](auto &&shown, ZuVideNode *parent) {
            Messages messages;
            shown.browse(shown.form->parentNode, parent);
            QCOMPARE(shown.ok(), u"");
            QVERIFY(messages.texts.value(0).contains(u"Curve needs the ValueRank OneDimension"));
        };
        moveTo(Shown<ModifyNodeDocument>(other), motor);
        // ServoType itself has no Curve. The conflict comes from MotorType above it, so the check
        // has to look through the supertypes of the new parent.
        moveTo(Shown<ModifyInstanceDeclarationDocument>(curve), servo);
    }

    // Unlike a part that merely has the same name, an override already follows its declaration.
    // When the new supertype has rank 1 instead of -1, the override takes that rank without a
    // message.
    void overridesFollowTheRankOfAnotherSupertype()
    {
        ZuVideNode *motor = addType(u"MotorType"_s);
        ZuVideNode *scalar = addChild(motor, u"Curve"_s, BaseDataVariableType, Mandatory);
        scalar->setValueRank(-1);
        ZuVideNode *other = addType(u"OtherType"_s);
        addChild(other, u"Curve"_s, BaseDataVariableType, Mandatory)->setValueRank(1);
        ZuVideNode *servo = addType(u"ServoType"_s, motor->nodeId());
        ZuVideNode *curve = addChild(servo, u"Curve"_s, BaseDataVariableType, Mandatory);
        curve->setOverridedNode(scalar);
        curve->setValueRank(-1);

        Shown<ModifyNodeDocument> modify(servo);
        modify.browse(modify.form->parentNode, other);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(curve->valueRank(), 1);
    }

    /// Its instances, and parts of that type, would go on as they are.
    void newPartsHaveTheRankThatSubtypesChose()
    {
        ZuVideNode *motor = addType(u"MotorType"_s);
        ZuVideNode *servo = addType(u"ServoType"_s, motor->nodeId());
        ZuVideNode *curve = addChild(servo, u"Curve"_s, BaseDataVariableType, Mandatory);
        curve->setValueRank(1);
        Messages messages;
        Shown<ModifyNodeDocument> modify(motor);
        // The new row is a scalar by default, while the Curve of the subtype is a list. Accepting
        // it would make the subtype contradict its supertype.
        modify.addRow(u"Variable"_s, u"Curve"_s);
        QCOMPARE(modify.ok(), u"");
        QCOMPARE(messages.texts,
                 QStringList{ u"The subtype ServoType declares Curve with the ValueRank "
                              "OneDimension."_s });
        User::enter(
            modify.form->childrenTable,
            User::cellBelow(modify.cell(u"Curve"_s, ModelNode::NodeClassColumn), u"ValueRank"_s),
            u"OneDimension"_s);
        QCOMPARE(modify.ok(), u"ok");
        // The way out is to change the new row. The Curve of ServoType isn't touched, as instances
        // already use it.
        QCOMPARE(curve->valueRank(), 1);
    }

    /// It may get another name then.
    void typedPartIsNoListAfterACancelledQuestion()
    {
        ZuVideNode *motor = addType(u"MotorType"_s);
        addChild(motor, u"Curve"_s, BaseDataVariableType, Optional)->setValueRank(1);
        ZuVideNode *servo = addType(u"ServoType"_s, motor->nodeId());
        // An instance is what makes the abstract type impossible, so OK fails after the rows have
        // been looked at.
        Instantiator::createInstance(base(ObjectsFolder), servo->nodeId(), TestProject::own(),
                                     false, Organizes);

        Shown<ModifyNodeDocument> modify(servo);
        modify.addRow(u"Variable"_s, u"Curve"_s);
        User::click(modify.form->isAbstract);
        Messages messages;
        QCOMPARE(modify.ok(), u""); // it has an instance
        QCOMPARE(messages.titles.size(), 1);
        // Takes back the reason for the refusal. The same form is used on, with whatever the
        // failed attempt left in its row.
        User::click(modify.form->isAbstract);
        modify.enter(u"Curve"_s, ModelNode::NameColumn, u"Speed"_s);
        QCOMPARE(modify.ok(), u"ok");
        // Speed repeats no inherited part, so it has to be a scalar and not the list that Curve
        // would have been.
        QCOMPARE(forwardTargets(servo, HasComponent).constFirst()->valueRank(), -1);
    }

    // A placeholder has its name in angle brackets, and they come and go with the rule. The name
    // is shared with overrides in subtypes, but an instance keeps the name it was made with.
    void bracketsFollowTheRuleButNotIntoInstances()
    {
        ZuVideNode *type = addType(u"PlantType"_s);
        ZuVideNode *fan = addChild(type, u"Fan"_s, BaseObjectType, Mandatory);
        const ZuVideNode *plant = Instantiator::createInstance(
            base(ObjectsFolder), type->nodeId(), TestProject::own(), false, Organizes);
        ZuVideNode *subtype = addType(u"BigPlantType"_s, type->nodeId());
        ZuVideNode *overriding = addChild(subtype, u"Fan"_s, BaseObjectType, Mandatory);
        overriding->setOverridedNode(fan);
        const ZuVideNode *bigPlant = Instantiator::createInstance(
            base(ObjectsFolder), subtype->nodeId(), TestProject::own(), false, Organizes);

        Shown<ModifyNodeDocument> ofType(type);
        ofType.enter(u"Fan"_s, ModelNode::ModellingRuleColumn, u"OptionalPlaceholder"_s);
        QCOMPARE(ofType.ok(), u"ok");
        // Reads the names in the order subtype, plant and big plant. With the name of fan in
        // front, one text of four names shows who followed: the first two do, the last two stay
        // Fan.
        const auto names
            = [&] { return childNames(subtype) + childNames(plant) + childNames(bigPlant); };
        QCOMPARE(fan->displayName().text() + names(), u"<Fan><Fan>FanFan");

        Shown<ModifyInstanceDeclarationDocument> ofFan(fan);
        ofFan.type(ofFan.form->name, u"Blower"_s);
        // The typed name has no brackets. They are added at once in the form, since the rule is
        // still OptionalPlaceholder.
        QCOMPARE(ofFan.form->browseName->name(), u"<Blower>");
        User::choose(ofFan.form->modellingRule, u"Optional"_s);
        QCOMPARE(ofFan.ok(), u"ok");
        QCOMPARE(fan->displayName().text() + names(), u"BlowerBlowerFanFan");

        // The BrowseName is changed apart from the name here. On the way back to Optional the
        // DisplayName loses its brackets and nothing else, so it reads Blower and not Ventilator.
        User::choose(ofFan.form->modellingRule, u"OptionalPlaceholder"_s);
        ofFan.type(ofFan.form->browseName, u"Ventilator"_s);
        User::choose(ofFan.form->modellingRule, u"Optional"_s);
        QCOMPARE(ofFan.form->displayName->text(), u"Blower");
    }

    /// Below a part of a type as in the type itself.
    void newDeclarationCountsForPartsThatInstancesHave()
    {
        ZuVideNode *motor = addType(u"MotorType"_s);
        ZuVideNode *note = addChild(motor, u"Note"_s, BaseDataVariableType, Optional);
        note->setDescription({ u"Any"_s, {} });
        ZuVideNode *type = addType(u"PlantType"_s);
        ZuVideNode *drive = addChild(type, u"Drive"_s, motor->nodeId(), Mandatory);
        ZuVideNode *plant = Instantiator::createInstance(base(ObjectsFolder), type->nodeId(),
                                                         TestProject::own(), false, Organizes);
        ZuVideNode *driveOfPlant = plant->modelChildren().first();
        // Adds the optional Note to the instance alone. The Drive of PlantType doesn't have it, so
        // the part of the instance goes back to the declaration in MotorType and its description
        // "Any".
        Instantiator::createComponentsRecursive(driveOfPlant, note, HasComponent, false, true);
        const ZuVideNode *part = driveOfPlant->modelChildren().first();
        QCOMPARE(part->description().text(), u"Any"_s);

        Shown<ModifyInstanceDeclarationDocument> modify(drive);
        // The new Note lies below the Drive and is nearer to the instance than the one in
        // MotorType. The existing part has to change over to it and take its description.
        modify.addRow(u"Variable"_s, u"Note"_s);
        User::enter(
            modify.form->childrenTable,
            User::cellBelow(modify.cell(u"Note"_s, ModelNode::NameColumn), u"Description"_s),
            u"Of the drive"_s);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(part->description().text(), u"Of the drive"_s);
    }

    // A copy made in the table stands for a node that doesn't exist yet, and here its model is
    // removed in the same edit. The value 7.5 lies on a part below the row, which the table
    // doesn't show, so it has to be carried over before the removal.
    void copiedDeclarationKeepsTheValuesOfItsParts()
    {
        ZuVideNode *motor = addType(u"MotorType"_s);
        ZuVideNode *declared = addChild(motor, u"Power"_s, BaseDataVariableType, Mandatory);
        ZuVideNode *type = addType(u"PlantType"_s);
        ZuVideNode *drive = addChild(type, u"Drive"_s, motor->nodeId(), Mandatory);
        Instantiator::createComponents(drive, motor->nodeId(), true, false);
        drive->modelChildren().first()->setValue(UaValue(7.5));

        Shown<ModifyNodeDocument> modify(type);
        User::click(modify.form->childrenTable, modify.cell(u"Drive"_s, ModelNode::CopyColumn));
        // A copy of a copy: Drive3 comes from Drive2, which is itself just a row, so both have to
        // lead back to the one existing Drive.
        User::click(modify.form->childrenTable, modify.cell(u"Drive2"_s, ModelNode::CopyColumn));
        modify.removeRow(u"Drive"_s); // the copies are made of what is gone then
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(childNames(type), u"Drive2 Drive3");
        for (const ZuVideNode *copy : type->modelChildren()) {
            // value(0) gives null for a copy without parts, so the test fails with a message
            // instead of reading beyond the list.
            const ZuVideNode *power = copy->modelChildren().value(0);
            QVERIFY(power && power->modellingRule() == Mandatory);
            QCOMPARE(power->value().getDouble(), 7.5);
            // The link goes to the declaration in MotorType. The Power of the deleted Drive would
            // be no lasting target.
            QCOMPARE(power->instanceDeclarationNode(), declared);
        }
    }

    // Moving a declaration up and down again between a type and its subtype changes nothing for
    // instances of the subtype, which has the part either way. The same nodes must stay, along
    // with the values on the declaration and on the instance.
    void declarationThatMovesToTheSupertypeKeepsTheValuesOfItsParts()
    {
        ZuVideNode *motor = addType(u"MotorType"_s);
        addChild(motor, u"Power"_s, BaseDataVariableType, Mandatory);
        ZuVideNode *type = addType(u"PlantType"_s);
        ZuVideNode *subtype = addType(u"BigPlantType"_s, type->nodeId());
        ZuVideNode *drive = addChild(subtype, u"Drive"_s, motor->nodeId(), Mandatory);
        Instantiator::createComponents(drive, motor->nodeId(), true, false);
        ZuVideNode *power = drive->modelChildren().first();
        power->setValue(UaValue(7.5));
        const ZuVideNode *plant = Instantiator::createInstance(
            base(ObjectsFolder), subtype->nodeId(), TestProject::own(), false, Organizes);
        const ZuVideNode *powerOfPlant = plant->modelChildren().first()->modelChildren().first();

        Shown<ModifyInstanceDeclarationDocument> modify(drive);
        // Up to PlantType first, then back. On the way back PlantType loses the part, and the
        // instance must not lose it along with that.
        for (ZuVideNode *parent : { type, subtype }) {
            modify.browse(modify.form->parentNode, parent);
            QCOMPARE(modify.ok(), u"ok");
            QCOMPARE(drive->modelParent(), parent);
            QCOMPARE(power->value().getDouble(), 7.5);
            QCOMPARE(powerOfPlant->value().getDouble(), 7.5);
        }
    }

    void mandatoryPartLeavesAnOverrideAndComesBack()
    {
        ZuVideNode *motor = addType(u"MotorType"_s);
        addChild(motor, u"Power"_s, BaseDataVariableType, Mandatory);
        ZuVideNode *type = addType(u"PlantType"_s);
        ZuVideNode *drive = addChild(type, u"Drive"_s, motor->nodeId(), Mandatory);
        Instantiator::createComponents(drive, motor->nodeId(), true, false);
        ZuVideNode *subtype = addType(u"BigPlantType"_s, type->nodeId());
        Shown<ModifyNodeDocument> ofSubtype(subtype);
        ofSubtype.addRow(u"Object"_s, u"Drive"_s);
        // By this the row, which overrides Drive, gets a part Power of its own, the one that is
        // moved below.
        ofSubtype.enter(u"Drive"_s, ModelNode::TypeDefinitionColumn, u"MotorType"_s);
        QCOMPARE(ofSubtype.ok(), u"ok");
        ZuVideNode *overriding = subtype->modelChildren().first();
        QCOMPARE(childNames(overriding), u"Power");
        const ZuVideNode *plant = Instantiator::createInstance(
            base(ObjectsFolder), subtype->nodeId(), TestProject::own(), false, Organizes);
        const ZuVideNode *driveOfPlant = plant->modelChildren().first();
        // The value is entered in the instance. It shows later whether the Power found there is
        // the former part or a new one.
        driveOfPlant->modelChildren().first()->setValue(UaValue(7.5));

        Messages messages;
        messages.answers = { UserMessage::Answer::Yes };
        ZuVideNode *power = overriding->modelChildren().first();
        Shown<ModifyInstanceDeclarationDocument> modify(power);
        // Power goes from the Drive to the subtype itself. MotorType still demands a Power in
        // every drive, so the question about a mandatory part comes first, and the drive of the
        // instance gets a new, empty one in place of the moved one.
        modify.browse(modify.form->parentNode, subtype);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(childNames(overriding), u"");
        QVERIFY(driveOfPlant->modelChildren().first()->value().isNull()); // a new one
        // The moved part returns and takes its place again. In the instance the former node with
        // 7.5 comes back too, and none may be left over beside the Drive.
        modify.browse(modify.form->parentNode, overriding);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(power->modelParent(), overriding);
        QCOMPARE(childNames(plant), u"Drive");
        QCOMPARE(driveOfPlant->modelChildren().first()->value(), UaValue(7.5));
    }

    // A copy that is still a row has to follow the type when the same edit also moves it to
    // another model. Its parts are made from those of Drive, whose ids change at the same time.
    void copiedDeclarationMovesToALowerModelWithItsParts()
    {
        ZuVideNode *type = addType(u"PlantType"_s);
        addChild(addChild(type, u"Drive"_s, BaseObjectType, Mandatory), u"Power"_s, PropertyType,
                 Mandatory);
        Shown<ModifyNodeDocument> modify(type);
        // Puts the type in the higher model first, so that the second change of namespace leads
        // down.
        modify.chooseNamespace(TestProject::own(2));
        QCOMPARE(modify.ok(), u"ok");
        User::click(modify.form->childrenTable, modify.cell(u"Drive"_s, ModelNode::CopyColumn));
        // The way down is open because Drive and Power depend on nothing above own().
        modify.chooseNamespace(TestProject::own());
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(childNames(type), u"Drive Drive2");
        for (const ZuVideNode *drive : type->modelChildren())
            QCOMPARE(childNames(drive), u"Power");
    }

    // Sensor refers to Alarm inside the Valve. The copies below the override have to refer to each
    // other; a copied reference that still led to the Alarm of PlantType would tie the two valves
    // together.
    void partsOfAnOverrideReferToEachOther()
    {
        ZuVideNode *type = addType(u"PlantType"_s);
        ZuVideNode *valve = addChild(type, u"Valve"_s, BaseObjectType, Mandatory);
        addChild(valve, u"Sensor"_s, BaseObjectType, Mandatory)
            ->addReference(addChild(valve, u"Alarm"_s, BaseObjectType, Mandatory), HasEventSource);
        ZuVideNode *subtype = addType(u"BigPlantType"_s, type->nodeId());
        Shown<ModifyNodeDocument> modify(subtype);
        modify.addRow(u"Object"_s, u"Valve"_s);
        QCOMPARE(modify.ok(), u"ok");
        QStringList references;
        for (const ZuVideNode *part : subtype->modelChildren().first()->modelChildren()) {
            for (const ZuVideNode *target : forwardTargets(part, HasEventSource)) {
                // Source and target must have the same holder. Comparing the holders covers this
                // without knowing the copied nodes beforehand.
                QCOMPARE(target->modelParent(), part->modelParent());
                references << part->browseName().name() + u' ' + target->browseName().name();
            }
        }
        QCOMPARE(references, QStringList{ u"Sensor Alarm"_s });
    }

    // When the declaration is deleted, the override stays as a part of its own. The reference
    // between its parts was taken over from the declaration and must not vanish with it.
    void partsOfAnOverrideKeepTheirReferencesWhenTheDeclarationGoes()
    {
        ZuVideNode *type = addType(u"PlantType"_s);
        ZuVideNode *valve = addChild(type, u"Valve"_s, BaseObjectType, Mandatory);
        addChild(valve, u"Sensor"_s, BaseObjectType, Mandatory)
            ->addReference(addChild(valve, u"Alarm"_s, BaseObjectType, Mandatory), HasEventSource);
        ZuVideNode *subtype = addType(u"BigPlantType"_s, type->nodeId());
        Shown<ModifyNodeDocument> ofSubtype(subtype);
        ofSubtype.addRow(u"Object"_s, u"Valve"_s);
        QCOMPARE(ofSubtype.ok(), u"ok");
        Messages messages;
        messages.answers = { UserMessage::Answer::Yes };
        Shown<ModifyNodeDocument> ofType(type);
        ofType.removeRow(u"Valve"_s);
        QCOMPARE(ofType.ok(), u"ok");
        // Searched anew by path after the edit, so the test doesn't depend on whether the parts
        // were kept or made again.
        ZuVideNode *sensor = Instantiator::nodeWithPath(
            subtype, { { u"Valve"_s, TestProject::own() }, { u"Sensor"_s, TestProject::own() } });
        QVERIFY(sensor);
        QCOMPARE(forwardTargets(sensor, HasEventSource).size(), 1);
    }

    /// As those of a transition lead to its states.
    void referencesOfAnOverrideLeadToThePartsOfItsType()
    {
        ZuVideNode *type = addType(u"PlantType"_s);
        ZuVideNode *valve = addChild(type, u"Valve"_s, BaseObjectType, Mandatory);
        ZuVideNode *sensor = addChild(type, u"Sensor"_s, BaseObjectType, Mandatory);
        ZuVideNode *alarm = addChild(type, u"Alarm"_s, BaseObjectType, Mandatory);
        valve->addReference(sensor, HasEventSource);
        ZuVideNode *subtype = addType(u"BigPlantType"_s, type->nodeId());
        Shown<ModifyNodeDocument> modify(subtype);
        // Reads the targets of the overriding Valve, which is the first child of the subtype here,
        // again at each step.
        const auto targets
            = [&] { return forwardTargets(subtype->modelChildren().first(), HasEventSource); };
        modify.addRow(u"Object"_s, u"Valve"_s);
        QCOMPARE(modify.ok(), u"ok");
        // No own Sensor exists in the subtype, so the reference of the override leads to the
        // inherited one.
        QCOMPARE(targets(), QList{ sensor });
        modify.addRow(u"Object"_s, u"Sensor"_s);
        QCOMPARE(modify.ok(), u"ok");
        // Now the subtype has a Sensor of its own, and the reference has to move over to it.
        // Leading to both, or still to the old one, would be wrong for this type.
        QCOMPARE(targets(), QList{ subtype->modelChildren().last().data() });
        modify.removeRow(u"Sensor"_s);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(targets(), QList{ sensor });

        // A reference added to the declaration by hand reaches the override as well, and its
        // removal does too. The reference to the Sensor that the override already had isn't
        // touched by either.
        UaReference *added = ReferenceEditing::add(valve, alarm, HasEventSource);
        QCOMPARE(targets(), (QList{ alarm, sensor }));
        ReferenceEditing::remove(added);
        QCOMPARE(targets(), QList{ sensor });
        // Takes away the reference of the override itself. From here on its references differ from
        // those of the declaration, so the next addition to the declaration leaves it alone.
        ReferenceEditing::remove(
            subtype->modelChildren().first()->reference(sensor->nodeId(), HasEventSource, false));
        QVERIFY(ReferenceEditing::add(valve, alarm, HasEventSource));
        QCOMPARE(targets(), QList<ZuVideNode *>()); // it has its own
    }

    /// As a transition, which leads to one state alone.
    void overrideKeepsItsStateWhenTheDeclarationGetsItsType()
    {
        constexpr BaseNodeId toState{ 52 };
        ZuVideNode *door = addType(u"DoorType"_s);
        ZuVideNode *move = addChild(door, u"Move"_s, BaseObjectType, Mandatory);
        // The reference is a ToState, and a transition may have a single one. DoorType's Move
        // leads to Shut, and the Move in GateType, which overrides it, leads to Locked.
        move->addReference(addChild(door, u"Shut"_s, BaseObjectType, Mandatory), toState);
        ZuVideNode *gate = addType(u"GateType"_s, door->nodeId());
        ZuVideNode *lock = addChild(gate, u"Move"_s, BaseObjectType, Mandatory);
        lock->setOverridedNode(move);
        lock->addReference(addChild(gate, u"Locked"_s, BaseObjectType, Mandatory), toState);
        ZuVideNode *house = addType(u"HouseType"_s);
        ZuVideNode *entry = addChild(house, u"Entry"_s, door->nodeId(), Mandatory);
        Instantiator::createComponents(entry, door->nodeId(), true, false);
        // The parts have to exist before this call, as it draws the references between them after
        // the pattern of the type.
        Instantiator::addAdditionalForwardReferences(entry);
        ZuVideNode *villa = addType(u"VillaType"_s, house->nodeId());
        Shown<ModifyNodeDocument> ofSubtype(villa);
        addOverride(ofSubtype, entry);
        // The override in VillaType gets GateType first, so its Move already leads to the Locked
        // state.
        ofSubtype.enter(u"Entry"_s, ModelNode::TypeDefinitionColumn, u"GateType"_s);
        QCOMPARE(ofSubtype.ok(), u"ok");

        Shown<ModifyNodeDocument> modify(house);
        // Another supertype and another type for Entry are written in one edit. Both changes go
        // through to the override in VillaType, and each could bring the reference of Move again.
        modify.browse(modify.form->parentNode, addType(u"BuildingType"_s));
        modify.enter(u"Entry"_s, ModelNode::TypeDefinitionColumn, u"GateType"_s);
        QCOMPARE(modify.ok(), u"ok");
        const ZuVideNode *copy = Instantiator::nodeWithPath(
            villa, { { u"Entry"_s, TestProject::own() }, { u"Move"_s, TestProject::own() } });
        // One target and not two: Shut from the time as a DoorType must not remain beside Locked,
        // nor may Locked be there twice.
        QCOMPARE(forwardTargets(copy, toState).size(), 1);
    }

    void higherModelsAreMarkedWhenTheirReferencesLeadToAnOverride()
    {
        ZuVideNode *type = addType(u"PlantType"_s);
        ZuVideNode *sensor = addChild(type, u"Sensor"_s, BaseObjectType, Mandatory);
        ZuVideNode *subtype = addType(u"BigPlantType"_s, type->nodeId());
        // The highest type in the chain lies in own(2), and its Valve refers to the Sensor of
        // PlantType two levels above. An edit in own() can therefore change a reference that is
        // saved with own(2).
        ZuVideNode *higher = BaseModel::addSubtype(subtype->nodeId(), { 1001, TestProject::own(2) },
                                                   u"HugePlantType"_s);
        ZuVideNode *valve
            = BaseModel::addChild(higher, ZuVideNode::Object, { 5001, TestProject::own(2) },
                                  u"Valve"_s, BaseObjectType, Mandatory);
        valve->addReference(sensor, HasEventSource);
        // Overrides Sensor in BigPlantType, looks which type holds the target of the Valve's
        // reference, and removes the override again. The last step puts the model back, so the
        // second call starts from the same state.
        const auto override = [&](const QString &expected) {
            Shown<ModifyNodeDocument> modify(subtype);
            modify.addRow(u"Object"_s, u"Sensor"_s);
            QCOMPARE(modify.ok(), u"ok");
            QCOMPARE(
                forwardTargets(valve, HasEventSource).value(0)->modelParent()->browseName().name(),
                expected);
            modify.removeRow(u"Sensor"_s);
            QCOMPARE(modify.ok(), u"ok");
        };
        // Building the types may have left marks. They are taken away, so that what is found below
        // comes from the edit.
        TestProject::takeModified();
        override(u"BigPlantType"_s);
        QVERIFY(TestProject::takeModified().contains(TestProject::own(2)));
        // A locked model can't be written. The reference then has to stay with the Sensor of
        // PlantType, though the nearer one exists during the edit.
        ModelLocking::createInstace()->lockModel(TestProject::own(2));
        override(u"PlantType"_s);
    }

    // A part may hang on its holder by one aggregating reference. When the kind of reference
    // changes on a declaration, the override has to exchange its own reference and must not get a
    // second one.
    void partsHangByOneReference()
    {
        ZuVideNode *motor = addType(u"MotorType"_s);
        addChild(motor, u"Speed"_s, BaseDataVariableType, Mandatory);
        ZuVideNode *type = addType(u"PlantType"_s);
        ZuVideNode *drive = addChild(type, u"Drive"_s, motor->nodeId(), Mandatory);
        ZuVideNode *speed = addChild(drive, u"Speed"_s, BaseDataVariableType, Mandatory);
        // Links the Speed of the Drive to that of MotorType by hand, in place of the Instantiator.
        speed->setInstanceDeclarationNode(motor->modelChildren().first());
        ZuVideNode *subtype = addType(u"BigPlantType"_s, type->nodeId());
        Shown<ModifyNodeDocument> modify(subtype);
        modify.addRow(u"Object"_s, u"Drive"_s);
        modify.enter(u"Drive"_s, ModelNode::TypeDefinitionColumn, u"MotorType"_s);
        QCOMPARE(modify.ok(), u"ok");

        const ZuVideNode *overriding = subtype->modelChildren().first();
        ZuVideNode *ownSpeed = overriding->modelChildren().first();
        // Lists the kinds of the references that lead from the override to its parts. It has a
        // single part, so one name in the text means one reference, and a second reference would
        // show as a second name.
        const auto references = [&] {
            QStringList types;
            for (const UaReference *reference : forwardReferences(overriding, Aggregates))
                types << base(reference->referenceType())->browseName().name();
            return types.join(u' ');
        };
        const auto choose = [](ZuVideNode *node, const QString &referenceType) {
            Shown<ModifyInstanceDeclarationDocument> ofNode(node);
            ofNode.type(ofNode.form->referenceType, referenceType);
            QCOMPARE(ofNode.ok(), u"ok");
        };
        // Changes the declaration in PlantType. The override hasn't chosen anything itself, so it
        // follows there and back.
        choose(speed, u"HasOrderedComponent"_s);
        QCOMPARE(references(), u"HasOrderedComponent");
        choose(speed, u"HasComponent"_s);
        QCOMPARE(references(), u"HasComponent");
        // This time the reference is chosen on the part of the override. A later edit of
        // PlantType, here an unrelated new Valve, must not bring back the HasComponent of the
        // declaration.
        choose(ownSpeed, u"HasOrderedComponent"_s);
        Shown<ModifyNodeDocument> ofType(type);
        ofType.addRow(u"Object"_s, u"Valve"_s);
        QCOMPARE(ofType.ok(), u"ok");
        QCOMPARE(references(), u"HasOrderedComponent"); // as it was chosen
    }

    /// As a state that leaves its machine, and comes back.
    void noInstanceRefersToADeclarationThatMovedAway()
    {
        ZuVideNode *type = addType(u"PlantType"_s);
        ZuVideNode *valve = addChild(type, u"Valve"_s, BaseObjectType, Mandatory);
        ZuVideNode *sensor = addChild(type, u"Sensor"_s, BaseObjectType, Mandatory);
        valve->addReference(sensor, HasEventSource);
        // Fills the plant from the type, draws the references between its parts, and gives back
        // its Valve. The references come second, because both their ends must exist.
        const auto valveOf = [type](ZuVideNode *plant) {
            Instantiator::createComponents(plant, type->nodeId(), true, true);
            Instantiator::addAdditionalForwardReferences(plant);
            return Instantiator::nodeWithPath(plant, { { u"Valve"_s, TestProject::own() } });
        };
        // One plant stands by itself below Objects, the other is a part of SiteType, to which the
        // sensor moves. The two have to end differently.
        const ZuVideNode *alone
            = valveOf(addChild(base(ObjectsFolder), u"Plant"_s, type->nodeId()));
        ZuVideNode *site = addType(u"SiteType"_s);
        const ZuVideNode *part = valveOf(addChild(site, u"Plant"_s, type->nodeId(), Mandatory));
        const auto targetOf
            = [](const ZuVideNode *node) { return forwardTargets(node, HasEventSource).value(0); };

        Shown<ModifyInstanceDeclarationDocument> modify(sensor);
        modify.browse(modify.form->parentNode, site);
        QCOMPARE(modify.ok(), u"ok");
        // SiteType means nothing to the plant that stands alone, so its Valve is left without a
        // target and doesn't point into a foreign type.
        QCOMPARE(targetOf(alone), nullptr);
        // The other plant is itself a part of SiteType, so the moved Sensor lies beside it and can
        // be the target.
        QCOMPARE(targetOf(part), sensor);
        modify.browse(modify.form->parentNode, type);
        QCOMPARE(modify.ok(), u"ok");
        // Once the Sensor is back in PlantType, both plants have one of their own. The target must
        // lie in the same plant as the Valve, and the reference into SiteType must be gone.
        for (const ZuVideNode *node : { alone, part }) {
            QCOMPARE(forwardTargets(node, HasEventSource).size(), 1);
            QCOMPARE(targetOf(node)->modelParent(), node->modelParent());
        }
    }

    /// As a HasInterface.
    void instancesLoseTheReferencesOfAFormerSupertype()
    {
        ZuVideNode *device = addType(u"DeviceType"_s);
        ZuVideNode *pump = addType(u"PumpType"_s);
        // The targets are arbitrary nodes that can be told apart: Objects comes from DeviceType,
        // BaseVariableType from PumpType itself.
        device->addReference(base(ObjectsFolder), GeneratesEvent);
        pump->addReference(base(BaseVariableType), GeneratesEvent);
        // The instance is added without references. The first edit gives it both, its own type's
        // and the one of the new supertype.
        const ZuVideNode *instance = addChild(base(ObjectsFolder), u"Pump"_s, pump->nodeId());
        Shown<ModifyNodeDocument> modify(pump);
        modify.browse(modify.form->parentNode, device);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(forwardTargets(instance, GeneratesEvent).size(), 2);
        modify.browse(modify.form->parentNode, base(BaseObjectType));
        QCOMPARE(modify.ok(), u"ok");
        // The reference that came with DeviceType goes again, while the one from PumpType, which
        // has just the same kind, has to stay.
        QCOMPARE(forwardTargets(instance, GeneratesEvent), QList{ base(BaseVariableType) });
    }

    void anotherNameOfATypeChangesNoInstance()
    {
        ZuVideNode *house = addType(u"HouseType"_s);
        const ZuVideNode *instance = addChild(base(ObjectsFolder), u"House"_s, house->nodeId());
        // Added after the instance, which therefore lacks a mandatory part. An edit that makes
        // instances complete would add a Vent there; a new name gives no reason for it.
        addChild(house, u"Vent"_s, BaseObjectType, Mandatory);
        Shown<ModifyNodeDocument> modify(house);
        modify.type(modify.form->name, u"GreenhouseType"_s);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(house->browseName().name(), u"GreenhouseType");
        QCOMPARE(childNames(instance), QString());
    }

    // A declaration may have an abstract type, as its instances can be of a subtype. An instance
    // may not, so the same click that is accepted at first is refused once a Pump exists.
    void typeInUseBecomesAbstractAfterAWarning()
    {
        ZuVideNode *type = addType(u"MotorType"_s);
        addChild(addType(u"DriveType"_s), u"Motor"_s, type->nodeId(), Mandatory);
        Messages messages;
        Shown<ModifyNodeDocument> modify(type);
        User::click(modify.form->isAbstract);
        QCOMPARE(modify.ok(), u"ok"); // declarations may be of abstract types
        // Puts the type back to not abstract, so the attempt after the Pump is again a real
        // change.
        User::click(modify.form->isAbstract);
        QCOMPARE(modify.ok(), u"ok");

        addChild(base(ObjectsFolder), u"Pump"_s, type->nodeId());
        User::click(modify.form->isAbstract);
        QCOMPARE(modify.ok(), u"");
        // The message names the instance in the way, so the user can find it.
        QVERIFY(messages.texts.value(0).contains(u"Pump"));
        QVERIFY(!type->isAbstract());
    }

    void doubleClickRemovesOneRow()
    {
        ZuVideNode *type = addType(u"MotorType"_s);
        for (const QString &name : { u"A"_s, u"B"_s, u"C"_s })
            addChild(type, name, BaseObjectType, Mandatory);
        Shown<ModifyNodeDocument> modify(type);
        QTreeView *table = modify.form->childrenTable;
        // Taken before the removal. Afterwards B has moved up to this point, and a second click
        // meant for A would hit it.
        const QPoint place
            = table->visualRect(modify.cell(u"A"_s, ModelNode::RemoveColumn)).center();
        modify.removeRow(u"A"_s);
        // Sent to the viewport, as a table gets its mouse events there and visualRect() counts
        // from it. The second click falls on the row that moved up and must not remove it.
        QTest::mouseDClick(table->viewport(), Qt::LeftButton, {}, place);
        QTest::mouseRelease(table->viewport(), Qt::LeftButton, {}, place);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(childNames(type), u"B C");
    }

    // Type and parent change in one edit. The parts of the new type have to be made and the
    // declaration has to be moved, in whichever order, without one undoing the other.
    void declarationGetsAnotherTypeAndParent()
    {
        ZuVideNode *motor = addType(u"MotorType"_s);
        addChild(motor, u"Speed"_s, BaseDataVariableType, Mandatory);
        ZuVideNode *a = addType(u"A"_s);
        ZuVideNode *b = addType(u"B"_s);
        ZuVideNode *drive = addChild(a, u"Drive"_s, BaseObjectType, Mandatory);
        Shown<ModifyInstanceDeclarationDocument> modify(drive);
        modify.record(&ModifyNodeDocument::typeModified, "modified");
        modify.browse(modify.form->typeDefinition, motor);
        modify.browse(modify.form->parentNode, b);
        // The former holder is reported before the node itself, since it lost a part and views of
        // it need an update too.
        QCOMPARE(modify.ok(), u"modified A, modified Drive, ok");
        QCOMPARE(drive->typeDefinitionId(), motor->nodeId());
        QCOMPARE(childNames(drive), u"Speed");
        QVERIFY(drive->modelChildren().first()->modellingRule() == Mandatory);
        QCOMPARE(drive->modelParent(), b);
        // Nothing is left in A and the Drive is in B: it was moved and not copied.
        QCOMPARE(childNames(a) + u'|' + childNames(b), u"|Drive");

        // A method has a document of its own but reports its move in the same way and order.
        Shown<ModifyMethodDocument> ofMethod(addChild(a, u"Stop"_s, {}, Mandatory));
        ofMethod.record(&ModifyMethodDocument::typeModified, "modified");
        ofMethod.browse(ofMethod.form->parentNode, b);
        QCOMPARE(ofMethod.ok(), u"modified A, modified Stop, ok");
    }

    void copyThatMovesAwayStandsForItself()
    {
        ZuVideNode *motor = addType(u"MotorType"_s);
        ZuVideNode *speed = addChild(motor, u"Speed"_s, BaseDataVariableType, Mandatory);
        ZuVideNode *type = addType(u"A"_s);
        ZuVideNode *drive = addChild(type, u"Drive"_s, motor->nodeId(), Mandatory);
        Instantiator::createComponents(drive, motor->nodeId(), true, false);
        // The Speed of the Drive, made from that of MotorType. The QPointer shows at the end
        // whether it went along with the declaration that it no longer belongs to.
        const QPointer<ZuVideNode> copy = drive->modelChildren().first();
        const ZuVideNode *instance = Instantiator::createInstance(
            base(ObjectsFolder), type->nodeId(), TestProject::own(), false, Organizes);
        const ZuVideNode *left = instance->modelChildren().first()->modelChildren().first();
        Shown<ModifyInstanceDeclarationDocument> modify(copy);
        ZuVideNode *other = addType(u"B"_s);
        // The move takes the copy out of a Drive that needs it by its type. Nothing is prepared as
        // an answer at first, so the question stops the edit.
        modify.browse(modify.form->parentNode, other);
        Messages messages;
        QCOMPARE(modify.ok(), u"");
        QCOMPARE(messages.texts,
                 QStringList{ u"Speed is a mandatory part of MotorType. Move it all the same?"_s });
        messages.answers = { UserMessage::Answer::Yes };
        QCOMPARE(modify.ok(), u"ok");
        // The Speed in the instance had the moved copy above it. That no longer lies in the type
        // of the instance, so the link goes on to the Speed of MotorType, which still declares it.
        QCOMPARE(left->instanceDeclarationNode(), speed);
        // Deleting a declaration takes its copies along. The moved one survives because its link
        // was cut by the move.
        Reported<NodeEdit>().deleteBaseNode(speed);
        QVERIFY(copy && copy->modelParent() == other);

        ZuVideNode *extra = addChild(drive, u"Extra"_s, BaseObjectType, Mandatory);
        ZuVideNode *overriding
            = addChild(addType(u"Sub"_s, type->nodeId()), u"Drive"_s, motor->nodeId(), Mandatory);
        overriding->setOverridedNode(drive);
        const QPointer repeated = addChild(overriding, u"Extra"_s, BaseObjectType, Mandatory);
        // The other direction: this part exists in the override just because the Drive of A
        // declares it. When Extra leaves that Drive, its repetition has no ground any more and is
        // deleted.
        repeated->setInstanceDeclarationNode(extra);
        Reported<NodeEdit>().move(extra, holdingReference(extra), other, HasComponent);
        QVERIFY(!repeated);
    }

    // A node may name types of its own or of lower models. Moving a part to a type in a lower
    // model takes the part, what lies below it and its names to that model, and that needs a type
    // definition which can be named there.
    void partGoesToTheModelOfItsNewType()
    {
        const quint16 higher = TestProject::own(2);
        ZuVideNode *type = addType(u"PumpType"_s);
        const ZuVideNode *pump = Instantiator::createInstance(base(ObjectsFolder), type->nodeId(),
                                                              TestProject::own(), false, Organizes);
        // Subtype, MotorType and the Motor all lie in own(2), while PumpType and its instance lie
        // in own().
        ZuVideNode *subtype
            = BaseModel::addSubtype(type->nodeId(), { 1, higher }, u"BigPumpType"_s);
        ZuVideNode *motorType
            = BaseModel::addSubtype(BaseObjectType, { 2, higher }, u"MotorType"_s);
        ZuVideNode *motor = BaseModel::addChild(subtype, ZuVideNode::Object, { 3, higher },
                                                u"Motor"_s, motorType->nodeId(), Mandatory);
        const ZuVideNode *speed = BaseModel::addChild(motor, ZuVideNode::Variable, { 4, higher },
                                                      u"Speed"_s, PropertyType, Mandatory);
        const ZuVideNode *bigPump = Instantiator::createInstance(
            base(ObjectsFolder), subtype->nodeId(), higher, false, Organizes);
        Messages messages;
        Shown<ModifyInstanceDeclarationDocument> modify(motor);
        modify.browse(modify.form->parentNode, type);
        // MotorType lies in own(2), so a Motor in own() couldn't name it. The edit is refused as a
        // whole.
        QCOMPARE(modify.ok(), QString());
        QCOMPARE(messages.takeTitles(), QStringList{ u"The edit is not possible"_s });

        motor->setTypeDefinitionId(BaseObjectType);
        // The type definition was changed past the document, so the node is loaded anew before the
        // second attempt.
        modify.document.setOtherTypeNode(motor);
        modify.browse(modify.form->parentNode, type);
        QCOMPARE(modify.ok(), u"ok");
        // The Motor, its Speed and the new part of the pump, which PumpType now gives it. Both the
        // NodeId and the BrowseName are compared, since a name of the higher model would tie the
        // node to it just as much.
        for (const ZuVideNode *node :
             QList<const ZuVideNode *>{ motor, speed, pump->modelChildren().first() }) {
            QCOMPARE(node->nodeId().namespaceIndex(), TestProject::own());
            QCOMPARE(node->browseName().namespaceIndex(), TestProject::own());
        }
        // The instance in own(2) had its Motor from the subtype and keeps it where it is. The
        // declaration now comes from PumpType, which must not add a second one.
        QCOMPARE(bigPump->modelChildren().size(), 1);
        QCOMPARE(bigPump->modelChildren().first()->nodeId().namespaceIndex(), higher);
    }

    void partsThatAHigherModelDeclaresLieInIt()
    {
        const quint16 higher = TestProject::own(2);
        ZuVideNode *motor = addType(u"MotorType"_s);
        // An unusual but possible state: a part lies in a higher model than the type that holds
        // it. Its copies then have to lie in the higher model too.
        addChild(motor, u"Stop"_s, {}, Mandatory)->setNodeId({ 1, higher });
        ZuVideNode *type = addType(u"A"_s);
        TestProject::takeModified();
        Shown<ModifyNodeDocument> modify(type);
        modify.addRow(u"Object"_s, u"Drive"_s);
        modify.enter(u"Drive"_s, ModelNode::TypeDefinitionColumn, u"MotorType"_s);
        QCOMPARE(modify.ok(), u"ok");
        // The Stop of MotorType and the one made below the new Drive. Drive itself lies with its
        // type in own(), so both models have been changed.
        QCOMPARE(nodes(higher).size(), 2);
        QCOMPARE(TestProject::takeModified(), (QList{ TestProject::own(), higher }));

        (void)Instantiator::createInstance(base(ObjectsFolder), type->nodeId(), TestProject::own(),
                                           false, Organizes);
        // The instance adds a third Stop in the same place, although the instance was asked for in
        // own().
        QCOMPARE(nodes(higher).size(), 3);
        QCOMPARE(TestProject::takeModified(), QList{ higher });
    }

    void deepOptionalPartOfADeclarationKeepsItsRuleAndMarksItsModel()
    {
        ZuVideNode *motor = addType(u"MotorType"_s);
        ZuVideNode *shaft = addChild(motor, u"Shaft"_s, BaseObjectType, Mandatory);
        // The optional Torque hangs below the mandatory Shaft. It is offered for the Drive two
        // levels above, so the choice has to reach a part that the document doesn't show as a row.
        ZuVideNode *torque = addChild(shaft, u"Torque"_s, BaseDataVariableType, Optional);
        ZuVideNode *drive = addChild(addType(u"A"_s), u"Drive"_s, motor->nodeId(), Mandatory);
        Instantiator::createComponents(drive, motor->nodeId(), true, false);
        const ZuVideNode *driveShaft = drive->modelChildren().first();

        Shown<ModifyInstanceDeclarationDocument> modify(drive);
        // The first round adds Torque and the second takes it away by the same toggle, so the form
        // also has to know the result of its own previous OK.
        for (const QString &expected : { u"Torque"_s, QString() }) {
            // Set up before the click on the button, because it acts on the dialog that this click
            // opens.
            const User::NextDialog<DialogAddOptional> next([torque](QDialog *dialog) {
                User::toggle(dialog, torque);
                User::click(dialog, u"OK"_s);
            });
            User::click(&modify.document, u"Select optional components"_s);
            QCOMPARE(modify.ok(), u"ok");
            QCOMPARE(childNames(driveShaft), expected);
            // Torque keeps the Optional of its declaration, although it was chosen for a part in a
            // type. In the second round there are no parts and nothing to check.
            for (const ZuVideNode *part : driveShaft->modelChildren())
                QVERIFY(part->modellingRule() == Optional);
            QCOMPARE(TestProject::takeModified(), QList{ TestProject::own() });
        }
    }

    // Removing the Note changes the parts of the Drive, the description changes the Drive itself,
    // and both are written by one OK. The copy in the instance must get the description even
    // though the removal goes on at the same time.
    void copiesFollowADeclarationThatLosesAPartAtOnce()
    {
        ZuVideNode *motor = addType(u"MotorType"_s);
        addChild(motor, u"Note"_s, BaseDataVariableType, Optional);
        ZuVideNode *plant = addType(u"PlantType"_s);
        ZuVideNode *drive = addChild(plant, u"Drive"_s, motor->nodeId(), Mandatory);
        addChild(drive, u"Note"_s, BaseDataVariableType, Optional);
        const ZuVideNode *instance = Instantiator::createInstance(
            base(ObjectsFolder), plant->nodeId(), TestProject::own(), false, Organizes);
        Shown<ModifyInstanceDeclarationDocument> modify(drive);
        modify.type(modify.form->description, u"Turns the belt"_s);
        modify.removeRow(u"Note"_s);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(instance->modelChildren().first()->description().text(), u"Turns the belt");
    }

    // The 7.5 stands on the Tare below LineType's Scale, not on that of ScaleType. A part chosen
    // later has to be made after the nearer declaration, or it would lack the value.
    void chosenOptionalPartHasWhatItsDeclarationSays()
    {
        ZuVideNode *scale = addType(u"ScaleType"_s);
        addChild(scale, u"Tare"_s, BaseDataVariableType, Mandatory);
        ZuVideNode *line = addType(u"LineType"_s);
        ZuVideNode *declared = addChild(line, u"Scale"_s, scale->nodeId(), Optional);
        addChild(declared, u"Tare"_s, BaseDataVariableType, Mandatory)->setValue(UaValue(7.5));
        ZuVideNode *part = addChild(addType(u"A"_s), u"Line"_s, line->nodeId(), Mandatory);

        Shown<ModifyInstanceDeclarationDocument> modify(part);
        const User::NextDialog<DialogAddOptional> next([declared](QDialog *dialog) {
            User::toggle(dialog, declared);
            User::click(dialog, u"OK"_s);
        });
        User::click(&modify.document, u"Select optional components"_s);
        QCOMPARE(modify.ok(), u"ok");
        const ZuVideNode *chosen = part->modelChildren().first();
        QVERIFY(chosen->modelChildren().first()->value() == UaValue(7.5));
    }

    // Report is declared below the Files of MachineType, and BaseObjectType knows nothing of it.
    // The override has to offer what the node it overrides declares, beside the parts of its type.
    void overrideOffersTheOptionalPartsOfItsDeclaration()
    {
        ZuVideNode *machine = addType(u"MachineType"_s);
        ZuVideNode *declared = addChild(machine, u"Files"_s, BaseObjectType, Optional);
        ZuVideNode *report = addChild(declared, u"Report"_s, BaseDataVariableType, Optional);
        ZuVideNode *files = addChild(addType(u"MillType"_s, machine->nodeId()), u"Files"_s,
                                     BaseObjectType, Mandatory);
        files->setOverridedNode(declared);

        Shown<ModifyInstanceDeclarationDocument> modify(files);
        const User::NextDialog<DialogAddOptional> next([report](QDialog *dialog) {
            User::toggle(dialog, report);
            User::click(dialog, u"OK"_s);
        });
        User::click(&modify.document, u"Select optional components"_s);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(childNames(files), u"Report");
    }

    // Two declarations speak about Tare: optional below LineType's Scale, mandatory in
    // FineScaleType. When the Scale of the part gets the narrower type, the stricter rule has to
    // win.
    void whatANarrowerTypeNeedsIsMandatory()
    {
        ZuVideNode *scale = addType(u"ScaleType"_s);
        addChild(addType(u"FineScaleType"_s, scale->nodeId()), u"Tare"_s, BaseDataVariableType,
                 Mandatory);
        ZuVideNode *line = addType(u"LineType"_s);
        addChild(addChild(line, u"Scale"_s, scale->nodeId(), Mandatory), u"Tare"_s,
                 BaseDataVariableType, Optional);
        ZuVideNode *part = addChild(addType(u"A"_s), u"Line"_s, line->nodeId(), Mandatory);
        // The optional Tare isn't made here. It comes with FineScaleType in the edit, and then
        // both declarations apply to it.
        Instantiator::createComponents(part, line->nodeId(), true, false);

        Shown<ModifyInstanceDeclarationDocument> modify(part);
        modify.enter(u"Scale"_s, ModelNode::TypeDefinitionColumn, u"FineScaleType"_s);
        QCOMPARE(modify.ok(), u"ok");
        const ZuVideNode *tare = part->modelChildren().first()->modelChildren().first();
        QVERIFY(tare->modellingRule() == Mandatory);
    }

    void declarationThatNothingHoldsGetsAParent()
    {
        ZuVideNode *type = addType(u"A"_s);
        ZuVideNode *part = addChild(type, u"Part"_s, BaseObjectType, Optional);
        // Cuts the reference from the type and leaves the node, as a model may hold a part that no
        // reference leads to.
        delete type->reference(part->nodeId(), HasComponent, false);
        Shown<ModifyInstanceDeclarationDocument> modify(part);
        // The form has to open with an empty parent. Choosing one then makes the reference, where
        // otherwise an old one would be replaced.
        QVERIFY(!modify.form->parentNode->parentNode());
        modify.browse(modify.form->parentNode, type);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(childNames(type), u"Part");
    }

    // Three nodes go through one form. The locks of an override and of a locked model have to be
    // opened again for the last node, which is free.
    void reusedDocumentForgetsTheLocksOfTheNodeBefore()
    {
        ZuVideNode *upper = addType(u"Upper"_s);
        ZuVideNode *lower = addType(u"Lower"_s, upper->nodeId());
        ZuVideNode *free = addChild(upper, u"Part"_s, BaseDataVariableType, Mandatory);
        ZuVideNode *overriding = addChild(lower, u"Part"_s, BaseDataVariableType, Mandatory);
        Shown<ModifyInstanceDeclarationDocument> modify(overriding);
        // Part in Lower has the name of a mandatory part above it, so its name and its rule are
        // both fixed.
        QVERIFY(!modify.form->name->isEnabled() && !modify.form->modellingRule->isEnabled());
        modify.document.setOtherTypeNode(base({ 2042, 0 })); // EventId, in a locked model
        QVERIFY(!modify.form->description->isEnabled());
        modify.document.setOtherTypeNode(free);
        QVERIFY(modify.form->name->isEnabled() && modify.form->modellingRule->isEnabled());
    }

    // The type lies in own(3) and its model is locked. Neither the table nor a reference to a type
    // of a lower model may change it.
    void lockedTypeGetsNothingFromLowerModels()
    {
        const quint16 model = TestProject::own(3);
        ZuVideNode *type = BaseModel::add(ZuVideNode::ObjectType, { 1, model }, u"PumpType"_s);
        // Makes the type a subtype before the lock is set, because the model can't be changed
        // afterwards.
        base(BaseObjectType)->addReference(type, HasSubtype);
        ModelLocking::createInstace()->lockModel(model);
        Shown<ModifyNodeDocument> modify(type);
        const QTreeView *table = modify.form->childrenTable;
        // The type has no children, so the first row is the one where a new part would be typed.
        // It is there to be seen but can't be used.
        const QModelIndex newRow = table->model()->index(0, 0, table->rootIndex());
        QVERIFY(newRow.isValid() && !newRow.flags().testFlag(Qt::ItemIsEnabled));
        QVERIFY(!ReferenceEditing::add(type, addType(u"EventType"_s), GeneratesEvent));
    }

    /// No model file could name the type.
    void referenceLiesNoLowerThanItsType()
    {
        const UaNodeId feeds(4001, TestProject::own(2));
        BaseModel::addSubtype(NonHierarchicalReferences, feeds, u"Feeds"_s);
        ZuVideNode *low = addType(u"TankType"_s);
        // Both ends lie in own() and could be joined there, but the reference type lies in own(2),
        // so the reference is refused.
        QVERIFY(!ReferenceEditing::add(addType(u"ValveType"_s), low, feeds));

        ZuVideNode *high
            = BaseModel::addSubtype(BaseObjectType, { 1, TestProject::own(3) }, u"PumpType"_s);
        QVERIFY(ReferenceEditing::add(high, low, feeds));
        // With its source in own(3) the same reference is possible. It also sets a limit: PumpType
        // may go down to own(2), where Feeds lies, and no further.
        QCOMPARE(NamespaceBounds::of(high).lowest, TestProject::own(2));
    }

    void methodTakesItsArgumentsAlong()
    {
        ZuVideNode *plant = addChild(base(ObjectsFolder), u"Plant"_s, BaseObjectType);
        ZuVideNode *other = addChild(base(ObjectsFolder), u"Other"_s, BaseObjectType);
        ZuVideNode *start = addChild(plant, u"Start"_s, {});
        ZuVideNode *arguments = addChild(start, u"InputArguments"_s, PropertyType);
        // InputArguments has its fixed name in namespace 0. When the method moves, the node must
        // go along and this namespace must not.
        arguments->setBrowseName({ u"InputArguments"_s, 0 });
        arguments->setModelParent(start);
        Shown<ModifyMethodDocument> modify(start);
        modify.record(&ModifyMethodDocument::typeModified, "modified");
        modify.chooseNamespace(TestProject::own(2));
        // Namespace and reference change in one edit. The first OK keeps the parent, the second
        // changes it with the node already in own(2).
        modify.browse(modify.form->referenceType, base(HasOrderedComponent));
        QCOMPARE(modify.ok(), u"modified Start, ok");
        QVERIFY(plant->reference(start->nodeId(), HasOrderedComponent, false));
        modify.browse(modify.form->parentNode, other);
        QCOMPARE(modify.ok(), u"modified Start, ok");
        // The method and its arguments are both in own(2) and nothing else is, so no half of the
        // pair stayed behind.
        QCOMPARE(nodes(TestProject::own(2)), (QList{ arguments, start }));
        QCOMPARE(arguments->browseName().namespaceIndex(), 0);
        QCOMPARE(childNames(plant) + u'|' + childNames(other), u"|Start");
        // The method lies in an instance and had no rule. Passing through the form must not give
        // it one.
        QVERIFY(!start->hasModellingRule());
        // own() lost two nodes and changed its references, own(2) received them, so both have to
        // be saved.
        QCOMPARE(TestProject::takeModified(), (QList{ TestProject::own(), TestProject::own(2) }));
    }

    // A reference type needs an InverseName, unless it is symmetric; a symmetric one may have
    // none, unless it is abstract. The OK button follows these rules while the user types.
    void referenceTypeIsSymmetricOrHasAnInverseName()
    {
        Shown<AddReferenceTypeDocument> add(base(NonHierarchicalReferences));
        add.record(&AddReferenceTypeDocument::referenceTypeAdded, "added");
        add.chooseNamespace(TestProject::own());
        add.type(add.form->name, u"Feeds"_s);
        QVERIFY(!add.form->okButton->isEnabled());
        TraceLines trace;
        // This button stays usable when OK is locked, so it has to say in the output why nothing
        // is added.
        QCOMPARE(add.press(add.form->addSubtypeButton), u"");
        QVERIFY(trace.take().contains(u"needs an InverseName"));
        add.type(add.form->inverseName, u"FedBy"_s);
        QVERIFY(add.form->okButton->isEnabled());
        // Symmetric together with the InverseName from before is a contradiction, and OK is locked
        // again.
        User::click(add.form->symmetric);
        QVERIFY(!add.form->okButton->isEnabled());
        // An abstract type may have both, so this click releases OK without the InverseName being
        // cleared.
        User::click(add.form->isAbstract);
        QCOMPARE(add.ok(), u"added NonHierarchicalReferences Feeds, ok");
        const ZuVideNode *feeds = named(u"Feeds"_s);
        QVERIFY(feeds->isAbstract() && feeds->symmetric());
        QCOMPARE(feeds->inverseName().text(), u"FedBy");
        QCOMPARE(feeds->superType(), base(NonHierarchicalReferences));
    }

    void typeStaysAboveWhatItsValuesName()
    {
        const quint16 model = TestProject::own(3);
        ZuVideNode *type = BaseModel::add(ZuVideNode::ObjectType, { 1, model }, u"PumpType"_s);
        ZuVideNode *part = BaseModel::add(ZuVideNode::Variable, { 2, model }, u"Name"_s);
        part->setModelParent(type);
        // A value may name a namespace too. This one names own(2), so the type that holds the part
        // can't go below it, although all its nodes lie in own(3).
        part->setValue(UaValue(UaQualifiedName(u"Pump"_s, TestProject::own(2))));
        QCOMPARE(NamespaceBounds::of(type).lowest, TestProject::own(2));

        UaArgument speed;
        speed.setDataTypeId({ 1, model });
        // The data type of an argument is packed inside a structure in the value. The bound has to
        // look into it and find own(3).
        part->setValue(MethodArguments::changedValue({}, { speed }));
        QCOMPARE(NamespaceBounds::lowestFor(part->value()), model);
        ZuVideNode *method = BaseModel::add(ZuVideNode::Method, { 3, model }, u"Start"_s);
        part->setModelParent(method);
        // The same bound for the method that owns the arguments: its values hold it in own(3).
        QCOMPARE(NamespaceBounds::of(method).lowest, model);
    }

    // Moving the reference type to another model changes its NodeId. References of this type in
    // other models name it by that id and have to be changed with it.
    void referencesFollowTheirMovedType()
    {
        ZuVideNode *feeds = addType(u"Feeds"_s, NonHierarchicalReferences);
        feeds->setSymmetric(true);
        ZuVideNode *user = BaseModel::add(ZuVideNode::Object, { 1, TestProject::own(3) }, u"U"_s);
        user->addReference(base(ObjectsFolder), feeds->nodeId());
        Shown<ModifyReferenceTypeDocument> modify(feeds);
        modify.record(&ModifyReferenceTypeDocument::typeModified, "modified");
        // Nothing was edited before, so the button just passes the type on and reports no change.
        QCOMPARE(modify.press(modify.form->addSubtypeButton), u"subtype Feeds");
        modify.chooseNamespace(TestProject::own(2));
        modify.browse(modify.form->parentNode, base(GeneratesEvent));
        QCOMPARE(modify.ok(), u"modified Feeds, ok");
        QCOMPARE(feeds->nodeId().namespaceIndex(), TestProject::own(2));
        QCOMPARE(feeds->superType(), base(GeneratesEvent));
        QVERIFY(user->reference(ObjectsFolder, feeds->nodeId(), false));
        // The type left the first model and came into the second, and the third holds the
        // reference that now names it by its new id. All three have to be saved.
        QCOMPARE(TestProject::takeModified(), (QList<quint16>{ 1, 2, 3 }));
    }

    // Changing the supertype of a reference type can turn references that hold parts into ones
    // that don't, or the reverse. Both directions are refused when existing nodes would break.
    void referenceTypeInUseGoesOnHoldingParts()
    {
        ZuVideNode *has = addType(u"HasVent"_s, HasComponent);
        has->setSymmetric(true);
        const ZuVideNode *narrower = addType(u"HasSideVent"_s, has->nodeId());
        ZuVideNode *type = addType(u"A"_s);
        // The Vent hangs on A by a subtype of HasVent, so the document has to look at the subtypes
        // of the edited type as well.
        type->addReference(addChild(type, u"Vent"_s, BaseObjectType), narrower->nodeId());
        Messages messages;
        Shown<ModifyReferenceTypeDocument> modify(has);
        modify.browse(modify.form->parentNode, base(NonHierarchicalReferences));
        QCOMPARE(modify.ok(), u"");
        QVERIFY(messages.texts.value(0).contains(u"It leads to Vent"));
        QCOMPARE(has->superType(), base(HasComponent));
        // HasOrderedComponent is still a HasComponent, so the Vent stays held and the change is
        // allowed.
        modify.browse(modify.form->parentNode, base(HasOrderedComponent));
        QCOMPARE(modify.ok(), u"ok");

        ZuVideNode *near = addType(u"Near"_s, NonHierarchicalReferences);
        near->setSymmetric(true);
        ZuVideNode *other = addType(u"B"_s);
        type->addReference(other, near->nodeId());
        // Two references, one each way. That is harmless while Near is no hierarchy; under
        // HasComponent A would hold B and B would hold A.
        other->addReference(type, near->nodeId());
        modify.document.setOtherTypeNode(near);
        modify.browse(modify.form->parentNode, base(HasComponent));
        QCOMPARE(modify.ok(), u"");
        QVERIFY(messages.texts.last().endsWith(u"would be a part of itself."));
    }

private:
    // Adds the row of an override without the steps a user takes for it. The row repeats the
    // declaration in the namespace of own() and is linked to it, so the later entries in it are
    // checked against the declaration. The node itself comes with the next ok().
    static void addOverride(Shown<ModifyNodeDocument> &modify, ZuVideNode *declaration)
    {
        ModelNode *row = RowFactory::repetitionOf(declaration, TestProject::own());
        row->setOverridedNode(declaration);
        modify.form->childrenTable->appendRow(row);
    }

    std::unique_ptr<TestProject> m_pProject;
};

// The tests show forms and click in them, so they need the application object that this macro sets
// up. The moc file after it belongs to Q_OBJECT in a source file: without it the test functions
// could not be found by name.
QTEST_MAIN(tst_TypeDocuments)
#include "tst_typedocuments.moc"
