/*
 * Reads the entries of enumerations and option sets from their definition and their property into
 * one list of EnumEntry, and writes such a list back to both. Reading stamps each entry with its
 * present number as storedValue, so that an edited list still tells which number stored values
 * use. For enumerations the property leads and the definition fills in symbolic names and missing
 * descriptions; for option sets the definition leads and the property lends locales. Writing goes
 * through setDefinition() and setList(), and haveDescriptionsOrGaps() alone decides which of the
 * two enumeration properties is used.
 */
#include "enumerations.h"

#include "core/daenumeration.h"
#include "core/symbolicnamevalidator.h"
#include "core/uaenumvaluetype.h"
#include "nodes/formernodeids.h"
#include "nodes/uadatatype.h"
#include "services/datatypes/datatypeedit.h"
#include "services/datatypes/repeatedname.h"

#include <QHash>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr auto EnumStrings = "EnumStrings"_L1;
constexpr auto EnumValues = "EnumValues"_L1;
constexpr auto OptionSetValues = "OptionSetValues"_L1;

ZuVideNode *property(const UaDataType *type, QLatin1StringView name)
{
    return type->getProperty(UaQualifiedName(name, 0));
}

// --- Reading ---

QList<EnumEntry> definedEntries(const UaDataType *type)
{
    // Without a definition, or with one of another class, the cast gives null and the loop below
    // ends at once with an empty list.
    const auto *definition = dynamic_cast<const DaEnumeration *>(type->definition());
    QList<EnumEntry> entries;
    for (int i = 0; definition && i < definition->numChildren(); ++i) {
        const DaEnumValue *value = definition->child(i);
        entries.append({ { value->name(), QString() }, value->value(), value->description() });
        entries.last().setSymbolicName(value->symbolicName());
    }
    return entries;
}

/// The number of each text is its position.
QList<EnumEntry> listedTexts(const ZuVideNode *property)
{
    const UaValue value = property ? property->value() : UaValue();
    QList<EnumEntry> entries;
    if (value.type() == UaValue::LocalizedText) {
        for (const UaLocalizedText &text : value.listOfLocalizedTexts())
            entries.append({ text, entries.size() });
    }
    return entries;
}

// The property must not be null here, unlike in listedTexts().
QList<EnumEntry> listedValues(const ZuVideNode *property)
{
    QList<EnumEntry> entries;
    if (property->value().type() == UaValue::ExtensionObject) {
        for (const UaEnumValueType &value : property->value().listOfEnumValues())
            entries.append({ value.displayName(), value.value(), value.description() });
    }
    return entries;
}

/// Completes each entry from the defined one with the same key. Both lists keep what found no pair.
template <typename KeyOf>
void pairBy(KeyOf keyOf, QList<EnumEntry *> &entries, QList<EnumEntry> &defined)
{
    // Entries with the same key queue up in their order, and each defined one takes the first that
    // waits. Two entries of one name are thus paired with two different sources.
    QHash<decltype(keyOf(EnumEntry())), QList<EnumEntry *>> waiting;
    for (EnumEntry *entry : std::as_const(entries))
        waiting[keyOf(*entry)].append(entry);

    QList<EnumEntry> unpaired;
    for (const EnumEntry &source : std::as_const(defined)) {
        QList<EnumEntry *> &candidates = waiting[keyOf(source)];
        if (candidates.isEmpty()) {
            unpaired.append(source);
            continue;
        }
        EnumEntry *entry = candidates.takeFirst();
        entry->setSymbolicName(source.symbolicName());
        if (entry->description.text().isEmpty() && !source.description.text().isEmpty())
            entry->description = source.description;
    }
    defined = unpaired;
    // What is left comes out in the order of the hash, not in that of the list, so a later pass
    // must not rely on positions.
    entries.clear();
    for (const QList<EnumEntry *> &left : std::as_const(waiting))
        entries.append(left);
}

/// Only the definition has symbolic names, and it may list the values in another order.
void completeFromDefinition(QList<EnumEntry> &entries, QList<EnumEntry> defined)
{
    QList<EnumEntry *> open;
    for (EnumEntry &entry : entries)
        open.append(&entry);
    // Names go first, since a number may differ between the two lists. Only what found no namesake
    // is then paired by number: with A=0, B=1 listed and A=0, C=1 defined, B gets the symbolic
    // name of C.
    pairBy([](const EnumEntry &entry) { return entry.name.text(); }, open, defined);
    pairBy([](const EnumEntry &entry) { return entry.value; }, open, defined);
}

EnumContent withStoredValues(EnumContent content)
{
    for (EnumEntry &entry : content.entries)
        entry.storedValue = entry.value;
    return content;
}

// True for 0, 1, 2 but not for 0, 2 or 1, 0, as the order counts too. An empty list passes.
bool isAscending(const QList<EnumEntry> &entries)
{
    qint64 position = 0;
    return std::ranges::all_of(entries,
                               [&](const EnumEntry &entry) { return entry.value == position++; });
}

// True for 1, 2, 4 in this order, and for an empty list.
bool isMask(const QList<EnumEntry> &entries)
{
    qsizetype position = 0;
    return std::ranges::all_of(entries, [&](const EnumEntry &entry) {
        return entry.value == EnumContent::maskValue(position++);
    });
}

// --- Writing ---

void setDefinition(UaDataType *type, const QList<EnumEntry> &entries)
{
    // The values of variables refer to the definition, so it stays the same object.
    auto *definition = dynamic_cast<DaEnumeration *>(type->definition());
    // A definition of another class cannot take enumeration values, so it is deleted and replaced.
    // A new one has no names yet and gets those of the type.
    if (!definition) {
        delete type->definition();
        definition = new DaEnumeration;
        type->setDefinition(definition);
        DataTypeEdit::nameDefinition(type);
    }
    definition->clearValues();
    QStringList names;
    for (const EnumEntry &entry : entries)
        names.append(entry.symbolicName());
    // All names are made distinct together, compared in the form in which they are stored, before
    // the first value is created. The result keeps the order of the entries, so index i fits both
    // lists.
    names = SymbolicNameValidator::distinctNames(names, &SymbolicNameValidator::toStoredName);
    for (qsizetype i = 0; i < entries.size(); ++i) {
        const EnumEntry &entry = entries.at(i);
        auto *value = new DaEnumValue(entry.name.text());
        value->setSymbolicName(names.at(i));
        value->setValue(int(entry.value));
        value->setDescription(entry.description);
        definition->addEnumValue(value);
    }
}

ZuVideNode *addProperty(UaDataType *type, QLatin1StringView name, BaseNodeId dataType,
                        NodeEdit &edit)
{
    const UaNodeId nodeId = FormerNodeIds::findOrNext(
        type->nodeId(), type->nodeId().namespaceIndex(), ZuVideNode::Variable, name);
    ZuVideNode *node = edit.addProperty(type, nodeId, UaQualifiedName(name, 0), dataType);
    edit.setModellingRule(node, BaseNodeId::Mandatory);
    return node;
}

template <typename Element>
void setList(ZuVideNode *property, const QList<Element> &list, NodeEdit &edit)
{
    property->setValue(UaValue(list));
    // The dimensions have to follow the length of the list: three elements give { 3 }.
    property->setArrayDimensions({ quint32(list.size()) });
    edit.touch(property);
}

QList<UaEnumValueType> enumValueList(const QList<EnumEntry> &entries)
{
    QList<UaEnumValueType> values;
    for (const EnumEntry &entry : entries)
        values.append({ entry.value, entry.name, entry.description });
    return values;
}

/// Text i names number i; numbers that are not used get an empty one.
QList<UaLocalizedText> textList(const QList<EnumEntry> &entries, qint64 highest)
{
    QList<UaLocalizedText> texts;
    for (const EnumEntry &entry : entries) {
        // A number below 0 has no position in a list, and one above the limit would lengthen the
        // list up to itself.
        if (entry.value < 0 || entry.value > highest)
            continue;
        // Entries may come in any order. With 3 before 1, the list first grows to four texts, and
        // 1 then fills its place.
        while (texts.size() <= entry.value)
            texts.append(UaLocalizedText());
        texts[entry.value] = entry.name;
    }
    return texts;
}

// Says whether plain texts fall short: a list of texts has room neither for descriptions nor for
// numbers that differ from the positions.
bool haveDescriptionsOrGaps(const QList<EnumEntry> &entries)
{
    return !isAscending(entries) || std::ranges::any_of(entries, [](const EnumEntry &entry) {
        return !entry.description.text().isEmpty();
    });
}

QStringList namesOf(const QList<EnumEntry> &entries)
{
    QStringList names;
    for (const EnumEntry &entry : entries)
        names.append(entry.name.text());
    return names;
}

QStringList numbersOf(const QList<EnumEntry> &entries)
{
    QStringList numbers;
    for (const EnumEntry &entry : entries)
        numbers.append(QString::number(entry.value));
    return numbers;
}

} // namespace

// Names are checked before numbers, each against what the type has at present. For a null type the
// former lists are empty.
QString Enumerations::repeatedEntry(const UaDataType *type, const QList<EnumEntry> &entries)
{
    QList<EnumEntry> before;
    if (type)
        before = (type->isEnum() ? values(type) : bits(type)).entries;
    const QString name = repeatedName(namesOf(entries), namesOf(before));
    return name.isEmpty() ? repeatedName(numbersOf(entries), numbersOf(before)) : name;
}

EnumContent Enumerations::values(const UaDataType *type)
{
    EnumContent content;
    // EnumStrings wins if both properties exist. Its numbers are positions, so the numbering stays
    // Ascending.
    if (const ZuVideNode *strings = property(type, EnumStrings)) {
        content.entries = listedTexts(strings);
    } else if (const ZuVideNode *values = property(type, EnumValues)) {
        content.entries = listedValues(values);
        content.numbering = isMask(content.entries) ? EnumContent::Mask : EnumContent::Gaps;
    }

    const QList<EnumEntry> defined = definedEntries(type);
    // Nothing is listed, so the definition is the only source and its numbers are taken as they
    // are.
    if (content.entries.isEmpty() && !defined.isEmpty())
        return withStoredValues({ defined, EnumContent::Gaps });
    completeFromDefinition(content.entries, defined);
    return withStoredValues(content);
}

// Names the opposite of what setValues() writes. For 0, 1, 2 without descriptions that is
// EnumValues, since EnumStrings can say it all.
ZuVideNode *Enumerations::replacedProperty(const UaDataType *type, const QList<EnumEntry> &entries)
{
    return property(type, haveDescriptionsOrGaps(entries) ? EnumStrings : EnumValues);
}

void Enumerations::setValues(UaDataType *type, const QList<EnumEntry> &entries, NodeEdit &edit)
{
    const auto provide = [&](QLatin1StringView name, BaseNodeId dataType) {
        ZuVideNode *node = property(type, name);
        return node ? node : addProperty(type, name, dataType, edit);
    };
    if (haveDescriptionsOrGaps(entries))
        setList(provide(EnumValues, BaseNodeId::EnumValueType), enumValueList(entries), edit);
    else
        setList(provide(EnumStrings, BaseNodeId::LocalizedText), textList(entries, entries.size()),
                edit);
    if (ZuVideNode *other = replacedProperty(type, entries))
        edit.deleteBaseNode(other);
    setDefinition(type, entries);
    edit.touch(type);
}

EnumContent Enumerations::bits(const UaDataType *type)
{
    QList<EnumEntry> listed = listedTexts(property(type, OptionSetValues));
    QList<EnumEntry> entries = definedEntries(type);
    // The definition gives names without a locale, so it is taken from the text at the position of
    // the bit. A bit beyond the list gets that of a default entry.
    for (EnumEntry &entry : entries)
        entry.name.setLocale(listed.value(entry.value).name.locale());
    if (entries.isEmpty()) {
        // Empty texts stand for unused bits. They may go only now, because the lookup above needs
        // each text at its position.
        listed.removeIf([](const EnumEntry &entry) { return entry.name.text().isEmpty(); });
        entries = listed;
    }
    return withStoredValues(
        { entries, isAscending(entries) ? EnumContent::Ascending : EnumContent::FixedBits });
}

QList<EnumEntry> Enumerations::entries(const UaDataType *type)
{
    if (type->isEnum())
        return values(type).entries;
    return type->isBitfield() ? bits(type).entries : QList<EnumEntry>();
}

void Enumerations::setBits(UaDataType *type, const QList<EnumEntry> &entries, NodeEdit &edit)
{
    // Limits the property to 65536 texts, as textList() fills every gap below the highest bit.
    // Bits above it are still written to the definition.
    constexpr qint64 highestListedBit = 65535;

    setDefinition(type, entries);
    if (ZuVideNode *names = property(type, OptionSetValues))
        setList(names, textList(entries, highestListedBit), edit);
    edit.touch(type);
}

// The property starts without a list; setBits() fills it once it exists.
void Enumerations::addOptionSetValuesProperty(UaDataType *type, NodeEdit &edit)
{
    addProperty(type, OptionSetValues, BaseNodeId::LocalizedText, edit);
}
