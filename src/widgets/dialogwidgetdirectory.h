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

protected:
    void sltButtonClicked() override;

private:
    void sltCheckDirectory(const QString &path);
};
