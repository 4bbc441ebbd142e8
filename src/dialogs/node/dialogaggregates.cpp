/*
 * Lists the aggregate functions found in the address space, with a tick at those that the node
 * organizes, and on accept() brings the Organizes references in line with the ticks. Boxes and
 * functions are matched by position, so m_lstFunctions must keep its order after the constructor
 * has added the boxes.
 */
#include "dialogaggregates.h"

#include "nodes/zuvidenode.h"
#include "services/edits/referenceediting.h"
#include "widgets/buttonrow.h"
#include "widgets/checklist.h"

#include <QVBoxLayout>

static QList<ZuVideNode *> aggregateFunctions()
{
    const UaNodeId aggregateFunctionType(2340, 0);
    const ZuVideNode *type = ZuVideNode::findNode(aggregateFunctionType);
    if (!type)
        return {};
    QList<ZuVideNode *> functions;
    for (const QPointer<UaReference> &reference : type->references()) {
        // The instances point to their type, so the functions are the sources of the
        // HasTypeDefinition references that end here. The type's other references are passed over.
        if (reference->referenceType() == BaseNodeId::HasTypeDefinition
            && reference->target() == type && reference->source())
            functions.append(reference->source());
    }
    return functions;
}

DialogAggregates::DialogAggregates(ZuVideNode *node, QWidget *parent)
    : QDialog(parent)
    , m_pNode(node)
    , m_lstFunctions(aggregateFunctions())
    , m_pList(new CheckList)
{
    setWindowTitle(tr("Select Aggregates"));
    for (const ZuVideNode *function : std::as_const(m_lstFunctions))
        m_pList->addBox(function->browseName().name(), referenceTo(function));
    auto *layout = new QVBoxLayout(this);
    layout->addWidget(m_pList);
    addButtonRow(this, layout);
}

UaReference *DialogAggregates::referenceTo(const ZuVideNode *function) const
{
    return m_pNode->reference(function->nodeId(), BaseNodeId::Organizes, false);
}

void DialogAggregates::accept()
{
    for (qsizetype row = 0; row < m_lstFunctions.size(); ++row) {
        ZuVideNode *function = m_lstFunctions.at(row);
        // Looked up anew, so that the decision rests on the references of this moment. A ticked
        // function that already has one is left alone.
        UaReference *reference = referenceTo(function);
        if (!m_pList->isChecked(row))
            ReferenceEditing::remove(reference);
        else if (!reference)
            ReferenceEditing::add(m_pNode, function, BaseNodeId::Organizes);
    }
    QDialog::accept();
}

#include "moc_dialogaggregates.cpp"
