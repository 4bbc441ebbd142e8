#pragma once

#include "tables/abstractnodedocumentmodel.h"

/// A table of what a data type defines: values, bits or fields. Their order counts, so four icons
/// follow the texts of each row: up, down, copy and remove.
class DefinitionModel : public AbstractNodeDocumentModel
{
    Q_OBJECT

public:
    enum Action : int { Up, Down, Copy, Remove, NoAction };

    /// What a click on the cell is to do.
    [[nodiscard]] Action action(const QModelIndex &index) const;
    // Only for rows whose icon is enabled.
    void up(const QModelIndex &index);
    void down(const QModelIndex &index);

    [[nodiscard]] QList<int> smallColumns() const override;
    [[nodiscard]] int columnCount(const QModelIndex &parent = {}) const override;
    [[nodiscard]] Qt::ItemFlags flags(const QModelIndex &index) const override;
    [[nodiscard]] QVariant data(const QModelIndex &index,
                                int role = Qt::DisplayRole) const override;

protected:
    DefinitionModel(int textColumns, QObject *parent);

    /// For the cells before the icons, and never for the root.
    [[nodiscard]] virtual QVariant cellData(const QModelIndex &index, int role) const = 0;

private:
    /// Whether it can be clicked or not.
    [[nodiscard]] Action actionOfColumn(int column) const;

    int m_iTextColumns;
};
