/*
 * Shows the rows of a node document in a cell tree that owns its model, and hands the modified
 * state on to that model. The member pointer and the QObject parent of the model change together,
 * both when a model is set and when it is taken out.
 */
#include "documenttable.h"

#include "tables/abstractnodedocumentmodel.h"
#include "tables/childdelegate.h"
#include "tables/tableview.h"

/// The header and a few rows, also when all pages are open.
static constexpr int smallestHeight = 150;

DocumentTable::DocumentTable(QWidget *parent)
    : CellTree(parent)
{
    setSelectionBehavior(SelectItems);
    setSelectionMode(SingleSelection);
    setAlternatingRowColors(true);
    setMinimumHeight(smallestHeight);
    new ChildDelegate(true, this);
}

void DocumentTable::setTableModel(AbstractNodeDocumentModel *model)
{
    model->setParent(this);
    TableView::setModel(this, model);
    // Deleted only after the view has the new model, so that the view never points at a deleted
    // one.
    delete std::exchange(m_pModel, model);
}

std::unique_ptr<AbstractNodeDocumentModel> DocumentTable::takeTableModel()
{
    if (m_pModel)
        m_pModel->setParent(nullptr);
    return std::unique_ptr<AbstractNodeDocumentModel>(std::exchange(m_pModel, nullptr));
}

bool DocumentTable::isModified() const
{
    return m_pModel && m_pModel->isModified();
}

void DocumentTable::setModified(bool modified)
{
    if (m_pModel)
        m_pModel->setModified(modified);
}

bool DocumentTable::isClickable(const QModelIndex &index)
{
    return index.flags().testFlag(Qt::ItemIsEnabled);
}

#include "moc_documenttable.cpp"
