/*
 * Operates the dialogs as a user would, by typing, ticking and pressing the button, then checks
 * the node tree and the list of modified models. Every test starts with a new instance of
 * HistoricalDataConfigurationType in the first of two own models. TestProject::takeModified()
 * hands out the modified models and empties the list, so each comparison covers only the steps
 * since the previous call. The second own model shows which model a change is booked on when nodes
 * of both are involved.
 */
#include "core/quorvanesettings.h"
#include "dialogs/node/dialogaddadditionalreferences.h"
#include "dialogs/node/dialogaddinstance.h"
#include "dialogs/node/dialogaddoptional.h"
#include "dialogs/node/dialogaggregates.h"
#include "dialogs/node/dialogcheckchildren.h"
#include "dialogs/node/dialogoverride.h"
#include "nodes/forwardreferences.h"
#include "project/modellocking.h"
#include "services/instances/instantiator.h"
#include "support/basemodel.h"
#include "support/browsing.h"
#include "support/messages.h"
#include "support/testproject.h"
#include "support/tracelines.h"

#include <QCheckBox>
#include <QScreen>

using namespace Qt::StringLiterals;
using enum BaseNodeId;

namespace {

using Models = QList<quint16>;

const UaNodeId average(2342, 0);

ZuVideNode *node(const UaNodeId &id)
{
    return ZuVideNode::findNode(id);
}

// Finds only children whose BrowseName is in namespace 0. Children named in an own model need a
// lookup with their namespace, as in addedPartsReferToEachOther().
ZuVideNode *child(const ZuVideNode *parent, const QString &name)
{
    return forwardTarget(parent, Aggregates, UaQualifiedName(name, 0));
}

UaNodeId ownId(ZuVideNode::NodeClass nodeClass)
{
    return ZuVideNode::nextNodeId(nodeClass, TestProject::own());
}

QStringList boxes(const QDialog &dialog, bool (*matches)(const QCheckBox *) = nullptr)
{
    QStringList texts;
    for (const QCheckBox *box : dialog.findChildren<QCheckBox *>()) {
        if (!matches || matches(box))
            texts.append(box->text());
    }
    return texts;
}

// A ticked box that is disabled stands for a child the user cannot remove.
bool isFixed(const QCheckBox *box)
{
    return box->isChecked() && !box->isEnabled();
}

/// Returns whether the dialog was accepted.
bool toggle(QDialog &&dialog, const QStringList &names)
{
    // Callers pass a temporary, which lives until the whole call expression ends, so the result
    // can still be read after the dialog has closed. Each name is clicked once, which flips its
    // box whatever its state was.
    User::show(&dialog);
    for (const QString &name : names)
        User::click(&dialog, name);
    User::click(&dialog, u"Ok"_s);
    return dialog.result() == QDialog::Accepted;
}

bool toggleTargets(ZuVideNode *source, const QString &type, const QList<ZuVideNode *> &targets)
{
    DialogAddAdditionalReferences dialog(source);
    User::show(&dialog);
    auto *box = User::field<QComboBox>(&dialog);
    User::type(box, type);
    // QLineEdit sends this signal by itself only on Return or on loss of focus. It is sent here
    // before the targets are toggled, because their ticks depend on the chosen reference type.
    emit box->lineEdit()->editingFinished();
    for (ZuVideNode *target : targets)
        User::toggle(&dialog, target);
    User::click(&dialog, u"OK"_s);
    return dialog.result() == QDialog::Accepted;
}

} // namespace

/// The dialogs in which the user ticks children and references of a node.
class tst_ChildDialogs : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        // Settings outlast a single test, so they are cleared before the instance and any dialog
        // are built.
        SettingsStore().clear();
        m_pInstance = Instantiator::createInstance(
            node(ObjectsFolder), HistoricalDataConfigurationType, TestProject::own(), false, {});
        // Creating the instance is itself a change. Emptying the list here keeps it out of what
        // the tests compare.
        TestProject::takeModified();
    }

    void childrenAndAggregatesComeAndGo()
    {
        const Models own{ TestProject::own() };
        QCOMPARE(boxes(DialogCheckChildren(m_pInstance)).size(), 13);
        QCOMPARE(boxes(DialogCheckChildren(m_pInstance), isFixed),
                 (QStringList{ u"AggregateConfiguration"_s, u"Stepped"_s }));
        // Pressing Ok with nothing changed does not count as accepted, and no model is marked as
        // modified.
        QVERIFY(!toggle(DialogCheckChildren(m_pInstance), {}));
        QCOMPARE(TestProject::takeModified(), {});

        QVERIFY(toggle(DialogCheckChildren(m_pInstance), { u"AggregateFunctions"_s }));
        // The QPointer turns null when the node is deleted, which is how the removal is seen
        // further down.
        const QPointer functions = child(m_pInstance, u"AggregateFunctions"_s);
        QVERIFY(functions);
        QCOMPARE(TestProject::takeModified(), own);

        QCOMPARE(boxes(DialogAggregates(functions)).size(), 37);
        QVERIFY(toggle(DialogAggregates(functions), { u"Average"_s, u"Count"_s }));
        QCOMPARE(TestProject::takeModified(), own);
        // Count was ticked by the call before, so this click clears it again and only Average
        // stays.
        QVERIFY(toggle(DialogAggregates(functions), { u"Count"_s }));
        QCOMPARE(forwardTargets(functions, Organizes), { node(average) });
        QCOMPARE(TestProject::takeModified(), own);

        // Clearing the box deletes the folder node. Average was merely organized by that folder
        // and belongs to the base model, so it must survive.
        QVERIFY(toggle(DialogCheckChildren(m_pInstance), { u"AggregateFunctions"_s }));
        QVERIFY(!functions);
        QVERIFY(node(average));
        QCOMPARE(TestProject::takeModified(), own);
    }

    void addedPartsReferToEachOther()
    {
        ZuVideNode *type
            = BaseModel::addSubtype(BaseObjectType, ownId(ZuVideNode::ObjectType), u"DoorType"_s);
        const auto addPart = [type](const QString &name) {
            return BaseModel::addChild(type, ZuVideNode::Object, ownId(ZuVideNode::Object), name,
                                       BaseObjectType, Optional);
        };
        constexpr BaseNodeId toState{ 52 };
        // The reference runs between two optional parts of the type. Once both exist on the door,
        // it must run between the door's own copies and not lead back to the type.
        addPart(u"Opening"_s)->addReference(addPart(u"Open"_s), toState);
        ZuVideNode *door = Instantiator::createInstance(node(ObjectsFolder), type->nodeId(),
                                                        TestProject::own(2), false, {});
        TestProject::takeModified();
        QVERIFY(toggle(DialogCheckChildren(door), { u"Opening"_s, u"Open"_s }));
        const auto part = [door](const QString &name) {
            // The parts keep the namespace of the type in their BrowseName, although the new nodes
            // are booked on the second own model, where the door lives.
            return Instantiator::nodeWithPath(door, { { name, TestProject::own() } });
        };
        QCOMPARE(forwardTargets(part(u"Opening"_s), toState), { part(u"Open"_s) });
        QCOMPARE(TestProject::takeModified(), Models{ TestProject::own(2) });
    }

    void componentListsThePartsOfItsDeclaration()
    {
        ZuVideNode *configuration = child(m_pInstance, u"AggregateConfiguration"_s);
        // A mandatory child is fixed only while it exists. With this one deleted, three fixed
        // boxes remain and the fourth can be ticked to bring the child back.
        delete child(configuration, u"PercentDataBad"_s);
        QCOMPARE(boxes(DialogCheckChildren(configuration), isFixed).size(), 3);
        QVERIFY(toggle(DialogCheckChildren(configuration), { u"PercentDataBad"_s }));
        QVERIFY(child(configuration, u"PercentDataBad"_s));
        // FolderType declares no children, so there is nothing to offer.
        QCOMPARE(boxes(DialogCheckChildren(node(FolderType))), {});
    }

    void clearingDeletesOnlyWhatBelongsToTheInstance()
    {
        const auto addProperty = [](ZuVideNode *parent, quint16 model, const QString &name) {
            return QPointer(BaseModel::addChild(parent, ZuVideNode::Variable,
                                                ZuVideNode::nextNodeId(ZuVideNode::Variable, model),
                                                name, PropertyType));
        };
        // Has the same name as the optional child but in an own namespace. Clearing "Definition"
        // must not touch it.
        const QPointer namesake = addProperty(m_pInstance, TestProject::own(), u"Definition"_s);
        toggle(DialogCheckChildren(m_pInstance), { u"Definition"_s });
        const QPointer definition = child(m_pInstance, u"Definition"_s);
        // This node has its place under the Objects folder, and the instance only refers to it.
        // With its BrowseName changed to that of an optional child it shows up as ticked, and
        // clearing the box may remove the reference but not the node.
        const QPointer foreign = addProperty(node(ObjectsFolder), TestProject::own(), u"X"_s);
        foreign->setBrowseName(UaQualifiedName(u"MinTimeInterval"_s, 0));
        m_pInstance->addReference(foreign, HasProperty);
        // Deleting the definition would also take this reference from a node of the second model,
        // so that model has a say in the deletion.
        addProperty(node(ObjectsFolder), TestProject::own(2), u"Y"_s)
            ->addReference(definition, GeneratesEvent);
        TestProject::takeModified();

        // While the second model is locked, its reference cannot be removed, so the definition has
        // to stay.
        ModelLocking::createInstace()->lockModel(TestProject::own(2));
        QVERIFY(!toggle(DialogCheckChildren(m_pInstance), { u"Definition"_s }));
        QVERIFY(definition);
        ModelLocking::createInstace()->unlockModel(TestProject::own(2));

        Messages messages; // the other node would lose its reference
        QVERIFY(!toggle(DialogCheckChildren(m_pInstance), { u"Definition"_s }));
        QVERIFY(definition);
        // Without this answer the same click left everything in place. Only a Yes lets the
        // deletion go on.
        messages.answers = { UserMessage::Answer::Yes };
        toggle(DialogCheckChildren(m_pInstance), { u"Definition"_s, u"MinTimeInterval"_s });
        QVERIFY(!definition && namesake && foreign);
        QVERIFY(!child(m_pInstance, u"MinTimeInterval"_s));
        // The first model lost a node and a reference, the second the reference to the deleted
        // definition.
        QCOMPARE(TestProject::takeModified(), (Models{ TestProject::own(), TestProject::own(2) }));
    }

    void additionalReferencesFollowTheTicks()
    {
        ZuVideNode *source = child(m_pInstance, u"AggregateConfiguration"_s);
        ZuVideNode *stepped = child(m_pInstance, u"Stepped"_s);
        ZuVideNode *higher = BaseModel::addChild(m_pInstance, ZuVideNode::Object,
                                                 { 1, TestProject::own(2) }, u"H"_s, FolderType);
        // Toggling the same target twice cancels out, so the dialog has nothing to do and is not
        // accepted.
        QVERIFY(!toggleTargets(source, u"Organizes"_s, { stepped, stepped }));
        QVERIFY(toggleTargets(source, u"Organizes"_s, { higher }));
        // The source is in the first model and the target in the second. The reference is booked
        // on the higher of the two.
        QCOMPARE(TestProject::takeModified(), { TestProject::own(2) });
        // Clears the first target and ticks the other in one go. The removal is booked on the
        // second model, the new reference on the first.
        QVERIFY(toggleTargets(source, u"Organizes"_s, { higher, stepped }));
        QCOMPARE(forwardTargets(source, Organizes), { stepped });
        QCOMPARE(TestProject::takeModified(), (Models{ TestProject::own(), TestProject::own(2) }));

        node(ObjectsFolder)->addReference(source, HasNotifier); // gives it no place in the tree
        Messages messages;
        QVERIFY(!toggleTargets(source, u"HasTypeDefinition"_s, { stepped }));
        // The instance already holds the source by HasComponent, so this would clear the reference
        // that gives the source its place in the tree. HasNotifier does not make up for it.
        QVERIFY(!toggleTargets(m_pInstance, u"HasComponent"_s, { source }));
        QCOMPARE(messages.titles, QStringList(2, u"The edit is not possible"_s));

        TraceLines trace;
        // The source is a component of the instance, so the opposite direction would close a
        // circle. It is reported once in the trace, and neither the references nor the list of
        // modified models change.
        toggleTargets(source, u"HasComponent"_s, { m_pInstance });
        QCOMPARE(forwardTargets(source, HasComponent), {});
        QCOMPARE(trace.text().count("This reference would create a loop."_L1), 1);
        QCOMPARE(TestProject::takeModified(), {});

        // The other reference still holds it.
        QVERIFY(toggleTargets(m_pInstance, u"HasOrderedComponent"_s, { source }));
        QVERIFY(toggleTargets(m_pInstance, u"HasComponent"_s, { source }));
    }

    void overridesAreThoseOfTheNearestType()
    {
        const UaQualifiedName enabledState(u"EnabledState"_s, 0);
        // EnabledState is declared by more than one supertype, and the one from the nearest type
        // has to win. Severity is given with namespace 1 and matches nothing, because the
        // namespace is part of the name.
        DialogOverride dialog(node({ 10368, 0 }),
                              { enabledState, UaQualifiedName(u"Severity"_s, 1) });
        User::show(&dialog);
        QCOMPARE(boxes(dialog).size(), 83);
        // Even with 83 boxes the dialog must fit on the screen.
        QVERIFY(dialog.height() < dialog.screen()->availableSize().height());
        const ZuVideNode *alarmConditionType = node({ 2915, 0 });
        QCOMPARE(dialog.overrideList(), { child(alarmConditionType, enabledState.name()) });
    }

    void circleOfSupertypesEnds()
    {
        const quint16 own = TestProject::own();
        ZuVideNode *first = BaseModel::add(ZuVideNode::ObjectType, { 900001, own }, u"A"_s);
        ZuVideNode *second = BaseModel::addSubtype(first->nodeId(), { 900002, own }, u"B"_s);
        // Each type is now a supertype of the other. Collecting children up the chain must stop
        // when it comes back to the first type.
        second->addReference(first, HasSubtype);
        BaseModel::addChild(second, ZuVideNode::Object, { 900003, own }, u"In&Out"_s, FolderType);
        // A single ampersand in the text of a check box marks a shortcut key, so the dialog
        // doubles it to show it.
        QCOMPARE(boxes(DialogOverride(first, {})), { u"In&&Out"_s });
    }

    void optionalPartsAreHandedBack()
    {
        ZuVideNode *type = node(HistoricalDataConfigurationType);
        DialogAddOptional dialog(type, { UaBrowsePath({ UaQualifiedName(u"Definition"_s, 0) }) });
        User::show(&dialog);
        User::toggle(&dialog, child(type, u"StartOfArchive"_s));
        // Definition was ticked from the path given to the constructor, StartOfArchive by the
        // click. The mandatory Stepped is not part of this list and appears only in
        // allSelectedChildren().
        QCOMPARE(dialog.selectedChildren(),
                 (QList{ child(type, u"Definition"_s), child(type, u"StartOfArchive"_s) }));
        QVERIFY(dialog.allSelectedChildren().values().contains(child(type, u"Stepped"_s)));
    }

    void instanceNeedsAName()
    {
        DialogAddInstance dialog(m_pInstance);
        User::show(&dialog);
        // Without a name nothing is created, and the same dialog can be filled in and confirmed
        // afterwards.
        User::click(&dialog, u"Ok"_s);
        QVERIFY(!dialog.instance());
        User::type(User::field(&dialog, "name"), u"Level"_s);
        User::choose(User::field<QComboBox>(&dialog, "nodeClass"), u"Variable"_s);
        User::click(&dialog, u"Ok"_s);
        // The parent is in the first own model, but the new node and its name go to the second,
        // which is also the only one modified.
        QCOMPARE(m_pInstance->getProperty(UaQualifiedName(u"Level"_s, TestProject::own(2))),
                 dialog.instance());
        QCOMPARE(TestProject::takeModified(), { TestProject::own(2) });
    }

private:
    // The project is shared by all tests of this class, whereas init() replaces the instance
    // before each of them.
    TestProject m_project{ { .own = 2 } };
    ZuVideNode *m_pInstance = nullptr;
};

QTEST_MAIN(tst_ChildDialogs)
#include "tst_childdialogs.moc"
