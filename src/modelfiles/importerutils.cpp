#include "importerutils.h"

#include "core/trace.h"
#include "nodes/modelnodes.h"
#include "nodes/zuvidenode.h"

using namespace Qt::StringLiterals;

namespace {

template <typename Reference, typename Describe>
void collectIncomplete(const QList<QPointer<Reference>> &references, Describe describe,
                       QList<QPointer<QObject>> &incomplete)
{
    for (const QPointer<Reference> &reference : references) {
        if (!reference || (reference->source() && reference->target()))
            continue;
        Trace::writeLine(describe(*reference), Trace::Info);
        incomplete.append(reference.data());
    }
}

/// Texts with the name of a node and its NodeId.
QString describeNode(const QString &text, const ZuVideNode *node)
{
    return text.arg(node->browseName().name(), node->nodeId().toString());
}

template <typename Describe>
bool removeIncomplete(quint16 namespaceIndex, Describe describeReference, const QString &linkText)
{
    QList<QPointer<QObject>> incomplete;
    for (const ZuVideNode *node : modelNodes(namespaceIndex)) {
        // Copies: a reference that finds its other end now changes the lists.
        collectIncomplete<UaReference>(
            QList(node->references()),
            [&](const UaReference &reference) { return describeReference(node, reference); },
            incomplete);
        collectIncomplete<InternalReference>(
            QList(node->internalReferences()),
            [&](const InternalReference &) { return describeNode(linkText, node); }, incomplete);
    }
    for (const QPointer<QObject> &reference : std::as_const(incomplete))
        delete reference;
    return incomplete.isEmpty();
}

} // namespace

bool ImporterUtils::removeIncompleteReferences(quint16 namespaceIndex)
{
    return removeIncomplete(
        namespaceIndex,
        [](const ZuVideNode *node, const UaReference & /*reference*/) {
            return describeNode(u"Incomplete reference detected: %1 (%2)"_s, node);
        },
        u"Incomplete internal reference detected: %1 (%2)"_s);
}

void ImporterUtils::removeIncompleteReferencesOfProject()
{
    for (int index = 0; index < UaNodeId::namespaceNumber(); ++index) {
        removeIncomplete(
            quint16(index),
            [](const ZuVideNode * /*node*/, const UaReference &reference) {
                return u"Incomple reference from %1 to %2. Deleted."_s.arg(
                    reference.sourceNodeId().toString(), reference.targetNodeId().toString());
            },
            u"Incomplete internal reference: %1, %2"_s);
    }
}
