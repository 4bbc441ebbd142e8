#pragma once

#include "documents/datatypes/abstractstructureddatatypedocument.h"
#include "services/datatypes/fieldentry.h"

/// Edits a structure or union, and keeps its VariableType in step.
class ModifyStructureDocument final : public AbstractStructuredDataTypeDocument
{
    Q_OBJECT

public:
    explicit ModifyStructureDocument(ZuVideNode *node, QWidget *parent = nullptr);

signals:
    /// The structure got a VariableType.
    void typeAdded(ZuVideNode *parent, ZuVideNode *variableType);
    /// The user no longer wants the VariableType; the receiver deletes it.
    void nodeToBeDeleted(ZuVideNode *variableType);

private:
    void reset() override;
    ZuVideNode *variableType() const override { return m_pVariableType; }
    void addChangesTo(PartsThatGo &parts) const override;
    EnteredWork lostValues() const override;
    ZuVideNode *create() override;
    /// Returns the VariableType if it is a new one.
    ZuVideNode *applyVariableType(DataTypeEdit &edit, const QList<FieldEntry> &fields);

    QPointer<ZuVideNode> m_pVariableType;
    QList<FieldEntry> m_lstLoadedFields;
};
