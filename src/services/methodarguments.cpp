#include "methodarguments.h"

#include "core/uaextensionobject.h"
#include "nodes/zuvidenode.h"
#include "services/dialogcheck.h"
#include "services/nodeedit.h"

#include <tuple>

MethodArguments::MethodArguments(ZuVideNode *method, const QString &name)
    : m_pMethod(method)
    , m_name(name, 0)
{}

ZuVideNode *MethodArguments::property() const
{
    return m_pMethod->getProperty(m_name);
}

QList<UaArgument> MethodArguments::arguments() const
{
    const ZuVideNode *node = property();
    const UaValue value = node ? node->value() : UaValue();
    QList<UaArgument> arguments;
    for (const UaExtensionObject &object : value.listOfExtensionObjects()) {
        if (object.type() == UaExtensionObject::Argument)
            arguments.append(object.argument());
    }
    return arguments;
}

void MethodArguments::setArguments(const QList<UaArgument> &arguments) const
{
    QList<UaExtensionObject> objects;
    for (const UaArgument &argument : arguments)
        objects.append(UaExtensionObject(argument));

    ZuVideNode *node = property() ? property() : createProperty();
    node->setValue(UaValue(objects));
    if (node->arrayDimensions().value(0) != 0)
        node->setArrayDimension(quint32(objects.size()));
    addReferences(node);

    NodeEdit edit;
    edit.touchWithFollowers(node);
    edit.report();
}

ZuVideNode *MethodArguments::createProperty() const
{
    const quint16 model = m_pMethod->nodeId().namespaceIndex();
    ZuVideNode *node = ZuVideNode::createInstance(
        ZuVideNode::Variable, ZuVideNode::nextNodeId(ZuVideNode::Variable, model));
    node->setBrowseName(m_name);
    node->setDisplayName(UaLocalizedText(m_name.name(), QString()));
    node->setDataTypeId(BaseNodeId::Argument);
    node->setValueRank(1);
    node->setAccessLevel(1);
    node->setUserAccessLevel(1);
    return node;
}

/// A property that has a type or a rule keeps it: the check refuses a second one.
void MethodArguments::addReferences(ZuVideNode *property) const
{
    using enum BaseNodeId;
    std::ignore = DialogCheck::checkReference(m_pMethod, property, HasProperty);
    property->setModelParent(m_pMethod);
    std::ignore = DialogCheck::checkReference(property, ZuVideNode::findNode(PropertyType),
                                              HasTypeDefinition);
    std::ignore
        = DialogCheck::checkReference(property, ZuVideNode::findNode(Mandatory), HasModellingRule);
}
