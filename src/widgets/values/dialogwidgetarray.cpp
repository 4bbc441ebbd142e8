/*
 * Shows an ArrayModel in a tree view that is made to look like a flat table. A subclass creates
 * the model and hands it to setModel(); from then on clicks on cells go to the model, and its
 * changes come out as valueChanged().
 */
#include "dialogwidgetarray.h"

#include "widgets/fieldstyle.h"
#include "widgets/values/arraymodel.h"
#include "widgets/values/arraywidgetdelegate.h"
#include "widgets/values/valuetreeview.h"

#include <QHeaderView>

DialogWidgetArray::DialogWidgetArray(QWidget *parent)
    : QWidget(parent)
    , m_pTreeView(new ValueTreeView(this))
{
    m_pTreeView->setItemDelegate(new ArrayWidgetDelegate(this));
    m_pTreeView->setRootIsDecorated(false);

    FieldStyle::layOutRow(this, { m_pTreeView });
    setFocusProxy(m_pTreeView);
    connect(m_pTreeView, &QTreeView::clicked, this, &DialogWidgetArray::sltClicked);
}

ArrayModel *DialogWidgetArray::model() const
{
    return qobject_cast<ArrayModel *>(m_pTreeView->model());
}

void DialogWidgetArray::setModel(ArrayModel *model)
{
    m_pTreeView->setModel(model);
    m_pTreeView->setRootIndex(model->rootIndex());

    QHeaderView *header = m_pTreeView->header();
    // The header has sections only once the view has its model, so the columns are set up after
    // setModel().
    header->setSectionResizeMode(ArrayModel::ValueColumn, QHeaderView::Stretch);
    for (const int column :
         { ArrayModel::UpColumn, ArrayModel::DownColumn, ArrayModel::RemoveColumn })
        header->resizeSection(column, 30);
    header->hideSection(ArrayModel::EmptyColumn);
    connect(model, &ArrayModel::valueChanged, this, &DialogWidgetArray::valueChanged);
}

void DialogWidgetArray::sltClicked(const QModelIndex &index)
{
    // A click needs an index and an index needs a model, so model() is not null here.
    model()->sltClicked(index);
}

#include "moc_dialogwidgetarray.cpp"
