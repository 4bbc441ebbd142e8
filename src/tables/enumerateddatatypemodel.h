#pragma once

#include "tables/definitionmodel.h"
#include "tables/enumerateddatatypemodelnode.h"

#include <QHash>

/// The values of an enumeration. Names and values that occur twice are red.
class EnumeratedDataTypeModel : public DefinitionModel
{
    Q_OBJECT

public:
    using Row = EnumeratedDataTypeModelNode;

    explicit EnumeratedDataTypeModel(const EnumContent &content, QObject *parent = nullptr);

    /// Those of the rows that have a name.
    [[nodiscard]] QList<EnumEntry> entries() const;
    /// Whether the user left other entries than the stored ones.
    [[nodiscard]] bool isChanged() const { return isModified() && entries() != m_lstLoadedEntries; }
    /// The stored one of that name whose row went; none when there is no such entry.
    [[nodiscard]] std::optional<EnumEntry> removedEntry(const QString &name) const;

    [[nodiscard]] EnumContent::Numbering numbering() const { return m_numbering; }
    /// The numbers of "Gaps" come back with it.
    void setNumbering(EnumContent::Numbering numbering);
    /// One more than the highest value before the empty row, and at least 0.
    [[nodiscard]] qint64 nextValue() const;
    /// Gives the empty row that value.
    void updateEmptyNode();

    /// After each change the values follow the numbering.
    void setModified(bool modified) override;
    void addEmptyNode(const QModelIndex &index) override;

protected:
    [[nodiscard]] QStringList columnTitles() const override;
    [[nodiscard]] QVariant cellData(const QModelIndex &index, int role) const override;

private:
    [[nodiscard]] Row *emptyRow() const;
    void renumber();
    void countRows();
    [[nodiscard]] QVariant text(const Row *row, int column) const;
    [[nodiscard]] bool isFaulty(const Row *row, int column) const;

    EnumContent::Numbering m_numbering;
    QList<EnumEntry> m_lstLoadedEntries;
    // How many rows have each.
    QHash<QString, int> m_mapNames;
    QHash<QString, int> m_mapSymbolicNames;
    QHash<qint64, int> m_mapValues;
};
