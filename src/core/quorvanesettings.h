/*
 * Gives the parts of the program one spelling for each INI group, key and default, and the
 * functions to read them. The constants stand in blocks: a group first, then its keys, with a
 * default after a key that has one. A reader passes group, key and default together, either to
 * checkBooleanSetting() or to a SettingsStore of its own, while QuorvaneSettingsAccess binds the
 * three for some settings. The strings are what the user's file contains: a value stored under a
 * former spelling is no longer found after a change.
 */
#pragma once

#include <QSettings>

/// The program's preferences of this user. Open it where something is read or written and let it
/// go.
class SettingsStore final : public QSettings
{
    Q_OBJECT

public:
    // Takes no parent, so the store belongs to the scope that creates it.
    SettingsStore();
};

/// Groups, keys and defaults that more than one part of the program uses.
namespace QuorvaneSettings {

inline constexpr QLatin1StringView AutomaticUpdate_Group("AutomaticUpdate");
inline constexpr QLatin1StringView AutomaticUpdate_Check("CheckForUpdates");
inline constexpr bool AutomaticUpdate_Check_Default = true;
inline constexpr QLatin1StringView AutomaticUpdate_Interval("UpdateInterval"); ///< in days
inline constexpr int AutomaticUpdate_Interval_Default = 7;
// Has no default: before the first check is stored, a reader gets an invalid QVariant unless it
// passes a fallback itself.
inline constexpr QLatin1StringView AutomaticUpdate_LastCheckForUpdate("LastCheckForUpdate");

inline constexpr QLatin1StringView Codegeneration_Group("Codegeneration");
inline constexpr QLatin1StringView Codegeneration_GenerateDate("GenerateDate");
inline constexpr bool Codegeneration_GenerateDate_Default = true;
inline constexpr QLatin1StringView Codegeneration_OverwriteFiles("OverwriteFiles");
inline constexpr QLatin1StringView
    Codegeneration_OverwriteImplementation("OverwriteImplementationFiles");

inline constexpr QLatin1StringView Author_Group("Author");
inline constexpr QLatin1StringView Author_Name("AuthorName");
inline constexpr QLatin1StringView Author_EMail("AuthorEMail");

inline constexpr QLatin1StringView NodeDocument_Group("NodeDocument");
inline constexpr QLatin1StringView NodeDocument_NodeIdEditable("NodeIdEditable");
inline constexpr bool NodeDocument_NodeIdEditable_Default = false;

inline constexpr QLatin1StringView HtmlDocumentation_Group("HtmlDocumentation");
inline constexpr QLatin1StringView HtmlDocumentation_DoxygenExe("DoxygenExe");

inline constexpr QLatin1StringView ExternalUpdate_Group("ExternalUpdate");
inline constexpr QLatin1StringView ExternalUpdate_Filename("Filename");

inline constexpr QLatin1StringView MultipleNamespaces_Group("MultipleNamespaces");
// Neither of these two switches has a default here. Each caller has to pass one, and different
// ones would make a missing key mean different things.
inline constexpr QLatin1StringView MultipleNamespaces_ImportEnabled("ImportEnabled");
inline constexpr QLatin1StringView MultipleNamespaces_ExportEnabled("ExportEnabled");

inline constexpr QLatin1StringView Wizard_Group("Wizard");
inline constexpr QLatin1StringView Wizard_MaxAdditionalModels("MaxAdditionalModels");
inline constexpr int Wizard_MaxAdditionalModels_Default = 3;

inline constexpr QLatin1StringView NodeIdsExporter_Group("NodeIdsExporter");
inline constexpr QLatin1StringView NodeIdsExporter_Sorting("Sorting"); ///< a column
inline constexpr int NodeIdsExporter_Sorting_Default = 1;

inline constexpr QLatin1StringView TypeNameCheck_Group("TypeNameCheck");
inline constexpr QLatin1StringView TypeNameCheck_Type("Type");
inline constexpr int TypeNameCheck_Type_Default = 0;

inline constexpr QLatin1StringView NodeAccessInfo_Group("NodeAccessInfo");
// The same key text also stands in other groups; only the group keeps these switches apart.
inline constexpr QLatin1StringView NodeAccessInfo_Enabled("Enabled");
inline constexpr bool NodeAccessInfo_Enabled_Default = false;
inline constexpr QLatin1StringView NodeAccessInfo_Mode("Mode"); ///< 0 roles, 1 users and groups
inline constexpr int NodeAccessInfo_Mode_Default = 0;
// The method that reads this key is named NodeAccessInfo_AddDefaultScopes().
inline constexpr QLatin1StringView NodeAccessInfo_AddDefaultRoles("AddDefaultRoles");
inline constexpr bool NodeAccessInfo_AddDefaultRoles_Default = true;

inline constexpr QLatin1StringView SimpleExtensionsView_Group("SimpleExtensionsView");
inline constexpr QLatin1StringView SimpleExtensionsView_Enabled("Enabled");
inline constexpr bool SimpleExtensionsView_Enabled_Default = false;

inline constexpr QLatin1StringView Documentation_Group("Documentation");
inline constexpr QLatin1StringView Documentation_Enabled("Enabled");
inline constexpr bool Documentation_Enabled_Default = false;
inline constexpr QLatin1StringView Documentation_MarkdownEnabled("Markdown");
inline constexpr bool Documentation_MarkdownEnabled_Default = true;
inline constexpr QLatin1StringView Documentation_DisableCodegeneration("DisableCodegeneration");
inline constexpr bool Documentation_DisableCodegeneration_Default = false;

} // namespace QuorvaneSettings

// The default counts only when the key is missing. Of a stored text, QVariant::toBool() takes an
// empty one, "0" and "false" in any case of letters as false, and everything else as true.
[[nodiscard]] bool checkBooleanSetting(QAnyStringView group, QAnyStringView key, bool defaultValue);

/// Reads single settings, each time anew from the store.
class QuorvaneSettingsAccess
{
public:
    // Returns the stored number without a range check: a file with Mode=7 gives 7, so the caller
    // must cope with values other than 0 and 1.
    [[nodiscard]] static int NodeAccessInfo_Mode();
    [[nodiscard]] static bool NodeAccessInfo_AddDefaultScopes();
    // Not checked for its range either.
    [[nodiscard]] static int TypeNameCheck_Type();
};
