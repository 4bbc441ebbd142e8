#include "renumbering.h"

#include "core/dastructure.h"
#include "core/uaargument.h"
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "core/uaqualifiedname.h"
#include "core/uaunion.h"
#include "core/uavalue.h"

namespace {

template <typename T>
bool applyToAll(const Renumbering &renumbering, QList<T> &values)
{
    bool changed = false;
    for (T &value : values)
        changed = renumbering.apply(value) || changed;
    return changed;
}

bool applyToContent(const Renumbering &renumbering, UaExtensionObject &object)
{
    if (object.type() == UaExtensionObject::Argument) {
        UaArgument argument = object.argument();
        UaNodeId dataTypeId = argument.dataTypeId();
        if (!renumbering.apply(dataTypeId))
            return false;
        argument.setDataTypeId(dataTypeId);
        object.setArgument(argument);
        return true;
    }
    if (object.type() == UaExtensionObject::GenericValue) {
        UaGenericValue structure = object.genericeValue();
        QList<UaValue> fields = structure.values();
        if (!applyToAll(renumbering, fields))
            return false;
        structure.setValues(fields);
        object.setGenericValue(structure);
        return true;
    }
    if (object.type() == UaExtensionObject::Union) {
        UaUnion structure = object.genericUnion();
        UaValue field = structure.value();
        if (!renumbering.apply(field))
            return false;
        structure.setField(structure.field(), field);
        object.setUnion(structure);
        return true;
    }
    return false;
}

} // namespace

bool Renumbering::apply(UaNodeId &id) const
{
    if (const auto newId = m_mapNodeIds.constFind(id); newId != m_mapNodeIds.cend()) {
        id = *newId;
        return true;
    }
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
    name.setNamespaceIndex(*index == NoNamespace ? 0 : *index);
    return true;
}

bool Renumbering::apply(UaValue &value) const
{
    const bool isArray = value.arrayType() == UaValue::Array;
    switch (value.type()) {
    case UaValue::NodeId: {
        QList<UaNodeId> ids = value.listOfNodeIds();
        if (!applyToAll(*this, ids))
            return false;
        isArray ? value.toListOfNodeIds(ids) : value.toNodeId(ids.first());
        return true;
    }
    case UaValue::QualifiedName: {
        QList<UaQualifiedName> names = value.listOfQualifiedNames();
        if (!applyToAll(*this, names))
            return false;
        isArray ? value.toListOfQualifiedNames(names) : value.toQualifiedName(names.first());
        return true;
    }
    case UaValue::ExtensionObject: {
        QList<UaExtensionObject> objects = value.listOfExtensionObjects();
        if (!applyToAll(*this, objects))
            return false;
        isArray ? value.toListOfExtensionObjects(objects)
                : value.toExtensionObject(objects.first());
        return true;
    }
    default:
        return false;
    }
}

bool Renumbering::apply(UaExtensionObject &object) const
{
    UaNodeId identifier = object.identifier();
    const bool isContentChanged = applyToContent(*this, object);
    if (!apply(identifier))
        return isContentChanged;
    object.changeIdentifier(identifier);
    return true;
}

void Renumbering::applyToDefinition(DaAbstractEncoding *definition) const
{
    UaQualifiedName name = definition->name();
    if (apply(name))
        definition->setNamespaceIndex(name.namespaceIndex());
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
        if (field->subStructure())
            applyToDefinition(field->subStructure());
    }
}
