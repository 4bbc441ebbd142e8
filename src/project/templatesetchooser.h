#pragma once

#include <QMap>
#include <QString>

class ProjectModel;

/// Lets the user choose another template set for a project, with all that the set wants to know.
class TemplateSetChooser
{
public:
    virtual ~TemplateSetChooser() = default;

    /// Gives the project the chosen set. False when the user gave up. The variables are values that
    /// the project had, by name.
    virtual bool chooseTemplateSet(ProjectModel *project, const QMap<QString, QString> &variables)
        = 0;

    /// Null where nobody can choose.
    [[nodiscard]] static TemplateSetChooser *current() { return ms_pCurrent; }
    /// The chooser stays the caller's.
    static void setCurrent(TemplateSetChooser *chooser) { ms_pCurrent = chooser; }

private:
    static inline TemplateSetChooser *ms_pCurrent = nullptr;
};
