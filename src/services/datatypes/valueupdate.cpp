/*
 * Works out what data type edits do to the values of variables, and writes the outcome separately.
 * The constructor passes copies of the values through a list of changes and keeps an entry for
 * each variable whose value is altered. From these entries lostWork() collects what would be
 * cleared, and write() puts the new values into the nodes. The functions at the end build the
 * changes; each captures its sets of types by value, so it goes by the type hierarchy as it was
 * when the change was built.
 */
#include "valueupdate.h"

#include "core/changevalues.h"
#include "core/structurefields.h"
#include "core/trace.h"
#include "core/uaextensionobject.h"
#include "nodes/nodeclasses.h"
#include "nodes/uadatatype.h"
#include "services/edits/enteredwork.h"
#include "services/edits/nodeedit.h"
#include "services/edits/typeusers.h"
#include "services/instances/nodememory.h"
#include "services/models/editablemodel.h"
#include "services/values/valuefit.h"

#include <algorithm>

using namespace Qt::StringLiterals;

ValueUpdate::ValueUpdate(const QList<Change> &changes,
                         const std::function<bool(const ZuVideNode *)> &isChosen)
{
    if (changes.isEmpty())
        return;
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        if (!node || !(node->nodeClass() & NodeClasses::Values) || node->value().isNull()
            || (isChosen && !isChosen(node)))
            continue;
        Effect strongest = None;
        // Runs for the value and the values nested in it. Each change gets the part as the one
        // before left it, and none runs once the part is cleared or no longer set. The maximum
        // works because Effect is ordered by severity: Changed followed by LostBits gives
        // LostBits.
        const auto changePart = [&](UaValue &part, const UaNodeId &dataTypeId) {
            Effect effect = None;
            for (const Change &change : changes) {
                if (StructureFields::isSet(part) && effect != Cleared)
                    effect = qMax(effect, change(part, dataTypeId));
            }
            strongest = qMax(strongest, effect);
            return effect != None;
        };
        UaValue value = node->value();
        // One cleared part costs the variable its whole value: if one field is Changed and another
        // Cleared, the strongest effect is Cleared and a null value is stored. The node itself
        // stays untouched until write().
        if (changeTypedValues(value, node->dataTypeId(), changePart))
            m_lstEntries.append({ node, strongest == Cleared ? UaValue() : value, strongest });
    }
}

EnteredWork ValueUpdate::lostWork() const
{
    // Reads the variables themselves, as the entry of a cleared one holds only null. So this has
    // to be called before write().
    EnteredWork work;
    for (const Entry &entry : m_lstEntries) {
        if (entry.effect == Cleared)
            work.addValueOf(entry.variable);
    }
    return work;
}

void ValueUpdate::write(NodeEdit &edit) const
{
    ModifiedNamespaceList changed;
    write(changed);
    for (const quint16 index : changed.namespaces())
        edit.touch(index);
}

void ValueUpdate::write(ModifiedNamespaceList &changed) const
{
    for (const auto &[variable, value, effect] : m_lstEntries) {
        // The node may have been deleted since the entry was made; the QPointer is null then.
        if (!variable)
            continue;
        if (!isInEditableModel(variable)) {
            Trace::writeLine(
                u"The value of node %1 (%2) stays as its locked model has it, though its "
                "data type has changed."_s.arg(variable->browseName().name(),
                                               variable->nodeId().toString()),
                Trace::Error);
            continue;
        }
        if (effect == Cleared)
            clearValue(variable);
        else
            NodeMemory::translateValue(variable, value);
        Trace::writeLine(effect == LostBits,
                         u"The value of node %1 (%2) loses an option that was removed."_s.arg(
                             variable->browseName().name(), variable->nodeId().toString()),
                         Trace::Info);
        // Reached only for values that were written, so a locked model is not reported as changed.
        changed.addNamespace(variable->nodeId().namespaceIndex());
    }
}

ValueUpdate::Change carriedBelow(const UaNodeId &supertypeId, const UaNodeId &dataTypeId)
{
    const QList<UaNodeId> types = ZuVideNode::allSubTypesOf(dataTypeId, true);
    return [types, supertypeId](UaValue &value, const UaNodeId &id) {
        if (!types.contains(id))
            return ValueUpdate::None;
        // The rank comes from the value, not from the variable, since the value may be a field
        // inside a structure.
        const int rank = value.arrayType() == UaValue::Array ? 1 : -1;
        const UaValue carried = carriedValue(value, supertypeId, supertypeId, rank);
        // A value that survives the move unaltered counts as None, so it causes no write and does
        // not mark its model as changed.
        if (carried == value)
            return ValueUpdate::None;
        value = carried;
        return value.type() == UaValue::Null ? ValueUpdate::Cleared : ValueUpdate::Changed;
    };
}

ValueUpdate::Change clearedStructures(const std::set<UaNodeId> &dataTypes)
{
    const auto isOutdated = [dataTypes](const UaExtensionObject &object) {
        // The identifier is compared only for decoded objects; one in another encoding does not
        // count as outdated here.
        return object.encoding() == UaExtensionObject::Decoded
            && dataTypes.contains(object.identifier());
    };
    return [isOutdated](const UaValue &value, const UaNodeId & /*dataTypeId*/) {
        // A single outdated element is enough to clear a whole array.
        return value.type() == UaValue::ExtensionObject
                && std::ranges::any_of(value.listOfExtensionObjects(), isOutdated)
            ? ValueUpdate::Cleared
            : ValueUpdate::None;
    };
}

ValueUpdate::Change clearedWhereWaiting(const UaNodeId &dataTypeId)
{
    const QList<UaNodeId> types = ZuVideNode::allSubTypesOf(dataTypeId, true);
    // Widened to the types that hold one of these, because a waiting structure can contain the
    // data type deep inside and not just be of it.
    const std::set<UaNodeId> holders = TypeUsers::withHolders({ types.cbegin(), types.cend() });
    const auto isWaiting = [holders](const UaExtensionObject &object) {
        const UaDataType *type = waitingType(object);
        return type && holders.contains(type->nodeId());
    };
    return [isWaiting](const UaValue &value, const UaNodeId & /*dataTypeId*/) {
        return value.type() == UaValue::ExtensionObject
                && std::ranges::any_of(value.listOfExtensionObjects(), isWaiting)
            ? ValueUpdate::Cleared
            : ValueUpdate::None;
    };
}
