/*
 * Reads and writes the argument list that a method node keeps as the value of one of its
 * properties. Reading unpacks the extension objects of that value into arguments; writing packs
 * the arguments again and puts the value into a property that is kept, made or deleted as needed.
 * An object holds nothing but the method and the property's name, so the property is looked up
 * anew on each call and may appear or vanish between calls.
 */
#include "methodarguments.h"

#include "core/uaextensionobject.h"
#include "documentation/nodedocumentation.h"
#include "services/datatypes/repeatedname.h"
#include "services/edits/nodeedit.h"

#include <QHash>

// The 0 is the namespace index: the property is looked up under the OPC UA namespace, whatever
// namespace the method is in.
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
    // Extension objects of another type are skipped, so the result may be shorter than the list in
    // the value.
    for (const UaExtensionObject &object : value.listOfExtensionObjects()) {
        if (object.type() == UaExtensionObject::Argument)
            arguments.append(object.argument());
    }
    return arguments;
}

QList<UaArgument> MethodArguments::arguments() const
{
    const ZuVideNode *node = property();
    // A missing property takes the same path as one with a null value.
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

UaValue MethodArguments::changedValue(const UaValue &former, const QList<UaArgument> &arguments)
{
    // Collected by name, since the new list may have another order or length. An argument that was
    // renamed finds nothing here; of former ones with the same name the last one counts.
    QHash<QString, QString> documentations;
    for (const UaArgument &argument : argumentsIn(former)) {
        if (argument.documentation())
            documentations.insert(argument.name(), argument.documentation()->toString());
    }
    QList<UaExtensionObject> objects;
    for (UaArgument argument : arguments) {
        // An argument that was edited is a copy without it.
        if (!argument.documentation() && documentations.contains(argument.name())) {
            // release() gives up the ownership, so from here on the argument has to answer for the
            // object.
            argument.setDocumentation(NodeDocumentation::NodeDocumentation::fromString(
                                          documentations.value(argument.name()))
                                          .release());
        }
        objects.append(UaExtensionObject(argument));
    }
    return UaValue(objects);
}

ZuVideNode *MethodArguments::setArguments(const QList<UaArgument> &arguments, NodeEdit &edit,
                                          const UaNodeId &newNodeId,
                                          const UaNodeId &modellingRule) const
{
    ZuVideNode *node = property();
    if (arguments.isEmpty()) {
        if (node)
            edit.deleteBaseNode(node);
        return nullptr;
    }
    // The property is remembered before its value changes below. One that is made here has no
    // former state to remember.
    if (node)
        edit.remember(node);
    else
        node = edit.addProperty(m_pMethod, newNodeId, m_name, BaseNodeId::Argument);
    node->setValue(changedValue(node->value(), arguments));
    // The dimension has to follow the count: three arguments give 3, and after one is removed it
    // must become 2.
    node->setArrayDimension(quint32(arguments.size()));
    // Files may lack these. What the property has it keeps.
    if (!node->hasModelParent())
        node->setModelParent(m_pMethod);
    if (node->typeDefinitionId().isNull())
        edit.setTypeDefinition(node, BaseNodeId::PropertyType);
    if (node->modellingRule().isNull() && !modellingRule.isNull())
        edit.setModellingRule(node, modellingRule);
    // Comes after the last change, so that the property and the instances are reported in their
    // final state.
    edit.touch(node);
    edit.touchInstances(node);
    return node;
}
