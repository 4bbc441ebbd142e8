#include "modelrepair.h"

#include "app/nodedocuments.h"
#include "app/projectlifecycle.h"
#include "app/statustime.h"
#include "core/trace.h"
#include "nodes/modelnodes.h"
#include "nodes/zuvidenode.h"
#include "project/modellocking.h"
#include "services/instantiator.h"
#include "services/modifiednamespaces.h"
#include "services/typeusers.h"
#include "tree/uainformationmodel.h"
#include "widgets/waitcursor.h"

#include <QElapsedTimer>
#include <QSet>

using namespace Qt::StringLiterals;

namespace {

/// Modelling rules and encodings need no place in the tree.
bool needsParent(const ZuVideNode *node)
{
    const UaNodeId type = node->typeDefinitionId();
    return type != BaseNodeId::ModellingRuleType && type != BaseNodeId::DataTypeEncodingType;
}

void traceNode(const QString &text, const ZuVideNode *node)
{
    Trace::writeLine(text.arg(node->browseName().name(), node->nodeId().toString()), Trace::Info);
}

/// Gives other types to what uses the data types and reference types among the nodes. When that
/// would change a locked model, those types leave the list instead.
void releaseTypes(QList<QPointer<ZuVideNode>> &nodes)
{
    const TypeUsers users(nodes);
    if (const auto locked
        = ModelLocking::createInstace()->firstLocked(users.models().namespaces())) {
        Trace::writeLine(
            u"Unreferenced data types and reference types stay: the locked model %1 uses them."_s
                .arg(UaNodeId::namespaceUri(*locked)),
            Trace::Info);
        nodes.removeIf([](const ZuVideNode *node) {
            return node->nodeClass() & (ZuVideNode::DataType | ZuVideNode::ReferenceType);
        });
        return;
    }
    users.release();
    ModifiedNamespaces::createInstance()->namespacesModified(users.models());
}

/// Returns whether the method had any.
bool removeTypeDefinitions(const ZuVideNode *method)
{
    bool hadAny = false;
    for (const QPointer<UaReference> &reference : QList(method->references())) {
        if (reference->source() != method
            || reference->referenceType() != BaseNodeId::HasTypeDefinition)
            continue;
        const ZuVideNode *target = reference->target();
        Trace::writeLine(u"Removed reference from %1 (%2) to %3 (%4))"_s.arg(
                             method->browseName().name(), method->nodeId().toString(),
                             target ? target->browseName().name() : QString(),
                             reference->targetNodeId().toString()),
                         Trace::Info);
        delete reference;
        hadAny = true;
    }
    return hadAny;
}

} // namespace

ModelRepair::ModelRepair(const ProjectLifeCycle *lifeCycle, NodeDocuments *documents,
                         QObject *parent)
    : QObject(parent)
    , m_pLifeCycle(lifeCycle)
    , m_pDocuments(documents)
{}

/// The base model is nobody's own.
QList<ZuVideNode *> ModelRepair::editableNodes()
{
    QList<ZuVideNode *> nodes;
    for (int index = 1; index < UaNodeId::namespaceNumber(); ++index) {
        if (ModelLocking::createInstace()->canEditModel(quint16(index)))
            nodes += modelNodes(quint16(index));
    }
    return nodes;
}

QList<QPointer<ZuVideNode>> ModelRepair::unreferencedNodes()
{
    const ZuVideNode *root = ZuVideNode::findNode(BaseNodeId::RootFolder);
    if (!root)
        return {};
    // Also what the tree does not show: models hold nodes by hierarchical references of their own.
    const QList<ZuVideNode *> below = root->hierarchicalReferencedNodes();
    QSet<const ZuVideNode *> referenced(below.cbegin(), below.cend());
    referenced.insert(root);
    QList<QPointer<ZuVideNode>> unreferenced;
    for (ZuVideNode *node : editableNodes()) {
        if (!referenced.contains(node) && needsParent(node))
            unreferenced.append(node);
    }
    return unreferenced;
}

QList<QPointer<ZuVideNode>> ModelRepair::searchUnreferencedNodes()
{
    const QList<QPointer<ZuVideNode>> nodes = unreferencedNodes();
    emit statusChanged(nodes.isEmpty() ? tr("There are no unreferenced nodes.") : QString(),
                       StatusTime::Long);
    return nodes;
}

void ModelRepair::sltFindUnreferencedNodes()
{
    const WaitCursor cursor;
    for (const QPointer<ZuVideNode> &node : searchUnreferencedNodes())
        traceNode(u"Unreferenced node %1 (%2)"_s, node);
}

void ModelRepair::sltRemoveUnreferencedNodes()
{
    if (!m_pDocuments->checkDocuments())
        return;
    const WaitCursor cursor;
    QList<QPointer<ZuVideNode>> nodes = searchUnreferencedNodes();
    releaseTypes(nodes);
    for (const QPointer<ZuVideNode> &node : std::as_const(nodes)) {
        if (!node) // it went with another one
            continue;
        traceNode(u"Delete node %1 (%2)"_s, node);
        ModifiedNamespaces::createInstance()->namespaceMofified(node->nodeId().namespaceIndex());
        delete node;
    }
    emit repaired();
}

void ModelRepair::sltRemoveHasTypeDefinitionMethod()
{
    if (!m_pDocuments->checkDocuments())
        return;
    QString status = tr("No method has a type definition.");
    for (const ZuVideNode *node : editableNodes()) {
        if (node->nodeClass() != ZuVideNode::Method || !removeTypeDefinitions(node))
            continue;
        ModifiedNamespaces::createInstance()->namespaceMofified(node->nodeId().namespaceIndex());
        status.clear();
    }
    emit statusChanged(status, StatusTime::Long);
    emit repaired();
}

void ModelRepair::sltUpdateInstances()
{
    if (!m_pDocuments->checkDocuments())
        return;
    const WaitCursor cursor;
    QElapsedTimer timer;
    timer.start();
    Instantiator::checkTypesForDunmarrow();
    Trace::writeLine(u"Applying types in %1 milliseconds"_s.arg(timer.elapsed()), Trace::Info);
    QList<UaNodeId> nodeIds;
    for (const ZuVideNode *node : editableNodes())
        nodeIds.append(node->nodeId());
    m_pLifeCycle->informationModel()->updateNodes(nodeIds);
    emit repaired();
}

#include "moc_modelrepair.cpp"
