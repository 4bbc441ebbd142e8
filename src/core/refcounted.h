#pragma once

#include <QAtomicInt>

/// Base of the private data that copies of a value share. A new object, a copy too, counts from 0.
class RefCounted
{
public:
    RefCounted() = default;
    RefCounted(const RefCounted & /*other*/) {}
    RefCounted &operator=(const RefCounted &) = delete;
    virtual ~RefCounted() = default;

    /// False only when the count is 0 afterwards.
    bool addRef() { return m_iCount.ref(); }
    /// Deletes the object with its last reference.
    void release()
    {
        if (!m_iCount.deref())
            delete this;
    }
    [[nodiscard]] int refCount() const { return m_iCount.loadRelaxed(); }

private:
    QAtomicInt m_iCount = 0;
};
