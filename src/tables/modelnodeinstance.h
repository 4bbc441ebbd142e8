#pragma once

#include "services/instances/instantiator.h"
#include "tables/modelnode.h"

/// A row of the Children table of an instance. One that comes from the type is not editable: its
/// type and DataType may only be narrowed. Its modelling rule is that of its declaration, if any.
class ModelNodeInstance final : public ModelNode
{
public:
    explicit ModelNodeInstance(bool editable);
    /// An empty row.
    ModelNodeInstance(ZuVideNode::NodeClass parentClass, quint16 namespaceIndex, bool editable);
    /// Linked to the node, copied from it, and unchanged.
    ModelNodeInstance(ZuVideNode *node, bool editable);

    /// A new row for a child that stands for the placeholder, of its type or a subtype. The caller
    /// owns it and gives it its namespace.
    [[nodiscard]] static ModelNodeInstance *
    forPlaceholder(const Instantiator::Placeholder &placeholder, ZuVideNode *type,
                   const QString &name);

    /// Makes it the row of an instance declaration, with the arguments of a Method.
    void copyFromType(ZuVideNode *declaration);
    void setNameEditable(bool editable) { m_bNameEditable = editable; }

    [[nodiscard]] bool isEditable() const override { return m_bEditable; }
    [[nodiscard]] bool isBrowseNameEditable() const override { return m_bNameEditable; }
    [[nodiscard]] UaNodeId typeForCreation() const override;
    void setNextNode(ModelNode *target, const QString &name) const override;
    [[nodiscard]] Qt::ItemFlags flags(const QModelIndex &index) const override;

protected:
    [[nodiscard]] ModelNode *createRow() const override;
    [[nodiscard]] bool browseNameFollowsNamespace() const override;
    [[nodiscard]] bool isPlaceholder() const override { return false; }
    [[nodiscard]] DialogWidgetType *typeDefinitionChooser(QWidget *parent) const override;
    [[nodiscard]] const ZuVideNode *narrowedNode() const override;

private:
    [[nodiscard]] bool isRemovable() const;

    bool m_bEditable;
    bool m_bNameEditable;
};
