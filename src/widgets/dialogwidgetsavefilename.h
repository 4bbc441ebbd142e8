#pragma once

#include "widgets/dialogwidgetfilename.h"

/// A field for the name of a file that is to be written.
class DialogWidgetSaveFilename final : public DialogWidgetFilename
{
    Q_OBJECT

public:
    DialogWidgetSaveFilename(const QString &filter, const QString &fileName,
                             QWidget *parent = nullptr);

protected:
    void sltButtonClicked() override;

private:
    QString m_strFilter;
};
