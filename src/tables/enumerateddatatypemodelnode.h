#pragma once

#include "services/datatypes/enumcontent.h"
#include "tables/abstractmodelnode.h"

class EnumeratedDataTypeModel;

/// A row with a value of an enumeration, or a bit of an option set. Without a name it is none.
class EnumeratedDataTypeModelNode final : public AbstractModelNode
{
public:
    enum Column : int { Name, SymbolicName, Value, Description, ColumnCount };

    explicit EnumeratedDataTypeModelNode(EnumEntry entry = {});

    [[nodiscard]] const EnumEntry &entry() const { return m_entry; }
    [[nodiscard]] QString name() const override { return m_entry.name.text(); }
    /// A symbolic name that the user did not choose follows.
    void setEnumString(const QString &text);
    void setEnumValue(qint64 value) { m_entry.value = value; }
    void rememberValue() { m_rememberedValue = m_entry.value; }
    void restoreValue() { m_entry.value = m_rememberedValue.value_or(m_entry.value); }

    [[nodiscard]] Qt::ItemFlags flags(const QModelIndex &index) const override;
    [[nodiscard]] QWidget *editor(int column, QWidget *parent) const override;
    void setEditorData(QWidget *editor, const QModelIndex &index) const override;
    void setModelData(QWidget *editor, const QModelIndex &index) override;

    [[nodiscard]] AbstractModelNode *nextNode(const QString &name) override;
    [[nodiscard]] int defaultEditor() const override { return Name; }

private:
    [[nodiscard]] EnumeratedDataTypeModel *table() const;
    /// A new entry that gets the name of a removed one is that one, with its number.
    void comeBackAs(const QString &name);

    EnumEntry m_entry;
    std::optional<qint64> m_rememberedValue;
};
