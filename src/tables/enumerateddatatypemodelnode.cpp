/*
 * Stores one enumeration entry and edits it cell by cell. The view gets a widget from editor(),
 * fills it through setEditorData() and hands it back to setModelData(), which writes the entry and
 * marks the table as modified. Those three must agree on the widget type of each column, because
 * setModelData() casts without a check. The node asks its table for the numbering, for removed
 * entries and for the next free value.
 */
#include "enumerateddatatypemodelnode.h"

#include "core/symbolicnamevalidator.h"
#include "tables/enumerateddatatypemodel.h"
#include "widgets/fields/dialogwidgetlocalizedtext.h"

#include <QLineEdit>
#include <QRegularExpression>
#include <QSpinBox>

#include <limits>

using namespace Qt::StringLiterals;

namespace {

/// Takes 0x1F, too, as data sheets list them. Otherwise it would leave out the letters, and make 10
/// of 0x10.
class EntryNumberBox final : public QSpinBox
{
public:
    using QSpinBox::QSpinBox;

protected:
    QValidator::State validate(QString &text, int &position) const override
    {
        // A bare 0x counts as acceptable, too, so that the digits can still be typed after it.
        return isHexadecimal(text) ? QValidator::Acceptable : QSpinBox::validate(text, position);
    }
    int valueFromText(const QString &text) const override
    {
        // 0x1F gives 31. Eight digits can exceed an int, so the text is read as a 64-bit number
        // first.
        return isHexadecimal(text) ? int(text.toLongLong(nullptr, 16))
                                   : QSpinBox::valueFromText(text);
    }

private:
    static bool isHexadecimal(const QString &text)
    {
        static const QRegularExpression form(u"^\\s*-?0[xX][0-9a-fA-F]{0,8}\\s*$"_s);
        return form.match(text).hasMatch();
    }
};

} // namespace

EnumeratedDataTypeModelNode::EnumeratedDataTypeModelNode(EnumEntry entry)
    : m_entry(std::move(entry))
{}

EnumeratedDataTypeModel *EnumeratedDataTypeModelNode::table() const
{
    return static_cast<EnumeratedDataTypeModel *>(model());
}

void EnumeratedDataTypeModelNode::setEnumString(const QString &text)
{
    // Has to be asked before the name changes, as it compares the symbolic name with the old one.
    const bool isAutomatic = SymbolicNameValidator::isMadeFrom(m_entry.symbolicName(), name());
    m_entry.name.setText(text);
    if (!isAutomatic)
        return;
    if (SymbolicNameValidator().validate(text) != SymbolicNameValidator::NoIdentifier) {
        m_entry.setSymbolicName(text);
        return;
    }
    QSet<QString> taken;
    for (const auto *sibling : siblings<EnumeratedDataTypeModelNode>())
        taken.insert(sibling->entry().symbolicName());
    m_entry.setSymbolicName(SymbolicNameValidator::distinctName(
        SymbolicNameValidator::toStoredName(text), taken, row()));
}

void EnumeratedDataTypeModelNode::comeBackAs(const QString &name)
{
    // A row that already has a storedValue stands for a stored entry and doesn't take over
    // another. An unnamed row takes the whole removed entry, description included; a named one
    // takes only its storedValue and keeps what the user entered.
    const auto removed = m_entry.storedValue ? std::nullopt : table()->removedEntry(name);
    if (removed && m_entry.name.isEmpty())
        m_entry = *removed;
    else if (removed)
        m_entry.storedValue = removed->storedValue;
}

Qt::ItemFlags EnumeratedDataTypeModelNode::flags(const QModelIndex &index) const
{
    if (index.column() != Name && name().isEmpty())
        return AbstractModelNode::flags(index);
    // Under the other numberings the value is not the user's to edit, so the cell isn't even
    // enabled.
    if (index.column() == Value && table()->numbering() != EnumContent::Gaps)
        return Qt::ItemIsSelectable;
    return EditableCell;
}

QWidget *EnumeratedDataTypeModelNode::editor(int column, QWidget *parent) const
{
    if (column == Description)
        return new DialogWidgetLocalizedText(parent);
    if (column != Value)
        return new QLineEdit(parent);
    auto *box = new EntryNumberBox(parent);
    // A QSpinBox goes from 0 to 99 by default and would clamp other values.
    box->setRange(std::numeric_limits<int>::min(), std::numeric_limits<int>::max());
    return box;
}

void EnumeratedDataTypeModelNode::setEditorData(QWidget *editor, const QModelIndex &index) const
{
    if (auto *line = qobject_cast<QLineEdit *>(editor))
        line->setText(index.column() == Name ? name() : m_entry.symbolicName());
    else if (auto *box = qobject_cast<QSpinBox *>(editor))
        box->setValue(int(qMin<qint64>(m_entry.value, box->maximum())));
    else if (auto *text = qobject_cast<DialogWidgetLocalizedText *>(editor))
        text->setLocalizedText(m_entry.description);
}

void EnumeratedDataTypeModelNode::setModelData(QWidget *editor, const QModelIndex &index)
{
    switch (index.column()) {
    case Name:
        // Must come before setEnumString(), since it looks at whether the row is still unnamed.
        comeBackAs(static_cast<QLineEdit *>(editor)->text().trimmed());
        setEnumString(static_cast<QLineEdit *>(editor)->text().trimmed());
        table()->addEmptyNode(index);
        break;
    case SymbolicName:
        m_entry.setSymbolicName(static_cast<QLineEdit *>(editor)->text().trimmed());
        break;
    case Value:
        m_entry.value = static_cast<QSpinBox *>(editor)->value();
        // Lets the offered value sink as well: when 7 becomes 1 beside a 0, the empty row goes
        // from 8 to 2.
        table()->updateEmptyNode();
        break;
    case Description:
        m_entry.description = static_cast<DialogWidgetLocalizedText *>(editor)->localizedText();
        break;
    }
    markModified();
}

AbstractModelNode *EnumeratedDataTypeModelNode::nextNode(const QString &name)
{
    // Only the locale of the name is taken over, not the description or storedValue. The new node
    // is not in the table yet; that is up to the caller.
    auto *copy = new EnumeratedDataTypeModelNode(
        { { QString(), m_entry.name.locale() }, table()->nextValue() });
    copy->setEnumString(name);
    return copy;
}
