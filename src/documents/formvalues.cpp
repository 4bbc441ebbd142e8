#include "formvalues.h"

#include "core/samevalue.h"
#include "documents/formfields.h"
#include "nodes/nodeclasses.h"
#include "services/nodeedit.h"
#include "services/valuefit.h"

FormValues FormValues::of(const NodeForm &form)
{
    return {
        .parent = form.parentNode->parentNode(),
        .referenceType = form.referenceType->nodeId(),
        .namespaceIndex = form.nodeNamespace->namespaceIndex(),
        .identifier = form.nodeId->nodeId(0),
        .name = form.name->text(),
        .displayName = form.displayName->localizedText(),
        .browseName = form.browseName->qualifiedName(),
        .description = form.description->localizedText(),
        .typeDefinition = form.typeDefinition->nodeId(),
        .modellingRule = form.modellingRule->modellingRuleId(),
        .isAbstract = form.isAbstract->isChecked(),
        .symmetric = form.symmetric->isChecked(),
        .inverseName = form.inverseName->localizedText(),
        .eventNotifier = quint8(form.eventNotifier->maskValue()),
        .dataType = form.dataType->nodeId(),
        .value = form.value->value(),
        .valueRank = form.valueRank->valueRank(),
        .arrayDimensions = form.arrayDimensions->arrayDimensions(),
        .accessLevel = quint8(form.accessLevel->maskValue()),
        .userAccessLevel = quint8(form.userAccessLevel->maskValue()),
        .historizing = form.historizing->isChecked(),
        .minimumSamplingInterval = form.minimumSamplingInterval->text(),
    };
}

FormChanges::FormChanges(FormValues now, std::optional<FormValues> loaded)
    : m_now(std::move(now))
    , m_loaded(std::move(loaded))
{}

bool FormChanges::has(UaValue FormValues::*field) const
{
    return !m_loaded || !isSameValue(m_now.*field, (*m_loaded).*field);
}

/// Whether the field was changed, and so written.
template <typename Value, typename Setter>
bool FormChanges::write(Value FormValues::*field, ZuVideNode *node, Setter setter) const
{
    const bool isChanged = has(field);
    if (isChanged)
        (node->*setter)(m_now.*field);
    return isChanged;
}

void FormChanges::writeAttributes(ZuVideNode *node, NodeEdit &edit) const
{
    const ZuVideNode::NodeClass nodeClass = node->nodeClass();
    writeNames(node, edit);
    write(&FormValues::description, node, &ZuVideNode::setDescription);
    if (nodeClass == ZuVideNode::Object)
        write(&FormValues::eventNotifier, node, &ZuVideNode::setEventNotifier);
    if (nodeClass & NodeClasses::Types)
        write(&FormValues::isAbstract, node, &ZuVideNode::setAbstract);
    if (nodeClass & NodeClasses::Values)
        writeValue(node, edit);
    if (nodeClass == ZuVideNode::Variable)
        writeAccess(node);
    if (nodeClass == ZuVideNode::ReferenceType) {
        write(&FormValues::symmetric, node, &ZuVideNode::setSymmetric);
        write(&FormValues::inverseName, node, &ZuVideNode::setInverseName);
    }
}

void FormChanges::writeNames(ZuVideNode *node, NodeEdit &edit) const
{
    const bool isNewText = write(&FormValues::displayName, node, &ZuVideNode::setDisplayName);
    const bool isNewName = write(&FormValues::browseName, node, &ZuVideNode::setBrowseName);
    if (isNewText || isNewName)
        edit.touchWithFollowers(node);

    if (!isNewName && !has(&FormValues::name)) // a new BrowseName drops the symbolic name
        return;
    const QString browseText = node->browseName().name();
    node->setSymbolicName(m_now.name.isEmpty() ? browseText : m_now.name);
    if (node->storedSymbolicName() == browseText)
        node->setSymbolicName({});
}

void FormChanges::writeValue(ZuVideNode *node, NodeEdit &edit) const
{
    const UaValue formerValue = node->value();
    const UaNodeId formerDataType = node->dataTypeId();
    const bool isNewType = write(&FormValues::dataType, node, &ZuVideNode::setDataTypeId);
    const bool isNewRank = write(&FormValues::valueRank, node, &ZuVideNode::setValueRank);
    write(&FormValues::arrayDimensions, node, &ZuVideNode::setArrayDimensions);

    // For some types and ranks there is no editor: its Null is not the user's.
    const bool isNewShape = isNewType || isNewRank;
    const bool isNewValue = !(isNewShape && m_now.value.type() == UaValue::Null)
        && write(&FormValues::value, node, &ZuVideNode::setValue);
    if (!isNewValue && isNewShape)
        carryValue(node, formerValue, formerDataType);
    if (isNewShape || isNewValue)
        edit.touch(node);
}

void FormChanges::writeAccess(ZuVideNode *node) const
{
    write(&FormValues::accessLevel, node, &ZuVideNode::setAccessLevel);
    write(&FormValues::userAccessLevel, node, &ZuVideNode::setUserAccessLevel);
    write(&FormValues::historizing, node, &ZuVideNode::setHistorizing);
    if (has(&FormValues::minimumSamplingInterval))
        node->setMinimumSamplingInterval(m_now.minimumSamplingInterval.toDouble());
}
