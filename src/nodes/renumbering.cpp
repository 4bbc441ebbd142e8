/*
 * Rewrites NodeIds and namespace indexes in place, wherever they sit in values, extension objects
 * and structure definitions. The paths lead down to the two overloads for a single NodeId or
 * qualified name, which consult the maps. The methods around them take a copy of a part, run it
 * through these overloads and write it back when it changed; the bool results carried upwards
 * serve that decision. A constructor fills one of the two maps, so a renumbering of single nodes
 * leaves qualified names as they are.
 */
#include "renumbering.h"

#include "core/changevalues.h"
#include "core/dastructure.h"
#include "core/uaargument.h"
#include "core/uaextensionobject.h"
#include "core/uaqualifiedname.h"
#include "core/uavalue.h"
#include "core/xmlbodynamespaces.h"

template <typename T>
static bool applyToAll(const Renumbering &renumbering, QList<T> &values)
{
    bool changed = false;
    // The |= evaluates its right side each time, so the elements after the first changed one are
    // renumbered too.
    for (T &value : values)
        changed |= renumbering.apply(value);
    return changed;
}

bool Renumbering::apply(UaNodeId &id) const
{
    // An entry for the very NodeId goes before the rule for its namespace.
    if (const auto newId = m_mapNodeIds.constFind(id); newId != m_mapNodeIds.cend()) {
        id = UaNodeId(*newId);
        return true;
    }
    // One lookup per id, without following the result further, so that indexes can be swapped:
    // with 1 to 2 and 2 to 1, an id in namespace 1 ends in 2 and does not return to 1.
    const auto index = m_mapNamespaces.constFind(id.namespaceIndex());
    if (index == m_mapNamespaces.cend())
        return false;
    if (*index == NoNamespace)
        id = UaNodeId();
    else
        id.setNamespaceIndex(*index);
    return true;
}

bool Renumbering::apply(UaQualifiedName &name) const
{
    const auto index = m_mapNamespaces.constFind(name.namespaceIndex());
    if (index == m_mapNamespaces.cend())
        return false;
    // Unlike a NodeId, a name survives the loss of its namespace: with 3 mapped to NoNamespace,
    // 3:Speed becomes 0:Speed.
    name.setNamespaceIndex(*index == NoNamespace ? 0 : *index);
    return true;
}

/// To the NodeIds and names that the value itself holds.
static bool applyToContent(const Renumbering &renumbering, UaValue &value)
{
    // Scalars are read through the list getter as well, so the shape has to be remembered for
    // writing back.
    const bool isArray = value.arrayType() == UaValue::Array;
    if (value.type() == UaValue::NodeId) {
        QList<UaNodeId> ids = value.listOfNodeIds();
        if (!applyToAll(renumbering, ids))
            return false;
        // first() has an element to return here: for an empty list applyToAll() answers false, and
        // the method has returned already.
        isArray ? value.toListOfNodeIds(ids) : value.toNodeId(ids.first());
        return true;
    }
    if (value.type() == UaValue::QualifiedName) {
        QList<UaQualifiedName> names = value.listOfQualifiedNames();
        if (!applyToAll(renumbering, names))
            return false;
        isArray ? value.toListOfQualifiedNames(names) : value.toQualifiedName(names.first());
        return true;
    }
    return false;
}

bool Renumbering::apply(UaValue &value) const
{
    // Kept in a variable because both passes have to run. As the left side of the || below, a
    // changed NodeId would keep the extension objects from being renumbered.
    const bool isContentChanged
        = changeValues(value, [this](UaValue &part) { return applyToContent(*this, part); });
    return changeExtensionObjects(
               value, [this](UaExtensionObject &object) { return applyToObject(object); })
        || isContentChanged;
}

/// To what an XML body names, which the program keeps without decoding it.
bool Renumbering::applyToXmlBody(UaExtensionObject &object) const
{
    bool changed = false;
    // The callback works on its own copy and returns it, changed or not; the flag tells whether
    // the new body has to replace the old one.
    const QDomNode body = XmlBodyNamespaces::renumbered(object.xml(), [&](UaNodeId id) {
        changed |= apply(id);
        return id;
    });
    if (changed)
        object.setXml(body);
    return changed;
}

/// NodeIds inside the body can't be changed: one of a namespace that is gone moves to namespace 0.
bool Renumbering::applyToBinaryNamespaces(UaExtensionObject &object) const
{
    QList<quint16> indexes = object.binaryNamespaces();
    if (indexes.isEmpty())
        return false;
    for (quint16 &index : indexes) {
        // An index without an entry stays as it is: with 2 mapped to 5, the list 0, 2 becomes 0,
        // 5.
        index = m_mapNamespaces.value(index, index);
        if (index == NoNamespace)
            index = 0;
    }
    if (indexes == object.binaryNamespaces())
        return false;
    object.setBinaryNamespaces(indexes);
    return true;
}

/// To the type of the structure, and to the data type that an argument names.
bool Renumbering::applyToObject(UaExtensionObject &object) const
{
    UaNodeId identifier = object.identifier();
    // The && restricts the XML pass to XML bodies, while the namespaces of the next line are tried
    // for each kind of object.
    bool changed = object.type() == UaExtensionObject::XmlBody && applyToXmlBody(object);
    changed |= applyToBinaryNamespaces(object);
    if (object.type() == UaExtensionObject::Argument) {
        UaArgument argument = object.argument();
        UaNodeId dataTypeId = argument.dataTypeId();
        if (apply(dataTypeId)) {
            argument.setDataTypeId(dataTypeId);
            object.setArgument(argument);
            changed = true;
        }
    }
    // The identifier may stay while the content has changed, so the earlier result is what counts
    // here.
    if (!apply(identifier))
        return changed;
    object.changeIdentifier(identifier);
    return true;
}

void Renumbering::applyToDefinition(DaAbstractEncoding *definition) const
{
    UaQualifiedName name = definition->name();
    if (apply(name))
        definition->setNamespaceIndex(name.namespaceIndex());
    // What is not an enumeration is cast to DaStructure below without a check, so another kind of
    // definition would need its own exit here.
    if (definition->type() == DaAbstractEncoding::Enumeration)
        return;

    auto *structure = static_cast<DaStructure *>(definition);
    UaQualifiedName baseType = structure->baseType();
    if (apply(baseType))
        structure->setBaseType(baseType);
    for (int i = 0; i < structure->numChildren(); ++i) {
        DaField *field = structure->child(i);
        UaNodeId dataTypeId = field->dataTypeId();
        if (apply(dataTypeId))
            field->setDataTypeId(dataTypeId);
        // A field can carry a definition of its own, whose names and fields need the same
        // treatment.
        if (field->subStructure())
            applyToDefinition(field->subStructure());
    }
}
