#pragma once

#include "core/uanodeid.h"

#include <QDialog>

#include <memory>

class BrowseTree;
class QPushButton;

/// Shows a tree above the buttons OK and Cancel, and leaves it intact when it goes.
class AbstractBrowseDialog : public QDialog
{
    Q_OBJECT

public:
    ~AbstractBrowseDialog() override;

    /// That of the selected node; null when there is none.
    [[nodiscard]] UaNodeId nodeId() const;

protected:
    AbstractBrowseDialog(std::shared_ptr<BrowseTree> tree, const QString &title, QWidget *parent);

    [[nodiscard]] BrowseTree *tree() const { return m_pTree.get(); }
    /// By default whether a node is selected.
    [[nodiscard]] virtual bool isSelectionAcceptable() const;
    /// Runs whenever the selection changes.
    void updateOkButton();

private:
    std::shared_ptr<BrowseTree> m_pTree;
    QPushButton *m_pOkButton;
};
