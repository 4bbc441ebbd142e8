/*
 * Carries what was chosen in an instance's rows across a change of its type. take() moves the
 * chosen rows out of the table into m_rows and notes deeper ticks in m_setTicked; giveBack() looks
 * up each of them in the new place by the browse name of its former declaration, then reuses a
 * present row or makes one and copies the changes onto it. What finds a match leaves the two
 * stores, and the rest stays there for a later giveBack(). The table must already show the new
 * type's rows when giveBack() runs, as it searches them for the matching declarations.
 */
#include "chosenparts.h"

#include "documents/childrentable.h"
#include "documents/optionalparts.h"
#include "documents/rowfactory.h"
#include "nodes/placeholders.h"
#include "services/values/valuefit.h"
#include "tables/abstractnodedocumentmodel.h"
#include "tables/modelnodeinstance.h"

#include <algorithm>
#include <memory>

namespace {

using Part = DeclaredPlace::Part;

/// The row as the type alone gives it. Null for one that the user added, which knows that itself.
std::unique_ptr<ModelNode> unedited(const ModelNode *row)
{
    if (row->isAdded())
        return nullptr;
    // Built with the row's own namespace index, so that both sides of the comparison in isChosen()
    // start from the same index.
    std::unique_ptr<ModelNode> before(
        RowFactory::instanceOf(row->typeNode(), row->attributes().namespaceIndex));
    before->setModellingRule(row->attributes().modellingRuleId); // which nobody can edit there
    return before;
}

bool isChosen(const ModelNode *row)
{
    // Rows with a base node are not new, and without a type node there would be nothing to compare
    // with here or to look up in partFor().
    if (row->baseNode() || !row->typeNode() || row->name().isEmpty())
        return false;
    const std::unique_ptr<ModelNode> before = unedited(row);
    // A null here means that the user added the row, which is enough by itself; the order matters
    // because the other operands dereference it.
    return !before || row->attributes().changesSince(before->attributes())
        || row->attributes().typeDefinitionId != before->attributes().typeDefinitionId
        || row->arguments(ModelNode::Input) != before->arguments(ModelNode::Input)
        || row->arguments(ModelNode::Output) != before->arguments(ModelNode::Output);
}

/// That of the same name and class; null when there is none.
const Part *partFor(const ModelNode *row, const DeclaredPlace &place)
{
    // Looks for the browse name of the row's type node, not for the name that the row itself
    // bears, so a row that the user has renamed still finds its part.
    const Part *part = row->typeNode() ? place.part(row->typeNode()->browseName()) : nullptr;
    return part && part->isOfClass(row->attributes().nodeClass) ? part : nullptr;
}

/// A row that the part has already. What fills a placeholder has one of its own, but for the one
/// that came with the type.
ModelNode *presentRow(const ChildrenTable *table, const Part &part, const ModelNode *chosen)
{
    if (Placeholders::isRule(part.rule) && chosen->isAdded())
        return nullptr;
    const QList<ModelNode *> rows = table->rows();
    // Compares node pointers, not names: the row must stem from this very declaration of the new
    // type.
    const auto found = std::ranges::find(rows, part.declaration.data(), &ModelNode::typeNode);
    return found == rows.end() ? nullptr : *found;
}

/// As the dialogs for optional parts and placeholders make it. Null for a part of another rule.
ModelNode *newRow(const Part &part, const ModelNode *chosen, quint16 namespaceIndex)
{
    if (part.rule == BaseNodeId::Optional)
        return RowFactory::instanceOf(part.declaration, namespaceIndex);
    const UaNodeId bound = part.declaration->typeDefinitionId();
    const UaNodeId typeId = chosen->attributes().typeDefinitionId;
    // The chosen type definition is kept where it fits the one that the new declaration asks for;
    // otherwise the row falls back to the declared one.
    ZuVideNode *type = ZuVideNode::findNode(typeFits(typeId, bound) ? typeId : bound);
    if (!Placeholders::isRule(part.rule) || !type)
        return nullptr;
    ModelNode *row = ModelNodeInstance::forPlaceholder({ part.declaration, part.rule, type }, type,
                                                       chosen->attributes().browseName.name());
    row->setNamespaceIndex(namespaceIndex);
    return row;
}

/// The declaration at the end of the path; null when there is none.
ZuVideNode *declarationAt(const UaBrowsePath &path, const DeclaredPlace &top,
                          DeclaredPlaces &places)
{
    const DeclaredPlace *place = &top;
    const Part *part = nullptr;
    // Each name is looked up in the place reached so far, and the part found leads to the next
    // place. For a path of two names, the first is sought in top and the second in the place of
    // that child. An empty path never sets part and so gives null.
    for (int i = 0; i < path.browsePathLength(); ++i) {
        part = place->part(path.at(i));
        if (!part)
            return nullptr;
        place = &places.placeOfChild(*place, part->declaration);
    }
    return part ? part->declaration.data() : nullptr;
}

} // namespace

void ChosenParts::clear()
{
    m_rows.deleteNodes(0, m_rows.rows());
    m_setTicked.clear();
}

void ChosenParts::take(const ChildrenTable *table, const OptionalParts &optionalParts)
{
    for (ModelNode *row : table->rows()) {
        // row->row() is asked anew for each row, because the ones taken before have shifted those
        // behind them: if rows 1 and 2 are both chosen, the second is at 1 by then.
        if (isChosen(row)) {
            (void)table->tableModel()->root()->takeNodes(row->row(), 1);
            m_rows.addNode(row);
        }
    }
    for (const UaBrowsePath &path : optionalParts.ticked().keys()) {
        // A path of one name belongs to a row of the table itself, which travels in m_rows if it
        // is chosen.
        if (path.browsePathLength() > 1)
            m_setTicked.insert(path);
    }
}

bool ChosenParts::giveBack(ChildrenTable *table, OptionalParts &optionalParts,
                           const DeclaredPlace &place, DeclaredPlaces &places,
                           quint16 namespaceIndex)
{
    bool isAny = false;
    for (ModelNode *chosen : m_rows.childRows<ModelNode>()) {
        const Part *part = partFor(chosen, place);
        if (!part)
            continue;
        // Has to come before unedited(chosen) below, which builds its row with this index; the new
        // namespace then does not look like something the user entered.
        chosen->setNamespaceIndex(namespaceIndex);
        ModelNode *row = presentRow(table, *part, chosen);
        if (!row) {
            row = newRow(*part, chosen, namespaceIndex);
            if (!row)
                continue;
            // Goes in before the last row: with four rows the index is 3, and the former last one
            // moves to 4.
            table->tableModel()->root()->insertNode(row, table->tableModel()->childrenCount() - 1);
            if (Placeholders::isRule(part->rule))
                row->rename(row->attributes().browseName.name()); // one that is taken gets a number
            row->markFilled();
            if (part->rule == BaseNodeId::Optional)
                optionalParts.tick(UaBrowsePath({ part->declaration->browseName() }),
                                   part->declaration);
        }
        // Applies to present and new rows alike. The second argument is the chosen row as its
        // former type gave it, so that entered values can be told from inherited ones. The chosen
        // row is the source and may be deleted only afterwards.
        row->takeChanges(*chosen, unedited(chosen).get());
        m_rows.deleteNodes(chosen->row(), 1);
        isAny = true;
    }
    // The predicate both places and forgets: a path that leads to a declaration is ticked and
    // erased, and the assignment in its return also sets isAny. A path that leads nowhere in this
    // type stays in the set.
    std::erase_if(m_setTicked, [&](const UaBrowsePath &path) {
        ZuVideNode *declaration = declarationAt(path, place, places);
        if (!declaration)
            return false;
        optionalParts.tick(path, declaration);
        return isAny = true;
    });
    return isAny;
}
