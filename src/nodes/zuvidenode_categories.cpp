#include "nodes/category.h"
#include "nodes/categoryfactory.h"
#include "nodes/zuvidenode.h"

#include <algorithm>

void ZuVideNode::addToCategory(const UaQualifiedName &name)
{
    CategoryFactory *factory = CategoryFactory::createInstace();
    Category *category = factory->category(name);
    if (!category)
        category = factory->createCategory(name, {});
    if (!m_lstCategories.contains(category))
        m_lstCategories.append(category);
}

void ZuVideNode::setCategories(const QList<UaQualifiedName> &names)
{
    removeCategories();
    for (const UaQualifiedName &name : names)
        addToCategory(name);
}

void ZuVideNode::removeCategories()
{
    m_lstCategories.clear();
}

bool ZuVideNode::removeCategory(Category *category)
{
    return m_lstCategories.removeOne(category);
}

QList<UaQualifiedName> ZuVideNode::categories() const
{
    QList<UaQualifiedName> names;
    for (const Category *category : m_lstCategories)
        names.append(category->name());
    return names;
}

bool ZuVideNode::inCategory(const UaQualifiedName &name) const
{
    return std::ranges::find(m_lstCategories, name, &Category::name) != m_lstCategories.end();
}
