#pragma once

#include <QObject>

class ProjectModelNodeModel;

/// Writes the user's models to their files, with their type dictionaries beside them.
class ModelSaving : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    /// The models of the open project whose files lack changes.
    [[nodiscard]] static QList<ProjectModelNodeModel *> unsavedModels();
    /// Those whose files were deleted: only the window still has them. Not the locked ones: their
    /// owners may have renamed the files.
    static void markLostModels();
    /// False when one of them could not be saved; the others are saved nevertheless.
    bool sltSaveAllModels();

signals:
    /// What goes on now, and for how long that is of interest: a StatusTime.
    void statusChanged(const QString &text, int time);
};
