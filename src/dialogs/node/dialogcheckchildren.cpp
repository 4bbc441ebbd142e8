#include "dialogcheckchildren.h"

#include "services/instantiator.h"
#include "widgets/buttonrow.h"
#include "widgets/checklist.h"

#include <QCheckBox>
#include <QVBoxLayout>

#include <set>

DialogCheckChildren::DialogCheckChildren(ZuVideNode *node, QWidget *parent)
    : QDialog(parent)
    , m_pNode(node)
    , m_lstChildren(DeclaredChildren::of(DeclaredChildren::holderFor(node)))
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
    std::set<UaQualifiedName> names;
    for (const QPointer<ZuVideNode> &component : Instantiator::componentsOfInstance(m_pNode))
        names.insert(component->browseName());

    for (const DeclaredChildren::Child &child : std::as_const(m_lstChildren)) {
        const UaQualifiedName name = child.declaration->browseName();
        const bool exists = names.contains(name);
        const bool isMandatory = child.declaration->modellingRule() == BaseNodeId::Mandatory;
        m_pList->addBox(name.name(), exists)->setDisabled(exists && isMandatory);
        m_lstInitialStates.append(exists);
    }
}

void DialogCheckChildren::accept()
{
    bool isChanged = false;
    for (qsizetype row = 0; row < m_lstChildren.size(); ++row) {
        if (m_pList->isChecked(row) == m_lstInitialStates.at(row))
            continue;
        isChanged = true;
        const DeclaredChildren::Child &child = m_lstChildren.at(row);
        if (m_pList->isChecked(row))
            DeclaredChildren::add(m_pNode, child);
        else
            DeclaredChildren::remove(m_pNode, child.declaration->browseName());
    }
    done(isChanged ? Accepted : Rejected);
}

#include "moc_dialogcheckchildren.cpp"
