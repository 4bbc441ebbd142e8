/*
 * Offers the declared children of a node as check boxes and carries out the difference between the
 * boxes and the state at opening. The declared parts, their initial states and the rows of the
 * check list share one index, so they must keep the same order and length. Accepting first
 * collects the children whose boxes were cleared, then has their loss approved, and only after
 * that adds and removes through a single edit.
 */
#include "dialogcheckchildren.h"

#include "core/usermessage.h"
#include "nodes/zuvidenode.h"
#include "services/edits/deletionplan.h"
#include "services/edits/nodedeletion.h"
#include "services/edits/nodeedit.h"
#include "services/edits/partsthatgo.h"
#include "widgets/buttonrow.h"
#include "widgets/checklist.h"

#include <QCheckBox>
#include <QVBoxLayout>

DialogCheckChildren::DialogCheckChildren(ZuVideNode *node, QWidget *parent)
    : QDialog(parent)
    , m_pNode(node)
    , m_lstChildren(DeclaredChildren::offeredTo(node))
    , m_pList(new CheckList)
{
    setWindowTitle(tr("Add/Remove Children"));
    addChildren();
    auto *layout = new QVBoxLayout(this);
    layout->addWidget(m_pList);
    addButtonRow(this, layout);
}

void DialogCheckChildren::addChildren()
{
    for (const DeclaredPlace::Part &child : std::as_const(m_lstChildren)) {
        const bool exists = DeclaredChildren::find(m_pNode, child.declaration);
        const bool isMandatory = child.rule == BaseNodeId::Mandatory;
        // An existing mandatory child cannot be unticked, but a missing one can still be ticked
        // and thereby added.
        m_pList->addBox(child.declaration->browseName().name(), exists)
            ->setDisabled(exists && isMandatory);
        m_lstInitialStates.append(exists);
    }
}

QList<ZuVideNode *> DialogCheckChildren::childrenThatGo() const
{
    QList<ZuVideNode *> children;
    for (qsizetype row = 0; row < m_lstChildren.size(); ++row) {
        // Rows that are still ticked, or were never ticked, lose nothing; a cleared row counts
        // only when findOwn() returns a child for it.
        ZuVideNode *child = m_pList->isChecked(row) || !m_lstInitialStates.at(row)
            ? nullptr
            : DeclaredChildren::findOwn(m_pNode, m_lstChildren.at(row).declaration);
        if (child)
            children.append(child);
    }
    return children;
}

bool DialogCheckChildren::mayGo(const QList<ZuVideNode *> &children) const
{
    PartsThatGo parts;
    for (ZuVideNode *child : children) {
        // One refusal stops the whole acceptance, and no node has been changed yet.
        if (const QString reason = DeletionPlan(child).refusal(); !reason.isEmpty()) {
            UserMessage::showWarning(windowTitle(), reason);
            return false;
        }
        parts.assumeRemoved(child);
    }
    EnteredWork work = EnteredWork::lostWith(parts);
    work.addReferrersOf(NodeDeletion::withChildren(children));
    return work.mayGo(windowTitle());
}

void DialogCheckChildren::accept()
{
    if (!mayGo(childrenThatGo()))
        return;
    NodeEdit edit;
    for (qsizetype row = 0; row < m_lstChildren.size(); ++row) {
        const DeclaredPlace::Part &child = m_lstChildren.at(row);
        // With initial states 1, 0, 1 and boxes 1, 1, 0, the first row is skipped, the second
        // added and the third removed.
        if (m_pList->isChecked(row) == m_lstInitialStates.at(row))
            continue;
        if (m_pList->isChecked(row))
            DeclaredChildren::add(m_pNode, child, edit);
        else
            DeclaredChildren::remove(m_pNode, child.declaration, edit);
    }
    const bool isChanged = edit.hasTouched();
    if (isChanged)
        edit.addAdditionalForwardReferences(m_pNode); // parts may refer to each other
    // Stored before done(), whose signals may lead a receiver to ask for updatedInstances().
    m_lstInstances = edit.report();
    done(isChanged ? Accepted : Rejected);
}

#include "moc_dialogcheckchildren.cpp"
