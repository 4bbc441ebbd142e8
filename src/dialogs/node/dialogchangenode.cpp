/*
 * Loads a node into the inherited form and writes back what was edited. An attempt first checks
 * the attributes and settles what work would be lost, and only then writes, in a fixed order:
 * attributes, NodeId, type definition, modelling rule. The shown values tell which of the last
 * three were edited, and m_edit gathers the touched models and changed nodes for the report. A
 * refusal in a later step does not undo the earlier ones, so the signals depend on m_bWritten and
 * not on the outcome.
 */
#include "dialogchangenode.h"

#include "core/symbolicnamevalidator.h"
#include "nodes/awaitedreferences.h"
#include "nodes/forwardreferences.h"
#include "nodes/nodeclasses.h"
#include "nodes/uadatatype.h"
#include "services/checks/abstracttypes.h"
#include "services/edits/partsthatgo.h"
#include "services/edits/typeusers.h"
#include "services/instances/childreferences.h"
#include "services/models/modeldependencies.h"
#include "services/models/namespacebounds.h"
#include "widgets/choosers/dialogwidgettype.h"
#include "widgets/fields/dialogwidgetnodeclass.h"
#include "widgets/fields/dialogwidgetnodeid.h"
#include "widgets/fields/dialogwidgetqualifiedname.h"

#include <QCheckBox>
#include <QComboBox>
#include <QFormLayout>
#include <QPushButton>

DialogChangeNode::DialogChangeNode(ZuVideNode *node, QWidget *parent)
    : DialogNodeManagement(node, parent)
{
    setWindowTitle(tr("Modify Node"));
    hideLayout();
    readSelecetedNode();
}

void DialogChangeNode::hideLayout()
{
    m_pForm->setRowVisible(m_pReferenceType, false);
    m_pForm->setRowVisible(m_pModelParent, false);
    m_pAddButton->setText(tr("Apply"));
    m_pNodeClass->setEnabled(false);
    // The node already has a NodeId, which must not be replaced by a generated one.
    m_pAutoNodeId->setChecked(false);
    m_pAutoNodeId->setEnabled(false);
}

void DialogChangeNode::readSelecetedNode()
{
    m_pNodeClass->setNodeClass(m_pNode->nodeClass());
    m_pSameName->setChecked(m_pNode->displayName().text() == m_pNode->browseName().name());
    m_pNodeId->setNodeId(m_pNode->nodeId());
    // The chooser needs the right root before it is given the type below.
    rootTypeDefinitions(m_pNode->isProperty());
    m_pTypeDefinition->setNodeId(m_pNode->typeDefinitionId());
    setModellingRule(m_pNode->modellingRule());
    m_attributes->load(m_pNode);

    // Read back from the fields instead of the node, so that a value which a field returns
    // differently from the node does not count as an edit.
    m_shownNodeId = m_pNodeId->nodeId();
    m_shownTypeDefinition = m_pTypeDefinition->nodeId();
    m_iShownRule = m_pModellingRule->currentIndex();
}

QString DialogChangeNode::attempt()
{
    QString failure = checkAttributes();
    if (!failure.isEmpty())
        return failure;
    const bool becomesAbstract
        = (m_pNode->nodeClass() & NodeClasses::Types) && m_attributes->becomesAbstract();
    // Filled by lostWork() as a side effect, then handed to foresee().
    PartsThatGo parts;
    // Both refusals come before the first write, so the message holds.
    if ((becomesAbstract && !AbstractTypes::mayBecomeAbstract(m_pNode))
        || !lostWork(parts).mayGo(windowTitle()))
        return tr("Nothing was changed.");
    // Starts a fresh edit, dropping what a former attempt had gathered.
    m_edit.emplace();
    m_edit->foresee(parts.found());
    changeAttributes();
    failure = changeNodeId();
    if (failure.isEmpty())
        failure = changeReferences();
    // Also reached after a failure, because the attributes or the NodeId may have been written by
    // then.
    if (m_bWritten)
        m_edit->touchInstances(m_pNode);
    const QList<ZuVideNode *> instances = m_edit->report();
    if (m_bWritten) {
        m_edit->noteChanged(m_pNode);
        for (ZuVideNode *node : m_edit->changedNodes())
            emit modelModified(node, node, true);
        emit instancesUpdated(instances);
    }
    return failure;
}

QString DialogChangeNode::checkAttributes() const
{
    if (m_attributes->hasEmptiedName())
        return tr("Failed: BrowseName and DisplayName cannot be empty.");
    const quint16 own = m_pNode->nodeId().namespaceIndex();
    if (m_attributes->hasNewBrowseName()) {
        // A node without a parent is checked with a null parent and a null reference type.
        const UaReference *holder = parentReference(m_pNode);
        const QString failure = checkName(m_pNode, holder ? holder->source() : nullptr,
                                          holder ? holder->referenceType() : UaNodeId(), own);
        if (!failure.isEmpty())
            return failure;
    }
    if (!m_attributes->changesFollowers())
        return checkUnlocked({ own });
    // Followers are changed along with the node and may lie in other models, so all of these
    // models must be unlocked, not just the node's own.
    QList<quint16> models{ own };
    for (const ZuVideNode *follower : NodeEdit::followersOf(m_pNode))
        models.append(follower->nodeId().namespaceIndex());
    const QString failure = checkUnlocked(models);
    return failure.isEmpty() ? checkDataType(own) : failure;
}

EnteredWork DialogChangeNode::lostWork(PartsThatGo &parts) const
{
    const UaNodeId chosen = m_pTypeDefinition->nodeId();
    const bool hasNewType = chosen != m_shownTypeDefinition;
    // When the choice was not edited, the node's actual type counts, not what the field shows.
    const UaNodeId type = hasNewType ? chosen : m_pNode->typeDefinitionId();
    if (hasNewType)
        parts.assumeRetyped(m_pNode, type);
    // The shape is judged against the type that the node will have, so a new type definition and
    // edited value attributes are weighed together.
    if (m_pNode->nodeClass() & NodeClasses::Values)
        parts.assumeReshaped(m_pNode, type, m_attributes->editedShape(m_pNode));
    EnteredWork work = EnteredWork::lostWith(parts);
    if (m_attributes->takesValueOf(m_pNode))
        work.addOwnValueOf(m_pNode);
    return work;
}

void DialogChangeNode::changeAttributes()
{
    // Null unless a data type gets a new BrowseName, which skips both renaming steps below.
    auto *renamedType
        = m_attributes->hasNewBrowseName() ? dynamic_cast<UaDataType *>(m_pNode) : nullptr;
    if (renamedType && !forwardTargets(renamedType, BaseNodeId::HasEncoding).isEmpty()) {
        const UaQualifiedName name = m_attributes->enteredBrowseName();
        m_edit->renameDescriptions(renamedType, name,
                                   SymbolicNameValidator().repalceInvalidChars(name.name()));
    }
    // Must come before fillBaseNode(), while the node still has its former attributes.
    m_edit->remember(m_pNode);
    // Assigned and not combined with the old value, which also resets the flag left by a former
    // attempt.
    m_bWritten = m_attributes->fillBaseNode(m_pNode);
    if (m_bWritten)
        m_edit->touchWithFollowers(m_pNode);
    if (renamedType)
        DataTypeEdit::nameDefinition(renamedType);
}

QString DialogChangeNode::checkNodeId(const UaNodeId &nodeId) const
{
    if (nodeId.isNull() || !m_pNodeId->isValid())
        return tr("Failed: Missing parameter NodeId.");
    // The node's own NodeId does not get here, as changeNodeId() returns early when the field is
    // unchanged.
    if (ZuVideNode::findNode(nodeId))
        return tr("New NodeId allready exists. ");
    if (AwaitedReferences::isReserved(nodeId))
        return tr("Failed: A model names this NodeId for a node that is missing.");

    const quint16 model = nodeId.namespaceIndex();
    // A new NodeId also alters what other models store about the node, so the target model, the
    // referring models and those of the type's users must all be unlocked.
    ModifiedNamespaceList models;
    models.addNamespace(model);
    ModelDependencies::addReferringModels(m_pNode, models);
    QString failure
        = checkUnlocked(models.namespaces() + TypeUsers({ m_pNode }).models().namespaces());
    if (!failure.isEmpty() || model == m_pNode->nodeId().namespaceIndex())
        return failure;

    // Within its own namespace the node can take any free NodeId; a move must stay between the
    // bounds. With a lowest of 2 and a highest of 4, the indexes 2 to 4 pass, while 1 and 5 are
    // refused.
    const NamespaceBounds bounds = NamespaceBounds::ofUnchanged(m_pNode);
    if (model < bounds.lowest)
        return tr("Failed: The node needs the model %1.")
            .arg(UaNodeId::namespaceUri(bounds.lowest));
    if (model > bounds.highest)
        return tr("Failed: The model %1 needs the node.")
            .arg(UaNodeId::namespaceUri(bounds.highest));
    return {};
}

QString DialogChangeNode::changeNodeId()
{
    const UaNodeId nodeId = m_pNodeId->nodeId();
    if (nodeId == m_shownNodeId)
        return {};
    if (QString failure = checkNodeId(nodeId); !failure.isEmpty())
        return failure;

    // Copied before the change, because the data type and the parts below still need the old
    // namespace.
    const UaNodeId formerId = m_pNode->nodeId();
    m_edit->setNodeId(m_pNode, nodeId);
    if (auto *type = dynamic_cast<UaDataType *>(m_pNode))
        m_edit->followMove(type, formerId);
    for (ZuVideNode *part : m_pNode->modelChildren()) {
        // When the node moves from namespace 2 to 3, its parts in 2 go along, while a part in 4
        // belongs to another model and stays there.
        if (part->nodeId().namespaceIndex() == formerId.namespaceIndex())
            m_edit->moveToNamespace(part, nodeId.namespaceIndex());
    }
    // Should a later step fail, the next attempt must not take this NodeId for an edit, or
    // checkNodeId() would find it in use by the node itself.
    m_shownNodeId = nodeId;
    m_bWritten = true;
    return {};
}

QString DialogChangeNode::changeReferences()
{
    if (const UaNodeId type = m_pTypeDefinition->nodeId(); type != m_shownTypeDefinition) {
        m_edit->rememberParts(m_pNode);
        if (QString failure
            = replaceReference(BaseNodeId::HasTypeDefinition, m_pNode->typeDefinitionId(), type);
            !failure.isEmpty())
            return failure;
        // Noted at once, so that a refused modelling rule does not make the next attempt replace
        // the type again.
        m_shownTypeDefinition = type;
    }
    if (m_pModellingRule->currentIndex() == m_iShownRule)
        return {};
    QString failure
        = replaceReference(BaseNodeId::HasModellingRule, m_pNode->modellingRule(), modellingRule());
    if (failure.isEmpty())
        m_iShownRule = m_pModellingRule->currentIndex();
    return failure;
}

QString DialogChangeNode::replaceReference(const UaNodeId &type, const UaNodeId &oldTarget,
                                           const UaNodeId &newTarget)
{
    const quint16 own = m_pNode->nodeId().namespaceIndex();
    // A reference is counted to the higher of the two namespaces: a node in 2 with a target in 0
    // gives 2, a node in 1 with a target in 3 gives 3.
    const quint16 oldModel = qMax(own, oldTarget.namespaceIndex());
    QString failure = checkUnlocked({ oldModel });
    if (!failure.isEmpty())
        return failure;

    delete m_pNode->reference(oldTarget, type, false); // it must not count against the new one
    if (!newTarget.isNull())
        failure = addReference(m_pNode, newTarget, type);
    if (!failure.isEmpty()) {
        // Puts back the reference deleted above, so that a refusal leaves the node with its old
        // target.
        if (!oldTarget.isNull())
            m_pNode->addReference(oldTarget, type);
        return failure;
    }
    m_edit->touch(oldModel);
    m_edit->touch(qMax(own, newTarget.namespaceIndex()));
    m_bWritten = true;
    return {};
}

#include "moc_dialogchangenode.cpp"
