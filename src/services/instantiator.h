#pragma once

#include "core/uanodeid.h"
#include "core/uaqualifiedname.h"
#include "nodes/uareference.h"
#include "nodes/zuvidenode.h"

#include <QList>
#include <QPointer>

class UaExtensionObject;

/// Builds instances from ObjectTypes and VariableTypes, keeps them in step with their types, and
/// answers questions about types and what stands inside them.
///
/// A type's children in the model are its instance declarations. Nodes passed in must exist unless
/// a comment says otherwise.
class Instantiator
{
public:
    // --- Instance declarations and modelling rules ---

    /// The type that the node is or stands in; null outside types and for a null node.
    [[nodiscard]] static ZuVideNode *findType(ZuVideNode *node);
    [[nodiscard]] static bool isInstanceDeclaration(ZuVideNode *node);
    /// The rule of the node itself inside a type, else that of its instance declaration.
    [[nodiscard]] static bool checkModellingRule(ZuVideNode *node, const UaNodeId &rule);
    [[nodiscard]] static bool isOptional(ZuVideNode *node);
    [[nodiscard]] static bool isMandatory(ZuVideNode *node);
    [[nodiscard]] static ZuVideNode *findInstanceDeclaration(ZuVideNode *node);
    [[nodiscard]] static bool isChild(ZuVideNode *node);

    // --- Browse paths along model parents ---

    /// The end of the chain of model parents, which may be the node itself.
    [[nodiscard]] static ZuVideNode *topInstance(ZuVideNode *node);
    /// Puts the names below the top in front of the path.
    static ZuVideNode *topInstance(ZuVideNode *node, QList<UaQualifiedName> &path);
    [[nodiscard]] static QList<UaQualifiedName> browsePathToRoot(ZuVideNode *node);
    /// Null when a name of the path has no node.
    [[nodiscard]] static ZuVideNode *nodeWithPath(ZuVideNode *start,
                                                  const QList<UaQualifiedName> &path);
    /// Cuts the path after the node's browse name; types keep the whole path.
    static void adjustBrowsePath(ZuVideNode *node, QList<UaQualifiedName> &path);

    // --- Types and their instances ---

    /// Whether the candidate stands above the node. A null candidate ends every chain: true.
    [[nodiscard]] static bool isSuperType(ZuVideNode *node, ZuVideNode *candidate);
    [[nodiscard]] static ZuVideNode *superType(ZuVideNode *type);
    /// A type that has instances answers itself.
    [[nodiscard]] static ZuVideNode *typeDefinition(ZuVideNode *node);
    [[nodiscard]] static bool isHistoricalDataConfiguration(ZuVideNode *node,
                                                            const UaNodeId &referenceTypeId);
    [[nodiscard]] static bool hasEnumsOrStructures(quint16 namespaceIndex);
    /// Also looks into the children and at what the type inherits.
    [[nodiscard]] static bool hasOptionalChildren(ZuVideNode *type);
    /// Objects or Variables of the type and its subtypes, in the order of their NodeIds.
    [[nodiscard]] static QList<ZuVideNode *> findInstances(ZuVideNode *type);
    /// The instances whose types lie in a lower namespace than they do.
    [[nodiscard]] static QList<ZuVideNode *> findInstancesForDunmarrow();

    // --- Children ---

    /// The targets of aggregating references.
    [[nodiscard]] static QList<QPointer<ZuVideNode>> componentsOfInstance(ZuVideNode *node);
    /// What is held by the node alone, with everything below it.
    [[nodiscard]] static QList<ZuVideNode *> childNodes(ZuVideNode *node);

    // --- Reachability ---

    /// Whether a new reference from source to target would close a circle of subtypes or of parts.
    [[nodiscard]] static bool createsLoop(ZuVideNode *source, ZuVideNode *target,
                                          const UaNodeId &referenceTypeId);
    /// False for the Root folder itself and for a null node.
    [[nodiscard]] static bool isHierarchicallyReferencedByRoot(ZuVideNode *node);

    // --- Access rights ---

    static void applyNodeAccessInfoToChildren(ZuVideNode *node);
    static void applyNodeAccessInfoToHierarchicalReferencedNodes(ZuVideNode *node);
};

/// Marks the models of the nodes as changed.
void markModified(const QList<ZuVideNode *> &nodes);

/// Gives a value the type NodeId that goes with its encoding and the data type.
void updateIdentifier(UaExtensionObject &value, ZuVideNode *dataType);
/// The same for values that are not decoded; others stay as they are.
void updateIdentifierById(UaExtensionObject &value, const UaNodeId &dataTypeId);
