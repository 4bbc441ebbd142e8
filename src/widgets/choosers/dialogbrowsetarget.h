#pragma once

#include "core/uanodeid.h"
#include "widgets/choosers/abstractbrowsedialog.h"
#include "widgets/storedgeometry.h"

/// Lets the user pick the target of a reference in the whole address space. The tree is kept for
/// the next dialog.
class DialogBrowseTarget final : public AbstractBrowseDialog
{
    Q_OBJECT

public:
    /// The namespace is that of the reference's source.
    explicit DialogBrowseTarget(quint16 namespaceIndex, QWidget *parent = nullptr);

    static void updateNode(const UaNodeId &nodeId);
    static void clearTreeView();

private:
    StoredGeometry m_geometry;
};
