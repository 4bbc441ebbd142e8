/*
 * Swaps the tree dialog of the two-root chooser for another, with the same roots, namespace limit
 * and parent.
 */
#include "dialogwidgettypedoubleitalic.h"

#include "widgets/choosers/dialogbrowsenodedoubleitalic.h"

DialogBrowseNode *DialogWidgetTypeDoubleItalic::createBrowseDialog()
{
    return new DialogBrowseNodeDoubleItalic(rootNode(), secondRootNode(), maxNamespaceIndex(),
                                            this);
}

#include "moc_dialogwidgettypedoubleitalic.cpp"
