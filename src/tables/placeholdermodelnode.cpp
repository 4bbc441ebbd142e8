#include "placeholdermodelnode.h"

#include "tables/placeholdermodel.h"
#include "widgets/choosers/dialogwidgettypedoubleroot.h"

#include <QLineEdit>

PlaceHolderModelNode::PlaceHolderModelNode(const QString &name, ZuVideNode *typeDefinition,
                                           bool isLocked)
    : m_strName(name)
    , m_pTypeDefinition(typeDefinition)
    , m_bLocked(isLocked)
{}

AbstractModelNode *PlaceHolderModelNode::nextNode(const QString &name)
{
    return new PlaceHolderModelNode(name, m_pTypeDefinition);
}

QWidget *PlaceHolderModelNode::editor(int column, QWidget *parent) const
{
    if (column == NameColumn)
        return new QLineEdit(parent);
    const auto *table = static_cast<PlaceHolderModel *>(model());
    if (column != TypeColumn || !table->placeholderType())
        return nullptr;
    auto *chooser = new DialogWidgetTypeDoubleRoot(table->placeholderType(), nullptr, parent);
    chooser->setMaxNamespaceIndex(table->namespaceIndex());
    return chooser;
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
        m_strName = static_cast<QLineEdit *>(editor)->text().trimmed();
        model()->addEmptyNode(index);
    } else if (ZuVideNode *type
               = ZuVideNode::findNode(static_cast<DialogWidgetType *>(editor)->nodeId())) {
        m_pTypeDefinition = type;
    }
}
