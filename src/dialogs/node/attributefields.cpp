#include "attributefields.h"

#include "core/samevalue.h"
#include "nodes/nodeclasses.h"
#include "nodes/rankanddimensions.h"
#include "services/valuefit.h"
#include "widgets/choosers/dialogwidgettype.h"
#include "widgets/darklabel.h"
#include "widgets/fields/dialogwidgetarraydimensions.h"
#include "widgets/fields/dialogwidgeteventnotifier.h"
#include "widgets/fields/dialogwidgetlocalizedtext.h"
#include "widgets/fields/dialogwidgetqualifiedname.h"
#include "widgets/fields/dialogwidgetuseraccesslevel.h"
#include "widgets/fields/dialogwidgetuserwritemask.h"
#include "widgets/values/dialogwidgetvalue.h"

#include <QCheckBox>
#include <QDialog>
#include <QFormLayout>
#include <QLineEdit>

AttributeFields::AttributeFields(QFormLayout *form)
    : browseName(new DialogWidgetQualifiedName)
    , displayName(new DialogWidgetLocalizedText)
    , value(new DialogWidgetValue)
    , dataType(new DialogWidgetType(ZuVideNode::findNode(BaseNodeId::BaseDataType)))
    , valueRank(new QLineEdit)
    , m_pForm(form)
    , m_pDescription(new DialogWidgetLocalizedText)
    , m_pWriteMask(new DialogWidgetWriteMask(0))
    , m_pUserWriteMask(new DialogWidgetUserWriteMask(0, 0))
    , m_pIsAbstract(new QCheckBox)
    , m_pSymmetric(new QCheckBox)
    , m_pInverseName(new DialogWidgetLocalizedText)
    , m_pContainsNoLoops(new QCheckBox)
    , m_pEventNotifier(new DialogWidgetEventNotifier(0))
    , m_pArrayDimensions(new DialogWidgetArrayDimensions)
    , m_pAccessLevel(new DialogWidgetAccessLevel(0))
    , m_pUserAccessLevel(new DialogWidgetUserAccessLevel(0, 0))
    , m_pSamplingInterval(new QLineEdit)
    , m_pHistorizing(new QCheckBox)
    , m_pExecutable(new QCheckBox)
    , m_pUserExecutable(new QCheckBox)
{
    addStandardRows();
    addAdditionalRows();
    QObject::connect(m_pWriteMask, &DialogWidgetWriteMask::sigMaskChanged, m_pUserWriteMask,
                     &DialogWidgetUserWriteMask::sltSetWriteMask);
    QObject::connect(m_pAccessLevel, &DialogWidgetAccessLevel::sigAccessLevelMask,
                     m_pUserAccessLevel, &DialogWidgetUserAccessLevel::sltReceivedAccessLevel);
}

void AttributeFields::addStandardRows()
{
    addRow("BrowseName", browseName);
    addRow("DisplayName", displayName);
    addRow("Description", m_pDescription);
    addRow("WriteMask", m_pWriteMask);
    addRow("UserWriteMask", m_pUserWriteMask);
}

void AttributeFields::addAdditionalRows()
{
    using enum ZuVideNode::NodeClass;
    m_pForm->addRow(new DarkLabel(QDialog::tr("Additional Attributes")));
    addRow("IsAbstract", m_pIsAbstract, NodeClasses::Types);
    addRow("Symmetric", m_pSymmetric, ReferenceType);
    addRow("InverseName", m_pInverseName, ReferenceType);
    addRow("ContainsNoLoops", m_pContainsNoLoops, View);
    addRow("EventNotifier", m_pEventNotifier, Object | View);
    addRow("Value", value, NodeClasses::Values);
    addRow("DataType", dataType, NodeClasses::Values);
    addRow("ValueRank", valueRank, NodeClasses::Values);
    addRow("ArrayDimensions", m_pArrayDimensions, NodeClasses::Values);
    addRow("AccessLevel", m_pAccessLevel, Variable);
    addRow("UserAccessLevel", m_pUserAccessLevel, Variable);
    addRow("MinimumSamplingInterval", m_pSamplingInterval, Variable);
    addRow("Historizing", m_pHistorizing, Variable);
    addRow("Executable", m_pExecutable, Method);
    addRow("UserExecutable", m_pUserExecutable, Method);
}

void AttributeFields::addRow(const char *attribute, QWidget *field, int nodeClasses)
{
    field->setObjectName(QLatin1StringView(attribute));
    m_pForm->addRow(field->objectName(), field);
    m_mapNodeClasses.insert(field, nodeClasses);
}

void AttributeFields::showRowsOf(ZuVideNode::NodeClass nodeClass) const
{
    for (const auto &[field, nodeClasses] : m_mapNodeClasses.asKeyValueRange())
        m_pForm->setRowVisible(field, nodeClasses & nodeClass);
}

void AttributeFields::load(const ZuVideNode *node)
{
    browseName->setQualifiedName(node->browseName());
    displayName->setLocalizedText(node->displayName());
    m_pDescription->setLocalizedText(node->description());
    m_pWriteMask->setNewMask(node->writeMask());
    if (node->userWriteMask() != node->writeMask())
        m_pUserWriteMask->sltSetMask(node->userWriteMask());
    m_pIsAbstract->setChecked(node->isAbstract());
    m_pSymmetric->setChecked(node->symmetric());
    m_pInverseName->setLocalizedText(node->inverseName());
    m_pContainsNoLoops->setChecked(node->containsNoLoops());
    m_pEventNotifier->setNewMask(node->eventNotifier());
    value->setValue(node->value());
    dataType->setNodeId(node->dataTypeId());
    valueRank->setText(QString::number(node->valueRank()));
    m_pArrayDimensions->setArrayDimensions(node->arrayDimensions());
    m_pAccessLevel->setNewMask(node->accessLevel());
    m_pUserAccessLevel->sltReceivedAccessLevel(node->accessLevel());
    m_pUserAccessLevel->setNewMask(node->userAccessLevel());
    m_pSamplingInterval->setText(QString::number(node->minimumSamplingInterval()));
    m_pHistorizing->setChecked(node->historizing());
    m_pExecutable->setChecked(node->executable());
    m_pUserExecutable->setChecked(node->userExecutable());
    m_loaded = values();
}

AttributeFields::Values AttributeFields::values() const
{
    const bool keepsDimensions = m_loaded && !m_pArrayDimensions->isValid();
    return { .browseName = browseName->qualifiedName(),
             .displayName = displayName->localizedText(),
             .description = m_pDescription->localizedText(),
             .writeMask = m_pWriteMask->maskValue(),
             .userWriteMask = m_pUserWriteMask->maskValue(),
             .isAbstract = m_pIsAbstract->isChecked(),
             .symmetric = m_pSymmetric->isChecked(),
             .inverseName = m_pInverseName->localizedText(),
             .containsNoLoops = m_pContainsNoLoops->isChecked(),
             .eventNotifier = quint8(m_pEventNotifier->maskValue()),
             .value = value->value(),
             .dataType = dataType->nodeId(),
             .valueRank = valueRank->text().toInt(),
             .arrayDimensions
             = keepsDimensions ? m_loaded->arrayDimensions : m_pArrayDimensions->arrayDimensions(),
             .accessLevel = quint8(m_pAccessLevel->maskValue()),
             .userAccessLevel = quint8(m_pUserAccessLevel->maskValue()),
             .minimumSamplingInterval = m_pSamplingInterval->text().toDouble(),
             .historizing = m_pHistorizing->isChecked(),
             .executable = m_pExecutable->isChecked(),
             .userExecutable = m_pUserExecutable->isChecked() };
}

bool AttributeFields::hasNewBrowseName() const
{
    return browseName->qualifiedName() != m_loaded->browseName;
}

bool AttributeFields::changesFollowers() const
{
    const Values now = values();
    return hasNewBrowseName() || now.displayName != m_loaded->displayName
        || now.dataType != m_loaded->dataType || !isSameValue(now.value, m_loaded->value);
}

bool AttributeFields::becomesAbstract() const
{
    return m_pIsAbstract->isChecked() && !m_loaded->isAbstract;
}

ValueShape AttributeFields::editedShape(const ZuVideNode *variable) const
{
    const Values now = values();
    ValueShape shape = ValueShape::of(variable);
    const auto take = [&](auto &attribute, auto field) {
        if (now.*field != (*m_loaded).*field)
            attribute = now.*field;
    };
    take(shape.dataType, &Values::dataType);
    take(shape.valueRank, &Values::valueRank);
    take(shape.arrayDimensions, &Values::arrayDimensions);
    return shape;
}

bool AttributeFields::fillBaseNode(ZuVideNode *node)
{
    const Values now = values();
    bool isWritten = false;
    const auto set = [&](QWidget *field, auto member, auto setter) {
        if (!(m_mapNodeClasses.value(field) & node->nodeClass())
            || (m_loaded && now.*member == (*m_loaded).*member))
            return;
        (node->*setter)(now.*member);
        isWritten = true;
    };
    set(browseName, &Values::browseName, &ZuVideNode::setBrowseName);
    set(displayName, &Values::displayName, &ZuVideNode::setDisplayName);
    set(m_pDescription, &Values::description, &ZuVideNode::setDescription);
    set(m_pWriteMask, &Values::writeMask, &ZuVideNode::setWriteMask);
    set(m_pUserWriteMask, &Values::userWriteMask, &ZuVideNode::setUserWriteMask);
    set(m_pIsAbstract, &Values::isAbstract, &ZuVideNode::setAbstract);
    set(m_pSymmetric, &Values::symmetric, &ZuVideNode::setSymmetric);
    set(m_pInverseName, &Values::inverseName, &ZuVideNode::setInverseName);
    set(m_pContainsNoLoops, &Values::containsNoLoops, &ZuVideNode::setContainsNoLoops);
    set(m_pEventNotifier, &Values::eventNotifier, &ZuVideNode::setEventNotifier);
    set(m_pAccessLevel, &Values::accessLevel, &ZuVideNode::setAccessLevel);
    set(m_pUserAccessLevel, &Values::userAccessLevel, &ZuVideNode::setUserAccessLevel);
    set(m_pSamplingInterval, &Values::minimumSamplingInterval,
        &ZuVideNode::setMinimumSamplingInterval);
    set(m_pHistorizing, &Values::historizing, &ZuVideNode::setHistorizing);
    set(m_pExecutable, &Values::executable, &ZuVideNode::setExecutable);
    set(m_pUserExecutable, &Values::userExecutable, &ZuVideNode::setUserExecutable);
    if (node->nodeClass() & NodeClasses::Values)
        isWritten |= writeValue(node, now);
    if (m_loaded)
        m_loaded = now;
    return isWritten;
}

bool AttributeFields::writeValue(ZuVideNode *node, const Values &now) const
{
    const UaValue formerValue = node->value(); // an abstract data type clears it
    const UaNodeId formerDataType = node->dataTypeId();
    const bool hasNewType = !m_loaded || now.dataType != m_loaded->dataType;
    if (hasNewType)
        node->setDataTypeId(now.dataType);
    const bool hasNewShape = writeValueShape(node, now);
    const bool hasNewValue = !m_loaded || !isSameValue(now.value, m_loaded->value);
    if (hasNewValue)
        node->setValue(now.value);
    else if (hasNewType || hasNewShape)
        carryValue(node, formerValue, formerDataType);
    return hasNewType || hasNewShape || hasNewValue;
}

bool AttributeFields::writeValueShape(ZuVideNode *node, const Values &now) const
{
    if (!m_loaded || now.arrayDimensions != m_loaded->arrayDimensions) {
        setRankAndDimensions(node, now.valueRank, now.arrayDimensions);
        return true;
    }
    if (now.valueRank == m_loaded->valueRank)
        return false;
    if (now.valueRank != node->arrayDimensions().size())
        node->setArrayDimensions({});
    node->setValueRank(now.valueRank);
    return true;
}
