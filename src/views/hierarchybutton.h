#pragma once

#include <QPointer>
#include <QPushButton>

class ZuVideNode;

/// One node in the breadcrumb bar.
class HierarchyButton final : public QPushButton
{
    Q_OBJECT

public:
    HierarchyButton(ZuVideNode *node, QWidget *parent);

signals:
    /// It was clicked, and its node is still there.
    void sigBaseNode(ZuVideNode *node);

private:
    void sltClicked();

    QPointer<ZuVideNode> m_pNode;
};
