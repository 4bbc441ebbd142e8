#pragma once

#include "nodes/zuvidenode.h"

#include <QStringList>

class DaAbstractEncoding;

/// A DataType node with the definition of its structure, union or enumeration.
class UaDataType : public ZuVideNode
{
public:
    enum DataTypeKind : int {
        StructureKind = 0,
        EnumerationKind = 1,
        BitfieldKind = 2,
        SimpleKind = 3
    };

    UaDataType();
    explicit UaDataType(const UaNodeId &nodeId);
    ~UaDataType() override;

    /// Null when no data type has the NodeId.
    [[nodiscard]] static UaDataType *findDataType(const UaNodeId &id);

    [[nodiscard]] NodeClass nodeClass() const override { return DataType; }
    /// Variables, arguments and fields of this type follow.
    void setNodeId(const UaNodeId &nodeId) override;

    /// Null when there is none.
    [[nodiscard]] DaAbstractEncoding *definition() const { return m_pDefinition; }
    /// What the XML Schema of its model calls values of the type.
    [[nodiscard]] QString elementName() const;
    /// Takes ownership; the caller deletes the definition held before.
    void setDefinition(DaAbstractEncoding *definition) { m_pDefinition = definition; }

    [[nodiscard]] DataTypeKind type() const;
    [[nodiscard]] bool isEnum() const;
    /// OptionSet is one, its direct subtypes are not.
    [[nodiscard]] bool isStructure() const;
    [[nodiscard]] bool isBitfield() const;
    [[nodiscard]] bool isSimpleDataType() const;
    /// Whether this data type derives from the other one. No types stand for HasSubtype with its
    /// subtypes.
    [[nodiscard]] bool isHelper(const UaNodeId &typeId,
                                const QList<UaNodeId> &subtypeReferenceTypes) const;
    /// Those of all mandatory scalar fields, also of nested structures and supertypes, each once.
    [[nodiscard]] QList<UaNodeId> usedScalarNonOptionalDataTypes() const;
    /// The first level of those: the types of own and inherited fields.
    [[nodiscard]] QList<UaNodeId> ownScalarNonOptionalDataTypes() const;

    /// Whether the model has a binary type dictionary.
    [[nodiscard]] static bool hasDictionary(quint16 namespaceIndex);
    /// The URIs of models known to have one. Emptied with the project.
    static QStringList ms_lstNamespaces;

    void encode(AbstractEncoder *encoder) const override;
    void decode(AbstractDecoder *decoder) override;

private:
    DaAbstractEncoding *m_pDefinition = nullptr;
};
