/*
 * Turns what the nodes of a model have from their declarations into a compact text, and hands such
 * a text out again to NodeMemory and to the origins of the references. add() appends one entry for
 * each node concerned; handOut() reads them back and cuts the stored text down to that of a record
 * without entries. Both sides carry the last number and the last mask along, so entries must be
 * read completely and in the order in which they were written.
 */
#include "inheritedrecord.h"

#include "nodes/awaitedreferences.h"
#include "nodes/leaders.h"
#include "nodes/nodesofmodel.h"
#include "nodes/supertypes.h"
#include "services/instances/additionalreferences.h"
#include "services/instances/attributefollowing.h"
#include "services/instances/instantiator.h"
#include "services/instances/nodememory.h"
#include "services/models/modelinformation.h"
#include "services/models/modifiednamespaces.h"

#include <QCryptographicHash>
#include <QUrl>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

/// Mostly one number follows the other: an empty text is the next one.
QString textOf(UaNodeId id, quint32 &lastNumber)
{
    if (id.identifierType() == UaNodeId::Numeric) {
        // After 5001, the number 5010 gives 9 and 5002 gives an empty text. A smaller number wraps
        // around: 5000 after 5010 gives 4294967286, and adding that in fromText() wraps back to
        // 5000.
        const quint32 step = id.numeric() - std::exchange(lastNumber, id.numeric());
        return step == 1 ? QString() : QString::number(step);
    }
    // The reader puts in the index of its model, which may be another by then. Encoding turns the
    // equals sign of the id into %3D, so there is a percent sign to tell it from a number, and
    // spaces and colons cannot be taken for separators.
    id.setNamespaceIndex(0);
    return QString::fromLatin1(QUrl::toPercentEncoding(id.toXmlString()));
}

UaNodeId fromText(QStringView text, quint16 namespaceIndex, quint32 &lastNumber)
{
    // Such an id leaves lastNumber alone, just as textOf() does. The next number counts from the
    // last numeric id.
    if (text.contains(u'%')) {
        UaNodeId id = UaNodeId::fromXmlString(QUrl::fromPercentEncoding(text.toLatin1()));
        id.setNamespaceIndex(namespaceIndex);
        return id;
    }
    lastNumber += text.isEmpty() ? 1 : text.toUInt();
    return { lastNumber, namespaceIndex };
}

/// Begins the name of a reference that the user took away.
constexpr QChar s_removed = u'-';
/// Begins the name of one that somebody drew to a part of an instance in a lower model.
constexpr QChar s_drawn = u'+';
/// Begins the mask of what the node has from a declaration that moved elsewhere, which comes last.
constexpr QChar s_left = u'=';

AttributeMask leftIn(const ZuVideNode *node)
{
    return NodeMemory::exists(node)
        ? NodeMemory::attributesOf(node, FollowedAttributes::of(node)).left
        : AttributeMask();
}

/// Tells the references of a node apart, whatever indexes the namespaces have.
QString nameOf(const UaNodeId &target, const UaNodeId &referenceType)
{
    QByteArray name;
    for (const UaNodeId &id : { referenceType, target }) {
        name += UaNodeId::namespaceUri(id.namespaceIndex()).toUtf8() + ' '
            + id.identifierString().toUtf8() + ' ';
    }
    // Gives eight hexadecimal digits, which only have to differ among the references of one node.
    // None of them can be mistaken for one of the signs that begin a name.
    constexpr qsizetype length = 4;
    return QString::fromLatin1(
        QCryptographicHash::hash(name, QCryptographicHash::Sha1).first(length).toHex());
}

/// The rule where the node has none: that is no difference, as only inside a type a node has one.
AttributeMask absentRule(const ZuVideNode *node)
{
    return node->modellingRule().isNull() ? AttributeMask(Attribute::ModellingRule)
                                          : AttributeMask();
}

/// The DisplayName, unless somebody entered that.
AttributeMask inheritedName(const ZuVideNode *node, const DeclaredPlace::Part &part)
{
    // An equal name counts as inherited without a look at the memory. Only where the names differ
    // does it matter what was remembered.
    if (node->displayName() == part.declaration->displayName())
        return Attribute::DisplayName;
    return NodeMemory::exists(node)
        ? NodeMemory::attributesOf(node, FollowedAttributes::of(node)).inherited
            & Attribute::DisplayName
        : AttributeMask();
}

/// Whether it leads to a part of an instance in a lower model, such as an entry of a dictionary.
bool leadsToLowerPart(const UaReference *reference)
{
    const ZuVideNode *target = reference->target();
    return target && target->nodeId().namespaceIndex() < reference->sourceNodeId().namespaceIndex()
        && target->hasInstanceDeclarationNode() && !reference->createsAddressSpace()
        && !standsInType(target);
}

/// Whether the node's types and declarations could have given it the reference, which it lists.
/// Most are its type and what leads to it: these need no closer look, nor a list of the others that
/// the node would keep.
bool mayBeGiven(const UaReference *reference, const ZuVideNode *node)
{
    return reference && reference->source() == node
        && reference->referenceType() != BaseNodeId::HasTypeDefinition
        && (AdditionalReferences::mayBeGiven(reference) || leadsToLowerPart(reference));
}

/// Whether the declaration that the node follows has moved elsewhere, and what another type says
/// counts here: the node keeps what it had from the former, unless that one was replaced.
bool isLeftBehind(const ZuVideNode *node, const DeclaredPlace::Part &part)
{
    if (node->instanceDeclarationNode() == part.declaration)
        return false;
    const QList<ZuVideNode *> leaders = leadersOf(node);
    // Nothing was left behind if the node follows nothing, or if its first leader still belongs to
    // the line of declarations for this place.
    if (leaders.isEmpty() || leaders.contains(part.declaration)
        || part.isDeclaredBy(leaders.first())
        || leadersOf(part.declaration).contains(leaders.first()))
        return false;
    const ZuVideNode *type = Instantiator::findType(part.declaration);
    const ZuVideNode *formerType = Instantiator::findType(leaders.first());
    // A declaration in the same type or a subtype merely replaces the former one. If either type
    // cannot be found, the node counts as left behind.
    return !type || !formerType
        || !ZuVideNode::isTypeOrSubtype(type->nodeId(), formerType->nodeId());
}

/// The nodes of the entries mostly follow each other.
ZuVideNode *nodeAfter(ZuVideNode::NodeMap::const_iterator &last, const UaNodeId &id)
{
    // The iterator lives on between the calls, so the map of nodes must not change while a record
    // is handed out.
    const ZuVideNode::NodeMap &all = ZuVideNode::allNodes();
    if (last != all.cend())
        ++last;
    // Searches only where the next node is not the wanted one. After a miss the iterator stands at
    // the end, and the next call searches again.
    if (last == all.cend() || last.key() != id)
        last = all.constFind(id);
    return last == all.cend() ? nullptr : last->data();
}

} // namespace

bool InheritedRecord::isFromLowerModel(const ZuVideNode *typeOrDeclaration, quint16 own)
{
    if (!typeOrDeclaration)
        return false;
    const auto isLower = [own](const ZuVideNode *node) {
        const quint16 model = node->nodeId().namespaceIndex();
        // Model 0 does not count as lower. For a node of model 3, only models 1 and 2 do.
        return model > 0 && model < own;
    };
    // The key does not contain the model that asks, so one record object must serve only one
    // model. recordOf() and handOut() create a new one each time.
    const auto known = m_mapLower.constFind(typeOrDeclaration);
    if (known != m_mapLower.cend())
        return *known;
    // A type of this model still counts if one of its supertypes is from a lower one, and so does
    // a declaration if it follows one from there.
    const bool isFromThere = isLower(typeOrDeclaration)
        || (typeOrDeclaration->nodeClass() & NodeClasses::Types
                ? std::ranges::any_of(withSuperTypes(typeOrDeclaration), isLower)
                : std::ranges::any_of(leadersOf(typeOrDeclaration), isLower));
    m_mapLower.insert(typeOrDeclaration, isFromThere);
    return isFromThere;
}

bool InheritedRecord::followsLowerModel(const ZuVideNode *node)
{
    const quint16 own = node->nodeId().namespaceIndex();
    if (isFromLowerModel(node->instanceDeclarationNode(), own)
        || isFromLowerModel(node->overridedNode(), own)
        || isFromLowerModel(ZuVideNode::findNode(node->typeDefinitionId()), own))
        return true;
    // Having nothing from a lower model itself, the node can still be part of something that has.
    // The question goes up until a type or a node without a parent is reached.
    const ZuVideNode *parent = node->modelParent();
    if (!parent)
        return DeclaredPlaces::lacksType(node);
    if (parent->nodeClass() & NodeClasses::Types)
        return isFromLowerModel(parent, own) || DeclaredPlaces::lacksType(node);
    // Siblings share the answer of their parent, so the way up is walked once for all of them.
    const auto known = m_mapFollowing.constFind(parent);
    if (known != m_mapFollowing.cend())
        return *known;
    const bool follows = followsLowerModel(parent);
    m_mapFollowing.insert(parent, follows);
    return follows;
}

AttributeMask InheritedRecord::enteredIn(const ZuVideNode *node, const DeclaredPlace::Part &part)
{
    const auto given = m_places.given(part);
    // With nothing remembered, each difference from what the place gives counts as entered.
    if (!NodeMemory::exists(node)) // then that is simpler
        return given->differencesIn(node);
    return AttributeFollowing::enteredIn(node, FollowedAttributes::of(node), *given);
}

AttributeMask InheritedRecord::attributesOf(const ZuVideNode *node)
{
    // All that was not entered is inherited, and so is a missing rule, which would otherwise look
    // like a difference. The name is added outside the brackets, as it must not depend on being
    // among the followed attributes.
    if (const DeclaredPlace::Part *part = m_places.partOf(node))
        return (FollowedAttributes::all() & (~enteredIn(node, *part) | absentRule(node)))
            | inheritedName(node, *part);
    // Neither a declaration nor a memory: nothing is known to be inherited.
    if (!NodeMemory::exists(node))
        return {};
    // As it was before that went.
    return NodeMemory::attributesOf(node, FollowedAttributes::of(node)).inherited
        & FollowedAttributes::all();
}

QStringList InheritedRecord::referencesOf(const ZuVideNode *node)
{
    QStringList references;
    for (const QPointer<UaReference> &reference : node->references()) {
        if (!mayBeGiven(reference, node))
            continue;
        using enum UaReference::Origin;
        const UaReference::Origin origin = reference->origin();
        // Only an origin of AsShown leaves it to the declarations to tell whose the reference is,
        // and they can do so only where the node's place is complete.
        const bool isComplete = origin == AsShown && m_places.isComplete(node);
        const auto name
            = [&] { return nameOf(reference->targetNodeId(), reference->referenceType()); };
        if (origin == Declaration || (isComplete && AdditionalReferences::isGiven(reference)))
            references.append(name());
        else if ((origin == User || isComplete) && !AdditionalReferences::mayBeGiven(reference))
            references.append(s_drawn + name());
    }
    if (!NodeMemory::exists(node))
        return references;
    for (const auto &[target, type] : NodeMemory::removedReferences(node))
        references.append(s_removed + nameOf(target, type));
    // These are names from an earlier record that found no match when it was handed out. They are
    // passed on as they are, signs included, so that saving does not lose them.
    return references + NodeMemory::absentReferences(node);
}

void InheritedRecord::add(const ZuVideNode *node)
{
    // A node that has nothing to do with a lower model gets no entry. The next number then differs
    // by more than one and is written out.
    if (!(node->nodeClass() & NodeClasses::Members) || !followsLowerModel(node))
        return;
    const AttributeMask attributes = attributesOf(node);
    QStringList references = referencesOf(node);
    // Has to be the last field, as handOut() looks for the sign only there.
    if (const AttributeMask left = leftIn(node))
        references.append(s_left + QString::number(left.toInt(), 16));
    m_strText += u' ';
    m_strText += textOf(node->nodeId(), m_iLastNumber);
    // A mask equal to that of the entry before is left out. After 5000, the nodes 5001 and 5002
    // with a new mask 1f and no references become " :1f" and " ". If only the second had a
    // reference, its mask field would stay empty, giving two colons before the name.
    const bool isAsBefore = std::exchange(m_lastAttributes, attributes) == attributes;
    if (!isAsBefore || !references.isEmpty())
        m_strText += u':' + (isAsBefore ? QString() : QString::number(attributes.toInt(), 16));
    for (const QString &reference : references)
        m_strText += u':' + reference;
}

void InheritedRecord::handOutAttributes(ZuVideNode *node, AttributeMask inherited,
                                        AttributeMask left)
{
    if (!node->hasModelParent())
        return; // nothing declares an instance that is no part of another
    const DeclaredPlace::Part *part = m_places.partOf(node);
    // What the record names neither as inherited nor as left was entered by somebody.
    const AttributeMask entered = FollowedAttributes::all() & ~(inherited | left);
    if (!part) { // it may come back
        // Without a declaration there is nothing to compare with, so everything is remembered as
        // it was read.
        NodeMemory::setAttributes(node, entered, inherited, left);
        return;
    }
    // A missing rule is taken out here because attributesOf() recorded it as inherited.
    AttributeMask differences = m_places.given(*part)->differencesIn(node) & ~absentRule(node);
    // What was recorded as inherited came from another declaration and says nothing about the
    // present one, so it is dropped.
    if (isLeftBehind(node, *part)) {
        NodeMemory::setAttributes(node, entered & ~differences, {});
        return;
    }
    // Compared with the declaration itself, as inheritedName() does when the record is written.
    differences.setFlag(Attribute::DisplayName,
                        node->displayName() != part->declaration->displayName());
    // Only what a comparison cannot show is remembered: an entered attribute that happens to equal
    // the declared one, and an inherited one that differs because the declaration has changed
    // since. An entered attribute that differs needs no note, as enteredIn() finds it by the
    // difference.
    NodeMemory::setAttributes(node, entered & ~differences, inherited & differences,
                              left & differences);
}

void InheritedRecord::handOutReferences(ZuVideNode *node, const QList<QStringView> &references)
{
    const auto isNamed = [&references](const QString &name) { return references.contains(name); };
    for (const QPointer<UaReference> &reference : node->references()) {
        if (!mayBeGiven(reference, node))
            continue;
        using enum UaReference::Origin;
        const QString name = nameOf(reference->targetNodeId(), reference->referenceType());
        const bool isInherited = isNamed(name);
        if (!isInherited && !isNamed(s_drawn + name)
            && !AdditionalReferences::mayBeGiven(reference))
            continue; // older files do not tell whose it is
        // An inherited reference that the declarations still give needs no mark of its own and
        // becomes AsShown. One that they no longer give is marked as Declaration, or it would pass
        // for one of the user's.
        const bool isGiven = m_places.isComplete(node) && AdditionalReferences::isGiven(reference);
        const UaReference::Origin inherited = isGiven ? AsShown : Declaration;
        reference->setOrigin(isInherited ? inherited : User);
    }
    QStringList absent;
    for (const QStringView name : references) {
        if (name.startsWith(s_removed))
            absent.append(name.toString());
    }
    // References whose other end is still awaited have no origin to set. Their names are kept, and
    // isInherited() finds them there later.
    for (const AwaitedReference &awaited :
         references.isEmpty() ? QList<AwaitedReference>() : AwaitedReferences::ofNode(node)) {
        if (!awaited.startsAtNode || awaited.linkType)
            continue;
        const QString name = nameOf(awaited.otherId, awaited.type);
        for (const QString &known : { name, s_drawn + name }) {
            if (isNamed(known))
                absent.append(known);
        }
    }
    // The second condition matters: names stored earlier have to be cleared even if this record
    // brings none.
    if (absent.isEmpty() && NodeMemory::absentReferences(node).isEmpty())
        return;
    for (const auto &[source, target, type] : AdditionalReferences::missingIn(node)) {
        // A removed reference can be marked only while something would give it. Its name then
        // leaves the list, and names without a match stay for the next record.
        if (absent.removeOne(s_removed + nameOf(target->nodeId(), type)))
            NodeMemory::setRemoved(node, target, type, true);
    }
    NodeMemory::setAbsentReferences(node, absent);
}

bool InheritedRecord::isInherited(const AwaitedReference &awaited)
{
    // Looks for the plain name only. One stored with the sign for drawn references does not count
    // as inherited.
    return awaited.startsAtNode && !awaited.linkType
        && NodeMemory::absentReferences(awaited.node)
               .contains(nameOf(awaited.otherId, awaited.type));
}

InheritedRecord InheritedRecord::recordOf(quint16 namespaceIndex)
{
    InheritedRecord record;
    for (const ZuVideNode *node : nodesOfModel(namespaceIndex))
        record.add(node);
    return record;
}

void InheritedRecord::renew(quint16 namespaceIndex)
{
    // A model without a record does not get one here; that is up to begin() and beginIfClear().
    if (!exists(namespaceIndex))
        return;
    ModelInformation information = ModelInformations::modelInformation(namespaceIndex);
    information.setInheritedRecord(recordOf(namespaceIndex).text());
    ModelInformations::setModelInformation(namespaceIndex, information);
}

void InheritedRecord::handOut()
{
    // Starts at 1, as model 0 does not count as a lower model either.
    for (int index = 1; index < UaNodeId::namespaceNumber(); ++index)
        handOut(quint16(index));
}

void InheritedRecord::handOut(quint16 namespaceIndex)
{
    ModelInformation information = ModelInformations::modelInformation(namespaceIndex);
    const QString text = information.inheritedRecord();
    // A record without entries has just the text with which each record begins, and that serves as
    // the version.
    const QString version = InheritedRecord().text();
    // The space belongs to the test: if the version were 1, a text beginning with 12 would pass
    // without it.
    const bool isKnown = text == version || text.startsWith(version + u' ');
    // The nodes know it from now on. Another version is as good as none.
    information.setInheritedRecord(isKnown ? version : QString());
    ModelInformations::setModelInformation(namespaceIndex, information);
    // The text of an unknown version has just been cleared, and one without entries holds nothing
    // to hand out.
    if (!isKnown || text == version)
        return;
    InheritedRecord record;
    auto last = ZuVideNode::allNodes().cend();
    // Empty entries must not be skipped: each stands for a node whose number is the next one and
    // whose mask is that of the entry before.
    for (const QStringView entry : QStringView(text).sliced(version.size() + 1).tokenize(u' ')) {
        const QList<QStringView> fields = entry.isEmpty() ? QList{ entry } : entry.split(u':');
        ZuVideNode *node
            = nodeAfter(last, fromText(fields.first(), namespaceIndex, record.m_iLastNumber));
        // Without a mask field, or with an empty one, the mask of the entry before goes on.
        if (fields.size() > 1 && !fields.at(1).isEmpty())
            record.m_lastAttributes = AttributeMask::fromInt(fields.at(1).toUInt(nullptr, 16));
        // Only now, after number and mask have been carried along: the entries behind a node that
        // is gone are counted from it.
        if (!node)
            continue;
        // The first field is the id and the second the mask.
        QList<QStringView> references = fields.mid(2);
        AttributeMask left;
        if (!references.isEmpty() && references.last().startsWith(s_left))
            left = AttributeMask::fromInt(references.takeLast().sliced(1).toUInt(nullptr, 16));
        record.handOutAttributes(node, record.m_lastAttributes, left);
        record.handOutReferences(node, references);
    }
}

void InheritedRecord::setEmpty(quint16 namespaceIndex)
{
    ModelInformation information = ModelInformations::modelInformation(namespaceIndex);
    // Even a record without entries needs some text, as exists() takes an empty one for no record.
    information.setInheritedRecord(InheritedRecord().text());
    ModelInformations::setModelInformation(namespaceIndex, information);
}

void InheritedRecord::begin(quint16 namespaceIndex)
{
    if (exists(namespaceIndex))
        return;
    setEmpty(namespaceIndex);
    // The model counts as modified only if its record would have entries. Otherwise nothing but
    // the beginning was added, which is no reason to save it.
    if (recordOf(namespaceIndex).text() != InheritedRecord().text())
        ModifiedNamespaces::createInstance()->namespaceMofified(namespaceIndex);
}

void InheritedRecord::beginIfClear(quint16 namespaceIndex)
{
    if (exists(namespaceIndex))
        return;
    DeclaredPlaces places;
    const auto isComplete = [&places](const ZuVideNode *node) { return places.isComplete(node); };
    // A record may begin unasked only if nothing is left open: each node's place is complete, no
    // part has attributes of its own, and no reference lacks a declaration. Unlike begin(), this
    // does not mark the model as modified.
    if (std::ranges::all_of(nodesOfModel(namespaceIndex), isComplete)
        && Instantiator::findPartsWithOwnAttributes(namespaceIndex).isEmpty()
        && Instantiator::findReferencesWithoutDeclaration(namespaceIndex).isEmpty())
        setEmpty(namespaceIndex);
}

bool InheritedRecord::exists(quint16 namespaceIndex)
{
    return !ModelInformations::modelInformation(namespaceIndex).inheritedRecord().isEmpty();
}

bool InheritedRecord::isHandedOut(quint16 namespaceIndex)
{
    // A longer text still waits for handOut(), and an empty one means that there is no record.
    return ModelInformations::modelInformation(namespaceIndex).inheritedRecord()
        == InheritedRecord().text();
}
