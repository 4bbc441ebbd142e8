/*
 * Joins a name field and a folder field into one path. An edit in either raises changed(), and the
 * widget's own slot then checks the folder in the name again. path() is worked out from both
 * fields at each call, so no stored path has to be kept in step.
 */
#include "filelocationfields.h"

#include "core/filepaths.h"
#include "widgets/dialogwidgetdirectory.h"
#include "widgets/fieldstyle.h"
#include "widgets/labelledfield.h"

#include <QFileInfo>
#include <QLineEdit>
#include <QPushButton>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

FileLocationFields::FileLocationFields(const Texts &texts, QWidget *parent)
    : QWidget(parent)
    , m_pName(new QLineEdit)
    , m_pBrowse(FieldStyle::newDialogButton())
    , m_pLocation(new DialogWidgetDirectory({}))
{
    m_pName->setObjectName(u"fileName"_s);
    m_pBrowse->setObjectName(u"browse"_s);
    m_pLocation->setObjectName(u"location"_s);
    auto *nameRow = new QWidget;
    FieldStyle::layOutRow(nameRow, { m_pName, m_pBrowse });
    // The buddy of the label is the row, so its shortcut needs the proxy to reach the name.
    nameRow->setFocusProxy(m_pName);

    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    addLabelledField(layout, texts.nameLabel, nameRow, texts.nameHelp);
    addLabelledField(layout, tr("Location"), m_pLocation, texts.locationHelp);
    setMinimumWidth(usefulWidth);

    // Connected before a form can connect its own slots, which therefore find the fault up to
    // date.
    connect(this, &FileLocationFields::changed, m_pName,
            [this] { FieldStyle::showFolderOf(m_pName, path()); });
    connect(m_pName, &QLineEdit::textChanged, this, &FileLocationFields::changed);
    connect(m_pLocation, &DialogWidgetFilename::sigFileChanged, this, &FileLocationFields::changed);
}

QString FileLocationFields::name() const
{
    return m_pName->text().trimmed(); // as a project file gives it back
}

void FileLocationFields::setName(const QString &name)
{
    m_pName->setText(name);
}

QString FileLocationFields::location() const
{
    return m_pLocation->filename();
}

void FileLocationFields::setLocation(const QString &folder)
{
    m_pLocation->setFilename(folder);
}

bool FileLocationFields::hasLocation() const
{
    return m_pLocation->exists();
}

QString FileLocationFields::path() const
{
    return FilePaths::fromFolder(location(), name());
}

void FileLocationFields::setPath(const QString &path)
{
    const QFileInfo file(path);
    // "/data/a.csv" gives the location "/data" and the name "a.csv". For an empty path QFileInfo
    // would give ".", but the field is to be empty. The name goes last, so its change is signalled
    // when the new location is already there.
    setLocation(path.isEmpty() ? QString() : file.path());
    setName(file.fileName());
}

#include "moc_filelocationfields.cpp"
