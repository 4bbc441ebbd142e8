/*
 * Stores access rights in a private object that copies share, and turns them into bytes and back.
 * Getters read the shared object, while setters go through detached() first, so that other copies
 * keep their values. toByteArray() and fromByteArray() must keep the same order of fields, because
 * the bytes carry no names.
 */
#include "nodeaccessinfo.h"

#include "core/refcounted.h"
#include "modelfiles/binarydecoder.h"
#include "modelfiles/binaryencoder.h"

#include <QIODevice>

// The initial values here are what a null object reports: nothing required, no entries.
class NodeAccessInfoPrivate final : public RefCounted
{
public:
    bool m_bSigningRequired = false;
    bool m_bEncryptionRequired = false;
    QList<AssignedPermissions> m_lstUsers;
    QList<AssignedPermissions> m_lstGroups;
    Permissions m_other;
};

namespace {

// Writes the count, then the id and the rights of each entry. The old id is the index into the
// mapping: with { 0, 5, 7 }, user 2 is written as 7, and user 3, who is behind its end, as 0.
void writeEntries(BinaryEncoder &encoder, const QList<AssignedPermissions> &entries,
                  const QList<quint16> &mapping)
{
    encoder.writeInt32({}, int(entries.size()));
    for (const AssignedPermissions &entry : entries) {
        encoder.writeUInt16({}, mapping.value(entry.user()));
        encoder.writeUInt16({}, quint16(entry.accessRights()));
    }
}

Permissions::AccessRights readRights(BinaryDecoder &decoder)
{
    quint16 rights = 0;
    decoder.readUInt16({}, rights);
    return Permissions::AccessRights(rights);
}

QList<AssignedPermissions> readEntries(BinaryDecoder &decoder, const QList<quint16> &mapping)
{
    QList<AssignedPermissions> entries;
    int count = 0;
    quint16 id = 0;
    decoder.readInt32({}, count);
    // The loop also stops when no further id can be read, so a count larger than the data adds no
    // entries without end. A count of 0 or below gives an empty list.
    for (int i = 0; i < count && decoder.readUInt16({}, id); ++i)
        entries.append({ readRights(decoder), mapping.value(id) });
    return entries;
}

} // namespace

NodeAccessInfo::NodeAccessInfo()
    : m_pPrivate(sharedEmpty<NodeAccessInfoPrivate>())
{}

NodeAccessInfo::NodeAccessInfo(const NodeAccessInfo &other) = default;
NodeAccessInfo &NodeAccessInfo::operator=(const NodeAccessInfo &other) = default;
NodeAccessInfo::~NodeAccessInfo() = default;

bool NodeAccessInfo::isNull() const
{
    // Compares addresses, not values: an object whose rights were set to the defaults is no longer
    // null, though operator== finds it equal to a null one.
    return m_pPrivate.operator->() == sharedEmpty<NodeAccessInfoPrivate>();
}

NodeAccessInfo &NodeAccessInfo::clear()
{
    *this = NodeAccessInfo();
    return *this;
}

bool NodeAccessInfo::signingRequired() const
{
    return m_pPrivate->m_bSigningRequired;
}

void NodeAccessInfo::setSigningRequired(bool required)
{
    m_pPrivate.detached()->m_bSigningRequired = required;
}

bool NodeAccessInfo::encryptionRequired() const
{
    return m_pPrivate->m_bEncryptionRequired;
}

void NodeAccessInfo::setEncryptionRequired(bool required)
{
    m_pPrivate.detached()->m_bEncryptionRequired = required;
}

QList<AssignedPermissions> NodeAccessInfo::users() const
{
    return m_pPrivate->m_lstUsers;
}

void NodeAccessInfo::setUsers(const QList<AssignedPermissions> &users)
{
    m_pPrivate.detached()->m_lstUsers = users;
}

QList<AssignedPermissions> NodeAccessInfo::groups() const
{
    return m_pPrivate->m_lstGroups;
}

void NodeAccessInfo::setGroups(const QList<AssignedPermissions> &groups)
{
    m_pPrivate.detached()->m_lstGroups = groups;
}

Permissions NodeAccessInfo::other() const
{
    return m_pPrivate->m_other;
}

void NodeAccessInfo::setOther(const Permissions &other)
{
    m_pPrivate.detached()->m_other = other;
}

AssignedPermissions NodeAccessInfo::user() const
{
    // value() gives a default entry for an empty list, where at() would fail.
    return m_pPrivate->m_lstUsers.value(0);
}

AssignedPermissions NodeAccessInfo::group() const
{
    return m_pPrivate->m_lstGroups.value(0);
}

void NodeAccessInfo::setUser(const AssignedPermissions &user)
{
    setUsers({ user });
}

void NodeAccessInfo::setGroup(const AssignedPermissions &group)
{
    setGroups({ group });
}

bool NodeAccessInfo::operator==(const NodeAccessInfo &other) const
{
    // Copies that share their data are equal without a look at the lists. Otherwise the order of
    // the entries counts too, as the lists are compared one by one.
    return m_pPrivate == other.m_pPrivate
        || (signingRequired() == other.signingRequired()
            && encryptionRequired() == other.encryptionRequired() && users() == other.users()
            && groups() == other.groups() && this->other() == other.other());
}

QByteArray NodeAccessInfo::toByteArray(const QList<quint16> &userMapping,
                                       const QList<quint16> &groupMapping) const
{
    QByteArray bytes;
    QDataStream stream(&bytes, QIODevice::WriteOnly);
    // The order from here on is signing, encryption, users, groups, and the rights of all others
    // last. Each list brings its own count, which tells the reader where the next one starts.
    BinaryEncoder encoder(&stream, {});
    encoder.writeBoolean({}, signingRequired());
    encoder.writeBoolean({}, encryptionRequired());
    writeEntries(encoder, users(), userMapping);
    writeEntries(encoder, groups(), groupMapping);
    encoder.writeUInt16({}, quint16(other().accessRights()));
    return bytes;
}

// What the bytes lack counts as 0 and false.
NodeAccessInfo NodeAccessInfo::fromByteArray(const QByteArray &bytes,
                                             const QList<quint16> &userMapping,
                                             const QList<quint16> &groupMapping)
{
    // The mappings work as in toByteArray(), but lead from the ids in the bytes to those in use.
    // To get the same entries back, the caller needs the reverse mapping: if 2 was written as 7,
    // index 7 has to hold 2.
    ByteReader reader(bytes);
    BinaryDecoder decoder(&reader);
    bool signing = false;
    bool encryption = false;
    decoder.readBoolean({}, signing);
    decoder.readBoolean({}, encryption);

    NodeAccessInfo info;
    // The setters run whatever the bytes hold, so even empty bytes give an object that is not
    // null.
    info.setSigningRequired(signing);
    info.setEncryptionRequired(encryption);
    info.setUsers(readEntries(decoder, userMapping));
    info.setGroups(readEntries(decoder, groupMapping));
    info.setOther(Permissions(readRights(decoder)));
    return info;
}
