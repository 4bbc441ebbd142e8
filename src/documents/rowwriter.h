#pragma once

class ModelNode;
class NodeEdit;
class UaReference;
class ZuVideNode;

/// Writes single rows of a Children table into the address space.
class RowWriter
{
public:
    /// In type mode the children of the parent are instance declarations.
    RowWriter(ZuVideNode *parent, NodeEdit &edit, bool typeMode);

    /// With the parts of its type or declaration. The row is linked to it.
    ZuVideNode *createChild(ModelNode *row);
    /// With copies of what stands below the source, and its access rights.
    ZuVideNode *copyNodeAndChildren(const ModelNode *row, ZuVideNode *source);
    /// Writes where the row differs from the child that the reference holds, but for its NodeId. A
    /// child of another class is made anew. Returns the child.
    ZuVideNode *updateChildNode(UaReference *reference, ModelNode *row);

private:
    [[nodiscard]] ZuVideNode *baseNodeFromModelNode(const ModelNode *row);
    void referencesFromModelNode(ZuVideNode *node, const ModelNode *row);
    void createParts(ZuVideNode *node, const ZuVideNode *source) const;
    void writeAttributes(ZuVideNode *node, const ModelNode *row);

    void writeArguments(ZuVideNode *method, const ModelNode *row, const ZuVideNode *declaration);

    ZuVideNode *m_pParent;
    NodeEdit &m_edit;
    bool m_bTypeMode;
};
