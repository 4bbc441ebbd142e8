#pragma once

#include "core/sharedicon.h"

#include <QList>
#include <QObject>

/// An item of the project tree: the project itself, one of its two folders or a model.
class ProjectModelNode : public QObject
{
    Q_OBJECT

public:
    enum NodeType : int { Root = 0, Model = 1, Templates = 3, Models = 4 };

    ProjectModelNode(const QString &displayName, NodeType type, const QString &icon = {});

    /// The text that the tree shows.
    [[nodiscard]] virtual QString displayName() const { return m_strDisplayName; }
    void setDisplayName(const QString &text);
    [[nodiscard]] virtual QIcon icon() const { return sharedIcon(m_strIcon); }
    [[nodiscard]] NodeType type() const { return m_eType; }

    [[nodiscard]] const QList<ProjectModelNode *> &children() const { return m_lstChildren; }
    /// Null for the root.
    [[nodiscard]] ProjectModelNode *parentNode() const;
    /// The position among the children of the parent.
    [[nodiscard]] int row() const;

    /// Takes ownership.
    void insert(int row, ProjectModelNode *child);
    void add(ProjectModelNode *child) { insert(int(m_lstChildren.size()), child); }
    /// The child then belongs to the caller.
    void remove(ProjectModelNode *child);

signals:
    /// The text or the icon is another one.
    void changed();

private:
    QString m_strDisplayName;
    QString m_strIcon;
    NodeType m_eType;
    QList<ProjectModelNode *> m_lstChildren;
};
