/*
 * Keeps the fields of a node form in step while the user edits them. Slots put a change into
 * m_fields, mostly through m_linked, which works out what else has to change there, and follow()
 * shows the difference in the widgets. Names take another path: two flags tell whether DisplayName
 * and BrowseName still follow the Name, and once cleared they stay so. Signals do not bring node
 * class, reference type and names into m_fields, so the methods that need them read them from the
 * form first.
 */
#include "fieldrules.h"

#include "core/symbolicnamevalidator.h"
#include "core/trace.h"
#include "documents/formfields.h"
#include "documents/formvalues.h"
#include "nodes/placeholders.h"

using namespace Qt::StringLiterals;

/// The node has its value also where no editor shows it.
static ChildAttributes shownFields(const NodeForm &form, const ZuVideNode *node)
{
    const FormValues values = FormValues::of(form);
    ChildAttributes fields;
    static_cast<NodeAttributes &>(fields) = values;
    fields.nodeClass = form.nodeClass->nodeClass();
    fields.storedSymbolicName = values.name;
    fields.referenceTypeId = values.referenceType;
    fields.typeDefinitionId = values.typeDefinition;
    fields.modellingRuleId = values.modellingRule;
    if (node)
        fields.value = node->value();
    return fields;
}

// Whether a name follows is decided once, from what the form shows now, so the form has to be
// filled before. m_linked changes m_fields itself, while m_loaded is a copy that keeps the first
// state.
FieldRules::FieldRules(NodeForm *form, const ZuVideNode *node)
    : m_pForm(form)
    , m_fields(shownFields(*form, node))
    , m_linked(m_fields)
    , m_loaded(m_fields)
    , m_strDisplayText(m_fields.displayName.text())
    , m_bDisplayNameFollows(
          SymbolicNameValidator::isMadeFrom(m_fields.storedSymbolicName, m_strDisplayText))
    , m_bBrowseNameFollows(SymbolicNameValidator::isMadeFrom(m_fields.storedSymbolicName,
                                                             m_fields.browseName.name()))
{
    connect(form->name, &QLineEdit::textChanged, this, &FieldRules::sltNameEdited);
    connect(form->displayName, &DialogWidgetLocalizedText::textEdited, this,
            &FieldRules::sltDisplayNameEdited);
    connect(form->browseName, &DialogWidgetQualifiedName::textEdited, this,
            &FieldRules::unlinkBrowseName);
    connect(form->modellingRule, &QComboBox::currentIndexChanged, this,
            &FieldRules::sltModellingRuleChanged);
    connect(form->dataType, &DialogWidgetType::sigNodeIdChanged, this,
            [this](const UaNodeId &id) { follow([&] { m_linked.setDataType(id); }); });
    connect(form->valueRank, &QComboBox::currentIndexChanged, this,
            [this] { follow([this] { m_linked.setValueRank(m_pForm->valueRank->valueRank()); }); });
    connect(form->arrayDimensions, &DialogWidgetArrayDimensions::sigArrayDimensionsChanged, this,
            [this](const QList<quint32> &dimensions) {
                follow([&] { m_linked.setArrayDimensions(dimensions); });
            });
    connect(form->value, &DialogWidgetValue2::valueChanged, this, &FieldRules::sltValueChanged);
    connect(form->accessLevel, &DialogWidgetMask::sigMaskChanged, this,
            &FieldRules::sltAccessLevelEdited);
    connect(form->userAccessLevel, &DialogWidgetMask::sigMaskChanged, this, [this, form] {
        m_fields.accessLevel = quint8(form->accessLevel->maskValue());
        m_fields.userAccessLevel = quint8(form->userAccessLevel->maskValue());
    });
}

/// As in a row: the UserAccessLevel follows while both are equal, and else only loses the bits that
/// the AccessLevel loses.
void FieldRules::sltAccessLevelEdited(int level)
{
    DialogWidgetUserAccessLevel *userLevel = m_pForm->userAccessLevel;
    userLevel->sltReceivedAccessLevel(quint32(level));
    // With an AccessLevel of 7 and a UserAccessLevel of 3 in m_fields, a new level of 5 gives 3 &
    // 5 = 1, and one of 15 leaves 3.
    if (m_fields.userAccessLevel != m_fields.accessLevel)
        userLevel->setNewMask(m_fields.userAccessLevel & quint32(level));
}

// Runs the change at once and compares m_fields with a copy from before to find what to show. So
// the change has to write to m_fields, directly or through m_linked, or the widgets learn nothing
// of it.
template <typename Change>
void FieldRules::follow(Change change)
{
    const ChildAttributes before = m_fields;
    change();
    const AttributeMask changed = m_fields.changesSince(before);
    // Showing a field must not count as choosing it: the signals of both widgets lead back into
    // follow().
    const QSignalBlocker rankNotChosen(m_pForm->valueRank);
    const QSignalBlocker notEntered(m_pForm->arrayDimensions);
    if (changed & Attribute::DataType)
        showDataType();
    if (changed & Attribute::ValueRank)
        m_pForm->valueRank->setValueRank(m_fields.valueRank);
    // What is being typed may read otherwise.
    if (m_pForm->arrayDimensions->arrayDimensions() != m_fields.arrayDimensions)
        m_pForm->arrayDimensions->setArrayDimensions(m_fields.arrayDimensions);
    // An edit that leaves type and rank as they are ends here, so the value editor is not
    // rewritten while the user types in it.
    if (!(changed & (Attribute::DataType | Attribute::ValueRank)))
        return;
    m_pForm->value->setDataType(m_fields.dataTypeId);
    m_pForm->value->setValueRank(m_fields.valueRank);
    // An editor that stays keeps its text, which may mean something else now; a new one starts
    // empty.
    m_pForm->value->setValue(m_fields.value);
    if (m_loaded.value.type() == UaValue::Null)
        m_pForm->value->letClear();
}

void FieldRules::showDataType()
{
    // Without the blocker, showing the type would start another follow() through sigNodeIdChanged.
    const QSignalBlocker notChosen(m_pForm->dataType);
    m_pForm->dataType->setNodeId(m_fields.dataTypeId);
    if (!ZuVideNode::findNode(m_fields.dataTypeId))
        m_pForm->dataType->setMissingType(m_fields.dataTypeId);
}

// --- Types ---

void FieldRules::typeDefinitionChosen(const UaNodeId &id, const ZuVideNode *declaration)
{
    m_fields.nodeClass = m_pForm->nodeClass->nodeClass();
    m_fields.referenceTypeId = m_pForm->referenceType->nodeId();
    const ZuVideNode *parent = m_pForm->parentNode->parentNode();
    const bool isInFolder = parent && parent->typeDefinitionId() == BaseNodeId::FolderType;
    // Under a parent of FolderType the reference type handed over is Organizes, else, also without
    // a parent, HasComponent. The form then shows what m_linked made of it.
    m_linked.setTypeDefinition(id, isInFolder ? BaseNodeId::Organizes : BaseNodeId::HasComponent);
    m_pForm->referenceType->setNodeId(m_fields.referenceTypeId);
    const ZuVideNode *type = ZuVideNode::findNode(id);
    if (type && m_fields.nodeClass == ZuVideNode::Variable)
        fitToType(type, declaration);
}

void FieldRules::referenceTypeChosen(const UaNodeId &id)
{
    m_fields.nodeClass = m_pForm->nodeClass->nodeClass();
    m_linked.setReferenceType(id);
}

void FieldRules::fitToType(const ZuVideNode *type, const ZuVideNode *declaration)
{
    // Taken before the fitting, since the message below needs the former data type.
    const VariableShape shown = m_linked.shape(declaration);
    VariableShape fitted;
    follow([&] {
        m_linked.fitToType(declaration);
        fitted = m_linked.shape(declaration);
        // Part of the change, so that the chooser has its new roots before follow() shows the data
        // type.
        NodeForm::setRoots(m_pForm->dataType, fitted.dataTypeBound());
    });
    showDataType(); // other roots may have changed it
    m_pForm->valueRank->setEnabled(true);
    m_pForm->arrayDimensions->setEnabled(true);
    m_pForm->restrictValueRank(fitted.valueRankBound());

    const ZuVideNode *before = ZuVideNode::findNode(shown.dataType);
    const ZuVideNode *now = ZuVideNode::findNode(fitted.dataType);
    // The message is for a data type that does not survive the fitting to the VariableType. Both
    // data types have to be found, since it names them.
    if (before && now && shown.fittedToType().dataType != shown.dataType) {
        Trace::writeLine(u"%1 does not allow the DataType %2. The DataType is set to %3."_s.arg(
                             type->displayName().text(), before->displayName().text(),
                             now->displayName().text()),
                         Trace::Info);
    }
}

void FieldRules::sltValueChanged()
{
    follow([this] {
        // Text that is not valid is passed on as Null, with isBlank() beside it to tell an empty
        // field. Both calls share one follow(), so their changes are shown together.
        m_linked.setValue(m_pForm->value->isValid() ? m_pForm->value->value() : UaValue(),
                          m_pForm->value->isBlank());
        m_linked.setListLength(m_pForm->value->arrayDimensions());
    });
}

// --- Names ---

void FieldRules::sltNameEdited(const QString &name)
{
    const UaNodeId rule = m_pForm->modellingRule->modellingRuleId();
    const QString text
        = isRuleOpen() && Placeholders::isRule(rule) ? Placeholders::withBrackets(name) : name;
    // The names from which the former one was made come back with it.
    const bool isFormer = name == m_loaded.storedSymbolicName && rule == m_loaded.modellingRuleId;
    // Say MainPump was loaded with the DisplayName Main Pump, which follows, and without a
    // placeholder rule. Typing MainPump1 makes the DisplayName MainPump1, and deleting the 1
    // brings Main Pump back.
    if (m_bDisplayNameFollows)
        setDisplayText(isFormer ? m_loaded.displayName.text() : text);
    if (m_bBrowseNameFollows)
        m_pForm->browseName->setName(isFormer ? m_loaded.browseName.name() : text);
}

void FieldRules::setDisplayText(const QString &text)
{
    // Stored first: should setText() be reported as an edit, sltDisplayNameEdited() finds the same
    // text and the name keeps following.
    m_strDisplayText = text;
    m_pForm->displayName->setText(text);
}

void FieldRules::sltDisplayNameEdited(const QString &text)
{
    if (text != m_strDisplayText)
        m_bDisplayNameFollows = false;
}

bool FieldRules::isRuleOpen() const
{
    const QWidget *rule = m_pForm->modellingRule;
    // isEnabledTo() leaves the state of the form itself out. isHidden() asks whether the field was
    // hidden; isVisible() would also be false while the window is not shown yet.
    return rule->isEnabledTo(m_pForm) && !rule->isHidden();
}

void FieldRules::sltModellingRuleChanged()
{
    // A name that is fixed is that of another declaration.
    if (!isRuleOpen() || !m_pForm->browseName->isEnabledTo(m_pForm))
        return;
    // Read from the form now, as edits of the names do not reach m_fields, and the new rule may
    // change them there.
    m_fields.storedSymbolicName = m_pForm->name->text();
    m_fields.browseName.setName(m_pForm->browseName->name());
    m_fields.displayName.setText(m_pForm->displayName->text());
    m_linked.setModellingRule(m_pForm->modellingRule->modellingRuleId());
    if (m_fields.displayName.text() != m_pForm->displayName->text())
        setDisplayText(m_fields.displayName.text());
    m_pForm->browseName->setName(m_fields.browseName.name());
}
