#pragma once

#include "views/attributesmodelnode.h"

#include <QSet>
#include <QTreeView>

class AttributesDelegate;

/// The attributes panel. The kinds of rows that the user has opened are open for the next node too.
class TreeViewAttributes final : public QTreeView
{
    Q_OBJECT

public:
    explicit TreeViewAttributes(QWidget *parent = nullptr);

    /// Wide enough for names and values.
    [[nodiscard]] QSize sizeHint() const override;
    void setModel(QAbstractItemModel *model) override;
    void reset() override;

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    void sltExpand(const QModelIndex &index);
    void sltCollapse(const QModelIndex &index);
    void sltWrapAnew();

    AttributesDelegate *m_pDelegate;
    QSet<AttributesModelNode::AttributeType> m_setExpanded;
    int m_iNamesWidth; ///< what the first column got, until somebody changes it
};
