#pragma once

#include "core/uanodeid.h"
#include "widgets/choosers/abstractbrowsedialog.h"

/// Lets the user pick the target of a reference in the whole address space. The tree is kept for
/// the next dialog.
class DialogBrowseTarget final : public AbstractBrowseDialog
{
    Q_OBJECT

public:
    /// The namespace is that of the reference's source.
    explicit DialogBrowseTarget(quint16 namespaceIndex, QWidget *parent = nullptr);
    ~DialogBrowseTarget() override;

    /// That of the selected node; null when there is none.
    [[nodiscard]] UaNodeId nodeId() const;

    static void updateNode(const UaNodeId &nodeId);
    static void resetTreeView();
    static void clearTreeView();
};
