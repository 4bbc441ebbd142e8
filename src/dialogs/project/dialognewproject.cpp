/*
 * Asks for the file, name, template set and output folder of a new project. accept() closes the
 * dialog only if checkDialog() finds the required texts, and shows a red note otherwise. After
 * that the caller gets the result from projectModel(), which builds a new object from the fields
 * on each call and passes its ownership on.
 */
#include "dialognewproject.h"

#include "project/projectmodel.h"
#include "project/projectpaths.h"
#include "project/templatesetprojectreader.h"
#include "widgets/buttonrow.h"
#include "widgets/dialogwidgetdirectory.h"
#include "widgets/dialogwidgettemplatesetbox.h"
#include "widgets/fieldstyle.h"

#include <QFileDialog>
#include <QFormLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

DialogNewProject::DialogNewProject(const QString &folder, QWidget *parent)
    : QDialog(parent)
    , m_pFilename(new QLineEdit)
    , m_pProjectName(new QLineEdit)
    , m_pTemplateSet(new DialogWidgetTemplateSetBox)
    , m_pOutput(new DialogWidgetDirectory(folder.isEmpty() ? QDir::homePath() : folder))
    , m_pMissing(new QLabel(tr("Missing Parameters")))
{
    setWindowTitle(tr("New Project"));
    constexpr int leastWidth = 500;
    setMinimumWidth(leastWidth);
    m_pFilename->setObjectName(u"fileName"_s);
    m_pProjectName->setObjectName(u"projectName"_s);
    m_pMissing->setObjectName(u"missing"_s);
    initLayout();
}

bool DialogNewProject::checkDialog() const
{
    // Tests only that the three texts are not empty, not whether the paths exist. The template set
    // is not required here.
    return !m_pFilename->text().isEmpty() && !m_pProjectName->text().isEmpty()
        && !m_pOutput->filename().isEmpty();
}

QString DialogNewProject::templateSet() const
{
    return m_pTemplateSet->templateSet();
}

std::unique_ptr<ProjectModel> DialogNewProject::projectModel() const
{
    auto project = std::make_unique<ProjectModel>();
    // The suffix is completed first, then a relative name is resolved against the current
    // directory.
    project->setProjectFile(
        QFileInfo(ProjectPaths::withSuffix(m_pFilename->text())).absoluteFilePath());
    project->setName(m_pProjectName->text());
    project->setOutputPath(m_pOutput->absolutePath());
    // If no template set can be read, the project is returned without one.
    if (const auto set = TemplateSetProjectReader().readTemplateSetProject(templateSet()))
        project->useTemplateSet(*set);
    return project;
}

void DialogNewProject::accept()
{
    if (checkDialog())
        QDialog::accept();
    else
        m_pMissing->show();
}

void DialogNewProject::keyPressEvent(QKeyEvent *event)
{
    // Enter is handled here because QDialog would press the default button, even with fields still
    // empty.
    if (event->key() != Qt::Key_Return && event->key() != Qt::Key_Enter)
        return;
    // While something is missing, Enter moves the focus in a circle: from the file name to the
    // project name, on to the output path and back to the file name. From any other place it goes
    // to the output path.
    if (checkDialog())
        accept();
    else if (m_pFilename->hasFocus())
        m_pProjectName->setFocus();
    else if (m_pOutput->hasFocus())
        m_pFilename->setFocus();
    else
        m_pOutput->setFocus();
}

void DialogNewProject::initLayout()
{
    QPushButton *browse = FieldStyle::newDialogButton();
    connect(browse, &QPushButton::clicked, this, &DialogNewProject::sltFileButtonClicked);
    auto *file = new QWidget;
    FieldStyle::layOutRow(file, { m_pFilename, browse });

    QPalette alarm;
    alarm.setColor(QPalette::Window, Qt::red);
    alarm.setColor(QPalette::WindowText, Qt::black);
    m_pMissing->setPalette(alarm);
    // A label does not fill its background by default, so without this the red would not show.
    m_pMissing->setAutoFillBackground(true);
    // Hidden explicitly, so that showing the dialog does not show the note along with it.
    m_pMissing->hide();

    auto *layout = new QVBoxLayout(this);
    auto *form = new QFormLayout;
    layout->addLayout(form);
    form->addRow(tr("Filename"), file);
    form->addRow(tr("Project Name"), m_pProjectName);
    form->addRow(tr("Template Set"), m_pTemplateSet);
    form->addRow(tr("Output Path"), m_pOutput);
    layout->addWidget(m_pMissing);
    addButtonRow(this, layout);
}

void DialogNewProject::sltFileButtonClicked()
{
    const QString path = QFileDialog::getSaveFileName(this, tr("Project Name"), QDir::homePath(),
                                                      tr("Project File *.tt2pro"));
    // The user cancelled, so both fields keep their text.
    if (path.isEmpty())
        return;
    m_pFilename->setText(path);
    // baseName() stops at the first dot: plant.v2.tt2pro gives "plant".
    const QString name = QFileInfo(path).baseName();
    // A name that differs only in case is kept, such as "Plant" for plant.tt2pro; a different one
    // is replaced, even if it was typed by hand.
    if (m_pProjectName->text().compare(name, Qt::CaseInsensitive) != 0)
        m_pProjectName->setText(name);
}

#include "moc_dialognewproject.cpp"
