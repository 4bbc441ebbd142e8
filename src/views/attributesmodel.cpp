/*
 * Presents a tree of attribute rows to Qt views in two columns, name and value. Each setter goes
 * through fill(), which swaps the whole tree inside a model reset and lets the matching
 * AttributeRows function build the new rows. An index carries the pointer of its row, so indexes
 * and row pointers from before a refill must not be used afterwards.
 */
#include "attributesmodel.h"

#include "views/attributerows.h"

template <typename Subject>
void AttributesModel::fill(Mode mode, const Subject *subject,
                           void (*addRows)(AttributesModelNode &, const Subject *))
{
    // The reset encloses the clearing, since views must drop their indexes before the rows are
    // freed.
    beginResetModel();
    m_eMode = mode;
    m_root.clear();
    if (subject)
        addRows(m_root, subject);
    endResetModel();
}

void AttributesModel::sltSetNodeData(const ZuVideNode *node)
{
    fill(Mode::Node, node, AttributeRows::addNode);
}

void AttributesModel::sltSetProjectData(const ProjectModel *project)
{
    fill(Mode::Project, project, AttributeRows::addProject);
}

void AttributesModel::sltSetModelData(const ProjectModelNodeModel *model)
{
    fill(Mode::Model, model, AttributeRows::addModel);
}

void AttributesModel::setTemplateSetData(const ProjectModel *project)
{
    fill(Mode::TemplateSet, project, AttributeRows::addTemplateSet);
}

QModelIndex AttributesModel::indexWithType(AttributesModelNode::AttributeType type) const
{
    for (int row = 0; row < m_root.count(); ++row) {
        if (m_root.at(row)->type() == type)
            return index(row, 0);
    }
    return {};
}

const AttributesModelNode *AttributesModel::node(const QModelIndex &index)
{
    return static_cast<const AttributesModelNode *>(index.constInternalPointer());
}

const AttributesModelNode *AttributesModel::nodeOrRoot(const QModelIndex &index) const
{
    // The invalid index stands for the hidden root.
    return index.isValid() ? node(index) : &m_root;
}

QModelIndex AttributesModel::index(int row, int column, const QModelIndex &parent) const
{
    // Keeps at() within its bounds, where it would otherwise throw.
    if (!hasIndex(row, column, parent))
        return {};
    return createIndex(row, column, nodeOrRoot(parent)->at(row));
}

QModelIndex AttributesModel::parent(const QModelIndex &index) const
{
    const AttributesModelNode *above = nodeOrRoot(index)->parent();
    // Top-level rows and the root itself get an invalid parent; column 0 is used because only it
    // has children.
    return above && above != &m_root ? createIndex(above->row(), 0, above) : QModelIndex();
}

int AttributesModel::rowCount(const QModelIndex &parent) const
{
    return parent.column() > 0 ? 0 : nodeOrRoot(parent)->count();
}

QVariant AttributesModel::data(const QModelIndex &index, int role) const
{
    if (!index.isValid() || role != Qt::DisplayRole)
        return {};
    return index.column() == 0 ? node(index)->name() : node(index)->value();
}

QVariant AttributesModel::headerData(int section, Qt::Orientation orientation, int role) const
{
    if (orientation != Qt::Horizontal || role != Qt::DisplayRole)
        return {};
    return section == 0 ? tr("Attribute") : tr("Value");
}

#include "moc_attributesmodel.cpp"
