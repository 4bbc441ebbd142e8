/*
 * Checks what becomes of a text that a table cell does not accept: it stays where it was typed,
 * holds back OK, and goes once it is mended, escaped or its cell disappears. Most tests build a
 * Form, type through enterLevel() or the User helpers, press OK through ok() or refused(), and
 * then look up the result in the project with named(). A test function gets a fresh project from
 * init(), since a successful OK changes the model. The Form is local to its test, so it is gone
 * before cleanup() drops the project.
 */
#include "documents/addinstancedocument.h"
#include "documents/documentuser.h"
#include "documents/modifynodedocument.h"
#include "support/messages.h"
#include "support/tracelines.h"
#include "widgets/values/valuesummary.h"

using namespace Qt::StringLiterals;
using namespace Own;

/// What is typed into a table, and not taken there.
class tst_WrongTexts : public QObject
{
    Q_OBJECT

    /// A type with the variable Level.
    struct Form : Shown<ModifyNodeDocument>
    {
        // The added row becomes row 0, which is what row(0) in the tests relies on.
        Form()
            : Shown(addType(u"TankType"_s))
        {
            addRow(u"Variable"_s, u"Level"_s);
        }

        ModelNode *row(int position) const { return form->childrenTable->rows().at(position); }
        /// A column's number, or the title of an attribute.
        QModelIndex level(const QString &title) const
        {
            // Column titles are given as numbers: "4" converts and addresses column 4 of the row
            // Level, while "Value" does not convert and is looked up as an attribute below the
            // row's first cell.
            bool isColumn = false;
            const auto column = ModelNode::Column(title.toInt(&isColumn));
            return isColumn ? cell(u"Level"_s, column)
                            : User::cellBelow(cell(u"Level"_s, ModelNode::NodeClassColumn), title);
        }
        // The index is looked up anew at each call, so it still fits after an earlier entry has
        // changed the rows or attributes.
        void enterLevel(const QString &title, const QString &text)
        {
            User::enter(form->childrenTable, level(title), text);
        }
        /// The text with which OK opens a cell, after it refused.
        QString refused()
        {
            // Calling this presses OK. An empty result of ok() counts as the refusal; the two
            // fixed texts returned otherwise let a failed comparison tell whether OK went through
            // or no cell was opened.
            if (ok() != u"")
                return u"applied"_s;
            User::show(&document); // without a display, a tool tip leaves no window active
            const QLineEdit *field = form->wrongField();
            return field ? field->text() : u"no cell is open"_s;
        }
    };

    std::unique_ptr<TestProject> m_pProject;

private slots:
    // Qt Test calls this before each test function and before each row of a data-driven one, so no
    // row sees the names another row has created.
    void init() { m_pProject = std::make_unique<TestProject>(TestProject::Models{ .own = 1 }); }
    void cleanup() { m_pProject.reset(); }

    void staysUntilItIsMended_data()
    {
        QTest::addColumn<QString>("title");
        QTest::addColumn<QString>("wrong");
        QTest::addColumn<QString>("right");
        QTest::addColumn<QString>("taken");
        // The title serves as row name and as data. Leave out taken when the cell shows the mended
        // text just as it was typed; an empty taken means the same.
        const auto add = [](const char *title, const QString &wrong, const QString &right,
                            const QString &taken = {}) {
            QTest::newRow(title) << QString::fromLatin1(title) << wrong << right
                                 << (taken.isEmpty() ? right : taken);
        };
        add("2", u"PropertyTyp"_s, u"PropertyType"_s);
        add("4", u"string"_s, u"String"_s);
        add("ReferenceType", u"hasComponent"_s, u"Organizes"_s);
        add("DisplayName", {}, u"Oil level"_s);
        // What the cell shows differs from what is typed: the browse name gains its namespace
        // index, and the value below gains a line with its type.
        add("BrowseName", {}, u"Level"_s, u"1; Level"_s);
        add("Value", u"22,5"_s, u"22.5"_s, u"Double\n22.5"_s);
        add("ArrayDimensions", u"4x"_s, u"4"_s);
        add("WriteMask", u"abc"_s, u"96"_s);
        add("MinimumSamplingInterval", u"fast"_s, u"2.5"_s);
    }
    void staysUntilItIsMended()
    {
        QFETCH(const QString, title);
        QFETCH(const QString, wrong);
        QFETCH(const QString, right);
        QFETCH(const QString, taken);
        Form tank;
        TraceLines trace;
        tank.enterLevel(title, wrong);
        const QString line = trace.take();
        // For the two rows with an empty wrong text the second condition holds by itself, so there
        // the trace is checked for the row's name alone.
        QVERIFY2(line.contains(u"Level"_s) && line.contains(wrong), qPrintable(line));
        QVERIFY(tank.document.modified());
        QCOMPARE(tank.refused(), wrong);
        // The first take() emptied the trace, so this shows that the refused OK reports the same
        // line again.
        QCOMPARE(trace.take(), line);
        // A refused OK must leave the project untouched: the variable does not exist yet.
        QVERIFY(!named(u"Level"_s));

        tank.enterLevel(title, right);
        QCOMPARE(tank.level(title).data(), taken);
        QCOMPARE(tank.ok(), u"ok");
    }

    void escapeBringsTheFormerTextBack()
    {
        Form tank;
        tank.enterLevel(u"4"_s, u"string"_s);
        QCOMPARE(tank.refused(), u"string");
        // refused() has left the cell open with the focus in its field, so the key reaches that
        // editor. The data type falls back to Double, which the row had before.
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Escape);
        QCOMPARE(tank.ok(), u"ok");
        QVERIFY(named(u"Level"_s)->dataTypeId() == BaseNodeId::Double);
    }

    void aFieldOfAStructureStaysInItsRow()
    {
        Form tank;
        // Puts a text into the first field of a structured value. The data type comes first,
        // because the editor with the tree of fields depends on it; opening the Description cell
        // at the end leaves the value editor with the text in it.
        const auto typeReal = [&tank](const QString &text) {
            tank.row(0)->setDataType(UaNodeId(12171, 0)); // ComplexNumberType
            QTreeView *table = tank.form->childrenTable;
            auto *fields = User::field<QTreeView>(User::openCell(table, tank.level(u"Value"_s)));
            User::click(fields, fields->model()->index(0, 1, fields->model()->index(0, 0)));
            User::type(QApplication::focusWidget(), text);
            User::openCell(table, tank.level(u"Description"_s));
        };
        typeReal(u"x"_s);
        QCOMPARE(tank.refused(), u"x");
        // The reopened editor has the focus in the refused field, so the new text needs no further
        // click. It replaces the x, and the field beside it keeps its 0.
        User::type(QApplication::focusWidget(), u"2"_s);
        QCOMPARE(tank.ok(), u"ok");
        QCOMPARE(valueSummary(named(u"Level"_s)->value(), {}), u"(2; 0)");

        // The x belongs to a field of the old structure. After the change of type it must not turn
        // up as the text of the new structure's first field, where any text would be right; the
        // value ends up null instead. The answer is laid ready before OK is pressed.
        typeReal(u"x"_s);
        tank.enterLevel(u"4"_s, u"SignatureData"_s); // its first field is a String
        Messages messages;
        messages.answers = { UserMessage::Answer::Yes };
        QCOMPARE(tank.ok(), u"ok");
        QVERIFY(named(u"Level"_s)->value().isNull());
    }

    void aListBesideItKeepsItsEntry()
    {
        Form tank;
        tank.row(0)->setDataType(BaseNodeId::NodeId);
        QWidget *editor = User::openCell(tank.form->childrenTable, tank.level(u"Value"_s));
        auto *namespaces = User::field<QComboBox>(editor);
        // own() is used as position in the list here and as namespace index in the last
        // comparison, so the list has to follow the order of the namespaces.
        User::choose(namespaces, namespaces->itemText(TestProject::own()));
        User::type(User::field(editor, "identifier"), u"12x"_s);
        User::openCell(tank.form->childrenTable, tank.level(u"Description"_s));
        QCOMPARE(tank.refused(), u"12x");
        // The identifier alone is typed again. That the node id still has the chosen namespace
        // shows that the combo box kept its entry while the cell was closed and reopened.
        User::type(QApplication::focusWidget(), u"12"_s);
        QCOMPARE(tank.ok(), u"ok");
        QVERIFY(named(u"Level"_s)->value().nodeId() == UaNodeId(12, TestProject::own()));
    }

    void copiesAndProposalsTakeItOver()
    {
        Form tank;
        tank.enterLevel(u"4"_s, u"string"_s);
        // The click in column 5 makes the copy that is called Level2 at the end. Both the copy and
        // the row added after it start with the refused text.
        User::click(tank.form->childrenTable, tank.level(u"5"_s));
        tank.addRow(u"Variable"_s, u"Proposed"_s);
        // Three rows hold the same wrong text, so OK has to refuse three times, and goes through
        // after the third has been mended.
        for (const int position : { 0, 1, 2 }) {
            QCOMPARE(tank.refused(), u"string");
            User::enter(tank.form->childrenTable,
                        User::cell(tank.form->childrenTable, position, ModelNode::DataTypeColumn),
                        u"String"_s);
        }
        QCOMPARE(tank.ok(), u"ok");
        QCOMPARE(childNames(named(u"TankType"_s)), u"Level Level2 Proposed");
    }

    void anEditOfTheRowTakesWhatItMakesRight()
    {
        Form tank;
        tank.enterLevel(u"2"_s, u"AnalogItemType"_s);
        tank.enterLevel(u"4"_s, u"String"_s);
        // String does not fit the variable type entered before, so the row keeps Double while the
        // cell holds the text. Changing the variable type makes the waiting text right, and it is
        // taken without being typed again.
        QCOMPARE(tank.row(0)->dataType(), u"Double");
        tank.enterLevel(u"2"_s, u"BaseDataVariableType"_s);
        QCOMPARE(tank.row(0)->dataType(), u"String");
        QCOMPARE(tank.ok(), u"ok");
    }

    void goesWithItsCell()
    {
        Form tank;
        tank.enterLevel(u"Value"_s, u"22,5"_s);
        tank.enterLevel(u"4"_s, u"string"_s);
        // An Object has neither value nor data type, so both refused texts lose their cells and OK
        // has nothing left to complain about.
        tank.enterLevel(u"0"_s, u"Object"_s);
        QCOMPARE(tank.ok(), u"ok");

        tank.addRow(u"Variable"_s, u"Speed"_s);
        tank.enter(u"Speed"_s, ModelNode::DataTypeColumn, u"string"_s);
        // Clearing the name removes the row together with its refused data type.
        tank.enter(u"Speed"_s, ModelNode::NameColumn, {});
        QCOMPARE(tank.ok(), u"ok");
        QVERIFY(!named(u"Speed"_s));
    }

    void whatIsOutOfSightDoesNotCount()
    {
        Shown<AddInstanceDocument> add(base(BaseNodeId::ObjectsFolder));
        User::choose(User::field<QComboBox>(add.form->nodeClass), u"Variable"_s);
        add.type(add.form->name, u"Tank"_s);
        add.browse(add.form->dataType, base(UaNodeId(12171, 0))); // ComplexNumberType
        auto *fields = User::field<QTreeView>(add.form->value);
        User::click(fields, fields->model()->index(0, 1, fields->model()->index(0, 0)));
        User::type(QApplication::focusWidget(), u"x"_s);
        QCOMPARE(add.ok(), u"");

        // With the class Object the value field is out of sight, so its x no longer counts. The
        // next refusal comes from the table row, and the final "ok" would fail if the hidden x
        // still held it back.
        User::choose(User::field<QComboBox>(add.form->nodeClass), u"Object"_s);
        add.addRow(u"Variable"_s, u"Level"_s);
        add.enter(u"Level"_s, ModelNode::DataTypeColumn, u"string"_s);
        QCOMPARE(add.ok(), u"");
        add.enter(u"Level"_s, ModelNode::DataTypeColumn, u"String"_s);
        QCOMPARE(add.ok(), u"ok");
    }

    void aNumberThatIsClearedIsNoValueAgain()
    {
        Form tank;
        // Goes from a refused text over a valid number to an empty one; the last step has to clear
        // the 12 and not leave it behind as value.
        for (const QString &text : { u"12a"_s, u"12"_s, QString() })
            tank.enterLevel(u"Value"_s, text);
        QCOMPARE(tank.ok(), u"ok");
        QVERIFY(named(u"Level"_s)->value().isNull());
    }
};

// Widgets need a QApplication, so QTEST_GUILESS_MAIN would not do here. The moc file is included
// because the class with Q_OBJECT is declared in a source file.
QTEST_MAIN(tst_WrongTexts)
#include "tst_wrongtexts.moc"
