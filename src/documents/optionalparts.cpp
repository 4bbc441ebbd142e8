/*
 * Carries the choice of optional parts from the dialog to the node. The dialog's selections before
 * and after are compared, and the difference goes into two collections of browse paths, ticked and
 * unticked, that start below the node. Paths of one name add or remove table rows at once, while
 * longer ones wait until addAndRemoveOptionalChildren builds or deletes the parts. That call walks
 * down from the node to find each holder, so the rows must have been applied before it. It empties
 * neither collection; clear() does that.
 */
#include "optionalparts.h"

#include "dialogs/node/dialogaddoptional.h"
#include "documents/childrentable.h"
#include "documents/rowfactory.h"
#include "nodes/forwardreferences.h"
#include "nodes/leaders.h"
#include "nodes/placeholders.h"
#include "services/edits/deletionplan.h"
#include "services/edits/nodedeletion.h"
#include "services/edits/nodeedit.h"
#include "services/instances/childreferences.h"
#include "services/instances/componentbuilder.h"
#include "services/instances/instantiator.h"
#include "tables/modelnode.h"

#include <algorithm>

namespace {

bool isOptionalPart(ZuVideNode *node)
{
    ZuVideNode *declaration = node->instanceDeclarationNode();
    return Instantiator::isOptional(node) || (declaration && Instantiator::isOptional(declaration));
}

/// That of the declaration, where a lower model has renamed it and the node does not follow yet.
UaQualifiedName declaredName(const ZuVideNode *node)
{
    // The name of a placeholder is only a pattern: a node that follows <Sensor> keeps its own,
    // such as Sensor1.
    const ZuVideNode *declaration = leaderOfOtherName(node);
    return (declaration && !Placeholders::isRule(declaration->modellingRule()) ? declaration : node)
        ->browseName();
}

// An edited row counts with the name in the table, as its node still has the old one.
UaQualifiedName declaredName(const ModelNode *row)
{
    return row->baseNode() && !row->isChanged() ? declaredName(row->baseNode())
                                                : row->attributes().browseName;
}

/// The path leads to the node, and the way holds the nodes above it.
void addOptionalBrowsePaths(ZuVideNode *node, UaBrowsePath path, QList<ZuVideNode *> way,
                            QList<UaBrowsePath> &paths)
{
    // Aggregates can lead back to a node above, which would recurse without end. Path and way are
    // copies, so a part reached in two ways is listed under both paths.
    if (way.contains(node))
        return;
    way.append(node);
    path.appendBrowseName(declaredName(node));
    if (isOptionalPart(node))
        paths.append(path);
    for (ZuVideNode *part : forwardTargets(node, BaseNodeId::Aggregates))
        addOptionalBrowsePaths(part, path, way, paths);
}

std::set<UaQualifiedName> rowNames(const ChildrenTable *table)
{
    std::set<UaQualifiedName> names;
    for (const ModelNode *row : table->rows())
        names.insert(declaredName(row));
    return names;
}

/// Null for a path to a row, and when a node on the way is missing.
ZuVideNode *deepHolder(ZuVideNode *node, const UaBrowsePath &path)
{
    ZuVideNode *holder = nullptr;
    return path.browsePathLength() > 1 && path.translateToOneBeforeEnd(node, &holder) ? holder
                                                                                      : nullptr;
}

/// To the optional part at the end of the path, unless that is a row. Null when there is none.
UaReference *referenceToPart(ZuVideNode *node, const UaBrowsePath &path)
{
    const ZuVideNode *holder = deepHolder(node, path);
    if (!holder)
        return nullptr;
    // The paths were built from declared names, so the targets are compared by those and not by
    // their browse names.
    const UaQualifiedName name = path.at(path.browsePathLength() - 1);
    for (UaReference *reference : forwardReferences(holder, BaseNodeId::Aggregates)) {
        if (declaredName(reference->target()) == name && isOptionalPart(reference->target()))
            return reference;
    }
    return nullptr;
}

/// Returns the nodes that lost the part. One that belongs elsewhere only leaves this holder.
QList<ZuVideNode *> removeOptionalComponent(UaReference *reference, NodeEdit &edit)
{
    if (!NodeDeletion::goesWithHolder(reference)) {
        ZuVideNode *holder = reference->source();
        edit.deleteReference(reference);
        return { holder };
    }
    // Asked for before the deletion, as the target cannot be used after it. The guarded pointers
    // turn null for a holder that goes along, so the returned list can contain nulls.
    const QList<ZuVideNode *> holders = otherParents(reference->target(), nullptr);
    const QList<QPointer<ZuVideNode>> guarded(holders.cbegin(), holders.cend());
    edit.deleteBaseNode(reference->target());
    return { guarded.cbegin(), guarded.cend() };
}

} // namespace

void OptionalParts::clear()
{
    m_mapTicked.clear();
    m_setUnticked.clear();
}

// The choice is noted first, as removeUntickedRows reads it. The names are collected after the
// removal, so that a name whose row has just gone can get a new one.
void OptionalParts::choose(ZuVideNode *type, quint16 namespaceIndex, bool typeMode)
{
    forgetPathsWithoutRow();
    DialogAddOptional dialog(type, presentPaths(), m_pTable->window());
    const Parts before = dialog.allSelectedChildren();
    if (dialog.exec() != QDialog::Accepted)
        return;

    noteChoice(before, dialog.allSelectedChildren());
    removeUntickedRows();
    const std::set<UaQualifiedName> names = rowNames(m_pTable);
    const auto newRow = typeMode ? RowFactory::repetitionOf : RowFactory::instanceOf;
    for (ZuVideNode *declaration : dialog.selectedChildren()) {
        if (!names.contains(declaration->browseName()))
            m_pTable->appendRow(newRow(declaration, namespaceIndex));
    }
    m_pTable->setModified(true);
}

// What the nodes have, without the unticked and with the ticked paths. A new row has no node yet,
// so it shows up only through the ticked ones.
QList<UaBrowsePath> OptionalParts::presentPaths() const
{
    QList<UaBrowsePath> paths;
    for (const ModelNode *row : m_pTable->rows()) {
        if (row->baseNode())
            addOptionalBrowsePaths(row->baseNode(), {}, {}, paths);
    }
    paths.removeIf([this](const UaBrowsePath &path) { return m_setUnticked.contains(path); });
    return paths + m_mapTicked.keys();
}

void OptionalParts::forgetPathsWithoutRow()
{
    if (m_mapTicked.isEmpty())
        return;
    const std::set<UaQualifiedName> names = rowNames(m_pTable);
    m_mapTicked.removeIf([&](Parts::iterator part) { return !names.contains(part.key().at(0)); });
}

// The last change decides which collection holds a path. Ticking A/B and unticking it in a second
// run leaves it only among the unticked; if the node never had it, referenceToPart finds nothing
// and it is skipped.
void OptionalParts::noteChoice(const Parts &before, const Parts &after)
{
    for (const UaBrowsePath &path : before.keys()) {
        if (!after.contains(path)) {
            m_mapTicked.remove(path);
            m_setUnticked.insert(path);
        }
    }
    for (auto part = after.cbegin(); part != after.cend(); ++part) {
        if (!before.contains(part.key())) {
            m_setUnticked.erase(part.key());
            m_mapTicked.insert(part.key(), part.value());
        }
    }
}

// Uses up only paths of one name: A goes here with its row, while A/B stays in the set for the
// node itself. Optional rows without a name go too, except the last row.
void OptionalParts::removeUntickedRows()
{
    for (ModelNode *row : m_pTable->rows()) {
        const ChildAttributes &child = row->attributes();
        // Forgotten at once: a row that gets the name later is another one.
        const bool isGone
            = row->name().isEmpty() || m_setUnticked.erase(UaBrowsePath({ declaredName(row) })) > 0;
        if (isGone && child.modellingRuleId == BaseNodeId::Optional && !row->isLast())
            m_pTable->removeRow(row);
    }
}

// A part that belongs elsewhere is left out, as it only loses a reference and needs no deletion
// plan.
QList<ZuVideNode *> OptionalParts::partsThatGo(ZuVideNode *node) const
{
    QList<ZuVideNode *> parts;
    for (const UaBrowsePath &path : m_setUnticked) {
        const UaReference *reference = referenceToPart(node, path);
        if (reference && NodeDeletion::goesWithHolder(reference))
            parts.append(reference->target());
    }
    return parts;
}

QString OptionalParts::refusal(ZuVideNode *node) const
{
    for (ZuVideNode *part : partsThatGo(node)) {
        if (QString reason = DeletionPlan(part).refusal(); !reason.isEmpty())
            return reason;
    }
    return {};
}

QList<QPointer<ZuVideNode>>
OptionalParts::addAndRemoveOptionalChildren(ZuVideNode *node, NodeEdit &edit, bool typeMode)
{
    // Rows may have been removed since the dialog, and nothing must be built below those.
    forgetPathsWithoutRow();
    QList<QPointer<ZuVideNode>> parents;
    const auto note = [&parents](ZuVideNode *parent) {
        if (parent && !parents.contains(parent))
            parents.append(parent);
    };

    const quint16 namespaceIndex = node->nodeId().namespaceIndex();
    for (auto part = m_mapTicked.cbegin(); part != m_mapTicked.cend(); ++part) {
        // Looked up in each pass, so that a holder built in an earlier one is found. Paths of one
        // name give null here, as their rows stand for them.
        ZuVideNode *holder = deepHolder(node, part.key());
        if (holder && *part
            && ComponentBuilder(typeMode).createOptionalComponent(holder, *part, namespaceIndex)) {
            edit.touch(node);
            edit.touch(holder);
            note(holder);
        }
    }
    for (const UaBrowsePath &path : m_setUnticked) {
        if (UaReference *reference = referenceToPart(node, path))
            std::ranges::for_each(removeOptionalComponent(reference, edit), note);
    }
    return parents;
}
