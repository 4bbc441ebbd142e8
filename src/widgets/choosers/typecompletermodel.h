#pragma once

#include "core/uanodeid.h"

#include <QAbstractListModel>

#include <optional>

class ZuVideNode;

/// The names of some root types and of all their subtypes, each type followed by its subtypes.
/// Abstract ones are italic.
class TypeCompleterModel final : public QAbstractListModel
{
    Q_OBJECT

public:
    /// The NodeId of a row in its XML form.
    static constexpr int NodeIdRole = Qt::UserRole;

    using QAbstractListModel::QAbstractListModel;

    /// Lists the types as they are now, without those of higher namespaces. Roots may be null.
    void setRootNodes(const QList<ZuVideNode *> &roots, quint16 maxNamespaceIndex);
    /// The first type of exactly this name.
    [[nodiscard]] std::optional<UaNodeId> find(const QString &name) const;

    [[nodiscard]] int rowCount(const QModelIndex &parent = {}) const override;
    [[nodiscard]] QVariant data(const QModelIndex &index,
                                int role = Qt::DisplayRole) const override;

private:
    struct TypeCompleterModelNode
    {
        UaNodeId id;
        QString typeName;
        bool isAbstract = false;
    };

    QList<TypeCompleterModelNode> m_lstRows;
};
