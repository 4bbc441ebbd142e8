/*
 * Edits structures, unions and arrays of them in a tree, with a UaValue as their common form. The
 * setters for structures and unions convert their input and end in setContent(), which builds a
 * new model for it; their getters convert what content() reads from that model. The data type is
 * kept beside the model, because each new model is given it. Clicks in the button column add or
 * remove elements, and the signals of the model open new rows and report changes.
 */
#include "dialogwidgetgenericvalue.h"

#include "core/arrayelements.h"
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "core/uaunion.h"
#include "nodes/complexdatautils.h"
#include "nodes/datatypeidchangedsignaler.h"
#include "widgets/fieldstyle.h"
#include "widgets/values/abstractgenericvaluenode.h"
#include "widgets/values/genericvaluedelegate.h"
#include "widgets/values/genericvaluemodel.h"
#include "widgets/values/genericvaluenodefactory.h"
#include "widgets/values/valuetreeview.h"

#include <QHeaderView>

namespace {

// The element type is passed to join() as well, since an empty list has no element that could show
// it.
template <typename Structure>
UaValue arrayOf(const QList<Structure> &structures)
{
    QList<UaValue> elements;
    for (const Structure &structure : structures)
        elements.append(GenericValueNodeFactory::valueOf(structure));
    return ArrayElements::join(elements, UaValue::ExtensionObject);
}

// The reverse of arrayOf(), for types that can be built from what structure() returns.
template <typename Structure>
QList<Structure> structuresOf(const UaValue &array)
{
    QList<Structure> structures;
    for (const UaExtensionObject &object : array.listOfExtensionObjects())
        structures.append(Structure(object.structure()));
    return structures;
}

} // namespace

DialogWidgetGenericValue::DialogWidgetGenericValue(QWidget *parent)
    : DialogWidgetGenericValue({}, -1, 0xFFFF, parent)
{}

DialogWidgetGenericValue::DialogWidgetGenericValue(const UaNodeId &dataTypeId, int valueRank,
                                                   quint16 maxNamespaceIndex, QWidget *parent)
    : QWidget(parent)
    , m_pTreeView(new ValueTreeView(this))
    , m_pDelegate(new GenericValueDelegate(this))
    , m_iValueRank(valueRank)
{
    initLayout();
    setMaxNamespaceIndex(maxNamespaceIndex);
    setDataTypeId(dataTypeId);
    DataTypeIdChangedSignaler::follow(m_dataTypeId, this);
    connect(m_pTreeView, &QTreeView::clicked, this, &DialogWidgetGenericValue::sltModelClicked);
}

void DialogWidgetGenericValue::setDataTypeId(const UaNodeId &dataTypeId)
{
    // The id is kept even if it names no structure. The old content then stays in view, and the id
    // reaches a model with the next setContent().
    m_dataTypeId = dataTypeId;
    if (ComplexDataUtils::structureFromDataTypeId(dataTypeId))
        setContent(GenericValueNodeFactory::newValue(dataTypeId, m_iValueRank));
}

void DialogWidgetGenericValue::setMaxNamespaceIndex(quint16 index)
{
    m_pDelegate->setMaxNamespaceIndex(index);
}

void DialogWidgetGenericValue::setContent(const UaValue &content)
{
    // The rank follows the content, so after an array was set, a later setDataTypeId() starts with
    // an empty list again, and after a single object with a single value.
    m_iValueRank = content.arrayType() == UaValue::Array ? 1 : -1;
    resetModel(new GenericValueModel(content, m_dataTypeId, this));
}

UaValue DialogWidgetGenericValue::content() const
{
    // There is no model until the first content is set; the getters for structures and unions then
    // convert a null value.
    return m_pModel ? m_pModel->value() : UaValue();
}

bool DialogWidgetGenericValue::isEntered() const
{
    return m_pModel && m_pModel->isEntered();
}

int DialogWidgetGenericValue::count() const
{
    // The row at index(0, 0) stands for the whole value and its child rows are the entries, so a
    // list of three gives 3.
    return m_pModel ? m_pModel->rowCount(m_pModel->index(0, 0)) : 0;
}

void DialogWidgetGenericValue::setValue(const UaGenericValue &value)
{
    // This comes first, because setContent() passes m_dataTypeId to the new model.
    m_dataTypeId = value.dataTypeId();
    setContent(GenericValueNodeFactory::valueOf(value));
}

UaGenericValue DialogWidgetGenericValue::value() const
{
    return content().extensionObject().genericeValue();
}

void DialogWidgetGenericValue::setValues(const QList<UaGenericValue> &values)
{
    // Unlike in setValue(), the data type stays as it is: an empty list has no element to take it
    // from, so it has to be set beforehand.
    setContent(arrayOf(values));
}

QList<UaGenericValue> DialogWidgetGenericValue::values() const
{
    return structuresOf<UaGenericValue>(content());
}

void DialogWidgetGenericValue::setUnion(const UaUnion &value)
{
    m_dataTypeId = value.dataTypeId();
    setContent(GenericValueNodeFactory::valueOf(value));
}

UaUnion DialogWidgetGenericValue::genericUnion() const
{
    return content().extensionObject().genericUnion();
}

void DialogWidgetGenericValue::setUnions(const QList<UaUnion> &values)
{
    setContent(arrayOf(values));
}

QList<UaUnion> DialogWidgetGenericValue::genericUnions() const
{
    return structuresOf<UaUnion>(content());
}

void DialogWidgetGenericValue::clearSelection()
{
    // Clearing the selection alone would leave the current cell current, and with it an open
    // editor.
    m_pTreeView->setCurrentIndex(m_pTreeView->rootIndex());
    m_pTreeView->clearSelection();
}

void DialogWidgetGenericValue::resizeEvent(QResizeEvent * /*event*/)
{
    fitNameColumn();
}

void DialogWidgetGenericValue::initLayout()
{
    m_pTreeView->setAlternatingRowColors(true);
    m_pTreeView->setItemDelegate(m_pDelegate);
    m_pTreeView->setSelectionBehavior(QAbstractItemView::SelectItems); // the keys reach every cell

    FieldStyle::layOutRow(this, { m_pTreeView });
    setFocusProxy(m_pTreeView);
}

void DialogWidgetGenericValue::resetModel(GenericValueModel *model)
{
    // The view gets the new model before the old one is deleted, so it is not left with a dangling
    // pointer. On the first call the old one is null.
    m_pTreeView->setModel(model);
    delete std::exchange(m_pModel, model); // with the selection model that the view made for it

    QHeaderView *header = m_pTreeView->header();
    header->setSectionResizeMode(GenericValueModel::ValueColumn, QHeaderView::Stretch);
    header->resizeSection(GenericValueModel::ButtonColumn, 30);
    header->hideSection(GenericValueModel::EmptyColumn);
    fitNameColumn();
    m_pTreeView->expand(model->index(0, 0));

    // The connections of the old model ended with it, so they are made anew for each model.
    connect(model, &GenericValueModel::rowsInserted, this,
            &DialogWidgetGenericValue::sltRowsInserted);
    connect(model, &GenericValueModel::valueChanged, this, &DialogWidgetGenericValue::valueChanged);
}

/// The names bear their data types and are indented, so they need as much room as the values.
void DialogWidgetGenericValue::fitNameColumn()
{
    // Half of the width, kept between 200 and 400: a width of 300 gives 200, 600 gives 300 and
    // 1000 gives 400.
    m_pTreeView->setColumnWidth(GenericValueModel::NameColumn, qBound(200, width() / 2, 400));
}

/// What the user adds is to be filled in next.
void DialogWidgetGenericValue::sltRowsInserted(const QModelIndex &parent, int first)
{
    // A new row can be seen only if its parent is open; then the row itself is opened to show its
    // fields.
    m_pTreeView->expand(parent);
    m_pTreeView->expand(m_pModel->index(first, 0, parent));
}

void DialogWidgetGenericValue::sltModelClicked(const QModelIndex &index)
{
    if (index.column() != GenericValueModel::ButtonColumn)
        return;
    // The node of the row tells what its button does. Adding or removing rows can make the index
    // invalid, so nothing uses it after these calls.
    switch (GenericValueModel::node(index)->userData()) {
    case AbstractGenericValueNode::RowButton::AddElement:
        return m_pModel->addValue(index);
    case AbstractGenericValueNode::RowButton::RemoveElement:
        return m_pModel->removeValue(index);
    case AbstractGenericValueNode::RowButton::None:
        return;
    }
}

#include "moc_dialogwidgetgenericvalue.cpp"
