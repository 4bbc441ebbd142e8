#include "dialogcheckchildren.h"

#include "core/usermessage.h"
#include "nodes/zuvidenode.h"
#include "services/deletionplan.h"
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
        m_pList->addBox(child.declaration->browseName().name(), exists)
            ->setDisabled(exists && isMandatory);
        m_lstInitialStates.append(exists);
    }
}

QString DialogCheckChildren::refusal() const
{
    for (qsizetype row = 0; row < m_lstChildren.size(); ++row) {
        ZuVideNode *child = m_pList->isChecked(row) || !m_lstInitialStates.at(row)
            ? nullptr
            : DeclaredChildren::find(m_pNode, m_lstChildren.at(row).declaration);
        if (!child || child->modelParent() != m_pNode)
            continue; // it only leaves this node
        if (QString reason = DeletionPlan(child).refusal(); !reason.isEmpty())
            return reason;
    }
    return {};
}

void DialogCheckChildren::accept()
{
    if (const QString reason = refusal(); !reason.isEmpty()) {
        UserMessage::showWarning(windowTitle(), reason);
        return;
    }
    bool isChanged = false;
    for (qsizetype row = 0; row < m_lstChildren.size(); ++row) {
        if (m_pList->isChecked(row) == m_lstInitialStates.at(row))
            continue;
        isChanged = true;
        const DeclaredPlace::Part &child = m_lstChildren.at(row);
        if (m_pList->isChecked(row))
            DeclaredChildren::add(m_pNode, child);
        else
            DeclaredChildren::remove(m_pNode, child.declaration);
    }
    done(isChanged ? Accepted : Rejected);
}

#include "moc_dialogcheckchildren.cpp"
