/*
 * Keeps the selected field in m_union and its edited value in the child row, and joins the two in
 * value(). Another selection takes two calls, clear() and then setChildField(), between which
 * there is no child.
 */
#include "genericvalueunionnode.h"

#include "core/dastructure.h"
#include "core/uaextensionobject.h"
#include "widgets/values/genericvaluenodefactory.h"

GenericValueUnionNode::GenericValueUnionNode(Subject subject, const UaValue &value)
    : AbstractGenericValueNode(std::move(subject))
    , m_union(value.extensionObject().genericUnion())
{
    addChild(GenericValueNodeFactory::createNode(childField(), m_union.value()));
}

UaValue GenericValueUnionNode::value() const
{
    if (rowsAside() > 0)
        return {};
    UaUnion edited = m_union;
    // The children are counted first, since there is none between clear() and setChildField().
    if (childField() && childrenCount() == 1)
        edited.setField(childField(), child(0)->value());
    return GenericValueNodeFactory::valueOf(edited);
}

QList<const DaField *> GenericValueUnionNode::fields() const
{
    QList<const DaField *> fields;
    const DaStructure *definition = m_union.daStructure();
    for (int i = 0; definition && i < definition->numChildren(); ++i)
        fields.append(definition->child(i));
    return fields;
}

void GenericValueUnionNode::clear()
{
    removeChild(0);
}

void GenericValueUnionNode::setChildField(const DaField *field)
{
    // A fresh union of the same data type forgets the former field; without a new one the child
    // becomes "Null".
    m_union = UaUnion(m_union.dataTypeId());
    if (field) {
        m_union.setField(
            field, GenericValueNodeFactory::newValue(field->dataTypeId(), field->valueRank()));
    }
    addChild(GenericValueNodeFactory::createNode(field, m_union.value()));
}
