#pragma once

#include "core/sharedvalueptr.h"
#include "core/zuvidestructureprivate.h"

/// Any structured value. An extension object holds its structure as one of these, and each
/// structure class can take its data back out of it.
///
/// A structure class that writes puts a changed copy of its data in place of the shared one.
class ZuVideStructure
{
public:
    /// Empty.
    ZuVideStructure();
    virtual ~ZuVideStructure() = default;
    ZuVideStructure(const ZuVideStructure &) = default;
    ZuVideStructure &operator=(const ZuVideStructure &) = default;

    [[nodiscard]] ZuVideStructurePrivate::Kind kind() const { return m_pPrivate->kind(); }
    /// The properties that templates ask for; empty for an unknown key.
    [[nodiscard]] virtual QString read(const QString &key) const { return m_pPrivate->read(key); }
    /// The default XML encoding of the structure's data type.
    [[nodiscard]] virtual UaNodeId xmlIdentifier() const { return m_pPrivate->xmlIdentifier(); }

protected:
    explicit ZuVideStructure(ZuVideStructurePrivate *shared)
        : m_pPrivate(shared)
    {}

    SharedValuePtr<ZuVideStructurePrivate> m_pPrivate;
};
