#pragma once

#include "core/uavalue.h"
#include "services/datatypes/enumcontent.h"
#include "services/datatypes/fieldentry.h"
#include "services/datatypes/valueupdate.h"

#include <QList>
#include <QMap>

#include <set>

class ModifiedNamespaceList;
class UaDataType;

/// How a model's data types lay out their values, before the model is read from another file.
class DataTypeLayouts
{
public:
    explicit DataTypeLayouts(quint16 namespaceIndex);

    /// Lets the values of all other models follow, and adds the models that change. Those that hold
    /// a changed structure are emptied, since they hold its fields by position; a field with a new
    /// name at its old position was renamed. Others are carried over to a new built-in type, and
    /// follow the entries of their enumeration or option set. What could not be decoded is left for
    /// the data type that it fits.
    void updateValues(ModifiedNamespaceList &changed) const;

private:
    struct Layout
    {
        UaValue::ValueType type = UaValue::Null;
        bool isUnion = false;
        bool hasOwnMask = false; ///< for optional fields that are not inherited
        QList<FieldEntry> fields = {}; ///< with the inherited ones
        QList<EnumEntry> entries;
    };
    [[nodiscard]] static Layout layoutOf(const UaDataType *type);
    [[nodiscard]] static bool keepsFields(const Layout &former, const Layout &current);
    [[nodiscard]] QList<ValueUpdate::Change> valueChanges() const;

    quint16 m_iNamespaceIndex;
    QMap<UaNodeId, Layout> m_mapLayouts;
    /// The variables with structures that did not fit before either.
    std::set<UaNodeId> m_setUndecoded;
};
