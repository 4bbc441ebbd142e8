/*
 * Lists the declarations found for a type as check boxes, with those already overridden ticked,
 * and returns the ones ticked at the end. Boxes and m_lstDeclarations are filled in the same loop,
 * so a row number is valid for both.
 */
#include "dialogoverride.h"

#include "nodes/zuvidenode.h"
#include "services/instances/declaredplaces.h"
#include "widgets/buttonrow.h"
#include "widgets/checklist.h"

#include <QVBoxLayout>

DialogOverride::DialogOverride(ZuVideNode *type, const QList<UaQualifiedName> &overridden,
                               QWidget *parent)
    : QDialog(parent)
    , m_pList(new CheckList)
{
    setWindowTitle(tr("Override Instance Declarations"));
    for (const DeclaredPlace::Part &child : DeclaredPlaces().placeOfCopy(type).components()) {
        const UaQualifiedName name = child.declaration->browseName();
        // The box shows just the name part, but the initial tick is decided by the whole qualified
        // name.
        m_pList->addBox(name.name(), overridden.contains(name));
        m_lstDeclarations.append(child.declaration);
    }
    auto *layout = new QVBoxLayout(this);
    layout->addWidget(m_pList);
    addButtonRow(this, layout);
}

QList<ZuVideNode *> DialogOverride::overrideList() const
{
    QList<ZuVideNode *> result;
    for (qsizetype row = 0; row < m_lstDeclarations.size(); ++row) {
        if (m_pList->isChecked(row))
            result.append(m_lstDeclarations.at(row));
    }
    return result;
}

#include "moc_dialogoverride.cpp"
