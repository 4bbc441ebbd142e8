/*
 * Shows one argument of a method as a row, with a row below it for each of its fields. A row
 * without a name is the empty one for the next entry and has no field rows; setName() keeps the
 * two in step. Input arrives in setModelData(), and a first name passes on to enterName(), which
 * asks the model for a new empty row and fills in the other values. The row has to stand in an
 * ArgumentsNode below a ModelNode, because the casts here rely on that.
 */
#include "argumentnode.h"

#include "tables/abstractnodedocumentmodel.h"
#include "tables/argumentsnode.h"
#include "tables/modelnode.h"
#include "tables/propertynode.h"
#include "widgets/choosers/dialogwidgettypedoubleitalic.h"
#include "widgets/wrongtexts.h"

#include <QLineEdit>

#include <algorithm>

ArgumentNode::ArgumentNode()
    : m_argument({}, {}, BaseNodeId::UInt32, -1, {})
{}

ArgumentNode::ArgumentNode(const UaArgument &argument)
    : m_argument(argument)
{
    // The row stands in no table yet, so the field rows are added without an announcement.
    updateFieldRows();
}

QString ArgumentNode::dataType() const
{
    return typeFromId(m_argument.dataTypeId());
}

void ArgumentNode::setName(const QString &name)
{
    m_argument.setName(name);
    updateFieldRows();
}

void ArgumentNode::updateFieldRows()
{
    if (name().isEmpty()) {
        deleteNodes(0, rows());
    } else if (rows() == 0) {
        // Field rows are made only when there are none, so renaming an argument keeps those it
        // has.
        for (const PropertyNode::PropertyType type :
             { PropertyNode::Name, PropertyNode::Description, PropertyNode::DataType,
               PropertyNode::ValueRank, PropertyNode::ArrayDimensions })
            addNode(new PropertyNode(type));
    }
}

void ArgumentNode::setValueRank(int valueRank)
{
    // A negative rank is raised to 0 because mid() with the length -1 would keep the whole list.
    // Dimensions 3, 4, 5 become 3, 4 for rank 2, and none for rank -1.
    m_argument.setArrayDimensions(m_argument.arrayDimensions().mid(0, std::max(valueRank, 0)));
    m_argument.setValueRank(valueRank);
}

void ArgumentNode::setArrayDimensions(const QList<quint32> &dimensions)
{
    m_argument.setArrayDimensions(dimensions);
    // The rank follows the number of dimensions, so 3, 4 give 2. An empty list leaves the rank
    // alone, as it says nothing about it.
    if (!dimensions.isEmpty())
        m_argument.setValueRank(int(dimensions.size()));
}

AbstractModelNode *ArgumentNode::nextNode(const QString &name)
{
    return new ArgumentNode(UaArgument(name, m_argument.description(), m_argument.dataTypeId(),
                                       m_argument.valueRank(), m_argument.arrayDimensions()));
}

void ArgumentNode::setNextArgument(ArgumentNode *target) const
{
    // The target keeps its name and takes only the DataType; it becomes a scalar without a
    // description. As the name stays, its field rows need no update.
    target->m_argument = UaArgument(target->name(), {}, m_argument.dataTypeId(), -1, {});
}

Qt::ItemFlags ArgumentNode::flags(const QModelIndex &index) const
{
    // A disabled parent row disables this one too, and Qt opens no editor in a cell that is not
    // enabled, though it is editable.
    return Qt::ItemIsSelectable | Qt::ItemIsEditable | (parentFlags(index) & Qt::ItemIsEnabled);
}

QWidget *ArgumentNode::editor(int column, QWidget *parent) const
{
    if (column == ModelNode::NameColumn)
        return new QLineEdit(parent);
    // The DataType can be chosen only once the argument has a name.
    if (column != ModelNode::DataTypeColumn || name().isEmpty())
        return nullptr;

    auto *chooser = new DialogWidgetTypeDoubleItalic(ZuVideNode::findNode(BaseNodeId::BaseDataType),
                                                     nullptr, parent);
    // The parent is the group of arguments, and its parent is the method, whose namespace index is
    // the maximum for the chooser.
    const auto *method = static_cast<const ModelNode *>(parentNode()->parentNode());
    chooser->setMaxNamespaceIndex(method->attributes().namespaceIndex);
    return chooser;
}

bool ArgumentNode::showsProposal(int column) const
{
    return column == ModelNode::NameColumn && name().isEmpty();
}

QString ArgumentNode::proposedName() const
{
    // Below an argument Level this proposes Level2, or the next name that is free. The first row
    // has none above it and proposes nothing.
    const auto *above = rowAbove<ArgumentNode>();
    return above ? above->nextName() : QString();
}

void ArgumentNode::setEditorData(QWidget *editor, const QModelIndex & /*index*/) const
{
    if (auto *text = qobject_cast<QLineEdit *>(editor))
        text->setText(name().isEmpty() ? proposedName() : name());
    else if (auto *chooser = qobject_cast<DialogWidgetType *>(editor))
        chooser->setNodeId(m_argument.dataTypeId());
}

void ArgumentNode::setModelData(QWidget *editor, const QModelIndex &index)
{
    // The copy shows afterwards whether anything changed, so that confirming the same value does
    // not mark the table.
    const UaArgument before = m_argument;
    // Blank input is trimmed to an empty name, which removes the field rows. A chooser without a
    // selection leaves the DataType as it was.
    if (const auto *text = qobject_cast<QLineEdit *>(editor))
        enterName(text->text().trimmed(), index);
    else if (const UaNodeId id = static_cast<DialogWidgetType *>(editor)->nodeId(); !id.isNull())
        setDataTypeId(id);
    if (m_argument != before)
        markModified();
}

void ArgumentNode::enterName(const QString &name, const QModelIndex &index)
{
    // This has to be found out before setName() overwrites the old name. Renaming an argument must
    // not add rows or replace its values.
    const bool isNew = this->name().isEmpty() && !name.isEmpty();
    setName(name);
    if (isNew) {
        model()->addEmptyNode(index);
        model()->copyFromTop(index);
        const auto *group = static_cast<const ArgumentsNode *>(parentNode());
        // An argument found for this name replaces all values, so it has to come after
        // copyFromTop(), which would otherwise act on it.
        if (const std::optional<UaArgument> returning = group->returningArgument(name)) {
            m_argument = *returning;
        } else if (const auto *above = rowAbove<ArgumentNode>()) {
            const auto dataType = [this](const ArgumentNode *row) {
                return model()->indexOf(row, ModelNode::DataTypeColumn);
            };
            // Runs only when no such argument was found and there is a row above to take the
            // DataType cell's entry from.
            WrongTexts::of(model())->copy(dataType(above), dataType(this));
        }
    }
}
