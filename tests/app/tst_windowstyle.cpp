/*
 * Checks what WindowStyle changes in the behaviour of widgets: choosing an entry of a combo box by
 * typing, cleaning pasted text, hiding tool tips under the mouse and selecting numbers by double
 * click. The style is set once for the whole application, while init() builds a new box for each
 * test and data row. type() plays a string of keys into that box or its open list, and the tests
 * then compare what is chosen or selected.
 */
#include "app/windowstyle.h"
#include "support/user.h"
#include "widgets/fields/comboboxdisableitems.h"

#include <QClipboard>
#include <QContextMenuEvent>
#include <QLineEdit>
#include <QSignalSpy>
#include <QToolTip>

using namespace Qt::StringLiterals;

/// Types into a box of fixed entries, with a long pause before each key.
class tst_WindowStyle : public QObject
{
    Q_OBJECT

    void type(const QString &keys) const
    {
        // Control characters in the string stand for keys that have no letter, and ^ stands for
        // the Up arrow.
        static const QMap<QChar, QKeyCombination> special{
            { u'\b', Qt::Key_Backspace }, { u'\x01', Qt::CTRL | Qt::Key_A },
            { u'\x7f', Qt::Key_Delete },  { u'\x1b', Qt::Key_Escape },
            { u'\r', Qt::Key_Return },    { u'^', Qt::Key_Up },
        };
        for (const QChar key : keys) {
            // Looked up again for every key, since a blank may open the list in the middle of the
            // string and Return or Escape may close it.
            QWidget *list = QApplication::activePopupWidget();
            QWidget *field = list ? list->focusWidget() : m_pBox.get();
            if (special.contains(key))
                QTest::keyClick(field, special[key].key(), special[key].keyboardModifiers());
            else
                QTest::keyClick(field, key.toLatin1());
        }
    }

    std::unique_ptr<ComboBoxDisableItems> m_pBox;

private slots:
    void initTestCase()
    {
        QApplication::setStyle(new WindowStyle);
        // With no interval, Qt's own keyboard search would start anew at each key. Entries found
        // by several letters are thus found by the style.
        QApplication::setKeyboardInputInterval(0);
    }
    void init()
    {
        m_pBox = std::make_unique<ComboBoxDisableItems>();
        // Longer entries stand before those they begin with: MandatoryPlaceholder before
        // Mandatory, Vent10 before Vent1. Taking just the first match would choose the wrong one.
        m_pBox->addItems({ u"MandatoryPlaceholder"_s, u"Mandatory"_s, u"Optional"_s, u"Object"_s,
                           u"Object Type"_s, u"Other"_s, u"Orange"_s, u"Vent10 (House)"_s,
                           u"Vent1 (House)"_s });
        // This is Other. The box starts at Optional, which the rows with no change expect to find
        // again.
        m_pBox->setItemEnabled(5, false);
        m_pBox->setCurrentIndex(2);
        User::show(m_pBox.get());
        m_pBox->setFocus();
    }

    void choosesWhatIsTyped_data()
    {
        QTest::addColumn<QString>("keys");
        QTest::addColumn<QString>("chosen");
        const auto add = [](const char *title, const QString &keys, const QString &chosen) {
            QTest::newRow(title) << keys << chosen;
        };
        add("the beginning of an entry", u"M"_s, u"MandatoryPlaceholder"_s);
        // A complete entry wins over an earlier one that merely begins with it.
        add("a whole entry", u"Mandatory"_s, u"Mandatory"_s);
        add("a name before brackets", u"Vent1"_s, u"Vent1 (House)"_s);
        add("the chosen one", u"Optional"_s, u"Optional"_s);
        add("in small letters, with a blank", u"object type"_s, u"Object Type"_s);
        // Nothing begins with Objx, so the choice made by Obj stays.
        add("no entry", u"Objx"_s, u"Object"_s);
        // Nothing begins with MO, so the search starts again with O, and Or then leads to Orange.
        add("another one after a letter", u"MOr"_s, u"Orange"_s);
        // Backspace takes back the O that had begun a new search, and the letters go on from M.
        add("a mistake that begins another one", u"MO\bandatory"_s, u"Mandatory"_s);
        add("a corrected mistake", u"Mx\bandatory"_s, u"Mandatory"_s);
        add("a letter too many", u"MandatoryP\b"_s, u"Mandatory"_s);
        add("another one after a whole entry", u"ObjectMandatory"_s, u"Mandatory"_s);
        add("another one after a name before brackets", u"Vent1Mandatory"_s, u"Mandatory"_s);
        add("after Ctrl+A", u"Or\x01Mandatory"_s, u"Mandatory"_s);
        add("after Delete", u"Or\x7fMandatory"_s, u"Mandatory"_s);
        add("after Escape", u"Or\x1bMandatory"_s, u"Mandatory"_s);
        add("after an arrow", u"Or^Mandatory"_s, u"Mandatory"_s);
        add("a disabled entry", u"Oth"_s, u"Optional"_s);
        add("in the open list", u" Mandatory\r"_s, u"Mandatory"_s);
        // No entry goes on with a blank after Optional, so the blank opens the list. In "object
        // type" it belongs to the entry.
        add("in the list that a blank opens later", u"Optional Mandatory\r"_s, u"Mandatory"_s);
        add("not taken from the list", u" Mandatory\x1b"_s, u"Optional"_s);
    }
    void choosesWhatIsTyped()
    {
        QFETCH(const QString, keys);
        QSignalSpy activations(m_pBox.get(), &QComboBox::activated);
        type(keys);
        QTEST(m_pBox->currentText(), "chosen");
        // Rows that end at Optional must not have emitted the signal at all, and the others at
        // least once.
        QCOMPARE(activations.isEmpty(), m_pBox->currentText() == u"Optional");
        if (!activations.isEmpty())
            QCOMPARE(activations.last().first(), m_pBox->currentIndex());
    }

    void beginsAnewWithTheFocus()
    {
        type(u"Ob"_s);
        m_pBox->clearFocus();
        m_pBox->setFocus();
        type(u"Mandatory"_s);
        QCOMPARE(m_pBox->currentText(), u"Mandatory");
    }

    /// By the keys and by the menu. What stands there already stays as it is.
    void pastesALineWithoutItsEnd()
    {
        QLineEdit field(u"two\nlines\n"_s);
        User::show(&field);
        QGuiApplication::clipboard()->setText(u"PT\n101\r\n"_s);
        QTest::keyClick(&field, Qt::Key_V, Qt::ControlModifier);
        // Only the last line end of the pasted text is dropped, here \r\n. The break inside it and
        // the one already in the field stay.
        QCOMPARE(field.text(), u"two\nlines\nPT\n101");

        field.clear();
        QContextMenuEvent event(QContextMenuEvent::Mouse, {}, field.mapToGlobal(QPoint()));
        QApplication::sendEvent(&field, &event);
        // P is the mnemonic of Paste in the menu that the event has opened.
        QTest::keyClick(QApplication::activePopupWidget(), Qt::Key_P);
        QCOMPARE(field.text(), u"PT\n101");
    }

    void aTipMakesWayForTheMouse()
    {
        QToolTip::showText({}, u"There is no such type."_s);
        QVERIFY(QToolTip::isVisible());
        for (QWidget *window : QApplication::topLevelWidgets()) {
            QEnterEvent enter({}, {}, {});
            // The tip's class is private to Qt, so it can only be recognised by its name.
            if (window->inherits("QTipLabel"))
                QApplication::sendEvent(window, &enter);
        }
        // No events are handled in between, so the tip has to be gone at once and not after a
        // delay.
        QVERIFY(!QToolTip::isVisible());
    }

    void pastesANameWithoutUnseenSigns()
    {
        QLineEdit field;
        User::show(&field);
        const auto pasted = [&field](const QString &text) {
            field.clear();
            QGuiApplication::clipboard()->setText(text);
            QTest::keyClick(&field, Qt::Key_V, Qt::ControlModifier);
            return field.text();
        };
        // The zero-width space and the soft hyphen are dropped, the ligature becomes the letters
        // ffi, and A with a combining diaeresis becomes one character.
        QCOMPARE(pasted(u"Flow\u200bCoe\ufb03\u00adcient\u0041\u0308"_s), u"FlowCoefficient\u00c4");
        const QString path = u"/home/A\u0308"_s; // as other systems write it
        QCOMPARE(pasted(path), path);
        // Full Unicode normalization would turn the ohm sign into the Greek letter, so the
        // cleaning has to be narrower than that.
        const QString unit = u"\u2126"_s; // another sign than the letter
        QCOMPARE(pasted(unit), unit);

        field.clear();
        QTest::keyClicks(&field, u"Flow"_s);
        QGuiApplication::clipboard()->setText(u"Coeff\u00adicient"_s);
        QTest::keyClick(&field, Qt::Key_V, Qt::ControlModifier);
        QTest::keyClicks(&field, u"s"_s);
        // The first undo takes back the typed s, the second the whole paste. Cleaning the text
        // must not add a step of its own.
        field.undo();
        QCOMPARE(field.text(), u"FlowCoefficient");
        field.undo();
        QCOMPARE(field.text(), u"Flow");
    }

    void aDoubleClickSelectsAWholeNumber_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<int>("place");
        QTest::addColumn<QString>("selected");
        QTest::newRow("behind the sign") << u"-40.5"_s << 1 << u"-40.5"_s;
        // Place 7 is right behind the 3. The commas end the number here, while the point in 21.5
        // would not.
        QTest::newRow("before the comma of a list") << u"21.5,-3,7"_s << 7 << u"-3"_s;
        QTest::newRow("behind the blank after it") << u"5 "_s << 2 << u"5 "_s;
        // Within a sentence the usual word is selected, without the sign.
        QTest::newRow("in a sentence") << u"Below -40 it stops."_s << 8 << u"40"_s;
    }
    void aDoubleClickSelectsAWholeNumber()
    {
        QFETCH(const QString, text);
        QFETCH(const int, place);
        QLineEdit field(text);
        User::show(&field);
        field.setCursorPosition(place);
        // Turns the place in the text into a point to click on, whatever the font.
        const QPoint click = field.inputMethodQuery(Qt::ImCursorRectangle).toRect().center();
        QTest::mouseDClick(&field, Qt::LeftButton, {}, click);
        QTest::mouseRelease(&field, Qt::LeftButton, {}, click);
        QTEST(field.selectedText(), "selected");
    }
};

QTEST_MAIN(tst_WindowStyle)
#include "tst_windowstyle.moc"
