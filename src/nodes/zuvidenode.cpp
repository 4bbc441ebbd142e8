/*
 * Keeps one map from NodeId to node for the whole program, and keeps nodes that depend on each
 * other in step. A node enters the map through its constructor with a NodeId, registerNode or
 * setNodeId, and leaves it in its destructor, which also takes its references and the nodes below
 * it along. New names spread to direct followers that still had the old one, and from there
 * further down. TypeHierarchy and ReferenceList are told when what they remember may no longer
 * hold. The rest converts node classes, ranks and bit masks to text.
 */
#include "zuvidenode.h"

#include "core/openproject.h"
#include "core/progress.h"
#include "core/symbolicnamevalidator.h"
#include "core/trace.h"
#include "documentation/nodedocumentation.h"
#include "nodes/awaitedreferences.h"
#include "nodes/formernodeids.h"
#include "nodes/leaders.h"
#include "nodes/nodeattributes.h"
#include "nodes/nodechanges.h"
#include "nodes/nodeclasses.h"
#include "nodes/placeholders.h"
#include "nodes/typehierarchy.h"
#include "nodes/uadatatype.h"
#include "nodes/uamethod.h"
#include "nodes/uaobject.h"
#include "nodes/uaobjecttype.h"
#include "nodes/uareferencetype.h"
#include "nodes/uavariable.h"
#include "nodes/uavariabletype.h"
#include "nodes/uaview.h"

#include <QLoggingCategory>

#include <utility>

using namespace Qt::StringLiterals;

/// Silent unless QT_LOGGING_RULES asks for it.
Q_LOGGING_CATEGORY(nodesLog, "quorvane.nodes", QtInfoMsg)

ZuVideNode::NodeMap ZuVideNode::ms_mapAllNodes;

namespace {

struct NodeClassText
{
    ZuVideNode::NodeClass nodeClass = {};
    QLatin1StringView text;
};
// Read in both directions. A class that is not listed gives an empty text, an unknown text gives
// NoClass.
constexpr NodeClassText s_nodeClassTexts[] = {
    { ZuVideNode::Object, "Object"_L1 },
    { ZuVideNode::Variable, "Variable"_L1 },
    { ZuVideNode::Method, "Method"_L1 },
    { ZuVideNode::ObjectType, "ObjectType"_L1 },
    { ZuVideNode::VariableType, "VariableType"_L1 },
    { ZuVideNode::ReferenceType, "ReferenceType"_L1 },
    { ZuVideNode::DataType, "DataType"_L1 },
    { ZuVideNode::View, "View"_L1 },
};

struct BitText
{
    quint8 bit = 0;
    QLatin1StringView text;
};

// Shows the number and the names of its bits: 3 becomes "3 (CurrentRead|CurrentWrite)" with the
// texts for access levels, and 0 becomes "0 (None)". A bit without a text shows only in the
// number.
template <std::size_t N>
QString bitsToString(quint8 bits, const BitText (&texts)[N])
{
    QStringList names;
    for (const BitText &text : texts) {
        if (bits & text.bit)
            names.append(text.text);
    }
    if (bits == 0)
        names.append(u"None"_s);
    return u"%1 (%2)"_s.arg(QString::number(bits), names.join(u'|'));
}

} // namespace

// Such a node cannot be found by its NodeId until registerNode or setNodeId enters it.
ZuVideNode::ZuVideNode() = default;

ZuVideNode::ZuVideNode(const UaNodeId &nodeId)
    : m_nodeId(nodeId)
{
    enterRegistry();
}

ZuVideNode::~ZuVideNode()
{
    // Set first: the destructors that run from here check it, so that nodes that lead back to each
    // other are not deleted twice.
    m_bDestroying = true;
    // By index, because each reference calls dropReference of this node while the list is being
    // walked.
    for (qsizetype i = 0; i < m_references.size(); ++i)
        delete m_references.at(i);
    m_references.clear();
    AwaitedReferences::nodeDeleted(this);
    leaveRegistry();
    FormerNodeIds::add(m_nodeId);

    // Instances pass to the declaration that this node overrides; without one they are deleted
    // too. One that is itself being destroyed does not count, as the instances would lose it again
    // at once.
    ZuVideNode *overridden = overridedNode();
    const bool isOverriding = overridden && !overridden->m_bDestroying;
    // Deleting one instance may take others of the list along; their pointers are null by then.
    for (const QPointer<ZuVideNode> &instance : similarNodes()) {
        if (!instance || instance->m_bDestroying)
            continue;
        if (isOverriding)
            instance->setInstanceDeclarationNode(overridden);
        else
            delete instance;
    }
    // The deepest first: thousands of levels would not fit on the stack.
    const QList<QPointer<ZuVideNode>> below = modelChildrenAll();
    for (auto child = below.crbegin(); child != below.crend(); ++child) {
        if (*child && !(*child)->m_bDestroying)
            delete *child;
    }
    for (qsizetype i = 0; i < m_internalReferences.size(); ++i)
        delete m_internalReferences.at(i);
    delete m_pDocumentation;
}

ZuVideNode *ZuVideNode::createInstance(NodeClass nodeClass, const UaNodeId &nodeId)
{
    switch (nodeClass) {
    case Object:
        return new UaObject(nodeId);
    case Variable:
        return new UaVariable(nodeId);
    case Method:
        return new UaMethod(nodeId);
    case ObjectType:
        return new UaObjectType(nodeId);
    case VariableType:
        return new UaVariableType(nodeId);
    case ReferenceType:
        return new UaReferenceType(nodeId);
    case DataType:
        return new UaDataType(nodeId);
    case View:
        return new UaView(nodeId);
    case NoClass:
        break;
    }
    // Reached for NoClass and for values that are no enumerator.
    return nullptr;
}

ZuVideNode *ZuVideNode::findNode(const UaNodeId &nodeId)
{
    const auto it = ms_mapAllNodes.constFind(nodeId);
    // Null for an unknown NodeId and also for an entry whose node is gone.
    return it == ms_mapAllNodes.constEnd() ? nullptr : it->data();
}

void ZuVideNode::registerNode(ZuVideNode *node)
{
    node->enterRegistry();
}

// Removes only the entry in the map; the node itself is not deleted.
void ZuVideNode::deleteOne(const UaNodeId &nodeId)
{
    if (ms_mapAllNodes.remove(nodeId) > 0)
        TypeHierarchy::forget();
}

void ZuVideNode::deleteAll()
{
    // A copy of the keys, because every deletion changes the map.
    const QList<UaNodeId> nodeIds = ms_mapAllNodes.keys();
    qCDebug(nodesLog).noquote() << u"No of nodes %1"_s.arg(nodeIds.size());
    Progress progress(tr("Clearing InformationModel"), int(nodeIds.size()));
    qsizetype left = nodeIds.size();
    for (const UaNodeId &nodeId : nodeIds) {
        delete findNode(nodeId); // may be gone with its parent
        progress.setValue(int(left--));
        // With 250 nodes this logs at 200, 100 and 0.
        if (left % 100 == 0)
            qCDebug(nodesLog).noquote() << u"Current %1"_s.arg(left);
    }
    ms_mapAllNodes.clear();
    // Only after the loop, since each destructor adds its NodeId to the former ones.
    FormerNodeIds::clear();
    TypeHierarchy::forget();
}

UaNodeId ZuVideNode::nextNodeId(NodeClass nodeClass, quint16 namespaceIndex)
{
    // Each node class can have its own first number. FormerNodeIds chooses from there; it also
    // hears of the NodeIds of deleted nodes.
    const quint32 start = OpenProject::startingNodeId(nodeClass);
    return { FormerNodeIds::nextNumber(start, namespaceIndex), namespaceIndex };
}

void ZuVideNode::enterRegistry()
{
    // Creates a null entry for a new NodeId. A node that had the NodeId before is not deleted, but
    // findNode no longer returns it.
    QPointer<ZuVideNode> &entry = ms_mapAllNodes[m_nodeId];
    if (entry)
        TypeHierarchy::forget(); // another node answers to the NodeId now
    entry = this;
    TypeHierarchy::nodeRegistered();
}

void ZuVideNode::leaveRegistry()
{
    const auto it = ms_mapAllNodes.constFind(m_nodeId);
    // Another node may have taken over the NodeId in the meantime; its entry has to stay.
    if (it != ms_mapAllNodes.constEnd() && (!*it || it->data() == this))
        ms_mapAllNodes.erase(it);
}

void ZuVideNode::setNodeId(const UaNodeId &nodeId)
{
    const UaNodeId formerId = m_nodeId;
    // Has to come before the change, while the node still has its former NodeId. leaveRegistry
    // also searches by the current m_nodeId, so it must run before the assignment.
    FormerNodeIds::remember(this);
    leaveRegistry();
    m_nodeId = nodeId;
    enterRegistry();
    FormerNodeIds::followParent(formerId, nodeId);
    if (m_references.size() > 0)
        ReferenceList::identifiersChanged();
    if (nodeClass() & NodeClasses::Types)
        TypeHierarchy::forget();
}

void ZuVideNode::setBrowseName(const UaQualifiedName &name)
{
    // Kept as a copy, because the followers are compared with it after the name has changed.
    const UaQualifiedName oldName = m_browseName;
    if (name == oldName)
        return;
    // Only reported: a name from namespace 3 on a node of namespace 2 is set all the same.
    if (name.namespaceIndex() > m_nodeId.namespaceIndex()) {
        Trace::writeLine(
            u"NamespaceIndex of the BrowseName %1 (%2) is higher than the "
            "NamespaceIndex of the NodeId (%3)"_s.arg(
                name.name(), QString::number(name.namespaceIndex()), m_nodeId.toString()),
            Trace::Info);
    }
    m_browseName = name;
    NodeChanges::note(m_nodeId);
    const SymbolicNameValidator validator;
    // Replaces a symbolic name that was set separately. It stays empty when the browse name is
    // valid as it is, and symbolicName() then returns the browse name.
    m_strSymbolicName = validator.validate(name.name()) == SymbolicNameValidator::Valid
        ? QString()
        : validator.repalceInvalidChars(name.name());

    // A follower with a name of its own keeps it, and the change does not go on through it to its
    // followers. Those that are renamed pass the name on in the same way.
    for (const QPointer<ZuVideNode> &node : directFollowersOf(this)) {
        if (node && node->m_browseName == oldName
            && Placeholders::isRenamedWith(this, node, oldName.name(), name.name()))
            node->setBrowseName(name);
    }
}

void ZuVideNode::setDisplayName(const UaLocalizedText &name)
{
    const UaLocalizedText oldName = m_displayName;
    if (name == oldName)
        return;
    // Their sources sort them by the names of the targets. The order in the file of a higher model
    // stays: nobody would save that one.
    QList<UaReference *> incoming;
    for (const QPointer<UaReference> &reference : references()) {
        ZuVideNode *source = reference->source();
        // A reference to itself stays in the list, whose order is forgotten below.
        if (!source || source == this)
            continue;
        if (source->nodeId().namespaceIndex() > m_nodeId.namespaceIndex())
            source->m_references.forgetOrder();
        else if (source->m_references.takeOut(reference))
            incoming.append(reference);
    }
    // Done between takeOut and sortIn, so that no list that keeps its order holds a reference
    // whose target has just changed its name.
    m_displayName = name;
    NodeChanges::note(m_nodeId);
    for (UaReference *reference : std::as_const(incoming))
        reference->source()->m_references.sortIn(reference, this);
    m_references.forgetOrder(); // this node is the target of those that end here
    for (const QPointer<ZuVideNode> &node : directFollowersOf(this)) {
        if (node && node->m_displayName == oldName
            && Placeholders::isRenamedWith(this, node, oldName.text(), name.text()))
            node->setDisplayName(name);
    }
}

QString ZuVideNode::symbolicName() const
{
    return m_strSymbolicName.isEmpty() ? m_browseName.name() : m_strSymbolicName;
}

void ZuVideNode::setSymbolicName(const QString &name)
{
    // The name is cleaned before it is stored and compared, so one that differs only until it is
    // cleaned changes nothing.
    const QString former
        = std::exchange(m_strSymbolicName, SymbolicNameValidator().repalceInvalidChars(name));
    if (m_strSymbolicName == former)
        return;
    NodeChanges::note(m_nodeId);
    for (const QPointer<ZuVideNode> &node : directFollowersOf(this)) {
        // Only followers that agreed in both names follow; a symbolic name chosen for one of them
        // stays.
        if (node && node->m_browseName == m_browseName && node->m_strSymbolicName == former)
            node->setSymbolicName(name);
    }
}

void ZuVideNode::setDataTypeId(const UaNodeId &id)
{
    m_dataTypeId = id;
    // For these four types the value is dropped, even when the type was the same before. Whoever
    // sets both has to set the data type first.
    if (id == BaseNodeId::Structure || id == BaseNodeId::BaseDataType
        || id == BaseNodeId::Enumeration || id == BaseNodeId::Union)
        m_value.clear();
}

void ZuVideNode::setArrayDimensions(const QList<quint32> &dimensions)
{
    m_lstArrayDimensions = dimensions;
    // Dimensions {2, 3} set the value rank to 2. An empty list leaves the rank as it was, since it
    // says nothing about it.
    if (!dimensions.isEmpty())
        m_iValueRank = int(dimensions.size());
}

void ZuVideNode::setArrayDimension(quint32 dimension)
{
    setArrayDimensions({ dimension });
}

void ZuVideNode::setDocumentation(NodeDocumentation::NodeDocumentation *documentation)
{
    // The node deletes this documentation in its destructor. A group with a name also puts the
    // node into that category.
    m_pDocumentation = documentation;
    if (documentation && !documentation->group().name().isEmpty())
        addToCategory(documentation->group());
}

void ZuVideNode::copy(const ZuVideNode *source, ZuVideNode *target)
{
    const NodeAttributes attributes = NodeAttributes::of(source);
    for (const AttributeInfo &info : AttributeInfo::all()) {
        // The class of the source decides which attributes are written; that of the target is not
        // checked.
        if (info.nodeClasses & source->nodeClass())
            info.access.write(attributes, target);
    }
}

QString ZuVideNode::nodeClassToString(NodeClass nodeClass)
{
    for (const NodeClassText &entry : s_nodeClassTexts) {
        if (entry.nodeClass == nodeClass)
            return entry.text;
    }
    return {};
}

ZuVideNode::NodeClass ZuVideNode::nodeClassFromString(const QString &text)
{
    for (const NodeClassText &entry : s_nodeClassTexts) {
        if (entry.text == text)
            return entry.nodeClass;
    }
    return NoClass;
}

QString ZuVideNode::valueRankToString(int valueRank)
{
    switch (valueRank) {
    case -3:
        return u"ScalarOrOneDimension"_s;
    case -2:
        return u"Any"_s;
    case -1:
        return u"Scalar"_s;
    case 0:
        return u"OneOrMoreDimensions"_s;
    case 1:
        return u"OneDimension"_s;
    default:
        // Ranks without a name of their own show their number, so 3 gives "3 Dimensions".
        return u"%1 Dimensions"_s.arg(valueRank);
    }
}

QString ZuVideNode::accessLevelToString(quint8 bits)
{
    // Bit 0x80 has no text: 0x81 gives "129 (CurrentRead)".
    static constexpr BitText s_texts[] = {
        { 0x01, "CurrentRead"_L1 },    { 0x02, "CurrentWrite"_L1 },   { 0x04, "HistoryRead"_L1 },
        { 0x08, "HistoryWrite"_L1 },   { 0x10, "SemanticChange"_L1 }, { 0x20, "StatusWrite"_L1 },
        { 0x40, "TimestampWrite"_L1 },
    };
    return bitsToString(bits, s_texts);
}

QString ZuVideNode::eventNotifierToString(quint8 bits)
{
    // Bit 0x02 has no text, so a value of 2 gives "2 ()" and not "None".
    static constexpr BitText s_texts[] = {
        { 0x01, "EventNotifierSubscribeToEvents"_L1 },
        { 0x04, "EventNotifierHistoryRead"_L1 },
        { 0x08, "EventNotifierHistoryWrite"_L1 },
    };
    return bitsToString(bits, s_texts);
}

#include "moc_zuvidenode.cpp"
