/*
 * Checks the definitions of structures and enumerations: their symbolic names, and that they come
 * back unchanged from their binary form. encoded() writes an object to bytes, and decode() reads
 * them into another one and reports whether exactly all of them were used. Several tests shorten,
 * damage or deeply nest the bytes to show that old versions are read and bad input is refused.
 */
#include "core/daenumeration.h"
#include "core/dastructure.h"
#include "core/daunion.h"
#include "modelfiles/binarydecoder.h"
#include "modelfiles/binaryencoder.h"

#include <QTest>

using namespace Qt::StringLiterals;

static QByteArray encoded(const IEncodeable &object)
{
    QByteArray bytes;
    QDataStream stream(&bytes, QIODevice::WriteOnly);
    // The same namespace list as in decode(), so that indexes keep their meaning on the way.
    BinaryEncoder encoder(&stream, { 0, 1, 2 });
    object.encode(&encoder);
    return bytes;
}

/// Whether everything was read, and nothing corrupt.
static bool decode(const QByteArray &bytes, IEncodeable &object,
                   EncodingVersion version = CurrentEncodingVersion)
{
    ByteReader reader(bytes);
    BinaryDecoder decoder(&reader);
    decoder.setNamespaceList({ 0, 1, 2 });
    decoder.setEncodingVersionDocument(version);
    object.decode(&decoder);
    return decoder.status() == QDataStream::Ok && reader.atEnd();
}

// The caller has to give the field an owner: a structure through addField(), or a unique_ptr.
static DaField *newField(const QString &name, bool optional)
{
    auto *field = new DaField(name);
    field->setOptional(optional);
    return field;
}

class tst_DaStructure : public QObject
{
    Q_OBJECT

private slots:
    void symbolicNames()
    {
        DaField field(u"Motor Speed"_s);
        // A name given to the constructor is returned as it is, blank included. setName() derives
        // a symbolic name with an underscore, and clearing that one falls back to the plain name.
        QCOMPARE(field.symbolicName(), u"Motor Speed"_s);
        field.setName(u"Motor Größe"_s);
        QCOMPARE(field.symbolicName(), u"Motor_Größe"_s);
        field.setSymbolicName(QString());
        QCOMPARE(field.symbolicName(), u"Motor Größe"_s);

        DaStructure structure;
        structure.setName(UaQualifiedName(u"Größe"_s, 2));
        // Unlike a field, a structure has its umlauts and ß spelled out.
        QCOMPARE(structure.symbolicName(), u"Groesse"_s);
    }

    void structureSurvivesEncoding()
    {
        DaStructure structure;
        structure.setName(UaQualifiedName(u"Outer"_s, 2));
        structure.setBaseType(UaQualifiedName(u"Base"_s, 1));
        DaField *field = newField(u"First"_s, true);
        field->setDataTypeId(UaNodeId(3001, 2));
        field->setValueRank(1);
        field->setDescription(UaLocalizedText(u"a text"_s, u"en"_s));
        structure.addField(field);
        DaField *nested = newField(u"Second"_s, true);
        nested->setSubStructure(new DaStructure);
        nested->subStructure()->addField(newField(u"Inner"_s, false));
        structure.addField(nested);
        structure.addField(newField(u"Third"_s, false));

        // Read into a union on purpose: both kinds share one binary form.
        DaUnion read;
        QVERIFY(decode(encoded(structure), read));
        QCOMPARE(read.name(), structure.name());
        QCOMPARE(read.baseType(), structure.baseType());
        QCOMPARE(read.numChildren(), 3);
        // First and Second. The number has to be right after reading too, not only after
        // addField().
        QCOMPARE(read.numOptional(), 2);
        QCOMPARE(read.child(0)->dataTypeId(), UaNodeId(3001, 2));
        QCOMPARE(read.child(0)->valueRank(), 1);
        QCOMPARE(read.child(0)->description(), field->description());
        QCOMPARE(read.child(1)->subStructure()->child(0)->name(), u"Inner"_s);
        // Third was given neither type nor rank, so the defaults have to survive: BaseDataType and
        // -1 for a scalar.
        QCOMPARE(read.child(2)->dataTypeId(), UaNodeId(24, 0));
        QCOMPARE(read.child(2)->valueRank(), -1);
        QVERIFY(!read.child(2)->subStructure());
    }

    void enumerationSurvivesEncoding()
    {
        DaEnumeration enumeration;
        auto *value = new DaEnumValue(u"Running"_s);
        // A negative number shows that the sign is kept.
        value->setValue(-7);
        enumeration.addEnumValue(value);

        DaEnumeration read;
        QVERIFY(decode(encoded(enumeration), read));
        QCOMPARE(read.numChildren(), 1);
        QCOMPARE(read.child(0)->name(), u"Running"_s);
        QCOMPARE(read.child(0)->value(), -7);
    }

    void oldestVersionHasNoOptionalFields()
    {
        // The flag is the last byte of an encoded field. Without it the bytes look like those of
        // the oldest version, and decode() succeeds only if the reader does not ask for the flag.
        const QByteArray withFlag = encoded(*std::unique_ptr<DaField>(newField(u"A"_s, true)));
        // The inner parentheses keep this from being parsed as the declaration of a function.
        DaField read((QString()));
        QVERIFY(decode(withFlag.chopped(1), read, EncodingVersion0));
        QVERIFY(!read.isOptional());
    }

    void damagedCountEnds_data()
    {
        QTest::addColumn<bool>("isEnumeration");
        QTest::newRow("structure") << false;
        QTest::newRow("enumeration") << true;
    }
    void damagedCountEnds()
    {
        QFETCH(const bool, isEnumeration);
        std::unique_ptr<DaAbstractEncoding> definition(new DaStructure);
        if (isEnumeration)
            definition = std::make_unique<DaEnumeration>();
        QByteArray bytes = encoded(*definition);
        // Overwrites the count of children, which in an empty enumeration takes the last 4 bytes
        // and in an empty structure is followed by 6 more. Four bytes of ff read as -1 or as more
        // than four billion, and neither may lead to children being added.
        bytes.replace(bytes.size() - (isEnumeration ? 4 : 10), 4, QByteArray(4, '\xff'));
        QVERIFY(!decode(bytes, *definition));
        QCOMPARE(definition->numChildren(), 0);
    }

    void deepNestingIsRefused()
    {
        const auto nested = [](int depth) {
            auto structure = std::make_unique<DaStructure>();
            // Builds from the inside out: each round wraps what exists so far into the only field
            // of a new structure, which takes it over through release().
            for (int i = 0; i < depth; ++i) {
                DaField *field = newField(u"f"_s, false);
                field->setSubStructure(structure.release());
                structure = std::make_unique<DaStructure>();
                structure->addField(field);
            }
            return encoded(*structure);
        };
        DaStructure read;
        QVERIFY(decode(nested(50), read));
        // Reading nested structures goes one level deeper each time, so a limit has to stop it
        // before the stack runs out. It lies somewhere between 50 and 2000 levels.
        QVERIFY(!decode(nested(2000), read));
    }
};

QTEST_GUILESS_MAIN(tst_DaStructure)
#include "tst_dastructure.moc"
