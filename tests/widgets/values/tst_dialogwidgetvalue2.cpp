/*
 * Checks the value editor, which shows a different form for each data type and value rank: single
 * fields, a tree for structures and unions, or a table for lists. The tests build an Editor on the
 * screen, drive it with real clicks and keys, and compare value() with what was given or typed.
 * Three rules run through them: a value is null until something is entered, looking at a cell
 * changes nothing, and what cannot be shown or parsed is kept. Key presses go to the widget that
 * has the focus, so the order of clicks and keys matters in most tests.
 */
#include "core/arrayelements.h"
#include "core/dafield.h"
#include "core/namespaceglobals.h"
#include "core/samevalue.h"
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "core/uaqualifiedname.h"
#include "core/uarange.h"
#include "core/uastatuscode.h"
#include "core/uaunion.h"
#include "core/xmltext.h"
#include "support/datatypes.h"
#include "support/testproject.h"
#include "support/tracelines.h"
#include "support/user.h"
#include "widgets/furtherclicks.h"
#include "widgets/values/arraymodel.h"
#include "widgets/values/dialogwidgetgenericvalue.h"
#include "widgets/values/dialogwidgetvalue2.h"
#include "widgets/values/genericvaluemodel.h"
#include "widgets/values/genericvaluenodefactory.h"
#include "widgets/values/valuesummary.h"

#include <QAbstractItemModelTester>
#include <QBoxLayout>
#include <QDateTimeEdit>
#include <QDomDocument>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QScrollArea>
#include <QScrollBar>
#include <QSignalSpy>
#include <QTreeView>

using namespace Qt::StringLiterals;

namespace {

/// An editor on the screen.
struct Editor
{
    // The value is set before the widget is shown, so the tests start from a form that already
    // fits it.
    Editor(const UaNodeId &dataType, int valueRank, const UaValue &value = {})
        : widget(dataType, valueRank)
    {
        widget.setValue(value);
        widget.resize(700, 500);
        User::show(&widget);
        // Stays null for data types that are edited without a tree; cell() and click() must not be
        // used then. The model tester watches the model through the whole test and is owned by the
        // widget.
        tree = widget.findChild<QTreeView *>();
        if (tree)
            new QAbstractItemModelTester(tree->model(), &widget);
    }
    explicit Editor(const ZuVideNode *variable)
        : Editor(variable->dataTypeId(), variable->valueRank(), variable->value())
    {}

    // Searches all levels for the exact text and returns the first hit, so with several rows named
    // DateTime it is the topmost one. A wrong name ends the program, because an invalid index
    // would only fail later and less clearly.
    QModelIndex cell(const QString &name, int column = GenericValueModel::ValueColumn) const
    {
        const QAbstractItemModel *model = tree->model();
        const QModelIndexList found = model->match(model->index(0, 0), Qt::DisplayRole, name, 1,
                                                   Qt::MatchExactly | Qt::MatchRecursive);
        if (found.isEmpty())
            qFatal("There is no row \"%s\".", qPrintable(name));
        return found.first().siblingAtColumn(column);
    }
    /// Returns the editor that opens.
    QWidget *click(const QString &name, int column = GenericValueModel::ValueColumn) const
    {
        // The click may add or remove rows, so the index has to follow its row. If the row itself
        // goes away, the index becomes invalid and the result is null.
        const QPersistentModelIndex index = cell(name, column);
        User::click(tree, index);
        QCoreApplication::processEvents();
        return tree->indexWidget(index);
    }
    // Works only while the value is a structure, as it looks for the field in its extension
    // object.
    UaValue field(const QString &name) const
    {
        return widget.value().extensionObject().genericeValue().field(name);
    }

    DialogWidgetValue2 widget;
    // Declared after the widget it listens to, and ready before the constructor's body runs. A
    // signal sent by the setValue() call in there would therefore be counted too, and tests that
    // expect no changes cover it.
    const QSignalSpy changes{ &widget, &DialogWidgetValue2::valueChanged };
    QTreeView *tree;
};

void press(Qt::Key key)
{
    // The focus is looked up for each key, since the key before may have opened, closed or left a
    // cell. The events are processed so that this has happened before the next step.
    QTest::keyClick(QApplication::focusWidget(), key);
    QCoreApplication::processEvents();
}

void type(const QString &text)
{
    // Replaces the whole text of the field; an empty text clears it.
    User::type(QApplication::focusWidget(), text);
}

// Sorts a round trip into a group by how the value came back. Two nulls are "no value", other
// equal ones are "equal", and anything else is named by both types, such as "ListOfInt32 as
// ListOfUInt32".
QString difference(const UaValue &given, const UaValue &back)
{
    if (back == given)
        return given.type() == UaValue::Null ? u"no value"_s : u"equal"_s;
    // A scalar in a variable that asks for a list comes back as a list with that one element. This
    // gets a group of its own, as nothing is lost.
    const bool isListed = given.arrayType() == UaValue::Scalar
        && back == ArrayElements::join({ given }, given.type());
    return isListed ? u"a list of the scalar"_s : given.typeName() + u" as "_s + back.typeName();
}

} // namespace

class tst_DialogWidgetValue2 : public QObject
{
    Q_OBJECT

    const TestProject m_project{ { .installed = TestProject::companionModels(), .own = 1 } };
    // Members are initialised in the order of declaration, so the namespace is asked for after the
    // project has been built.
    const UaNodeId m_sample{ 1, TestProject::own() };

private slots:
    void initTestCase()
    {
        using namespace DataTypes;
        // Two fields are called Number, so the rows are told apart by the type in brackets, while
        // a lookup by name gives the first one, the Double. The other fields bring a status code,
        // an enumeration, two lists and an optional structure.
        addStructure(BaseNodeId::Structure, m_sample, u"Sample"_s,
                     { field(u"Number"_s, BaseNodeId::Double),
                       field(u"Number"_s, BaseNodeId::Int32),
                       field(u"Status"_s, BaseNodeId::StatusCode),
                       field(u"Kind"_s, UaNodeId(256, 0)), field(u"Words"_s, BaseNodeId::String, 0),
                       field(u"Times"_s, BaseNodeId::DateTime, 1, true),
                       optionalField(u"Limits"_s, BaseNodeId::Range) });
    }

    void givesBackOfficialValues()
    {
        QMap<QString, int> counts;
        for (const ZuVideNode *node : ZuVideNode::allNodes()) {
            if (node->nodeClass() != ZuVideNode::Variable)
                continue;
            DialogWidgetValue2 editor(node->dataTypeId(), node->valueRank());
            // No window is needed here: each value is only put in and read back.
            editor.setValue(node->value());
            ++counts[difference(node->value(), editor.value())];
        }
        qInfo() << counts;
        // The groups add up to 14549 variables. The last four hold the 84 values that do not come
        // back equal, so a change in the editor or in the models moves numbers between the groups
        // and has to be looked at.
        const QMap<QString, int> expected{
            { u"no value"_s, 8626 },
            { u"equal"_s, 5839 },
            { u"ListOfEnumeration as Null"_s, 32 },
            { u"ListOfNodeId as Null"_s, 22 },
            { u"a list of the scalar"_s, 28 },
            { u"ListOfInt32 as ListOfUInt32"_s, 2 },
        };
        QCOMPARE(counts, expected);
    }

    void isNullUntilSomethingIsEntered()
    {
        Editor editor(BaseNodeId::Int32, -1, UaValue(5));
        // The 5 is removed without a signal, and the value is then null, not 0.
        editor.widget.clear();
        QCOMPARE(editor.widget.value(), UaValue());
        QCOMPARE(editor.changes.size(), 0);
        type(u"12a"_s);
        // Text that is typed and removed again leaves no value, whereas the 0 typed next is one.
        type({});
        QCOMPARE(editor.widget.value(), UaValue());
        type(u"0"_s);
        QCOMPARE(editor.widget.value(), UaValue(0));
        // The entered 0 is converted to the new type and comes back as 0.0. An enumeration does
        // not take it over: there the value is null until an entry is chosen.
        editor.widget.setDataType(BaseNodeId::Double);
        QCOMPARE(editor.widget.value(), UaValue(0.0));

        editor.widget.setDataType(UaNodeId(256, 0));
        QCOMPARE(editor.widget.value(), UaValue());
        User::choose(User::field<QComboBox>(&editor.widget), u"Numeric"_s);
        QCOMPARE(editor.widget.value().type(), UaValue::Enumeration);

        editor.widget.setDataType(BaseNodeId::LocalizedText);
        // For a rank of 2 there is no field to type into.
        editor.widget.setValueRank(2);
        QVERIFY(!editor.widget.findChild<QLineEdit *>());
    }

    void whatIsTakenBackIsNoValue()
    {
        const Editor structure(m_sample, -1);
        // The Int32 cell is clicked first, so the Double cell is left and opened anew in each
        // round.
        const auto typeNumber = [&structure](const QString &text, Qt::Key lastKey) {
            structure.click(u"Number [Int32]"_s);
            structure.click(u"Number [Double]"_s);
            type(text);
            press(lastKey);
        };
        // Escape drops a number and also a wrong text, and an empty cell that is confirmed adds
        // nothing. The structure as a whole must therefore still be null after these three.
        typeNumber(u"5"_s, Qt::Key_Escape);
        typeNumber(u"5x"_s, Qt::Key_Escape);
        typeNumber({}, Qt::Key_Return);
        QCOMPARE(structure.widget.value(), UaValue());
        typeNumber(u"0"_s, Qt::Key_Return);
        // Escape returns to the value from before the cell was opened, which is the confirmed 0
        // and no longer null.
        typeNumber(u"5"_s, Qt::Key_Escape);
        QCOMPARE(structure.field(u"Number"_s), UaValue(0.0));

        using enum BaseNodeId;
        // Each of these types has a form of its own, and in each of them one letter that is typed
        // and deleted must leave null.
        for (const BaseNodeId dataType : { Range, EUInformation, Guid, NodeId, QualifiedName }) {
            const Editor editor(dataType, -1);
            type(u"m"_s);
            type({});
            QCOMPARE(editor.widget.value(), UaValue());
        }

        const Editor list(m_sample, 1);
        list.click(u"ListOfSample"_s, GenericValueModel::ButtonColumn);
        const QAbstractItemModel *rows = list.tree->model();
        // Row 0 is the list and its first child the element just added; the button in the
        // element's row removes it again.
        User::click(list.tree, rows->index(0, GenericValueModel::ButtonColumn, rows->index(0, 0)));
        QCOMPARE(list.widget.value().type(), UaValue::ExtensionObject); // an empty list is one
    }

    void wrongTextIsNotValid()
    {
        using enum BaseNodeId;
        // An untouched form is valid. The text is neither a number, a Guid, a node id nor Base64,
        // so each of these forms has to refuse it.
        for (const BaseNodeId dataType : { Double, Range, Guid, NodeId, ByteString }) {
            const Editor editor(dataType, -1);
            QVERIFY(editor.widget.isValid());
            type(u"1,5 €"_s);
            QVERIFY(!editor.widget.isValid());
        }
    }

    void aCellThatIsLeftWithWrongTextKeepsItsValue()
    {
        const TraceLines trace;
        const Editor editor(m_sample, -1);
        // The first text is taken over when Down leaves the cell. The second has a comma and is no
        // number here, so the cell goes back to 2.5 and the refused text is traced once.
        for (const QString &text : { u"2.5"_s, u"22,5"_s }) {
            editor.click(u"Number [Double]"_s);
            type(text);
            press(Qt::Key_Down);
        }
        QCOMPARE(editor.field(u"Number"_s), UaValue(2.5));
        QCOMPARE(trace.text().count(u"\"22,5\""_s), 1);
    }

    void onlyAListOfOneRangeIsEdited()
    {
        const UaExtensionObject range(UaRange(0, 1));
        Editor editor(BaseNodeId::Range, 0, UaValue(QList{ range }));
        User::type(User::field(&editor.widget, "high"), u"2"_s);
        // With rank 0 and a list given, the edited range comes back as a list of one and not as a
        // scalar.
        QCOMPARE(editor.widget.value(), UaValue(QList{ UaExtensionObject(UaRange(0, 2)) }));
        // Two ranges do not fit into one pair of fields, so the fields are locked; an edit would
        // lose the second. An empty value unlocks them.
        editor.widget.setValue(UaValue(QList{ range, range }));
        QVERIFY(!User::field(&editor.widget, "low")->isEnabled());
        editor.widget.setValue({});
        QVERIFY(User::field(&editor.widget, "low")->isEnabled());
    }

    void whileDataTypesAreMissingOnlyPlainValuesAreEdited()
    {
        const UaNodeId missing(99, TestProject::own());
        // The data type is not known, so the given value decides how text is read: after 5.5 the
        // typed 7 becomes the Double 7.0.
        const Editor plain(missing, -1, UaValue(5.5));
        type(u"7"_s);
        QCOMPARE(plain.widget.value(), UaValue(7.0));

        using namespace DataTypes;
        const UaNodeId waiting(98, TestProject::own());
        // This structure is known, but one of its fields has the missing type, so it cannot be
        // taken apart either.
        addStructure(BaseNodeId::Structure, waiting, u"Waiting"_s,
                     { field(u"Count"_s, BaseNodeId::Int32), field(u"Size"_s, missing) });
        const UaValue body(QList{ UaExtensionObject("old"_ba, waiting) });
        for (const UaNodeId &dataType : { missing, waiting }) {
            const Editor structure(dataType, 1, body);
            // A label takes the place of the fields, and the body is passed through untouched.
            QVERIFY(structure.widget.findChild<QLabel *>());
            QCOMPARE(structure.widget.value(), body);
        }
        const Editor amongOthers(m_sample, 1, body);
        const QAbstractItemModel *rows = amongOthers.tree->model();
        // The first element of the list. It is shown as a row, but without rows for its fields.
        const QModelIndex element = rows->index(0, 0, rows->index(0, 0));
        QVERIFY(element.isValid() && !rows->hasChildren(element));
    }

    void makesNoValueOfBillionsOfParts()
    {
        using namespace DataTypes;
        UaNodeId doubled = BaseNodeId::Int32;
        // Each level holds the one below twice, so a value with all its parts would have 2 to the
        // power of 40, about 1.1 trillion, numbers. Creating it has to be given up, or the test
        // would run out of memory.
        for (quint32 level = 0; level < 40; ++level) {
            doubled = addStructure(BaseNodeId::Structure, { 100 + level, TestProject::own() },
                                   u"Doubled"_s, { field(u"A"_s, doubled), field(u"B"_s, doubled) })
                          ->nodeId();
        }
        QVERIFY(!DialogWidgetValue2(doubled, -1).findChild<QTreeView *>());
        QCOMPARE(GenericValueNodeFactory::newValue(doubled), UaValue());
    }

    void aNodeIdMayLieInALockedModel()
    {
        const Editor editor(BaseNodeId::NodeId, -1);
        // The entry is found by its text, made of the index and the URI. The digits typed next are
        // read as a numeric identifier.
        User::choose(User::field<QComboBox>(&editor.widget), u"1: "_s + UaNodeId::namespaceUri(1));
        User::type(&editor.widget, "identifier", u"5001"_s);
        QCOMPARE(editor.widget.value(), UaValue(UaNodeId(5001, 1)));
    }

    void showsAllRowsAtItsLeastHeight()
    {
        Editor editor(m_sample, -1);
        editor.click(u"Times [ListOfDateTime]"_s, GenericValueModel::ButtonColumn);
        // A height of 1 is less than the widget allows, so it ends at its minimum. Less than 500
        // shows that it did shrink, and a scroll bar without a range shows that no row is out of
        // sight.
        editor.widget.resize(700, 1);
        QTRY_VERIFY(editor.widget.height() < 500);
        QTRY_COMPARE(editor.tree->verticalScrollBar()->maximum(), 0);
    }

    void keepsANamespaceAboveTheLimit()
    {
        const quint16 own = TestProject::own();
        for (const auto &[dataType, value] :
             { std::pair(BaseNodeId::NodeId, UaValue(UaNodeId(7, own))),
               std::pair(BaseNodeId::QualifiedName, UaValue(UaQualifiedName(u"a"_s, own))) }) {
            DialogWidgetValue2 editor(dataType, -1);
            // The value is set before the limit, so its namespace has to stay in the box although
            // it lies above the limit of 1.
            editor.setValue(value);
            editor.setMaxNamespaceIndex(1);
            QCOMPARE(editor.value(), value);
            editor.clear();
            // Once the value is cleared, nothing needs the entry any more and it must not be
            // offered; findData() gives -1 for that.
            for (const QComboBox *box : editor.findChildren<QComboBox *>())
                QCOMPARE(box->findData(int(own)), -1);
        }
    }

    void followsADataTypeToItsNewNodeId()
    {
        const UaNodeId before(2, TestProject::own());
        const UaNodeId after(3, TestProject::own());
        UaDataType *point
            = DataTypes::addStructure(BaseNodeId::Structure, before, u"Point"_s,
                                      { DataTypes::field(u"X"_s, BaseNodeId::Double) });
        Editor editor(before, 1);
        // The editor was made with the old id and is not told of the new one. Elements added from
        // now on still have to carry the new id.
        point->setNodeId(after);
        for (int round = 0; round < 2; ++round) { // in the list that is shown, then in a new one
            editor.click(u"ListOfPoint"_s, GenericValueModel::ButtonColumn);
            QCOMPARE(editor.widget.value().extensionObject().identifier(), after);
            editor.widget.setValue({});
        }
    }

    /// A typed data type counts when its field loses the focus.
    void isReplacedByTheClickThatEntersIt()
    {
        QWidget form;
        auto *layout = new QVBoxLayout(&form);
        auto *type = new QLineEdit;
        auto *value = new DialogWidgetValue2(BaseNodeId::Range, -1);
        layout->addWidget(type);
        layout->addWidget(value);
        // The press on the range's field takes the focus from the line, which sends
        // editingFinished and replaces that very field in the middle of the click.
        connect(type, &QLineEdit::editingFinished, value,
                [value] { value->setDataType(BaseNodeId::String); });
        User::show(&form);
        User::type(type, u"String"_s);

        const QPointer clicked = User::field(value, "high");
        QTest::mouseClick(clicked, Qt::LeftButton);
        // The field must be hidden at once but still exist, because the mouse event is being
        // delivered to it; deleting it there would crash. It goes away later, which sets the
        // QPointer to null.
        QVERIFY(clicked && !clicked->isVisible());
        QTRY_VERIFY(!clicked);
    }

    void keepsItsPlaceInTheTabOrder()
    {
        // The form comes first, so its children on the stack are destroyed before it and leave its
        // list of children. In the other order the form would try to delete them itself.
        QWidget form;
        QVBoxLayout layout(&form);
        QLineEdit before(&form);
        DialogWidgetValue2 editor(BaseNodeId::Int32, -1, &form);
        QLineEdit after(&form);
        for (QWidget *row : QList<QWidget *>{ &before, &editor, &after })
            layout.addWidget(row);
        // The fields for the range are created after the line that follows the editor, and Qt puts
        // new widgets at the end of the tab order. They have to be moved to the editor's place.
        editor.setDataType(BaseNodeId::Range);
        User::show(&form);
        before.setFocus();
        // After the last widget Tab starts again at the first, which closes the round.
        for (const QWidget *next : QList<QWidget *>{
                 User::field(&editor, "low"), User::field(&editor, "high"), &after, &before }) {
            press(Qt::Key_Tab);
            QCOMPARE(QApplication::focusWidget(), next);
        }
    }

    void tabWalksThroughTheCellsAndOn()
    {
        QWidget form;
        QVBoxLayout layout(&form);
        QLineEdit before(&form);
        DialogWidgetValue2 editor(UaNodeId(12171, 0), -1, &form); // ComplexNumberType
        QLineEdit after(&form);
        for (QWidget *row : QList<QWidget *>{ &before, &editor, &after })
            layout.addWidget(row);
        User::show(&form);
        before.setFocus();
        // Tab from the line before lands in the first cell, ready for typing. The Tab after the 2
        // finds no further cell and goes on to the line behind the editor.
        press(Qt::Key_Tab);
        for (const QString &text : { u"1"_s, u"2"_s }) {
            type(text);
            press(Qt::Key_Tab);
        }
        QCOMPARE(valueSummary(editor.value(), {}), u"(1; 2)"_s);
        QCOMPARE(QApplication::focusWidget(), &after);
        // Going back enters the last cell and not the first, so the 3 replaces the 2.
        press(Qt::Key_Backtab);
        type(u"3"_s);
        press(Qt::Key_Tab);
        QCOMPARE(valueSummary(editor.value(), {}), u"(1; 3)"_s);
    }

    void backtabComesToTheEndOfAList()
    {
        const Editor editor(UaNodeId(12171, 0), 1); // ComplexNumberType
        for (int element = 0; element < 2; ++element)
            editor.click(u"ListOfComplexNumberType"_s, GenericValueModel::ButtonColumn);
        // A widget that already has the focus gets no focus event from setFocus(), so the focus is
        // taken away first. The reason then tells the tree to start at its end.
        editor.tree->clearFocus();
        editor.tree->setFocus(Qt::BacktabFocusReason);
        type(u"3"_s);
        press(Qt::Key_Return);
        const UaGenericValue last
            = editor.widget.value().listOfExtensionObjects().last().genericeValue();
        // The last cell is the second part of the second number, so the 3 has to be found there.
        QCOMPARE(last.field(u"Imaginary"_s), UaValue(3.0F));
    }

    /// Structures in structures are closed at first, and a list may be empty.
    void tabOpensClosedRows()
    {
        using namespace DataTypes;
        const UaNodeId complexNumber(12171, 0);
        const UaNodeId filter(4, TestProject::own());
        // Two empty lists enclose two structures. Tab has to pass the lists, which have no cell to
        // type in, and open the structures.
        addStructure(BaseNodeId::Structure, filter, u"Filter"_s,
                     { field(u"Poles"_s, complexNumber, 1), field(u"Gain"_s, complexNumber),
                       field(u"Offset"_s, complexNumber), field(u"Zeros"_s, complexNumber, 1) });
        QWidget form;
        QVBoxLayout layout(&form);
        DialogWidgetValue2 editor(filter, -1, &form);
        QLineEdit after(&form);
        layout.addWidget(&editor);
        layout.addWidget(&after);
        User::show(&form);
        after.setFocus();
        // The line is the last widget of the form, so Tab goes round to the start of the editor.
        press(Qt::Key_Tab);
        for (const QString &text : { u"1"_s, u"2"_s, u"3"_s, u"4"_s }) {
            type(text);
            press(Qt::Key_Tab);
        }
        QCOMPARE(QApplication::focusWidget(), &after);
        // Going back has to skip the empty list at the end and reach the last number, where the 5
        // replaces the 4.
        press(Qt::Key_Backtab);
        type(u"5"_s);
        press(Qt::Key_Return);
        QCOMPARE(valueSummary(editor.value(), {}), u"(Empty Array; (1; 2); (3; 5); Empty Array)"_s);
    }

    void tabEndsWithAList()
    {
        QWidget form;
        QVBoxLayout layout(&form);
        DialogWidgetValue2 editor(BaseNodeId::LocalizedText, 1, &form);
        QLineEdit after(&form);
        layout.addWidget(&editor);
        layout.addWidget(&after);
        User::show(&form);
        after.setFocus();
        press(Qt::Key_Tab);
        type(u"Off"_s);
        // The texts have more than one cell in a row, so it may take several steps to get out. The
        // limit ends the loop if Tab keeps adding rows, and the length of 1 shows that it added
        // none.
        for (int cells = 0; cells < 3 && QApplication::focusWidget() != &after; ++cells)
            press(Qt::Key_Tab);
        QCOMPARE(QApplication::focusWidget(), &after);
        QCOMPARE(editor.value().arrayLength(), 1);
    }

    void typingReplacesANumberAfterAClickOrTwo()
    {
        const Editor editor(UaNodeId(12171, 0), -1); // ComplexNumberType
        const QString name = u"Real [Float]"_s;
        const auto typeNumber = [&](const QString &text) {
            // Sent letter by letter to whichever widget has the focus, because the first letter
            // may open a cell and the next ones then belong to its field. User::type() would
            // replace the text by itself and hide a mistake.
            for (const QChar letter : text) // the first one may open the cell
                QTest::keyClick(QApplication::focusWidget(), letter.toLatin1());
            press(Qt::Key_Return);
            return editor.field(u"Real"_s).getFloat();
        };
        editor.click(name);
        QCOMPARE(typeNumber(u"23"_s), 23.F);
        editor.click(name);
        QCOMPARE(typeNumber(u"124.5"_s), 124.5F);

        // Leaves the cell of the first number, so the double click below meets a closed one.
        editor.click(u"Imaginary [Float]"_s);
        const QPoint cell = editor.tree->visualRect(editor.cell(name)).topLeft() + QPoint(9, 9);
        const QPoint place = editor.tree->viewport()->mapTo(&editor.widget, cell);
        // Sent to the window and not to a widget, so that each click goes to whatever lies under
        // the mouse at that moment, as the first click may put a field there.
        const auto clickTwice
            = [&] { QTest::mouseDClick(editor.widget.windowHandle(), Qt::LeftButton, {}, place); };
        clickTwice();
        // The double click that opens the cell leaves its whole text to be replaced, so 30.5 takes
        // the place of 124.5.
        QCOMPARE(typeNumber(u"30.5"_s), 30.5F);
        editor.click(name);
        clickTwice(); // much later: it is for the text in the cell
        // In a cell that is already open the double click works on the text, so the typed letters
        // do not replace all of the 30.5.
        QVERIFY(typeNumber(u"7.5"_s) != 7.5F);
    }

    void theFourthFastClickReachesTheCell()
    {
        QPushButton button;
        QMouseEvent press(QEvent::MouseButtonPress, { 9, 9 }, { 9, 9 }, Qt::LeftButton,
                          Qt::LeftButton, {});
        FurtherClicks clicks;
        // This press is the first click. The second and third are kept from the button, and the
        // fourth goes through and presses it down.
        clicks.begin(press);
        clicks.keepFrom(&button);
        for (const bool isReached : { false, false, true }) {
            QApplication::sendEvent(&button, &press);
            QCOMPARE(button.isDown(), isReached);
        }
    }

    void aDoubleClickReachesOptionsAndDates()
    {
        // The window gets the clicks, so the second one can reach the editor that the first one
        // opened.
        const auto doubleClick = [](const Editor &editor, const QString &row) {
            const QPoint place = editor.tree->visualRect(editor.cell(row)).center();
            QTest::mouseDClick(editor.widget.windowHandle(), Qt::LeftButton, {},
                               editor.tree->viewport()->mapTo(&editor.widget, place));
        };
        const Editor permission(UaNodeId(96, 0), -1);
        doubleClick(permission, u"Permissions [PermissionType]"_s);
        const QWidget *list = QApplication::activePopupWidget();
        QVERIFY(list);
        // Letting go over the first option checks it, and the first option is bit 0, so the field
        // becomes 1. Escape then closes the popup.
        QTest::mouseRelease(list->findChild<QAbstractItemView *>()->viewport(), Qt::LeftButton, {},
                            { 9, 9 });
        QCOMPARE(permission.field(u"Permissions"_s).getUInt32(), 1U);
        press(Qt::Key_Escape);

        const Editor annotation(UaNodeId(891, 0), -1);
        doubleClick(annotation, u"AnnotationTime [UtcTime]"_s);
        const auto *time = annotation.widget.findChild<QDateTimeEdit *>();
        // The click in the middle of the cell has to choose the part of the date below the mouse,
        // which is not the year.
        QVERIFY(time->currentSection() != QDateTimeEdit::YearSection);
    }

    void tabKeepsCellsInSight()
    {
        QScrollArea form;
        form.setWidget(new DialogWidgetValue2(UaNodeId(338, 0), -1, &form)); // BuildInfo
        User::show(&form);
        // Only about three lines of text fit in, so the form has to scroll along with the focus. A
        // cell outside of the visible part has an empty visible region.
        form.resize(form.width(), 3 * form.fontMetrics().height());
        form.widget()->setFocus();
        for (int cell = 0; cell < 5; ++cell) {
            press(Qt::Key_Tab);
            QVERIFY(!QApplication::focusWidget()->visibleRegion().isEmpty());
        }
    }

    void aUnionsFieldIsTyped()
    {
        const Editor editor(TestProject::node("AutoID/", 3020)->nodeId(), -1); // ScanData
        editor.click(u"Null"_s, GenericValueModel::NameColumn);
        // The letters choose the option of that name in the box, and Tab goes on to the cell for
        // its value.
        QTest::keyClicks(QApplication::focusWidget(), u"String"_s);
        press(Qt::Key_Tab);
        type(u"abc"_s);
        press(Qt::Key_Backtab);
        QCOMPARE(User::field<QComboBox>(editor.tree)->currentText(), u"String");
        // The box is changed to Null but left with Escape, so the choice and the text that belongs
        // to it must both come back.
        QTest::keyClicks(QApplication::focusWidget(), u"Null"_s);
        press(Qt::Key_Escape);
        QCOMPARE(valueSummary(editor.widget.value(), {}), u"String: abc"_s);
    }

    void whatIsTypedIsAValueAlsoWhenItReadsTheSame()
    {
        const Editor editor(UaNodeId(12171, 0), -1); // ComplexNumberType
        QVERIFY(editor.widget.value().type() == UaValue::Null);
        // The cell of a missing value shows the default text. Typing exactly this text still is an
        // entry: it gives one signal and turns null into a structure of zeros.
        type(User::field<QLineEdit>(editor.click(u"Real [Float]"_s))->text());
        QCOMPARE(editor.changes.size(), 1);
        QCOMPARE(valueSummary(editor.widget.value(), {}), u"(0; 0)"_s);
    }

    void composingThatIsGivenUpChangesNothing_data()
    {
        QTest::addColumn<QString>("entered");
        QTest::addColumn<int>("times");
        // The second round starts from what the first one left behind, so a leftover of the first
        // would show. The other row begins with no value, which must not become 0.
        QTest::newRow("a value, twice") << u"2.5"_s << 2;
        QTest::newRow("no value") << QString() << 1;
    }
    void composingThatIsGivenUpChangesNothing()
    {
        QFETCH(const QString, entered);
        QFETCH(const int, times);
        const Editor editor(UaNodeId(12171, 0), -1); // ComplexNumberType
        editor.click(u"Real [Float]"_s);
        if (!entered.isEmpty())
            type(entered);
        press(Qt::Key_Return); // leaves the cell selected
        const UaValue value = editor.widget.value();
        for (int time = 0; time < times; ++time) {
            // An input method first shows letters that are not yet part of the text. The empty
            // event after it removes them without committing anything, as when the user gives up.
            QInputMethodEvent composing(u"ni"_s, {});
            QCoreApplication::sendEvent(QApplication::focusWidget(), &composing);
            QInputMethodEvent givenUp;
            // The focus is asked for again, since composing may have opened a field in the cell.
            QCoreApplication::sendEvent(QApplication::focusWidget(), &givenUp);
        }
        press(Qt::Key_Return);
        QVERIFY(editor.widget.value() == value);
    }

    void editsAnEnumerationField()
    {
        const ZuVideNode *variable = TestProject::node("MachineVision", 6049);
        Editor editor(variable);
        editor.widget.setMaxNamespaceIndex(variable->nodeId().namespaceIndex());
        const QString state = u"State [SystemStateDataType]"_s;
        QCOMPARE(editor.cell(state).data().toString(), u"NST_6"_s);
        QCOMPARE(User::field<QComboBox>(editor.click(state))->currentText(), u"NST_6"_s);
        // The keys go through the rows and come back to the same one. They must not move through
        // the options of the box, which would change the state.
        for (const Qt::Key key : { Qt::Key_Down, Qt::Key_Up, Qt::Key_Up, Qt::Key_Down })
            press(key);
        QCOMPARE(editor.tree->currentIndex(), editor.cell(state));
        QCOMPARE(editor.changes.size(), 0);
        QCOMPARE(editor.widget.value(), variable->value());

        User::choose(User::field<QComboBox>(editor.tree->indexWidget(editor.cell(state))),
                     u"SBY_2"_s);
        QCOMPARE(editor.changes.size(), 1);
        QCOMPARE(editor.field(u"State"_s).getInt(), 2);
        // The choice sets this one field and must not fill in its empty neighbour.
        QVERIFY(editor.field(u"StateDescription"_s).isNull());
    }

    void offersTheFieldsInPlaceOfABodyThatDoesNotFitThem()
    {
        // These bytes cannot be split into the fields of the structure. The fields are offered all
        // the same, and opening a cell keeps the bytes.
        const UaValue body(QList{ UaExtensionObject("old"_ba, m_sample) });
        const Editor editor(m_sample, 1, body);
        editor.click(u"Number [Double]"_s);
        QCOMPARE(editor.widget.value(), body);
        // The first entry replaces the bytes by a structure that is built from the fields.
        type(u"2.5"_s);
        const UaExtensionObject entered = editor.widget.value().extensionObject();
        QCOMPARE(entered.genericeValue().field(u"Number"_s), UaValue(2.5));
    }

    void keepsWhatCanBeReadOfAnXmlBody_data()
    {
        QTest::addColumn<QString>("xmlNamespace");
        // The same body has to be readable whichever of the three namespaces its elements are in.
        QTest::newRow("types") << NamespaceGlobals::typesNamespace(TestProject::own());
        QTest::newRow("model") << UaNodeId::namespaceUri(TestProject::own());
        QTest::newRow("OPC UA") << NamespaceGlobals::Schema_OPC_UA_Types;
    }

    void keepsWhatCanBeReadOfAnXmlBody()
    {
        QFETCH(QString, xmlNamespace);
        // Gone is no field of the structure, whereas Kind is one and can be read.
        const QDomDocument body = XmlText::toDocument(
            u"<Sample xmlns='%1'><Gone>7</Gone><Kind>1</Kind></Sample>"_s.arg(xmlNamespace));
        UaValue value;
        value.toExtensionObject(UaExtensionObject(body.documentElement(), m_sample));
        const Editor editor(m_sample, -1, value);
        // The body stays as it is until something is typed. Then a structure takes its place that
        // holds the new number and still the 1 from Kind.
        QCOMPARE(editor.widget.value(), value);
        editor.click(u"Number [Double]"_s);
        type(u"2.5"_s);
        QCOMPARE(editor.field(u"Number"_s), UaValue(2.5));
        QCOMPARE(editor.field(u"Kind"_s).getInt(), 1);
    }

    void setsAnOptionalField()
    {
        const ZuVideNode *variable = TestProject::node("Machinery/Result/", 6026);
        const Editor editor(variable);
        QWidget *cell = editor.click(u"AcquisitionDuration [Duration]"_s);
        // The field is null at first; this button makes it a value that can be typed.
        User::click(cell, u"Null"_s);
        // The number has ten digits. Written with the six digits that QString::number() uses by
        // default it would come back as 1234570.
        User::type(User::field<QLineEdit>(cell), u"1234567.125"_s);

        UaGenericValue expected = variable->value().extensionObject().genericeValue();
        expected.setField(u"AcquisitionDuration"_s, UaValue(1234567.125));
        QCOMPARE(editor.widget.value(), GenericValueNodeFactory::valueOf(expected));
    }

    void anOptionalStructureBecomesNullAndComesBack()
    {
        UaGenericValue sample(m_sample);
        sample.setField(u"Limits"_s, GenericValueNodeFactory::newValue(BaseNodeId::Range));
        const UaValue given = GenericValueNodeFactory::valueOf(sample);
        const Editor editor(m_sample, -1, given);
        const QString limits = u"Limits [Range]"_s;
        // The opened cell is itself the button. It is clicked twice below, so it has to survive
        // the change to null.
        auto *null = qobject_cast<QAbstractButton *>(editor.click(limits));
        User::click(null);
        QVERIFY(editor.field(u"Limits"_s).isNull());
        QCOMPARE(editor.cell(limits).data().toString(), u"Null"_s);
        // The second click has to bring back the structure that the first one took away. Each
        // click is one change.
        User::click(null);
        QCOMPARE(editor.widget.value(), given);
        QCOMPARE(editor.changes.size(), 2);
    }

    void aLeafSumsUpItsStructure()
    {
        const Editor editor(m_sample, -1);
        const QString limits = u"Limits [Range]"_s;
        User::type(editor.click(limits), "high", u"2.5"_s);
        // The lower end was not typed and shows its default of 0. The text of the row has to
        // follow the entry in the cell.
        QCOMPARE(editor.cell(limits).data().toString(), u"0 … 2.5"_s);

        UaUnion scan(TestProject::node("AutoID/", 3020)->nodeId());
        scan.setField(u"String"_s, UaValue(u"abc"_s));
        QCOMPARE(valueSummary(GenericValueNodeFactory::valueOf(scan), {}), u"String: abc"_s);
    }

    void visitedCellsStayAsTheyAre()
    {
        UaGenericValue sample(m_sample);
        UaValue unlisted;
        unlisted.toEnumeration(77);
        UaValue words;
        words.toListOfString({ u"a,b"_s, {} });
        // One value per field, each hard to carry through a cell: a NaN, an enumeration number
        // without a name, a list with a comma and a null string in it, a null list, and a range
        // that starts with NaN.
        sample.setValues({ UaValue(qQNaN()), UaValue(7), UaValue(UaStatusCode(0x80000000)),
                           unlisted, words, UaValue(), UaValue(UaRange(qQNaN(), 1)) });
        const UaValue given = GenericValueNodeFactory::valueOf(sample);
        const Editor editor(m_sample, -1, given);
        editor.click(u"Number [Double]"_s);
        // Six steps lead from the first of the seven rows to the last, and each cell on the way is
        // opened and left without typing.
        for (int row = 0; row < 6; ++row)
            press(Qt::Key_Down);
        const QModelIndex limits = editor.cell(u"Limits [Range]"_s);
        QCOMPARE(editor.tree->currentIndex(), limits);
        const QWidget *tall = editor.tree->indexWidget(limits);
        // The row has to grow until the fields of the range fit in, which may take a pass of the
        // event loop.
        QTRY_VERIFY(tall->height() >= tall->sizeHint().height());
        QCOMPARE(editor.changes.size(), 0);

        editor.click(u"Number [Int32]"_s);
        type(u"8"_s);
        // isSameValue() is used because the structure holds NaN, which is unequal to itself in an
        // ordinary comparison of numbers.
        QVERIFY(!isSameValue(editor.widget.value(), given));
        press(Qt::Key_Escape);
        QVERIFY(isSameValue(editor.widget.value(), given));
    }

    void editsCellsOfSeveralFields()
    {
        using namespace DataTypes;
        const UaNodeId access(4, TestProject::own());
        addStructure(BaseNodeId::Structure, access, u"Access"_s,
                     { field(u"Node"_s, BaseNodeId::NodeId), field(u"Level"_s, UaNodeId(15031, 0)),
                       field(u"Key"_s, BaseNodeId::ByteString) });
        const Editor editor(access, -2);
        User::type(User::field(editor.click(u"Node [NodeId]"_s), "identifier"), u"85"_s);
        QAbstractItemModel *bits
            = User::field<QComboBox>(editor.click(u"Level [AccessLevelType]"_s))->model();
        // The second option is bit 1, so checking it gives the level 2.
        bits->setData(bits->index(1, 0), Qt::Checked, Qt::CheckStateRole);
        QWidget *key = editor.click(u"Key [ByteString]"_s);
        User::click(key, u"Base64"_s);
        // YQBi is Base64 for the three bytes a, zero and b. The zero shows that the bytes are not
        // cut off like a C string.
        User::type(User::field<QLineEdit>(key), u"YQBi"_s);
        QCOMPARE(editor.field(u"Key"_s), UaValue("a\0b"_ba));
        // The arrow key has to move to the row above even if the focus is on a button inside the
        // cell.
        User::button(key, u"..."_s)->setFocus();
        press(Qt::Key_Up);
        QCOMPARE(editor.tree->currentIndex(), editor.cell(u"Level [AccessLevelType]"_s));
        // The rank of -2 allows scalars as well as arrays, and entering fields gives a scalar.
        QCOMPARE(editor.widget.value().arrayType(), UaValue::Scalar);
        QCOMPARE(editor.field(u"Node"_s), UaValue(UaNodeId(85, 0)));
        QCOMPARE(editor.field(u"Level"_s), UaValue(quint8(2)));
    }

    void addsAndRemovesElements()
    {
        const Editor editor(m_sample, -1);
        const QString times = u"Times [ListOfDateTime]"_s;
        editor.click(times, GenericValueModel::ButtonColumn);
        editor.click(times, GenericValueModel::ButtonColumn);
        QCOMPARE(editor.field(u"Times"_s).listOfDateTime().size(), 2);
        // The name finds the first of the equal rows each time, so both are removed. With the two
        // additions that makes four changes.
        editor.click(u"DateTime"_s, GenericValueModel::ButtonColumn);
        editor.click(u"DateTime"_s, GenericValueModel::ButtonColumn);
        QCOMPARE(editor.changes.size(), 4);
        // Without its last element the list becomes null. An empty list is something else and is
        // set with the button in the cell.
        QVERIFY(editor.field(u"Times"_s).isNull());
        User::click(qobject_cast<QAbstractButton *>(editor.click(times)));
        QCOMPARE(editor.cell(times).data().toString(), u"Empty Array"_s);
    }

    /// Another row is below the mouse when the button is let go.
    void aClickMayCloseATallCell()
    {
        using namespace DataTypes;
        const UaNodeId shape(5, TestProject::own());
        addStructure(BaseNodeId::Structure, shape, u"Shape"_s,
                     { field(u"Picture"_s, BaseNodeId::ByteString),
                       field(u"Sides"_s, BaseNodeId::Double, 1) });
        const Editor editor(shape, -1);
        // A double click counts once: the second one would hit another row.
        const auto clickTwice = [&editor](const QString &row) {
            // Opens the tall cell. The click on the button in the row below closes it, and the
            // rows move up under the mouse.
            QVERIFY(editor.click(u"Picture [ByteString]"_s));
            const QModelIndex button = editor.cell(row, GenericValueModel::ButtonColumn);
            // The place is measured while the tall cell is still open, so the double click that
            // follows meets whatever row has moved there.
            const QPoint place = editor.tree->visualRect(button).center();
            editor.click(row, GenericValueModel::ButtonColumn);
            QTest::mouseDClick(editor.tree->viewport(), Qt::LeftButton, {}, place);
            QTest::mouseRelease(editor.tree->viewport(), Qt::LeftButton, {}, place);
        };
        // Each round may add just one element, even though the button is hit by a click and then a
        // double click. One removal at the end leaves 4 of the 5.
        for (int count = 1; count < 6; ++count) {
            clickTwice(u"Sides [ListOfDouble]"_s);
            QCOMPARE(editor.field(u"Sides"_s).listOfDouble().size(), count);
        }
        clickTwice(u"Double"_s);
        QCOMPARE(editor.field(u"Sides"_s).listOfDouble().size(), 4);
    }

    void doubleClickRemovesOneEntry()
    {
        const Editor editor(m_sample, -1);
        for (int count = 0; count < 3; ++count)
            editor.click(u"Times [ListOfDateTime]"_s, GenericValueModel::ButtonColumn);
        const QModelIndex button = editor.cell(u"DateTime"_s, GenericValueModel::ButtonColumn);
        // Taken before the first click, after which the next entry moves to this place. The double
        // click must not remove that one too, so 2 of the 3 entries are left.
        const QPoint place = editor.tree->visualRect(button).center();
        editor.click(u"DateTime"_s, GenericValueModel::ButtonColumn);
        QTest::mouseDClick(editor.tree->viewport(), Qt::LeftButton, {}, place);
        QTest::mouseRelease(editor.tree->viewport(), Qt::LeftButton, {}, place);
        QCOMPARE(editor.field(u"Times"_s).listOfDateTime().size(), 2);
    }

    void keepsEntriesThatCannotBeTakenApart()
    {
        const UaExtensionObject body("abc"_ba, UaNodeId(99, TestProject::own()));
        // The type of this body is unknown, so the element has no fields to show.
        const Editor editor(m_sample, 1, UaValue(QList{ body }));
        editor.click(u"ListOfSample"_s, GenericValueModel::ButtonColumn);
        QCOMPARE(editor.widget.arrayDimensions(), { 2 });
        const UaValue list = editor.widget.value();
        // Adding an element rebuilds the list, and the unreadable body has to stay in front with
        // its bytes and its type, followed by a structure with default values.
        QCOMPARE(list.listOfExtensionObjects().first(), body);
        QCOMPARE(list.listOfExtensionObjects().last().genericeValue(), UaGenericValue(m_sample));
    }

    void choosesTheFieldOfAUnion()
    {
        const UaNodeId dataType = TestProject::node("AutoID/", 3020)->nodeId();
        const Editor editor(dataType, -1, GenericValueNodeFactory::newValue(dataType));
        auto *chooser = qobject_cast<QComboBox *>(editor.click(u"Null"_s, 0));
        QStringList offered;
        for (int i = 0; i < chooser->count(); ++i)
            offered.append(chooser->itemText(i));
        // A union offers its fields and, in front of them, Null for none of them.
        QCOMPARE(offered.join(u' '), u"Null ByteString String Epc Custom"_s);

        User::choose(chooser, u"String"_s);
        User::type(User::field<QLineEdit>(editor.click(u"String [String]"_s)), u"abc"_s);
        const UaUnion chosen = editor.widget.value().extensionObject().genericUnion();
        QCOMPARE(chosen.field()->name(), u"String"_s);
        QCOMPARE(chosen.value(), UaValue(u"abc"_s));

        // The row is now named after the chosen field. Going back to Null drops the text and
        // leaves an empty union of the same data type.
        User::choose(qobject_cast<QComboBox *>(editor.click(u"String [String]"_s, 0)), u"Null"_s);
        QCOMPARE(editor.widget.value().extensionObject().genericUnion(),
                 UaUnion(chosen.dataTypeId()));
    }

    void aListGivesItsFirstEntryAndAValueItsList()
    {
        DialogWidgetGenericValue tree;
        const UaGenericValue sample(m_sample);
        tree.setValue(sample);
        // The single and the list form can be mixed: one value is read as a list of one, and of a
        // list the first entry is given.
        QCOMPARE(tree.values(), { sample });
        tree.setValues({ sample, sample });
        QCOMPARE(tree.value(), sample);

        const UaUnion none(TestProject::node("AutoID/", 3020)->nodeId());
        UaUnion text = none;
        text.setField(u"String"_s, UaValue(u"abc"_s));
        tree.setUnion(text);
        QCOMPARE(tree.genericUnions(), { text });
        tree.setUnions({ none, text });
        // The first entry counts even if it has no field chosen; the second one is not searched
        // for.
        QCOMPARE(tree.genericUnion(), none);
    }

    void editsAListOfTexts()
    {
        const Editor editor(ZuVideNode::findNode(UaNodeId(7591, 0)));
        const auto texts = [&editor] {
            QStringList shown;
            // The value is held for the whole loop. As a temporary inside the range expression it
            // would, up to C++20, be gone before the first pass.
            for (const UaValue list = editor.widget.value();
                 const UaLocalizedText &text : list.listOfLocalizedTexts())
                shown.append(text.text());
            return shown.join(u' ');
        };
        // Numeric stands first, so moving it up does nothing. Moving it down puts it behind
        // String, and removing Opaque leaves three texts, so only two changes are counted.
        editor.click(u"Numeric"_s, ArrayModel::UpColumn);
        editor.click(u"Numeric"_s, ArrayModel::DownColumn);
        editor.click(u"Opaque"_s, ArrayModel::RemoveColumn);
        QCOMPARE(texts(), u"String Numeric Guid"_s);
        QCOMPARE(editor.changes.size(), 2);
        QCOMPARE(editor.widget.arrayDimensions(), { 3 });

        // Row 3 comes after the three texts and is the empty one for a new entry. The text counts
        // while it is typed, and Escape takes the whole entry away again.
        User::click(editor.tree, editor.tree->model()->index(3, 0, editor.tree->rootIndex()));
        type(u"Dropped"_s);
        QCOMPARE(texts(), u"String Numeric Guid Dropped"_s);
        press(Qt::Key_Escape);
        // Escape leaves the row selected, so F2 can open the same cell again.
        press(Qt::Key_F2);
        type(u"New"_s);
        press(Qt::Key_Return);
        QCOMPARE(texts(), u"String Numeric Guid New"_s);
    }
};

QTEST_MAIN(tst_DialogWidgetValue2)
#include "tst_dialogwidgetvalue2.moc"
