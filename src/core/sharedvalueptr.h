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
    bool operator==(const SharedValuePtr &other) const = default;

    /// For setters: copies the private object first if another value shares it.
    T *detached()
    {
        static_assert(std::is_final_v<T>, "a copy would lose what a derived class adds");
        if (m_pShared->refCount() > 1)
            *this = SharedValuePtr(new T(*m_pShared));
        return m_pShared;
    }

private:
    T *m_pShared;
};
