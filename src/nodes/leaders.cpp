#include "leaders.h"

#include "nodes/zuvidenode.h"

QList<const ZuVideNode *> leadersOf(const ZuVideNode *node)
{
    QList<const ZuVideNode *> found{ node };
    for (qsizetype i = 0; i < found.size(); ++i) {
        for (const ZuVideNode *leader :
             { found.at(i)->instanceDeclarationNode(), found.at(i)->overridedNode() }) {
            if (leader && !found.contains(leader))
                found.append(leader);
        }
    }
    return found.sliced(1);
}
