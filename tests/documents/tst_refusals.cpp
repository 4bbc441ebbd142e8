/*
 * Edits small type models through the real documents and checks which edits OK turns down and
 * which it carries out. init() builds the same start for each test: a VentType with a Position,
 * and a HouseType whose RoofVent is such a vent with its own copy of Position. Most tests add what
 * stands in the way, fill a form as a user would and hand it to verifyRefused(), often followed by
 * a similar edit that has to pass. The later tests move nodes between the project's own models, or
 * lock one of these, and look at what follows along and what stays.
 */
#include "core/quorvanesettings.h"
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "dialogs/node/dialogoverride.h"
#include "documents/addhistorydocument.h"
#include "documents/addinstancedocument.h"
#include "documents/datatypes/addbitfielddocument.h"
#include "documents/datatypes/addenumerateddatatypedocument.h"
#include "documents/datatypes/addstructuredocument.h"
#include "documents/datatypes/modifysimpledatatypedocument.h"
#include "documents/datatypes/modifystructuredocument.h"
#include "documents/documentuser.h"
#include "documents/modifyinstancedeclarationdocument.h"
#include "documents/modifyinstancedocument.h"
#include "documents/modifynodedocument.h"
#include "nodes/leaders.h"
#include "project/modellocking.h"
#include "services/checks/parentcheck.h"
#include "services/edits/nodeedit.h"
#include "services/instances/instantiator.h"
#include "services/models/namespacebounds.h"
#include "support/messages.h"
#include "support/reported.h"
#include "support/tracelines.h"
#include "tables/enumerateddatatypemodelnode.h"
#include "tables/referencenode.h"
#include "tables/referencesmodel.h"

#include <QLabel>

using namespace Qt::StringLiterals;
using namespace Own;
using enum BaseNodeId;

/// What OK refuses because a model would break, and what it lets pass.
class tst_Refusals : public QObject
{
    Q_OBJECT

    /// A part with its own copies of what its type declares.
    static ZuVideNode *addPart(ZuVideNode *parent, const QString &name, const ZuVideNode *type)
    {
        ZuVideNode *part = addChild(parent, name, type->nodeId(), Mandatory);
        Instantiator::createComponents(part, type->nodeId(), true, true);
        return part;
    }

    template <typename Document>
    static void verifyRefused(Shown<Document> &shown, const QString &name)
    {
        // A refusal has to leave things as they were: ok() returns an empty text, one message with
        // this title names the culprit, the document keeps its edits so that they can be
        // corrected, and neither the number of nodes nor the list of modified models changes.
        // Marks left by an earlier step would fail the last check, which is why several tests call
        // takeModified() first. A failed check leaves only this helper; the calling test runs on.
        const qsizetype count = ZuVideNode::allNodes().size();
        Messages messages;
        QCOMPARE(shown.ok(), u"");
        QCOMPARE(messages.titles, QStringList{ u"The edit is not possible"_s });
        QVERIFY2(messages.texts.first().contains(name), qPrintable(messages.texts.first()));
        QVERIFY(shown.document.modified());
        QCOMPARE(ZuVideNode::allNodes().size(), count);
        QCOMPARE(TestProject::takeModified(), QList<quint16>());
    }

private slots:
    void init()
    {
        // Settings that an earlier test or run has stored must not influence the documents.
        SettingsStore().clear();
        m_pProject = std::make_unique<TestProject>(TestProject::Models{ .own = 3 });
        m_pVent = addType(u"VentType"_s);
        m_pPosition = addChild(m_pVent, u"Position"_s, BaseDataVariableType, Mandatory);
        m_pPosition->setValueRank(-1);
        m_pHouse = addType(u"HouseType"_s);
        // Comes after Position has been added to the type, as addPart() copies what the type
        // declares at that moment.
        m_pRoofVent = addPart(m_pHouse, u"RoofVent"_s, m_pVent);
        TestProject::takeModified();
    }
    // The next init() constructs its project before the assignment would destroy the old one, so
    // without this reset two projects would exist for a moment.
    void cleanup() { m_pProject.reset(); }

    void nodeStandsBelowNothingThatFollowsIt()
    {
        ZuVideNode *copy = m_pRoofVent->modelChildren().first();
        ZuVideNode *belowCopy = addChild(copy, u"Unit"_s, PropertyType, Optional);
        // Position itself, its copy in the house, and what lies below that copy. Standing there,
        // the declaration would lie below a node that follows it.
        for (const ZuVideNode *parent : { m_pPosition, copy, belowCopy })
            QVERIFY(!canBeParentOf(parent, m_pPosition));
        QVERIFY(canBeParentOf(m_pRoofVent, m_pPosition));
        // A part that has the type itself passes this check. Circles of mandatory parts are
        // refused by OK instead, as typeIsNoMandatoryPartOfItself() shows.
        QVERIFY(canBeParentOf(m_pVent, m_pRoofVent));

        // Now the two nodes follow each other in a circle, by declaration and by override. The
        // search for leaders has to end all the same: Position then has none, and the copy still
        // has Position.
        m_pPosition->setInstanceDeclarationNode(copy);
        m_pPosition->setOverridedNode(copy);
        QVERIFY(leadersOf(m_pPosition).isEmpty());
        QCOMPARE(leadersOf(copy), QList<ZuVideNode *>{ m_pPosition });
    }

    void childrenHaveNamesOfTheirOwn()
    {
        addChild(m_pVent, u"Speed"_s, BaseDataVariableType, Mandatory);
        ZuVideNode *smart = addType(u"SmartVentType"_s, m_pVent->nodeId());
        addChild(smart, u"Angle"_s, BaseDataVariableType, Mandatory);
        addChild(m_pRoofVent, u"Motor"_s, BaseObjectType, Mandatory);
        ZuVideNode *placeholder
            = addChild(m_pVent, u"<Drive>"_s, BaseObjectType, OptionalPlaceholder);
        addChild(addPart(base(ObjectsFolder), u"Vent"_s, m_pVent), u"Drive"_s, BaseObjectType)
            ->setInstanceDeclarationNode(placeholder);
        TestProject::takeModified();

        Shown<ModifyInstanceDeclarationDocument> declaration(m_pPosition);
        // Position cannot take a name that is in use where the new name would arrive: Speed is its
        // sibling, Angle belongs to a subtype that inherits it, Motor stands beside its copy in
        // the house, and Drive is what fills the placeholder in an instance.
        for (const QString &name : { u"Speed"_s, u"Angle"_s, u"Motor"_s, u"Drive"_s }) {
            declaration.type(declaration.form->name, name);
            verifyRefused(declaration, name);
        }
        Shown<ModifyNodeDocument> type(m_pVent);
        // The Angle of the subtype is a Variable and cannot override an Object. A Variable of that
        // name can be added to the supertype, as narrowerChildOverridesTheInheritedOne() shows.
        type.addRow(u"Object"_s, u"Angle"_s);
        verifyRefused(type, u"Angle"_s);
        Shown<ModifyNodeDocument> subtype(smart);
        subtype.enter(u"Angle"_s, ModelNode::NameColumn, u"Speed"_s);
        verifyRefused(subtype, u"Speed"_s);

        // The Drive of the instance becomes the part.
        Shown<ModifyInstanceDeclarationDocument> drive(placeholder);
        User::choose(drive.form->modellingRule, u"Mandatory"_s);
        QCOMPARE(drive.ok(), u"ok");
    }

    /// With what filled it.
    void removedPlaceholderGivesUpTheName()
    {
        ZuVideNode *vent = addPart(base(ObjectsFolder), u"Vent"_s, m_pVent);
        ZuVideNode *placeholder
            = addChild(m_pVent, u"<Drive>"_s, BaseObjectType, OptionalPlaceholder);
        addChild(vent, u"Drive"_s, BaseObjectType)->setInstanceDeclarationNode(placeholder);
        Messages messages;
        // Answers the question about the removal beforehand; what fills the placeholder goes with
        // it.
        messages.answers = { UserMessage::Answer::Yes };
        Shown<ModifyNodeDocument> type(m_pVent);
        type.removeRow(u"<Drive>"_s);
        // Removal and new name are in the same OK, so the name has to count as free although its
        // former owner still exists when the check runs.
        type.enter(u"Position"_s, ModelNode::NameColumn, u"Drive"_s);
        QCOMPARE(type.ok(), u"ok");
        // The one Drive left is the copy of Position under its new name. Had the object that
        // filled the placeholder stayed, the name would appear twice.
        QCOMPARE(childNames(vent), u"Drive");
    }

    /// Where parts have it in place of the declared one.
    void typeStaysBelowTheOneThatItNarrows()
    {
        ZuVideNode *smart = addType(u"SmartVentType"_s, m_pVent->nodeId());
        const ZuVideNode *clever = addType(u"CleverVentType"_s, smart->nodeId());
        ZuVideNode *pavilion = addType(u"Pavilion"_s, m_pHouse->nodeId());
        // The pavilion narrows the inherited RoofVent from VentType to CleverVentType, which is a
        // VentType only by way of SmartVentType. With SmartVentType directly below BaseObjectType,
        // this part would no longer fit the one that it overrides.
        addPart(pavilion, u"RoofVent"_s, clever)->setOverridedNode(m_pRoofVent);
        Shown<ModifyNodeDocument> type(smart);
        type.browse(type.form->parentNode, base(BaseObjectType));
        verifyRefused(type, u"Pavilion"_s);
    }

    void typeInheritsNothingThatAnInstanceHasOtherwise()
    {
        ZuVideNode *machine = addType(u"MachineType"_s);
        addChild(machine, u"Serial"_s, BaseDataVariableType, Mandatory)->setDataTypeId(Double);
        ZuVideNode *serial
            = addChild(addPart(base(ObjectsFolder), u"Vent"_s, m_pVent), u"Serial"_s, PropertyType);
        // The object's Serial differs from the one in MachineType twice: it is a property, and it
        // has a Float instead of a Double. Only the first stands in the way. Once the type
        // definition fits, the same OK passes and brings the DataType to Double.
        serial->setDataTypeId(Float);
        TestProject::takeModified();
        Shown<ModifyNodeDocument> type(m_pVent);
        type.browse(type.form->parentNode, machine);
        verifyRefused(type, u"Vent"_s);

        serial->setTypeDefinitionId(BaseDataVariableType); // its value can follow
        QCOMPARE(type.ok(), u"ok");
        QVERIFY(serial->dataTypeId() == Double);
    }

    /// No instance would have an end.
    void typeIsNoMandatoryPartOfItself()
    {
        // Optional is what makes this legal: an instance may end the chain by leaving Next out. As
        // a mandatory part, each vent would need another vent. Both places where the rule can be
        // changed are tried, the row in the type's table and the declaration's own document.
        ZuVideNode *next = addChild(m_pVent, u"Next"_s, m_pVent->nodeId(), Optional);
        Shown<ModifyNodeDocument> type(m_pVent);
        type.enter(u"Next"_s, ModelNode::ModellingRuleColumn, u"Mandatory"_s);
        verifyRefused(type, u"Next"_s);
        Shown<ModifyInstanceDeclarationDocument> declaration(next);
        User::choose(declaration.form->modellingRule, u"Mandatory"_s);
        verifyRefused(declaration, u"Next"_s);
        Shown<ModifyNodeDocument> part(m_pVent);
        // As a subtype of HouseType, VentType would inherit RoofVent, a mandatory part that is
        // itself a vent.
        part.browse(part.form->parentNode, m_pHouse);
        verifyRefused(part, u"RoofVent"_s);
        // Here the circle runs through two types: a vent would need a house, whose RoofVent is a
        // vent, which needs a house again. The parameter is a forwarding reference so that the
        // calls can pass a temporary document.
        const auto addHouse = [](auto &&shown) {
            shown.addRow(u"Object"_s, u"House"_s);
            shown.enter(u"House"_s, ModelNode::TypeDefinitionColumn, u"HouseType"_s);
            verifyRefused(shown, u"House"_s);
        };
        addHouse(Shown<ModifyNodeDocument>(m_pVent)); // which each house needs
        addHouse(Shown<ModifyInstanceDeclarationDocument>(m_pRoofVent));

        next->setModellingRule(Mandatory); // as a file may have it
        Shown<ModifyNodeDocument> odd(m_pVent);
        // The circle is there already and this edit does not make it, so a mere new name has to
        // pass.
        odd.enter(u"Next"_s, ModelNode::NameColumn, u"Other"_s);
        QCOMPARE(odd.ok(), u"ok");
        QCOMPARE(next->browseName().name(), u"Other");
    }

    void otherSupertypeFitsTheChildren()
    {
        ZuVideNode *device = addType(u"DeviceType"_s);
        // A property, while the Position of VentType is a data variable. Below DeviceType that one
        // would have to override this one, and it cannot.
        addChild(device, u"Position"_s, PropertyType, Mandatory);
        Shown<ModifyNodeDocument> modify(m_pVent);
        modify.browse(modify.form->parentNode, device);
        verifyRefused(modify, u"Position"_s);
    }

    void overrideFitsAnotherSupertype()
    {
        ZuVideNode *device = addType(u"DeviceType"_s);
        addChild(device, u"Position"_s, BaseObjectType, Mandatory);
        Shown<ModifyNodeDocument> modify(addType(u"SmartVentType"_s, m_pVent->nodeId()));
        // Has to be in place before the click on Override, which opens the dialog that this
        // function answers.
        const User::NextDialog<DialogOverride> next([](QDialog *dialog) {
            User::click(dialog, u"Position"_s);
            User::click(User::okButton(dialog));
        });
        User::click(&modify.document, u"Override"_s);
        // The override was right for the supertype that the dialog was opened with. In DeviceType,
        // Position is an Object, so OK must check against the new supertype and not rely on the
        // earlier choice.
        modify.browse(modify.form->parentNode, device);
        verifyRefused(modify, u"Position"_s);
    }

    void narrowerChildOverridesTheInheritedOne()
    {
        m_pPosition->setDataTypeId(Number);
        ZuVideNode *smart = addType(u"SmartVentType"_s, m_pVent->nodeId());
        ZuVideNode *angle = addChild(smart, u"Angle"_s, BaseDataVariableType, Mandatory);
        angle->setValueRank(-1);
        Messages messages;
        Shown<ModifyNodeDocument> subtype(smart);
        subtype.addRow(u"Variable"_s, u"Position"_s);
        const User::NextDialog<DialogOverride> next([](QDialog *dialog) {
            User::click(dialog, u"Position"_s);
            User::click(User::okButton(dialog));
        });
        User::click(&subtype.document, u"Override"_s);
        QCOMPARE(subtype.ok(), u"ok");
        // The typed row and the child chosen in the dialog are the same Position, and OK makes one
        // node of them, linked to the Position of VentType.
        QCOMPARE(childNames(smart), u"Angle Position");
        QCOMPARE(smart->modelChildren().last()->overridedNode(), m_pPosition);

        Shown<ModifyNodeDocument> type(m_pVent);
        type.addRow(u"Variable"_s, u"Angle"_s);
        QCOMPARE(type.ok(), u"ok");
        // The other way round: the supertype gets its Angle after the subtype had one. As the two
        // fit, OK links the existing one as an override without a message, which the empty list of
        // titles confirms.
        QCOMPARE(angle->overridedNode(), m_pVent->modelChildren().last());
        QCOMPARE(messages.titles, QStringList());
    }

    /// Also what is optional, and may come later.
    void childFitsWhatTheTypeDeclares()
    {
        // No instance below has this part yet, but it reserves its name for an object of VentType.
        addChild(m_pHouse, u"SideVent"_s, m_pVent->nodeId(), Optional);
        ZuVideNode *house = addChild(base(ObjectsFolder), u"House"_s, m_pHouse->nodeId());
        ZuVideNode *other = addChild(house, u"Other"_s, BaseDataVariableType);
        ZuVideNode *shed = addChild(base(ObjectsFolder), u"Shed"_s, BaseObjectType);
        addChild(shed, u"SideVent"_s, BaseDataVariableType);
        TestProject::takeModified();

        // A wrong SideVent can come about in four ways: by a new row, by a new name for an
        // existing child, by a new type for an object that already has such a child, and by that
        // same change of type made in the table of the parent folder.
        Shown<ModifyInstanceDocument> instance(house);
        instance.addRow(u"Variable"_s, u"SideVent"_s);
        verifyRefused(instance, u"SideVent"_s);
        Shown<ModifyInstanceDocument> renamed(other);
        renamed.type(renamed.form->name, u"SideVent"_s);
        verifyRefused(renamed, u"SideVent"_s);
        Shown<ModifyInstanceDocument> retyped(shed);
        retyped.browse(retyped.form->typeDefinition, m_pHouse);
        verifyRefused(retyped, u"SideVent"_s);
        Shown<ModifyInstanceDocument> parent(base(ObjectsFolder));
        parent.enter(u"Shed"_s, ModelNode::TypeDefinitionColumn, u"HouseType"_s);
        verifyRefused(parent, u"SideVent"_s);

        Shown<ModifyInstanceDocument> fitting(house);
        fitting.addRow(u"Object"_s, u"SideVent"_s);
        // The same name passes as soon as node class and type are those that HouseType declares.
        fitting.enter(u"SideVent"_s, ModelNode::TypeDefinitionColumn, u"VentType"_s);
        QCOMPARE(fitting.ok(), u"ok");
    }

    void notEveryReferenceIsDrawn()
    {
        // Puts the reference straight into the table's model and not through its cells, so the
        // table has to be marked as modified by hand.
        const auto draw = [](auto &shown, const UaNodeId &type, ZuVideNode *target) {
            auto *table = shown.form->referencesTable;
            static_cast<ReferencesModel *>(table->tableModel())->addReference(type, target);
            table->setModified(true);
        };
        Shown<ModifyNodeDocument> type(m_pVent);
        draw(type, HasSubtype, m_pHouse);
        verifyRefused(type, u"HasSubtype"_s);

        // This part belongs to ShedType and shares its name with one that HouseType has, so a
        // HasComponent to it would give the house two children called RoofVent.
        ZuVideNode *other = addPart(addType(u"ShedType"_s), u"RoofVent"_s, m_pVent);
        Shown<ModifyNodeDocument> house(m_pHouse);
        draw(house, HasComponent, other);
        verifyRefused(house, u"RoofVent"_s);

        // Targets that do not suit the reference type: a component cannot be a type, a property
        // cannot be a data variable, and what GeneratesEvent leads to has to be an event type,
        // which VentType is not.
        const std::pair<UaNodeId, ZuVideNode *> misplaced[]{ { HasComponent, m_pVent },
                                                             { HasProperty, m_pPosition },
                                                             { GeneratesEvent, m_pVent },
                                                             { { 17603, 0 }, m_pVent } };
        for (const auto &[referenceType, target] : misplaced) {
            // A new document for each pair, as a refused one keeps its reference and would be
            // refused for that again.
            Shown<ModifyNodeDocument> document(m_pHouse);
            draw(document, referenceType, target);
            verifyRefused(document, target->displayName().text());
        }
    }

    void historyConfigurationKeepsItsPlace()
    {
        Shown<AddHistoryDocument> add(m_pPosition);
        add.type(add.form->name, u"History"_s);
        QCOMPARE(add.ok(), u"ok");
        (void)TestProject::takeModified();

        Shown<ModifyInstanceDeclarationDocument> modify(m_pPosition);
        auto *table = modify.form->referencesTable;
        // Takes out a reference and not the node. The refusal names History, which would be cut
        // off from the variable that it describes.
        User::click(table, User::cell(table, 0, ReferenceNode::RemoveColumn));
        verifyRefused(modify, u"History"_s);
    }

    /// But what a file has there can be edited.
    void nothingComesBelowAProperty()
    {
        ZuVideNode *label = addChild(m_pRoofVent, u"Label"_s, PropertyType);
        ZuVideNode *odd = addChild(label, u"Odd"_s, BaseDataVariableType);

        Shown<AddInstanceDocument> add(label);
        add.type(add.form->name, u"Below"_s);
        add.browse(add.form->dataType, base(Double));
        verifyRefused(add, u"Label"_s);
        Shown<ModifyInstanceDocument> drawn(label);
        // Organizes declares no component, yet it is hierarchical and so puts its target below the
        // property just the same.
        static_cast<ReferencesModel *>(drawn.form->referencesTable->tableModel())
            ->addReference(Organizes, m_pPosition);
        drawn.form->referencesTable->setModified(true);
        verifyRefused(drawn, u"Label"_s);

        // Both the property and the variable below it can still be renamed, to OtherLabel and
        // OtherOdd: the check is for new children, not for those that are there.
        for (ZuVideNode *node : { label, odd }) {
            Shown<ModifyInstanceDocument> modify(node);
            modify.type(modify.form->name, u"Other"_s + node->browseName().name());
            QCOMPARE(modify.ok(), u"ok");
        }
    }

    /// Published VariableTypes have methods, which cannot be added to them here.
    void whatATypeDeclaresComesAlong()
    {
        ZuVideNode *counter = addType(u"CounterType"_s, BaseDataVariableType);
        counter->setDataTypeId(Double);
        // A method has no type definition, hence the empty id. Reset has to arrive by two ways: as
        // a copy in a new variable of the type, and as an override in a subtype.
        addChild(counter, u"Reset"_s, {}, Mandatory);
        Shown<AddInstanceDocument> add(base(ObjectsFolder));
        add.chooseNamespace(TestProject::own());
        User::choose(User::field<QComboBox>(add.form->nodeClass), u"Variable"_s);
        add.browse(add.form->typeDefinition, counter);
        add.type(add.form->name, u"Runs"_s);
        QCOMPARE(add.ok(), u"ok");
        QCOMPARE(childNames(named(u"Runs"_s)), u"Reset");

        ZuVideNode *fast = addType(u"FastCounterType"_s, counter->nodeId());
        Shown<ModifyNodeDocument> subtype(fast);
        const User::NextDialog<DialogOverride> next([](QDialog *dialog) {
            User::click(dialog, u"Reset"_s);
            User::click(User::okButton(dialog));
        });
        User::click(&subtype.document, u"Override"_s);
        QCOMPARE(subtype.ok(), u"ok");
        QCOMPARE(childNames(fast), u"Reset");
    }

    /// Users and files make components that belong to nobody, until a type declares them.
    void declaredComponentGoesOnlyAfterAQuestion()
    {
        ZuVideNode *vent = addChild(base(ObjectsFolder), u"Vent"_s, m_pVent->nodeId());
        ZuVideNode *speed = addChild(vent, u"Speed"_s, BaseDataVariableType);
        speed->setValue(UaValue(7.5));
        Shown<ModifyNodeDocument> type(m_pVent);
        type.addRow(u"Variable"_s, u"Speed"_s);
        QCOMPARE(type.ok(), u"ok");

        Messages messages;
        // OK on the type has linked the Speed that the object already had to the new declaration,
        // which is how this finds it.
        Shown<ModifyInstanceDeclarationDocument> declaration(speed->instanceDeclarationNode());
        declaration.browse(declaration.form->parentNode, addType(u"MotorType"_s));
        // No answer was provided, so the question counts as not confirmed. Moving the declaration
        // to MotorType would have taken from the vent a component that has a value entered, the
        // 7.5.
        QCOMPARE(declaration.ok(), u"");
        QCOMPARE(messages.titles, QStringList{ u"Entered parts and values"_s });
    }

    /// As the field of the variable refuses such a data type.
    void dataTypeKeepsToTheDeclarationsOfItsVariables()
    {
        ZuVideNode *length = addType(u"Length"_s, Double);
        ZuVideNode *position = m_pRoofVent->modelChildren().first(); // its declaration has a Double
        // Length is allowed here because it is a Double. Below String it would not be one, and the
        // variable would contradict its declaration. Duration is a Double as well, so the same
        // document passes with it as supertype.
        position->setDataTypeId(length->nodeId());
        TestProject::takeModified();
        Shown<ModifySimpleDataTypeDocument> dataType(length);
        dataType.browse(dataType.form->parentNode, base(String));
        verifyRefused(dataType, u"Position"_s);
        dataType.browse(dataType.form->parentNode, base({ 290, 0 })); // Duration, below Double
        QCOMPARE(dataType.ok(), u"ok");
    }

    void structureRepeatsNoField()
    {
        const auto add = [](const UaNodeId &supertype, const QString &name, const QString &field) {
            Shown<AddStructureDocument> document(base(supertype));
            document.chooseNamespace(TestProject::own());
            document.type(document.form->name, name);
            User::enter(document.form->childrenTable, User::cell(document.form->childrenTable, 0),
                        field);
            QCOMPARE(document.ok(), u"ok");
        };
        // Point has X, and Point3 inherits that and adds Z. A Z in Point as well would reach
        // Point3 by inheritance and stand there twice, so the check has to look down into the
        // subtypes.
        add(Structure, u"Point"_s, u"X"_s);
        add(named(u"Point"_s)->nodeId(), u"Point3"_s, u"Z"_s);
        TestProject::takeModified();
        Shown<ModifyStructureDocument> modify(named(u"Point"_s));
        User::enter(modify.form->childrenTable, User::cell(modify.form->childrenTable, 1), u"Z"_s);
        verifyRefused(modify, u"Z"_s);
    }

    void valuesAndBitsHaveNamesOfTheirOwn()
    {
        // Works with both documents since their forms name these fields alike. The type does not
        // exist yet, so the two rows clash within the form alone.
        const auto enterTwice = [](auto &add) {
            add.type(add.form->name, u"Colour"_s);
            for (const int row : { 0, 1 })
                User::enter(add.form->childrenTable, User::cell(add.form->childrenTable, row),
                            u"Red"_s);
            verifyRefused(add, u"Red"_s);
        };
        Shown<AddEnumeratedDataTypeDocument> enumeration(base(Enumeration));
        enterTwice(enumeration);
        Shown<AddBitfieldDocument> optionSet(base(Byte));
        enterTwice(optionSet);
    }

    void valuesHaveNumbersOfTheirOwn()
    {
        Shown<AddEnumeratedDataTypeDocument> add(base(Enumeration));
        QTreeView *table = add.form->childrenTable;
        add.type(add.form->name, u"Colour"_s);
        User::enter(table, User::cell(table, 0), u"Red"_s);
        User::enter(table, User::cell(table, 1), u"Blue"_s);
        User::click(add.form, u"Gaps"_s);
        // Red has 0 from its place in the first row, so this gives Blue the same number. The
        // message tells the number and not a name, as the names differ. With 7 for Blue the
        // numbers are 0 and 7, and the gap between them is fine.
        User::enter(table, User::cell(table, 1, EnumeratedDataTypeModelNode::Value), u"0"_s);
        verifyRefused(add, u"Colour would have 0 twice."_s);
        User::enter(table, User::cell(table, 1, EnumeratedDataTypeModelNode::Value), u"7"_s);
        QCOMPARE(add.ok(), u"ok");
    }

    /// An input and an output may share theirs.
    void argumentsHaveNamesOfTheirOwn()
    {
        addChild(m_pVent, u"Move"_s, {}, Mandatory);
        Shown<ModifyNodeDocument> type(m_pVent);
        QTreeView *table = type.form->childrenTable;
        const auto enter = [&](int direction, int row) {
            // Looked up again for each entry, as an index may not outlast a change to the model.
            // The arguments lie two levels below the method's row: first the group for input or
            // output, then the rows of that group.
            const QModelIndex method = type.cell(u"Move"_s, ModelNode::NodeClassColumn);
            const QModelIndex group = method.model()->index(direction, 0, method);
            User::enter(table, method.model()->index(row, 1, group), u"Speed"_s);
        };
        User::click(table, type.cell(u"Move"_s, ModelNode::ArgumentsColumn));
        enter(ModelNode::Input, 0);
        enter(ModelNode::Output, 0);
        QCOMPARE(type.ok(), u"ok");
        type.document.setOtherTypeNode(m_pVent);
        // The first OK has stored one input and one output called Speed. This second input clashes
        // with the first, since names have to differ within one direction.
        enter(ModelNode::Input, 1);
        // The OK that passed has marked its model, which verifyRefused() would take for a trace of
        // the refused edit.
        TestProject::takeModified();
        verifyRefused(type, u"Speed"_s);
    }

    void variableTypeOfAStructureNeedsAFreeName()
    {
        Shown<AddStructureDocument> add(base(Structure));
        add.chooseNamespace(TestProject::own());
        add.type(add.form->name, u"Vent"_s);
        User::enter(add.form->childrenTable, User::cell(add.form->childrenTable, 0), u"X"_s);
        // The variable type for a structure Vent would be called VentType, a name that init() has
        // given away. The second click switches the option off again, and the structure alone can
        // be added.
        User::click(add.form->addVariableType);
        verifyRefused(add, u"Vent"_s);
        User::click(add.form->addVariableType);
        QCOMPARE(add.ok(), u"ok");
    }

    void objectsReturnWithTheirFolder()
    {
        ZuVideNode *folder = addChild(base(ObjectsFolder), u"Machines"_s, FolderType);
        ZuVideNode *machine = addChild(folder, u"Mill"_s, BaseObjectType);
        // There and back again: the machine has to go along with its folder in both directions,
        // with its NodeId and its BrowseName.
        for (const quint16 model : { TestProject::own(2), TestProject::own() }) {
            Shown<ModifyInstanceDocument> shown(folder);
            shown.chooseNamespace(model);
            QCOMPARE(shown.ok(), u"ok");
            QCOMPARE(machine->nodeId().namespaceIndex(), model);
            QCOMPARE(machine->browseName().namespaceIndex(), model);
        }

        // The type has got a part that the object had of its own.
        ZuVideNode *serial = addChild(machine, u"Serial"_s, BaseDataVariableType);
        Reported<NodeEdit>().moveToNamespace(folder, TestProject::own(2));
        addChild(machine, u"Serial"_s, BaseDataVariableType);
        Reported<NodeEdit>().moveToNamespace(folder, TestProject::own());
        QCOMPARE(machine->nodeId().namespaceIndex(), TestProject::own());
        // While the first Serial was in the other model, the machine got a second one in this
        // model. If the first came back with its old name, the machine would have two children
        // with equal BrowseNames, so it keeps the namespace of the other model.
        QCOMPARE(serial->browseName(), UaQualifiedName(u"Serial"_s, TestProject::own(2)));
    }

    void nodeLiesNoLowerThanWhatItNeeds()
    {
        // This model comes after own() in the order of the namespaces, and a node must not need
        // something from a model above its own. Pump needs its type from there and Silo the type
        // of its reference, so both stay when their folder moves down.
        const quint16 higher = TestProject::own(2);
        const ZuVideNode *pump
            = BaseModel::addSubtype(BaseObjectType, { 1, higher }, u"PumpType"_s);
        ZuVideNode *plant = addChild(base(ObjectsFolder), u"Plant"_s, FolderType);
        plant->setNodeId({ 2, higher });
        ZuVideNode *instance = addChild(plant, u"Pump"_s, pump->nodeId());
        instance->setNodeId({ 3, higher });
        ZuVideNode *silo = addChild(plant, u"Silo"_s, BaseObjectType);
        silo->setNodeId({ 7, higher });
        silo->addReference(
            plant,
            BaseModel::addSubtype(NonHierarchicalReferences, { 8, higher }, u"Feeds"_s)->nodeId());
        Shown<ModifyInstanceDocument> folder(plant);
        folder.chooseNamespace(TestProject::own());
        QCOMPARE(folder.ok(), u"ok");
        QCOMPARE(plant->nodeId().namespaceIndex(), TestProject::own());
        QCOMPARE(instance->nodeId(), UaNodeId(3, higher));
        QCOMPARE(silo->nodeId(), UaNodeId(7, higher));
        // Neither Level nor Tool needs the higher model itself. They stay because the Pump above
        // them does, and the trace has no line of its own for them.
        ZuVideNode *level = addChild(instance, u"Level"_s, BaseDataVariableType, Mandatory);
        level->setNodeId({ 4, higher });
        ZuVideNode *tool = addChild(instance, u"Tool"_s, BaseObjectType);
        tool->setNodeId({ 9, higher });
        plant->setNodeId({ 2, higher });
        TraceLines trace;
        Reported<NodeEdit>().moveToNamespace(plant, TestProject::own());
        QCOMPARE(trace.text().count(u"stays in"_s), 2); // Pump and Silo, not what they hold
        QCOMPARE(level->nodeId(), UaNodeId(4, higher));
        QCOMPARE(tool->nodeId(), UaNodeId(9, higher));
        TestProject::takeModified();

        // Neither field nor DataType tell of the structure in the value.
        const ZuVideNode *limits = BaseModel::addSubtype(Structure, { 5, higher }, u"Limits"_s);
        ZuVideNode *any = addChild(base(ObjectsFolder), u"Any"_s, BaseDataVariableType);
        any->setNodeId({ 6, higher });
        any->setDataTypeId(Structure);
        UaExtensionObject object;
        object.setGenericValue(UaGenericValue(limits->nodeId()));
        any->setValue(UaValue(QList{ object }));
        TestProject::takeModified();
        Shown<ModifyInstanceDocument> variable(any);
        variable.chooseNamespace(TestProject::own());
        verifyRefused(variable, u"Any"_s);

        // The copy of the part in the house would lie below it.
        Shown<ModifyNodeDocument> vent(m_pVent);
        const auto *row = vent.form->childrenTable->rows().first();
        // The row offers no other way in from here, as the table hands out its rows as const. The
        // table is then marked by hand, like in notEveryReferenceIsDrawn().
        const_cast<ModelNode *>(row)->setNamespaceIndex(higher);
        vent.form->childrenTable->setModified(true);
        verifyRefused(vent, u"Position"_s);
    }

    void partsKeepTheirNamesInAnotherModel()
    {
        const quint16 higher = TestProject::own(2);
        ZuVideNode *vent = addPart(base(ObjectsFolder), u"Vent"_s, m_pVent);
        vent->setModelParent(nullptr);
        ZuVideNode *position = vent->modelChildren().first();
        // The part can then be recognised only by the type of its parent. Its NodeId moves along,
        // but its BrowseName has to remain that of the declaration, in the namespace of the type's
        // model.
        position->setInstanceDeclarationNode(nullptr); // files need not link them
        Reported<NodeEdit>().moveToNamespace(vent, higher);
        QCOMPARE(position->nodeId().namespaceIndex(), higher);
        QCOMPARE(position->browseName(), m_pPosition->browseName());
    }

    void textsOfNodeIdsStayInAnotherModel()
    {
        const quint16 higher = TestProject::own(2);
        ZuVideNode *vent = addPart(base(ObjectsFolder), u"Vent"_s, m_pVent);
        vent->setModelParent(nullptr);
        vent->setNodeId({ u"DB10"_s, TestProject::own() });
        const ZuVideNode *position = vent->modelChildren().first();
        const UaNodeId number = position->nodeId();
        Reported<NodeEdit>().moveToNamespace(vent, higher);
        QCOMPARE(vent->nodeId(), UaNodeId(u"DB10"_s, higher));
        // A new name between the two moves shows that the text is not formed from the name again:
        // DB10 remains, and only its namespace changes. The numeric id of Position also comes back
        // as it was.
        vent->setBrowseName({ u"Flap"_s, higher });
        Reported<NodeEdit>().moveToNamespace(vent, TestProject::own());
        QCOMPARE(vent->nodeId(), UaNodeId(u"DB10"_s, TestProject::own()));
        QCOMPARE(position->nodeId(), number);
    }

    void whatFillsAPlaceholderTakesItsNameAlong()
    {
        ZuVideNode *house = addPart(base(ObjectsFolder), u"House"_s, m_pHouse);
        house->setModelParent(nullptr);
        ZuVideNode *fan = addChild(house, u"Fan1"_s, BaseObjectType);
        // The declaration gives only the pattern <Fan>, so Fan1 is a name of the house's own. It
        // changes its namespace with the house, unlike Position in
        // partsKeepTheirNamesInAnotherModel(), whose name comes from the type.
        fan->setInstanceDeclarationNode(
            addChild(m_pHouse, u"<Fan>"_s, BaseObjectType, OptionalPlaceholder));
        for (const quint16 model : { TestProject::own(2), TestProject::own() }) {
            Reported<NodeEdit>().moveToNamespace(house, model);
            QCOMPARE(fan->browseName(), UaQualifiedName(u"Fan1"_s, model));
        }
    }

    void lockedModelsStayAsTheyAre()
    {
        const quint16 higher = TestProject::own(2);
        ZuVideNode *house = addPart(base(ObjectsFolder), u"House"_s, m_pHouse);
        house->setModelParent(nullptr);
        ZuVideNode *extra = addChild(house, u"Extra"_s, BaseObjectType, Optional);
        // One part of the house lies in the model that gets locked. Removing the house would
        // remove this part too, so the whole edit is refused.
        extra->setNodeId({ 1, higher });
        ModelLocking::createInstace()->lockModel(higher);
        Shown<ModifyInstanceDocument> folder(base(ObjectsFolder));
        folder.removeRow(u"House"_s);
        verifyRefused(folder, u"House"_s);

        // A reference between a property and the locked model would move into that.
        const quint16 highest = TestProject::own(3);
        ZuVideNode *mode = BaseModel::addSubtype(Enumeration, { 1, highest }, u"Mode"_s);
        BaseModel::addChild(mode, ZuVideNode::Variable, { 2, highest }, u"EnumStrings"_s,
                            PropertyType)
            ->addReference(extra, Organizes);
        // Mode and its EnumStrings are both in the highest model. The lowest bound still is the
        // one below, because the reference from the property leads to a node there.
        QCOMPARE(NamespaceBounds::withFollowers(mode).lowest, higher);
    }

    void lockedInstancesNeedNoHistory()
    {
        // Only the copy of Position inside this vent lies in the model to be locked. A history
        // configuration for the declaration would have to reach that copy as well, so OK refuses
        // it.
        addPart(base(ObjectsFolder), u"Vent"_s, m_pVent)
            ->modelChildren()
            .first()
            ->setNodeId({ 1, TestProject::own(2) });
        TestProject::takeModified();
        ModelLocking::createInstace()->lockModel(TestProject::own(2));
        Shown<AddHistoryDocument> add(m_pPosition);
        add.type(add.form->name, u"History"_s);
        verifyRefused(add, u"Position"_s);
    }

    /// Through declarations in between, and through the fields of structures.
    void lockedModelsUseWhatTheirNodesFollow()
    {
        ModelLocking *locking = ModelLocking::createInstace();
        ZuVideNode *copy = BaseModel::add(ZuVideNode::Variable, { 1, TestProject::own(2) }, u"P"_s);
        // Two steps lead from here to the type: this variable follows the copy in the house, and
        // that one follows the Position of VentType. Locking this model must therefore also close
        // the declaration, while HouseType, which nothing in it follows, remains open.
        copy->setInstanceDeclarationNode(m_pRoofVent->modelChildren().first());
        QVERIFY(locking->canEditNode(m_pPosition));
        locking->lockModel(TestProject::own(2));
        QVERIFY(!locking->canEditNode(m_pPosition));
        QVERIFY(locking->canEditNode(m_pHouse));

        Shown<ModifyInstanceDeclarationDocument> modify(m_pPosition);
        const auto *notice = User::field<QLabel>(&modify.document, "notice");
        // The notice has to name the model whose lock is the reason, not the one that the node is
        // in.
        QVERIFY(notice->text().contains(UaNodeId::namespaceUri(TestProject::own(2))));
    }

    void lockedInstancesNeedNoNewPart()
    {
        addPart(base(ObjectsFolder), u"Vent"_s, m_pVent)->setNodeId({ 1, TestProject::own(2) });
        ZuVideNode *note = addChild(m_pVent, u"Note"_s, PropertyType, Optional);
        ZuVideNode *area = addChild(m_pHouse, u"Area"_s, BaseDataVariableType, Mandatory);
        TestProject::takeModified();
        ModelLocking::createInstace()->lockModel(TestProject::own(2));
        // A vent in the locked model may lack an optional Note. As a mandatory one it would have
        // to be created there. Moving the mandatory Area into VentType asks for the same by
        // another way.
        Shown<ModifyInstanceDeclarationDocument> optional(note);
        User::choose(optional.form->modellingRule, u"Mandatory"_s);
        verifyRefused(optional, u"Note"_s);
        Shown<ModifyInstanceDeclarationDocument> elsewhere(area);
        elsewhere.browse(elsewhere.form->parentNode, m_pVent);
        verifyRefused(elsewhere, u"Area"_s);
    }

private:
    std::unique_ptr<TestProject> m_pProject;
    // The four nodes that init() creates anew for each test: the two types, the mandatory Position
    // of the first, and the RoofVent of the second, whose first child is the copy of Position.
    ZuVideNode *m_pVent = nullptr;
    ZuVideNode *m_pPosition = nullptr;
    ZuVideNode *m_pHouse = nullptr;
    ZuVideNode *m_pRoofVent = nullptr;
};

QTEST_MAIN(tst_Refusals)
#include "tst_refusals.moc"
