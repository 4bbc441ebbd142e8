/*
 * Shows references as rows and turns the edited rows back into changes of the node. A snapshot of
 * the shown references is kept: one without a matching row counts as removed, and a row without a
 * matching reference of the node counts as new. addChangesTo, refusal and apply all rest on this
 * comparison, so showAdditionalReferences has to fill the snapshot before them. Only apply changes
 * the node, and it repeats none of the checks in refusal. For types, a second list remembers which
 * rows the type gave, so that they can be exchanged when another type is chosen.
 */
#include "referencestable.h"

#include "nodes/awaitedreferences.h"
#include "nodes/zuvidenode.h"
#include "project/modellocking.h"
#include "services/checks/childnames.h"
#include "services/checks/modelrefusals.h"
#include "services/edits/nodedeletion.h"
#include "services/edits/nodeedit.h"
#include "services/edits/referenceediting.h"
#include "services/instances/childreferences.h"
#include "services/instances/instantiator.h"
#include "tables/awaitedreferencenode.h"
#include "tables/referencenode.h"
#include "tables/referencesmodel.h"
#include "widgets/choosers/dialogbrowsenode.h"
#include "widgets/wrongtexts.h"

#include <QSet>

#include <algorithm>

/// Those that start at the node and for which nothing stands in.
static QList<AwaitedReference> shownAwaited(const ZuVideNode *node)
{
    // Filling the table and removeAwaited need the same filter, or a reference that never had a
    // row would be taken for a removed one.
    QList<AwaitedReference> awaited = AwaitedReferences::ofNode(node);
    awaited.removeIf([](const AwaitedReference &reference) {
        return reference.linkType || !reference.startsAtNode || reference.standIn;
    });
    return awaited;
}

ReferencesTable::ReferencesTable(QWidget *parent)
    : DocumentTable(parent)
{
    connect(this, &QTreeView::clicked, this, &ReferencesTable::sltReferenceClicked);
}

void ReferencesTable::setReferencesModel(ReferencesModel *model)
{
    // With nothing given, a later showReferencesOfType treats the rows of this model as the user's
    // and carries them over.
    m_lstGiven.clear();
    setTableModel(model);
    setModified(false);
}

static std::pair<UaNodeId, UaNodeId> endsOf(const ReferenceNode *row)
{
    return { row->refType()->nodeId(), row->target()->nodeId() };
}

// Exchanges the rows of the former type for those of the new one and keeps the rest. If the user
// added X and the new type gives X too, the user's row is dropped as a duplicate, but X also
// leaves the given list, so the next change of type still carries it over.
void ReferencesTable::showReferencesOfType(ZuVideNode *type, quint16 namespaceIndex)
{
    auto *model = new ReferencesModel(type, namespaceIndex);
    QList<std::pair<UaNodeId, UaNodeId>> given;
    for (const ReferenceNode *row : model->references())
        given.append(endsOf(row));
    for (ReferenceNode *row : rows()) {
        // Each row uses up one entry, so a second equal row is not taken for a given one. The
        // former type is asked first, as its rows must not use up entries of the new type.
        if (m_lstGiven.removeOne(endsOf(row)) || given.removeOne(endsOf(row)))
            continue;
        (void)tableModel()->root()->takeNodes(row->row(), 1);
        // Goes before the last row, which has to stay last.
        model->root()->insertNode(row, model->childrenCount() - 1);
        model->setModified(true); // or OK would not check it
    }
    m_lstGiven = given;
    setTableModel(model);
}

void ReferencesTable::showAdditionalReferences(const ZuVideNode *node, quint16 namespaceIndex)
{
    m_lstShownReferences = referencesInView(node, ReferenceView::References);
    auto *model = new ReferencesModel(namespaceIndex);
    for (const UaReference *reference : std::as_const(m_lstShownReferences))
        model->addReference(reference->referenceType(), reference->target());
    for (const AwaitedReference &awaited : shownAwaited(node))
        model->addAwaitedReference(awaited.type, awaited.otherId);
    setReferencesModel(model);
}

QList<ReferenceNode *> ReferencesTable::rows() const
{
    const auto *model = static_cast<const ReferencesModel *>(tableModel());
    return model ? model->references() : QList<ReferenceNode *>();
}

// With A and B shown and rows for A and C, B leaves the children and C is added. Without a node,
// every row counts as new.
void ReferencesTable::addChangesTo(QList<PlannedChild> &children, const ZuVideNode *node) const
{
    QSet<const UaReference *> staying;
    QList<PlannedChild> added;
    for (const ReferenceNode *row : rows()) {
        const UaNodeId type = row->refType()->nodeId();
        if (auto *known = node ? node->reference(row->target()->nodeId(), type, false) : nullptr)
            staying.insert(known);
        else
            added.append(PlannedChild::asItIs(row->target(), type));
    }
    for (const QPointer<UaReference> &shown : m_lstShownReferences) {
        if (!shown || staying.contains(shown))
            continue;
        children.removeIf([&shown](const PlannedChild &child) {
            return child.node && child.node == shown->target()
                && child.referenceType == shown->referenceType();
        });
    }
    children += added;
}

/// Of all that the table shows, only a history configuration has its place by its reference here.
static QString removalRefusal(const QList<QPointer<UaReference>> &shown,
                              const QList<ReferenceNode *> &rows)
{
    // A row with the same target is enough, whatever its type, so the reference type may be
    // changed.
    for (const UaReference *reference : shown) {
        ZuVideNode *target = reference ? reference->target() : nullptr;
        if (target
            && Instantiator::isHistoricalDataConfiguration(target, reference->referenceType())
            && !NodeDeletion::belongsElsewhere(reference)
            && std::ranges::find(rows, target, &ReferenceNode::target) == rows.end()) {
            return ReferencesTable::tr("%1 would stand nowhere without its reference. Select it "
                                       "in the tree and use Delete Node.")
                .arg(target->displayName().text());
        }
    }
    return {};
}

// Looks at removals first, then at new rows. References that the node has already are passed over,
// so an old one cannot block the document.
QString ReferencesTable::refusal(const PlannedChild &source, quint16 namespaceIndex) const
{
    if (QString reason = removalRefusal(m_lstShownReferences, rows()); !reason.isEmpty())
        return reason;
    for (const ReferenceNode *row : rows()) {
        const ZuVideNode *target = row->target();
        const UaNodeId type = row->refType()->nodeId();
        if (source.node && source.node->reference(target->nodeId(), type, false))
            continue;
        if (hasFieldOfItsOwn(type))
            return ModelRefusals::hasField(row->refType());
        if (QString reason
            = ModelRefusals::misplaced(source, PlannedChild::asItIs(target, type), type);
            !reason.isEmpty())
            return reason;
        // The higher of the two models stores the reference. With the node in 2 and the target in
        // 3 that is 3: this model must be editable, and a reference type from 4 is refused.
        const quint16 storing = qMax(namespaceIndex, target->nodeId().namespaceIndex());
        if (!ModelLocking::createInstace()->canEditModel(storing))
            return ModelRefusals::locked(target, storing);
        if (type.namespaceIndex() > storing) {
            return ModelRefusals::tooLow(row->refType()->displayName().text(), storing,
                                         type.namespaceIndex());
        }
    }
    return {};
}

// Stops at the first no; rows confirmed before it stay confirmed.
bool ReferencesTable::confirmTypes() const
{
    for (ReferenceNode *row : rows()) {
        if (row->hasDoubtfulType() && !DialogBrowseNode::confirmAbstractType())
            return false;
        row->confirmType();
    }
    return true;
}

// Sorts all rows into known and new before it erases or draws anything, so the comparison sees the
// node as it was. True only if a reference was erased or drawn.
bool ReferencesTable::apply(ZuVideNode *node, NodeEdit &edit) const
{
    const auto *model = static_cast<const ReferencesModel *>(tableModel());
    if (!model)
        return false;
    for (ReferenceNode *row : model->references())
        row->setSource(node);

    QSet<const UaReference *> staying;
    QList<const ReferenceNode *> newRows;
    bool isChanged = false;
    for (const ReferenceNode *row : model->references()) {
        if (auto *known = node->reference(row->target()->nodeId(), row->refType()->nodeId(), false))
            staying.insert(known);
        else
            newRows.append(row);
    }
    for (const QPointer<UaReference> &shown : m_lstShownReferences) {
        // No row can stand for a reference whose type is not loaded.
        if (shown && !staying.contains(shown) && ZuVideNode::findNode(shown->referenceType())) {
            edit.eraseReference(shown);
            isChanged = true;
        }
    }
    removeAwaited(node);
    for (const ReferenceNode *row : std::as_const(newRows)) {
        if (edit.drawReference(node, row->target(), row->refType()->nodeId()))
            isChanged = true;
    }
    return isChanged;
}

/// Gives up those whose rows were removed.
void ReferencesTable::removeAwaited(ZuVideNode *node) const
{
    // Needs a model, which apply has checked before the call.
    const auto rows = tableModel()->children<AwaitedReferenceNode>();
    for (const AwaitedReference &awaited : shownAwaited(node)) {
        const bool hasRow = std::ranges::any_of(rows, [&awaited](const AwaitedReferenceNode *row) {
            return row->referenceTypeId() == awaited.type && row->targetId() == awaited.otherId;
        });
        if (!hasRow)
            ReferenceEditing::removeAwaited(node, awaited);
    }
}

void ReferencesTable::sltReferenceClicked(const QModelIndex &index)
{
    auto *row = AbstractModelNode::of<ReferenceNode>(index);
    if (!row) {
        clearSelection();
    } else if (index.column() == ReferenceNode::RemoveColumn && isClickable(index)) {
        // The last row is emptied instead of removed, so that the table keeps one to fill in.
        // Marks for its wrong texts must go with the old content.
        if (row->isLast()) {
            row->clear();
            WrongTexts::of(tableModel())->forgetRow(index);
        } else {
            tableModel()->removeModelNode(index);
        }
        setModified(true);
    }
}

#include "moc_referencestable.cpp"
