#include "nodeidnames.h"

#include "nodes/nodeclasses.h"
#include "nodes/uareference.h"

using namespace Qt::StringLiterals;

namespace {

/// The source of the first reference to the node that fits; null when there is none.
template <typename Condition>
const ZuVideNode *sourceOf(const ZuVideNode *node, Condition condition)
{
    for (const QPointer<UaReference> &reference : node->references()) {
        if (reference->target() == node && condition(reference))
            return reference->source();
    }
    return nullptr;
}

} // namespace

QString NodeIdNames::name(const ZuVideNode *node)
{
    QString ownName = node->symbolicName();
    if (node->nodeClass() & NodeClasses::Types)
        return ownName;
    if (node->nodeClass() == ZuVideNode::Object
        && node->typeDefinitionId() == BaseNodeId::DataTypeEncodingType) {
        const ZuVideNode *dataType = sourceOf(node, [](const UaReference *reference) {
            return reference->referenceType() == BaseNodeId::HasEncoding;
        });
        if (dataType)
            return dataType->symbolicName() + "_Encoding_"_L1 + ownName;
    }
    return modelPrefix(node) + ownName;
}

/// Climbs to the type or the object to which the node belongs, and from an object on.
QString NodeIdNames::modelPrefix(const ZuVideNode *node)
{
    if (const auto known = m_mapModelPrefixes.constFind(node); known != m_mapModelPrefixes.cend())
        return *known;
    QString prefix;
    if (const ZuVideNode *parent = node->modelParent())
        prefix = modelPrefix(parent) + parent->symbolicName() + u'_';
    else if (!(node->nodeClass() & NodeClasses::Types))
        prefix = addressPrefix(node);
    m_mapModelPrefixes.insert(node, prefix);
    return prefix;
}

QString NodeIdNames::addressPrefix(const ZuVideNode *node)
{
    if (const auto known = m_mapAddressPrefixes.constFind(node);
        known != m_mapAddressPrefixes.cend())
        return *known;
    m_mapAddressPrefixes.insert(node, QString()); // ends a circle
    const ZuVideNode *parent = sourceOf(
        node, [](const UaReference *reference) { return reference->createsAddressSpace(); });
    QString prefix;
    if (!parent || parent->nodeId() == BaseNodeId::ObjectsFolder)
        return prefix;
    if (parent->nodeId() == BaseNodeId::OpcBinaryTypeSystem)
        prefix = u"BinarySchema_"_s;
    else if (parent->nodeId() == BaseNodeId::XmlSchemaTypeSystem)
        prefix = u"XmlSchema_"_s;
    else
        prefix = addressPrefix(parent) + parent->symbolicName() + u'_';
    m_mapAddressPrefixes.insert(node, prefix);
    return prefix;
}
