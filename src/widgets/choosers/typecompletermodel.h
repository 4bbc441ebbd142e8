#pragma once

#include "core/uanodeid.h"

#include <QAbstractListModel>

#include <functional>
#include <optional>

class ZuVideNode;

/// The names of some root types and of all their subtypes, each type followed by its subtypes.
/// Abstract ones are italic. A name that several of them have is followed by the model's.
class TypeCompleterModel final : public QAbstractListModel
{
    Q_OBJECT

public:
    /// The NodeId of a row in its XML form.
    static constexpr int NodeIdRole = Qt::UserRole;

    using QAbstractListModel::QAbstractListModel;

    using Filter = std::function<bool(const ZuVideNode *)>;

    /// Lists the types as they are now, as far as they are offered. Roots may be null.
    void setRootNodes(const QList<ZuVideNode *> &roots, const Filter &isOffered);
    void clear();
    /// The first type of exactly this name, with or without its model. Own types go before
    /// official ones, and among these those of the node's model: it may have such a URI itself.
    [[nodiscard]] std::optional<UaNodeId> find(const QString &text, quint16 modelOfNode) const;
    /// The same among the types that are not offered.
    [[nodiscard]] std::optional<UaNodeId> findOther(const QString &name) const;
    /// The first name that differs by its case alone; empty when there is none.
    [[nodiscard]] QString findInAnyCase(const QString &name) const;
    /// Whether another type that is offered has the same name.
    [[nodiscard]] bool hasNamesake(const UaNodeId &id) const;
    [[nodiscard]] static QString withModel(const QString &name, const UaNodeId &id);

    [[nodiscard]] int rowCount(const QModelIndex &parent = {}) const override;
    [[nodiscard]] QVariant data(const QModelIndex &index,
                                int role = Qt::DisplayRole) const override;

private:
    struct TypeCompleterModelNode
    {
        UaNodeId id;
        QString typeName;
        bool isAbstract = false;
        QString fullName; ///< with that of the model, if another row has the name, too
    };
    using Rows = QList<TypeCompleterModelNode>;

    Rows m_lstRows;
    Rows m_lstOthers; ///< that are not offered
};
