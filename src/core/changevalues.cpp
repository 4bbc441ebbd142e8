#include "changevalues.h"

#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "core/uaunion.h"
#include "core/uavalue.h"

namespace {

using Change = std::function<bool(UaValue &)>;

/// Structures hold each other this deep only in damaged files.
constexpr int maximumDepth = 100;

bool changeValue(UaValue &value, const Change &change, int depth);

bool changeFields(UaExtensionObject &object, const Change &change, int depth)
{
    bool changed = false;
    if (object.type() == UaExtensionObject::Union) {
        UaUnion selection = object.genericUnion();
        UaValue value = selection.value();
        changed = selection.field() && changeValue(value, change, depth);
        if (changed) {
            selection.setField(selection.field(), value);
            object.setUnion(selection);
        }
    } else if (object.type() == UaExtensionObject::GenericValue) {
        UaGenericValue structure = object.genericeValue();
        QList<UaValue> values = structure.values();
        for (UaValue &value : values)
            changed |= changeValue(value, change, depth);
        if (changed) {
            structure.setValues(values);
            object.setGenericValue(structure);
        }
    }
    return changed;
}

bool changeValue(UaValue &value, const Change &change, int depth)
{
    const bool changed = change(value);
    return changeOwnObjects(value,
                            [&change, depth](UaExtensionObject &object) {
                                return depth < maximumDepth
                                    && changeFields(object, change, depth + 1);
                            })
        || changed;
}

} // namespace

bool changeValues(UaValue &value, const std::function<bool(UaValue &)> &change)
{
    return changeValue(value, change, 0);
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
    if (changed && value.arrayType() == UaValue::Array)
        value.toListOfExtensionObjects(objects);
    else if (changed)
        value.toExtensionObject(objects.first());
    return changed;
}
