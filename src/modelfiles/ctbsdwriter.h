#pragma once

#include "modelfiles/schemawriter.h"

#include <QMap>

class DaEnumeration;
class DaField;
class DaStructure;
class UaNodeId;

/// Writes the data types of a model as an OPC binary type dictionary.
class CtBsdWriter : public SchemaWriter
{
public:
    CtBsdWriter() = default;

    /// Stores the text in the model's binary dictionary too. The base model has a dictionary
    /// already, so nothing is written for it.
    bool saveNamespace(const QString &fileName, quint16 namespaceIndex);

    /// A field of the type is written with this name; the prefix tells the dictionary.
    [[nodiscard]] QString getTypeName(const UaNodeId &dataTypeId);

private:
    void writeTypes(const QDomElement &dictionary);
    [[nodiscard]] QDomElement addType(const QDomElement &dictionary, const UaDataType *dataType,
                                      const QString &baseType);
    void writeStructure(const QDomElement &dictionary, const UaDataType *dataType);
    void writeUnion(const QDomElement &dictionary, const UaDataType *dataType,
                    const DaStructure *definition);
    void writeOptionSet(const QDomElement &dictionary, const UaDataType *dataType);
    static void writeEnumeration(const QDomElement &dictionary, const UaDataType *dataType,
                                 const DaEnumeration *definition);
    /// An array is two fields, the first of them its length.
    void addField(const QDomElement &type, const DaField *field, const Attributes &attributes);

    quint16 m_iNamespace = 0;
    /// The prefixes of the other models, by their namespace index.
    QMap<quint16, QString> m_mapPrefixes;
};
