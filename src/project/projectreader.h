#pragma once

#include "project/projectmodel.h"

/// Opens project files: loads the models that they list and finds their template set.
class ProjectReader
{
public:
    /// Null when the project can't be opened, or when the user gave up; the user knows why. Models
    /// that were loaded by then stay loaded until the caller clears them.
    [[nodiscard]] std::unique_ptr<ProjectModel> readProjectFile(const QString &fileName);
};
