/*
 * Collects the nodes whose entered content an edit would take away, and asks the user whether it
 * may go. lostWith() takes from PartsThatGo both the nodes that go and those that lose their
 * value, and leaves out what merely repeats its declaration or a default. Both end in addNode(),
 * so a node is named once even if it comes by both ways.
 */
#include "enteredwork.h"

#include "core/usermessage.h"
#include "documentation/nodedocumentation.h"
#include "nodes/nodeclasses.h"
#include "services/additionalreferences.h"
#include "services/followedattributes.h"
#include "services/partsthatgo.h"
#include "services/structures.h"

#include <algorithm>

using namespace Qt::StringLiterals;

static constexpr qsizetype s_mostNames = 5;

/// From the topmost node down, as the tree shows it.
static QString pathOf(const ZuVideNode *node)
{
    QString path = node->displayName().text();
    for (const ZuVideNode *parent = node->modelParent(); parent; parent = parent->modelParent())
        path.prepend(parent->displayName().text() + u'/');
    return path;
}

EnteredWork EnteredWork::lostWith(PartsThatGo &edit, const ZuVideNode *shown)
{
    // find() has to run first, as it also fills what emptied() returns below. What lies below the
    // shown node is left out, since the user sees it go.
    QList<ZuVideNode *> going = edit.find();
    if (shown)
        going.removeIf([shown](const ZuVideNode *node) { return shown->isParentOf(node); });
    EnteredWork work;
    work.addNodes(going);
    for (const ZuVideNode *variable : edit.emptied())
        work.addValueOf(variable);
    return work;
}

void EnteredWork::addNodes(const QList<ZuVideNode *> &nodes)
{
    for (const ZuVideNode *node : nodes) {
        if (!isOnlyDeclared(node))
            addNode(node);
    }
}

void EnteredWork::addValueOf(const ZuVideNode *variable)
{
    if (!Structures::isDefaultValue(variable->value()))
        addNode(variable);
}

void EnteredWork::addNode(const ZuVideNode *node)
{
    if (m_setNodes.contains(node))
        return;
    m_setNodes.insert(node);
    // Kept as text, so that mayGo() needs no nodes.
    m_lstPaths.append(pathOf(node));
}

/// Whether the user wrote or drew something at the node that is no attribute, and that its
/// declaration lacks.
static bool hasAdditions(const ZuVideNode *node, const ZuVideNode *declaration)
{
    const auto documentation = [](const ZuVideNode *documented) {
        return documented->documentation() ? documented->documentation()->toString() : QString();
    };
    // Extensions count by number only: three against two of the declaration are an addition, two
    // against two are not.
    return documentation(node) != documentation(declaration)
        || !(node->nodeAccessInfo() == declaration->nodeAccessInfo())
        || node->extensions().size() > declaration->extensions().size()
        || AdditionalReferences::hasOwn(node);
}

bool EnteredWork::isOnlyDeclared(const ZuVideNode *node)
{
    if (!(node->nodeClass() & NodeClasses::Members))
        return false;
    const ZuVideNode *declaration = m_places.of(node).nearest();
    if (!declaration)
        return false;

    // What is no work of the user is levelled in this copy before the comparison. An empty
    // description counts as that of the declaration, while a text that differs from it makes the
    // node count as entered work.
    FollowedAttributes own = FollowedAttributes::of(node);
    const FollowedAttributes declared = FollowedAttributes::of(declaration);
    own.modellingRule = declared.modellingRule; // instances have none
    if (Structures::isDefaultValue(own.value))
        own.value = declared.value;
    if (own.description.text().isEmpty())
        own.description = declared.description;
    return own.isSameAs(declared) && node->displayName() == declaration->displayName()
        && !hasAdditions(node, declaration);
}

bool EnteredWork::mayGo(const QString &title) const
{
    if (isEmpty())
        return true;
    using Answer = UserMessage::Answer;
    // With seven paths, five are shown and followed by an ellipsis, while the text of the question
    // gives the full number 7.
    QStringList names = m_lstPaths.first(std::min(m_lstPaths.size(), s_mostNames));
    if (names.size() < m_lstPaths.size())
        names.append(u"…"_s);
    const UserMessage question{ .kind = UserMessage::Kind::Question,
                                .title = title,
                                .text = tr("Nodes that lose what was entered in them: %1")
                                            .arg(QString::number(m_lstPaths.size())),
                                .informativeText = names.join(u'\n') + "\n\n"_L1
                                    + tr("Do you want to apply the changes?"),
                                .answers = { Answer::Yes, Answer::Cancel },
                                .harmlessAnswer = Answer::Cancel };
    return question.show() == Answer::Yes;
}
