/*
 * Keeps a single list of heap-allocated categories, looked up by qualified name, behind one
 * instance that is created on first use. Creation, lookup and update work on that list directly,
 * while both forms of deletion, the destructor and namespaceRemoved() go through deleteAll(),
 * which detaches the categories from the nodes before freeing them. Since names carry a namespace
 * index, namespaceInserted() and namespaceRemoved() renumber them when the indexes shift.
 */
#include "categoryfactory.h"

#include "nodes/category.h"
#include "nodes/zuvidenode.h"

#include <algorithm>
#include <utility>

CategoryFactory *CategoryFactory::s_pInstance = nullptr;

CategoryFactory::~CategoryFactory()
{
    deleteCategories();
}

CategoryFactory *CategoryFactory::createInstace()
{
    if (!s_pInstance)
        s_pInstance = new CategoryFactory;
    return s_pInstance;
}

void CategoryFactory::deleteInstance()
{
    delete std::exchange(s_pInstance, nullptr);
}

Category *CategoryFactory::createCategory(const UaQualifiedName &name, const QString &description)
{
    if (category(name))
        return nullptr;
    auto *created = new Category(name, description);
    m_lstCategories.append(created);
    emit categoryCreated(name);
    return created;
}

Category *CategoryFactory::category(const UaQualifiedName &name) const
{
    const auto found = std::ranges::find(m_lstCategories, name, &Category::name);
    return found == m_lstCategories.end() ? nullptr : *found;
}

QList<UaQualifiedName> CategoryFactory::categories() const
{
    QList<UaQualifiedName> names;
    for (const Category *category : m_lstCategories)
        names.append(category->name());
    return names;
}

QList<Category *> CategoryFactory::categories(quint16 namespaceIndex) const
{
    QList<Category *> found;
    for (Category *category : m_lstCategories) {
        if (category->name().namespaceIndex() == namespaceIndex)
            found.append(category);
    }
    return found;
}

void CategoryFactory::updateCategory(const UaQualifiedName &name, const QString &description)
{
    if (Category *found = category(name))
        found->setDescription(description);
}

void CategoryFactory::deleteCategories()
{
    deleteAll(m_lstCategories);
}

void CategoryFactory::deleteCategories(quint16 namespaceIndex)
{
    deleteAll(categories(namespaceIndex));
}

// Takes the list by value: deleteCategories() passes m_lstCategories itself, which removeIf()
// below shrinks while still looking things up in deleted.
void CategoryFactory::deleteAll(QList<Category *> deleted)
{
    if (deleted.isEmpty())
        return;
    // Runs while the categories still exist, because removeCategory() is given their pointers;
    // they are freed only just before the signal.
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        for (Category *category : std::as_const(deleted)) {
            if (node)
                node->removeCategory(category);
        }
    }
    m_lstCategories.removeIf([&deleted](Category *one) { return deleted.contains(one); });
    qDeleteAll(deleted);
    emit categoriesDeleted();
}

void CategoryFactory::namespaceInserted(quint16 namespaceIndex)
{
    // With 2 inserted, a category of namespace 2 moves to 3 and one of 1 stays.
    for (Category *category : std::as_const(m_lstCategories)) {
        const UaQualifiedName name = category->name();
        if (name.namespaceIndex() >= namespaceIndex)
            category->setName({ name.name(), quint16(name.namespaceIndex() + 1) });
    }
}

void CategoryFactory::namespaceRemoved(quint16 namespaceIndex)
{
    // Must come before the renumbering: with 2 removed, the categories of 3 become 2 and would
    // otherwise be deleted as well.
    deleteCategories(namespaceIndex);
    for (Category *category : std::as_const(m_lstCategories)) {
        const UaQualifiedName name = category->name();
        if (name.namespaceIndex() > namespaceIndex)
            category->setName({ name.name(), quint16(name.namespaceIndex() - 1) });
    }
}

#include "moc_categoryfactory.cpp"
