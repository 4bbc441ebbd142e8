/*
 * Compares two snapshots of the address space and reports nodes outside namespace 0 that vanished,
 * or changed their NodeId, value or description, without an accepted reason. faults() walks the
 * earlier snapshot, and faultOf() puts each node through the checks. These weigh what the step
 * touched, what the declarations had before and have now, and what the lines announced. A null
 * node pointer in the earlier snapshot means that the node is gone by now, while its recorded data
 * can still be read. Only references are kept, so all four arguments must outlive the object.
 */
#include "lostwork.h"

#include "core/samevalue.h"
#include "nodes/nodeclasses.h"
#include "touched.h"

using namespace Qt::StringLiterals;

namespace {

/// The same for a number in another numeric type, for a text with a locale, and for a list of one.
/// Empty for values that are no single texts or numbers.
QString readable(const UaValue &value)
{
    // Taken text by text to leave the locales out. Lists are joined by commas, so that a list with
    // only 5 reads "5", as the single number does.
    if (value.type() == UaValue::LocalizedText) {
        QStringList texts;
        for (const UaLocalizedText &text : value.listOfLocalizedTexts())
            texts.append(text.text());
        return texts.join(u',');
    }
    return value.arrayType() == UaValue::Array ? value.listOfString().join(u',')
                                               : value.getString();
}

/// What the program writes by itself for data types, and for the arguments of a method.
bool isMadeByProgram(const AddressSpace &space, const AddressSpace::Node &node)
{
    // Asks about direct parents only: one that is a data type itself, or whose type is the
    // dictionary type.
    const auto isOfDataTypes = [&space](AddressSpace::Key holder) {
        const UaNodeId type = space.at(space.at(holder).type).id;
        return space.at(holder).nodeClass == ZuVideNode::DataType
            || type == BaseNodeId::DataTypeDictionaryType;
    };
    return node.dataType == BaseNodeId::Argument
        || space.at(node.type).id == BaseNodeId::DataTypeEncodingType
        || space.at(node.type).id == BaseNodeId::DataTypeDictionaryType
        || std::ranges::any_of(node.parents, isOfDataTypes);
}

bool isPlaceholder(const AddressSpace::Node &node)
{
    return node.rule == BaseNodeId::OptionalPlaceholder
        || node.rule == BaseNodeId::MandatoryPlaceholder;
}

} // namespace

LostWork::LostWork(const AddressSpace &before, const AddressSpace &now, const Touched &touched,
                   const QStringList &lines)
    : m_before(before)
    , m_now(now)
    , m_touched(touched)
    , m_lstLines(lines)
{}

QStringList LostWork::faults() const
{
    QStringList faults;
    for (const auto &[key, old] : m_before.nodes().asKeyValueRange()) {
        if (old.id.namespaceIndex() == 0)
            continue;
        if (const QString fault = faultOf(key, old); !fault.isEmpty())
            faults.append("Lost: "_L1 + m_before.path(key) + fault);
    }
    // Sorted by text, so that the order of the report does not depend on that of the keys.
    faults.sort();
    return faults;
}

QString LostWork::faultOf(Key key, const Node &old) const
{
    if (!old.node && !mayBeGone(key, old))
        return u" is gone"_s;
    if (!old.node)
        return isValueGivenUp(key, old)
            ? QString()
            : " went without a question, with the value "_L1 + readable(old.value);
    // From here the node still exists. The first check that fails gives the text, so a node with a
    // new NodeId and a lost value is reported for its NodeId alone.
    const Node &now = m_now.at(key);
    if (!mayHaveId(key, old, now.id))
        return " has the NodeId "_L1 + now.id.toString();
    if (!mayHaveValue(key, old, now.value))
        return u" had the value \"%1\" and has \"%2\""_s.arg(readable(old.value),
                                                             readable(now.value));
    if (!mayHaveDescription(key, old, now.description))
        return u" had the description \"%1\" and has \"%2\""_s.arg(old.description.text(),
                                                                   now.description.text());
    return {};
}

bool LostWork::mayBeGone(Key key, const Node &old) const
{
    const auto isGone = [this](Key holder) { return !m_before.at(holder).node; };
    // A node may go along with any of its holders, as deleting one takes down what it held. The
    // holder is judged by its own entry.
    if (m_touched.selected() == key || m_touched.isRow(key, old) || isMadeByProgram(m_before, old)
        || std::ranges::any_of(old.holders, isGone)
        || (old.nodeClass == ZuVideNode::VariableType && m_touched.isField("addVariableType"))
        || m_touched.hasRun({ Command::RemoveUnreferencedNodes }))
        return true;
    // One such parent is enough, even if another still has a place for the node.
    return std::ranges::any_of(old.parents, [&](Key parent) {
        return m_touched.isRow(parent, m_before.at(parent)) || !hasPlace(key, old, parent);
    });
}

bool LostWork::isValueGivenUp(Key key, const Node &old) const
{
    // A value equal to that of a declaration before the step does not count as entered at this
    // node.
    const auto hasValue
        = [&](Key declaration) { return isSameValue(m_before.at(declaration).value, old.value); };
    if (readable(old.value).isEmpty() || isMadeByProgram(m_before, old)
        || std::ranges::any_of(m_before.declarations(key), hasValue)
        || isAnnounced("lose what was entered") || isAnnounced("values that no longer fit")
        || m_touched.hasRun({ Command::RemoveUnreferencedNodes }))
        return true;
    // Climbs through holders that are gone as well, up to one that the step touched. If A held B
    // and B held C, and deleting A took all three, the value of C is given up by way of A. Holders
    // that remain are not followed, and contains() keeps circles from running on forever.
    QList<Key> above{ key };
    for (qsizetype i = 0; i < above.size(); ++i) {
        if (m_touched.isNode(above.at(i)))
            return true;
        for (Key holder : m_before.at(above.at(i)).holders) {
            if (!m_before.at(holder).node && !above.contains(holder))
                above.append(holder);
        }
    }
    return false;
}

bool LostWork::hasPlace(Key key, const Node &old, Key parent) const
{
    const QList<Key> declarations = m_before.declarations(key);
    // Without a declaration of its own, the node can only have lost its place together with a
    // placeholder.
    if (declarations.isEmpty())
        return !lostPlaceholder(old, parent);
    // Below a type an override needs no declaration to stay. It loses its place only when a part
    // of the same name now has another node class, as when a variable became a method.
    if (m_before.at(parent).nodeClass & NodeClasses::Types) // an override
        return std::ranges::none_of(m_now.declaredParts(parent), [&](Key part) {
            return m_now.at(part).name == old.name && m_now.at(part).nodeClass != old.nodeClass;
        });
    // Below an instance a present declaration must back the node: either one it had before, even
    // if renamed, or another of the same name. Both must have its node class.
    return std::ranges::any_of(m_now.declaredParts(parent), [&](Key part) {
        const Node &declaration = m_now.at(part);
        const bool isSame = declarations.contains(part) && m_before.at(part).node;
        return declaration.nodeClass == old.nodeClass && (isSame || declaration.name == old.name);
    });
}

/// Whether it may have been made for a placeholder that its parent had until now, or for a part of
/// one.
bool LostWork::lostPlaceholder(const Node &old, Key parent) const
{
    const QList<Key> declared = m_now.declaredParts(parent);
    // A placeholder is gone when its node was deleted, or when the parent no longer gets it from
    // its declarations, for example after a change of type.
    const auto isGone = [&](Key part) {
        const Node &declaration = m_before.at(part);
        return isPlaceholder(declaration) && declaration.nodeClass == old.nodeClass
            && !(declaration.node && declared.contains(part));
    };
    // Other parents than before show that the part no longer stands where the node was modelled on
    // it.
    const auto hasLeft = [&](Key part) {
        const Node &declaration = m_before.at(part);
        return declaration.name == old.name && declaration.nodeClass == old.nodeClass
            && declaration.parents != m_now.at(part).parents;
    };
    return std::ranges::any_of(m_before.declaredParts(parent), isGone)
        || std::ranges::any_of(partsOfPlaceholders(parent), hasLeft);
}

// Works upwards: the places for the holder are those declared for its parents, and those that the
// recursion finds for these. Say Pump1 was made for a placeholder that has the part Motor, which
// has the part Speed. For Pump1 this gives Motor; for the Motor in Pump1 the recursion yields the
// declared Motor, whose name fits, and so Speed.
QList<AddressSpace::Key> LostWork::partsOfPlaceholders(Key holder) const
{
    const Node &node = m_before.at(holder);
    QList<Key> parts;
    for (Key parent : node.parents) {
        for (Key place : m_before.declaredParts(parent) + partsOfPlaceholders(parent)) {
            const Node &declaration = m_before.at(place);
            if (declaration.nodeClass == node.nodeClass
                && (isPlaceholder(declaration) || declaration.name == node.name))
                parts += declaration.parts;
        }
    }
    return parts;
}

bool LostWork::mayHaveValue(Key key, const Node &old, const UaValue &value) const
{
    if (old.value.isNull() || isSameValue(old.value, value))
        return true;
    // A step on a data type may rewrite the values that use it, so then any value passes that is
    // not null.
    const bool isRecoded = m_before.at(m_touched.selected()).nodeClass == ZuVideNode::DataType;
    // The comparison by text needs a value: Int16 5 may become Int32 5, but a value that vanished
    // needs one of the later reasons. The searched text lacks its first letter so that it matches
    // "Value" and "value".
    return (!value.isNull()
            && (isRecoded || readable(old.value).isEmpty()
                || readable(old.value) == readable(value)))
        || (m_touched.selected() == key && m_touched.isField("value")) || m_touched.isRow(key, old)
        || isMadeByProgram(m_before, old) || isAnnounced("alue of node", old.id)
        || isAnnounced("alue of node", m_now.at(key).id) // it may have moved
        || isAnnounced("values that no longer fit")
        || m_touched.hasRun({ Command::PublishModel }) // it writes the metadata
        || followsDeclaration(key, old, value);
}

/// As one that has had the declaration's value until now.
bool LostWork::followsDeclaration(Key key, const Node &old, const UaValue &value) const
{
    const auto had
        = [&](Key declaration) { return isSameValue(m_before.at(declaration).value, old.value); };
    // Compared as text, unlike the old values, since the node may have the declaration's value in
    // another type. If a declaration goes from 5 to 7, a node that had 5 may have 7, but one that
    // had 6 may not.
    const auto has
        = [&](Key declaration) { return readable(m_now.at(declaration).value) == readable(value); };
    const Key selected = m_touched.selected(); // a placeholder's parts have other names above them
    return (std::ranges::any_of(m_before.declarations(key), had)
            && std::ranges::any_of(m_now.declarations(key), has))
        || (had(selected) && has(selected));
}

bool LostWork::mayHaveDescription(Key key, const Node &old, const UaLocalizedText &text) const
{
    if (old.description.text().isEmpty() || old.description == text)
        return true;
    const auto had
        = [&](Key declaration) { return m_before.at(declaration).description == old.description; };
    // Weaker than the rule for values: it is enough that the old description was a declaration's.
    // What replaced it is not compared.
    return (m_touched.selected() == key && m_touched.isField("description"))
        || m_touched.isRow(key, old) || isAnnounced("Replace them by those of the declarations")
        || std::ranges::any_of(m_before.declarations(key), had);
}

bool LostWork::mayHaveId(Key key, const Node &old, const UaNodeId &id) const
{
    // Only a change within one namespace is suspect. From ns=2;i=5 to ns=2;i=6 is reported, to any
    // id in ns=3 is not, because an index only tells the place in the namespace table.
    return old.id == id || old.id.namespaceIndex() != id.namespaceIndex()
        || m_touched.selected() == key
        || m_touched.hasRun({ Command::CompressNodeIds, Command::RecalculateNodeIds });
}

bool LostWork::isAnnounced(const char *text, const UaNodeId &id) const
{
    // Each line contains the empty suffix, so without a NodeId the text alone decides. The
    // brackets keep an id from being found in a longer one that begins alike.
    const QString suffix = id.isNull() ? QString() : u'(' + id.toString() + u')';
    return std::ranges::any_of(m_lstLines, [&](const QString &line) {
        return line.contains(QLatin1StringView(text)) && line.contains(suffix);
    });
}
