/*
 * Picks the help for a cell of the Children table by the kind of its row and by its column.
 * toolTip() and whatsThis() find the kind with dynamic_cast, so a null row ends in an empty text
 * as well. toolTip() answers by itself, while whatsThis() hands over to aboutChild(),
 * aboutAttribute() or aboutArgument(). No state is kept, so the calls need no order.
 */
#include "childrenhelp.h"

#include "tables/argumentnode.h"
#include "tables/modelnode.h"
#include "tables/propertynode.h"

// Rows of children and of arguments use the same column numbers, so one switch serves both. A row
// that is neither, such as that of an attribute, leaves before it.
QString ChildrenHelp::toolTip(const AbstractModelNode *row, int column)
{
    const auto *child = dynamic_cast<const ModelNode *>(row);
    if (!child && !dynamic_cast<const ArgumentNode *>(row))
        return {};
    switch (column) {
    // Past the check above, a null child means an argument row.
    case ModelNode::CopyColumn:
        return child ? tr("Copy and paste this node") : tr("Copy and paste this argument");
    case ModelNode::RemoveColumn:
        return tr("Remove");
    case ModelNode::ArgumentsColumn:
        // The pointer is tested first because it is null for an argument row. Among children, only
        // a Method gets the text. Both sides of the ?: need a common type, hence QString() instead
        // of {}.
        return child && child->isOfClass(ZuVideNode::Method) ? tr("Modify Arguments") : QString();
    default:
        return {};
    }
}

QString ChildrenHelp::whatsThis(const AbstractModelNode *row, int column)
{
    if (const auto *child = dynamic_cast<const ModelNode *>(row))
        return aboutChild(child, column);
    // The column is dropped: each cell in the row of an attribute gives the same text.
    if (const auto *attribute = dynamic_cast<const PropertyNode *>(row))
        return aboutAttribute(attribute);
    // The cast is just a test, as aboutArgument() needs nothing from the row.
    return dynamic_cast<const ArgumentNode *>(row) ? aboutArgument(column) : QString();
}

QString ChildrenHelp::aboutChild(const ModelNode *row, int column)
{
    switch (column) {
    // The literals are also the keys of the translations: once one is reworded, its old
    // translation is no longer found.
    case ModelNode::NodeClassColumn:
        return tr("NodeClass of the child.\nFor parents with the NodeClass Object or ObjectType\n"
                  "-Objects\n-Variable\n-Methods\ncan be added.\nFor parents with the NodeClass "
                  "Variable or VariableType only Variable can be selected.");
    case ModelNode::NameColumn:
        return tr("Name of the node. The DisplayName and the BrowseName are set by this field in "
                  "one step. If this field is empty, the child will not be added to the parent.");
    case ModelNode::TypeDefinitionColumn:
        return tr("Objects and Variables must have a TypeDefinition");
    case ModelNode::ModellingRuleColumn:
        return tr("ModellingRule of the child");
    case ModelNode::DataTypeColumn:
        return tr("Variables have a DataType");
    case ModelNode::CopyColumn:
        return tr("Copy and paste this node");
    case ModelNode::RemoveColumn:
        return tr("Remove this node");
    case ModelNode::ArgumentsColumn:
        // The one text here that depends on the row and not on the column alone.
        return row->isOfClass(ZuVideNode::Method) ? tr("Modify Method Arguments") : QString();
    default:
        return {};
    }
}

// A kind of attribute without a case gets the empty text. Because of the default, a compiler's
// usual switch warning stays silent about it, so a new kind has to be added by hand.
QString ChildrenHelp::aboutAttribute(const PropertyNode *row)
{
    switch (row->type()) {
    case PropertyNode::NamespaceIndex:
        return tr("Specifies the model for the child.");
    case PropertyNode::DisplayName:
        return tr("DisplayName of the child. Is set automatically when the Name field is edited.");
    case PropertyNode::BrowseName:
        return tr("BrowseName of the child. Is set automatically when the Name field is edited.");
    case PropertyNode::Description:
        return tr("Description of the child. Optional attribute to explain the meaning of a node.");
    case PropertyNode::WriteMask:
        return tr("WriteMask of the child.");
    case PropertyNode::UserWriteMask:
        return tr("UserWriteMask of the child.");
    case PropertyNode::EventNotifier:
        return tr("EventNotifier of the Object. This value indicates if the node can be used to "
                  "subscribe to events.");
    case PropertyNode::ValueRank:
        return tr("The ValueRank describes whether the value attribute is an array and how many "
                  "dimensions the array has.\nTo keeps things simple you can only choose between "
                  "Scalar and Array");
    case PropertyNode::ArrayDimensions:
        return tr("ArrayDimensions describes the length of each dimension.");
    case PropertyNode::AccessLevel:
        return tr("The AccessLevel indicates how a Variable can be accessed.");
    case PropertyNode::UserAccessLevel:
        return tr("The UserAccessLevel indicates how a Variable can be accessed taking user rights "
                  "into account.");
    case PropertyNode::MinimumSamplingInterval:
        return tr("The MinimumSamplingInterval Attribute indicates how \"current\" the Value ofthe "
                  "Variable will be kept. It specifies (in milliseconds) how fast the servercan "
                  "reasonably sample the value for changes.\nA MinimumSamplingInterval of 0 "
                  "indicates that the server is to monitor the item continuously. A "
                  "MinimumSamplingInterval of -1 means indeterminate.");
    case PropertyNode::IsHistorizing:
        return tr("The Historizing attribute indicates whether the Server is actively collecting "
                  "data for the history of the Variable.");
    case PropertyNode::Executable:
        return tr("This attribute idicates whether the Method is executable.");
    case PropertyNode::UserExecutable:
        return tr("This attribute idicates whether the Method is executable taking user rights "
                  "into account.");
    case PropertyNode::ReferenceType:
        return tr("Specifies the reference type from the parent to the child.");
    case PropertyNode::Value:
        return tr("The value of the new/current node. Type of the value is defined by the Data "
                  "Type attribute.");
    default:
        return {};
    }
}

// The columns are those of ModelNode, but NodeClassColumn holds the index of an argument.
// TypeDefinitionColumn, ModellingRuleColumn and ArgumentsColumn have no case and so give an empty
// text.
QString ChildrenHelp::aboutArgument(int column)
{
    switch (column) {
    case ModelNode::NodeClassColumn:
        return tr("Index of the argument");
    case ModelNode::NameColumn:
        return tr("Name of the argument");
    case ModelNode::DataTypeColumn:
        return tr("DataType of the argument");
    case ModelNode::CopyColumn:
        return tr("Copy and insert the current argument");
    case ModelNode::RemoveColumn:
        return tr("Remove the current argument");
    default:
        return {};
    }
}
