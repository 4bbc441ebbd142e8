/*
 * Checks how a value is carried over when the data type or value rank of a variable changes. The
 * rows of carriedValue() give a value, its former data type, the new data type and rank, and the
 * result, where a null value means that nothing fits. clearedValueIsNamed() goes through
 * carryValue() instead, which writes to a variable and traces the loss of a value. Both rely on
 * the data types that initTestCase() adds to the base model.
 */
#include "core/arrayelements.h"
#include "core/uaextensionobject.h"
#include "core/uaoptionset.h"
#include "project/loadedmodels.h"
#include "services/values/valuefit.h"
#include "support/datatypes.h"
#include "support/tracelines.h"

#include <QTest>

using namespace DataTypes;
using namespace Qt::StringLiterals;

using Values = QList<UaValue>;

// The first element decides the type of the list, so there must be at least one. The row for an
// empty list calls join() with an explicit type instead.
static UaValue listOf(const Values &elements)
{
    return ArrayElements::join(elements, elements.first().type());
}

// Only the number goes in. Which enumeration it belongs to is told by the data type ids of the
// row.
static UaValue enumValue(int number)
{
    UaValue value;
    value.toEnumeration(number);
    return value;
}

class tst_ValueFit : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        createBase({ u"http://opcfoundation.org/UA/"_s, u"urn:a/"_s });
        // These are put directly below Number, after createBase() has made that node. UInt16,
        // Int64, UInt64 and LocalizedText appear in the rows by id only.
        for (const auto &[id, name] : { std::pair(BaseNodeId::Float, u"Float"_s),
                                        std::pair(BaseNodeId::Integer, u"Integer"_s),
                                        std::pair(BaseNodeId::UInteger, u"UInteger"_s),
                                        std::pair(BaseNodeId::Byte, u"Byte"_s) })
            add(BaseNodeId::Number, id, name);
        // Door and Vent agree on the name for 0 but not on the name for 1, which is what the rows
        // on names depend on.
        add(BaseNodeId::Enumeration, s_door, u"Door"_s,
            enumeration({ { u"Shut"_s, 0 }, { u"Open"_s, 1 } }));
        add(BaseNodeId::Enumeration, s_vent, u"Vent"_s,
            enumeration({ { u"Shut"_s, 0 }, { u"Ajar"_s, 1 } }));
        // A number type with named bits: the entries are bit positions here, so Hot is 1 and Dry
        // is 4.
        add(BaseNodeId::UInt32, s_alarms, u"Alarms"_s,
            enumeration({ { u"Hot"_s, 0 }, { u"Dry"_s, 2 } }));
        add(BaseNodeId::OptionSet, s_flags, u"Flags"_s, enumeration({ { u"On"_s, 0 } }));
    }
    void cleanupTestCase() { clearLoadedModels(); }

    void carriedValue_data()
    {
        QTest::addColumn<UaValue>("value");
        QTest::addColumn<UaNodeId>("former");
        QTest::addColumn<UaNodeId>("dataType");
        QTest::addColumn<int>("rank");
        QTest::addColumn<UaValue>("expected");

        using enum BaseNodeId;
        // The rank comes last so that it can default to -1, a scalar, although its column stands
        // before that of the expected value.
        const auto row = [](const char *name, const UaValue &value, const UaNodeId &former,
                            const UaNodeId &dataType, const UaValue &expected, int rank = -1) {
            QTest::newRow(name) << value << former << dataType << rank << expected;
        };
        const UaValue cleared;
        row("narrower", UaValue(21.5), Double, Float, UaValue(21.5F));
        // Plain widening of 0.1F would give about 0.10000000149. The expected result is the double
        // that reads the same as the float.
        row("same text", UaValue(0.1F), Float, Double, UaValue(0.1));
        // A float keeps about seven significant digits, so this number would be changed by the
        // conversion.
        row("too precise", UaValue(0.123456789012), Double, Float, cleared);
        row("wider", UaValue(quint16(40)), UInt16, UInt32, UaValue(quint32(40)));
        // A Byte ends at 255.
        row("too large", UaValue(quint16(300)), UInt16, Byte, cleared);
        row("negative", UaValue(-1), Int32, UInt64, cleared);
        // The value is 2^64 - 1, while Int64 ends at 2^63 - 1.
        row("largest", UaValue(~quint64(0)), UInt64, Int64, cleared);
        row("whole", UaValue(1e7), Double, Int32, UaValue(10000000));
        row("fraction", UaValue(2.5), Double, Int32, cleared);
        // No value can be of an abstract type itself, so the widest signed integer is expected for
        // Integer.
        row("abstract", UaValue(quint16(40)), UInt16, Integer, UaValue(qint64(40)));
        row("no text", UaValue(21.5), Double, String, cleared);
        row("localized", UaValue(u"a"_s), String, LocalizedText,
            UaValue(UaLocalizedText(u"a"_s, {})));

        const UaValue list = listOf({ UaValue(1.0), UaValue(2.0) });
        // A scalar becomes a list with one element when the rank asks for an array.
        row("one in a list", UaValue(1.0), Double, Float, listOf({ UaValue(1.0F) }), 1);
        // A list is kept as it is for rank 2, although it has only one dimension.
        row("matrix", list, Double, Double, list, 2);
        // Rank -2 allows scalars and arrays alike, so the list stays a list and its elements are
        // converted one by one.
        row("any rank", list, Double, Int32, listOf({ UaValue(1), UaValue(2) }), -2);
        // Two elements can't become one scalar, and none of them is picked.
        row("too many", list, Double, Double, cleared);
        // Even without elements the list has a type, which must change from Double to Float.
        row("empty list", ArrayElements::join({}, UaValue::Double), Double, Float,
            ArrayElements::join({}, UaValue::Float), 1);

        row("same name", enumValue(0), s_door, s_vent, enumValue(0));
        // The number 1 exists in both, but it means Open in one and Ajar in the other, so keeping
        // it would change the meaning.
        row("other name", enumValue(1), s_door, s_vent, cleared);
        // A Double is refused even though 1 is the number of an entry; the next row shows that an
        // Int32 is accepted.
        row("enumerations have no quantity", UaValue(1.0), Double, s_door, cleared);
        row("number of an entry", UaValue(1), Int32, s_door, enumValue(1));
        row("numbers of entries", listOf({ UaValue(1) }), Int32, s_door, listOf({ enumValue(1) }),
            1);
        row("number of none", UaValue(7), Int32, s_door, cleared);
        // 5 is 1 + 4, the bits 0 and 2 that Alarms names. No entry has the number 5, so a check as
        // for enumerations would clear it.
        row("bits", UaValue(quint32(5)), UInt32, s_alarms, UaValue(quint32(5)));
        const UaExtensionObject flags(UaOptionSet("\1"_ba, "\1"_ba));
        row("option set", UaValue(QList{ flags }), s_flags, s_flags, UaValue(QList{ flags }), -2);
        row("enumeration as number", enumValue(1), s_door, Int32, UaValue(1));
    }
    void carriedValue()
    {
        QFETCH(const UaValue, value);
        QFETCH(const UaNodeId, former);
        QFETCH(const UaNodeId, dataType);
        QFETCH(const int, rank);
        QFETCH(const UaValue, expected);
        // The leading colons are needed, since the test function of the same name hides the
        // function under test.
        const UaValue carried = ::carriedValue(value, former, dataType, rank);
        // Comparing the type names first makes a wrong type show up by name in the failure
        // message.
        QCOMPARE(carried.typeName(), expected.typeName());
        QVERIFY2(carried == expected, qPrintable(carried.getString()));
    }

    void clearedValueIsNamed()
    {
        ZuVideNode *variable = BaseModel::add(ZuVideNode::Variable, { 6001, 1 }, u"V"_s);
        variable->setDataTypeId(BaseNodeId::Byte);
        variable->setValueRank(-1);
        TraceLines trace;
        // 40 fits into a Byte, so the value changes its type without a trace line.
        carryValue(variable, UaValue(40), BaseNodeId::Int32);
        QVERIFY(variable->value() == UaValue(quint8(40)));
        QCOMPARE(trace.take(), QString());
        // 300 does not fit. The variable ends up with a null value, and the trace names it by
        // display text and id.
        carryValue(variable, UaValue(300), BaseNodeId::Int32);
        QVERIFY(variable->value().isNull());
        QCOMPARE(trace.take(), u"Value of node V (1:6001) is cleared.\n"_s);
    }

private:
    // Index 1 is the namespace of the second URI that initTestCase() registers.
    inline static const UaNodeId s_door{ 3001, 1 };
    inline static const UaNodeId s_vent{ 3002, 1 };
    inline static const UaNodeId s_alarms{ 3003, 1 };
    inline static const UaNodeId s_flags{ 3004, 1 };
};

QTEST_GUILESS_MAIN(tst_ValueFit)
#include "tst_valuefit.moc"
