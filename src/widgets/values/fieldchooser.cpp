/*
 * Offers "Null" and the fields of a union, and emits picked() only for an activation that comes
 * with the closing of the list.
 */
#include "fieldchooser.h"

#include "core/dafield.h"

using namespace Qt::StringLiterals;

FieldChooser::FieldChooser(const QList<const DaField *> &fields, const DaField *chosen,
                           QWidget *parent)
    : QComboBox(parent)
{
    addItem(u"Null"_s);
    for (const DaField *field : fields)
        addItem(field->name());
    // Row 0 is "Null": a chosen field that is not in the list gives -1 + 1 = 0, the third field 2
    // + 1 = 3.
    setCurrentIndex(int(fields.indexOf(chosen)) + 1);
    connect(this, &QComboBox::activated, this, &FieldChooser::sltActivated);
}

void FieldChooser::hidePopup()
{
    // An entry that was clicked is activated right after this.
    m_bListCloses = true;
    QMetaObject::invokeMethod(
        this, [this] { m_bListCloses = false; }, Qt::QueuedConnection);
    QComboBox::hidePopup();
}

void FieldChooser::sltActivated()
{
    if (m_bListCloses)
        emit picked();
}

#include "moc_fieldchooser.cpp"
