/*
 * Serves one list of NodeIds to two kinds of readers: Qt views ask by row and column, templates
 * ask by text keys. For templates, getList() hands out the row numbers as text, and getVariable()
 * takes such a number back as the first part of a key like "2.Identifier". Both therefore have to
 * count rows in the same way.
 */
#include "nodeidmodel.h"

#include "generator/browseresult.h"

using namespace Qt::StringLiterals;

NodeIdModel::NodeIdModel(const QList<NodeIdData> &nodeIds, QObject *parent)
    : QAbstractTableModel(parent)
    , m_lstNodeIds(nodeIds)
{}

int NodeIdModel::rowCount(const QModelIndex &parent) const
{
    // A table has rows only below the invisible root; a valid parent is a cell, and cells have no
    // children.
    return parent.isValid() ? 0 : int(m_lstNodeIds.size());
}

int NodeIdModel::columnCount(const QModelIndex &) const
{
    return 2;
}

QVariant NodeIdModel::data(const QModelIndex &index, int role) const
{
    // Refuses invalid indexes, those of other models and those out of range, so at() below gets an
    // existing row.
    if (!checkIndex(index, CheckIndexOption::IndexIsValid))
        return {};
    const NodeIdData &data = m_lstNodeIds.at(index.row());
    if (role == Qt::ToolTipRole)
        return ZuVideNode::nodeClassToString(data.nodeClass());
    if (role == Qt::DisplayRole)
        return index.column() == 0 ? data.symbolicName() : QString::number(data.identifier());
    return {};
}

QVariant NodeIdModel::headerData(int section, Qt::Orientation orientation, int role) const
{
    if (orientation != Qt::Horizontal || role != Qt::DisplayRole)
        return {};
    if (section == 0)
        return tr("SymbolicName");
    return section == 1 ? tr("Numeric Identifier") : QVariant();
}

QString NodeIdModel::getVariable(const QString &name)
{
    // Tested before the split, since the first part of this key is no row number.
    if (name == "NodeIds.Length"_L1)
        return QString::number(m_lstNodeIds.size());

    const QStringList parts = name.split(u'.');
    const int row = parts.first().toInt();
    // A key without a dot names no property, and at() must not get a row outside the list.
    if (parts.size() < 2 || row < 0 || row >= m_lstNodeIds.size())
        return {};
    const NodeIdData &data = m_lstNodeIds.at(row);
    if (parts.at(1) == "SymbolicName"_L1)
        return data.symbolicName();
    if (parts.at(1) == "Identifier"_L1)
        return QString::number(data.identifier());
    return parts.at(1) == "NodeClass"_L1 ? ZuVideNode::nodeClassToString(data.nodeClass())
                                         : QString();
}

QStringList NodeIdModel::getList(const QString &name)
{
    QStringList result;
    // The test of the name stands in the loop condition, so another name gives an empty list.
    // Three NodeIds give "0", "1" and "2".
    for (qsizetype row = 0; name == "NodeIds"_L1 && row < m_lstNodeIds.size(); ++row)
        result.append(QString::number(row));
    return result;
}

QList<BrowseResult> NodeIdModel::browse(const UaNodeId &, QString &, const UaNodeId &, bool, int)
{
    return {};
}

QList<BrowseResult> NodeIdModel::browse(const UaNodeId &, const QString &)
{
    return {};
}

#include "moc_nodeidmodel.cpp"
