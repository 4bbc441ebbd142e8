/*
 * Edits the values of an enumeration in a table, with radio buttons above it that choose how the
 * values are numbered. showValues() creates the table model and checks the button that matches it;
 * a click on another button passes its numbering on to the model. The checks read the model's
 * entries, so showValues() must have run before them.
 */
#include "abstractenumerateddatatypedocument.h"

#include "core/usermessage.h"
#include "documents/formfields.h"
#include "tables/columnfit.h"
#include "tables/enumerateddatatypemodel.h"
#include "widgets/taborder.h"

#include <QBoxLayout>
#include <QButtonGroup>
#include <QRadioButton>

#include <limits>

AbstractEnumeratedDataTypeDocument::AbstractEnumeratedDataTypeDocument(QWidget *parent)
    : AbstractDataTypeDocument(parent)
    , m_pNumbering(new QButtonGroup(this))
{
    form()->toolBox->setItemText(NodeForm::ChildrenPage, tr("EnumValues"));
    addNumberingButtons();
}

void AbstractEnumeratedDataTypeDocument::addNumberingButtons()
{
    auto *row = new QHBoxLayout;
    form()->childrenLayout->insertLayout(0, row);
    const auto add = [this, row](const QString &text, EnumContent::Numbering numbering) {
        auto *button = new QRadioButton(text);
        // The numbering serves as the button's id: showValues() finds the button by it, and
        // idClicked hands it to the slot.
        m_pNumbering->addButton(button, numbering);
        row->addWidget(button);
        moveInTabOrder(button, form()->childrenTable);
    };
    add(tr("Ascending"), EnumContent::Ascending);
    add(tr("Mask"), EnumContent::Mask);
    add(tr("Gaps"), EnumContent::Gaps);
    row->addStretch();
    // idClicked comes only from clicks, so checking a button in showValues() does not renumber
    // anything.
    connect(m_pNumbering, &QButtonGroup::idClicked, this,
            &AbstractEnumeratedDataTypeDocument::sltNumberingChosen);
}

void AbstractEnumeratedDataTypeDocument::showValues(const EnumContent &content)
{
    form()->setParentEnabled(false);
    form()->setRowVisible(form()->isAbstract, false);
    // Only Enumeration itself offers the button; a new type has no node and hides it.
    form()->addSubtypeButton->setVisible(node() && node()->nodeId() == BaseNodeId::Enumeration);

    m_pTable = new EnumeratedDataTypeModel(content);
    showTable(m_pTable);
    ColumnFit::setWantedWidth(form()->childrenTable, EnumeratedDataTypeModelNode::Value, 90);
    ColumnFit::setWantedWidth(form()->childrenTable, EnumeratedDataTypeModelNode::Description, 260);
    m_pNumbering->button(content.numbering)->setChecked(true);
}

void AbstractEnumeratedDataTypeDocument::setValuesEnabled(bool enabled)
{
    for (QAbstractButton *button : m_pNumbering->buttons())
        button->setEnabled(enabled);
}

void AbstractEnumeratedDataTypeDocument::sltNumberingChosen(int numbering)
{
    clearSelection();
    // A click on the button that is already checked also arrives here and must not number the
    // values again.
    if (numbering != m_pTable->numbering())
        m_pTable->setNumbering(EnumContent::Numbering(numbering));
}

bool AbstractEnumeratedDataTypeDocument::checkBeforeAccept()
{
    if (!AbstractDataTypeDocument::checkBeforeAccept())
        return false;
    if (!m_pTable->entries().isEmpty())
        return true;
    UserMessage::showError(
        tr("Enumeration without enum values"),
        tr("No enum values are defined. Enumerations without enum values are not supported"));
    return false;
}

QString AbstractEnumeratedDataTypeDocument::refusal() const
{
    for (const EnumEntry &entry : m_pTable->entries()) {
        // The cast to qint32 changes a number that does not fit: 2147483648 becomes -2147483648
        // and is refused, while 2147483647 stays equal. A number outside the range is still
        // accepted if it equals the stored value, so an existing type that has one can be edited
        // further.
        if (entry.value != qint32(entry.value) && entry.value != entry.storedValue) {
            return tr("%1 has no room: the numbers of an enumeration end at %2.")
                .arg(entry.name.text(), QString::number(std::numeric_limits<qint32>::max()));
        }
    }
    // Repeated names come next, and the base class is asked only when there are none.
    const QString reason = entryRefusal(m_pTable->entries());
    return reason.isEmpty() ? AbstractDataTypeDocument::refusal() : reason;
}

#include "moc_abstractenumerateddatatypedocument.cpp"
