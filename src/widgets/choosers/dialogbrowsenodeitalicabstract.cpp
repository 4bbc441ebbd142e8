/*
 * Sets the base dialog up with a UaInformationModelTypes tree below one root and the settings
 * group of that root, then calls warnOfAbstractTypes(), which needs the base to be complete.
 */
#include "dialogbrowsenodeitalicabstract.h"

#include "tree/uainformationmodeltypes.h"
#include "widgets/choosers/browsetree.h"

static UaInformationModel *createTypesModel(ZuVideNode *top)
{
    return new UaInformationModelTypes(top);
}

DialogBrowseNodeItalicAbstract::DialogBrowseNodeItalicAbstract(ZuVideNode *root,
                                                               quint16 maxNamespaceIndex,
                                                               QWidget *parent)
    : DialogBrowseNode(BrowseTree::below(root, createTypesModel), settingsGroupName(root),
                       maxNamespaceIndex, parent)
{
    warnOfAbstractTypes();
}

#include "moc_dialogbrowsenodeitalicabstract.cpp"
