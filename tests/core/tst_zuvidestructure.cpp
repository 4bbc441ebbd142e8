/*
 * Exercises the value structures of the core and the option set through what their callers see. A
 * structure is held as a ZuVideStructure, answers string keys with text and can be turned back
 * into its own class. Copies act as independent values, although documentation stays with the
 * argument it was set on. The last tests cover the mask and the value that an option set derives
 * from an enumeration, and what it reports once that enumeration is gone.
 */
#include "core/daenumeration.h"
#include "core/uaargument.h"
#include "core/uaenumvaluetype.h"
#include "core/uaeuinformation.h"
#include "core/uaoptionset.h"
#include "core/uarange.h"
#include "documentation/nodedocumentation.h"
#include "support/basemodel.h"

#include <QTest>

#include <memory>

using namespace Qt::StringLiterals;

class tst_ZuVideStructure : public QObject
{
    Q_OBJECT

private slots:
    void read_data()
    {
        QTest::addColumn<int>("structure");
        QTest::addColumn<QString>("key");
        QTest::addColumn<QString>("expected");
        QTest::newRow("low") << 0 << u"Low"_s << u"0.25"_s;
        QTest::newRow("high, all digits") << 0 << u"High"_s << u"1234567.5"_s;
        // An unknown key gives an empty string, and "low" is unknown because only "Low" matches.
        QTest::newRow("case matters") << 0 << u"low"_s << QString();
        QTest::newRow("unit") << 1 << u"UnitId"_s << u"4408652"_s;
        QTest::newRow("unit locale") << 1 << u"DisplayNameLocale"_s << u"en"_s;
        // The number is above the 32-bit range, so it would come back changed if it were narrowed
        // on the way.
        QTest::newRow("enumeration value") << 2 << u"Value"_s << u"5000000000"_s;
        // The constructor takes the identifier first and the namespace second, but the text has
        // the namespace in front: UaNodeId(7, 2) reads as "2:7".
        QTest::newRow("argument type") << 3 << u"dataTypeId"_s << u"2:7"_s;
        QTest::newRow("argument type number") << 3 << u"DataTypeIdentifier"_s << u"7"_s;
        QTest::newRow("argument type namespace") << 3 << u"dataTypeIdNsIdx"_s << u"2"_s;
        QTest::newRow("argument rank") << 3 << u"valueRank"_s << u"1"_s;
        QTest::newRow("identifier in code") << 3 << u"codeName"_s << u"My_Speed"_s;
        // Quotes and the backslash are escaped, and the pair of carriage return and line feed
        // becomes a single \n.
        QTest::newRow("string literal") << 3 << u"description"_s << uR"(a \"b\" \\\nc)"_s;
        // A backslash at the end of a line would join the next line to a // comment in C++. The
        // dot after it prevents that, while the line break itself is kept.
        QTest::newRow("comment") << 3 << u"descriptionComment"_s << u"a \"b\" \\.\r\nc"_s;
    }
    void read()
    {
        const UaLocalizedText text(u"V"_s, u"en"_s);
        // The "structure" column of the data is an index into this array, so new entries belong at
        // the end.
        const ZuVideStructure structures[] = {
            UaRange(0.25, 1234567.5),
            UaEUInformation(u"urn:units"_s, 4408652, text, {}),
            UaEnumValueType(5000000000, text, {}),
            UaArgument(u"My Speed"_s, { u"a \"b\" \\\r\nc"_s, {} }, UaNodeId(7, 2), 1, { 3 }),
        };
        QFETCH(const int, structure);
        QFETCH(const QString, key);
        QTEST(structures[structure].read(key), "expected");
    }

    /// A structure keeps its class when it is handed around, and no other class takes its data.
    void takenBackByItsClass()
    {
        const ZuVideStructure held = UaRange(1, 2);
        QVERIFY(UaRange(held) == UaRange(1, 2));
        // Converting to a class that does not fit gives a value equal to a default-constructed
        // one, not an error.
        QVERIFY(UaEUInformation(held) == UaEUInformation());
        QVERIFY(UaArgument(held) == UaArgument());
    }

    void settersLeaveCopiesAlone()
    {
        UaRange range(1, 2);
        const UaRange copy = range;
        // A setter must not write through to data that a copy still uses, so the copy keeps its
        // 1.0.
        range.setLow(0);
        QCOMPARE(copy.low(), 1.0);
        QVERIFY(!(range == copy));
    }

    void documentationBelongsToOneArgument()
    {
        UaArgument argument(u"Speed"_s, {}, BaseNodeId::Double, -1, {});
        argument.setDocumentation(new NodeDocumentation::NodeDocumentation);
        // Changing the only holder keeps its documentation. The copy below is written to as well,
        // and even though its rank stays 1 it ends up without documentation.
        argument.setValueRank(1);
        QVERIFY(argument.documentation());
        UaArgument copy = argument;
        copy.setValueRank(1);
        QVERIFY(!copy.documentation());
        QVERIFY(argument.documentation());
        // Comparison ignores documentation: one side has it, the other does not.
        QVERIFY(copy == argument);
    }

    /// Templates learn from an argument what its data type is.
    void dataTypeOfArgument_data()
    {
        QTest::addColumn<UaNodeId>("dataType");
        QTest::addColumn<QString>("answers");
        QTest::newRow("enumeration") << UaNodeId(1, 2) << u"Mode true false false"_s;
        QTest::newRow("structure") << UaNodeId(2, 2) << u"Point false true false"_s;
        // Node 3 is never added to the model, so all four answers are empty and only the three
        // separating spaces remain.
        QTest::newRow("not loaded") << UaNodeId(3, 2) << u"   "_s;
    }
    void dataTypeOfArgument()
    {
        BaseModel::create();
        BaseModel::addSubtype(BaseNodeId::Enumeration, { 1, 2 }, u"Mode"_s);
        BaseModel::addSubtype(BaseNodeId::Structure, { 2, 2 }, u"Point"_s);
        QFETCH(const UaNodeId, dataType);
        const UaArgument argument(u"A"_s, {}, dataType, -1, {});
        QStringList answers;
        for (const QString &key : { u"dataTypeName"_s, u"dataTypeIsEnum"_s,
                                    u"dataTypeIsStructure"_s, u"dataTypeIsAbstract"_s })
            answers.append(argument.read(key));
        QTEST(answers.join(u' '), "answers");
        // The nodes are shared by the whole process. Each row builds its own model, so the nodes
        // must go before the next row starts.
        ZuVideNode::deleteAll();
    }

    void printedDocumentation()
    {
        UaArgument argument(u"Speed"_s, {}, {}, -1, {});
        QCOMPARE(argument.read(u"documentation"_s), QString());
        argument.setDocumentation(
            NodeDocumentation::NodeDocumentation::fromString(u"In */ rpm."_s).release());
        QCOMPARE(argument.read(u"documentation"_s).trimmed(), u"In * / rpm."_s);
    }

    // Each option takes one bit, lowest first, and the mask is as long as the options need: 3
    // options give 07, 9 options fill one byte and start a second with 01.
    void validBits_data()
    {
        QTest::addColumn<int>("options");
        QTest::addColumn<QByteArray>("validBits");
        QTest::newRow("none") << 0 << QByteArray();
        QTest::newRow("part of a byte") << 3 << QByteArray::fromHex("07");
        QTest::newRow("one byte") << 8 << QByteArray::fromHex("ff");
        QTest::newRow("one more") << 9 << QByteArray::fromHex("ff01");
    }
    void validBits()
    {
        QFETCH(const int, options);
        QFETCH(const QByteArray, validBits);
        DaEnumeration enumeration;
        for (int i = 0; i < options; ++i)
            enumeration.addEnumValue(new DaEnumValue(QString::number(i)));

        // The constructor keeps the given byte whatever the number of options. Setting the
        // enumeration afterwards resets the value to zero bytes, as many as the mask has, so with
        // 9 options the value grows from one byte to two.
        UaOptionSet optionSet(QByteArray(1, '\x01'), &enumeration);
        QCOMPARE(optionSet.validBits(), validBits);
        QCOMPARE(optionSet.value(), QByteArray(1, '\x01'));
        optionSet.setEnumeration(&enumeration);
        QCOMPARE(optionSet.value(), QByteArray(validBits.size(), '\0'));
    }

    /// The user may edit the data type while values of it exist.
    void optionSetOutlivesItsEnumeration()
    {
        auto enumeration = std::make_unique<DaEnumeration>();
        const UaOptionSet optionSet(enumeration.get());
        QCOMPARE(optionSet.enumeration(), enumeration.get());
        // The option set does not own the enumeration. It has to notice the deletion and report
        // null instead of a dangling pointer.
        enumeration.reset();
        QCOMPARE(optionSet.enumeration(), nullptr);
    }
};

QTEST_GUILESS_MAIN(tst_ZuVideStructure)
#include "tst_zuvidestructure.moc"
