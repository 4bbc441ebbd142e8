/*
 * Collects the entries for a new node, checks them and creates the node below the given parent. A
 * change of reference type may set the node class, and both end in sltNodeClassChanged(), which
 * shows, hides and re-roots the dependent fields. attempt() runs the checks, creates and fills the
 * node, adds its references and reports it with modelModified(). Failures travel as message
 * strings, where an empty one means success. The choices in the base settings are read by the
 * constructor and written back by the destructor.
 */
#include "dialognodemanagement.h"

#include "core/incrementname.h"
#include "core/quorvanesettings.h"
#include "nodes/awaitedreferences.h"
#include "nodes/formernodeids.h"
#include "nodes/nodeclasses.h"
#include "services/checks/childnames.h"
#include "services/checks/endlesspart.h"
#include "services/checks/typenames.h"
#include "services/edits/referenceediting.h"
#include "services/instances/instantiator.h"
#include "widgets/choosers/dialogwidgettype.h"
#include "widgets/darklabel.h"
#include "widgets/fields/dialogwidgetlocalizedtext.h"
#include "widgets/fields/dialogwidgetnodeclass.h"
#include "widgets/fields/dialogwidgetnodeid.h"
#include "widgets/fields/dialogwidgetqualifiedname.h"
#include "widgets/values/dialogwidgetvalue.h"

#include <QCheckBox>
#include <QComboBox>
#include <QFormLayout>
#include <QLineEdit>

using namespace Qt::StringLiterals;

static constexpr auto settingsGroup = "NodeManagement"_L1;
static constexpr auto nodeClassKey = "NodeManagementCombo"_L1;
static constexpr auto sameNameKey = "NodeManagementSameName"_L1;
static constexpr auto autoNodeIdKey = "NodeManagementAutoNodeId"_L1;
static constexpr auto modellingRuleKey = "NodeManagementModellingRule"_L1;
static constexpr auto modelParentKey = "NodeManagementModelParent"_L1;
// Serves both as the data of the first entry and as the default of the setting, so findData()
// finds that entry when nothing was stored.
static constexpr auto noModellingRule = "0:0"_L1;

DialogNodeManagement::DialogNodeManagement(ZuVideNode *node, QWidget *parent)
    : AttemptDialog(parent)
    , m_pNode(node)
    , m_pForm(new QFormLayout)
    , m_pNodeClass(new DialogWidgetNodeClass)
    , m_pSameName(new QCheckBox(tr("Use same string for browse name and display name")))
    , m_pAutoNodeId(new QCheckBox(tr("NodeId generated")))
    , m_pReferenceType(new DialogWidgetType(ZuVideNode::findNode(BaseNodeId::References)))
    , m_pModelParent(new QCheckBox(tr("ModelParent")))
    , m_pTypeDefinition(new DialogWidgetType(ZuVideNode::findNode(BaseNodeId::BaseObjectType)))
    , m_pModellingRule(new QComboBox)
    , m_pNodeId(new DialogWidgetNodeId)
{
    setWindowTitle(tr("Add Node"));
    initLayout();
    initModellingRules();
    // Runs after initModellingRules(), because the stored rule is looked up among the entries, and
    // before initConnections(), so that restoring values does not yet trigger the slots. The two
    // slot calls at the end of the constructor then bring the dependent fields in line once.
    readSettings();
    initConnections();
    // Replaces the initial reference type before sltReferenceChanged() runs below, which then
    // treats the new node as a subtype of the parent.
    if (node->nodeClass() == ZuVideNode::ReferenceType)
        m_pReferenceType->setNodeId(BaseNodeId::HasSubtype);
    sltCheckAutoNodeIdChanged();
    sltReferenceChanged();
}

DialogNodeManagement::~DialogNodeManagement()
{
    writeSettings();
    // The child widgets are deleted in the QWidget destructor, when m_attributes is already
    // destroyed, while connections to this object last until the QObject destructor. A late signal
    // would run sltReferenceChanged() on members that are gone.
    m_pReferenceType->disconnect(this); // it takes a typed name when it loses the focus
}

void DialogNodeManagement::initLayout()
{
    m_pNodeClass->setObjectName("nodeClass"_L1);
    m_pReferenceType->setObjectName("referenceType"_L1);
    m_pTypeDefinition->setObjectName("typeDefinition"_L1);
    m_pModellingRule->setObjectName("modellingRule"_L1);
    m_pNodeId->setObjectName("NodeId"_L1);

    m_pForm->addRow(new DarkLabel(tr("Base Settings")));
    m_pForm->addRow(tr("NodeClass"), m_pNodeClass);
    m_pForm->addRow(m_pSameName);
    m_pForm->addRow(m_pAutoNodeId);
    m_pForm->addRow(tr("Reference Type"), m_pReferenceType);
    m_pForm->addRow(tr("ModelParent"), m_pModelParent);
    m_pForm->addRow(tr("Type Definition"), m_pTypeDefinition);
    m_pForm->addRow(tr("Modelling Rule"), m_pModellingRule);
    m_pForm->addRow(new DarkLabel(tr("Standard Attributes")));
    m_pForm->addRow(tr("NodeId"), m_pNodeId);
    // Has to exist before initConnections() and before the slots run, since they dereference it
    // without a test.
    m_attributes.emplace(m_pForm);
    m_pForm->labelForField(m_pNodeClass)->setMinimumWidth(120);
    m_pAddButton = setForm(m_pForm, tr("Add Node"));
}

void DialogNodeManagement::initModellingRules()
{
    // The null id appended with this entry keeps box and list at the same index. Every later entry
    // must be appended to both as well, because modellingRule() looks up the id by the row.
    m_pModellingRule->addItem(tr("NoModellingRule"), QString(noModellingRule));
    m_lstModellingRules.append(UaNodeId());
    const ZuVideNode *type = ZuVideNode::findNode(BaseNodeId::ModellingRuleType);
    if (!type)
        return;
    // The rules are found from their type: a HasTypeDefinition reference leads from an instance to
    // its type, so the source of each such reference is a rule.
    for (const QPointer<UaReference> &reference : type->references()) {
        const ZuVideNode *rule = reference->source();
        if (!rule || reference->referenceType() != BaseNodeId::HasTypeDefinition)
            continue;
        m_pModellingRule->addItem(rule->displayName().text(), rule->nodeId().toString());
        m_lstModellingRules.append(rule->nodeId());
    }
}

void DialogNodeManagement::initConnections()
{
    using Self = DialogNodeManagement;
    connect(m_pNodeClass, &DialogWidgetNodeClass::currentIndexChanged, this,
            &Self::sltNodeClassChanged);
    connect(m_pReferenceType, &DialogWidgetType::sigNodeIdChanged, this,
            &Self::sltReferenceChanged);
    connect(m_pAutoNodeId, &QCheckBox::toggled, this, &Self::sltCheckAutoNodeIdChanged);
    connect(m_attributes->browseName, &DialogWidgetQualifiedName::textEdited, this,
            &Self::sltBrowseNameEdited);
    connect(m_attributes->displayName, &DialogWidgetLocalizedText::textEdited, this,
            &Self::sltDisplayNameEdited);
    connect(m_attributes->value, &DialogWidgetValue::sigChange, this, &Self::sltAdjust);
}

void DialogNodeManagement::readSettings()
{
    SettingsStore settings;
    settings.beginGroup(settingsGroup);
    m_pNodeClass->setNodeClass(ZuVideNode::NodeClass(settings.value(nodeClassKey).toInt()));
    // A stored NoClass is replaced, so that the dialog opens with a class that can be created.
    if (m_pNodeClass->nodeClass() == ZuVideNode::NoClass)
        m_pNodeClass->setNodeClass(ZuVideNode::Object);
    m_pSameName->setChecked(settings.value(sameNameKey, true).toBool());
    m_pAutoNodeId->setChecked(settings.value(autoNodeIdKey, true).toBool());
    m_pModelParent->setChecked(settings.value(modelParentKey, true).toBool());
    const QString rule = settings.value(modellingRuleKey, noModellingRule).toString();
    // A stored rule that is not offered gives index -1, which leaves nothing chosen;
    // modellingRule() then returns a null id.
    m_pModellingRule->setCurrentIndex(m_pModellingRule->findData(rule));
}

void DialogNodeManagement::writeSettings() const
{
    SettingsStore settings;
    settings.beginGroup(settingsGroup);
    settings.setValue(nodeClassKey, int(m_pNodeClass->nodeClass()));
    settings.setValue(sameNameKey, m_pSameName->isChecked());
    settings.setValue(autoNodeIdKey, m_pAutoNodeId->isChecked());
    settings.setValue(modelParentKey, m_pModelParent->isChecked());
    // Stores the id rather than the row, since the rows depend on the references found when the
    // dialog is opened.
    settings.setValue(modellingRuleKey, m_pModellingRule->currentData().toString());
}

// --- Fields that follow others ---

void DialogNodeManagement::sltNodeClassChanged()
{
    const ZuVideNode::NodeClass nodeClass = m_pNodeClass->nodeClass();
    m_pForm->setRowVisible(m_pTypeDefinition, nodeClass & NodeClasses::Instances);
    m_pForm->setRowVisible(m_pModellingRule, nodeClass & NodeClasses::Members);
    m_attributes->showRowsOf(nodeClass);
    // The offered type definitions depend on the class and on the reference type, so they are
    // worked out here, where changes of both arrive.
    rootTypeDefinitions(m_pReferenceType->nodeId() == BaseNodeId::HasProperty);
    sltAdjust();
}

void DialogNodeManagement::rootTypeDefinitions(bool isProperty)
{
    // A Variable below HasProperty gets PropertyType, a Variable below another reference
    // BaseDataVariableType, and every other class BaseObjectType.
    UaNodeId root = BaseNodeId::BaseObjectType;
    if (m_pNodeClass->nodeClass() == ZuVideNode::Variable)
        root = isProperty ? BaseNodeId::PropertyType : BaseNodeId::BaseDataVariableType;
    // std::exchange() stores the new root and returns the former one, so the field is re-rooted
    // only on a real change. Going from Object to Method keeps BaseObjectType and leaves the field
    // alone. The initial m_typeRoot matches the root given to the field in the constructor.
    if (std::exchange(m_typeRoot, root) != root)
        m_pTypeDefinition->setRootNode(ZuVideNode::findNode(root));
}

void DialogNodeManagement::sltReferenceChanged()
{
    m_pForm->setRowVisible(m_pModelParent, makesPart());
    if (m_pReferenceType->nodeId() == BaseNodeId::HasSubtype)
        setNodeClassBox();
    else if (m_pReferenceType->nodeId() == BaseNodeId::HasProperty)
        m_pNodeClass->setNodeClass(ZuVideNode::Variable);
    // Called explicitly because the class may have stayed the same: a Variable that goes from
    // HasComponent to HasProperty keeps its class but needs PropertyType as the new root.
    sltNodeClassChanged();
}

/// For a subtype of the parent.
void DialogNodeManagement::setNodeClassBox()
{
    // A parent that is no type leaves the chosen class as it is.
    if (m_pNode->nodeClass() & NodeClasses::Types)
        m_pNodeClass->setNodeClass(m_pNode->nodeClass());
    // The subtype starts with the data type and value rank of its parent; the user can still
    // change both.
    if (m_pNode->nodeClass() == ZuVideNode::VariableType) {
        m_attributes->dataType->setNodeId(m_pNode->dataTypeId());
        m_attributes->valueRank->setText(QString::number(m_pNode->valueRank()));
    }
}

void DialogNodeManagement::sltCheckAutoNodeIdChanged()
{
    // Only the identifier is switched off. The namespace index of this field is still needed, as
    // it decides in which model a generated NodeId is created.
    if (m_pAutoNodeId->isChecked())
        m_pNodeId->disableIdentifier();
    else
        m_pNodeId->enableIdentifier();
}

void DialogNodeManagement::sltBrowseNameEdited(const QString &name)
{
    if (m_pSameName->isChecked())
        m_attributes->displayName->setText(name);
}

void DialogNodeManagement::sltDisplayNameEdited()
{
    if (m_pSameName->isChecked())
        m_attributes->browseName->setName(m_attributes->displayName->text());
}

void DialogNodeManagement::sltAdjust()
{
    // The constructor gets here through the slots before the dialog is shown, when there is
    // nothing to resize yet.
    if (!isVisible())
        return;
    // Makes the layout take in the rows just shown or hidden, so that the size hint below is
    // current.
    layout()->activate();
    // The width only grows, while the height follows the hint in both directions. A dialog 500
    // wide with a hint of 400 by 300 becomes 500 by 300.
    resize(qMax(width(), sizeHint().width()), sizeHint().height());
}

UaNodeId DialogNodeManagement::modellingRule() const
{
    // value() returns a null id for index -1, so no choice and the first entry both mean that
    // there is no rule.
    return m_lstModellingRules.value(m_pModellingRule->currentIndex());
}

void DialogNodeManagement::setModellingRule(const UaNodeId &rule)
{
    m_pModellingRule->setCurrentIndex(int(m_lstModellingRules.indexOf(rule)));
}

// --- Adding ---

/// Whether the parent can be the model parent of the new node.
bool DialogNodeManagement::makesPart() const
{
    const UaNodeId type = m_pReferenceType->nodeId();
    // Compares the ids themselves; a subtype of HasComponent does not count.
    return type == BaseNodeId::HasProperty || type == BaseNodeId::HasComponent;
}

bool DialogNodeManagement::getsModelParent() const
{
    // The box keeps its state while its row is hidden, so a tick alone is not enough.
    return makesPart() && m_pModelParent->isChecked();
}

QString DialogNodeManagement::checkDialog() const
{
    if (m_attributes->enteredBrowseName().name().isEmpty())
        return tr("Failed: No browse name specified.");
    if (m_pReferenceType->nodeId().isNull())
        return tr("Failed: No reference type specified.");
    if (m_pNodeId->nodeId() == m_pNode->nodeId())
        return tr("Failed: Source and target identical.");
    // An identifier is demanded only when the user has to supply it.
    if (!m_pAutoNodeId->isChecked() && (m_pNodeId->nodeId().isNull() || !m_pNodeId->isValid()))
        return tr("Failed: Missing parameter NodeId.");
    return checkNewNode();
}

QString DialogNodeManagement::checkNewNode() const
{
    const ZuVideNode *referenceType = ZuVideNode::findNode(m_pReferenceType->nodeId());
    if (!referenceType)
        return tr("Failed: Reference type not found.");
    if (referenceType->isAbstract())
        return tr("Failed: Selected reference type is abstract.");
    // A generated NodeId is not known yet at this point, so this test and the next apply to an
    // entered one only.
    if (!m_pAutoNodeId->isChecked() && ZuVideNode::findNode(m_pNodeId->nodeId()))
        return tr("Failed: NodeId already exists.");
    if (!m_pAutoNodeId->isChecked() && AwaitedReferences::isReserved(m_pNodeId->nodeId()))
        return tr("Failed: A model names this NodeId for a node that is missing.");

    const quint16 model = m_pNodeId->namespaceIndex();
    // From here on each check runs only if the ones before it found nothing, so the user sees the
    // first obstacle. The order goes from the model as a whole to the name of the single node.
    QString failure = checkUnlocked({ model });
    // The parent is checked against the model of the new node only when it is going to be its
    // model parent.
    if (failure.isEmpty() && getsModelParent())
        failure = checkUsable(m_pNode->nodeId(), model);
    if (failure.isEmpty())
        failure = checkDataType(model);
    // Null stands for a node that does not exist yet, so no node is passed as the one being
    // renamed.
    return failure.isEmpty() ? checkName(nullptr, m_pNode, m_pReferenceType->nodeId(), model)
                             : failure;
}

QString DialogNodeManagement::checkDataType(quint16 model) const
{
    // For other classes the data type is not part of the node, so its entry must not cause a
    // failure.
    if (!(m_pNodeClass->nodeClass() & NodeClasses::Values))
        return {};
    return checkUsable(m_attributes->dataType->nodeId(), model);
}

QString DialogNodeManagement::checkName(const ZuVideNode *node, ZuVideNode *parent,
                                        const UaNodeId &referenceType, quint16 model) const
{
    const ZuVideNode::NodeClass nodeClass = m_pNodeClass->nodeClass();
    const UaQualifiedName name = m_attributes->enteredBrowseName();
    // A type is compared with other types by name and returns here; the checks on the children of
    // a parent are for the remaining classes.
    if (nodeClass & NodeClasses::Types) {
        return isTypeNameTaken(name, {}, model, node)
            ? tr("Failed: Another type is named %1.").arg(name.name())
            : QString();
    }
    if (!parent)
        return {};
    // Describes the child as it would be, which lets both checks below run without creating or
    // changing a node.
    const PlannedChild child{ .node = node,
                              .nodeClass = nodeClass,
                              .browseName = name,
                              .referenceType = referenceType,
                              .typeDefinition = m_pTypeDefinition->nodeId(),
                              .dataType = m_attributes->dataType->nodeId(),
                              .modellingRule = modellingRule() };
    QString obstacle = ChildNames::obstacleFor(parent, { child });
    if (obstacle.isEmpty())
        obstacle = EndlessPart::obstacle(parent, parent->superType(), { child });
    return obstacle.isEmpty() ? QString() : tr("Failed: %1").arg(obstacle);
}

QString DialogNodeManagement::attempt()
{
    // All checks come before createInstance(), so a rejected entry leaves no node behind.
    if (QString failure = checkDialog(); !failure.isEmpty())
        return failure;
    const ZuVideNode::NodeClass nodeClass = m_pNodeClass->nodeClass();
    // For a generated NodeId only the namespace index is taken from the field; the identifier
    // comes from findOrNext(), which is given the parent, the class and the browse name.
    const UaNodeId nodeId = m_pAutoNodeId->isChecked()
        ? FormerNodeIds::findOrNext(m_pNode->nodeId(), m_pNodeId->namespaceIndex(), nodeClass,
                                    m_attributes->enteredBrowseName().name())
        : m_pNodeId->nodeId();
    ZuVideNode *node = ZuVideNode::createInstance(nodeClass, nodeId);
    m_attributes->fillBaseNode(node);
    // The references need the id of an existing node, so they can fail only after it was created;
    // the node is then deleted again.
    if (QString failure = addReferences(node); !failure.isEmpty()) {
        delete node;
        return failure;
    }
    if (getsModelParent())
        node->setModelParent(m_pNode);
    if (nodeClass == ZuVideNode::DataType)
        Instantiator::describeStructures(nodeId.namespaceIndex());
    ReferenceEditing::markWithReferences(node);
    emit modelModified(m_pNode, node, true);
    return {};
}

QString DialogNodeManagement::addReferences(ZuVideNode *node)
{
    QString failure = addReference(m_pNode, node->nodeId(), m_pReferenceType->nodeId());
    if (!failure.isEmpty())
        return failure;
    // Prepares the fields for the next node. This cannot alter the current one, because attempt()
    // has called fillBaseNode() before. If the first reference fails, the method has returned
    // already and the entered names stay.
    incrementNames();
    if (node->nodeClass() & NodeClasses::Instances)
        failure = addReference(node, m_pTypeDefinition->nodeId(), BaseNodeId::HasTypeDefinition);
    // Without a chosen rule the node gets no HasModellingRule reference at all, rather than one to
    // a null id.
    if (failure.isEmpty() && (node->nodeClass() & NodeClasses::Members)
        && !modellingRule().isNull())
        failure = addReference(node, modellingRule(), BaseNodeId::HasModellingRule);
    return failure;
}

void DialogNodeManagement::incrementNames()
{
    DialogWidgetQualifiedName *browseName = m_attributes->browseName;
    DialogWidgetLocalizedText *displayName = m_attributes->displayName;
    browseName->setName(incrementName(browseName->name()));
    // With the box ticked, the display name copies the new browse name; otherwise each name is
    // incremented from its own text, so they stay different.
    displayName->setText(m_pSameName->isChecked() ? browseName->name()
                                                  : incrementName(displayName->text()));
    browseName->setMarked();
}

#include "moc_dialognodemanagement.cpp"
