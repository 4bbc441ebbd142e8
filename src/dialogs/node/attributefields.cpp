/*
 * Carries the attributes of a node into form fields and back. load() fills the fields and at once
 * reads them again through values(); that reading, m_loaded, is what later readings are compared
 * with. fillBaseNode() writes just the attributes that differ and that the node's class has. The
 * questions about the user's edits dereference m_loaded, so they need load() first, whereas
 * fillBaseNode() and enteredBrowseName() also work without it, for a node that is still to be
 * filled.
 */
#include "attributefields.h"

#include "nodes/nodeclasses.h"
#include "nodes/rankanddimensions.h"
#include "services/values/attributechanges.h"
#include "services/values/valuefit.h"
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
    // Each user mask depends on its general mask, so the field of the one is told whenever the
    // user changes the other.
    QObject::connect(m_pWriteMask, &DialogWidgetWriteMask::sigMaskChanged, m_pUserWriteMask,
                     &DialogWidgetUserWriteMask::sltSetWriteMask);
    QObject::connect(m_pAccessLevel, &DialogWidgetAccessLevel::sigAccessLevelMask,
                     m_pUserAccessLevel, &DialogWidgetUserAccessLevel::sltReceivedAccessLevel);
}

void AttributeFields::addStandardRows()
{
    using enum Attribute;
    addRow(BrowseName, browseName);
    addRow(DisplayName, displayName);
    addRow(Description, m_pDescription);
    addRow(WriteMask, m_pWriteMask);
    addRow(UserWriteMask, m_pUserWriteMask);
}

void AttributeFields::addAdditionalRows()
{
    using enum Attribute;
    m_pForm->addRow(new DarkLabel(QDialog::tr("Additional Attributes")));
    addRow(IsAbstract, m_pIsAbstract);
    addRow(Symmetric, m_pSymmetric);
    addRow(InverseName, m_pInverseName);
    addRow(ContainsNoLoops, m_pContainsNoLoops);
    addRow(EventNotifier, m_pEventNotifier);
    addRow(Value, value);
    addRow(DataType, dataType);
    addRow(ValueRank, valueRank);
    addRow(ArrayDimensions, m_pArrayDimensions);
    addRow(AccessLevel, m_pAccessLevel);
    addRow(UserAccessLevel, m_pUserAccessLevel);
    addRow(MinimumSamplingInterval, m_pSamplingInterval);
    addRow(Historizing, m_pHistorizing);
    addRow(Executable, m_pExecutable);
    addRow(UserExecutable, m_pUserExecutable);
}

void AttributeFields::addRow(Attribute attribute, QWidget *field)
{
    const AttributeInfo &info = AttributeInfo::of(attribute);
    // The name serves twice: as the label of the row and as the object name by which the field can
    // be found.
    field->setObjectName(info.name);
    m_pForm->addRow(field->objectName(), field);
    // Kept as a bit mask of node classes, which showRowsOf() tests against the one bit of the
    // class to show.
    m_mapNodeClasses.insert(field, info.nodeClasses);
}

void AttributeFields::showRowsOf(ZuVideNode::NodeClass nodeClass) const
{
    // Hidden fields keep their contents. fillBaseNode() masks them out by node class, not by
    // visibility.
    for (const auto &[field, nodeClasses] : m_mapNodeClasses.asKeyValueRange())
        m_pForm->setRowVisible(field, nodeClasses & nodeClass);
}

void AttributeFields::load(const ZuVideNode *node)
{
    browseName->setQualifiedName(node->browseName());
    displayName->setLocalizedText(node->displayName());
    m_pDescription->setLocalizedText(node->description());
    m_pWriteMask->setNewMask(node->writeMask());
    // Set after the write mask, whose change also reaches this field and could replace the user
    // mask. When both are equal, there is nothing of its own to set.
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
    // Passes the access level on directly, before the user's own level is set, so that this order
    // does not depend on the signal.
    m_pUserAccessLevel->sltReceivedAccessLevel(node->accessLevel());
    m_pUserAccessLevel->setNewMask(node->userAccessLevel());
    m_pSamplingInterval->setText(QString::number(node->minimumSamplingInterval()));
    m_pHistorizing->setChecked(node->historizing());
    m_pExecutable->setChecked(node->executable());
    m_pUserExecutable->setChecked(node->userExecutable());
    // Must stay last, as it reads back what the fields made of the node. An interval of 1234.5678
    // is shown as 1234.57, since QString::number() gives six digits; both this reading and the
    // next yield 1234.57, so the attribute counts as unedited and the node keeps its exact value.
    m_loaded = values();
}

NodeAttributes AttributeFields::values() const
{
    // Dimensions that cannot be read as entered count as unedited once a node is loaded, instead
    // of replacing the stored ones.
    const bool keepsDimensions = m_loaded && !m_pArrayDimensions->isValid();
    NodeAttributes now{ .browseName = browseName->qualifiedName(),
                        .displayName = displayName->localizedText(),
                        .description = m_pDescription->localizedText(),
                        .writeMask = m_pWriteMask->maskValue(),
                        .userWriteMask = m_pUserWriteMask->maskValue(),
                        .isAbstract = m_pIsAbstract->isChecked(),
                        .symmetric = m_pSymmetric->isChecked(),
                        .inverseName = m_pInverseName->localizedText(),
                        .containsNoLoops = m_pContainsNoLoops->isChecked(),
                        .eventNotifier = quint8(m_pEventNotifier->maskValue()),
                        .dataTypeId = dataType->nodeId(),
                        .arrayDimensions = keepsDimensions ? m_loaded->arrayDimensions
                                                           : m_pArrayDimensions->arrayDimensions(),
                        .valueRank = valueRank->text().toInt(),
                        .value = value->value(),
                        .accessLevel = quint8(m_pAccessLevel->maskValue()),
                        .userAccessLevel = quint8(m_pUserAccessLevel->maskValue()),
                        .minimumSamplingInterval = m_pSamplingInterval->text().toDouble(),
                        .historizing = m_pHistorizing->isChecked(),
                        .executable = m_pExecutable->isChecked(),
                        .userExecutable = m_pUserExecutable->isChecked() };
    // The trimming needs the loaded names to tell new ones from those that were there. Before
    // load(), default attributes take their place.
    now.trimNewNames(m_loaded.value_or(NodeAttributes()));
    return now;
}

UaQualifiedName AttributeFields::enteredBrowseName() const
{
    return values().browseName;
}

bool AttributeFields::hasNewBrowseName() const
{
    return enteredBrowseName() != m_loaded->browseName;
}

bool AttributeFields::hasEmptiedName() const
{
    const NodeAttributes now = values();
    // Counts only a name that had text when it was loaded. A node that came without a display name
    // is not reported for it.
    return (now.browseName.name().isEmpty() && !m_loaded->browseName.name().isEmpty())
        || (now.displayName.text().isEmpty() && !m_loaded->displayName.text().isEmpty());
}

bool AttributeFields::changesFollowers() const
{
    using enum Attribute;
    // One of the four is enough. An edited rank or description alone gives false.
    return values().changesSince(*m_loaded) & (BrowseName | DisplayName | DataType | Value);
}

bool AttributeFields::becomesAbstract() const
{
    // Only the step from concrete to abstract counts, not a type that was abstract already.
    return m_pIsAbstract->isChecked() && !m_loaded->isAbstract;
}

ValueShape AttributeFields::editedShape(const ZuVideNode *variable) const
{
    const NodeAttributes now = values();
    // Starts from the variable's own attributes and lays only the edited ones over them, so the
    // variable may be another node than the loaded one. If just the rank was edited, the data type
    // remains that of the variable.
    NodeAttributes edited = NodeAttributes::of(variable);
    edited.take(now.changesSince(*m_loaded), now);
    return ValueShape::of(edited);
}

bool AttributeFields::takesValueOf(const ZuVideNode *node) const
{
    const NodeAttributes now = values();
    const ValueShape shape = editedShape(node);
    // All four must hold: the class has a value, the user did not edit it, the node would lose it
    // with the new shape, and the value in the field does not fit that shape either. The shape is
    // that of the given node with the edits applied.
    return (node->nodeClass() & NodeClasses::Values)
        && !(now.changesSince(*m_loaded) & Attribute::Value) && losesValue(node, shape)
        && !valueFits(now.value, shape.dataType, shape.valueRank);
}

/// The two fields need not agree: the dimensions that were entered count, else the rank.
static AttributeMask makeConsistent(NodeAttributes &now, AttributeMask changed,
                                    const ZuVideNode *node)
{
    if (changed & Attribute::ArrayDimensions) {
        now.valueRank = rankWithDimensions(now.valueRank, now.arrayDimensions);
        // The rank derived from the dimensions is compared with the node's. setFlag() also clears
        // the flag when they agree, so a rank that the user edited is then not written.
        changed.setFlag(Attribute::ValueRank, now.valueRank != node->valueRank());
    } else if ((changed & Attribute::ValueRank)
               && now.valueRank != node->arrayDimensions().size()) {
        // Reached when the rank was edited but the dimensions were not. With dimensions 3 and 4,
        // the list has two entries: rank 2 keeps them, while rank 1 or -1 clears them and marks
        // them as changed.
        now.arrayDimensions.clear();
        changed |= Attribute::ArrayDimensions;
    }
    return changed;
}

bool AttributeFields::fillBaseNode(ZuVideNode *node)
{
    NodeAttributes now = values();
    // Without load(), the comparison is with default attributes, so a new node receives whatever
    // differs from these. The class mask keeps out fields whose attribute this node does not have.
    AttributeMask changed = now.changesSince(m_loaded.value_or(NodeAttributes()))
        & AttributeInfo::ofClass(node->nodeClass());
    // Later calls then write only what is edited after this one. Stored before makeConsistent()
    // alters the copy, because the fields go on showing what was entered.
    if (m_loaded)
        m_loaded = now;
    // Has to run before applyChanges(), as it compares with the rank and dimensions that the node
    // still has.
    changed = makeConsistent(now, changed, node);
    applyChanges(node, now, changed);
    return changed;
}
