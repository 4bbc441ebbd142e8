#include "dialogwidgetdirectory.h"

#include <QFileDialog>
#include <QLineEdit>

DialogWidgetDirectory::DialogWidgetDirectory(const QString &name, QWidget *parent)
    : DialogWidgetFilename(name, parent)
{
    connect(lineEdit(), &QLineEdit::textChanged, this, &DialogWidgetDirectory::sltCheckDirectory);
    sltCheckDirectory(name);
}

QString DialogWidgetDirectory::filename() const
{
    const QString name = DialogWidgetFilename::filename();
    return name.isEmpty() || name.endsWith(u'/') ? name : name + u'/';
}

QString DialogWidgetDirectory::absolutePath() const
{
    if (filename().isEmpty())
        return {};
    const QString path = QDir(filename()).absolutePath();
    return path.endsWith(u'/') ? path : path + u'/';
}

bool DialogWidgetDirectory::exists() const
{
    return QFileInfo(filename()).isDir();
}

void DialogWidgetDirectory::sltButtonClicked()
{
    const QString text = lineEdit()->text();
    const QString start = !text.isEmpty() && QFile::exists(text) ? text : name();
    const QString path = QFileDialog::getExistingDirectory(this, tr("Open Directory"), start);
    if (!path.isEmpty())
        setFilename(path);
    sltCheckDirectory(lineEdit()->text()); // the user may have made the folder meanwhile
    emit sigFileChanged(lineEdit()->text());
}

void DialogWidgetDirectory::sltCheckDirectory(const QString &path)
{
    if (QFile::exists(path))
        setDefaultColor();
    else
        setColor(Qt::red);
}

#include "moc_dialogwidgetdirectory.cpp"
