#pragma once

#include "tables/abstractmodelnode.h"
#include "tables/childattributes.h"

class ArgumentNode;
class ModelNode;

/// The row of one attribute of a child, or of one field of an argument. It holds no value of its
/// own: it shows and changes that of the row below which it stands.
class PropertyNode final : public AbstractModelNode
{
    Q_GADGET

public:
    enum Column : int { NameColumn, ValueColumn };
    /// Named as the rows are.
    enum PropertyType : int {
        NamespaceIndex,
        DisplayName,
        BrowseName,
        Description,
        WriteMask,
        UserWriteMask,
        EventNotifier,
        IsAbstract,
        DataType,
        ValueRank,
        ArrayDimensions,
        AccessLevel,
        UserAccessLevel,
        MinimumSamplingInterval,
        IsHistorizing,
        Executable,
        UserExecutable,
        Symmetric,
        InverseName,
        ContainsNoLoops,
        Name,
        ReferenceType,
        Value,
    };
    Q_ENUM(PropertyType)

    explicit PropertyNode(PropertyType type);

    /// Those of a child of that class, in the order of their rows.
    [[nodiscard]] static QList<PropertyType> typesOf(ZuVideNode::NodeClass nodeClass);

    [[nodiscard]] PropertyType type() const { return m_eType; }
    [[nodiscard]] QString name() const override;
    [[nodiscard]] QString valueText() const;

    // The parent is one of these; the other is null.
    [[nodiscard]] ModelNode *child() const;
    [[nodiscard]] ArgumentNode *argument() const;

    [[nodiscard]] int columns() const override { return 2; }
    [[nodiscard]] Qt::ItemFlags flags(const QModelIndex &index) const override;
    [[nodiscard]] QWidget *editor(int column, QWidget *parent) const override;
    void setEditorData(QWidget *editor, const QModelIndex &index) const override;
    void setModelData(QWidget *editor, const QModelIndex &index) override;

private:
    /// Those of the child, or the fields of the argument in the same form.
    [[nodiscard]] ChildAttributes attributes() const;
    // The attribute of a row that holds a bool, or a localized text; null for the other rows.
    [[nodiscard]] bool ChildAttributes::*flagMember() const;
    [[nodiscard]] UaLocalizedText ChildAttributes::*textMember() const;

    [[nodiscard]] QWidget *valueRankEditor(QWidget *parent) const;
    /// For the editor of one of the child's names: does not take an empty text where there was one.
    [[nodiscard]] QWidget *requiringText(QWidget *editor) const;
    void nameNewChild(const QString &name);
    void writeToChild(QWidget *editor);
    void writeToArgument(QWidget *editor);

    PropertyType m_eType;
};
