#pragma once

#include "project/templatesetproject.h"

#include <memory>

/// Reads template-set files.
class TemplateSetProjectReader
{
public:
    /// Null when the file is unreadable, or not packed for this program.
    [[nodiscard]] std::unique_ptr<TemplateSetProject>
    readTemplateSetProject(const QString &fileName);

    /// One line of the deciphered text. A line without a keyword continues the section before it.
    void readLine(const QString &line, TemplateSetProject *project);

    /// What a text says to no effect, or to another one than it looks like. Each begins with the
    /// number of its line.
    [[nodiscard]] static QStringList faults(const QString &text);

private:
    enum class Section {
        None,
        Name,
        ToolTip,
        Description,
        Version,
        SdkVersion,
        TemplateVersion,
        ModelVariables,
        ProjectVariables,
        StandardModels,
        TemplateFiles,
        MasterTemplate,
        PostBuildSteps
    };

    void readValue(const QString &value, TemplateSetProject *project);

    Section m_eSection = Section::None;
    QString m_strFault; ///< of the current line
};
