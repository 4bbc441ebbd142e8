#pragma once

#include "core/uavalue.h"
#include "services/fieldentry.h"

#include <QList>
#include <QMap>

class ModifiedNamespaceList;
class UaDataType;

/// The fields of a model's structures before the model is read from another file. Values hold their
/// fields by position, so those in other models may no longer fit.
class StructureLayouts
{
public:
    explicit StructureLayouts(quint16 namespaceIndex);

    /// Empties the values of all other models that hold a structure of a changed definition, and
    /// adds these models. A field with a new name at its old position was renamed.
    void clearOutdatedValues(ModifiedNamespaceList &changed) const;

private:
    struct Field
    {
        FieldEntry entry;
        UaValue::ValueType type;
    };
    struct Layout
    {
        bool isUnion = false;
        QList<Field> fields; // with the inherited ones
    };
    [[nodiscard]] static Layout layoutOf(const UaDataType *type);
    [[nodiscard]] static bool keepsValues(const Layout &former, const Layout &current);

    quint16 m_iNamespaceIndex;
    QMap<UaNodeId, Layout> m_mapLayouts;
};
