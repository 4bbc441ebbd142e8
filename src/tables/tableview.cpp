#include "tableview.h"

#include "tables/abstractnodedocumentmodel.h"
#include "tables/columnfit.h"

#include <QApplication>
#include <QTreeView>

#include <typeinfo>

void TableView::setModel(QTreeView *view, AbstractNodeDocumentModel *model)
{
    // A view does not delete the selection of the model that it showed before.
    QItemSelectionModel *oldSelection = view->selectionModel();
    view->setModel(model);
    if (oldSelection != view->selectionModel())
        delete oldSelection;

    const QModelIndex root = model->index(0, 0);
    view->setRootIndex(root);
    view->expand(root);
    view->setIndentation(14); // leaves room for the longest name of an attribute
    QObject::connect(model, &AbstractNodeDocumentModel::sigModified, view->viewport(),
                     qOverload<>(&QWidget::update));

    delete view->findChild<ColumnFit *>();
    new ColumnFit(view, typeid(*model).name(), model->columnCount(root), model->smallColumns());
}

void TableView::commitCell(QTreeView *view)
{
    const QAbstractItemView::EditTriggers triggers = view->editTriggers();
    view->setEditTriggers(QAbstractItemView::NoEditTriggers);

    // Some fields take what was typed only when they lose the focus.
    QWidget *focused = QApplication::focusWidget();
    if (view->isAncestorOf(focused))
        focused->clearFocus();

    const QPersistentModelIndex current = view->currentIndex();
    view->setCurrentIndex({});
    view->setCurrentIndex(current);
    view->clearSelection();
    view->clearFocus();
    view->setEditTriggers(triggers);
}
