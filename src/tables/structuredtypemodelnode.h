#pragma once

#include "services/datatypes/fieldentry.h"
#include "tables/abstractmodelnode.h"

class StructuredTypeModel;

/// A row with a field of a structure or union. Without a name it is none.
class StructuredTypeModelNode final : public AbstractModelNode
{
public:
    enum Column : int {
        Name,
        SymbolicName,
        Type,
        IsArray,
        Description,
        Optional,
        Readable,
        Writeable,
        ColumnCount
    };

    explicit StructuredTypeModelNode(FieldEntry field = {});

    [[nodiscard]] const FieldEntry &field() const { return m_field; }
    [[nodiscard]] QString name() const override { return m_field.name; }
    /// What the cell shows in a row with a name.
    [[nodiscard]] QString text(int column) const;
    /// For the columns that say true or false.
    void setTicked(int column, bool ticked);

    [[nodiscard]] Qt::ItemFlags flags(const QModelIndex &index) const override;
    [[nodiscard]] QWidget *editor(int column, QWidget *parent) const override;
    void setEditorData(QWidget *editor, const QModelIndex &index) const override;
    void setModelData(QWidget *editor, const QModelIndex &index) override;

    [[nodiscard]] AbstractModelNode *nextNode(const QString &name) override;
    [[nodiscard]] int defaultEditor() const override { return Name; }

private:
    [[nodiscard]] StructuredTypeModel *table() const;
    [[nodiscard]] bool isTicked(int column) const;
    void setText(int column, const QString &text);
    /// A new field that gets the name of a removed one is that one. Whether it is an array, or
    /// optional, is ticked anew.
    void setFieldName(const QString &name);

    FieldEntry m_field;
};
