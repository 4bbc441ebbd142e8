#pragma once

#include <QList>

class ProjectModelNodeModel;

/// What keeps a command from changing the models of the project: the user is told of it, or asked.
/// Nothing has changed when the answer is false.
namespace ModelListQuestions {

[[nodiscard]] bool mayRemove(quint16 index);
[[nodiscard]] bool mayCompress(quint16 index);
/// Whether another file may take the place of the model's content.
[[nodiscard]] bool mayUpdate(const ProjectModelNodeModel *model);

/// The models that have to be read from their files again together with this one.
[[nodiscard]] QList<quint16> modelsToReload(quint16 index);
/// Saves those models, unless what they refer to is dropped with unsaved changes of this one.
[[nodiscard]] bool mayReload(quint16 index, const QList<quint16> &dependent);

} // namespace ModelListQuestions
