#include "fieldrules.h"

#include "core/symbolicnamevalidator.h"
#include "documents/formfields.h"
#include "nodes/placeholders.h"
#include "services/valuefit.h"
#include "services/variableshape.h"

FieldRules::FieldRules(NodeForm *form)
    : m_pForm(form)
    , m_loaded{ form->name->text(), form->displayName->text(), form->browseName->name(),
                form->modellingRule->modellingRuleId() }
    , m_value(form->value->value())
    , m_valueType(form->dataType->nodeId())
    , m_lstLoadedDimensions(form->arrayDimensions->arrayDimensions())
    , m_lstDimensions(m_lstLoadedDimensions)
    , m_strDisplayText(form->displayName->text())
    , m_bDisplayNameFollows(SymbolicNameValidator::isMadeFrom(form->name->text(), m_strDisplayText))
    , m_bBrowseNameFollows(
          SymbolicNameValidator::isMadeFrom(form->name->text(), form->browseName->name()))
{
    connect(form->name, &QLineEdit::textChanged, this, &FieldRules::sltNameEdited);
    connect(form->displayName, &DialogWidgetLocalizedText::textEdited, this,
            &FieldRules::sltDisplayNameEdited);
    connect(form->browseName, &DialogWidgetQualifiedName::textEdited, this,
            &FieldRules::unlinkBrowseName);
    connect(form->modellingRule, &QComboBox::currentIndexChanged, this,
            &FieldRules::sltModellingRuleChanged);
    connect(form->dataType, &DialogWidgetType::sigNodeIdChanged, this,
            &FieldRules::sltDataTypeChanged);
    connect(form->valueRank, &QComboBox::currentIndexChanged, this,
            &FieldRules::sltValueRankChanged);
    connect(form->arrayDimensions, &DialogWidgetArrayDimensions::sigArrayDimensionsChanged, this,
            &FieldRules::sltArrayDimenstionChanged);
    connect(form->value, &DialogWidgetValue2::valueChanged, this, &FieldRules::sltValueChanged);
    connect(form->accessLevel, &DialogWidgetMask::sigMaskChanged, this,
            [form](int level) { form->userAccessLevel->sltReceivedAccessLevel(quint32(level)); });
}

void FieldRules::sltNameEdited(const QString &name)
{
    const UaNodeId rule = m_pForm->modellingRule->modellingRuleId();
    const QString text
        = isRuleOpen() && Placeholders::isRule(rule) ? Placeholders::withBrackets(name) : name;
    // The names from which the former one was made come back with it.
    const bool isFormer = name == m_loaded.name && rule == m_loaded.rule;
    if (m_bDisplayNameFollows)
        setDisplayText(isFormer ? m_loaded.displayText : text);
    if (m_bBrowseNameFollows)
        m_pForm->browseName->setName(isFormer ? m_loaded.browseName : text);
}

void FieldRules::setDisplayText(const QString &text)
{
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
    return rule->isEnabledTo(m_pForm) && !rule->isHidden();
}

void FieldRules::sltModellingRuleChanged()
{
    // A name that is fixed is that of another declaration.
    if (!isRuleOpen() || !m_pForm->browseName->isEnabledTo(m_pForm))
        return;
    const UaNodeId rule = m_pForm->modellingRule->modellingRuleId();
    const QString name = m_pForm->browseName->name();
    const QString displayText = m_pForm->displayName->text();
    if (m_bDisplayNameFollows || displayText == name)
        setDisplayText(
            Placeholders::nameForRule(displayText, rule, m_loaded.displayText, m_loaded.rule));
    m_pForm->browseName->setName(
        Placeholders::nameForRule(name, rule, m_loaded.browseName, m_loaded.rule));
}

void FieldRules::sltDataTypeChanged()
{
    m_pForm->value->setDataType(m_pForm->dataType->nodeId());
    carryValueOver();
}

void FieldRules::sltValueRankChanged()
{
    const int rank = m_pForm->valueRank->valueRank();
    m_pForm->value->setValueRank(rank);
    carryValueOver();
    const QList<quint32> dimensions = m_pForm->arrayDimensions->arrayDimensions();
    const QSignalBlocker notEntered(m_pForm->arrayDimensions);
    m_pForm->arrayDimensions->setArrayDimensions(
        dimensionsForRank(rank, dimensions, m_lstDimensions));
}

void FieldRules::sltArrayDimenstionChanged(const QList<quint32> &dimensions)
{
    m_lstDimensions = dimensions;
    if (!dimensions.isEmpty())
        m_pForm->valueRank->setValueRank(int(dimensions.size()));
}

void FieldRules::sltValueChanged()
{
    m_value = m_pForm->value->isValid() ? m_pForm->value->value() : UaValue();
    m_valueType = m_pForm->dataType->nodeId();
    // The editor knows only one length.
    const QList<quint32> length = m_value.type() == UaValue::Null
        ? dimensionsForRank(1, {}, m_lstLoadedDimensions)
        : m_pForm->value->arrayDimensions();
    if (m_pForm->valueRank->valueRank() == 1
        && length != m_pForm->arrayDimensions->arrayDimensions())
        m_pForm->arrayDimensions->setArrayDimensions(length);
}

/// An editor that stays keeps its text, which may mean something else now; a new one starts empty.
void FieldRules::carryValueOver()
{
    m_pForm->value->setValue(carriedValue(m_value, m_valueType, m_pForm->dataType->nodeId(),
                                          m_pForm->valueRank->valueRank()));
}
