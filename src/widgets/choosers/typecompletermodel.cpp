#include "typecompletermodel.h"

#include "nodes/forwardreferences.h"
#include "nodes/zuvidenode.h"

#include <QFont>
#include <QSet>

#include <algorithm>

void TypeCompleterModel::setRootNodes(const QList<ZuVideNode *> &roots, quint16 maxNamespaceIndex)
{
    beginResetModel();
    m_lstRows.clear();
    QSet<const ZuVideNode *> visited; // files may hold circles of subtypes
    QList<ZuVideNode *> pending = roots;
    while (!pending.isEmpty()) {
        const ZuVideNode *type = pending.takeFirst();
        if (!type || visited.contains(type))
            continue;
        visited.insert(type);
        if (type->nodeId().namespaceIndex() <= maxNamespaceIndex)
            m_lstRows.append({ type->nodeId(), type->browseName().name(), type->isAbstract() });
        const QList<ZuVideNode *> subtypes = forwardTargets(type, BaseNodeId::HasSubtype);
        std::copy(subtypes.crbegin(), subtypes.crend(), std::front_inserter(pending));
    }
    endResetModel();
}

std::optional<UaNodeId> TypeCompleterModel::find(const QString &name) const
{
    const auto row = std::ranges::find(m_lstRows, name, &TypeCompleterModelNode::typeName);
    return row == m_lstRows.cend() ? std::nullopt : std::optional(row->id);
}

int TypeCompleterModel::rowCount(const QModelIndex &parent) const
{
    return parent.isValid() ? 0 : int(m_lstRows.size());
}

QVariant TypeCompleterModel::data(const QModelIndex &index, int role) const
{
    if (!index.isValid())
        return {};
    const TypeCompleterModelNode &row = m_lstRows.at(index.row());
    if (role == Qt::DisplayRole || role == Qt::EditRole)
        return row.typeName;
    if (role == NodeIdRole)
        return row.id.toXmlString();
    if (role != Qt::FontRole || !row.isAbstract)
        return {};
    QFont italic;
    italic.setItalic(true);
    return italic;
}

#include "moc_typecompletermodel.cpp"
