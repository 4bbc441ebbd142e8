#include "uagenericvalue.h"

#include "core/abstractdecoder.h"
#include "core/abstractencoder.h"
#include "core/daenumeration.h"
#include "core/dastructure.h"
#include "core/elementnames.h"
#include "core/namespaceglobals.h"
#include "core/structurebodyreader.h"
#include "core/structurefields.h"
#include "core/structurelevel.h"
#include "core/uaabstractgenericvalueprivate.h"
#include "core/uaextensionobject.h"
#include "core/uaoptionset.h"
#include "core/uastatuscode.h"
#include "core/uaunion.h"
#include "core/uavalue.h"
#include "modelfiles/binaryencoder.h"
#include "nodes/complexdatautils.h"

#include <QLoggingCategory>

#include <algorithm>
#include <optional>

using namespace Qt::StringLiterals;

Q_LOGGING_CATEGORY(decodedValues, "quorvane.values", QtInfoMsg)

class UaGenericValuePrivate final : public UaAbstractGenericValuePrivate
{
public:
    [[nodiscard]] Kind kind() const override { return GenericValue; }

    /// One for each field of all levels, or none at all.
    QList<UaValue> m_lstValues;
};

namespace {

QString xmlNamespace(const StructureLevel &level)
{
    return NamespaceGlobals::typesNamespace(level.dataType->nodeId().namespaceIndex());
}

int optionalFields(const StructureLevel &level)
{
    return level.definition ? level.definition->numOptional() : 0;
}

bool haveOptionalFields(const QList<StructureLevel> &levels)
{
    return std::ranges::any_of(levels, optionalFields);
}

/// Whether a body has a mask for this structure.
bool hasMask(const QList<StructureLevel> &levels, const StructureBody &body)
{
    return !levels.isEmpty()
        && (optionalFields(levels.last()) > 0
            || (haveOptionalFields(levels) && body.hasInheritedMasks()));
}

/// A mask has no bits for more optional fields, so the others are always written.
constexpr int MaskBits = 32;

quint32 encodingMask(const QList<const DaField *> &fields, const QList<UaValue> &values)
{
    quint32 mask = 0;
    quint32 bit = 1;
    for (qsizetype i = 0; i < fields.size(); ++i) {
        if (!fields.at(i)->isOptional())
            continue;
        if (StructureFields::isSet(values.value(i)))
            mask |= bit;
        bit <<= 1;
    }
    return mask;
}

/// None when each optional field tells by being there.
std::optional<quint32> readMask(const QList<StructureLevel> &levels, AbstractDecoder *decoder)
{
    quint32 mask = 0;
    if (decoder->encodingType() == IEncoderDecoder::BinaryEncoding) {
        if (hasMask(levels, decoder->structureBody()))
            decoder->readUInt32(u"EncodingMask"_s, mask);
        return mask;
    }
    // The mask of an XML body belongs to the type that declares it.
    bool isThere = !haveOptionalFields(levels);
    for (qsizetype i = levels.size() - 1; i >= 0 && !isThere; --i) {
        decoder->pushNamespace(xmlNamespace(levels.at(i)));
        isThere = decoder->readUInt32(u"EncodingMask"_s, mask);
        decoder->popNamespace();
    }
    return isThere ? std::optional(mask) : std::nullopt;
}

QList<const DaField *> leftOutBy(quint32 mask, const UaDataType *dataType)
{
    QList<const DaField *> leftOut;
    int bit = 0;
    const QList<const DaField *> fields = StructureLevel::fieldsOf(dataType);
    for (const DaField *field : fields) {
        if (field->isOptional() && bit < MaskBits && (mask >> bit++ & 1) == 0)
            leftOut.append(field);
    }
    return leftOut;
}

/// With the same content as a default value that was written and read.
UaValue defaultScalar(UaValue::ValueType type, const UaNodeId &dataTypeId)
{
    switch (type) {
    case UaValue::Enumeration: {
        UaValue value;
        value.toEnumeration(ComplexDataUtils::defaultEnumValue(dataTypeId));
        return value;
    }
    case UaValue::Guid:
        return UaValue(QUuid());
    case UaValue::LocalizedText:
        return UaValue(UaLocalizedText());
    case UaValue::NodeId:
        return UaValue(UaNodeId());
    case UaValue::QualifiedName:
        return UaValue(UaQualifiedName());
    case UaValue::StatusCode:
        return UaValue(UaStatusCode());
    default: {
        UaValue value;
        value.setValueType(type);
        return value;
    }
    }
}

UaValue emptyArray(UaValue::ValueType type)
{
    UaValue value;
    if (type == UaValue::String) // has a list of its own kind
        value.toListOfString({});
    else
        value.toListOfInt32({});
    value.setValueType(type);
    return value;
}

void logField(const DaField *field, bool isSet)
{
    qCDebug(decodedValues, "    Field \"%ls\"", qUtf16Printable(field->name()));
    if (field->isOptional())
        qCDebug(decodedValues, "        ... is optional");
    if (field->isOptional() && isSet)
        qCDebug(decodedValues, "        ... and set");
}

} // namespace

UaGenericValue::UaGenericValue()
    : UaAbstractGenericValue(sharedEmpty<UaGenericValuePrivate>())
{}

UaGenericValue::UaGenericValue(const UaNodeId &dataTypeId)
    : UaGenericValue(dataTypeId, QList<UaNodeId>())
{}

UaGenericValue::UaGenericValue(const UaNodeId &dataTypeId, const QList<UaNodeId> &enclosing)
    : UaGenericValue()
{
    setDataType(dataTypeId);
    QList<UaValue> values;
    const QList<const DaField *> fields = StructureLevel::fieldsOf(dataType());
    for (const DaField *field : fields)
        values.append(defaultValue(field, enclosing + QList{ dataTypeId }));
    setValues(values);
}

UaGenericValue::UaGenericValue(const UaNodeId &encodingId, const QList<quint16> &namespaceMap,
                               const QDomNode &body)
    : UaGenericValue()
{
    if (const UaDataType *type = ComplexDataUtils::dataTypeFromEncoding(encodingId))
        setDataType(type->nodeId());
    StructureBodyReader::read(*this, namespaceMap, body);
}

UaGenericValue::UaGenericValue(const UaNodeId &encodingId, const QList<quint16> &namespaceMap,
                               const QByteArray &body)
    : UaGenericValue()
{
    const UaDataType *type = ComplexDataUtils::dataTypeFromEncoding(encodingId);
    if (!type)
        return;
    if (body.isEmpty()) {
        *this = UaGenericValue(type->nodeId());
    } else {
        setDataType(type->nodeId());
        if (!StructureBodyReader::read(*this, namespaceMap, body))
            *this = UaGenericValue();
    }
}

UaGenericValue::UaGenericValue(const ZuVideStructure &structure)
    : UaGenericValue()
{
    if (structure.kind() == ZuVideStructurePrivate::GenericValue)
        ZuVideStructure::operator=(structure);
}

UaValue UaGenericValue::defaultValue(const UaNodeId &dataTypeId, int valueRank)
{
    DaField field({});
    field.setDataTypeId(dataTypeId);
    field.setValueRank(valueRank);
    return defaultValue(&field, {});
}

UaValue UaGenericValue::defaultValue(const DaField *field, const QList<UaNodeId> &enclosing)
{
    const UaNodeId typeId = field->dataTypeId();
    const UaValue::ValueType type = ComplexDataUtils::valueTypeFromDataType(typeId);
    if (field->isOptional() || !StructureFields::canHold(type))
        return UaValue();
    if (field->valueRank() != -1)
        return emptyArray(type);
    if (type != UaValue::ExtensionObject)
        return defaultScalar(type, typeId);

    UaExtensionObject object;
    const DaAbstractEncoding *definition = StructureFields::definition(field);
    if (definition && definition->type() == DaAbstractEncoding::Enumeration)
        object.setOptionSet(UaOptionSet(static_cast<const DaEnumeration *>(definition)));
    else if (definition && definition->type() == DaAbstractEncoding::Union)
        object.setUnion(UaUnion(typeId));
    else if (definition && !enclosing.contains(typeId)) // a type that contains itself has no end
        object.setGenericValue(UaGenericValue(typeId, enclosing));
    UaValue value;
    value.toExtensionObject(object);
    return value;
}

void UaGenericValue::setDataType(const UaNodeId &id)
{
    if (id == dataTypeId())
        return;
    auto *data = m_pPrivate.detachedAs<UaGenericValuePrivate>();
    data->m_pDataType = UaDataType::findDataType(id);
    data->m_lstValues.clear();
}

QList<UaValue> UaGenericValue::values() const
{
    QList<UaValue> values = m_pPrivate.as<UaGenericValuePrivate>()->m_lstValues;
    if (values.isEmpty())
        return values;
    // The data type may have got optional fields since.
    const qsizetype count = StructureLevel::fieldsOf(dataType()).size();
    if (values.size() < count)
        values.resize(count);
    return values;
}

void UaGenericValue::setValues(const QList<UaValue> &values)
{
    m_pPrivate.detachedAs<UaGenericValuePrivate>()->m_lstValues = values;
}

UaValue UaGenericValue::field(const QString &name) const
{
    const QList<const DaField *> fields = StructureLevel::fieldsOf(dataType());
    const QList<UaValue> &values = m_pPrivate.as<UaGenericValuePrivate>()->m_lstValues;
    for (qsizetype i = 0; i < qMin(fields.size(), values.size()); ++i) {
        if (fields.at(i)->name() == name && StructureFields::isSet(values.at(i)))
            return values.at(i);
    }
    return UaValue();
}

UaValue UaGenericValue::field(const DaField *field) const
{
    return this->field(field->name());
}

void UaGenericValue::setField(const QString &name, const UaValue &value)
{
    const QList<const DaField *> fields = StructureLevel::fieldsOf(dataType());
    const auto field = std::ranges::find(fields, name, &DaField::name);
    if (field == fields.end())
        return;
    QList<UaValue> &values = m_pPrivate.detachedAs<UaGenericValuePrivate>()->m_lstValues;
    if (values.size() < fields.size())
        values.resize(fields.size());
    values[field - fields.begin()] = value;
}

void UaGenericValue::setField(const DaField *field, const UaValue &value)
{
    setField(field->name(), value);
}

bool UaGenericValue::operator==(const UaGenericValue &other) const
{
    return m_pPrivate == other.m_pPrivate
        || (daStructure() == other.daStructure() && values() == other.values());
}

/// Whether this structure or one in it needs a mask although its own definition has no optional
/// field.
bool UaGenericValue::setsInheritedFields() const
{
    const QList<StructureLevel> levels = StructureLevel::of(dataType());
    const bool hasOwnMask = levels.isEmpty() || optionalFields(levels.last()) > 0;
    const QList<const DaField *> fields = StructureLevel::fieldsOf(dataType());
    const QList<UaValue> values = this->values();
    for (qsizetype i = 0; i < qMin(fields.size(), values.size()); ++i) {
        if ((!hasOwnMask && fields.at(i)->isOptional() && StructureFields::isSet(values.at(i)))
            || setsInheritedFields(fields.at(i), values.at(i)))
            return true;
    }
    return false;
}

bool UaGenericValue::setsInheritedFields(const DaField *field, const UaValue &value)
{
    // A field of the type Structure holds a body of its own.
    if (value.type() != UaValue::ExtensionObject || field->dataTypeId() == BaseNodeId::Structure)
        return false;
    return std::ranges::any_of(value.listOfExtensionObjects(), [](const auto &object) {
        const UaUnion heldUnion = object.genericUnion();
        return object.genericeValue().setsInheritedFields()
            || (heldUnion.field() && setsInheritedFields(heldUnion.field(), heldUnion.value()));
    });
}

void UaGenericValue::encode(AbstractEncoder *encoder) const
{
    const QList<StructureLevel> levels = StructureLevel::of(dataType());
    StructureBody &body = encoder->structureBody();
    if (body.isOutermost())
        body.setInheritedMasks(setsInheritedFields());
    body.enter(dataTypeId());

    const QList<UaValue> values = this->values();
    if (hasMask(levels, body)) {
        // Schemas declare the mask where the first optional field is; subtypes inherit it.
        encoder->pushNamespace(xmlNamespace(*std::ranges::find_if(levels, optionalFields)));
        encoder->writeUInt32(u"EncodingMask"_s,
                             encodingMask(StructureLevel::fieldsOf(dataType()), values));
        encoder->popNamespace();
    }

    int index = 0;
    int optional = 0;
    for (const StructureLevel &level : levels) {
        encoder->pushNamespace(xmlNamespace(level));
        for (int i = 0; level.definition && i < level.definition->numChildren(); ++i) {
            const DaField *field = level.definition->child(i);
            const UaValue value = values.value(index++);
            const bool isLeftOut
                = field->isOptional() && optional++ < MaskBits && !StructureFields::isSet(value);
            if (!isLeftOut)
                encodeField(field, value, encoder);
        }
        encoder->popNamespace();
    }
    body.leave();
}

void UaGenericValue::decode(AbstractDecoder *decoder)
{
    const QList<StructureLevel> levels = StructureLevel::of(dataType());
    QList<UaValue> values;
    decoder->structureBody().enter(dataTypeId());
    if (decoder->beginNesting()) {
        const std::optional<quint32> mask = readMask(levels, decoder);
        const QList<const DaField *> leftOut
            = mask ? leftOutBy(*mask, dataType()) : QList<const DaField *>();
        const QStringList names = ElementNames::inBody(dataType(), decoder, leftOut);
        const auto isSet = [&](const DaField *field) {
            QVariant ignored;
            return !leftOut.contains(field)
                && (mask || !field->isOptional()
                    || decoder->readVariant(names.at(values.size()), ignored));
        };
        for (const StructureLevel &level : levels) {
            qCDebug(decodedValues, "DataType \"%ls\"",
                    qUtf16Printable(level.dataType->browseName().name()));
            decoder->pushNamespace(xmlNamespace(level));
            for (int i = 0; level.definition && i < level.definition->numChildren(); ++i) {
                const DaField *field = level.definition->child(i);
                const bool isThere = isSet(field);
                logField(field, isThere);
                values.append(isThere ? decodeField(field, names.value(values.size()), decoder)
                                      : UaValue());
            }
            decoder->popNamespace();
        }
    }
    decoder->endNesting();
    decoder->structureBody().leave();
    setValues(values);
}

QByteArray UaGenericValue::toByteArray(const QList<quint16> &namespaceMap) const
{
    QList<quint16> mapping = namespaceMap;
    return BinaryEncoder::bodyOf(*this, mapping);
}
