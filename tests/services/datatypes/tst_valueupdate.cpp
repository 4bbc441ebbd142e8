/*
 * Changes enumerations, bit sets, supertypes and structure fields and checks that the values of
 * variables follow. A test reads the entries or fields of a type, edits the copy and builds an
 * update from both. The update tells through lostWork() what could not be kept, and write() then
 * changes the values through a NodeEdit. The vent holds a plain number, the plan a structure with
 * positions inside, and the state a number made of bits, so that the forms a value can take are
 * covered.
 */
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "core/uaoptionset.h"
#include "project/loadedmodels.h"
#include "project/modellocking.h"
#include "services/datatypes/enumerations.h"
#include "services/datatypes/structures.h"
#include "services/datatypes/structurevalueupdate.h"
#include "services/edits/enteredwork.h"
#include "services/edits/nodeedit.h"
#include "support/datatypes.h"
#include "support/reported.h"
#include "support/tracelines.h"

#include <QTest>

using namespace DataTypes;
using namespace Qt::StringLiterals;

/// A vent and a plan that holds its position, and alarms, while their data types change.
class tst_ValueUpdate : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        createBase({ u"http://opcfoundation.org/UA/"_s, u"urn:a/"_s });
        add(BaseNodeId::Number, BaseNodeId::UInt64, u"UInt64"_s);
        m_pPosition = add(BaseNodeId::Enumeration, { 3001, 1 }, u"Position"_s,
                          enumeration({ { u"Shut"_s, 0 }, { u"Half"_s, 1 }, { u"Open"_s, 2 } }));
        m_pAlarms = add(BaseNodeId::UInt32, { 3002, 1 }, u"Alarms"_s,
                        enumeration({ { u"Hot"_s, 0 }, { u"Cold"_s, 1 }, { u"Dry"_s, 2 } }));
        const UaDataType *plan = addStructure(
            BaseNodeId::Structure, { 3003, 1 }, u"Plan"_s,
            { field(u"At"_s, m_pPosition->nodeId()), field(u"Then"_s, m_pPosition->nodeId(), 1) });
        UaGenericValue content(plan->nodeId());
        UaValue half;
        half.toEnumeration(1);
        UaValue later;
        // No entry of Position has the value 7, and the tests expect it to stay 7 wherever the
        // plan is kept.
        later.toListOfEnumerations({ 2, 7 });
        content.setValues({ half, later });
        UaExtensionObject object;
        object.setGenericValue(content);

        m_pVent = addVariable(6001, m_pPosition->nodeId(), UaValue(2));
        // BaseDataType says nothing about the content, so an update has to find the positions
        // through the structure inside the value.
        m_pPlan = addVariable(6002, BaseNodeId::BaseDataType, UaValue(QList{ object }));
        // The entries of Alarms are bit numbers, so 6, which is 2 + 4, means that Cold and Dry are
        // set.
        m_pState = addVariable(6003, m_pAlarms->nodeId(), UaValue(quint32(6)));
    }
    void cleanup() { clearLoadedModels(); }

    // The vent holds 2, and the plan holds 1 and the list 2 and 7. In the order Open, Shut, Ajar
    // the entries get 0, 1 and 2, so 2 becomes 0, 1 becomes 2, and the plan reads "2 0,7".
    void valuesFollowTheirEntries_data()
    {
        QTest::addColumn<QStringList>("names"); // in their new order
        QTest::addColumn<QString>("vent");
        QTest::addColumn<QString>("plan");
        QTest::newRow("renamed") << QStringList{ u"Shut"_s, u"Ajar"_s, u"Open"_s } << u"2"_s
                                 << u"1 2,7"_s;
        QTest::newRow("moved") << QStringList{ u"Open"_s, u"Shut"_s, u"Ajar"_s } << u"0"_s
                               << u"2 0,7"_s;
        QTest::newRow("removed") << QStringList{ u"Ajar"_s, u"Open"_s } << u"1"_s << u"0 1,7"_s;
        // The plan holds the entry that goes, so its whole value is cleared, while the vent's Open
        // moves from 2 to 1.
        QTest::newRow("removed while held")
            << QStringList{ u"Shut"_s, u"Open"_s } << u"1"_s << u""_s;
    }
    void valuesFollowTheirEntries()
    {
        QFETCH(const QStringList, names);
        QFETCH(const QString, vent);
        QFETCH(const QString, plan);

        QList<EnumEntry> before = Enumerations::values(m_pPosition).entries;
        before[1].name.setText(u"Ajar"_s);
        QList<EnumEntry> now;
        for (const QString &name : names) {
            for (const EnumEntry &entry : std::as_const(before)) {
                if (entry.name.text() == name)
                    now.append(entry);
            }
            // Entries are numbered from 0 in their new order. Each name of a row must exist in the
            // list, with Half already renamed to Ajar, or this would renumber the entry before it.
            now.last().value = now.size() - 1;
        }
        const TraceLines trace;
        // Building the update works out what would be lost, and the values change in write(), so
        // the loss can be shown first.
        const ValueUpdate update(Enumerations::followedEntries(m_pPosition, now));
        QCOMPARE(trace.text(), QString()); // the user may still say no
        QCOMPARE(update.lostWork().names(), plan.isEmpty() ? u"V6002"_s : QString());
        Reported<NodeEdit> edit;
        update.write(edit);
        QCOMPARE(m_pVent->value().getString(), vent);
        QCOMPARE(planText(), plan);
        QCOMPARE(trace.text(),
                 plan.isEmpty() ? u"Value of node V6002 (1:6002) is cleared.\n"_s : QString());
    }

    // Cold goes and Dry moves from bit 2 to bit 1, so 6 loses its 2, and its 4 becomes 2. Unlike a
    // moved entry of the enumeration, the lost bit is traced.
    void removedBitIsUnset()
    {
        QList<EnumEntry> bits = Enumerations::bits(m_pAlarms).entries;
        bits.removeAt(1);
        bits[1].value = 1;
        // A negative number cannot be a bit, and this new entry must not disturb the two others.
        bits.append({ { u"Odd"_s, {} }, -9 }); // as files from elsewhere may have it
        const TraceLines trace;
        Reported<NodeEdit> edit;
        ValueUpdate(Enumerations::followedEntries(m_pAlarms, bits)).write(edit);
        QVERIFY(m_pState->value() == UaValue(quint32(2)));
        QVERIFY(trace.text().contains(u"V6003 (1:6003)"));
    }

    /// Below OptionSet they are bytes.
    void bitsInAStructure()
    {
        const UaDataType *type
            = add(BaseNodeId::OptionSet, { 3004, 1 }, u"Wide"_s,
                  enumeration({ { u"Hot"_s, 0 }, { u"Cold"_s, 1 }, { u"Dry"_s, 2 } }));
        const UaOptionSet cold("\x02"_ba, static_cast<DaEnumeration *>(type->definition()));
        const ZuVideNode *variable
            = addVariable(6004, type->nodeId(), UaValue(QList{ UaExtensionObject(cold) }));
        QList<EnumEntry> bits = Enumerations::bits(type).entries;
        // Bit 8 is the lowest bit of the second byte, so the value grows to two bytes. The valid
        // bits are then 0 and 2, which make 5, and 8, which makes 1 in the next byte.
        bits[1].value = 8;
        Reported<NodeEdit> edit;
        ValueUpdate(Enumerations::followedEntries(type, bits)).write(edit);
        const UaOptionSet now = variable->value().listOfExtensionObjects().first().optionSet();
        // The length is given because the first byte is 0 and would otherwise end the text.
        QCOMPARE(now.value(), QByteArray("\x00\x01", 2));
        QCOMPARE(now.validBits(), QByteArray("\x05\x01", 2));
    }

    /// An absent field is a structure without a type.
    void absentFieldStaysSo()
    {
        const UaDataType *flags = add(BaseNodeId::OptionSet, { 3005, 1 }, u"Flags"_s,
                                      enumeration({ { u"Hot"_s, 0 }, { u"Cold"_s, 1 } }));
        const UaDataType *log
            = addStructure(BaseNodeId::Structure, { 3006, 1 }, u"Log"_s,
                           { field(u"Was"_s, flags->nodeId()), field(u"Is"_s, flags->nodeId()) });
        UaValue absent;
        absent.toExtensionObject({});
        UaValue cold;
        cold.toExtensionObject(UaExtensionObject(UaOptionSet("\x02"_ba, "\x03"_ba)));
        UaGenericValue content(log->nodeId());
        content.setValues({ absent, cold });
        UaExtensionObject object;
        object.setGenericValue(content);
        const ZuVideNode *variable = addVariable(6005, log->nodeId(), UaValue(QList{ object }));
        Reported<NodeEdit> edit;
        // Two changes work together here: the bits leave their byte form, and the type goes below
        // UInt32. Cold, the byte 2, becomes the number 2, while the absent field is left as it
        // was.
        ValueUpdate({ Enumerations::bitsInOtherForm(flags),
                      carriedBelow(BaseNodeId::UInt32, flags->nodeId()) })
            .write(edit);
        const UaGenericValue now
            = variable->value().listOfExtensionObjects().first().genericeValue();
        QCOMPARE(now.values(), (QList{ absent, UaValue(quint32(2)) }));
    }

    void lockedModelsKeepTheirValues()
    {
        ModelLocking::createInstace()->lockModel(1);
        Reported<NodeEdit> edit;
        ValueUpdate({ carriedBelow(BaseNodeId::UInt64, m_pAlarms->nodeId()) }).write(edit);
        // The instance goes before the check, because a failing QVERIFY leaves the function at
        // once, and the lock would then reach the next test.
        ModelLocking::deleteInstance();
        QVERIFY(m_pState->value() == UaValue(quint32(6)));
    }

    // The 6 is kept as a UInt64 but cleared below String. The plan holds no alarms, so it stays as
    // init() made it.
    void valuesFollowTheSupertype()
    {
        Reported<NodeEdit> edit;
        ValueUpdate({ carriedBelow(BaseNodeId::UInt64, m_pAlarms->nodeId()) }).write(edit);
        QVERIFY(m_pState->value() == UaValue(quint64(6)));
        ValueUpdate({ carriedBelow(BaseNodeId::String, m_pAlarms->nodeId()) }).write(edit);
        QVERIFY(m_pState->value().isNull());
        QCOMPARE(planText(), u"1 2,7"_s);
    }

    // Size and At are stored as bytes that cannot be read while Length is missing. Fields may be
    // added behind them, but to move one or put one between them, the end of Size would have to be
    // known. The value is then lost and the text empty.
    void structuresThatWaitStayWhereTheyCanBeRead_data()
    {
        QTest::addColumn<QStringList>("fields");
        QTest::addColumn<QString>("later"); // once the missing type is back
        QTest::newRow("new field") << QStringList{ u"Size"_s, u"At"_s, u"Depth"_s } << u"5.5 1 0"_s;
        // The text has two spaces between 1 and 0, for the optional Depth is absent and gives an
        // empty string.
        QTest::newRow("optional field")
            << QStringList{ u"Size"_s, u"At"_s, u"Depth?"_s, u"Width"_s } << u"5.5 1  0"_s;
        QTest::newRow("moved field") << QStringList{ u"At"_s, u"Size"_s } << QString();
        QTest::newRow("field between")
            << QStringList{ u"Size"_s, u"Depth"_s, u"At"_s } << QString();
    }
    void structuresThatWaitStayWhereTheyCanBeRead()
    {
        QFETCH(const QStringList, fields);
        const auto addLength = [] {
            return add(BaseNodeId::Double, { 3010, 1 }, u"Length"_s)->nodeId();
        };
        UaDataType *tank = addStructure(
            BaseNodeId::Structure, { 3011, 1 }, u"Tank"_s,
            { field(u"Size"_s, addLength()), field(u"At"_s, m_pPosition->nodeId()) });
        UaGenericValue content(tank->nodeId());
        content.setValues({ UaValue(5.5), UaValue(1) });
        // The bytes are made while Length still exists. Once that is deleted they wait until
        // addLength() makes the type again under the same id.
        const UaExtensionObject body(content.toByteArray({ 0, 1 }), tank->nodeId());
        const ZuVideNode *variable = addVariable(6006, tank->nodeId(), UaValue(QList{ body }));
        delete ZuVideNode::findNode({ 3010, 1 });
        // The plan also holds a position but can be read, so the tank alone counts as waiting.
        QCOMPARE(ValueUpdate({ clearedWhereWaiting(m_pPosition->nodeId()) }).lostWork().size(), 1);

        const QList<FieldEntry> before = Structures::fields(tank);
        QList<FieldEntry> now;
        for (const QString &name : fields) {
            const auto former = std::ranges::find(before, name, &FieldEntry::name);
            now.append(former == before.end() ? FieldEntry{ .name = name } : *former);
            now.last().isOptional = name.endsWith(u'?');
        }
        // The update is made and written while the type still has its old fields, since
        // setFields() replaces the layout that the stored bytes follow.
        const StructureValueUpdate update(tank, tank->superType(), now, false);
        QFETCH(const QString, later);
        QCOMPARE(update.lostWork().size(), later.isEmpty() ? 1 : 0);
        Reported<NodeEdit> edit;
        update.write(edit);
        Structures::setFields(tank, now, false);
        addLength();
        QString text;
        // A cleared value gives an empty list, so the loop does not run and the text stays empty,
        // as the lost cases expect.
        for (UaExtensionObject object : variable->value().listOfExtensionObjects()) {
            QVERIFY(object.decode({ 0, 1 }));
            QStringList values;
            for (const UaValue &value : object.genericeValue().values())
                values.append(value.type() == UaValue::Null ? QString() : value.getString());
            text = values.join(u' ');
        }
        QCOMPARE(text, later);
    }

    /// A value in an XML file has an element that tells which fields are there.
    void fieldsLeaveTheirNamesToTheMask_data()
    {
        // A structure with an optional field has a mask, so the field EncodingMask becomes
        // EncodingMask_0, and a union has a switch, so SwitchField becomes SwitchField_1. The
        // number is the place of the field, counted from 0. Elsewhere the names stay as they are.
        QTest::addColumn<bool>("isUnion");
        QTest::addColumn<bool>("isOptional");
        QTest::addColumn<QString>("names");
        QTest::newRow("structure") << false << false << u"EncodingMask SwitchField"_s;
        QTest::newRow("optional") << false << true << u"EncodingMask_0 SwitchField"_s;
        QTest::newRow("union") << true << false << u"EncodingMask SwitchField_1"_s;
    }
    void fieldsLeaveTheirNamesToTheMask()
    {
        QFETCH(const bool, isUnion);
        QFETCH(const bool, isOptional);
        UaDataType *type = addStructure(BaseNodeId::Structure, { 3011, 1 }, u"Tank"_s, {});
        Structures::setFields(type,
                              { { .name = u"EncodingMask"_s },
                                { .name = u"SwitchField"_s, .isOptional = isOptional } },
                              isUnion);
        QStringList names;
        for (const FieldEntry &field : Structures::fields(type))
            names.append(field.symbolicName());
        QTEST(names.join(u' '), "names");
    }

private:
    // The number also makes the name, so node 6002 turns up as V6002 in lost work and traces.
    static ZuVideNode *addVariable(quint32 number, const UaNodeId &dataTypeId, const UaValue &value)
    {
        ZuVideNode *variable
            = BaseModel::add(ZuVideNode::Variable, { number, 1 }, u"V%1"_s.arg(number));
        variable->setDataTypeId(dataTypeId);
        variable->setValue(value);
        return variable;
    }
    // Gives At, a space and the list Then with commas, so 1 with 2 and 7 reads "1 2,7". A cleared
    // plan gives an empty text.
    QString planText() const
    {
        const QList<UaExtensionObject> &objects = m_pPlan->value().listOfExtensionObjects();
        if (objects.isEmpty())
            return {};
        const QList<UaValue> fields = objects.first().genericeValue().values();
        QStringList later;
        for (const int number : fields.last().listOfInt32())
            later.append(QString::number(number));
        return fields.first().getString() + u' ' + later.join(u',');
    }

    UaDataType *m_pPosition = nullptr;
    UaDataType *m_pAlarms = nullptr;
    ZuVideNode *m_pVent = nullptr;
    ZuVideNode *m_pPlan = nullptr;
    ZuVideNode *m_pState = nullptr;
};

QTEST_GUILESS_MAIN(tst_ValueUpdate)
#include "tst_valueupdate.moc"
