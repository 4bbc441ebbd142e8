#include "placeholdermodel.h"

#include "tables/placeholdermodelnode.h"

#include <algorithm>

using Row = PlaceHolderModelNode;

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
    root()->addNode(new Row({}, m_pPlaceholderType));
}

void PlaceHolderModel::addChild(const QString &name, ZuVideNode *typeDefinition, bool isLocked)
{
    ZuVideNode *type = typeDefinition ? typeDefinition : m_pPlaceholderType.data();
    addModelNodeToRoot(new Row(name, type, isLocked), -1);
}

void PlaceHolderModel::addEmptyNode(const QModelIndex & /*index*/)
{
    if (!rowAt(childrenCount() - 1)->name().isEmpty())
        appendEmptyRow();
}

Row *PlaceHolderModel::rowAt(int position) const
{
    return static_cast<Row *>(root()->at(position));
}

int PlaceHolderModel::validChildrenCount() const
{
    return int(std::ranges::count_if(
        children(), [](const AbstractModelNode *row) { return !row->name().isEmpty(); }));
}

QList<int> PlaceHolderModel::smallColumns() const
{
    return { Row::CopyColumn, Row::RemoveColumn };
}

QStringList PlaceHolderModel::columnTitles() const
{
    return { tr("BrowseName"), tr("TypeDefinition") };
}

Qt::ItemFlags PlaceHolderModel::flags(const QModelIndex &index) const
{
    const Row *row = AbstractModelNode::of<Row>(index);
    if (!row)
        return AbstractNodeDocumentModel::flags(index);
    const auto enabledIf = [](bool yes) { return yes ? Qt::ItemIsEnabled : Qt::NoItemFlags; };

    if (row->isLocked() && index.column() != Row::CopyColumn)
        return Qt::NoItemFlags;
    switch (index.column()) {
    case Row::NameColumn:
    case Row::TypeColumn:
        return Qt::ItemIsSelectable | Qt::ItemIsEditable | Qt::ItemIsEnabled;
    case Row::CopyColumn:
        return enabledIf(!row->isLast() && !row->name().isEmpty());
    case Row::RemoveColumn: {
        const int rowsToKeep = m_modellingRule == BaseNodeId::MandatoryPlaceholder ? 1 : 0;
        return enabledIf(!row->isLast() && validChildrenCount() > rowsToKeep);
    }
    default:
        return row->flags(index);
    }
}

QVariant PlaceHolderModel::data(const QModelIndex &index, int role) const
{
    const Row *row = AbstractModelNode::of<Row>(index);
    if (!row)
        return {};
    const int column = index.column();
    const bool isNamed = !row->name().isEmpty();
    if (role == Qt::DisplayRole && column == Row::NameColumn)
        return isNamed ? row->name() : tr("< Add Name >");
    if (role == Qt::DisplayRole && column == Row::TypeColumn && isNamed && row->typeDefinition())
        return row->typeDefinition()->displayName().text();
    if (role == Qt::DecorationRole && column == Row::CopyColumn && !row->isLast())
        return copyIcon();
    if (role == Qt::DecorationRole && column == Row::RemoveColumn && !row->isLast())
        return removeIcon();
    return {};
}

#include "moc_placeholdermodel.cpp"
