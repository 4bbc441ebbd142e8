#include "uaextensionobject.h"

#include "core/dastructure.h"
#include "core/refcounted.h"
#include "core/structurelevel.h"
#include "core/trace.h"
#include "core/uaargument.h"
#include "core/uaenumvaluetype.h"
#include "core/uaeuinformation.h"
#include "core/uagenericvalue.h"
#include "core/uaoptionset.h"
#include "core/uarange.h"
#include "core/uaunion.h"
#include "core/uavalue.h"
#include "core/xmltext.h"
#include "nodes/complexdatautils.h"
#include "nodes/uadatatype.h"
#include "nodeset/xmlbodycheck.h"
#include "nodeset/xmlstructurereader.h"

#include <QDomElement>
#include <QPointer>

using namespace Qt::StringLiterals;

class UaExtensionObjectPrivate final : public RefCounted
{
public:
    UaExtensionObjectPrivate() = default;
    UaExtensionObjectPrivate(const UaNodeId &identifier, const ZuVideStructure &structure)
        : m_identifier(identifier)
        , m_eEncoding(UaExtensionObject::Decoded)
        , m_structure(structure)
    {}

    void trackDataType() const;
    void setStructure(const UaNodeId &dataTypeId, const ZuVideStructure &structure);

    UaNodeId m_identifier;
    /// The data type that the identifier names. Finding it is no change of the value.
    mutable QPointer<ZuVideNode> m_pDataType;
    UaExtensionObject::Encoding m_eEncoding = UaExtensionObject::NoEncoding;
    QByteArray m_binary;
    /// The loaded namespace index for each one of the binary body.
    QList<quint16> m_lstBinaryNamespaces;
    QDomNode m_xml;
    ZuVideStructure m_structure;
};

namespace {

/// The generic value as a structure with a class of its own, by the names of its fields.
template <typename T>
T fromGeneric(const UaGenericValue &value) = delete;

template <>
UaRange fromGeneric(const UaGenericValue &value)
{
    return { value.field(u"Low"_s).getDouble(), value.field(u"High"_s).getDouble() };
}

template <>
UaEUInformation fromGeneric(const UaGenericValue &value)
{
    return { value.field(u"NamespaceUri"_s).getString(), value.field(u"UnitId"_s).getInt32(),
             value.field(u"DisplayName"_s).localizedText(),
             value.field(u"Description"_s).localizedText() };
}

template <>
UaEnumValueType fromGeneric(const UaGenericValue &value)
{
    return { value.field(u"Value"_s).getInt64(), value.field(u"DisplayName"_s).localizedText(),
             value.field(u"Description"_s).localizedText() };
}

template <>
UaArgument fromGeneric(const UaGenericValue &value)
{
    return { value.field(u"Name"_s).getString(), value.field(u"Description"_s).localizedText(),
             value.field(u"DataType"_s).nodeId(), value.field(u"ValueRank"_s).getInt32(),
             value.field(u"ArrayDimensions"_s).listOfUInt32() };
}

template <>
UaOptionSet fromGeneric(const UaGenericValue &value)
{
    return { value.field(u"Value"_s).getByteString(), value.field(u"ValidBits"_s).getByteString() };
}

template <typename T>
T structureAs(const UaExtensionObject &object, BaseNodeId dataTypeId)
{
    if (object.type() == UaExtensionObject::GenericValue && object.identifier() == dataTypeId)
        return fromGeneric<T>(object.genericeValue());
    return T(object.structure());
}

UaNodeId standardDataType(UaExtensionObject::ContentType type)
{
    switch (type) {
    case UaExtensionObject::Argument:
        return BaseNodeId::Argument;
    case UaExtensionObject::Range:
        return BaseNodeId::Range;
    case UaExtensionObject::EUInformation:
        return BaseNodeId::EUInformation;
    case UaExtensionObject::EnumValueType:
        return BaseNodeId::EnumValueType;
    case UaExtensionObject::OptionSet:
        return BaseNodeId::OptionSet;
    default:
        return {};
    }
}

/// The structures that are read without a definition, by the identifier of their XML bodies.
ZuVideStructurePrivate::Kind standardXmlBody(const UaNodeId &encodingId)
{
    if (encodingId == BaseNodeId::ArgumentXml)
        return ZuVideStructurePrivate::Argument;
    if (encodingId == BaseNodeId::RangeXml)
        return ZuVideStructurePrivate::Range;
    if (encodingId == BaseNodeId::EUInformationXml)
        return ZuVideStructurePrivate::EUInformation;
    if (encodingId == BaseNodeId::EnumValueTypeXml)
        return ZuVideStructurePrivate::EnumValueType;
    return ZuVideStructurePrivate::None;
}

/// Puts the structure that the body holds in the body's place. False when the body does not fit.
template <typename Body>
bool decodeBody(UaExtensionObject &object, const UaDataType *dataType,
                const QList<quint16> &namespaceMap, const Body &body)
{
    const DaStructure *definition = ComplexDataUtils::structureFromDataTypeId(dataType->nodeId());
    if (!definition)
        return true;
    if (!StructureLevel::hasBoundedValues(dataType)) {
        Trace::writeLine(u"A value of %1 is kept undecoded: it would have too many parts."_s.arg(
                             dataType->browseName().name()),
                         Trace::Info);
        return true;
    }
    const UaNodeId encodingId = object.identifier();
    if (definition->type() == DaAbstractEncoding::Union) {
        const UaUnion value(encodingId, namespaceMap, body);
        if (!value.dataType())
            return false;
        object.setUnion(value);
    } else {
        const UaGenericValue value(encodingId, namespaceMap, body);
        if (!value.dataType())
            return false;
        object.setGenericValue(value);
    }
    return true;
}

/// False for a body with fields that its data type lacks. One with content that the program can't
/// hold stays a body as well, but fits.
bool decodeXmlBody(UaExtensionObject &object, const UaDataType *dataType)
{
    const QDomElement body = object.xml().toElement();
    if (XmlStructureReader::isBinaryBody(body))
        return true;
    const ZuVideStructurePrivate::Kind standard = standardXmlBody(object.identifier());
    if (standard != ZuVideStructurePrivate::None) {
        XmlStructureReader({}).read(standard, body, object);
        return true;
    }
    if (XmlBodyCheck::fits(body, dataType))
        return decodeBody(object, dataType, {}, object.xml());
    return !ComplexDataUtils::structureFromDataTypeId(dataType->nodeId())
        || XmlBodyCheck::hasOnlyFields(body, dataType);
}

} // namespace

void UaExtensionObjectPrivate::trackDataType() const
{
    ZuVideNode *node = ZuVideNode::findNode(m_identifier);
    m_pDataType = node && node->nodeClass() == ZuVideNode::DataType ? node : nullptr;
}

void UaExtensionObjectPrivate::setStructure(const UaNodeId &dataTypeId,
                                            const ZuVideStructure &structure)
{
    m_structure = structure;
    m_binary.clear();
    m_lstBinaryNamespaces.clear(); // a model names what its values use
    m_xml.clear();
    m_eEncoding = UaExtensionObject::Decoded;
    m_identifier = dataTypeId;
    trackDataType();
}

UaExtensionObject::UaExtensionObject()
    : m_pPrivate(sharedEmpty<UaExtensionObjectPrivate>())
{}

UaExtensionObject::UaExtensionObject(const UaArgument &argument)
    : m_pPrivate(new UaExtensionObjectPrivate(BaseNodeId::Argument, argument))
{}

UaExtensionObject::UaExtensionObject(const UaRange &range)
    : m_pPrivate(new UaExtensionObjectPrivate(BaseNodeId::Range, range))
{}

UaExtensionObject::UaExtensionObject(const UaEUInformation &information)
    : m_pPrivate(new UaExtensionObjectPrivate(BaseNodeId::EUInformation, information))
{}

UaExtensionObject::UaExtensionObject(const UaEnumValueType &value)
    : m_pPrivate(new UaExtensionObjectPrivate(BaseNodeId::EnumValueType, value))
{}

UaExtensionObject::UaExtensionObject(const UaOptionSet &optionSet)
    : m_pPrivate(new UaExtensionObjectPrivate(BaseNodeId::OptionSet, optionSet))
{}

UaExtensionObject::UaExtensionObject(const QByteArray &body, const UaNodeId &encodingId)
    : UaExtensionObject()
{
    setBinary(body);
    setIdentifier(encodingId);
}

UaExtensionObject::UaExtensionObject(const QDomNode &body, const UaNodeId &encodingId)
    : UaExtensionObject()
{
    setXml(body);
    setIdentifier(encodingId);
}

UaExtensionObject::UaExtensionObject(const UaExtensionObject &other) = default;
UaExtensionObject &UaExtensionObject::operator=(const UaExtensionObject &other) = default;
UaExtensionObject::~UaExtensionObject() = default;

UaNodeId UaExtensionObject::identifier() const
{
    if (!m_pPrivate->m_pDataType)
        m_pPrivate->trackDataType();
    return m_pPrivate->m_pDataType ? m_pPrivate->m_pDataType->nodeId() : m_pPrivate->m_identifier;
}

void UaExtensionObject::setIdentifier(const UaNodeId &id)
{
    UaExtensionObjectPrivate *data = m_pPrivate.detached();
    data->m_identifier = id;
    data->trackDataType();
}

void UaExtensionObject::changeIdentifier(const UaNodeId &id)
{
    m_pPrivate.detached()->m_identifier = id;
}

UaExtensionObject::ContentType UaExtensionObject::type() const
{
    switch (m_pPrivate->m_eEncoding) {
    case BinaryEncoding:
        return BinaryBody;
    case XmlEncoding:
        return XmlBody;
    case Decoded:
        return ContentType(m_pPrivate->m_structure.kind());
    default:
        return NoContent;
    }
}

UaExtensionObject::Encoding UaExtensionObject::encoding() const
{
    return m_pPrivate->m_eEncoding;
}

UaArgument UaExtensionObject::argument() const
{
    return structureAs<UaArgument>(*this, BaseNodeId::Argument);
}

UaRange UaExtensionObject::range() const
{
    return structureAs<UaRange>(*this, BaseNodeId::Range);
}

UaEUInformation UaExtensionObject::EUInforamtion() const
{
    return structureAs<UaEUInformation>(*this, BaseNodeId::EUInformation);
}

UaEnumValueType UaExtensionObject::enumValue() const
{
    return structureAs<UaEnumValueType>(*this, BaseNodeId::EnumValueType);
}

UaOptionSet UaExtensionObject::optionSet() const
{
    if (type() == XmlBody) { // one under its own type's encoding has no definition to decode it by
        UaExtensionObject decoded;
        XmlStructureReader({}).read(ZuVideStructurePrivate::OptionSet, xml().toElement(), decoded);
        return UaOptionSet(decoded.structure());
    }
    return structureAs<UaOptionSet>(*this, BaseNodeId::OptionSet);
}

UaGenericValue UaExtensionObject::genericeValue() const
{
    return UaGenericValue(structure());
}

UaUnion UaExtensionObject::genericUnion() const
{
    return UaUnion(structure());
}

const ZuVideStructure &UaExtensionObject::structure() const
{
    // What was decoded before a body was set again does not count.
    static const ZuVideStructure none;
    return m_pPrivate->m_eEncoding == Decoded ? m_pPrivate->m_structure : none;
}

QByteArray UaExtensionObject::binary() const
{
    return m_pPrivate->m_binary;
}

QList<quint16> UaExtensionObject::binaryNamespaces() const
{
    return m_pPrivate->m_lstBinaryNamespaces;
}

void UaExtensionObject::setBinaryNamespaces(const QList<quint16> &namespaceMap)
{
    m_pPrivate.detached()->m_lstBinaryNamespaces = namespaceMap;
}

QDomNode UaExtensionObject::xml() const
{
    return m_pPrivate->m_xml;
}

void UaExtensionObject::setArgument(const UaArgument &argument)
{
    m_pPrivate.detached()->setStructure(BaseNodeId::Argument, argument);
}

void UaExtensionObject::setRange(const UaRange &range)
{
    m_pPrivate.detached()->setStructure(BaseNodeId::Range, range);
}

void UaExtensionObject::setEUInformation(const UaEUInformation &information)
{
    m_pPrivate.detached()->setStructure(BaseNodeId::EUInformation, information);
}

void UaExtensionObject::setEnumValue(const UaEnumValueType &value)
{
    m_pPrivate.detached()->setStructure(BaseNodeId::EnumValueType, value);
}

void UaExtensionObject::setOptionSet(const UaOptionSet &optionSet)
{
    m_pPrivate.detached()->setStructure(BaseNodeId::OptionSet, optionSet);
}

void UaExtensionObject::setGenericValue(const UaGenericValue &value)
{
    m_pPrivate.detached()->setStructure(value.dataTypeId(), value);
}

void UaExtensionObject::setUnion(const UaUnion &value)
{
    m_pPrivate.detached()->setStructure(value.dataTypeId(), value);
}

void UaExtensionObject::setBinary(const QByteArray &body)
{
    UaExtensionObjectPrivate *data = m_pPrivate.detached();
    data->m_eEncoding = BinaryEncoding;
    data->m_binary = body;
    data->m_lstBinaryNamespaces.clear();
}

void UaExtensionObject::setXml(const QDomNode &body)
{
    UaExtensionObjectPrivate *data = m_pPrivate.detached();
    data->m_eEncoding = XmlEncoding;
    data->m_xml = body;
}

bool UaExtensionObject::decode(const QList<quint16> &namespaceMap)
{
    const UaNodeId standardId = standardDataType(type());
    if (!standardId.isNull()) {
        if (identifier() != standardId)
            setIdentifier(standardId);
        return true;
    }
    const UaDataType *dataType = ComplexDataUtils::dataTypeFromEncoding(identifier());
    const bool isWhole = StructureLevel::isWhole(dataType); // else it waits
    if (encoding() == BinaryEncoding) {
        if (binaryNamespaces().isEmpty())
            setBinaryNamespaces(namespaceMap);
        return !isWhole || decodeBody(*this, dataType, binaryNamespaces(), binary());
    }
    return !isWhole || encoding() != XmlEncoding || decodeXmlBody(*this, dataType);
}

QString UaExtensionObject::read(const QString &key) const
{
    if (key == "typeId"_L1 || key == "id"_L1)
        return identifier().toString();
    if (key != "type"_L1)
        return structure().read(key);
    switch (type()) {
    case Argument:
        return u"Argument"_s;
    case Range:
        return u"Range"_s;
    case EUInformation:
        return u"EUInformation"_s;
    case EnumValueType:
        return u"EnumValue"_s;
    case BinaryBody:
        return u"ByteString"_s;
    default:
        return {};
    }
}

bool UaExtensionObject::operator==(const UaExtensionObject &other) const
{
    if (m_pPrivate == other.m_pPrivate)
        return true;
    if (type() != other.type() || identifier() != other.identifier())
        return false;
    switch (type()) {
    case Argument:
        return argument() == other.argument();
    case Range:
        return range() == other.range();
    case EUInformation:
        return EUInforamtion() == other.EUInforamtion();
    case EnumValueType:
        return enumValue() == other.enumValue();
    case OptionSet:
        return optionSet() == other.optionSet();
    case GenericValue:
        return genericeValue() == other.genericeValue();
    case Union:
        return genericUnion() == other.genericUnion();
    case BinaryBody:
        return binary() == other.binary() && binaryNamespaces() == other.binaryNamespaces();
    case XmlBody: // nodes of two documents are never equal
        return xml() == other.xml() || XmlText::fromNode(xml()) == XmlText::fromNode(other.xml());
    case NoContent:
        return true;
    }
    return false;
}
