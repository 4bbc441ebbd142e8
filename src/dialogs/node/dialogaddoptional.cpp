/*
 * Shows the declarations of a type as a tree and answers both queries straight from its model, so
 * the dialog holds no selection of its own. The model is a child of the dialog, so results must be
 * fetched while the dialog exists.
 */
#include "dialogaddoptional.h"

#include "tree/boldnodesdelegate.h"
#include "tree/uainformationmodeloptional.h"
#include "widgets/buttonrow.h"

#include <QTreeView>
#include <QVBoxLayout>

DialogAddOptional::DialogAddOptional(ZuVideNode *type, const QList<UaBrowsePath> &checked,
                                     QWidget *parent)
    : QDialog(parent)
    , m_pModel(new UaInformationModelOptional(type, checked, this))
{
    setWindowTitle(tr("Select Nodes"));
    auto *view = new QTreeView;
    view->setModel(m_pModel);
    view->setItemDelegate(new BoldNodesDelegate(view));
    // Works on the items present now, so the model must be set before; depth 0 opens the top level
    // only.
    view->expandToDepth(0);

    auto *layout = new QVBoxLayout(this);
    layout->addWidget(view);
    addButtonRow(this, layout, ButtonCaptions::Plain);
    resize(440, 500);
}

QList<ZuVideNode *> DialogAddOptional::selectedChildren() const
{
    return m_pModel->selectedChildren();
}

QMap<UaBrowsePath, QPointer<ZuVideNode>> DialogAddOptional::allSelectedChildren() const
{
    return m_pModel->allSelectedChildren();
}

#include "moc_dialogaddoptional.cpp"
