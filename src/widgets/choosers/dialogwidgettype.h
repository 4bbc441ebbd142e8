#pragma once

#include "core/uanodeid.h"
#include "widgets/choosers/recenttypes.h"

#include <QPointer>
#include <QWidget>

class DialogBrowseNode;
class QComboBox;
class TypeCompleterModel;
class ZuVideNode;

/// Lets the user choose a root type or one of its subtypes: among those used recently, by typing
/// its name, or in a tree. The recent types of the standard roots are kept in the settings.
class DialogWidgetType : public QWidget
{
    Q_OBJECT

public:
    explicit DialogWidgetType(ZuVideNode *root, QWidget *parent = nullptr);
    ~DialogWidgetType() override;

    /// Stores the recent types of the old root and shows those of the new one, without a signal.
    void setRootNode(ZuVideNode *root);
    /// Types of higher namespaces are no longer offered.
    void setMaxNamespaceIndex(quint16 namespaceIndex);

    /// That of the current entry, whatever text was typed; null when there is none.
    [[nodiscard]] UaNodeId nodeId() const;
    /// Signals a type that was not listed, and no other. For a node that is not below a root the
    /// first entry becomes current; a NodeId without a node changes nothing.
    void setNodeId(const UaNodeId &id);

signals:
    /// Once for each choice of the user that changes nodeId().
    void sigNodeIdChanged(const UaNodeId &id);

protected:
    /// Empty until setRoots() is called, which the most derived constructor does.
    explicit DialogWidgetType(QWidget *parent);

    /// The second root may be null.
    void setRoots(ZuVideNode *first, ZuVideNode *second);
    [[nodiscard]] ZuVideNode *rootNode() const;
    [[nodiscard]] ZuVideNode *secondRootNode() const;
    [[nodiscard]] quint16 maxNamespaceIndex() const { return m_iMaxNamespaceIndex; }

    /// For the current roots.
    [[nodiscard]] virtual RecentTypes::Preset preset() const;
    /// A child of the chooser.
    [[nodiscard]] virtual DialogBrowseNode *createBrowseDialog();

private:
    quint16 m_iMaxNamespaceIndex;
};
