/*
 * Turns the access rights in a NodeSet file into permission flags and enters the names it meets
 * into the lists of users and groups. Both kinds of names take the same path and differ only in
 * the list that is passed along. Rights are texts of short tokens, which accessRightsFromString()
 * combines into one set of flags.
 */
#include "accessrightsreader.h"

#include "nodes/usermanagerment.h"

#include <QHash>

using namespace Qt::StringLiterals;

namespace {

void readNames(const XmlElement &list, const char *elementName, UserManagerment *names)
{
    for (const XmlElement child : list) {
        if (child.isNamed(elementName))
            names->addUser(child.text());
    }
}

AssignedPermissions assignedPermissions(const XmlElement &element, UserManagerment *names)
{
    // The name is added here too, so rights may be given to somebody whom readUsers() or
    // readGroups() has not met. What addUser() returns ties the rights to that name.
    return { AccessRightsReader::accessRightsFromString(element.text()).accessRights(),
             names->addUser(element.attribute("ID")) };
}

} // namespace

NodeAccessInfo AccessRightsReader::parseNodeAccessInfo(const XmlElement &element)
{
    QList<AssignedPermissions> users;
    QList<AssignedPermissions> groups;
    // Keeps its default when there is no "Other" element; with several of them the last one
    // counts.
    Permissions other;
    for (const XmlElement child : element) {
        if (child.isNamed("User"))
            users.append(assignedPermissions(child, UserManagerment::createUserInstace()));
        else if (child.isNamed("Group"))
            groups.append(assignedPermissions(child, UserManagerment::createGroupInstace()));
        else if (child.isNamed("Other"))
            other = accessRightsFromString(child.text());
    }
    NodeAccessInfo info;
    // A missing attribute means that signing or encryption is not required.
    info.setSigningRequired(element.boolAttribute("SigningRequired", false));
    info.setEncryptionRequired(element.boolAttribute("EncryptionRequired", false));
    info.setUsers(users);
    info.setGroups(groups);
    info.setOther(other);
    return info;
}

Permissions AccessRightsReader::accessRightsFromString(const QString &text)
{
    using enum Permissions::AccessRight;
    // The three sets build on each other: a right added to observer also reaches operation and
    // all.
    static constexpr Permissions::AccessRights observer
        = AttributeReadable | Readable | Browseable | HistoryReadable | EventReadable;
    static constexpr Permissions::AccessRights operation = observer | Writable | Executable;
    static constexpr Permissions::AccessRights all
        = operation | HistoryInsert | HistoryModify | HistoryDelete | AttributeWritable;
    static const QHash<QString, Permissions::AccessRights> rightsByToken = {
        { u"AR"_s, AttributeReadable }, { u"R"_s, Readable },
        { u"W"_s, Writable },           { u"B"_s, Browseable },
        { u"HR"_s, HistoryReadable },   { u"HI"_s, HistoryInsert },
        { u"HM"_s, HistoryModify },     { u"HD"_s, HistoryDelete },
        { u"E"_s, EventReadable },      { u"X"_s, Executable },
        { u"AW"_s, AttributeWritable }, { u"OB"_s, observer },
        { u"OP"_s, operation },         { u"A"_s, all },
    };
    Permissions::AccessRights rights;
    // "OB;W" gives the five rights of observer and Writable. Tokens must match exactly, including
    // case and spaces; an unknown or empty one adds nothing, so an empty text gives no rights.
    for (const QString &token : text.split(u';'))
        rights |= rightsByToken.value(token);
    return Permissions(rights);
}

void AccessRightsReader::readUsers(const XmlElement &users)
{
    readNames(users, "User", UserManagerment::createUserInstace());
}

void AccessRightsReader::readGroups(const XmlElement &groups)
{
    readNames(groups, "Group", UserManagerment::createGroupInstace());
}
