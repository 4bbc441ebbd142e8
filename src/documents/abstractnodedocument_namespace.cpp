/*
 * Keeps the choice of a namespace and the NodeId of the edited node in step. disableNamespaces
 * works out the allowed range from the parent, the reference type and the types in use, then shows
 * the earlier choice again or takes over what the field holds. sltNamespaceChanged spreads a new
 * index to the browse name, the NodeId and the child rows, while showNamespace sets no more than
 * the field and m_iChosenNamespace. chosenNodeId gives the id the form stands for, and turns to
 * nextNodeId when the node's present id does not serve.
 */
#include "documents/abstractnodedocument.h"
#include "documents/childrows.h"
#include "documents/formfields.h"
#include "nodes/formernodeids.h"
#include "nodes/nodeclasses.h"
#include "project/modellocking.h"
#include "project/projectmodel.h"
#include "services/models/editablemodel.h"

#include <QUuid>

// Which model the node lies in, and its NodeId.

quint16 AbstractNodeDocument::currentNamespace() const
{
    return m_pForm->nodeNamespace->namespaceIndex();
}

// Falls back to the highest editable model if the default one is locked, and to the locked default
// if there is none. The result therefore does not prove that the model can be edited.
quint16 AbstractNodeDocument::defaultUnlockedNamespace()
{
    const quint16 preferred = ProjectModel::defaultNamespaceIndex();
    if (ModelLocking::createInstace()->canEditModel(preferred))
        return preferred;
    return highestEditableModel().value_or(preferred);
}

// The result is never below the node's own namespace. With own 2 locked and 1 as the unlocked
// default, an editable model 3 gives 3; if 1 is the highest editable one, qMax keeps 2.
quint16 AbstractNodeDocument::namespaceForNewRows() const
{
    const quint16 own = currentNamespace();
    if (ModelLocking::createInstace()->canEditModel(own))
        return own;
    // The reference to a child in a lower model would be stored in the locked one.
    const quint16 preferred = defaultUnlockedNamespace();
    return preferred > own ? preferred : qMax(own, highestEditableModel().value_or(own));
}

void AbstractNodeDocument::showNamespace(quint16 namespaceIndex)
{
    m_iChosenNamespace = namespaceIndex;
    m_pForm->nodeNamespace->setNamespaceIndex(namespaceIndex);
}

// Meant for setting up a form: the browse name takes the index without the exceptions in
// followWithBrowseName, the NodeId and the rows are left alone, and sltModified is not called.
void AbstractNodeDocument::selectNamespace(quint16 namespaceIndex)
{
    showNamespace(namespaceIndex);
    m_pForm->browseName->setNamespaceIndex(namespaceIndex);
    m_pForm->setMaxNamespaceIndex(namespaceIndex);
}

void AbstractNodeDocument::selectDefaultNamespace()
{
    selectNamespace(defaultUnlockedNamespace());
}

// Has a value only for an existing node that was given another parent which is an instance
// declaration; the node then has to go to that parent's namespace.
std::optional<quint16> AbstractNodeDocument::namespaceOfNewType() const
{
    ZuVideNode *parent = parentNode();
    const bool isMoved = m_pNode && m_pNode->hasModelParent() && parent && m_pParentReference
        && parent != m_pParentReference->source();
    return isMoved && Instantiator::isInstanceDeclaration(parent)
        ? std::optional(parent->nodeId().namespaceIndex())
        : std::nullopt;
}

void AbstractNodeDocument::followParentsNamespace()
{
    if (!m_pNode || !m_pNode->hasModelParent())
        return; // the user chooses
    const quint16 index = namespaceOfNewType().value_or(m_pNode->nodeId().namespaceIndex());
    if (index == currentNamespace())
        return;
    // A minimum set earlier by disableNamespaces may lie above the new index, so it is dropped
    // before the index is shown.
    m_pForm->nodeNamespace->setMinimumNamespace(0);
    showNamespace(index);
    sltNamespaceChanged(index);
}

void AbstractNodeDocument::disableNamespaces()
{
    if (namespaceOfNewType())
        return; // what the node needs is checked with OK
    const quint16 own = m_pNode ? m_pNode->nodeId().namespaceIndex() : quint16(0xFFFF);
    // The range starts out with the node's own namespace inside it, whatever m_nodeBounds says.
    // Without a node, 0xFFFF lets qMin keep the bound.
    quint16 lowest = qMin(m_nodeBounds.lowest, own);
    quint16 highest = qMin(m_nodeBounds.highest, quint16(UaNodeId::namespaceNumber() - 1));
    if (m_pNode)
        highest = qMax(highest, own);
    // What the node has already does not keep it from its own namespace.
    const auto include = [&](const UaNodeId &used, const UaNodeId &present) {
        const quint16 needed = used.namespaceIndex();
        // For a node in namespace 2, a data type from 3 that it already has counts as 2, so the
        // node may stay. A newly picked one counts as 3 and rules out 2.
        lowest = qMax(lowest, m_pNode && used == present ? qMin(needed, own) : needed);
    };
    const ZuVideNode *parent = m_pParentReference ? m_pParentReference->source() : nullptr;
    include(m_pForm->referenceType->nodeId(),
            m_pParentReference ? m_pParentReference->referenceType() : UaNodeId());
    if (parentNode())
        include(parentNode()->nodeId(), parent ? parent->nodeId() : UaNodeId());
    if (nodeClass() & NodeClasses::Values)
        include(m_pForm->dataType->nodeId(), m_pNode ? m_pNode->dataTypeId() : UaNodeId());
    if (nodeClass() & NodeClasses::Instances)
        include(m_pForm->typeDefinition->nodeId(),
                m_pNode ? m_pNode->typeDefinitionId() : UaNodeId());

    m_pForm->nodeNamespace->setMinimumNamespace(lowest);
    m_pForm->nodeNamespace->setMaximumNamespace(highest);
    // New limits may have moved the field. A choice within them is shown again; otherwise the
    // index now in the field becomes the choice and the other fields follow it.
    if (m_iChosenNamespace >= lowest && m_iChosenNamespace <= highest)
        showNamespace(m_iChosenNamespace);
    else
        sltNamespaceChanged(currentNamespace()); // the field does not tell of that
    m_pForm->setMaxNamespaceIndex(currentNamespace());
}

void AbstractNodeDocument::limitNamespaces(quint16 highest)
{
    // Calls can only narrow the range: a limit of 4 after one of 2 leaves 2.
    m_nodeBounds.highest = qMin(m_nodeBounds.highest, highest);
    disableNamespaces();
}

void AbstractNodeDocument::sltNamespaceChanged(quint16 namespaceIndex)
{
    m_iChosenNamespace = namespaceIndex;
    followWithBrowseName(namespaceIndex);
    m_pForm->setMaxNamespaceIndex(namespaceIndex);
    followWithNodeId(namespaceIndex);
    if (nodeClass() != ZuVideNode::DataType)
        m_pChildRows->setNamespaceIndex(namespaceIndex);
    sltModified();
}

void AbstractNodeDocument::followWithBrowseName(quint16 namespaceIndex)
{
    // A declaration, or the standard, fixes the name.
    if ((m_pNode && m_pNode->hasInstanceDeclarationNode())
        || m_pForm->browseName->testAttribute(Qt::WA_ForceDisabled))
        return;
    // A browse name may have another index than its node. If a node in 3 has a browse name in 0,
    // choosing 4 shows 4 and going back to 3 shows 0 again.
    const bool returns = m_pNode && m_pNode->nodeId().namespaceIndex() == namespaceIndex;
    m_pForm->browseName->setNamespaceIndex(returns ? m_pNode->browseName().namespaceIndex()
                                                   : namespaceIndex);
}

void AbstractNodeDocument::followWithNodeId(quint16 namespaceIndex)
{
    DialogWidgetNodeIdIdentifier *field = m_pForm->nodeId;
    const UaNodeId shown = field->nodeId();
    // Say the node is number 5 in model 2 and was once 9 in model 3. Choosing 3 shows 9; going on
    // to 4 first puts 5 back, so that 9 is not carried into a third model.
    if (m_pNode && shown.namespaceIndex() != m_pNode->nodeId().namespaceIndex()
        && shown == FormerNodeIds::findOwn(m_pNode, shown.namespaceIndex()))
        field->setNodeId(m_pNode->nodeId()); // another model was only chosen in passing
    const UaNodeId id = field->nodeId(namespaceIndex);
    const bool isOwn = m_pNode && m_pNode->nodeId() == id;
    // What the node had there goes before a number from another model.
    const bool isNumber = id.identifierType() == UaNodeId::Numeric;
    // A former id replaces only an untouched number; what the user entered stays.
    if (!isOwn && isNumber && !changes().has(&FormValues::identifier)) {
        const UaNodeId former = FormerNodeIds::findOwn(m_pNode, namespaceIndex);
        if (!former.isNull())
            return field->setNodeId(former);
    }
    // An id that is not free for this node empties the field, which leaves the choice to
    // nextNodeId.
    if (!isOwn && !FormerNodeIds::isFreeFor(m_pNode, id))
        field->clear();
    const bool wasCleared = field->nodeId(0).isNull() && !field->isNull();
    if (wasCleared && m_pNode && m_pNode->nodeId().namespaceIndex() == namespaceIndex)
        field->setNodeId(m_pNode->nodeId());
}

// An identifier in the field comes first, then the former id of a node with the same parent, class
// and name, and last a new one.
UaNodeId AbstractNodeDocument::nextNodeId(ZuVideNode::NodeClass nodeClass,
                                          quint16 namespaceIndex) const
{
    const DialogWidgetNodeIdIdentifier *field = m_pForm->nodeId;
    // Namespace 0 tests the identifier alone: number 0 is a null NodeId there, but not in
    // namespace 2.
    if (!field->isNull() && !field->nodeId(0).isNull())
        return field->nodeId(namespaceIndex);
    // Numeric is what the field shows before somebody chooses.
    const UaNodeId former
        = FormerNodeIds::find(parentNode() ? parentNode()->nodeId() : UaNodeId(), namespaceIndex,
                              nodeClass, changes().now().browseName.name());
    if (!former.isNull()
        && (field->identifierType() == UaNodeId::Numeric
            || field->identifierType() == former.identifierType()))
        return former;
    // Two calls give two different ids, so a caller must keep the result.
    if (field->identifierType() == UaNodeId::Guid)
        return { QUuid::createUuid(), namespaceIndex };
    return ZuVideNode::nextNodeId(nodeClass, namespaceIndex);
}

UaNodeId AbstractNodeDocument::chosenNodeId() const
{
    const DialogWidgetNodeIdIdentifier *field = m_pForm->nodeId;
    // In its own model the node keeps its id if the identifier is unchanged or its text was
    // emptied. An emptied number counts as a change and gets the next id.
    if (m_pNode && m_pNode->nodeId().namespaceIndex() == currentNamespace()) {
        const bool isEmptyText = field->isNull()
            && (field->identifierType() == UaNodeId::String
                || field->identifierType() == UaNodeId::ByteString);
        if (isEmptyText || !changes().has(&FormValues::identifier))
            return m_pNode->nodeId();
    }
    return nextNodeId(nodeClass(), currentNamespace());
}
