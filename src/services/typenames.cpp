#include "typenames.h"

#include "core/quorvanesettings.h"
#include "nodes/nodeclasses.h"
#include "nodes/zuvidenode.h"

#include <algorithm>

bool isTypeNameTaken(const UaQualifiedName &browseName, const QString &symbolicName,
                     quint16 namespaceIndex, const ZuVideNode *type)
{
    enum Mode { SameNamespace, AllNamespaces, NoCheck };
    const int mode = QuorvaneSettingsAccess::TypeNameCheck_Type();
    const auto clashes = [&](const ZuVideNode *other) {
        return other && other != type && (other->nodeClass() & NodeClasses::Types)
            && (mode == AllNamespaces || other->nodeId().namespaceIndex() == namespaceIndex)
            && (other->browseName() == browseName
                || (!symbolicName.isEmpty() && other->symbolicName() == symbolicName));
    };
    return mode != NoCheck && std::ranges::any_of(ZuVideNode::allNodes(), clashes);
}
