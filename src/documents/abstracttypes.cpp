/*
 * Finds out whether a type is in use in a way that being abstract would forbid, and lets the user
 * override a warning. findUser goes through the nodes and returns the first one for which uses
 * holds, leaving out instance declarations except for reference types.
 */
#include "abstracttypes.h"

#include "core/usermessage.h"
#include "nodes/zuvidenode.h"
#include "services/instantiator.h"

#include <algorithm>

bool AbstractTypes::isIgnored(const QString &title, const QString &text)
{
    using Answer = UserMessage::Answer;
    const UserMessage warning{ .kind = UserMessage::Kind::Warning,
                               .title = title,
                               .text = text,
                               .answers = { Answer::Ignore, Answer::Cancel },
                               .harmlessAnswer = Answer::Cancel };
    // An answer other than Ignore counts as Cancel.
    return warning.show() == Answer::Ignore;
}

// Compares exact ids, so a node that uses a subtype does not count. For a DataType only Variables
// do, not VariableTypes.
static bool uses(const ZuVideNode *node, const ZuVideNode *type)
{
    const UaNodeId id = type->nodeId();
    switch (type->nodeClass()) {
    case ZuVideNode::DataType:
        return node->nodeClass() == ZuVideNode::Variable && node->dataTypeId() == id;
    case ZuVideNode::ReferenceType:
        return std::ranges::any_of(node->outgoingReferences(), [&id](const UaReference *reference) {
            return reference->referenceType() == id;
        });
    default:
        return node->typeDefinitionId() == id;
    }
}

const ZuVideNode *AbstractTypes::findUser(const ZuVideNode *type)
{
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        // The list holds QPointers, which turn null when a node is deleted.
        if (node && uses(node, type)
            && (type->nodeClass() == ZuVideNode::ReferenceType
                || !Instantiator::isInstanceDeclaration(node)))
            return node;
    }
    return nullptr;
}
