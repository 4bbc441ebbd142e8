/*
 * Fills a new row of a grid with the fields of one argument and two buttons. These widgets are
 * children of the given parent and not of this object, which only ties them together and deletes
 * them at its end. The accessors go straight to the fields, and the button clicks are passed on as
 * signals that name the line, so that the owner of the grid can add or remove rows.
 */
#include "dialogwidgetargumentline.h"

#include "widgets/choosers/dialogwidgettype.h"
#include "widgets/fields/dialogwidgetarraydimensions.h"
#include "widgets/fields/dialogwidgetvaluerank.h"
#include "widgets/values/argumentfields.h"

#include <QGridLayout>
#include <QLineEdit>
#include <QPushButton>

using namespace Qt::StringLiterals;

namespace {

QPushButton *newButton(const QString &icon, const QString &toolTip, QWidget *parent)
{
    auto *button = new QPushButton(QIcon(icon), {}, parent);
    button->setToolTip(toolTip);
    // Otherwise Enter in a field of a dialog could press this button.
    button->setAutoDefault(false);
    return button;
}

} // namespace

DialogWidgetArgumentLine::DialogWidgetArgumentLine(QGridLayout *layout, const UaArgument &argument,
                                                   QWidget *parent)
    : QWidget(parent)
    , m_pFields(std::make_unique<ArgumentFields>(parent))
    , m_argument(argument)
{
    hide(); // or it would cover a corner of the dialog

    QPushButton *next
        = newButton(u":/icons/designer-add-resource-entry-button.png"_s, tr("Next"), parent);
    QPushButton *remove
        = newButton(u":/icons/designer-remove-resource-entry-button.png"_s, u"Remove"_s, parent);
    connect(next, &QPushButton::clicked, this, &DialogWidgetArgumentLine::sltNextButtonClicked);
    connect(remove, &QPushButton::clicked, this, &DialogWidgetArgumentLine::sltRemoveButtonClicked);

    // The row is read once, before anything is added: the first widget already raises rowCount(),
    // and the next ones would slip into lower rows.
    const int row = layout->rowCount();
    for (QWidget *widget : m_pFields->widgets() + QList<QWidget *>{ next, remove }) {
        // The number of widgets placed so far is the column: the fields take 0, 1 and so on, and
        // the two buttons follow.
        layout->addWidget(widget, row, int(m_lstWidgets.size()));
        m_lstWidgets.append(widget);
    }
    m_pFields->setArgument(argument);
    setFocusProxy(m_pFields->name);
}

DialogWidgetArgumentLine::~DialogWidgetArgumentLine()
{
    // A widget that its parent has already deleted is a null QPointer here, and deleting null does
    // nothing.
    qDeleteAll(m_lstWidgets);
}

QString DialogWidgetArgumentLine::name() const
{
    return m_pFields->name->text();
}

void DialogWidgetArgumentLine::setName(const QString &name)
{
    m_pFields->name->setText(name);
}

UaNodeId DialogWidgetArgumentLine::dataType() const
{
    return m_pFields->dataType->nodeId();
}

void DialogWidgetArgumentLine::setDataType(const UaNodeId &dataType)
{
    m_pFields->dataType->setNodeId(dataType);
}

void DialogWidgetArgumentLine::setMaxNamespaceIndex(quint16 namespaceIndex)
{
    m_pFields->dataType->setMaxNamespaceIndex(namespaceIndex);
}

int DialogWidgetArgumentLine::valueRank() const
{
    return m_pFields->valueRank->valueRank();
}

void DialogWidgetArgumentLine::setValueRank(int valueRank)
{
    m_pFields->valueRank->setValueRank(valueRank);
}

QString DialogWidgetArgumentLine::arrayDimensions() const
{
    return m_pFields->arrayDimensions->text();
}

void DialogWidgetArgumentLine::setArrayDimensions(const QString &dimensions)
{
    m_pFields->arrayDimensions->setText(dimensions);
}

UaArgument DialogWidgetArgumentLine::argument()
{
    // Without a name the fields are not read at all, so edits to the type or the dimensions stay
    // out of the result until a name is entered.
    if (!name().isEmpty())
        m_argument = m_pFields->argument();
    return m_argument;
}

QList<QWidget *> DialogWidgetArgumentLine::widgets() const
{
    return { m_lstWidgets.begin(), m_lstWidgets.end() };
}

void DialogWidgetArgumentLine::sltNextButtonClicked()
{
    emit sigNextClicked(this);
}

void DialogWidgetArgumentLine::sltRemoveButtonClicked()
{
    emit sigRemoveClicked(this);
}

#include "moc_dialogwidgetargumentline.cpp"
