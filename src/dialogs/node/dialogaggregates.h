#pragma once

#include <QDialog>

class CheckList;
class UaReference;
class ZuVideNode;

/// Lets the user tick the aggregate functions that a node organizes. Accepting changes the node's
/// references and marks their models.
class DialogAggregates final : public QDialog
{
    Q_OBJECT

public:
    explicit DialogAggregates(ZuVideNode *node, QWidget *parent = nullptr);

    void accept() override;

private:
    /// Null when the node does not organize it.
    [[nodiscard]] UaReference *referenceTo(const ZuVideNode *function) const;

    ZuVideNode *m_pNode;
    QList<ZuVideNode *> m_lstFunctions;
    CheckList *m_pList;
};
