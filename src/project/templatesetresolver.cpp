/*
 * Finds a template set that the project can work with and loads its content into the project.
 * readTemplateSet() reads the given path and, if that fails, looks for a replacement, first among
 * the version folders and then by asking the user. It then offers a higher version and checks the
 * result against the program. Only a set that passes reaches setTemplateSetContent(), which merges
 * in the variables handed to the constructor.
 */
#include "templatesetresolver.h"

#include "core/usermessage.h"
#include "project/projectmodel.h"
#include "project/templates.h"
#include "project/templatesetchooser.h"
#include "project/templatesetprojectreader.h"

#include <QDir>

namespace {

/// The folder that holds the version folders of a set, or of one without versions.
QString setFolder(const QString &path)
{
    // "/sets/foo/t2/a.tt2set" gives "/sets/foo", and so does "/sets/foo/a.tt2set".
    const QString folder = path.section(u'/', 0, -2);
    return Templates::isVersionFolder(folder.section(u'/', -1)) ? folder.section(u'/', 0, -2)
                                                                : folder;
}

/// Tells the user why the set does not fit this program.
bool isUsable(const TemplateSetProject &set)
{
    if (set.version.isOutOfDate()) {
        UserMessage::showWarning(
            TemplateSetResolver::tr("TemplateSet is out of Date"),
            TemplateSetResolver::tr("The template set is not compatible with the Quorvane"));
        return false;
    }
    if (VersionNumber::needsProgramUpdate(set.version)) {
        UserMessage::showWarning(
            TemplateSetResolver::tr("Quorvane is out of Date"),
            TemplateSetResolver::tr("Please update the Quorvane to load the project"));
        return false;
    }
    return true;
}

} // namespace

TemplateSetResolver::TemplateSetResolver(ProjectModel *project,
                                         const QMap<QString, QString> &variables)
    : m_pProject(project)
    , m_mapVariables(variables)
{}

bool TemplateSetResolver::readTemplateSet(const QString &path)
{
    Set set = TemplateSetProjectReader().readTemplateSetProject(path);
    if (!set)
        set = findNewTemplateSetProject(path);
    if (!set)
        return false;

    Set newer = findNewerTemplateSetProject(set.get(), path);
    // A version that the user has turned down for good isn't offered again, but another one is:
    // with 5 refused, 5 stays silent and 6 asks.
    if (newer && newer->templateVersion != m_pProject->checkedTemplateVersion()
        && wantsNewerVersion(*set, *newer)) {
        set = std::move(newer);
        // The stored refusal no longer applies once the user has moved to a newer version.
        m_pProject->setCheckedTemplateVersion(0);
    }
    // Checked after the switch, so that the set to be used is judged and not the one left behind.
    if (!isUsable(*set))
        return false;
    setTemplateSetContent(*set);
    return true;
}

/// The highest version of the set that is above the current one and for the same software kit.
TemplateSetResolver::Set
TemplateSetResolver::findNewerTemplateSetProject(const TemplateSetProject *current,
                                                 const QString &path) const
{
    const QDir folder(setFolder(path));
    const QString fileName = (current ? current->fileName : path).section(u'/', -1);
    // Without a current set, -1 lets a template version of 0 count as well.
    int highest = current ? current->templateVersion : -1;
    Set found;
    // It doesn't matter that "t10" comes before "t2" by name: the number compared is the one
    // inside the file. Of two equal numbers the first one found stays.
    for (const QString &version : folder.entryList(QDir::Dirs | QDir::NoDotAndDotDot)) {
        if (!Templates::isVersionFolder(version))
            continue;
        Set candidate = TemplateSetProjectReader().readTemplateSetProject(
            folder.filePath(version + u'/' + fileName));
        if (candidate && candidate->templateVersion > highest
            && (!current || candidate->sdkVersion == current->sdkVersion)) {
            highest = candidate->templateVersion;
            found = std::move(candidate);
        }
    }
    return found;
}

/// For a set that can't be read.
TemplateSetResolver::Set TemplateSetResolver::findNewTemplateSetProject(const QString &path)
{
    // Only a set in a version folder has other versions beside it to take over from; for the rest
    // the user is asked at once.
    if (Templates::isVersionFolder(path.section(u'/', -2, -2))) {
        if (Set other = findNewerTemplateSetProject(nullptr, path)) {
            UserMessage{ .title = tr("TemplateSet for code generation updated"),
                         .text
                         = tr("The TemplateSet for code generation has been updated to version %1")
                               .arg(other->templateVersion) }
                .show();
            return other;
        }
    }
    return chooseTemplateSet(path);
}

TemplateSetResolver::Set TemplateSetResolver::chooseTemplateSet(const QString &path)
{
    using Answer = UserMessage::Answer;
    const QString title = tr("TemplateSet for code generation not found");
    TemplateSetChooser *chooser = TemplateSetChooser::current();
    // Without a chooser nothing could follow a question, so the user is only told.
    if (!chooser) {
        UserMessage{ .kind = UserMessage::Kind::Warning,
                     .title = title,
                     .text = path,
                     .informativeText = tr("Until it is there, no code can be generated.") }
            .show();
        return nullptr;
    }
    const UserMessage question{ .kind = UserMessage::Kind::Question,
                                .title = title,
                                .text = tr("Do you want to update the configured TemplateSet?"),
                                .answers = { Answer::Yes, Answer::Abort },
                                .harmlessAnswer = Answer::Abort };
    if (question.show() != Answer::Yes)
        return nullptr;

    // The project names the unreadable set when the chooser gets it. The chooser returns only
    // whether it succeeded, so the chosen path is read back from the project afterwards.
    m_pProject->setTemplateSet(path);
    if (!chooser->chooseTemplateSet(m_pProject, m_mapVariables))
        return nullptr;
    Set chosen = TemplateSetProjectReader().readTemplateSetProject(m_pProject->templateSet());
    if (!chosen)
        UserMessage::showWarning(tr("Invalid TemplateSet"),
                                 tr("TemplateSet %1 is not valid").arg(path.section(u'/', -1)));
    return chosen;
}

bool TemplateSetResolver::wantsNewerVersion(const TemplateSetProject &current,
                                            const TemplateSetProject &newer)
{
    using Answer = UserMessage::Answer;
    // Has to outlive the question, which holds its address.
    bool dontAskAgain = false;
    const UserMessage question{
        .kind = UserMessage::Kind::Question,
        .title = tr("Newer template set version available"),
        .text = tr("There is a newer version of the template set for code generation available.\n"
                   "You are using the template set \"%1\" with version %2 but version %3 is "
                   "available.\nDo you want to use the newer version?")
                    .arg(current.name, QString::number(current.templateVersion),
                         QString::number(newer.templateVersion)),
        .answers = { Answer::Yes, Answer::No },
        .harmlessAnswer = Answer::No,
        .dontAskAgain = &dontAskAgain
    };
    if (question.show() == Answer::Yes)
        return true;
    // Kept only with a refusal, since a yes has returned above. readTemplateSet() compares this
    // number before it asks again.
    if (dontAskAgain)
        m_pProject->setCheckedTemplateVersion(newer.templateVersion);
    return false;
}

void TemplateSetResolver::setTemplateSetContent(const TemplateSetProject &set)
{
    // The project has values of its own when the user has just chosen the set.
    const bool hasValues = !m_pProject->projectVariables().isEmpty();
    QMap<TemplateSetVariable, QString> variables;
    // Starts with all values handed in; the loop takes out each declared one, and the rest is what
    // the set doesn't know. With A=1 and B=2 and a set that declares A and C, A gets 1, C gets an
    // empty value and B is left over.
    QMap<QString, QString> undeclared = m_mapVariables;
    for (const TemplateSetVariable &variable : set.projectVariables) {
        const QString value = undeclared.take(variable.name);
        // The project's own value wins if it has any, but the old one has been taken out all the
        // same. Otherwise the variable would also end up among the undeclared ones.
        variables.insert(variable, hasValues ? m_pProject->projectVariable(variable) : value);
    }
    // Replaces the values that the loop has just read from the project, so it has to come after
    // it.
    m_pProject->setProjectVariables(variables);
    m_pProject->setUndeclaredVariables(undeclared);
    m_pProject->useTemplateSet(set);
}
