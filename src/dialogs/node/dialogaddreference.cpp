/*
 * Lets the user choose a source, a reference type and a target, and adds that reference when the
 * entries pass the checks. Each end has a box that fills it with the selected node; the two boxes
 * exclude each other, as a node cannot be both ends. attempt() runs the checks from cheap to
 * specific, then adds the reference, marks the model that stores it and emits
 * sigReferenceInserted. An empty string means success throughout, any other text is the failure to
 * show.
 */
#include "dialogaddreference.h"

#include "nodes/zuvidenode.h"
#include "services/checks/childnames.h"
#include "services/edits/nodeedit.h"
#include "services/models/storingmodel.h"
#include "widgets/choosers/dialogwidgetbrowsenodeid.h"
#include "widgets/choosers/dialogwidgettype.h"
#include "widgets/darklabel.h"

#include <QCheckBox>
#include <QGridLayout>

using namespace Qt::StringLiterals;

static void addWideRow(QGridLayout *grid, QWidget *widget)
{
    // rowCount() is the index of the first row below those in use, so widgets stack in the order
    // of the calls.
    grid->addWidget(widget, grid->rowCount(), 0, 1, 2);
}

DialogAddReference::DialogAddReference(ZuVideNode *node, QWidget *parent)
    : AttemptDialog(parent)
    , m_pNode(node)
    , m_pReferenceType(new DialogWidgetType(ZuVideNode::findNode(BaseNodeId::References)))
{
    setWindowTitle(tr("Add Reference"));
    m_pReferenceType->setObjectName("referenceType"_L1);
    auto *grid = new QGridLayout;
    grid->setColumnMinimumWidth(0, 200);
    m_source = addEnd(grid, tr("NodeId Source"), u"source"_s);
    addWideRow(grid, new DarkLabel(tr("Reference Type")));
    addWideRow(grid, m_pReferenceType);
    m_target = addEnd(grid, tr("NodeId Target"), u"target"_s);
    setForm(grid, tr("Add Reference"));

    connect(m_source.isSelectedNode, &QCheckBox::toggled, this,
            [this] { takeSelectedNode(m_source, m_target); });
    connect(m_target.isSelectedNode, &QCheckBox::toggled, this,
            [this] { takeSelectedNode(m_target, m_source); });
    // Comes after the connections, so that ticking the box runs takeSelectedNode() and fills in
    // the source. Without a node the box stays unticked and no signal is sent.
    m_source.isSelectedNode->setChecked(node);
}

DialogAddReference::End DialogAddReference::addEnd(QGridLayout *grid, const QString &title,
                                                   const QString &name) const
{
    const End end{ new QCheckBox,
                   new DialogWidgetBrowseNodeId(ZuVideNode::findNode(BaseNodeId::RootFolder)) };
    // The name "source" gives the box "sourceIsSelected", while the field itself is called
    // "source".
    end.isSelectedNode->setObjectName(name + "IsSelected"_L1);
    end.isSelectedNode->setEnabled(!m_pNode.isNull());
    end.nodeId->setObjectName(name);
    auto *label = new QLabel(tr("seleceted node"));
    label->setBuddy(end.isSelectedNode);

    addWideRow(grid, new DarkLabel(title));
    // Read once for both widgets: adding the label raises rowCount(), and the box would land one
    // row lower.
    const int row = grid->rowCount();
    grid->addWidget(label, row, 0);
    grid->addWidget(end.isSelectedNode, row, 1);
    addWideRow(grid, end.nodeId);
    return end;
}

void DialogAddReference::takeSelectedNode(const End &end, const End &other) const
{
    const bool isChecked = end.isSelectedNode->isChecked();
    end.nodeId->setDisabled(isChecked);
    if (!isChecked)
        return;
    // Unticking the other box runs this method for that end, which enables its field again but
    // leaves the NodeId in it.
    other.isSelectedNode->setChecked(false);
    end.nodeId->setNodeId(m_pNode->nodeId());
    // Clears the same node from the other end, for example after the tick moved from source to
    // target; otherwise both ends would be identical and checkDialog() would refuse them.
    if (other.nodeId->nodeId() == m_pNode->nodeId())
        other.nodeId->removeNodeId();
}

QString DialogAddReference::checkDialog() const
{
    const UaNodeId source = m_source.nodeId->nodeId();
    const UaNodeId target = m_target.nodeId->nodeId();
    if (source == target)
        return tr("Failed: Source and target identical.");
    if (target.isNull())
        return tr("Failed: Missing parameter target.");
    if (source.isNull())
        return tr("Failed: Missing parameter source.");
    // Only the source has to exist as a node. A target that is not found is accepted, and then has
    // no name to check.
    if (!ZuVideNode::findNode(source))
        return tr("Failed: Source node not found.");
    return {};
}

QString DialogAddReference::checkName(ZuVideNode *source, const ZuVideNode *target) const
{
    const QString obstacle = target
        ? ChildNames::obstacleFor(source,
                                  { PlannedChild::asItIs(target, m_pReferenceType->nodeId()) })
        : QString();
    return obstacle.isEmpty() ? QString() : tr("Failed: %1").arg(obstacle);
}

QString DialogAddReference::attempt()
{
    if (QString failure = checkDialog(); !failure.isEmpty())
        return failure;
    // Not null, because checkDialog() has just looked up the same NodeId.
    ZuVideNode *source = ZuVideNode::findNode(m_source.nodeId->nodeId());
    const UaNodeId targetId = m_target.nodeId->nodeId();
    if (QString failure = checkName(source, ZuVideNode::findNode(targetId)); !failure.isEmpty())
        return failure;
    if (QString failure = addReference(source, targetId, m_pReferenceType->nodeId());
        !failure.isEmpty())
        return failure;

    NodeEdit edit;
    edit.touch(storingModel(source->nodeId(), targetId));
    edit.report();
    // The second argument is null when the target is only known by its NodeId.
    emit sigReferenceInserted(source, ZuVideNode::findNode(targetId));
    return {};
}

#include "moc_dialogaddreference.cpp"
