/*
 * Finds the XML element name for each field of a structure, both for writing and for reading
 * bodies that used symbolic names. For reading, elementsIn() gathers the present and former name
 * of each field and probes the body for the former ones. inBody() then decides for the body as a
 * whole whether it is an earlier one, and picks the names by that.
 */
#include "elementnames.h"

#include "core/abstractdecoder.h"
#include "core/dastructure.h"
#include "core/namespaceglobals.h"
#include "core/structurelevel.h"
#include "core/xmltext.h"
#include "nodes/uadatatype.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

struct FieldElement
{
    QString xmlNamespace;
    QString name;
    QString formerName;
    bool isLeftOut;
    /// Whether the body has an element of the former name, which is not the name.
    bool hasFormerName;
};

bool hasElement(AbstractDecoder *decoder, const QString &xmlNamespace, const QString &name)
{
    QVariant ignored;
    decoder->pushNamespace(xmlNamespace);
    // The result is kept until the namespace is popped again, so the decoder is left as it was
    // found.
    const bool isThere = decoder->readVariant(name, ignored);
    decoder->popNamespace();
    return isThere;
}

QList<FieldElement> elementsIn(AbstractDecoder *decoder, const UaDataType *structure,
                               const QList<const DaField *> &leftOut)
{
    QList<FieldElement> elements;
    const QList<StructureLevel> levels = StructureLevel::of(structure);
    for (const StructureLevel &level : levels) {
        // Each level has the namespace of its own data type, so inherited fields may differ in it
        // from the others.
        const QString xmlNamespace
            = NamespaceGlobals::typesNamespace(level.dataType->nodeId().namespaceIndex());
        for (int i = 0; level.definition && i < level.definition->numChildren(); ++i) {
            const DaField *field = level.definition->child(i);
            const QString name = ElementNames::of(field, structure);
            const QString formerName = XmlText::toElementName(field->symbolicName());
            const bool isLeftOut = leftOut.contains(field);
            // The body is probed only where the two names differ and the field is there; otherwise
            // the former name tells nothing.
            elements.append({ xmlNamespace, name, formerName, isLeftOut,
                              name != formerName && !isLeftOut
                                  && hasElement(decoder, xmlNamespace, formerName) });
        }
    }
    return elements;
}

/// Whether a field that the body has bears the name, in the namespace of the other element.
bool isTaken(const QList<FieldElement> &elements, QString FieldElement::*kind, const QString &name,
             const FieldElement &other)
{
    // The member pointer selects whether present or former names are compared.
    return std::ranges::any_of(elements, [&](const FieldElement &element) {
        return !element.isLeftOut && element.*kind == name
            && element.xmlNamespace == other.xmlNamespace;
    });
}

} // namespace

bool ElementNames::isAllowed(const QString &fieldName)
{
    // Two elements tell which fields are there.
    return XmlText::isElementName(fieldName) && fieldName != "EncodingMask"_L1
        && fieldName != "SwitchField"_L1;
}

QString ElementNames::of(const DaField *field, const UaDataType *structure)
{
    if (isAllowed(field->name()))
        return field->name();
    QString name = XmlText::toElementName(field->symbolicName());
    const QList<const DaField *> fields = StructureLevel::fieldsOf(structure);
    const auto isOfAnother = [&](const DaField *other) {
        return other != field && (other->name() == name || other->symbolicName() == name);
    };
    // If the derived name is Speed and another field has that name or symbolic name, the result is
    // Speed_, or Speed__ when that is taken too.
    while (std::ranges::any_of(fields, isOfAnother))
        name += u'_';
    return name;
}

QStringList ElementNames::inBody(const UaDataType *structure, AbstractDecoder *decoder,
                                 const QList<const DaField *> &leftOut)
{
    if (decoder->encodingType() == IEncoderDecoder::BinaryEncoding)
        return {};
    const QList<FieldElement> elements = elementsIn(decoder, structure, leftOut);
    // An element that none of the fields is called like shows that an earlier version wrote them.
    const bool isEarlier = std::ranges::any_of(elements, [&](const FieldElement &element) {
        return element.hasFormerName
            && !isTaken(elements, &FieldElement::name, element.formerName, element);
    });
    QStringList names;
    for (const FieldElement &element : elements) {
        // Say A-B was formerly A_B, and a second field is now A_B but was formerly C. In an
        // earlier body A_B belongs to the first, so the second is called C even when the body has
        // no C.
        const bool isFormer = isEarlier
            && (element.hasFormerName
                || isTaken(elements, &FieldElement::formerName, element.name, element));
        names.append(isFormer ? element.formerName : element.name);
    }
    return names;
}
