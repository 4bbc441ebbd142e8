/*
 * Drives the main window through the life of one project: it is created, filled with types and an
 * instance, published, saved, reopened and generated. xmllint then checks the exported XML, and a
 * small C++ program is compiled and run against the generated headers. The slots run in the order
 * of their declaration and share m_user and m_folder, so a later step finds what the earlier ones
 * entered. A failed step or a message left in m_user sets m_bLost, and init() then skips the rest.
 * A dialog that opens inside a call is served by a User::NextDialog made before that call.
 */
#include "app/engineer.h"
#include "core/quorvanesettings.h"
#include "project/loadedmodels.h"
#include "support/filecontent.h"
#include "tables/enumerateddatatypemodel.h"
#include "tables/modelnode.h"
#include "tables/structuredtypemodel.h"
#include "wizards/wizarduser.h"

#include <QProcess>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

namespace {

// The trailing slash lets each step append the rest of the path, as in dataTypes + "Structure".
const QString dataTypes = u"Types/DataTypes/BaseDataType/"_s;
const QString analogType = u"Types/VariableTypes/BaseVariableType/BaseDataVariableType/"
                           u"DataItemType/BaseAnalogType/AnalogItemType/AnalogUnitRangeType"_s;
const QString deviceType
    = u"Types/ObjectTypes/BaseObjectType/TopologyElementType/ComponentType/DeviceType"_s;
const QString addType = u"Add New Type"_s;
const QString attributes = u"Additional Attributes"_s;
const QString ok = u"OK"_s;

} // namespace

/// From an empty window to generated code, by keys and clicks alone. Each step builds on those
/// before it.
class tst_WholeWay : public QObject
{
    Q_OBJECT

    using enum ModelNode::Column;
    using Value = EnumeratedDataTypeModelNode;
    using Field = StructuredTypeModelNode;

private slots:
    void initTestCase()
    {
        // Has to come before the window is made, so that temporary files which Qt places by TMPDIR
        // land in m_temp and vanish with it.
        qputenv("TMPDIR", QFile::encodeName(m_temp.path()));
        // Cleared before the window exists, so that it starts without values stored by an earlier
        // run.
        SettingsStore().clear();
        m_user.emplace();
    }
    void init()
    {
        // The body of the step is not run then, as it would act on nodes that the failed step
        // never made. This also holds between data rows: one failed row skips the rows after it.
        if (m_bLost)
            QSKIP("An earlier step has failed.");
    }
    void cleanup()
    {
        // Taking the texts also empties the list, so a message counts against the step that caused
        // it and not against the next one too.
        const QStringList messages = std::exchange(m_user->messages.texts, {});
        // Stays true once it is set. It has to be updated before QVERIFY2, which leaves the
        // function on failure.
        m_bLost = m_bLost || QTest::currentTestFailed() || !messages.isEmpty();
        QVERIFY2(messages.isEmpty(), qPrintable(messages.join(u'\n')));
    }
    void cleanupTestCase()
    {
        // The window goes first, so that none of its views outlives the models that are cleared
        // next.
        m_user.reset();
        clearLoadedModels();
    }

    void newProject()
    {
        // Made before run(), because the wizard opens and is finished inside that call. The
        // callback goes through the pages in their order.
        const User::NextDialog<QWizard> next([this](QWizard *wizard) {
            User::nameProject(wizard, u"Plant"_s, m_folder.path());
            User::goOn(wizard);
            // This base model brings DeviceType and DeviceSet, without which objectType() and
            // instance() have nothing to build on.
            User::tick(User::modelRow(wizard, ".Di."));
            User::goOn(wizard);
            User::enter(wizard, "NamespacePrefix", u"Plant"_s);
            User::goOn(wizard);
        });
        m_user->run(u"File"_s, u"New Project..."_s);
        QVERIFY(m_user->window.windowTitle().startsWith("Plant - "_L1));
    }

    void enumeration()
    {
        m_user->runOnNode(dataTypes + "Enumeration"_L1, u"Add New Enumerated DataType"_s);
        m_user->fill("name", u"PumpMode"_s);
        // Only names are entered. The numbers come from the order of the rows, and the export is
        // expected to hold Off 0, Manual 1, Automatic 2.
        for (const QString &name : { u"Off"_s, u"Manual"_s, u"Automatic"_s })
            m_user->addRow({ { Value::Name, name } });
        m_user->click(ok);
    }

    void optionSet()
    {
        m_user->select(dataTypes + "Number/UInteger/UInt16"_L1);
        m_user->click(u"Add OptionSet Type"_s);
        m_user->fill("name", u"PumpFaults"_s);
        // Numbered from 0 like the enumeration: Dry 0, Hot 1.
        for (const QString &name : { u"Dry"_s, u"Hot"_s })
            m_user->addRow({ { Value::Name, name } });
        m_user->click(ok);
    }

    void structure()
    {
        // Two fields take the types made in the two steps before, so this step depends on both;
        // Double comes from the base model.
        m_user->runOnNode(dataTypes + "Structure"_L1, u"Add New Structured DataType"_s);
        m_user->fill("name", u"PumpStatus"_s);
        m_user->addRow({ { Field::Name, u"Mode"_s }, { Field::Type, u"PumpMode"_s } });
        m_user->addRow({ { Field::Name, u"Faults"_s }, { Field::Type, u"PumpFaults"_s } });
        m_user->addRow({ { Field::Name, u"Hours"_s }, { Field::Type, u"Double"_s } });
        m_user->click(ok);
    }

    void referenceType()
    {
        m_user->runOnNode(u"Types/ReferenceTypes/References/NonHierarchicalReferences"_s,
                          u"Add New ReferenceType"_s);
        m_user->fill("name", u"Feeds"_s);
        // The third argument names one input inside an editor that has several, as low, high and
        // UnitId do in variableType().
        m_user->fill("inverseName", u"IsFedBy"_s, "text");
        m_user->click(ok);
    }

    void variableType()
    {
        m_user->runOnNode(analogType, addType);
        m_user->fill("name", u"PressureType"_s);
        m_user->fill("dataType", u"Double"_s);
        // Serves the dialog that Override opens. Ticking both parts gives PressureType its own
        // EURange and EngineeringUnits, which can then be selected below it and given values.
        const User::NextDialog<> next([](QDialog *dialog) {
            User::click(dialog, u"EURange"_s);
            User::click(dialog, u"EngineeringUnits"_s);
            User::click(User::okButton(dialog));
        });
        m_user->click(u"Override"_s);
        m_user->click(ok);

        m_user->select(analogType + "/PressureType/EURange"_L1);
        m_user->openPage(attributes);
        m_user->fill("value", u"0.5"_s, "low");
        m_user->fill("value", u"16"_s, "high");
        m_user->click(ok);
        // The page opened for EURange is still in front when another node is selected, so it is
        // not opened again.
        m_user->select(analogType + "/PressureType/EngineeringUnits"_L1);
        // Only the id is entered. The display name "bar" that the export is checked for has to be
        // found from it.
        m_user->fill("value", u"4342098"_s, "UnitId");
        m_user->click(ok);
    }

    void objectType()
    {
        m_user->runOnNode(deviceType, addType);
        m_user->fill("name", u"PumpType"_s);
        // No modelling rule is entered for Pressure, and yet FeedPump is expected to get this
        // part. Status as Optional and Valve as OptionalPlaceholder are expected to be left out of
        // the instance.
        m_user->addRow({ { NodeClassColumn, u"Variable"_s },
                         { NameColumn, u"Pressure"_s },
                         { TypeDefinitionColumn, u"PressureType"_s } });
        m_user->addRow({ { NodeClassColumn, u"Variable"_s },
                         { NameColumn, u"Status"_s },
                         { TypeDefinitionColumn, u"BaseDataVariableType"_s },
                         { ModellingRuleColumn, u"Optional"_s },
                         { DataTypeColumn, u"PumpStatus"_s } });
        // Entered without brackets. With the placeholder rule the export is expected to hold it as
        // <Valve>.
        m_user->addRow({ { NodeClassColumn, u"Object"_s },
                         { NameColumn, u"Valve"_s },
                         { ModellingRuleColumn, u"OptionalPlaceholder"_s } });
        // The index is kept because the arguments are entered in rows below the method.
        const QModelIndex method = m_user->addRow({ { NodeClassColumn, u"Method"_s },
                                                    { NameColumn, u"Start"_s },
                                                    { ModellingRuleColumn, u"Mandatory"_s } });
        // The groups InputArguments and OutputArguments are looked up below the method only after
        // this click in its column for arguments.
        User::click(m_user->table(), method.siblingAtColumn(ArgumentsColumn));
        addArgument(User::cellBelow(method, u"InputArguments"_s), u"Mode"_s, u"PumpMode"_s);
        addArgument(User::cellBelow(method, u"OutputArguments"_s), u"Result"_s, u"PumpStatus"_s);
        m_user->click(ok);
    }

    void instance()
    {
        m_user->runOnNode(u"Objects/DeviceSet"_s, u"Add Instance"_s);
        m_user->fill("typeDefinition", u"PumpType"_s);
        m_user->fill("name", u"FeedPump"_s);
        m_user->click(ok);

        // The instance has this part from its type. The value stays within the range from 0.5 to
        // 16 that was set on PressureType.
        m_user->select(u"Objects/DeviceSet/FeedPump/Pressure"_s);
        m_user->fill("value", u"4.25"_s);
        m_user->click(ok);
    }

    void oneMorePart()
    {
        // The type is changed after FeedPump was made from it. The new mandatory part has to
        // appear in the existing instance too, or the last line has nothing to select.
        m_user->select(deviceType + "/PumpType"_L1);
        m_user->addRow({ { NodeClassColumn, u"Variable"_s },
                         { NameColumn, u"Faults"_s },
                         { TypeDefinitionColumn, u"PropertyType"_s },
                         { ModellingRuleColumn, u"Mandatory"_s },
                         { DataTypeColumn, u"PumpFaults"_s } });
        m_user->click(ok);
        m_user->select(u"Objects/DeviceSet/FeedPump/Faults"_s);
    }

    void publish()
    {
        const User::NextDialog<> next([](QDialog *dialog) {
            User::type(dialog, "version", u"1.2.3"_s);
            User::click(User::okButton(dialog));
        });
        m_user->runOnModel(u"plant.ua*"_s, u"Publish Model..."_s);
        // Without this check a dialog that never opened would go unnoticed, since the callback
        // would just not run.
        QVERIFY(next.came());
    }

    void saveCloseAndOpen()
    {
        m_user->press(Qt::Key_S, Qt::ControlModifier);
        m_user->run(u"File"_s, u"Quit"_s);
        QVERIFY(!m_user->window.isVisible());
        // Checked here and not left to cleanup(), because emplace() below destroys this window
        // together with its list of messages. A question about unsaved changes would show up here.
        QCOMPARE(m_user->messages.texts, QStringList());

        // Destroys the old window before it makes the new one, which starts without a project and
        // has to open the saved file.
        m_user.emplace();
        const User::NextDialog<QFileDialog> next(
            User::choosingFile(m_folder.filePath(u"plant.tt2pro"_s)));
        m_user->run(u"File"_s, u"Open..."_s);
        QVERIFY(next.came());
        QVERIFY2(m_user->output().contains("Project Loaded."_L1), qPrintable(m_user->output()));
    }

    void generate()
    {
        m_user->press(Qt::Key_F7);
        // The export goes on after the key press has returned, so the output is polled for up to
        // two minutes while events are handled. The steps below read the files written here.
        QTRY_VERIFY2_WITH_TIMEOUT(m_user->output().contains("Exported "_L1),
                                  qPrintable(m_user->output()), 120000);
    }

    void theExportIsValid()
    {
        // The macro has to be a string literal: the compiler joins it with its neighbours, and the
        // leading u"" makes the whole a UTF-16 literal.
        execute(u"xmllint"_s,
                { u"--noout"_s, u"--schema"_s, u"" QUORVANE_NODESETS "/UANodeSet.xsd"_s,
                  u"plant.xml"_s });
    }

    void theExportHoldsWhatWasEntered_data()
    {
        QTest::addColumn<QString>("path");
        QTest::addColumn<QString>("expected");
        // Finds a node by its browse name. Index 1 is the project's own namespace in the exported
        // file, while 2 is that of the added base model.
        const auto node = [](const char *name) {
            return u"/UANodeSet/*[@BrowseName='1:%1']"_s.arg(QLatin1StringView(name));
        };
        // Finds a part by its parent and display name. The name alone would not do: Faults exists
        // below PumpType and below FeedPump. Comparing @ParentNodeId with a set of ids is true if
        // one of them matches, which makes this work like a join.
        const auto part = [&](const char *parent, const char *name) {
            return u"/UANodeSet/*[@ParentNodeId=%1/@NodeId][DisplayName='%2']"_s.arg(
                node(parent), QLatin1StringView(name));
        };
        // Turns node ids into display names. An id whose node is not in this file gives nothing.
        const auto nameOf = [](const QString &nodeIds) {
            return u"/UANodeSet/*[@NodeId=%1]/DisplayName/text()"_s.arg(nodeIds);
        };
        // A DataType attribute holds an alias, which the Aliases table maps to a node id and
        // nameOf() to a name. For PumpStatus this gives PumpMode and PumpFaults but nothing for
        // Hours, as Double is not a node of this file.
        const auto typeOf = [&](const QString &owner) {
            return nameOf(u"/UANodeSet/Aliases/*[@Alias=%1/@DataType]"_s.arg(owner));
        };
        // Gives the node ids to which the references of one type lead, as text.
        const auto target = [](const QString &source, const char *type) {
            return source + "/References/*[@ReferenceType='"_L1 + QLatin1StringView(type)
                + "']/text()"_L1;
        };
        const auto row = [](const char *title, const QString &path, const char *expected) {
            QTest::newRow(title) << path << QString::fromUtf8(expected);
        };
        // Takes both attributes in document order, so names and numbers alternate. Fields of a
        // structure have no Value and give their names only.
        const QString fields = u"/Definition/Field/@*[name()='Name' or name()='Value']"_s;
        row("base model", u"//RequiredModel/@ModelUri"_s,
            "http://opcfoundation.org/UA/ http://opcfoundation.org/UA/DI/");
        row("version", u"//Model/@Version"_s, "1.2.3");
        row("enumeration", node("PumpMode") + fields, "Off 0 Manual 1 Automatic 2");
        row("option set", node("PumpFaults") + "[Definition/@IsOptionSet]"_L1 + fields,
            "Dry 0 Hot 1");
        row("structure", node("PumpStatus") + fields, "Mode Faults Hours");
        row("its types", typeOf(node("PumpStatus") + "//Field"_L1), "PumpMode PumpFaults");
        row("reference type", node("Feeds") + "/InverseName/text()"_L1, "IsFedBy");
        row("range", part("PressureType", "EURange") + "//Range//text()"_L1, "0.5 16");
        row("unit", part("PressureType", "EngineeringUnits") + "//Body//DisplayName/Text/text()"_L1,
            "bar");
        // The id of DeviceType in the base model, whose nodes are not in this file, so it cannot
        // be resolved to a name.
        row("supertype", target(node("PumpType"), "HasSubtype"), "ns=2;i=1002");
        // The standard ids of the modelling rules: i=80 is Optional, and i=11508 below is
        // OptionalPlaceholder.
        row("optional part", target(part("PumpType", "Status"), "HasModellingRule"), "i=80");
        row("its type", typeOf(part("PumpType", "Status")), "PumpStatus");
        row("placeholder", target(node("<Valve>"), "HasModellingRule"), "i=11508");
        row("arguments",
            u"/UANodeSet/*[@ParentNodeId=%1/@NodeId]//Argument/Name/text()"_s.arg(
                part("PumpType", "Start")),
            "Mode Result");
        row("instance", nameOf(target(node("FeedPump"), "HasTypeDefinition")), "PumpType");
        // The filter for "1:" leaves out the parts that come from DeviceType in the other
        // namespace. Status and Valve must be missing here.
        row("its own parts",
            u"/UANodeSet/*[@ParentNodeId=%1/@NodeId]/@BrowseName[starts-with(., '1:')]"_s.arg(
                node("FeedPump")),
            "1:Faults 1:Pressure 1:Start");
        row("its value", part("FeedPump", "Pressure") + "/Value//text()"_L1, "4.25");
        // The range was entered on the type only, so this shows that the instance has received its
        // own copy.
        row("its range",
            u"/UANodeSet/*[@ParentNodeId=%1/@NodeId]//Range//text()"_s.arg(
                part("FeedPump", "Pressure")),
            "0.5 16");
        row("later part", typeOf(part("FeedPump", "Faults")), "PumpFaults");
    }
    void theExportHoldsWhatWasEntered()
    {
        // So that paths need no prefixes.
        static const QRegularExpression namespaces(u" xmlns(:uax)?=\"[^\"]*\"|uax:"_s);
        QString xml = QString::fromUtf8(fileContent(m_folder.filePath(u"plant.xml"_s)));
        // remove() changes xml in place. The file is written anew for each row, so a row does not
        // depend on the one before.
        QVERIFY(writeFile(m_folder.filePath(u"plain.xml"_s), xml.remove(namespaces).toUtf8()));
        QFETCH(const QString, path);
        execute(u"xmllint"_s, { u"--xpath"_s, path, u"plain.xml"_s });
        static const QRegularExpression attributeName(u"\\w+=\"|\""_s);
        // xmllint prints attributes with name and quotes: Name="Off" Value="0" becomes Off 0.
        // simplified() then reduces blanks and line breaks to single blanks, as the expected texts
        // have them.
        QTEST(m_output.remove(attributeName).simplified(), "expected");
    }

    void aProgramUsesTheHeaders()
    {
        QVERIFY(
            writeFile(m_folder.filePath(u"use.cpp"_s), fileContent(u"generator/usepump.txt"_s)));
        // With -Werror a mere warning from the generated headers fails the step as well.
        execute(u"" QUORVANE_CXX ""_s,
                { u"-std=c++20"_s, u"-Wall"_s, u"-Werror"_s, u"use.cpp"_s, u"-o"_s, u"use"_s });
        execute(m_folder.filePath(u"use"_s), {});
    }

private:
    void addArgument(const QModelIndex &group, const QString &name, const QString &dataType)
    {
        // Persistent, because entering the name may change the rows. The cell for the data type is
        // then looked up beside wherever the argument stands.
        const QPersistentModelIndex argument = User::cellBelow(group, u"ArgNr. 0"_s);
        User::enter(m_user->table(), argument, name);
        User::enter(m_user->table(), argument.sibling(argument.row(), DataTypeColumn), dataType);
    }

    /// In the folder of the project. It has to succeed.
    void execute(const QString &program, const QStringList &arguments)
    {
        QProcess process;
        process.setWorkingDirectory(m_folder.path());
        // Errors go into m_output too, so that a failure shows what the program complained about.
        process.setProcessChannelMode(QProcess::MergedChannels);
        process.start(program, arguments);
        // Also fails if the program could not be started. A failed check here leaves only
        // execute(); the caller goes on, but the test counts as failed.
        QVERIFY2(process.waitForFinished(240000), qPrintable(process.errorString()));
        m_output = QString::fromUtf8(process.readAll());
        QVERIFY2(process.exitStatus() == QProcess::NormalExit && process.exitCode() == 0,
                 qPrintable(m_output));
    }

    QTemporaryDir m_temp;
    QTemporaryDir m_folder;
    // Optional, so that it can be made after the environment is set, replaced in
    // saveCloseAndOpen() and destroyed before the models.
    std::optional<Engineer> m_user;
    // What the last execute() printed; each call overwrites it.
    QString m_output;
    bool m_bLost = false;
};

QTEST_MAIN(tst_WholeWay)
#include "tst_wholeway.moc"
