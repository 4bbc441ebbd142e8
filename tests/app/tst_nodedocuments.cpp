/*
 * Drives the main window of an example project by tree clicks, typed text and triggered commands,
 * and checks which node document is open, what it saves and when it asks first. Qt Test calls
 * init() and cleanup() around each test and each data row, so a test starts on a fresh
 * ExampleWindow. The helpers at the end of the class look up the open document and its form at
 * each call, because a click may replace either. Answers to message boxes are queued in
 * messages.answers before the action that raises them, and the texts shown are collected there for
 * comparison.
 */
#include "app/centralviews.h"
#include "app/changepropagation.h"
#include "app/codegeneration.h"
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "documents/abstractnodedocument.h"
#include "documents/childrentable.h"
#include "documents/extensionsdocument.h"
#include "documents/formfields.h"
#include "nodes/forwardreferences.h"
#include "nodes/nodesofmodel.h"
#include "project/modellocking.h"
#include "services/datatypes/structurevariabletype.h"
#include "services/edits/nodeedit.h"
#include "services/models/modifiednamespaces.h"
#include "support/basemodel.h"
#include "support/examplewindow.h"
#include "support/reported.h"
#include "support/testtemplates.h"
#include "support/usertable.h"
#include "tables/modelnode.h"
#include "tree/treeview.h"
#include "tree/uainformationmodel.h"
#include "views/modelview.h"
#include "widgets/duzatoolbox.h"
#include "wizards/wizarduser.h"

#include <QCheckBox>
#include <QPlainTextEdit>
#include <QStatusBar>
#include <QTest>

using namespace Qt::StringLiterals;
using enum UserMessage::Answer;

// Lets commandsAskFirst_data() put a Command in a test column and QFETCH read it back.
Q_DECLARE_METATYPE(Command)

namespace {

// Numeric ids of example nodes, without the namespace; own() adds index 1.
constexpr quint32 greenhouseType = 1001;
constexpr quint32 ventType = 1002;
constexpr quint32 northHouse = 5005;
constexpr quint32 roofVent = 5006;
constexpr quint32 alarms = 6012;
constexpr quint32 northTargets = 6027;
// Compared with the collected message texts, so a changed wording in the application has to be
// changed here too.
const QString question = u"The node has been modified."_s;

// Looks the node up again at each call and gives null once it is gone, which tests use to prove a
// deletion. Index 1 means whichever model is first at that moment: after a removal own(1002) can
// be a node of another model.
ZuVideNode *own(quint32 id)
{
    return ZuVideNode::findNode({ id, 1 });
}

// Tells whether the model with index 1 has changes to save. An edit that is still in a document
// does not count.
bool isMarked()
{
    return ModifiedNamespaces::createInstance()->isNamespaceModified(1);
}

} // namespace

class tst_NodeDocuments : public QObject
{
    Q_OBJECT

private slots:
    // Runs once, before the first init(), so that no ExampleWindow exists before the settings are
    // redirected to the temporary directory.
    void initTestCase() { qputenv("XDG_CONFIG_HOME", QFile::encodeName(m_settings.path())); }
    void init()
    {
        m_pExample.emplace();
        User::show(window());
    }
    // Runs after a failed check as well, since a failing QVERIFY merely returns from the test. The
    // window is therefore gone before the next init() builds another.
    void cleanup() { m_pExample.reset(); }

    // The steps depend on their order, because isReused compares each document with the one of the
    // step before. North House takes over the document first shown for the Objects folder, and
    // greenhouseType that of ventType. The same class is not enough: 3001 follows Enumeration with
    // an equal class name, yet gets a new document.
    void choosesTheDocumentOfEachNode()
    {
        QVERIFY(m_pExample->action(Command::ViewTypes)->isChecked());
        QCOMPARE(document()->node()->nodeId(), UaNodeId(BaseNodeId::ObjectsFolder));
        const std::tuple<UaNodeId, const char *, bool> steps[]{
            { { northHouse, 1 }, "ModifyInstanceDocument", true },
            { { 7005, 1 }, "ModifyMethodDocument", false },
            { { ventType, 1 }, "ModifyNodeDocument", false },
            { { greenhouseType, 1 }, "ModifyNodeDocument", true },
            { { 5003, 1 }, "ModifyInstanceDeclarationDocument", false },
            { { 4001, 1 }, "ModifyReferenceTypeDocument", false },
            { BaseNodeId::Enumeration, "ModifyEnumeratedDataTypeDocument", false },
            { { 3001, 1 }, "ModifyEnumeratedDataTypeDocument", false },
            { { 3002, 1 }, "ModifyBitfieldDocument", false },
            { BaseNodeId::Structure, "ModifyStructureDocument", false },
            { { 3003, 1 }, "ModifyStructureDocument", false },
            { BaseNodeId::Double, "ModifySimpleDataTypeDocument", false },
        };
        for (const auto &[id, className, isReused] : steps) {
            // A QPointer turns null when its document is deleted, so a new document that happens
            // to get the old address is not taken for the former one.
            const QPointer former = document();
            click(ZuVideNode::findNode(id));
            QCOMPARE(document()->metaObject()->className(), className);
            QCOMPARE(document()->node()->nodeId(), id);
            QCOMPARE(document() == former, isReused);
        }
        // Walking through the nodes is no edit: it raises no message and leaves the model
        // unmarked.
        QCOMPARE(m_pExample->messages.texts, QStringList());
        QVERIFY(!isMarked());

        // Without a project there is no node to show, so the document goes and the view falls back
        // to the graphical one.
        window()->lifeCycle()->clearProject(false);
        QVERIFY(!window()->findChild<AbstractNodeDocument *>());
        QCOMPARE(currentView(), CentralViews::Graphical);
    }

    // Asks each cell for its icon twice. QIcon gives a newly drawn icon a new cache key, so equal
    // keys show that the model hands out a kept icon instead of drawing one at each request.
    void aCellKeepsItsIcon()
    {
        click(own(ventType));
        int icons = 0;
        for (const QTreeView *table : window()->findChildren<QTreeView *>()) {
            // Starts at the row in the top left corner and goes down through the rows the view
            // lays out, until indexBelow() returns an invalid index.
            for (QModelIndex row = table->indexAt({}); row.isValid();
                 row = table->indexBelow(row)) {
                for (int column = 0; column < row.model()->columnCount(); ++column) {
                    const auto icon = [cell = row.siblingAtColumn(column)] {
                        return cell.data(Qt::DecorationRole).value<QIcon>().cacheKey();
                    };
                    QCOMPARE(icon(), icon());
                    // A null icon has the cache key 0 and is not counted.
                    icons += icon() != 0;
                }
            }
        }
        // Keeps the test from passing when the tables hold no icons to compare.
        QVERIFY(icons > 10);
    }

    // Leaves a document with an unsaved text, shows another kind of node, and comes back to the
    // first kind with a different node. The reused document must show the new node, hold nothing
    // of the discarded text and take over the pages the user opened in between.
    void aDocumentThatReturnsIsAsGoodAsNew()
    {
        click(own(northHouse));
        const QPointer former = document();
        // This layout is replaced below while the other document is open, so the later comparison
        // shows that the latest choice wins, whichever document it was made in.
        form()->toolBox->setVisiblePages({ false, true, false, false, false });
        describe(u"Left behind"_s);
        // Answers the question that the next click raises because of the description just typed.
        m_pExample->messages.answers = { Discard };
        click(own(ventType));
        form()->toolBox->setVisiblePages({ false, true, true, true, false });

        click(own(roofVent));
        QCOMPARE(document(), former.data());
        QCOMPARE(form()->toolBox->visiblePages(), QVariantList({ false, true, true, true, false }));
        QCOMPARE(form()->description->text(), own(roofVent)->description().text());
        QVERIFY(!document()->modified());
        describe(u"Entered"_s);
        User::click(document(), u"OK"_s);
        QCOMPARE(own(roofVent)->description().text(), u"Entered"_s);
        // One line of output for one click on OK: a document used for a second node must not save
        // twice.
        QCOMPARE(m_pExample->output().count("(1:5006) modified"_L1), 1);

        click(own(ventType));
        // Confirming the settings discards the documents kept for reuse, so the next instance gets
        // a new one.
        QVERIFY(m_pExample->confirm(Command::EditSettings)); // fields may look different now
        click(own(roofVent));
        QVERIFY(document() != former.data());
    }

    // Adds a property to VentType and expects it in the instances, in the open tree and, after
    // saving and reopening, in the files.
    void instancesFollowTheirType()
    {
        click(own(roofVent));
        // The index is persistent because the tree gains rows before it is used again to look for
        // the new child.
        const QPersistentModelIndex row = tree()->currentIndex();
        tree()->expand(row);
        click(own(ventType));
        auto *table = User::field<ChildrenTable>(document());
        // The last row is the blank one for new entries. Filling it appends another blank row, so
        // the index is taken once: with four rows it is 3, and 3 remains the new row when there
        // are five.
        const int last = int(table->rows().size()) - 1;
        User::enter(table, User::cell(table, last), u"Variable"_s);
        User::enter(table, User::cell(table, last, ModelNode::NameColumn), u"Maker"_s);
        User::enter(table, User::cell(table, last, ModelNode::TypeDefinitionColumn),
                    u"PropertyType"_s);
        User::click(document(), u"OK"_s);

        QVERIFY(m_pExample->output().contains("VentType (1:1002) modified"_L1));
        // One change of the type is reported as a single modification with three effects, not as
        // four modifications.
        QCOMPARE(m_pExample->output().count("Effect on"_L1), 3);
        QCOMPARE(m_pExample->output().count(" modified"_L1), 1);
        // Searches the siblings of the first child of Roof Vent, so the match proves that the tree
        // shows the new row without being reloaded.
        QCOMPARE(tree()
                     ->model()
                     ->match(tree()->model()->index(0, 0, row), Qt::DisplayRole, u"Maker"_s)
                     .size(),
                 1);
        // The effects on the instances must not draw the document away from the type being edited.
        QCOMPARE(document()->node(), own(ventType));
        trigger(Command::SaveAll);
        m_pExample->reopen();
        // Counted after reopening, so nodes that existed in memory but were not written would show
        // up here.
        QCOMPARE(nodesOfModel(1).size(), 54);
    }

    void aRetypedRowShowsItsPartsInTheTree_data()
    {
        QTest::addColumn<UaNodeId>("holder");
        QTest::newRow("of a folder") << UaNodeId(BaseNodeId::ObjectsFolder);
        QTest::newRow("of a type") << UaNodeId(greenhouseType, 1);
    }
    // Creates an object as a folder and then gives it a type with children. The tree has already
    // cached the row as childless and has to learn of the parts.
    void aRetypedRowShowsItsPartsInTheTree()
    {
        QFETCH(const UaNodeId, holder);
        click(ZuVideNode::findNode(holder));
        auto *table = User::field<ChildrenTable>(document());
        // Valid once a class has been entered in the blank row, as that appends another one. With
        // five rows the class goes into row 4; the table then has six, and size() - 2 is 4 again.
        const auto cellOfLast = [table](int column) {
            return User::cell(table, int(table->rows().size()) - 2, column);
        };
        User::enter(table, User::cell(table, int(table->rows().size()) - 1), u"Object"_s);
        User::enter(table, cellOfLast(ModelNode::NameColumn), u"Zephyr"_s);
        User::enter(table, cellOfLast(ModelNode::TypeDefinitionColumn), u"FolderType"_s);
        User::click(document(), u"OK"_s);
        ZuVideNode *vent = table->rows().at(table->rows().size() - 2)->baseNode();
        QCOMPARE(vent->browseName().name(), u"Zephyr");
        // The row is fetched while the node still has its model parent, which is taken away below.
        const QModelIndex row = window()->lifeCycle()->informationModel()->provideRow(vent);
        // The starting point for the last check: a plain folder has nothing to expand.
        QVERIFY(!tree()->model()->hasChildren(row));

        // Without this parent, the tree has to find the row in another way when the type changes.
        vent->setModelParent(nullptr); // not every file names it
        User::enter(table, cellOfLast(ModelNode::TypeDefinitionColumn), u"VentType"_s);
        User::click(document(), u"OK"_s);
        QVERIFY(tree()->model()->hasChildren(row));
    }

    // Renames a method of the type; the report must name the instance that has it too.
    void aMethodReachesTheInstancesOfItsType()
    {
        click(own(7001));
        User::type(document(), "name", u"Turn"_s);
        User::click(document(), u"OK"_s);
        QVERIFY(m_pExample->output().contains("Effect on RoofVent (1:5006)"_L1));
    }

    // Adds the configuration to the variable in the type and looks for it at 6020, the variable of
    // an instance. Its access level must gain the bit with the value 4 as well.
    void aHistoryConfigurationReachesTheInstancesOfItsType()
    {
        click(own(6006)); // GreenhouseType/Temperature
        trigger(Command::AddHistoricalConfiguration);
        User::type(document(), "name", u"History"_s);
        User::click(document(), u"OK"_s);
        const ZuVideNode *temperature = own(6020);
        QCOMPARE(forwardTargets(temperature, BaseNodeId::HasHistoricalConfiguration).size(), 1);
        QVERIFY(temperature->accessLevel() & 4);
    }

    // Follows the variable type of a structure as the form's button switches it on, the structure
    // is renamed, and the button switches it off and on again. One structure stays open
    // throughout.
    void aVariableTypeComesAndGoesWithItsStructure()
    {
        click(ZuVideNode::findNode(BaseNodeId::Structure));
        trigger(Command::AddType);
        User::type(document(), "name", u"PointDataType"_s);
        ChildrenTable *table = form()->childrenTable;
        User::enter(table, User::cell(table, 0), u"X"_s);
        User::click(form()->addVariableType);
        User::click(document(), u"OK"_s);
        const ZuVideNode *structure = highlighted();
        QCOMPARE(document()->node(), structure);
        // Turns null when the node is deleted, which the check after switching off relies on.
        const QPointer variableType = StructureVariableType::find(structure);
        QVERIFY(variableType);
        // Includes the variable type, so the later counts are measured against the complete state.
        const qsizetype nodeCount = nodesOfModel(1).size();

        User::type(document(), "name", u"PlaceDataType"_s);
        User::click(document(), u"OK"_s);
        // The variable type is renamed along with its structure: PlaceDataType gives PlaceType.
        // The text is read from the tree model, so the row must be up to date too.
        QCOMPARE(window()->lifeCycle()->informationModel()->provideRow(variableType).data(),
                 u"PlaceType"_s);
        QCOMPARE(document()->node(), structure);

        User::click(form()->addVariableType);
        User::click(document(), u"OK"_s);
        QVERIFY(!variableType);
        // Two nodes go, the variable type and one that came with it.
        QCOMPARE(nodesOfModel(1).size(), nodeCount - 2);
        QVERIFY(!form()->addVariableType->isChecked());

        User::click(form()->addVariableType);
        User::click(document(), u"OK"_s);
        QCOMPARE(document()->node(), highlighted());
        QCOMPARE(m_pExample->messages.texts, QStringList());
        trigger(Command::SaveAll);
        m_pExample->reopen();
        // Creating the variable type again restores the same number of nodes, this time as read
        // from the saved files.
        QCOMPARE(nodesOfModel(1).size(), nodeCount);
    }

    void aHigherModelIsSavedWithTheNewIdOfItsDataType_data()
    {
        QTest::addColumn<quint32>("id");
        QTest::newRow("enumeration") << 3001U;
        QTest::newRow("option set") << 3002U;
        QTest::newRow("structure") << 3003U;
    }
    // Changes the NodeId of a data type in model 1 while a variable in model 2 refers to it.
    // Saving has to write model 2 as well, or the reopened variable would still hold the old id.
    void aHigherModelIsSavedWithTheNewIdOfItsDataType()
    {
        QFETCH(const quint32, id);
        // The NodeId field accepts input only with this setting. The box is found by its label, so
        // the label must match the dialog exactly.
        QVERIFY(m_pExample->confirm(Command::EditSettings, [](QDialog *dialog) {
            for (QCheckBox *box : dialog->findChildren<QCheckBox *>()) {
                if (box->text() == u"Enable editing of NodeIds")
                    box->click();
            }
        }));
        QVERIFY(m_pExample->confirm(Command::AddNewModel, [](QDialog *dialog) {
            User::type(dialog, "modelName", u"Higher"_s);
            User::type(dialog, "NamespacePrefix", u"Higher"_s);
        }));
        const UaNodeId userId(1, 2);
        // The variable is added directly and not through a document, so its namespace is marked by
        // hand on the next line for SaveAll to write it.
        BaseModel::add(ZuVideNode::Variable, userId, u"User"_s)->setDataTypeId({ id, 1 });
        ModifiedNamespaces::createInstance()->namespaceMofified(2);
        trigger(Command::SaveAll);

        User::show(window());
        click(own(id));
        User::type(User::field<QLineEdit>(form()->nodeId), u"77"_s);
        User::click(document(), u"OK"_s);
        // Saved a second time on purpose: after the first save model 2 has no change of its own,
        // and only the new id gives a reason to write it.
        trigger(Command::SaveAll);
        m_pExample->reopen();
        QCOMPARE(m_pExample->messages.texts, QStringList());
        QVERIFY(own(77) && !own(id));
        QCOMPARE(ZuVideNode::findNode(userId)->dataTypeId(), own(77)->nodeId());
        // A stored structure value must still be decoded field by field after the id of a data
        // type has changed.
        const UaGenericValue targets = own(northTargets)->value().extensionObject().genericeValue();
        QVERIFY(!targets.field(u"NightPosition"_s).isNull());
    }

    // Opens the document from the graphical view, then clicks another node with an unsaved text.
    // Cancel must restore the tree selection along with the document; Save must store the text and
    // move on to the clicked node.
    void asksBeforeAnotherNodeIsShown()
    {
        trigger(Command::ViewModel);
        click(own(ventType));
        trigger(Command::ModifyType);
        describe(u"Edited"_s);

        m_pExample->messages.answers = { Cancel };
        click(own(greenhouseType));
        QVERIFY(document()->modified());
        QCOMPARE(highlighted(), own(ventType));

        m_pExample->messages.answers = { Save };
        click(own(greenhouseType));
        // The texts add up over both clicks: one question for Cancel and one for Save.
        QCOMPARE(m_pExample->messages.texts, QStringList(2, question));
        QCOMPARE(own(ventType)->description().text(), u"Edited"_s);
        QCOMPARE(highlighted(), own(greenhouseType));
        QCOMPARE(document()->node(), own(greenhouseType));
        QVERIFY(window()->centralViews()->modelView()->isHidden());

        User::click(document(), u"Cancel"_s); // it was opened from there
        QCOMPARE(currentView(), CentralViews::Graphical);
        // The graphical view follows to the node edited last, not to ventType, from which the
        // document was opened.
        QCOMPARE(window()->centralViews()->modelView()->selectedNode()->nodeId(),
                 own(greenhouseType)->nodeId());
    }

    // One row for each command that could lose or overlook an unsaved edit. A new command of that
    // kind belongs in this list.
    void commandsAskFirst_data()
    {
        QTest::addColumn<Command>("command");
        using enum Command;
        const std::pair<const char *, Command> commands[]{
            { "quit", Quit },
            { "generate", Compile },
            { "lock", LockModel },
            { "update from file", UpdateFromFile },
            { "remove model", RemoveModel },
            { "modify", ModifyType },
            { "add", AddType },
            { "view", ViewModel },
            { "repair", UpdateInstances },
            { "recalculate", RecalculateNodeIds },
            { "check", CheckConsistency },
            { "export XML", ExportXml },
            { "export NodeIds", ExportNodeIds },
            { "export HTML", ExportHtml },
            { "export models", ExportModels },
        };
        for (const auto &[name, command] : commands)
            QTest::newRow(name) << command;
    }
    // Cancelling the question must stop the command before it has any effect: the edit, the view,
    // the lock and the saved state all stay as they were.
    void commandsAskFirst()
    {
        QFETCH(const Command, command);
        // Several of the commands act on the selected model, so one is selected before the node is
        // clicked.
        m_pExample->selectModel(1);
        click(own(ventType));
        describe(u"Edited"_s);
        m_pExample->messages.answers = { Cancel };
        trigger(command);
        QCOMPARE(m_pExample->messages.texts, QStringList(question));
        QVERIFY(document()->modified());
        QVERIFY(m_pExample->action(Command::ViewTypes)->isChecked());
        QVERIFY(ModelLocking::createInstace()->canEditModel(1));
        QVERIFY(!isMarked());
    }

    /// A shortcut leaves the focus in the field.
    void aTypedTypeIsAnEdit()
    {
        // The text is typed without Enter or a change of focus, so the command itself has to make
        // the form take it in.
        click(own(alarms));
        // The misspelled name comes first because it cannot be saved: the document stays open, and
        // the second pass corrects the text in it.
        for (const QString &name : { u"Flaot"_s, u"Float"_s }) {
            User::type(form()->dataType->focusProxy(), name);
            m_pExample->messages.answers = { Save };
            trigger(Command::ViewModel);
            // Taking the titles empties the list, so each pass counts its own message.
            QCOMPARE(m_pExample->messages.takeTitles().size(), 1);
        }
        QVERIFY(own(alarms)->dataTypeId() == BaseNodeId::Float);
    }

    /// Also while completions are listed.
    void aTypeInAnOpenCellIsAnEdit()
    {
        click(own(greenhouseType));
        // Kept from before the edits, since the document is left once the second name is saved.
        const ZuVideNode *humidity = form()->childrenTable->rows().at(1)->baseNode();
        for (const QString &name : { u"Duratoin"_s, u"Duration"_s }) {
            ChildrenTable *table = form()->childrenTable;
            // The editor of the cell is left open with the text in it, so the command has to
            // commit it before the table can be checked for changes.
            User::openCell(table, User::cell(table, 1, ModelNode::DataTypeColumn));
            User::type(table->focusWidget(), name);
            m_pExample->messages.answers = { Save };
            trigger(Command::ViewModel);
            QCOMPARE(m_pExample->messages.takeTitles().size(), 1);
            // The unknown name keeps the document in view; the correct one is saved and lets the
            // command go on.
            QCOMPARE(currentView() == CentralViews::Types, name == u"Duratoin");
        }
        // Numeric id 290 in namespace 0 is the Duration just typed.
        QVERIFY(humidity->dataTypeId() == UaNodeId(290, 0));
    }

    // Loading a project and closing the window both have to ask. Cancel keeps the edit, and Save
    // must bring it into the file that is read again.
    void closingSavesTheEdit()
    {
        click(own(ventType));
        describe(u"Edited"_s);
        m_pExample->messages.answers = { Cancel };
        window()->lifeCycle()->checkClearLoad(m_pExample->path("greenhouse.tt2pro"));
        QVERIFY(document()->modified());
        // Two answers, one for the edit in the document and one for the model that saving it
        // changes.
        m_pExample->messages.answers = { Save, Save };
        QVERIFY(window()->close());
        m_pExample->reopen();
        QCOMPARE(own(ventType)->description().text(), u"Edited"_s);
    }

    // The document was opened from the graphical view, so after Discard the lock takes effect and
    // that view returns, with nothing marked as modified.
    void lockingEndsTheDocumentOfAnotherView()
    {
        trigger(Command::ViewModel);
        click(own(ventType));
        trigger(Command::ModifyType);
        describe(u"Edited"_s);
        m_pExample->selectModel(1);
        m_pExample->messages.answers = { Discard };
        trigger(Command::LockModel);
        QCOMPARE(currentView(), CentralViews::Graphical);
        QVERIFY(ModelLocking::createInstace()->isLocked(1));
        QVERIFY(!isMarked());
    }

    /// Its tables take what other models hold.
    void rowsOfALockedNodeOutlastItsUnlocking()
    {
        // The new model gets index 2 and stays editable while model 1 is locked, so the table of
        // North House still accepts rows.
        QVERIFY(m_pExample->confirm(Command::AddNewModel, [](QDialog *dialog) {
            User::type(dialog, "modelName", u"Two"_s);
            User::type(dialog, "NamespacePrefix", u"Two"_s);
        }));
        ModelLocking::createInstace()->lockModel(1);
        click(own(northHouse));
        ChildrenTable *table = form()->childrenTable;
        // The blank row at the end, counted before the entries append another.
        const int row = table->model()->rowCount(table->rootIndex()) - 1;
        User::enter(table, User::cell(table, row, ModelNode::NodeClassColumn), u"Object"_s);
        User::enter(table, User::cell(table, row, ModelNode::NameColumn), u"Fan"_s);
        m_pExample->selectModel(1);
        // Unlocking refreshes the form while the row for Fan is still unsaved. The row has to
        // survive this and be saved by the OK that follows.
        trigger(Command::UnlockModel);
        User::click(document(), u"OK"_s);
        // The new object belongs to model 2, so that is the namespace the save marks.
        QVERIFY(ModifiedNamespaces::createInstance()->isNamespaceModified(2));
        QVERIFY(form()->description->isEnabled());
    }

    void anotherSetAsksOnlyWhereItLocksTheModel_data()
    {
        QTest::addColumn<QByteArray>("standardModels");
        QTest::addColumn<QStringList>("titles");
        QTest::newRow("its model")
            << "STANDARDMODELS = ../../greenhouse.ua\n"_ba << QStringList{ u"Save Changes"_s };
        QTest::newRow("no model") << ""_ba << QStringList();
    }
    // Changes the template set while a description is unsaved. A set that names the model's own
    // file as a standard model locks it, so the edit must be settled first; a set without it
    // leaves the document alone. The text must reach the file in both cases.
    void anotherSetAsksOnlyWhereItLocksTheModel()
    {
        QFETCH(const QByteArray, standardModels);
        const TestTemplates templates;
        QVERIFY(QDir().mkpath(m_pExample->path("sets/own")));
        QVERIFY(templates.write(m_pExample->path("sets/own/own.tt2set"),
                                "NAME = Own\nVERSIONNUMBER = 1.0.0\nTEMPLATEVERSIONNUMBER = 1\n"
                                    + standardModels));
        click(own(northHouse));
        User::type(form()->description, "text", u"Melons"_s);
        // Prepared before the command is triggered, because the wizard is modal and trigger()
        // returns only after it has closed.
        const User::NextDialog<QWizard> user([this](QWizard *wizard) {
            User::browse(User::button(wizard, u"Browse for other template directory"_s),
                         m_pExample->path("sets"));
            auto *folders = User::field<QTreeView>(wizard);
            folders->setCurrentIndex(folders->model()->index(0, 0));
            User::goOn(wizard);
            User::goOn(wizard);
        });
        // Stays unused in the row that expects no question.
        m_pExample->messages.answers = { Save };
        trigger(Command::ProjectSettings);
        QTEST(m_pExample->messages.takeTitles(), "titles");
        QVERIFY(m_pExample->content("greenhouse.tt2pro").contains("own.tt2set"));
        form()->okButton->click(); // of the document that is still open without the question
        trigger(Command::SaveAll);
        m_pExample->reopen();
        QCOMPARE(own(northHouse)->description().text(), u"Melons"_s);
    }

    // The OK button of an open document has to follow the lock in both directions, without the
    // document being reopened.
    void aNewTypeNeedsAnUnlockedModel()
    {
        click(own(ventType));
        trigger(Command::AddType);
        const auto *ok = User::field<QPushButton>(document(), "okButton");
        ModelLocking::createInstace()->lockModel(1);
        QVERIFY(!ok->isEnabled());
        ModelLocking::createInstace()->unlockModel(1);
        QVERIFY(ok->isEnabled());
    }

    // A saved new type is normally selected, but when the save was caused by a click on another
    // node, that node wins.
    void aNewTypeIsSelectedUnlessAnotherWasClicked()
    {
        click(own(ventType));
        // Folds the page with the name. Adding a type has to open it, since a name must be
        // entered, and fold it again afterwards.
        form()->toolBox->setVisiblePages({ false, false, false, true, false });
        trigger(Command::AddType);
        QVERIFY(form()->name->isVisible());
        // Asks the window for its focus widget, which works even when the window is not the active
        // one on the desktop.
        QCOMPARE(document()->window()->focusWidget()->objectName(), u"name"_s);
        User::type(document(), "name", u"FlapType"_s);
        User::click(document(), u"OK"_s);
        QCOMPARE(highlighted()->browseName().name(), u"FlapType"_s);
        QCOMPARE(document()->node(), highlighted());
        QVERIFY(!form()->name->isVisible()); // as the user had folded it
        QVERIFY(m_pExample->output().contains("FlapType with 1 references added."_L1));

        trigger(Command::AddType);
        User::type(document(), "name", u"SmallFlapType"_s);
        m_pExample->messages.answers = { Save };
        click(own(ventType));
        // Both new types are in the model, although the second was not selected.
        QCOMPARE(nodesOfModel(1).size(), 52);
        QCOMPARE(highlighted(), own(ventType));
        QCOMPARE(document()->node(), own(ventType));
    }

    // The clicked node is a part that the instance has because of its type. Saving the type
    // without that part deletes the node before it can be shown.
    void savingMayDeleteTheClickedNode()
    {
        click(own(ventType));
        auto *table = User::field<ChildrenTable>(document());
        for (ModelNode *row : table->rows()) {
            if (row->attributes().browseName.name() == "Position"_L1)
                table->removeRow(row);
        }
        // Save answers the question about the edit, and Yes lets the part go in spite of the value
        // entered there.
        m_pExample->messages.answers = { Save, Yes }; // the greenhouse entered a position
        click(own(6030));
        QVERIFY(!own(6030));
        // Which node is shown instead is left open; the document and the tree have to agree on it.
        QCOMPARE(document()->node(), highlighted());
    }

    // Hangs the type under another supertype. Its row leaves one branch of the tree and appears in
    // another, which must not cost it the selection or the document.
    void aNodeThatMovesStaysSelected()
    {
        click(own(ventType));
        ZuVideNode *former = own(ventType)->superType();
        Reported<NodeEdit> edit;
        for (const QPointer<UaReference> &reference : own(ventType)->references()) {
            // Picks the references that start at the old supertype; those to the type's own
            // children stay.
            if (reference->source() == former)
                edit.deleteReference(reference);
        }
        edit.addReference(ZuVideNode::findNode(BaseNodeId::FolderType), own(ventType),
                          BaseNodeId::HasSubtype);
        // The edit went past the document, so the propagation is started by hand, as saving would
        // do.
        window()->findChild<ChangePropagation *>()->modelModified(former, former, true);
        QCOMPARE(highlighted(), own(ventType));
        QCOMPARE(document()->node(), own(ventType));
    }

    // Clicks another node from within the signal that generation has started. The open document
    // must be disabled and keep its node until generation ends, and then the clicked node is
    // shown.
    void documentsWaitWhileCodeIsGenerated()
    {
        click(own(ventType));
        describe(u"Edited"_s);
        // Stays false if the signal does not come, so the test cannot pass without the click
        // having happened.
        bool hasWaited = false;
        connect(window()->findChild<CodeGeneration *>(), &CodeGeneration::started, this, [&] {
            click(own(northHouse));
            hasWaited = !document()->isEnabled() && document()->node() == own(ventType);
        });
        m_pExample->messages.answers = { Save };
        trigger(Command::Compile);
        QVERIFY(hasWaited);
        QCOMPARE(own(ventType)->description().text(), u"Edited"_s);
        QVERIFY(document()->isEnabled());
        QCOMPARE(document()->node(), own(northHouse));
    }

    // Removing the first model moves the second from index 2 to 1. The document of a node in the
    // second must show the new index, yet not count as modified.
    void modelsComeAndGoBesideTheDocument()
    {
        click(own(ventType));
        m_pExample->copyNodeSet("Opc.Ua.Di.NodeSet2.xml");
        QVERIFY(m_pExample->addModel("Opc.Ua.Di.NodeSet2.xml"));
        QCOMPARE(document()->node()->nodeId(), UaNodeId(BaseNodeId::ObjectsFolder));
        click(ZuVideNode::findNode({ 5001, 2 }));
        m_pExample->selectModel(1);
        trigger(Command::RemoveModel);
        QVERIFY(!document()->modified());
        QCOMPARE(User::field<QComboBox>(document(), "nodeNamespace")->currentText(),
                 u"1: http://opcfoundation.org/UA/DI/"_s);
        // Other messages may appear when a model is removed; the question about an edit must not.
        QVERIFY(!m_pExample->messages.texts.contains(question));

        click(own(1002)); // DeviceType, now that its model is the first
        m_pExample->selectModel(1);
        m_pExample->messages.answers = { Discard };
        trigger(Command::RemoveModel);
        // Now the removed model holds the node of the document, so the document closes.
        QCOMPARE(currentView(), CentralViews::Graphical);
        trigger(Command::ViewTypes);
        QCOMPARE(document()->node()->nodeId(), UaNodeId(BaseNodeId::ObjectsFolder));
    }

    // With nothing to do, the user still gets a message in the status bar, and the model does not
    // become modified.
    void commandsTellWhenThereIsNothingToDo()
    {
        click(own(ventType));
        for (const Command command : { Command::RecalculateNodeIds, Command::OverwriteFiles }) {
            // Cleared in each pass, so a message from the command before cannot satisfy the check.
            window()->statusBar()->clearMessage();
            trigger(command);
            QVERIFY(!window()->statusBar()->currentMessage().isEmpty());
            QVERIFY(!isMarked());
        }
    }

    void theDocumentGoesWithItsNode()
    {
        click(own(roofVent));
        delete own(roofVent);
        // Waits for the view to change, since the document may close only after control returns to
        // the event loop.
        QTRY_COMPARE(currentView(), CentralViews::Graphical);
        QVERIFY(m_pExample->action(Command::ViewModel)->isChecked());
    }

    // Cancelling removes the widget that had the focus; the tree must receive it so that the
    // keyboard remains usable.
    void theTreeGetsTheKeysWhenADocumentGoes()
    {
        click(own(northHouse));
        trigger(Command::AddInstance);
        QVERIFY(document()->isAncestorOf(window()->focusWidget()));
        User::click(form()->cancelButton);
        QCOMPARE(window()->focusWidget(), tree());
    }

    // Rebuilding the tree for a filter keeps the node objects, while an update from a file
    // replaces them. In both cases the selection has to be found again by NodeId.
    void theSelectionOutlastsAFilterAndAnUpdate()
    {
        click(own(roofVent));
        QVERIFY(m_pExample->confirm(Command::SelectNamespaces));
        QCOMPARE(highlighted(), own(roofVent));

        m_pExample->selectModel(1);
        const User::NextDialog<QFileDialog> next(
            User::choosingFile(m_pExample->path("greenhouse.xml")));
        const QPointer former = own(roofVent);
        trigger(Command::UpdateFromFile);
        // Null proves that the old object was deleted, so the next line compares with the new node
        // of the same id.
        QVERIFY(!former);
        QCOMPARE(highlighted(), own(roofVent));
        QVERIFY(window()->centralViews()->modelView()->node({ roofVent, 1 }));
    }

    // Hides a namespace while the form has the focus, then updates the instances. The tree and the
    // document must end on the same node.
    void oneDocumentIsOpenAfterItsNodeWasHidden()
    {
        click(own(ventType));
        form()->name->setFocus();
        QVERIFY(m_pExample->confirm(Command::SelectNamespaces, [](const QDialog *dialog) {
            User::click(dialog->findChildren<QCheckBox *>().at(1));
        }));
        User::show(window());
        trigger(Command::UpdateInstances);
        QCOMPARE(document()->node(), highlighted());
    }

    // Changes the setting behind the dialog and confirms it, and expects the document that is
    // already open to react.
    void theOpenDocumentFollowsTheSettings()
    {
        click(own(ventType));
        SettingsStore().setValue("NodeDocument/NodeIdEditable", true);
        QVERIFY(m_pExample->confirm(Command::EditSettings));
        QVERIFY(form()->nodeId->isEnabled());
    }

    // Text that is not well-formed XML can neither be saved nor dropped silently: OK is disabled,
    // and answering Save keeps the view and the text.
    void malformedExtensionsAreNotLost()
    {
        ExtensionsDocument *extensions = openExtensions("SimpleExtensionsView/Enabled");
        User::click(extensions, u"Add Extension"_s);
        auto *text = User::field<QPlainTextEdit>(extensions);
        User::type(text, u"<a"_s);
        QVERIFY(!User::button(extensions, u"OK"_s)->isEnabled());
        m_pExample->messages.answers = { Save };
        trigger(Command::ViewTypes);
        QVERIFY(m_pExample->action(Command::ViewExtensions)->isChecked());
        QCOMPARE(text->toPlainText(), u"<a"_s);

        QTest::keyClicks(text, u">"_s);
        User::click(extensions, u"OK"_s);
        QCOMPARE(own(northHouse)->extensions().size(), 1);
        QVERIFY(isMarked());

        m_pExample->selectModel(1);
        m_pExample->messages.answers = { Discard };
        trigger(Command::RemoveModel);
        // The view outlives the node it showed and has to disable its input.
        QVERIFY(!User::button(extensions, u"Add Extension"_s)->isEnabled());
        // Runs what the removal left in the event queue while the window still exists.
        QCoreApplication::processEvents();
    }

    // Applies the access rights of North House to its children when the edit is saved by clicking
    // another node. The same document then shows that node, with the choice set back to its first
    // entry.
    void accessRightsReachTheChildren()
    {
        NodeAccessInfo rights;
        rights.setGroup({ Permissions::Readable, 2 });
        own(northHouse)->setNodeAccessInfo(rights);
        ExtensionsDocument *extensions = openExtensions("NodeAccessInfo/Enabled");
        auto *mode = User::field<QComboBox>(extensions, "applyMode");
        User::choose(mode, u"all children"_s);
        m_pExample->messages.answers = { Save };
        click(own(ventType));
        QVERIFY(own(6030)->nodeAccessInfo() == own(northHouse)->nodeAccessInfo());
        // Two empty values would be equal as well, so this makes the check before it count.
        QVERIFY(own(6030)->nodeAccessInfo() != NodeAccessInfo());
        QCOMPARE(extensions->node(), own(ventType));
        QCOMPARE(mode->currentIndex(), 0);

        ModelLocking::createInstace()->lockModel(1);
        QVERIFY(!mode->isEnabled());
    }

    // The command is disabled until one kind of extension is switched on; documentation by itself
    // has to be enough.
    void documentationAloneOffersTheExtensionsView()
    {
        QVERIFY(!m_pExample->action(Command::ViewExtensions)->isEnabled());
        ExtensionsDocument *extensions = openExtensions("Documentation/Enabled");
        User::type(User::field<QPlainTextEdit>(extensions), u"Faces north."_s);
        User::click(extensions, u"OK"_s);
        QVERIFY(own(northHouse)->documentation());

        trigger(Command::ViewExtensions);
        QCOMPARE(User::field<DuzaToolBox>(shown<ExtensionsDocument>())->visiblePageTypes(),
                 QList{ 3 });
    }

private:
    MainWindow *window() const { return m_pExample->window(); }
    TreeView *tree() const { return User::field<TreeView>(window(), "tvInformationModel"); }
    CentralViews::View currentView() const { return window()->centralViews()->currentView(); }
    // A disabled QAction ignores trigger(), so a test has to check the effect and not rely on the
    // call.
    void trigger(Command command) const { m_pExample->action(command)->trigger(); }
    AbstractNodeDocument *document() const { return m_pExample->document(); }
    NodeForm *form() const { return User::field<NodeForm>(document()); }

    /// There must be exactly one.
    template <typename Pane>
    Pane *shown() const
    {
        // Lets pending changes of the view finish first, so that a document about to go is not
        // counted. A wrong number ends the whole run, because a helper that returns a value cannot
        // use QVERIFY.
        QCoreApplication::processEvents();
        QList<Pane *> panes = window()->findChildren<Pane *>();
        panes.removeIf([](const Pane *pane) { return pane->isHidden(); });
        if (panes.size() != 1)
            qFatal("%d documents are shown.", int(panes.size()));
        return panes.first();
    }

    // Gives null unless exactly one index is selected and it is also the current one. Comparing
    // with it therefore checks both at once.
    ZuVideNode *highlighted() const
    {
        const QModelIndexList rows = tree()->selectionModel()->selectedIndexes();
        return rows == QList{ tree()->currentIndex() } ? UaInformationModel::node(rows.first())
                                                       : nullptr;
    }

    // Asks the model for the row, which need not have been loaded yet, and then handles events so
    // that the document has changed when the helper returns.
    void click(ZuVideNode *node) const
    {
        User::click(tree(), window()->lifeCycle()->informationModel()->provideRow(node));
        QCoreApplication::processEvents();
    }

    // Leaves the document modified, as nothing is saved here.
    void describe(const QString &text) const
    {
        User::type(User::field(document(), "description"), "text", text);
    }

    /// On North House, with the page of that setting, which is open as it is alone.
    ExtensionsDocument *openExtensions(const char *setting) const
    {
        // The setting has to be stored before the dialog is confirmed, as that is when the window
        // takes it up.
        SettingsStore().setValue(QLatin1StringView(setting), true);
        m_pExample->confirm(Command::EditSettings);
        User::show(window());
        click(own(northHouse));
        trigger(Command::ViewExtensions);
        auto *extensions = shown<ExtensionsDocument>();
        // The tests look for widgets inside the page, which they could not use if it were folded.
        if (User::field<DuzaToolBox>(extensions)->numberOfVisilePages() != 1)
            qFatal("The page is folded.");
        return extensions;
    }

    // Declared before the window and therefore destroyed after it, so the settings directory
    // exists as long as a window can write to it.
    QTemporaryDir m_settings;
    // Optional, so that init() can create the window after the environment is set and cleanup()
    // can destroy it between tests.
    std::optional<ExampleWindow> m_pExample;
};

// The class with Q_OBJECT is defined in a source file, so the moc result has to be included after
// it.
QTEST_MAIN(tst_NodeDocuments)
#include "tst_nodedocuments.moc"
