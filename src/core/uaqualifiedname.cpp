/*
 * Implements the name as a handle on a private block that counts its own owners. Getters read the
 * block, setters go through detached(), and equality first checks whether both handles hold the
 * same block. The count is a plain integer, so handles on one block must not be copied or
 * destroyed in several threads at once.
 */
#include "uaqualifiedname.h"

/// Counts its owners without atomics: names are copied more than anything else.
class UaQualifiedNamePrivate final
{
public:
    UaQualifiedNamePrivate() = default;
    UaQualifiedNamePrivate(const QString &name, quint16 namespaceIndex)
        : m_iNamespaceIndex(namespaceIndex)
        , m_strName(name)
    {}
    // Goes through the other constructor so that the new block starts with a count of 0 instead of
    // taking over the owners of its source.
    UaQualifiedNamePrivate(const UaQualifiedNamePrivate &other)
        : UaQualifiedNamePrivate(other.m_strName, other.m_iNamespaceIndex)
    {}
    // Memberwise assignment would overwrite the owner count as well.
    UaQualifiedNamePrivate &operator=(const UaQualifiedNamePrivate &) = delete;

    void addRef() { ++m_iCount; }
    // The block deletes itself with its last owner, so it must come from new and must not be
    // touched after this call.
    void release()
    {
        if (--m_iCount == 0)
            delete this;
    }
    [[nodiscard]] int refCount() const { return m_iCount; }

    quint16 m_iNamespaceIndex = 0;
    QString m_strName;

private:
    // A new block has no owner until addRef() is called.
    int m_iCount = 0;
};

UaQualifiedName::UaQualifiedName()
    : m_pPrivate(sharedEmpty<UaQualifiedNamePrivate>())
{}

UaQualifiedName::UaQualifiedName(const QString &name, quint16 namespaceIndex)
    : m_pPrivate(new UaQualifiedNamePrivate(name, namespaceIndex))
{}

UaQualifiedName::UaQualifiedName(const UaQualifiedName &other) = default;
UaQualifiedName &UaQualifiedName::operator=(const UaQualifiedName &other) = default;
UaQualifiedName::~UaQualifiedName() = default;

quint16 UaQualifiedName::namespaceIndex() const
{
    return m_pPrivate->m_iNamespaceIndex;
}

void UaQualifiedName::setNamespaceIndex(quint16 index)
{
    m_pPrivate.detached()->m_iNamespaceIndex = index;
}

QString UaQualifiedName::name() const
{
    return m_pPrivate->m_strName;
}

void UaQualifiedName::setName(const QString &name)
{
    m_pPrivate.detached()->m_strName = name;
}

QString UaQualifiedName::toString() const
{
    const quint16 index = m_pPrivate->m_iNamespaceIndex;
    return index == 0 ? m_pPrivate->m_strName
                      : QString::number(index) + u':' + m_pPrivate->m_strName;
}

bool UaQualifiedName::operator==(const UaQualifiedName &other) const
{
    return m_pPrivate == other.m_pPrivate
        || (m_pPrivate->m_iNamespaceIndex == other.m_pPrivate->m_iNamespaceIndex
            && m_pPrivate->m_strName == other.m_pPrivate->m_strName);
}

// The index decides only between equal names: "A" in namespace 5 comes before "B" in namespace 1.
// Case matters.
bool UaQualifiedName::operator<(const UaQualifiedName &other) const
{
    const int order = m_pPrivate->m_strName.compare(other.m_pPrivate->m_strName);
    return order != 0 ? order < 0
                      : m_pPrivate->m_iNamespaceIndex < other.m_pPrivate->m_iNamespaceIndex;
}
