/*
 * Opens dialogs and documents and checks that the Tab key goes through their fields in reading
 * order. checkForm() opens the pages of a form, lets checkTabOrder() compare neighbouring stops,
 * and then presses the buttons that lead to further dialogs, which come back to checkForm()
 * through User::NextDialog. The data rows share one ExampleWindow and the list of buttons already
 * pressed, so what a row covers depends on the rows before it.
 */
#include "app/centralviews.h"
#include "app/nodesearch.h"
#include "support/examplewindow.h"
#include "widgets/duzatoolbox.h"

#include <QWizard>

using namespace Qt::StringLiterals;
using enum Command;

/// Where the Tab key stops, once round.
static QList<QWidget *> tabStops(QWidget *window)
{
    // Collects the widgets in the order visited and ends at the first one seen before. The walk
    // may begin in the middle of a form, so the first stop need not be its first field.
    QList<QWidget *> stops;
    // Sent to the window, the key does not stay in tables and texts.
    for (QTest::keyClick(window, Qt::Key_Tab); !stops.contains(window->focusWidget());
         QTest::keyClick(window, Qt::Key_Tab))
        stops.append(window->focusWidget());
    return stops;
}

/// Compares the groups that hold them, so that a group is read to its end before the one beside it.
static bool isReadBefore(const QWidget *a, const QWidget *b)
{
    // A widget and one inside it have no order between them, so this never counts as a step back.
    if (a->isAncestorOf(b) || b->isAncestorOf(a))
        return true;
    // Climbs from both widgets until they are siblings. geometry() is relative to the parent, so
    // the rectangles can be compared only then.
    while (!a->parentWidget()->isAncestorOf(b))
        a = a->parentWidget();
    while (b->parentWidget() != a->parentWidget())
        b = b->parentWidget();
    const QRect first = a->geometry();
    const QRect second = b->geometry();
    // b follows when it starts below a, or when it reaches at least as far down as the top of a
    // and lies further right. If a covers rows 0 to 19, a field starting at 24 follows wherever it
    // is; one covering 5 to 24 follows only if its left edge is further right.
    return second.top() > first.bottom()
        || (second.bottom() >= first.top() && second.left() > first.left());
}

static QString nameOf(const QWidget *field)
{
    // Serves the failure message only. A widget without a text property adds an empty text.
    return u"%1 %2 %3"_s.arg(QLatin1StringView(field->metaObject()->className()),
                             field->objectName(), field->property("text").toString());
}

/// The key goes back only once, from the end of the form to its start.
static void checkTabOrder(QWidget *form)
{
    QCoreApplication::processEvents(); // lays it out
    const QList<QWidget *> stops = tabStops(form);
    QStringList stepsBack;
    for (qsizetype i = 0; i < stops.size(); ++i) {
        // The remainder joins the last stop to the first. With three stops in order, 0 to 1 and 1
        // to 2 go forward and only 2 to 0 goes back, which is the one step allowed.
        const QWidget *next = stops.at((i + 1) % stops.size());
        if (!isReadBefore(stops.at(i), next))
            stepsBack.append(nameOf(stops.at(i)) + " > "_L1 + nameOf(next));
    }
    QVERIFY2(stepsBack.size() <= 1, qPrintable(nameOf(form) + ":\n"_L1 + stepsBack.join(u'\n')));
}

static void checkWizard(QWizard *wizard)
{
    // next() does not change the id on the last page, nor on a page that refuses to be left, and
    // that ends the loop. Starting from -1 lets the first page through.
    for (int page = -1; page != wizard->currentId(); wizard->next()) {
        page = wizard->currentId();
        for (QLineEdit *field : wizard->currentPage()->findChildren<QLineEdit *>()) {
            // Empty fields are filled so that pages which need input can be left. insert()
            // respects a validator, so a field that takes only numbers stays empty.
            if (field->text().isEmpty())
                field->insert(u"Name"_s);
        }
        checkTabOrder(wizard);
    }
}

static bool opensDialog(const QAbstractButton *button)
{
    static const QStringList texts{ u"..."_s, u"Override"_s, u"Select optional components"_s,
                                    u"Select Placeholder components"_s };
    // A hidden or disabled button is left out, as no user could press it in this state.
    return texts.contains(button->text()) && button->isVisible() && button->isEnabled();
}

/// With all its pages, and the dialogs that its buttons open.
static void checkForm(QWidget *form)
{
    // The order within a file dialog is not that of the application.
    if (qobject_cast<QFileDialog *>(form))
        return;
    User::show(form);
    if (auto *wizard = qobject_cast<QWizard *>(form))
        return checkWizard(wizard);
    // Fields on closed pages would not be reached by Tab, so every page is opened before the
    // check.
    for (DuzaToolBox *box : form->findChildren<DuzaToolBox *>())
        box->setVisiblePages(QVariantList(box->count(), true));
    checkTabOrder(form);

    // A button counts as known by the class of its parent and its text. The set lives as long as
    // the program, so the same dialog is not checked again for each node.
    static QSet<std::pair<const QMetaObject *, QString>> s_pressed;
    for (QAbstractButton *button : form->findChildren<QAbstractButton *>()) {
        const std::pair kind(button->parent()->metaObject(), button->text());
        if (opensDialog(button) && !s_pressed.contains(kind)) {
            // Noted before the click, because the click runs checkForm() on the new dialog, where
            // a button of the same kind would otherwise be pressed again and again.
            s_pressed.insert(kind);
            const User::NextDialog<> next(checkForm);
            button->click();
        }
    }
}

class tst_TabOrder : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        m_pExample = std::make_unique<ExampleWindow>();
        // The optional features are enabled in the settings and the example is reopened, so that
        // their fields and commands take part in the checks.
        for (const QString &feature :
             { u"NodeAccessInfo"_s, u"SimpleExtensionsView"_s, u"Documentation"_s })
            SettingsStore().setValue(feature + "/Enabled"_L1, true);
        m_pExample->reopen();
        m_pExample->selectModel(1);
    }
    void cleanupTestCase() { m_pExample.reset(); }

    void followsTheReadingOrder_data()
    {
        QTest::addColumn<QString>("node");
        QTest::addColumn<Command>("command");
        // Makes one row for each command, so that a failure names the node and the number of the
        // command.
        const auto rows = [](const char *node, const QList<Command> &commands) {
            for (const Command command : commands)
                QTest::addRow("%s, command %d", node, int(command))
                    << QString::fromLatin1(node) << command;
        };
        rows("GreenhouseType", { ModifyType, AddType, AddNode, AddReference, ViewExtensions });
        rows("ClimateValueType", { ModifyType, AddType });
        rows("Influences", { ModifyType, AddReferenceType });
        rows("VentPosition", { ModifyType });
        rows("Enumeration", { AddEnumeratedDataType });
        rows("ClimateAlarms", { ModifyType });
        rows("UInt16", { AddType, AddOptionSetDataType });
        rows("ClimateTargets", { ModifyType, AddStructuredDataType });
        rows("SetTargets", { ModifyType, AddArguments });
        rows("SensorLocation", { ModifyType });
        rows("1:6027", { ModifyType, ChangeNode, AddHistoricalConfiguration });
        rows("NorthHouse",
             { ModifyType, AddInstance, CheckChildren, SelectAggregates, AdditionalReferences,
               DeleteNode });
        rows("Objects",
             { NewProject, ProjectSettings, AddExistingModel, AddStandardModel, AddNewModel,
               SetOutputPath, ImportDocumentation, ExportModels, EditNodeAccessInfoNames,
               EditSettings, SelectNamespaces, SelectNodeIds, ModelSettings, CompressNodeIds,
               SetColor, PublishModel, SetExtensions, CheckConsistency, About });
    }
    void followsTheReadingOrder()
    {
        QFETCH(const QString, node);
        QFETCH(const Command, command);
        MainWindow *window = m_pExample->window();
        User::show(window);
        window->centralViews()->enter(CentralViews::Types);
        window->findChild<NodeSearch *>()->sltFindNode(node);
        // The graphical view serves as a mark. A command that opens no dialog has to leave this
        // view for a form, which is checked below.
        window->centralViews()->enter(CentralViews::Graphical);

        const User::NextDialog<> dialog(checkForm);
        m_pExample->action(command)->trigger();
        // The handler has already checked the dialog by now, so nothing is left to do for this
        // row.
        if (dialog.came())
            return;
        QVERIFY(window->centralViews()->currentView() != CentralViews::Graphical);
        // Deletions asked for with deleteLater() are carried out explicitly, as processEvents()
        // alone may leave them waiting. Old forms would otherwise still be found among the
        // children of the window.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete); // the former forms
        QCoreApplication::processEvents();
        if (command == AddInstance) { // of a type with placeholders, for their dialog
            User::type(window, "typeDefinition", u"ServerCapabilitiesType"_s);
            // Leaving the field with Tab makes the form take over the typed type.
            QTest::keyClick(window->focusWidget(), Qt::Key_Tab);
        }
        checkForm(window);
    }

private:
    std::unique_ptr<ExampleWindow> m_pExample;
};

QTEST_MAIN(tst_TabOrder)
#include "tst_taborder.moc"
