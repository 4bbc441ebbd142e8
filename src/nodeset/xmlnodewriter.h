#pragma once

#include "nodeset/filenamespaces.h"
#include "nodeset/xmlaliases.h"

#include <QDomDocument>

class DaEnumValue;
class DaField;
class NodeAccessInfo;
class Permissions;
class UaDataType;
class UaLocalizedText;
class UaReference;
class UaValue;
class ZuVideNode;

/// Writes nodes as the elements of a NodeSet file, and collects the namespaces and aliases that the
/// file needs for them. Attributes with their default values are left out.
class XmlNodeWriter
{
public:
    /// The aliases stay the caller's.
    XmlNodeWriter(const QDomDocument &document, const QList<quint16> &fileNamespaces,
                  XmlAliases *aliases);

    /// References to nodes of models above it are left out.
    void setCurrentNamespace(quint16 namespaceIndex) { m_iCurrentNamespace = namespaceIndex; }
    /// For a file that cannot say the default access rights of its models once for all nodes.
    void setWritesDefaultRights(bool writes) { m_bWritesDefaultRights = writes; }

    [[nodiscard]] QDomElement writeNode(const ZuVideNode *node);
    /// What an element for access rights holds.
    void setNodeAccessInfoContent(QDomElement &element, const NodeAccessInfo &info);

    [[nodiscard]] FileNamespaces &namespaces() { return m_namespaces; }
    QDomElement appendElement(QDomElement &parent, const QString &name);
    QDomElement appendText(QDomElement &parent, const QString &name, const QString &text);
    /// An element for one extension; the caller fills it.
    QDomElement appendExtension(QDomElement &extensions);
    /// An extension with an element of the program's own namespace.
    QDomElement appendOwnExtension(QDomElement &extensions, const QString &name);

private:
    void setAttributes(QDomElement &element, const ZuVideNode *node);
    void setClassAttributes(QDomElement &element, const ZuVideNode *node);
    void setVariableAttributes(QDomElement &element, const ZuVideNode *node);
    void setTypeAttribute(QDomElement &element, const QString &name, const UaNodeId &typeId);
    void setDataType(QDomElement &element, const UaNodeId &dataTypeId);
    void setSymbolicName(QDomElement &element, const QString &symbolicName, const QString &name);
    void appendLocalizedText(QDomElement &parent, const QString &name, const UaLocalizedText &text);
    void setReferences(QDomElement &element, const ZuVideNode *node);
    void setReference(QDomElement &references, const UaNodeId &type, const UaNodeId &otherId,
                      bool isForward);
    void setExtensions(QDomElement &element, const ZuVideNode *node);
    void setValue(QDomElement &element, const UaValue &value);
    void setDefinition(QDomElement &element, const UaDataType *dataType);
    void setField(QDomElement &definition, const DaField *field);
    void setEnumValue(QDomElement &definition, const DaEnumValue *value);
    void setAssignedPermission(QDomElement &element, const QString &name, const QString &id,
                               const Permissions &permissions);

    QDomDocument m_document;
    FileNamespaces m_namespaces;
    XmlAliases *m_pAliases;
    quint16 m_iCurrentNamespace = 0;
    bool m_bWritesDefaultRights = false;
};
