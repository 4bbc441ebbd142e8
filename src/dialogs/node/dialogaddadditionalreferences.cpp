/*
 * Turns ticks in a tree into references of one type. The ticks present when the type was chosen
 * are the baseline; accept() compares the current ticks with it and gets one list of targets to
 * add and one to remove. Choosing another type switches the model and takes a new baseline, so
 * only changes made under the type shown at the end are written. All refusals are settled before
 * the first reference is touched.
 */
#include "dialogaddadditionalreferences.h"

#include "core/usermessage.h"
#include "nodes/typehierarchy.h"
#include "services/checks/childnames.h"
#include "services/checks/modelrefusals.h"
#include "services/checks/referencerules.h"
#include "services/edits/referenceediting.h"
#include "services/instances/childreferences.h"
#include "tree/boldnodesdelegate.h"
#include "tree/uainformationmodeladditionalreference.h"
#include "widgets/buttonrow.h"
#include "widgets/choosers/dialogwidgettypenonabstract.h"
#include "widgets/wrongtexts.h"

#include <QLabel>
#include <QPushButton>
#include <QTreeView>
#include <QVBoxLayout>

#include <algorithm>

using namespace Qt::StringLiterals;

// Also drops nodes that were deleted in the meantime, so callers may dereference what is left.
// With A and C ticked and a baseline of A and B, one call gives C as added, and the call with the
// lists swapped gives B as removed.
static QList<QPointer<ZuVideNode>> without(QList<QPointer<ZuVideNode>> nodes,
                                           const QList<QPointer<ZuVideNode>> &others)
{
    nodes.removeIf([&others](const auto &node) { return !node || others.contains(node); });
    return nodes;
}

/// References from notifiers and event sources give it none in the tree.
static bool hasOnePlace(const ZuVideNode *node)
{
    // Counts only references that point to the node from an existing source and build the tree. A
    // node with two of them can lose one; with exactly one, removing it would leave none.
    return std::ranges::count_if(node->references(),
                                 [node](const UaReference *reference) {
                                     return reference->target() == node && reference->source()
                                         && reference->createsAddressSpace();
                                 })
        == 1;
}

// Members are initialised in the order of their declaration: m_lstTargets reads the ticks of
// m_pModel, which therefore has to be declared before it.
DialogAddAdditionalReferences::DialogAddAdditionalReferences(ZuVideNode *node, QWidget *parent)
    : QDialog(parent)
    , m_pNode(node)
    , m_pReferenceType(
          new DialogWidgetTypeNonAbstract(ZuVideNode::findNode(BaseNodeId::References)))
    , m_pModel(new UaInformationModelAdditionalReference(node, BaseNodeId::Organizes, this))
    , m_lstTargets(m_pModel->selectedNodes())
{
    setWindowTitle(tr("Browse Node"));
    m_pReferenceType->setObjectName("referenceType"_L1);
    // The same type that the model was created with. It is set before the signal is connected, so
    // the slot does not run for it.
    m_pReferenceType->setNodeId(BaseNodeId::Organizes);
    m_pReferenceType->setMaxNamespaceIndex(node->nodeId().namespaceIndex());
    connect(m_pReferenceType, &DialogWidgetType::sigNodeIdChanged, this,
            &DialogAddAdditionalReferences::sltReferenceTypeChanged);
    initLayout();
    resize(440, 500);
    // Comes after resize(), so that a stored geometry can take the place of the default size.
    m_geometry.emplace(this, u"AddAdditionalReferences"_s);
}

void DialogAddAdditionalReferences::initLayout()
{
    auto *label = new QLabel(tr("Reference Type"));
    label->setBuddy(m_pReferenceType);
    auto *view = new QTreeView;
    view->setObjectName("targets"_L1);
    view->setModel(m_pModel);
    view->setItemDelegate(new BoldNodesDelegate(view));
    view->expand(m_pModel->index(0, 0));

    auto *layout = new QVBoxLayout(this);
    layout->addWidget(label);
    layout->addWidget(m_pReferenceType);
    layout->addWidget(view);
    addButtonRow(this, layout)->setText(tr("&OK"));
    m_pReferenceType->setFocus();
}

void DialogAddAdditionalReferences::sltReferenceTypeChanged(const UaNodeId &referenceType)
{
    m_pModel->setReferenceType(referenceType);
    // Without a new baseline, accept() would compare the ticks of this type with the references of
    // the previous one.
    m_lstTargets = m_pModel->selectedNodes();
}

QString DialogAddAdditionalReferences::refusal(const QList<QPointer<ZuVideNode>> &added,
                                               const QList<QPointer<ZuVideNode>> &removed) const
{
    const UaNodeId type = m_pReferenceType->nodeId();
    const ZuVideNode *typeNode = ZuVideNode::findNode(type);
    if (hasFieldOfItsOwn(type))
        return ModelRefusals::hasField(typeNode);
    for (const QPointer<ZuVideNode> &target : removed) {
        // Only a type that builds the tree can take a place away, so other references may go even
        // if the target has a single place.
        if (TypeHierarchy::createsAddressSpace(type) && hasOnePlace(target))
            return tr("%1 would lose its only place in the tree.").arg(target->browseName().name());
    }
    const PlannedChild source = ReferenceRules::endAt(m_pNode);
    QList<PlannedChild> children;
    for (const QPointer<ZuVideNode> &target : added) {
        const PlannedChild child = PlannedChild::asItIs(target, type);
        if (QString reason = ModelRefusals::misplaced(source, child, type); !reason.isEmpty())
            return reason;
        // Collected so that the name check gets all new children at once, after each has passed
        // the check of its place.
        children.append(child);
    }
    return ChildNames::obstacleFor(m_pNode, children);
}

void DialogAddAdditionalReferences::accept()
{
    if (!WrongTexts::check(this))
        return;
    const QList<QPointer<ZuVideNode>> added = without(m_pModel->selectedNodes(), m_lstTargets);
    const QList<QPointer<ZuVideNode>> removed = without(m_lstTargets, m_pModel->selectedNodes());
    // The pointer is null if the node was deleted while the dialog was open; there is nothing left
    // to edit then.
    if (!m_pNode || (added.isEmpty() && removed.isEmpty())) {
        reject();
        return;
    }
    const UaNodeId type = m_pReferenceType->nodeId();
    if (const QString reason = refusal(added, removed); !reason.isEmpty()) {
        UserMessage::showWarning(tr("The edit is not possible"), reason);
        // The dialog stays open with its ticks, so the user can correct them.
        return;
    }
    // Both lists were fixed before this first change, so the edits cannot alter what is still to
    // be added or removed.
    for (const QPointer<ZuVideNode> &target : removed)
        ReferenceEditing::remove(m_pNode->reference(target->nodeId(), type, false));
    for (const QPointer<ZuVideNode> &target : added)
        ReferenceEditing::add(m_pNode, target, type);
    QDialog::accept();
}

#include "moc_dialogaddadditionalreferences.cpp"
