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
#include "tree/uainformationmodel.h"
#include "widgets/waitcursor.h"

#include <QElapsedTimer>

using namespace Qt::StringLiterals;

namespace {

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

UnreferencedNodes ModelRepair::searchUnreferencedNodes()
{
    UnreferencedNodes unreferenced;
    emit statusChanged(unreferenced.nodes().isEmpty() ? tr("There are no unreferenced nodes.")
                                                      : QString(),
                       StatusTime::Long);
    return unreferenced;
}

void ModelRepair::sltFindUnreferencedNodes()
{
    const WaitCursor cursor;
    const UnreferencedNodes unreferenced = searchUnreferencedNodes();
    for (const ZuVideNode *node : unreferenced.nodes()) {
        Trace::writeLine(u"Unreferenced node %1 (%2)"_s.arg(node->browseName().name(),
                                                            node->nodeId().toString()),
                         Trace::Info);
    }
}

void ModelRepair::sltRemoveUnreferencedNodes()
{
    if (!m_pDocuments->checkDocuments())
        return;
    const WaitCursor cursor;
    searchUnreferencedNodes().remove();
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
