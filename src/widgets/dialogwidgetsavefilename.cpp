#include "dialogwidgetsavefilename.h"

#include <QFileDialog>

DialogWidgetSaveFilename::DialogWidgetSaveFilename(const QString &filter, const QString &fileName,
                                                   QWidget *parent)
    : DialogWidgetFilename(fileName, parent)
    , m_strFilter(filter)
{}

void DialogWidgetSaveFilename::sltButtonClicked()
{
    const QString path = QFileDialog::getSaveFileName(this, name(), {}, m_strFilter);
    if (!path.isEmpty())
        setFilename(path);
}

#include "moc_dialogwidgetsavefilename.cpp"
