#pragma once

#include "core/uaqualifiedname.h"

#include <QList>
#include <QObject>

class Category;

/// Owns the categories of all models; no two have the same name.
class CategoryFactory : public QObject
{
    Q_OBJECT

public:
    ~CategoryFactory() override;

    [[nodiscard]] static CategoryFactory *createInstace();
    static void deleteInstance();

    /// Null when the name is taken.
    Category *createCategory(const UaQualifiedName &name, const QString &description);
    [[nodiscard]] Category *category(const UaQualifiedName &name) const;
    [[nodiscard]] QList<UaQualifiedName> categories() const;
    [[nodiscard]] QList<Category *> categories(quint16 namespaceIndex) const;
    void updateCategory(const UaQualifiedName &name, const QString &description);
    /// Nodes forget the categories that are deleted.
    void deleteCategories();
    void deleteCategories(quint16 namespaceIndex);

    /// The names follow their models when a namespace was put in or taken out below them.
    void namespaceInserted(quint16 namespaceIndex);
    void namespaceRemoved(quint16 namespaceIndex);

signals:
    void categoryCreated(const UaQualifiedName &name);
    void categoriesDeleted();

private:
    CategoryFactory() = default;

    void deleteAll(QList<Category *> deleted);

    QList<Category *> m_lstCategories;

    static CategoryFactory *s_pInstance;
};
