#pragma once

#include "tables/definitionmodel.h"
#include "tables/structuredtypemodelnode.h"

#include <QHash>

#include <optional>

/// The fields of a structure or union. Symbolic names that generated code cannot use are red.
class StructuredTypeModel final : public DefinitionModel
{
    Q_OBJECT

public:
    using Row = StructuredTypeModelNode;

    StructuredTypeModel(const QList<FieldEntry> &fields, quint16 maxDataTypeNamespace,
                        QObject *parent = nullptr);

    /// Those of the rows that have a name.
    [[nodiscard]] QList<FieldEntry> fields() const;
    /// What OK makes of the symbolic names of all rows.
    [[nodiscard]] QStringList storedSymbolicNames() const;
    /// The stored field of that name whose row went; none when there is no such field.
    [[nodiscard]] std::optional<FieldEntry> removedField(const QString &name) const;

    void setFieldNamesFromSuperType(const QStringList &symbolicNames);
    /// Only with a VariableType fields are readable and writeable.
    void setAdditionalVariableType(bool on);
    [[nodiscard]] bool hasColumn(int column) const;
    /// Ticks come back when it is allowed again.
    void setOptionalAllowed(bool allowed) { m_bOptionalAllowed = allowed; }
    [[nodiscard]] quint16 maxDataTypeNamespaceIndex() const { return m_iMaxNamespace; }
    void setMaxDataTypeNamespaceIndex(quint16 index) { m_iMaxNamespace = index; }

    /// Whether the structure would contain itself. Writes to the log through which field.
    [[nodiscard]] bool containsLoops(const UaNodeId &dataTypeId) const;

    void setModified(bool modified) override;
    void addEmptyNode(const QModelIndex &index) override;

private:
    [[nodiscard]] QStringList columnTitles() const override;
    [[nodiscard]] QVariant cellData(const QModelIndex &index, int role) const override;
    /// What is wrong with the symbolic name; empty when nothing is.
    [[nodiscard]] QString checkField(const Row *row) const;
    void countRows();

    bool m_bAdditionalVariableType = false;
    bool m_bOptionalAllowed = true;
    quint16 m_iMaxNamespace;
    QList<FieldEntry> m_lstLoadedFields;
    QSet<QString> m_inheritedNames;
    /// How many rows have each.
    QHash<QString, int> m_mapSymbolicNames;
};
