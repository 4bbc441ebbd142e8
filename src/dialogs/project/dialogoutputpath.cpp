#include "dialogoutputpath.h"

#include "widgets/buttonrow.h"
#include "widgets/dialogwidgetdirectory.h"

#include <QLabel>
#include <QPushButton>
#include <QVBoxLayout>

DialogOutputpath::DialogOutputpath(const QString &path, const QString &projectFolder,
                                   QWidget *parent)
    : QDialog(parent)
    , m_pDirectory(new DialogWidgetDirectory(path))
{
    setWindowTitle(tr("Set Output Path"));
    setWindowFlag(Qt::WindowContextHelpButtonHint);
    m_pDirectory->setBaseFolder(projectFolder);
    m_pDirectory->setWhatsThis(tr("Select a directory for the generated code"));
    auto *layout = new QVBoxLayout(this);
    layout->addWidget(new QLabel(tr("Output Path")));
    layout->addWidget(m_pDirectory);
    m_pOk = addButtonRow(this, layout);
    connect(m_pDirectory, &DialogWidgetFilename::sigFileChanged, this,
            &DialogOutputpath::sltFileChanged);
    sltFileChanged();
    constexpr int startWidth = 300;
    resize(startWidth, 0);
}

QString DialogOutputpath::outputPath() const
{
    return m_pDirectory->absolutePath();
}

void DialogOutputpath::sltFileChanged()
{
    m_pOk->setEnabled(m_pDirectory->exists());
}

#include "moc_dialogoutputpath.cpp"
