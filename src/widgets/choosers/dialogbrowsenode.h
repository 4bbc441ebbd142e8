#pragma once

#include "core/uanodeid.h"
#include "widgets/choosers/abstractbrowsedialog.h"
#include "widgets/storedgeometry.h"

#include <QMap>

class ZuVideNode;

/// Lets the user pick one of the nodes below a root. The trees of the base types are kept from one
/// dialog to the next.
class DialogBrowseNode : public AbstractBrowseDialog
{
    Q_OBJECT

public:
    /// Asks whether an abstract type is meant.
    [[nodiscard]] static bool confirmAbstractType();

    /// Nodes of higher namespaces than the limit are shown, but cannot be selected.
    DialogBrowseNode(ZuVideNode *root, quint16 maxNamespaceIndex, QWidget *parent = nullptr);

    void accept() override;

    // For all trees that are kept, also those of the subclasses.
    static void updateTreeViews(const ZuVideNode *node);
    static void clearTreeViews();

signals:
    /// Before the dialog is accepted, unless nothing is selected.
    void signNode(const UaNodeId &id);

protected:
    /// The tree's model is a UaInformationModelBrowse; the group holds the window's geometry.
    DialogBrowseNode(std::shared_ptr<BrowseTree> tree, const QString &settingsGroup,
                     quint16 maxNamespaceIndex, QWidget *parent);

    /// Shows abstract types in italics and asks before one is taken. OK needs a selection then.
    void warnOfAbstractTypes();
    [[nodiscard]] static QString settingsGroupName(const ZuVideNode *root);
    /// The place of a tree that is kept; it holds null at first.
    [[nodiscard]] static std::shared_ptr<BrowseTree> &keptTree(const QString &key);

private:
    [[nodiscard]] static std::shared_ptr<BrowseTree> treeBelow(ZuVideNode *root);

    StoredGeometry m_geometry;
    bool m_bWarnsOfAbstractTypes = false;

    static QMap<QString, std::shared_ptr<BrowseTree>> ms_mapStaticTreeViews;
};
