/*
 * Edits enum values with the general tree for structures. Each entry becomes a generic structure
 * on the way in, and the content of the tree is read back as enum values on the way out. The tree
 * holds the only copy of the entries.
 */
#include "dialogwidgetenumvaluetypearray.h"

#include "core/uagenericvalue.h"
#include "widgets/fieldstyle.h"
#include "widgets/values/dialogwidgetgenericvalue.h"

// The rank 1 makes the tree start with an empty list rather than a single value.
DialogWidgetEnumValueTypeArray::DialogWidgetEnumValueTypeArray(QWidget *parent)
    : QWidget(parent)
    , m_pTree(new DialogWidgetGenericValue(BaseNodeId::EnumValueType, 1, 0, this))
{
    FieldStyle::layOutRow(this, { m_pTree });
    setFocusProxy(m_pTree);
    connect(m_pTree, &DialogWidgetGenericValue::valueChanged, this,
            &DialogWidgetEnumValueTypeArray::valueChanged);
}

void DialogWidgetEnumValueTypeArray::setValues(const QList<UaEnumValueType> &values)
{
    UaGenericValue structure(BaseNodeId::EnumValueType);
    QList<UaGenericValue> structures;
    structures.reserve(values.size());
    for (const UaEnumValueType &entry : values) {
        // The fields are given by position, in the order in which EnumValueType declares them:
        // Value, DisplayName, Description.
        structure.setValues(
            { UaValue(entry.value()), UaValue(entry.displayName()), UaValue(entry.description()) });
        structures.append(structure);
    }
    m_pTree->setValues(structures);
}

QList<UaEnumValueType> DialogWidgetEnumValueTypeArray::values() const
{
    return m_pTree->content().listOfEnumValues();
}

int DialogWidgetEnumValueTypeArray::count() const
{
    return m_pTree->count();
}

bool DialogWidgetEnumValueTypeArray::isEntered() const
{
    return m_pTree->isEntered();
}

#include "moc_dialogwidgetenumvaluetypearray.cpp"
