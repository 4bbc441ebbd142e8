/*
 * Drives the dialogs for settings, role names, NodeIds, documentation and export in a real
 * application window, and checks what then stands in the settings store, the project file, the
 * generated code and the output. Qt Test calls init() and cleanup() around the test functions and
 * their data rows, so these begin with a new ExampleWindow. The tests mostly go through confirm(),
 * which takes a command and, where fields are to be filled in, a function that receives the open
 * dialog. Settings are read back through a new SettingsStore, and saved models through reopen().
 */
#include "core/availablefeatures.h"
#include "nodes/nodesofmodel.h"
#include "nodes/usermanagerment.h"
#include "nodes/zuvidenode.h"
#include "support/examplewindow.h"
#include "widgets/duzatoolbox.h"

#include <QScrollArea>
#include <QTableWidget>

using namespace Qt::StringLiterals;

/// Changes the settings, the names of roles and the documentation of the greenhouse example, and
/// exports several models.
class tst_SettingsCommands : public QObject
{
    Q_OBJECT

private slots:
    // Gives QHash the same order in every run, so that results which depend on that order can be
    // repeated.
    void initTestCase() { QHashSeed::setDeterministicGlobalSeed(); }
    void init() { m_pApp = std::make_unique<ExampleWindow>(); }
    void cleanup() { m_pApp.reset(); }

    void writesTheDefaults()
    {
        // Confirmed without an edit, the dialog has to write the values it shows, and these are
        // the defaults.
        QVERIFY(m_pApp->confirm(Command::EditSettings));
        const QMap<QString, QVariant> expected{
            { u"AutomaticUpdate/CheckForUpdates"_s, true },
            { u"AutomaticUpdate/UpdateInterval"_s, 7 },
            { u"Codegeneration/GenerateDate"_s, true },
            { u"Codegeneration/OverwriteFiles"_s, 3 },
            { u"Codegeneration/OverwriteImplementationFiles"_s, false },
            { u"Author/AuthorName"_s, u""_s },
            { u"Author/AuthorEMail"_s, u""_s },
            { u"NodeDocument/NodeIdEditable"_s, false },
            { u"NodeAccessInfo/Enabled"_s, false },
            { u"NodeAccessInfo/Mode"_s, 0 },
            { u"NodeAccessInfo/AddDefaultRoles"_s, true },
            { u"SimpleExtensionsView/Enabled"_s, false },
            { u"Documentation/Enabled"_s, false },
            { u"Documentation/Markdown"_s, true },
            { u"Documentation/DisableCodegeneration"_s, false },
            { u"MultipleNamespaces/ImportEnabled"_s, false },
            { u"MultipleNamespaces/ExportEnabled"_s, false },
        };
        // The values are compared as text, because a settings file may give back "true" where a
        // bool was stored. contains() is asked as well: a missing key reads as empty text and
        // would pass for the empty author name.
        const SettingsStore settings;
        for (const auto &[key, value] : expected.asKeyValueRange())
            QVERIFY2(settings.contains(key) && settings.value(key).toString() == value.toString(),
                     qPrintable(key));
        // No page was opened here, hence three times false. In cancelStoresNothing() all three
        // pages are open and the same list holds true.
        QCOMPARE(settings.value("EditSettings/ActiveTabs").toList(), QVariantList(3, false));
    }

    void tellsWhenSettingsCannotBeSaved()
    {
        const QString file = SettingsStore().fileName();
        // A directory in the place of the settings file makes writing fail. The file has to be
        // there beforehand, or remove() fails and the test ends here.
        QVERIFY(QFile::remove(file) && QDir().mkdir(file));
        QVERIFY(m_pApp->confirm(Command::EditSettings));
        // The directory goes before the output is checked, as a failed check leaves the function
        // at once and the directory would stay behind. rmdir() removes only an empty directory, so
        // this also shows that nothing was written into it.
        QVERIFY(QDir().rmdir(file));
        QVERIFY(m_pApp->output().contains("could not be saved in "_L1 + file));
        QVERIFY(!m_pApp->output().contains("Settings saved."_L1));
    }

    void settingsReachTheGenerator()
    {
        generate();
        // Storing the defaults must not alter the generated code, so the second run finds all four
        // files unchanged.
        QVERIFY(m_pApp->confirm(Command::EditSettings));
        generate();
        QVERIFY(m_pApp->output().contains("0 files written, 4 unchanged"_L1));

        QVERIFY(editSettings([](QDialog *dialog) {
            User::type(dialog, "Author/AuthorName", u"Plant Team"_s);
            // The date is generated by default, so this click switches it off.
            User::click(dialog, u"Generate Date"_s);
            User::choose(User::field<QComboBox>(dialog, "overwriteFiles"),
                         u"Overwrite all including implementation files"_s);
        }));
        QVERIFY(m_pApp->confirm(Command::EditSettings)); // it shows what is stored
        // The one choice in the combo box is kept under two keys: the number 1 for overwriting,
        // and a flag for the implementation files.
        QCOMPARE(SettingsStore().value("Codegeneration/OverwriteFiles").toInt(), 1);
        QVERIFY(SettingsStore().value("Codegeneration/OverwriteImplementationFiles").toBool());
        // The empty handler is there only to tell through came() whether a dialog opened. With the
        // choice to overwrite everything, generating must not ask.
        const User::NextDialog<> question([](QDialog *) {});
        generate();
        QVERIFY(!question.came());
        QCOMPARE(m_pApp->content("generated/Greenhouse.h").split('\n').at(1), "// Plant Team");
    }

    void cancelStoresNothing()
    {
        // The handler has to exist before the action is triggered, since the dialog is dealt with
        // while trigger() runs. It presses no OK, so the dialog ends without being accepted.
        const User::NextDialog<> next([](QDialog *dialog) {
            openPages(dialog);
            // The mode can be chosen only while the feature is enabled, and it follows the click
            // at once, before anything is stored.
            QVERIFY(!User::field(dialog, "NodeAccessInfo/Mode")->isEnabled());
            User::click(dialog, u"NodeAccessInfo enabled"_s);
            QVERIFY(User::field(dialog, "NodeAccessInfo/Mode")->isEnabled());
        });
        m_pApp->action(Command::EditSettings)->trigger();
        QCOMPARE(m_pApp->messages.takeTitles(), QStringList(u"NodeAccessInfo"_s));
        QVERIFY(!AvailableFeatures::isNodeAccessInfoEnabled());
        // Which pages were open is remembered even after a cancel. The settings themselves are
        // not.
        QCOMPARE(SettingsStore().value("EditSettings/ActiveTabs").toList(), QVariantList(3, true));
    }

    void arrowsOfThePagesStayInSight()
    {
        const QFont usual = QApplication::font();
        QFont large = usual;
        large.setPointSize(15);
        // The font belongs to the whole application, so it is put back below before the last
        // check, which might leave the function.
        QApplication::setFont(large);
        const User::NextDialog<> next([](QDialog *dialog) {
            openPages(dialog);
            QCoreApplication::processEvents();
            const auto *area = User::field<QScrollArea>(dialog);
            // A content wider than the viewport would have to be scrolled sideways, and its right
            // edge would be out of sight. A failure here leaves only the handler, so the font is
            // still restored.
            QVERIFY(area->widget()->width() <= area->viewport()->width());
        });
        m_pApp->action(Command::EditSettings)->trigger();
        QApplication::setFont(usual);
        QVERIFY(next.came());
    }

    void changesOfTheProjectWaitToBeSaved_data()
    {
        QTest::addColumn<Command>("command");
        QTest::addColumn<QByteArray>("line");
        // The list of roles goes on in a new line after a backslash. The test types " Gardener "
        // with blanks around it; exactly four blanks are expected before the name, so a leading
        // blank that was kept would make five and fail.
        QTest::newRow("role") << Command::EditNodeAccessInfoNames << "Observer \\\n    Gardener"_ba;
        QTest::newRow("NodeIds") << Command::SelectNodeIds << "4711"_ba;
        QTest::newRow("extension namespace") << Command::EditSettings << "urn:extensions"_ba;
    }
    void changesOfTheProjectWaitToBeSaved()
    {
        QFETCH(const Command, command);
        QFETCH(const QByteArray, line);
        // Saving first gives a project without changes. Confirming the dialog unedited must then
        // leave Save All disabled, so that the later change alone can enable it.
        m_pApp->action(Command::SaveAll)->trigger();
        QVERIFY(m_pApp->confirm(command));
        QVERIFY(!m_pApp->action(Command::SaveAll)->isEnabled());

        QVERIFY(m_pApp->confirm(command, [command](QDialog *dialog) {
            if (command == Command::EditNodeAccessInfoNames) {
                typeCell(dialog, 5, 0, u" Gardener "_s);
            } else if (command == Command::SelectNodeIds) {
                // A number of -1 is refused: OK leaves the dialog open, and the next input
                // corrects it to 4711.
                User::type(dialog, "Methods", u"-1"_s);
                User::click(User::okButton(dialog));
                QVERIFY(dialog->isVisible());
                User::type(dialog, "Methods", u"4711"_s);
            } else {
                openPages(dialog);
                User::click(dialog, u"User defined extensions enabled"_s);
                User::type(dialog, "extensionNamespace", u"urn:extensions"_s);
            }
        }));
        QVERIFY(m_pApp->action(Command::SaveAll)->isEnabled());
        // This takes the way of closing with unsaved changes: a question titled "Save Changes"
        // comes, and the project file then has to contain the new line.
        QVERIFY(m_pApp->window()->lifeCycle()->checkAndSaveModels());
        QCOMPARE(m_pApp->messages.titles.last(), u"Save Changes"_s);
        QVERIFY(m_pApp->content("greenhouse.tt2pro").contains(line));
    }

    // A right refers to the row of a role and not to its name. NorthHouse gives a right to
    // Operator, then row 3 is renamed to Observer and row 4 to Operator. After saving and
    // reopening, the right has to read Observer.
    void rightsStayWithTheirRows()
    {
        NodeAccessInfo rights;
        rights.setGroup(
            { Permissions::Readable, UserManagerment::createGroupInstace()->user(u"Operator"_s) });
        northHouse()->setNodeAccessInfo(rights);
        QVERIFY(m_pApp->confirm(Command::EditNodeAccessInfoNames, [](QDialog *dialog) {
            typeCell(dialog, 3, 0, u"Observer"_s);
            // With only the first of the two names changed, OK is refused with "Invalid Name" and
            // the dialog stays open for the second.
            User::click(User::okButton(dialog));
            QVERIFY(dialog->isVisible());
            typeCell(dialog, 4, 0, u"Operator"_s);
        }));
        QCOMPARE(m_pApp->messages.takeTitles(), QStringList(u"Invalid Name"_s));
        // The asterisk marks a model with unsaved changes. It has to be there, as the right set
        // above is part of the model.
        QCOMPARE(m_pApp->modelRows().last(), u"greenhouse.ua*"_s);
        m_pApp->action(Command::SaveAll)->trigger();
        m_pApp->reopen();
        QCOMPARE(UserManagerment::createGroupInstace()->user(
                     northHouse()->nodeAccessInfo().group().user()),
                 u"Observer"_s);
    }

    void importsDocumentation()
    {
        QVERIFY(!m_pApp->action(Command::ImportDocumentation)->isVisible());
        QVERIFY(
            editSettings([](QDialog *dialog) { User::click(dialog, u"Documentation enabled"_s); }));
        QVERIFY(m_pApp->action(Command::ImportDocumentation)->isVisible());
        // Serves both imports, the failing and the succeeding one. A directory alone does not
        // enable OK; a file name is needed too. The table row maps the C++ namespace G to the
        // model namespace 1, which the project file later shows as [G:1].
        const auto fill = [this](QDialog *dialog) {
            User::type(dialog, "location", m_pApp->path());
            QVERIFY(!User::okButton(dialog)->isEnabled());
            User::type(dialog, "fileName", u"vent.dox"_s);
            typeCell(dialog, 0, 0, u"G"_s);
            User::choose(qobject_cast<QComboBox *>(editCell(dialog, 0, 1)), u"1"_s);
        };

        // This comment block names no class, so there is nothing to attach it to. The import fails
        // and must leave no entry in the project.
        QVERIFY(writeFile(m_pApp->path("vent.dox"), "/**\n\\brief Of nothing.\n*/\n"));
        QVERIFY(m_pApp->confirm(Command::ImportDocumentation, fill));
        QCOMPARE(m_pApp->messages.takeTitles(), QStringList(u"Import failed"_s));
        QVERIFY(ProjectModel::current()->documentations().isEmpty());

        QVERIFY(writeFile(m_pApp->path("vent.dox"),
                          "/**\n\\class G::VentType\n\\brief Lets warm air out.\n*/\n"));
        QVERIFY(m_pApp->confirm(Command::ImportDocumentation, fill));
        QVERIFY(m_pApp->content("greenhouse.tt2pro").contains("DOCUMENTATIONS = vent.dox [G:1]"));
        generate();
        QVERIFY(m_pApp->content("generated/Greenhouse.h").contains("Lets warm air out."));
    }

    void exportsAndAddsTwoModelsInOneFile()
    {
        QVERIFY(m_pApp->addDiAndAutoId());
        // Returns what confirm() returns, which is false when the export is refused or fails. The
        // dialog enables OK only after there is some input.
        const auto exportTo = [this](const QString &name) {
            return m_pApp->confirm(Command::ExportModels, [&](QDialog *dialog) {
                QVERIFY(!User::okButton(dialog)->isEnabled());
                User::click(dialog, UaNodeId::namespaceUri(2));
                User::click(dialog, UaNodeId::namespaceUri(3));
                User::type(dialog, "fileName", name);
                User::type(dialog, "location", m_pApp->path());
            });
        };
        QVERIFY(!exportTo(u"greenhouse"_s)); // written by hand
        QVERIFY(!exportTo(u"no/where"_s));
        QCOMPARE(m_pApp->messages.takeTitles(),
                 (QStringList{ u"Export XML"_s, u"Export failed"_s }));
        QVERIFY(exportTo(u"both"_s));
        // The 752 nodes are the 447 and 305 nodes that the two models hold at the end, after they
        // have been read back from this file.
        QVERIFY(m_pApp->output().contains("Exported 752 nodes"_L1));
        const QByteArray both = m_pApp->content("both.xml");

        // The export was read into memory before, as the second example starts with its own files.
        // cleanup() comes first because init() alone would build the new window while the old one
        // still exists.
        cleanup();
        init();
        QVERIFY(writeFile(m_pApp->path("both.xml"), both));
        // One file with two namespaces is refused until the setting below allows it.
        QVERIFY(!m_pApp->addModel("both.xml"));
        QCOMPARE(m_pApp->messages.takeTitles(), QStringList(u"Invalid Input"_s));
        QVERIFY(editSettings([](QDialog *dialog) {
            User::click(dialog, u"Support multiple namespaces in one XML file"_s);
        }));
        // The two existing files are treated differently. both.ua bears the name of the added file
        // and stops the whole import, whereas autoid.ua only makes the second model take the free
        // name autoid-2.ua.
        for (const char *name : { "both.ua", "autoid.ua" })
            QVERIFY(writeFile(m_pApp->path(name), "edited"));
        QVERIFY(!m_pApp->addModel("both.xml")); // both.ua is not to be replaced
        // The refused import must leave no trace: there are still two namespaces, and
        // greenhouse.ua is the last model.
        QCOMPARE(UaNodeId::namespaceNumber(), 2);
        QCOMPARE(m_pApp->modelRows().last(), u"greenhouse.ua"_s);

        QVERIFY(QFile::remove(m_pApp->path("both.ua")));
        QVERIFY(m_pApp->addModel("both.xml"));
        m_pApp->reopen();
        QCOMPARE(m_pApp->modelRows().sliced(2), (QStringList{ u"both.ua"_s, u"autoid-2.ua"_s }));
        QCOMPARE(nodesOfModel(2).size(), 447);
        QCOMPARE(nodesOfModel(3).size(), 305);
    }

    void exportsPagesAndStartsDoxygen()
    {
        QVERIFY(m_pApp->addDiAndAutoId());
        QVERIFY(QDir().mkdir(m_pApp->path("doc")));
        const QString script = m_pApp->path("doxygen");
        // The path is set while no file is there, so the first export writes its pages but cannot
        // start Doxygen.
        SettingsStore().setValue("HtmlDocumentation/DoxygenExe", script);
        m_pApp->selectModel(2);
        QVERIFY(m_pApp->confirm(Command::ExportHtml, [this](QDialog *dialog) {
            User::type(dialog, "location", m_pApp->path());
            User::type(dialog, "doxyfile", m_pApp->path("doc/Doxyfile"));
            typeCell(dialog, 0, 1, u"Base"_s);
        }));
        QVERIFY(QFile::exists(m_pApp->path("doc4_uainformationmodels.dox")));
        QCOMPARE(
            QDir(m_pApp->path("doc4_uainformationmodels/base_model")).entryList(QDir::Files).size(),
            6);
        QVERIFY(m_pApp->output().contains(u"Doxygen could not be started: "_s + script));

        QVERIFY(writeFile(script, "#!/bin/sh\necho \"$@\" >> runs\n"));
        QVERIFY(QFile::setPermissions(script, QFile::ReadOwner | QFile::ExeOwner));
        // A failed export must not start Doxygen. Since the script appends, a start here would
        // leave a second line in runs and the last comparison would fail.
        m_pApp->confirm(Command::ExportHtml,
                        [](QDialog *dialog) { User::type(dialog, "location", u"/no/where"_s); });
        QCOMPARE(m_pApp->messages.takeTitles(), QStringList(u"Export failed"_s));
        QVERIFY(m_pApp->confirm(Command::ExportHtml, [this](QDialog *dialog) {
            // The name typed for the first export is offered again. The Doxyfile is not typed
            // again either, yet the script has to receive it.
            QCOMPARE(User::field<QTableWidget>(dialog)->item(0, 1)->text(), u"Base"_s);
            User::type(dialog, "location", m_pApp->path());
        }));
        // The script runs as a process of its own, so its file is waited for.
        QTRY_COMPARE(m_pApp->content("doc/runs"), m_pApp->path("doc/Doxyfile").toUtf8() + '\n');
    }

private:
    // Looks the node up at each call and keeps no pointer, so that after reopen() the node of the
    // newly loaded model is read.
    static ZuVideNode *northHouse() { return ZuVideNode::findNode({ 5005, 1 }); }
    static void openPages(QDialog *dialog)
    {
        // Events are processed so that the opened pages are laid out before a test uses their
        // fields.
        User::field<DuzaToolBox>(dialog)->setVisiblePageTypes({ 0, 1, 2 });
        QCoreApplication::processEvents();
    }
    bool editSettings(const std::function<void(QDialog *)> &edit) const
    {
        return m_pApp->confirm(Command::EditSettings, [&](QDialog *dialog) {
            openPages(dialog);
            edit(dialog);
        });
    }
    void generate() const { m_pApp->action(Command::Compile)->trigger(); }

    static QWidget *editCell(QDialog *dialog, int row, int column)
    {
        // F2 opens the editor of the current cell, so the cell has to be made current first. The
        // editor is returned as a plain widget, because its type depends on the column: a text
        // field or a combo box.
        auto *table = User::field<QTableWidget>(dialog);
        table->setCurrentCell(row, column);
        QTest::keyClick(table, Qt::Key_F2);
        return table->indexWidget(table->currentIndex());
    }
    /// The editor stays open.
    static void typeCell(QDialog *dialog, int row, int column, const QString &text)
    {
        User::type(editCell(dialog, row, column), text);
    }

    std::unique_ptr<ExampleWindow> m_pApp;
};

QTEST_MAIN(tst_SettingsCommands)
#include "tst_settingscommands.moc"
