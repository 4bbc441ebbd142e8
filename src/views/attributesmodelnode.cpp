/*
 * Appends a child that knows its parent and its row; count() is read before the insertion, so the
 * first child gets 0.
 */
#include "attributesmodelnode.h"

AttributesModelNode &AttributesModelNode::add(AttributeType type, const QString &name,
                                              const QString &value)
{
    auto child = std::make_unique<AttributesModelNode>();
    child->m_eType = type;
    child->m_strName = name;
    child->m_strValue = value;
    child->m_pParent = this;
    child->m_iRow = count();
    return *m_children.emplace_back(std::move(child));
}
