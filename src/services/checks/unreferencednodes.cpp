/*
 * Finds nodes of editable models that cannot be reached from the root folder, and deletes those
 * that nothing else needs. The constructor collects the candidates. remove() first takes back what
 * the remaining nodes depend on, directly or through other nodes taken back, then works out which
 * children must survive, and deletes the rest. The set of going nodes is shared by these steps: it
 * shrinks while the list of staying nodes grows.
 */
#include "unreferencednodes.h"

#include "core/trace.h"
#include "nodes/complexdatautils.h"
#include "nodes/nodeclasses.h"
#include "nodes/nodesofmodel.h"
#include "nodes/uadatatype.h"
#include "project/modellocking.h"
#include "services/edits/nodedeletion.h"
#include "services/models/modeldependencies.h"
#include "services/models/modifiednamespaces.h"
#include "services/models/storingmodel.h"
#include "services/values/nameddatatypes.h"
#include "services/values/valuefit.h"

using namespace Qt::StringLiterals;

namespace {

/// Those of some programs have no type definition, and got the general one.
bool isEncoding(const ZuVideNode *node)
{
    return node->typeDefinitionId() == BaseNodeId::DataTypeEncodingType
        || (node->nodeClass() == ZuVideNode::Object
            && ComplexDataUtils::dataTypeFromEncoding(node->nodeId()));
}

/// Modelling rules and encodings need no place in the tree.
bool needsParent(const ZuVideNode *node)
{
    return node->typeDefinitionId() != BaseNodeId::ModellingRuleType && !isEncoding(node);
}

QString nodeText(const ZuVideNode *node)
{
    return u"%1 (%2)"_s.arg(node->browseName().name(), node->nodeId().toString());
}

// For a reference of a node to itself this gives the node again.
template <typename Link>
ZuVideNode *otherEnd(const Link &link, const ZuVideNode *node)
{
    ZuVideNode *source = link->source();
    return source == node ? link->target() : source;
}

// A link is stored in one model, which follows from the ids of both ends. If that model is locked,
// the link cannot be removed.
template <typename Link>
bool isLocked(const Link &link)
{
    const quint16 model = storingModel(link->sourceNodeId(), link->targetNodeId());
    return !ModelLocking::createInstace()->canEditModel(model);
}

} // namespace

UnreferencedNodes::UnreferencedNodes()
{
    const ZuVideNode *root = ZuVideNode::findNode(BaseNodeId::RootFolder);
    if (!root)
        return;
    // Also what the tree does not show: models hold nodes by hierarchical references of their own.
    const QList<ZuVideNode *> below = root->hierarchicalReferencedNodes();
    QSet<const ZuVideNode *> referenced(below.cbegin(), below.cend());
    referenced.insert(root);
    // Starts at 1, because namespace 0 is that of OPC UA itself.
    for (int index = 1; index < UaNodeId::namespaceNumber(); ++index) {
        if (!ModelLocking::createInstace()->canEditModel(quint16(index)))
            continue;
        for (ZuVideNode *node : nodesOfModel(quint16(index))) {
            if (!referenced.contains(node) && needsParent(node))
                m_lstNodes.append(node);
        }
    }
}

void UnreferencedNodes::remove()
{
    // The order matters: this reduces the set of going nodes but leaves the list as it was.
    // stayingNodes() compares the two, so the list may be cut down just after that.
    keepNeededNodes();
    const QSet<const ZuVideNode *> staying = stayingNodes();
    m_lstNodes.removeIf([this](const ZuVideNode *node) { return !m_setGoing.contains(node); });
    const QList<ZuVideNode *> nodes = NodeDeletion::withChildren(m_lstNodes, staying);
    ModifiedNamespaceList models;
    for (const ZuVideNode *node : nodes) {
        Trace::writeLine(u"Delete node "_s + nodeText(node), Trace::Info);
        // The models are noted while the nodes still exist; the message about them follows after
        // the deletion.
        models.addNamespace(node->nodeId().namespaceIndex());
        ModelDependencies::addReferringModels(node, models);
        // A node takes its model children with it.
        for (const QPointer<ZuVideNode> &child : node->modelChildren()) {
            if (staying.contains(child))
                child->setModelParent(nullptr);
        }
    }
    NodeDeletion::deleteNodes({ nodes.cbegin(), nodes.cend() });
    ModifiedNamespaces::createInstance()->namespacesModified(models);
    // The nodes are deleted, so the pointers must not be used again.
    m_lstNodes.clear();
}

void UnreferencedNodes::keepNeededNodes()
{
    m_setGoing = { m_lstNodes.cbegin(), m_lstNodes.cend() };
    for (const ZuVideNode *node : std::as_const(m_lstNodes)) {
        // The ids of the types among the candidates, which let the later steps skip the search for
        // uses when there are none. They stay in the sets even if the type is kept.
        if (node->nodeClass() == ZuVideNode::DataType)
            m_setDataTypes.insert(node->nodeId());
        else if (node->nodeClass() == ZuVideNode::ReferenceType)
            m_setReferenceTypes.insert(node->nodeId());
    }
    for (const ZuVideNode *node : ZuVideNode::allNodes()) {
        if (!m_setGoing.contains(node))
            m_lstStaying.append(node);
    }
    // Nodes before this index were never candidates; those from it on were taken back. With 10
    // nodes and 3 candidates it is 7.
    const qsizetype others = m_lstStaying.size();
    // The list grows during the loop, so it goes by index and asks for the size again each time. A
    // node taken back is thus examined in its turn, until nothing new is found or no candidate is
    // left.
    for (qsizetype i = 0; i < m_lstStaying.size() && !m_setGoing.isEmpty(); ++i) {
        if (i >= others)
            keepPlaceAndParts(m_lstStaying.at(i));
        keepWhatItNeeds(m_lstStaying.at(i));
    }
    m_lstStaying.clear();
}

// Callers may pass null or a node that stays anyway: neither is in the set, so nothing happens.
// For the same reason a node is added once at most.
void UnreferencedNodes::keep(ZuVideNode *node, const ZuVideNode *user)
{
    if (!m_setGoing.remove(node))
        return;
    m_lstStaying.append(node);
    Trace::writeLine(u"%1 stays: %2 needs it."_s.arg(nodeText(node), nodeText(user)), Trace::Info);
}

// Takes back the neighbours in the tree of a node that was taken back. As they come into the list
// themselves, this spreads up to its holders and down to its parts.
void UnreferencedNodes::keepPlaceAndParts(const ZuVideNode *node)
{
    QList<QPointer<ZuVideNode>> nodes = node->modelChildren();
    nodes.append(node->modelParent());
    for (ZuVideNode *part : node->childNodes())
        nodes.append(part);
    for (const QPointer<ZuVideNode> &kept : std::as_const(nodes)) {
        if (m_setGoing.remove(kept))
            m_lstStaying.append(kept);
    }
}

void UnreferencedNodes::keepWhatItNeeds(const ZuVideNode *user)
{
    // An instance needs its type definition, other nodes need their supertype.
    if (user->nodeClass() & NodeClasses::Instances)
        keep(ZuVideNode::findNode(user->typeDefinitionId()), user);
    else
        keep(user->superType(), user);
    keep(user->instanceDeclarationNode(), user);
    keep(user->overridedNode(), user);
    if (!m_setDataTypes.empty())
        keepDataTypes(user);
    keepReferredNodes(user);
}

void UnreferencedNodes::keepDataTypes(const ZuVideNode *user)
{
    for (const UaNodeId &id : namedDataTypes(user))
        keep(ZuVideNode::findNode(id), user);
    const UaValue value = user->value();
    // Asks about all candidate types at once, so that the search for the single types is limited
    // to values that hold one of them.
    if (value.isNull() || !holdsStructureOf(value, m_setDataTypes))
        return;
    for (const UaNodeId &id : m_setDataTypes) {
        if (holdsStructureOf(value, { id }))
            keep(ZuVideNode::findNode(id), user);
    }
}

/// Also the types of the references, once both ends stay.
void UnreferencedNodes::keepReferredNodes(const ZuVideNode *user)
{
    for (const QPointer<UaReference> &reference : user->references()) {
        ZuVideNode *other = otherEnd(reference, user);
        // A link to a going node normally goes with it, so its reference type is not needed yet.
        // If that node is taken back later, its own turn in the loop meets the reference again
        // from the other end.
        if (m_setGoing.contains(other)) {
            if (isLocked(reference))
                keep(other, user);
        } else if (m_setReferenceTypes.contains(reference->referenceType())) {
            keep(ZuVideNode::findNode(reference->referenceType()), user);
        }
    }
    for (const QPointer<InternalReference> &link : user->internalReferences()) {
        ZuVideNode *other = otherEnd(link, user);
        if (m_setGoing.contains(other) && isLocked(link))
            keep(other, user);
    }
}

/// What is needed, and what has another place than below those that go.
QSet<const ZuVideNode *> UnreferencedNodes::stayingNodes() const
{
    QSet<const ZuVideNode *> staying;
    for (const ZuVideNode *node : m_lstNodes) {
        // This candidate was taken back by keepNeededNodes().
        if (!m_setGoing.contains(node)) {
            staying.insert(node);
            continue;
        }
        // Children of a going node are reached in two ways, as model children and by references
        // that build the tree.
        QList<QPointer<ZuVideNode>> held = node->modelChildren();
        for (const QPointer<UaReference> &reference : node->outgoingReferences()) {
            if (reference->target() && reference->createsAddressSpace())
                held.append(reference->target());
        }
        for (const ZuVideNode *child : std::as_const(held)) {
            // An encoding goes with its holder, although it was no candidate. Another child stays:
            // one that is also organized by a folder below the root, for example, was not
            // collected and must outlive this holder.
            if (!staying.contains(child) && !m_setGoing.contains(child) && !isEncoding(child))
                staying.insert(child);
        }
    }
    return staying;
}
