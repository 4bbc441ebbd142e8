#pragma once

#include "support/user.h"
#include "tables/abstractnodedocumentmodel.h"
#include "tables/childdelegate.h"
#include "tables/tableview.h"

#include <QLineEdit>
#include <QTreeView>

/// What users do with the tables of documents.
namespace User {

/// Shows a table in a window of its own.
inline void showTable(QTreeView *view, AbstractNodeDocumentModel *model)
{
    new ChildDelegate(true, view);
    view->setSelectionBehavior(QAbstractItemView::SelectItems);
    TableView::setModel(view, model);
    view->resize(1100, 700);
    show(view);
}

inline QModelIndex cell(const QTreeView *view, int row, int column = 0)
{
    return view->model()->index(row, column, view->rootIndex());
}

/// The second cell of the row with that title below a row, such as "ValueRank".
inline QModelIndex cellBelow(const QModelIndex &row, const QString &title)
{
    const QAbstractItemModel *model = row.model();
    const QModelIndex parent = row.siblingAtColumn(0);
    for (int position = 0; position < model->rowCount(parent); ++position) {
        if (model->index(position, 0, parent).data() == title)
            return model->index(position, 1, parent);
    }
    qFatal("There is no row \"%s\".", qPrintable(title));
}

/// The texts of a row, with "|" between them and none for the empty ones at its end.
inline QString rowText(const QModelIndex &row)
{
    QStringList texts;
    for (int column = 0; column < row.model()->columnCount(); ++column)
        texts.append(row.siblingAtColumn(column).data().toString());
    while (!texts.isEmpty() && texts.last().isEmpty())
        texts.removeLast();
    return texts.join(u'|');
}

/// Clicks a cell and returns its editor; null when it has none.
inline QWidget *openCell(QTreeView *view, const QModelIndex &index)
{
    show(view->window()); // without a display, a list that closes leaves no window active
    TableView::commitCell(view);
    view->selectionModel()->clearCurrentIndex();
    click(view, index);
    return view->indexWidget(index);
}

/// Presses Enter in the open editor, which its table takes a moment later.
inline void pressEnter(const QTreeView *view)
{
    QTest::keyClick(view->focusWidget(), Qt::Key_Return);
    QCoreApplication::processEvents();
}

/// Opens a cell, types the text or picks it from the list, and presses Enter.
inline void enter(QTreeView *view, const QModelIndex &index, const QString &text)
{
    QVERIFY2(openCell(view, index), qPrintable(text));
    QWidget *focused = view->focusWidget();
    auto *box = qobject_cast<QComboBox *>(focused);
    if (box && !box->isEditable())
        choose(box, text);
    else
        type(focused, text);
    if (QWidget *completions = QApplication::activePopupWidget())
        completions->hide();
    pressEnter(view);
}

} // namespace User
