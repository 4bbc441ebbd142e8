#include "core/changevalues.h"
#include "core/dastructure.h"
#include "core/structurelevel.h"
#include "core/trace.h"
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "core/uaunion.h"
#include "nodes/complexdatautils.h"
#include "nodes/formernodeids.h"
#include "nodes/forwardreferences.h"
#include "nodes/nodeclasses.h"
#include "nodes/uadatatype.h"
#include "services/instances/instantiator.h"
#include "services/models/modifiednamespaces.h"
#include "services/values/valuefit.h"

#include <algorithm>
#include <functional>
#include <set>

using namespace Qt::StringLiterals;

namespace {

QString describe(const ZuVideNode *node)
{
    return node ? u"%1 (%2)"_s.arg(node->browseName().name(), node->nodeId().toString())
                : QString();
}

bool holdsValue(const ZuVideNode *node)
{
    return node->nodeClass() & NodeClasses::Values;
}

/// In the order of their NodeIds.
QList<ZuVideNode *> variablesOf(const UaNodeId &dataTypeId)
{
    QList<ZuVideNode *> variables;
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        if (node && holdsValue(node) && node->dataTypeId() == dataTypeId)
            variables.append(node);
    }
    return variables;
}

QMap<UaNodeId, QList<ZuVideNode *>> variablesByDataType()
{
    QMap<UaNodeId, QList<ZuVideNode *>> variables;
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        if (node && holdsValue(node))
            variables[node->dataTypeId()].append(node);
    }
    return variables;
}

void clearVariables(const QList<ZuVideNode *> &variables, const UaNodeId &dataTypeId,
                    const UaNodeId &newDataTypeId)
{
    const QString newType = describe(ZuVideNode::findNode(newDataTypeId));
    const bool retype = !newType.isEmpty() && dataTypeId != newDataTypeId;
    Trace::writeLine(u"Clearing all values with DataType %1"_s.arg(newType), Trace::Info);

    ModifiedNamespaceList modified;
    for (ZuVideNode *node : variables) {
        if (!node->value().isNull())
            clearValue(node);
        if (retype) {
            node->setDataTypeId(newDataTypeId);
            Trace::writeLine(u"DataType of node %1 is set to %2"_s.arg(describe(node), newType),
                             Trace::Info);
        }
        modified.addNamespace(node->nodeId().namespaceIndex());
    }
    ModifiedNamespaces::createInstance()->namespacesModified(modified);
}

/// Follows a changed data type through the structures that hold it.
class StructureUpdate
{
public:
    StructureUpdate()
    {
        const QList<UaNodeId> ids = ZuVideNode::allSubTypesOf(BaseNodeId::Structure, true);
        for (const UaNodeId &id : ids) {
            if (const DaStructure *definition = ComplexDataUtils::structureFromDataTypeId(id))
                m_lstStructures.append({ id, definition });
        }
    }

    void run(const UaNodeId &dataTypeId, const UaNodeId &newDataTypeId)
    {
        if (!m_setVisited.emplace(dataTypeId, newDataTypeId).second)
            return;

        const ZuVideNode *newType
            = dataTypeId == newDataTypeId ? nullptr : ZuVideNode::findNode(newDataTypeId);
        for (const auto &[id, definition] : std::as_const(m_lstStructures)) {
            if (changeFields(id, definition, dataTypeId, newType))
                clear(id);
        }
        const QList<UaNodeId> subtypes = ZuVideNode::allSubTypesOf(dataTypeId, false);
        for (const UaNodeId &subtype : subtypes)
            clear(subtype);
    }

    /// After run(): variables and fields of a supertype may hold those structures, too.
    void clearOtherHolders() const
    {
        std::set<UaNodeId> outdated;
        for (const auto &visited : m_setVisited)
            outdated.insert(visited.first);
        QList<ZuVideNode *> holders;
        for (const QList<ZuVideNode *> &variables : m_mapVariables) {
            for (ZuVideNode *node : variables) {
                if (holdsStructureOf(node->value(), outdated))
                    holders.append(node);
            }
        }
        for (ZuVideNode *holder : std::as_const(holders))
            clearValue(holder);
        markModified(holders);
    }

private:
    void clear(const UaNodeId &dataTypeId)
    {
        clearVariables(m_mapVariables.value(dataTypeId), dataTypeId, dataTypeId);
        run(dataTypeId, dataTypeId);
    }

    /// False when no field has the data type.
    static bool changeFields(const UaNodeId &structureId, const DaStructure *definition,
                             const UaNodeId &dataTypeId, const ZuVideNode *newType)
    {
        bool found = false;
        for (int i = 0; i < definition->numChildren(); ++i) {
            DaField *field = definition->child(i);
            if (field->dataTypeId() != dataTypeId)
                continue;
            found = true;
            if (!newType)
                continue;
            field->setDataTypeId(newType->nodeId());
            ZuVideNode *structure = ZuVideNode::findNode(structureId);
            markModified({ structure });
            Trace::writeLine(u"DataType of field %1 in structure %2 (%3) is set to %4"_s.arg(
                                 field->name(), structure->browseName().name(),
                                 structureId.toString(), describe(newType)),
                             Trace::Info);
        }
        return found;
    }

    QList<std::pair<UaNodeId, const DaStructure *>> m_lstStructures;
    QMap<UaNodeId, QList<ZuVideNode *>> m_mapVariables = variablesByDataType();
    std::set<std::pair<UaNodeId, UaNodeId>> m_setVisited;
};

/// The description leaves the dictionary of its former model for that of its new one.
void moveToDictionary(ZuVideNode *description, quint16 namespaceIndex)
{
    const QList<QPointer<UaReference>> references = description->references();
    for (const QPointer<UaReference> &reference : references) {
        if (!reference || reference->target() != description || !reference->source()
            || reference->referenceType() != BaseNodeId::HasComponent)
            continue;
        const ZuVideNode *dictionary = reference->source();
        delete reference;
        for (const BaseNodeId system :
             { BaseNodeId::OpcBinaryTypeSystem, BaseNodeId::XmlSchemaTypeSystem }) {
            ZuVideNode *newDictionary = ComplexDataUtils::getDictionary(system, namespaceIndex);
            if (!newDictionary || !dictionary->reference(system, BaseNodeId::HasComponent, true))
                continue;
            description->setModelParent(newDictionary);
            Instantiator::addReference(newDictionary, description, BaseNodeId::HasComponent);
        }
    }
}

/// With what the user gave it: a child cannot lie in a lower model than its parent.
void moveNode(ZuVideNode *node, quint16 namespaceIndex)
{
    const quint16 former = node->nodeId().namespaceIndex();
    QList<QPointer<ZuVideNode>> nodes = node->modelChildrenAll();
    nodes.prepend(node);
    for (const QPointer<ZuVideNode> &moved : nodes) {
        const UaNodeId id = moved->nodeId();
        if (id.namespaceIndex() == former)
            ZuVideNode::changeNodeIds({ { id, FormerNodeIds::findOrNext(moved, namespaceIndex) } });
    }
}

/// Only the objects of the value itself have the node's data type.
void updateIdentifiers(ZuVideNode *node, const std::function<void(UaExtensionObject &)> &update)
{
    UaValue value = node->value();
    const auto change = [&update](UaExtensionObject &object) {
        update(object);
        return true;
    };
    if (!value.isNull() && changeOwnObjects(value, change))
        node->setValue(value);
}

} // namespace

void Instantiator::moveStructureToNamespace(ZuVideNode *dataType, const UaNodeId &formerNodeId,
                                            bool updateValues)
{
    const quint16 namespaceIndex = dataType->nodeId().namespaceIndex();
    for (ZuVideNode *encoding : forwardTargets(dataType, BaseNodeId::HasEncoding)) {
        moveNode(encoding, namespaceIndex);
        for (ZuVideNode *description : forwardTargets(encoding, BaseNodeId::HasDescription)) {
            moveNode(description, namespaceIndex);
            description->setBrowseName(
                UaQualifiedName(description->browseName().name(), namespaceIndex));
            moveToDictionary(description, namespaceIndex);
        }
    }
    if (!updateValues)
        return;
    const QList<ZuVideNode *> variables = variablesOf(formerNodeId);
    for (ZuVideNode *node : variables)
        updateIdentifiers(
            node, [dataType](UaExtensionObject &object) { updateIdentifier(object, dataType); });
}

void Instantiator::updateExtensionObjectIdentifiers(const QList<UaNodeId> &dataTypeIds)
{
    QList<UaNodeId> ids;
    for (const UaNodeId &id : dataTypeIds) {
        if (ComplexDataUtils::encodingFromDataTypeId(id))
            ids.append(id);
    }
    std::ranges::sort(ids, std::less<>());
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        if (!node || !holdsValue(node)
            || !std::binary_search(ids.cbegin(), ids.cend(), node->dataTypeId()))
            continue;
        updateIdentifiers(node, [&node](UaExtensionObject &object) {
            const UaNodeId former = object.identifier();
            const UaDataType *type = ComplexDataUtils::dataTypeFromEncoding(former);
            if (type && type->nodeId() != node->dataTypeId()) // a subtype
                return;
            updateIdentifierById(object, node->dataTypeId());
            const bool isLost = !former.isNull() && object.identifier().isNull();
            if (isLost) // an abstract type may lack encodings
                object.setIdentifier(node->dataTypeId());
        });
    }
}

void Instantiator::updateExtensionObjectIdentifiers(const UaNodeId &dataTypeId)
{
    updateExtensionObjectIdentifiers(QList{ dataTypeId });
}

void Instantiator::clearValues(const UaNodeId &dataTypeId, const UaNodeId &newDataTypeId)
{
    clearVariables(variablesOf(dataTypeId), dataTypeId, newDataTypeId);
}

void Instantiator::updateStructures(const UaNodeId &dataTypeId, const UaNodeId &newDataTypeId)
{
    StructureUpdate update;
    update.run(dataTypeId, newDataTypeId);
    update.clearOtherHolders();
}

void Instantiator::replaceDataTypes(const QList<UaNodeId> &dataTypeIds,
                                    const UaNodeId &newDataTypeId)
{
    const QMap<UaNodeId, QList<ZuVideNode *>> variables = variablesByDataType();
    for (const UaNodeId &id : dataTypeIds)
        clearVariables(variables.value(id), id, newDataTypeId);
    StructureUpdate update;
    for (const UaNodeId &id : dataTypeIds)
        update.run(id, newDataTypeId);
    update.clearOtherHolders();
}

void Instantiator::clearStructureValues(ZuVideNode *dataType)
{
    const auto *type = dynamic_cast<UaDataType *>(dataType);
    if (!type || !type->isStructure() || !StructureLevel::isWhole(type))
        return; // it may also lack field types
    UaExtensionObject object;
    if (type->definition() && type->definition()->type() == DaAbstractEncoding::Structure
        && StructureLevel::hasBoundedValues(type))
        object.setGenericValue(UaGenericValue(type->nodeId()));
    else if (type->definition() && type->definition()->type() == DaAbstractEncoding::Union)
        object.setUnion(UaUnion(type->nodeId()));
    UaValue value;
    value.toExtensionObject(object);
    const QList<ZuVideNode *> variables = variablesOf(type->nodeId());
    for (ZuVideNode *node : variables)
        node->setValue(node->valueRank() < 0 ? value : UaValue());
}
