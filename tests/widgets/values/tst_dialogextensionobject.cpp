/*
 * Checks the ways to edit arguments, ranges, units and plain values. Most tests fill the extension
 * object dialog, page through it and compare the objects it gives back with the ones it was given.
 * Two of them reach that dialog through the "..." button of a value editor, and the last ones
 * cover the line for an argument in a grid and the editor for built-in types. A common thread is
 * that an untouched or refused entry leaves the old value as it was.
 */
#include "core/uaeuinformation.h"
#include "core/uarange.h"
#include "documentation/nodedocumentation.h"
#include "support/datatypes.h"
#include "support/messages.h"
#include "support/testproject.h"
#include "support/user.h"
#include "widgets/choosers/dialogwidgettype.h"
#include "widgets/fields/dialogwidgetarraydimensions.h"
#include "widgets/values/dialogextensionobject.h"
#include "widgets/values/dialogwidgetargumentline.h"
#include "widgets/values/dialogwidgetvalue.h"
#include "widgets/values/dialogwidgetvalue2.h"

#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QSignalSpy>

using namespace Qt::StringLiterals;

/// The dialog, the fields that open it, and the other editor of an argument.
class tst_DialogExtensionObject : public QObject
{
    Q_OBJECT

    const TestProject m_project{ {} };

    static QString position(const QDialog *dialog)
    {
        return User::field<QLabel>(dialog, "position")->text();
    }
    static QLineEdit *name(const QWidget *parent)
    {
        return User::field<QLineEdit>(parent, "argumentName");
    }

private slots:
    void changesOnlyWhatWasEdited()
    {
        const UaValue arguments = ZuVideNode::findNode(UaNodeId(11586, 0))->value();
        DialogWidgetValue2 editor(BaseNodeId::Argument, 1);
        const QSignalSpy changes(&editor, &DialogWidgetValue2::valueChanged);
        editor.setValue(arguments);
        // The line shows one entry for each of the two arguments in the list.
        QCOMPARE(User::field<QLineEdit>(&editor)->text(), u"296;296;"_s);
        User::show(&editor);

        // The handler has to be in place before the click, because it works on the dialog while
        // that is open. The dialog starts on the last argument, hence 2/2.
        const User::NextDialog<QDialog> paging([](QDialog *dialog) {
            QCOMPARE(position(dialog), u"Number 2/2"_s);
            QCOMPARE(name(dialog)->text(), u"Length"_s);
            User::click(dialog, u"Previous"_s);
            User::click(dialog, u"OK"_s);
        });
        User::click(&editor, u"..."_s);
        QVERIFY(paging.came());
        QCOMPARE(editor.value(), arguments);
        // Paging back and confirming without an edit must not count as a change, or a mere look at
        // the arguments would mark them as edited.
        QCOMPARE(changes.size(), 0);

        const User::NextDialog<QDialog> renaming([](QDialog *dialog) {
            User::type(name(dialog), u"Count"_s);
            User::click(dialog, u"OK"_s);
        });
        User::click(&editor, u"..."_s);
        // The expected list is made from the original one with only the last name replaced, so the
        // comparison also fails if any other part of an argument gets lost on the way through the
        // dialog.
        QList<UaExtensionObject> expected = arguments.listOfExtensionObjects();
        UaArgument count = expected.last().argument();
        count.setName(u"Count"_s);
        expected.last().setArgument(count);
        QCOMPARE(editor.value(), UaValue(expected));
        QCOMPARE(changes.size(), 1);
        QCOMPARE(editor.arrayDimensions(), { 2 });
    }

    void argumentsGetNoTypeOfAHigherModel()
    {
        const UaNodeId point(2, TestProject::own());
        DataTypes::addStructure(BaseNodeId::Structure, point, u"Point"_s, {});
        // The type lies in the project's own namespace. With the limit 0 its typed name must not
        // lead to its node id, with the limit raised to that namespace it must.
        for (const quint16 limit : { quint16(0), TestProject::own() }) {
            DialogWidgetValue2 editor(BaseNodeId::Argument, 1);
            editor.setMaxNamespaceIndex(limit);
            User::show(&editor);
            const User::NextDialog<QDialog> dialog([&](QDialog *opened) {
                auto *type = User::field<DialogWidgetType>(opened);
                User::type(User::field<QLineEdit>(type), u"Point"_s);
                QTest::keyClick(User::field<QLineEdit>(type), Qt::Key_Return);
                QCOMPARE(type->nodeId() == point, limit > 0);
            });
            User::click(&editor, u"..."_s);
            QVERIFY(dialog.came());
        }
    }

    void keepsDocumentationAndUnloadedType()
    {
        UaArgument argument(u"a"_s, {}, UaNodeId(999999, 0), 2, { 2, 3 });
        argument.setDocumentation(
            NodeDocumentation::NodeDocumentation::fromString(u"Explains it."_s).release());
        // Kept as text before the dialog edits anything, so the later comparison is one of content
        // and not of pointers.
        const QString documentation = argument.documentation()->toString();
        DialogExtensionObject dialog({ UaExtensionObject(argument) });
        // No node has this id, so the field shows the id itself in place of a name, and the
        // argument must still keep it.
        QCOMPARE(User::field<QComboBox>(User::field<DialogWidgetType>(&dialog))->currentText(),
                 u"i=999999"_s);
        User::type(name(&dialog), u"b"_s);
        // Next on the last page appends a new one. That page counts without a name being typed,
        // but it must not take over the documentation of the first.
        User::click(&dialog, u"Next"_s);
        User::click(&dialog, u"OK"_s);
        QCOMPARE(dialog.extensionObjects().size(), 2);
        QVERIFY(!dialog.extensionObjects().constLast().argument().documentation());

        const UaArgument edited = dialog.extensionObjects().constFirst().argument();
        argument.setName(u"b"_s);
        QCOMPARE(edited, argument);
        QVERIFY(edited.documentation());
        QCOMPARE(edited.documentation()->toString(), documentation);
    }

    void appendsOnlyValidPages()
    {
        DialogExtensionObject dialog({});
        // The dialog starts with one page even for an empty list. Its name is empty, so Next is
        // refused and the position stays 1/1.
        User::click(&dialog, u"Next"_s);
        QCOMPARE(position(&dialog), u"Number 1/1"_s);
        User::type(name(&dialog), u"a"_s);
        User::click(&dialog, u"Next"_s);
        QCOMPARE(position(&dialog), u"Number 2/2"_s);
        // The second page is made invalid again by emptying its name. OK then still closes the
        // list, but only with the first page in it.
        User::type(name(&dialog), {});
        User::click(&dialog, u"OK"_s);
        QCOMPARE(dialog.extensionObjects().size(), 1);
    }

    void aMistypedTypeIsRefused()
    {
        Messages messages;
        DialogExtensionObject dialog({ UaExtensionObject(UaArgument()) });
        User::type(User::field<QLineEdit>(User::field<DialogWidgetType>(&dialog)), u"strng"_s);
        User::click(&dialog, u"Next"_s);
        User::click(&dialog, u"OK"_s);
        // Next and OK each give one message. The result alone would not show this, since a QDialog
        // that was never accepted has the result Rejected from the start.
        QCOMPARE(messages.texts.size(), 2);
        QCOMPARE(dialog.result(), int(QDialog::Rejected));
    }

    void editsRangesAndUnits()
    {
        DialogExtensionObject dialog(
            { UaExtensionObject(UaRange(1, 2)), UaExtensionObject(UaEUInformation()) });
        // The dialog opens on the last object, so the unit is edited first and the range is
        // reached with Previous.
        User::type(User::field(&dialog, "UnitId"), u"4408652"_s);
        User::click(&dialog, u"Previous"_s);
        User::type(User::field(&dialog, "high"), u"5"_s);
        User::click(&dialog, u"OK"_s);
        // Only the upper end was typed: (1, 2) becomes (1, 5), and the 1 has to survive the change
        // of pages.
        QCOMPARE(dialog.extensionObjects().constFirst().range(), UaRange(1, 5));
        QCOMPARE(dialog.extensionObjects().constLast().EUInforamtion().unitId(), 4408652);
    }

    void lineEditsDimensions()
    {
        QWidget dialog;
        auto *grid = new QGridLayout(&dialog);
        const UaArgument given(u"a"_s, {}, BaseNodeId::Double, 2, { 2, 3 });
        auto *line = new DialogWidgetArgumentLine(grid, given, &dialog);
        QCOMPARE(line->arrayDimensions(), u"2;3"_s);
        // A text that is no list of numbers is not taken over, so the argument keeps 2 and 3. An
        // empty name further down is treated the same way.
        line->setArrayDimensions(u"x"_s);
        QCOMPARE(line->argument(), given);
        line->setArrayDimensions(u"4;5"_s);
        QCOMPARE(line->argument().arrayDimensions(), QList<quint32>({ 4, 5 }));
        line->setName({});
        QCOMPARE(line->argument().name(), u"a"_s);

        const QSignalSpy removals(line, &DialogWidgetArgumentLine::sigRemoveClicked);
        User::click(qobject_cast<QAbstractButton *>(line->widgets().constLast()));
        QCOMPARE(removals.size(), 1);
        // The line puts its widgets into a grid it does not own, so its destructor has to take
        // them out again. Nothing may be left in the layout.
        delete line;
        QCOMPARE(grid->count(), 0);
    }

    void builtInEditorKeepsOrParses_data()
    {
        QTest::addColumn<UaValue>("given");
        QTest::addColumn<QString>("typed");
        QTest::addColumn<UaValue>("edited");
        const QDateTime time({ 2020, 1, 2 }, { 3, 4, 5, 678 }, Qt::UTC);
        UaValue array;
        // A typed text replaces the whole array: the list of 1 and 2 becomes the single number 12.
        array.toListOfInt32({ 1, 2 });
        QTest::newRow("array") << array << u"12"_s << UaValue(12);
        QTest::newRow("float") << UaValue(1.5F) << u"0.1"_s << UaValue(0.1F);
        // Byte strings are typed as Base64, where Yg== stands for the single byte b.
        QTest::newRow("bytes") << UaValue("a"_ba) << u"Yg=="_s << UaValue("b"_ba);
        // 05:04:05.678 at an offset of one hour is 04:04:05.678 in UTC, which is 3600 seconds
        // after the given 03:04:05.678.
        QTest::newRow("time") << UaValue(time) << u"2020-01-02T05:04:05.678+01:00"_s
                              << UaValue(time.addSecs(3600));
    }
    void builtInEditorKeepsOrParses()
    {
        QFETCH(const UaValue, given);
        QFETCH(const QString, typed);
        DialogWidgetValue editor;
        QVERIFY(editor.value().isNull());
        editor.setValue(given);
        QCOMPARE(editor.value(), given);
        User::type(User::field(&editor, "valueText"), typed);
        QTEST(editor.value(), "edited");
        // With String as the type the typed text is the value as it stands, without being parsed.
        User::choose(User::field<QComboBox>(&editor, "valueType"), u"String"_s);
        QCOMPARE(editor.value(), UaValue(typed));
    }
};

QTEST_MAIN(tst_DialogExtensionObject)
#include "tst_dialogextensionobject.moc"
