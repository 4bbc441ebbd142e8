#pragma once

#include "documents/abstractnodedocument.h"
#include "services/datatypes/valueupdate.h"
#include "services/edits/enteredwork.h"

class DataTypeEdit;
class DefinitionModel;
struct EnumEntry;
class UaDataType;

/// What the documents of all data types share, for new ones and for those that exist.
class AbstractDataTypeDocument : public AbstractNodeDocument
{
    Q_OBJECT

signals:
    /// From the documents of new types: for dictionaries and a VariableType, and last for the type.
    void dataTypeAdded(ZuVideNode *parent, ZuVideNode *node);
    /// From the other documents: for the nodes that changed with the type, and last for the type.
    void typeModified(ZuVideNode *node);
    void typeMoved(quint16 oldNamespaceIndex, ZuVideNode *node);

protected:
    explicit AbstractDataTypeDocument(QWidget *parent);

    /// Null in the document of a new type.
    [[nodiscard]] UaDataType *dataType() const;

    /// Prepares the form for a new type.
    void startBelow(ZuVideNode *supertype);
    /// Shows node() and its supertype, read-only when its model is locked.
    void showType();
    [[nodiscard]] bool isEditable() const;
    /// Takes the model over.
    void showTable(DefinitionModel *model);

    bool checkBeforeAccept() override;
    [[nodiscard]] QString refusal() const override;
    bool confirmEdit() override;
    /// What the edit makes of stored values, unless the type is a structure.
    [[nodiscard]] virtual QList<ValueUpdate::Change> valueChanges() const;
    [[nodiscard]] ValueUpdate valueUpdate() const;
    /// The variables whose values the edit would clear.
    [[nodiscard]] virtual EnteredWork lostValues() const;

    /// That two values or bits would have one name; empty when none have.
    [[nodiscard]] QString entryRefusal(const QList<EnumEntry> &entries) const;

    /// With its attributes, below the chosen supertype.
    [[nodiscard]] UaDataType *createType(DataTypeEdit &edit);
    /// Ends the edit, and emits dataTypeAdded() for all that is new.
    void finishNewType(DataTypeEdit &edit, ZuVideNode *type);

    /// Those in the dictionaries, if a name was changed. Comes before writeType().
    void renameDescriptions(DataTypeEdit &edit);
    /// NodeId and attributes. What belongs to the type follows it to another model, and the
    /// definition follows its names.
    void writeType(DataTypeEdit &edit);
    /// Ends the edit, and emits typeModified() for the nodes that changed beside the type.
    void finishChangedType(DataTypeEdit &edit);
    /// Emits typeMoved() if the type has left that namespace.
    void reportMove(quint16 oldNamespaceIndex, ZuVideNode *type);

private:
    /// A type cannot move above a model that uses it.
    void checkVariablesforNamespace();
    /// The icons of the table.
    void sltClicked(const QModelIndex &index);
};
