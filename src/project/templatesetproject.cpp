/*
 * Translates what a template-set file says into what the program works with: build steps from and
 * to their names, and file names into paths that can be opened.
 */
#include "templatesetproject.h"

#include "core/filepaths.h"

#include <QCoreApplication>
#include <QDir>

using namespace Qt::StringLiterals;

bool TemplateSetProject::exportXmlToCodeGenerationTarget() const
{
    return std::ranges::any_of(m_lstPostBuildSteps, [](const auto &step) {
        return step.first == ExportXmlToCodeGenerationTarget;
    });
}

QString TemplateSetProject::postBuildStepToString(PostBuildStep step)
{
    switch (step) {
    case ExportXmlToCodeGenerationTarget:
        return u"ExportXmlToCodeGenerationTarget"_s;
    case ExportXml:
        return u"ExportXml"_s;
    case ProcessBuiltInExecutable:
        return u"ProcessBuiltInExecutable"_s;
    case UnknownStep:
        break;
    }
    return {};
}

// Compares with postBuildStepToString(), so each spelling stands in one place. UnknownStep has no
// text and isn't tried; an empty or unknown name ends there.
TemplateSetProject::PostBuildStep TemplateSetProject::postBuildStepFromString(const QString &name)
{
    for (const PostBuildStep step :
         { ExportXmlToCodeGenerationTarget, ExportXml, ProcessBuiltInExecutable }) {
        if (name == postBuildStepToString(step))
            return step;
    }
    return UnknownStep;
}

QString TemplateSetProject::absoluteFilename(const QString &path) const
{
    if (QDir::isAbsolutePath(path))
        return path;
    for (const QString &folder : { u"models"_s, u"templates"_s }) {
        // "($MODELS)/a/b.xml" becomes "models/a/b.xml" below the program's folder. The match is
        // case-sensitive.
        const QString prefix = "($"_L1 + folder.toUpper() + ")/"_L1;
        if (path.startsWith(prefix))
            return QDir::cleanPath(QCoreApplication::applicationDirPath() + u'/' + folder + u'/'
                                   + path.sliced(prefix.size()));
    }
    // Dropping the last section leaves the folder of the set: "/sets/t2/a.tt2set" gives
    // "/sets/t2". The member fileName has to be set before.
    return FilePaths::fromFolder(fileName.section(u'/', 0, -2), path);
}
