/*
 * Lets a simulated user take random steps in the example window and fails if the journal notes any
 * fault. main() first confines the process to a temporary directory and only then creates the
 * application. Each run draws its settings from the seed, builds a project of own and locked
 * models, and hands the window to the random user.
 */
#include "app/randomuser/estate.h"
#include "app/randomuser/journal.h"
#include "app/randomuser/randomuser.h"
#include "app/randomuser/sandbox.h"
#include "app/windowstyle.h"
#include "core/filepaths.h"
#include "core/savefile.h"
#include "support/examplewindow.h"

#include <QDesktopServices>

using namespace Qt::StringLiterals;

/// A user who does anything. QUORVANE_SEED and QUORVANE_STEPS choose another run than the short
/// ones; the same seed takes the same steps again.
class tst_RandomUser : public QObject
{
    Q_OBJECT

public slots:
    // Receives the links that the program opens, so that no browser or mail program starts. It is
    // called by name, so it has to remain a slot with this signature.
    void ignoreUrl(const QUrl &) {}

private slots:
    void initTestCase()
    {
        for (const QString &scheme : { u"file"_s, u"http"_s, u"https"_s, u"mailto"_s })
            QDesktopServices::setUrlHandler(scheme, this, "ignoreUrl");
    }

    void cleanupTestCase()
    {
        for (const QString &scheme : { u"file"_s, u"http"_s, u"https"_s, u"mailto"_s })
            QDesktopServices::unsetUrlHandler(scheme);
    }

    void nothingGoesWrong_data()
    {
        QTest::addColumn<int>("seed");
        QTest::addColumn<int>("steps");
        // A variable that is unset or no number gives 0, which selects the defaults: seeds 1 and 2
        // with 120 steps each.
        const int steps = qEnvironmentVariableIntValue("QUORVANE_STEPS");
        const int chosen = qEnvironmentVariableIntValue("QUORVANE_SEED");
        for (const int seed : chosen > 0 ? QList{ chosen } : QList{ 1, 2 })
            QTest::addRow("seed %d", seed) << seed << (steps > 0 ? steps : 120);
    }
    void nothingGoesWrong()
    {
        QFETCH(const int, seed);
        QFETCH(const int, steps);
        const ExampleWindow example;
        MessageBoxes boxes;
        UserMessageDisplay::setDisplay(&boxes);
        QDir::setCurrent(example.path());
        chooseSettings(example, seed);
        QVERIFY(openProject(example));
        example.window()->resize(1280, 800);
        User::show(example.window());

        Journal journal;
        RandomUser user(example.window(), example.path(), seed, journal);
        user.run(steps);
        QCOMPARE(journal.faults(), QStringList());
        // One who no longer finds the way through the window finds no faults either.
        QVERIFY(user.tally().counts().value(u"all"_s) >= journal.steps() / 100);
    }

private:
    static void chooseSettings(const ExampleWindow &example, int seed)
    {
        // Seeded like the user, so a repeated run also has the same features switched on.
        Dice dice(seed);
        SettingsStore settings;
        for (const char *feature :
             { "AvailableFeatures/Union", "AvailableFeatures/OptionalFields",
               "AvailableFeatures/OptionSetTypes", "MultipleNamespaces/ImportEnabled",
               "MultipleNamespaces/ExportEnabled", "NodeAccessInfo/Enabled",
               "SimpleExtensionsView/Enabled", "Documentation/Enabled",
               "NodeDocument/NodeIdEditable" })
            settings.setValue(feature, dice.percent(65));
        // A local file as the address keeps the update check off the network.
        settings.setValue("AutomaticUpdate/Address", QUrl::fromLocalFile(example.path("none")));
    }

    /// DI, IA, Machinery, the example and the estate are the user's own; AutoID is locked.
    static bool openProject(const ExampleWindow &example)
    {
        for (const char *name : { "Opc.Ua.Di.NodeSet2.ua", "Opc.Ua.IA.NodeSet2.ua",
                                  "Opc.Ua.Machinery.NodeSet2.ua", "Opc.Ua.AutoID.NodeSet2.ua" })
            QFile::copy(FilePaths::installedModels() + u'/' + QLatin1StringView(name),
                        example.path(name));
        example.copyNodeSet("Opc.Ua.Di.NodeSet2.xml");
        example.copyNodeSet("Opc.Ua.Robotics.NodeSet2.xml");
        const QString file = example.path("greenhouse.tt2pro");
        QByteArray project = example.content("greenhouse.tt2pro");
        // Does nothing if the text is not found. The count of models at the end would then be
        // wrong and the test would fail.
        project.replace("\\\n    greenhouse.ua\n",
                        "\\\n Opc.Ua.Di.NodeSet2.ua \\\n Opc.Ua.IA.NodeSet2.ua \\\n"
                        " Opc.Ua.Machinery.NodeSet2.ua \\\n greenhouse.ua \\\n"
                        " Opc.Ua.AutoID.NodeSet2.ua\n\n"
                        "LOCKEDMODELS += Opc.Ua.AutoID.NodeSet2.ua\n");
        if (!saveFile(file, project).isEmpty())
            return false;
        example.reopen();
        addEstate(example.path());
        example.action(Command::SaveAll)->trigger();
        example.reopen();
        const QList<ProjectModelNodeModel *> models = ProjectModel::current()->models();
        // Seven with the base model: base, DI, IA, Machinery, greenhouse, AutoID at index 5, and
        // the estate last. The size is compared first, so at(5) is within range.
        return models.size() == 7 && models.at(5)->isLocked() && !models.last()->isLocked();
    }
};

int main(int argc, char **argv)
{
    // The order in which a QHash is walked otherwise differs from process to process, and the same
    // seed would not lead to the same steps.
    QHashSeed::setDeterministicGlobalSeed();
    const QTemporaryDir home;
    // Landlock binds the calling thread and those it starts later, so this has to come before the
    // application starts any.
    if (!confineProcessTo(home.path())) {
        std::puts("Skipped: without Landlock nothing keeps this user from writing anywhere.");
        return 77;
    }
    // A day in milliseconds. Qt Test would otherwise end a long run after its default of five
    // minutes.
    qputenv("QTEST_FUNCTION_TIMEOUT", "86400000"); // the journal watches each step
    const QApplication application(argc, argv);
    QApplication::setStyle(new WindowStyle);
    tst_RandomUser test;
    return QTest::qExec(&test, argc, argv);
}

#include "tst_randomuser.moc"
