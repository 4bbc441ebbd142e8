#pragma once

#include <QString>

/// The XML namespaces of NodeSet files.
class NamespaceGlobals
{
public:
    /// The URI of the base model.
    static inline const QString OPC_UA = QStringLiteral("http://opcfoundation.org/UA/");
    static inline const QString Schema_OPC_NodeSet
        = QStringLiteral("http://opcfoundation.org/UA/2011/03/UANodeSet.xsd");
    static inline const QString Schema_OPC_UA_Types
        = QStringLiteral("http://opcfoundation.org/UA/2008/02/Types.xsd");
    /// What the program itself adds: access rights, users, groups and the tool that wrote the file.
    static inline const QString Schema_Velmora_Extensions
        = QStringLiteral("urn:velmora:quorvane:nodeset");

    /// The namespace of the XML values of a model's data types.
    [[nodiscard]] static QString typesNamespace(quint16 namespaceIndex);
};
