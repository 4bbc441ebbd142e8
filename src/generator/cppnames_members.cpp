/*
 * Names the children of nodes and the fields of data types so that they can stand together in C++
 * code. membersOf() and fieldsOf() work out a whole parent at once, because distinct names need a
 * view of the siblings, and memberName() and fieldName() pick one entry. Members and structure
 * fields first need the names of the supertypes, which the functions get by calling themselves.
 * Results are cached by plain pointer and not renewed, so they rely on nodes that stay unchanged.
 */
#include "core/daabstractchild.h"
#include "core/daabstractencoding.h"
#include "core/symbolicnamevalidator.h"
#include "generator/cppnames.h"
#include "nodes/supertypes.h"
#include "nodes/uadatatype.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

/// From the top down, so that each finds the names of those above it.
template <typename Node>
QList<Node *> superTypesOf(Node *type)
{
    QList<Node *> types = withSuperTypes(type);
    // The first entry is the type itself. If it stayed, membersOf() and fieldsOf() would ask for
    // the entry they are just working out.
    types.removeFirst();
    std::ranges::reverse(types);
    return types;
}

/// In an order that no later model changes.
QList<const ZuVideNode *> childrenOf(const ZuVideNode *parent)
{
    QList<const ZuVideNode *> children;
    for (const QPointer<ZuVideNode> &child : parent->modelChildren())
        children.append(child);
    std::ranges::sort(children, [](const ZuVideNode *first, const ZuVideNode *second) {
        return first->nodeId() < second->nodeId();
    });
    return children;
}

/// Code needs one for each value.
QString enumeratorName(const QString &name)
{
    return name.isEmpty() ? u"Unnamed"_s : SymbolicNameValidator::repaired(name);
}

} // namespace

QString CppNames::memberName(const ZuVideNode *node)
{
    if (const auto known = m_mapMemberNames.constFind(node); known != m_mapMemberNames.cend())
        return *known;
    const ZuVideNode *parent = node->modelParent();
    const QString ownName = SymbolicNameValidator::toIdentifier(node->symbolicName());
    // Types and nodes without a parent are not named as members and keep their own identifier,
    // which is also the fallback when the parent does not list the node.
    const QString name = parent && !(node->nodeClass() & NodeClasses::Types)
        ? membersOf(parent).value(node, ownName)
        : ownName;
    m_mapMemberNames.insert(node, name);
    return name;
}

QString CppNames::fieldName(const UaDataType *type, int index)
{
    // An index outside the list gives an empty string.
    return fieldsOf(type).value(index);
}

/// What overrides a declaration has its name.
CppNames::Names CppNames::membersOf(const ZuVideNode *parent)
{
    if (const auto known = m_mapMembers.constFind(parent); known != m_mapMembers.cend())
        return *known;
    // The recursion finds this empty entry and ends there; the real names replace it below.
    m_mapMembers.insert(parent, {}); // for a circle of supertypes

    QMap<UaQualifiedName, QString> inherited;
    for (const ZuVideNode *type : superTypesOf(parent)) {
        const Names names = membersOf(type);
        for (auto it = names.cbegin(); it != names.cend(); ++it) {
            // For a parent in namespace 2, children that namespace 3 adds to a supertype are
            // passed over, so a model with a higher index does not change these names. Supertypes
            // come from the top down, so for equal browse names the nearest one wins.
            if (it.key()->nodeId().namespaceIndex() <= parent->nodeId().namespaceIndex())
                inherited.insert(it.key()->browseName(), *it);
        }
    }
    QSet<QString> taken = keywords();
    for (const QString &name : std::as_const(inherited))
        taken.insert(name);

    // A function that is named like its class would be a constructor.
    const QString className
        = parent->nodeClass() & NodeClasses::InstanceTypes ? this->className(parent) : QString();
    Names names;
    QList<const ZuVideNode *> others;
    QStringList otherNames;
    for (const ZuVideNode *child : childrenOf(parent)) {
        const QString declared = inherited.value(child->browseName());
        const bool isMethod = child->nodeClass() == ZuVideNode::Method;
        // In a type Pump, a method Pump makes that name taken and so gets another one itself.
        // Without such a method the name is not blocked, and a variable Pump may have it.
        if (isMethod && child->symbolicName() == className)
            taken.insert(className);
        // The exception is an inherited method name that equals the class, such as "Start" in a
        // type Start. That method joins the others, and since inherited names are taken it gets a
        // new one.
        if (!declared.isEmpty() && !(isMethod && declared == className)) {
            names.insert(child, declared);
        } else {
            others.append(child);
            otherNames.append(child->symbolicName());
        }
    }
    // Both lists grow together and one identifier is expected for each name, so the index below
    // links node and name.
    const QStringList identifiers = SymbolicNameValidator::distinctNames(
        otherNames, &SymbolicNameValidator::toIdentifier, std::move(taken));
    for (qsizetype i = 0; i < others.size(); ++i)
        names.insert(others.at(i), identifiers.at(i));
    m_mapMembers.insert(parent, names);
    return names;
}

QStringList CppNames::fieldsOf(const UaDataType *type)
{
    if (const auto known = m_mapFields.constFind(type); known != m_mapFields.cend())
        return *known;
    m_mapFields.insert(type, {}); // for a circle of supertypes

    QSet<QString> taken = keywords();
    if (type->isStructure()) {
        // A derived structure also has the fields of its supertypes, so their names are taken.
        // Enumerations do not look upwards and start with the keywords alone.
        for (const ZuVideNode *above : superTypesOf<const ZuVideNode>(type)) {
            if (const auto *dataType = dynamic_cast<const UaDataType *>(above)) {
                for (const QString &name : fieldsOf(dataType))
                    taken.insert(name);
            }
        }
    } else if (type->isBitfield()) { // they stand beside a member "bits"
        taken.unite({ cppName(type), u"bits"_s });
    }
    const DaAbstractEncoding *definition = type->definition();
    QStringList names;
    // A type without a definition gets an empty list. The names keep the order of the children,
    // because fieldName() looks them up by position.
    for (int i = 0; definition && i < definition->numChildren(); ++i)
        names.append(definition->child(i)->symbolicName());
    // Templates leave out nameless bits.
    const auto repair = type->isEnum() ? &enumeratorName : &SymbolicNameValidator::repaired;
    // Two nameless values of an enumeration both arrive as "Unnamed", so it is distinctNames()
    // that has to tell them apart.
    names = SymbolicNameValidator::distinctNames(names, repair, std::move(taken));
    m_mapFields.insert(type, names);
    return names;
}
