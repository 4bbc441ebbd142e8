#pragma once

#include <QHash>
#include <QStyledItemDelegate>

class AttributesModelNode;
class QTreeView;

/// Wraps long values of the attributes panel. A type dictionary has 400,000 characters: the lines
/// of a value are kept for the width of the column, and only those in sight are painted.
class AttributesDelegate final : public QStyledItemDelegate
{
public:
    explicit AttributesDelegate(QTreeView *view);

    /// For other rows or another width.
    void forgetLines() { m_mapLines.clear(); }

    void paint(QPainter *painter, const QStyleOptionViewItem &option,
               const QModelIndex &index) const override;
    [[nodiscard]] QSize sizeHint(const QStyleOptionViewItem &option,
                                 const QModelIndex &index) const override;

protected:
    void initStyleOption(QStyleOptionViewItem *option, const QModelIndex &index) const override;

private:
    [[nodiscard]] QStringList lines(const QModelIndex &index) const;

    const QTreeView *m_pView;
    mutable QHash<const AttributesModelNode *, QStringList> m_mapLines;
};
