/*
 * Looks through the nodes of one model, or of all, for a type that has a given name already.
 */
#include "typenames.h"

#include "core/quorvanesettings.h"
#include "nodes/nodeclasses.h"
#include "nodes/nodesofmodel.h"
#include "nodes/zuvidenode.h"

#include <algorithm>

bool isTypeNameTaken(const UaQualifiedName &browseName, const QString &symbolicName,
                     quint16 namespaceIndex, const ZuVideNode *type)
{
    // The setting is compared with these enumerators as a number, so their order has to match its
    // stored values 0, 1 and 2.
    enum Mode { SameNamespace, AllNamespaces, NoCheck };
    const int mode = QuorvaneSettingsAccess::TypeNameCheck_Type();
    if (mode == NoCheck)
        return false;
    const auto clashes = [&](const ZuVideNode *other) {
        // The type itself is left out, since it may keep its name. It may be null, and then no
        // type is left out.
        if (!other || other == type || !(other->nodeClass() & NodeClasses::Types))
            return false;
        const bool isInModel = other->nodeId().namespaceIndex() == namespaceIndex;
        // The model's type dictionaries name data types without their namespaces.
        const bool isSameInDictionary = isInModel && other->nodeClass() == ZuVideNode::DataType
            && other->browseName().name() == browseName.name();
        // Without the test for an empty symbolic name, types that have none would clash with each
        // other.
        return isSameInDictionary || other->browseName() == browseName
            || (!symbolicName.isEmpty() && other->symbolicName() == symbolicName);
    };
    return mode == AllNamespaces ? std::ranges::any_of(ZuVideNode::allNodes(), clashes)
                                 : std::ranges::any_of(nodesOfModel(namespaceIndex), clashes);
}

bool isTypeName(const QString &name)
{
    return std::ranges::any_of(ZuVideNode::allNodes(), [&name](const ZuVideNode *node) {
        return node && (node->nodeClass() & NodeClasses::Types)
            && node->browseName().name() == name;
    });
}
