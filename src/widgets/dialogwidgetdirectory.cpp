#include "dialogwidgetdirectory.h"

#include "core/filepaths.h"
#include "widgets/fieldstyle.h"

#include <QFileDialog>
#include <QGuiApplication>
#include <QLabel>
#include <QLayout>
#include <QLineEdit>
#include <QWindow>

DialogWidgetDirectory::DialogWidgetDirectory(const QString &name, QWidget *parent)
    : DialogWidgetFilename(name, parent)
    , m_pMissing(new QLabel(tr("This folder does not exist. Choose or create one with \"...\".")))
{
    m_pMissing->setObjectName("missingFolder");
    layout()->addWidget(m_pMissing);
    connect(lineEdit(), &QLineEdit::textChanged, this, &DialogWidgetDirectory::showExistence);
    connect(qGuiApp, &QGuiApplication::focusWindowChanged, this,
            &DialogWidgetDirectory::sltFocusWindowChanged);
    showExistence();
}

void DialogWidgetDirectory::setBaseFolder(const QString &folder)
{
    m_strBaseFolder = folder;
    showExistence();
}

QString DialogWidgetDirectory::filename() const
{
    const QString name = DialogWidgetFilename::filename();
    return name.isEmpty() || name.endsWith(u'/') ? name : name + u'/';
}

QString DialogWidgetDirectory::absolutePath() const
{
    if (filename().isEmpty())
        return {};
    const QString path = FilePaths::fromFolder(m_strBaseFolder, filename());
    return path.endsWith(u'/') ? path : path + u'/';
}

bool DialogWidgetDirectory::exists() const
{
    const QString name = FieldStyle::enteredName(lineEdit());
    return !name.isEmpty() && QFileInfo(QDir(m_strBaseFolder), name).isDir();
}

void DialogWidgetDirectory::sltButtonClicked()
{
    const QString start = exists() ? absolutePath() : name();
    const QString path = QFileDialog::getExistingDirectory(this, tr("Open Directory"), start);
    if (!path.isEmpty())
        setFilename(path);
    showExistence(); // the user may have made the folder meanwhile
    emit sigFileChanged(lineEdit()->text());
}

void DialogWidgetDirectory::showExistence()
{
    m_pMissing->setHidden(exists());
    if (exists())
        setDefaultColor();
    else
        setColor(Qt::red);
}

void DialogWidgetDirectory::sltFocusWindowChanged()
{
    if (m_pMissing->isHidden() == exists())
        return;
    showExistence();
    emit sigFileChanged(lineEdit()->text());
}

#include "moc_dialogwidgetdirectory.cpp"
