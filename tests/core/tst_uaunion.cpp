/*
 * Tests which field a UaUnion has selected, whether set by hand or read from a binary body. init()
 * builds a model with the structure Choice, whose fields are A, B and C, and cleanup() clears it
 * again; both run around each test and each data row. The model has to exist before a union is
 * built.
 */
#include "core/uaextensionobject.h"
#include "core/uaunion.h"
#include "core/uavalue.h"
#include "project/loadedmodels.h"
#include "support/datatypes.h"
#include "support/tracelines.h"

#include <QTest>

using namespace DataTypes;
using namespace Qt::StringLiterals;

class tst_UaUnion : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        createBase({ u"http://opcfoundation.org/UA/"_s, u"urn:a"_s });
        UaDataType *type
            = addStructure(BaseNodeId::Union, { 3001, 1 }, u"Choice"_s,
                           { field(u"A"_s, BaseNodeId::Int32), field(u"B"_s, BaseNodeId::String),
                             field(u"C"_s, BaseNodeId::Int32) });
        addEncoding(type, u"Default Binary"_s);
    }
    void cleanup() { clearLoadedModels(); }

    void selection()
    {
        UaUnion value({ 3001, 1 });
        QVERIFY(!value.field());
        const UaUnion empty = value;
        value.setField(u"C"_s, UaValue(5));
        QCOMPARE(value.field()->name(), u"C"_s);
        QVERIFY(!empty.field());

        UaUnion other({ 3001, 1 });
        // A and C have the same type and hold the same 5, so only the selected field can make the
        // two differ.
        other.setField(value.daStructure()->child(0), UaValue(5));
        QVERIFY(!(value == other));
        other.setField(u"C"_s, UaValue(5));
        QVERIFY(value == other);

        // An unknown name clears the selection, yet the old value 5 stays and 6 is not taken over.
        value.setField(u"D"_s, UaValue(6));
        QVERIFY(!value.field());
        QCOMPARE(value.value().getInt32(), 5);
    }

    void body_data()
    {
        QTest::addColumn<QByteArray>("body");
        QTest::addColumn<QString>("fieldName");
        QTest::addColumn<QString>("line");
        // The body starts with a four-byte switch field, high byte first, that counts from 1: 3
        // selects C, and the Int32 7 follows. 0 means no field.
        QTest::newRow("last field") << "0000000300000007"_ba << u"C"_s << QString();
        QTest::newRow("no field") << "00000000"_ba << QString() << QString();
        QTest::newRow("beyond the last")
            << "0000000400000007"_ba << QString() << u"Invalid SwitchField 4 in union Choice"_s;
        QTest::newRow("negative") << "ffffffff"_ba << QString()
                                  << u"Invalid SwitchField -1 in union Choice"_s;
        // Two bytes are too few for the switch field; nothing is selected and no line is traced.
        QTest::newRow("cut") << "0000"_ba << QString() << QString();
    }
    void body()
    {
        QFETCH(const QByteArray, body);
        TraceLines trace;
        const UaUnion value({ 13001, 1 }, { 0, 1 }, QByteArray::fromHex(body));
        QTEST(value.field() ? value.field()->name() : QString(), "fieldName");
        QTEST(trace.take().trimmed(), "line");
        // Only a selected field or a valid 0 leaves a data type; the three bad bodies give none.
        QCOMPARE(value.dataType() != nullptr, value.field() || body == "00000000");
        QCOMPARE(value.value().getInt32(), value.field() ? 7 : 0);
    }

    /// The field that was selected may be gone.
    void definitionShrinks()
    {
        UaUnion value({ 3001, 1 });
        value.setField(u"C"_s, UaValue(5));
        value.daStructure()->clearFields();
        QVERIFY(!value.field());
    }
};

QTEST_GUILESS_MAIN(tst_UaUnion)
#include "tst_uaunion.moc"
