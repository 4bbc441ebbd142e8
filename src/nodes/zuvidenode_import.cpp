/*
 * Works out which nodes the model of one namespace depends on. setNamespaceToImport() chooses the
 * namespace and drops the old result; the first needsImport() after it walks the nodes of that
 * model with ImportNeeds, and later calls just look up the shared static map. That map is both the
 * result and the record of visited nodes, which is what ends the walk on loops. Nodes added or
 * changed after the walk are not noticed until setNamespaceToImport() is called again.
 */
#include "core/dafield.h"
#include "core/dastructure.h"
#include "nodes/nodesofmodel.h"
#include "nodes/uadatatype.h"
#include "nodes/zuvidenode.h"

#include <QDebug>

using namespace Qt::StringLiterals;

QMap<const ZuVideNode *, bool> ZuVideNode::s_mapCheckedNodeIds;
bool ZuVideNode::s_bNsChecked = false;
quint16 ZuVideNode::s_currentNsIdxToImport = 0;

namespace {

/// Collects everything that the nodes of one model depend on.
class ImportNeeds
{
public:
    explicit ImportNeeds(QMap<const ZuVideNode *, bool> &needed)
        : m_mapNeeded(needed)
    {}

    void addNode(const ZuVideNode *node);

private:
    /// False when the node was marked before.
    bool mark(const ZuVideNode *node);
    void markTypeHierarchyNeeded(const ZuVideNode *type);
    void markNodeNeeded(const ZuVideNode *type);
    void markDataTypeNeeded(const ZuVideNode *dataType);
    void markReferencesNeeded(const ZuVideNode *node);
    void markTargetNeeded(const ZuVideNode *source, const UaReference *reference);

    QMap<const ZuVideNode *, bool> &m_mapNeeded;
};

void ImportNeeds::addNode(const ZuVideNode *node)
{
    // An instance has its references followed but is not marked here; that happens when the walk
    // reaches it from its model parent. Types are marked together with their supertypes.
    switch (node->nodeClass()) {
    case ZuVideNode::Object:
    case ZuVideNode::Variable:
    case ZuVideNode::Method:
        markReferencesNeeded(node);
        break;
    case ZuVideNode::ObjectType:
    case ZuVideNode::VariableType:
        markNodeNeeded(node);
        break;
    case ZuVideNode::ReferenceType:
        markTypeHierarchyNeeded(node);
        break;
    case ZuVideNode::DataType:
        markDataTypeNeeded(node);
        break;
    default:
        mark(node);
        break;
    }
}

bool ImportNeeds::mark(const ZuVideNode *node)
{
    if (m_mapNeeded.contains(node))
        return false;
    m_mapNeeded.insert(node, true);
    return true;
}

void ImportNeeds::markTypeHierarchyNeeded(const ZuVideNode *type)
{
    // Stops at the first marked type, since whoever marked it went on to its supertypes.
    while (type && mark(type))
        type = type->superType();
}

void ImportNeeds::markNodeNeeded(const ZuVideNode *type)
{
    while (type && mark(type)) {
        markReferencesNeeded(type);
        if (type->nodeClass() == ZuVideNode::VariableType)
            markDataTypeNeeded(ZuVideNode::findNode(type->dataTypeId()));
        type = type->superType();
    }
}

void ImportNeeds::markDataTypeNeeded(const ZuVideNode *dataType)
{
    // Marking before descending ends the recursion for a structure that has a field of its own
    // type. A field type without a node arrives as null and is passed over.
    if (!dataType || !mark(dataType))
        return;
    markDataTypeNeeded(dataType->superType());
    const auto *type = dynamic_cast<const UaDataType *>(dataType);
    if (!type)
        return;
    const auto *structure = dynamic_cast<const DaStructure *>(type->definition());
    if (structure && type->isStructure()) {
        for (int i = 0; i < structure->numChildren(); ++i)
            markDataTypeNeeded(ZuVideNode::findNode(structure->child(i)->dataTypeId()));
    } else if (type->isEnum() && type->getProperty(UaQualifiedName(u"EnumValues"_s, 0))) {
        // The walk does not follow the references of a data type, so the type of the EnumValues
        // entries is added by hand.
        markDataTypeNeeded(ZuVideNode::findNode(BaseNodeId::EnumValueType));
    }
}

void ImportNeeds::markReferencesNeeded(const ZuVideNode *node)
{
    for (const QPointer<UaReference> &reference : node->references()) {
        // The list holds incoming references too; following those would pull in the nodes that use
        // this one.
        if (!reference || reference->source() != node)
            continue;
        if (reference->target())
            markTargetNeeded(node, reference);
        else
            qDebug().noquote() << u"Incomplete Reference from %1 to %2"_s.arg(
                reference->sourceNodeId().toString(), reference->targetNodeId().toString());
    }
}

void ImportNeeds::markTargetNeeded(const ZuVideNode *source, const UaReference *reference)
{
    const ZuVideNode *target = reference->target();
    switch (target->nodeClass()) {
    case ZuVideNode::Object:
    case ZuVideNode::Variable:
    case ZuVideNode::Method:
        // mark() stands last because it changes the map: a target that belongs to another parent
        // or hangs on a non-hierarchical reference must stay unmarked by this call.
        if (target->modelParent() != source || !reference->isHierarchical() || !mark(target))
            return;
        if (target->nodeClass() == ZuVideNode::Variable)
            markDataTypeNeeded(ZuVideNode::findNode(target->dataTypeId()));
        markReferencesNeeded(target);
        break;
    case ZuVideNode::ObjectType:
    case ZuVideNode::VariableType:
        // Other kinds of reference to a type do not make it needed here.
        if (reference->referenceType() == BaseNodeId::HasTypeDefinition)
            markNodeNeeded(target);
        break;
    default:
        break;
    }
}

} // namespace

void ZuVideNode::setNamespaceToImport(quint16 namespaceIndex)
{
    s_mapCheckedNodeIds.clear();
    s_bNsChecked = false;
    s_currentNsIdxToImport = namespaceIndex;
}

bool ZuVideNode::needsImport(const ZuVideNode *node)
{
    if (!s_bNsChecked) {
        s_bNsChecked = true;
        ImportNeeds needs(s_mapCheckedNodeIds);
        for (const ZuVideNode *own : nodesOfModel(s_currentNsIdxToImport))
            needs.addNode(own);
    }
    // value() gives false for a node without an entry and inserts nothing.
    return s_mapCheckedNodeIds.value(node);
}
