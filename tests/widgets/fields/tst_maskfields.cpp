/*
 * Drives the mask fields as a user would, by typing, by pressing "..." and by clicking in the
 * dialog that opens, and then compares the resulting masks. Where one field limits another, a
 * signal or a direct slot call carries the new limit over, and the tests pin down when the limited
 * field follows it. Each test builds its own widgets, so none depends on another.
 */
#include "support/user.h"
#include "widgets/fields/dialogaccesslevel.h"
#include "widgets/fields/dialogwidgetuseraccesslevel.h"
#include "widgets/fields/dialogwidgetuserwritemask.h"

#include <QLabel>
#include <QLineEdit>
#include <QSignalSpy>

using namespace Qt::StringLiterals;

// The handler has to be in place before "..." is clicked, since it acts on the dialog that this
// click opens. A failed QVERIFY marks the test as failed but returns only from this helper.
static void clickInDialog(QWidget *field, const QStringList &buttons)
{
    const User::NextDialog<DialogMask> dialog([&](DialogMask *mask) {
        for (const QString &text : buttons)
            User::click(mask, text);
    });
    User::click(field, u"..."_s);
    QVERIFY(dialog.came());
}

class tst_MaskFields : public QObject
{
    Q_OBJECT

private slots:
    void bitsWithoutABoxStay()
    {
        // 8388609 is bit 23 plus bit 0, and neither bit 23 nor bit 31 has a box. OK may therefore
        // add bit 1 and nothing else, giving 8388611, and the cancelled NodeId must leave no
        // trace.
        for (const quint32 mask : { 8388609U, 0x80000001U }) {
            DialogWidgetWriteMask field(mask);
            DialogWidgetUserWriteMask user(0, 0);
            connect(&field, &DialogWidgetWriteMask::sigMaskChanged, &user,
                    &DialogWidgetUserWriteMask::sltSetWriteMask);
            clickInDialog(&field, { u"NodeId"_s, u"Cancel"_s });
            clickInDialog(&field, { u"ArrayDimesions"_s, u"OK"_s });
            QCOMPARE(field.maskValue(), mask | 2);
            QCOMPARE(user.maskValue(), mask | 2);
            User::type(field.focusProxy(), u"7x"_s);
            QCOMPARE(user.maskValue(), 7U);
            QVERIFY(User::isRed(field.focusProxy()));
        }
    }

    void aWrongNumberIsNotSent()
    {
        DialogAccessLevel dialog(5);
        const QSignalSpy sent(&dialog, &DialogMask::sigSendMask);
        User::show(&dialog);
        auto *number = User::field<QLineEdit>(&dialog);
        const auto *status = User::field<QLabel>(&dialog, "status");
        User::type(number, u"x"_s);
        QCOMPARE(status->text(), u"AccessLevel not an Integer"_s);
        User::type(number, u"128"_s);
        QCOMPARE(status->text(), u"AccessLevel Too Large"_s);
        QTest::keyClick(number, Qt::Key_Return);
        QVERIFY(dialog.isVisible());
        User::type(number, u"2"_s);
        QVERIFY(status->isHidden() && User::button(&dialog, u"CurrentWrite"_s)->isChecked());
        QTest::keyClick(number, Qt::Key_Return);
        // Comparing the whole list also proves that Return on 128 sent nothing.
        QCOMPARE(sent, QList<QVariantList>{ { 2U } });
    }

    void theUserWriteMaskFollowsUntilItIsChosen()
    {
        DialogWidgetUserWriteMask field(255, 15);
        field.sltSetWriteMask(5);
        QCOMPARE(field.maskValue(), 5U);
        field.setNewMask(3);
        clickInDialog(&field, { u"ArrayDimesions"_s, u"OK"_s });
        QCOMPARE(field.maskValue(), 1U);
        // Once chosen, the mask no longer grows with the write mask but is still cut by it: 1 & 14
        // is 0.
        field.sltSetWriteMask(15);
        QCOMPARE(field.maskValue(), 1U);
        field.sltSetWriteMask(14);
        QCOMPARE(field.maskValue(), 0U);
    }

    void theUserAccessLevelFollowsUntilItIsChosen()
    {
        DialogWidgetAccessLevel level(1);
        DialogWidgetUserAccessLevel field(3, 1);
        connect(&level, &DialogWidgetAccessLevel::sigAccessLevelMask, &field,
                &DialogWidgetUserAccessLevel::sltReceivedAccessLevel);
        QCOMPARE(field.maskValue(), 1U);
        User::type(level.focusProxy(), u"131"_s);
        QCOMPARE(field.maskValue(), 3U);
        User::type(field.focusProxy(), u"1"_s);
        clickInDialog(&field, { u"OK"_s });
        clickInDialog(&level, { u"HistoryRead"_s, u"OK"_s });
        QCOMPARE(field.maskValue(), 1U);
        // A newly set mask ends the choice, so the field follows again: 3 plus HistoryRead (4) is
        // 7.
        field.setNewMask(2);
        clickInDialog(&level, { u"OK"_s });
        QCOMPARE(field.maskValue(), 7U);
    }
};

QTEST_MAIN(tst_MaskFields)
#include "tst_maskfields.moc"
