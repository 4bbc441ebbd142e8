#pragma once

#include <QDialog>

class DialogWidgetDirectory;
class QPushButton;

/// Chooses the folder for generated code. It has to exist.
class DialogOutputpath : public QDialog
{
    Q_OBJECT

public:
    explicit DialogOutputpath(const QString &path, QWidget *parent = nullptr);

    /// Absolute, with a "/" at the end.
    [[nodiscard]] QString outputPath() const;

private:
    void sltFileChanged(const QString &text);

    DialogWidgetDirectory *m_pDirectory;
    QPushButton *m_pOk;
};
