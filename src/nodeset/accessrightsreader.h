#pragma once

#include "nodes/nodeaccessinfo.h"
#include "nodeset/xmlelement.h"

class UserManagerment;

/// Reads access rights, and the users and groups they are for, from NodeSet files.
class AccessRightsReader
{
public:
    /// The content of "NodeAccessInfo" or "DefaultNodeAccessInfo"; never null. New names are added
    /// to the users and groups.
    [[nodiscard]] static NodeAccessInfo parseNodeAccessInfo(const XmlElement &element);
    /// "AR;R;W". "OB", "OP" and "A" stand for several rights.
    [[nodiscard]] static Permissions accessRightsFromString(const QString &text);

    static void readUsers(const XmlElement &users);
    static void readGroups(const XmlElement &groups);
};
