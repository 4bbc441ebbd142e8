/*
 * Gives the base dialog a tree below one root whose model is a UaInformationModelNonAbstract,
 * files the settings under the group of that root, and calls warnOfAbstractTypes() once the base
 * stands.
 */
#include "dialogbrowsenodenonabstract.h"

#include "tree/uainformationmodelnonabstract.h"
#include "widgets/choosers/browsetree.h"

static UaInformationModel *createNonAbstractModel(ZuVideNode *top)
{
    return new UaInformationModelNonAbstract(top);
}

DialogBrowseNodeNonAbstract::DialogBrowseNodeNonAbstract(ZuVideNode *root,
                                                         quint16 maxNamespaceIndex, QWidget *parent)
    : DialogBrowseNode(BrowseTree::below(root, createNonAbstractModel), settingsGroupName(root),
                       maxNamespaceIndex, parent)
{
    warnOfAbstractTypes();
}

#include "moc_dialogbrowsenodenonabstract.cpp"
