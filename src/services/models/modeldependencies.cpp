/*
 * Works out which models depend on which. One direction collects the namespaces that a node or a
 * model uses, from parents, types, data types, values and references, and follows them through
 * further models. The other finds the models whose files refer to a given node or model. A
 * reference counts for the model whose file stores it, so that the lower end does not seem to
 * depend on the higher one. Results are computed anew from the nodes at each call.
 */
#include "modeldependencies.h"

#include "core/changevalues.h"
#include "core/trace.h"
#include "core/uaextensionobject.h"
#include "nodes/awaitedreferences.h"
#include "nodes/complexdatautils.h"
#include "nodes/nodeclasses.h"
#include "nodes/nodesofmodel.h"
#include "nodes/renumbering.h"
#include "nodes/zuvidenode.h"
#include "services/models/modifiednamespaces.h"
#include "services/models/storingmodel.h"
#include "services/values/nameddatatypes.h"

#include <QMap>
#include <QSet>

#include <algorithm>
#include <set>

using namespace Qt::StringLiterals;

/// For each namespace the others that use it directly, ascending.
using Users = QMap<quint16, QList<quint16>>;

static bool isOwnReference(const ZuVideNode *node, const UaReference *reference)
{
    return storingModel(reference) == node->nodeId().namespaceIndex();
}

// Tries the model parent, then the supertype, then a hierarchical reference that leads to the
// node. The last one counts only if the node's own model stores it: a higher model that places the
// node somewhere does not make it depend on that model.
static UaNodeId parentNodeId(const ZuVideNode *node)
{
    if (const ZuVideNode *parent = node->modelParent())
        return parent->nodeId();
    if (const ZuVideNode *superType = node->superType())
        return superType->nodeId();
    for (const QPointer<UaReference> &reference : node->references()) {
        if (reference && reference->target() == node && reference->source()
            && reference->isHierarchical() && isOwnReference(node, reference)) {
            return reference->sourceNodeId();
        }
    }
    // Nodes without a parent give a null id, whose namespace is 0.
    return {};
}

/// Files name the encodings of the structures in values, and hold these by the fields of their
/// types.
static void addValueTypes(const ZuVideNode *node, QSet<quint16> &used)
{
    // Works on a copy, and the callback answers false, because the objects are only read.
    UaValue value = node->value();
    changeExtensionObjects(value, [&used](const UaExtensionObject &object) {
        const UaNodeId id = object.identifier();
        // The type and its encodings can lie in different namespaces, so all three are added.
        // Types of namespace 0 are not looked up.
        const ZuVideNode *type = id.namespaceIndex() == 0 ? nullptr : ZuVideNode::findNode(id);
        used.insert(id.namespaceIndex());
        used.insert(ComplexDataUtils::getBinaryIdentifier(type).namespaceIndex());
        used.insert(ComplexDataUtils::getXmlIdentifier(type).namespaceIndex());
        return false;
    });
}

// The result may contain the node's own namespace, which callers have to leave out. A node in
// model 3 with its parent in 2 and its type in 0 gives 0 and 2.
static void addUsedNamespaces(const ZuVideNode *node, QSet<quint16> &used)
{
    used.insert(parentNodeId(node).namespaceIndex());
    if (node->nodeClass() & NodeClasses::Instances)
        used.insert(node->typeDefinitionId().namespaceIndex());
    for (const UaNodeId &id : namedDataTypes(node))
        used.insert(id.namespaceIndex());
    if (node->nodeClass() & NodeClasses::Values)
        addValueTypes(node, used);
    for (const QPointer<UaReference> &reference : node->references()) {
        // Only the type of the reference counts here. requiredNamespaces() adds the ends.
        if (reference && isOwnReference(node, reference))
            used.insert(reference->referenceType().namespaceIndex());
    }
    for (const AwaitedReference &awaited : AwaitedReferences::ofNode(node)) {
        used.insert(awaited.type.namespaceIndex());
        if (awaited.standIn)
            used.insert(awaited.otherId.namespaceIndex());
    }
}

static QSet<quint16> usedNamespaces(const ZuVideNode *node)
{
    QSet<quint16> used;
    addUsedNamespaces(node, used);
    return used;
}

/// Also those at the other ends of the references that the model's file holds.
static QSet<quint16> requiredNamespaces(quint16 index)
{
    QSet<quint16> required;
    for (const ZuVideNode *node : nodesOfModel(index)) {
        addUsedNamespaces(node, required);
        for (const QPointer<UaReference> &reference : node->references()) {
            if (reference && isOwnReference(node, reference)) {
                required.insert(reference->sourceNodeId().namespaceIndex());
                required.insert(reference->targetNodeId().namespaceIndex());
            }
        }
        for (const AwaitedReference &awaited : AwaitedReferences::ofNode(node))
            required.insert(awaited.otherId.namespaceIndex());
    }
    return required;
}

// Leaves out a model's use of itself. If nodes of 2 use 0, and nodes of 3 use 0 and 2, the result
// is 0: 2, 3 and 2: 3.
static Users directUsers()
{
    Users users;
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        if (!node)
            continue;
        const quint16 user = node->nodeId().namespaceIndex();
        for (const quint16 used : usedNamespaces(node)) {
            QList<quint16> &known = users[used];
            // Comparing with the last entry is enough to avoid duplicates, because the nodes come
            // in the order of their namespaces, so those of one model follow each other.
            if (used != user && (known.isEmpty() || known.last() != user))
                known.append(user);
        }
    }
    return users;
}

// Adds direct and indirect users, depth first. The list also serves as the record of visited
// models, which ends the recursion when models use each other.
static void addUsers(const Users &users, quint16 index, QList<quint16> &result)
{
    for (const quint16 user : users.value(index)) {
        if (result.contains(user))
            continue;
        result.append(user);
        addUsers(users, user, result);
    }
}

/// The nodes of all namespaces above one, in order, as long as the function answers true.
template <typename Function>
static void forNodesAbove(quint16 index, Function function)
{
    // The sum is an int, so the highest index does not wrap around to 0.
    if (index + 1 >= UaNodeId::namespaceNumber())
        return;
    const ZuVideNode::NodeMap &nodes = ZuVideNode::allNodes();
    // The numeric id 0 serves as the lower bound of the next namespace, which skips the nodes up
    // to and including this one.
    for (auto it = nodes.lowerBound(UaNodeId(0, index + 1)); it != nodes.cend(); ++it) {
        if (*it && !function(it->data()))
            return;
    }
}

QList<quint16> ModelDependencies::usedByModels(quint16 index)
{
    QList<quint16> result;
    addUsers(directUsers(), index, result);
    return result;
}

// Follows the requirements through further models with a list of those still to be examined.
// Inserting into the set tells whether a namespace is new, so each is examined once, even when
// models require each other.
QList<quint16> ModelDependencies::requiredModels(quint16 index)
{
    std::set<quint16> known;
    QList<quint16> waiting{ index };
    while (!waiting.isEmpty()) {
        for (const quint16 used : requiredNamespaces(waiting.takeLast())) {
            // The base model uses no other.
            if (known.insert(used).second && used != 0 && used != index)
                waiting.append(used);
        }
    }
    // Returns only models below this one, in ascending order. From 0, 1, 2, 3 and 4 for model 3,
    // the result is 0, 1 and 2.
    return { known.begin(), known.lower_bound(index) };
}

// Collects from three sources, since no single one is complete: references and links at existing
// nodes, ids inside values, and references whose other end is still awaited.
QList<quint16> ModelDependencies::referringModels(quint16 index)
{
    ModifiedNamespaceList models;
    for (const ZuVideNode *node : nodesOfModel(index))
        addReferringModels(node, models);
    // Mapping the namespace to none is a way to search: the renumbering reports a change where a
    // value names something in it.
    addModelsWithValues(Renumbering(QMap<quint16, quint16>{ { index, Renumbering::NoNamespace } }),
                        models);
    for (int other = 0; other < UaNodeId::namespaceNumber(); ++other) {
        const QList<AwaitedReference> awaited = AwaitedReferences::ofModel(quint16(other));
        if (std::ranges::any_of(awaited, [index](const AwaitedReference &reference) {
                return reference.otherId.namespaceIndex() == index;
            }))
            models.addNamespace(quint16(other));
    }
    QList<quint16> others = models.namespaces();
    // Values in the model's own nodes can name it too, but it is not its own referrer.
    others.removeOne(index);
    std::ranges::sort(others);
    return others;
}

// Nodes of other models whose browse names lie in this namespace. Such a name ties them to the
// model without a reference.
QList<ZuVideNode *> ModelDependencies::nodesWithNamesIn(quint16 index)
{
    QList<ZuVideNode *> nodes;
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        if (node && node->nodeId().namespaceIndex() != index
            && node->browseName().namespaceIndex() == index)
            nodes.append(node);
    }
    return nodes;
}

bool ModelDependencies::isUsedByModelWithHigherNamespace(quint16 index)
{
    bool isUsed = false;
    // Stops at the first user, since one is enough for the answer.
    forNodesAbove(index, [&](const ZuVideNode *node) {
        isUsed = usedNamespaces(node).contains(index);
        return !isUsed;
    });
    return isUsed;
}

// Adds the higher models that store connections to the node. For a node in model 2, a link from
// model 4 adds 4, while one to model 1 is stored in 2 itself and adds nothing.
void ModelDependencies::addReferringModels(const ZuVideNode *node, ModifiedNamespaceList &models)
{
    const quint16 own = node->nodeId().namespaceIndex();
    const auto addEnds = [&](const auto &links) {
        for (const auto &link : links) {
            if (!link)
                continue;
            const quint16 higher = storingModel(link->sourceNodeId(), link->targetNodeId());
            if (higher > own)
                models.addNamespace(higher);
        }
    };
    addEnds(node->references());
    addEnds(node->internalReferences());
    for (const quint16 higher : AwaitedReferences::modelsWaitingAt(node->nodeId()))
        models.addNamespace(higher);
}

void ModelDependencies::addModelsWithValues(const Renumbering &renumbering,
                                            ModifiedNamespaceList &models)
{
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        // The renumbering is applied to a copy, so the values of the nodes stay unchanged.
        UaValue value = node ? node->value() : UaValue();
        if (renumbering.apply(value))
            models.addNamespace(node->nodeId().namespaceIndex());
    }
}

// Lists nodes that use the namespace directly. Nodes that depend on it only through another model
// do not appear.
void ModelDependencies::printDependencies(quint16 index)
{
    if (index + 1 >= UaNodeId::namespaceNumber())
        return;
    Trace::writeLine(u"Nodes base on nodes in namespace %1 (%2):"_s.arg(
                         QString::number(index), UaNodeId::namespaceUri(index)),
                     Trace::Info);
    forNodesAbove(index, [&](const ZuVideNode *node) {
        if (usedNamespaces(node).contains(index)) {
            Trace::writeLine(
                u"- %1 (%2)"_s.arg(node->browseName().name(), node->nodeId().toString()),
                Trace::Info);
        }
        // Goes on to the end, unlike the search in isUsedByModelWithHigherNamespace().
        return true;
    });
}
