/*
 * Writes down as compact text which attributes and references a model's nodes have taken over from
 * lower models, and sets the nodes' memory and the references' origins from that text again.
 * renew() runs add() over the nodes of a model; handOut() splits the text at spaces into entries
 * and at colons into fields. Entries leave out what repeats, so writer and reader must carry the
 * last number and the last attribute mask through the same order of entries. Answers are kept by
 * node, so a record object serves one model and must not outlive a change to the nodes.
 */
#include "inheritedrecord.h"

#include "nodes/leaders.h"
#include "nodes/nodesofmodel.h"
#include "nodes/supertypes.h"
#include "services/additionalreferences.h"
#include "services/attributefollowing.h"
#include "services/modelinformation.h"
#include "services/nodememory.h"

#include <QCryptographicHash>
#include <QUrl>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

/// Mostly one number follows the other: an empty text is the next one.
QString textOf(UaNodeId id, quint32 &lastNumber)
{
    // After 5001, the number 5002 gives an empty text and 5010 then gives 8. A smaller number
    // wraps to a large unsigned step, which wraps back to it when fromText() adds it.
    if (id.identifierType() == UaNodeId::Numeric) {
        const quint32 step = id.numeric() - std::exchange(lastNumber, id.numeric());
        return step == 1 ? QString() : QString::number(step);
    }
    // The record belongs to one model, so the namespace is left out. Encoding keeps spaces and
    // colons free as separators, and turns the '=' of the id notation into %3D, so that fromText()
    // finds a '%' in it.
    id.setNamespaceIndex(0);
    return QString::fromLatin1(QUrl::toPercentEncoding(id.toXmlString()));
}

UaNodeId fromText(QStringView text, quint16 namespaceIndex, quint32 &lastNumber)
{
    // Such an id leaves lastNumber as it is, just as textOf() does, or all steps after it would
    // lead to other nodes.
    if (text.contains(u'%')) {
        UaNodeId id = UaNodeId::fromXmlString(QUrl::fromPercentEncoding(text.toLatin1()));
        id.setNamespaceIndex(namespaceIndex);
        return id;
    }
    lastNumber += text.isEmpty() ? 1 : text.toUInt();
    return { lastNumber, namespaceIndex };
}

/// Tells the references of a node apart, whatever indexes the namespaces have.
QString nameOf(const UaReference *reference)
{
    QByteArray name;
    for (const UaNodeId &id : { reference->referenceType(), reference->targetNodeId() }) {
        name += UaNodeId::namespaceUri(id.namespaceIndex()).toUtf8() + ' '
            + id.identifierString().toUtf8() + ' ';
    }
    // Four bytes give eight hex digits, which need to differ only among the references of one
    // node.
    constexpr qsizetype length = 4;
    return QString::fromLatin1(
        QCryptographicHash::hash(name, QCryptographicHash::Sha1).first(length).toHex());
}

/// Only inside a type a node has a rule.
AttributeMask ofInstances(const FollowedAttributes &own)
{
    // A null rule counts as inherited, so that an instance's lack of one is not taken for
    // something entered in it.
    return own.modellingRule.isNull() ? AttributeMask(Attribute::ModellingRule) : AttributeMask();
}

/// Whether the declaration that the node follows has moved elsewhere, and another one counts here: the
/// node keeps what it had from the former.
bool isLeftBehind(const ZuVideNode *node, const DeclaredPlace::Part &part)
{
    // The first leader is the declaration followed. It is still in place if it declares the part,
    // or if the part's declaration follows it in turn.
    const QList<ZuVideNode *> leaders = leadersOf(node);
    return !leaders.isEmpty() && !part.isDeclaredBy(leaders.first())
        && !leadersOf(part.declaration).contains(leaders.first());
}

} // namespace

bool InheritedRecord::isFromLowerModel(const ZuVideNode *typeOrDeclaration, quint16 own)
{
    if (!typeOrDeclaration)
        return false;
    // Namespace 0, that of the OPC UA standard, does not count: for a model with index 3, the
    // lower ones are 1 and 2.
    const auto isLower = [own](const ZuVideNode *node) {
        const quint16 model = node->nodeId().namespaceIndex();
        return model > 0 && model < own;
    };
    // The key lacks the own index, so all calls on one record must pass the same one.
    const auto known = m_mapLower.constFind(typeOrDeclaration);
    if (known != m_mapLower.cend())
        return *known;
    // A type also counts when a supertype is from a lower model, and a declaration when one that
    // it follows is.
    const bool isFromThere = isLower(typeOrDeclaration)
        || (typeOrDeclaration->nodeClass() & NodeClasses::Types
                ? std::ranges::any_of(withSuperTypes(typeOrDeclaration), isLower)
                : std::ranges::any_of(leadersOf(typeOrDeclaration), isLower));
    m_mapLower.insert(typeOrDeclaration, isFromThere);
    return isFromThere;
}

// Asks the node's own declarations and type first, then climbs the model parents up to a type. The
// parent's answer is kept, so that siblings need not climb again.
bool InheritedRecord::followsLowerModel(const ZuVideNode *node)
{
    const quint16 own = node->nodeId().namespaceIndex();
    if (isFromLowerModel(node->instanceDeclarationNode(), own)
        || isFromLowerModel(node->overridedNode(), own)
        || isFromLowerModel(ZuVideNode::findNode(node->typeDefinitionId()), own))
        return true;
    const ZuVideNode *parent = node->modelParent();
    if (!parent)
        return DeclaredPlaces::lacksType(node);
    if (parent->nodeClass() & NodeClasses::Types)
        return isFromLowerModel(parent, own) || DeclaredPlaces::lacksType(parent);
    const auto known = m_mapFollowing.constFind(parent);
    if (known != m_mapFollowing.cend())
        return *known;
    const bool follows = followsLowerModel(parent);
    m_mapFollowing.insert(parent, follows);
    return follows;
}

// Null means that there is nothing to compare with; the attributes then go by the node's memory
// alone.
const DeclaredPlace::Part *InheritedRecord::partOf(const ZuVideNode *node)
{
    const ZuVideNode *parent = node->modelParent();
    return parent && m_places.isComplete(node) ? m_places.placeOf(parent).partFor(node) : nullptr;
}

AttributeMask InheritedRecord::attributesOf(const ZuVideNode *node)
{
    const FollowedAttributes own = FollowedAttributes::of(node);
    const DeclaredPlace::Part *part = partOf(node);
    if (!part) // as it was before that went
        return NodeMemory::attributesOf(node, own).inherited & FollowedAttributes::all();
    const AttributeMask entered = AttributeFollowing::enteredIn(node, own, *m_places.given(*part));
    // Inherited is whatever followers take and the comparison does not show as entered.
    return FollowedAttributes::all() & (~entered | ofInstances(own));
}

QStringList InheritedRecord::referencesOf(const ZuVideNode *node)
{
    QStringList references;
    for (const QPointer<UaReference> &reference : node->outgoingReferences()) {
        using enum UaReference::Origin;
        // The origin User overrules what the types give, and Declaration is taken at its word. The
        // rest is asked of the givers, but only where the node's surroundings are complete.
        if (AdditionalReferences::mayBeGiven(reference) && reference->origin() != User
            && (reference->origin() == Declaration
                || (m_places.isComplete(node) && AdditionalReferences::isGiven(reference))))
            references.append(nameOf(reference));
    }
    return references;
}

void InheritedRecord::add(const ZuVideNode *node)
{
    if (!(node->nodeClass() & NodeClasses::Members) || !followsLowerModel(node))
        return;
    const AttributeMask attributes = attributesOf(node);
    const QStringList references = referencesOf(node);
    // An entry is the id, the mask in hex and one field for each reference. A node with the next
    // number, the same mask and one reference adds a space, two colons and the name: the empty
    // field between the colons stands for the repeated mask.
    m_strText += u' ' + textOf(node->nodeId(), m_iLastNumber);
    const bool isAsBefore = std::exchange(m_lastAttributes, attributes) == attributes;
    if (!isAsBefore || !references.isEmpty())
        m_strText += u':' + (isAsBefore ? QString() : QString::number(attributes.toInt(), 16));
    for (const QString &reference : references)
        m_strText += u':' + reference;
}

void InheritedRecord::handOutAttributes(ZuVideNode *node, AttributeMask inherited)
{
    const DeclaredPlace::Part *part = partOf(node);
    if (!part) { // it may come back
        NodeMemory::setAttributes(node, ~inherited, inherited);
        return;
    }
    // The empty mask makes all attributes count as entered, so also those that happen to equal
    // what the new place gives.
    if (isLeftBehind(node, *part))
        inherited = {};
    const FollowedAttributes own = FollowedAttributes::of(node);
    const AttributeMask differences
        = own.differencesTo(*m_places.given(*part)) & ~ofInstances(own);
    const AttributeMask entered = FollowedAttributes::all() & ~inherited;
    // The memory gets only what a comparison cannot show: what was entered although it equals the
    // declaration's, and what was inherited although it differs by now.
    NodeMemory::setAttributes(node, entered & ~differences, inherited & differences);
}

void InheritedRecord::handOutReferences(const ZuVideNode *node, const QList<QStringView> &inherited)
{
    for (const QPointer<UaReference> &reference : node->outgoingReferences()) {
        if (!AdditionalReferences::mayBeGiven(reference))
            continue;
        using enum UaReference::Origin;
        const bool isInherited = inherited.contains(nameOf(reference));
        const bool isGiven = m_places.isComplete(node) && AdditionalReferences::isGiven(reference);
        const UaReference::Origin unlikeShown = isInherited ? Declaration : User;
        // Where record and present state agree, no origin is needed. Recorded but no longer given
        // becomes Declaration; given but not recorded becomes User, which keeps it from removal.
        reference->setOrigin(isInherited == isGiven ? AsShown : unlikeShown);
    }
}

void InheritedRecord::renew(quint16 namespaceIndex)
{
    // Only models for which begin() has started a record get a new one.
    if (!exists(namespaceIndex))
        return;
    InheritedRecord record;
    for (const ZuVideNode *node : nodesOfModel(namespaceIndex))
        record.add(node);
    ModelInformation information = ModelInformations::modelInformation(namespaceIndex);
    information.setInheritedRecord(record.text());
    ModelInformations::setModelInformation(namespaceIndex, information);
}

void InheritedRecord::handOut()
{
    for (int index = 1; index < UaNodeId::namespaceNumber(); ++index)
        handOut(quint16(index));
}

void InheritedRecord::handOut(quint16 namespaceIndex)
{
    ModelInformation information = ModelInformations::modelInformation(namespaceIndex);
    const QString text = information.inheritedRecord();
    // A record to which nothing was added holds the version alone, which is also the first entry
    // of a filled one.
    const QString version = InheritedRecord().text();
    const QList<QStringView> entries = QStringView(text).split(u' ');
    // The nodes know it from now on. Another version is as good as none.
    information.setInheritedRecord(entries.first() == version ? version : QString());
    ModelInformations::setModelInformation(namespaceIndex, information);
    if (entries.first() != version)
        return;
    InheritedRecord record;
    for (const QStringView entry : entries.sliced(1)) {
        const QList<QStringView> fields = entry.split(u':');
        ZuVideNode *node
            = ZuVideNode::findNode(fromText(fields.first(), namespaceIndex, record.m_iLastNumber));
        // Number and mask are carried on before the test for a missing node, since the entries
        // after it build on them.
        if (fields.size() > 1 && !fields.at(1).isEmpty())
            record.m_lastAttributes = AttributeMask::fromInt(fields.at(1).toUInt(nullptr, 16));
        if (!node)
            continue;
        record.handOutAttributes(node, record.m_lastAttributes);
        // Fields from the third on name references. Without any, the list is empty, and references
        // that are given now become the node's own.
        record.handOutReferences(node, fields.mid(2));
    }
}

void InheritedRecord::begin(quint16 namespaceIndex)
{
    if (exists(namespaceIndex))
        return;
    ModelInformation information = ModelInformations::modelInformation(namespaceIndex);
    // The version alone is enough for exists() to be true, so that the next renew() fills the
    // record.
    information.setInheritedRecord(InheritedRecord().text());
    ModelInformations::setModelInformation(namespaceIndex, information);
}

bool InheritedRecord::exists(quint16 namespaceIndex)
{
    return !ModelInformations::modelInformation(namespaceIndex).inheritedRecord().isEmpty();
}
