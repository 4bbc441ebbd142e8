#include "core/symbolicnamevalidator.h"
#include "nodes/placeholders.h"
#include "nodes/supertypes.h"
#include "tables/modelnode.h"

using namespace Qt::StringLiterals;

static QString symbolicNameOf(const ChildAttributes &child)
{
    return child.storedSymbolicName.isEmpty() ? child.browseName.name() : child.storedSymbolicName;
}

bool ModelNode::isNamedAfterPlaceholder(const ChildAttributes &attributes) const
{
    const ZuVideNode *declaration = typeNode();
    if (!declaration || !Placeholders::isRule(declaration->modellingRule()))
        return false;
    // Some programs give what fills it the name with the brackets. In types these belong there.
    const bool isOfInstance = baseNode() && !standsInType(baseNode());
    return attributes.browseName == Placeholders::partName(declaration)
        || (isOfInstance && attributes.browseName == declaration->browseName());
}

void ModelNode::leaveNameOfPlaceholder()
{
    if (isNamedAfterPlaceholder(m_attributes))
        m_attributes.browseName.setNamespaceIndex(m_attributes.namespaceIndex);
}

QString ModelNode::symbolicName() const
{
    return symbolicNameOf(m_attributes);
}

void ModelNode::storeSymbolicName(const QString &name)
{
    QString valid = SymbolicNameValidator::repaired(name);
    if (valid != name)
        valid = SymbolicNameValidator::distinctName(valid, siblingNames(), row());
    m_attributes.storedSymbolicName = valid == m_attributes.browseName.name() ? QString() : valid;
}

void ModelNode::setName(const QString &name)
{
    if (name.isEmpty()) {
        leaveNameOfPlaceholder();
        m_attributes.storedSymbolicName.clear();
        m_attributes.displayName.setText({});
        m_attributes.browseName.setName({});
        return;
    }

    const auto follows = [this](const QString &text) {
        return text == symbolicName()
            || SymbolicNameValidator::isMadeFrom(m_attributes.storedSymbolicName, text);
    };
    const bool displayNameFollows = follows(m_attributes.displayName.text());
    const bool browseNameFollows = follows(m_attributes.browseName.name());
    if (browseNameFollows && name != symbolicName())
        leaveNameOfPlaceholder();

    const QString text = browseNameFollows ? uniqueBrowseName(name) : name;
    // The names from which the former one was made come back with it.
    const bool isFormer = m_unchanged && text == symbolicNameOf(m_unchanged->attributes);
    const ChildAttributes *former = isFormer ? &m_unchanged->attributes : nullptr;
    if (displayNameFollows)
        m_attributes.displayName.setText(former ? former->displayName.text() : text);
    if (browseNameFollows)
        m_attributes.browseName.setName(former ? former->browseName.name() : text);
    if (browseNameFollows && former && isNamedAfterPlaceholder(*former))
        m_attributes.browseName = former->browseName;
    storeSymbolicName(text);
    m_bNamesSet = true;
}

void ModelNode::rename(const QString &text)
{
    setName({});
    setName(text);
}

void ModelNode::setDisplayName(const UaLocalizedText &name)
{
    m_attributes.displayName = name;
    m_bNamesSet = true;
}

void ModelNode::setBrowseName(const UaQualifiedName &name)
{
    m_attributes.browseName = name;
    if (m_attributes.storedSymbolicName.isEmpty())
        storeSymbolicName(name.name());
    m_bNamesSet = true;
}

void ModelNode::setNamespaceIndex(quint16 index)
{
    if (index == m_attributes.namespaceIndex)
        return;
    if (browseNameFollowsNamespace())
        m_attributes.browseName.setNamespaceIndex(index);
    m_attributes.namespaceIndex = index;
}

bool ModelNode::browseNameFollowsNamespace() const
{
    if (m_bOverride)
        return false;
    if (!m_pBaseNode)
        return true;
    // In between, a row can bear the name of another model in that model.
    const bool isOwnName
        = m_pBaseNode->browseName().namespaceIndex() == m_pBaseNode->nodeId().namespaceIndex();
    const UaQualifiedName &name = m_attributes.browseName;
    return isOwnName && name.namespaceIndex() == m_attributes.namespaceIndex
        && !(declaration() && declaration()->browseName() == name);
}

QSet<QString> ModelNode::takenNames() const
{
    QSet<QString> names = siblingNames();
    for (const ModelNode *sibling : siblings<ModelNode>())
        names.insert(sibling->m_attributes.browseName.name());
    return names;
}

QString ModelNode::uniqueBrowseName(const QString &text) const
{
    QSet<QString> taken;
    for (const ModelNode *sibling : siblings<ModelNode>()) {
        const UaQualifiedName &name = sibling->m_attributes.browseName;
        if (name.namespaceIndex() == m_attributes.browseName.namespaceIndex())
            taken.insert(name.name());
    }
    const qsizetype end = Placeholders::isInBrackets(text) ? text.size() - 1 : text.size();
    QString unique = text;
    for (int number = 2; taken.contains(unique); ++number)
        unique = QString(text).insert(end, u"_%1"_s.arg(number));
    return unique;
}

void ModelNode::nameAfterType(const QString &typeName)
{
    constexpr QLatin1StringView suffix("Type");
    if (typeName.endsWith(suffix))
        setName(freeName(withBrackets(typeName.chopped(suffix.size())), takenNames()));
}

bool ModelNode::isPlaceholder() const
{
    return Placeholders::isRule(m_attributes.modellingRuleId);
}

QString ModelNode::withBrackets(const QString &name) const
{
    return isPlaceholder() ? Placeholders::withBrackets(name) : name;
}

void ModelNode::chooseModellingRule(const UaNodeId &id)
{
    if (id == m_attributes.modellingRuleId)
        return;
    if (m_bOverride || declaration())
        return setModellingRule(id); // it bears the name that it has there
    const QString formerText = m_attributes.browseName.name();
    const QString symbolic = symbolicName();
    m_linkedFields.setModellingRule(id);
    const QString text = m_attributes.browseName.name();
    if (text == formerText)
        return;

    const QString unique = uniqueBrowseName(text);
    m_attributes.browseName.setName(unique);
    if (m_attributes.displayName.text() == text)
        m_attributes.displayName.setText(unique);
    const bool hasOwnSymbolicName = !SymbolicNameValidator::isMadeFrom(symbolic, formerText);
    storeSymbolicName(hasOwnSymbolicName ? symbolic : unique);
}
