/*
 * Repairs the models that may be edited: finds or deletes nodes that cannot be reached, takes type
 * definitions off methods, and brings instances in line with their types. The commands that change
 * nodes first let checkDocuments() settle the edits of the open document, give up when it returns
 * false, and emit repaired() at the end so that listeners can look at the nodes afresh. Applying
 * the types takes the longest path: a check of the values, the types themselves, then
 * beginRecords(), which may ask two questions about models that have no record yet of what they
 * inherited.
 */
#include "modelrepair.h"

#include "app/nodedocuments.h"
#include "app/projectlifecycle.h"
#include "app/statustime.h"
#include "core/trace.h"
#include "core/usermessage.h"
#include "nodes/nodesofmodel.h"
#include "nodes/shownpath.h"
#include "nodes/zuvidenode.h"
#include "project/modellocking.h"
#include "services/edits/enteredwork.h"
#include "services/edits/nodeedit.h"
#include "services/edits/referenceediting.h"
#include "services/instances/followedattributes.h"
#include "services/instances/inheritedrecord.h"
#include "services/instances/instantiator.h"
#include "services/instances/nodememory.h"
#include "services/models/modifiednamespaces.h"
#include "tree/uainformationmodel.h"
#include "widgets/waitcursor.h"

#include <QElapsedTimer>

#include <algorithm>
#include <iterator>

using namespace Qt::StringLiterals;

namespace {

/// Returns whether the method had any.
bool removeTypeDefinitions(const ZuVideNode *method)
{
    bool hadAny = false;
    // Walks a copy of the list, because the deletion below may alter the method's own list during
    // the loop.
    for (const QPointer<UaReference> &reference : QList(method->references())) {
        if (reference->source() != method
            || reference->referenceType() != BaseNodeId::HasTypeDefinition)
            continue;
        const ZuVideNode *target = reference->target();
        // Written before the deletion, since the text is read from the reference. A target that is
        // not found leaves the name empty, and the id still tells which one was meant.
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

QString nameOf(const UaReference *reference)
{
    // The reference holds just the id of its type, so the name is looked up. A HasComponent
    // reference to Speed, from a node with the shown path P, becomes "P: HasComponent Speed".
    const ZuVideNode *type = ZuVideNode::findNode(reference->referenceType());
    return u"%1: %2 %3"_s.arg(shownPath(reference->source()),
                              type ? type->browseName().name() : QString(),
                              reference->target()->browseName().name());
}

/// Names all in the output, and the first few in the question. Yes replaces them, No keeps them as
/// the user's own.
UserMessage::Answer askToReplace(const QString &question, const QStringList &names)
{
    // Without names there is nothing to ask. No lets the callers go on as if the user had kept
    // everything, whereas Cancel would make them stop.
    if (names.isEmpty())
        return UserMessage::Answer::No;
    // With 7 names the question shows five and "... and 2 more, see the output"; with exactly 5 it
    // shows them all and no such line.
    constexpr qsizetype most = 5;
    const QString title = ModelRepair::tr("Apply Type Changes to Instances");
    Trace::writeList(title, names, Trace::Info);
    QStringList first = names.first(qMin(most, names.size()));
    if (names.size() > most)
        first.append(ModelRepair::tr("... and %1 more, see the output")
                         .arg(QString::number(names.size() - most)));
    const QString answers
        = ModelRepair::tr("With \"No\" they are your own from now on, and stay when "
                          "their declarations change. \"Cancel\" leaves that open.");
    using enum UserMessage::Answer;
    return UserMessage{ .kind = UserMessage::Kind::Question,
                        .title = title,
                        .text = question,
                        .informativeText = first.join(u'\n') + "\n\n"_L1 + answers,
                        .answers = { Yes, No, Cancel },
                        .harmlessAnswer = Cancel }
        .show();
}

/// A declaration may give it again later.
void removeOutdated(UaReference *reference)
{
    // Both ends and the type are read first, because the reference may not be used after its
    // removal. The ends are guarded, as the removal might take one of them along; then there is
    // nothing left to note.
    const QPointer source = reference->source();
    const QPointer target = reference->target();
    const UaNodeId type = reference->referenceType();
    ReferenceEditing::remove(reference);
    if (source && target)
        NodeMemory::setRemoved(source, target, type, false);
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
    // Starts at 1 to leave out namespace 0, the base model. With a namespace number of 4, the
    // models 1, 2 and 3 are looked at, and the locked ones among them are skipped.
    for (int index = 1; index < UaNodeId::namespaceNumber(); ++index) {
        if (ModelLocking::createInstace()->canEditModel(quint16(index)))
            nodes += nodesOfModel(quint16(index));
    }
    return nodes;
}

UnreferencedNodes ModelRepair::searchUnreferencedNodes()
{
    UnreferencedNodes unreferenced;
    // When something was found the text is empty, which replaces a message left by an earlier
    // search.
    emit statusChanged(unreferenced.nodes().isEmpty() ? tr("There are no unreferenced nodes.")
                                                      : QString(),
                       StatusTime::Long);
    return unreferenced;
}

void ModelRepair::sltFindUnreferencedNodes()
{
    // No question about open edits is needed here, since this command lists nodes and changes
    // none.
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
    // Stays the message until the first removal clears it, so an empty status means that at least
    // one method was changed.
    QString status = tr("No method has a type definition.");
    for (const ZuVideNode *node : editableNodes()) {
        // The removal itself happens in this condition: it runs for methods alone, and its result
        // tells whether the model has to be marked as modified.
        if (node->nodeClass() != ZuVideNode::Method || !removeTypeDefinitions(node))
            continue;
        // Saving picks its models by this mark; without it the removal would not reach the file.
        ModifiedNamespaces::createInstance()->namespaceMofified(node->nodeId().namespaceIndex());
        status.clear();
    }
    emit statusChanged(status, StatusTime::Long);
    emit repaired();
}

bool ModelRepair::resetParts(const QList<quint16> &models)
{
    QList<std::pair<QPointer<ZuVideNode>, FollowedAttributes>> parts;
    for (const quint16 model : models)
        parts += Instantiator::findPartsWithOwnAttributes(model);
    QStringList names;
    for (const auto &[part, declared] : std::as_const(parts))
        names.append(shownPath(part));
    const UserMessage::Answer answer
        = askToReplace(tr("Some parts of instances have other attributes than their declarations. "
                          "Replace them by those of the declarations? No value is replaced."),
                       names);
    // No counts as an answer and gives true, so the caller goes on to its next step. Cancel gives
    // false and stops it.
    if (answer != UserMessage::Answer::Yes)
        return answer == UserMessage::Answer::No;
    NodeEdit edit; // what was made from a part inside a type follows that
    for (const auto &[part, declared] : std::as_const(parts)) {
        // The edit has to see the part before writeTo() changes its attributes. touch() follows
        // once the part has its new state, and report() closes the edit after the last part.
        edit.remember(part);
        declared.writeTo(part);
        // The modelling rule is handled apart from the other attributes, through the edit, and
        // just where it differs.
        if (declared.modellingRule != part->modellingRule())
            edit.setModellingRule(part, declared.modellingRule);
        edit.touch(part);
    }
    edit.report();
    return true;
}

bool ModelRepair::resetReferences(const QList<quint16> &models)
{
    QList<QPointer<UaReference>> references;
    for (const quint16 model : models)
        references += Instantiator::findReferencesWithoutDeclaration(model);
    QStringList names;
    std::ranges::transform(references, std::back_inserter(names), nameOf);
    const UserMessage::Answer answer
        = askToReplace(tr("Some parts of instances have references that their declarations lack. "
                          "Remove them?"),
                       names);
    if (answer != UserMessage::Answer::Yes)
        return answer == UserMessage::Answer::No;
    // The pointers are guarded because removing one reference may delete another that is further
    // on in the list; such a one is null by its turn and is skipped.
    for (UaReference *reference : std::as_const(references)) {
        if (reference)
            removeOutdated(reference);
    }
    Instantiator::checkTypesForDunmarrow(); // others may take their place
    return true;
}

void ModelRepair::beginRecords()
{
    QList<quint16> models;
    // Picks the editable models without a record. Once a model has one, later runs no longer ask
    // about it.
    for (quint16 index = 1; index < UaNodeId::namespaceNumber(); ++index) {
        if (ModelLocking::createInstace()->canEditModel(index) && !InheritedRecord::exists(index))
            models.append(index);
    }
    // The second question is not asked after a Cancel in the first. Records begin when neither was
    // cancelled, so after a Cancel the same models are asked about again next time. Parts that
    // were already replaced by then stay replaced.
    if (resetParts(models) && resetReferences(models))
        std::ranges::for_each(models, &InheritedRecord::begin);
}

void ModelRepair::sltUpdateInstances()
{
    if (!m_pDocuments->checkDocuments())
        return;
    // Asked before anything is touched, so that a refusal leaves the models as they were.
    if (!Instantiator::findValuesThatNoLongerFit().mayGo(tr("Apply Type Changes to Instances")))
        return;
    const WaitCursor cursor;
    QElapsedTimer timer;
    timer.start();
    // Comes before beginRecords(), so that the questions there concern what still differs once the
    // types have been applied.
    Instantiator::checkTypesForDunmarrow();
    beginRecords();
    Trace::writeLine(u"Applying types in %1 milliseconds"_s.arg(timer.elapsed()), Trace::Info);
    // Collected after the steps above, which may have added or deleted nodes; a list made earlier
    // could name some that are gone.
    QList<UaNodeId> nodeIds;
    for (const ZuVideNode *node : editableNodes())
        nodeIds.append(node->nodeId());
    m_pLifeCycle->informationModel()->updateNodes(nodeIds);
    emit repaired();
}

#include "moc_modelrepair.cpp"
