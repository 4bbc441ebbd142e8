/*
 * Builds nodes from the elements of a NodeSet file in two steps. First parseNode() creates the
 * node with its attributes, texts, value and extensions; then parseLinks() connects it with its
 * parent and the targets of its references. Links whose other end or type is not loaded yet go to
 * AwaitedReferences, so nodes may refer to ones that come later. Both ends of a reference share
 * one UaReference object, and completeReferences() gives it to an end that does not have it.
 * NodeIds pass through the XmlNames object, whose aliases must be parsed by then.
 */
#include "xmlnodereader.h"

#include "core/namespaceglobals.h"
#include "core/trace.h"
#include "core/xmltext.h"
#include "documentation/nodedocumentation.h"
#include "modelfiles/abstractimporter.h"
#include "nodes/awaitedreferences.h"
#include "nodes/rankanddimensions.h"
#include "nodeset/accessrightsreader.h"
#include "nodeset/nodesetdefaults.h"
#include "nodeset/xmlforms.h"
#include "nodeset/xmlnames.h"
#include "nodeset/xmlvaluereader.h"

using namespace Qt::StringLiterals;

namespace {

// The table also decides what counts as a node: isUaNode() accepts just the elements listed here,
// and the others, such as Aliases, yield NoClass.
ZuVideNode::NodeClass nodeClassOf(const XmlElement &element)
{
    static constexpr std::pair<const char *, ZuVideNode::NodeClass> elements[] = {
        { "UAVariable", ZuVideNode::Variable },
        { "UAObject", ZuVideNode::Object },
        { "UAMethod", ZuVideNode::Method },
        { "UADataType", ZuVideNode::DataType },
        { "UAObjectType", ZuVideNode::ObjectType },
        { "UAVariableType", ZuVideNode::VariableType },
        { "UAReferenceType", ZuVideNode::ReferenceType },
        { "UAView", ZuVideNode::View },
    };
    for (const auto &[name, nodeClass] : elements) {
        if (element.isNamed(name))
            return nodeClass;
    }
    return ZuVideNode::NoClass;
}

quint32 numberAttribute(const XmlElement &element, const char *name, quint32 defaultValue)
{
    const QString text = element.attribute(name);
    // The default stands in for a missing or empty attribute only. A text that is no decimal
    // number gives 0.
    return text.isEmpty() ? defaultValue : text.trimmed().toUInt();
}

void traceValueElsewhere(const ZuVideNode *node)
{
    Trace::writeLine(u"The value of %1 (%2) is left out: it is not in the namespace %3"_s.arg(
                         node->browseName().name(), node->nodeId().toString(),
                         NamespaceGlobals::Schema_OPC_UA_Types),
                     Trace::Info);
}

void traceReferenceToItself(const ZuVideNode *node, const UaNodeId &referenceType)
{
    const ZuVideNode *type = ZuVideNode::findNode(referenceType);
    // The type may not be loaded; its name is then left empty in the message.
    Trace::writeLine(u"Reference from %1 (%2) to itself with ReferenceType %3 is ignored"_s.arg(
                         node->browseName().name(), node->nodeId().toString(),
                         type ? type->browseName().name() : QString()),
                     Trace::Error);
}

} // namespace

bool XmlNodeReader::isUaNode(const XmlElement &element)
{
    return nodeClassOf(element) != ZuVideNode::NoClass;
}

UaLocalizedText XmlNodeReader::parseLocalizedText(const XmlElement &element)
{
    return { element.text(), element.attribute("Locale") };
}

/// By way of its text, like in model files: white space that only lays it out goes.
QDomDocument XmlNodeReader::parseExtension(const XmlElement &content)
{
    return XmlText::toDocument(XmlText::fromNode(content.toDocument()));
}

ZuVideNode *XmlNodeReader::parseNode(const XmlElement &element, const UaNodeId &id) const
{
    // The element should be one that isUaNode() accepts, since the new node is used without a
    // check.
    ZuVideNode *node = ZuVideNode::createInstance(nodeClassOf(element), id);
    node->setBrowseName(m_names.qualifiedNameFromText(element.attribute("BrowseName")));
    node->setWriteMask(numberAttribute(element, "WriteMask", g_uiWriteMaskDefault));
    node->setUserWriteMask(numberAttribute(element, "UserWriteMask", g_uiUserWriteMaskDefault));
    if (element.hasAttribute("SymbolicName"))
        node->setSymbolicName(element.attribute("SymbolicName"));
    // Comes after the browse name, which the messages about a bad data type contain, and before
    // the children, among them the value.
    parseClassAttributes(node, element);
    node->setDisplayName({ node->browseName().name(), {} }); // for an element without one
    parseChildren(node, element);
    return node;
}

void XmlNodeReader::parseChildren(ZuVideNode *node, const XmlElement &element) const
{
    // Elements without a branch here are passed over, such as References, which parseLinks()
    // reads. If an element is repeated, like a DisplayName for several locales, its setter runs
    // for each in file order.
    for (const XmlElement child : element) {
        if (child.isNamed("DisplayName")) {
            node->setDisplayName(parseLocalizedText(child));
        } else if (child.isNamed("Description")) {
            node->setDescription(parseLocalizedText(child));
        } else if (child.isNamed("InverseName")) {
            node->setInverseName(parseLocalizedText(child));
        } else if (child.isNamed("Value")) {
            parseValue(node, child);
        } else if (child.isNamed("Extensions")) {
            parseExtensions(node, child);
        } else if (child.isNamed("Documentation")) {
            auto documentation = NodeDocumentation::NodeDocumentation::fromString(child.text());
            // The old documentation is deleted only when the new text could be parsed; otherwise
            // the node keeps it. With release() the smart pointer gives up the object, so that it
            // outlives this block.
            if (documentation) {
                delete node->documentation();
                node->setDocumentation(documentation.release());
            }
        }
    }
}

void XmlNodeReader::parseValue(ZuVideNode *node, const XmlElement &element) const
{
    const XmlElement content = element.firstChild();
    // Who writes a file by hand may forget that values have a namespace of their own.
    const bool lacksNamespace = content.isIn(NamespaceGlobals::Schema_OPC_NodeSet);
    // A Value element without content passes this check and goes on to the reader. Content from
    // any namespace but the two known ones is reported, and the node's value stays untouched.
    if (!content.isNull() && !lacksNamespace
        && !content.isIn(NamespaceGlobals::Schema_OPC_UA_Types)) {
        traceValueElsewhere(node);
        return;
    }
    // Either way the value becomes a DOM document of its own. If the content is in the NodeSet
    // namespace, that is exchanged for the namespace of the types, in which resolveAliases() looks
    // for identifiers.
    const QDomDocument value = lacksNamespace
        ? element.toDocument(NamespaceGlobals::Schema_OPC_UA_Types,
                             NamespaceGlobals::Schema_OPC_NodeSet)
        : element.toDocument();
    // Aliases become NodeId texts with the file's indexes, which is why the reader is given the
    // mapping along with the value.
    m_names.resolveAliases(value.documentElement());
    node->setValue(XmlValueReader::read(value.documentElement(), m_names.namespaceMapping()));
}

void XmlNodeReader::parseClassAttributes(ZuVideNode *node, const XmlElement &element) const
{
    switch (node->nodeClass()) {
    case ZuVideNode::Object:
        AbstractImporter::setSymbolicNameForObjects(node);
        // The cast keeps the low 8 bits of the number, here as for the access levels: 257 would
        // become 1.
        node->setEventNotifier(quint8(numberAttribute(element, "EventNotifier", 0)));
        break;
    case ZuVideNode::Variable:
        parseVariableAttributes(node, element);
        node->setAccessLevel(
            quint8(numberAttribute(element, "AccessLevel", g_uiDefaultAccessLevel)));
        node->setUserAccessLevel(
            quint8(numberAttribute(element, "UserAccessLevel", g_uiDefaultAccessLevel)));
        // Only a missing attribute gives the default interval; a text that is no number gives 0.
        node->setMinimumSamplingInterval(
            element.hasAttribute("MinimumSamplingInterval")
                ? XmlForms::toNumber(element.attribute("MinimumSamplingInterval"))
                : g_dDefaultSamplingInterval);
        node->setHistorizing(element.boolAttribute("Historizing", g_bDefaultHistorizing));
        break;
    case ZuVideNode::Method:
        node->setExecutable(element.boolAttribute("Executable", g_bDefaultExecutable));
        node->setUserExecutable(element.boolAttribute("UserExecutable", g_bDefaultUserExecutable));
        break;
    case ZuVideNode::VariableType:
        parseVariableAttributes(node, element);
        node->setAbstract(element.boolAttribute("IsAbstract", g_bDefaultIsAbstract));
        break;
    case ZuVideNode::ReferenceType:
        node->setSymmetric(element.boolAttribute("Symmetric", g_bDefaultSymmetric));
        node->setAbstract(element.boolAttribute("IsAbstract", g_bDefaultIsAbstract));
        break;
    case ZuVideNode::ObjectType:
    case ZuVideNode::DataType:
        node->setAbstract(element.boolAttribute("IsAbstract", g_bDefaultIsAbstract));
        break;
    case ZuVideNode::View:
        node->setContainsNoLoops(
            element.boolAttribute("ContainsNoLoops", g_bDefaultContainsNoLoops));
        break;
    case ZuVideNode::NoClass:
        break;
    }
}

/// The value follows later: setting some data types empties it.
void XmlNodeReader::parseVariableAttributes(ZuVideNode *node, const XmlElement &element) const
{
    node->setDataTypeId(element.hasAttribute("DataType")
                            ? m_names.nodeIdFromDocument(element.attribute("DataType"))
                            : g_defaultDataTypeId);
    const QString dataType = element.attribute("DataType").trimmed();
    // A data type that cannot be resolved leaves a null NodeId, and this tells the user why. An
    // empty attribute and "i=0" are null on purpose and cause no message.
    if (!dataType.isEmpty() && dataType != "i=0"_L1 && node->dataTypeId().isNull()) {
        Trace::writeLine(u"DataType \"%1\" of %2 (%3) is ignored"_s.arg(
                             dataType, node->browseName().name(), node->nodeId().toString()),
                         Trace::Info);
    }
    const int rank = element.hasAttribute("ValueRank") ? element.attribute("ValueRank").toInt()
                                                       : g_iDefaultValueRank;
    const QString dimensions = element.attribute("ArrayDimensions");
    // Rank and dimensions are handed over together. A missing or empty ArrayDimensions attribute
    // means no dimensions at all, not a single one of 0.
    setRankAndDimensions(node, rank,
                         dimensions.isEmpty() ? QList<quint32>()
                                              : XmlNames::arrayDimensionsFromString(dimensions));
}

/// Keeps what the program does not know.
void XmlNodeReader::parseExtensions(ZuVideNode *node, const XmlElement &extensions) const
{
    QList<QDomNode> kept;
    for (const XmlElement extension : extensions) {
        // Only the first element inside each extension is looked at. Both its name and its
        // namespace must match to be read as access information, so a foreign element of the same
        // name is kept like the others.
        const XmlElement content = extension.firstChild();
        if (content.isNamed("NodeAccessInfo")
            && content.isIn(NamespaceGlobals::Schema_Velmora_Extensions))
            node->setNodeAccessInfo(AccessRightsReader::parseNodeAccessInfo(content));
        else
            kept.append(parseExtension(content));
    }
    // Without anything to keep, the node's extensions are not touched.
    if (!kept.isEmpty())
        node->setExtensions(kept);
}

void XmlNodeReader::parseLinks(ZuVideNode *node, const XmlElement &element) const
{
    // The attribute has the same effect as a forward HasModelParent reference in connect().
    if (element.hasAttribute("ParentNodeId"))
        linkToParent(node, m_names.nodeIdFromDocument(element.attribute("ParentNodeId")));
    for (const XmlElement reference : element.firstChild("References")) {
        if (reference.isNamed("Reference"))
            parseReferenceNode(node, reference);
    }
}

void XmlNodeReader::parseReferenceNode(ZuVideNode *node, const XmlElement &reference) const
{
    const UaNodeId type = m_names.nodeIdFromDocument(reference.attribute("ReferenceType"));
    const UaNodeId otherId = m_names.nodeIdFromDocument(reference.text());
    // Both ids must be resolved, by alias or as NodeId. A reference without the IsForward
    // attribute counts as forward.
    if (!type.isNull() && !otherId.isNull()) {
        connect(node, type, otherId, reference.boolAttribute("IsForward", true));
        return;
    }
    Trace::writeLine(u"Reference of %1 (%2) to \"%3\" with ReferenceType \"%4\" is ignored"_s.arg(
                         node->browseName().name(), node->nodeId().toString(), reference.text(),
                         reference.attribute("ReferenceType")),
                     Trace::Error);
}

void XmlNodeReader::connect(ZuVideNode *node, const UaNodeId &type, const UaNodeId &otherId,
                            bool isForward)
{
    // The model parent is a property of the node and not a UaReference. Forward, the other node is
    // the parent of this one; inverse, this node becomes the parent of the other.
    if (type == BaseNodeId::HasModelParent) {
        if (isForward)
            linkToParent(node, otherId);
        else if (ZuVideNode *child = ZuVideNode::findNode(otherId))
            child->setModelParent(node);
    } else if (otherId == node->nodeId()) {
        // No reference of a node to itself is added. The hierarchical ones are reported as errors,
        // the rest are dropped silently.
        if (ZuVideNode::isTypeOrSubtype(type, BaseNodeId::HierarchicalReferences))
            traceReferenceToItself(node, type);
    } else {
        addReference(node, type, otherId, isForward);
    }
}

void XmlNodeReader::linkToParent(ZuVideNode *node, const UaNodeId &parentId)
{
    if (ZuVideNode *parent = ZuVideNode::findNode(parentId))
        node->setModelParent(parent);
    else
        AwaitedReferences::add(node->nodeId(), parentId, InternalReference::ModelParent);
}

void XmlNodeReader::addReference(ZuVideNode *node, const UaNodeId &type, const UaNodeId &otherId,
                                 bool isForward)
{
    ZuVideNode *other = ZuVideNode::findNode(otherId);
    // Source and target are put in order for each direction. If A names B with IsForward false, B
    // is the source, and the entry is stored as from B to A.
    if (!other || !ZuVideNode::findNode(type)
        || AwaitedReferences::waitsForType(isForward ? node : other, isForward ? other : node,
                                           type)) {
        const UaNodeId id = node->nodeId();
        AwaitedReferences::add(isForward ? id : otherId, isForward ? otherId : id, type);
        return;
    }
    // When the file lists the reference at both ends, the second one finds the object that the
    // first one created. If A has a forward reference to B, the inverse one read at B takes over
    // A's object instead of making a duplicate.
    if (UaReference *reference = other->reference(node->nodeId(), type, isForward)) {
        node->addReference(reference);
        return;
    }
    auto *reference
        = isForward ? new UaReference(node, other, type) : new UaReference(other, node, type);
    // The node can refuse the reference. Nobody else holds the new object at this point, so it has
    // to be deleted here.
    if (!node->addReference(reference))
        delete reference;
}

// Call it once the links are read. If the file lists a reference from A to B only at A, B gets the
// same object here; if B has a matching one already, nothing is added.
void XmlNodeReader::completeReferences(const ZuVideNode *node)
{
    for (const QPointer<UaReference> &reference : node->references()) {
        const bool isForward = reference->source() == node;
        ZuVideNode *other = isForward ? reference->target() : reference->source();
        // The direction is meant as seen from the node, not from the other end, just as in
        // addReference(). The other end is null if it no longer exists.
        if (other && !other->reference(node->nodeId(), reference->referenceType(), isForward))
            other->addReference(reference);
    }
}
