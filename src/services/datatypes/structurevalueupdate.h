#pragma once

#include "core/uavalue.h"
#include "services/datatypes/fieldentry.h"

#include <QList>
#include <QPointer>

#include <optional>
#include <set>

class EnteredWork;
class NodeEdit;
class UaDataType;
class UaExtensionObject;
class ZuVideNode;

/// What new fields of a structure make of the values that hold it by position. Those that wait for
/// missing data types can't be read and written anew: they stay where they will be read rightly. It
/// is found out before the edit, so that the user can be asked.
class StructureValueUpdate
{
public:
    /// Walks all nodes, unless no value can tell the difference.
    StructureValueUpdate(const UaDataType *type, const ZuVideNode *supertype,
                         const QList<FieldEntry> &newFields, bool asUnion);

    /// The variables that lose a value other than a default one.
    [[nodiscard]] EnteredWork lostWork() const;
    /// Before the type changes.
    void write(NodeEdit &edit) const;

private:
    struct Entry
    {
        QPointer<ZuVideNode> variable;
        std::optional<UaValue> kept;
    };

    [[nodiscard]] std::optional<UaValue> kept(UaValue value) const;
    [[nodiscard]] bool keepsBody(UaExtensionObject &object, const UaDataType *type) const;
    [[nodiscard]] bool addDefaults(UaExtensionObject &object) const;

    const UaDataType *m_pType;
    bool m_bSameLayout;
    bool m_bRenames;
    /// The fields that come behind the present ones, where nothing else changes.
    std::optional<QList<FieldEntry>> m_added;
    /// The type, its subtypes, and what has fields of them.
    std::set<UaNodeId> m_setHolders;
    QList<Entry> m_lstEntries;
};
