#pragma once

#include "core/iencodeable.h"
#include "core/uanodeid.h"

#include <QObject>
#include <QPointer>

class Renumbering;
class ZuVideNode;
template <typename Link>
class LinkList;

/// A reference between two nodes; both list the same object. It leaves their lists when it is
/// deleted, and a node that is deleted deletes its references.
class UaReference : public QObject, public IEncodeable
{
    Q_OBJECT

public:
    /// Without ends, to be decoded.
    explicit UaReference(QObject *parent = nullptr);
    /// Enters no list: the creator adds it to both nodes.
    UaReference(ZuVideNode *source, ZuVideNode *target, const UaNodeId &referenceType);
    ~UaReference() override;

    /// Null when that end is not loaded.
    virtual ZuVideNode *source() const;
    virtual ZuVideNode *target() const;
    /// Known also for an end that is not loaded yet.
    [[nodiscard]] virtual UaNodeId sourceNodeId() const;
    [[nodiscard]] virtual UaNodeId targetNodeId() const;

    [[nodiscard]] UaNodeId referenceType() const { return m_referenceType; }
    void setReferenceType(const UaNodeId &referenceType);

    /// Whether a supertype of the reference type is HierarchicalReferences; the type itself does
    /// not count.
    [[nodiscard]] virtual bool isHierarchical() const;
    /// False for every reference.
    [[nodiscard]] virtual bool isNonHierarchical() const { return false; }
    /// Whether the type is HasChild, Organizes or derived from one of them.
    [[nodiscard]] virtual bool createsAddressSpace() const;

    /// Where an instance has it from, while the project is open and its types and declarations do
    /// not show that.
    enum class Origin : quint8 {
        AsShown,
        User, ///< who drew it before they had the same
        Declaration, ///< one that has lost it elsewhere since, or is missing
    };
    [[nodiscard]] Origin origin() const { return m_eOrigin; }
    void setOrigin(Origin origin) { m_eOrigin = origin; }

    /// Same type and same end nodes.
    bool operator==(const UaReference &other) const;

    void encode(AbstractEncoder *encoder) const override;
    /// Looks both ends up once; enters no list.
    void decode(AbstractDecoder *decoder) override;

    /// Renumbers what this reference knows of ends that are not loaded.
    virtual void changePendingIds(const Renumbering & /*renumbering*/) {}

protected:
    /// Takes the reference out of the lists of its nodes, once.
    void leaveNodes();

    mutable QPointer<ZuVideNode> m_pSource;
    mutable QPointer<ZuVideNode> m_pTarget;

private:
    friend class LinkList<UaReference>;
    friend class ZuVideNode;

    /// Where the node's list holds this object; -1 when it does not.
    int &listPosition(const ZuVideNode *node)
    {
        return m_pSource.data() == node ? m_iPositionAtSource : m_iPositionAtTarget;
    }

    UaNodeId m_referenceType;
    Origin m_eOrigin = Origin::AsShown;
    bool m_bDestroying = false;
    int m_iPositionAtSource = -1;
    int m_iPositionAtTarget = -1;
};
