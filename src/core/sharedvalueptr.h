#pragma once

#include <type_traits>
#include <utility>

/// Holds the private object of an implicitly shared value: the one place that counts references.
template <typename T>
class SharedValuePtr
{
public:
    explicit SharedValuePtr(T *shared)
        : m_pShared(shared)
    {
        m_pShared->addRef();
    }
    SharedValuePtr(const SharedValuePtr &other)
        : SharedValuePtr(other.m_pShared)
    {}
    SharedValuePtr &operator=(SharedValuePtr other) noexcept
    {
        std::swap(m_pShared, other.m_pShared);
        return *this;
    }
    ~SharedValuePtr() { m_pShared->release(); }

    const T *operator->() const { return m_pShared; }
    const T &operator*() const { return *m_pShared; }
    bool operator==(const SharedValuePtr &other) const = default;

    /// For setters: copies the private object first if another value shares it.
    T *detached() { return detachedAs<T>(); }

    // Where T is a base class, the caller knows the class of what is held.
    template <typename Derived>
    const Derived *as() const
    {
        return static_cast<const Derived *>(m_pShared);
    }
    template <typename Derived>
    Derived *detachedAs()
    {
        static_assert(std::is_final_v<Derived>, "a copy would lose what a derived class adds");
        if (m_pShared->refCount() > 1)
            *this = SharedValuePtr(new Derived(*as<Derived>()));
        return static_cast<Derived *>(m_pShared);
    }

private:
    T *m_pShared;
};

/// The private object that all empty values of a class share. It is never deleted, because static
/// objects of other files may hold such values until the very end.
template <typename T>
T *sharedEmpty()
{
    static T *const empty = [] {
        T *created = new T;
        created->addRef();
        return created;
    }();
    return empty;
}
