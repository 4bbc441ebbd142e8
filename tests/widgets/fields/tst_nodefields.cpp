/*
 * Checks the fields that describe a node: namespace, node ID, locale, modelling rule, dimensions,
 * node class and value rank. Values go in through setters or simulated input and come back through
 * getters, signals, the red marking and, for combo boxes, the list that entries() builds. The
 * tests share one project with three models of its own, and locks and settings are global to them,
 * so a test that changes such state has to leave it fit for the slots that run later. Several
 * tests separate what the program sets from what the user edits, because only the latter should be
 * reported.
 */
#include "core/quorvanesettings.h"
#include "project/modellocking.h"
#include "services/models/editablemodel.h"
#include "support/testproject.h"
#include "support/user.h"
#include "widgets/fields/dialogwidgetarraydimensions.h"
#include "widgets/fields/dialogwidgetlocalizedtext.h"
#include "widgets/fields/dialogwidgetmodellingruleoptional.h"
#include "widgets/fields/dialogwidgetnamespace.h"
#include "widgets/fields/dialogwidgetnamespacebrowsename.h"
#include "widgets/fields/dialogwidgetnodeclass.h"
#include "widgets/fields/dialogwidgetnodeid.h"
#include "widgets/fields/dialogwidgetnodeididentifier.h"
#include "widgets/fields/dialogwidgetnumber.h"
#include "widgets/fields/dialogwidgetqualifiedname.h"
#include "widgets/fields/dialogwidgetvaluerank.h"

#include <QLineEdit>
#include <QSignalSpy>

using namespace Qt::StringLiterals;

/// The data of the entries, with a star at the current one.
static QString entries(const QComboBox &box)
{
    // A row counts by its user data and not by its visible text: "2 3*" means two rows, the second
    // of them current. With no current row there is no star.
    QStringList list;
    for (int row = 0; row < box.count(); ++row)
        list.append(box.itemData(row).toString() + (row == box.currentIndex() ? u"*"_s : u""_s));
    return list.join(u' ');
}

// The project is a member, so its namespaces 1 to 3 exist before the first slot runs and until the
// last one has ended.
class tst_NodeFields : public QObject
{
    Q_OBJECT

    TestProject m_project{ { .own = 3 } };

private slots:
    void namespacesFollowBoundsAndLocks()
    {
        ModelLocking *locking = ModelLocking::createInstace();
        locking->lockModel(1);
        DialogWidgetNamespace box;
        const QSignalSpy changed(&box, &DialogWidgetNamespace::sigNamespaceChanged);
        QCOMPARE(entries(box), u"2 3*"_s);
        // Namespace 0 is not offered by itself. It gets a row only while it is the current one,
        // and that row goes when 3 is set.
        box.setNamespaceIndex(0);
        QCOMPARE(entries(box), u"0* 2 3"_s);
        box.setNamespaceIndex(3);
        // There is no namespace 9, so the call changes nothing and 3 stays current.
        box.setNamespaceIndex(9);
        QCOMPARE(entries(box), u"2 3*"_s);
        // Unlocking a model makes it current. Locking it again takes away the rows of locked
        // models except the current one, which is why 1 stays below while 2 goes.
        locking->unlockModel(1);
        QCOMPARE(entries(box), u"1* 2 3"_s);
        locking->lockModel(1);
        locking->lockModel(2);
        QCOMPARE(entries(box), u"1* 3"_s);
        box.setMinimumNamespace(3);
        box.setNamespaceIndex(2); // shown for now, but gone when the limit is set again
        box.setMinimumNamespace(3);
        // Both locks are lifted here while the minimum is 3, so neither model may appear yet.
        // Later tests also need them lifted, as they expect 1 and 2 in their lists.
        locking->unlockModel(1);
        locking->unlockModel(2);
        QCOMPARE(entries(box), u"3*"_s);
        box.setMinimumNamespace(0);
        // The current 3 lies above the new maximum, so the choice moves to 2. Raising the maximum
        // afterwards brings the row back but not the choice.
        box.setMaximumNamespace(2);
        QCOMPARE(entries(box), u"1 2*"_s);
        box.setMaximumNamespace(3);
        QCOMPARE(entries(box), u"1 2* 3"_s);
        // Everything so far was done by the program and must not be reported. Only the choice by
        // hand below emits the signal.
        QCOMPARE(changed.size(), 0);
        User::choose(&box, u"1: urn:own1"_s);
        QCOMPARE(changed, QList<QVariantList>{ { 1 } });
    }

    void browseNamesTakeAnyNamespace()
    {
        DialogWidgetNamespaceBrowseName box;
        QCOMPARE(entries(box), u"0 1 2 3*"_s);
        box.setMaxNamespaceIndex(1);
        // A namespace above the maximum still gets a row while it is current. When the maximum is
        // raised to 3, that row must not appear twice.
        box.setNamespaceIndex(3);
        QCOMPARE(entries(box), u"0 1 3*"_s);
        box.setMaxNamespaceIndex(3);
        QCOMPARE(entries(box), u"0 1 2 3*"_s);

        DialogWidgetQualifiedName field;
        // The leading space belongs to the name and must not be trimmed, and namespace 0 must be
        // accepted.
        field.setQualifiedName({ u" Motor"_s, 0 });
        QVERIFY(field.qualifiedName() == UaQualifiedName(u" Motor"_s, 0));
    }

    void nodeIdsComeBack()
    {
        DialogWidgetNodeId whole;
        DialogWidgetNodeIdIdentifier identifier;
        // Each ID is a case that is easily lost: a string made of digits that must not turn into a
        // number, a GUID, bytes with a zero in front, the largest number, and the null ID. The _ba
        // literal knows its length, so the zero byte does not end it.
        for (const UaNodeId &id :
             { UaNodeId(u"12"_s, 2), UaNodeId(QUuid::createUuid(), 1), UaNodeId("\0\xff"_ba, 3),
               UaNodeId(0xFFFFFFFF, 0), UaNodeId() }) {
            whole.setNodeId(id);
            identifier.setNodeId(id);
            QCOMPARE(whole.nodeId().toXmlString(), id.toXmlString());
            QCOMPARE(identifier.nodeId().toXmlString(), id.toXmlString());
        }
    }

    void identifiersAreChecked_data()
    {
        QTest::addColumn<QString>("type");
        QTest::addColumn<QString>("text");
        QTest::addColumn<bool>("valid");
        // 4294967295 is 2^32 - 1, the last number that fits into 32 bits. Opaque text is read as
        // pairs of hex digits, in either case, so the three digits of "0a1" are refused.
        QTest::newRow("largest") << u"Numeric"_s << u"4294967295"_s << true;
        QTest::newRow("too large") << u"Numeric"_s << u"4294967296"_s << false;
        QTest::newRow("null GUID") << u"Guid"_s << QUuid().toString() << false;
        QTest::newRow("after a GUID")
            << u"Guid"_s << QUuid::createUuid().toString() + u'x' << false;
        QTest::newRow("hex") << u"Opaque"_s << u"0a1B"_s << true;
        QTest::newRow("odd") << u"Opaque"_s << u"0a1"_s << false;
        QTest::newRow("no hex") << u"Opaque"_s << u"0g"_s << false;
    }
    void identifiersAreChecked()
    {
        QFETCH(const QString, type);
        QFETCH(const QString, text);
        QFETCH(const bool, valid);
        DialogWidgetNodeIdIdentifier field;
        // The type comes first, because the same text is judged differently under each type.
        User::choose(User::field<QComboBox>(&field), type);
        User::type(field.focusProxy(), text);
        QCOMPARE(field.isValid(), valid);
        QCOMPARE(User::isRed(field.focusProxy()), !valid);
    }

    void aGeneratedGuidIsAnEdit()
    {
        DialogWidgetNodeIdIdentifier field;
        User::choose(User::field<QComboBox>(&field), u"Guid"_s);
        // The spy starts after the type was chosen, so it counts only what the button causes.
        const QSignalSpy changed(&field, &DialogWidgetNodeIdIdentifier::identifierChanged);
        User::click(&field, u"Generate"_s);
        QVERIFY(field.isValid() && !field.isNull());
        QCOMPARE(changed.size(), 1);
    }

    void numbersHaveThirtyTwoBits()
    {
        DialogWidgetNumber field(1001);
        for (const QString &text : { u"12a"_s, u"-1"_s, u"4294967296"_s }) {
            User::type(&field, text);
            QVERIFY(!field.isValid() && User::isRed(&field));
        }
        User::type(&field, u"4294967295"_s);
        QVERIFY(field.number() == 0xFFFFFFFF && !User::isRed(&field));
    }

    void opaqueIdentifiersHaveTwoForms()
    {
        DialogWidgetNodeIdIdentifier field;
        User::show(&field);
        auto *text = User::field<QLineEdit>(&field);
        // The bytes 0a 1b are "Chs=" in Base64. Without the padding the text is not accepted.
        field.setByteString("\x0a\x1b");
        User::click(&field, u"Base64"_s);
        QCOMPARE(text->text(), u"Chs="_s);
        QCOMPARE(field.nodeId().byteString(), "\x0a\x1b"_ba);
        User::type(text, u"Chs"_s);
        QVERIFY(User::isRed(text));
        // A new ID also changes the type, here to numeric, and must clear the red left by the
        // wrong Base64 text.
        field.setNodeId({ 5001, 1 });
        QCOMPARE(text->text(), u"5001"_s);
        QVERIFY(!User::isRed(text));
    }

    void localizedTextsAreKeptWhole()
    {
        DialogWidgetLocalizedText field;
        const QSignalSpy edited(&field, &DialogWidgetLocalizedText::textEdited);
        // The text holds what a line edit tends to lose: a line break, a tab, a no-break space and
        // more than the 32767 characters that a QLineEdit takes by default. Editing only the
        // locale must give all of it back.
        const QString text = u"two\r\nlines\t\u00a0"_s + QString(40000, u'x');
        field.setLocalizedText({ text, u"en"_s });
        User::type(User::field(&field, "locale"), u"d"_s);
        QVERIFY(field.localizedText() == UaLocalizedText(text, u"d"_s));
        QCOMPARE(edited, QList<QVariantList>{ { text } });
    }

    void tabPassesOverTheLocale()
    {
        // The form is declared first and so destroyed last. By then the widgets in it are gone and
        // have left their parent, which would otherwise delete objects on the stack.
        QWidget form;
        QHBoxLayout layout(&form);
        QLineEdit before;
        DialogWidgetLocalizedText field;
        layout.addWidget(&before);
        layout.addWidget(&field);
        User::show(&form);
        before.setFocus();
        // Tab goes from the line edit straight to the text, and Backtab returns to the line edit,
        // which has no object name. The locale is reached with Alt+Up instead.
        for (const Qt::Key key : { Qt::Key_Tab, Qt::Key_Backtab }) {
            QTest::keyClick(QApplication::focusWidget(), key);
            QCOMPARE(QApplication::focusWidget()->objectName(),
                     key == Qt::Key_Tab ? u"text"_s : QString());
        }
        field.setFocus();
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Up, Qt::AltModifier);
        QCOMPARE(QApplication::focusWidget()->objectName(), u"locale"_s);
    }

    void whatIsNoLocaleIsRed_data()
    {
        QTest::addColumn<bool>("isRed");
        // The row's name is also the text typed. A trailing space and an underscore are accepted,
        // and so is an empty locale.
        for (const char *locale : { "", "de", "de-AT ", "zh-Hans-CN", "en_US" })
            QTest::newRow(locale) << false;
        for (const char *locale : { "20", "en-", "de AT" })
            QTest::newRow(locale) << true;
    }
    void whatIsNoLocaleIsRed()
    {
        const QString typed = QString::fromLatin1(QTest::currentDataTag());
        DialogWidgetLocalizedText field;
        User::type(User::field(&field, "locale"), typed);
        QTEST(User::isRed(User::field(&field, "locale")), "isRed");
        // The locale is returned trimmed even when it is marked red.
        QCOMPARE(field.locale(), typed.trimmed());
    }

    void modellingRulesAreRemembered()
    {
        // A rule remembered from an earlier run would change the first list, so the settings are
        // emptied.
        SettingsStore().clear();
        {
            DialogWidgetModellingRule box;
            QCOMPARE(entries(box), u"78* 80 11510 11508 0:0"_s);
            User::choose(&box, u"Optional"_s);
        }
        // The remembered Optional (80) is current where it is offered. Where only Mandatory (78)
        // is allowed, the box falls back to that.
        QCOMPARE(entries(DialogWidgetModellingRuleOptional(BaseNodeId::Optional)), u"78 80*"_s);
        QCOMPARE(entries(DialogWidgetModellingRuleOptional(BaseNodeId::Mandatory)), u"78*"_s);
        {
            DialogWidgetModellingRule box;
            box.setModellingRule({});
            QCOMPARE(box.currentText(), u"None"_s);
            QVERIFY(box.modellingRuleId().isNull());
        }
        // After None was set, a new box starts at its first row, neither at None nor at the
        // Optional chosen before.
        QCOMPARE(DialogWidgetModellingRule().currentIndex(), 0);
    }

    void onlyValidDimensionsAreReported()
    {
        DialogWidgetArrayDimensions field({ 2, 3 });
        const QSignalSpy changed(&field, &DialogWidgetArrayDimensions::sigArrayDimensionsChanged);
        // The keys go behind the dimensions already shown, and the empty part between the two
        // semicolons is skipped. Each of the three keys is reported, while the "x" after them
        // makes the text invalid and is not.
        QTest::keyClicks(field.focusProxy(), u";;5"_s);
        QCOMPARE(field.arrayDimensions(), QList<quint32>({ 2, 3, 5 }));
        QTest::keyClicks(field.focusProxy(), u"x"_s);
        QCOMPARE(changed.size(), 3);
        QVERIFY(User::isRed(field.focusProxy()) && field.arrayDimensions().isEmpty());
        QVERIFY(field.focusProxy()->toolTip().contains(u"3;4"));
    }

    void choosersOfferWhatIsAsked()
    {
        DialogWidgetNodeClass nodeClass;
        // 0x41 is 64 + 1, so two classes are offered. View is not among them, and setting it
        // leaves no class chosen.
        nodeClass.setNodeClasses(0x41);
        QCOMPARE(entries(*User::field<QComboBox>(&nodeClass)), u"1* 64"_s);
        nodeClass.setNodeClass(ZuVideNode::View);
        QCOMPARE(nodeClass.nodeClass(), ZuVideNode::NoClass);

        DialogWidgetValueRank rank;
        // A rank that the list lacks is appended once, so the second 7 must find the row made by
        // the first.
        for (const int valueRank : { 7, 0, 7 })
            rank.setValueRank(valueRank);
        QCOMPARE(entries(rank), u"-1 1 -2 0 -3 2 3 4 7*"_s);
    }

    void newNodesStayOutOfAModelThatTheProjectLacks()
    {
        // Node IDs now know this namespace, but no model of the project belongs to it. It must
        // neither be offered nor count as the highest model.
        UaNodeId::createNamespaces(u"urn:lacking"_s);
        QCOMPARE(entries(DialogWidgetNamespace()), u"1 2 3*"_s);
        QCOMPARE(highestEditableModel(), 3);
    }
};

QTEST_MAIN(tst_NodeFields)
#include "tst_nodefields.moc"
