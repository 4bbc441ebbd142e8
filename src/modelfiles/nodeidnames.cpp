/*
 * Builds a name by climbing from a node to its ancestors and putting their symbolic names in
 * front, joined by underscores. modelPrefix follows the model parents first; where these end at
 * something other than a type, addressPrefix goes on along the references that form the address
 * space. Both climbs keep finished prefixes by node pointer, so the nodes must stay alive and
 * unchanged while the object is used. A climb that goes too deep sets a flag that no method
 * resets.
 */
#include "nodeidnames.h"

#include "core/trace.h"
#include "nodes/nodeclasses.h"
#include "nodes/uareference.h"

using namespace Qt::StringLiterals;

namespace {

/// Of the names above a node, and so of the levels. Names of the official models reach a fifth.
constexpr int maximumPrefixLength = 1000;

/// The source of the first reference to the node that fits; null when there is none.
template <typename Condition>
const ZuVideNode *sourceOf(const ZuVideNode *node, Condition condition)
{
    // Comparing the target leaves out references that start at the node itself.
    for (const QPointer<UaReference> &reference : node->references()) {
        if (reference->target() == node && condition(reference))
            return reference->source();
    }
    return nullptr;
}

} // namespace

std::optional<QString> NodeIdNames::name(const ZuVideNode *node)
{
    if (m_bTooDeep)
        return std::nullopt;
    QString name = fullName(node);
    // Only what stands before the own name counts: 1000 characters pass, 1001 do not. The flag may
    // already be set by fullName, whose result is then cut short and must not be used.
    m_bTooDeep |= name.size() - node->symbolicName().size() > maximumPrefixLength;
    if (!m_bTooDeep)
        return name;
    Trace::writeLine(u"Node %1 (%2) stands too deep to get a name for its NodeId."_s.arg(
                         node->browseName().name(), node->nodeId().toString()),
                     Trace::Error);
    return std::nullopt;
}

QString NodeIdNames::fullName(const ZuVideNode *node)
{
    QString ownName = node->symbolicName();
    if (node->nodeClass() & NodeClasses::Types)
        return ownName;
    if (node->nodeClass() == ZuVideNode::Object
        && node->typeDefinitionId() == BaseNodeId::DataTypeEncodingType) {
        const ZuVideNode *dataType = sourceOf(node, [](const UaReference *reference) {
            return reference->referenceType() == BaseNodeId::HasEncoding;
        });
        // An encoding "DefaultBinary" of the data type "Point" becomes
        // "Point_Encoding_DefaultBinary". Without such a data type the general rule below applies.
        if (dataType)
            return dataType->symbolicName() + "_Encoding_"_L1 + ownName;
    }
    return modelPrefix(node, 0) + ownName;
}

/// Climbs to the type or the object to which the node belongs, and from an object on.
QString NodeIdNames::modelPrefix(const ZuVideNode *node, int depth)
{
    // Also ends a circle of model parents, since partPrefix stores its result only after the climb
    // has returned.
    m_bTooDeep |= depth > maximumPrefixLength;
    if (m_bTooDeep)
        return {};
    if (const ZuVideNode *parent = node->modelParent())
        return partPrefix(parent, depth);
    return node->nodeClass() & NodeClasses::Types ? QString() : addressPrefix(node, depth);
}

QString NodeIdNames::partPrefix(const ZuVideNode *parent, int depth)
{
    if (const auto known = m_mapPartPrefixes.constFind(parent); known != m_mapPartPrefixes.cend())
        return *known;
    // For a part "Unit" of "Speed" in the type "Motor", the climb gives "Motor_" and then
    // "Motor_Speed_", which all parts of "Speed" share.
    const QString prefix = modelPrefix(parent, depth + 1) + parent->symbolicName() + u'_';
    m_mapPartPrefixes.insert(parent, prefix);
    return prefix;
}

QString NodeIdNames::addressPrefix(const ZuVideNode *node, int depth)
{
    m_bTooDeep |= depth > maximumPrefixLength;
    if (m_bTooDeep)
        return {};
    if (const auto known = m_mapAddressPrefixes.constFind(node);
        known != m_mapAddressPrefixes.cend())
        return *known;
    // The empty entry also stays as the result for nodes that have no parent or stand directly in
    // the Objects folder.
    m_mapAddressPrefixes.insert(node, QString()); // ends a circle
    const ZuVideNode *parent = sourceOf(
        node, [](const UaReference *reference) { return reference->createsAddressSpace(); });
    QString prefix;
    if (!parent || parent->nodeId() == BaseNodeId::ObjectsFolder)
        return prefix;
    // Below the two type systems a fixed word replaces the path, and the climb ends.
    if (parent->nodeId() == BaseNodeId::OpcBinaryTypeSystem)
        prefix = u"BinarySchema_"_s;
    else if (parent->nodeId() == BaseNodeId::XmlSchemaTypeSystem)
        prefix = u"XmlSchema_"_s;
    else
        prefix = addressPrefix(parent, depth + 1) + parent->symbolicName() + u'_';
    m_mapAddressPrefixes.insert(node, prefix);
    return prefix;
}
