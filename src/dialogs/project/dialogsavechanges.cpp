#include "dialogsavechanges.h"

#include <QLabel>
#include <QPushButton>
#include <QVBoxLayout>

DialogSaveChanges::DialogSaveChanges(QWidget *parent)
    : QDialog(parent)
{
    setWindowTitle(tr("Save Changes"));
    auto *save = new QPushButton(tr("&Save"));
    auto *close = new QPushButton(tr("&Close"));
    auto *cancel = new QPushButton(tr("&Cancel"));
    connect(save, &QPushButton::clicked, this, [this] { acceptWith(Answer::Save); });
    connect(close, &QPushButton::clicked, this, [this] { acceptWith(Answer::Close); });
    connect(cancel, &QPushButton::clicked, this, &QDialog::reject);

    auto *layout = new QVBoxLayout(this);
    layout->addWidget(new QLabel(tr("Template File was modified")));
    layout->addWidget(new QLabel(tr("Do you want to save the file?")));
    auto *buttons = new QHBoxLayout;
    layout->addLayout(buttons);
    buttons->addStretch();
    for (QPushButton *button : { save, close, cancel })
        buttons->addWidget(button);
}

void DialogSaveChanges::acceptWith(Answer answer)
{
    m_eAnswer = answer;
    accept();
}

#include "moc_dialogsavechanges.cpp"
