/*
 * Keeps a list of extension objects and shows their type ids in a disabled line. The button opens
 * a modal dialog that works on a list of its own, so cancelling it leaves this one untouched.
 * Setting the list from code emits no signal.
 */
#include "dialogwidgetlistextensionobjects.h"

#include "core/samevalue.h"
#include "widgets/fieldstyle.h"
#include "widgets/values/dialogextensionobject.h"

#include <QLineEdit>
#include <QPushButton>

DialogWidgetListExtensionObjects::DialogWidgetListExtensionObjects(QWidget *parent)
    : QWidget(parent)
    , m_pTypeIds(new QLineEdit(this))
{
    m_pTypeIds->setEnabled(false);
    auto *button = FieldStyle::newDialogButton();
    connect(button, &QPushButton::clicked, this, &DialogWidgetListExtensionObjects::sltOpenDialog);

    FieldStyle::layOutRow(this, { m_pTypeIds, button });
    setFocusProxy(button);
}

void DialogWidgetListExtensionObjects::setExtensionObjectsList(
    const QList<UaExtensionObject> &objects)
{
    m_lstObjects = objects;
    QString typeIds;
    // Each id ends with a semicolon, the last one too: A and B are shown as "A;B;".
    for (const UaExtensionObject &object : objects)
        typeIds += object.identifier().toString() + u';';
    m_pTypeIds->setText(typeIds);
}

void DialogWidgetListExtensionObjects::sltOpenDialog()
{
    DialogExtensionObject dialog(m_lstObjects, m_iMaxNamespaceIndex, this);
    // Accepting the dialog without a real edit is no change, so the contents are compared before
    // the list is replaced and the signal sent.
    if (dialog.exec() != QDialog::Accepted
        || isSameValue(UaValue(dialog.extensionObjects()), UaValue(m_lstObjects)))
        return;
    setExtensionObjectsList(dialog.extensionObjects());
    emit valueChanged();
}

#include "moc_dialogwidgetlistextensionobjects.cpp"
