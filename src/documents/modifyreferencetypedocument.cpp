#include "modifyreferencetypedocument.h"

#include "documents/formfields.h"
#include "project/modellocking.h"
#include "services/nodeedit.h"
#include "services/referenceediting.h"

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

/// Else nodes would no longer be parts of their parents.
QString ModifyReferenceTypeDocument::refusal() const
{
    const auto aggregates = [](const ZuVideNode *type) {
        return ZuVideNode::isTypeOrSubtype(type->nodeId(), BaseNodeId::Aggregates);
    };
    if (parentNode() && changes().has(&FormValues::parent) && aggregates(node())
        && !aggregates(parentNode())) {
        if (const UaReference *use = ReferenceEditing::findAnyOf(node()->nodeId())) {
            return tr("%1 has to stay below Aggregates while it or a subtype is in use. It leads "
                      "to "
                      "%2 (%3).")
                .arg(node()->displayName().text(),
                     use->target() ? use->target()->displayName().text() : QString(),
                     use->targetNodeId().toString());
        }
    }
    return AbstractReferenceDocument::refusal();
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
    emit typeModified(type);
    if (type && type->nodeId().namespaceIndex() != oldNamespace)
        emit typeMoved(oldNamespace, type);
    return type;
}

#include "moc_modifyreferencetypedocument.cpp"
