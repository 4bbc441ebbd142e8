/*
 * Lists the nodes of one namespace by walking from fixed start nodes along the references.
 * `findWays` has to run first, because the walks enter only nodes that it has marked. All walks
 * share the sets of added and visited nodes, so each node is listed once, at the place where the
 * first walk meets it. `addRemainingNodes` comes last and appends what no walk has reached.
 */
#include "nodeorder.h"

#include "nodes/nodesofmodel.h"
#include "nodes/uadatatype.h"
#include "nodeset/walkforward.h"

namespace {

bool leadsToSubtype(const UaReference &reference)
{
    return ZuVideNode::isTypeOrSubtype(reference.referenceType(), BaseNodeId::HasSubtype);
}

bool leadsToInstance(const UaReference &reference)
{
    // Subtypes are left to `addTypes`; otherwise a walk over instances would run down the type
    // hierarchy as well.
    return reference.createsAddressSpace() && !leadsToSubtype(reference);
}

std::vector<ZuVideNode *> targets(const ZuVideNode *node, BaseNodeId referenceType)
{
    return sortedTargets(node, [referenceType](const UaReference &reference) {
        return reference.referenceType() == referenceType;
    });
}

} // namespace

QList<ZuVideNode *> NodeOrder::nodesOf(quint16 namespaceIndex)
{
    NodeOrder order(namespaceIndex);
    order.findWays();
    order.addTypes(BaseNodeId::BaseDataType);
    order.addInstances(ZuVideNode::findNode(BaseNodeId::DataTypesFolder));
    order.addTypes(BaseNodeId::References);
    order.addTypes(BaseNodeId::BaseVariableType);
    order.addTypes(BaseNodeId::BaseObjectType);
    order.addInstances(ZuVideNode::findNode(BaseNodeId::ObjectsFolder));
    order.addInstances(ZuVideNode::findNode(BaseNodeId::ViewsFolder));
    order.addRemainingNodes();
    return order.m_lstNodes;
}

void NodeOrder::findWays()
{
    QList<ZuVideNode *> waiting = nodesOfModel(m_iNamespaceIndex);
    m_setWays = QSet<const ZuVideNode *>(waiting.cbegin(), waiting.cend());
    while (!waiting.isEmpty()) {
        const ZuVideNode *node = waiting.takeLast();
        // Goes against the direction of the references, from target to source, until no new source
        // turns up. Type definitions and modelling rules are not followed back: from a type they
        // would lead to its instances in every loaded model and mark them needlessly.
        for (const QPointer<UaReference> &reference : node->references()) {
            if (!reference || reference->target() != node
                || reference->referenceType() == BaseNodeId::HasTypeDefinition
                || reference->referenceType() == BaseNodeId::HasModellingRule)
                continue;
            ZuVideNode *source = reference->source();
            if (!source || m_setWays.contains(source))
                continue;
            m_setWays.insert(source);
            waiting.append(source);
        }
    }
}

void NodeOrder::add(ZuVideNode *node)
{
    if (node->nodeId().namespaceIndex() != m_iNamespaceIndex || m_setAdded.contains(node))
        return;
    m_setAdded.insert(node);
    m_lstNodes.append(node);
}

void NodeOrder::addTypes(const UaNodeId &start)
{
    ZuVideNode *first = ZuVideNode::findNode(start);
    const auto visit = [&](ZuVideNode *type) {
        // A node that is already listed is refused together with its subtree. Only the start is
        // exempt, so that what is below it gets walked even if it was listed before. Nodes of
        // other models never get into `m_setAdded`; for them the visited set alone ends a circle.
        if (!m_setWays.contains(type) || m_setVisitedTypes.contains(type)
            || (type != first && m_setAdded.contains(type)))
            return false;
        m_setVisitedTypes.insert(type);
        add(type);
        // Runs before the walk goes on to the subtypes. A type T with components a and b and a
        // subtype U gives T, a, b, U.
        addComponents(type);
        addEncodings(type);
        return true;
    };
    // When the start isn't loaded, it is null and the walk ends at once.
    walkForward(first, visit, leadsToSubtype);
}

void NodeOrder::addComponents(ZuVideNode *type)
{
    // The model parent decides, not the type of the reference. A node to which the type merely
    // refers is left for another walk.
    const auto isComponent = [this, type](const UaReference &reference) {
        return m_setWays.contains(reference.target()) && reference.target()->modelParent() == type;
    };
    for (ZuVideNode *component : sortedTargets(type, isComponent)) {
        // Checked here because `addInstances` exempts its start from this test.
        if (!m_setAdded.contains(component))
            addInstances(component);
    }
}

void NodeOrder::addEncodings(ZuVideNode *dataType)
{
    // The node class is tested first, since the cast is valid for data types only.
    if (dataType->nodeClass() != ZuVideNode::DataType
        || !static_cast<const UaDataType *>(dataType)->isStructure())
        return;
    for (ZuVideNode *encoding : targets(dataType, BaseNodeId::HasEncoding)) {
        add(encoding);
        for (ZuVideNode *description : targets(encoding, BaseNodeId::HasDescription))
            add(description);
    }
}

void NodeOrder::addInstances(ZuVideNode *start)
{
    const auto visit = [&](ZuVideNode *node) {
        if (!m_setWays.contains(node) || m_setVisitedInstances.contains(node)
            || (node != start && m_setAdded.contains(node)))
            return false;
        m_setVisitedInstances.insert(node);
        add(node);
        return true;
    };
    walkForward(start, visit, leadsToInstance);
}

void NodeOrder::addRemainingNodes()
{
    for (ZuVideNode *node : nodesOfModel(m_iNamespaceIndex))
        add(node);
}
