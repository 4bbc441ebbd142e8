#pragma once

#include "services/values/variableshape.h"
#include "tables/childattributes.h"

#include <optional>

/// Lets the fields of a node follow each other while the user edits it, be it in its own form or in
/// the row that its parent's has for it: HasProperty and PropertyType; the names and their
/// brackets, which placeholders have; and DataType, ValueRank, ArrayDimensions and value.
///
/// What a choice displaces comes back with the former one.
class LinkedFields
{
public:
    /// The fields belong to the caller, who may write them himself: then nothing follows.
    explicit LinkedFields(ChildAttributes &fields);
    /// The fields as they are now count as loaded.
    void restart();
    /// For the next row of a series.
    void hangLike(const LinkedFields &other) { m_otherReferenceType = other.m_otherReferenceType; }

    /// How the variable or VariableType is typed. The declaration may be null; that of a
    /// VariableType is its supertype.
    [[nodiscard]] VariableShape shape(const ZuVideNode *declaration) const;

    /// What is no property any more hangs as it did before, else by the usual reference type.
    void setTypeDefinition(const UaNodeId &id,
                           const UaNodeId &usualReference = BaseNodeId::HasComponent);
    void setReferenceType(const UaNodeId &id);
    /// What PropertyType displaced was only proposed, and does not come back.
    void forgetOtherType() { m_otherVariableType = {}; }
    /// Takes the DataType and ValueRank that the type wants, where the declaration lets it.
    void fitToType(const ZuVideNode *declaration);
    void setModellingRule(const UaNodeId &id);

    /// An emptied one may be a 0, but nobody misses it.
    void setValue(const UaValue &value, bool isEmptied = false);
    /// For a list that was edited: the editor knows one length only. Without a value the dimensions
    /// are again as they were loaded or typed.
    void setListLength(const QList<quint32> &length);
    // The value is carried over where it keeps its meaning.
    void setDataType(const UaNodeId &id);
    void setValueRank(int valueRank);
    void setArrayDimensions(const QList<quint32> &dimensions);
    /// Whether the data type or rank took the value away that was loaded or entered.
    [[nodiscard]] bool isValueLost() const;

private:
    struct Names
    {
        QString browseName;
        QString displayText;
        UaNodeId modellingRule; ///< which puts them into brackets, or not
    };
    struct TypedValue
    {
        UaValue value;
        UaNodeId dataType;
    };

    [[nodiscard]] bool isProperty() const;
    /// What PropertyType displaced, unless that forbids the data type or rank chosen since.
    [[nodiscard]] UaNodeId typeOfComponent() const;
    /// After the data type or rank has changed.
    void carryValue(const UaNodeId &formerDataType);

    ChildAttributes &m_fields;
    Names m_loaded;
    ShapeChoice m_shapeChoice;
    UaNodeId m_otherReferenceType; ///< for when it becomes a property, or no longer is one
    UaNodeId m_otherVariableType; ///< what PropertyType displaced
    bool m_bValueEmptied = false;
    /// As it was loaded or entered, once the data type or rank changed.
    std::optional<TypedValue> m_uncarriedValue;
    QList<quint32> m_lstTypedDimensions; ///< or loaded ones
    QList<quint32> m_lstDimensions; ///< the same, or the length of the value
};
