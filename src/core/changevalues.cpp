/*
 * Offers a value, and the values nested in its extension objects, to a callback and stores what
 * changed. changeValue() and changeFields() call each other: one handles a value and its own
 * objects, the other the fields of one object. Changes are made on local variables and written
 * back level by level, only where something changed, so a lost true would lose the change itself.
 */
#include "changevalues.h"

#include "core/dafield.h"
#include "core/structurelevel.h"
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "core/uaunion.h"
#include "core/uavalue.h"

namespace {

struct Change
{
    std::function<bool(UaValue &, const UaNodeId &)> function;
    bool needsTypes = false; ///< looking for them takes time, and all types to be there
};

bool changeValue(UaValue &value, const UaNodeId &dataTypeId, const Change &change, int depth);

bool changeFields(UaExtensionObject &object, const Change &change, int depth)
{
    bool changed = false;
    if (object.type() == UaExtensionObject::Union) {
        UaUnion selection = object.genericUnion();
        UaValue value = selection.value();
        // A union with no field selected has no data type to pass on, and is left alone.
        changed = selection.field()
            && changeValue(value, selection.field()->dataTypeId(), change, depth);
        if (changed) {
            selection.setField(selection.field(), value);
            object.setUnion(selection);
        }
    } else if (object.type() == UaExtensionObject::GenericValue) {
        UaGenericValue structure = object.genericeValue();
        QList<UaValue> values = structure.values();
        // Without types the list stays empty, and value(i) below then yields a null pointer for
        // each index, so the callback gets a default node id.
        const QList<const DaField *> fields = change.needsTypes
            ? StructureLevel::fieldsOf(structure.dataType())
            : QList<const DaField *>();
        for (qsizetype i = 0; i < values.size(); ++i) {
            const DaField *field = fields.value(i);
            // With |= the call runs for each field; a short-circuiting || would skip those after
            // the first change.
            changed
                |= changeValue(values[i], field ? field->dataTypeId() : UaNodeId(), change, depth);
        }
        if (changed) {
            structure.setValues(values);
            object.setGenericValue(structure);
        }
    }
    return changed;
}

bool changeValue(UaValue &value, const UaNodeId &dataTypeId, const Change &change, int depth)
{
    constexpr int maximumDepth = 100; // structures hold each other this deep only in damaged files
    // The callback runs first, so the walk continues into what it left behind. Its result is kept
    // aside because the nested objects must be visited even when it is true.
    const bool changed = change.function(value, dataTypeId);
    return changeOwnObjects(value,
                            [&change, depth](UaExtensionObject &object) {
                                // The outermost value has depth 0. Values at depth 100 still get
                                // the callback, but the fields of their objects are not entered.
                                return depth < maximumDepth
                                    && changeFields(object, change, depth + 1);
                            })
        || changed;
}

} // namespace

bool changeValues(UaValue &value, const std::function<bool(UaValue &)> &change)
{
    return changeValue(value, {},
                       { [&change](UaValue &part, const UaNodeId &) { return change(part); } }, 0);
}

bool changeTypedValues(UaValue &value, const UaNodeId &dataTypeId,
                       const std::function<bool(UaValue &, const UaNodeId &)> &change)
{
    return changeValue(value, dataTypeId, { change, true }, 0);
}

bool changeExtensionObjects(UaValue &value, const std::function<bool(UaExtensionObject &)> &change)
{
    return changeValues(value, [&change](UaValue &part) { return changeOwnObjects(part, change); });
}

bool changeOwnObjects(UaValue &value, const std::function<bool(UaExtensionObject &)> &change)
{
    if (value.type() != UaValue::ExtensionObject)
        return false;
    QList<UaExtensionObject> objects = value.listOfExtensionObjects();
    bool changed = false;
    for (UaExtensionObject &object : objects)
        changed |= change(object);
    // An empty list leaves changed false, so first() is reached only when there is an object.
    if (changed && value.arrayType() == UaValue::Array)
        value.toListOfExtensionObjects(objects);
    else if (changed)
        value.toExtensionObject(objects.first());
    return changed;
}
