#include "typecompletermodel.h"

#include "nodes/forwardreferences.h"
#include "nodes/zuvidenode.h"
#include "project/modellocking.h"

#include <QFont>
#include <QHash>
#include <QSet>

#include <algorithm>

using namespace Qt::StringLiterals;

QString TypeCompleterModel::withModel(const QString &name, const UaNodeId &id)
{
    return u"%1 (%2)"_s.arg(name, UaNodeId::namespaceUri(id.namespaceIndex()));
}

void TypeCompleterModel::clear()
{
    if (!m_lstRows.isEmpty()) // the list of the completer is only made for a reset
        setRootNodes({}, {});
}

void TypeCompleterModel::setRootNodes(const QList<ZuVideNode *> &roots, const Filter &isOffered)
{
    beginResetModel();
    m_lstRows.clear();
    m_lstOthers.clear();
    QHash<QString, int> counts;
    QSet<const ZuVideNode *> visited; // files may hold circles of subtypes
    QList<ZuVideNode *> pending = roots;
    while (!pending.isEmpty()) {
        const ZuVideNode *type = pending.takeFirst();
        if (!type || visited.contains(type))
            continue;
        visited.insert(type);
        const QString name = type->browseName().name();
        const bool isRow = isOffered(type);
        (isRow ? m_lstRows : m_lstOthers).append({ type->nodeId(), name, type->isAbstract(), {} });
        counts[name] += isRow;
        const QList<ZuVideNode *> subtypes = forwardTargets(type, BaseNodeId::HasSubtype);
        std::copy(subtypes.crbegin(), subtypes.crend(), std::front_inserter(pending));
    }
    for (TypeCompleterModelNode &row : m_lstRows) {
        if (counts.value(row.typeName) > 1)
            row.fullName = withModel(row.typeName, row.id);
    }
    endResetModel();
}

/// Those that came with the program, and those that the user imported.
static bool isOfficial(quint16 model)
{
    return ModelLocking::createInstace()->permanentlyLockedModels().contains(model)
        || UaNodeId::namespaceUri(model).contains("opcfoundation.org/UA/"_L1, Qt::CaseInsensitive);
}

std::optional<UaNodeId> TypeCompleterModel::find(const QString &text, quint16 modelOfNode) const
{
    std::optional<UaNodeId> found;
    for (const TypeCompleterModelNode &row : m_lstRows) {
        if (row.typeName != text && row.fullName != text)
            continue;
        const quint16 model = row.id.namespaceIndex();
        if (!isOfficial(model))
            return row.id;
        if (!found || (model == modelOfNode && found->namespaceIndex() != model))
            found = row.id;
    }
    return found;
}

std::optional<UaNodeId> TypeCompleterModel::findOther(const QString &name) const
{
    const auto row = std::ranges::find(m_lstOthers, name, &TypeCompleterModelNode::typeName);
    return row == m_lstOthers.cend() ? std::nullopt : std::optional(row->id);
}

QString TypeCompleterModel::findInAnyCase(const QString &name) const
{
    const auto row = std::ranges::find_if(m_lstRows, [&name](const TypeCompleterModelNode &each) {
        return each.typeName.compare(name, Qt::CaseInsensitive) == 0;
    });
    return row == m_lstRows.cend() ? QString() : row->typeName;
}

bool TypeCompleterModel::hasNamesake(const UaNodeId &id) const
{
    const auto row = std::ranges::find(m_lstRows, id, &TypeCompleterModelNode::id);
    return row != m_lstRows.cend() && !row->fullName.isEmpty();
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
        return row.fullName.isEmpty() ? row.typeName : row.fullName;
    if (role == NodeIdRole)
        return row.id.toXmlString();
    if (role != Qt::FontRole || !row.isAbstract)
        return {};
    QFont italic;
    italic.setItalic(true);
    return italic;
}

#include "moc_typecompletermodel.cpp"
