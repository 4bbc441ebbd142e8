#pragma once

#include "modelfiles/schemawriter.h"

#include <QMap>

class DaEnumeration;
class DaStructure;
class UaNodeId;

/// Writes the XML Schema of the values that a model's data types have in XML files.
class XsdWriter : public SchemaWriter
{
public:
    XsdWriter() = default;

    /// Stores the text in the model's XML dictionary too. Nothing is written for the base model.
    bool saveNamespace(const QString &fileName, quint16 namespaceIndex);

    /// -1 asks for the type of a scalar.
    [[nodiscard]] QString typeName(const UaNodeId &dataTypeId, int valueRank);

private:
    void writeTypes(const QDomElement &schema);
    void writeEnumeration(const QDomElement &schema, const UaDataType *dataType,
                          const DaEnumeration *definition);
    void writeStructure(const QDomElement &schema, const UaDataType *dataType,
                        const DaStructure *definition);
    void writeUnion(const QDomElement &schema, const UaDataType *dataType,
                    const DaStructure *definition);
    void addFields(const QDomElement &parent, const DaStructure *definition,
                   const UaDataType *dataType);
    static void addAnnotation(const QDomElement &type, const UaDataType *dataType);
    /// The elements that hold a value of the type and a list of them.
    static void addElements(const QDomElement &schema, const QString &name);
    [[nodiscard]] QString qualifiedName(quint16 namespaceIndex, const QString &name);

    quint16 m_iNamespace = 0;
    /// The XML namespaces of the other models, by their namespace index.
    QMap<quint16, QString> m_mapNamespaces;
};
