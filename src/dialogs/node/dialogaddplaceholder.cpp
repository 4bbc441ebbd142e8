/*
 * Shows one table for each placeholder that has a type, filled with its existing children, and
 * lets the user rename, retype, copy and remove rows. The position of a row is its link to the
 * existing child: the first rows match existingRows one by one, and those behind them are new.
 * Nothing is written back while the user edits. After accept() the caller collects the result
 * through three queries, of which modifiedPlaceHolders() also writes to the existing rows.
 */
#include "dialogaddplaceholder.h"

#include "project/modellocking.h"
#include "tables/childdelegate.h"
#include "tables/modelnodeinstance.h"
#include "tables/placeholdermodel.h"
#include "tables/placeholdermodelnode.h"
#include "tables/tableview.h"
#include "widgets/buttonrow.h"
#include "widgets/celltree.h"
#include "widgets/darklabel.h"
#include "widgets/wrongtexts.h"

#include <QBoxLayout>
#include <QHash>
#include <QPushButton>
#include <QScrollArea>

#include <algorithm>

using namespace Qt::StringLiterals;

DialogAddPlaceholder::DialogAddPlaceholder(const QList<Instantiator::Placeholder> &placeholders,
                                           const ExistingRows &existingRows, quint16 namespaceIndex,
                                           QWidget *parent)
    : QDialog(parent)
    , m_iNamespaceIndex(namespaceIndex)
{
    setWindowTitle(tr("Select Placeholder"));
    resize(800, 500);

    auto *content = new QWidget;
    auto *tables = new QVBoxLayout(content);
    for (const Instantiator::Placeholder &placeholder : placeholders) {
        if (placeholder.type)
            addTable(placeholder, existingRows.value(placeholder.declaration->browseName()),
                     tables);
    }

    auto *scrollArea = new QScrollArea;
    scrollArea->setWidgetResizable(true);
    scrollArea->setWidget(content);
    auto *layout = new QVBoxLayout(this);
    layout->addWidget(scrollArea);
    // Else a click on OK would close the open cell, and tell of a wrong text twice.
    addButtonRow(this, layout, ButtonCaptions::Plain)->setFocusPolicy(Qt::TabFocus);
}

void DialogAddPlaceholder::addTable(const Instantiator::Placeholder &placeholder,
                                    const QList<ModelNode *> &existingRows, QBoxLayout *layout)
{
    auto *model = new PlaceHolderModel(placeholder.type, placeholder.rule, m_iNamespaceIndex, this);
    for (const ModelNode *row : existingRows) {
        const ChildAttributes &child = row->attributes();
        // A row without a node is never locked; one with a node is locked when that node cannot be
        // edited.
        const bool isLocked
            = row->baseNode() && !ModelLocking::createInstace()->canEditNode(row->baseNode());
        model->addChild(child.browseName.name(), ZuVideNode::findNode(child.typeDefinitionId),
                        isLocked);
    }

    auto *view = new CellTree;
    view->setSelectionBehavior(QAbstractItemView::SelectItems);
    view->setRootIsDecorated(false);
    view->setMinimumHeight(140);
    new ChildDelegate(true, view);
    TableView::setModel(view, model);
    connect(view, &QTreeView::clicked, this, &DialogAddPlaceholder::sltClicked);

    layout->addWidget(new DarkLabel(u"%1 - %2"_s.arg(placeholder.declaration->browseName().name(),
                                                     placeholder.type->browseName().name())));
    layout->addWidget(view);
    // The pointers to the model and the view serve sltClicked() and the later queries, which find
    // everything through this list.
    m_lstTables.append({ placeholder, existingRows, model, view });
}

void DialogAddPlaceholder::sltClicked(const QModelIndex &index)
{
    // One slot serves the views of all tables, so the model of the index tells which table was
    // clicked. Clicks on disabled cells have no effect.
    const auto table = std::ranges::find(std::as_const(m_lstTables), index.model(), &Table::model);
    if (table == m_lstTables.cend() || !index.flags().testFlag(Qt::ItemIsEnabled))
        return;

    PlaceHolderModelNode *row = table->model->rowAt(index.row());
    if (index.column() == PlaceHolderModelNode::CopyColumn) {
        table->model->addCopyOf(row);
    } else if (index.column() == PlaceHolderModelNode::RemoveColumn) {
        // The row is emptied and hidden but stays in the model, because taking it out would shift
        // the rows behind it and pair them with the wrong existing children. Its empty name is
        // what the queries later go by.
        row->clear();
        WrongTexts::of(table->model)->forgetRow(index);
        table->view->setRowHidden(index.row(), index.parent(), true);
    }
}

void DialogAddPlaceholder::accept()
{
    if (!WrongTexts::check(this))
        return;
    // The button takes no focus on a click, so a cell may still be open here and its text has to
    // be committed before the queries read the rows.
    for (const Table &table : std::as_const(m_lstTables))
        TableView::commitCell(table.view);
    QDialog::accept();
}

QList<ModelNode *> DialogAddPlaceholder::addedPlaceHolders() const
{
    QList<ModelNode *> added;
    for (const Table &table : m_lstTables) {
        const QList<PlaceHolderModelNode *> rows = table.model->children<PlaceHolderModelNode>();
        // Skips the rows that stand for existing children: with two of them and five rows in the
        // table, mid(2) leaves the rows 2, 3 and 4.
        for (const PlaceHolderModelNode *row : rows.mid(table.existingRows.size())) {
            // Rows left without a name or a type, among them new ones that were removed again,
            // yield no child.
            if (!row->name().isEmpty() && row->typeDefinition()) {
                added.append(ModelNodeInstance::forPlaceholder(table.placeholder,
                                                               row->typeDefinition(), row->name()));
                added.last()->setNamespaceIndex(m_iNamespaceIndex);
            }
        }
    }
    return added;
}

QList<DialogAddPlaceholder::RowPair> DialogAddPlaceholder::existingPairs() const
{
    QList<RowPair> pairs;
    for (const Table &table : m_lstTables) {
        // Relies on addTable() having added the existing rows first and in this order.
        for (int position = 0; position < table.existingRows.size(); ++position)
            pairs.append({ table.existingRows.at(position), table.model->rowAt(position) });
    }
    return pairs;
}

QList<ModelNode *> DialogAddPlaceholder::modifiedPlaceHolders() const
{
    // All names that go are given up first, so that another row can take them.
    const QList<RowPair> pairs = existingPairs();
    // Display names that differ from the BrowseName, kept here because the name is cleared and set
    // again below.
    QHash<const ModelNode *, UaLocalizedText> ownDisplayNames;
    for (const auto &[child, row] : pairs) {
        const ChildAttributes &names = child->attributes();
        if (names.browseName.name() == row->name())
            continue;
        if (names.displayName.text() != names.browseName.name())
            ownDisplayNames.insert(child, names.displayName);
        // With children A and B that swap names, both are nameless after this loop, so A can
        // become B and B can become A without meeting a name still in use.
        child->setName({});
    }

    QList<ModelNode *> modified;
    for (const auto &[child, row] : pairs) {
        // A removed row already lost its name in the first loop, and is reported by
        // deletedPlaceHolders() instead.
        if (row->name().isEmpty())
            continue;
        const ZuVideNode *type = row->typeDefinition();
        // A child whose name changes is nameless by now and so differs from its row, while an
        // untouched one still has its old name and compares equal. This must be read before
        // rename() makes both the same.
        const bool isRenamed = child->attributes().browseName.name() != row->name();
        // A row without a type leaves the type of the child as it is.
        const bool isRetyped = type && type->nodeId() != child->attributes().typeDefinitionId;
        if (isRenamed)
            child->rename(row->name());
        if (ownDisplayNames.contains(child))
            child->setDisplayName(ownDisplayNames.value(child));
        if (isRetyped)
            child->setTypeDefinitionId(type->nodeId());
        if (isRenamed || isRetyped)
            modified.append(child);
    }
    return modified;
}

QList<ModelNode *> DialogAddPlaceholder::deletedPlaceHolders() const
{
    QList<ModelNode *> deleted;
    // Looks at the name in the dialog's row, not at that of the child, so the result does not
    // depend on whether modifiedPlaceHolders() ran before.
    for (const auto &[child, row] : existingPairs()) {
        if (row->name().isEmpty())
            deleted.append(child);
    }
    return deleted;
}

#include "moc_dialogaddplaceholder.cpp"
