#pragma once

#include "widgets/dialogwidgetfilename.h"

class QLabel;

/// The same for a folder. One that does not exist is red, and a line below the field says so.
class DialogWidgetDirectory : public DialogWidgetFilename
{
    Q_OBJECT

public:
    explicit DialogWidgetDirectory(const QString &name, QWidget *parent = nullptr);

    /// Relative paths count from there; else from the current folder.
    void setBaseFolder(const QString &folder);

    /// With a "/" at the end; empty for an empty field.
    [[nodiscard]] QString filename() const override;
    /// The same from the root on: in a project file a relative path would start at that file, not
    /// at the current folder.
    [[nodiscard]] QString absolutePath() const;
    /// Whether the field names a folder.
    [[nodiscard]] bool exists() const;

protected:
    void sltButtonClicked() override;

private:
    void showExistence();
    /// Signals a folder that has come or gone.
    void sltFocusWindowChanged();

    QString m_strBaseFolder = QStringLiteral(".");
    QLabel *m_pMissing;
};
