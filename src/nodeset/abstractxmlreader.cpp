#include "abstractxmlreader.h"

#include "core/changevalues.h"
#include "core/namespaceglobals.h"
#include "core/trace.h"
#include "core/uaextensionobject.h"
#include "core/uavalue.h"
#include "core/usermessage.h"
#include "nodes/awaitedreferences.h"
#include "nodes/complexdatautils.h"
#include "nodes/nodeclasses.h"
#include "nodes/nodesofmodel.h"
#include "nodeset/instancedeclarations.h"
#include "nodeset/xmlreader.h"
#include "nodeset/xmlreadernewschema.h"
#include "nodeset/xmlstructurereader.h"
#include "services/modelinformation.h"
#include "services/valuefit.h"

#include <QDomElement>

#include <algorithm>
#include <limits>
#include <set>

using namespace Qt::StringLiterals;

namespace {

void restoreArrayDimension(ZuVideNode *node)
{
    const UaValue value = node->value();
    if (node->valueRank() == 1 && node->arrayDimensions().isEmpty() && !value.isNull()
        && value.arrayType() == UaValue::Array)
        node->setArrayDimension(quint32(value.arrayLength()));
}

/// Files may leave out below which node a part stands. When a single node of the model has the node
/// as its part, that one is meant.
ZuVideNode *onlyHolderOf(const ZuVideNode *node)
{
    ZuVideNode *holder = nullptr;
    for (const QPointer<UaReference> &reference : node->references()) {
        ZuVideNode *source
            = reference && reference->target() == node ? reference->source() : nullptr;
        if (!source || source->nodeId().namespaceIndex() != node->nodeId().namespaceIndex()
            || !ZuVideNode::isTypeOrSubtype(reference->referenceType(), BaseNodeId::Aggregates))
            continue;
        if (holder && holder != source)
            return nullptr;
        holder = source;
    }
    return holder;
}

void restoreParentOfDeclaration(ZuVideNode *node)
{
    if (node->hasModelParent() || !node->hasModellingRule())
        return;
    if (ZuVideNode *parent = onlyHolderOf(node))
        node->setModelParent(parent);
}

/// For what no rule makes a declaration: parts of instances. Returns those that got a parent.
QList<ZuVideNode *> restoreParentsOfParts(const QList<ZuVideNode *> &nodes)
{
    QList<ZuVideNode *> restored;
    for (ZuVideNode *node : nodes) {
        ZuVideNode *parent = node->hasModelParent() ? nullptr : onlyHolderOf(node);
        if (!parent || (parent->nodeClass() & NodeClasses::Types))
            continue;
        node->setModelParent(parent);
        restored.append(node);
    }
    return restored;
}

void linkToDeclarations(const QList<ZuVideNode *> &nodes)
{
    InstanceDeclarations declarations;
    for (ZuVideNode *node : nodes)
        declarations.addInstanceDeclarationReference(node);
}

/// Tells of values in the binary encoding of OPC UA, which the program can't read.
void removeBinaryValue(ZuVideNode *node)
{
    UaValue value = node->value();
    bool isBinary = false;
    changeExtensionObjects(value, [&isBinary](const UaExtensionObject &object) {
        isBinary |= XmlStructureReader::isBinaryBody(object.xml().toElement())
            && ComplexDataUtils::dataTypeFromEncoding(object.identifier());
        return false;
    });
    if (!isBinary)
        return;
    node->setValue(UaValue());
    Trace::writeLine(
        u"The value of %1 (%2) is left out: ByteString bodies of structures are not supported"_s
            .arg(node->browseName().name(), node->nodeId().toString()),
        Trace::Error);
}

} // namespace

std::unique_ptr<AbstractXmlReader> AbstractXmlReader::createReader(const QString &fileName)
{
    if (fileName.section(u'/', -1) == "Opc.Ua.NodeSet.xml"_L1)
        return std::make_unique<XmlReader>();
    const XmlDocument document = readDocument(fileName, XmlDocument::Check::NodeSetSchema);
    if (document.root().isNull())
        return nullptr;
    if (!document.root().isIn(NamespaceGlobals::Schema_OPC_NodeSet)) {
        Trace::writeLine(
            u"The specified model %1 is does not support the schema %2. If the model is saved in "
            "the old XML format of the OPC foundation, you can import the model with Quorvane "
            "1.3."_s.arg(fileName, NamespaceGlobals::Schema_OPC_NodeSet),
            Trace::Info);
        return nullptr;
    }
    return validate(fileName, document) ? std::make_unique<XmlReaderNewSchema>(fileName, document)
                                        : nullptr;
}

XmlDocument AbstractXmlReader::readDocument(const QString &fileName, XmlDocument::Check check)
{
    XmlDocument document = XmlDocument::read(fileName, check);
    if (document.state() == XmlDocument::State::Unreadable) {
        Trace::writeLine(u"Could not open input file %1"_s.arg(fileName), Trace::Error);
    } else if (document.state() == XmlDocument::State::Malformed) {
        Trace::writeLine(u"Input file %1 is invalid"_s.arg(fileName), Trace::Error);
        document.traceFault();
    }
    return document;
}

bool AbstractXmlReader::validate(const QString &fileName, const XmlDocument &document)
{
    if (document.state() == XmlDocument::State::Valid)
        return true;
    Trace::writeLine(u"Error in xml file %1."_s.arg(fileName), Trace::Error);
    document.traceFault();
    const XmlDocument::Fault &fault = document.fault();
    UserMessage::showError(
        tr("Error in XML file %1").arg(fileName),
        tr("Error in line %1 column %2:%3")
            .arg(QString::number(fault.line), QString::number(fault.column), fault.text));
    return false;
}

// --- Namespaces and NodeIds ---

QList<quint16> AbstractXmlReader::namespaceMapping(const QStringList &fileUris)
{
    if (UaNodeId::namespaceNumber() + fileUris.size() > std::numeric_limits<quint16>::max()) {
        Trace::writeLine(u"The file has too many namespaces"_s, Trace::Error);
        return {};
    }
    QList<quint16> mapping;
    QStringList newUris;
    for (const QString &uri : fileUris) {
        int index = UaNodeId::namespaceIndex(uri);
        if (index < 0) {
            if (!newUris.contains(uri))
                newUris.append(uri);
            index = int(UaNodeId::namespaceNumber() + newUris.indexOf(uri));
        }
        mapping.append(quint16(index));
    }
    return mapping;
}

void AbstractXmlReader::registerNamespaces(const QStringList &fileUris)
{
    for (const QString &uri : fileUris) {
        if (UaNodeId::namespaceIndex(uri) < 0)
            UaNodeId::createNamespaces(uri);
    }
}

bool AbstractXmlReader::checkNodeIds(const QList<UaNodeId> &nodeIds)
{
    std::set<UaNodeId> known;
    for (const UaNodeId &id : nodeIds) {
        QString fault;
        if (id.isNull())
            fault = u"The file has a node without a valid NodeId"_s;
        else if (ZuVideNode::findNode(id))
            fault = u"NodeId %1 is already existing in one of the loaded models"_s;
        else if (!known.insert(id).second)
            fault = u"There is more than one node with the NodeId %1 in the current model"_s;
        if (fault.isEmpty())
            continue;
        Trace::writeLine(id.isNull() ? fault : fault.arg(id.toString()), Trace::Info);
        return false;
    }
    return true;
}

QList<quint16> AbstractXmlReader::ownNamespaces() const
{
    QList<quint16> namespaces;
    for (const QString &uri : m_lstNamespaceUris)
        namespaces.append(quint16(UaNodeId::namespaceIndex(uri)));
    return namespaces;
}

// --- Repairs ---

void AbstractXmlReader::repairModels()
{
    QList<quint16> namespaces = ownNamespaces();
    std::ranges::sort(namespaces);
    for (const quint16 index : std::as_const(namespaces))
        repairModel(index);
}

void AbstractXmlReader::repairModel(quint16 namespaceIndex)
{
    AwaitedReferences::addStandIns(namespaceIndex);
    for (ZuVideNode *node : nodesOfModel(namespaceIndex)) {
        if (node->nodeClass() & NodeClasses::Values) {
            if (node->value().type() == UaValue::Int32)
                node->setValue(asEntries(node->value(), node->dataTypeId()));
            restoreArrayDimension(node);
        }
        if (node->nodeClass() == ZuVideNode::DataType) {
            checkStructureDefinition(node);
            checkAndUpdateEncodingNodes(node);
        }
        checkTypeDefinition(node);
        if (node->nodeClass() & NodeClasses::Members)
            restoreParentOfDeclaration(node);
    }
    separateFieldNames(namespaceIndex);
    decodeExtensionObject(namespaceIndex);
    std::ranges::for_each(nodesOfModel(namespaceIndex), removeBinaryValue);
    findOverrides(namespaceIndex);
    validateDataTypesOfStructures(namespaceIndex);
    checkAndUpdateDictionaryUris(namespaceIndex);
    traceFaults(namespaceIndex);

    QList<ZuVideNode *> members = nodesOfModel(namespaceIndex);
    members.removeIf(
        [](const ZuVideNode *node) { return !(node->nodeClass() & NodeClasses::Members); });
    linkToDeclarations(members);
    // Our own files tell what belongs to nobody, and the base model is never edited. This comes
    // last: what nothing declares below its parent would hide the declarations of its own parts.
    const bool isForeign = ModelInformations::modelInformation(namespaceIndex).creationMode()
        == ModelInformation::XmlFileForeign;
    if (isForeign && namespaceIndex > 0)
        linkToDeclarations(restoreParentsOfParts(members));
}
