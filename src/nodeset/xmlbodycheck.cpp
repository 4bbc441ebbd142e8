/*
 * Tells whether the XML body of a structure can be read into its data type without loss.
 * `FieldsByElement` assigns child elements to fields. `hasOnlyFields` asks merely whether each
 * element is known, down through nested structures; `fits` also asks whether the values can be
 * held, and comes back to itself through `fieldFits` and `structureFits`. Both go down along the
 * elements, so a data type that contains itself ends where the XML does.
 */
#include "xmlbodycheck.h"

#include "core/dafield.h"
#include "core/dastructure.h"
#include "core/elementnames.h"
#include "core/namespaceglobals.h"
#include "core/structurefields.h"
#include "core/structurelevel.h"
#include "core/uagenericvalue.h"
#include "core/xmltext.h"
#include "nodes/complexdatautils.h"
#include "nodes/uadatatype.h"
#include "nodeset/xmldecoder.h"

#include <QDomElement>
#include <QSet>

using namespace Qt::StringLiterals;

namespace {

bool hasContent(const QDomElement &element)
{
    // White space and attributes don't count as content.
    return !element.firstChildElement().isNull() || !element.text().trimmed().isEmpty();
}

QList<QDomElement> childElements(const QDomElement &element)
{
    QList<QDomElement> children;
    for (QDomElement child = element.firstChildElement(); !child.isNull();
         child = child.nextSiblingElement())
        children.append(child);
    return children;
}

/// The fields of a structure by the elements from which they are read.
class FieldsByElement
{
public:
    FieldsByElement(const QDomElement &structure, const UaDataType *dataType)
        : m_lstLevels(StructureLevel::of(dataType))
    {
        XmlDecoder decoder(structure);
        m_lstNames = ElementNames::inBody(dataType, &decoder);
    }

    /// Null when none is read from the element.
    [[nodiscard]] const DaField *of(const QDomElement &element) const;

private:
    QList<StructureLevel> m_lstLevels;
    QStringList m_lstNames;
};

const DaField *FieldsByElement::of(const QDomElement &element) const
{
    const QString name = XmlText::localName(element);
    // An element without content loses nothing, and one parsed without namespaces counts in any.
    const bool isInAnyNamespace = !hasContent(element) || element.localName().isEmpty();
    // `m_lstNames` holds the names of all levels in one row, so the index runs on across levels:
    // after a level with two fields, the next one starts at name 2.
    qsizetype index = 0;
    for (const StructureLevel &level : m_lstLevels) {
        const quint16 model = level.dataType->nodeId().namespaceIndex();
        // Each level is compared with the namespace of the type that defines it, so inherited
        // fields may stand in another namespace than the type's own.
        const bool isInNamespace
            = isInAnyNamespace || element.namespaceURI() == NamespaceGlobals::typesNamespace(model);
        for (int i = 0; level.definition && i < level.definition->numChildren(); ++i) {
            // The name has to be compared first. With the namespace in front, `index++` would be
            // skipped for a level that doesn't match, and later fields would get the wrong names.
            if (m_lstNames.at(index++) == name && isInNamespace)
                return level.definition->child(i);
        }
    }
    return nullptr;
}

bool structureFits(const QDomElement &element, const DaField *field)
{
    const UaDataType *dataType = UaDataType::findDataType(field->dataTypeId());
    // Without a definition nothing can tell whether the content would be kept, so the answer is
    // no.
    if (!dataType || !dataType->definition())
        return false;
    if (dataType->definition()->type() == DaAbstractEncoding::Enumeration) // an option set
        return true;
    if (field->valueRank() == -1)
        return XmlBodyCheck::fits(element, dataType);
    const QString itemName = XmlText::toElementName(dataType->definition()->elementName());
    // In an array each child is an item. It must bear the element name of the data type and fit by
    // itself.
    return std::ranges::all_of(childElements(element), [&](const QDomElement &item) {
        return XmlText::localName(item) == itemName && XmlBodyCheck::fits(item, dataType);
    });
}

/// Items of other names or namespaces are passed over when the array is read.
bool readsAllItems(const QDomElement &element, const DaField *field)
{
    // Decodes the array for a trial and counts. If one of three items has a foreign name, the
    // length is 2 and the answer false. The decoder starts at the parent, because `decodeField` is
    // given the name of the element itself.
    XmlDecoder decoder(element.parentNode());
    decoder.pushNamespace(element.namespaceURI());
    return UaGenericValue().decodeField(field, XmlText::localName(element), &decoder).arrayLength()
        == childElements(element).size();
}

bool fieldFits(const QDomElement &element, const DaField *field)
{
    // Comes before all other tests, so an empty element fits even a matrix or a data type that
    // isn't loaded.
    if (!hasContent(element))
        return true;
    if (field->valueRank() > 1) // a matrix
        return false;
    const UaValue::ValueType type = ComplexDataUtils::valueTypeFromDataType(field->dataTypeId());
    // A field of type `Structure` itself names no particular structure to compare with, so it is
    // left to `canHold`.
    if (type == UaValue::ExtensionObject && field->dataTypeId() != BaseNodeId::Structure)
        return structureFits(element, field);
    return StructureFields::canHold(type)
        && (field->valueRank() == -1 || readsAllItems(element, field));
}

} // namespace

bool XmlBodyCheck::hasOnlyFields(const QDomElement &element, const UaDataType *dataType)
{
    // Beside fields stand what tells which are there, and the parts of a subtype.
    static const QStringList others{ u"EncodingMask"_s, u"SwitchField"_s, u"TypeId"_s, u"Body"_s };
    const FieldsByElement fields(element, dataType);
    return std::ranges::all_of(childElements(element), [&fields](const QDomElement &child) {
        const DaField *field = fields.of(child);
        if (!field)
            return others.contains(XmlText::localName(child));
        const UaDataType *type = UaDataType::findDataType(field->dataTypeId());
        // The descent ends at fields that aren't structures; their content is not looked at here.
        if (!ComplexDataUtils::structureFromDataTypeId(field->dataTypeId()))
            return true;
        // A single structure is put into a list, so that it and the items of an array take the
        // same path. The names of the items are not compared.
        const QList<QDomElement> structures
            = field->valueRank() == -1 ? QList{ child } : childElements(child);
        return std::ranges::all_of(structures, [type](const QDomElement &structure) {
            return hasOnlyFields(structure, type);
        });
    });
}

bool XmlBodyCheck::fits(const QDomElement &element, const UaDataType *dataType)
{
    // The data type must not be null, but it may lack a definition.
    const FieldsByElement fields(element, dataType);
    // Without its switch, no field of a union is read.
    bool readsFields
        = !dataType->definition() || dataType->definition()->type() != DaAbstractEncoding::Union;
    QSet<QString> read;
    for (const QDomElement &child : childElements(element)) {
        const QString name = XmlText::localName(child);
        const DaField *field = fields.of(child);
        // The key includes the namespace, so equal names from two namespaces are no duplicates.
        // The variable hides the parameter from here on.
        const QString element = child.namespaceURI() + u'#' + name;
        if (read.contains(element)) // only the first one would count
            return false;
        read.insert(element);
        // The switch of a union has to stand before its field: a field that comes earlier is
        // refused. The test for `!field` lets a structure have a real field called `SwitchField`.
        // Of the elements without a field, only this one and `EncodingMask` pass; `TypeId` and
        // `Body`, which `hasOnlyFields` accepts, don't.
        if (!field && name == "SwitchField"_L1)
            readsFields = true;
        else if (field ? !readsFields || !fieldFits(child, field) : name != "EncodingMask"_L1)
            return false;
    }
    return true;
}
