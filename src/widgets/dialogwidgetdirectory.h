#pragma once

#include "widgets/dialogwidgetfilename.h"

/// The same for a folder; one that does not exist is red.
class DialogWidgetDirectory : public DialogWidgetFilename
{
    Q_OBJECT

public:
    explicit DialogWidgetDirectory(const QString &name, QWidget *parent = nullptr);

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
    void sltCheckDirectory(const QString &path);
};
