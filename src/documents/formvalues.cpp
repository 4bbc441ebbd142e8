/*
 * Finds what the user changed in a form and writes just that to the node. FormChanges compares two
 * readings of the fields, one from after loading and one from now. writeAttributes() turns the
 * difference into a mask, cuts it down to the node's class and applies it. The symbolic name comes
 * last, as it depends on the BrowseName that the node has by then.
 */
#include "formvalues.h"

#include "core/samevalue.h"
#include "documents/formfields.h"
#include "services/edits/nodeedit.h"
#include "services/values/attributechanges.h"

FormValues FormValues::of(const NodeForm &form)
{
    FormValues values;
    values.parent = form.parentNode->parentNode();
    values.referenceType = form.referenceType->nodeId();
    values.namespaceIndex = form.nodeNamespace->namespaceIndex();
    // Read in namespace 0, so that another namespace alone does not count as another identifier.
    values.identifier = form.nodeId->nodeId(0);
    values.name = form.name->text();
    values.typeDefinition = form.typeDefinition->nodeId();
    values.modellingRule = form.modellingRule->modellingRuleId();
    values.addVariableType = form.addVariableType->isChecked();

    values.displayName = form.displayName->localizedText();
    values.browseName = form.browseName->qualifiedName();
    values.description = form.description->localizedText();
    values.isAbstract = form.isAbstract->isChecked();
    values.symmetric = form.symmetric->isChecked();
    values.inverseName = form.inverseName->localizedText();
    values.eventNotifier = quint8(form.eventNotifier->maskValue());
    values.dataTypeId = form.dataType->nodeId();
    values.value = form.value->value();
    values.valueRank = form.valueRank->valueRank();
    values.arrayDimensions = form.arrayDimensions->arrayDimensions();
    values.accessLevel = quint8(form.accessLevel->maskValue());
    values.userAccessLevel = quint8(form.userAccessLevel->maskValue());
    values.historizing = form.historizing->isChecked();
    // Text that is no number, as in an empty field, gives 0.
    values.minimumSamplingInterval = form.minimumSamplingInterval->text().toDouble();
    return values;
}

FormChanges::FormChanges(FormValues now, std::optional<FormValues> loaded)
    : m_now(std::move(now))
    , m_loaded(std::move(loaded))
{
    const FormValues before = m_loaded.value_or(FormValues());
    m_now.trimNewNames(before);
    // Trimmed only if it differs: a loaded name that ends in a space is no change, while Pump
    // typed with a space after it becomes equal to a loaded Pump again.
    if (m_now.name != before.name)
        m_now.name = m_now.name.trimmed();
}

bool FormChanges::hasAny() const
{
    // changesSince() covers the attributes only. A field that FormValues adds to them has to be
    // listed here, or its edits go unnoticed.
    return !m_loaded || m_now.changesSince(*m_loaded) || has(&FormValues::parent)
        || has(&FormValues::referenceType) || has(&FormValues::namespaceIndex)
        || has(&FormValues::identifier) || has(&FormValues::name)
        || has(&FormValues::typeDefinition) || has(&FormValues::modellingRule)
        || has(&FormValues::addVariableType);
}

bool FormChanges::has(UaValue NodeAttributes::*field) const
{
    return !m_loaded || !isSameValue(m_now.*field, (*m_loaded).*field);
}

void FormChanges::writeAttributes(ZuVideNode *node, NodeEdit &edit) const
{
    constexpr AttributeMask names = Attribute::DisplayName | Attribute::BrowseName;
    constexpr AttributeMask typing = Attribute::DataType | Attribute::ValueRank;
    AttributeMask changed = m_now.changesSince(m_loaded.value_or(FormValues()))
        & AttributeInfo::ofClass(node->nodeClass());
    // For some types and ranks there is no editor: its Null is not the user's.
    if ((changed & typing) && m_now.value.type() == UaValue::Null)
        changed.setFlag(Attribute::Value, false);
    applyChanges(node, m_now, changed);

    if (changed & names)
        edit.touchWithFollowers(node);
    if (changed & (typing | Attribute::Value))
        edit.touch(node);
    if ((changed & Attribute::BrowseName) || has(&FormValues::name)) // a new one drops the other
        writeSymbolicName(node);
}

void FormChanges::writeSymbolicName(ZuVideNode *node) const
{
    const QString browseText = node->browseName().name();
    // An empty Name field stands for the BrowseName. A name equal to the BrowseName is then
    // removed again, so that Pump for both leaves nothing stored.
    node->setSymbolicName(m_now.name.isEmpty() ? browseText : m_now.name);
    if (node->storedSymbolicName() == browseText)
        node->setSymbolicName({});
}
