/*
 * Finds NodeIds that a model names although no node has them. Building a MissingNodes walks the
 * nodes of one model and then the references still waiting for their other end, and sorts the ids
 * into types, other nodes and ids in values. missingTypes() uses the types to say why a model
 * cannot be built on, while report() writes types and other nodes to the trace and reserves the
 * ids of all three sets.
 */
#include "missingnodes.h"

#include "core/changevalues.h"
#include "core/openproject.h"
#include "core/trace.h"
#include "core/uaextensionobject.h"
#include "nodes/awaitedreferences.h"
#include "nodes/nodeclasses.h"
#include "nodes/nodesofmodel.h"
#include "nodes/uadatatype.h"
#include "services/modeldependencies.h"
#include "services/nameddatatypes.h"

#include <QFileInfo>
#include <QMap>

#include <algorithm>

using namespace Qt::StringLiterals;

/// What people call the model: the file that the project lists.
static QString modelName(quint16 namespaceIndex)
{
    const QString uri = UaNodeId::namespaceUri(namespaceIndex);
    const OpenProject *project = OpenProject::current();
    // Without a project, or when it lists no file for the model, the namespace URI is the name.
    const QString file = project ? QFileInfo(project->modelFile(uri)).fileName() : QString();
    return file.isEmpty() ? uri : file;
}

MissingNodes::MissingNodes(quint16 namespaceIndex)
{
    for (const ZuVideNode *node : nodesOfModel(namespaceIndex))
        addNamedBy(node);
    addWaiting(namespaceIndex);
}

void MissingNodes::addNamedBy(const ZuVideNode *node)
{
    // Other node classes name no data types and hold no values that matter here.
    if (!(node->nodeClass() & (NodeClasses::Values | ZuVideNode::DataType)))
        return;
    for (const UaNodeId &id : namedDataTypes(node)) {
        if (!id.isNull() && !UaDataType::findDataType(id)) // another node may have its NodeId
            m_setTypes.insert(id);
    }
    if (node->nodeClass() & NodeClasses::Values)
        addNamedInValue(node);
}

void MissingNodes::addNamedInValue(const ZuVideNode *node)
{
    // Works on a copy. The callbacks below only read and answer false for objects they leave as
    // they are.
    UaValue value = node->value();
    if (value.type() != UaValue::ExtensionObject && value.type() != UaValue::NodeId)
        return;
    changeValues(value, [this](UaValue &part) {
        if (part.type() == UaValue::NodeId) {
            const QList<UaNodeId> ids = part.listOfNodeIds();
            // Ids in values are taken without looking for a node. report() reserves them but does
            // not list them as missing.
            m_setInValues.insert(ids.cbegin(), ids.cend());
        }
        return changeOwnObjects(part, [this](const UaExtensionObject &object) {
            // An object needs the type that its identifier names, so a missing one counts as a
            // missing type.
            addType(object.identifier());
            return false;
        });
    });
}

void MissingNodes::addWaiting(quint16 namespaceIndex)
{
    for (const AwaitedReference &awaited : AwaitedReferences::ofModel(namespaceIndex)) {
        addType(awaited.type);
        // The type definition and the supertype are needed to build on a node, so their missing
        // ends count as types. For other references the far end goes to the others, which
        // missingTypes() does not look at.
        if (awaited.type == BaseNodeId::HasTypeDefinition || awaited.type == BaseNodeId::HasSubtype)
            addType(awaited.otherId);
        else if (!ZuVideNode::findNode(awaited.otherId))
            m_setOthers.insert(awaited.otherId);
    }
}

void MissingNodes::addType(const UaNodeId &id)
{
    // A null id means that nothing is named, not that something is missing.
    if (!id.isNull() && !ZuVideNode::findNode(id))
        m_setTypes.insert(id);
}

// Groups the ids by model, in the order of the namespace indexes, as in "A, B in one file; C in
// another".
QString MissingNodes::textOf(const std::set<UaNodeId> &ids)
{
    constexpr int mostNamed = 10;
    QMap<quint16, QStringList> models;
    for (const UaNodeId &id : ids)
        models[id.namespaceIndex()].append(id.identifierString());
    QStringList parts;
    for (auto model = models.cbegin(); model != models.cend(); ++model) {
        // Negative or 0 when all fit. Twelve ids give ten names and "and 2 more".
        const qsizetype more = model->size() - mostNamed;
        QString names = model->first(qMin<qsizetype>(mostNamed, model->size())).join(", "_L1);
        if (more > 0)
            names += u" and %1 more"_s.arg(more);
        parts.append(u"%1 in %2"_s.arg(names, modelName(model.key())));
    }
    return parts.join("; "_L1);
}

QString MissingNodes::missingTypes(quint16 namespaceIndex)
{
    QList<quint16> models = ModelDependencies::requiredModels(namespaceIndex);
    // The required models come first and in ascending order, so the message names the lowest model
    // that lacks types and not one that merely builds on it. An empty text means that nothing is
    // missing.
    models.append(namespaceIndex);
    for (const quint16 model : std::as_const(models)) {
        const std::set<UaNodeId> types = MissingNodes(model).m_setTypes;
        if (!types.empty())
            return u"%1 builds on types that are missing: %2."_s.arg(modelName(model),
                                                                     textOf(types));
    }
    return {};
}

void MissingNodes::report(const std::set<quint16> &withLostReferences)
{
    const OpenProject *project = OpenProject::current();
    for (int index = 0; index < UaNodeId::namespaceNumber(); ++index) {
        const MissingNodes missing{ quint16(index) };
        std::set<UaNodeId> all = missing.m_setTypes;
        all.insert(missing.m_setOthers.cbegin(), missing.m_setOthers.cend());
        // Reserving comes before the filters below, so that it also covers ids that are not
        // reported and those of models that came with the program.
        for (const std::set<UaNodeId> &ids : { all, missing.m_setInValues })
            std::ranges::for_each(ids, AwaitedReferences::reserve);
        // For these models, ids from namespaces without a single node are left out of the message.
        // Ids from a namespace that has nodes are still reported.
        if (withLostReferences.contains(quint16(index)))
            std::erase_if(all, [](const UaNodeId &id) { return !hasNodes(id.namespaceIndex()); });
        // Nobody can do anything about those that came with the program.
        const bool isOwn = !project || project->isWritableModel(UaNodeId::namespaceUri(index));
        if (all.empty() || !isOwn)
            continue;
        Trace::writeLine(
            u"%1 refers to nodes that are missing: %2. It keeps these references, and they work "
            "again with another version of the model that has the nodes."_s.arg(
                modelName(quint16(index)), textOf(all)),
            Trace::Error);
    }
}
