/*
 * Keeps the child list and the QObject parent in step through insert() and remove(), so that a
 * node is deleted with its parent unless it was removed before.
 */
#include "projectmodelnode.h"

ProjectModelNode::ProjectModelNode(const QString &displayName, NodeType type, const QString &icon)
    : m_strDisplayName(displayName)
    , m_strIcon(icon)
    , m_eType(type)
{}

void ProjectModelNode::setDisplayName(const QString &text)
{
    m_strDisplayName = text;
    emit changed();
}

ProjectModelNode *ProjectModelNode::parentNode() const
{
    return static_cast<ProjectModelNode *>(parent());
}

// Searches the children of the parent; a node without one is at 0.
int ProjectModelNode::row() const
{
    const ProjectModelNode *parent = parentNode();
    return parent ? int(parent->m_lstChildren.indexOf(const_cast<ProjectModelNode *>(this))) : 0;
}

void ProjectModelNode::insert(int row, ProjectModelNode *child)
{
    m_lstChildren.insert(row, child);
    child->setParent(this);
}

void ProjectModelNode::remove(ProjectModelNode *child)
{
    m_lstChildren.removeOne(child);
    child->setParent(nullptr);
}

#include "moc_projectmodelnode.cpp"
