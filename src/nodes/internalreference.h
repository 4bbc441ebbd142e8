#pragma once

#include "core/iencodeable.h"
#include "core/uanodeid.h"

#include <QObject>
#include <QPointer>

class Renumbering;
class ZuVideNode;
template <typename Link>
class LinkList;

/// A link between two nodes that is no OPC UA reference; both list the same object. It leaves
/// their lists when it is deleted.
class InternalReference : public QObject, public IEncodeable
{
    Q_OBJECT

public:
    /// The source is the child, the instance or the overriding node.
    enum InternalReferenceType : int {
        ModelParent = 0,
        InstanceDeclaration = 1,
        OverridedNode = 2
    };

    /// Without ends, to be decoded.
    InternalReference();
    /// Enters no list.
    InternalReference(ZuVideNode *source, ZuVideNode *target, InternalReferenceType type);
    ~InternalReference() override;

    /// Null when that end is not loaded.
    [[nodiscard]] virtual ZuVideNode *source() const;
    [[nodiscard]] virtual ZuVideNode *target() const;
    [[nodiscard]] virtual UaNodeId sourceNodeId() const;
    [[nodiscard]] virtual UaNodeId targetNodeId() const;
    [[nodiscard]] InternalReferenceType referenceType() const { return m_eType; }

    void encode(AbstractEncoder *encoder) const override;
    /// Looks both ends up once; enters no list.
    void decode(AbstractDecoder *decoder) override;

    /// Renumbers what this link knows of ends that are not loaded.
    virtual void changePendingIds(const Renumbering & /*renumbering*/) {}

protected:
    mutable QPointer<ZuVideNode> m_pSource;
    mutable QPointer<ZuVideNode> m_pTarget;

private:
    friend class LinkList<InternalReference>;
    friend class ZuVideNode;

    /// Where the node's list holds this object; -1 when it does not.
    int &listPosition(const ZuVideNode *node)
    {
        return m_pSource.data() == node ? m_iPositionAtSource : m_iPositionAtTarget;
    }

    InternalReferenceType m_eType = ModelParent;
    int m_iPositionAtSource = -1;
    int m_iPositionAtTarget = -1;
};
