/*
 * Builds one input for each project variable of the current template set, and reads the values
 * back through stored functions. enter() picks the kind of input by the variable's type, and each
 * add function registers a function that reads its widget when called. variables() therefore
 * returns what the inputs hold at that moment. A subclass can supply other start values through
 * initialValue().
 */
#include "wizardpageflags.h"

#include "core/symbolicnamevalidator.h"
#include "widgets/variableeditors.h"

#include <QButtonGroup>
#include <QCheckBox>
#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QRadioButton>

using namespace Qt::StringLiterals;

static void addWideRow(QGridLayout *grid, QWidget *widget, const TemplateSetVariable &variable)
{
    widget->setWhatsThis(variable.description);
    // rowCount() is the first row after the existing ones, and the widget spans both columns.
    grid->addWidget(widget, grid->rowCount(), 0, 1, 2);
}

WizardPageFlags::WizardPageFlags(AbstractProjectWizard *wizard)
    : AbstractWizardPage(wizard)
{
    setTitle(tr("Project Settings"));
}

QMap<TemplateSetVariable, QString> WizardPageFlags::variables() const
{
    QMap<TemplateSetVariable, QString> values;
    for (const TemplateSetVariable &variable :
         projectWizard()->templateSetProject().projectVariables) {
        // A variable without an input yields an empty function and is left out of the result.
        if (const std::function<QString()> value = m_mapInputs.value(variable))
            values.insert(variable, value());
    }
    return values;
}

QString WizardPageFlags::initialValue(const TemplateSetVariable &variable) const
{
    // Only text variables with Name in their own name, in this case, start with a value: the
    // project name, made a valid symbol. The rest start empty.
    if (variable.type != TemplateSetVariable::String || !variable.name.contains("Name"_L1))
        return {};
    return SymbolicNameValidator().repalceInvalidChars(
        field(u"ProjectName"_s).toString().trimmed());
}

void WizardPageFlags::enter()
{
    // The stored functions point to widgets of the previous layout, so they must go before it is
    // renewed.
    m_mapInputs.clear();
    auto *grid = renewLayout<QGridLayout>();
    for (const TemplateSetVariable &variable :
         projectWizard()->templateSetProject().projectVariables) {
        switch (variable.type) {
        case TemplateSetVariable::String:
            addText(grid, variable);
            break;
        case TemplateSetVariable::Bool:
            addSwitch(grid, variable);
            break;
        case TemplateSetVariable::Radio:
            addChoice(grid, variable);
            break;
        }
    }
}

void WizardPageFlags::addText(QGridLayout *grid, const TemplateSetVariable &variable)
{
    auto *text = new QLineEdit(initialValue(variable));
    text->setObjectName(variable.name);
    text->setAccessibleName(variable.name);
    text->setValidator(VariableEditors::createValidator(text));
    addRow(grid, variable.shortDescription(), text, variable.description);
    m_mapInputs.insert(variable, [text] { return text->text(); });
}

void WizardPageFlags::addSwitch(QGridLayout *grid, const TemplateSetVariable &variable)
{
    auto *box = new QCheckBox(variable.shortDescription());
    box->setChecked(initialValue(variable) == "true"_L1);
    addWideRow(grid, box, variable);
    m_mapInputs.insert(variable, [box] { return box->isChecked() ? u"true"_s : u"false"_s; });
}

void WizardPageFlags::addChoice(QGridLayout *grid, const TemplateSetVariable &variable)
{
    addWideRow(grid, new QLabel(variable.shortDescription() + u':'), variable);
    const QStringList &options = variable.radioOptions;
    // Without options there is only the label, and no value is registered for the variable.
    if (options.isEmpty())
        return;
    auto *group = new QButtonGroup(grid->parentWidget());
    group->setObjectName(variable.name);
    for (int i = 0; i < options.size(); ++i) {
        auto *button = new QRadioButton(options.at(i));
        group->addButton(button, i);
        addWideRow(grid, button, variable);
    }
    // An unknown start value gives -1, which becomes 0 and checks the first button. One button is
    // thus always checked, and its id, equal to its position, is a valid index into the options.
    group->button(qMax(0, int(options.indexOf(initialValue(variable)))))->setChecked(true);
    m_mapInputs.insert(variable, [group, options] { return options.at(group->checkedId()); });
}

#include "moc_wizardpageflags.cpp"
