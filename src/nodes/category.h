/*
 * Holds the name and description of a group as plain values; setName() does not look for
 * duplicates, so whoever renames a category must keep it distinct from the others.
 */
#pragma once

#include "core/uaqualifiedname.h"

#include <QString>

/// A named group of nodes.
class Category
{
public:
    Category(const UaQualifiedName &name, const QString &description)
        : m_name(name)
        , m_strDescription(description)
    {}

    [[nodiscard]] UaQualifiedName name() const { return m_name; }
    void setName(const UaQualifiedName &name) { m_name = name; }
    [[nodiscard]] QString description() const { return m_strDescription; }
    void setDescription(const QString &description) { m_strDescription = description; }

private:
    UaQualifiedName m_name;
    QString m_strDescription;
};
