#pragma once

#include "support/testproject.h"

/// An open project with all official models and a large one of the user's own, with what is hard
/// for the program: nodes that are the end of thousands of references, and thousands of siblings.
///
/// Two thirds of the nodes are pumps with their three parts, right in the Objects folder; each pump
/// feeds the next. A sixth are the variables of one folder, and a sixth are types with twenty
/// mandatory properties each.
class LargeProject : public TestProject
{
public:
    enum Node : quint32 {
        PumpType = 1,
        Feeds, ///< a reference type
        Reading, ///< a structure, the data type of every other signal
        ErrorCode, ///< an enumeration with a value for each thirty nodes
        Quantity, ///< a data type with a subtype for each hundred nodes
        Signals, ///< the folder
    };

    /// Empty models may follow the large one.
    explicit LargeProject(int nodes, int emptyModels = 0);

    [[nodiscard]] static ZuVideNode *node(Node node);
    [[nodiscard]] static ZuVideNode *node(const UaNodeId &nodeId);
    [[nodiscard]] static ZuVideNode *lastPump();
    [[nodiscard]] static ProjectModelNodeModel *largeModel();
};
