/*
 * Tests whether a reference between two nodes may exist and adds it to the source when nothing
 * stands against it. checkReference runs the tests in turn, first for a loop, then for the
 * reference type itself, then for the two ends, and returns the text of the first that fails. The
 * tests of the ends are gathered in refusal, which isReferenceTypePossible also offers without
 * creating anything. modifyReference replaces a reference by deleting it and sending the new type
 * through checkReference.
 */
#include "dialogcheck.h"

#include "nodes/forwardreferences.h"
#include "nodes/nodeclasses.h"
#include "services/checks/childnames.h"
#include "services/checks/referencerules.h"

#include <QList>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

bool hasClass(const ZuVideNode *node, int nodeClasses)
{
    // The classes are bits, so one call can ask for a whole group such as NodeClasses::Instances.
    return node->nodeClass() & nodeClasses;
}

/// The types of which a node may be the source only once.
QList<UaNodeId> singleReferenceTypes(const ZuVideNode *source)
{
    QList<UaNodeId> types;
    // The groups are tested independently, so a node that falls into several of them collects the
    // types of each.
    if (hasClass(source, NodeClasses::Members))
        types += { BaseNodeId::HasModellingRule, BaseNodeId::HasModelParent };
    if (hasClass(source, NodeClasses::Instances))
        types += BaseNodeId::HasTypeDefinition;
    if (hasClass(source, ZuVideNode::Object))
        types += BaseNodeId::HasDescription;
    return types;
}

/// Whether the class of the source admits the type at all.
bool isPossibleForSource(const ZuVideNode *source, const UaNodeId &type)
{
    // Only these three classes narrow the choice here. The first two compare exact types, so a
    // subtype of HasProperty is refused for them, while a View takes HierarchicalReferences with
    // its subtypes.
    switch (source->nodeClass()) {
    case ZuVideNode::ReferenceType:
        return type == BaseNodeId::HasProperty || type == BaseNodeId::HasSubtype;
    case ZuVideNode::DataType:
        return type == BaseNodeId::HasProperty || type == BaseNodeId::HasSubtype
            || type == BaseNodeId::HasEncoding;
    case ZuVideNode::View:
        return ZuVideNode::isTypeOrSubtype(type, BaseNodeId::HierarchicalReferences);
    default:
        return true;
    }
}

bool hasForwardReference(const ZuVideNode *source, const UaNodeId &type)
{
    // Compares the exact type: a reference of a subtype does not count as the one that is already
    // there.
    return std::ranges::any_of(source->outgoingReferences(), [&](const UaReference *reference) {
        return reference->referenceType() == type;
    });
}

/// The reason why the node classes and types of the ends forbid the reference, or nothing.
QString refusal(const ZuVideNode *source, const ZuVideNode *target, const UaNodeId &referenceTypeId)
{
    // Both parts are needed: a type from the list is fine for the first reference and refused from
    // the second on.
    if (singleReferenceTypes(source).contains(referenceTypeId)
        && hasForwardReference(source, referenceTypeId)) {
        return u"Source is already source of a reference with this type, but only one is "
               u"allowed. "_s;
    }
    if (!isPossibleForSource(source, referenceTypeId))
        return u"Reference type is not allowed for this source. "_s;

    using namespace ReferenceRules;
    return obstacle(endAt(source), endAt(target), referenceTypeId, Extent::Unusual);
}

} // namespace

QString DialogCheck::checkReference(ZuVideNode *source, ZuVideNode *target,
                                    const UaNodeId &referenceTypeId)
{
    if (!isHierarchicalReferenceAllowed(source, target, referenceTypeId)) {
        return u"Failed: (Subtype of) HasChild Reference not allowed here, because this reference "
               u"would create a loop. "_s;
    }
    const ZuVideNode *type = ZuVideNode::findNode(referenceTypeId);
    if (!type)
        return u"Failed: Reference type not found."_s;
    // Must follow the null test above. An abstract type is refused before the ends are looked at.
    if (type->isAbstract())
        return u"Failed: Reference type is abstract."_s;
    QString reason;
    if (!isReferenceTypePossible(source, target, referenceTypeId, reason))
        return u"Failed: Reference type not allowed. "_s + reason;

    source->addReference(target, referenceTypeId);
    return {};
}

QString DialogCheck::modifyReference(UaReference *reference, const UaNodeId &newReferenceTypeId)
{
    ZuVideNode *source = reference->source();
    ZuVideNode *target = reference->target();
    if (!source || !target)
        return {};
    // Source, target and type are read before the delete, because the reference cannot be asked
    // afterwards.
    const UaNodeId oldType = reference->referenceType();
    delete reference; // it must not count against the new one
    QString text = checkReference(source, target, newReferenceTypeId);
    if (!text.isEmpty())
        source->addReference(target, oldType); // unchecked: files hold what the rules refuse
    return text;
}

bool DialogCheck::isReferenceTypePossible(const ZuVideNode *source, const ZuVideNode *target,
                                          const UaNodeId &referenceTypeId, QString &text)
{
    const QString reason = refusal(source, target, referenceTypeId);
    // The reason is appended, so the text may already hold something; the result depends on the
    // new reason alone.
    text += reason;
    return reason.isEmpty();
}

bool DialogCheck::isHierarchicalReferenceAllowed(ZuVideNode *source, ZuVideNode *target,
                                                 const UaNodeId &referenceTypeId)
{
    // Types outside HasChild pass without a search. A reference from a node to itself is refused
    // directly, before isReachable is asked.
    return !ZuVideNode::isTypeOrSubtype(referenceTypeId, BaseNodeId::HasChild)
        || (source != target && !isReachable(source, target, BaseNodeId::HasChild));
}
