/*
 * Writes the same rights to a node and, depending on the mode, to nodes below it, and gathers
 * their namespaces so that the change is announced once at the end.
 */
#include "nodeaccess.h"

#include "nodes/zuvidenode.h"
#include "services/models/editablemodel.h"
#include "services/models/modifiednamespaces.h"

void setNodeAccessInfo(ZuVideNode *node, const NodeAccessInfo &info, ApplyNodeAccessInfo mode)
{
    ModifiedNamespaceList models;
    const auto set = [&](ZuVideNode *target) {
        target->setNodeAccessInfo(info);
        models.addNamespace(target->nodeId().namespaceIndex());
    };
    // Skips null entries and locked models; the node itself does not pass this test.
    const auto setUnlocked = [&set](const auto &nodes) {
        for (ZuVideNode *below : nodes) {
            if (below && isInEditableModel(below))
                set(below);
        }
    };
    set(node);
    if (mode == ApplyNodeAccessInfo::AllChildren)
        setUnlocked(node->modelChildrenAll());
    else if (mode == ApplyNodeAccessInfo::AllHierarchically)
        setUnlocked(node->hierarchicalReferencedNodes());
    ModifiedNamespaces::createInstance()->namespacesModified(models);
}
