#include "xmlbodycheck.h"

#include "core/dafield.h"
#include "core/dastructure.h"
#include "core/structurefields.h"
#include "core/structurelevel.h"
#include "core/xmltext.h"
#include "nodes/complexdatautils.h"
#include "nodes/uadatatype.h"

#include <QDomElement>
#include <QMap>

using namespace Qt::StringLiterals;

namespace {

/// The fields of the type and its supertypes by the names of their elements.
QMap<QString, const DaField *> fieldsOf(const UaDataType *dataType)
{
    QMap<QString, const DaField *> fields;
    for (const DaField *field : StructureLevel::fieldsOf(dataType))
        fields.insert(field->symbolicName(), field);
    return fields;
}

bool hasContent(const QDomElement &element)
{
    return !element.firstChildElement().isNull() || !element.text().trimmed().isEmpty();
}

bool structureFits(const QDomElement &element, const DaField *field)
{
    const UaDataType *dataType = UaDataType::findDataType(field->dataTypeId());
    if (!dataType || !dataType->definition())
        return !hasContent(element);
    if (dataType->definition()->type() == DaAbstractEncoding::Enumeration) // an option set
        return true;
    if (field->valueRank() == -1)
        return XmlBodyCheck::fits(element, dataType);
    const QString itemName = dataType->definition()->elementName();
    for (QDomElement item = element.firstChildElement(); !item.isNull();
         item = item.nextSiblingElement()) {
        if (XmlText::localName(item) != itemName || !XmlBodyCheck::fits(item, dataType))
            return false;
    }
    return true;
}

bool fieldFits(const QDomElement &element, const DaField *field)
{
    if (field->valueRank() > 1) // a matrix
        return !hasContent(element);
    const UaValue::ValueType type = ComplexDataUtils::valueTypeFromDataType(field->dataTypeId());
    if (type == UaValue::ExtensionObject && field->dataTypeId() != BaseNodeId::Structure)
        return structureFits(element, field);
    return StructureFields::canHold(type) || !hasContent(element);
}

} // namespace

bool XmlBodyCheck::fits(const QDomElement &element, const UaDataType *dataType)
{
    const QMap<QString, const DaField *> fields = fieldsOf(dataType);
    for (QDomElement child = element.firstChildElement(); !child.isNull();
         child = child.nextSiblingElement()) {
        const QString name = XmlText::localName(child);
        const DaField *field = fields.value(name);
        if (!field && (name == "EncodingMask"_L1 || name == "SwitchField"_L1))
            continue;
        if (!field || !fieldFits(child, field))
            return false;
    }
    return true;
}
