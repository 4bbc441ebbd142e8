/*
 * Presents the folders below a root to item views as a tree with one column. The root has no index
 * of its own: node() turns an invalid index into it, and indexOf() does the reverse. A valid index
 * carries a pointer to its node, so the nodes must stay in place while indexes are in use.
 */
#include "wizardfoldermodel.h"

#include "core/filepaths.h"
#include "core/sharedicon.h"

using namespace Qt::StringLiterals;

WizardFolderModel::WizardFolderModel(const QString &rootFolder, QObject *parent)
    : QAbstractItemModel(parent)
    , m_root(rootFolder)
{
    m_root.populateNode();
}

QModelIndex WizardFolderModel::folderIndex(const QString &path) const
{
    // Goes down as far as the names match: for "a/b/c" with no "c" in "b", the result is the index
    // of "b". When even "a" is unknown it is invalid, like that of the root.
    const WizardFolderModelNode *folder = &m_root;
    for (const QString &name : FilePaths::pathBelow(m_root.dirPath(), path).split(u'/')) {
        const WizardFolderModelNode *child = folder->child(name);
        if (!child)
            break;
        folder = child;
    }
    return indexOf(folder);
}

QString WizardFolderModel::dirPath(const QModelIndex &index) const
{
    return node(index)->dirPath();
}

QModelIndex WizardFolderModel::index(int row, int column, const QModelIndex &parent) const
{
    return column == 0 ? indexOf(node(parent)->at(row)) : QModelIndex();
}

QModelIndex WizardFolderModel::parent(const QModelIndex &index) const
{
    // For a top folder the parent is the root, which becomes the invalid index that Qt expects
    // there.
    return indexOf(node(index)->parent());
}

int WizardFolderModel::rowCount(const QModelIndex &parent) const
{
    return node(parent)->childrenCount();
}

int WizardFolderModel::columnCount(const QModelIndex &) const
{
    return 1;
}

QVariant WizardFolderModel::data(const QModelIndex &index, int role) const
{
    if (index.isValid() && role == Qt::DisplayRole)
        return node(index)->name();
    if (index.isValid() && role == Qt::DecorationRole)
        return sharedIcon(u"treefolder"_s);
    return {};
}

QVariant WizardFolderModel::headerData(int, Qt::Orientation, int role) const
{
    return role == Qt::DisplayRole ? tr("Tempalte Sets") : QVariant();
}

const WizardFolderModelNode *WizardFolderModel::node(const QModelIndex &index) const
{
    return index.isValid()
        ? static_cast<const WizardFolderModelNode *>(index.constInternalPointer())
        : &m_root;
}

QModelIndex WizardFolderModel::indexOf(const WizardFolderModelNode *node) const
{
    return node && node != &m_root ? createIndex(node->row(), 0, node) : QModelIndex();
}

#include "moc_wizardfoldermodel.cpp"
