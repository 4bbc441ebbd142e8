#include "placeholdermodel.h"

#include "tables/placeholdermodelnode.h"

#include <algorithm>

using PlaceholderRow = PlaceHolderModelNode;

PlaceHolderModel::PlaceHolderModel(ZuVideNode *placeholderType, const UaNodeId &modellingRule,
                                   quint16 namespaceIndex, QObject *parent)
    : AbstractNodeDocumentModel(parent)
    , m_pPlaceholderType(placeholderType)
    , m_modellingRule(modellingRule)
    , m_iNamespaceIndex(namespaceIndex)
{
    appendEmptyRow();
}

void PlaceHolderModel::appendEmptyRow()
{
    root()->addNode(new PlaceholderRow({}, m_pPlaceholderType));
}

void PlaceHolderModel::addChild(const QString &name, ZuVideNode *typeDefinition, bool isLocked)
{
    ZuVideNode *type = typeDefinition ? typeDefinition : m_pPlaceholderType.data();
    addModelNodeToRoot(new PlaceholderRow(name, type, isLocked), -1);
}

void PlaceHolderModel::addEmptyNode(const QModelIndex & /*index*/)
{
    if (!rowAt(childrenCount() - 1)->name().isEmpty())
        appendEmptyRow();
}

PlaceholderRow *PlaceHolderModel::rowAt(int position) const
{
    return static_cast<PlaceholderRow *>(root()->at(position));
}

int PlaceHolderModel::validChildrenCount() const
{
    return int(std::ranges::count_if(
        children(), [](const AbstractModelNode *row) { return !row->name().isEmpty(); }));
}

QList<int> PlaceHolderModel::smallColumns() const
{
    return { PlaceholderRow::CopyColumn, PlaceholderRow::RemoveColumn };
}

QStringList PlaceHolderModel::columnTitles() const
{
    return { tr("BrowseName"), tr("TypeDefinition") };
}

Qt::ItemFlags PlaceHolderModel::flags(const QModelIndex &index) const
{
    const PlaceholderRow *row = AbstractModelNode::of<PlaceholderRow>(index);
    if (!row)
        return AbstractNodeDocumentModel::flags(index);
    const auto enabledIf = [](bool yes) { return yes ? Qt::ItemIsEnabled : Qt::NoItemFlags; };

    if (row->isLocked() && index.column() != PlaceholderRow::CopyColumn)
        return Qt::NoItemFlags;
    switch (index.column()) {
    case PlaceholderRow::NameColumn:
        return Qt::ItemIsSelectable | Qt::ItemIsEditable | Qt::ItemIsEnabled;
    case PlaceholderRow::TypeColumn:
        return row->flags(index).setFlag(Qt::ItemIsEditable, !row->name().isEmpty());
    case PlaceholderRow::CopyColumn:
        return enabledIf(!row->isLast() && !row->name().isEmpty());
    case PlaceholderRow::RemoveColumn: {
        const int rowsToKeep = m_modellingRule == BaseNodeId::MandatoryPlaceholder ? 1 : 0;
        return enabledIf(!row->isLast() && validChildrenCount() > rowsToKeep);
    }
    default:
        return row->flags(index);
    }
}

QVariant PlaceHolderModel::data(const QModelIndex &index, int role) const
{
    const PlaceholderRow *row = AbstractModelNode::of<PlaceholderRow>(index);
    if (!row)
        return {};
    const int column = index.column();
    const bool isNamed = !row->name().isEmpty();
    if (role == Qt::DisplayRole && column == PlaceholderRow::NameColumn)
        return isNamed ? row->name() : tr("< Add Name >");
    if (role == Qt::DisplayRole && column == PlaceholderRow::TypeColumn && isNamed
        && row->typeDefinition())
        return row->typeDefinition()->displayName().text();
    if (role == Qt::DecorationRole && column == PlaceholderRow::CopyColumn && !row->isLast())
        return copyIcon();
    if (role == Qt::DecorationRole && column == PlaceholderRow::RemoveColumn && !row->isLast())
        return removeIcon();
    return {};
}

#include "moc_placeholdermodel.cpp"
