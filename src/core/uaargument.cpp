#include "uaargument.h"

#include "core/abstractdecoder.h"
#include "core/abstractencoder.h"
#include "core/symbolicnamevalidator.h"
#include "core/textforms.h"
#include "documentation/abstracttextprinter.h"
#include "documentation/nodedocumentation.h"
#include "documentation/printerfactory.h"
#include "nodes/uadatatype.h"
#include "nodeset/xmlforms.h"

#include <memory>

using namespace Qt::StringLiterals;

class UaArgumentPrivate final : public ZuVideStructurePrivate
{
public:
    UaArgumentPrivate() = default;
    /// The documentation stays with the original.
    UaArgumentPrivate(const UaArgumentPrivate &other)
        : ZuVideStructurePrivate(other)
        , m_strName(other.m_strName)
        , m_description(other.m_description)
        , m_dataTypeId(other.m_dataTypeId)
        , m_iValueRank(other.m_iValueRank)
        , m_lstArrayDimensions(other.m_lstArrayDimensions)
    {}

    [[nodiscard]] Kind kind() const override { return Argument; }
    [[nodiscard]] UaNodeId xmlIdentifier() const override { return BaseNodeId::ArgumentXml; }
    [[nodiscard]] QString read(const QString &key) const override;

    QString m_strName;
    UaLocalizedText m_description;
    UaNodeId m_dataTypeId;
    int m_iValueRank = -1;
    QList<quint32> m_lstArrayDimensions;
    std::unique_ptr<NodeDocumentation::NodeDocumentation> m_pDocumentation;

private:
    [[nodiscard]] QString readDataType(const QString &key) const;
    [[nodiscard]] QString printedDocumentation() const;
};

namespace {

/// Without the lines that only frame a .NET comment: an argument stands inside one.
QString withoutCommentFrame(const QString &text)
{
    if (!text.startsWith("        ///"_L1))
        return text;
    static const QStringList frame = {
        u"        ///"_s,           u"        /// <remarks>"_s,  u"        /// </remarks>"_s,
        u"        /// <summary>"_s, u"        /// </summary>"_s,
    };
    QStringList lines = text.split(u'\n');
    lines.removeIf([](const QString &line) { return frame.contains(line); });
    return lines.join(u'\n');
}

} // namespace

QString UaArgumentPrivate::read(const QString &key) const
{
    if (key.startsWith("dataType"_L1))
        return readDataType(key);
    if (key == "DataTypeNsIdx"_L1)
        return QString::number(m_dataTypeId.namespaceIndex());
    if (key == "DataTypeIdentifier"_L1)
        return QString::number(m_dataTypeId.numeric());
    if (key == "description"_L1 || key == "Description"_L1)
        return TextForms::cStringLiteral(m_description.text());
    if (key == "descriptionComment"_L1 || key == "DescriptionComment"_L1)
        return TextForms::blockComment(m_description.text());
    if (key == "descriptionLocal"_L1 || key == "DescriptionLocal"_L1)
        return m_description.locale();
    if (key == "name"_L1 || key == "Name"_L1)
        return m_strName;
    if (key == "codeName"_L1 || key == "symbolicName"_L1 || key == "SymbolicName"_L1)
        return SymbolicNameValidator().repalceInvalidChars(m_strName);
    if (key == "valueRank"_L1 || key == "ValueRank"_L1)
        return QString::number(m_iValueRank);
    if (key == "ArrayDimensions"_L1)
        return XmlForms::arrayDimensionsHelper(m_lstArrayDimensions);
    if (key == "documentation"_L1 || key == "Documentation"_L1)
        return printedDocumentation();
    return {};
}

QString UaArgumentPrivate::readDataType(const QString &key) const
{
    if (key == "dataTypeId"_L1)
        return m_dataTypeId.toString();
    if (key == "dataTypeIdIdentifier"_L1)
        return m_dataTypeId.identifierString();
    if (key == "dataTypeIdNamespaceIndex"_L1 || key == "dataTypeIdNsIdx"_L1)
        return QString::number(m_dataTypeId.namespaceIndex());

    const ZuVideNode *node = ZuVideNode::findNode(m_dataTypeId);
    if (!node)
        return {};
    if (key == "dataTypeName"_L1)
        return node->displayName().text();
    if (key == "dataTypeIsAbstract"_L1 || key == "dataTypeIdAbstract"_L1)
        return TextForms::fromBool(node->isAbstract());

    const ZuVideNode *superType = node->superType();
    if (!superType)
        return {};
    const auto *dataType = dynamic_cast<const UaDataType *>(node);
    if (key == "dataTypeIsEnum"_L1)
        return TextForms::fromBool(superType->nodeId() == BaseNodeId::Enumeration);
    if (key == "dataTypeIsStructure"_L1)
        return TextForms::fromBool(dataType && dataType->isStructure());
    if (key == "dataTypeIsOptionSet"_L1)
        return TextForms::fromBool(dataType && dataType->isBitfield());
    if (key == "dataTypeIsOptionSetOptionSet"_L1)
        return TextForms::fromBool(superType->nodeId() == BaseNodeId::OptionSet);
    return {};
}

QString UaArgumentPrivate::printedDocumentation() const
{
    if (!m_pDocumentation)
        return {};
    const auto printer = NodeDocumentation::PrinterFactory::createArgumentPrinter();
    printer->initialize();
    printer->writeNodeDocumentation(m_pDocumentation.get());
    return withoutCommentFrame(TextForms::blockComment(printer->content()));
}

UaArgument::UaArgument()
    : ZuVideStructure(sharedEmpty<UaArgumentPrivate>())
{}

UaArgument::UaArgument(const QString &name, const UaLocalizedText &description,
                       const UaNodeId &dataTypeId, int valueRank,
                       const QList<quint32> &arrayDimensions)
    : ZuVideStructure(new UaArgumentPrivate)
{
    auto *data = m_pPrivate.detachedAs<UaArgumentPrivate>();
    data->m_strName = name;
    data->m_description = description;
    data->m_dataTypeId = dataTypeId;
    data->m_iValueRank = valueRank;
    data->m_lstArrayDimensions = arrayDimensions;
}

UaArgument::UaArgument(const ZuVideStructure &structure)
    : ZuVideStructure(structure.kind() == ZuVideStructurePrivate::Argument ? structure
                                                                           : UaArgument())
{}

QString UaArgument::name() const
{
    return m_pPrivate.as<UaArgumentPrivate>()->m_strName;
}

void UaArgument::setName(const QString &name)
{
    m_pPrivate.detachedAs<UaArgumentPrivate>()->m_strName = name;
}

UaLocalizedText UaArgument::description() const
{
    return m_pPrivate.as<UaArgumentPrivate>()->m_description;
}

void UaArgument::setDescription(const UaLocalizedText &description)
{
    m_pPrivate.detachedAs<UaArgumentPrivate>()->m_description = description;
}

UaNodeId UaArgument::dataTypeId() const
{
    return m_pPrivate.as<UaArgumentPrivate>()->m_dataTypeId;
}

void UaArgument::setDataTypeId(const UaNodeId &id)
{
    m_pPrivate.detachedAs<UaArgumentPrivate>()->m_dataTypeId = id;
}

int UaArgument::valueRank() const
{
    return m_pPrivate.as<UaArgumentPrivate>()->m_iValueRank;
}

void UaArgument::setValueRank(int valueRank)
{
    m_pPrivate.detachedAs<UaArgumentPrivate>()->m_iValueRank = valueRank;
}

QList<quint32> UaArgument::arrayDimensions() const
{
    return m_pPrivate.as<UaArgumentPrivate>()->m_lstArrayDimensions;
}

int UaArgument::arrayDimensionCount() const
{
    return int(m_pPrivate.as<UaArgumentPrivate>()->m_lstArrayDimensions.size());
}

void UaArgument::setArrayDimensions(const QList<quint32> &dimensions)
{
    m_pPrivate.detachedAs<UaArgumentPrivate>()->m_lstArrayDimensions = dimensions;
}

void UaArgument::setArrayDimensions(quint32 count, const quint32 *values)
{
    setArrayDimensions(QList<quint32>(values, values + count));
}

NodeDocumentation::NodeDocumentation *UaArgument::documentation() const
{
    return m_pPrivate.as<UaArgumentPrivate>()->m_pDocumentation.get();
}

void UaArgument::setDocumentation(NodeDocumentation::NodeDocumentation *documentation)
{
    m_pPrivate.detachedAs<UaArgumentPrivate>()->m_pDocumentation.reset(documentation);
}

bool UaArgument::operator==(const UaArgument &other) const
{
    return m_pPrivate == other.m_pPrivate
        || (name() == other.name() && description() == other.description()
            && dataTypeId() == other.dataTypeId() && valueRank() == other.valueRank()
            && arrayDimensions() == other.arrayDimensions());
}

void UaArgument::encode(AbstractEncoder *encoder) const
{
    const auto *data = m_pPrivate.as<UaArgumentPrivate>();
    encoder->writeString(u"Name"_s, data->m_strName);
    encoder->writeEncodeable(u"Description"_s, &data->m_description);
    encoder->writeNodeId(u"DataTypeId"_s, data->m_dataTypeId);
    encoder->writeInt32(u"ValueRank"_s, data->m_iValueRank);
    encoder->writeUInt32Array(u"ArrayDimensions"_s, data->m_lstArrayDimensions);
}

void UaArgument::decode(AbstractDecoder *decoder)
{
    UaArgument fresh({}, {}, {}, -1, {});
    auto *data = fresh.m_pPrivate.detachedAs<UaArgumentPrivate>();
    decoder->readString(u"Name"_s, data->m_strName);
    decoder->readEncodeable(u"Description"_s, &data->m_description);
    decoder->readNodeId(u"DataTypeId"_s, data->m_dataTypeId);
    if (data->m_dataTypeId.namespaceIndex() == 0xFFFF) // the type's model was missing when saved
        data->m_dataTypeId = BaseNodeId::BaseDataType;
    decoder->readInt32(u"ValueRank"_s, data->m_iValueRank);
    decoder->readUInt32Array(u"ArrayDimensions"_s, data->m_lstArrayDimensions);
    *this = fresh;
}
