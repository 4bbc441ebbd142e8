#pragma once

#include <QDialog>

class DialogWidgetDirectory;
class QPushButton;

/// Chooses the folder for generated code. It has to exist.
class DialogOutputpath : public QDialog
{
    Q_OBJECT

public:
    /// Relative paths count from the project's folder, as in its file.
    DialogOutputpath(const QString &path, const QString &projectFolder, QWidget *parent = nullptr);

    /// Absolute, with a "/" at the end.
    [[nodiscard]] QString outputPath() const;

private:
    void sltFileChanged();

    DialogWidgetDirectory *m_pDirectory;
    QPushButton *m_pOk;
};
