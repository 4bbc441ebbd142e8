#pragma once

#include "core/ualocalizedtext.h"
#include "core/uanodeid.h"
#include "core/uaqualifiedname.h"
#include "core/uavalue.h"

#include <QList>
#include <QStringList>

class DaAbstractEncoding;
class DaStructure;
class DaUnion;
class UaDataType;
class ZuVideNode;

/// Questions about data types that the loaded nodes answer.
class ComplexDataUtils
{
public:
    [[nodiscard]] static bool isEnum(const UaNodeId &dataTypeId);
    /// The type of values that variables of the data type hold; Null when it is unknown.
    [[nodiscard]] static UaValue::ValueType valueTypeFromDataType(const UaNodeId &dataTypeId);
    /// Null when the data type is not loaded or has no definition.
    [[nodiscard]] static DaAbstractEncoding *encodingFromDataTypeId(const UaNodeId &dataTypeId);
    /// A union is a structure too; null for enumerations.
    [[nodiscard]] static DaStructure *structureFromDataTypeId(const UaNodeId &dataTypeId);
    [[nodiscard]] static int defaultEnumValue(const UaNodeId &dataTypeId);

    // New definitions, which the caller owns.
    [[nodiscard]] static DaStructure *
    newStructureDefinitionForOptionSet(const UaNodeId &dataTypeId);
    [[nodiscard]] static DaStructure *newStructureFromUnion(const DaUnion *definition);
    [[nodiscard]] static DaUnion *newUnionFromStructure(const DaStructure *definition);

    // With the fields of the supertypes below Structure.
    [[nodiscard]] static int fieldCount(const ZuVideNode *dataType);
    [[nodiscard]] static int optionalFieldCount(const ZuVideNode *dataType);
    /// The own symbolic names first.
    [[nodiscard]] static QStringList fieldNamesOfStructAndSuperTypes(const ZuVideNode *dataType);

    /// The data type that owns an encoding object. One without encodings stands for itself.
    [[nodiscard]] static UaDataType *dataTypeFromEncoding(const UaNodeId &encodingId);
    // The encoding objects of a data type; null when there is none.
    [[nodiscard]] static UaNodeId getBinaryIdentifier(const ZuVideNode *dataType);
    [[nodiscard]] static UaNodeId getXmlIdentifier(const ZuVideNode *dataType);

    /// Whether the node is a type dictionary of the model, whatever its NamespaceUri says.
    [[nodiscard]] static bool isDictionaryOf(const ZuVideNode *node, quint16 namespaceIndex);
    // The variable that holds a model's type dictionary; null when there is none.
    [[nodiscard]] static ZuVideNode *getDictionary(const UaNodeId &typeSystem,
                                                   quint16 namespaceIndex);
    [[nodiscard]] static ZuVideNode *getBinaryDictionary(quint16 namespaceIndex);
    [[nodiscard]] static ZuVideNode *getXmlDictionary(quint16 namespaceIndex);
    /// Gives a namespace another URI, also in its dictionaries.
    static void updateNamespaceUri(quint16 namespaceIndex, const QString &uri);

    [[nodiscard]] static ZuVideNode *getNodeByBrowseName(const UaNodeId &nodeId,
                                                         const UaQualifiedName &name);
    [[nodiscard]] static ZuVideNode *getEnumStringsNode(const UaNodeId &dataTypeId);
    [[nodiscard]] static ZuVideNode *getEnumValuesNode(const UaNodeId &dataTypeId);
    [[nodiscard]] static QList<UaLocalizedText> enumStrings(const UaNodeId &dataTypeId);
    /// 0 for an unknown text.
    [[nodiscard]] static int enumValue(const UaNodeId &dataTypeId, const UaLocalizedText &text);
    /// Empty for an unknown value.
    [[nodiscard]] static QString enumString(const UaNodeId &dataTypeId, int value);
};
