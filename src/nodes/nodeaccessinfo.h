#pragma once

#include "core/sharedvalueptr.h"
#include "nodes/assignedpermissions.h"

#include <QByteArray>
#include <QList>

class NodeAccessInfoPrivate;

/// The access rights of a node, or the default ones of a model. Null until something is set.
class NodeAccessInfo
{
public:
    NodeAccessInfo();
    NodeAccessInfo(const NodeAccessInfo &other);
    NodeAccessInfo &operator=(const NodeAccessInfo &other);
    ~NodeAccessInfo();

    [[nodiscard]] bool isNull() const;
    NodeAccessInfo &clear();

    [[nodiscard]] bool signingRequired() const;
    void setSigningRequired(bool required);
    [[nodiscard]] bool encryptionRequired() const;
    void setEncryptionRequired(bool required);
    [[nodiscard]] QList<AssignedPermissions> users() const;
    void setUsers(const QList<AssignedPermissions> &users);
    [[nodiscard]] QList<AssignedPermissions> groups() const;
    void setGroups(const QList<AssignedPermissions> &groups);
    /// The rights of everybody whom no entry names.
    [[nodiscard]] Permissions other() const;
    void setOther(const Permissions &other);

    /// The first entry, or one without id and rights.
    [[nodiscard]] AssignedPermissions user() const;
    [[nodiscard]] AssignedPermissions group() const;
    /// Replaces the whole list by the one entry.
    void setUser(const AssignedPermissions &user);
    void setGroup(const AssignedPermissions &group);

    /// Compares the rights, not whether they are null.
    bool operator==(const NodeAccessInfo &other) const;

    /// The mappings give the id to write, or to use, for each id.
    [[nodiscard]] QByteArray toByteArray(const QList<quint16> &userMapping,
                                         const QList<quint16> &groupMapping) const;
    [[nodiscard]] static NodeAccessInfo fromByteArray(const QByteArray &bytes,
                                                      const QList<quint16> &userMapping,
                                                      const QList<quint16> &groupMapping);

private:
    SharedValuePtr<NodeAccessInfoPrivate> m_pPrivate;
};
