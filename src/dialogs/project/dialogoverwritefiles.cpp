#include "dialogoverwritefiles.h"

#include "core/quorvanesettings.h"
#include "widgets/arrowcursor.h"

#include <QApplication>
#include <QCheckBox>
#include <QLabel>
#include <QPushButton>
#include <QStyle>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

DialogOverwriteFiles::DialogOverwriteFiles(const QString &filePath, QWidget *parent)
    : QDialog(parent)
    , m_pImplementation(new QCheckBox(tr("Overwrite Implementation Files")))
    , m_pDontAskAgain(new QCheckBox(tr("Don't ask again")))
{
    setWindowTitle(tr("File already exists"));
    auto *icon = new QLabel;
    const int iconSize = style()->pixelMetric(QStyle::PM_MessageBoxIconSize);
    icon->setPixmap(style()->standardIcon(QStyle::SP_MessageBoxQuestion).pixmap(iconSize));
    auto *question = new QHBoxLayout;
    question->addWidget(icon);
    question->addWidget(
        new QLabel(tr("Do you want to overwrite the file %1?").arg(filePath.section(u'/', -1))));
    question->addStretch();

    auto *buttons = new QHBoxLayout;
    buttons->addStretch();
    const auto addButton = [&](const QString &text, void (DialogOverwriteFiles::*slot)()) {
        auto *button = new QPushButton(text);
        connect(button, &QPushButton::clicked, this, slot);
        buttons->addWidget(button);
        return button;
    };
    addButton(tr("&Yes"), &DialogOverwriteFiles::sltYesClicked);
    m_pYesToAll = addButton(tr("YesTo&All"), &DialogOverwriteFiles::sltYesToAllClicked);
    m_pNo = addButton(tr("&No"), &DialogOverwriteFiles::sltNoClicked);
    addButton(tr("NoToAll"), &DialogOverwriteFiles::sltNoToAllClicked);

    auto *layout = new QVBoxLayout(this);
    layout->addLayout(question);
    layout->addWidget(m_pImplementation);
    layout->addWidget(m_pDontAskAgain);
    layout->addLayout(buttons);
    setImplementationChecked(false);
}

void DialogOverwriteFiles::setImplementationChecked(bool checked)
{
    m_pImplementation->setChecked(checked);
    QPushButton *first = checked ? m_pNo : m_pYesToAll;
    first->setDefault(true); // Return means it from the check boxes, too
    first->setFocus();
}

void DialogOverwriteFiles::sltYesClicked()
{
    finish(OverwriteQuestion::Write);
}

void DialogOverwriteFiles::sltYesToAllClicked()
{
    storeAnswer(OverwriteQuestion::WriteAll);
    finish(m_pImplementation->isChecked() ? OverwriteQuestion::WriteAllAndImplementation
                                          : OverwriteQuestion::WriteAll);
}

void DialogOverwriteFiles::sltNoClicked()
{
    finish(OverwriteQuestion::Keep);
}

void DialogOverwriteFiles::sltNoToAllClicked()
{
    storeAnswer(OverwriteQuestion::KeepAll);
    finish(OverwriteQuestion::KeepAll);
}

void DialogOverwriteFiles::finish(OverwriteQuestion::Answer answer)
{
    m_answer = answer;
    accept();
}

/// For the next runs, when the user does not want to be asked again.
void DialogOverwriteFiles::storeAnswer(OverwriteQuestion::Answer answer) const
{
    if (!m_pDontAskAgain->isChecked())
        return;
    SettingsStore settings;
    settings.beginGroup(QuorvaneSettings::Codegeneration_Group);
    settings.setValue(QuorvaneSettings::Codegeneration_OverwriteFiles, int(answer));
    settings.setValue(QuorvaneSettings::Codegeneration_OverwriteImplementation,
                      m_pImplementation->isChecked());
}

int OverwriteFilesQuestion::answer(const QString &fileName, bool implementation)
{
    const ArrowCursor cursor;
    DialogOverwriteFiles dialog(fileName, QApplication::activeWindow());
    dialog.setImplementationChecked(implementation);
    return dialog.exec() == QDialog::Accepted ? dialog.overwiteResult() : Keep;
}

#include "moc_dialogoverwritefiles.cpp"
