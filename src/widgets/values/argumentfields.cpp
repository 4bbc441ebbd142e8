/*
 * Fills five fields from an argument and builds an argument from them again. setArgument() also
 * keeps a copy of what it was given, and argument() starts from that copy, so what the fields
 * don't show, or can't give while their text is not valid, comes from the argument last set. The
 * kept copy itself stays as it was until the next setArgument().
 */
#include "argumentfields.h"

#include "documentation/nodedocumentation.h"
#include "nodes/zuvidenode.h"
#include "widgets/choosers/dialogwidgettype.h"
#include "widgets/fields/dialogwidgetarraydimensions.h"
#include "widgets/fields/dialogwidgetlocalizedtext.h"
#include "widgets/fields/dialogwidgetvaluerank.h"
#include "widgets/fieldstyle.h"

#include <QLineEdit>

using namespace Qt::StringLiterals;

ArgumentFields::ArgumentFields(QWidget *parent)
    : name(new QLineEdit(parent))
    , description(new DialogWidgetLocalizedText(parent))
    , dataType(new DialogWidgetType(ZuVideNode::findNode(BaseNodeId::BaseDataType), parent))
    , valueRank(new DialogWidgetValueRank(parent))
    , arrayDimensions(new DialogWidgetArrayDimensions(parent))
{
    name->setObjectName(u"argumentName"_s);
    dataType->setObjectName(u"argumentDataType"_s);
}

void ArgumentFields::setArgument(const UaArgument &argument)
{
    name->setText(argument.name());
    description->setLocalizedText(argument.description());
    dataType->setNodeId(argument.dataTypeId());
    // Reading the id back shows whether the chooser took it; if not, the id is handed over as that
    // of a missing type.
    if (dataType->nodeId() != argument.dataTypeId())
        dataType->setMissingType(argument.dataTypeId());
    valueRank->setValueRank(argument.valueRank());
    arrayDimensions->setArrayDimensions(argument.arrayDimensions());
    m_argument = argument;
}

UaArgument ArgumentFields::argument() const
{
    UaArgument argument = m_argument;
    argument.setName(FieldStyle::enteredName(name));
    argument.setDescription(description->localizedText());
    argument.setDataTypeId(dataType->nodeId());
    argument.setValueRank(valueRank->valueRank());
    if (arrayDimensions->isValid())
        argument.setArrayDimensions(arrayDimensions->arrayDimensions());
    // The text form serves to make a second object, and release() gives up ownership of it to a
    // plain pointer, so the kept argument retains its own.
    if (const auto *documentation = m_argument.documentation()) { // a changed copy has none
        argument.setDocumentation(
            NodeDocumentation::NodeDocumentation::fromString(documentation->toString()).release());
    }
    return argument;
}

QList<QWidget *> ArgumentFields::widgets() const
{
    return { name, description, dataType, valueRank, arrayDimensions };
}
