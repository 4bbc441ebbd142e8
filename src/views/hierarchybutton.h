#pragma once

#include <QPointer>
#include <QPushButton>

class ZuVideNode;

/// One node in the breadcrumb bar. It is as wide as its name, and shortens that in a narrow bar.
class HierarchyButton final : public QPushButton
{
    Q_OBJECT

public:
    HierarchyButton(ZuVideNode *node, QWidget *parent);

    [[nodiscard]] QSize sizeHint() const override;

signals:
    /// It was clicked, and its node is still there.
    void sigBaseNode(ZuVideNode *node);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    void sltClicked();

    QPointer<ZuVideNode> m_pNode;
};
