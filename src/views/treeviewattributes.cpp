/*
 * Wraps a tree view whose open rows and column widths outlast a change of content. Expanding and
 * collapsing keep a set of row types up to date, and reset() opens the rows of these types again
 * when the model shows a node. The delegate keeps lines that depend on content and column width,
 * so they are dropped on a reset and when a section is resized.
 */
#include "treeviewattributes.h"

#include "views/attributesdelegate.h"
#include "views/attributesmodel.h"

#include <QHeaderView>
#include <QResizeEvent>

#include <algorithm>

using namespace Qt::StringLiterals;

TreeViewAttributes::TreeViewAttributes(QWidget *parent)
    : QTreeView(parent)
    , m_pDelegate(new AttributesDelegate(this))
{
    setWhatsThis(tr("View the attributes of the current item"));
    setAlternatingRowColors(true);
    setItemDelegate(m_pDelegate);
    setVerticalScrollMode(ScrollPerPixel); // one row may be higher than the panel
    setIndentation(14);
    header()->setDefaultSectionSize(fontMetrics().horizontalAdvance(u"NamespaceIndex"_s)
                                    + 3 * indentation());
    m_iNamesWidth = header()->defaultSectionSize();
    connect(this, &QTreeView::expanded, this, &TreeViewAttributes::sltExpand);
    connect(this, &QTreeView::collapsed, this, &TreeViewAttributes::sltCollapse);
    connect(header(), &QHeaderView::sectionResized, this, &TreeViewAttributes::sltWrapAnew);
}

QSize TreeViewAttributes::sizeHint() const
{
    return { 2 * header()->defaultSectionSize(), QTreeView::sizeHint().height() };
}

void TreeViewAttributes::setModel(QAbstractItemModel *model)
{
    QTreeView::setModel(model);
    if (header()->count() > 1) { // a last section that stretches never gets narrower than at first
        header()->setStretchLastSection(false);
        header()->setSectionResizeMode(1, QHeaderView::Stretch);
    }
}

/// The names leave half of the panel to the values. A width that somebody has chosen stays.
void TreeViewAttributes::resizeEvent(QResizeEvent *event)
{
    // An equal width means that nobody has moved the border. With a default of 150, a panel of 240
    // gives the names 120, and one of 400 gives them 150 again.
    if (header()->count() > 1 && header()->sectionSize(0) == m_iNamesWidth) {
        header()->resizeSection(
            0, std::min(header()->defaultSectionSize(), event->size().width() / 2));
        // Read back instead of computed, as the header may not grant the width asked for, such as
        // one below its minimum.
        m_iNamesWidth = header()->sectionSize(0);
    }
    QTreeView::resizeEvent(event);
}

void TreeViewAttributes::reset()
{
    m_pDelegate->forgetLines();
    QTreeView::reset();
    const auto *attributes = qobject_cast<AttributesModel *>(model());
    if (!attributes || attributes->mode() != AttributesModel::Mode::Node)
        return;
    // Iterates over a copy, because expand() signals sltExpand(), which inserts into the set.
    for (const AttributesModelNode::AttributeType type : QSet(m_setExpanded))
        expand(attributes->indexWithType(type));
}

void TreeViewAttributes::sltExpand(const QModelIndex &index)
{
    m_setExpanded.insert(AttributesModel::node(index)->type());
}

void TreeViewAttributes::sltCollapse(const QModelIndex &index)
{
    m_setExpanded.remove(AttributesModel::node(index)->type());
}

void TreeViewAttributes::sltWrapAnew()
{
    m_pDelegate->forgetLines();
    // Row heights depend on the wrapping. The delayed layout merges the many calls that come while
    // a border is dragged.
    scheduleDelayedItemsLayout();
}

#include "moc_treeviewattributes.cpp"
