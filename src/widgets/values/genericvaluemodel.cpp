/*
 * Presents a structure, a union or a list of them as a tree of nodes and applies edits to it. The
 * constructor first replaces bodies that cannot be shown, then builds the nodes, and each index
 * carries a pointer to its node. Every edit changes a node, between the begin and end calls if
 * rows come or go, and ends in setModified(), which informs the views and emits valueChanged().
 * value() reads the whole tree anew and falls back to the given value if nothing differs from the
 * start. m_lstEntered and m_bEmptied record what was entered.
 */
#include "genericvaluemodel.h"

#include "core/changevalues.h"
#include "core/samevalue.h"
#include "core/sharedicon.h"
#include "core/structurelevel.h"
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "nodes/complexdatautils.h"
#include "nodes/uadatatype.h"
#include "nodeset/xmldecoder.h"
#include "widgets/values/abstractgenericvaluearraynode.h"
#include "widgets/values/genericvaluenode.h"
#include "widgets/values/genericvaluenodefactory.h"
#include "widgets/values/genericvalueunionnode.h"
#include "widgets/values/valuesummary.h"

#include <algorithm>
#include <utility>

using namespace Qt::StringLiterals;

namespace {

/// With a new structure in place of each body that does not fit the fields of its data type. It has
/// what can be read of an XML body.
UaValue withPresentFields(UaValue value)
{
    changeOwnObjects(value, [](UaExtensionObject &object) {
        const UaDataType *type = object.encoding() == UaExtensionObject::Decoded
            ? nullptr
            : ComplexDataUtils::dataTypeFromEncoding(object.identifier());
        const UaValue empty = StructureLevel::isWhole(type)
            ? GenericValueNodeFactory::newValue(type->nodeId())
            : UaValue();
        // Without a new structure to put in its place the object keeps its body.
        if (empty.type() != UaValue::ExtensionObject)
            return false;
        // Puts the new structure into the object and keeps the old body for reading. Unless that
        // is XML, the fields stay as newValue() made them.
        const UaExtensionObject body = std::exchange(object, empty.extensionObject());
        if (body.encoding() == UaExtensionObject::XmlEncoding
            && object.type() == UaExtensionObject::GenericValue) {
            // The fields are decoded into a local variable, so they have to be written back with
            // setGenericValue().
            UaGenericValue value = object.genericeValue();
            XmlDecoder decoder(body.xml());
            decoder.allowOtherNamespaces();
            value.decode(&decoder);
            object.setGenericValue(value);
        }
        return true;
    });
    return value;
}

QVariant buttonIcon(const AbstractGenericValueNode *node)
{
    switch (node->userData()) {
    case AbstractGenericValueNode::RowButton::AddElement:
        return sharedIcon(u"add"_s);
    case AbstractGenericValueNode::RowButton::RemoveElement:
        return sharedIcon(u"delete"_s);
    case AbstractGenericValueNode::RowButton::None:
        break;
    }
    return {};
}

bool isEditable(const AbstractGenericValueNode *node, int column)
{
    // Below a union the name can be edited, because the delegate opens the FieldChooser there.
    if (column == GenericValueModel::NameColumn)
        return dynamic_cast<const GenericValueUnionNode *>(node->parent());
    if (column != GenericValueModel::ValueColumn)
        return false;
    return node->hasNullBox()
        || (node->childrenCount() == 0 && dynamic_cast<const GenericValueNode *>(node));
}

} // namespace

// m_shown is what the nodes return before the first edit, so m_pRoot must exist before it is read.
// m_given keeps the value without the replacements of withPresentFields().
GenericValueModel::GenericValueModel(const UaValue &value, const UaNodeId &dataTypeId,
                                     QObject *parent)
    : QAbstractItemModel(parent)
    , m_pRoot(GenericValueNodeFactory::createRoot(withPresentFields(value), dataTypeId))
    , m_given(value)
    , m_shown(m_pRoot->value())
{}

GenericValueModel::~GenericValueModel() = default;

AbstractGenericValueNode *GenericValueModel::node(const QModelIndex &index)
{
    // An invalid index has a null pointer inside, so this returns null for it; data() and the
    // casts in the setters rely on that.
    return static_cast<AbstractGenericValueNode *>(index.internalPointer());
}

UaValue GenericValueModel::value() const
{
    const UaValue entered = m_pRoot->value();
    // A body that withPresentFields() replaced would otherwise be lost just by opening the value:
    // as long as the tree still equals m_shown, the original is returned.
    return isSameValue(entered, m_shown) ? m_given : entered;
}

bool GenericValueModel::isEntered() const
{
    // A persistent index turns invalid when its row is removed, so an entered field that is gone
    // no longer counts.
    return m_bEmptied || std::ranges::any_of(m_lstEntered, &QPersistentModelIndex::isValid);
}

bool GenericValueModel::isEntered(const QModelIndex &leaf) const
{
    return m_lstEntered.contains(leaf);
}

void GenericValueModel::setValue(const QModelIndex &leaf, const UaValue &value, bool isEntered)
{
    auto *field = dynamic_cast<GenericValueNode *>(node(leaf));
    if (!field)
        return;
    field->setValue(value);
    // Removing first keeps a leaf in the list at most once, and takes it out if the new value was
    // not entered. The list is up to date before setModified() emits.
    m_lstEntered.removeAll(leaf);
    if (isEntered)
        m_lstEntered.append(leaf);
    setModified(leaf);
}

void GenericValueModel::setNullValue(const QModelIndex &optional, bool isNull)
{
    AbstractGenericValueNode *field = node(optional);
    if (!field || !field->hasNullBox())
        return;
    // Children belong to the name column, as in rowCount(), while the editor's index is in the
    // value column.
    const QModelIndex parent = optional.siblingAtColumn(NameColumn);
    if (isNull && field->childrenCount() > 0) {
        beginRemoveRows(parent, 0, field->childrenCount() - 1);
        field->setNullValue(true);
        endRemoveRows();
    } else if (!isNull && field->rowsAside() > 0) {
        // The number of rows must be known before they appear: with 3 rows set aside, rows 0 to 2
        // are announced and setNullValue(false) then brings them back.
        beginInsertRows(parent, 0, field->rowsAside() - 1);
        field->setNullValue(false);
        endInsertRows();
    } else {
        // No rows come or go here, so begin and end calls would be wrong.
        field->setNullValue(isNull);
    }
    setModified(optional);
}

void GenericValueModel::addValue(const QModelIndex &array)
{
    auto *arrayNode = dynamic_cast<AbstractGenericValueArrayNode *>(node(array));
    if (!arrayNode)
        return;
    // The new element goes to the end: with 2 elements it gets row 2.
    const int row = arrayNode->childrenCount();
    beginInsertRows(array.siblingAtColumn(NameColumn), row, row);
    arrayNode->addDefaultValue();
    endInsertRows();
    m_bEmptied = false;
    setModified(array);
}

void GenericValueModel::removeValue(const QModelIndex &element)
{
    // Parent and row are read before the removal; afterwards element refers to a row that is gone
    // and must not be used.
    const QModelIndex array = element.parent();
    auto *arrayNode = dynamic_cast<AbstractGenericValueArrayNode *>(node(array));
    if (!arrayNode)
        return;
    const int row = element.row();
    beginRemoveRows(array, row, row);
    arrayNode->removeValue(row);
    endRemoveRows();
    // Only the root has no valid parent, so this is true just for a whole list that lost its last
    // element.
    m_bEmptied = !array.parent().isValid() && arrayNode->childrenCount() == 0;
    setModified(array);
}

void GenericValueModel::setUnionField(const QModelIndex &genericUnion, const DaField *field)
{
    auto *unionNode = dynamic_cast<GenericValueUnionNode *>(node(genericUnion));
    if (!unionNode)
        return;
    // Expects exactly one child row, which is replaced by another in row 0. Removal and insertion
    // are announced separately, so views drop their indexes to the old node before it is replaced.
    // genericUnion must be in the name column, as the index.parent() passed by the delegate is.
    beginRemoveRows(genericUnion, 0, 0);
    unionNode->clear();
    endRemoveRows();
    beginInsertRows(genericUnion, 0, 0);
    unionNode->setChildField(field);
    endInsertRows();
    setModified(genericUnion);
}

QModelIndex GenericValueModel::index(int row, int column, const QModelIndex &parent) const
{
    if (!hasIndex(row, column, parent))
        return {};
    // The invisible top level has a single row, the root node; hasIndex() has already ruled out
    // other rows.
    return createIndex(row, column, parent.isValid() ? node(parent)->child(row) : m_pRoot.get());
}

QModelIndex GenericValueModel::parent(const QModelIndex &index) const
{
    const AbstractGenericValueNode *parent = index.isValid() ? node(index)->parent() : nullptr;
    return parent ? createIndex(parent->row(), NameColumn, parent) : QModelIndex();
}

int GenericValueModel::rowCount(const QModelIndex &parent) const
{
    if (!parent.isValid())
        return 1;
    return parent.column() == NameColumn ? node(parent)->childrenCount() : 0;
}

int GenericValueModel::columnCount(const QModelIndex & /*parent*/) const
{
    return ColumnCount;
}

Qt::ItemFlags GenericValueModel::flags(const QModelIndex &index) const
{
    if (!index.isValid())
        return {};
    Qt::ItemFlags flags = Qt::ItemIsSelectable | Qt::ItemIsEnabled;
    return flags.setFlag(Qt::ItemIsEditable, isEditable(node(index), index.column()));
}

QVariant GenericValueModel::data(const QModelIndex &index, int role) const
{
    const AbstractGenericValueNode *row = node(index);
    if (!row)
        return {};
    if (role == Qt::DisplayRole && index.column() == NameColumn)
        return row->name();
    // Rows with children show no summary, since the children show the values.
    if (role == Qt::DisplayRole && index.column() == ValueColumn && row->childrenCount() == 0)
        return valueSummary(row->value(), row->dataTypeId());
    if (role == Qt::DecorationRole && index.column() == ButtonColumn)
        return buttonIcon(row);
    return {};
}

QVariant GenericValueModel::headerData(int section, Qt::Orientation orientation, int role) const
{
    if (orientation != Qt::Horizontal || role != Qt::DisplayRole)
        return {};
    if (section == NameColumn)
        return tr("FieldName [DataType]");
    return section == ValueColumn ? u"Value"_s : QVariant();
}

void GenericValueModel::setModified(const QModelIndex &row)
{
    // Rows above this one have children and so display no value, which is why only this cell is
    // reported.
    const QModelIndex cell = row.siblingAtColumn(ValueColumn);
    emit dataChanged(cell, cell);
    emit valueChanged();
}

#include "moc_genericvaluemodel.cpp"
