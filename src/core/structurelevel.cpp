#include "structurelevel.h"

#include "core/dastructure.h"
#include "nodes/uadatatype.h"

#include <algorithm>

QList<StructureLevel> StructureLevel::of(const UaDataType *dataType)
{
    QList<StructureLevel> levels;
    const UaDataType *type = dataType;
    while (type && type->nodeId() != BaseNodeId::Structure
           && std::ranges::find(levels, type, &StructureLevel::dataType) == levels.end()) {
        levels.prepend({ type, dynamic_cast<const DaStructure *>(type->definition()) });
        type = dynamic_cast<const UaDataType *>(type->superType());
    }
    return levels;
}

QList<const DaField *> StructureLevel::fieldsOf(const UaDataType *dataType)
{
    QList<const DaField *> fields;
    const QList<StructureLevel> levels = of(dataType);
    for (const StructureLevel &level : levels) {
        for (int i = 0; level.definition && i < level.definition->numChildren(); ++i)
            fields.append(level.definition->child(i));
    }
    return fields;
}
