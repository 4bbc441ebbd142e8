/*
 * Tells placeholders from other declarations by their modelling rule, and fits the angle brackets
 * of names to it. nameForRule() serves a node that gets another rule, partName() and setPartName()
 * the parts made from a declaration, and isRenamedWith() the followers of a renamed one. Whether a
 * name has brackets never decides whether its node is a placeholder.
 */
#include "placeholders.h"

#include "nodes/supertypes.h"

using namespace Qt::StringLiterals;

bool Placeholders::isRule(const UaNodeId &modellingRule)
{
    return modellingRule == BaseNodeId::MandatoryPlaceholder
        || modellingRule == BaseNodeId::OptionalPlaceholder;
}

bool Placeholders::isMandatoryRule(const UaNodeId &modellingRule)
{
    return modellingRule == BaseNodeId::Mandatory
        || modellingRule == BaseNodeId::MandatoryPlaceholder;
}

bool Placeholders::isInBrackets(const QString &name)
{
    // "<>" has nothing between the brackets and doesn't count, so withoutBrackets() can't make a
    // name empty.
    return name.size() > 2 && name.startsWith(u'<') && name.endsWith(u'>');
}

QString Placeholders::withBrackets(const QString &name)
{
    const bool lacksThem = !name.isEmpty() && !name.startsWith(u'<') && !name.endsWith(u'>');
    return lacksThem ? u"<%1>"_s.arg(name) : name;
}

QString Placeholders::withoutBrackets(const QString &name)
{
    return isInBrackets(name) ? name.mid(1, name.size() - 2) : name;
}

QString Placeholders::nameForRule(const QString &name, const UaNodeId &modellingRule,
                                  const QString &storedName, const UaNodeId &storedRule)
{
    // If "<Pump>" was stored with a rule that is no placeholder, "Pump" with such a rule gives
    // "<Pump>" again.
    if (isRule(modellingRule) == isRule(storedRule)
        && withoutBrackets(name) == withoutBrackets(storedName))
        return storedName;
    return isRule(modellingRule) ? withBrackets(name) : withoutBrackets(name);
}

UaQualifiedName Placeholders::partName(const ZuVideNode *declaration)
{
    UaQualifiedName name = declaration->browseName();
    if (isRule(declaration->modellingRule()))
        name.setName(withoutBrackets(name.name()));
    return name;
}

void Placeholders::setPartName(ZuVideNode *part, const ZuVideNode *declaration)
{
    const UaQualifiedName name = partName(declaration);
    if (name == part->browseName())
        return;
    part->setBrowseName(name);
    // Only the text is replaced; the locale of the part stays.
    part->setDisplayName({ name.name(), part->displayName().locale() });
}

/// Also when the node will follow a rule that its declaration just got.
static bool isPlaceholderOrFollowsOne(const ZuVideNode *node)
{
    // Ends the walk if the declarations form a circle.
    QList<const ZuVideNode *> known;
    while (node && !known.contains(node)) {
        if (Placeholders::isRule(node->modellingRule()))
            return true;
        known.append(node);
        const ZuVideNode *declaration = node->instanceDeclarationNode();
        node = declaration ? declaration : node->overridedNode();
    }
    return false;
}

bool Placeholders::isRenamedWith(const ZuVideNode *declaration, const ZuVideNode *follower,
                                 const QString &oldName, const QString &newName)
{
    // When a placeholder goes from "Pump" to "<Pump>", a follower outside a type keeps "Pump". A
    // change from "<Pump>" to "<Motor>" reaches it.
    return !isInBrackets(newName) || isInBrackets(oldName) || standsInType(follower)
        || !isPlaceholderOrFollowsOne(declaration);
}
