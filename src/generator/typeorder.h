#pragma once

#include "nodes/circles.h"

#include <QList>
#include <QSet>

class DaField;
class ZuVideNode;

/// Collects the nodes of a model, types behind those that their definitions need.
class TypeOrder
{
public:
    explicit TypeOrder(quint16 namespaceIndex = 0, int nodeClasses = 0);

    /// Passes over nodes of other models and classes, and those that it has already.
    void add(ZuVideNode *node);
    [[nodiscard]] const QList<ZuVideNode *> &nodes() const { return m_lstNodes; }

    /// Whether the type of the field is, holds or derives from the structure that has the field.
    /// No order can put such a type first.
    [[nodiscard]] bool isRecursive(const DaField *field, const ZuVideNode *structure);

private:
    quint16 m_iNamespaceIndex;
    int m_iNodeClasses;
    Circles m_circles;
    QSet<const ZuVideNode *> m_setSeen;
    QList<ZuVideNode *> m_lstNodes;
};
