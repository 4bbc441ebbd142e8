/*
 * Edits a reference type and guards the hierarchy when it gets another parent. refusal() asks
 * parentRefusal() first, which looks at the references in use, and falls back on the base class's
 * checks. create() then applies the edit and signals the change, and after it a move to another
 * namespace.
 */
#include "modifyreferencetypedocument.h"

#include "documents/formfields.h"
#include "project/modellocking.h"
#include "services/edits/nodeedit.h"
#include "services/edits/referenceediting.h"

ModifyReferenceTypeDocument::ModifyReferenceTypeDocument(ZuVideNode *referenceType, QWidget *parent)
    : AbstractReferenceDocument(parent)
{
    load(referenceType);
}

void ModifyReferenceTypeDocument::reset()
{
    setType();
    const bool editable = ModelLocking::createInstace()->canEditNode(node());
    setTypeEnabled(editable);
    form()->setParentEnabled(editable);
}

QString ModifyReferenceTypeDocument::refusal() const
{
    const QString reason
        = changes().has(&FormValues::parent) && parentNode() ? parentRefusal() : QString();
    return reason.isEmpty() ? AbstractReferenceDocument::refusal() : reason;
}

/// What was a part of its parent stays one, and no node becomes a part of itself.
QString ModifyReferenceTypeDocument::parentRefusal() const
{
    const QString name = node()->displayName().text();
    // True when the type is below the given one now and would not be under the new parent.
    // HasComponent moved below HasChild leaves Aggregates, as HasChild stands above it; moved
    // below HasProperty it does not.
    const auto leaves = [this](BaseNodeId type) {
        return ZuVideNode::isTypeOrSubtype(node()->nodeId(), type)
            && !ZuVideNode::isTypeOrSubtype(parentNode()->nodeId(), type);
    };
    if (leaves(BaseNodeId::Aggregates)) {
        if (const UaReference *use = ReferenceEditing::findAnyOf(node()->nodeId())) {
            // The target may not be loaded; its name is then empty, and its NodeId still tells
            // where the reference leads.
            return tr("%1 has to stay below Aggregates while it or a subtype is in use. "
                      "It leads to %2 (%3).")
                .arg(name, use->target() ? use->target()->displayName().text() : QString(),
                     use->targetNodeId().toString());
        }
    }
    // Asked on entering HasChild alone. Organizes may lead in a circle, but below HasChild the
    // same references would make a node its own part.
    if (ZuVideNode::isTypeOrSubtype(parentNode()->nodeId(), BaseNodeId::HasChild)
        && !ZuVideNode::isTypeOrSubtype(node()->nodeId(), BaseNodeId::HasChild)) {
        if (const UaReference *use = ReferenceEditing::findCircleOf(node()->nodeId())) {
            return tr("%1 cannot come below HasChild, because %2 (%3) would be a part of itself.")
                .arg(name, use->target()->displayName().text(), use->targetNodeId().toString());
        }
    }
    return {};
}

ZuVideNode *ModifyReferenceTypeDocument::create()
{
    const quint16 oldNamespace = node()->nodeId().namespaceIndex();
    NodeEdit edit;
    if (changes().has(&FormValues::parent))
        applyParent(edit);
    readType(edit);
    finishEdit(edit);

    const QPointer type = node();
    // A slot may delete the type, hence the QPointer and the second test before typeMoved().
    emit typeModified(type);
    if (type && type->nodeId().namespaceIndex() != oldNamespace)
        emit typeMoved(oldNamespace, type);
    return type;
}

#include "moc_modifyreferencetypedocument.cpp"
