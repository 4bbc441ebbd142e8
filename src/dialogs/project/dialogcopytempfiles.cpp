/*
 * Lists the files of the work folder with a check box each and moves the checked ones to the
 * output folder. accept() calls moveFile() for every checked file and collects the errors, so one
 * failure does not stop the others. The user sees the errors in a single message, and the dialog
 * closes in either case.
 */
#include "dialogcopytempfiles.h"

#include "core/savefile.h"
#include "core/usermessage.h"
#include "generator/implementationfile.h"
#include "project/projectmodel.h"
#include "widgets/buttonrow.h"

#include <QCheckBox>
#include <QDir>
#include <QLabel>
#include <QScrollArea>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

DialogCopyTempFiles::DialogCopyTempFiles(const QString &workFolder, const QString &outputFolder,
                                         QWidget *parent)
    : QDialog(parent)
    , m_strWorkFolder(workFolder)
    , m_strOutputFolder(outputFolder)
{
    setWindowTitle(tr("Overwrite files manually"));
    auto *files = new QWidget;
    auto *filesLayout = new QVBoxLayout(files);
    // A QDir made from an empty path stands for the current directory, whose files must not be
    // offered here.
    const QStringList names
        = workFolder.isEmpty() ? QStringList() : QDir(workFolder).entryList(QDir::Files);
    for (const QString &name : names) {
        m_lstFiles.append(new QCheckBox(name));
        filesLayout->addWidget(m_lstFiles.last());
    }
    filesLayout->addStretch();
    auto *scrollArea = new QScrollArea;
    scrollArea->setFrameShape(QFrame::NoFrame);
    scrollArea->setWidgetResizable(true);
    scrollArea->setWidget(files);

    auto *layout = new QVBoxLayout(this);
    layout->addWidget(new QLabel(tr("The selected files will be overwritten.")));
    layout->addWidget(scrollArea);
    addButtonRow(this, layout);
    constexpr QSize startSize(400, 320);
    resize(startSize);
}

void DialogCopyTempFiles::accept()
{
    QStringList errors;
    for (const QCheckBox *file : m_lstFiles) {
        // An empty text means no error, which also covers files that are not checked.
        const QString error = file->isChecked() ? moveFile(file->text()) : QString();
        if (!error.isEmpty())
            errors.append(u"%1: %2"_s.arg(file->text(), error));
    }
    if (!errors.isEmpty())
        UserMessage::showWarning(
            windowTitle(), tr("These files were not overwritten:\n%1").arg(errors.join(u'\n')));
    QDialog::accept();
}

/// Returns what went wrong, else empty. Then both files are as they were.
QString DialogCopyTempFiles::moveFile(const QString &name) const
{
    const QString target = m_strOutputFolder + u'/' + name;
    const ProjectModel *project = ProjectModel::current();
    // A generated file may bear the name of a model file, and replacing that would lose the model.
    if (project && project->isModelFile(target))
        return tr("It is a model of this project.");
    QFile source(m_strWorkFolder + u'/' + name);
    if (!source.open(QIODevice::ReadOnly))
        return source.errorString();
    // A mark beside the source tells that it is an implementation file. Such a file goes through
    // ImplementationFile::replace(), the others are simply saved.
    const QString mark = ImplementationFile::mark(source.fileName());
    const QString error = QFile::exists(mark)
        ? ImplementationFile::replace(target, source.readAll())
        : saveFile(target, source.readAll());
    // The source and its mark go only after the target was written, so that after a failure the
    // file can still be moved later.
    if (error.isEmpty()) {
        source.remove();
        QFile::remove(mark);
    }
    return error;
}

#include "moc_dialogcopytempfiles.cpp"
