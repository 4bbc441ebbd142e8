#include "xmlwriter.h"

#include "core/namespaceglobals.h"
#include "core/progress.h"
#include "core/savefile.h"
#include "core/trace.h"
#include "core/ualocalizedtext.h"
#include "core/uaqualifiedname.h"
#include "core/uavalue.h"
#include "core/xmltext.h"
#include "nodes/awaitedreferences.h"
#include "nodes/nodeclasses.h"
#include "nodes/nodesofmodel.h"
#include "nodeset/oldlayout.h"
#include "nodeset/xmlencoder.h"
#include "nodeset/xmlforms.h"
#include "nodeset/xmlvaluewriter.h"

#include <QCoreApplication>
#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {

/// What only the nodes of some classes have.
void writeClassFields(XmlEncoder &fields, const ZuVideNode *node)
{
    const ZuVideNode::NodeClass nodeClass = node->nodeClass();
    if (nodeClass & NodeClasses::Types)
        fields.writeBoolean(u"IsAbstract"_s, node->isAbstract());
    if (nodeClass == ZuVideNode::Variable) {
        fields.writeUInt8(u"AccessLevel"_s, node->accessLevel());
        fields.writeUInt8(u"UserAccessLevel"_s, node->userAccessLevel());
        fields.writeDouble(u"MinimumSamplingInterval"_s, node->minimumSamplingInterval());
        fields.writeBoolean(u"Historizing"_s, node->historizing());
    } else if (nodeClass == ZuVideNode::Method) {
        fields.writeBoolean(u"Executable"_s, node->executable());
        fields.writeBoolean(u"UserExecutable"_s, node->userExecutable());
    } else if (nodeClass == ZuVideNode::ReferenceType) {
        fields.writeBoolean(u"Symmetric"_s, node->symmetric());
        if (!node->inverseName().text().isEmpty())
            fields.writeLocalizedText(u"InverseName"_s, node->inverseName());
    } else if (nodeClass == ZuVideNode::View) {
        fields.writeBoolean(u"ContainsNoLoops"_s, node->containsNoLoops());
    }
    if (nodeClass & (ZuVideNode::Object | ZuVideNode::View))
        fields.writeUInt8(u"EventNotifier"_s, node->eventNotifier());
}

} // namespace

bool XmlWriter::saveFile(const QString &fileName, const QString &namespaceUri)
{
    const int index = UaNodeId::namespaceIndex(namespaceUri);
    if (index < 0)
        return false;
    m_document = QDomDocument();
    m_lstNamespaces = { quint16(index) };
    QDomElement root = m_document.createElement(u"NodeSet"_s);
    root.setAttribute(u"xmlns"_s, NamespaceGlobals::Schema_OPC_UA_Types);
    root.setAttribute(u"xmlns:i"_s, XmlForms::SchemaInstanceNamespace);
    m_document.appendChild(root);
    QDomElement nodes = m_document.createElement(u"Nodes"_s);
    root.appendChild(nodes);

    const QList<ZuVideNode *> model = nodesOfModel(quint16(index));
    Progress progress(QCoreApplication::translate("XmlWriter", "Saving model %1")
                          .arg(QFileInfo(fileName).fileName()),
                      int(model.size()));
    int written = 0;
    for (const ZuVideNode *node : model) {
        writeNode(nodes, node);
        progress.setValue(++written);
    }

    QStringList uris;
    for (const quint16 used : std::as_const(m_lstNamespaces))
        uris.append(UaNodeId::namespaceUri(used));
    writeFields(root,
                [&](XmlEncoder &fields) { fields.writeStringArray(u"NamespaceUris"_s, uris); });
    root.insertBefore(root.lastChild(), nodes);
    OldLayout::fromCurrentEncoding(root);

    const QString error = ::saveFile(fileName, XmlText::fromNode(m_document).toUtf8());
    if (!error.isEmpty())
        Trace::writeLine(u"Could not write %1: %2"_s.arg(fileName, error), Trace::Error);
    return error.isEmpty();
}

template <typename Write>
void XmlWriter::writeFields(const QDomElement &element, Write write)
{
    XmlEncoder fields(element);
    fields.setNamespaceMapping(m_lstNamespaces);
    fields.pushNamespace(NamespaceGlobals::Schema_OPC_UA_Types);
    write(fields);
    m_lstNamespaces = fields.namespaceMapping();
}

void XmlWriter::writeNode(QDomElement &nodes, const ZuVideNode *node)
{
    const QString className = ZuVideNode::nodeClassToString(node->nodeClass());
    QDomElement element = m_document.createElement(u"Node"_s);
    element.setAttribute(u"i:type"_s, className + "Node"_L1);
    nodes.appendChild(element);
    writeFields(element, [&](XmlEncoder &fields) {
        fields.writeNodeId(u"NodeId"_s, node->nodeId());
        fields.writeString(u"NodeClass"_s,
                           className + u'_' + QString::number(int(node->nodeClass())));
        fields.writeQualifiedName(u"BrowseName"_s, node->browseName());
        fields.writeLocalizedText(u"DisplayName"_s, node->displayName());
        fields.writeLocalizedText(u"Description"_s, node->description());
        fields.writeUInt32(u"WriteMask"_s, node->writeMask());
        fields.writeUInt32(u"UserWriteMask"_s, node->userWriteMask());
    });
    writeReferences(element, node);
    if (node->nodeClass() & NodeClasses::Values)
        writeVariable(element, node);
    writeFields(element, [node](XmlEncoder &fields) { writeClassFields(fields, node); });
}

void XmlWriter::writeReferences(QDomElement &element, const ZuVideNode *node)
{
    if (node->references().isEmpty())
        return;
    QDomElement references = m_document.createElement(u"References"_s);
    element.appendChild(references);
    for (const QPointer<UaReference> &reference : node->references()) {
        if (isStandIn(reference))
            continue;
        const bool isInverse = reference->source() != node;
        const UaNodeId other = isInverse ? reference->sourceNodeId() : reference->targetNodeId();
        if (other.namespaceIndex() <= node->nodeId().namespaceIndex())
            writeReference(references, reference->referenceType(), isInverse, other);
    }
    for (const AwaitedReference &awaited : AwaitedReferences::ofNode(node)) {
        if (!awaited.linkType)
            writeReference(references, awaited.type, !awaited.startsAtNode, awaited.otherId);
    }
    const UaNodeId parentId = AwaitedReferences::linkedNodeId(node, InternalReference::ModelParent);
    if (!parentId.isNull())
        writeReference(references, BaseNodeId::HasModelParent, false, parentId);
}

void XmlWriter::writeReference(QDomElement &references, const UaNodeId &type, bool isInverse,
                               const UaNodeId &targetId)
{
    QDomElement element = m_document.createElement(u"ReferenceNode"_s);
    references.appendChild(element);
    writeFields(element, [&](XmlEncoder &fields) {
        fields.writeNodeId(u"ReferenceTypeId"_s, type);
        fields.writeBoolean(u"IsInverse"_s, isInverse);
        fields.writeNodeId(u"TargetId"_s, targetId);
    });
}

void XmlWriter::writeVariable(QDomElement &element, const ZuVideNode *node)
{
    QDomElement value = m_document.createElement(u"Value"_s);
    element.appendChild(value);
    if (const UaValue content = XmlValueWriter::valueOf(node); !content.isNull()) {
        const QDomElement inner = m_document.createElement(u"Value"_s);
        value.appendChild(inner);
        writeFields(inner, [&](XmlEncoder &fields) { XmlValueWriter::write(content, fields); });
    }
    writeFields(element, [node](XmlEncoder &fields) {
        fields.writeNodeId(u"DataType"_s, node->dataTypeId());
        fields.writeInt32(u"ValueRank"_s, node->valueRank());
        fields.writeString(
            u"ArrayDimensions"_s,
            XmlForms::arrayDimensionsHelper(node->arrayDimensions()).replace(u',', u';'));
    });
}
