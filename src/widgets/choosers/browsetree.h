#pragma once

#include <QList>
#include <QPointer>

#include <functional>
#include <memory>

class QAbstractItemDelegate;
class TreeViewBrowseNode;
class UaInformationModel;
class ZuVideNode;

/// The view of a browse dialog with its model. It may outlive the dialog, so that the next one
/// finds it as the user left it.
class BrowseTree
{
public:
    /// Makes a model without a parent on that node.
    using ModelFactory = std::function<UaInformationModel *(ZuVideNode *top)>;

    /// What stands below the root; the root itself is no row.
    [[nodiscard]] static std::shared_ptr<BrowseTree> below(ZuVideNode *root,
                                                           const ModelFactory &createModel);
    /// The roots are the top rows. Null ones are left out.
    [[nodiscard]] static std::shared_ptr<BrowseTree> startingAt(const QList<ZuVideNode *> &roots,
                                                                const ModelFactory &createModel);
    ~BrowseTree();
    Q_DISABLE_COPY_MOVE(BrowseTree)

    /// Whether it was made for this very node, and not for a former one with its NodeId.
    [[nodiscard]] bool hasRoot(const ZuVideNode *node) const;
    [[nodiscard]] UaInformationModel *model() const { return m_pModel.get(); }
    [[nodiscard]] TreeViewBrowseNode *view() const { return m_pView.get(); }
    /// Null when there is none, and when the model no longer lets the user select it.
    [[nodiscard]] ZuVideNode *selectedNode() const;
    /// Own nodes are bold in any case.
    void setAbstractItalic(bool italic);

private:
    BrowseTree(const QList<ZuVideNode *> &roots, std::unique_ptr<ZuVideNode> temporaryRoot,
               UaInformationModel *model);

    QList<QPointer<ZuVideNode>> m_lstRoots;
    std::unique_ptr<ZuVideNode> m_pTemporaryRoot;
    std::unique_ptr<UaInformationModel> m_pModel;
    std::unique_ptr<TreeViewBrowseNode> m_pView;
    QAbstractItemDelegate *m_pBoldDelegate;
    QAbstractItemDelegate *m_pItalicDelegate;
};
