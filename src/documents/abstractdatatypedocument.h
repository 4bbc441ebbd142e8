#pragma once

#include "documents/abstractnodedocument.h"

class DataTypeEdit;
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

    bool checkBeforeAccept() override;

    /// Null when the supertype is gone.
    [[nodiscard]] UaDataType *createType(DataTypeEdit &edit);
    /// Both end the edit and emit the signals for it, but for typeMoved().
    void finishNewType(DataTypeEdit &edit, ZuVideNode *type);
    void finishChangedType(DataTypeEdit &edit);
    /// Emits typeMoved() if node() has left that namespace.
    void reportMove(quint16 oldNamespaceIndex);

private:
    /// A type cannot move above a model that uses it.
    void checkVariablesforNamespace();
};
