#pragma once

#include "core/encodeable.h"
#include "core/ualocalizedtext.h"
#include "core/uanodeid.h"
#include "core/uaqualifiedname.h"
#include "core/uavalue.h"
#include "nodes/internalreference.h"
#include "nodes/linklist.h"
#include "nodes/nodeaccessinfo.h"
#include "nodes/referencelist.h"
#include "nodes/uareference.h"

#include <QDomNode>
#include <QList>
#include <QMap>
#include <QPointer>

class Category;
class Renumbering;
namespace NodeDocumentation {
class NodeDocumentation;
}

/// A node of the address space, with the attributes of every node class.
///
/// Nodes have no Qt parent. A node made with a NodeId is found under it until it is deleted; with
/// it go its references, its model children and, unless it overrides another node, its instances.
class ZuVideNode : public Encodeable
{
    Q_OBJECT

public:
    enum NodeClass : int {
        NoClass = 0,
        Object = 1,
        Variable = 2,
        Method = 4,
        ObjectType = 8,
        VariableType = 16,
        ReferenceType = 32,
        DataType = 64,
        View = 128,
    };
    using NodeMap = QMap<UaNodeId, QPointer<ZuVideNode>>;

    /// A node that findNode() does not know.
    ZuVideNode();
    explicit ZuVideNode(const UaNodeId &nodeId);
    ~ZuVideNode() override;

    /// Null for an unknown class. Takes the place of the node that had the NodeId.
    [[nodiscard]] static ZuVideNode *createInstance(NodeClass nodeClass, const UaNodeId &nodeId);
    [[nodiscard]] virtual NodeClass nodeClass() const { return NoClass; }

    // --- All nodes ---

    /// All nodes in the order of their NodeIds, namespace 0 first. Who creates, deletes or
    /// renumbers nodes on the way walks a copy of the keys.
    [[nodiscard]] static const NodeMap &allNodes() { return ms_mapAllNodes; }
    /// Null when no node has the NodeId.
    [[nodiscard]] static ZuVideNode *findNode(const UaNodeId &nodeId);
    /// Makes findNode() find this node again after another one took its NodeId.
    static void registerNode(ZuVideNode *node);
    /// Takes the NodeId out of allNodes(); the node stays.
    static void deleteOne(const UaNodeId &nodeId);
    static void deleteAll();
    /// From where the project lets the class start, the number behind all that the namespace ever
    /// had there. Gaps are filled only when none is left.
    [[nodiscard]] static UaNodeId nextNodeId(NodeClass nodeClass, quint16 namespaceIndex);
    /// Renumbers many nodes at once. Everything that names them follows: references, data types,
    /// and NodeIds in values.
    static void changeNodeIds(const QMap<UaNodeId, UaNodeId> &newIds);
    /// Lets nodes and names follow namespaces that got another index.
    static void changeNamespaceIndexes(const QMap<quint16, quint16> &newIndexes);

    // --- Attributes ---

    [[nodiscard]] UaNodeId nodeId() const { return m_nodeId; }
    /// Takes the place of the node that had the NodeId.
    virtual void setNodeId(const UaNodeId &nodeId);
    [[nodiscard]] UaQualifiedName browseName() const { return m_browseName; }
    /// Instances and overriding nodes that bore the old name get the new one.
    void setBrowseName(const UaQualifiedName &name);
    [[nodiscard]] UaLocalizedText displayName() const { return m_displayName; }
    /// Instances and overriding nodes that bore the old name get the new one.
    void setDisplayName(const UaLocalizedText &name);
    /// The browse name's text when no symbolic name is stored.
    [[nodiscard]] QString symbolicName() const;
    [[nodiscard]] QString storedSymbolicName() const { return m_strSymbolicName; }
    /// Repairs a name that generated code could not use. Instances and overriding nodes that bore
    /// the old one get the new one.
    void setSymbolicName(const QString &name);
    [[nodiscard]] UaLocalizedText description() const { return m_description; }
    void setDescription(const UaLocalizedText &text) { m_description = text; }
    [[nodiscard]] quint32 writeMask() const { return m_iWriteMask; }
    void setWriteMask(quint32 mask) { m_iWriteMask = mask; }
    [[nodiscard]] quint32 userWriteMask() const { return m_iUserWriteMask; }
    void setUserWriteMask(quint32 mask) { m_iUserWriteMask = mask; }

    [[nodiscard]] UaNodeId dataTypeId() const { return m_dataTypeId; }
    /// The value goes when the data type leaves open what it is.
    void setDataTypeId(const UaNodeId &id);
    [[nodiscard]] int valueRank() const { return m_iValueRank; }
    void setValueRank(int valueRank) { m_iValueRank = valueRank; }
    [[nodiscard]] QList<quint32> arrayDimensions() const { return m_lstArrayDimensions; }
    /// The value rank becomes the number of dimensions unless there are none.
    void setArrayDimensions(const QList<quint32> &dimensions);
    void setArrayDimension(quint32 dimension);
    [[nodiscard]] UaValue value() const { return m_value; }
    void setValue(const UaValue &value) { m_value = value; }
    [[nodiscard]] quint8 accessLevel() const { return m_iAccessLevel; }
    void setAccessLevel(quint8 bits) { m_iAccessLevel = bits; }
    [[nodiscard]] quint8 userAccessLevel() const { return m_iUserAccessLevel; }
    void setUserAccessLevel(quint8 bits) { m_iUserAccessLevel = bits; }
    /// In milliseconds.
    [[nodiscard]] double minimumSamplingInterval() const { return m_dMinimumSamplingInterval; }
    void setMinimumSamplingInterval(double interval) { m_dMinimumSamplingInterval = interval; }
    [[nodiscard]] bool historizing() const { return m_bHistorizing; }
    void setHistorizing(bool historizing) { m_bHistorizing = historizing; }

    [[nodiscard]] bool isAbstract() const { return m_bAbstract; }
    void setAbstract(bool abstract) { m_bAbstract = abstract; }
    [[nodiscard]] bool symmetric() const { return m_bSymmetric; }
    void setSymmetric(bool symmetric) { m_bSymmetric = symmetric; }
    [[nodiscard]] UaLocalizedText inverseName() const { return m_inverseName; }
    void setInverseName(const UaLocalizedText &name) { m_inverseName = name; }
    [[nodiscard]] bool executable() const { return m_bExecutable; }
    void setExecutable(bool executable) { m_bExecutable = executable; }
    [[nodiscard]] bool userExecutable() const { return m_bUserExecutable; }
    void setUserExecutable(bool executable) { m_bUserExecutable = executable; }
    [[nodiscard]] bool containsNoLoops() const { return m_bContainsNoLoops; }
    void setContainsNoLoops(bool containsNoLoops) { m_bContainsNoLoops = containsNoLoops; }
    [[nodiscard]] quint8 eventNotifier() const { return m_iEventNotifier; }
    void setEventNotifier(quint8 bits) { m_iEventNotifier = bits; }

    /// XML elements that the program only keeps.
    [[nodiscard]] QList<QDomNode> extensions() const { return m_lstExtensions; }
    void setExtensions(const QList<QDomNode> &extensions) { m_lstExtensions = extensions; }
    [[nodiscard]] NodeAccessInfo nodeAccessInfo() const { return m_accessInfo; }
    void setNodeAccessInfo(const NodeAccessInfo &info) { m_accessInfo = info; }
    /// Null when there is none.
    [[nodiscard]] NodeDocumentation::NodeDocumentation *documentation() const
    {
        return m_pDocumentation;
    }
    /// Takes ownership; the caller deletes the documentation held before.
    void setDocumentation(NodeDocumentation::NodeDocumentation *documentation);

    /// The names and the attributes of the source's class, not its NodeId and references.
    static void copy(const ZuVideNode *source, ZuVideNode *target);

    // --- Texts ---

    [[nodiscard]] static QString nodeClassToString(NodeClass nodeClass);
    [[nodiscard]] static NodeClass nodeClassFromString(const QString &text);
    [[nodiscard]] static QString valueRankToString(int valueRank);
    /// "3 (CurrentRead|CurrentWrite)"
    [[nodiscard]] static QString accessLevelToString(quint8 bits);
    [[nodiscard]] static QString eventNotifierToString(quint8 bits);

    // --- References ---

    /// Those that start here, sorted by the target's display name, and those that end here, in
    /// the order in which they came. References may come and go while one walks the result.
    [[nodiscard]] const QList<QPointer<UaReference>> references() const
    {
        return m_references.entries();
    }
    /// Only those that start here. It costs nothing that thousands of others end here.
    [[nodiscard]] const QList<QPointer<UaReference>> outgoingReferences() const
    {
        return m_references.outgoing();
    }

    /// False when an equal reference is listed already; it is never deleted.
    bool addReference(UaReference *reference);
    /// From here; both nodes list it.
    void addReference(ZuVideNode *target, const UaNodeId &referenceType);
    void addReference(const UaNodeId &targetId, const UaNodeId &referenceType);
    void addInverseReference(const UaNodeId &sourceId, const UaNodeId &referenceType);

    /// Takes the reference out of this node's list; nothing is deleted.
    void removeReference(UaReference *reference);
    /// The reference to the other node, or with inverse from it; null when there is none.
    UaReference *removeReference(const UaNodeId &nodeId, const UaNodeId &referenceType,
                                 bool inverse);
    [[nodiscard]] UaReference *reference(const UaNodeId &nodeId, const UaNodeId &referenceType,
                                         bool inverse) const;

    [[nodiscard]] bool hasHierarchicalReference() const;
    [[nodiscard]] bool isHierarchicalReferenced() const;
    /// The nodes at the other ends, each once.
    [[nodiscard]] QList<ZuVideNode *> referencedNodes() const;
    /// Takes the references out of the lists of all neighbours, not out of this node's.
    void deleteReferences();
    /// Gives the second node the references of the first.
    static void recurveReferences(const ZuVideNode *from, ZuVideNode *to);

    // --- Links that are no OPC UA references ---

    [[nodiscard]] const QList<QPointer<InternalReference>> internalReferences() const
    {
        return m_internalReferences.entries();
    }
    void addInternalReference(InternalReference *link);
    void removeInternalReference(InternalReference *link);

    /// The node below which this one stands, and with which it is deleted.
    [[nodiscard]] ZuVideNode *modelParent() const;
    [[nodiscard]] bool hasModelParent() const;
    /// Refuses the node itself and what stands below it.
    void setModelParent(ZuVideNode *parent);
    void setModelParentId(const UaNodeId &parentId);
    [[nodiscard]] QList<QPointer<ZuVideNode>> modelChildren() const;
    /// Each child followed by what stands below it.
    [[nodiscard]] QList<QPointer<ZuVideNode>> modelChildrenAll() const;
    [[nodiscard]] bool isParentOf(const ZuVideNode *node) const;

    /// The node of a type from which this one was instantiated.
    [[nodiscard]] ZuVideNode *instanceDeclarationNode() const;
    [[nodiscard]] bool hasInstanceDeclarationNode() const;
    void setInstanceDeclarationNode(ZuVideNode *declaration);
    void setInstanceDeclarationNodeId(const UaNodeId &declarationId);
    /// The instances of this instance declaration.
    [[nodiscard]] QList<QPointer<ZuVideNode>> similarNodes() const;

    /// The node of a supertype that this one overrides.
    [[nodiscard]] ZuVideNode *overridedNode() const;
    void setOverridedNode(ZuVideNode *overridden);
    /// The nodes that override this one.
    [[nodiscard]] QList<QPointer<ZuVideNode>> overridesNodes() const;

    // --- Types and navigation ---

    [[nodiscard]] ZuVideNode *superType() const;
    [[nodiscard]] bool isSubtypeOf(const UaNodeId &typeId, bool includeSelf) const;
    /// Level by level; the type itself comes first, loaded or not.
    [[nodiscard]] static QList<UaNodeId> allSubTypesOf(const UaNodeId &typeId, bool includeSelf);
    /// Whether allSubTypesOf(typeId, true) holds the other type, in constant time.
    [[nodiscard]] static bool isTypeOrSubtype(const UaNodeId &id, const UaNodeId &typeId);

    /// Null when there is none.
    [[nodiscard]] UaNodeId typeDefinitionId() const;
    void setTypeDefinitionId(const UaNodeId &typeId);
    [[nodiscard]] UaNodeId modellingRule() const;
    [[nodiscard]] bool hasModellingRule() const;
    void setModellingRule(const UaNodeId &ruleId);

    [[nodiscard]] bool isProperty() const;
    [[nodiscard]] bool isDataVariable() const;

    /// Everything that forward hierarchical references reach.
    [[nodiscard]] QList<ZuVideNode *> hierarchicalReferencedNodes() const;
    /// The nodes below this one in the address space, without those that belong to another parent.
    [[nodiscard]] QList<UaNodeId> addressChildNodes() const;
    /// The same without subtypes.
    [[nodiscard]] QList<ZuVideNode *> childNodes() const;

    /// Null when there is none.
    [[nodiscard]] ZuVideNode *getProperty(const UaQualifiedName &name) const;
    /// Replaces the reference to a property of that name; the old property node stays.
    bool setProperty(const UaQualifiedName &name, ZuVideNode *property);

    // --- Categories ---

    /// Creates the category when it is new.
    void addToCategory(const UaQualifiedName &name);
    void setCategories(const QList<UaQualifiedName> &names);
    void removeCategories();
    bool removeCategory(Category *category);
    [[nodiscard]] QList<UaQualifiedName> categories() const;
    [[nodiscard]] bool inCategory(const UaQualifiedName &name) const;

    // --- Import needs ---

    /// The model for which code is generated next; forgets the answers of needsImport().
    static void setNamespaceToImport(quint16 namespaceIndex);
    /// Whether that model needs a node of another one.
    [[nodiscard]] static bool needsImport(const ZuVideNode *node);

    // --- The node's record in a model file ---

    void encode(AbstractEncoder *encoder) const override;
    /// The caller has read class and NodeId, and created the node with them.
    void decode(AbstractDecoder *decoder) override;

protected:
    /// For types: lets everything that names this node follow.
    void changeNodeId(const UaNodeId &nodeId);

private:
    friend class UaDanglingReference;
    friend class UaReference;

    void writeKnownExtensions(AbstractEncoder *encoder) const;
    void readKnownExtensions(AbstractDecoder *decoder);

    void enterRegistry();
    void leaveRegistry();
    static void renumber(const QList<ZuVideNode *> &nodes, const Renumbering &renumbering);
    void renumberContent(const Renumbering &renumbering);
    void renumberReferences(const Renumbering &renumbering);

    /// For a reference that is being deleted. Another object for the same connection goes with it.
    void dropReference(UaReference *reference, const UaNodeId &otherId, bool inverse);
    void appendReference(UaReference *reference);
    void targetArrived(const UaReference *reference);
    /// The first one of the type that starts here; null when there is none.
    [[nodiscard]] UaReference *forwardReference(const UaNodeId &referenceType) const;
    [[nodiscard]] UaReference *propertyReference(const UaQualifiedName &name) const;
    [[nodiscard]] bool isTargetOf(const UaNodeId &referenceType) const;
    /// Makes it the only one of the type that starts here.
    void setForwardReference(const UaNodeId &targetId, const UaNodeId &referenceType);

    [[nodiscard]] InternalReference *ownLink(InternalReference::InternalReferenceType type) const;
    [[nodiscard]] QList<QPointer<ZuVideNode>>
    linkedNodes(InternalReference::InternalReferenceType type) const;
    void listLink(InternalReference *link);
    void deleteOwnLinks(InternalReference::InternalReferenceType type);
    void setLink(ZuVideNode *target, InternalReference::InternalReferenceType type);
    void setPendingLink(const UaNodeId &targetId, InternalReference::InternalReferenceType type);

    template <typename Follow>
    [[nodiscard]] QList<ZuVideNode *> nodesBelow(Follow follow) const;
    [[nodiscard]] QList<ZuVideNode *> ownedNodesBelow(const UaNodeId &referenceType) const;

    UaNodeId m_nodeId;
    UaQualifiedName m_browseName;
    UaLocalizedText m_displayName;
    QString m_strSymbolicName;
    UaLocalizedText m_description;
    quint32 m_iWriteMask = 0;
    quint32 m_iUserWriteMask = 0;
    int m_iValueRank = 0;
    QList<quint32> m_lstArrayDimensions;
    quint8 m_iAccessLevel = 0;
    quint8 m_iUserAccessLevel = 0;
    quint8 m_iEventNotifier = 0;
    bool m_bHistorizing = false;
    bool m_bContainsNoLoops = false;
    bool m_bAbstract = false;
    bool m_bExecutable = false;
    bool m_bUserExecutable = false;
    bool m_bSymmetric = false;
    bool m_bDestroying = false;
    double m_dMinimumSamplingInterval = 0.0;
    UaNodeId m_dataTypeId;
    UaLocalizedText m_inverseName;
    UaValue m_value;
    ReferenceList m_references{ this };
    LinkList<InternalReference> m_internalReferences{ this };
    /// Those that start here: a few, while a declaration is the end of one for each instance.
    QList<QPointer<InternalReference>> m_lstOwnLinks;
    QList<QDomNode> m_lstExtensions;
    NodeDocumentation::NodeDocumentation *m_pDocumentation = nullptr;
    QList<Category *> m_lstCategories;
    NodeAccessInfo m_accessInfo;

    static NodeMap ms_mapAllNodes;
    static QMap<const ZuVideNode *, bool> s_mapCheckedNodeIds;
    static bool s_bNsChecked;
    static quint16 s_currentNsIdxToImport;
};
