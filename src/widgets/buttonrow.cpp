/*
 * The row is built without a parent: the buttons belong to a widget only once the row joins a
 * layout that is installed on one.
 */
#include "buttonrow.h"

#include <QBoxLayout>
#include <QDialog>
#include <QPushButton>

QPushButton *addButtonRow(QDialog *dialog, QBoxLayout *layout, ButtonCaptions captions)
{
    const bool isPlain = captions == ButtonCaptions::Plain;
    auto *ok = new QPushButton(isPlain ? QDialog::tr("OK") : QDialog::tr("&Ok"));
    auto *cancel = new QPushButton(isPlain ? QDialog::tr("Cancel") : QDialog::tr("&Cancel"));
    ok->setDefault(true);
    QObject::connect(ok, &QPushButton::clicked, dialog, &QDialog::accept);
    QObject::connect(cancel, &QPushButton::clicked, dialog, &QDialog::reject);
    auto *row = new QHBoxLayout;
    // Standing first, the stretch takes all the spare width and pushes both buttons to the end of
    // the row.
    row->addStretch();
    row->addWidget(ok);
    row->addWidget(cancel);
    layout->addLayout(row);
    return ok;
}
