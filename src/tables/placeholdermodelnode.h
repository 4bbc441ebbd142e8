#pragma once

#include "nodes/zuvidenode.h"
#include "tables/abstractmodelnode.h"

#include <QPointer>

/// A row of a placeholder's table: the name and the type of one child.
class PlaceHolderModelNode final : public AbstractModelNode
{
public:
    enum Column : int { NameColumn, TypeColumn, CopyColumn, RemoveColumn };

    /// A lock leaves only the icon that copies the row.
    PlaceHolderModelNode(const QString &name, ZuVideNode *typeDefinition, bool isLocked = false);

    /// The text of the BrowseName. A row without one does not count.
    [[nodiscard]] QString name() const override { return m_strName; }
    void clear() { m_strName.clear(); }
    [[nodiscard]] bool isLocked() const { return m_bLocked; }
    /// Null when it was deleted.
    [[nodiscard]] ZuVideNode *typeDefinition() const { return m_pTypeDefinition; }

    [[nodiscard]] AbstractModelNode *nextNode(const QString &name) override;

    [[nodiscard]] QWidget *editor(int column, QWidget *parent) const override;
    void setEditorData(QWidget *editor, const QModelIndex &index) const override;
    void setModelData(QWidget *editor, const QModelIndex &index) override;

private:
    QString m_strName;
    QPointer<ZuVideNode> m_pTypeDefinition;
    bool m_bLocked;
};
