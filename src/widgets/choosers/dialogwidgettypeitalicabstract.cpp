/*
 * Takes the base preset but keeps stored abstract types out of the list, while they stay in the
 * settings group that the base preset names.
 */
#include "dialogwidgettypeitalicabstract.h"

#include "nodes/zuvidenode.h"
#include "widgets/choosers/dialogbrowsenodeitalicabstract.h"

DialogWidgetTypeItalicAbstract::DialogWidgetTypeItalicAbstract(ZuVideNode *root, QWidget *parent)
    : DialogWidgetType(parent)
{
    setRoots(root, nullptr);
}

RecentTypes::Preset DialogWidgetTypeItalicAbstract::preset() const
{
    // Without a group nothing is read or saved, so each such chooser starts at HasComponent.
    if (rootNode()->nodeId() == BaseNodeId::HasComponent)
        return { .defaults = { BaseNodeId::HasComponent } };
    RecentTypes::Preset result = DialogWidgetType::preset();
    result.hidesAbstract = true;
    return result;
}

DialogBrowseNode *DialogWidgetTypeItalicAbstract::createBrowseDialog()
{
    return new DialogBrowseNodeItalicAbstract(rootNode(), maxNamespaceIndex(), this);
}

#include "moc_dialogwidgettypeitalicabstract.cpp"
