#pragma once

#include <QObject>

class AbstractNodeDocument;
class ChangePropagation;
class ZuVideNode;

/// Chooses and makes the document for a node, and lets its changes be reported. The documents are
/// the caller's.
class DocumentFactory : public QObject
{
    Q_OBJECT

public:
    /// A document can go on to another node of the same kind.
    enum class Kind {
        History,
        InstanceDeclaration,
        Instance,
        Method,
        Type,
        ReferenceType,
        BaseEnumeration,
        Enumeration,
        OptionSet,
        BaseStructure,
        Structure,
        SimpleDataType,
        Other,
    };
    [[nodiscard]] static Kind kindOf(ZuVideNode *node);

    DocumentFactory(ChangePropagation *changes, QObject *parent);

    [[nodiscard]] AbstractNodeDocument *newModifyDocument(ZuVideNode *node);
    /// Null when the node is no type.
    [[nodiscard]] AbstractNodeDocument *newSubtypeDocument(ZuVideNode *supertype);
    [[nodiscard]] AbstractNodeDocument *newOptionSetDocument(ZuVideNode *supertype);
    [[nodiscard]] AbstractNodeDocument *newInstanceDocument(ZuVideNode *parent);
    [[nodiscard]] AbstractNodeDocument *newHistoryDocument(ZuVideNode *variable);

signals:
    // What the documents ask for.
    void addOptionSet(ZuVideNode *supertype);
    void nodeToBeDeleted(ZuVideNode *variableType);

private:
    /// A new document whose signal reaches the slot.
    template <typename Document, typename Signal, typename Slot>
    Document *make(ZuVideNode *node, Signal signal, Slot slot);
    template <typename Document>
    Document *makeForType(ZuVideNode *node);
    template <typename Document>
    Document *makeForNewDataType(ZuVideNode *supertype);
    AbstractNodeDocument *newStructureDocument(ZuVideNode *node);
    AbstractNodeDocument *newSimpleDataTypeDocument(ZuVideNode *node);

    ChangePropagation *m_pChanges;
};
