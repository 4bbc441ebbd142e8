/*
 * Shows the bits of an option set in a table whose size follows the supertype, both when the table
 * is made and whenever another supertype is chosen. showBits() creates that table and must run
 * before refusal() or newParentNode(), which use it unchecked.
 */
#include "abstractbitfielddocument.h"

#include "documents/formfields.h"
#include "services/datatypes/datatypeedit.h"
#include "tables/columnfit.h"
#include "tables/optionsetmodel.h"

// Compares the NodeId itself and does not climb to supertypes: UInt16 gives 16, whereas OptionSet,
// a subtype of UInt16 or a null type give NoLimit.
static int maxBitsForDataType(const ZuVideNode *type)
{
    const UaNodeId id = type ? type->nodeId() : UaNodeId();
    if (id == BaseNodeId::SByte || id == BaseNodeId::Byte)
        return 8;
    if (id == BaseNodeId::Int16 || id == BaseNodeId::UInt16)
        return 16;
    if (id == BaseNodeId::Int32 || id == BaseNodeId::UInt32)
        return 32;
    if (id == BaseNodeId::Int64 || id == BaseNodeId::UInt64)
        return 64;
    return OptionSetModel::NoLimit;
}

AbstractBitfieldDocument::AbstractBitfieldDocument(QWidget *parent)
    : AbstractDataTypeDocument(parent)
{
    form()->toolBox->setItemText(NodeForm::ChildrenPage, tr("OptionSetValues"));
    form()->parentNode->setAllowedSupertypes(DataTypeEdit::optionSetSupertypes());
}

void AbstractBitfieldDocument::showBits(const EnumContent &bits)
{
    form()->setRowVisible(form()->isAbstract, false);
    form()->addSubtypeButton->hide();

    // The limit is read from the parent node, so that one should be set before the bits are shown.
    m_pTable = new OptionSetModel(bits, maxBitsForDataType(parentNode()));
    showTable(m_pTable);
    ColumnFit::setWantedWidth(form()->childrenTable, EnumeratedDataTypeModelNode::Value, 60);
    ColumnFit::setWantedWidth(form()->childrenTable, EnumeratedDataTypeModelNode::Description, 290);
}

bool AbstractBitfieldDocument::needsEncodings(const ZuVideNode *supertype)
{
    return supertype && supertype->nodeId() == BaseNodeId::OptionSet;
}

void AbstractBitfieldDocument::newParentNode(ZuVideNode *oldParent, ZuVideNode *newParent)
{
    AbstractDataTypeDocument::newParentNode(oldParent, newParent);
    m_pTable->setMaxBits(maxBitsForDataType(newParent));
}

QString AbstractBitfieldDocument::refusal() const
{
    // A repeated bit name is reported ahead of whatever the base class finds.
    const QString reason = entryRefusal(m_pTable->entries());
    return reason.isEmpty() ? AbstractDataTypeDocument::refusal() : reason;
}

#include "moc_abstractbitfielddocument.cpp"
