/*
 * Declares a value type whose data sits behind a pointer to a class that is incomplete here.
 */
#pragma once

#include "core/sharedvalueptr.h"

#include <QString>

class UaQualifiedNamePrivate;

/// A name within a namespace. Ordered by name first.
class UaQualifiedName
{
public:
    UaQualifiedName();
    UaQualifiedName(const QString &name, quint16 namespaceIndex);
    // Declared here and defaulted where the private class is complete. Declaring them also
    // suppresses the implicit move operations, so a move is a copy.
    UaQualifiedName(const UaQualifiedName &other);
    UaQualifiedName &operator=(const UaQualifiedName &other);
    ~UaQualifiedName();

    [[nodiscard]] quint16 namespaceIndex() const;
    void setNamespaceIndex(quint16 index);
    [[nodiscard]] QString name() const;
    void setName(const QString &name);

    /// "1:Temperature", without the index in namespace 0.
    [[nodiscard]] QString toString() const;

    bool operator==(const UaQualifiedName &other) const;
    bool operator<(const UaQualifiedName &other) const;

private:
    SharedValuePtr<UaQualifiedNamePrivate> m_pPrivate;
};
