#pragma once

#include <QStringList>

/// Where template sets are kept.
class Templates
{
public:
    /// Beside the program unless its configuration names another folder. No slash at the end.
    [[nodiscard]] static QString defaultTemplatesFolder();
    /// Where the user last chose a template set.
    [[nodiscard]] static QString lastTemplateFolder();
    static void setLastTemplateFolder(const QString &folder);

    /// The template-set files in a folder, then those below it, by name. Links lead to no folder
    /// twice.
    [[nodiscard]] static QStringList findTemplateSets(const QString &folder);
    /// The versions of a set lie in folders named t1, t2 and so on.
    [[nodiscard]] static bool isVersionFolder(const QString &name);
};
