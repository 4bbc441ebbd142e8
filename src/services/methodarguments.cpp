/*
 * Reads and writes the arguments of a method, which are stored as an array of extension objects in
 * a property of the method. Writing finds or creates the property, replaces its value, completes
 * its references and reports the change to the NodeEdit. The property is looked up by name on each
 * call, so no pointer to it is kept.
 */
#include "methodarguments.h"

#include "core/uaextensionobject.h"
#include "documentation/nodedocumentation.h"
#include "nodes/formernodeids.h"
#include "services/dialogcheck.h"
#include "services/nodeedit.h"
#include "services/repeatedname.h"

#include <QHash>

#include <tuple>

// The name lies in namespace 0, whatever the model of the method is.
MethodArguments::MethodArguments(ZuVideNode *method, const QString &name)
    : m_pMethod(method)
    , m_name(name, 0)
{}

ZuVideNode *MethodArguments::property() const
{
    return m_pMethod->getProperty(m_name);
}

static QList<UaArgument> argumentsIn(const UaValue &value)
{
    QList<UaArgument> arguments;
    // Objects of other types are skipped, so the result can be shorter than the array.
    for (const UaExtensionObject &object : value.listOfExtensionObjects()) {
        if (object.type() == UaExtensionObject::Argument)
            arguments.append(object.argument());
    }
    return arguments;
}

QList<UaArgument> MethodArguments::arguments() const
{
    const ZuVideNode *node = property();
    // A method without the property is treated like one with an empty value.
    return argumentsIn(node ? node->value() : UaValue());
}

static QStringList namesOf(const QList<UaArgument> &arguments)
{
    QStringList names;
    for (const UaArgument &argument : arguments)
        names.append(argument.name());
    return names;
}

QString MethodArguments::repeatedArgument(const QList<UaArgument> &arguments,
                                          const QList<UaArgument> &former)
{
    return repeatedName(namesOf(arguments), namesOf(former));
}

// Builds the new value and saves documentation that editing has dropped. It is matched by name: an
// argument that was renamed and has no documentation stays without, and one that brings its own
// keeps it.
UaValue MethodArguments::changedValue(const UaValue &former, const QList<UaArgument> &arguments)
{
    QHash<QString, QString> documentations;
    for (const UaArgument &argument : argumentsIn(former)) {
        if (argument.documentation())
            documentations.insert(argument.name(), argument.documentation()->toString());
    }
    QList<UaExtensionObject> objects;
    // Works on a copy of each argument, so the caller's list stays as it is.
    for (UaArgument argument : arguments) {
        // An argument that was edited is a copy without it.
        if (!argument.documentation() && documentations.contains(argument.name())) {
            argument.setDocumentation(NodeDocumentation::NodeDocumentation::fromString(
                                          documentations.value(argument.name()))
                                          .release());
        }
        objects.append(UaExtensionObject(argument));
    }
    return UaValue(objects);
}

// remember() comes before the first change to the value and touch() after the last one, so that
// the edit sees the state before and after.
ZuVideNode *MethodArguments::setArguments(const QList<UaArgument> &arguments, NodeEdit &edit) const
{
    ZuVideNode *node = property() ? property() : createProperty(edit);
    edit.remember(node);
    node->setValue(changedValue(node->value(), arguments));
    // A dimension of 0, or none at all, leaves the length open and stays. A fixed length has to
    // match: with a dimension of 2 and three arguments it becomes 3.
    if (node->arrayDimensions().value(0) != 0)
        node->setArrayDimension(quint32(arguments.size()));
    // Runs for an existing property too and adds what it lacks.
    addReferences(node);
    edit.touch(node);
    edit.touchInstances(node);
    return node;
}

ZuVideNode *MethodArguments::createProperty(NodeEdit &edit) const
{
    const UaNodeId methodId = m_pMethod->nodeId();
    // The id lies in the namespace of the method, so the property is stored in the same model.
    const UaNodeId nodeId = FormerNodeIds::findOrNext(methodId, methodId.namespaceIndex(),
                                                      ZuVideNode::Variable, m_name.name());
    ZuVideNode *node = edit.addProperty(m_pMethod, nodeId, m_name, BaseNodeId::Argument);
    // Rank 1 stands for an array with one dimension.
    node->setValueRank(1);
    return node;
}

/// A property that has a type or a rule keeps it: the check refuses a second one.
void MethodArguments::addReferences(ZuVideNode *property) const
{
    using enum BaseNodeId;
    // A refusal means that the reference is there already, which is fine here, so the results are
    // dropped.
    std::ignore = DialogCheck::checkReference(m_pMethod, property, HasProperty);
    property->setModelParent(m_pMethod);
    std::ignore = DialogCheck::checkReference(property, ZuVideNode::findNode(PropertyType),
                                              HasTypeDefinition);
    std::ignore
        = DialogCheck::checkReference(property, ZuVideNode::findNode(Mandatory), HasModellingRule);
}
