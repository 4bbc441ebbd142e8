/*
 * Keeps the rows of a table as a tree in which each row owns those below it. Methods that change
 * the tree find the model through the parents and wrap the change in its begin and end calls, so
 * that views follow. The position of each row is stored in the row itself and has to be renewed
 * with every change, because indexes are built from it. The rest is default behaviour for cells
 * and the naming of copies.
 */
#include "abstractmodelnode.h"

#include "core/incrementname.h"
#include "nodes/placeholders.h"
#include "nodes/zuvidenode.h"
#include "tables/abstractnodedocumentmodel.h"

#include <algorithm>

using namespace Qt::StringLiterals;

AbstractModelNode::~AbstractModelNode()
{
    // A row does not remove itself from its parent's list, so one that still stands in a tree has
    // to go through deleteNodes().
    qDeleteAll(m_lstChildren);
}

AbstractNodeDocumentModel *AbstractModelNode::model() const
{
    // Only the root holds the pointer, so the call climbs to it. In a detached tree it ends with
    // null, and changes there are not announced.
    return m_pParent ? m_pParent->model() : m_pModel;
}

bool AbstractModelNode::isLast() const
{
    return m_pParent && m_iRow == m_pParent->rows() - 1;
}

AbstractModelNode *AbstractModelNode::at(int position) const
{
    // Gives null for a position outside the list, which rowAbove() relies on when it asks for -1.
    return m_lstChildren.value(position);
}

void AbstractModelNode::addNode(AbstractModelNode *child)
{
    insertNode(child, rows());
}

void AbstractModelNode::insertNode(AbstractModelNode *child, int position)
{
    // With three rows, 7 becomes 3 and -1 becomes 0.
    position = std::clamp(position, 0, rows());
    AbstractNodeDocumentModel *table = model();
    if (table)
        table->beginInsertRows(table->indexOf(this), position, position);
    m_lstChildren.insert(position, child);
    child->m_pParent = this;
    // This has to come before endInsertRows(), since views then ask for indexes, which take their
    // row number from here.
    renumberFrom(position);
    if (table)
        table->endInsertRows();
}

void AbstractModelNode::deleteNodes(int first, int count)
{
    // The rows are freed only after takeNodes() has ended the removal, when the model no longer
    // shows them.
    qDeleteAll(takeNodes(first, count));
}

QList<AbstractModelNode *> AbstractModelNode::takeNodes(int first, int count)
{
    // An empty range must not reach beginRemoveRows(), which takes the last row inclusively: first
    // 2 and count 3 announce 2 to 4.
    if (count <= 0)
        return {};
    Q_ASSERT(first >= 0 && first + count <= rows());

    AbstractNodeDocumentModel *table = model();
    if (table)
        table->beginRemoveRows(table->indexOf(this), first, first + count - 1);
    const QList<AbstractModelNode *> taken = m_lstChildren.mid(first, count);
    m_lstChildren.remove(first, count);
    for (AbstractModelNode *row : taken)
        row->m_pParent = nullptr;
    renumberFrom(first);
    if (table)
        table->endRemoveRows();
    return taken;
}

void AbstractModelNode::moveUp(int position)
{
    Q_ASSERT(position > 0 && position < rows());

    AbstractNodeDocumentModel *table = model();
    if (table) {
        // Qt takes the destination as the row before which the moved one lands, so moving row 3 up
        // names 2.
        const QModelIndex parent = table->indexOf(this);
        table->beginMoveRows(parent, position, position, parent, position - 1);
    }
    m_lstChildren.swapItemsAt(position - 1, position);
    renumberFrom(position - 1);
    if (table)
        table->endMoveRows();
}

void AbstractModelNode::renumberFrom(int position)
{
    for (; position < rows(); ++position)
        m_lstChildren.at(position)->m_iRow = position;
}

Qt::ItemFlags AbstractModelNode::flags(const QModelIndex & /*index*/) const
{
    return Qt::ItemIsSelectable | Qt::ItemIsEnabled;
}

QWidget *AbstractModelNode::editor(int /*column*/, QWidget * /*parent*/) const
{
    return nullptr;
}

void AbstractModelNode::setEditorData(QWidget * /*editor*/, const QModelIndex & /*index*/) const {}

void AbstractModelNode::setModelData(QWidget * /*editor*/, const QModelIndex & /*index*/) {}

QString AbstractModelNode::nextName() const
{
    // The name is raised before the test. If Level has a sibling Level2, the copy becomes Level3.
    return name().isEmpty() ? QString() : freeName(incName(name()), siblingNames());
}

AbstractModelNode *AbstractModelNode::nextNode(const QString & /*name*/)
{
    return new AbstractModelNode;
}

QString AbstractModelNode::incName(const QString &name)
{
    if (name.isEmpty())
        return u"1"_s;
    if (name == "<>"_L1)
        return u"<1>"_s;
    // Brackets come off before counting; otherwise the closing one would be the last character and
    // <Level> would become <Level>2.
    if (Placeholders::isInBrackets(name))
        return Placeholders::withBrackets(incName(Placeholders::withoutBrackets(name)));
    return name.back().isDigit() ? incrementName(name) : name + u'2';
}

QString AbstractModelNode::typeFromId(const UaNodeId &id)
{
    const ZuVideNode *node = ZuVideNode::findNode(id);
    return node ? node->displayName().text() : QString();
}

void AbstractModelNode::markModified()
{
    if (AbstractNodeDocumentModel *table = model())
        table->setModified(true);
}

Qt::ItemFlags AbstractModelNode::parentFlags(const QModelIndex &index, int column)
{
    // Goes through the model to the parent row's own flags(), so a row can take over whether its
    // parent is enabled.
    return index.parent().siblingAtColumn(column).flags();
}

QSet<QString> AbstractModelNode::siblingNames() const
{
    QSet<QString> names;
    for (const AbstractModelNode *sibling : siblings())
        names.insert(sibling->name());
    return names;
}

QString AbstractModelNode::freeName(QString name, const QSet<QString> &taken)
{
    // The name itself is tried first, so a free one comes back unchanged.
    while (taken.contains(name))
        name = incName(name);
    return name;
}
