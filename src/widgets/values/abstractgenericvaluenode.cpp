/*
 * Builds the rows in which a structured value is edited and reads them back. addFields() makes a
 * row for each field of a structure, and withFields() later puts the values of these rows, in the
 * same order, into the structure. A node owns its children in one of two lists, the shown one or
 * the one aside. setNullValue() swaps the two, so edits return when Null is taken back.
 */
#include "abstractgenericvaluenode.h"

#include "core/dastructure.h"
#include "core/structurelevel.h"
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "nodes/complexdatautils.h"
#include "nodes/zuvidenode.h"
#include "widgets/values/genericvaluenodefactory.h"

using namespace Qt::StringLiterals;

using Subject = AbstractGenericValueNode::Subject;

Subject Subject::ofField(const DaField *field)
{
    QString name = field->name();
    if (const ZuVideNode *type = ZuVideNode::findNode(field->dataTypeId())) {
        const QString suffix = field->valueRank() > 0 ? u" [ListOf%1]"_s : u" [%1]"_s;
        name += suffix.arg(type->displayName().text());
    }
    return { name, field->dataTypeId(), field->valueRank(), field->isOptional() };
}

Subject Subject::ofElement(const UaNodeId &dataTypeId)
{
    const ZuVideNode *type = ZuVideNode::findNode(dataTypeId);
    return { type ? type->displayName().text() : QString(), dataTypeId };
}

Subject Subject::ofRoot(const UaNodeId &dataTypeId)
{
    const DaStructure *definition = ComplexDataUtils::structureFromDataTypeId(dataTypeId);
    return { definition ? definition->name().name() : QString(), dataTypeId };
}

AbstractGenericValueNode::AbstractGenericValueNode(Subject subject)
    : m_subject(std::move(subject))
    , m_pDataType(ZuVideNode::findNode(m_subject.dataTypeId))
{}

UaNodeId AbstractGenericValueNode::dataTypeId() const
{
    // The QPointer becomes null when the node of the type is deleted; the id copied at the start
    // then stands in.
    return m_pDataType ? m_pDataType->nodeId() : m_subject.dataTypeId;
}

bool AbstractGenericValueNode::hasNullBox() const
{
    // Rows aside count too, or the check box would vanish as soon as it was ticked.
    return isOptional() && childrenCount() + rowsAside() > 0;
}

void AbstractGenericValueNode::setNullValue(bool isNull)
{
    // Swaps only on a real change: a second call with true finds rows aside and leaves them there.
    if (isNull == m_lstAside.empty())
        m_lstChildren.swap(m_lstAside);
}

void AbstractGenericValueNode::addChild(std::unique_ptr<AbstractGenericValueNode> child)
{
    child->m_pParent = this;
    child->m_iRow = childrenCount();
    m_lstChildren.push_back(std::move(child));
}

void AbstractGenericValueNode::removeChild(int row)
{
    m_lstChildren.erase(m_lstChildren.begin() + row);
    for (int later = row; later < childrenCount(); ++later)
        child(later)->m_iRow = later;
}

QList<UaValue> AbstractGenericValueNode::childValues() const
{
    QList<UaValue> values;
    values.reserve(childrenCount());
    for (const auto &child : m_lstChildren)
        values.append(child->value());
    return values;
}

void AbstractGenericValueNode::addFields(const UaValue &structure)
{
    if (structure.type() != UaValue::ExtensionObject || structure.arrayType() != UaValue::Scalar)
        return;
    const UaGenericValue generic = structure.extensionObject().genericeValue();
    const QList<UaValue> values = generic.values();
    const QList<const DaField *> fields = StructureLevel::fieldsOf(generic.dataType());
    // value(i) gives a default UaValue when the structure holds fewer values than its type has
    // fields.
    for (qsizetype i = 0; i < fields.size(); ++i)
        addChild(GenericValueNodeFactory::createNode(fields.at(i), values.value(i)));
}

UaValue AbstractGenericValueNode::withFields(const UaValue &structure) const
{
    // Without rows here or aside there is nothing to collect, so the structure goes back as it
    // came.
    if (m_lstChildren.empty())
        return m_lstAside.empty() ? structure : UaValue();
    UaGenericValue generic = structure.extensionObject().genericeValue();
    generic.setValues(childValues());
    return GenericValueNodeFactory::valueOf(generic);
}
