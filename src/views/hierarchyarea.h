#pragma once

#include <QPointer>
#include <QWidget>

class HierarchyButton;
class QHBoxLayout;
class ZuVideNode;

/// The breadcrumb bar: a button for each node from the top of the address space down to one node.
class HierarchyArea final : public QWidget
{
    Q_OBJECT

public:
    explicit HierarchyArea(QWidget *parent);

    /// A null node changes nothing. A hidden bar only notes the node.
    void sltBaseNode(ZuVideNode *node);
    void clear();

signals:
    void sigBaseToView(ZuVideNode *node);

protected:
    void showEvent(QShowEvent *event) override;

private:
    void createButtons(ZuVideNode *node);

    QHBoxLayout *m_pLayout;
    QList<HierarchyButton *> m_lstButtons;
    QPointer<ZuVideNode> m_pNotedNode;
};
