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
    [[nodiscard]] bool becomesUnion() const;
    [[nodiscard]] bool wantsVariableType() const;
    /// The one that the type had when it was loaded; null when there is none.
    [[nodiscard]] virtual ZuVideNode *variableType() const { return nullptr; }

    void sltModified() override;
    void sltNamespaceChanged(quint16 namespaceIndex) override;
    void newParentNode(ZuVideNode *oldParent, ZuVideNode *newParent) override;
    void setUnionVisable(bool visible) override;

    QString obstacle() const override;
    bool checkBeforeAccept() override;
    QString refusal() const override;

private:
    /// The inherited names, and whether there can be a VariableType.
    void followSupertype();
    /// Why the user has no choice of having a VariableType; empty when there is one.
    [[nodiscard]] QString variableTypeObstacle() const;
    void showColumns();
    void sltModelChanged();
    void checkFieldsForMinimumDataTypeNamespace();
    /// By its own fields, or by those that it would inherit from a new supertype.
    [[nodiscard]] bool containsLoops() const;
    [[nodiscard]] bool checkOptionalFieldCount() const;
    /// Whether another type has the name that the VariableType would get.
    [[nodiscard]] bool isVariableTypeNameTaken() const;

    StructuredTypeModel *m_pTable = nullptr;
};
