/*
 * Builds the tree dialog for concrete types, from the chooser's root and namespace limit.
 */
#include "dialogwidgettypenonabstract.h"

#include "widgets/choosers/dialogbrowsenodenonabstract.h"

DialogBrowseNode *DialogWidgetTypeNonAbstract::createBrowseDialog()
{
    return new DialogBrowseNodeNonAbstract(rootNode(), maxNamespaceIndex(), this);
}

#include "moc_dialogwidgettypenonabstract.cpp"
