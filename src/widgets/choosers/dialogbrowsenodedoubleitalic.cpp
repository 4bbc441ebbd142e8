/*
 * Hands both roots to the two-root dialog unchanged and, once that base is built, calls
 * warnOfAbstractTypes(), the one step it adds.
 */
#include "dialogbrowsenodedoubleitalic.h"

DialogBrowseNodeDoubleItalic::DialogBrowseNodeDoubleItalic(ZuVideNode *first, ZuVideNode *second,
                                                           quint16 maxNamespaceIndex,
                                                           QWidget *parent)
    : DialogBrowseNodeDoubleRoot(first, second, maxNamespaceIndex, parent)
{
    warnOfAbstractTypes();
}

#include "moc_dialogbrowsenodedoubleitalic.cpp"
