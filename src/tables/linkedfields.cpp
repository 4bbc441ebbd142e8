/*
 * Changes one field of a node and adjusts those that depend on it. Type definition and reference
 * type switch together between property and component, and each remembers what it displaced. Data
 * type and rank recompute the value from the one that was loaded or entered last, not from the
 * latest result. The setters write straight into the caller's ChildAttributes, which must outlive
 * this object. restart() drops what was remembered, so hangLike() has to come after it.
 */
#include "linkedfields.h"

#include "core/symbolicnamevalidator.h"
#include "nodes/placeholders.h"
#include "services/values/valuefit.h"

#include <utility>

LinkedFields::LinkedFields(ChildAttributes &fields)
    : m_fields(fields)
{
    restart();
}

void LinkedFields::restart()
{
    m_loaded
        = { m_fields.browseName.name(), m_fields.displayName.text(), m_fields.modellingRuleId };
    m_shapeChoice = {};
    m_otherReferenceType = {};
    m_otherVariableType = {};
    m_bValueEmptied = false;
    m_uncarriedValue.reset();
    m_lstDimensions = m_lstTypedDimensions = m_fields.arrayDimensions;
}

// --- Types ---

VariableShape LinkedFields::shape(const ZuVideNode *declaration) const
{
    // Only a Variable has a type definition that counts here; for other classes the id stays null.
    const bool isInstance = m_fields.nodeClass == ZuVideNode::Variable;
    return { { m_fields.dataTypeId, m_fields.valueRank, m_fields.arrayDimensions },
             isInstance ? m_fields.typeDefinitionId : UaNodeId(),
             declaration };
}

bool LinkedFields::isProperty() const
{
    return m_fields.typeDefinitionId == BaseNodeId::PropertyType;
}

void LinkedFields::setTypeDefinition(const UaNodeId &id, const UaNodeId &usualReference)
{
    const UaNodeId former = std::exchange(m_fields.typeDefinitionId, id);
    const bool wasProperty = former == BaseNodeId::PropertyType;
    // isProperty() already sees the new id here. As long as both types are properties, or neither
    // is, the reference type stays.
    if (wasProperty == isProperty())
        return;
    // On the first switch there is nothing to return to, so a default is put in for the swap. A
    // component that becomes a property gets HasProperty, and its former reference type waits here
    // for the way back.
    if (m_otherReferenceType.isNull())
        m_otherReferenceType = wasProperty ? usualReference : BaseNodeId::HasProperty;
    std::swap(m_fields.referenceTypeId, m_otherReferenceType);
    const ZuVideNode *type = ZuVideNode::findNode(former);
    // The former type can be an ObjectType, which must not come back later as the type of a
    // variable.
    if (!wasProperty && !(type && type->nodeClass() == ZuVideNode::ObjectType))
        m_otherVariableType = former;
}

void LinkedFields::setReferenceType(const UaNodeId &id)
{
    if (id == m_fields.referenceTypeId)
        return;
    const UaNodeId former = std::exchange(m_fields.referenceTypeId, id);
    const bool becomesProperty = id == BaseNodeId::HasProperty;
    // Stops as well when the type already matches the reference.
    if (m_fields.nodeClass != ZuVideNode::Variable || becomesProperty == isProperty())
        return;
    m_otherReferenceType = former;
    if (becomesProperty)
        m_otherVariableType = std::exchange(m_fields.typeDefinitionId, BaseNodeId::PropertyType);
    else
        m_fields.typeDefinitionId = typeOfComponent();
}

UaNodeId LinkedFields::typeOfComponent() const
{
    const ZuVideNode *type = ZuVideNode::findNode(m_otherVariableType);
    // A type whose node isn't found can't be checked and is kept.
    const bool isForbidden = type && !shape(nullptr).fits(ValueShape::of(type));
    return m_otherVariableType.isNull() || isForbidden ? BaseNodeId::BaseDataVariableType
                                                       : m_otherVariableType;
}

void LinkedFields::fitToType(const ZuVideNode *declaration)
{
    const VariableShape fitted = m_shapeChoice.fitted(shape(declaration));
    // Sets only what differs, since each setter carries the value over again.
    if (fitted.dataType != m_fields.dataTypeId)
        setDataType(fitted.dataType);
    if (fitted.valueRank != m_fields.valueRank)
        setValueRank(fitted.valueRank);
}

// --- Names ---

void LinkedFields::setModellingRule(const UaNodeId &id)
{
    m_fields.modellingRuleId = id;
    // Both names are copied before the browse name changes, because the display name follows only
    // if it matched the old one or the symbolic name was made from it.
    const QString name = m_fields.browseName.name();
    const QString text = m_fields.displayName.text();
    m_fields.browseName.setName(
        Placeholders::nameForRule(name, id, m_loaded.browseName, m_loaded.modellingRule));
    if (text == name || SymbolicNameValidator::isMadeFrom(m_fields.storedSymbolicName, text)) {
        m_fields.displayName.setText(
            Placeholders::nameForRule(text, id, m_loaded.displayText, m_loaded.modellingRule));
    }
}

// --- Values ---

void LinkedFields::setValue(const UaValue &value, bool isEmptied)
{
    m_fields.value = value;
    m_bValueEmptied = isEmptied;
    // The new value is now the origin for later conversions; with the old one left here, the next
    // change of type would bring that back.
    m_uncarriedValue.reset();
}

void LinkedFields::setListLength(const QList<quint32> &length)
{
    if (m_fields.valueRank != 1)
        return;
    // m_lstTypedDimensions is left alone, so the typed dimensions return once the value is gone.
    m_lstDimensions = m_fields.value.type() == UaValue::Null
        ? dimensionsForRank(1, {}, m_lstTypedDimensions)
        : length;
    m_fields.arrayDimensions = m_lstDimensions;
}

void LinkedFields::carryValue(const UaNodeId &formerDataType)
{
    // Kept at the first change only. Switching from one type to another and back thus starts from
    // the original value again, even if the type between could not hold it.
    if (!m_uncarriedValue)
        m_uncarriedValue = { m_fields.value, formerDataType };
    m_fields.value = carriedValue(m_uncarriedValue->value, m_uncarriedValue->dataType,
                                  m_fields.dataTypeId, m_fields.valueRank);
}

bool LinkedFields::isValueLost() const
{
    return !m_bValueEmptied && m_uncarriedValue && !m_uncarriedValue->value.isNull()
        && m_fields.value.isNull();
}

void LinkedFields::setDataType(const UaNodeId &id)
{
    // The exchange has put the new type in place before carryValue() reads it, and passes on the
    // former one.
    carryValue(std::exchange(m_fields.dataTypeId, id));
}

void LinkedFields::setValueRank(int valueRank)
{
    m_fields.valueRank = valueRank;
    m_fields.arrayDimensions
        = dimensionsForRank(valueRank, m_fields.arrayDimensions, m_lstDimensions);
    carryValue(m_fields.dataTypeId);
}

void LinkedFields::setArrayDimensions(const QList<quint32> &dimensions)
{
    m_fields.arrayDimensions = dimensions;
    // Both lists must be set before setValueRank(), which reads m_lstDimensions. Dimensions 3 and
    // 4 make the rank 2; an empty list leaves the rank as it is.
    m_lstDimensions = m_lstTypedDimensions = dimensions;
    if (!dimensions.isEmpty())
        setValueRank(int(dimensions.size()));
}
