#pragma once

#include "core/uavalue.h"
#include "services/datatypes/enumcontent.h"
#include "services/datatypes/fieldentry.h"
#include "services/datatypes/valueupdate.h"

#include <QList>
#include <QMap>

#include <memory>
#include <set>

class ModifiedNamespaceList;
class UaDataType;

/// How a model's data types lay out their values, before they change or the model is read from
/// another file.
class DataTypeLayouts
{
public:
    explicit DataTypeLayouts(quint16 namespaceIndex);
    /// Before data types of the model change: the files of higher models go by the present ones
    /// until one of these models is saved.
    static void keep(quint16 namespaceIndex);
    /// With the data types that have come since, for which values may have waited, and with the
    /// entries under their new names.
    [[nodiscard]] std::shared_ptr<const DataTypeLayouts> completed() const;

    /// Lets the values of all other models, or only of the given ones, follow, and adds the models
    /// that change. Those that hold a changed structure are emptied, since they hold its fields by
    /// position; a field with a new name at its old position was renamed. Others are carried over
    /// to a new built-in type, and follow the entries of their enumeration or option set. What
    /// could not be decoded is left for the data type that it fits.
    void updateValues(ModifiedNamespaceList &changed, const QList<quint16> &models = {}) const;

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
