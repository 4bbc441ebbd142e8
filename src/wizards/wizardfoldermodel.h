#pragma once

#include "wizards/wizardfoldermodelnode.h"

#include <QAbstractItemModel>

/// The folders below a root folder that lead to template sets. The root itself is no row.
class WizardFolderModel final : public QAbstractItemModel
{
    Q_OBJECT

public:
    explicit WizardFolderModel(const QString &rootFolder, QObject *parent = nullptr);

    /// The deepest folder on the way to a path; invalid when the tree has none.
    [[nodiscard]] QModelIndex folderIndex(const QString &path) const;
    [[nodiscard]] QString dirPath(const QModelIndex &index) const;

    [[nodiscard]] QModelIndex index(int row, int column,
                                    const QModelIndex &parent = {}) const override;
    using QObject::parent;
    [[nodiscard]] QModelIndex parent(const QModelIndex &index) const override;
    [[nodiscard]] int rowCount(const QModelIndex &parent = {}) const override;
    [[nodiscard]] int columnCount(const QModelIndex &parent = {}) const override;
    [[nodiscard]] QVariant data(const QModelIndex &index, int role) const override;
    [[nodiscard]] QVariant headerData(int section, Qt::Orientation orientation,
                                      int role) const override;

private:
    [[nodiscard]] const WizardFolderModelNode *node(const QModelIndex &index) const;
    [[nodiscard]] QModelIndex indexOf(const WizardFolderModelNode *node) const;

    WizardFolderModelNode m_root;
};
