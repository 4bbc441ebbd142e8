#pragma once

#include "core/uanodeid.h"

#include <QPointer>
#include <QWidget>

class DialogWidgetNodeId;
class ZuVideNode;

/// A field for a NodeId, with a button to pick one of the nodes below a root.
class DialogWidgetBrowseNodeId final : public QWidget
{
    Q_OBJECT

public:
    explicit DialogWidgetBrowseNodeId(ZuVideNode *root, QWidget *parent = nullptr);

    [[nodiscard]] UaNodeId nodeId() const;
    void setNodeId(const UaNodeId &id);
    /// Empties the identifier.
    void removeNodeId();
    [[nodiscard]] quint16 namespaceIndex() const;
    void setNamespaceIndex(quint16 namespaceIndex);

private:
    void sltButtonClicked();

    QPointer<ZuVideNode> m_pRootNode;
    DialogWidgetNodeId *m_pNodeId;
};
