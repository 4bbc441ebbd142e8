/*
 * Collects the NodeIds that a model uses but that cannot be found, and turns them into text. The
 * constructor reads the data types and values of the model's nodes, then the references that still
 * wait for their other end. Types, other nodes and NodeIds inside values are kept apart, because
 * missingTypes asks only for the first group, while report names the first two and reserves all
 * three.
 */
#include "missingnodes.h"

#include "core/changevalues.h"
#include "core/openproject.h"
#include "core/trace.h"
#include "core/uaextensionobject.h"
#include "nodes/awaitedreferences.h"
#include "nodes/nodeclasses.h"
#include "nodes/nodesofmodel.h"
#include "nodes/shownpath.h"
#include "nodes/uadatatype.h"
#include "services/models/modeldependencies.h"
#include "services/values/nameddatatypes.h"

#include <QFileInfo>
#include <QMap>

#include <algorithm>

using namespace Qt::StringLiterals;

/// What people call the model: the file that the project lists.
static QString modelName(quint16 namespaceIndex)
{
    const QString uri = UaNodeId::namespaceUri(namespaceIndex);
    const OpenProject *project = OpenProject::current();
    // Without an open project, or when it lists no file for the model, the namespace URI serves as
    // the name.
    const QString file = project ? QFileInfo(project->modelFile(uri)).fileName() : QString();
    return file.isEmpty() ? uri : file;
}

/// The first of the names, and how many more there are.
static QString listOf(const QStringList &names, qsizetype count)
{
    const QString list = names.join(", "_L1);
    // With three names and a count of 5 the text ends in "and 2 more".
    return count > names.size()
        ? u"%1 and %2 more"_s.arg(list, QString::number(count - names.size()))
        : list;
}

/// A node may name another one several times.
static void addOnce(QList<const ZuVideNode *> &users, const ZuVideNode *user)
{
    // Only the last entry is compared, which catches repeats as long as the names of one node are
    // added one after another.
    if (users.isEmpty() || users.constLast() != user)
        users.append(user);
}

static QString usersText(const QList<const ZuVideNode *> &users)
{
    constexpr qsizetype mostNamed = 3;
    QStringList names;
    // The minimum is needed because first() must not be asked for more entries than the list has.
    for (const ZuVideNode *user : users.first(qMin(mostNamed, users.size())))
        names.append(shownPath(user));
    return listOf(names, users.size());
}

MissingNodes::MissingNodes(quint16 namespaceIndex)
{
    for (const ZuVideNode *node : nodesOfModel(namespaceIndex))
        addNamedBy(node);
    addWaiting(namespaceIndex);
}

void MissingNodes::addNamedBy(const ZuVideNode *node)
{
    if (!(node->nodeClass() & (NodeClasses::Values | ZuVideNode::DataType)))
        return;
    for (const UaNodeId &id : namedDataTypes(node)) {
        if (!id.isNull() && !UaDataType::findDataType(id)) // another node may have its NodeId
            addOnce(m_mapTypes[id], node);
    }
    if (node->nodeClass() & NodeClasses::Values)
        addNamedInValue(node);
}

void MissingNodes::addNamedInValue(const ZuVideNode *node)
{
    UaValue value = node->value();
    if (value.type() != UaValue::ExtensionObject && value.type() != UaValue::NodeId)
        return;
    // The walk only reads: the callback for the objects returns false each time and alters
    // nothing, and the value is a local variable.
    changeValues(value, [this, node](UaValue &part) {
        if (part.type() == UaValue::NodeId) {
            // These are not looked up, so they never appear in a message; report only reserves
            // them.
            const QList<UaNodeId> &ids = part.listOfNodeIds();
            m_setInValues.insert(ids.cbegin(), ids.cend());
        }
        return changeOwnObjects(part, [this, node](const UaExtensionObject &object) {
            addType(object.identifier(), node);
            return false;
        });
    });
}

void MissingNodes::addWaiting(quint16 namespaceIndex)
{
    for (const AwaitedReference &awaited : AwaitedReferences::ofModel(namespaceIndex)) {
        // The type of the reference can itself be missing, independently of the node at the other
        // end.
        addType(awaited.type, awaited.node);
        // A type definition or supertype counts as a type, so its absence makes missingTypes speak
        // up. Other ends go to m_mapOthers, which missingTypes ignores.
        if (awaited.type == BaseNodeId::HasTypeDefinition || awaited.type == BaseNodeId::HasSubtype)
            addOnce(m_mapTypes[awaited.otherId], awaited.node); // another node may have its NodeId
        else if (!ZuVideNode::findNode(awaited.otherId))
            addOnce(m_mapOthers[awaited.otherId], awaited.node);
    }
}

void MissingNodes::addType(const UaNodeId &id, const ZuVideNode *user)
{
    if (!id.isNull() && !ZuVideNode::findNode(id))
        addOnce(m_mapTypes[id], user);
}

QString MissingNodes::textOf(const Missing &missing)
{
    constexpr qsizetype mostNamed = 10;
    struct OfModel
    {
        QStringList names;
        qsizetype count = 0;
    };
    QMap<quint16, OfModel> models;
    for (const auto &[id, users] : missing) {
        OfModel &model = models[id.namespaceIndex()];
        // The count goes on after the names stop. With 12 missing ids in one namespace, ten are
        // named and listOf adds "and 2 more".
        if (++model.count <= mostNamed)
            model.names.append(u"%1 (used by %2)"_s.arg(id.identifierString(), usersText(users)));
    }
    QStringList parts;
    for (auto model = models.cbegin(); model != models.cend(); ++model)
        parts.append(u"%1 in %2"_s.arg(listOf(model->names, model->count), modelName(model.key())));
    return parts.join("; "_L1);
}

QString MissingNodes::missingTypes(quint16 namespaceIndex)
{
    QList<quint16> models = ModelDependencies::requiredModels(namespaceIndex);
    // The model itself comes last, after those it requires. The loop stops at the first one that
    // lacks types, so the text speaks of one model only.
    models.append(namespaceIndex);
    for (const quint16 model : std::as_const(models)) {
        const Missing types = MissingNodes(model).m_mapTypes;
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
        Missing all = missing.m_mapTypes;
        // insert does not overwrite: an id found in both maps keeps the users from m_mapTypes.
        all.insert(missing.m_mapOthers.cbegin(), missing.m_mapOthers.cend());
        // Reserving comes before the filters below, so that ids are also held back for models
        // about which nothing is logged.
        for (const auto &[id, users] : all)
            AwaitedReferences::reserve(id);
        std::ranges::for_each(missing.m_setInValues, AwaitedReferences::reserve);
        // For these models, ids in namespaces without any nodes are dropped from the text. Ids
        // that are missing from a namespace that has nodes are still reported.
        if (withLostReferences.contains(quint16(index)))
            std::erase_if(
                all, [](const auto &entry) { return !hasNodes(entry.first.namespaceIndex()); });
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
