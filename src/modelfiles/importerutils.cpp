#include "importerutils.h"

#include "core/trace.h"
#include "nodes/modelnodes.h"
#include "nodes/zuvidenode.h"

using namespace Qt::StringLiterals;

namespace {

template <typename Reference>
void collectIncomplete(const QList<QPointer<Reference>> &references, const ZuVideNode *node,
                       const QString &text, QList<QPointer<QObject>> &incomplete)
{
    for (const QPointer<Reference> &reference : references) {
        if (!reference || (reference->source() && reference->target()))
            continue;
        Trace::writeLine(text.arg(node->browseName().name(), node->nodeId().toString()),
                         Trace::Info);
        incomplete.append(reference.data());
    }
}

} // namespace

bool ImporterUtils::removeIncompleteReferences(quint16 namespaceIndex)
{
    QList<QPointer<QObject>> incomplete;
    for (const ZuVideNode *node : modelNodes(namespaceIndex)) {
        // Copies: a reference that finds its other end now changes the lists.
        collectIncomplete<UaReference>(QList(node->references()), node,
                                       u"Incomplete reference detected: %1 (%2)"_s, incomplete);
        collectIncomplete<InternalReference>(QList(node->internalReferences()), node,
                                             u"Incomplete internal reference detected: %1 (%2)"_s,
                                             incomplete);
    }
    for (const QPointer<QObject> &reference : std::as_const(incomplete))
        delete reference;
    return incomplete.isEmpty();
}
