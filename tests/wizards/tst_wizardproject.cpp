/*
 * Drives the project wizard, its template set chooser and the settings wizard of an existing
 * project through their widgets, then checks the pages, the files on disk and the resulting
 * ProjectModel. Before each test, init() fills a fresh temporary folder with a base model, four
 * node sets and two template sets; cleanup() destroys the wizard and unloads the models. Tests
 * reach a page through start() or startAtModels() and move on with goOn(), so the calls have to
 * follow the order of the pages. Settings, loaded models and recorded messages outlive a single
 * test, which is why they are reset here.
 */
#include "core/filepaths.h"
#include "core/namespaceglobals.h"
#include "core/quorvanesettings.h"
#include "dialogs/project/dialogaddexistingmodel.h"
#include "modelfiles/binaryexporter.h"
#include "project/loadedmodels.h"
#include "project/modellocking.h"
#include "project/projectmodel.h"
#include "project/projectreader.h"
#include "project/templates.h"
#include "project/templatesetprojectreader.h"
#include "support/basemodel.h"
#include "support/messages.h"
#include "support/testtemplates.h"
#include "wizards/wizardpageexistingmodels.h"
#include "wizards/wizardpageprojectname.h"
#include "wizards/wizardproject.h"
#include "wizards/wizardtemplateset.h"
#include "wizards/wizarduser.h"
#include "wizards/wizardwidgettemplateset.h"

#include <QAbstractItemModelTester>
#include <QFileDialog>
#include <QRadioButton>
#include <QTemporaryDir>
#include <QTreeView>

using namespace Qt::StringLiterals;
using namespace User;
using Answer = UserMessage::Answer;

/// The pages, with template sets of every kind and a chain of models: d needs c, c b, and b a.
class tst_WizardProject : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        // Replaces the folder of the previous test, which deletes it from disk. It has to come
        // first, because path() dereferences m_folder.
        m_folder.emplace();
        SettingsStore().clear();
        Templates::setLastTemplateFolder(path("sets"));
        UaNodeId::createNamespaces(NamespaceGlobals::OPC_UA);
        BaseModel::create();
        // The base model is built in memory just to be written as base.ua. The models are then
        // unloaded, so that a test starts with none and has to get them from the files.
        QVERIFY(writeFile(path("base.ua"), BinaryExporter::fileContent(0)));
        clearLoadedModels();
        writeNodeSet("a", nullptr);
        writeNodeSet("b", "a");
        writeNodeSet("c", "b");
        writeNodeSet("d", "c");
        // The path counts from the folder of the set: seen from sets/full, ../../base.ua is the
        // base.ua directly in the temporary folder.
        const QByteArray base = "STANDARDMODELS = ../../base.ua [Kind=Big]\n";
        writeSet("full/s", "Full", 1,
                 base
                     + "VARIABLES = [Kind | | | Radio Small Big]\n"
                       "PROJECTVARIABLES = [Debug | | | Bool]\n[ServerName | | | String]\n"
                       "[Mode | | | Radio A B]\n");
        writeSet("plain/s", "Plain", 1, base);
        // m_messages serves all tests, so titles and unused answers of an earlier one would
        // otherwise be taken for those of the next.
        m_messages.titles.clear();
        m_messages.answers.clear();
    }
    void cleanup()
    {
        // The wizard goes before the models it may have loaded. QtTest calls cleanup() after a
        // failed test too, so the next one does not inherit either.
        m_wizard.reset();
        clearLoadedModels();
    }

    void firstPageGuardsFiles()
    {
        QWizard *wizard = start();
        const auto *page = field<WizardPageProjectName>(wizard);
        enter(wizard, "location", path("later"));
        enter(wizard, "projectName", u"My Project: Plant.2 A/B\n"_s);
        QVERIFY(!canGoOn(wizard) && field(page, "missingFolder")->isVisible());
        // The page has already found the folder missing and no input of its own changes now. The
        // focus signal is sent by hand to stand for the user returning from another program, which
        // makes the page look again.
        QVERIFY(QDir(m_folder->path()).mkdir(u"later"_s)); // outside the program
        emit qGuiApp->focusWindowChanged(nullptr);
        QVERIFY(canGoOn(wizard) && !field(page, "missingFolder")->isVisible());
        // The name becomes lower case, and blank, colon, dot and slash each turn into an
        // underscore: the colon and the blank after "Project" give the two in a row. The line
        // break at the end leaves nothing behind.
        QCOMPARE(page->projectFileame(), path("later/my_project__plant_2_a_b.tt2pro"));
        enter(wizard, "fileName", u"a/b"_s);
        QVERIFY(!canGoOn(wizard) && isRed(field(page, "fileName")));
        enter(wizard, "location", m_folder->path());

        QVERIFY(writeFile(path("old.tt2pro"), "kept"));
        // The file name is typed before the project name on purpose: the later change to "New"
        // must not replace a file name that the user chose, or the question about old.tt2pro would
        // not come up.
        enter(wizard, "fileName", u"old.tt2pro"_s);
        enter(wizard, "projectName", u"New"_s);
        goOn(wizard);
        QCOMPARE(m_messages.takeTitles(), QStringList(u"Project already exists"_s));
        QCOMPARE(wizard->currentPage(), page);
        QCOMPARE(fileContent(path("old.tt2pro")), "kept"_ba);
    }

    void chooserPrefersTheNewestUsableSet()
    {
        // Folder names and versions disagree deliberately: t6 holds version 3 and t5 version 5.
        // Choosing t5 below thus proves that the TEMPLATEVERSIONNUMBER counts and not the order of
        // the folders.
        writeSet("kit/t2/s", "Kit", 2);
        writeSet("kit/t5/s", "Kit", 5);
        writeSet("kit/t6/s", "Kit", 3);
        // writeSet() has already written VERSIONNUMBER = 1.0.0, so the line given here is the
        // second one in the file. The disabled buttons expected below rely on the later line
        // winning.
        writeSet("kit/x/future", "Future", 1, "VERSIONNUMBER = 2.0.0\n");
        writeSet("kit/x/past", "Past", 1, "VERSIONNUMBER = 0.9.0\n");
        QVERIFY(QDir(path("sets")).mkdir(u"empty"_s));
        // The link leads back to kit itself, so a search that follows links without a check would
        // not end or would find the sets again.
        QVERIFY(QFile::link(u"."_s, path("sets/kit/circle")));

        WizardWidgetTemplateSet chooser({});
        show(&chooser);
        auto *tree = field<QTreeView>(&chooser);
        // Watches the model until the end of the test and reports a failure as soon as rows or
        // signals break the rules for item models.
        const QAbstractItemModelTester tester(tree->model());
        // The rows are full, kit and plain; the folder without a set gets none.
        QCOMPARE(tree->model()->rowCount(), 3);
        click(&chooser, u"Full"_s); // the only one of its folder stays chosen
        QCOMPARE(chooser.templateSet(), path("sets/full/s.tt2set"));
        QTest::keyClick(tree, Qt::Key_Down);
        // Just one row lies below kit although it has four real subfolders and a link. The five
        // buttons are the three Kit versions, Future and Past, so sets of subfolders are offered
        // at kit as well.
        QCOMPARE(tree->model()->rowCount(tree->currentIndex()), 1);
        QCOMPARE(chooser.findChildren<QRadioButton *>().size(), 5);
        QCOMPARE(chooser.templateSet(), path("sets/kit/t5/s.tt2set"));
        QVERIFY(!button(&chooser, u"Future (Quorvane needs an update)"_s)->isEnabled());
        QVERIFY(!button(&chooser, u"Past (Out of Date)"_s)->isEnabled());
        click(&chooser, u"Kit (Template Version 2)"_s);
        QCOMPARE(chooser.templateSet(), path("sets/kit/t2/s.tt2set"));

        // A project's set is never exchanged unasked, wherever it lies.
        writeSet("../own", "Own", 1);
        // t6 is older than t5 and would lose against it in a free choice, but as the set of a
        // project it stays.
        for (const char *file : { "sets/kit/t6/s.tt2set", "own.tt2set" }) {
            WizardWidgetTemplateSet preselected(path(file));
            show(&preselected);
            QCOMPARE(preselected.templateSet(), path(file));
        }
    }

    void programsSetsStandInForAFolderWithoutAny()
    {
        const QString installed = Templates::defaultTemplatesFolder();
        QVERIFY(QFile::link(path("sets"), installed));
        // QFile::link() fails if the name is taken, so a link left behind would break the next
        // run. The guard also removes it when a QVERIFY returns early.
        const auto remove = qScopeGuard([&installed] { QFile::remove(installed); });
        QVERIFY(QDir(m_folder->path()).mkpath(u"none"_s));
        QVERIFY(QDir(m_folder->path()).mkpath(u"unsigned/set"_s));
        // Written with plain writeFile() and not through m_templates.write(), so the chooser finds
        // a set here but does not accept it.
        QVERIFY(writeFile(path("unsigned/set/s.tt2set"), "NAME = Unsigned\n"));
        for (const char *folder : { "none", "unsigned" }) {
            WizardWidgetTemplateSet chooser({});
            show(&chooser);
            QVERIFY(chooser.isComplete());
            browse(button(&chooser, u"Browse for other template directory"_s), path(folder));
            QVERIFY(!chooser.isComplete());
            // The folder without any set is not remembered, the one with an unusable set is. The
            // comparison with a QByteArray compares the text, not the pointers.
            QCOMPARE(Templates::lastTemplateFolder() == path(folder), folder != "none"_ba);
        }
        // The remembered folder is now "unsigned", which offers nothing usable, so the sets linked
        // as the installed ones must have stepped in.
        QVERIFY(WizardWidgetTemplateSet({}).isComplete());

        // With usable sets below it, the remembered folder is used again in place of the installed
        // one.
        QVERIFY(QFile::link(path("sets"), path("unsigned/signed")));
        QVERIFY(WizardWidgetTemplateSet({}).templateSet().startsWith(path("unsigned")));
        const WizardWidgetTemplateSet ofAProject(path("unsigned/set/s.tt2set"));
        QCOMPARE(ofAProject.templateSet(), QString()); // another one would take its variables away
    }

    void variablesGoToTheProjectAndComeBack()
    {
        // nameProject() leaves the wizard at the template set. The following steps lead to the
        // project variables, the existing models and the new model, and the last one finishes.
        QWizard *wizard = start();
        nameProject(wizard, u"Plant One"_s, m_folder->path());
        goOn(wizard);
        click(wizard, u"B"_s);
        goOn(wizard);
        goOn(wizard);
        choose(field<QComboBox>(wizard->currentPage(), "Kind"), u"Big"_s);
        goOn(wizard);
        const std::unique_ptr<ProjectModel> project = m_wizard->projectModel();
        // The values come sorted by variable name, not in the order of the set: Debug, Mode,
        // ServerName. ServerName was never typed; it is proposed from the project name, with the
        // blank replaced.
        QCOMPARE(project->projectVariables().values(),
                 (QStringList{ u"false"_s, u"B"_s, u"Plant_One"_s }));
        QCOMPARE(project->variables().size(), 1);

        // The template set does not define this variable. It is added to see that the settings
        // wizard leaves alone what it cannot show.
        project->modelOfNamespace(1)->addVariable(u"OfANewerSet"_s, u"Kept"_s);
        WizardTemplateSet settings(project.get(), {});
        QVERIFY(BinaryExporter().saveFile(path("plant_one.ua"), UaNodeId::namespaceUri(1)));
        show(&settings);
        goOn(&settings);
        // Debug is the one input changed here, so B and Plant_One in the result must have been
        // read back from the project.
        click(&settings, u"Debug"_s);
        goOn(&settings);
        goOn(&settings);
        settings.setVariables();
        QCOMPARE(project->projectVariables().values(),
                 (QStringList{ u"true"_s, u"B"_s, u"Plant_One"_s }));
        QCOMPARE(project->modelVariable(u"Kind"_s, 1), u"Big"_s);
        QCOMPARE(project->modelVariable(u"OfANewerSet"_s, 1), u"Kept"_s);
    }

    void asksBeforeTheNewModelReplacesAFile()
    {
        QWizard *wizard = startAtModels({});
        goOn(wizard);
        choose(field<QComboBox>(wizard->currentPage(), "Kind"), u"Big"_s);
        // Written when the page is already open, so the file is met at the last step. It belongs
        // to no chosen model, hence a question and not a blocked page as in
        // modelsComeAfterWhatTheyNeed().
        QVERIFY(writeFile(path("p.ua"), "kept"));
        goOn(wizard); // No is the harmless answer
        QCOMPARE(m_messages.takeTitles(), QStringList(u"Model already exists"_s));
        QVERIFY(wizard->isVisible());
        m_messages.answers = { Answer::Yes };
        goOn(wizard);
        QVERIFY(!wizard->isVisible());
    }

    void anotherSetDropsTheVariablesOfTheFirst()
    {
        QWizard *wizard = start();
        nameProject(wizard, u"p"_s, m_folder->path());
        goOn(wizard);
        // Goes back from the project variables to the template set, where the key moves the choice
        // from full to plain. Plain has no project variables, so their page is skipped and what
        // the first set asked for must not reach the project.
        wizard->back();
        QTest::keyClick(field<QTreeView>(wizard), Qt::Key_Down);
        goOn(wizard);
        QCOMPARE(wizard->currentId(), WizardProject::ExistingModelsPage);
        goOn(wizard);
        goOn(wizard);
        QVERIFY(m_wizard->projectModel()->projectVariables().isEmpty());
    }

    void baseModelIsAlwaysThereAndComplete_data()
    {
        QTest::addColumn<QByteArray>("standardModels");
        QTest::addColumn<QStringList>("rows");
        // The set asks for Prefix but gives the base model no value for it. That must neither hide
        // the model nor block the page.
        QTest::newRow("without a value") << "STANDARDMODELS = ../../base.ua\n"_ba
                                         << QStringList{ u"base.ua"_s, u"Opc.Ua.NodeSet2.ua"_s };
        QTest::newRow("not named") << QByteArray() << QStringList{ u"Opc.Ua.NodeSet2.ua"_s };
    }
    void baseModelIsAlwaysThereAndComplete()
    {
        QFETCH(const QByteArray, standardModels);
        QDir installed(FilePaths::installedModels());
        QVERIFY(installed.mkpath(u"."_s));
        const auto remove = qScopeGuard([&installed] { installed.removeRecursively(); });
        QVERIFY(QFile::copy(path("base.ua"), installed.filePath(u"Opc.Ua.NodeSet2.ua"_s)));
        // The .xml beside the .ua is really node set a. One row for the pair and a base model with
        // BaseObjectType show that the .ua is the one used.
        QVERIFY(QFile::copy(path("a.xml"), installed.filePath(u"Opc.Ua.NodeSet2.xml"_s)));
        writeSet("full/s", "Full", 1, "VARIABLES = [Prefix | | | String]\n" + standardModels);

        ProjectModel open;
        open.useTemplateSet(
            *TemplateSetProjectReader().readTemplateSetProject(path("sets/full/s.tt2set")));
        DialogAddExistingModel dialog(&open, m_folder->path());
        show(&dialog);
        browse(field<QAbstractButton>(&dialog, "browse"), path("base.ua"));
        QVERIFY(okButton(&dialog)->isEnabled());

        const QWizard *wizard = start();
        nameProject(wizard, u"p"_s, m_folder->path());
        goOn(wizard);
        QStringList names;
        for (const WizardWidgetModel *row : modelRows(wizard))
            names.append(row->displayName());
        QTEST(names, "rows");
        const WizardWidgetModel *base = modelRows(wizard).constFirst();
        // The base model is ticked and cannot be unticked, since the other models build on it.
        QVERIFY(base->isChosen() && !base->isEnabled());
        goOn(wizard);
        enter(wizard, "Prefix", u"Own"_s);
        goOn(wizard);
        const std::unique_ptr<ProjectModel> project = m_wizard->projectModel();
        // Base model and new model. In the first data row two files offer the base model, yet it
        // must not be counted twice.
        QCOMPARE(project->models().size(), 2);
        QVERIFY(ZuVideNode::findNode(BaseNodeId::BaseObjectType));
        QVERIFY(!ModelLocking::createInstace()->canEditModel(0));
    }

    void textsThatTheSetLeavesEmptyCanBeTyped()
    {
        // Builds a library as namespace 1 on top of the base model, exports just that namespace
        // and unloads everything, so that the wizard knows it from lib.ua alone.
        BaseModel::create({ NamespaceGlobals::OPC_UA, u"urn:lib"_s });
        BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 1, 1 }, u"LibType"_s);
        QVERIFY(writeFile(path("lib.ua"), BinaryExporter::fileContent(1)));
        clearLoadedModels();
        writeSet("full/s", "Full", 1,
                 "VARIABLES = [Prefix | | | String]\n[Given | | | String]\n"
                 "STANDARDMODELS = ../../base.ua []\n../../lib.ua [Prefix= | Given=Fixed]\n");
        QWizard *wizard = start();
        nameProject(wizard, u"p"_s, m_folder->path());
        goOn(wizard);
        tick(modelRow(wizard, "lib.ua"));
        // "Prefix=" leaves the text to the user and blocks the page until it is filled;
        // "Given=Fixed" is settled by the set and therefore disabled.
        QVERIFY(!canGoOn(wizard) && !field(modelRow(wizard, "lib.ua"), "Given")->isEnabled());
        type(field(modelRow(wizard, "lib.ua"), "Prefix"), u"Typed"_s);
        goOn(wizard);
        enter(wizard, "Prefix", u"New"_s);
        enter(wizard, "Given", u"Own"_s);
        goOn(wizard);
        QVERIFY(m_wizard->projectModel()->save());
        // The namespaces are 0 for the base model, 1 for lib.ua and 2 for the new model, whose
        // file must exist before the project can be read again.
        QVERIFY(BinaryExporter().saveFile(path("p.ua"), UaNodeId::namespaceUri(2)));
        clearLoadedModels();

        const std::unique_ptr<ProjectModel> project
            = ProjectReader().readProjectFile(path("p.tt2pro"));
        QCOMPARE(project->modelVariable(u"Prefix"_s, 1), u"Typed"_s);
        WizardTemplateSet settings(project.get(), {});
        show(&settings);
        goOn(&settings);
        QCOMPARE(field<QLineEdit>(modelRow(&settings, "lib.ua"), "Prefix")->text(), u"Typed"_s);
        QVERIFY(canGoOn(&settings));
    }

    void modelsComeAfterWhatTheyNeed()
    {
        // The files are remembered out of order. Ticking d alone must pull in c, b and a, and the
        // result must list each model after the one it needs.
        QWizard *wizard = startAtModels({ "d.xml", "a.xml", "b.xml", "c.xml" });
        tick(modelRow(wizard, "d.xml"));
        QStringList order;
        for (const auto *row : field<WizardPageExistingModels>(wizard)->chosenModelWidgets())
            order.append(row->displayName());
        QCOMPARE(order.join(u' '), u"base.ua a.xml b.xml c.xml d.xml"_s);

        goOn(wizard);
        // Taken are base.ua, even when typed without its ending, and c.ua, the name that the
        // chosen c.xml gets when converted. The last name points into a folder that does not
        // exist.
        for (const QString &taken : { u"base"_s, u"c.ua"_s, u"no/folder"_s }) {
            enter(wizard, "fileName", taken);
            QVERIFY2(!canGoOn(wizard), qPrintable(taken));
        }
        enter(wizard, "fileName", u"free"_s);
        QVERIFY(canGoOn(wizard));
        enter(wizard, "namespaceUri", u"urn:b"_s);
        QVERIFY(!canGoOn(wizard));
        // The namespace of b is still entered at this point; without a new model the invalid input
        // no longer matters.
        click(wizard, u"No new model"_s);
        goOn(wizard);
        QCOMPARE(m_wizard->projectModel()->models().constLast()->fileName(), path("d.ua"));
        // One message for each of a, b, c and d, as all four are converted from XML.
        QCOMPARE(m_messages.titles.count("Format conversion"_L1), 4);

        // The wizard is destroyed before the settings are read, so that what it stores on closing
        // is included. value(0) gives an empty string for an empty list, which fails the
        // comparison instead of crashing.
        m_wizard.reset();
        QCOMPARE(WizardSettings::read().userModels.value(0), path("d.ua"));
    }

    void tellsOfDoubleAndMissingNamespaces()
    {
        QVERIFY(QFile::copy(path("b.xml"), path("copy.xml")));
        // Node set a lies in the folder but is not offered, so b cannot get the model it needs.
        // This is reported without blocking the page, whereas two models with the namespace urn:b
        // do block it.
        QWizard *wizard = startAtModels({ "b.xml", "copy.xml" });
        tick(modelRow(wizard, "b.xml"));
        QCOMPARE(m_messages.texts.constLast(), u"The NamespaceUri urn:a could not be selected"_s);
        QVERIFY(canGoOn(wizard));
        tick(modelRow(wizard, "copy.xml"));
        QVERIFY(m_messages.texts.contains("Two models with the same NamespaceUri are chosen."_L1));
        QVERIFY(!canGoOn(wizard));
    }

    void remembersTheUsersModels()
    {
        QWizard *wizard = startAtModels({ "gone.ua", "b.xml", "c.xml", "d.xml" }, 2);
        // The base model and two others, as the maximum is 2. The missing gone.ua does not use up
        // one of these places.
        QCOMPARE(modelRows(wizard).size(), 3);
        // Has to exist before the click, because the click does not return until the file dialog
        // is closed.
        const NextDialog<QFileDialog> user([this](QDialog *dialog) {
            field<QLineEdit>(dialog, "fileNameEdit")->setText(path("a.xml"));
            dialog->accept();
        });
        click(wizard, u"Find another model"_s);
        QVERIFY(modelRow(wizard, "a.xml")->isChosen());

        QWidget *row = modelRow(wizard, "c.xml");
        // The menu runs its own event loop inside sendEvent(), so the keys are queued beforehand
        // and arrive once it is open. Down and Return trigger its first entry, which removes the
        // row.
        QTimer::singleShot(0, [] {
            QTest::keyClick(QApplication::activePopupWidget(), Qt::Key_Down);
            QTest::keyClick(QApplication::activePopupWidget(), Qt::Key_Return);
        });
        const QPoint place = row->rect().center();
        QContextMenuEvent rightClick(QContextMenuEvent::Mouse, place, row->mapToGlobal(place));
        QApplication::sendEvent(row, &rightClick);
        m_wizard.reset();
        // The model found last comes first, c is gone through the menu and gone.ua was dropped. d
        // is kept although the maximum left no row for it, and the paths name the converted files.
        QCOMPARE(WizardSettings::read().userModels,
                 (QStringList{ path("a.ua"), path("b.ua"), path("d.ua") }));
    }

    void failedLoadingLeavesNothing()
    {
        QWizard *wizard = startAtModels({ "a.xml" });
        tick(modelRow(wizard, "a.xml"));
        goOn(wizard);
        goOn(wizard);
        // The file is spoilt after the pages have accepted it, so the error first shows while
        // projectModel() loads the models. Model, wait cursor and namespaces must all be undone
        // then.
        QVERIFY(writeFile(path("a.xml"), "broken"));
        QVERIFY(!m_wizard->projectModel());
        QVERIFY(!ProjectModel::current() && !QGuiApplication::overrideCursor());
        QCOMPARE(UaNodeId::namespaceNumber(), 0);
    }

private:
    QString path(const QByteArray &name) const
    {
        return m_folder->filePath(QString::fromLatin1(name));
    }
    QWizard *start()
    {
        // emplace() destroys an earlier wizard, so a pointer from a previous call is invalid
        // afterwards.
        m_wizard.emplace([] { return true; });
        show(&*m_wizard);
        return &*m_wizard;
    }
    QWizard *startAtModels(const QByteArrayList &remembered, int maximum = 0)
    {
        WizardSettings settings;
        for (const QByteArray &name : remembered)
            settings.userModels.append(path(name));
        // The settings must be stored before start() creates the wizard. A maximum of 0 does not
        // mean no models: tests that leave it at 0 still get their rows.
        settings.write();
        SettingsStore().setValue("Wizard/MaxAdditionalModels"_L1, maximum);
        QWizard *wizard = start();
        nameProject(wizard, u"p"_s, m_folder->path());
        goOn(wizard);
        goOn(wizard);
        return wizard;
    }
    void writeSet(const QByteArray &file, const QByteArray &name, int version,
                  const QByteArray &more = {})
    {
        // The name is relative to sets and lacks the ending. Text in "more" follows the standard
        // lines, so a key repeated there comes second.
        const QString fileName = path("sets/" + file + ".tt2set");
        QVERIFY(QDir().mkpath(QFileInfo(fileName).path()));
        QVERIFY(m_templates.write(fileName,
                                  "NAME = " + name + "\nVERSIONNUMBER = 1.0.0\n"
                                      + "TEMPLATEVERSIONNUMBER = " + QByteArray::number(version)
                                      + '\n' + more));
    }
    /// With one type, below that of the other model.
    void writeNodeSet(const QByteArray &name, const QByteArray &needed)
    {
        // For b, which needs a, namespace 1 is urn:b and namespace 2 is urn:a, and bType refers to
        // aType as ns=2;i=1. For a the second Uri is left out and the supertype is i=58, the
        // BaseObjectType. The capital placeholders do not touch words such as BrowseName, since
        // replace() respects case.
        QByteArray text = "<UANodeSet xmlns='http://opcfoundation.org/UA/2011/03/UANodeSet.xsd'>"
                          "<NamespaceUris><Uri>urn:NAME</Uri>NEEDED</NamespaceUris>"
                          "<UAObjectType NodeId='ns=1;i=1' BrowseName='1:NAMEType'>"
                          "<DisplayName>NAMEType</DisplayName><References>"
                          "<Reference ReferenceType='i=45' IsForward='false'>SUPERTYPE</Reference>"
                          "</References></UAObjectType></UANodeSet>";
        text.replace("NAME", name);
        text.replace("NEEDED", needed.isEmpty() ? ""_ba : "<Uri>urn:" + needed + "</Uri>");
        text.replace("SUPERTYPE", needed.isEmpty() ? "i=58" : "ns=2;i=1");
        QVERIFY(writeFile(path(name + ".xml"), text));
    }

    TestTemplates m_templates;
    Messages m_messages;
    std::optional<QTemporaryDir> m_folder;
    // Declared after the folder and the messages, so it is destroyed before them.
    std::optional<WizardProject> m_wizard;
};

QTEST_MAIN(tst_WizardProject)
#include "tst_wizardproject.moc"
