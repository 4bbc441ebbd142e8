#pragma once

#include "services/datatypes/enumcontent.h"
#include "services/datatypes/valueupdate.h"

class NodeEdit;
class UaDataType;
class ZuVideNode;

/// Enumerations and option sets say twice what their numbers mean: in their definition and in a
/// property. These functions read both as one list, and write both from one.
namespace Enumerations {

/// Those of EnumStrings, else of EnumValues, else of the definition.
[[nodiscard]] EnumContent values(const UaDataType *type);
/// The first name, else number, that two of the entries, which are values or bits, would get by the
/// edit. Empty when there is none; the type is null when it is new.
[[nodiscard]] QString repeatedEntry(const UaDataType *type, const QList<EnumEntry> &entries);
/// The property that these values would leave without use. It goes with all that it holds. Mostly
/// null.
[[nodiscard]] ZuVideNode *replacedProperty(const UaDataType *type, const QList<EnumEntry> &entries);
/// The type gets EnumStrings where these can say it all, else EnumValues, and loses the other.
void setValues(UaDataType *type, const QList<EnumEntry> &entries, NodeEdit &edit);

/// Those of the definition, else of OptionSetValues.
[[nodiscard]] EnumContent bits(const UaDataType *type);
/// The values of an enumeration, the bits of an option set; none for any other type.
[[nodiscard]] QList<EnumEntry> entries(const UaDataType *type);
/// A type without OptionSetValues does not get that property.
void setBits(UaDataType *type, const QList<EnumEntry> &entries, NodeEdit &edit);
/// Stored values follow the entries, or bits, that the type is about to get. The change is empty
/// when each keeps its number.
[[nodiscard]] QList<ValueUpdate::Change> followedEntries(const UaDataType *type,
                                                         const QList<EnumEntry> &entries);
/// The same for a type that was read from another file and had these entries before. One with a new
/// name counts as the renamed one that had its number.
[[nodiscard]] QList<ValueUpdate::Change> followedEntriesSince(const UaDataType *type,
                                                              const QList<EnumEntry> &former);
/// The former entries with the names that they have now, for the next time.
[[nodiscard]] QList<EnumEntry> withNewNames(QList<EnumEntry> former, const QList<EnumEntry> &now);
/// For an option set that was a number and will be a structure, or the other way round.
[[nodiscard]] ValueUpdate::Change bitsInOtherForm(const UaDataType *type);
/// An empty one.
void addOptionSetValuesProperty(UaDataType *type, NodeEdit &edit);

} // namespace Enumerations
