#pragma once

#include "nodes/zuvidenode.h"
#include "services/edits/nodeedit.h"

class UaDataType;

/// An edit of a data type, with the steps for what belongs to one: dictionaries, encodings and
/// properties. It notes those nodes, too, for the views that show them.
class DataTypeEdit : public NodeEdit
{
public:
    struct AddedNode
    {
        QPointer<ZuVideNode> parent;
        QPointer<ZuVideNode> node;
    };

    /// For a new data type.
    DataTypeEdit() = default;
    /// For one that changes.
    explicit DataTypeEdit(const ZuVideNode *type);

    /// Whether the type, or a new one beside it, can be a subtype of the node and stay of its kind.
    /// One without a supertype may become of any kind.
    [[nodiscard]] static bool canBeSupertype(const ZuVideNode *node, const UaDataType *subtype);
    [[nodiscard]] static const QList<UaNodeId> &optionSetSupertypes();
    /// Gives the definition, if there is one, the names of the type.
    static void nameDefinition(UaDataType *type);

    /// Those that the type's model does not have, or no longer has.
    void addDictionaries(const UaDataType *type);
    /// After a data type came into a model: see Instantiator.
    void describeStructures(quint16 namespaceIndex);
    void addEncodings(UaDataType *type);
    void deleteEncodings(UaDataType *type);
    /// After the type got other names or fields, or another supertype: the dictionaries of higher
    /// models describe their structures with these.
    void touchDictionaries(const UaDataType *type, bool isRenamed);
    /// Before the type itself is renamed or moved.
    void renameDescriptions(UaDataType *type, const UaQualifiedName &browseName,
                            const QString &symbolicName);
    /// For a type that may have got a NodeId in another model: its properties and encodings follow.
    void followMove(UaDataType *type, const UaNodeId &formerId);

    void noteAdded(ZuVideNode *parent, ZuVideNode *node)
    {
        m_lstAdded.append(AddedNode{ parent, node });
    }
    /// Takes null, too.
    void noteChanged(ZuVideNode *node);
    [[nodiscard]] QList<AddedNode> addedNodes() const { return m_lstAdded; }
    [[nodiscard]] QList<QPointer<ZuVideNode>> changedNodes() const { return m_lstChanged; }

private:
    QList<AddedNode> m_lstAdded;
    QList<QPointer<ZuVideNode>> m_lstChanged;
};
