/*
 * Works the node documents through their widgets, as a user would, and checks what comes of it:
 * signals, message titles, trace lines, the nodes themselves and the namespaces marked as
 * modified. Each test starts from init(), which clears the settings and opens a project with two
 * own models. Shown puts a document on the screen, and its ok() returns the signals since the last
 * press, so "ok" stands for a save and an empty string for a refusal. A refused document keeps
 * what was entered, which lets a test correct one field or queue an answer and press again. The
 * take functions empty their records, so later comparisons see only what came after.
 */
#include "core/quorvanesettings.h"
#include "core/uaextensionobject.h"
#include "dialogs/node/dialogaddoptional.h"
#include "dialogs/node/dialogoverride.h"
#include "documentation/nodedocumentation.h"
#include "documents/addinstancedocument.h"
#include "documents/addnodedocument.h"
#include "documents/childrows.h"
#include "documents/documentuser.h"
#include "documents/modifyinstancedeclarationdocument.h"
#include "documents/modifyinstancedocument.h"
#include "documents/modifynodedocument.h"
#include "documents/rowwriter.h"
#include "nodes/forwardreferences.h"
#include "services/datatypes/methodarguments.h"
#include "services/edits/nodeedit.h"
#include "services/instances/childreferences.h"
#include "services/instances/instantiator.h"
#include "support/messages.h"
#include "support/tracelines.h"
#include "tables/referencenode.h"
#include "tables/referencesmodel.h"

#include <QClipboard>
#include <QScrollArea>
#include <QScrollBar>

using namespace Qt::StringLiterals;
using namespace Own;
using enum BaseNodeId;

/// What all node documents share, tried in those of instances and types.
class tst_AbstractNodeDocument : public QObject
{
    Q_OBJECT

    static ZuVideNode *addInstance(ZuVideNode *type)
    {
        Messages messages;
        // The second argument sizes the list, so nine answers are queued. Without it fill() would
        // only overwrite entries that are already there.
        messages.answers.fill(UserMessage::Answer::Ignore, 9);
        Shown<AddInstanceDocument> add(base(ObjectsFolder));
        // Stays null when the document refuses to save, because only instanceAdded sets it.
        // Callers use the result at once and count on a save.
        ZuVideNode *instance = nullptr;
        connect(&add.document, &AddInstanceDocument::instanceAdded,
                [&](ZuVideNode *, ZuVideNode *added) { instance = added; });
        // Only a VariableType needs this choice. For other types the document keeps the node class
        // it starts with.
        if (type->nodeClass() == ZuVideNode::VariableType)
            User::choose(User::field<QComboBox>(add.form->nodeClass), u"Variable"_s);
        add.browse(add.form->typeDefinition, type);
        add.ok();
        return instance;
    }

    /// Toggles the boxes at the ends of the paths, such as "LimitState/LastTransition".
    static void toggleOptional(QWidget *document, const QStringList &paths)
    {
        // Has to exist before the click further down, because it waits for the dialog that this
        // click opens.
        const User::NextDialog<DialogAddOptional> next([&](QDialog *dialog) {
            QAbstractItemModel *model = User::field<QTreeView>(dialog)->model();
            for (const QString &path : paths) {
                QModelIndex index;
                for (const QString &name : path.split(u'/')) {
                    // Each name is searched from the first child of the one before it, and below
                    // that too. For "LimitState/LastTransition" the search starts at the top for
                    // LimitState and then at its first child for LastTransition. The first hit
                    // counts. A name without a hit gives an invalid index, from which the next
                    // name would start at the top again.
                    index = model
                                ->match(model->index(0, 0, index), Qt::DisplayRole, name, 1,
                                        Qt::MatchExactly | Qt::MatchRecursive)
                                .value(0);
                }
                // A partly ticked box counts as ticked, so toggling clears it.
                const bool isTicked = index.data(Qt::CheckStateRole) != Qt::Unchecked;
                QVERIFY(model->setData(index, isTicked ? Qt::Unchecked : Qt::Checked,
                                       Qt::CheckStateRole));
            }
            User::click(dialog, u"OK"_s);
        });
        User::click(document, u"Select optional components"_s);
        User::show(document);
    }

    // Replaces the project, also in the middle of a test. Nodes are found through static functions
    // of ZuVideNode, so nodes of the earlier project must be looked up anew afterwards.
    void open(const TestProject::Models &models)
    {
        // The assignment alone would build the new project while the old one still exists. The
        // reset keeps the two from overlapping.
        m_pProject.reset();
        m_pProject = std::make_unique<TestProject>(models);
    }

private slots:
    // The settings go first, since a test may set one, such as NodeIdEditable, that would change
    // how the next test's documents behave. With two own models, the helpers of Own put their
    // nodes into own(), which is own(1), while the documents add to own(2) unless a namespace is
    // chosen or the parent demands one. That is why many results are looked up in own(2).
    void init()
    {
        SettingsStore().clear();
        open({ .own = 2 });
    }
    void cleanup() { m_pProject.reset(); }

    // The DisplayName follows the name until it is edited itself, and the symbolic name is stored
    // only while it can't be derived from the BrowseName.
    void namesFollowUntilTheyAreEdited()
    {
        Shown<AddNodeDocument> add(base(BaseObjectType));
        QVERIFY(!add.document.modified());
        add.type(add.form->name, u"My Motor"_s);
        QCOMPARE(add.form->displayName->text(), u"My Motor");
        add.type(add.form->displayName, u"Motor (large)"_s);
        // The DisplayName was edited in between, so this second name must leave "Motor (large)"
        // alone.
        add.type(add.form->name, u"MotorType"_s);
        QCOMPARE(add.ok(), u"ok");
        ZuVideNode *type = named(u"MotorType"_s, TestProject::own(2));
        QVERIFY(type);
        QCOMPARE(type->displayName().text(), u"Motor (large)");
        QCOMPARE(type->storedSymbolicName(), u"");

        Shown<ModifyNodeDocument> modify(type);
        modify.type(modify.form->browseName, u"Drive"_s);
        QCOMPARE(modify.ok(), u"ok");
        // The BrowseName is now "Drive" while the symbolic name is still "MotorType". Once the
        // name is "Drive" as well, the two agree and nothing needs to be stored.
        QCOMPARE(type->symbolicName(), u"MotorType");
        modify.type(modify.form->name, u"Drive"_s);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(type->storedSymbolicName(), u"");

        Shown<ModifyNodeDocument> renamed(addType(u"My Pump"_s));
        renamed.type(renamed.form->name, u"Pump"_s);
        // "My_Pump" is what the space in "My Pump" turns into. Coming back to it must restore the
        // BrowseName with its space, which could not be worked out from the underscore alone.
        renamed.type(renamed.form->name, u"My_Pump"_s);
        QCOMPARE(renamed.form->browseName->name(), u"My Pump");
        QCOMPARE(renamed.form->displayName->text(), u"My Pump");
    }

    // White space goes from names that are entered here: the line break after the pasted
    // "PumpType" and the space after "Speed" in the row.
    void pastedNamesLoseWhatIsAroundThem()
    {
        QGuiApplication::clipboard()->setText(u"PumpType\n"_s);
        Shown<AddNodeDocument> add(base(BaseObjectType));
        add.form->name->setFocus();
        QTest::keyClick(add.form->name, Qt::Key_V, Qt::ControlModifier);
        add.addRow(u"Variable"_s, u"Speed "_s);
        QCOMPARE(add.ok(), u"ok");
        const ZuVideNode *type = named(u"PumpType"_s, TestProject::own(2));
        QVERIFY(type);
        QCOMPARE(type->displayName().text(), u"PumpType");
        QCOMPARE(childNames(type), u"Speed");

        // A name that nobody touches is not trimmed. The space at the end of "Loaded " outlasts a
        // save that changes only the description.
        ZuVideNode *loaded = addType(u"Loaded "_s);
        Shown<ModifyNodeDocument> modify(loaded);
        modify.type(modify.form->description, u"As the file has it"_s);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(loaded->browseName().name(), u"Loaded ");
    }

    void takenNamesAndNodeIdsAreRefused()
    {
        // Has to be set before the document is made, so that the field of the NodeId can be typed
        // into.
        SettingsStore().setValue("NodeDocument/NodeIdEditable", true);
        const UaNodeId taken = addType(u"PumpType"_s)->nodeId();
        Messages messages;
        Shown<ModifyNodeDocument> modify(addType(u"ValveType"_s));
        modify.type(modify.form->name, u"PumpType"_s);
        // No answer is queued, and the save is refused. The next attempt changes the name to a
        // free one, so that only the NodeId is left to object to.
        QCOMPARE(modify.ok(), u"");
        modify.type(modify.form->name, u"GateType"_s);
        modify.type(modify.form->nodeId, taken.identifierString());
        QCOMPARE(modify.ok(), u"");
        QCOMPARE(messages.titles,
                 (QStringList{ u"TypeName already exists"_s, u"NodeId exists"_s }));
        modify.type(modify.form->nodeId, u"x"_s);
        QVERIFY(!modify.form->okButton->isEnabled());
        // The disabled button is not the only barrier: a direct call of saveDocument() is refused
        // as well.
        QVERIFY(!modify.document.saveDocument());
        // None of the refused attempts may have written a part of the changes.
        QVERIFY(TestProject::takeModified().isEmpty());

        modify.type(modify.form->nodeId, u"77"_s);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(named(u"GateType"_s)->nodeId(), UaNodeId(77, TestProject::own()));
    }

    // The user access level is limited by the access level and is never raised along with it.
    void whatUsersMayDoIsNotWidened()
    {
        ZuVideNode *speed = addChild(base(ObjectsFolder), u"Speed"_s, BaseDataVariableType);
        speed->setAccessLevel(3);
        speed->setUserAccessLevel(2);
        Shown<ModifyInstanceDocument> modify(speed);
        modify.type(modify.form->accessLevel, u"15"_s); // which is 1 on the way
        QCOMPARE(modify.ok(), u"ok");
        // 2 & 15 is 2. If the level had been cut down while the field held the "1" of "15", 2 & 1
        // would have left 0.
        QCOMPARE(speed->userAccessLevel(), 2);
        modify.type(modify.form->userAccessLevel, u"15"_s);
        modify.type(modify.form->accessLevel, u"7"_s);
        QCOMPARE(modify.ok(), u"ok");
        // Here the user level was entered as 15, and the access level then fell to 7, so 15 & 7
        // leaves 7.
        QCOMPARE(speed->userAccessLevel(), 7);
    }

    // Follows one value through changes of rank and data type. It is kept or converted as long as
    // the new settings can hold it, and dropped only after a question.
    void valueGoesOnlyWhenItNoLongerFits()
    {
        ZuVideNode *speed = addChild(base(ObjectsFolder), u"Speed"_s, BaseDataVariableType);
        speed->setValueRank(-1);
        speed->setValue(UaValue(2.5));
        // Has many decimals, so that any rounding by a save that concerns another field would
        // show.
        speed->setMinimumSamplingInterval(1234.56789);
        Shown<ModifyInstanceDocument> modify(speed);
        modify.type(modify.form->accessLevel, u"1"_s);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(speed->userAccessLevel(), 1);
        QCOMPARE(speed->value(), UaValue(2.5));
        QCOMPARE(speed->minimumSamplingInterval(), 1234.56789);

        // Two dimensions raise the rank from -1 to 2. The single 2.5 becomes a list with one entry
        // instead of being dropped.
        modify.type(modify.form->arrayDimensions, u"3;4"_s);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(speed->valueRank(), 2);
        QCOMPARE(speed->value().listOfDouble(), QList{ 2.5 }); // as the editor shows it now
        User::choose(modify.form->valueRank, u"Scalar"_s);
        QCOMPARE(modify.ok(), u"ok");
        // The dimensions 3 and 4 mean nothing for a scalar, so they go with the rank.
        QVERIFY(speed->arrayDimensions().isEmpty());

        // No editor shows this value, so none can change it.
        UaValue ids;
        ids.toListOfNodeIds({ Server, ObjectsFolder });
        speed->setDataTypeId(NodeId);
        speed->setValueRank(1);
        speed->setValue(ids);
        // The node was changed behind the document's back. Loading it again makes the form start
        // from the list of NodeIds.
        modify.document.setOtherTypeNode(speed);
        // This rank still admits a list, so the save asks nothing and the value stays.
        User::choose(modify.form->valueRank, u"Any"_s);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(speed->value(), ids);
        User::choose(modify.form->valueRank, u"Scalar"_s);
        Messages messages;
        // A list doesn't fit a scalar. No answer is queued, so the question ends in a refusal, and
        // the chosen rank waits in the form for the second attempt.
        QCOMPARE(modify.ok(), u"");
        QCOMPARE(messages.takeTitles(), QStringList{ u"Entered parts and values"_s });
        messages.answers = { UserMessage::Answer::Yes };
        QCOMPARE(modify.ok(), u"ok");
        // Yes gives up the whole value. The result is null, not the first entry of the list.
        QCOMPARE(speed->value(), UaValue());
    }

    // A detour through other data types must not alter the value, and text that the final type
    // can't read must not turn into some number.
    void noValueIsMadeUpOrLost()
    {
        ZuVideNode *curve = addChild(base(ObjectsFolder), u"Curve"_s, BaseDataVariableType);
        UaValue points;
        points.toListOfDouble({ 1, 2 });
        curve->setValueRank(1);
        curve->setValue(points);
        Shown<ModifyInstanceDocument> modify(curve);
        const auto choose
            = [&](BaseNodeId type) { modify.browse(modify.form->dataType, base(type)); };
        // Only the type at the time of the save counts. No date may be made of 1 and 2 on the way,
        // or the points would not come back unchanged.
        choose(DateTime);
        choose(Double);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(curve->value(), points);
        choose(Number); // has no editor
        Messages messages;
        messages.answers = { UserMessage::Answer::Ignore };
        QCOMPARE(modify.ok(), u"ok");
        // Without an editor nothing on the form stands for the value, so the points stay as the
        // node has them.
        QCOMPARE(curve->value(), points);

        choose(Double);
        QCOMPARE(modify.ok(), u"ok");
        User::choose(modify.form->valueRank, u"Scalar"_s); // "1,2" is no number
        messages.answers = { UserMessage::Answer::Yes };
        QCOMPARE(modify.ok(), u"ok");
        // Null shows that "1,2" was neither cut to 1 nor read as a decimal number.
        QCOMPARE(curve->value(), UaValue());
        modify.type(modify.form->value, u"1,5"_s);
        // The comma is no decimal separator here, so a typed "1,5" is refused instead of saved as
        // 1 or 1.5.
        QCOMPARE(modify.ok(), u"");
    }

    // The text "1,2" stands for two entries. When it is cleared again, no length of 2 may remain
    // in the ArrayDimensions, even with a change of the data type in between.
    void aListThatIsTakenBackHasNoLength()
    {
        ZuVideNode *curve = addChild(base(ObjectsFolder), u"Curve"_s, BaseDataVariableType);
        curve->setValueRank(1);
        Shown<ModifyInstanceDocument> modify(curve);
        modify.type(modify.form->value, u"1,2"_s);
        modify.browse(modify.form->dataType, base(Float));
        modify.type(modify.form->value, {});
        QCOMPARE(modify.ok(), u"ok");
        QVERIFY(curve->value().isNull() && curve->arrayDimensions().isEmpty());
    }

    // The same rule as for the value of the document's own node, here for a child that is edited
    // as a row.
    void valueGoesFromARowOnlyAfterAQuestion()
    {
        ZuVideNode *pump = addChild(base(ObjectsFolder), u"Pump"_s, BaseObjectType);
        ZuVideNode *speed = addChild(pump, u"Speed"_s, BaseDataVariableType);
        speed->setValueRank(-1);
        speed->setValue(UaValue(2.5));
        Messages messages;
        Shown<ModifyInstanceDocument> modify(pump);
        modify.enter(u"Speed"_s, ModelNode::DataTypeColumn, u"Int32"_s);
        // 2.5 is no Int32, so saving would lose it. Without a queued answer the save is refused.
        QCOMPARE(modify.ok(), u"");
        QCOMPARE(messages.takeTitles(), QStringList{ u"Entered parts and values"_s });
        modify.enter(u"Speed"_s, ModelNode::DataTypeColumn, u"Float"_s);
        QCOMPARE(modify.ok(), u"ok");
        // 2.5 can be held exactly by a Float, so it is converted without a question. The
        // comparison expects a Float, not the old Double.
        QCOMPARE(speed->value(), UaValue(2.5F));
        QCOMPARE(messages.titles, QStringList());
    }

    /// Of a part that the type shared with another one. What nobody touched goes.
    void enteredWorkStaysWhereNoQuestionNamesIt()
    {
        ZuVideNode *motor = addType(u"MotorType"_s);
        ZuVideNode *pump = addType(u"PumpType"_s);
        // Speed belongs to the MotorType and the PumpType only refers to it, yet instances of the
        // PumpType get a copy of it.
        pump->addReference(addChild(motor, u"Speed"_s, BaseDataVariableType, Mandatory),
                           HasComponent);
        // A QPointer turns null when its node is deleted, which the last check relies on. A plain
        // pointer would dangle.
        const QPointer untouched = addInstance(pump)->modelChildren().first();
        const QPointer entered = addInstance(pump)->modelChildren().first();
        entered->setValue(UaValue(7.5));
        const QPointer joined = addInstance(pump)->modelChildren().first();
        // The second holder is what saves this copy, since it has no entered value.
        base(ObjectsFolder)->addReference(joined, Organizes);

        Shown<ModifyNodeDocument> modify(pump);
        ReferencesTable *table = modify.form->referencesTable;
        User::click(table, User::cell(table, 0, ReferenceNode::RemoveColumn));
        QCOMPARE(modify.ok(), u"ok");
        // The value of 7.5 keeps one copy and the extra reference another. The third has neither
        // and goes with the reference of the type.
        QVERIFY(entered && joined && !untouched);
    }

    /// As when somebody gathers its parts in a type.
    void copiesFollowToATypeThatDeclaresARemovedPart()
    {
        ZuVideNode *motor = addType(u"MotorType"_s);
        addChild(motor, u"Speed"_s, BaseDataVariableType, Mandatory);
        ZuVideNode *pump = addType(u"PumpType"_s);
        ZuVideNode *drive = addChild(pump, u"Drive"_s, BaseObjectType, Mandatory);
        addChild(drive, u"Speed"_s, BaseDataVariableType, Mandatory);
        // This is the Drive of an instance, made while the declaration still has its own Speed.
        const ZuVideNode *copy = addInstance(pump)->modelChildren().first();

        Shown<ModifyInstanceDeclarationDocument> modify(drive);
        modify.browse(modify.form->typeDefinition, motor);
        // The MotorType chosen just before declares a Speed too, so the part only moves from the
        // declaration into its type. The copy must take over the new type and keep its Speed.
        modify.removeRow(u"Speed"_s);
        QCOMPARE(modify.ok(), u"ok");
        QVERIFY(copy->typeDefinitionId() == motor->nodeId());
        QCOMPARE(childNames(copy), u"Speed");
    }

    void numberIsChosenForAnotherEnumeration()
    {
        ZuVideNode *mode = addChild(base(ObjectsFolder), u"Mode"_s, BaseDataVariableType);
        UaValue value;
        value.toEnumeration(1);
        mode->setDataTypeId({ 852, 0 }); // ServerState
        mode->setValueRank(-1);
        mode->setValue(value);
        Shown<ModifyInstanceDocument> modify(mode);
        modify.browse(modify.form->dataType, base({ 851, 0 })); // RedundancySupport
        // Cold has the number 1 in this enumeration, which is also the number stored before. The
        // choice must count although the value stays equal.
        User::choose(modify.form->value->findChild<QComboBox *>(), u"Cold"_s);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(mode->value(), value);
    }

    // An empty DisplayName is refused only if the user emptied it. One that was empty from the
    // start must not block other edits.
    void onlyANameThatWasEmptiedIsMissing()
    {
        ZuVideNode *speed = addChild(base(ObjectsFolder), u"Speed"_s, BaseDataVariableType);
        Shown<ModifyInstanceDocument> modify(speed);
        TraceLines trace;
        modify.type(modify.form->displayName, {});
        QCOMPARE(modify.ok(), u"");
        QVERIFY(trace.take().contains(u"DisplayName: "));

        speed->setDisplayName({}); // as a file may have it
        // Loads the node again, so that the empty name counts as the initial state and not as an
        // edit.
        modify.document.reopen(speed);
        modify.type(modify.form->description, u"In rpm"_s);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(speed->description().text(), u"In rpm");
    }

    // Each row names a member of the form and a text that its field can't accept. The test finds
    // the widget by that name, so renaming a member of the form means changing the row too.
    void redTextIsRefused_data()
    {
        QTest::addColumn<QByteArray>("field");
        QTest::addColumn<QString>("text");
        // The stored value is 0.0. A conversion that fails gives 0 as well, so comparing numbers
        // alone would take this text for no change.
        QTest::newRow("number over 0") << "value"_ba << u"22,5"_s;
        // An access level is one byte. Cut down to eight bits, 259 would be 3 and pass for a valid
        // mask.
        QTest::newRow("mask") << "accessLevel"_ba << u"259"_s;
        QTest::newRow("dimensions") << "arrayDimensions"_ba << u",1"_s;
        QTest::newRow("interval") << "minimumSamplingInterval"_ba << u"fast"_s;
        QTest::newRow("type") << "typeDefinition"_ba << u"PropertyTyp"_s;
        // Differs from the name of the type only in its first letter, so names are matched with
        // their case.
        QTest::newRow("data type") << "dataType"_ba << u"double"_s;
        QTest::newRow("cell") << "childrenTable"_ba << u"22,5"_s;
    }
    // A field with text that can't be read blocks the whole save, and the user is led to it.
    void redTextIsRefused()
    {
        QFETCH(const QByteArray, field);
        QFETCH(const QString, text);
        ZuVideNode *speed = addChild(base(ObjectsFolder), u"Speed"_s, BaseDataVariableType);
        ZuVideNode *limit = addChild(speed, u"Limit"_s, BaseDataVariableType);
        for (ZuVideNode *variable : { speed, limit }) {
            variable->setValueRank(-1);
            variable->setValue(UaValue(0.0));
        }
        Shown<ModifyInstanceDocument> modify(speed);
        // A valid edit beside the wrong one. It must not be saved on its own.
        modify.type(modify.form->description, u"How fast"_s);
        QWidget *input = User::field(modify.form, field.constData());
        if (input == modify.form->childrenTable) {
            const QModelIndex row = modify.cell(u"Limit"_s, ModelNode::NodeClassColumn);
            // The table itself takes no text. The wrong text goes into the editor of the Value
            // cell below the row of Limit.
            input = User::openCell(modify.form->childrenTable, User::cellBelow(row, u"Value"_s));
        }
        modify.type(input, text);
        // The low window, scrolled to its end, moves fields further up out of sight. The save then
        // has to bring the wrong one back into view.
        modify.document.resize(1100, 250);
        QScrollBar *place = User::field<QScrollArea>(modify.form)->verticalScrollBar();
        place->setValue(place->maximum());
        TraceLines trace;
        QCOMPARE(modify.ok(), u"");
        QVERIFY(speed->description().text().isEmpty());
        QVERIFY(input->hasFocus());
        // Having the focus is not enough, as a field can have it while scrolled away.
        QTRY_VERIFY(!input->visibleRegion().isEmpty());
        QVERIFY(trace.text().contains(text));
    }

    void nameOfACopiedRowIsInSight()
    {
        ZuVideNode *speed = addChild(base(ObjectsFolder), u"Speed"_s, BaseDataVariableType);
        addChild(speed, u"Limit"_s, BaseDataVariableType);
        Shown<ModifyInstanceDocument> modify(speed);
        modify.document.resize(1100, 250);
        User::click(modify.form->childrenTable, modify.cell(u"Limit"_s, ModelNode::CopyColumn));
        // After the copy the focus is expected in the name of the new row. The low window would
        // hide it if nothing scrolled there.
        QVERIFY(!QApplication::focusWidget()->visibleRegion().isEmpty());
    }

    // Choosing another namespace before the save moves the instance together with its parts.
    void newInstanceMovesWithItsRowsButNotTheirNames()
    {
        Shown<AddInstanceDocument> add(base(ObjectsFolder));
        add.browse(add.form->typeDefinition, base({ 9906, 0 }));
        add.chooseNamespace(TestProject::own(1));
        QCOMPARE(add.ok(), u"ok");
        // nodes() counts only own(1), so all parts have to be there with the instance.
        QCOMPARE(nodes().size(), 35);
        QCOMPARE(nodes().first()->browseName().namespaceIndex(), TestProject::own(1));
        // The parts have their BrowseNames from declarations in namespace 0 and must keep them.
        // Only the name of the instance itself follows the chosen namespace.
        for (const ZuVideNode *part : nodes().mid(1))
            QCOMPARE(part->browseName().namespaceIndex(), 0);
        QCOMPARE(TestProject::takeModified(), QList{ TestProject::own(1) });
    }

    // Moves a node and what belongs to it to the other model and back, once before a save and once
    // across saves. Both times it ends with its first NodeId.
    void nodeThatReturnsToItsNamespaceStays()
    {
        ZuVideNode *plant = addChild(base(ObjectsFolder), u"Plant"_s, FolderType);
        ZuVideNode *folder = addChild(plant, u"Servers"_s, FolderType);
        ZuVideNode *server = base(Server);
        folder->addReference(server, Organizes);
        const UaNodeId id = plant->nodeId();
        // Occupies the plant's number in the other model. The plant needs a different one there,
        // so a return that merely kept the current number would not give the old NodeId.
        for (const quint32 number : { id.numeric(), id.numeric() + 9 })
            BaseModel::add(ZuVideNode::Object, { number, TestProject::own(2) }, u"Other"_s);

        Shown<ModifyInstanceDocument> modify(plant);
        modify.chooseNamespace(TestProject::own(2));
        modify.chooseNamespace(TestProject::own(1));
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(plant->nodeId(), id);
        // There and back before the save amounts to no change, so no model may be marked as
        // modified.
        QCOMPARE(TestProject::takeModified(), QList<quint16>());

        modify.chooseNamespace(TestProject::own(2));
        QCOMPARE(modify.ok(), u"ok");
        // The two nodes that were put there above, the plant and its folder. Server is only
        // organized by the folder and stays where it is.
        QCOMPARE(nodes(TestProject::own(2)).size(), 4);
        QVERIFY(server->nodeId() == Server);
        QCOMPARE(TestProject::takeModified(), (QList{ TestProject::own(1), TestProject::own(2) }));

        modify.chooseNamespace(TestProject::own(1));
        modify.type(modify.form->name, u"Works"_s);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(plant->nodeId(), id);
    }

    void newNodeFollowsItsParentIntoAHigherModel()
    {
        ZuVideNode *machine
            = BaseModel::addSubtype(BaseObjectType, { 1, TestProject::own(2) }, u"MachineType"_s);
        Shown<AddNodeDocument> add(base(BaseObjectType));
        add.type(add.form->name, u"PumpType"_s);
        add.chooseNamespace(TestProject::own(1));
        // The order matters: the namespace is chosen first, and the parent from own(2) then
        // overrules it.
        add.browse(add.form->parentNode, machine);
        QCOMPARE(add.ok(), u"ok");
        const ZuVideNode *pump = named(u"PumpType"_s, TestProject::own(2));
        QVERIFY(pump);
        QCOMPARE(pump->superType(), machine);
        QCOMPARE(pump->browseName().namespaceIndex(), TestProject::own(2));
    }

    void placeholdersEnd()
    {
        ZuVideNode *type = addType(u"ListType"_s);
        // The placeholder is of the type that declares it. Filled in without end, each Item would
        // hold another Item. The checks below expect one Item, without its brackets and with
        // nothing inside.
        addChild(type, u"<Item>"_s, type->nodeId(), MandatoryPlaceholder);
        QCOMPARE(childNames(addInstance(type)), u"Item");
        QCOMPARE(childNames(named(u"Item"_s, TestProject::own(2))), u"");

        open(
            { .installed = { u"Opc.Ua.Di.NodeSet2.ua"_s, u"Opc.Ua.Adi.NodeSet2.ua"_s }, .own = 1 });
        // The own model comes after the installed ones, so the index before it is that of the last
        // one in the list.
        const quint16 adi = TestProject::own() - 1;
        QCOMPARE(childNames(addInstance(named(u"ProcessVariableType"_s, adi))), u"Source");
    }

    /// Some official declarations have them.
    void bracketsWithoutAPlaceholderStay()
    {
        ZuVideNode *type = addType(u"ListType"_s);
        ZuVideNode *product = addChild(type, u"<Product>"_s, BaseObjectType, Mandatory);
        // The rule is changed and set back to Mandatory before each save, in the table of the type
        // and in the document of the declaration. Passing through a placeholder rule must not cost
        // the name its brackets.
        for (const QString &rule : { u"OptionalPlaceholder"_s, u"Optional"_s }) {
            Shown<ModifyNodeDocument> modify(type);
            modify.enter(u"<Product>"_s, ModelNode::ModellingRuleColumn, rule);
            modify.enter(u"<Product>"_s, ModelNode::ModellingRuleColumn, u"Mandatory"_s);
            QCOMPARE(modify.ok(), u"ok");
            Shown<ModifyInstanceDeclarationDocument> declaration(product);
            User::choose(declaration.form->modellingRule, rule);
            User::choose(declaration.form->modellingRule, u"Mandatory"_s);
            QCOMPARE(declaration.ok(), u"ok");
        }
        QCOMPARE(childNames(type), u"<Product>");
    }

    void deepOptionalPartComesAndGoes()
    {
        Shown<ModifyInstanceDocument> modify(addInstance(base({ 9341, 0 })));
        const auto count = [] { return nodes(TestProject::own(2)).size(); };
        QCOMPARE(count(), 38);
        const QString part = u"LimitState/LastTransition"_s;
        // LastTransition comes first, since TransitionTime lies below it. Together they raise the
        // count from 38 to 40.
        toggleOptional(&modify.document, { part, part + u"/TransitionTime"_s });
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(count(), 40);
        // Discards what the first save noted, so that the last check sees only the removal.
        TestProject::takeModified();
        // Only the upper part is unticked, but both nodes have to go, which brings the count back
        // to 38.
        toggleOptional(&modify.document, { part });
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(count(), 38);
        QCOMPARE(TestProject::takeModified(), QList{ TestProject::own(2) });
    }

    void rowNamedLikeAnUntickedPartStays()
    {
        ZuVideNode *type = addType(u"MachineType"_s);
        addChild(type, u"Lamp"_s, BaseObjectType, Optional);
        ZuVideNode *part = addChild(addType(u"LineType"_s), u"Press"_s, type->nodeId(), Mandatory);
        Shown<ModifyInstanceDeclarationDocument> modify(part);
        toggleOptional(&modify.document, { u"Lamp"_s });
        // The second call unticks Lamp again, so no part of that name is chosen when the user adds
        // a row called Lamp.
        toggleOptional(&modify.document, { u"Lamp"_s });
        modify.addRow(u"Object"_s, u"Lamp"_s);
        modify.enter(u"Lamp"_s, ModelNode::ModellingRuleColumn, u"Optional"_s);
        // Opens the dialog and confirms it without a change. Its unticked Lamp must not take the
        // user's row along.
        toggleOptional(&modify.document, {});
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(childNames(part), u"Lamp");
    }

    void sharedOptionalPartIsMadeInItsPlace()
    {
        ZuVideNode *type = addType(u"MachineType"_s);
        ZuVideNode *blocks = addChild(type, u"Blocks"_s, FolderType, Mandatory);
        ZuVideNode *monitoring = addChild(type, u"Monitoring"_s, BaseObjectType, Mandatory);
        // State belongs to Monitoring, and Blocks refers to the same node by another type of
        // reference.
        blocks->addReference(addChild(monitoring, u"State"_s, BaseObjectType, Optional),
                             HasOrderedComponent);
        ZuVideNode *subtype
            = BaseModel::addSubtype(type->nodeId(), { 1, TestProject::own() }, u"PressType"_s);
        // The subtype declares State again, as a folder. The instance has to use this declaration,
        // not the one of the supertype.
        addChild(addChild(subtype, u"Monitoring"_s, BaseObjectType, Mandatory), u"State"_s,
                 FolderType, Optional);
        ZuVideNode *machine = addInstance(subtype);
        Shown<ModifyInstanceDocument> modify(machine);
        // The part is ticked below Blocks, which only refers to it. It must still be made in
        // Monitoring.
        toggleOptional(&modify.document, { u"Blocks/State"_s });
        QCOMPARE(modify.ok(), u"ok");
        const UaQualifiedName name(u"State"_s, TestProject::own());
        // Finds State below one of the two holders in the instance, by the type of reference this
        // holder should use.
        const auto stateOf = [&](const QString &holder, BaseNodeId type) {
            const ZuVideNode *part
                = forwardTarget(machine, HasComponent, { holder, TestProject::own() });
            return forwardTarget(part, type, name);
        };
        const ZuVideNode *state = stateOf(u"Monitoring"_s, HasComponent);
        QVERIFY(state);
        QVERIFY(state->typeDefinitionId() == FolderType); // as the subtype says
        // The same node, not a second one: Blocks gets a reference to what was made in Monitoring.
        QCOMPARE(stateOf(u"Blocks"_s, HasOrderedComponent), state);
        QCOMPARE(state->modelParent()->browseName().name(), u"Monitoring");
    }

    void partOfAnotherTypeIsNotMade()
    {
        ZuVideNode *uri = addChild(addType(u"DeviceType"_s), u"Uri"_s, BaseObjectType, Optional);
        ZuVideNode *type = addType(u"MotorType"_s);
        // Group refers to a part that belongs to the DeviceType. Making Group for a motor must not
        // copy that part.
        addChild(type, u"Group"_s, FolderType, Optional)->addReference(uri, HasComponent);
        ZuVideNode *motor = addInstance(type);
        Shown<ModifyInstanceDocument> modify(motor);
        toggleOptional(&modify.document, { u"Group"_s });
        QCOMPARE(modify.ok(), u"ok");
        // Group alone was made, so the count over all levels is 1.
        QCOMPARE(motor->modelChildrenAll().size(), 1);
    }

    void okTakesTheOpenCell()
    {
        ZuVideNode *type = addType(u"PumpType"_s);
        addChild(type, u"First"_s, BaseObjectType, Mandatory);
        addChild(type, u"Second"_s, BaseObjectType, Mandatory);
        Shown<ModifyNodeDocument> modify(type);
        // This node class takes First out of the type, which is why only Renamed is left after the
        // save.
        modify.enter(u"First"_s, ModelNode::NodeClassColumn, u"NoSelection"_s);
        ChildrenTable *table = modify.form->childrenTable;
        // The editor is left open, so the text is not in the table yet when the button is clicked.
        User::type(User::openCell(table, modify.cell(u"Second"_s, ModelNode::NameColumn)),
                   u"Renamed"_s);
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(childNames(type), u"Renamed");
        // The save has to close the editor as well as take its text.
        QVERIFY(!table->indexWidget(table->currentIndex()));
    }

    void methodGetsArgumentsAndIsOverriddenWithThem()
    {
        ZuVideNode *type = addType(u"PumpType"_s);
        ZuVideNode *start = addChild(type, u"Start"_s, {}, Mandatory);
        const UaQualifiedName inputs(u"InputArguments"_s, 0);
        Shown<ModifyNodeDocument> modify(type);
        const QModelIndex method = modify.cell(u"Start"_s, ModelNode::NodeClassColumn);
        User::click(modify.form->childrenTable, method.siblingAtColumn(ModelNode::ArgumentsColumn));
        const QAbstractItemModel *model = method.model();
        // The click before made the first argument. The index leads from the method to its first
        // child and from there to the first argument, whose column 1 takes the name.
        User::enter(modify.form->childrenTable, model->index(0, 1, model->index(0, 0, method)),
                    u"Speed"_s);
        QCOMPARE(modify.ok(), u"ok");
        QVERIFY(start->getProperty(inputs));
        // The method is a declaration of a type, so its new property needs a modelling rule as
        // well.
        QVERIFY(start->getProperty(inputs)->modellingRule() == Mandatory);

        // What is documented about an argument outlasts another data type.
        const MethodArguments arguments(start, inputs.name());
        UaArgument speed = arguments.arguments().constFirst();
        // release() hands over the bare pointer, so the temporary unique pointer doesn't delete
        // the documentation at the end of the statement.
        speed.setDocumentation(
            NodeDocumentation::NodeDocumentation::fromString(u"In rpm"_s).release());
        start->getProperty(inputs)->setValue(UaValue(QList{ UaExtensionObject(speed) }));
        // The property was written directly. Loading the type again brings the documentation into
        // the rows, and the indexes taken before are replaced by a new one.
        modify.document.setOtherTypeNode(type);
        const QModelIndex reloaded = modify.cell(u"Start"_s, ModelNode::NodeClassColumn);
        User::enter(modify.form->childrenTable,
                    reloaded.model()->index(0, ModelNode::DataTypeColumn,
                                            reloaded.model()->index(0, 0, reloaded)),
                    u"Float"_s);
        QCOMPARE(modify.ok(), u"ok");
        speed = arguments.arguments().constFirst();
        QVERIFY(speed.dataTypeId() == Float && speed.documentation());

        ZuVideNode *subtype = addType(u"FastPumpType"_s, type->nodeId());
        modify.document.setOtherTypeNode(subtype);
        // Set up before the button is clicked, since it ticks the method and accepts the dialog
        // once that opens.
        const User::NextDialog<DialogOverride> next([](QDialog *dialog) {
            User::click(User::field<QCheckBox>(dialog));
            dialog->accept();
        });
        User::click(modify.form->overrideButton);
        QCOMPARE(modify.ok(), u"ok");
        // value(0) gives null for an empty list, where first() would not be allowed.
        const ZuVideNode *overriding = subtype->modelChildren().value(0);
        QVERIFY(overriding && overriding->overridedNode() == start);
        QCOMPARE(overriding->getProperty(inputs)->value(), start->getProperty(inputs)->value());
    }

    void copyOfARowRefersToWhatIsNoChild()
    {
        ZuVideNode *plant = addChild(base(ObjectsFolder), u"Plant"_s, FolderType);
        ZuVideNode *line = addChild(plant, u"Line1"_s, FolderType);
        // Motor refers back to the line that holds it, so a copy that followed every reference
        // would not end.
        addChild(line, u"Motor"_s, BaseObjectType)->addReference(line, Organizes);
        line->addReference(base(Server), Organizes);
        Shown<ModifyInstanceDocument> modify(plant);
        User::click(modify.form->childrenTable, modify.cell(u"Line1"_s, ModelNode::CopyColumn));
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(childNames(named(u"Line2"_s)), u"Motor Server");
        // The plant, two lines and two motors. Server is not copied; the new line refers to the
        // same one.
        QCOMPARE(nodes().size(), 5);
    }

    void referencesComeAndGoButCloseNoLoop()
    {
        ZuVideNode *plant = addChild(base(ObjectsFolder), u"Plant"_s, BaseObjectType);
        ZuVideNode *motor = addChild(plant, u"Motor"_s, BaseObjectType);
        motor->addReference(base(Server), Organizes);
        const TraceLines trace;
        Shown<ModifyInstanceDocument> modify(motor);
        ReferencesTable *table = modify.form->referencesTable;
        User::click(table, User::cell(table, 0, 3));
        auto *model = static_cast<ReferencesModel *>(table->tableModel());
        // The plant already holds the motor, so this reference would make each the parent of the
        // other. It is dropped with a trace line, while the other changes of the same save go
        // through.
        model->addReference(HasComponent, plant);
        model->addReference(GeneratesEvent, base(BaseEventType));
        QCOMPARE(modify.ok(), u"ok");
        QCOMPARE(childNames(motor), u"");
        QVERIFY(motor->reference(BaseEventType, GeneratesEvent, false));
        QVERIFY(trace.text().contains(u"This reference would create a loop."));
        QCOMPARE(TestProject::takeModified(), QList{ TestProject::own() });
    }

    void typedAbstractReferenceTypeIsAskedAbout()
    {
        ZuVideNode *motor = addChild(base(ObjectsFolder), u"Motor"_s, BaseObjectType);
        Messages messages;
        Shown<ModifyInstanceDocument> modify(motor);
        ReferencesTable *table = modify.form->referencesTable;
        User::enter(table, User::cell(table, 0), u"NonHierarchicalReferences"_s);
        // Completes the row that was just typed. A reference needs a target besides its type.
        table->tableModel()->children<ReferenceNode>().first()->setTarget(base(Server));
        // The abstract type leads to a question. Without an answer nothing is saved, and the row
        // stays for the second attempt.
        QCOMPARE(modify.ok(), u"");
        QCOMPARE(messages.takeTitles(), QStringList{ u"Abstract Type selected"_s });
        messages.answers = { UserMessage::Answer::Ok };
        QCOMPARE(modify.ok(), u"ok");
        QVERIFY(motor->reference(Server, NonHierarchicalReferences, false));
    }

    // Shows the children of every node in the companion models and writes each row back unchanged.
    // Neither a change nor a new node may come of it.
    void untouchedRowsOfTheOfficialModelsWriteNothing()
    {
        open({ .copies = TestProject::companionModels() });
        ChildrenTable table;
        ChildRows rows(&table);
        NodeEdit edit;
        const qsizetype count = ZuVideNode::allNodes().size();
        for (ZuVideNode *node : ZuVideNode::allNodes()) {
            // Declarations in types are shown and written in another mode than parts of instances.
            // The table and the writer must be given the same one.
            const bool typeMode = Instantiator::isInstanceDeclaration(node);
            const auto references = referencesInView(node, ReferenceView::Children);
            if (references.isEmpty())
                continue;
            rows.showChildren(node, node->typeDefinitionId(), node->nodeId().namespaceIndex(),
                              typeMode);
            for (ModelNode *row : table.rows()) {
                if (const ZuVideNode *child = row->baseNode()) {
                    // The type of the reference is part of the search, because a child can be held
                    // by references of different types.
                    UaReference *reference = node->reference(
                        child->nodeId(), row->attributes().referenceTypeId, false);
                    QVERIFY2(reference, qPrintable(child->nodeId().toString()));
                    RowWriter(node, edit, typeMode).updateChildNode(reference, row);
                }
            }
        }
        // The edit gathers the results of all rows, so the check for modified models comes only
        // after its report.
        edit.report();
        QCOMPARE(TestProject::takeModified(), QList<quint16>());
        QCOMPARE(ZuVideNode::allNodes().size(), count);

        // A node that two others hold, by references of different types.
        const UaNodeId hasAddIn(17604, 0);
        const ZuVideNode *holder = TestProject::node("SurfaceTechnology/GeneralTypes/", 5005);
        QVERIFY(holder);
        // Looks for the exact type of this reference. It has to be there still after all rows were
        // written.
        QVERIFY(holder->reference({ 5009, holder->nodeId().namespaceIndex() }, hasAddIn, false));
    }

private:
    // Held by pointer, so that open() can replace the project during a test and cleanup() can end
    // it before the next one.
    std::unique_ptr<TestProject> m_pProject;
};

QTEST_MAIN(tst_AbstractNodeDocument)
#include "tst_abstractnodedocument.moc"
