#include "placeholdermodelnode.h"

#include "tables/abstractnodedocumentmodel.h"
#include "widgets/choosers/dialogwidgettypedoubleroot.h"

#include <QLineEdit>

PlaceHolderModelNode::PlaceHolderModelNode(const QString &name, ZuVideNode *typeDefinition,
                                           ZuVideNode *placeholderType)
    : m_strName(name)
    , m_pTypeDefinition(typeDefinition)
    , m_pPlaceholderType(placeholderType)
{}

QString PlaceHolderModelNode::nextName() const
{
    return freeName(incName(m_strName), siblingNames());
}

AbstractModelNode *PlaceHolderModelNode::nextNode(const QString &name)
{
    return new PlaceHolderModelNode(name, m_pTypeDefinition, m_pPlaceholderType);
}

QWidget *PlaceHolderModelNode::editor(int column, QWidget *parent) const
{
    if (column == NameColumn)
        return new QLineEdit(parent);
    if (column == TypeColumn && m_pPlaceholderType)
        return new DialogWidgetTypeDoubleRoot(m_pPlaceholderType, nullptr, parent);
    return nullptr;
}

void PlaceHolderModelNode::setEditorData(QWidget *editor, const QModelIndex &index) const
{
    if (index.column() == NameColumn)
        static_cast<QLineEdit *>(editor)->setText(m_strName);
    else if (m_pTypeDefinition)
        static_cast<DialogWidgetType *>(editor)->setNodeId(m_pTypeDefinition->nodeId());
}

void PlaceHolderModelNode::setModelData(QWidget *editor, const QModelIndex &index)
{
    if (index.column() == NameColumn) {
        m_strName = static_cast<QLineEdit *>(editor)->text();
        model()->addEmptyNode(index);
    } else if (ZuVideNode *type
               = ZuVideNode::findNode(static_cast<DialogWidgetType *>(editor)->nodeId())) {
        m_pTypeDefinition = type;
    }
}
