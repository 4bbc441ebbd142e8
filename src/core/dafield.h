/*
 * Describes one field by data type, value rank and optional flag, with a nested structure for
 * fields that bring their own. The defaults describe a required scalar of the base data type.
 */
#pragma once

#include "core/daabstractchild.h"
#include "core/uanodeid.h"

#include <memory>

// Only declared, since dastructure.h includes this header; the destructor is therefore defined
// where the type is complete.
class DaStructure;

/// A field of a structure.
class DaField : public DaAbstractChild
{
public:
    explicit DaField(const QString &name);
    ~DaField() override;

    [[nodiscard]] UaNodeId dataTypeId() const { return m_dataTypeId; }
    void setDataTypeId(const UaNodeId &id) { m_dataTypeId = id; }
    /// -1 for a scalar.
    [[nodiscard]] int valueRank() const { return m_iValueRank; }
    void setValueRank(int valueRank) { m_iValueRank = valueRank; }
    [[nodiscard]] bool isOptional() const { return m_bOptional; }
    void setOptional(bool optional) { m_bOptional = optional; }
    /// Null for most fields.
    [[nodiscard]] DaStructure *subStructure() const { return m_pSubStructure.get(); }
    /// Takes ownership and deletes the structure held before.
    void setSubStructure(DaStructure *structure);

    void encode(AbstractEncoder *encoder) const override;
    void decode(AbstractDecoder *decoder) override;

private:
    UaNodeId m_dataTypeId = BaseNodeId::BaseDataType;
    int m_iValueRank = -1;
    // Keeps this value in a new field read from a version 0 file.
    bool m_bOptional = false;
    std::unique_ptr<DaStructure> m_pSubStructure;
};
