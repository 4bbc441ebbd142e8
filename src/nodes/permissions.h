/*
 * Wraps a set of access rights as bit flags; a default object grants none.
 */
#pragma once

#include <QFlags>

/// The access rights of one user, one group, or everybody else.
class Permissions
{
public:
    enum AccessRight : int {
        AttributeReadable = 0x001,
        Readable = 0x002,
        Writable = 0x004,
        Browseable = 0x008,
        HistoryReadable = 0x010,
        HistoryInsert = 0x020,
        HistoryModify = 0x040,
        HistoryDelete = 0x080,
        EventReadable = 0x100,
        Executable = 0x200,
        AttributeWritable = 0x400,
    };
    Q_DECLARE_FLAGS(AccessRights, AccessRight)

    Permissions() = default;
    explicit Permissions(AccessRights rights)
        : m_rights(rights)
    {}

    [[nodiscard]] AccessRights accessRights() const { return m_rights; }
    void setAccessRights(AccessRights rights) { m_rights = rights; }
    // Tests one right: with 0x006, Readable (0x002) gives true and Browseable (0x008) false.
    bool operator&(AccessRight right) const { return m_rights.testFlag(right); }
    Permissions &operator|=(AccessRight right)
    {
        // Keeps the rights that are already there: 0x002 with Writable added is 0x006.
        m_rights |= right;
        return *this;
    }
    bool operator==(const Permissions &other) const = default;

private:
    AccessRights m_rights;
};
// Allows two rights to be joined by |, and has to stand outside the class.
Q_DECLARE_OPERATORS_FOR_FLAGS(Permissions::AccessRights)
