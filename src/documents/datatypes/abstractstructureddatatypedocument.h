#pragma once

#include "documents/datatypes/abstractdatatypedocument.h"

class StructuredTypeModel;
struct FieldEntry;

/// The table of the fields of a structure or union, and the rules for them.
class AbstractStructuredDataTypeDocument : public AbstractDataTypeDocument
{
    Q_OBJECT

protected:
    explicit AbstractStructuredDataTypeDocument(QWidget *parent);

    [[nodiscard]] StructuredTypeModel *table() const { return m_pTable; }
    /// In a new table.
    void showFields(const QList<FieldEntry> &fields);
    /// Union or structure, as the supertype says.
    void showUnionKind();
    [[nodiscard]] bool isUnion() const;
    [[nodiscard]] bool wantsVariableType() const;
    /// The one that the type had when it was loaded; null when there is none.
    [[nodiscard]] virtual ZuVideNode *variableType() const { return nullptr; }

    void sltModified() override;
    void sltNamespaceChanged(quint16 namespaceIndex) override;
    void newParentNode(ZuVideNode *oldParent, ZuVideNode *newParent) override;
    void setUnionVisable(bool visible) override;

    /// No loop, and not too many optional fields. Writes to the log what is wrong.
    [[nodiscard]] bool checkFields() const;

private:
    /// The inherited names, and whether there can be a VariableType.
    void followSupertype();
    /// Why the user has no choice of having a VariableType; empty when there is one.
    [[nodiscard]] QString variableTypeObstacle() const;
    void showColumns();
    /// Enables OK for a structure that can exist.
    void sltModelChanged();
    void checkFieldsForMinimumDataTypeNamespace();
    [[nodiscard]] bool containsLoops() const;
    [[nodiscard]] bool checkOptionalFieldCount() const;

    StructuredTypeModel *m_pTable = nullptr;
};
