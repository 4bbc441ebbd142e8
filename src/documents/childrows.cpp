/*
 * Fills the Children table from a node's references or a type's declarations, and writes the
 * edited rows back to the node. m_lstShownChildren pairs the shown references with their rows
 * through guarded pointers, so a deleted row reads as null and its child counts as removed.
 * showChildren() builds that list, and the functions that change the type, take children back or
 * apply the rows work from it. On applying, children move to their namespaces first, then copies
 * are made, removed children go, and the remaining rows are written.
 */
#include "childrows.h"

#include "core/trace.h"
#include "documents/childrentable.h"
#include "documents/rowfactory.h"
#include "documents/rowwriter.h"
#include "nodes/leaders.h"
#include "nodes/nodeclasses.h"
#include "services/checks/propertyparts.h"
#include "services/edits/nodedeletion.h"
#include "services/edits/nodeedit.h"
#include "services/instances/additionalreferences.h"
#include "services/instances/childreferences.h"
#include "services/instances/declarationlinks.h"
#include "services/instances/declaredplaces.h"
#include "services/instances/instantiator.h"
#include "services/models/editablemodel.h"
#include "services/values/valuefit.h"
#include "tables/modelnode.h"
#include "tables/nodedocumentmodelinstance.h"

#include <QSet>

#include <algorithm>
#include <optional>
#include <set>

using namespace Qt::StringLiterals;

namespace {

NodeDocumentModel *newModel(ZuVideNode::NodeClass parentClass, quint16 namespaceIndex,
                            quint16 lowestNamespace, bool typeMode)
{
    return typeMode ? new NodeDocumentModel(parentClass, namespaceIndex, lowestNamespace)
                    : new NodeDocumentModelInstance(parentClass, namespaceIndex, lowestNamespace);
}

void addBeforeEmptyRow(NodeDocumentModel *model, ModelNode *row)
{
    // The last row is the empty one for typing, so with three rows the new one gets position 2 and
    // the empty one moves to 3.
    model->root()->insertNode(row, model->childrenCount() - 1);
}

void traceDeletion(const UaReference *reference)
{
    const ZuVideNode *child = reference->target();
    const ZuVideNode *type = ZuVideNode::findNode(reference->referenceType());
    Trace::writeLine(
        u"Deleting node %1 (%2:%3) referenced with %4"_s.arg(
            child->browseName().name(), QString::number(child->nodeId().namespaceIndex()),
            child->nodeId().identifierString(), type ? type->browseName().name() : QString()),
        Trace::Info);
}

/// The child whose parts and values the new row gets; null when it is no copy, or of another type.
ZuVideNode *originalOf(const ModelNode *row)
{
    // A row with a baseNode() is a child already and so no copy. Class and type are compared as
    // the row has them now: a copied row that was given another type is created as a plain new
    // child, without the original's parts.
    ZuVideNode *original = row->baseNode() ? nullptr : row->copiedChild();
    return original && row->isOfClass(NodeClasses::Instances)
            && original->nodeClass() == row->attributes().nodeClass
            && original->typeDefinitionId() == row->attributes().typeDefinitionId
        ? original
        : nullptr;
}

/// False for a type that its declarations forbid: then the checks take the row for another child.
bool mayHaveTypeOf(const ZuVideNode *child, const ModelNode *row)
{
    // A child without leaders passes, since all_of() is true for an empty list.
    return std::ranges::all_of(leadersOf(child), [row](const ZuVideNode *leader) {
        return typeFits(row->attributes().typeDefinitionId, leader->typeDefinitionId());
    });
}

/// The parts are those of the instance that has the child; null for a type or declaration.
ModelNode *rowFor(const UaReference *reference, const RowFactory::InstanceParts *parts,
                  DeclaredPlaces &places)
{
    ZuVideNode *child = reference->target();
    ModelNode *row = parts ? parts->rowFor(child)
                           : RowFactory::forDeclaration(reference->source(), child, places);
    row->setReferenceType(reference->referenceType());
    // Filling the row must not look like an edit: apply() skips unchanged rows, and
    // takeEditedRows() would otherwise carry this one over to another type.
    row->markUnchanged();
    return row;
}

/// That of the child, and those of the parts for which it stands: a lower model may have renamed
/// the one, and a type may name what fills a placeholder of another.
void addNames(const ZuVideNode *child, const DeclaredPlace &place, std::set<UaQualifiedName> &names)
{
    names.insert(child->browseName());
    if (const DeclaredPlace::Part *part = place.partFor(child))
        names.insert(part->declaration->browseName());
    for (const ZuVideNode *leader : leadersOf(child)) {
        const DeclaredPlace::Part *part = place.part(leader->browseName());
        // An equal name is not enough, as the part of that name may come from another declaration
        // than this leader.
        if (part && part->isDeclaredBy(leader))
            names.insert(part->declaration->browseName());
    }
}

/// What the child becomes when the node that has it gets that type.
void showRowWithType(ModelNode *row, const UaNodeId &typeId, DeclaredPlaces &places)
{
    const ZuVideNode *child = row->baseNode();
    const ZuVideNode *node = child->modelParent();
    const DeclaredPlace::Part *present = node ? places.placeOf(node).partFor(child) : nullptr;
    const DeclaredPlace::Part *other
        = present ? places.placeIfTyped(node, typeId).partFor(child) : nullptr;
    // The row changes only when the child is a part both of its place as it is and of the place
    // with the new type; a child without a model parent has neither.
    if (!other)
        return;
    row->showAsPart(*present, *other, places);
    row->markUnchanged();
}

/// The other parts get their references with the instance to which they belong.
bool hasReferencesOfItsOwn(ZuVideNode *child)
{
    return !child->hasModelParent() || Instantiator::isOptionalPlaceHolder(child)
        || Instantiator::isMandatoryPlaceHolder(child);
}

} // namespace

bool ChildRows::standsForChild(const ModelNode *row)
{
    const bool hasName
        = !row->symbolicName().isEmpty() || !row->attributes().displayName.text().isEmpty();
    return hasName && row->attributes().nodeClass != ZuVideNode::NoClass;
}

ChildRows::ChildRows(ChildrenTable *table)
    : m_pTable(table)
    , m_optionalParts(table)
{}

void ChildRows::showChildren(ZuVideNode *node, const UaNodeId &typeId, quint16 namespaceIndex,
                             bool typeMode)
{
    m_optionalParts.clear();
    m_pShownNode = node;
    m_shownTypeId = typeId;
    m_bTypeMode = typeMode;
    m_lstShownChildren.clear();
    m_setGoingAlong.clear();
    NodeDocumentModel *model
        = newModel(node->nodeClass(), namespaceIndex, node->nodeId().namespaceIndex(), typeMode);
    const bool isOtherType = typeId != node->typeDefinitionId();
    DeclaredPlaces places;
    const RowFactory::InstanceParts parts(node, typeId);
    std::set<UaQualifiedName> names;
    for (const auto &reference : referencesInView(node, ReferenceView::Children)) {
        ZuVideNode *child = reference->target();
        // A skipped child gets no entry in the list, so its missing row is not taken for a
        // removal. plannedChildren() still finds it through the node's references.
        if (typeMode && !(child->nodeClass() & NodeClasses::Members))
            continue;
        // A child goes when it has a declared place that the new type does not keep, or when the
        // node becomes a property and PropertyParts does not let the child stay. One without a
        // declared place stays with any other type.
        const bool goes = isOtherType
            && ((places.hasPlace(child) && !places.placeIfTyped(node, typeId).keeps(child))
                || (typeId == BaseNodeId::PropertyType && !PropertyParts::mayStay(reference)));
        if (goes) {
            // Without a row the entry counts as removed, so apply() drops the child or its
            // reference. A row that is typed for it later can still take it back.
            m_lstShownChildren.append({ .reference = reference, .row = {}, .isUndeclared = true });
            continue;
        }
        ModelNode *row = rowFor(reference, typeMode ? nullptr : &parts, places);
        if (isOtherType)
            showRowWithType(row, typeId, places);
        addBeforeEmptyRow(model, row);
        m_lstShownChildren.append({ .reference = reference, .row = row });
        if (isOtherType)
            addNames(child, places.placeIfTyped(node, typeId), names);
    }
    // The mark is set before the parts of the new type come in, so it covers the rows of existing
    // children alone.
    model->markUnchanged();
    if (isOtherType) {
        for (ModelNode *row :
             RowFactory::fromType(ZuVideNode::findNode(typeId), namespaceIndex, typeMode, names))
            addBeforeEmptyRow(model, row);
    }
    // The lambda holds this object, so the connection has to end with it even where the model
    // lives longer; m_context as the receiver sees to that.
    QObject::connect(model, &NodeDocumentModel::sigRowNamed, &m_context,
                     [this](ModelNode *row) { proposeTypes(row); });
    m_pTable->setTableModel(model);
    m_pTable->setModified(isOtherType);
}

void ChildRows::showWithType(const UaNodeId &typeId, quint16 namespaceIndex)
{
    QList<QPointer<UaReference>> removed;
    // Collects what the user removed, not what the type took away: an undeclared child counts only
    // if it was marked as removed before. References are kept because showChildren() builds the
    // list anew.
    for (const ShownChild &shown : std::as_const(m_lstShownChildren)) {
        if (!stays(shown) && (shown.isRemoved || !shown.isUndeclared))
            removed.append(shown.reference);
    }
    // Edited rows and chosen parts leave the table before showChildren() gives it another model
    // and clears the optional parts.
    const QList<ModelNode *> edited = takeEditedRows();
    m_chosenParts.take(m_pTable, m_optionalParts);
    showChildren(m_pShownNode, typeId, namespaceIndex, m_bTypeMode);
    DeclaredPlaces places;
    const DeclaredPlace &place = places.placeIfTyped(m_pShownNode, typeId);
    for (ShownChild &shown : m_lstShownChildren) {
        if (removed.contains(shown.reference))
            removeAgain(shown, place);
    }
    for (ModelNode *row : edited) {
        // A typed row goes back into the table itself. The row of an existing child cannot, as
        // showChildren() made a new one for that child: this one takes the changes over, and the
        // old row is deleted. If the child has no row with this type, the changes are dropped.
        if (!row->baseNode()) {
            m_pTable->appendRow(row);
            continue;
        }
        const auto shown = std::ranges::find_if(m_lstShownChildren, [row](const ShownChild &each) {
            return each.row && each.row->baseNode() == row->baseNode();
        });
        if (shown != m_lstShownChildren.end())
            shown->row->takeChanges(*row);
        delete row;
    }
    const bool hasChosen
        = m_chosenParts.giveBack(m_pTable, m_optionalParts, place, places, namespaceIndex);
    // Matters when the choice returns to the node's own type: showChildren() then clears the mark,
    // although rows still hold edits.
    if (hasChosen || !edited.isEmpty())
        m_pTable->setModified(true);
}

void ChildRows::removeAgain(ShownChild &shown, const DeclaredPlace &place)
{
    const DeclaredPlace::Part *part = place.partFor(shown.reference->target());
    // A mandatory part of the new type keeps its row even though the user removed it earlier, and
    // so does a row that the table does not let go.
    if (shown.row
        && ((part && part->rule == BaseNodeId::Mandatory) || !m_pTable->isRemovable(shown.row)))
        return;
    // Without this mark the next change of type would put the loss of an undeclared child down to
    // the type, and bring back with a later type what the user had removed.
    shown.isRemoved = true;
    if (shown.row)
        m_pTable->removeRow(shown.row);
}

QList<ModelNode *> ChildRows::takeEditedRows()
{
    QList<ModelNode *> edited;
    // The loop runs over a list of its own, so rows can leave the model meanwhile. The position is
    // asked anew for each: once row 1 is taken, the former row 2 is at 1.
    for (ModelNode *row : m_pTable->rows()) {
        // Typed means that no child, declaration or override stands behind the row. Unchanged
        // parts that a type brought are left behind, as the next type brings its own.
        const bool isTyped = !row->baseNode() && !row->typeNode() && !row->isOverride();
        if (standsForChild(row) && (row->baseNode() ? row->isChanged() : isTyped)) {
            (void)m_pTable->tableModel()->root()->takeNodes(row->row(), 1);
            edited.append(row);
        }
    }
    return edited;
}

void ChildRows::showType(const ZuVideNode *type, ZuVideNode::NodeClass parentClass,
                         quint16 namespaceIndex, bool typeMode)
{
    const QList<ModelNode *> typed = takeEditedRows();
    m_chosenParts.take(m_pTable, m_optionalParts);
    m_optionalParts.clear();
    m_shownTypeId = type ? type->nodeId() : UaNodeId();
    NodeDocumentModel *model = newModel(parentClass, namespaceIndex, namespaceIndex, typeMode);
    // The parts of the type come first and the typed rows after them, all before the empty row.
    for (ModelNode *row : RowFactory::fromType(type, namespaceIndex, typeMode) + typed)
        addBeforeEmptyRow(model, row);
    m_pTable->setTableModel(model);
    DeclaredPlaces places;
    m_chosenParts.giveBack(m_pTable, m_optionalParts, places.placeOfInstance(m_shownTypeId), places,
                           namespaceIndex);
    m_pTable->setModified(true);
}

void ChildRows::forgetAside()
{
    m_aside.reset();
    m_chosenParts.clear();
}

void ChildRows::putAside(quint16 namespaceIndex)
{
    // The table hands its model over, so the rows live on and the row pointers in the copied list
    // stay valid while the table shows something else.
    m_aside = { m_pTable->takeTableModel(), m_shownTypeId,   namespaceIndex,
                m_lstShownChildren,         m_setGoingAlong, m_optionalParts };
    m_optionalParts.clear();
}

bool ChildRows::bringBack(const UaNodeId &typeId, quint16 namespaceIndex)
{
    if (!m_aside)
        return false;
    // Moved out before the reset, which would otherwise delete the model together with its rows.
    Aside aside = std::move(*m_aside);
    m_aside.reset();
    m_pTable->setTableModel(aside.model.release());
    m_shownTypeId = aside.typeId;
    m_lstShownChildren = aside.children;
    m_setGoingAlong = aside.goingAlong;
    m_optionalParts = aside.optionalParts;
    // This follows the restoring of the list and the set, because moving the rows fills
    // m_setGoingAlong anew and the old set would overwrite the result.
    if (namespaceIndex != aside.namespaceIndex)
        setNamespaceIndex(namespaceIndex);
    // The rows are in the table either way; false tells the caller that they belong to another
    // type than the wanted one.
    return aside.typeId == typeId;
}

void ChildRows::setNamespaceIndex(quint16 namespaceIndex)
{
    // moveRow() fills the set again for the new namespace, so a child that could follow to the
    // former one is not taken for one that can follow to this.
    m_setGoingAlong.clear();
    for (ModelNode *row : m_pTable->rows())
        moveRow(row, namespaceIndex);
    m_pTable->setModified(true);
}

void ChildRows::moveRow(ModelNode *row, quint16 namespaceIndex)
{
    const ZuVideNode *child = row->baseNode();
    // The node keeps its namespace until the rows are applied, so an equal one means that it moves
    // back. For a node in 2 that was set to 3, a part from 4 follows to 3, and shows 4 again once
    // the node is set back to 2.
    const bool returns = m_pShownNode && m_pShownNode->nodeId().namespaceIndex() == namespaceIndex;
    const bool stays = child && (returns || !goesAlong(child, m_pShownNode, namespaceIndex));
    // Parts with a model parent are not noted. For the noted ones goesAlong() has looked at the
    // bounds already, and isMovedByItself() relies on that.
    if (child && !stays && !child->hasModelParent())
        m_setGoingAlong.insert(child);
    row->setNamespaceIndex(stays ? child->nodeId().namespaceIndex() : namespaceIndex);
}

void ChildRows::takeBackChildren(quint16 namespaceIndex)
{
    if (!m_pShownNode)
        return;
    std::optional<RowFactory::InstanceParts> parts;
    DeclaredPlaces places;
    for (ShownChild &shown : m_lstShownChildren) {
        ModelNode *entered = newRowFor(shown);
        // A row with a type that the child's declarations forbid remains a new row, and the old
        // child counts as removed.
        if (!entered || !mayHaveTypeOf(shown.reference->target(), entered))
            continue;
        // The instance parts are made once, for the first child that needs them. In type mode they
        // stay unset, and rowFor() goes by the declaration.
        if (!m_bTypeMode && !parts)
            parts.emplace(m_pShownNode, m_shownTypeId);
        // With a row of its own again the child stays, so apply() updates it instead of deleting
        // it and creating another.
        shown.row = rowFor(shown.reference, parts ? &*parts : nullptr, places);
        moveRow(shown.row, namespaceIndex);
        shown.row->takeEntered(*entered);
        m_pTable->replaceRow(entered, shown.row);
    }
}

QList<ModelNode *> ChildRows::takeDeclaredRanks(ZuVideNode *origin)
{
    if (!origin)
        return {};
    QList<ModelNode *> changed;
    const QMap<UaQualifiedName, ZuVideNode *> declared
        = ChildNames::declaredFor(m_pShownNode, origin);
    for (ModelNode *row : m_pTable->rows()) {
        const ChildAttributes &child = row->attributes();
        // Just rows without a child, declaration or override behind them are looked up, and these
        // only if their reference is an Aggregates type: HasComponent qualifies, Organizes does
        // not.
        const ZuVideNode *declaration = row->baseNode() || row->typeNode() || row->isOverride()
                || !ZuVideNode::isTypeOrSubtype(child.referenceTypeId, BaseNodeId::Aggregates)
            ? nullptr
            : declared.value(child.browseName);
        // takeRankOf() is asked last because it may change the row, which must not happen to a row
        // that fails one of the other conditions.
        if (declaration && standsForChild(row) && row->isOfClass(ZuVideNode::Variable)
            && row->takeRankOf(declaration))
            changed.append(row);
    }
    return changed;
}

void ChildRows::proposeTypes(ModelNode *newRow) const
{
    for (const ShownChild &shown : m_lstShownChildren) {
        // The first removed child for which this row would stand decides; later ones are not
        // looked at.
        if (newRowFor(shown) == newRow)
            return newRow->takeTypesOf(shown.reference->target());
    }
}

ModelNode *ChildRows::newRowFor(const ShownChild &shown) const
{
    const ZuVideNode *child = shown.reference ? shown.reference->target() : nullptr;
    if (!child || stays(shown))
        return nullptr;
    const auto find = [&](const QStringList &names) {
        const QList<ModelNode *> rows = m_pTable->rows();
        const auto found = std::ranges::find_if(rows, [&](const ModelNode *row) {
            // A type may bring a part of that name from another model.
            const bool isOther = (row->copiedChild() && row->copiedChild() != child)
                || (row->typeNode() && row->attributes().browseName != child->browseName());
            // A row passes if it has no child yet, is of the child's class and bears one of the
            // names. The namespace of the name counts only for parts that a type brought, not for
            // typed rows.
            return !row->baseNode() && !isOther && standsForChild(row)
                && row->isOfClass(child->nodeClass())
                && names.contains(row->attributes().browseName.name());
        });
        return found == rows.end() ? nullptr : *found;
    };
    // All rows are searched for the browse name before the other names are tried. For a child
    // Speed that is displayed as Velocity, a row Speed wins even when a row Velocity stands above
    // it.
    ModelNode *row = find({ child->browseName().name() });
    return row ? row : find({ child->symbolicName(), child->displayName().text() });
}

QList<QPointer<ZuVideNode>> ChildRows::apply(ZuVideNode *node, NodeEdit &edit, bool typeMode)
{
    RowWriter writer(node, edit, typeMode);
    QList<QPointer<ZuVideNode>> needingReferences;
    // In type mode all new children are noted; otherwise those that do not get their references
    // together with the instance to which they belong.
    const auto noteNew = [&](ZuVideNode *child) {
        if (typeMode || hasReferencesOfItsOwn(child))
            needingReferences.append(child);
    };

    moveToNamespaces(edit);
    // Copies come first: their originals may go.
    QList<ModelNode *> otherRows;
    for (ModelNode *row : m_pTable->rows()) {
        if (!row->isChanged() || !standsForChild(row))
            continue;
        if (ZuVideNode *original = originalOf(row))
            noteNew(writer.copyNodeAndChildren(row, original));
        else
            otherRows.append(row);
    }
    QList<QPointer<ZuVideNode>> others = removeChildren(node, edit, typeMode);

    QHash<const ModelNode *, QPointer<UaReference>> references;
    for (const ShownChild &shown : std::as_const(m_lstShownChildren)) {
        if (shown.row)
            references.insert(shown.row, shown.reference);
    }
    for (ModelNode *row : std::as_const(otherRows)) {
        // A row without an entry becomes a new child, and one with a live reference updates its
        // child. If the reference went with a deletion in between, the row is passed over.
        if (!references.contains(row)) {
            noteNew(createChild(node, row, writer));
        } else if (UaReference *reference = references.value(row)) {
            // The former type is read before the update, which may change it. A changed class can
            // also yield another node, so what follows uses the returned child.
            const UaNodeId formerType = reference->target()->typeDefinitionId();
            ZuVideNode *child = writer.updateChildNode(reference, row);
            if (child->hasModelParent())
                continue;
            if (!typeMode)
                needingReferences.append(child);
            if (child->typeDefinitionId() != formerType)
                others.append(child); // who is told about the node does not look below it
        }
    }
    // These lost their declared place by the new type but got a row again. Their links are set
    // once the rows are written, so that they go by the children as they are now.
    for (ZuVideNode *child : keptChildren())
        edit.touchEditable(DeclarationLinks::linkMovedNode(child));
    edit.addAdditionalForwardReferences(needingReferences);
    // The pointers are guarded, so a child that is gone by now is passed over.
    for (ZuVideNode *child : std::as_const(needingReferences)) {
        if (typeMode && child && child->overridedNode())
            AdditionalReferences::completeOverride(child);
    }
    return others + m_optionalParts.addAndRemoveOptionalChildren(node, edit, typeMode);
}

/// Before they are copied: a lower model holds no copies of what lies in a higher one.
void ChildRows::moveToNamespaces(NodeEdit &edit) const
{
    for (const ModelNode *row : m_pTable->rows()) {
        ZuVideNode *child = row->baseNode();
        // A child whose class changes is not moved, since it is made anew in place of the old one.
        if (!child || !row->isChanged() || !standsForChild(row)
            || !row->isOfClass(child->nodeClass()))
            continue;
        edit.remember(child);
        edit.moveToNamespace(child, row->attributes().namespaceIndex);
    }
}

QList<ZuVideNode *> ChildRows::keptChildren() const
{
    QList<ZuVideNode *> children;
    for (const ShownChild &shown : m_lstShownChildren) {
        if (shown.isUndeclared && shown.reference && stays(shown))
            children.append(shown.reference->target());
    }
    return children;
}

ChildRows::RemovedRows ChildRows::removedRows() const
{
    QSet<const ZuVideNode *> staying;
    // A first pass finds all children that keep a row, because the staying reference to a child
    // may come after the removed one in the list.
    for (const ShownChild &shown : m_lstShownChildren) {
        if (stays(shown))
            staying.insert(shown.row->baseNode());
    }
    RemovedRows removed;
    // A child is deleted only if no other row holds it, its model can be edited and it does not
    // belong elsewhere; otherwise just the reference goes. Where a child is shown with
    // HasComponent and Organizes, removing the second row leaves the child in place.
    for (const ShownChild &shown : m_lstShownChildren) {
        const ZuVideNode *child = shown.reference ? shown.reference->target() : nullptr;
        if (!child || stays(shown))
            continue;
        // Two references to one child have a row each.
        const bool losesOnlyReference = staying.contains(child) || !isInEditableModel(child)
            || NodeDeletion::belongsElsewhere(shown.reference);
        (losesOnlyReference ? removed.references : removed.children).append(shown.reference);
    }
    return removed;
}

bool ChildRows::stays(const ShownChild &shown)
{
    // A child that came without names stays as long as its row is untouched. Once the row is
    // changed and still has no name or class, the child counts as removed.
    return shown.row && (standsForChild(shown.row) || !shown.row->isChanged());
}

QList<QPointer<ZuVideNode>> ChildRows::removeChildren(const ZuVideNode *node, NodeEdit &edit,
                                                      bool typeMode)
{
    QList<QPointer<ZuVideNode>> otherHolders;
    const auto [references, children] = removedRows();
    // References to children that stay are cut before any child is deleted.
    for (const QPointer<UaReference> &reference : references)
        edit.deleteReference(reference);
    for (const QPointer<UaReference> &reference : children) {
        ZuVideNode *child = reference ? reference->target() : nullptr;
        if (!child) // it went with another one
            continue;
        if (typeMode)
            traceDeletion(reference);
        // The other parents are collected before the deletion, while the child still exists and
        // can be asked for them.
        for (ZuVideNode *parent : otherParents(child, node))
            otherHolders.append(parent);
        edit.deleteBaseNode(child);
    }
    return otherHolders;
}

ZuVideNode *ChildRows::createChild(ZuVideNode *node, ModelNode *row, RowWriter &writer)
{
    ZuVideNode *child = writer.createChild(row);
    // The link to the declaration is set for a part that the type brought and whose row is not
    // editable; a child that the user made gets none.
    if ((node->nodeClass() & NodeClasses::Instances) && !row->isEditable() && row->typeNode())
        child->setInstanceDeclarationNode(row->typeNode());
    return child;
}
