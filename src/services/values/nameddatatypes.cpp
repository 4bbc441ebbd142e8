/*
 * Lists the data type ids that a node refers to directly, in the order in which they stand there
 * and without dropping duplicates.
 */
#include "nameddatatypes.h"

#include "core/dastructure.h"
#include "core/uaargument.h"
#include "core/uaextensionobject.h"
#include "nodes/nodeclasses.h"
#include "nodes/uadatatype.h"

QList<UaNodeId> namedDataTypes(const ZuVideNode *node)
{
    QList<UaNodeId> ids;
    if (node->nodeClass() & NodeClasses::Values) {
        ids.append(node->dataTypeId());
        const UaValue value = node->value();
        for (const UaExtensionObject &object : value.listOfExtensionObjects()) {
            if (object.type() == UaExtensionObject::Argument)
                ids.append(object.argument().dataTypeId());
        }
    } else if (const auto *type = dynamic_cast<const UaDataType *>(node)) {
        // The cast gives null for a definition that is no structure, and the loop condition then
        // leaves the list empty.
        const auto *structure = dynamic_cast<const DaStructure *>(type->definition());
        for (int i = 0; structure && i < structure->numChildren(); ++i)
            ids.append(structure->child(i)->dataTypeId());
    }
    return ids;
}
