#pragma once

#include "core/uavalue.h"

/// A value as templates take it apart: that of a variable, an entry of an array, or a field of a
/// structure. Only a field has a name.
class TemplateValue
{
public:
    explicit TemplateValue(const UaValue &value, const QString &name = {},
                           const QString &symbolicName = {});

    /// Those of an array. A scalar is its own only entry, Null has none.
    [[nodiscard]] QList<TemplateValue> entries() const;
    /// Those of a structure that have a value, inherited ones first.
    [[nodiscard]] QList<TemplateValue> fields() const;
    /// Null unless it is a structure.
    [[nodiscard]] UaNodeId structureTypeId() const;
    /// Empty for a property that the value does not have.
    [[nodiscard]] QString read(const QString &key) const;

private:
    [[nodiscard]] QString text() const;
    [[nodiscard]] bool isStructure() const;

    UaValue m_value;
    QString m_strName;
    QString m_strSymbolicName;
};
