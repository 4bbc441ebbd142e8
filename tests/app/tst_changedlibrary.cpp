/*
 * Takes a library and a plant built on it through separate editing. A test makes entries in the
 * plant, lets elsewhere change the library and put the plant's former file back beside it, and
 * then calls applyTypes and compares what followed the library with what stayed. All tests share
 * one window: init goes back to the files in m_start only if those on the disk differ, so tests
 * that save nothing find the edits of the ones before. Helpers such as enter, move and
 * toggleOverride work through the documents and dialogs, and find their nodes by path.
 */
#include "documents/formfields.h"
#include "nodes/forwardreferences.h"
#include "nodes/nodesofmodel.h"
#include "nodes/shownpath.h"
#include "nodeset/xmlwriternewschema.h"
#include "services/edits/nodedeletion.h"
#include "services/instances/instantiator.h"
#include "services/models/modifiednamespaces.h"
#include "support/basemodel.h"
#include "support/browsing.h"
#include "support/examplewindow.h"
#include "support/usertable.h"
#include "tables/definitionmodel.h"
#include "tables/modelnode.h"
#include "tables/referencenode.h"
#include "tree/treeview.h"
#include "widgets/choosers/dialogwidgettarget.h"

#include <QProcess>

using namespace Qt::StringLiterals;
using enum BaseNodeId;
using Answer = UserMessage::Answer;

/// A plant with instances of a library's types. Somebody else edits that library, and only files go
/// to and fro.
class tst_ChangedLibrary : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        // Comes before the window and its models. init and the conversion test compare saved files
        // byte for byte.
        QHashSeed::setDeterministicGlobalSeed();
        m_pApp = std::make_unique<ExampleWindow>();
        m_pApp->window()->resize(1600, 1200);
        User::show(m_pApp->window());
        QVERIFY(m_pApp->confirm(Command::AddNewModel, [](QDialog *dialog) {
            User::type(dialog, "modelName", u"Plant"_s);
            User::type(dialog, "NamespacePrefix", u"Plant"_s);
        }));
        // Has to be read before buildLibrary: one test later puts the plant beside this library,
        // which has none of the types.
        m_withoutTypes = files().library;
        buildLibrary();
        buildPlant();
        // Nodes built directly mark no model as modified, and the save below would pass them over.
        for (const quint16 model : { s_library, s_plant })
            ModifiedNamespaces::createInstance()->namespaceMofified(model);
        // Drawn in the document after the plant is there, so that the gates in the plant get the
        // reference, too. Several tests take it away from one of them.
        drawReference("GateType/Move", "ToState", "GateType/Ajar");
        save();
        // Every comparison in init goes by this state, so it is taken after the save.
        m_start = files();
        m_pApp->reopen(); // the tree did not hear of all these nodes
    }
    /// The last tests save nothing, and edit different nodes: they go on in the open project.
    void init()
    {
        if (files() != m_start)
            openWith(m_start);
        // An answer that a test did not use would otherwise be given to a question of the next
        // one.
        m_pApp->messages.answers.clear();
        m_pApp->messages.takeTitles();
    }
    void cleanupTestCase() { m_pApp.reset(); }

    // --- What the plant's file remembers of what was only inherited ---

    /// The library's defaults change twice. Between that somebody types the new one, or tries
    /// another one and goes back.
    void valuesStayWhereSomebodyTypedThem()
    {
        // The default goes from 5 to 6 to 8. Early has its 6 before the library does, so at no
        // time may it pass for inherited.
        enter("Early/Flow", "value", "6");
        enter("Early/Speed", "accessLevel", "1");
        elsewhere([this] {
            enter("PumpType/Flow", "value", "6");
            enter("PumpType/Speed", "accessLevel", "1");
        });
        // The plant still shows 5 here, as the new default was not applied yet. The 6 that is
        // typed now happens to equal it, but is an entry.
        enter("Late/Flow", "value", "6");
        // The second entry leads back to the value that was inherited. It still counts as typed,
        // and stays 5 when the default becomes 8.
        enter("Again/Flow", "value", "9");
        enter("Again/Flow", "value", "5");
        elsewhere([this] {
            enter("PumpType/Flow", "value", "8");
            enter("PumpType/Speed", "accessLevel", "3");
        });
        applyTypes();
        QCOMPARE(valueOf("Never/Flow"), 8.0);
        QCOMPARE(valueOf("Early/Flow"), 6.0);
        QCOMPARE(valueOf("Late/Flow"), 6.0);
        QCOMPARE(valueOf("Again/Flow"), 5.0);
        // The same with another attribute: 1 is the library's level for a while, then 3. Never
        // takes the 3, and Early keeps the 1 it had typed.
        QCOMPARE(node("Never/Speed")->accessLevel(), 3);
        QCOMPARE(node("Early/Speed")->accessLevel(), 1);
    }

    /// Also when the plant was saved before with the former ones.
    void namesFollow()
    {
        // The new rule turns the type's part into a placeholder, whose name is shown in brackets.
        // The parts of instances must not take these over.
        elsewhere([this] {
            enter("PumpType/Speed", "displayName", "Rate");
            enter("PumpType/Limits", "modellingRule", "OptionalPlaceholder");
        });
        // This edit makes the plant be saved while its parts still have the former names. The
        // update has to recognize them from that file.
        enter("Never", "description", "First");
        save();
        m_pApp->reopen();
        applyTypes();
        QVERIFY(node("Never/Rate"));
        QVERIFY(node("Never/Limits")); // without brackets
    }

    /// For a while the library has a reference that somebody drew, too.
    void referencesStayAsSomebodyLeftThem()
    {
        // Early draws the reference before the library has the same one, and removes one that the
        // library keeps. Both are entries.
        drawReference("Early/Flow", "Influences", "Early/Speed");
        removeReference("Early/Gate/Move", "Ajar");
        elsewhere([this] {
            drawReference("PumpType/Flow", "Influences", "PumpType/Speed");
            // Changes the transition without touching its reference, so that the update has
            // something to do at the very node where Early lacks it.
            enter("GateType/Move", "description", "Opens");
        });
        applyTypes();
        QCOMPARE(targets("Never/Flow", "Influences"), u"Speed");
        elsewhere([this] { removeReference("PumpType/Flow", "Speed"); });
        // With the library's reference gone, Never must lose its copy, while the one in Early was
        // drawn by somebody and stays.
        applyTypes();
        QCOMPARE(targets("Never/Flow", "Influences"), u"");
        QCOMPARE(targets("Early/Flow", "Influences"), u"Speed");
        QCOMPARE(targets("Never/Gate/Move", "ToState"), u"Ajar");
        QCOMPARE(targets("Early/Gate/Move", "ToState"), u"");
    }

    // An override is a part of the subtype in place of the inherited one. It keeps what was
    // entered there and takes the rest from the part it overrides.
    void overridesFollowInWhatTheyLeaveAsItIs()
    {
        // Nothing is entered in this override, so its reference must go from Ajar to Shut with the
        // library. The one of Flow has its own value but not its own access level.
        toggleOverride("MyGateType", "Move");
        toggleOverride("MyPumpType", "Flow");
        enter("MyPumpType/Flow", "value", "16");
        elsewhere([this] {
            removeReference("GateType/Move", "Ajar");
            drawReference("GateType/Move", "ToState", "GateType/Shut");
            enter("PumpType/Flow", "accessLevel", "1");
        });
        applyTypes();
        QCOMPARE(targets("MyGateType/Move", "ToState"), u"Shut");
        QCOMPARE(node("MyPumpType/Flow")->accessLevel(), 1);
        // Never is of MyPumpType, so its value comes from the override there and not from
        // PumpType.
        QCOMPARE(valueOf("Never/Flow"), 16.0);
    }

    /// The plant is saved once beside an older library, which lacks the types.
    void whatIsMissingForAWhileIsNotForgotten()
    {
        enter("Early/Flow", "value", "7");
        drawReference("Early/Flow", "Influences", "Early/Speed");
        removeReference("Early/Gate/Move", "Ajar");
        elsewhere([this] { enter("PumpType/Flow", "value", "6"); });
        // This version has the types and the new default 6. It is kept because the older file
        // takes its place for a while.
        const QByteArray library = files().library;
        openWith({ m_withoutTypes, files().plant });
        // Something has to change, or the plant would not be saved without its types, which is the
        // case in question.
        enter("Early", "description", "First");
        save();
        openWith({ library, files().plant });
        applyTypes();
        // The default that changed before the gap arrives, also one level deeper in Station, and
        // the three entries in Early are still known as such.
        QCOMPARE(valueOf("Never/Flow"), 6.0);
        QCOMPARE(valueOf("Station/Pump/Flow"), 6.0);
        QCOMPARE(valueOf("Early/Flow"), 7.0);
        QCOMPARE(targets("Early/Flow", "Influences"), u"Speed");
        QCOMPARE(targets("Early/Gate/Move", "ToState"), u"");
    }

    /// A file of another program remembers nothing. It begins with the first save, or, as long as
    /// something differs from the types, with the answer whose that is.
    void plantsFromXmlFollowToo_data()
    {
        QTest::addColumn<QString>("description");
        QTest::newRow("nothing differs") << QString();
        QTest::newRow("a description differs") << u"River"_s;
    }
    void plantsFromXmlFollowToo()
    {
        QFETCH(const QString, description);
        // The bytes made by toLatin1 live until the call has returned, which is long enough for
        // the pointer that enter takes.
        enter("Never/Flow", "description", description.toLatin1());
        readPlantFromXml();
        // Without a record the update cannot know whether the differing description is an entry.
        // The answer No keeps it, and from then on it is known.
        if (!description.isEmpty()) {
            m_pApp->messages.answers = { Answer::No };
            applyTypes();
            QCOMPARE(m_pApp->messages.takeTitles().size(), 1);
        }
        // The record made before must be enough now: the default arrives, the description stays
        // and nobody is asked again.
        elsewhere([this] { enter("PumpType/Flow", "value", "6"); });
        applyTypes();
        QCOMPARE(m_pApp->messages.takeTitles(), QStringList());
        QCOMPARE(valueOf("Never/Flow"), 6.0);
        QCOMPARE(node("Never/Flow")->description().text(), description);
    }

    /// Its model file and its export still say the same, each of them with the former name.
    void convertingKeepsAPlantWhoseLibraryRenamesAType()
    {
        ZuVideNode *targets = node("ClimateTargets");
        // The plant needs a node that depends on the library's data type. The null rule fits a
        // part of an instance.
        addPart(node("Early"), "Goal", BaseDataVariableType, {})->setDataTypeId(targets->nodeId());
        Instantiator::clearStructureValues(targets);
        ModifiedNamespaces::createInstance()->namespaceMofified(s_plant);
        save();
        // The order matters: the plant is exported before the renaming and the library after it,
        // so the two XML files do not agree on the name.
        exportModel(s_plant, "plant.xml");
        enter("ClimateTargets", "name", "Targets");
        save();
        exportModel(s_library, "greenhouse.xml");
        const Files saved = files();
        // The application runs a second time, as a process of its own in the same folder. It has
        // to end with 0 and leave both model files as they were.
        QCOMPARE(QProcess::execute(
                     QCoreApplication::applicationDirPath() + "/quorvane"_L1,
                     { u"-c"_s, m_pApp->path("greenhouse.xml"), m_pApp->path("plant.xml") }),
                 0);
        QVERIFY(files() == saved);
    }

    // --- Parts that the library moves, or gives another type ---

    void whatLostItsPlaceOutlastsTheNextEdits()
    {
        // Flow goes to a type that Early does not have, so no type declares the part with the 33
        // any more.
        enter("Early/Flow", "value", "33");
        elsewhere([this] { move("PumpType/Flow", "SpareType"); });
        // An edit of MyPumpType reaches its instances on OK, without the command. This must not
        // sweep the part away, neither before the command has run nor after it.
        addVariable("MyPumpType", "New");
        QCOMPARE(valueOf("Early/Flow"), 33.0);
        applyTypes();
        addVariable("MyPumpType", "Newer");
        QCOMPARE(valueOf("Early/Flow"), 33.0);
        // Even another type for Early, the supertype of its former one, leaves the entered value
        // in place.
        enter("Early", "typeDefinition", "PumpType");
        QCOMPARE(valueOf("Early/Flow"), 33.0);
        QCOMPARE(m_pApp->messages.takeTitles(), QStringList());
    }

    /// Only the command asks about the value, and tells of the type.
    void whatFitsNoMoreOutlastsTheNextEdit()
    {
        enter("Early/Flow", "value", "33");
        enter("Early/Gate", "typeDefinition", "FastGateType");
        // The 33 does not fit the new data type, nor FastGateType the new type of the gate. An
        // edit elsewhere must leave both for the command to decide.
        elsewhere([this] {
            enter("PumpType/Flow", "dataType", "String");
            enter("PumpType/Gate", "typeDefinition", "SpareType");
        });
        addVariable("MyPumpType", "New");
        QVERIFY(node("Early/New"));
        QCOMPARE(valueOf("Early/Flow"), 33.0);
        QCOMPARE(node("Early/Gate")->typeDefinitionId(), node("FastGateType")->nodeId());
        // Nobody chose the type of this gate, so it follows at once, while the one in Early waits.
        QCOMPARE(node("Never/Gate")->typeDefinitionId(), node("SpareType")->nodeId());
        m_pApp->messages.answers = { Answer::Yes };
        applyTypes();
        QCOMPARE(m_pApp->messages.takeTitles(), QStringList(u"Apply Type Changes to Instances"_s));
        QCOMPARE(node("Early/Gate")->typeDefinitionId(), node("SpareType")->nodeId());
    }

    /// Also when an OK has made the part anew in its group before.
    void valuesGoAlongIntoGroups()
    {
        // Three different values in three places tell below where each result comes from.
        enter("StationType/Pump/Flow", "value", "32");
        enter("Station/Pump/Flow", "value", "33");
        enter("Hall/Night/Flow", "value", "34");
        elsewhere([this] { move("PumpType/Flow", "PumpType/Limits"); });
        // The OK alone already changes Station by its type, so the command finds a group with a
        // new Flow in it and still has to bring the 33 there.
        enter("Station", "description", "South");
        applyTypes();
        // 33 is the entry in Station. 32 would be the default of StationType, and 5 that of
        // PumpType.
        QCOMPARE(valueOf("Station/Pump/Limits/Flow"), 33.0);
        QCOMPARE(valueOf("Hall/Night/Limits/Flow"), 34.0);
        QVERIFY(!node("Station/Pump/Flow"));
    }

    // Two parts have the name Flow now: the former one in the group and a new one in its old
    // place. A match by name alone would mix up their defaults 5 and 6.
    void defaultsOfAnotherPartInTheFormerPlaceArrive()
    {
        elsewhere([this] {
            move("PumpType/Flow", "PumpType/Limits");
            addPart(node("PumpType"), "Flow", BaseDataVariableType)->setValue(UaValue(6.0));
            // addPart works on the nodes directly, so the library has to be marked for the save in
            // elsewhere.
            ModifiedNamespaces::createInstance()->namespaceMofified(s_library);
        });
        applyTypes();
        QCOMPARE(valueOf("Never/Limits/Flow"), 5.0);
        QCOMPARE(valueOf("Never/Flow"), 6.0);
    }

    /// It would go with the new data type, and nobody would be asked.
    void enteredValueStaysWhereItsPartMovesAndIsRetyped()
    {
        enter("Early/Flow", "value", "33");
        // Each of the two changes alone would be handled in another way. Together they leave no
        // place in the type where a number would fit.
        elsewhere([this] {
            enter("PumpType/Flow", "dataType", "String");
            move("PumpType/Flow", "PumpType/Limits");
        });
        applyTypes();
        QCOMPARE(valueOf("Early/Flow"), 33.0);
        // The new part is there besides, as the type demands. The old one is kept only for the
        // entry, and the output tells of it.
        QVERIFY(node("Early/Limits/Flow"));
        QVERIFY(!node("Never/Flow")); // nobody entered that one
        QVERIFY(m_pApp->output().contains("no type declares any more: Early/Flow"_L1));
    }

    /// Somebody was asked about the one value: the others go along.
    void entriesGoAlongBesideARetypedOne()
    {
        // SpareType has to be complete first: addPart copies the parts of the type into Motor as
        // it makes it.
        addPart(node("SpareType"), "Rate", BaseDataVariableType);
        addPart(node("SpareType"), "Size", BaseDataVariableType);
        addPart(node("PumpType"), "Motor", node("SpareType")->nodeId());
        ModifiedNamespaces::createInstance()->namespaceMofified(s_library);
        // Brings Motor into the instances, so that there is something to enter in Early.
        applyTypes();
        enter("Early/Motor/Rate", "value", "70");
        enter("Early/Motor/Size", "value", "8");
        elsewhere([this] {
            // Rate loses its number to the new data type, while Size only changes its place
            // together with Motor.
            enter("SpareType/Rate", "dataType", "String");
            move("PumpType/Motor", "PumpType/Limits");
        });
        // Yes gives up the value of Rate. This must not take the 8 of Size with it, and nothing
        // may hold the old Motor back.
        m_pApp->messages.answers = { Answer::Yes };
        applyTypes();
        QCOMPARE(m_pApp->messages.takeTitles(), QStringList(u"Apply Type Changes to Instances"_s));
        QCOMPARE(valueOf("Early/Limits/Motor/Size"), 8.0);
        QVERIFY(!node("Early/Motor"));
    }

    /// What overrode them moves away, and in one window they stay.
    void defaultsOfWhatWasOverriddenDoNotArrive()
    {
        addInstance("House", node("GreenhouseType"));
        ModifiedNamespaces::createInstance()->namespaceMofified(s_plant);
        const char *unit = "House/Humidity/EngineeringUnits";
        const UaValue percent = node(unit)->value();
        // Two empty values would be equal as well, and the comparison at the end would prove
        // nothing.
        QVERIFY(!percent.isNull());
        elsewhere([this] { move("GreenhouseType/Humidity/EngineeringUnits", "SpareType"); });
        applyTypes();
        // The part is looked up again, as the nodes are new after elsewhere. Its value must not
        // fall back to the default of a type further up.
        QVERIFY(node(unit)->value() == percent);
    }

    /// What somebody entered in the former one, drew from there or names in a value stays.
    void partsOfAnotherClassReplaceTheFormerOnes()
    {
        // Each of these is a reason to keep a former part: a value in it, a reference from it, a
        // reference from a part below it, and further down a value that names it.
        enter("Early/Speed", "value", "7");
        drawReference("Late/Speed", "Influences", "Again/Flow");
        drawReference("Late/Gate/Shut", "Influences", "Again/Flow");
        ZuVideNode *pointer = addPart(node("Hall"), "Pointer", BaseDataVariableType, {});
        pointer->setDataTypeId(BaseNodeId::NodeId);
        pointer->setValue(UaValue(node("Again/Speed")->nodeId()));
        // Nobody gets an optional part unasked. The one in Late is therefore made by hand, and
        // tied to its declaration.
        ZuVideNode *optional
            = addPart(node("PumpType/Limits"), "Unit", BaseDataVariableType, Optional);
        addPart(node("Late/Limits"), "Unit", BaseDataVariableType, {})
            ->setInstanceDeclarationNode(optional);
        addInstance("House", node("GreenhouseType"));
        ModifiedNamespaces::createInstance()->namespaceMofified(s_library);
        // The old parts are deleted first, as the new ones take their names. Speed becomes an
        // object, and Gate and Limits become variables.
        elsewhere([] {
            for (const char *part : { "PumpType/Speed", "PumpType/Gate", "PumpType/Limits",
                                      "GreenhouseType/SetTargets" })
                NodeDeletion::deleteWithChildren(node(part));
            addPart(node("PumpType"), "Speed", FolderType);
            addPart(node("PumpType"), "Gate", BaseDataVariableType);
            addPart(node("PumpType"), "Limits", BaseDataVariableType);
            addPart(node("GreenhouseType"), "SetTargets", FolderType);
            ModifiedNamespaces::createInstance()->namespaceMofified(s_library);
        });
        applyTypes();
        // Never has no entries, so its parts are exchanged for those of the new class, while
        // Early, Late and Again keep theirs where something hangs on them.
        QCOMPARE(node("Never/Speed")->nodeClass(), ZuVideNode::Object);
        QCOMPARE(node("Never/Gate")->nodeClass(), ZuVideNode::Variable);
        QCOMPARE(valueOf("Early/Speed"), 7.0);
        QCOMPARE(targets("Late/Speed", "Influences"), u"Flow");
        QVERIFY(node("Late/Gate/Shut"));
        QCOMPARE(node("Never/Limits")->nodeClass(), ZuVideNode::Variable);
        QCOMPARE(node("House/SetTargets")->nodeClass(), ZuVideNode::Object);
        QVERIFY(node("Late/Limits/Unit")); // somebody chose it
        QCOMPARE(node("Again/Speed")->nodeClass(), ZuVideNode::Variable); // a value names it
    }

    void partsFollowFromOneTypeToTheOther()
    {
        // The gate of Fast gets a narrower type, and in that type Move leads to Shut. So Move in
        // the instance has to give up the Ajar it got from GateType and follow another
        // declaration.
        elsewhere([this] {
            toggleOverride("FastGateType", "Move");
            removeReference("FastGateType/Move", "Ajar");
            // Shut is named by its place in GateType, as FastGateType has no part of its own for
            // it.
            drawReference("FastGateType/Move", "ToState", "GateType/Shut");
            toggleOverride("FastPumpType", "Gate");
            enter("FastPumpType/Gate", "typeDefinition", "FastGateType");
        });
        applyTypes();
        QCOMPARE(targets("Fast/Gate/Move", "ToState"), u"Shut");
    }

    // --- Edits of a library that is open together with the plant ---

    /// The plant's file goes by the entries that were saved.
    void entriesThatNobodySavedAreTakenBack()
    {
        addVariable("Early", "Vent");
        enter("Vent", "dataType", "VentPosition");
        enter("Vent", "value", "HalfOpen");
        // The saved files now have HalfOpen as 1. What comes next is not saved.
        save();
        const AbstractNodeDocument *document = open("VentPosition");
        auto *table = User::field<ChildrenTable>(document);
        // Clicking Up in row 1, the second one, makes HalfOpen number 0. The plant is open, so its
        // value goes from 1 to 0 with it.
        const int up = table->tableModel()->smallColumns().at(DefinitionModel::Up);
        User::click(table, User::cell(table, 1, up));
        ok(document);
        QCOMPARE(node("Vent")->value().getInt32(), 0);
        m_pApp->messages.answers = { Answer::Yes, Answer::Yes };
        // The library's own saved file is read back and HalfOpen is 1 again. The value has to go
        // back as well, or it would name the other entry.
        updateFromFile(s_library, "greenhouse.ua");
        QCOMPARE(node("Vent")->value().getInt32(), 1);
    }

    void whatTheTypeHadForAWhileIsStillEntered()
    {
        // The type passes through the entered value 1 on its way to 3. Being equal for a while
        // does not make the entry an inherited one.
        enter("Early/Speed", "accessLevel", "1");
        for (const char *level : { "1", "3" })
            enter("PumpType/Speed", "accessLevel", level);
        QCOMPARE(node("Early/Speed")->accessLevel(), 1);

        toggleOverride("MyPumpType", "Flow");
        enter("MyPumpType/Flow", "value", "15");
        // The overridden part goes away and comes back. The override has to find it again and
        // still keep its 15 when the type goes through 15 to 16.
        move("PumpType/Flow", "SpareType");
        move("SpareType/Flow", "PumpType");
        for (const char *value : { "15", "16" })
            enter("PumpType/Flow", "value", value);
        QCOMPARE(valueOf("MyPumpType/Flow"), 15.0);
    }

    // Extra is first a part of one gate in PumpType, then one of GateType. The gate must get it
    // back from its type, and so must the gates of the instances.
    void aPartThatMovesToItsTypeIsStillThere()
    {
        addVariable("PumpType/Gate", "Extra");
        move("PumpType/Gate/Extra", "GateType");
        QVERIFY(node("PumpType/Gate/Extra"));
        QVERIFY(node("Never/Gate/Extra"));
    }

    // Night has another name than the placeholder it fills, so it follows only by the declaration
    // that buildPlant has set.
    void whatFillsAPlaceholderFollowsIt()
    {
        enter("HallType/<Pump>", "modellingRule", "MandatoryPlaceholder");
        enter("HallType/<Pump>/Flow", "value", "9");
        QCOMPARE(valueOf("Hall/Night/Flow"), 9.0);
        // Without a placeholder rule the part is shown as Pump, so the next line needs the other
        // path. The tie to Night must outlast this detour.
        enter("HallType/<Pump>", "modellingRule", "Optional"); // by mistake
        enter("HallType/Pump", "modellingRule", "OptionalPlaceholder");
        enter("HallType/<Pump>/Flow", "value", "6");
        QCOMPARE(valueOf("Hall/Night/Flow"), 6.0);
        // Hall is of MyHallType, so an override there is nearer than HallType, and its 7 wins over
        // the 6.
        toggleOverride("MyHallType", "<Pump>");
        enter("MyHallType/<Pump>/Flow", "value", "7");
        QCOMPARE(valueOf("Hall/Night/Flow"), 7.0);
        m_pApp->messages.answers = { Answer::Yes };
        // Taking the override away loses what was entered in it, so this asks first. Then the 6 of
        // HallType shows again.
        toggleOverride("MyHallType", "<Pump>");
        QCOMPARE(valueOf("Hall/Night/Flow"), 6.0);
    }

    /// What its narrower type gave to the other one would go.
    void anOverrideBelowAnotherOneGoesOnlyAfterAQuestion()
    {
        // Count exists only in the narrower gate type. Big gets it because BigPumpType takes its
        // gate from MyPumpType.
        addVariable("CountingGateType", "Count");
        toggleOverride("MyPumpType", "Gate");
        enter("MyPumpType/Gate", "typeDefinition", "CountingGateType");
        toggleOverride("BigPumpType", "Gate");
        enter("Big/Gate/Count", "value", "5");
        // Without this override the gate of BigPumpType would lose its narrower type, and Big its
        // Count with the 5. No answer is queued, so the question is declined and all stays.
        toggleOverride("MyPumpType", "Gate");
        QCOMPARE(m_pApp->messages.takeTitles().size(), 1);
        QCOMPARE(valueOf("Big/Gate/Count"), 5.0);
    }

private:
    // The namespace indexes of the two models: greenhouse is there at the start, and the plant is
    // added after it.
    static constexpr quint16 s_library = 1;
    static constexpr quint16 s_plant = 2;

    struct Files
    {
        QByteArray library;
        QByteArray plant;
        // Equal only if both files are the same byte for byte.
        bool operator==(const Files &) const = default;
    };
    Files files() const
    {
        return { m_pApp->content("greenhouse.ua"), m_pApp->content("plant.ua") };
    }
    // Replaces both files below the open window and reads them again. Pointers to nodes from
    // before must not be used after it.
    void openWith(const Files &files) const
    {
        QVERIFY(writeFile(m_pApp->path("greenhouse.ua"), files.library));
        QVERIFY(writeFile(m_pApp->path("plant.ua"), files.plant));
        m_pApp->reopen();
    }
    /// Somebody edits the library, whose new file then replaces the one beside the plant.
    void elsewhere(const std::function<void()> &edit) const
    {
        // The entries made so far have to be in the plant's file before it is kept.
        save();
        const QByteArray plant = files().plant;
        // The library's editor may be asked about the plant, which is open in this window as well.
        // Nine is more than the edits need, and the rest is cleared below.
        m_pApp->messages.answers = QList<Answer>(9, Answer::Yes); // he does not have this plant
        edit();
        save();
        // The edit has changed the open plant, too, and the save has written that. Only the file
        // kept before shows a plant that knows nothing of the edit.
        openWith({ files().library, plant });
        m_pApp->messages.answers.clear();
        m_pApp->messages.takeTitles();
    }

    // --- The models at the start ---

    static ZuVideNode *addType(const char *name, quint16 model,
                               const UaNodeId &supertype = BaseObjectType)
    {
        return BaseModel::addSubtype(supertype,
                                     ZuVideNode::nextNodeId(ZuVideNode::ObjectType, model),
                                     QLatin1StringView(name));
    }
    // Makes a part and the parts that its type prescribes. The type must therefore be complete.
    // Parts of types have a rule, and parts of instances get a null one.
    static ZuVideNode *addPart(ZuVideNode *holder, const char *name, const UaNodeId &type,
                               const UaNodeId &rule = Mandatory)
    {
        // Only an ObjectType makes an object; other types make a variable, which gets Double and
        // the rank of a scalar.
        const bool isObject = ZuVideNode::findNode(type)->nodeClass() == ZuVideNode::ObjectType;
        const ZuVideNode::NodeClass nodeClass
            = isObject ? ZuVideNode::Object : ZuVideNode::Variable;
        // The part belongs to the model of its holder, whichever model its type is from.
        ZuVideNode *part = BaseModel::addChild(
            holder, nodeClass, ZuVideNode::nextNodeId(nodeClass, holder->nodeId().namespaceIndex()),
            QLatin1StringView(name), type, rule);
        if (!isObject) {
            part->setDataTypeId(Double);
            part->setValueRank(-1);
        }
        Instantiator::createComponents(part, type, !rule.isNull(), false);
        return part;
    }
    static ZuVideNode *addInstance(const char *name, const ZuVideNode *type)
    {
        const QString text = QString::fromLatin1(name);
        ZuVideNode *instance = Instantiator::createInstance(
            ZuVideNode::findNode(ObjectsFolder), type->nodeId(), s_plant, false, {}, text);
        // The names are set here so that the browse name is in the plant's namespace, whatever the
        // type's model is.
        instance->setBrowseName({ text, s_plant });
        instance->setDisplayName({ text, {} });
        return instance;
    }
    // The order is that of dependence: GateType has its states and its transition before PumpType
    // gets a gate, and PumpType is complete before HallType gets a pump.
    static void buildLibrary()
    {
        const UaNodeId stateMachineType(2771, 0);
        const UaNodeId stateType(2307, 0);
        const UaNodeId transitionType(2310, 0);
        ZuVideNode *gate = addType("GateType", s_library, stateMachineType);
        addPart(gate, "Shut", stateType);
        addPart(gate, "Ajar", stateType);
        addPart(gate, "Move", transitionType);
        addType("FastGateType", s_library, gate->nodeId());
        addType("CountingGateType", s_library, gate->nodeId());

        ZuVideNode *pump = addType("PumpType", s_library);
        // The 5.0 is the default at the start, which many tests change and compare with.
        addPart(pump, "Flow", BaseDataVariableType)->setValue(UaValue(5.0));
        addPart(pump, "Speed", BaseDataVariableType);
        // An empty group, into which tests move other parts.
        addPart(pump, "Limits", FolderType);
        addPart(pump, "Gate", gate->nodeId());
        addType("FastPumpType", s_library, pump->nodeId());
        addType("SpareType", s_library);
        // A placeholder stands for any number of pumps with names of their own, such as Night in
        // the plant.
        addPart(addType("HallType", s_library), "<Pump>", pump->nodeId(), OptionalPlaceholder);
    }
    static void buildPlant()
    {
        const UaNodeId pumpType = node("PumpType")->nodeId();
        const ZuVideNode *pump = addType("MyPumpType", s_plant, pumpType);
        // These four are alike. The tests mostly enter nothing in Never, and use the others for
        // entries made at different times.
        for (const char *whenSomebodyTypes : { "Never", "Early", "Late", "Again" })
            addInstance(whenSomebodyTypes, pump);
        addInstance("Big", addType("BigPumpType", s_plant, pump->nodeId()));
        addInstance("Fast", node("FastPumpType"));
        addType("MyGateType", s_plant, node("GateType")->nodeId());

        ZuVideNode *station = addType("StationType", s_plant);
        // The pump has to be in the type before the instance is made, or Station would have none.
        addPart(station, "Pump", pumpType);
        addInstance("Station", station);
        ZuVideNode *hall
            = addInstance("Hall", addType("MyHallType", s_plant, node("HallType")->nodeId()));
        // The name does not tell which declaration this pump fills, so it is set.
        addPart(hall, "Night", pumpType, {})->setInstanceDeclarationNode(node("HallType/<Pump>"));
    }

    // --- Nodes, by paths such as "PumpType/Flow" ---

    /// Null when there is none.
    static ZuVideNode *node(const char *path)
    {
        // Looks through both models on each call, the library first, and the first match counts.
        // Hence no pointer has to outlive an edit or a reopen.
        const QList<ZuVideNode *> nodes = nodesOfModel(s_library) + nodesOfModel(s_plant);
        const auto found = std::ranges::find(nodes, QLatin1StringView(path), &shownPath);
        return found == nodes.end() ? nullptr : *found;
    }
    static double valueOf(const char *path)
    {
        const ZuVideNode *variable = node(path);
        // NaN equals none of the expected numbers, so a missing node fails the comparison and does
        // not crash the test.
        return variable ? variable->value().getDouble() : qQNaN();
    }
    // Names of the targets in the order of the references, with spaces between, or an empty text
    // when there are none. The node itself must exist.
    static QString targets(const char *path, const char *referenceType)
    {
        QStringList names;
        for (const UaReference *reference : node(path)->outgoingReferences()) {
            const ZuVideNode *type = ZuVideNode::findNode(reference->referenceType());
            if (type->browseName().name() == QLatin1StringView(referenceType))
                names.append(reference->target()->browseName().name());
        }
        return names.join(u' ');
    }

    // --- What people do in the window ---

    /// The node's document, with all its pages.
    AbstractNodeDocument *open(const char *path) const
    {
        // Ends the run with a clear message, as the callers use the document without checking it.
        if (!node(path))
            qFatal("There is no %s.", path);
        m_pApp->action(Command::ViewTypes)->trigger(); // a deleted node leads to the graph
        auto *tree = User::field<TreeView>(m_pApp->window(), "tvInformationModel");
        if (!tree->showNode(node(path)))
            qFatal("The tree does not show %s.", path);
        AbstractNodeDocument *document = m_pApp->document();
        User::field<DuzaToolBox>(document)->setVisiblePages({ true, true, true, true, true });
        return document;
    }
    static void ok(const AbstractNodeDocument *document) { User::click(document, u"OK"_s); }

    void enter(const char *path, const char *fieldName, const char *text) const
    {
        const AbstractNodeDocument *document = open(path);
        QWidget *field = User::field(document, fieldName);
        // A field made of several widgets hands its focus to an inner one, and the keys have to go
        // to that.
        while (field->focusProxy())
            field = field->focusProxy();
        if (auto *box = qobject_cast<QComboBox *>(field); box && !box->isEditable()) {
            User::choose(box, QLatin1StringView(text));
        } else {
            User::type(field, QLatin1StringView(text));
            // Tab leaves the field, so that the text is taken over before the OK.
            QTest::keyClick(field, Qt::Key_Tab);
        }
        ok(document);
    }
    void move(const char *path, const char *parent) const
    {
        const AbstractNodeDocument *document = open(path);
        // Has to be ready before the click, as the dialog holds up the click until it is closed
        // again.
        const User::NextDialog<> next(User::picking(node(parent)));
        User::click(User::field(document, "parentNode"), u"..."_s);
        QVERIFY(next.came());
        ok(document);
    }
    /// Ticks a part of the supertype, or takes the tick away.
    void toggleOverride(const char *type, const char *part) const
    {
        const AbstractNodeDocument *document = open(type);
        // A click turns the tick round, so the same call sets an override and takes it away.
        const User::NextDialog<> next([part](QDialog *dialog) {
            User::click(dialog, QLatin1StringView(part));
            User::click(User::okButton(dialog));
        });
        User::click(User::field<QAbstractButton>(document, "overrideButton"));
        QVERIFY(next.came());
        ok(document);
    }
    void addVariable(const char *path, const char *name) const
    {
        const AbstractNodeDocument *document = open(path);
        auto *table = User::field<ChildrenTable>(document);
        // The last row is the empty one for a new child. Its number is taken before anything is
        // entered, as the table may grow then.
        const int row = table->model()->rowCount(table->rootIndex()) - 1;
        User::enter(table, User::cell(table, row, ModelNode::NodeClassColumn), u"Variable"_s);
        User::enter(table, User::cell(table, row, ModelNode::NameColumn), QLatin1StringView(name));
        ok(document);
    }
    void drawReference(const char *path, const char *type, const char *target) const
    {
        const AbstractNodeDocument *document = open(path);
        auto *table = User::field<ReferencesTable>(document);
        const int row = table->model()->rowCount(table->rootIndex()) - 1;
        User::enter(table, User::cell(table, row, ReferenceNode::TypeColumn),
                    QLatin1StringView(type));
        // The target is chosen in a dialog, so the helper hands it to the open editor directly and
        // then commits the cell as if the user had left it.
        QWidget *editor
            = User::openCell(table, User::cell(table, row, ReferenceNode::TargetColumn));
        qobject_cast<DialogWidgetTarget *>(editor)->setTarget(node(target));
        TableView::commitCell(table);
        ok(document);
    }
    void removeReference(const char *path, const char *target) const
    {
        const AbstractNodeDocument *document = open(path);
        auto *table = User::field<ReferencesTable>(document);
        // Removes the first reference with that target, whatever its type is. Running out of rows
        // ends the run, as the test could prove nothing after that.
        int row = 0;
        while (User::cell(table, row, ReferenceNode::TargetColumn).data().toString()
               != QLatin1StringView(target)) {
            if (++row == table->model()->rowCount(table->rootIndex()))
                qFatal("%s has no reference to %s.", path, target);
        }
        User::click(table, User::cell(table, row, ReferenceNode::RemoveColumn));
        ok(document);
    }

    void applyTypes() const { m_pApp->action(Command::UpdateInstances)->trigger(); }
    void save() const { m_pApp->action(Command::SaveAll)->trigger(); }
    void exportModel(quint16 model, const char *name) const
    {
        QVERIFY(XmlWriterNewSchema().saveFile(m_pApp->path(name), UaNodeId::namespaceUri(model)));
    }
    /// By "Update From File...", after it was exported.
    void readPlantFromXml() const
    {
        // The XML holds the same plant, but not what the model file remembers about entries.
        // Reading it back gives a plant as from another program.
        exportModel(s_plant, "plant.xml");
        m_pApp->messages.answers = { Answer::Yes };
        updateFromFile(s_plant, "plant.xml");
        m_pApp->messages.takeTitles();
    }
    void updateFromFile(quint16 model, const char *name) const
    {
        // The command works on the selected model, and the file dialog has to be expected before
        // it opens.
        m_pApp->selectModel(model);
        const User::NextDialog<QFileDialog> next(User::choosingFile(m_pApp->path(name)));
        m_pApp->action(Command::UpdateFromFile)->trigger();
        QVERIFY(next.came());
    }

    std::unique_ptr<ExampleWindow> m_pApp;
    QByteArray m_withoutTypes; ///< the library as it was before them
    // Both files as initTestCase left them, for init to compare with and go back to.
    Files m_start;
};

QTEST_MAIN(tst_ChangedLibrary)
#include "tst_changedlibrary.moc"
