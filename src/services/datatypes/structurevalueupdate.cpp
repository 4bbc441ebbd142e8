/*
 * Decides for each variable that holds a structure whether its value survives a change of the
 * fields, and carries that out. The constructor does the whole inquiry while the type still has
 * its former fields, and stores for each variable a copy of the value, already adapted, or nothing
 * if it is lost. lostWork() reports the losses from that list, and write() clears the values and
 * puts the kept ones back. Both rely on the constructor's result, so neither the type nor the
 * values may change in between.
 */
#include "structurevalueupdate.h"

#include "core/changevalues.h"
#include "core/dafield.h"
#include "core/structurelevel.h"
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "modelfiles/binaryencoder.h"
#include "nodes/uadatatype.h"
#include "services/datatypes/structures.h"
#include "services/edits/enteredwork.h"
#include "services/edits/nodeedit.h"
#include "services/edits/typeusers.h"
#include "services/values/valuefit.h"

#include <QDataStream>
#include <QIODevice>

#include <algorithm>

namespace {

// An optional or array field has a default whatever its data type is; for other fields the data
// type has to be complete.
bool hasKnownDefault(const FieldEntry &field)
{
    return field.isOptional || field.isArray()
        || StructureLevel::isWhole(UaDataType::findDataType(field.dataTypeId));
}

bool hasOptional(const QList<FieldEntry> &fields)
{
    return std::ranges::any_of(fields, &FieldEntry::isOptional);
}

void writeDefault(const FieldEntry &entry, BinaryEncoder &encoder)
{
    DaField field(entry.name);
    field.setDataTypeId(entry.dataTypeId);
    field.setValueRank(entry.valueRank);
    UaGenericValue().encodeField(
        &field, UaGenericValue::defaultValue(entry.dataTypeId, entry.valueRank), &encoder);
}

} // namespace

StructureValueUpdate::StructureValueUpdate(const UaDataType *type, const ZuVideNode *supertype,
                                           const QList<FieldEntry> &newFields, bool asUnion)
    : m_pType(type)
    , m_bSameLayout(Structures::keepsValues(type, supertype, newFields, asUnion))
    , m_bRenames(Structures::renamesFields(type, newFields))
{
    // The list of entries stays empty then, so lostWork() finds nothing and write() does nothing.
    if (m_bSameLayout && !m_bRenames)
        return;
    const qsizetype formerCount = Structures::fields(type).size();
    const QList<FieldEntry> added = newFields.mid(formerCount);
    // Asks whether the former fields alone would keep the values; if so, the change consists of
    // fields added at the end. Otherwise m_added stays unset and keepsBody() gives up bodies whose
    // layout changes.
    if (Structures::keepsValues(type, supertype, newFields.mid(0, formerCount), asUnion)
        && std::ranges::all_of(added, hasKnownDefault))
        m_added = added;
    const QList<UaNodeId> types = ZuVideNode::allSubTypesOf(type->nodeId(), true);
    m_setHolders = TypeUsers::withHolders({ types.cbegin(), types.cend() });
    for (ZuVideNode *variable : Structures::holders(type))
        m_lstEntries.append({ variable, kept(variable->value()) });
}

EnteredWork StructureValueUpdate::lostWork() const
{
    EnteredWork work;
    for (const Entry &entry : m_lstEntries) {
        if (!entry.kept)
            work.addValueOf(entry.variable);
    }
    return work;
}

void StructureValueUpdate::write(NodeEdit &edit) const
{
    const auto isCleared = [](const Entry &entry) { return !entry.kept; };
    if (!m_bSameLayout || std::ranges::any_of(m_lstEntries, isCleared)) {
        // Clearing concerns the type as a whole, not single variables, so the kept values are
        // taken out first and set again below.
        for (const auto &[variable, kept] : m_lstEntries) {
            if (kept)
                variable->setValue({}); // put aside
        }
        Structures::clearValues(m_pType);
    }
    // Also runs when nothing was cleared, so that the kept values are reported as touched.
    for (const auto &[variable, kept] : m_lstEntries) {
        if (kept) {
            variable->setValue(*kept);
            edit.touchEditable({ variable });
        }
    }
}

std::optional<UaValue> StructureValueUpdate::kept(UaValue value) const
{
    bool isKept = true;
    // Works on a copy, so the variable keeps its old value until write(). A single object that
    // can't be kept costs the whole value, for instance one element of an array. Objects that wait
    // for no type survive only an unchanged layout.
    changeExtensionObjects(value, [&](UaExtensionObject &object) {
        const UaDataType *type = waitingType(object);
        isKept &= type ? keepsBody(object, type) : m_bSameLayout;
        return type != nullptr;
    });
    return isKept ? std::optional(value) : std::nullopt;
}

bool StructureValueUpdate::keepsBody(UaExtensionObject &object, const UaDataType *type) const
{
    const bool isXml = object.encoding() == UaExtensionObject::XmlEncoding;
    if (isXml && m_bRenames && m_setHolders.contains(type->nodeId())) // it has fields by name
        return false;
    if (m_bSameLayout)
        return true;
    // In others they would not stand at the end, and what waits for nothing gets a new value.
    if (!m_added || type != m_pType || StructureLevel::isWhole(type))
        return false;
    // XML names its fields, an empty body has nothing to extend, and a union holds one
    // alternative. Just the binary body of a structure needs the new fields appended.
    return isXml || object.binary().isEmpty() || Structures::isUnion(m_pType)
        || addDefaults(object);
}

/// False when nobody can tell whether the body has a mask for optional fields.
bool StructureValueUpdate::addDefaults(UaExtensionObject &object) const
{
    // The first optional field brings a mask, which has to stand before the fields that are
    // already encoded.
    const bool needsMask = hasOptional(*m_added) && !hasOptional(Structures::fields(m_pType));
    if (needsMask && hasOptional(Structures::withInherited(m_pType->superType(), {})))
        return false;
    QByteArray defaults;
    QDataStream stream(&defaults, QIODevice::WriteOnly);
    BinaryEncoder encoder(&stream, object.binaryNamespaces());
    // Optional fields get no bytes, since their bits in the mask stay 0.
    for (const FieldEntry &field : *m_added) {
        if (!field.isOptional)
            writeDefault(field, encoder);
    }
    // Example: a structure without optional fields and with a body of 8 bytes gets an optional
    // field and an Int32. The body becomes 4 zero bytes of mask, the 8 old ones and 4 for the
    // default, 16 in all.
    const QByteArray mask(needsMask ? sizeof(quint32) : 0, '\0');
    object.setBinary(mask + object.binary() + defaults);
    // The encoder started from the object's own mapping; what it holds after the defaults were
    // written belongs to the new body.
    object.setBinaryNamespaces(encoder.namespaceMapping());
    return true;
}
