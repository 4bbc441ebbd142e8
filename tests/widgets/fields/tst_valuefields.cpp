/*
 * Checks the fields that edit values: bit fields, enumerations, engineering units, byte strings,
 * times, ranges, numbers, documentation and URLs. Most tests load a value, act on the field as a
 * user would and compare what it returns, so they show both that an untouched value comes back
 * unchanged and what an edit alters. The project carries the installed companion models, whose
 * nodes supply types and real values, and one own model to which some tests add types. Those types
 * stay in it, so each needs its own node ID. The time zone set for the dates also stays set for
 * the rest of the run.
 */
#include "core/daenumeration.h"
#include "core/textforms.h"
#include "core/uaextensionobject.h"
#include "documentation/nodedocumentation.h"
#include "nodes/uadatatype.h"
#include "support/testproject.h"
#include "support/user.h"
#include "widgets/fields/dialogwidgetbitfield.h"
#include "widgets/fields/dialogwidgetbytestring.h"
#include "widgets/fields/dialogwidgetdatetime.h"
#include "widgets/fields/dialogwidgetdocumentationedit.h"
#include "widgets/fields/dialogwidgetenum.h"
#include "widgets/fields/dialogwidgeteuinformation.h"
#include "widgets/fields/dialogwidgetnumericvalues.h"
#include "widgets/fields/dialogwidgetrange.h"
#include "widgets/fields/dialogwidgeturl.h"

#include <QClipboard>
#include <QCompleter>
#include <QDomDocument>
#include <QSignalSpy>

#include <limits>

using namespace Qt::StringLiterals;

// The field has to be shown first, because a click on its line edit must open the list. The row is
// found by its name, not by its bit number, and the list is closed afterwards so that the next
// call starts with a closed one.
static void tick(DialogWidgetBitfield *field, const QString &name)
{
    auto *box = User::field<QComboBox>(field);
    QTest::mouseClick(box->lineEdit(), Qt::LeftButton);
    QVERIFY(box->view()->isVisible());
    User::click(box->view(), box->model()->index(box->findText(name), 0));
    box->hidePopup();
}

// Gives "id|symbol|description" for short comparisons. The three texts go into one call of arg(),
// which fills all places in one pass, so a "%" in a symbol is not taken for a place. The namespace
// is left out and has to be compared separately.
static QString unitOf(const DialogWidgetEUInformation &field)
{
    const UaEUInformation unit = field.eUInformation();
    return u"%1|%2|%3"_s.arg(QString::number(unit.unitId()), unit.displayName().text(),
                             unit.description().text());
}

class tst_ValueFields : public QObject
{
    Q_OBJECT

    TestProject m_project{ { .installed = TestProject::companionModels(), .own = 1 } };

private slots:
    void rowsStandForTheBitsTheyName()
    {
        DialogWidgetBitfield notifier(UaNodeId(15033, 0));
        User::show(&notifier);
        // 5 is 1 + 4, the bits of the two names shown. HistoryWrite adds 8, which gives 13.
        notifier.setValue(UaValue(quint8(5)));
        const auto *box = User::field<QComboBox>(&notifier);
        QCOMPARE(box->currentText(), u"(SubscribeToEvents|HistoryRead)"_s);
        const QSignalSpy changed(&notifier, &DialogWidgetBitfield::bitfieldChanged);
        tick(&notifier, u"HistoryWrite"_s);
        QVERIFY(notifier.value() == UaValue(quint8(13)));
        QCOMPARE(changed.size(), 1);
        // 0x83 is 128 + 2 + 1. Unticking SubscribeToEvents removes the 1, and the other two bits,
        // which no row names, stay in the value.
        notifier.setUInt8(0x83);
        tick(&notifier, u"SubscribeToEvents"_s);
        QCOMPARE(notifier.uint8(), 0x82);
        // 0x82 has no bit with a name, so the text reads "(None)" although the value is not zero.
        // The Down key must not put the name of a row there.
        QTest::keyClick(notifier.focusProxy(), Qt::Key_Down);
        QCOMPARE(box->currentText(), u"(None)"_s);

        DialogWidgetBitfield health(TestProject::node("FX/AC/", 3010)->nodeId());
        User::show(&health);
        tick(&health, u"OperationalError"_s);
        // 131072 is 2^17: the row sets the bit given by the definition, whatever its place in the
        // list.
        QCOMPARE(health.value().getUInt32(), 131072U);
    }

    void optionSetsReachTheHighestRow()
    {
        auto *definition = new DaEnumeration;
        // Bits 0 and 9 are usable. -1 and 70000 are no bits that the field can set, and they must
        // not disturb the others.
        for (const int bit : { 0, 9, -1, 70000 }) {
            auto *entry = new DaEnumValue(QString::number(bit));
            entry->setValue(bit);
            definition->addEnumValue(entry);
        }
        auto *type = new UaDataType(UaNodeId(1, TestProject::own()));
        type->setDefinition(definition);
        // The field gets only the ID of the type, so the definition and the place below OptionSet
        // have to be set up before it is built.
        ZuVideNode::findNode(BaseNodeId::OptionSet)->addReference(type, BaseNodeId::HasSubtype);

        DialogWidgetBitfield field(type->nodeId());
        User::show(&field);
        // 0x04 is bit 2, which the type does not name, and it stays in the value. Bit 9 is bit 1
        // of the second byte, so ticking it appends 0x02, while ticking 70000 has no effect. The
        // valid bits cover the named 0 and 9, hence 0x01 0x02.
        field.setOptionSet(UaOptionSet("\x04"_ba, QByteArray()));
        tick(&field, u"9"_s);
        tick(&field, u"70000"_s);
        const UaOptionSet options = field.value().extensionObject().optionSet();
        QCOMPARE(options.value(), "\x04\x02"_ba);
        QCOMPARE(options.validBits(), "\x01\x02"_ba);

        QDomDocument body; // under the type's own encoding
        // "BQ==" is the byte 5 and "Bw==" the byte 7. The element is named after neither OptionSet
        // nor the type, so the value has to be found by its inner elements.
        body.setContent(u"<Flags><Value>BQ==</Value><ValidBits>Bw==</ValidBits></Flags>"_s);
        UaValue own;
        own.toExtensionObject(UaExtensionObject(body.documentElement(), type->nodeId()));
        field.setValue(own);
        QCOMPARE(field.uint64(), 5U);
    }

    void enumerationsCarryTheirValues()
    {
        DialogWidgetEnum strings(UaNodeId(852, 0));
        User::choose(User::field<QComboBox>(&strings), u"Shutdown"_s);
        QCOMPARE(strings.value(), 4);
        DialogWidgetEnum values(UaNodeId(257, 0));
        values.setValue(64);
        QCOMPARE(User::field<QComboBox>(&values)->currentText(), u"DataType"_s);
        // 5 is not among the values of this enumeration. The field then has no choice and reports
        // -1 rather than the nearest value or the old one.
        values.setValue(5);
        QCOMPARE(values.value(), -1);

        auto *fast = new DaEnumValue(u"Fast"_s);
        fast->setValue(7);
        auto *definition = new DaEnumeration;
        definition->addEnumValue(fast);
        auto *type = new UaDataType(UaNodeId(2, TestProject::own()));
        type->setDefinition(definition);
        // This type has a definition only. Its one entry stands in row 0, so the result 7 shows
        // that the value is returned and not the row.
        DialogWidgetEnum onlyDefined(type->nodeId());
        User::choose(User::field<QComboBox>(&onlyDefined), u"Fast"_s);
        QCOMPARE(onlyDefined.value(), 7);
    }

    void officialValuesComeBack()
    {
        DialogWidgetEUInformation units;
        const QSignalSpy edited(&units, &DialogWidgetEUInformation::edited);
        int unitCount = 0;
        // Runs the values of all loaded nodes through a field and back. The second branch takes a
        // range of the enumeration, so it depends on the order of the value types from String to
        // UInt64.
        for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
            const UaValue value = node->value();
            if (value.type() == UaValue::ExtensionObject && value.arrayType() == UaValue::Scalar
                && value.extensionObject().identifier() == BaseNodeId::EUInformation) {
                units.setEUInformation(value.getEUInformation());
                QVERIFY(units.eUInformation() == value.getEUInformation());
                ++unitCount;
            } else if (value.type() >= UaValue::String && value.type() <= UaValue::UInt64) {
                // Rank -2 leaves open whether the value is a scalar or an array, so one kind of
                // field can take both.
                DialogWidgetNumericValues numbers(value.type(), -2);
                numbers.setValue(value);
                QVERIFY2(numbers.value() == value, qPrintable(node->nodeId().toString()));
            }
        }
        // The count guards against a loop that finds no units and passes without checking
        // anything. It depends on which models are installed. Loading values must not count as
        // editing.
        QCOMPARE(unitCount, 443);
        QCOMPARE(edited.size(), 0);
    }

    void unitsAreLookedUp_data()
    {
        QTest::addColumn<QString>("uri");
        QTest::addColumn<QByteArray>("fieldName");
        QTest::addColumn<QString>("text");
        QTest::addColumn<QString>("expected");
        // A field without a unit already carries the standard namespace, so the URI is taken from
        // there.
        const QString standard = DialogWidgetEUInformation().eUInformation().namespaceUri();
        const QByteArray symbol = "DisplayName";
        QTest::newRow("symbol") << standard << symbol << u"°C"_s << u"4408652|°C|degree Celsius"_s;
        // Two units have the symbol "V". Typing the symbol gives volt, while volt AC is reached by
        // its number, 12871.
        QTest::newRow("shared symbol") << standard << symbol << u"V"_s << u"5655636|V|volt"_s;
        QTest::newRow("prefix") << standard << symbol << u"kvar"_s << u"4937298|kvar|kilovar"_s;
        // Symbols are compared with their case, so "KG" is not the kilogram. An unknown symbol
        // resets the number to -1 and empties the description, as an empty symbol does.
        QTest::newRow("unknown symbol") << standard << symbol << u"KG"_s << u"-1|KG|"_s;
        QTest::newRow("no symbol") << standard << symbol << QString() << u"-1||"_s;
        QTest::newRow("id") << standard << "UnitId"_ba << u"12871"_s << u"12871|V|volt AC"_s;
        // An unknown number leaves the symbol "o" in place but empties the description, which
        // belonged to the old number.
        QTest::newRow("unknown id") << standard << "UnitId"_ba << u"7"_s << u"7|o|"_s;
        QTest::newRow("no namespace") << QString() << symbol << u"kg"_s << u"4933453|kg|kilogram"_s;
        // Units of a foreign namespace are not looked up: the number 1 and the description "old"
        // stay, and only the symbol changes.
        QTest::newRow("other namespace") << u"urn:x"_s << symbol << u"kg"_s << u"1|kg|old"_s;
    }
    void unitsAreLookedUp()
    {
        QFETCH(const QString, uri);
        QFETCH(const QByteArray, fieldName);
        QFETCH(const QString, text);
        QFETCH(const QString, expected);
        DialogWidgetEUInformation field({ uri, 1, UaLocalizedText("o"), UaLocalizedText("old") });
        // The unit is read inside the signal, so it has to be complete by the time the edit is
        // reported. The last report counts, as typing sends one for each step.
        QString reported;
        connect(&field, &DialogWidgetEUInformation::edited, this,
                [&] { reported = unitOf(field); });
        QWidget *input = User::field(&field, fieldName.constData());
        // The symbol field is made up of several widgets and takes its keys through a focus proxy,
        // while the number field takes them itself.
        User::type(input->focusProxy() ? input->focusProxy() : input, text);
        QCOMPARE(reported, expected);
    }

    /// On the way to "kWh" stands "kW", on that to the number "%".
    void whatAUnitFilledInGoesWithIt_data()
    {
        QTest::addColumn<QString>("unitId");
        QTest::addColumn<QString>("symbol");
        QTest::addColumn<QString>("expected");
        // "kW" fills in a number and a description on the way. "kWh" is no known symbol, so both
        // have to be withdrawn and the original "energy" has to return.
        QTest::newRow("symbol") << QString() << u"kWh"_s << u"-1|kWh|energy"_s;
        QTest::newRow("number") << u"205291"_s << QString() << u"205291||energy"_s;
        // A number typed by hand that belongs to no known unit stays when a symbol is typed after
        // it. In the next row the number does belong to a unit, and the foreign symbol "xy" resets
        // it to -1.
        QTest::newRow("number, then symbol") << u"205291"_s << u"kWh"_s << u"205291|kWh|energy"_s;
        QTest::newRow("number of another unit") << u"4604232"_s << u"xy"_s << u"-1|xy|energy"_s;
    }
    void whatAUnitFilledInGoesWithIt()
    {
        DialogWidgetEUInformation field({ {}, -1, {}, UaLocalizedText("energy") });
        QFETCH(const QString, unitId);
        if (!unitId.isEmpty())
            User::type(User::field(&field, "UnitId"), unitId);
        QFETCH(const QString, symbol);
        if (!symbol.isEmpty())
            User::type(User::field(&field, "DisplayName")->focusProxy(), symbol);
        QTEST(unitOf(field), "expected");
        // The namespace filled in on the way must be withdrawn as well.
        QCOMPARE(field.eUInformation().namespaceUri(), QString());
    }

    void aUnitWithoutSymbolIsNamedByHand()
    {
        DialogWidgetEUInformation field;
        // This number names a unit that has no symbol, so a symbol typed by hand completes it. On
        // the way "g" must not replace the number for good.
        User::type(User::field(&field, "UnitId"), u"12592"_s);
        User::type(User::field(&field, "DisplayName")->focusProxy(), u"grp"_s); // "g" is a gram
        QCOMPARE(unitOf(field), u"12592|grp|group"_s);
    }

    void aUnitComesBackWithItsName()
    {
        // This unit is not in the list under that symbol and description, so after the detour it
        // can only come back if the field still knows the unit it was given.
        const UaEUInformation hour(DialogWidgetEUInformation().eUInformation().namespaceUri(),
                                   4937544, UaLocalizedText("kWh"), UaLocalizedText("energy"));
        DialogWidgetEUInformation field(hour);
        for (const char *name : { "DisplayName", "UnitId" }) {
            QWidget *input = User::field(&field, name);
            if (input->focusProxy())
                input = input->focusProxy();
            // The extra 5 makes another symbol or number, for which "energy" does not hold.
            // Removing it restores the whole unit.
            QTest::keyClick(input, Qt::Key_5);
            QVERIFY(field.eUInformation().description().text().isEmpty());
            QTest::keyClick(input, Qt::Key_Backspace);
            QVERIFY(field.eUInformation() == hour);
        }
    }

    void aUnitTakesAccentsWhileItsListIsOpen()
    {
        DialogWidgetEUInformation field;
        User::show(&field);
        auto *symbol = User::field<QLineEdit>(&field, "text");
        User::type(symbol, u"d"_s);
        // While the list is open it receives the input method events in place of the line edit. It
        // must therefore say that it accepts them and pass the composed text on.
        QAbstractItemView *list = symbol->completer()->popup();
        QInputMethodQueryEvent query(Qt::ImEnabled);
        QCoreApplication::sendEvent(list, &query);
        QVERIFY(query.value(Qt::ImEnabled).toBool());
        QInputMethodEvent composed;
        composed.setCommitString(u"\u00ed"_s);
        QCoreApplication::sendEvent(list, &composed);
        QCOMPARE(symbol->text(), u"d\u00ed"_s);
    }

    void aPickFromTheCompleterCountsButNotTheLocale()
    {
        DialogWidgetEUInformation field;
        User::show(&field);
        auto *symbol = User::field<QLineEdit>(&field, "text");
        // "KG" is not a symbol, but the completer ignores case and offers "kg". Picking that row
        // has to fill in the number and the description just as typing it would.
        User::type(symbol, u"KG"_s);
        QAbstractItemView *list = symbol->completer()->popup();
        User::click(list, list->model()->index(0, 0));
        QCOMPARE(unitOf(field), u"4933453|kg|kilogram"_s);

        User::type(User::field(&field, "UnitId"), u"12871"_s);
        const QSignalSpy edited(&field, &DialogWidgetEUInformation::edited);
        // Changing the locale is an edit, but it must not look the symbol up again: "V" would lead
        // to 5655636 and lose the chosen volt AC.
        User::type(User::field(&field, "locale"), u"e"_s);
        QCOMPARE(unitOf(field), u"12871|V|volt AC"_s);
        QCOMPARE(edited.size(), 1);
    }

    void bytesSurviveALookAtTheOtherForm()
    {
        DialogWidgetByteString field;
        User::show(&field);
        auto *text = User::field<QLineEdit>(&field);
        // This value is far longer than the 32767 characters that a QLineEdit holds by default.
        // The size is checked first, so that an empty value cannot pass the loop unnoticed.
        const QByteArray dictionary = ZuVideNode::findNode({ 7617, 0 })->value().getByteString();
        QCOMPARE(dictionary.size(), 211142);
        // The second value has a zero byte in the middle. Changing between the forms must give
        // back every byte in both cases.
        for (const QByteArray &bytes : { dictionary, "abc\0def"_ba }) {
            field.setByteString(bytes);
            User::click(&field, u"Base64"_s);
            QVERIFY(text->text().toLatin1() == bytes.toBase64());
            User::click(&field, u"Plain"_s);
            QVERIFY(field.byteString() == bytes);
        }
        QByteArray reported;
        connect(&field, &DialogWidgetByteString::byteStringEdited, this,
                [&] { reported = field.byteString(); });
        // The field still holds "abc", a zero byte and "def". After an edit the bytes come from
        // the visible text, which ends before the zero, so the result is "abcx".
        QTest::keyClick(text, Qt::Key_End);
        QTest::keyClicks(text, u"x"_s);
        QCOMPARE(reported, "abcx"_ba);
    }

    void base64MayHaveLineEnds()
    {
        DialogWidgetByteString field;
        User::show(&field);
        User::click(&field, u"Base64"_s);
        // "QUJD" is "ABC" and "REVG" is "DEF". Base64 from other programs is often broken into
        // lines, so line ends between and after the groups are skipped.
        User::field<QLineEdit>(&field)->setText(u"QUJD\nREVG\n"_s);
        QVERIFY(field.isValid());
        QCOMPARE(field.byteString(), "ABCDEF"_ba);
    }

    void bytesComeFromAFile()
    {
        const QString path = m_project.path(u"key.bin"_s);
        // saveFile() returns an error text, so an empty string means that the file was written.
        // Its content has a zero and a byte above 127, which must arrive as they are.
        QCOMPARE(saveFile(path, "a\0\xff"_ba), QString());
        DialogWidgetByteString field;
        User::browse(User::button(&field, u"..."_s), path);
        QCOMPARE(field.byteString(), "a\0\xff"_ba);
    }

    void datesStayInUtc()
    {
        // With a zone other than UTC, any conversion to local time would show as a shift of the
        // hours.
        qputenv("TZ", "Europe/Berlin");
        const QDateTime earliest(QDate(1601, 1, 1), QTime(0, 0), Qt::UTC);
        DialogWidgetDateTime field(TestProject::node("PADIM/", 1032)->value().dateTime());
        User::show(&field);
        QCOMPARE(field.text(), u"1601-01-01 00:00:00.000"_s);
        QCOMPARE(field.dateTime(), earliest);
        // An empty time must stay empty when the field loses the focus, gets it back and receives
        // Return. Only a real change gives it a date, counted from the earliest one: Up on the
        // year gives 1602.
        field.setDateTime({});
        field.clearFocus();
        QVERIFY(field.dateTime().isNull());
        field.setFocus();
        QTest::keyClick(&field, Qt::Key_Return);
        QVERIFY(field.dateTime().isNull());
        field.setCurrentSection(QDateTimeEdit::YearSection);
        QTest::keyClick(&field, Qt::Key_Up);
        QCOMPARE(field.dateTime(), earliest.addYears(1));

        // On this day clocks in Berlin jump from 2:00 to 3:00, so 2:30 exists in UTC but not in
        // local time. Stepping the seconds must keep both the hour and the 7 milliseconds, which a
        // detour through local time would not.
        const QDateTime missingInBerlin(QDate(2024, 3, 31), QTime(2, 30, 0, 7), Qt::UTC);
        field.setDateTime(missingInBerlin);
        field.setCurrentSection(QDateTimeEdit::SecondSection);
        QTest::keyClick(&field, Qt::Key_Up);
        QCOMPARE(field.dateTime(), missingInBerlin.addSecs(1));
    }

    void aTimeIsTypedAsItIsShown()
    {
        DialogWidgetDateTime field;
        User::show(&field);
        // The keys include the separators, so typing a whole time must pass from section to
        // section without skipping or doubling a digit.
        for (const QString &text : { u"2024-03-31 02:30:15.250"_s, u"1999-12-01 23:05:00.007"_s }) {
            User::type(&field, text);
            QCOMPARE(field.dateTime().toString(field.displayFormat()), text);
        }
    }

    void aWholeTimeIsTypedAfterAClickAnywhere()
    {
        DialogWidgetDateTime field(QDateTime(QDate(2020, 10, 20), QTime(1, 2, 3, 456), Qt::UTC));
        auto *line = User::field<QLineEdit>(&field);
        User::show(&field);
        // The places are the starts of the sections, one inside the year and the end of the text.
        // Wherever the cursor stands, typing has to begin at the year.
        for (const int place : { 0, 2, 5, 8, 11, 14, 17, 20, 23 }) {
            QTest::mouseClick(line, Qt::LeftButton);
            line->setCursorPosition(place);
            // The place becomes part of the milliseconds: 5 gives ".205". Each round thus expects
            // another time, and the result of the round before cannot pass for it.
            const QString text = u"2024-03-31 02:30:15.2%1"_s.arg(place, 2, 10, QChar(u'0'));
            QTest::keyClicks(&field, text);
            QCOMPARE(field.dateTime().toString(field.displayFormat()), text);
        }
    }

    void aCopiedTimeIsPasted()
    {
        DialogWidgetDateTime field;
        User::show(&field);
        // All three texts mean the same moment: 04:30 at +02:00 is 02:30 in UTC, and the line end
        // of the last one is ignored.
        for (const QString &text :
             { u"2024-03-31T02:30:15.250Z"_s, u"2024-03-31 04:30:15.250+02:00"_s,
               u"2024-03-31 02:30:15.250\n"_s }) {
            // Emptying the field first makes sure that a paste without effect is noticed.
            field.setDateTime({});
            QGuiApplication::clipboard()->setText(text);
            QTest::keyClick(&field, Qt::Key_V, Qt::ControlModifier);
            QCOMPARE(field.dateTime(),
                     QDateTime(QDate(2024, 3, 31), QTime(2, 30, 15, 250), Qt::UTC));
        }
    }

    void editingOneLimitKeepsTheOther()
    {
        DialogWidgetRange field;
        // The lower limit has more digits than a short display would keep. Editing the upper one
        // must not read it back rounded.
        field.setRange({ 0.123456789, 100 });
        User::type(User::field(&field, "high"), u"200"_s);
        QVERIFY(field.isValid() && field.range() == UaRange(0.123456789, 200));
        // 0 lies below the lower limit, so the range is invalid although both numbers are.
        User::type(User::field(&field, "high"), u"0"_s);
        QVERIFY(!field.isValid());
    }

    void numbersAreChecked_data()
    {
        QTest::addColumn<int>("type");
        QTest::addColumn<int>("rank");
        QTest::addColumn<QString>("text");
        QTest::addColumn<bool>("valid");
        QTest::addColumn<QString>("read");
        const auto row = [](UaValue::ValueType type, int rank, const char *text, bool valid,
                            const char *read) {
            // The type is part of the row's name, since the same text can be wrong for one type
            // and right for another. The texts are copied here, as one of them points into a
            // temporary string that lasts only until the call ends.
            QTest::addRow("%d '%s'", type, text) << int(type) << rank << QString::fromLatin1(text)
                                                 << valid << QString::fromLatin1(read);
        };
        // "read" is what the field shows once its own value is set again, also for invalid text.
        // 2147483648 is one too many for Int32 and wraps to the smallest number, while 256 for a
        // Byte gives 0.
        row(UaValue::Int32, -1, "2147483648", false, "-2147483648");
        row(UaValue::Int32, -1, "", true, "0");
        row(UaValue::UInt32, -1, "4294967295", true, "4294967295");
        row(UaValue::UInt64, -1, "-1", false, "0");
        row(UaValue::SByte, -1, "-128", true, "-128");
        row(UaValue::Byte, -1, "256", false, "0");
        row(UaValue::Boolean, -1, "True", false, "false");
        // Rank 0 takes an array, but no dimensions are reported for it.
        row(UaValue::Boolean, 0, "true,false", true, "true,false");
        // An empty part is left out, whereas a wrong one counts as 0, so the numbers after it keep
        // their places.
        row(UaValue::Int32, 1, "1,,3", true, "1,3");
        row(UaValue::Int32, 1, "1,x,3", false, "1,0,3");
        row(UaValue::Double, 1, "0.123456789,2", true, "0.123456789,2");
        row(UaValue::Float, -1, "1e99", false, "inf");
        row(UaValue::Float, -1, "3.4028235E+38", true,
            qPrintable(TextForms::fromNumber(std::numeric_limits<float>::max())));
    }
    void numbersAreChecked()
    {
        QFETCH(const int, type);
        QFETCH(const int, rank);
        QFETCH(const QString, text);
        QFETCH(const bool, valid);
        QFETCH(const QString, read);
        DialogWidgetNumericValues field(UaValue::ValueType(type), rank);
        User::type(&field, text);
        QCOMPARE(User::isRed(&field), !valid);
        QCOMPARE(field.arrayDimensions().isEmpty(), !valid || rank <= 0);
        // The checks of the red marking and the dimensions come first, because setting the value
        // replaces the text that was typed.
        field.setValue(field.value());
        QCOMPARE(field.text(), read);
    }

    void copiedCellsOfASpreadsheetArePasted()
    {
        DialogWidgetNumericValues field(UaValue::Double, 1);
        User::show(&field);
        // Tabs and line ends separate the cells, and the line end after the last row must not add
        // a further element.
        QGuiApplication::clipboard()->setText(u"1.5\t2\r\n3\t4\r\n"_s);
        QTest::keyClick(&field, Qt::Key_V, Qt::ControlModifier);
        QVERIFY(!User::isRed(&field));
        QCOMPARE(field.value().listOfDouble(), QList<double>({ 1.5, 2, 3, 4 }));

        field.setValueType(UaValue::String);
        UaValue loaded;
        loaded.toListOfString({ u"two\nlines"_s });
        field.setValue(loaded);
        // The text is pasted at the end, and its leading comma starts a new element. The line
        // break inside the loaded string is no separator, so that string must stay in one piece.
        QGuiApplication::clipboard()->setText(u",P-1\tP-2\r\nP-3\r\n"_s);
        QTest::keyClick(&field, Qt::Key_V, Qt::ControlModifier);
        QCOMPARE(field.value().listOfString(),
                 QStringList({ u"two\nlines"_s, u"P-1"_s, u"P-2"_s, u"P-3"_s }));
    }

    void anOpenRankKeepsTheFormShown()
    {
        DialogWidgetNumericValues field(UaValue::UInt32, -2);
        // With an open rank, the loaded value decides the form: 8 comes back as a scalar and not
        // as a list of one.
        field.setValue(UaValue(8U));
        QCOMPARE(field.text(), u"8"_s);
        QVERIFY(field.value() == UaValue(8U));
        field.setValue({});
        QCOMPARE(field.text(), QString());

        UaValue strings;
        // The comma inside "a,b" and the empty string cannot be told from the text alone, so
        // unedited strings have to come from the loaded value. Text typed anew is split at its
        // comma and keeps the space.
        strings.toListOfString({ u"a,b"_s, QString() });
        field.setValueType(UaValue::String);
        field.setValue(strings);
        QVERIFY(field.value() == strings);
        User::type(&field, u"a, b"_s);
        QCOMPARE(field.value().listOfString(), QStringList({ u"a"_s, u" b"_s }));
    }

    void anEditLeavesTheOtherStringsAlone_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<QStringList>("expected");
        const auto row = [](const char *text, const QStringList &expected) {
            QTest::newRow(text) << QString::fromLatin1(text) << expected;
        };
        // Every row edits the list "Smith, John", empty, "b". Strings that the edit does not touch
        // keep their commas, and "Smith, J" stays one string although it was changed. Removing one
        // of the two adjoining commas removes the empty string.
        row("Smith, John,,bc", { u"Smith, John"_s, {}, u"bc"_s });
        row("x,Smith, John,,b", { u"x"_s, u"Smith, John"_s, {}, u"b"_s });
        row("Smith, J,,b", { u"Smith, J"_s, {}, u"b"_s });
        row("Smith, John,b", { u"Smith, John"_s, u"b"_s });
        // Nothing of the old start is left here, so plain splitting applies and the empty part is
        // skipped.
        row("a,,c", { u"a"_s, u"c"_s }); // typed anew
    }
    void anEditLeavesTheOtherStringsAlone()
    {
        QFETCH(const QString, text);
        QFETCH(const QStringList, expected);
        ListText list;
        list.set({ u"Smith, John"_s, {}, u"b"_s });
        list.change(text);
        QCOMPARE(list.text(), text);
        QCOMPARE(list.elements(), expected);
    }

    void documentationKeepsItsSpaces()
    {
        // The pointer stays with the test, and being declared before the field it also outlives
        // it. Qt's text documents turn a no-break space into a plain one when read as plain text,
        // so the comparison would show that loss.
        const auto documentation
            = NodeDocumentation::NodeDocumentation::fromString(u"At 5\u00a0bar."_s);
        DialogWidgetDocumentationEdit field(documentation.get(), nullptr);
        QVERIFY(!field.isModified());
        QCOMPARE(field.documentation()->toString(), documentation->toString());
        // Removing the whole text leaves no documentation at all, rather than an empty one.
        User::type(field.focusProxy(), {});
        QVERIFY(field.isModified() && !field.documentation());
    }

    void urlsSayWhatIsWrong()
    {
        // The text given to the constructor is checked at once, without an edit. An empty text
        // gets a different message from a relative one, and "urn:own" is absolute although it
        // names no host.
        DialogWidgetUrl field(u"some/path"_s);
        QCOMPARE(field.toolTip(), u"Url is not absolute"_s);
        User::type(field.focusProxy(), {});
        QCOMPARE(field.toolTip(), u"Url is not valid"_s);
        QVERIFY(User::isRed(field.focusProxy()));
        User::type(field.focusProxy(), u"urn:own"_s);
        QVERIFY(field.toolTip().isEmpty() && !User::isRed(field.focusProxy()));
    }
};

// The tests need a QApplication for widgets and clipboard, which this macro creates. The moc
// output is included below because the class with Q_OBJECT is defined in a source file.
QTEST_MAIN(tst_ValueFields)
#include "tst_valuefields.moc"
