/*
 * Walks from one instance declaration to the next until a node has none; the set of visited nodes
 * ends the walk when the chain is circular.
 */
#include "uamethod.h"

#include <QSet>

ZuVideNode *UaMethod::methodDeclaration() const
{
    ZuVideNode *declaration = instanceDeclarationNode();
    QSet<const ZuVideNode *> visited;
    while (declaration && !visited.contains(declaration)) {
        visited.insert(declaration);
        ZuVideNode *next = declaration->instanceDeclarationNode();
        if (!next)
            break;
        declaration = next;
    }
    return declaration;
}
