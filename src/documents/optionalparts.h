#pragma once

#include "nodes/uabrowsepath.h"

#include <QMap>
#include <QPointer>

#include <set>

class ChildrenTable;
class NodeEdit;
class ZuVideNode;

/// The optional parts that the user ticked and unticked in a document. Those right below the node
/// come and go as rows of its Children table; the deeper ones are remembered here until OK.
class OptionalParts
{
public:
    explicit OptionalParts(ChildrenTable *table)
        : m_pTable(table)
    {}

    void clear();
    /// A part right below the node has its row already.
    void tick(const UaBrowsePath &path, ZuVideNode *declaration)
    {
        m_mapTicked.insert(path, declaration);
    }
    /// Runs the dialog for the parts of a type or declaration.
    void choose(ZuVideNode *type, quint16 namespaceIndex, bool typeMode);
    /// The declarations that were ticked, with the mandatory ones below them.
    [[nodiscard]] const QMap<UaBrowsePath, QPointer<ZuVideNode>> &ticked() const
    {
        return m_mapTicked;
    }
    /// The unticked parts below the rows that will be deleted.
    [[nodiscard]] QList<ZuVideNode *> partsThatGo(ZuVideNode *node) const;
    /// Why an unticked part cannot be removed, as a sentence; empty when all can.
    [[nodiscard]] QString refusal(ZuVideNode *node) const;
    /// After the rows were applied. Returns the nodes that got or lost a part, each once.
    QList<QPointer<ZuVideNode>> addAndRemoveOptionalChildren(ZuVideNode *node, NodeEdit &edit,
                                                             bool typeMode);

private:
    using Parts = QMap<UaBrowsePath, QPointer<ZuVideNode>>;

    [[nodiscard]] QList<UaBrowsePath> presentPaths() const;
    /// What was chosen below a row goes with that row.
    void forgetPathsWithoutRow();
    void noteChoice(const Parts &before, const Parts &after);
    void removeUntickedRows();

    ChildrenTable *m_pTable;
    Parts m_mapTicked; ///< with their declarations
    std::set<UaBrowsePath> m_setUnticked;
};
