/*
 * Scans the nodes for the first one that uses a type about to become abstract, and shows a warning
 * only when there is one, so that for an unused type the answer is true without a dialog.
 */
#include "abstracttypes.h"

#include "core/usermessage.h"
#include "nodes/zuvidenode.h"
#include "services/instances/instantiator.h"

#include <QCoreApplication>

#include <algorithm>

bool AbstractTypes::isIgnored(const QString &title, const QString &text)
{
    using Answer = UserMessage::Answer;
    const UserMessage warning{ .kind = UserMessage::Kind::Warning,
                               .title = title,
                               .text = text,
                               .answers = { Answer::Ignore, Answer::Cancel },
                               .harmlessAnswer = Answer::Cancel };
    return warning.show() == Answer::Ignore;
}

// What counts as use depends on the NodeClass of the type: the DataType of a Variable, the type of
// an outgoing reference, or else the type definition. Only the very NodeId matches, so users of a
// subtype are no obstacle.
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

/// A node that could not be as it is if the type was abstract: an instance, a variable, or the
/// source of a reference. What a type declares does not count. Null when there is none.
static const ZuVideNode *findUser(const ZuVideNode *type)
{
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        // The list holds guarded pointers, which may be null. A reference counts even when its
        // source is an instance declaration; for the other classes such a node is passed over.
        if (node && uses(node, type)
            && (type->nodeClass() == ZuVideNode::ReferenceType
                || !Instantiator::isInstanceDeclaration(node)))
            return node;
    }
    return nullptr;
}

bool AbstractTypes::mayBecomeAbstract(const ZuVideNode *type)
{
    const ZuVideNode *user = findUser(type);
    return !user
        || isIgnored(QCoreApplication::translate("AbstractTypes", "Type in use becomes abstract"),
                     QCoreApplication::translate("AbstractTypes",
                                                 "%1 would be abstract, but %2 (%3) uses it.")
                         .arg(type->displayName().text(), user->displayName().text(),
                              user->nodeId().toString()));
}
