#include "leaders.h"

#include "nodes/zuvidenode.h"

QList<ZuVideNode *> leadersOf(const ZuVideNode *node)
{
    QList<ZuVideNode *> found;
    const auto add = [&](const ZuVideNode *follower) {
        for (ZuVideNode *leader :
             { follower->instanceDeclarationNode(), follower->overridedNode() }) {
            if (leader && leader != node && !found.contains(leader))
                found.append(leader);
        }
    };
    if (node)
        add(node);
    for (qsizetype i = 0; i < found.size(); ++i)
        add(found.at(i));
    return found;
}
