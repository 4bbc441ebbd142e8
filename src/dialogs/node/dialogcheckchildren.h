#pragma once

#include "services/declaredchildren.h"

#include <QDialog>

class CheckList;

/// Lets the user tick which of the children that its type declares an instance has. Accepting
/// creates and deletes them, and marks their models.
class DialogCheckChildren final : public QDialog
{
    Q_OBJECT

public:
    explicit DialogCheckChildren(ZuVideNode *node, QWidget *parent = nullptr);

    /// Rejects when no box was changed. Stays open, with a warning, when a locked model would have
    /// to change.
    void accept() override;

private:
    void addChildren();
    [[nodiscard]] QString refusal() const;

    ZuVideNode *m_pNode;
    QList<DeclaredPlace::Part> m_lstChildren;
    QList<bool> m_lstInitialStates;
    CheckList *m_pList;
};
