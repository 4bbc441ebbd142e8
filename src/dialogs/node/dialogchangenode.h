#pragma once

#include "dialogs/node/dialognodemanagement.h"
#include "services/datatypes/datatypeedit.h"
#include "services/edits/enteredwork.h"

#include <optional>

class PartsThatGo;

/// Changes any attribute of a node, its NodeId, type definition and modelling rule. It writes only
/// what the user edited, and marks the models.
class DialogChangeNode final : public DialogNodeManagement
{
    Q_OBJECT

public:
    explicit DialogChangeNode(ZuVideNode *node, QWidget *parent = nullptr);

signals:
    /// Those of the type that the node is or stands in.
    void instancesUpdated(const QList<ZuVideNode *> &instances);

private:
    void hideLayout();
    void readSelecetedNode();

    [[nodiscard]] QString attempt() override;
    [[nodiscard]] QString checkAttributes() const;
    /// What other nodes lose, and which parts go: the dialog shows only what becomes of its own
    /// node.
    [[nodiscard]] EnteredWork lostWork(PartsThatGo &parts) const;
    void changeAttributes();
    [[nodiscard]] QString checkNodeId(const UaNodeId &nodeId) const;
    [[nodiscard]] QString changeNodeId();
    [[nodiscard]] QString changeReferences();
    /// Gives the node's only reference of that type another target; a null target removes it. After
    /// a refusal the old one is there still.
    [[nodiscard]] QString replaceReference(const UaNodeId &type, const UaNodeId &oldTarget,
                                           const UaNodeId &newTarget);

    // What the fields returned after loading, or when they were last written.
    UaNodeId m_shownNodeId;
    UaNodeId m_shownTypeDefinition;
    int m_iShownRule = -1;

    // Of the running attempt.
    std::optional<DataTypeEdit> m_edit;
    bool m_bWritten = false;
};
