/*
 * Builds the label and puts it into the layout before the field; the widget that owns the layout
 * becomes the parent of both.
 */
#include "labelledfield.h"

#include <QBoxLayout>
#include <QLabel>

QLabel *addLabelledField(QBoxLayout *layout, const QString &text, QWidget *field,
                         const QString &help)
{
    auto *label = new QLabel(text);
    label->setTextFormat(Qt::PlainText);
    label->setBuddy(field);
    label->setWhatsThis(help);
    field->setWhatsThis(help);
    layout->addWidget(label);
    layout->addWidget(field);
    return label;
}
