/*
 * Turns the arguments stored in a method's property into rows and gathers them again from the
 * rows. The constructor adds the empty row first, since addUaArgument() inserts before the last
 * row, and copies the loaded arguments at the end for returningArgument().
 */
#include "argumentsnode.h"

#include "core/uaextensionobject.h"
#include "nodes/zuvidenode.h"
#include "tables/argumentnode.h"

#include <algorithm>

ArgumentsNode::ArgumentsNode(const QString &groupName, const ZuVideNode *method)
    : m_strName(groupName)
{
    addNode(new ArgumentNode);

    const ZuVideNode *property = method ? method->getProperty({ groupName, 0 }) : nullptr;
    const UaValue value = property ? property->value() : UaValue();
    if (value.type() != UaValue::ExtensionObject)
        return;
    for (const UaExtensionObject &object : value.listOfExtensionObjects()) {
        if (object.type() == UaExtensionObject::Argument)
            addUaArgument(object.argument());
    }
    m_lstLoadedArguments = arguments();
}

QList<UaArgument> ArgumentsNode::arguments() const
{
    QList<UaArgument> named;
    for (const ArgumentNode *row : childRows<ArgumentNode>()) {
        if (!row->name().isEmpty())
            named.append(row->uaArgument());
    }
    return named;
}

std::optional<UaArgument> ArgumentsNode::returningArgument(const QString &name) const
{
    const auto loaded = std::ranges::find(m_lstLoadedArguments, name, &UaArgument::name);
    // If "Speed" was loaded, its row renamed and a new row called "Speed", the count is 1 and the
    // loaded one returns. While both rows bear the name, it is 2: none.
    const bool isOnly = std::ranges::count(arguments(), name, &UaArgument::name) == 1;
    return loaded != m_lstLoadedArguments.end() && isOnly ? std::optional(*loaded) : std::nullopt;
}

void ArgumentsNode::addUaArgument(const UaArgument &argument)
{
    insertNode(new ArgumentNode(argument), rows() - 1);
}

Qt::ItemFlags ArgumentsNode::flags(const QModelIndex &index) const
{
    // Whether the row is enabled depends on parentFlags() alone.
    return Qt::ItemIsSelectable | Qt::ItemIsEditable | (parentFlags(index) & Qt::ItemIsEnabled);
}
