#include "nodedocumentmodel.h"

#include "core/sharedicon.h"
#include "core/symbolicnamevalidator.h"
#include "nodes/nodeclasses.h"
#include "project/projectmodel.h"
#include "tables/argumentnode.h"
#include "tables/childrenhelp.h"
#include "tables/modelnodeinstance.h"
#include "tables/propertynode.h"

#include <QBrush>

#include <algorithm>

using namespace Qt::StringLiterals;

/// Whether it is a child without a class, or an argument without a name.
static bool isEmptyRow(const AbstractModelNode *row)
{
    if (const auto *child = dynamic_cast<const ModelNode *>(row))
        return child->attributes().nodeClass == ZuVideNode::NoClass;
    return row && row->name().isEmpty();
}

static bool isChildOrArgument(const AbstractModelNode *row)
{
    return dynamic_cast<const ModelNode *>(row) || dynamic_cast<const ArgumentNode *>(row);
}

NodeDocumentModel::NodeDocumentModel(QObject *parent)
    : AbstractNodeDocumentModel(parent)
{}

NodeDocumentModel::NodeDocumentModel(ZuVideNode::NodeClass parentClass, quint16 namespaceIndex,
                                     quint16 minNamespaceIndex, QObject *parent)
    : AbstractNodeDocumentModel(parent)
{
    startWith(std::make_unique<ModelNode>(parentClass, namespaceIndex, false), minNamespaceIndex);
}

void NodeDocumentModel::startWith(std::unique_ptr<ModelNode> emptyRow, quint16 minNamespaceIndex)
{
    if (!(emptyRow->parentClass() & (NodeClasses::Instances | NodeClasses::InstanceTypes)))
        return;
    emptyRow->setMinNamespaceIndex(minNamespaceIndex);
    root()->addNode(emptyRow.release());
}

ModelNode *NodeDocumentModel::addNode(ZuVideNode *node, bool isOverride)
{
    auto *row = new ModelNode(node, isOverride);
    root()->addNode(row);
    return row;
}

void NodeDocumentModel::markUnchanged()
{
    for (ModelNode *row : children<ModelNode>())
        row->markUnchanged();
    setModified(false);
}

int NodeDocumentModel::mandatoryPlaceholderChildren(const ZuVideNode *placeholder) const
{
    if (!placeholder)
        return 0;
    return int(std::ranges::count(children<ModelNodeInstance>(), placeholder->nodeId(),
                                  &ModelNodeInstance::typeForCreation));
}

static ModelNode *emptyRowAfter(const ModelNode *row)
{
    quint16 index = row->attributes().namespaceIndex;
    if (ProjectModel::isStandardNamespace(index))
        index = ProjectModel::defaultNamespaceIndex();
    ModelNode *empty = dynamic_cast<const ModelNodeInstance *>(row)
        ? new ModelNodeInstance(row->parentClass(), index, true)
        : new ModelNode(row->parentClass(), index, false);
    empty->setMinNamespaceIndex(0);
    return empty;
}

void NodeDocumentModel::addEmptyNode(const QModelIndex &index)
{
    const AbstractModelNode *row = AbstractModelNode::of(index);
    if (!isChildOrArgument(row))
        return;
    const AbstractModelNode *group = row->parentNode();
    if (!row->isLast() && isEmptyRow(group->at(group->rows() - 1)))
        return;

    if (const auto *child = dynamic_cast<const ModelNode *>(row))
        addModelNode(emptyRowAfter(child), index.parent(), -1);
    else
        addModelNode(new ArgumentNode, index.parent(), -1);
}

void NodeDocumentModel::copyFromTop(const QModelIndex &index)
{
    if (auto *child = AbstractModelNode::of<ModelNode>(index)) {
        if (const auto *above = child->rowAbove<ModelNode>())
            above->setNextNode(child, above->nextName());
    } else if (auto *argument = AbstractModelNode::of<ArgumentNode>(index)) {
        if (const auto *above = argument->rowAbove<ArgumentNode>())
            above->setNextArgument(argument);
    }
}

QList<int> NodeDocumentModel::smallColumns() const
{
    return { ModelNode::CopyColumn, ModelNode::RemoveColumn, ModelNode::ArgumentsColumn };
}

QStringList NodeDocumentModel::columnTitles() const
{
    return { tr("NodeClass"), tr("Name"), tr("TypeDefinition"), tr("ModellingRule"),
             tr("DataType") };
}

int NodeDocumentModel::columnCount(const QModelIndex &parent) const
{
    return (parent.isValid() ? AbstractModelNode::of(parent) : root())->columns();
}

QVariant NodeDocumentModel::data(const QModelIndex &index, int role) const
{
    const AbstractModelNode *row = AbstractModelNode::of(index);
    if (!row)
        return {};
    const auto unlessEmpty = [](const QString &text) { return text.isEmpty() ? QVariant() : text; };

    switch (role) {
    case Qt::DisplayRole:
        return unlessEmpty(text(row, index.column()));
    case Qt::DecorationRole:
        return icon(row, index.column());
    case Qt::ToolTipRole:
        return unlessEmpty(ChildrenHelp::toolTip(row, index.column()));
    case Qt::WhatsThisRole:
        return unlessEmpty(ChildrenHelp::whatsThis(row, index.column()));
    case Qt::ForegroundRole:
        if (index.column() == ModelNode::NameColumn && isChildOrArgument(row) && !isEmptyRow(row)
            && SymbolicNameValidator().validate(row->name()) != SymbolicNameValidator::Valid)
            return QBrush(Qt::red);
        return {};
    default:
        return {};
    }
}

static QString childText(const ModelNode *row, int column)
{
    switch (column) {
    case ModelNode::NodeClassColumn:
        return row->nodeClass();
    case ModelNode::NameColumn:
        return isEmptyRow(row) ? QString() : row->name();
    case ModelNode::TypeDefinitionColumn:
        return row->typeDefinition();
    case ModelNode::ModellingRuleColumn:
        return row->modellingRule();
    case ModelNode::DataTypeColumn:
        return row->dataType();
    default:
        return {};
    }
}

static QString argumentText(const ArgumentNode *row, int column)
{
    switch (column) {
    case ModelNode::NodeClassColumn:
        return NodeDocumentModel::tr("ArgNr. %1").arg(row->row());
    case ModelNode::NameColumn:
        return isEmptyRow(row) ? NodeDocumentModel::tr("< Add Argument >") : row->name();
    case ModelNode::DataTypeColumn:
        return isEmptyRow(row) ? QString() : row->dataType();
    default:
        return {};
    }
}

QString NodeDocumentModel::text(const AbstractModelNode *row, int column)
{
    if (const auto *child = dynamic_cast<const ModelNode *>(row))
        return childText(child, column);
    if (const auto *argument = dynamic_cast<const ArgumentNode *>(row))
        return argumentText(argument, column);
    if (column == PropertyNode::NameColumn)
        return row->name();
    const auto *attribute = dynamic_cast<const PropertyNode *>(row);
    return attribute && column == PropertyNode::ValueColumn ? attribute->valueText() : QString();
}

QVariant NodeDocumentModel::icon(const AbstractModelNode *row, int column)
{
    if (!isChildOrArgument(row))
        return {};
    const auto *child = dynamic_cast<const ModelNode *>(row);
    if (column == ModelNode::CopyColumn && !row->isLast() && !(child && isEmptyRow(child)))
        return copyIcon();
    if (column == ModelNode::RemoveColumn && !row->isLast())
        return removeIcon();
    if (column == ModelNode::ArgumentsColumn && child && child->isOfClass(ZuVideNode::Method))
        return sharedIcon(u"1downarrow"_s);
    return {};
}

#include "moc_nodedocumentmodel.cpp"
