/*
 * Lays out the fields of one method argument as a form with captions. ArgumentFields owns the
 * editing and merges it into the argument, so this class adds only the layout and the check of
 * what was entered.
 */
#include "dialogwidgetargument.h"

#include "widgets/choosers/dialogwidgettype.h"
#include "widgets/fieldstyle.h"

#include <QFormLayout>

DialogWidgetArgument::DialogWidgetArgument(QWidget *parent)
    : QWidget(parent)
    , m_fields(this)
{
    const QStringList captions{ tr("Name"), tr("Description"), tr("DataTypeId"), tr("ValueRank"),
                                tr("ArrayDimensions") };
    const QList<QWidget *> fields = m_fields.widgets();

    QFormLayout *form = FieldStyle::layOutForm(this);
    // Captions and fields are paired by position, so a further field in ArgumentFields::widgets()
    // needs its caption at the same place in the list above.
    for (int row = 0; row < fields.size(); ++row)
        form->addRow(captions.at(row), fields.at(row));
    setFocusProxy(fields.first());
}

void DialogWidgetArgument::setMaxNamespaceIndex(quint16 index)
{
    m_fields.dataType->setMaxNamespaceIndex(index);
}

bool DialogWidgetArgument::isValid() const
{
    const UaArgument entered = argument();
    return !entered.name().isEmpty() && !entered.dataTypeId().isNull();
}

#include "moc_dialogwidgetargument.cpp"
