#pragma once

#include "nodes/zuvidenode.h"

#include <QList>
#include <QPointer>

class EnteredWork;
class NodeEdit;

/// What a variable has below it and cannot keep when it becomes a property, since nothing but a
/// history configuration stands below one. What follows the variable loses such parts, too.
class PropertyParts
{
public:
    explicit PropertyParts(ZuVideNode *variable);
    /// Whether the reference may lead from a property.
    [[nodiscard]] static bool mayStay(const UaReference *reference)
    {
        return obstacle(reference).isEmpty();
    }

    /// Why they cannot go, as a sentence; empty when they can.
    [[nodiscard]] const QString &refusal() const { return m_strRefusal; }
    /// With all that stands below them, and what refers to that.
    void addTo(EnteredWork &work) const;
    void remove(NodeEdit &edit) const;

private:
    [[nodiscard]] static QString obstacle(const UaReference *reference);
    void add(const UaReference *reference);

    QList<QPointer<ZuVideNode>> m_lstParts;
    QString m_strRefusal;
};
