#include "core/abstractdecoder.h"
#include "core/abstractencoder.h"
#include "core/daenumeration.h"
#include "core/dastructure.h"
#include "core/daunion.h"
#include "core/trace.h"
#include "documentation/nodedocumentation.h"
#include "nodes/uadatatype.h"
#include "nodes/uamethod.h"
#include "nodes/uaobject.h"
#include "nodes/uaobjecttype.h"
#include "nodes/uareferencetype.h"
#include "nodes/uavariable.h"
#include "nodes/uavariabletype.h"
#include "nodes/uaview.h"

#include <utility>

using namespace Qt::StringLiterals;

// The records of all node classes in a model file. Their fields and the order of these are fixed:
// stored files have them.

namespace {

/// Bits that tell which byte strings follow the masks of a node.
enum KnownExtension : quint32 { AccessInfoExtension = 0x1, DocumentationExtension = 0x2 };

void writeValue(AbstractEncoder *encoder, const UaValue &value)
{
    const bool isSet = value.type() != UaValue::Null;
    encoder->writeBoolean(u"ValueSet"_s, isSet);
    if (isSet)
        encoder->writeEncodeable(u"Value"_s, &value);
}

UaValue readValue(AbstractDecoder *decoder)
{
    bool isSet = false;
    UaValue value;
    if (decoder->readBoolean(u"ValueSet"_s, isSet) && isSet)
        decoder->readEncodeable(u"Value"_s, &value);
    return value;
}

/// Reads one attribute; the node keeps its own when there is nothing to read.
template <typename T, typename Argument>
void readAttribute(AbstractDecoder *decoder, const QString &name,
                   bool (AbstractDecoder::*read)(const QString &, T &), ZuVideNode *node,
                   void (ZuVideNode::*set)(Argument))
{
    T value{};
    if ((decoder->*read)(name, value))
        (node->*set)(value);
}

/// The stored value rank counts also where it does not agree with the dimensions.
void readShape(AbstractDecoder *decoder, ZuVideNode *node)
{
    int valueRank = node->valueRank();
    decoder->readInt32(u"ValueRank"_s, valueRank);
    readAttribute(decoder, u"ArrayDimensions"_s, &AbstractDecoder::readUInt32Array, node,
                  &ZuVideNode::setArrayDimensions);
    node->setValueRank(valueRank);
}

DaAbstractEncoding *createDefinition(int type)
{
    switch (type) {
    case DaAbstractEncoding::Structure:
        return new DaStructure;
    case DaAbstractEncoding::Enumeration:
        return new DaEnumeration;
    case DaAbstractEncoding::Union:
        return new DaUnion;
    default:
        return nullptr;
    }
}

} // namespace

void ZuVideNode::encode(AbstractEncoder *encoder) const
{
    encoder->writeInt32(u"NodeClass"_s, nodeClass());
    encoder->writeNodeId(u"NodeId"_s, m_nodeId);
    encoder->writeQualifiedName(u"BrowseName"_s, m_browseName);
    encoder->writeEncodeable(u"DisplayName"_s, &m_displayName);
    encoder->writeString(u"SymbolicName"_s, m_strSymbolicName);
    encoder->writeEncodeable(u"Description"_s, &m_description);
    encoder->writeUInt32(u"WriteMask"_s, m_iWriteMask);
    encoder->writeUInt32(u"UserWriteMask"_s, m_iUserWriteMask);
    writeKnownExtensions(encoder);
    encoder->writeDomNodes(u"Extensions"_s, m_lstExtensions);
}

void ZuVideNode::writeKnownExtensions(AbstractEncoder *encoder) const
{
    const bool hasAccessInfo = !m_accessInfo.isNull();
    quint32 mask = 0;
    if (hasAccessInfo)
        mask |= AccessInfoExtension;
    if (m_pDocumentation)
        mask |= DocumentationExtension;
    encoder->writeUInt32(u"ExtensionMask"_s, mask);
    if (hasAccessInfo)
        encoder->writeByteString(
            {}, m_accessInfo.toByteArray(encoder->userMapping(), encoder->groupMapping()));
    if (m_pDocumentation)
        encoder->writeByteString({}, m_pDocumentation->toString().toUtf8());
}

void ZuVideNode::decode(AbstractDecoder *decoder)
{
    decoder->readQualifiedName(u"BrowseName"_s, m_browseName);
    decoder->readEncodeable(u"DisplayName"_s, &m_displayName);
    decoder->readString(u"SymbolicName"_s, m_strSymbolicName);
    decoder->readEncodeable(u"Description"_s, &m_description);
    decoder->readUInt32(u"WriteMask"_s, m_iWriteMask);
    decoder->readUInt32(u"UserWriteMask"_s, m_iUserWriteMask);
    if (decoder->encodingVersionDocument() >= EncodingVersion3)
        readKnownExtensions(decoder);
    if (decoder->encodingVersionDocument() == EncodingVersion0)
        return;

    QList<QDomNode> extensions;
    decoder->readDomNodes(u"Extensions"_s, extensions);
    if (decoder->encodingVersionDocument() < EncodingVersion3) {
        // Older files wrap each one in an element of its own.
        extensions.removeIf(
            [](const QDomNode &node) { return node.localName() != "Extension"_L1; });
        for (QDomNode &extension : extensions)
            extension = extension.firstChild();
    }
    m_lstExtensions = extensions;
}

void ZuVideNode::readKnownExtensions(AbstractDecoder *decoder)
{
    quint32 mask = 0;
    QByteArray bytes;
    decoder->readUInt32(u"ExtensionMask"_s, mask);
    if ((mask & AccessInfoExtension) && decoder->readByteString({}, bytes))
        m_accessInfo
            = NodeAccessInfo::fromByteArray(bytes, decoder->userMapping(), decoder->groupMapping());
    if ((mask & DocumentationExtension) && decoder->readByteString({}, bytes)) {
        delete m_pDocumentation;
        m_pDocumentation
            = NodeDocumentation::NodeDocumentation::fromString(QString::fromUtf8(bytes)).release();
    }
    const quint32 unknown = mask & ~quint32(AccessInfoExtension | DocumentationExtension);
    if (unknown == 0)
        return;
    Trace::writeLine(u"Ignoring unknown extensions at node level. Please update to a newer version "
                     "of Quorvane"_s,
                     Trace::Error);
    for (uint i = 0; i < qPopulationCount(unknown); ++i)
        decoder->readByteString(u"UnknownExtenions"_s, bytes);
}

void UaObject::encode(AbstractEncoder *encoder) const
{
    ZuVideNode::encode(encoder);
    encoder->writeUInt8(u"EventNotifier"_s, eventNotifier());
}

void UaObject::decode(AbstractDecoder *decoder)
{
    ZuVideNode::decode(decoder);
    readAttribute(decoder, u"EventNotifier"_s, &AbstractDecoder::readUInt8, this,
                  &ZuVideNode::setEventNotifier);
}

void UaVariable::encode(AbstractEncoder *encoder) const
{
    ZuVideNode::encode(encoder);
    encoder->writeNodeId(u"DataTypeId"_s, dataTypeId());
    encoder->writeInt32(u"ValueRank"_s, valueRank());
    encoder->writeUInt32Array(u"ArrayDimensions"_s, arrayDimensions());
    writeValue(encoder, value());
    encoder->writeUInt8(u"AccessLevel"_s, accessLevel());
    encoder->writeUInt8(u"UserAccessLevel"_s, userAccessLevel());
    encoder->writeDouble(u"MinimumSamplingInterval"_s, minimumSamplingInterval());
    encoder->writeBoolean(u"IsHistorizing"_s, historizing());
}

void UaVariable::decode(AbstractDecoder *decoder)
{
    ZuVideNode::decode(decoder);
    readAttribute(decoder, u"DataTypeId"_s, &AbstractDecoder::readNodeId, this,
                  &ZuVideNode::setDataTypeId);
    readShape(decoder, this);
    setValue(readValue(decoder));
    readAttribute(decoder, u"AccessLevel"_s, &AbstractDecoder::readUInt8, this,
                  &ZuVideNode::setAccessLevel);
    readAttribute(decoder, u"UserAccessLevel"_s, &AbstractDecoder::readUInt8, this,
                  &ZuVideNode::setUserAccessLevel);
    readAttribute(decoder, u"MinimumSamplingInterval"_s, &AbstractDecoder::readDouble, this,
                  &ZuVideNode::setMinimumSamplingInterval);
    readAttribute(decoder, u"IsHistorizing"_s, &AbstractDecoder::readBoolean, this,
                  &ZuVideNode::setHistorizing);
}

void UaMethod::encode(AbstractEncoder *encoder) const
{
    ZuVideNode::encode(encoder);
    encoder->writeBoolean(u"Executable"_s, executable());
    encoder->writeBoolean(u"UserExecutable"_s, userExecutable());
}

void UaMethod::decode(AbstractDecoder *decoder)
{
    ZuVideNode::decode(decoder);
    readAttribute(decoder, u"Executable"_s, &AbstractDecoder::readBoolean, this,
                  &ZuVideNode::setExecutable);
    readAttribute(decoder, u"UserExecutable"_s, &AbstractDecoder::readBoolean, this,
                  &ZuVideNode::setUserExecutable);
}

void UaObjectType::encode(AbstractEncoder *encoder) const
{
    ZuVideNode::encode(encoder);
    encoder->writeBoolean(u"IsAbstract"_s, isAbstract());
}

void UaObjectType::decode(AbstractDecoder *decoder)
{
    ZuVideNode::decode(decoder);
    readAttribute(decoder, u"IsAbstract"_s, &AbstractDecoder::readBoolean, this,
                  &ZuVideNode::setAbstract);
}

void UaVariableType::encode(AbstractEncoder *encoder) const
{
    ZuVideNode::encode(encoder);
    encoder->writeBoolean(u"IsAbstract"_s, isAbstract());
    encoder->writeNodeId(u"DataTypeId"_s, dataTypeId());
    writeValue(encoder, value());
    encoder->writeInt32(u"ValueRank"_s, valueRank());
    encoder->writeUInt32Array(u"ArrayDimensions"_s, arrayDimensions());
}

void UaVariableType::decode(AbstractDecoder *decoder)
{
    ZuVideNode::decode(decoder);
    readAttribute(decoder, u"IsAbstract"_s, &AbstractDecoder::readBoolean, this,
                  &ZuVideNode::setAbstract);
    readAttribute(decoder, u"DataTypeId"_s, &AbstractDecoder::readNodeId, this,
                  &ZuVideNode::setDataTypeId);
    setValue(readValue(decoder));
    readShape(decoder, this);
}

void UaReferenceType::encode(AbstractEncoder *encoder) const
{
    ZuVideNode::encode(encoder);
    const UaLocalizedText inverse = inverseName();
    encoder->writeBoolean(u"IsAbstract"_s, isAbstract());
    encoder->writeBoolean(u"Symmetric"_s, symmetric());
    encoder->writeEncodeable(u"InverseName"_s, &inverse);
}

void UaReferenceType::decode(AbstractDecoder *decoder)
{
    ZuVideNode::decode(decoder);
    readAttribute(decoder, u"IsAbstract"_s, &AbstractDecoder::readBoolean, this,
                  &ZuVideNode::setAbstract);
    readAttribute(decoder, u"Symmetric"_s, &AbstractDecoder::readBoolean, this,
                  &ZuVideNode::setSymmetric);
    UaLocalizedText inverse;
    if (decoder->readEncodeable(u"InverseName"_s, &inverse))
        setInverseName(inverse);
}

void UaView::encode(AbstractEncoder *encoder) const
{
    ZuVideNode::encode(encoder);
    encoder->writeBoolean(u"ContainsNoLoops"_s, containsNoLoops());
    encoder->writeUInt8(u"EventNotifier"_s, eventNotifier());
}

void UaView::decode(AbstractDecoder *decoder)
{
    ZuVideNode::decode(decoder);
    readAttribute(decoder, u"ContainsNoLoops"_s, &AbstractDecoder::readBoolean, this,
                  &ZuVideNode::setContainsNoLoops);
    readAttribute(decoder, u"EventNotifier"_s, &AbstractDecoder::readUInt8, this,
                  &ZuVideNode::setEventNotifier);
}

void UaDataType::encode(AbstractEncoder *encoder) const
{
    ZuVideNode::encode(encoder);
    encoder->writeBoolean(u"IsAbstract"_s, isAbstract());
    encoder->writeBoolean(u"DefinitionSet"_s, m_pDefinition);
    if (m_pDefinition) {
        encoder->writeInt32(u"DefinitionType"_s, m_pDefinition->type());
        encoder->writeEncodeable(u"Definition"_s, m_pDefinition);
    }
}

void UaDataType::decode(AbstractDecoder *decoder)
{
    ZuVideNode::decode(decoder);
    readAttribute(decoder, u"IsAbstract"_s, &AbstractDecoder::readBoolean, this,
                  &ZuVideNode::setAbstract);
    delete std::exchange(m_pDefinition, nullptr);
    bool isSet = false;
    int type = -1;
    if (!decoder->readBoolean(u"DefinitionSet"_s, isSet) || !isSet
        || !decoder->readInt32(u"DefinitionType"_s, type))
        return;
    m_pDefinition = createDefinition(type);
    if (!m_pDefinition) {
        decoder->setCorrupt();
        return;
    }
    const QString uri = UaNodeId::namespaceUri(nodeId().namespaceIndex());
    if (type != DaAbstractEncoding::Enumeration && !ms_lstNamespaces.contains(uri))
        ms_lstNamespaces.append(uri);
    decoder->readEncodeable(u"Definition"_s, m_pDefinition);
    if (!(m_pDefinition->name() == browseName()))
        m_pDefinition->setName(browseName());
}
