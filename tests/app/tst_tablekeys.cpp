/*
 * Works the tables of node documents with keys, clicks and input method events, and checks that
 * text arrives in the intended cell and that mere walking changes nothing. The tests create their
 * own ExampleWindow, open a node through openDocument() and act on the tables of its form. Keys go
 * mostly to the widget that has the focus at that moment, since an editor may open or close after
 * any of them. Results are read from the model through persistent indexes, which follow their row
 * when others are inserted.
 */
#include "app/nodesearch.h"
#include "documents/abstractnodedocument.h"
#include "documents/documenttable.h"
#include "documents/formfields.h"
#include "support/examplewindow.h"
#include "support/usertable.h"
#include "tables/modelnode.h"

#include <QRandomGenerator>

using namespace Qt::StringLiterals;

/// Walks through the tables of documents with the keys.
class tst_TableKeys : public QObject
{
    Q_OBJECT

    static void clickAnyCell(QTreeView *table, QRandomGenerator &random)
    {
        // The point may lie below the last row. The index is then invalid and has no flags, so the
        // table only gets the focus.
        const QRect room = table->viewport()->rect();
        const QPoint point(random.bounded(room.width()), random.bounded(room.height()));
        const QModelIndex cell = table->indexAt(point);
        if (cell.flags().testFlag(Qt::ItemIsEditable)) // the others are buttons
            QTest::mouseClick(table->viewport(), Qt::LeftButton, {}, point);
        else
            table->setFocus();
    }

    static AbstractNodeDocument *openDocument(const ExampleWindow &example, const QString &node)
    {
        // The window is shown first, because keys and focus need a visible window. The search
        // selects the node that the command then opens.
        User::show(example.window());
        example.window()->findChild<NodeSearch *>()->sltFindNode(node);
        example.action(Command::ModifyType)->trigger();
        return example.document();
    }

    /// Leaves it closed.
    static QPersistentModelIndex selectDescription(DocumentTable *table)
    {
        // Opens the description of the first row and closes it again with Enter. The cell stays
        // current without an editor, which is the state from which the composing tests start.
        const QModelIndex row = User::cell(table, 0);
        table->expand(row);
        const QPersistentModelIndex cell = User::cellBelow(row, u"Description"_s);
        User::openCell(table, cell);
        User::pressEnter(table);
        return cell;
    }

    /// What an input method shows, or hands over.
    static void compose(QWidget *focused, const QString &shown, const QString &composed = {})
    {
        // With only the first text, the event shows an unfinished composition. With an empty first
        // text and a commit string, it ends the composition and hands over the result.
        QInputMethodEvent event(shown, {});
        event.setCommitString(composed);
        QCoreApplication::sendEvent(focused, &event);
    }

private slots:
    void walkingChangesNothing_data()
    {
        QTest::addColumn<QString>("node");
        for (const char *node : { "NorthHouse", "GreenhouseType", "ClimateTargets" })
            QTest::newRow(node) << QString::fromLatin1(node);
    }
    void walkingChangesNothing()
    {
        QFETCH(const QString, node);
        const ExampleWindow example;
        AbstractNodeDocument *document = openDocument(example, node);
        auto *form = User::field<NodeForm>(document);
        // Makes sure that the search found the node, as the walk would prove nothing about another
        // document.
        QCOMPARE(document->node()->browseName().name(), node);
        form->toolBox->setVisiblePages(QVariantList(form->toolBox->count(), true));
        form->childrenTable->expandAll();
        QCoreApplication::processEvents();

        // More keys find more, and another seed others.
        const int count = qEnvironmentVariableIsSet("QUORVANE_STEPS")
            ? qEnvironmentVariableIntValue("QUORVANE_STEPS")
            : 300;
        // Without the variable the seed is 0, so a usual run repeats the same walk and a failure
        // can be reproduced.
        QRandomGenerator random(quint32(qEnvironmentVariableIntValue("QUORVANE_SEED")));
        // These keys only move. None of them types or deletes, so any change of the document comes
        // from walking.
        constexpr Qt::Key keys[]
            = { Qt::Key_Left, Qt::Key_Right, Qt::Key_Up, Qt::Key_Down, Qt::Key_Tab };
        for (int step = 0; step < count; ++step) {
            // The walk stays in the references table once Tab has led there. Otherwise a random
            // click brings it back to the children when the focus has left them, and also at steps
            // 0, 100 and 200 of the usual 300, to reach places that keys alone might miss.
            QTreeView *table = form->childrenTable;
            if (form->referencesTable->isAncestorOf(QApplication::focusWidget()))
                table = form->referencesTable;
            else if (!table->isAncestorOf(QApplication::focusWidget()) || step % 100 == 0)
                clickAnyCell(table, random);
            // An open editor inside the table has to get the key itself. The table is the fallback
            // when the focus is elsewhere, for example after a click on a place that took none.
            QWidget *focused = table->isAncestorOf(QApplication::focusWidget())
                ? QApplication::focusWidget()
                : table;
            QTest::keyClick(focused, keys[random.bounded(int(std::size(keys)))]);
            // Events are processed only now and then, so keys also arrive while the work of
            // earlier ones is still waiting.
            if (step % 10 == 0)
                QCoreApplication::processEvents();
        }
        // The selection is cleared before the question, so that a change made on leaving the last
        // cell would count too.
        document->clearSelection();
        QVERIFY(!document->modified());
    }

    /// Who has unfolded a row has chosen no cell.
    void noCellOpensAfterAnotherProgram()
    {
        const ExampleWindow example;
        QTreeView *table
            = User::field<NodeForm>(openDocument(example, u"GreenhouseType"_s))->childrenTable;
        const QModelIndex row = User::cell(table, 0);
        // The arrow that unfolds a row is drawn to the left of the cell's rectangle, so the point
        // lies 7 pixels outside it. A click there unfolds the row without choosing a cell.
        const QPoint arrow = table->visualRect(row).bottomLeft() - QPoint(7, 7);
        QTest::mouseClick(table->viewport(), Qt::LeftButton, {}, arrow);
        QVERIFY(table->isExpanded(row));
        // Imitates a switch to another program and back. The table gets the focus again, and that
        // alone must not open an editor.
        QApplication::setActiveWindow(nullptr);
        QApplication::setActiveWindow(example.window());
        QVERIFY(!table->indexWidget(row));
    }

    /// Behind the first cell of an empty row none opens.
    void aTabTooManyStaysInTheEmptyRow_data()
    {
        QTest::addColumn<QString>("node");
        QTest::addColumn<QString>("text");
        QTest::newRow("parts") << u"GreenhouseType"_s << u"Variable"_s;
        QTest::newRow("enumeration") << u"VentPosition"_s << u"Ajar"_s;
        QTest::newRow("option set") << u"ClimateAlarms"_s << u"TooWet"_s;
        QTest::newRow("structure") << u"ClimateTargets"_s << u"Light"_s;
    }
    void aTabTooManyStaysInTheEmptyRow()
    {
        QFETCH(const QString, node);
        QFETCH(const QString, text);
        const ExampleWindow example;
        auto *table = User::field<DocumentTable>(openDocument(example, node));
        for (const bool isTakenBack : { false, true }) {
            // The last row is the empty one. It is looked up in each round, because the first
            // round fills the row it found.
            const QPersistentModelIndex cell
                = User::cell(table, table->tableModel()->childrenCount() - 1);
            User::openCell(table, cell);
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
            // The second round goes back after the Tab. In both cases the text has to land in the
            // first cell.
            if (isTakenBack)
                QTest::keyClick(QApplication::focusWidget(), Qt::Key_Backtab);
            // The focus is asked for at each letter, as the first one may open an editor that has
            // to receive the rest.
            for (const QChar letter : text)
                QTest::keyClick(QApplication::focusWidget(), letter.toLatin1());
            User::pressEnter(table);
            QCOMPARE(cell.data().toString(), text);
        }
    }

    void aStructuresValueLeavesTheKeysToTheTable()
    {
        const ExampleWindow example;
        auto *table = User::field<DocumentTable>(openDocument(example, u"GreenhouseType"_s));
        // Searches column 1 from the first row on. Without a match, value(0) gives an invalid
        // index where first() would fail on the empty list.
        const QModelIndex targets
            = table->model()
                  ->match(User::cell(table, 0, 1), Qt::DisplayRole, u"Targets"_s)
                  .value(0);
        // In a tree view children hang on the first column, so that cell is the one to expand.
        table->expand(targets.siblingAtColumn(0));
        QVERIFY(User::openCell(table, User::cellBelow(targets, u"Value"_s)));
        User::pressEnter(table);
        // The focus has to be on the table itself and not on a widget within it, or the arrow keys
        // would no longer walk through the rows.
        QCOMPARE(QApplication::focusWidget(), table);
    }

    void composedTextOpensACell_data()
    {
        // An accent may be shown first and replaced by the finished letter, or the letter may come
        // at once. Both ways have to open the cell.
        QTest::addColumn<QString>("shown");
        QTest::newRow("shown before") << u"\u00b4"_s;
        QTest::newRow("at once") << QString();
    }
    void composedTextOpensACell()
    {
        const ExampleWindow example;
        auto *table = User::field<DocumentTable>(openDocument(example, u"GreenhouseType"_s));
        const QPersistentModelIndex cell = selectDescription(table);
        QFETCH(const QString, shown);
        if (!shown.isEmpty())
            compose(table, shown);
        // The composed letter opens the editor and must be its first text. The following "t" goes
        // to that editor, which gives "ét"; a lost letter would leave only "t".
        compose(table, {}, u"\u00e9"_s);
        QTest::keyClick(QApplication::focusWidget(), 't');
        User::pressEnter(table);
        QCOMPARE(cell.data().toString(), u"\u00e9t"_s);
    }

    void aClickElsewhereTakesWhatIsComposed_data()
    {
        QTest::addColumn<bool>("isOk");
        QTest::newRow("another cell") << false;
        QTest::newRow("OK") << true;
    }
    void aClickElsewhereTakesWhatIsComposed()
    {
        const ExampleWindow example;
        AbstractNodeDocument *document = openDocument(example, u"GreenhouseType"_s);
        auto *table = User::field<DocumentTable>(document);
        const QPersistentModelIndex cell = selectDescription(table);
        const QPersistentModelIndex other = User::cellBelow(cell.parent(), u"DisplayName"_s);
        compose(table, u"ni"_s);
        // As an input method does when the focus goes.
        connect(
            qApp, &QGuiApplication::focusObjectChanged, table,
            [table] { compose(table, {}, u"\u4f60"_s); }, Qt::SingleShotConnection);
        QFETCH(const bool, isOk);
        if (isOk) {
            // The node is fetched before the click, as OK finishes the document and the table's
            // index should not be needed afterwards.
            const ZuVideNode *part = AbstractModelNode::of<ModelNode>(cell.parent())->baseNode();
            User::click(document, u"OK"_s);
            QCOMPARE(part->description().text(), u"\u4f60"_s);
            return;
        }
        User::click(table, other);
        QCOMPARE(cell.data().toString(), u"\u4f60"_s);
        // Taking the text must not swallow the click: the other cell has to be open and hold the
        // focus.
        QVERIFY(table->indexWidget(other)->isAncestorOf(QApplication::focusWidget()));
    }
};

QTEST_MAIN(tst_TableKeys)
#include "tst_tablekeys.moc"
