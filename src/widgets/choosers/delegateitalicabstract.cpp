/*
 * Sets italics and bold on top of what the base class filled in, judging by the node behind the
 * index. A row without a node keeps its usual font.
 */
#include "delegateitalicabstract.h"

#include "nodes/nodeclasses.h"
#include "project/projectmodel.h"
#include "tree/uainformationmodel.h"

void DelegateItalicAbstract::initStyleOption(QStyleOptionViewItem *option,
                                             const QModelIndex &index) const
{
    QStyledItemDelegate::initStyleOption(option, index);
    const ZuVideNode *node = UaInformationModel::node(index);
    if (!node)
        return;
    option->font.setItalic(node->isAbstract() || !(node->nodeClass() & NodeClasses::Types));
    option->font.setBold(!ProjectModel::isStandardNamespace(node->nodeId().namespaceIndex()));
    // The metrics were those of the font before the change; text would be measured wrongly with
    // them.
    option->fontMetrics = QFontMetrics(option->font);
}

#include "moc_delegateitalicabstract.cpp"
