/*
 * Plays one long session in the main window by key presses and clicks, then looks for the promised
 * declarations in the exported header. Each step needs the one before it: the project, an
 * enumeration, an object type that uses it, an instance, saving and the export. The user is made
 * in initTestCase, once the environment and the settings are ready, and cleanupTestCase demands
 * that no message came up on the way.
 */
#include "app/engineer.h"
#include "core/quorvanesettings.h"
#include "dialogs/project/dialogfindgraphicsnode.h"
#include "project/loadedmodels.h"
#include "support/filecontent.h"
#include "tables/modelnode.h"
#include "wizards/wizarduser.h"

#include <QTemporaryDir>

using namespace Qt::StringLiterals;

/// Plays the first model of the handbook by typing: with a long pause before each letter, and with
/// mistakes that are taken back.
class tst_FirstModel : public QObject
{
    Q_OBJECT

    /// To what has the focus. "\b" is Backspace, "\t" Tab, and "\r" Enter.
    void type(const QString &keys)
    {
        static const QMap<QChar, Qt::Key> special{ { u'\b', Qt::Key_Backspace },
                                                   { u'\t', Qt::Key_Tab },
                                                   { u'\r', Qt::Key_Return } };
        for (const QChar key : keys) {
            // Asked again for each key, because the key before may have opened or closed a popup
            // list.
            QWidget *list = QApplication::activePopupWidget();
            if (!list) // without a display, one that closes leaves no window active
                User::show(&m_user->window);
            // Lets work posted by the key before run first, so that focusWidget() sees a newly
            // opened editor.
            QCoreApplication::processEvents();
            QWidget *field = list ? list : QApplication::focusWidget();
            // The other keys pass through toLatin1(), so the text has to stay within Latin-1.
            if (special.contains(key))
                QTest::keyClick(field, special[key]);
            else
                QTest::keyClick(field, key.toLatin1());
        }
        QCoreApplication::processEvents();
    }

    void find(const QString &name)
    {
        m_user->press(Qt::Key_F, Qt::ControlModifier);
        auto *text = User::field<QLineEdit>(User::field<DialogFindGraphicsNode>(&m_user->window));
        User::type(text, name);
        // Return starts the search and Escape puts the dialog away, so that what follows reaches
        // the main window.
        for (const Qt::Key key : { Qt::Key_Return, Qt::Key_Escape })
            QTest::keyClick(text, key);
    }

    /// In the last row of the table, which is the first of the new one.
    void openLastRow()
    {
        const ChildrenTable *table = m_user->table();
        // Rows are counted below the table's root index; with four of them the last one is 3.
        const int last = table->model()->rowCount(table->rootIndex()) - 1;
        QVERIFY(User::openCell(m_user->table(), User::cell(table, last)));
    }

    QTemporaryDir m_temp;
    QTemporaryDir m_folder;
    std::optional<Engineer> m_user;

private slots:
    void initTestCase()
    {
        qputenv("TMPDIR", QFile::encodeName(m_temp.path()));
        SettingsStore().clear();
        // With an interval of 0, item views take keys as separate searches, as they do after a
        // pause.
        QApplication::setKeyboardInputInterval(0);
        m_user.emplace();
    }
    void cleanupTestCase()
    {
        QCOMPARE(m_user->messages.texts, QStringList());
        m_user.reset();
        clearLoadedModels();
    }

    void givesWhatTheHandbookPromises()
    {
        // Has to be in place before the command runs, since that opens the wizard.
        const User::NextDialog<QWizard> next([this](QWizard *wizard) {
            User::nameProject(wizard, u"Bakery"_s, m_folder.path());
            User::goOn(wizard);
            User::tick(User::modelRow(wizard, ".Di."));
            User::goOn(wizard);
            User::enter(wizard, "modelName", u"Bakery"_s);
            User::enter(wizard, "NamespacePrefix", u"Bakery"_s);
            User::goOn(wizard);
        });
        m_user->run(u"File"_s, u"New Project..."_s);

        find(u"Enumeration"_s);
        m_user->click(u"Add Subtype"_s);
        // Five Backspaces leave "Ov", and "enMode" makes it "OvenMode".
        type(u"OvnMode\b\b\b\b\benMode"_s);
        // The order of the rows gives the values 0, 1 and 2 in the header. Six Backspaces leave
        // the "H" of "Haeting".
        for (const QString &name :
             { u"Off\r"_s, u"Haeting\b\b\b\b\b\beating\r"_s, u"Baking\r"_s }) {
            openLastRow();
            type(name);
        }
        m_user->click(u"OK"_s);

        find(u"DeviceType"_s);
        m_user->click(u"Add Subtype"_s);
        type(u"OvenType"_s);
        // Tab goes on to the next cell, and two in a row leave one as it is. Eight Backspaces take
        // back the whole of "Optional".
        for (const QString &row : { u"Variable\tMode\t\tMnd\b\bandatory\tOvenMode\r"_s,
                                    u"Varu\biable\tTemperature\t\tMandatory\tDouble\r"_s,
                                    u"Method\tPreheat\tOptional\b\b\b\b\b\b\b\bMandatory\r"_s }) {
            openLastRow();
            type(row);
        }
        m_user->click(u"OK"_s);

        m_user->runOnNode(u"Objects/DeviceSet"_s, u"Add Instance"_s);
        type(u"Oven1\tOvenType\r"_s);
        m_user->click(u"OK"_s);
        // This path exists only if Oven1 has received Preheat from its type.
        m_user->select(u"Objects/DeviceSet/Oven1/Preheat"_s);

        m_user->press(Qt::Key_S, Qt::ControlModifier);
        m_user->press(Qt::Key_F7);
        QTRY_VERIFY2_WITH_TIMEOUT(m_user->output().contains("Exported "_L1),
                                  qPrintable(m_user->output()), 120000);
        // Line breaks and indentation become single spaces, so that the fragments match however
        // the header is laid out.
        const QByteArray header = fileContent(m_folder.filePath(u"Bakery.h"_s)).simplified();
        for (const char *promised :
             { "enum class OvenMode : std::int32_t { Off = 0, Heating = 1, Baking = 2 }",
               "class OvenTypeBase : public Di::DeviceType", "const Bakery::OvenMode &getMode()",
               "const OpcUa::OpcUa_Double &getTemperature()",
               "virtual OpcUa::OpcUa_StatusCode Preheat()" })
            QVERIFY2(header.contains(promised), header);
    }
};

QTEST_MAIN(tst_FirstModel)
#include "tst_firstmodel.moc"
