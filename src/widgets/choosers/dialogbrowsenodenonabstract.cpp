#include "dialogbrowsenodenonabstract.h"

#include "tree/uainformationmodelnonabstract.h"
#include "widgets/choosers/browsetree.h"

static UaInformationModel *createModel(ZuVideNode *top)
{
    return new UaInformationModelNonAbstract(top);
}

DialogBrowseNodeNonAbstract::DialogBrowseNodeNonAbstract(ZuVideNode *root,
                                                         quint16 maxNamespaceIndex, QWidget *parent)
    : DialogBrowseNode(BrowseTree::below(root, createModel), settingsGroupName(root),
                       maxNamespaceIndex, parent)
{
    warnOfAbstractTypes();
}

#include "moc_dialogbrowsenodenonabstract.cpp"
