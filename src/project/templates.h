#pragma once

#include <QString>

/// Where template sets are kept.
class Templates
{
public:
    /// Beside the program unless its configuration names another folder. No slash at the end.
    [[nodiscard]] static QString defaultTemplatesFolder();
    /// Where the user last chose a template set.
    [[nodiscard]] static QString lastTemplateFolder();
    static void setLastTemplateFolder(const QString &folder);
};
