/*
 * Collects a new project's name, folder and file name, and joins the last two into the path of the
 * project file. The fields are made in the constructor, so the getters work even if the page is
 * never entered. Two flags record which of the names the user has typed, and a name without its
 * flag is filled from the other.
 */
#include "wizardpageprojectname.h"

#include "core/usermessage.h"
#include "project/projectpaths.h"
#include "widgets/dialogwidgetdirectory.h"
#include "widgets/fieldstyle.h"

#include <QDir>
#include <QGridLayout>
#include <QLineEdit>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

WizardPageProjectName::WizardPageProjectName(const QString &location, AbstractProjectWizard *wizard)
    : AbstractWizardPage(wizard)
    , m_pProjectName(new QLineEdit)
    , m_pLocation(new DialogWidgetDirectory(location))
    , m_pFilename(new QLineEdit)
{
    setTitle(tr("General Project Settings"));
    m_pProjectName->setObjectName(u"projectName"_s);
    m_pLocation->setObjectName(u"location"_s);
    m_pFilename->setObjectName(u"fileName"_s);
    auto *grid = renewLayout<QGridLayout>();
    addRow(grid, tr("Project Name*"), m_pProjectName,
           tr("The name of the project for displaying in the treeview"));
    addRow(grid, tr("Location*"), m_pLocation, tr("The directory to store the project file"));
    addRow(grid, tr("File Name*"), m_pFilename, tr("The name of the project file"));

    connect(m_pProjectName, &QLineEdit::textEdited, this,
            &WizardPageProjectName::sltProjectNameEdited);
    connect(m_pFilename, &QLineEdit::textEdited, this, &WizardPageProjectName::sltFilenameEdited);
    connect(m_pLocation, &DialogWidgetFilename::sigFileChanged, this,
            &QWizardPage::completeChanged);
    connect(this, &QWizardPage::completeChanged, m_pFilename,
            [this] { FieldStyle::showFolderOf(m_pFilename, projectFileame()); });
    // The asterisk is not part of the name but makes the field mandatory: QWizardPage then watches
    // it and emits completeChanged when an edit changes the result of isComplete().
    // WizardPageNewModel reads "ProjectName" to propose a model name.
    registerField(u"ProjectName*"_s, m_pProjectName);
    registerField(u"FileName*"_s, m_pFilename);
}

QString WizardPageProjectName::projectName() const
{
    return m_pProjectName->text().trimmed();
}

QString WizardPageProjectName::projectPath() const
{
    return m_pLocation->absolutePath();
}

QString WizardPageProjectName::projectFileame() const
{
    return QDir::cleanPath(projectPath() + ProjectPaths::withSuffix(m_pFilename->text().trimmed()));
}

bool WizardPageProjectName::isComplete() const
{
    // The second folder test catches a file name that itself contains a folder.
    return !projectName().isEmpty() && !m_pFilename->text().trimmed().isEmpty()
        && m_pLocation->exists() && QFileInfo(projectFileame()).dir().exists();
}

bool WizardPageProjectName::validatePage()
{
    using enum UserMessage::Answer;
    const UserMessage question{
        .kind = UserMessage::Kind::Warning,
        .title = tr("Project already exists"),
        .text = tr("The project file %1 already exists. Do you want to overwrite this file?")
                    .arg(projectFileame()),
        .answers = { Yes, No },
        .harmlessAnswer = No
    };
    // The question is shown only if the file exists; any answer but Yes keeps the user on the
    // page.
    return !QFileInfo::exists(projectFileame()) || question.show() == Yes;
}

void WizardPageProjectName::enter()
{
    m_pProjectName->setFocus();
}

void WizardPageProjectName::sltProjectNameEdited(const QString &text)
{
    m_bProjectNameEdited = true;
    // Each unfit character gives one underscore, without merging: "Plant 1.2" becomes "plant_1_2",
    // and "Plant: A" becomes "plant__a".
    static const QRegularExpression unfit(u"[ .:/]"_s);
    if (!m_bFilenameEdited)
        m_pFilename->setText(text.trimmed().toLower().replace(unfit, u"_"_s));
}

void WizardPageProjectName::sltFilenameEdited(const QString &text)
{
    // setText() below does not emit textEdited, so the two slots can't call each other in a loop.
    // The name takes the text as it is, without the changes made in the other direction.
    m_bFilenameEdited = true;
    if (!m_bProjectNameEdited)
        m_pProjectName->setText(text);
}

#include "moc_wizardpageprojectname.cpp"
