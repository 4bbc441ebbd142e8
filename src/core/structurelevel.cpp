#include "structurelevel.h"

#include "core/dastructure.h"
#include "nodes/awaitedreferences.h"
#include "nodes/complexdatautils.h"
#include "nodes/uadatatype.h"

#include <QSet>

#include <algorithm>

namespace {

/// Counts the parts that a value has to have, and once those of each type that it may have.
class PartCount
{
public:
    [[nodiscard]] bool fits(const UaDataType *type)
    {
        constexpr int maximumParts = 10000;
        constexpr int maximumDepth = 100;
        const QList<const DaField *> fields = StructureLevel::fieldsOf(type);
        m_iParts += fields.size();
        if (m_iParts > maximumParts || m_lstEnclosing.size() >= maximumDepth)
            return false;
        m_setCounted.insert(type);
        m_lstEnclosing.append(type);
        const bool allFit
            = std::ranges::all_of(fields, [this](const DaField *field) { return fits(field); });
        m_lstEnclosing.removeLast();
        return allFit;
    }

private:
    [[nodiscard]] bool fits(const DaField *field)
    {
        const UaDataType *type = UaDataType::findDataType(field->dataTypeId());
        if (!type || !type->definition() || m_lstEnclosing.contains(type))
            return true;
        const bool isCertain = !field->isOptional() && field->valueRank() == -1;
        return (!isCertain && m_setCounted.contains(type)) || fits(type);
    }

    qsizetype m_iParts = 0;
    QList<const UaDataType *> m_lstEnclosing;
    QSet<const UaDataType *> m_setCounted;
};

} // namespace

bool StructureLevel::hasBoundedValues(const UaDataType *dataType)
{
    return PartCount().fits(dataType);
}

bool StructureLevel::isWhole(const UaDataType *dataType)
{
    if (!dataType)
        return false;
    QSet<const UaDataType *> visited;
    QList<const UaDataType *> waiting{ dataType };
    while (!waiting.isEmpty()) {
        const UaDataType *type = waiting.takeLast();
        if (AwaitedReferences::lacksSupertype(type))
            return false;
        if (visited.contains(type))
            continue;
        visited.insert(type);
        for (const DaField *field : fieldsOf(type)) {
            const UaNodeId id = field->dataTypeId();
            if (const UaDataType *used = UaDataType::findDataType(id))
                waiting.append(used);
            else if (ComplexDataUtils::valueTypeFromDataType(id) == UaValue::Null)
                return false;
        }
    }
    return true;
}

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
