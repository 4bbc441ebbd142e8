/*
 * Runs the dialogs that change which children a Children table shows, and turns their outcome into
 * added, removed or relinked rows. Each dialog is given what the present rows stand for, found by
 * declaration, type or BrowseName, and the table stays as it is when the dialog is not accepted.
 * When the supertype changes, the rows are linked to the new declarations by BrowseName alone,
 * without a dialog.
 */
#include "rowdialogs.h"

#include "dialogs/node/dialogaddplaceholder.h"
#include "dialogs/node/dialogoverride.h"
#include "documents/childrentable.h"
#include "documents/rowfactory.h"
#include "nodes/nodeclasses.h"
#include "nodes/placeholders.h"
#include "tables/modelnode.h"

#include <algorithm>

using Placeholder = Instantiator::Placeholder;

/// By the row's declaration, else by its type. Null when it stands for none.
static const ZuVideNode *placeholderOf(const ModelNode *row, const QList<Placeholder> &placeholders)
{
    // A row without a DisplayName stands for nothing yet, whatever type it shows.
    if (!row->isOfClass(NodeClasses::Instances) || row->attributes().displayName.text().isEmpty())
        return nullptr;
    // A declaration with an ordinary rule settles the matter: the row is that part, even if its
    // type would also fit a placeholder. Only without such a declaration may the searches below
    // decide.
    const ZuVideNode *declaration = row->typeNode() == row->baseNode() ? nullptr : row->typeNode();
    if (declaration && declaration->hasModellingRule()
        && !Placeholders::isRule(declaration->modellingRule()))
        return nullptr;

    // Entries without a type never match, so the conditions passed in may dereference it. Of
    // several that fit, the first in the list wins.
    const auto first = [&](auto fits) -> const ZuVideNode * {
        const auto found = std::ranges::find_if(
            placeholders, [&](const Placeholder &each) { return each.type && fits(each); });
        return found == placeholders.end() ? nullptr : found->declaration;
    };
    const UaNodeId typeId = row->attributes().typeDefinitionId;
    const ZuVideNode *found = first([&](const Placeholder &each) {
        return declaration && declaration->browseName() == each.declaration->browseName();
    });
    // The exact type goes before subtypes. With placeholders for a base type and then for its
    // subtype, a row of the subtype must get the second, though the first would also accept it.
    if (!found)
        found = first([&](const Placeholder &each) { return each.type->nodeId() == typeId; });
    if (!found) {
        found = first([&](const Placeholder &each) {
            return ZuVideNode::isTypeOrSubtype(typeId, each.type->nodeId());
        });
    }
    return found;
}

void choosePlaceholders(ChildrenTable *table, const QList<Placeholder> &placeholders,
                        quint16 namespaceIndex)
{
    DialogAddPlaceholder::ExistingRows existing;
    for (ModelNode *row : table->rows()) {
        if (const ZuVideNode *placeholder = placeholderOf(row, placeholders))
            existing[placeholder->browseName()].append(row);
    }

    DialogAddPlaceholder dialog(placeholders, existing, namespaceIndex, table->window());
    if (dialog.exec() != QDialog::Accepted)
        return;
    // Rows that the dialog only altered pass through neither removeRow nor appendRow, so the table
    // is told here.
    if (!dialog.modifiedPlaceHolders().isEmpty())
        table->setModified(true);
    for (ModelNode *row : dialog.deletedPlaceHolders())
        table->removeRow(row);
    for (ModelNode *row : dialog.addedPlaceHolders()) {
        table->appendRow(row);
        row->rename(row->attributes().browseName.name()); // a name that is taken gets a number
    }
}

/// Null, or a declaration of another class, makes it an ordinary row.
static void setOverridden(ModelNode *row, ZuVideNode *declaration)
{
    // Without a declaration of the same class the link is cleared, while the initial type stays as
    // it was.
    const bool overrides = declaration && row->isOfClass(declaration->nodeClass());
    row->setOverridedNode(overrides ? declaration : nullptr);
    if (overrides)
        row->setInitialTypeDefinition(declaration->typeDefinitionId());
}

void chooseOverrides(ChildrenTable *table, ZuVideNode *supertype, quint16 namespaceIndex)
{
    // Of two rows with the same BrowseName the map keeps the later one.
    QMap<UaQualifiedName, ModelNode *> rows;
    QMap<UaQualifiedName, ModelNode *> otherRows;
    for (ModelNode *row : table->rows())
        (row->isOverride() ? rows : otherRows).insert(row->attributes().browseName, row);

    DialogOverride dialog(supertype, rows.keys(), table->window());
    // Taken before the dialog runs: only the difference to the list afterwards leads to changes,
    // so overrides that stay keep their rows and what was entered there.
    const QList<ZuVideNode *> before = dialog.overrideList();
    if (dialog.exec() != QDialog::Accepted)
        return;
    const QList<ZuVideNode *> after = dialog.overrideList();
    for (ZuVideNode *declaration : before) {
        if (!after.contains(declaration))
            table->removeRow(rows.value(declaration->browseName()));
    }
    int position = 0;
    for (ZuVideNode *declaration : after) {
        if (before.contains(declaration))
            continue;
        // An ordinary row that already has the name becomes the override, which avoids a second
        // row of that name.
        if (ModelNode *typed = otherRows.value(declaration->browseName())) {
            setOverridden(typed, declaration);
            table->setModified(true);
            continue;
        }
        ModelNode *row = RowFactory::repetitionOf(declaration, namespaceIndex);
        row->setOverridedNode(declaration);
        // New rows go to the top in the order of the list, at 0, 1 and so on. A reused row takes
        // up no position.
        table->insertRow(row, position++);
    }
}

void followWithOverrides(ChildrenTable *table, ZuVideNode *supertype)
{
    // A name that the new supertype lacks yields null here, which setOverridden turns into an
    // ordinary row.
    const Instantiator::TypeComponents inherited = Instantiator::findTypeComponents(supertype);
    for (ModelNode *row : table->rows()) {
        const ZuVideNode *child = row->baseNode();
        if (row->isOverride()
            || (child && child->overridedNode())) // the former supertype may return
            setOverridden(row, inherited.value(row->attributes().browseName));
    }
}
