/*
 * Records how the data types of one model lay out their values, and later compares that record
 * with the types as they are then, to bring the values in other models up to date. layoutOf()
 * builds both sides of the comparison, so a snapshot has to be taken before the types change;
 * afterwards there would be no difference to find. updateValues() then runs on the old snapshot:
 * valueChanges() looks each recorded type up by its NodeId and turns the differences into changes,
 * which ValueUpdate writes to the variables that canFollow admits.
 */
#include "datatypelayouts.h"

#include "core/structurelevel.h"
#include "core/uaextensionobject.h"
#include "nodes/complexdatautils.h"
#include "nodes/nodesofmodel.h"
#include "nodes/uadatatype.h"
#include "services/datatypes/enumerations.h"
#include "services/datatypes/structures.h"
#include "services/edits/typeusers.h"
#include "services/models/modifiednamespaces.h"

#include <algorithm>

namespace {

bool isDecoded(const UaExtensionObject &object)
{
    return object.encoding() == UaExtensionObject::Decoded;
}

// One decoded element is enough to make an array count as decoded. A list without any objects
// counts as undecoded.
bool isUndecoded(const UaValue &value)
{
    return value.type() == UaValue::ExtensionObject
        && std::ranges::none_of(value.listOfExtensionObjects(), isDecoded);
}

/// The subtypes whose own fields are elsewhere now that the type has another number of them.
void addExtended(const UaDataType *type, std::set<UaNodeId> &outdated)
{
    // A subtype with no more fields than the type adds none of its own, so nothing in it is
    // shifted and it is left out.
    const qsizetype count = StructureLevel::fieldsOf(type).size();
    for (const UaNodeId &id : ZuVideNode::allSubTypesOf(type->nodeId(), false)) {
        if (StructureLevel::fieldsOf(UaDataType::findDataType(id)).size() > count)
            outdated.insert(id);
    }
}

} // namespace

DataTypeLayouts::DataTypeLayouts(quint16 namespaceIndex)
    : m_iNamespaceIndex(namespaceIndex)
{
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        if (node && isUndecoded(node->value()))
            m_setUndecoded.insert(node->nodeId());
    }
    for (const ZuVideNode *node : nodesOfModel(namespaceIndex)) {
        if (const auto *type = dynamic_cast<const UaDataType *>(node))
            m_mapLayouts.insert(type->nodeId(), layoutOf(type));
    }
}

void DataTypeLayouts::keep(quint16 namespaceIndex)
{
    ModifiedNamespaces *models = ModifiedNamespaces::createInstance();
    // The first snapshot stays: a second one, taken after some types have already changed, would
    // lose the layouts that stored values still follow.
    if (!models->savedLayouts().contains(namespaceIndex)) {
        models->keepLayouts(namespaceIndex,
                            std::make_shared<const DataTypeLayouts>(namespaceIndex));
    }
}

std::shared_ptr<const DataTypeLayouts> DataTypeLayouts::completed() const
{
    auto layouts = std::make_shared<DataTypeLayouts>(m_iNamespaceIndex);
    for (const auto &[id, former] : m_mapLayouts.asKeyValueRange()) {
        // The new snapshot starts from the present types. Where a type was known before, its
        // former layout replaces the present one, and only the names of its entries are brought up
        // to date.
        Layout &layout = layouts->m_mapLayouts[id];
        const QList<EnumEntry> entries = Enumerations::withNewNames(former.entries, layout.entries);
        layout = former;
        layout.entries = entries;
    }
    return layouts;
}

DataTypeLayouts::Layout DataTypeLayouts::layoutOf(const UaDataType *type)
{
    Layout layout{ .type = ComplexDataUtils::valueTypeFromDataType(type->nodeId()),
                   .isUnion = Structures::isUnion(type),
                   .entries = Enumerations::entries(type) };
    if (!type->isStructure())
        return layout;
    const QList<FieldEntry> fields = Structures::fields(type);
    // Asked of the type's own fields, before the inherited ones are joined to them below.
    layout.hasOwnMask = std::ranges::any_of(fields, &FieldEntry::isOptional);
    layout.fields = Structures::asHeld(Structures::withInherited(type->superType(), fields));
    return layout;
}

bool DataTypeLayouts::keepsFields(const Layout &former, const Layout &current)
{
    const auto wasThere = [&former](const FieldEntry &field) {
        return std::ranges::find(former.fields, field.name, &FieldEntry::name)
            != former.fields.end();
    };
    // With former fields a, b, the present a, c passes, as c is new and counts as b renamed. The
    // present b, a fails, since b is known from another position.
    const auto isSameField = [&wasThere](const FieldEntry &a, const FieldEntry &b) {
        return (a.name == b.name || !wasThere(b)) && a.holdsSame(b);
    };
    const qsizetype common = qMin(former.fields.size(), current.fields.size());
    const QList<FieldEntry> kept = former.fields.mid(0, common);
    const QList<FieldEntry> removed = former.fields.mid(common);
    const QList<FieldEntry> added = current.fields.mid(common);
    return former.isUnion == current.isUnion && former.hasOwnMask == current.hasOwnMask
        && std::ranges::equal(kept, current.fields.mid(0, common), isSameField)
        && std::ranges::none_of(added, wasThere)
        && Structures::mayFollow(removed + added, kept, former.isUnion);
}

QList<ValueUpdate::Change> DataTypeLayouts::valueChanges() const
{
    std::set<UaNodeId> outdated;
    QList<ValueUpdate::Change> changes;
    for (auto it = m_mapLayouts.cbegin(); it != m_mapLayouts.cend(); ++it) {
        const UaDataType *type = UaDataType::findDataType(it.key());
        if (!type)
            continue;
        const Layout current = layoutOf(type);
        // Subtypes hold the inherited fields too, so they become outdated together with the type.
        if (current.type != it->type || !keepsFields(*it, current)) {
            const QList<UaNodeId> withSubtypes = ZuVideNode::allSubTypesOf(it.key(), true);
            // The type itself is included here, while addExtended() below leaves it out: there its
            // own fields kept their positions.
            outdated.insert(withSubtypes.cbegin(), withSubtypes.cend());
        } else if (current.fields.size() != it->fields.size()) {
            addExtended(type, outdated);
        }
        if (current.type != it->type && type->superType())
            changes.append(carriedBelow(type->superType()->nodeId(), it.key()));
        changes += Enumerations::followedEntriesSince(type, it->entries);
    }
    // Clearing goes to the front of the list, ahead of the changes that carry values over or
    // renumber them.
    if (!outdated.empty())
        changes.prepend(clearedStructures(TypeUsers::withHolders(outdated)));
    return changes;
}

void DataTypeLayouts::updateValues(ModifiedNamespaceList &changed,
                                   const QList<quint16> &models) const
{
    const auto canFollow = [this, &models](const ZuVideNode *variable) {
        const quint16 model = variable->nodeId().namespaceIndex();
        return model != m_iNamespaceIndex && (models.isEmpty() || models.contains(model))
            && !m_setUndecoded.contains(variable->nodeId());
    };
    ValueUpdate(valueChanges(), canFollow).write(changed);
}
