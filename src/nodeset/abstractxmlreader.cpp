/*
 * Chooses the reader for a model file and gives readers the steps they share around loading:
 * parsing, schema check, namespace indexes, NodeId checks and the repairs afterwards.
 * namespaceMapping() works out indexes without touching the namespace table, and
 * registerNamespaces() later creates them, so both must get the same URIs in the same order. The
 * repairs find nodes by namespace index and therefore need registered URIs and loaded nodes. They
 * settle parents of declarations first, because the links to declarations are made from them at
 * the end.
 */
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
#include "services/models/modelinformation.h"
#include "services/values/valuefit.h"

#include <QDomElement>

#include <algorithm>
#include <limits>
#include <set>

using namespace Qt::StringLiterals;

namespace {

// Takes the dimension from the length of the value: an array of 5 entries with rank 1 and no
// dimensions gets dimension 5. Dimensions that the file gives stay as they are, and a null or
// scalar value changes nothing.
void restoreArrayDimension(ZuVideNode *node)
{
    const UaValue value = node->value();
    if (node->valueRank() == 1 && node->arrayDimensions().isEmpty() && !value.isNull()
        && value.arrayType() == UaValue::Array)
        node->setArrayDimension(quint32(value.arrayLength()));
}

QList<ZuVideNode *> membersOf(quint16 namespaceIndex)
{
    QList<ZuVideNode *> nodes = nodesOfModel(namespaceIndex);
    // Node classes are bit flags, so a single mask covers the whole group.
    nodes.removeIf(
        [](const ZuVideNode *node) { return !(node->nodeClass() & NodeClasses::Members); });
    return nodes;
}

/// The nodes of the model that have the node as their part.
QList<ZuVideNode *> possibleParents(const ZuVideNode *node)
{
    // A set, because one holder may have several references to the node, and likelyParent() counts
    // distinct holders.
    QSet<ZuVideNode *> holders;
    for (const QPointer<UaReference> &reference : node->references()) {
        // Only a reference that ends at this node names a holder; a guarded pointer that has
        // become null is skipped.
        ZuVideNode *source
            = reference && reference->target() == node ? reference->source() : nullptr;
        if (source && source->nodeId().namespaceIndex() == node->nodeId().namespaceIndex()
            && ZuVideNode::isTypeOrSubtype(reference->referenceType(), BaseNodeId::Aggregates))
            holders.insert(source);
    }
    return holders.values();
}

/// Where a node stands in a type. What stands in none has no type.
struct PlaceInType
{
    explicit PlaceInType(const ZuVideNode *node)
    {
        // Climbs from parent to parent until a type is reached. A type itself has depth 0, a node
        // two levels below it has depth 2. The limit ends the climb where parents form a circle,
        // and the place then counts as outside any type, just as when the chain of parents runs
        // out.
        constexpr int deepest = 100; // or a circle
        while (node && !(node->nodeClass() & NodeClasses::Types) && depth < deepest) {
            node = node->modelParent();
            ++depth;
        }
        type = depth < deepest ? node : nullptr;
    }
    /// Whether the other place has its parts from this one, if they have the same.
    [[nodiscard]] bool isOriginOf(const PlaceInType &other) const
    {
        // A place in a type comes before one outside, a shallower one before a deeper one, and at
        // equal depth the supertype before its subtype. Two places at equal depth in the same
        // type, or in unrelated types, are not the origin of each other.
        return type
            && (!other.type || depth < other.depth
                || (depth == other.depth && type != other.type
                    && ZuVideNode::isTypeOrSubtype(other.type->nodeId(), type->nodeId())));
    }

    const ZuVideNode *type = nullptr;
    int depth = 0;
};

/// Files may leave out below which node a part stands. When a single node has it, that one is
/// meant; where instances and other types share the part of a type, that type's. Null otherwise.
ZuVideNode *likelyParent(const ZuVideNode *node)
{
    const QList<ZuVideNode *> holders = possibleParents(node);
    // Gives null for an empty list and the only holder for a list of one.
    if (holders.size() < 2)
        return holders.value(0);
    // The parent must be the origin of all other holders. Two places can't be the origin of each
    // other, so at most one holder passes, and the arbitrary order in which the set returns them
    // doesn't matter.
    const auto origin = std::ranges::find_if(holders, [&holders](const ZuVideNode *holder) {
        return std::ranges::all_of(holders, [holder, place = PlaceInType(holder)](auto *other) {
            return other == holder || place.isOriginOf(PlaceInType(other));
        });
    });
    return origin == holders.cend() ? nullptr : *origin;
}

/// First those with a single holder: by them it shows where the holders of the others stand.
void restoreParentsOfDeclarations(const QList<ZuVideNode *> &nodes)
{
    QList<ZuVideNode *> shared;
    for (ZuVideNode *node : nodes) {
        // Without a modelling rule a node is no declaration; restoreParentsOfParts() may deal with
        // it later.
        if (node->hasModelParent() || !node->hasModellingRule())
            continue;
        const QList<ZuVideNode *> holders = possibleParents(node);
        if (holders.size() == 1)
            node->setModelParent(holders.first());
        else if (!holders.isEmpty())
            shared.append(node);
    }
    // PlaceInType climbs along the parents that the first loop has set. Run any earlier, holders
    // would seem to stand outside of types and the choice could fail.
    for (ZuVideNode *node : std::as_const(shared)) {
        if (ZuVideNode *parent = likelyParent(node))
            node->setModelParent(parent);
    }
}

/// For what no rule makes a declaration: parts of instances. Returns those that got a parent.
QList<ZuVideNode *> restoreParentsOfParts(const QList<ZuVideNode *> &nodes)
{
    QList<ZuVideNode *> restored;
    for (ZuVideNode *node : nodes) {
        ZuVideNode *parent = node->hasModelParent() ? nullptr : likelyParent(node);
        // A type is not accepted as the parent here, so parts that hang directly below one stay
        // without a parent.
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
    // The callback only looks and reports no change. A binary body counts when its identifier
    // leads to a data type, and one such structure is enough to mark the whole value.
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
    // The name decides before anything is parsed, and only what follows the last slash counts.
    if (fileName.section(u'/', -1) == "Opc.Ua.NodeSet.xml"_L1)
        return std::make_unique<XmlReader>();
    const XmlDocument document = readDocument(fileName, XmlDocument::Check::NodeSetSchema);
    // readDocument() has already logged the reason.
    if (document.root().isNull())
        return nullptr;
    // Checked before validate(), so that a file of another schema gets this message and not a list
    // of schema faults.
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
    // A document that can be parsed but breaks the schema passes without a line in the log;
    // reporting that is left to validate().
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
    // Indexes must fit into 16 bits. URIs that are already in the table are counted as well: 65530
    // loaded namespaces and 6 in the file are refused.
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
            // A new URI gets the size of the table plus its place among the new ones. With 3
            // namespaces loaded, a known URI of index 1 followed by X, Y and X again gives 1, 3,
            // 4, 3.
            index = int(UaNodeId::namespaceNumber() + newUris.indexOf(uri));
        }
        mapping.append(quint16(index));
    }
    return mapping;
}

void AbstractXmlReader::registerNamespaces(const QStringList &fileUris)
{
    for (const QString &uri : fileUris) {
        // Asked again for each URI, so that one listed twice is created once. The order must be
        // that of namespaceMapping(), or nodes would end up under the wrong index.
        if (UaNodeId::namespaceIndex(uri) < 0)
            UaNodeId::createNamespaces(uri);
    }
}

bool AbstractXmlReader::checkNodeIds(const QList<UaNodeId> &nodeIds)
{
    // The first fault ends the check. An id that is taken and also there twice is reported as
    // taken, because the loaded models are asked first.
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
        // The text for a null NodeId has no placeholder to fill.
        Trace::writeLine(id.isNull() ? fault : fault.arg(id.toString()), Trace::Info);
        return false;
    }
    return true;
}

QList<quint16> AbstractXmlReader::ownNamespaces() const
{
    QList<quint16> namespaces;
    // The URIs must be registered by now: an unknown one has a negative index, which the cast
    // would turn into some other number.
    for (const QString &uri : m_lstNamespaceUris)
        namespaces.append(quint16(UaNodeId::namespaceIndex(uri)));
    return namespaces;
}

// --- Repairs ---

void AbstractXmlReader::repairModels()
{
    QList<quint16> namespaces = ownNamespaces();
    // Models are repaired by ascending index, whatever order the file lists them in.
    std::ranges::sort(namespaces);
    for (const quint16 index : std::as_const(namespaces))
        repairModel(index);
}

void AbstractXmlReader::repairModel(quint16 namespaceIndex)
{
    AwaitedReferences::addStandIns(namespaceIndex);
    for (ZuVideNode *node : nodesOfModel(namespaceIndex)) {
        if (node->nodeClass() & NodeClasses::Values) {
            // The value is settled before restoreArrayDimension() looks at its type and length.
            if (node->value().type() == UaValue::Int32)
                node->setValue(asEntries(node->value(), node->dataTypeId()));
            restoreArrayDimension(node);
        }
        if (node->nodeClass() == ZuVideNode::DataType) {
            checkStructureDefinition(node);
            checkAndUpdateEncodingNodes(node);
        }
        checkTypeDefinition(node);
    }
    restoreParentsOfDeclarations(membersOf(namespaceIndex));
    separateFieldNames(namespaceIndex);
    decodeExtensionObject(namespaceIndex);
    // Follows decodeExtensionObject(), so that values are judged in the form in which that step
    // leaves them.
    std::ranges::for_each(nodesOfModel(namespaceIndex), removeBinaryValue);
    findOverrides(namespaceIndex);
    validateDataTypesOfStructures(namespaceIndex);
    checkAndUpdateDictionaryUris(namespaceIndex);
    traceFaults(namespaceIndex);

    const QList<ZuVideNode *> members = membersOf(namespaceIndex);
    linkToDeclarations(members);
    // Our own files tell what belongs to nobody, and the base model is never edited. This comes
    // last: a parent that nothing declares would keep parts from filling placeholders.
    const bool isForeign = ModelInformations::modelInformation(namespaceIndex).creationMode()
        == ModelInformation::XmlFileForeign;
    // Only parts that have just got a parent are linked in this second round; the call above has
    // dealt with all members once.
    if (isForeign && namespaceIndex > 0)
        linkToDeclarations(restoreParentsOfParts(members));
}
