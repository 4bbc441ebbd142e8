#pragma once

#include "services/edits/declaredchildren.h"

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
    /// to change, and when the user wants to keep what would go along.
    void accept() override;

    /// Those that changed with a part of a type. Empty before the dialog was accepted.
    [[nodiscard]] const QList<ZuVideNode *> &updatedInstances() const { return m_lstInstances; }

private:
    void addChildren();
    [[nodiscard]] QList<ZuVideNode *> childrenThatGo() const;
    /// Says why not, or asks.
    [[nodiscard]] bool mayGo(const QList<ZuVideNode *> &children) const;

    ZuVideNode *m_pNode;
    QList<DeclaredPlace::Part> m_lstChildren;
    QList<bool> m_lstInitialStates;
    CheckList *m_pList;
    QList<ZuVideNode *> m_lstInstances;
};
