#pragma once

#include "core/uaargument.h"
#include "tables/abstractmodelnode.h"

/// The row of one argument of a Method. It is empty while it has no name; with one, the rows of
/// its five fields stand below it.
class ArgumentNode final : public AbstractModelNode
{
public:
    ArgumentNode();
    explicit ArgumentNode(const UaArgument &argument);

    [[nodiscard]] const UaArgument &uaArgument() const { return m_argument; }
    [[nodiscard]] QString name() const override { return m_argument.name(); }
    /// The text of the cell.
    [[nodiscard]] QString dataType() const;

    void setName(const QString &name);
    void setDescription(const UaLocalizedText &text) { m_argument.setDescription(text); }
    void setDataTypeId(const UaNodeId &id) { m_argument.setDataTypeId(id); }
    /// Dimensions that the rank does not have go.
    void setValueRank(int valueRank);
    /// The value rank becomes their number unless there are none.
    void setArrayDimensions(const QList<quint32> &dimensions);

    [[nodiscard]] AbstractModelNode *nextNode(const QString &name) override;
    /// Gives a new argument this one's DataType, and nothing that its row does not show.
    void setNextArgument(ArgumentNode *target) const;

    [[nodiscard]] int columns() const override { return 2; }
    [[nodiscard]] Qt::ItemFlags flags(const QModelIndex &index) const override;
    [[nodiscard]] QWidget *editor(int column, QWidget *parent) const override;
    void setEditorData(QWidget *editor, const QModelIndex &index) const override;
    void setModelData(QWidget *editor, const QModelIndex &index) override;
    [[nodiscard]] bool showsProposal(int column) const override;

private:
    void updateFieldRows();
    [[nodiscard]] QString proposedName() const;
    void enterName(const QString &name, const QModelIndex &index);

    UaArgument m_argument;
};
