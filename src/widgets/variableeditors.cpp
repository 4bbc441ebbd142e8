/*
 * Builds one input widget per template variable and exchanges their contents as strings by
 * variable name. Standard values can be laid over what was entered: the former contents are kept
 * per widget and put back when the standard values are cleared. An edit by the user drops the kept
 * content of that widget and is passed on as a signal. Filling widgets from code does neither,
 * because the connected signals are those that Qt emits for user actions.
 */
#include "variableeditors.h"

#include "widgets/fieldstyle.h"

#include <QCheckBox>
#include <QComboBox>
#include <QLineEdit>
#include <QRegularExpressionValidator>

#include <algorithm>
#include <utility>

using namespace Qt::StringLiterals;

namespace {

// Check boxes give "true" or "false", which showValue() reads back. The last cast relies on
// createWidget() making no other kinds of widget than these three.
QString valueOf(const QWidget *widget)
{
    if (const auto *box = qobject_cast<const QCheckBox *>(widget))
        return box->isChecked() ? u"true"_s : u"false"_s;
    if (const auto *options = qobject_cast<const QComboBox *>(widget))
        return options->currentText();
    return static_cast<const QLineEdit *>(widget)->text();
}

void showValue(QWidget *widget, const QString &value)
{
    if (auto *box = qobject_cast<QCheckBox *>(widget))
        box->setChecked(value == "true"_L1);
    else if (auto *options = qobject_cast<QComboBox *>(widget))
        options->setCurrentIndex(options->findText(value));
    else
        static_cast<QLineEdit *>(widget)->setText(value);
}

} // namespace

VariableEditors::VariableEditors(const QList<TemplateSetVariable> &variables, QWidget *form)
    : QObject(form)
{
    // The form owns the widgets; the list just points to them.
    for (const TemplateSetVariable &variable : variables) {
        QWidget *widget = createWidget(variable, form);
        widget->setObjectName(variable.name);
        widget->setWhatsThis(variable.description);
        widget->setAccessibleDescription(variable.description);
        m_lstEditors.append({ .variable = variable, .widget = widget });
    }
    // Has to follow the loop, since it marks the text fields already in the list.
    setRequired(true);
}

QValidator *VariableEditors::createValidator(QObject *parent)
{
    // The whole text has to match: "a_1" is accepted, "1a" is not. An empty field can still occur
    // while typing, so isComplete() looks for that.
    return new QRegularExpressionValidator(QRegularExpression(u"[A-Za-z][A-Za-z0-9_]*"_s), parent);
}

void VariableEditors::clearStandardValues()
{
    // The map is emptied before the contents are put back, so a second call restores nothing and
    // just enables the widgets.
    for (const auto &[widget, value] : std::exchange(m_mapFormer, {}).asKeyValueRange())
        showValue(widget, value);
    setEnabled(true);
}

void VariableEditors::setEnabled(bool enabled)
{
    for (const Editor &editor : std::as_const(m_lstEditors))
        editor.widget->setEnabled(enabled);
}

QMap<QString, QString> VariableEditors::values() const
{
    QMap<QString, QString> values;
    for (const Editor &editor : m_lstEditors)
        values.insert(editor.variable.name, valueOf(editor.widget));
    return values;
}

void VariableEditors::setValue(const QString &name, const QString &value)
{
    for (const Editor &editor : std::as_const(m_lstEditors)) {
        if (editor.variable.name == name)
            showValue(editor.widget, value);
    }
}

void VariableEditors::setValues(const QMap<QString, QString> &values)
{
    for (const auto &[variable, widget] : std::as_const(m_lstEditors)) {
        const auto value = values.constFind(variable.name);
        if (value == values.constEnd())
            continue;
        // A choice that isn't among the options is ignored and the current selection stays.
        if (variable.type != TemplateSetVariable::Radio || variable.radioOptions.contains(*value))
            showValue(widget, *value);
    }
}

void VariableEditors::setStandardValues(const QMap<QString, QString> &values)
{
    for (const auto &[variable, widget] : std::as_const(m_lstEditors)) {
        const QString value = values.value(variable.name);
        // While standard values are set, just the text fields without one can be edited; check
        // boxes and choices are locked even if they have none.
        widget->setEnabled(value.isEmpty() && variable.type == TemplateSetVariable::String);
        if (value.isEmpty())
            continue;
        // Must be read before the standard value is shown. Call clearStandardValues() before
        // setting another set, as insert() replaces the kept content with what the widget shows
        // now.
        m_mapFormer.insert(widget, valueOf(widget));
        setValues({ { variable.name, value } });
    }
}

void VariableEditors::setRequired(bool required)
{
    m_bRequired = required;
    for (const Editor &editor : std::as_const(m_lstEditors)) {
        if (auto *text = qobject_cast<QLineEdit *>(editor.widget))
            FieldStyle::showRequired(text, required);
    }
}

// Only text variables can be missing: a check box always has a value, and a choice isn't examined.
// Nothing counts as missing while the fields aren't required.
bool VariableEditors::isComplete() const
{
    return !m_bRequired || std::ranges::none_of(m_lstEditors, [](const Editor &editor) {
        return editor.variable.type == TemplateSetVariable::String
            && valueOf(editor.widget).isEmpty();
    });
}

void VariableEditors::sltEdited(QWidget *widget)
{
    // Without this, clearStandardValues() would overwrite what the user has just entered.
    m_mapFormer.remove(widget);
    emit edited();
}

QWidget *VariableEditors::createWidget(const TemplateSetVariable &variable, QWidget *form)
{
    if (variable.type == TemplateSetVariable::Bool) {
        auto *box = new QCheckBox(form);
        // The signals clicked, activated and textEdited stay silent when showValue() changes a
        // widget, so restoring contents doesn't count as an edit.
        connect(box, &QCheckBox::clicked, this, [this, box] { sltEdited(box); });
        return box;
    }
    if (variable.type == TemplateSetVariable::Radio) {
        auto *options = new QComboBox(form);
        options->addItems(variable.radioOptions);
        connect(options, &QComboBox::activated, this, [this, options] { sltEdited(options); });
        return options;
    }
    auto *text = new QLineEdit(form);
    text->setValidator(createValidator(text));
    connect(text, &QLineEdit::textEdited, this, [this, text] { sltEdited(text); });
    return text;
}

#include "moc_variableeditors.cpp"
