/*
 * Loads a model from an XML layout in which the attributes of a node are child elements of its
 * Node element. readFile() maps the file's namespaces, makes all nodes, connects them, and finally
 * completes data types and models. The mapping has to be set before the first node is parsed,
 * since ids are decoded with it. Fields does the decoding for single nodes and references.
 * readNamespaceUris() finds out which namespaces a file is about without making nodes.
 */
#include "xmlreader.h"

#include "core/namespaceglobals.h"
#include "core/progress.h"
#include "core/trace.h"
#include "core/ualocalizedtext.h"
#include "core/uaqualifiedname.h"
#include "core/uavalue.h"
#include "nodes/nodeclasses.h"
#include "nodes/uadatatype.h"
#include "nodeset/missingdefinitions.h"
#include "nodeset/oldlayout.h"
#include "nodeset/xmldecoder.h"
#include "nodeset/xmlnodereader.h"
#include "nodeset/xmlvaluereader.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {

/// Reads the child elements of an element as fields.
class Fields
{
public:
    Fields(const XmlElement &element, const QList<quint16> &namespaceMapping)
        : m_document(element.toDocument(NamespaceGlobals::Schema_OPC_UA_Types))
        , m_decoder(m_document.documentElement())
    {
        // DOM elements are handles to shared nodes, so this change reaches the tree on which the
        // decoder has already been set up.
        OldLayout::toCurrentEncoding(m_document.documentElement());
        m_decoder.setNamespaceList(namespaceMapping);
        m_decoder.pushNamespace(NamespaceGlobals::Schema_OPC_UA_Types);
    }

    [[nodiscard]] QDomElement element(const QString &name) const
    {
        return m_document.documentElement().firstChildElement(name);
    }
    template <typename T>
    [[nodiscard]] T get(bool (XmlDecoder::*read)(const QString &, T &), const QString &name,
                        T defaultValue = {})
    {
        // The result of the read is not looked at. A field that the decoder does not fill
        // therefore comes back as the default.
        T value = defaultValue;
        (m_decoder.*read)(name, value);
        return value;
    }

private:
    // Must stay above m_decoder: members are initialised in the order of their declaration, and
    // the decoder starts from this document.
    QDomDocument m_document;
    XmlDecoder m_decoder;
};

/// "Variable_2"
ZuVideNode::NodeClass nodeClassFromText(const QString &text)
{
    // Only the number counts: "Variable_2" splits into two parts and gives class 2, while a text
    // with no underscore or with several gives NoClass.
    const QStringList parts = text.split(u'_');
    return parts.size() == 2 ? ZuVideNode::NodeClass(parts.last().toInt()) : ZuVideNode::NoClass;
}

QList<quint32> arrayDimensions(const QString &text)
{
    QList<quint32> dimensions;
    // "3;4" gives 3 and 4. An empty text splits into one empty part, which is no number, so the
    // list stays empty.
    for (const QString &part : text.split(u';')) {
        bool isNumber = false;
        if (const quint32 dimension = part.toUInt(&isNumber); isNumber)
            dimensions.append(dimension);
    }
    return dimensions;
}

QStringList fileNamespaceUris(const XmlElement &root)
{
    QStringList uris;
    for (const XmlElement uri : root.firstChild("NamespaceUris")) {
        // The position in the list is the namespace index that the file's ids use, so even an
        // empty String must keep its place.
        if (uri.isNamed("String"))
            uris.append(uri.text().trimmed());
    }
    return uris;
}

/// Setting some data types empties the value, so it comes last.
void parseVariable(ZuVideNode *node, Fields &fields, const QList<quint16> &namespaceMapping)
{
    node->setDataTypeId(fields.get(&XmlDecoder::readNodeId, u"DataType"_s));
    node->setValueRank(fields.get(&XmlDecoder::readInt32, u"ValueRank"_s));
    const QList<quint32> dimensions = arrayDimensions(fields.element(u"ArrayDimensions"_s).text());
    if (!dimensions.isEmpty())
        node->setArrayDimensions(dimensions);
    // The outer Value is the field, the inner one its content. If several can be read, the last
    // one stays; one that gives null does not overwrite an earlier value.
    for (QDomElement element = fields.element(u"Value"_s).firstChildElement(u"Value"_s);
         !element.isNull(); element = element.nextSiblingElement(u"Value"_s)) {
        if (const UaValue value = XmlValueReader::read(element, namespaceMapping); !value.isNull())
            node->setValue(value);
    }
}

} // namespace

bool XmlReader::readFile(const QString &fileName)
{
    const XmlDocument document = readDocument(fileName, XmlDocument::Check::WellFormed);
    if (document.root().isNull())
        return false;
    const XmlElement nodeElements = document.root().firstChild("Nodes");
    const QStringList fileUris = fileNamespaceUris(document.root());
    if (nodeElements.isNull() || fileUris.isEmpty()) {
        Trace::writeLine(
            u"%1 holds no nodes in the layout that its name stands for"_s.arg(fileName),
            Trace::Error);
        return false;
    }
    m_lstNamespaceMapping = namespaceMapping(fileUris);
    if (m_lstNamespaceMapping.isEmpty())
        return false;
    const auto nodes = parseNodes(nodeElements);
    if (nodes.empty())
        return false;
    // Runs only once there are nodes, so a file that fails before this point registers nothing
    // here.
    registerNamespaces(fileUris);

    Progress progress(tr("Loading model %1").arg(QFileInfo(fileName).fileName()),
                      int(nodes.size()));
    int done = 0;
    for (const auto &[node, element] : nodes) {
        parseReferences(node, element);
        // Taken from the nodes, not from the file's list, so a namespace that the file merely
        // refers to is not added. Every node adds its own, hence the duplicates removed below.
        m_lstNamespaceUris.append(UaNodeId::namespaceUri(node->nodeId().namespaceIndex()));
        progress.setValue(++done);
    }
    m_lstNamespaceUris.removeDuplicates();
    // Needs a loop of its own: inside the loop above, a node could receive references from others
    // before those of its own element, and its order would change.
    for (const auto &[node, element] : nodes)
        XmlNodeReader::completeReferences(node);
    for (const auto &[node, element] : nodes) {
        // The node class has to be tested before the cast, as other nodes are no UaDataType.
        if (node->nodeClass() == ZuVideNode::DataType)
            MissingDefinitions::add(static_cast<UaDataType *>(node));
    }
    repairModels();
    return true;
}

std::vector<std::pair<ZuVideNode *, XmlElement>>
XmlReader::parseNodes(const XmlElement &nodes) const
{
    // All ids are collected and checked before the first node is made, so a rejected file leaves
    // no nodes behind.
    QList<UaNodeId> ids;
    for (const XmlElement element : nodes) {
        if (element.isNamed("Node"))
            ids.append(
                Fields(element, m_lstNamespaceMapping).get(&XmlDecoder::readNodeId, u"NodeId"_s));
    }
    if (!checkNodeIds(ids))
        return {};

    std::vector<std::pair<ZuVideNode *, XmlElement>> result;
    qsizetype position = 0;
    for (const XmlElement element : nodes) {
        if (!element.isNamed("Node"))
            continue;
        // The position moves on for each Node element, even if its class is unknown. With three
        // elements and an unknown second one, the third still gets ids.at(2). Both loops must
        // therefore skip the same elements.
        if (ZuVideNode *node = parseNode(element, ids.at(position++)))
            result.emplace_back(node, element);
    }
    return result;
}

/// Null for an unknown node class.
ZuVideNode *XmlReader::parseNode(const XmlElement &element, const UaNodeId &id) const
{
    using D = XmlDecoder;
    Fields fields(element, m_lstNamespaceMapping);
    ZuVideNode *node = ZuVideNode::createInstance(
        nodeClassFromText(fields.get(&D::readString, u"NodeClass"_s)), id);
    if (!node)
        return nullptr;
    node->setBrowseName(fields.get(&D::readQualifiedName, u"BrowseName"_s));
    node->setDisplayName(fields.get(&D::readLocalizedText, u"DisplayName"_s));
    node->setDescription(fields.get(&D::readLocalizedText, u"Description"_s));
    node->setWriteMask(fields.get(&D::readUInt32, u"WriteMask"_s));
    node->setUserWriteMask(fields.get(&D::readUInt32, u"UserWriteMask"_s));
    // What a node class does not have is not in its element.
    node->setEventNotifier(fields.get(&D::readUInt8, u"EventNotifier"_s));
    node->setContainsNoLoops(fields.get(&D::readBoolean, u"ContainsNoLoops"_s));
    // A missing field means true for these two, whereas the other flags fall back to false.
    node->setExecutable(fields.get(&D::readBoolean, u"Executable"_s, true));
    node->setUserExecutable(fields.get(&D::readBoolean, u"UserExecutable"_s, true));
    node->setAbstract(fields.get(&D::readBoolean, u"IsAbstract"_s));
    node->setSymmetric(fields.get(&D::readBoolean, u"Symmetric"_s));
    node->setInverseName(fields.get(&D::readLocalizedText, u"InverseName"_s));
    node->setAccessLevel(fields.get(&D::readUInt8, u"AccessLevel"_s));
    node->setUserAccessLevel(fields.get(&D::readUInt8, u"UserAccessLevel"_s));
    node->setMinimumSamplingInterval(fields.get(&D::readDouble, u"MinimumSamplingInterval"_s));
    node->setHistorizing(fields.get(&D::readBoolean, u"Historizing"_s));
    if (node->nodeClass() & NodeClasses::Values)
        parseVariable(node, fields, m_lstNamespaceMapping);
    return node;
}

void XmlReader::parseReferences(ZuVideNode *node, const XmlElement &element) const
{
    for (const XmlElement reference : element.firstChild("References")) {
        Fields fields(reference, m_lstNamespaceMapping);
        const UaNodeId type = fields.get(&XmlDecoder::readNodeId, u"ReferenceTypeId"_s);
        const UaNodeId target = fields.get(&XmlDecoder::readNodeId, u"TargetId"_s);
        // An entry that lacks its type or target is passed over. The file states the inverse
        // direction and connect() expects the forward one, hence the negation; without IsInverse
        // the reference is forward.
        if (reference.isNamed("ReferenceNode") && !type.isNull() && !target.isNull())
            XmlNodeReader::connect(node, type, target,
                                   !fields.get(&XmlDecoder::readBoolean, u"IsInverse"_s));
    }
}

void XmlReader::readNamespaceUris(const QString &fileName, QString &namespaceUri,
                                  QStringList &otherUris)
{
    const XmlDocument document = readDocument(fileName, XmlDocument::Check::WellFormed);
    QStringList uris = fileNamespaceUris(document.root());
    // The first node stands for the whole file: its namespace is taken as the file's own. The
    // empty mapping leaves the index as the file has it, which is what the list of URIs needs.
    const XmlElement firstNode = document.root().firstChild("Nodes").firstChild("Node");
    const int own
        = Fields(firstNode, {}).get(&XmlDecoder::readNodeId, u"NodeId"_s).namespaceIndex();
    // Also ends here when there are no URIs at all, as 0 >= 0. The caller's strings then stay
    // unchanged. With three URIs and a first node in namespace 2, the third becomes namespaceUri
    // and the first two otherUris.
    if (own >= uris.size())
        return;
    namespaceUri = uris.takeAt(own);
    otherUris = uris;
}
