/*
 * Tells what the rows would do to the models before they are applied: whether something forbids
 * it, and which nodes and entered values would be lost. The functions work on the rows as they
 * stand and, for children without a row, on removedRows(), by which the deletion goes as well.
 * Rows that stand for no child are left out, as they count as removals once changed.
 * overrideInherited() differs from the rest in that it changes rows, to prepare them for applying.
 */
#include "core/samevalue.h"
#include "documents/childrentable.h"
#include "documents/childrows.h"
#include "nodes/nodeclasses.h"
#include "project/modellocking.h"
#include "services/checks/modelrefusals.h"
#include "services/checks/propertyparts.h"
#include "services/datatypes/methodarguments.h"
#include "services/edits/deletionplan.h"
#include "services/edits/nodedeletion.h"
#include "services/edits/partsthatgo.h"
#include "services/instances/declarationlinks.h"
#include "services/instances/instantiator.h"
#include "services/models/namespacebounds.h"
#include "services/models/storingmodel.h"
#include "tables/modelnode.h"

using namespace Qt::StringLiterals;

// What the rows must not do to a model.

namespace {

/// The lowest namespace that can store what the row says.
quint16 lowestFor(const ModelNode *row, quint16 parentNamespace)
{
    // The highest namespace that the row uses decides: with a browse name from 1, a data type from
    // 2 and a type definition from 3, a Variable needs at least 3. Types count only for the
    // classes that have them.
    const ChildAttributes &child = row->attributes();
    quint16 lowest
        = qMax(child.browseName.namespaceIndex(), NamespaceBounds::lowestFor(child.value));
    const auto include
        = [&lowest](const UaNodeId &type) { lowest = qMax(lowest, type.namespaceIndex()); };
    if (row->isOfClass(NodeClasses::Instances))
        include(child.typeDefinitionId);
    if (row->isOfClass(NodeClasses::Values))
        include(child.dataTypeId);
    for (const UaArgument &argument :
         row->arguments(ModelNode::Input) + row->arguments(ModelNode::Output))
        include(argument.dataTypeId());
    // The reference lies in the higher model of its ends.
    if (child.referenceTypeId.namespaceIndex() > parentNamespace)
        include(child.referenceTypeId);
    return lowest;
}

QString argumentRefusal(const ModelNode *row)
{
    // Inputs and outputs are checked apart, so one name may stand once in each of them.
    for (const auto &[direction, property] :
         { std::pair(ModelNode::Input, u"InputArguments"_s),
           std::pair(ModelNode::Output, u"OutputArguments"_s) }) {
        ZuVideNode *method = row->baseNode();
        const QString name = MethodArguments::repeatedArgument(
            row->arguments(direction),
            method ? MethodArguments(method, property).arguments() : QList<UaArgument>());
        if (!name.isEmpty())
            return ModelRefusals::repeated(row->attributes().displayName.text(), name);
    }
    return {};
}

/// For what the row itself says.
QString contentRefusal(const ModelNode *row, quint16 parentNamespace)
{
    if (QString reason = argumentRefusal(row); !reason.isEmpty())
        return reason;
    const ZuVideNode *node = row->baseNode();
    const ChildAttributes &child = row->attributes();
    const quint16 model = child.namespaceIndex;
    // A new child counts as moved, which also keeps the condition below from asking for the bounds
    // of a null node.
    const bool isMoved = !node || node->nodeId().namespaceIndex() != model;
    const quint16 lowest = lowestFor(row, parentNamespace);
    // A child that stays in its model is refused only if the row needs more than the child did
    // before. One in 1 that needs 3 already can still be edited, but not so that it needs 4.
    if (model < lowest && (isMoved || lowest > NamespaceBounds::lowestFor(node)))
        return ModelRefusals::tooLow(child.displayName.text(), model, lowest);
    // A part must not move below its parent: with the parent in 3 it may go to 3 or 4, but not to
    // 2. What the node only organizes is free of this.
    return node && isMoved && node->hasModelParent() && model < parentNamespace
        ? ModelRefusals::tooLow(child.displayName.text(), model, parentNamespace)
        : QString();
}

/// For an existing child that moves: its parts and what uses it.
QString moveRefusal(const ModelNode *row)
{
    const QString name = row->attributes().displayName.text();
    const quint16 model = row->attributes().namespaceIndex;
    // Both bounds are themselves allowed: with 2 to 4 a child can go to 2 or 4, while 1 is too low
    // and 5 too high.
    const NamespaceBounds bounds = NamespaceBounds::withFollowers(row->baseNode());
    if (model < bounds.lowest)
        return ModelRefusals::tooLow(name, model, bounds.lowest);
    return model > bounds.highest ? ModelRefusals::tooHigh(name, model, bounds.highest) : QString();
}

/// For an existing child that gets another type: what it has of its own.
QString partsRefusal(const ModelNode *row)
{
    ZuVideNode *node = row->baseNode();
    const ChildAttributes &child = row->attributes();
    // The obstacles matter only while the class stays. With another class the child is made anew,
    // and lockRefusal() asks the deletion plan instead.
    return node && row->isOfClass(NodeClasses::Instances) && node->nodeClass() == child.nodeClass
            && node->typeDefinitionId() != child.typeDefinitionId
        ? ChildNames::obstacleToType(node, child.typeDefinitionId)
        : QString();
}

/// For an existing child.
bool becomesProperty(const ModelNode *row)
{
    const ZuVideNode *node = row->baseNode();
    return node && row->isOfClass(node->nodeClass())
        && node->typeDefinitionId() != BaseNodeId::PropertyType
        && row->attributes().typeDefinitionId == BaseNodeId::PropertyType;
}

/// For the row of an existing child.
QString lockRefusal(const ModelNode *row)
{
    ZuVideNode *node = row->baseNode();
    // The child's present model is what counts here, not the one that the row names. The caller
    // has to make sure that the row has a child.
    const quint16 own = node->nodeId().namespaceIndex();
    if (!ModelLocking::createInstace()->canEditModel(own))
        return ModelRefusals::locked(node, own);

    const ChildAttributes &now = row->attributes();
    const ChildAttributes before = ChildAttributes::of(node);
    if (now.nodeClass != before.nodeClass)
        return DeletionPlan(node).refusal(); // it is made anew
    // The child's own model is open at this point, but followers may lie in a locked one. The
    // first flag stands for changed names or types, the second for a changed value; the data type
    // counts for Variables alone.
    return ModelRefusals::lockedFollower(
        node,
        now.displayName != before.displayName || now.browseName != before.browseName
            || (row->isOfClass(NodeClasses::Instances)
                && now.typeDefinitionId != before.typeDefinitionId)
            || (row->isOfClass(ZuVideNode::Variable) && now.dataTypeId != before.dataTypeId),
        !isSameValue(now.value, before.value));
}

} // namespace

bool ChildRows::goesAlong(const ZuVideNode *child, const ZuVideNode *node, quint16 namespaceIndex)
{
    const quint16 own = child->nodeId().namespaceIndex();
    // A child in a model that cannot be edited stays where it is, even as a part of the node.
    if (!ModelLocking::createInstace()->canEditModel(own))
        return false;
    // A part follows from whatever namespace it has. An organized child must share the node's
    // namespace and be able to live in the new one: with node and child in 2 and bounds of 2 to 3,
    // it follows to 3 but not to 4.
    return child->hasModelParent()
        || (own == node->nodeId().namespaceIndex()
            && NamespaceBounds::ofGoingAlong(child).contains(namespaceIndex));
}

bool ChildRows::isMovedByItself(const ModelNode *row, quint16 namespaceIndex) const
{
    const ZuVideNode *node = row->baseNode();
    const quint16 model = row->attributes().namespaceIndex;
    // A child that was noted as going along is excepted only for the node's own target. If its row
    // names another namespace, its bounds have not been looked at and must be checked.
    return node && node->nodeId().namespaceIndex() != model
        && !(model == namespaceIndex && m_setGoingAlong.contains(node));
}

QList<PlannedChild> ChildRows::plannedChildren(const ZuVideNode *node) const
{
    QList<PlannedChild> children;
    for (const ModelNode *row : m_pTable->rows()) {
        const ChildAttributes &child = row->attributes();
        if (standsForChild(row)) {
            children.append({ .node = row->baseNode(),
                              .declaration = row->baseNode() ? nullptr : row->typeNode(),
                              .nodeClass = child.nodeClass,
                              .browseName = child.browseName,
                              .referenceType = child.referenceTypeId,
                              .typeDefinition = child.typeDefinitionId,
                              .dataType = child.dataTypeId,
                              .modellingRule = child.modellingRuleId,
                              .valueRank = row->neededRank() });
        }
    }
    if (!node)
        return children;
    QSet<const UaReference *> shown;
    // References whose row went are included, so that the loop below does not bring a removed
    // child back as one that the table does not show.
    for (const ShownChild &child : m_lstShownChildren)
        shown.insert(child.reference);
    for (const QPointer<UaReference> &reference : node->outgoingReferences()) {
        if (reference->target() && !shown.contains(reference))
            children.append(PlannedChild::of(reference));
    }
    return children;
}

QList<UaQualifiedName> ChildRows::namesOfNewChildren() const
{
    QList<UaQualifiedName> names;
    for (const ModelNode *row : m_pTable->rows()) {
        if (!row->baseNode() && standsForChild(row))
            names.append(row->attributes().browseName);
    }
    return names;
}

void ChildRows::overrideInherited(ZuVideNode *supertype)
{
    // The components are found by qualified name, so a row 2:Speed does not override an inherited
    // 1:Speed. An override that the row has already is kept.
    const Instantiator::TypeComponents inherited = Instantiator::findTypeComponents(supertype);
    for (ModelNode *row : m_pTable->rows()) {
        ZuVideNode *declaration = row->baseNode() || !standsForChild(row)
            ? nullptr
            : inherited.value(row->attributes().browseName);
        if (declaration && !row->isOverride())
            row->setOverridedNode(declaration);
    }
}

QString ChildRows::refusal(ZuVideNode *node, quint16 namespaceIndex) const
{
    for (const ModelNode *row : m_pTable->rows()) {
        if (!row->isChanged() || !standsForChild(row))
            continue;
        // The checks run one after another, and the first reason found ends the search.
        // lockRefusal() and moveRefusal() need an existing child: the first is guarded here, the
        // second by isMovedByItself(), which is false for a new row.
        QString reason = row->baseNode() ? lockRefusal(row) : QString();
        if (reason.isEmpty())
            reason = contentRefusal(row, namespaceIndex);
        if (reason.isEmpty())
            reason = partsRefusal(row);
        if (reason.isEmpty())
            reason = becomesProperty(row) ? PropertyParts(row->baseNode()).refusal() : QString();
        if (reason.isEmpty() && isMovedByItself(row, namespaceIndex))
            reason = moveRefusal(row);
        if (!reason.isEmpty())
            return reason;
    }
    const QString reason = removalRefusal();
    // A reason from the removals comes before those of the optional parts, which can be asked only
    // for an existing node.
    return reason.isEmpty() && node ? m_optionalParts.refusal(node) : reason;
}

void ChildRows::addChangesTo(PartsThatGo &parts) const
{
    for (const ModelNode *row : m_pTable->rows()) {
        ZuVideNode *child = row->baseNode();
        if (!row->isChanged() || !standsForChild(row))
            continue;
        const ChildAttributes &now = row->attributes();
        // A new row has no child to lose anything. It matters in type mode alone, where it adds a
        // declaration to the shown type.
        if (!child) {
            if (m_bTypeMode)
                parts.assumeDeclared(m_pShownNode, { now, {}, now.typeDefinitionId, {} });
            continue;
        }
        if (row->changedAttributes() & Attribute::TypeDefinition)
            parts.assumeTypeChosen(child);
        // With another class the child is replaced as a whole, so its type is passed on only while
        // the class stays.
        if (!row->isOfClass(child->nodeClass()))
            parts.assumeReplaced(child);
        else if (row->isOfClass(NodeClasses::Instances))
            parts.assumeRetyped(child, now.typeDefinitionId);
        if (child->nodeClass() == ZuVideNode::Variable && row->isOfClass(ZuVideNode::Variable))
            parts.assumeReshaped(child, now.typeDefinitionId,
                                 { now.dataTypeId, now.valueRank, now.arrayDimensions });
    }
    for (const UaReference *reference : removedRows().children)
        parts.assumeRemoved(reference->target());
    for (const ZuVideNode *child : keptChildren())
        parts.assumeKept(child);
}

QList<ZuVideNode *> ChildRows::partsThatGo() const
{
    QList<ZuVideNode *> parts;
    // removedRows() lists only references that still have a target, so none has to be tested here.
    for (const UaReference *reference : removedRows().children)
        parts.append(reference->target());
    for (const ModelNode *row : m_pTable->rows()) {
        ZuVideNode *child = row->baseNode();
        if (child && standsForChild(row) && !row->isOfClass(child->nodeClass()))
            parts.append(child); // it is made anew
    }
    // Without a shown node there are no optional parts to lose.
    return m_pShownNode ? parts + m_optionalParts.partsThatGo(m_pShownNode) : parts;
}

QList<ZuVideNode *> ChildRows::nodesThatGo() const
{
    // The copies are sought for the widened list, so those of a deleted part's children are found
    // as well.
    const QList<ZuVideNode *> nodes = NodeDeletion::withChildren(partsThatGo());
    return nodes + DeclarationLinks::copiesThatGo(nodes);
}

void ChildRows::addLostWork(EnteredWork &work) const
{
    for (const ModelNode *row : m_pTable->rows()) {
        ZuVideNode *child = row->baseNode();
        if (!child || !row->isChanged() || !standsForChild(row))
            continue;
        if (becomesProperty(row))
            PropertyParts(child).addTo(work);
        // A lost value is reported only while the class stays, as otherwise the child itself goes.
        if (row->isOfClass(child->nodeClass()) && row->isValueLost())
            work.addOwnValueOf(child);
        work.addHiddenContentOf(child, row->attributes().value);
    }
}

QString ChildRows::removalRefusal() const
{
    const auto [references, children] = removedRows();
    for (const UaReference *reference : references) {
        // Where just the reference goes, the model that stores it must be editable; that of the
        // child does not matter.
        const quint16 model = storingModel(reference);
        if (!ModelLocking::createInstace()->canEditModel(model))
            return ModelRefusals::locked(reference->target(), model);
    }
    // Deleting a child takes more along than the child, so the whole plan is asked for a reason
    // against it.
    for (const UaReference *reference : children) {
        if (QString reason = DeletionPlan(reference->target()).refusal(); !reason.isEmpty())
            return reason;
    }
    return {};
}
