/*
 * Builds the changes that let stored values follow when entries of an enumeration or option set
 * are renumbered, removed, or kept in another form. The former and present entries are first
 * reduced to a map from old to new numbers; changesFor() wraps it in a function that ValueUpdate
 * applies to values of that data type. Enumeration values are looked up in the map as a whole,
 * while option sets go through BitMove bit by bit, whether they are held as integers or as
 * structures. The returned Effect tells whether a value stayed, changed, lost bits or was cleared.
 */
#include "core/arrayelements.h"
#include "core/changevalues.h"
#include "core/uaextensionobject.h"
#include "core/uaoptionset.h"
#include "nodes/uadatatype.h"
#include "services/datatypes/enumerations.h"
#include "services/values/valuefit.h"

#include <QMap>
#include <QtEndian>

#include <algorithm>

// How stored values follow the entries of their type.

namespace {

using Effect = ValueUpdate::Effect;
/// The new number of each former one; none for an entry that was removed.
using Numbers = QMap<qint64, std::optional<qint64>>;

Numbers newNumbers(const QList<EnumEntry> &before, const QList<EnumEntry> &now)
{
    Numbers numbers;
    // Each former entry counts as removed until the second loop finds it again. With A=0, B=1, C=2
    // before and now A=0, C=1, the map is 0 to 0, 1 to none, 2 to 1. A new entry without a stored
    // number adds nothing.
    for (const EnumEntry &entry : before) {
        if (!entry.name.isEmpty()) // a number between others may have no name
            numbers.insert(entry.value, {});
    }
    for (const EnumEntry &entry : now) {
        if (entry.storedValue)
            numbers.insert(*entry.storedValue, entry.value);
    }
    return numbers;
}

/// The named entries with the numbers that they had before.
QList<EnumEntry> withFormerNumbers(QList<EnumEntry> entries, QList<EnumEntry> former)
{
    for (QList<EnumEntry> *list : { &entries, &former })
        list->removeIf([](const EnumEntry &entry) { return entry.name.isEmpty(); });
    const auto pairBy = [&](auto keyOf) {
        // A former entry is erased once it is paired, so no two entries share one. An entry that
        // an earlier pass has paired is skipped.
        for (EnumEntry &entry : entries) {
            const auto found = std::ranges::find(former, keyOf(entry), keyOf);
            if (entry.storedValue || found == former.end())
                continue;
            entry.storedValue = found->value;
            former.erase(found);
        }
    };
    // The entries carry their present numbers as stored ones, which would hide every change.
    for (EnumEntry &entry : entries)
        entry.storedValue.reset();
    // From Red=0, Green=1 to Red=0, Lime=1, Red is found by name. Lime then takes the 1 that is
    // left and counts as Green renamed.
    pairBy([](const EnumEntry &entry) { return entry.name.text(); });
    pairBy([](const EnumEntry &entry) { return entry.value; });
    return entries;
}

/// Replaces each element of an integer type by what the function makes of it. The value is cleared
/// when that is a number for which the type has no room, or none.
template <typename Function>
Effect changeElements(UaValue &value, Function newNumber)
{
    const UaValue::ValueType type = value.type();
    const bool isArray = value.arrayType() == UaValue::Array;
    // A single value is treated as a list of one, so both forms share the steps below.
    const QList<UaValue> before = isArray ? ArrayElements::split(value, type) : QList{ value };
    QList<UaValue> numbers;
    for (const UaValue &element : before) {
        const std::optional<qint64> number = newNumber(element.getInt64());
        if (!number)
            return Effect::Cleared;
        numbers.append(UaValue(*number));
    }
    // Joining puts the numbers into the original type, and splitting reads them back. One that
    // comes back different did not fit, as 300 would not in a Byte, and the value is cleared
    // rather than stored wrongly.
    const UaValue array = ArrayElements::join(numbers, type);
    const QList<UaValue> now = ArrayElements::split(array, type);
    for (qsizetype i = 0; i < now.size(); ++i) {
        if (now.at(i).getInt64() != numbers.at(i).getInt64())
            return Effect::Cleared;
    }
    if (now == before)
        return Effect::None;
    value = isArray ? array : now.first();
    return Effect::Changed;
}

Effect followNumber(UaValue &value, const Numbers &numbers)
{
    return changeElements(value,
                          [&numbers](qint64 number) { return numbers.value(number, number); });
}

// --- Bits ---

/// The lowest bit of the first byte is bit 0, as option sets have it.
bool hasBit(const QByteArray &bits, qint64 bit)
{
    // Bit 10 is bit 2 of byte 1. The caller keeps the bit within the array.
    return (bits.at(bit / 8) >> (bit % 8) & 1) != 0;
}

void setBit(QByteArray &bits, qint64 bit)
{
    if (bit < 0) // as files from elsewhere may name one: no value has it
        return;
    // Grows just far enough: bit 17 belongs to byte 2, so an array of two bytes gets one more.
    if (bit / 8 >= bits.size())
        bits.append(bit / 8 + 1 - bits.size(), '\0');
    bits[bit / 8] = char(bits.at(bit / 8) | 1 << bit % 8);
}

// Moves set bits to their new numbers and remembers over all calls whether one was lost, so one
// object serves all elements of a value. It refers to the map, which must outlive it.
class BitMove
{
public:
    explicit BitMove(const Numbers &numbers)
        : m_mapNumbers(numbers)
    {}

    [[nodiscard]] QByteArray moved(const QByteArray &bits)
    {
        // The bits go into a fresh array, as a move in place would mix old and new ones when 0 and
        // 1 swap.
        QByteArray result(bits.size(), '\0');
        for (qint64 bit = 0; bit < bits.size() * 8; ++bit) {
            if (!hasBit(bits, bit))
                continue;
            // Tests whether there is a number, not whether it is zero, so a move to bit 0 counts
            // as well.
            if (const std::optional<qint64> now = m_mapNumbers.value(bit, bit))
                setBit(result, *now);
            else
                m_bLost = true;
        }
        return result;
    }
    [[nodiscard]] std::optional<qint64> moved(qint64 mask)
    {
        // The mask 5 has bits 0 and 2; when 2 becomes 3, the result is 9. Little endian puts bit 0
        // into the first byte, as hasBit() expects.
        QByteArray bits(sizeof(mask), '\0');
        qToLittleEndian(mask, bits.data());
        bits = moved(bits);
        // A bit moved to 64 or above has made the array longer than the number, so there is no
        // result and changeElements() clears the value.
        if (bits.size() > qsizetype(sizeof(mask)))
            return {};
        return qFromLittleEndian<qint64>(bits.constData());
    }
    /// Whether a bit that was set is gone.
    [[nodiscard]] bool hasLost() const { return m_bLost; }

private:
    const Numbers &m_mapNumbers;
    bool m_bLost = false;
};

// Entries 0 and 9 give two bytes, 1 and 2. The length follows the highest bit, and inOtherForm()
// uses it as the size of the structure's value.
QByteArray validBits(const QList<EnumEntry> &entries)
{
    QByteArray bits;
    for (const EnumEntry &entry : entries)
        setBit(bits, entry.value);
    return bits;
}

/// As files from elsewhere have option sets, under the encoding of their own type.
bool isBodyOf(const UaNodeId &dataTypeId, const UaExtensionObject &object)
{
    const UaDataType *type = waitingType(object);
    return object.type() == UaExtensionObject::XmlBody && type && type->nodeId() == dataTypeId;
}

Effect followBits(UaValue &value, const UaNodeId &dataTypeId, const Numbers &numbers,
                  const QByteArray &validBits)
{
    BitMove move(numbers);
    const bool isStructure = value.type() == UaValue::ExtensionObject;
    const auto changeObject = [&](UaExtensionObject &object) {
        // Objects of other types are left alone, even when they stand in the same array.
        if (object.type() != UaExtensionObject::OptionSet && !isBodyOf(dataTypeId, object))
            return false;
        UaOptionSet optionSet = object.optionSet();
        optionSet.setValue(move.moved(optionSet.value()));
        optionSet.setValidBits(validBits);
        object.setOptionSet(optionSet);
        return true;
    };
    const Effect effect = !isStructure
        ? changeElements(value, [&move](qint64 mask) { return move.moved(mask); })
        : changeOwnObjects(value, changeObject) ? Effect::Changed
                                                : Effect::None;
    // A cleared value stays reported as cleared; lost bits matter only where the rest of the value
    // was kept.
    return effect == Effect::Changed && move.hasLost() ? Effect::LostBits : effect;
}

/// Null when a bit that is set has no place in so many bytes.
std::optional<QByteArray> resized(const QByteArray &bits, qsizetype size)
{
    // Only zero bytes may be cut off. Of the bytes 5, 0 one byte keeps 5, but 5, 1 does not fit
    // into one. A shorter array is filled up with zeros.
    const QByteArray cut = bits.mid(size);
    if (cut.count('\0') != cut.size())
        return {};
    return bits.leftJustified(size, '\0', true);
}

/// Null where the other form cannot hold the bits.
UaValue inOtherForm(const UaValue &element, const QByteArray &validBits)
{
    constexpr qsizetype numberSize = sizeof(quint64);
    UaValue result;
    if (element.type() == UaValue::ExtensionObject) {
        const UaOptionSet optionSet = element.extensionObject().optionSet();
        const auto bits = resized(optionSet.value(), numberSize);
        if (bits && !optionSet.validBits().isEmpty()) // else it is something else
            result = UaValue(qFromLittleEndian<quint64>(bits->constData()));
        return result;
    }
    QByteArray number(numberSize, '\0');
    qToLittleEndian(element.getUInt64(), number.data());
    if (const auto bits = resized(number, validBits.size()))
        result.toExtensionObject(UaExtensionObject(UaOptionSet(*bits, validBits)));
    return result;
}

QList<ValueUpdate::Change> changesFor(const UaDataType *type, const Numbers &numbers,
                                      const QList<EnumEntry> &entries)
{
    const bool isEnum = type->isEnum();
    // A removed entry has no number and so never counts as staying.
    const auto stays = [&numbers](qint64 number) { return numbers.value(number) == number; };
    if (std::ranges::all_of(numbers.keys(), stays))
        return {};
    // All that the change needs is copied into it, so it works with the former numbers even when
    // the type has changed by the time it runs.
    return { [=, id = type->nodeId(), valid = validBits(isEnum ? QList<EnumEntry>() : entries)](
                 UaValue &value, const UaNodeId &dataTypeId) {
        if (dataTypeId != id)
            return Effect::None;
        return isEnum ? followNumber(value, numbers) : followBits(value, id, numbers, valid);
    } };
}

} // namespace

QList<ValueUpdate::Change> Enumerations::followedEntries(const UaDataType *type,
                                                         const QList<EnumEntry> &entries)
{
    return changesFor(type, newNumbers(Enumerations::entries(type), entries), entries);
}

QList<ValueUpdate::Change> Enumerations::followedEntriesSince(const UaDataType *type,
                                                              const QList<EnumEntry> &former)
{
    const QList<EnumEntry> now = withFormerNumbers(entries(type), former);
    // Without this case, a type that no longer has entries would count all former ones as removed,
    // and its values would be lost.
    return now.isEmpty() ? QList<ValueUpdate::Change>()
                         : changesFor(type, newNumbers(former, now), now);
}

QList<EnumEntry> Enumerations::withNewNames(QList<EnumEntry> former, const QList<EnumEntry> &now)
{
    for (const EnumEntry &entry : withFormerNumbers(now, former)) {
        // Finds the former entry by the number it had then. Only its name is replaced: the number
        // must stay the one that stored values use. A new entry has no stored number and matches
        // nothing.
        const auto found = std::ranges::find(former, entry.storedValue, &EnumEntry::value);
        if (found != former.end())
            found->name = entry.name;
    }
    return former;
}

ValueUpdate::Change Enumerations::bitsInOtherForm(const UaDataType *type)
{
    return [id = type->nodeId(),
            valid = validBits(bits(type).entries)](UaValue &value, const UaNodeId &dataTypeId) {
        if (dataTypeId != id)
            return Effect::None;
        const bool isArray = value.arrayType() == UaValue::Array;
        QList<UaValue> elements
            = isArray ? ArrayElements::split(value, value.type()) : QList{ value };
        for (UaValue &element : elements) {
            element = inOtherForm(element, valid);
            // One element that does not fit clears the whole value, so an array never ends up with
            // both forms.
            if (element.isNull())
                return Effect::Cleared;
        }
        const auto other
            = value.type() == UaValue::ExtensionObject ? UaValue::UInt64 : UaValue::ExtensionObject;
        value = isArray ? ArrayElements::join(elements, other) : elements.first();
        return Effect::Changed;
    };
}
