/*
 * Makes a data type node of its own for the entry "NULL" and offers it as second root beside the
 * base data type.
 */
#include "dialogwidgettypenulldatatype.h"

#include "nodes/uadatatype.h"

using namespace Qt::StringLiterals;

DialogWidgetTypeNullDataType::DialogWidgetTypeNullDataType(QWidget *parent)
    : DialogWidgetTypeDoubleItalic(nullptr, nullptr, parent)
    , m_pNullDataTypeNode(std::make_unique<UaDataType>())
{
    const QString name = u"NULL"_s;
    m_pNullDataTypeNode->setBrowseName(UaQualifiedName(name, 0));
    m_pNullDataTypeNode->setDisplayName(UaLocalizedText(name, QString()));
    // Only now, since preset() puts the node's display name into the settings group.
    setRootNodes(ZuVideNode::findNode(BaseNodeId::BaseDataType), m_pNullDataTypeNode.get());
}

DialogWidgetTypeNullDataType::~DialogWidgetTypeNullDataType() = default;

#include "moc_dialogwidgettypenulldatatype.cpp"
