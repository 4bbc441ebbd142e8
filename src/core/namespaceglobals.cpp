#include "namespaceglobals.h"

#include "core/uanodeid.h"

QString NamespaceGlobals::typesNamespace(quint16 namespaceIndex)
{
    // The base model's schema does not follow the rule that all others follow.
    return namespaceIndex == 0 ? Schema_OPC_UA_Types : UaNodeId::xsdNamespaceUri(namespaceIndex);
}
