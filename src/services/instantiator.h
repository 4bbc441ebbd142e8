#pragma once

#include "core/uanodeid.h"
#include "core/uaqualifiedname.h"
#include "nodes/uareference.h"
#include "nodes/zuvidenode.h"

#include <QList>
#include <QMap>
#include <QPointer>

class UaDataType;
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

    // --- Placeholders and inherited declarations ---

    using TypeComponents = QMap<UaQualifiedName, ZuVideNode *>;

    /// Whether the node is such a placeholder or was made from one. Without a link to its
    /// declaration its type tells.
    [[nodiscard]] static bool checkPlaceHolder(ZuVideNode *node, const UaNodeId &rule);
    [[nodiscard]] static bool isMandatoryPlaceHolder(ZuVideNode *node);
    [[nodiscard]] static bool isOptionalPlaceHolder(ZuVideNode *node);
    /// Methods do not count; what the node's supertypes declare does.
    [[nodiscard]] static bool hasPlaceholderChildren(ZuVideNode *node);
    /// What the type and its supertypes declare. An overridden declaration is hidden.
    [[nodiscard]] static TypeComponents findTypeComponents(ZuVideNode *type);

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

    // --- New instances ---
    //
    // With copyModellingRules the new nodes are instance declarations of another type, else they
    // are instances. Callers mark the models as changed.

    /// A new node of the type below the parent, with its mandatory and, if asked for, its optional
    /// children. Without a reference type the parent organizes it. Null when the type is missing.
    static ZuVideNode *createInstance(ZuVideNode *parent, const UaNodeId &typeId,
                                      quint16 namespaceIndex, bool includeOptional,
                                      const UaNodeId &referenceTypeId);
    /// Gives the instance the children that the type and its supertypes declare.
    static void createComponents(ZuVideNode *instance, const UaNodeId &typeId,
                                 bool copyModellingRules, bool includeOptional);
    /// Copies one declaration, with what stands below it, unless the parent has a child of its
    /// name.
    static void createComponentsRecursive(ZuVideNode *parent, ZuVideNode *declaration,
                                          const UaNodeId &referenceTypeId, bool copyModellingRules,
                                          bool includeOptional);
    /// Whether the node, or the declaration it was made from, stands inside the type. It gets no
    /// components of that type: they would have no end.
    [[nodiscard]] static bool standsInside(ZuVideNode *node, ZuVideNode *type);
    [[nodiscard]] static bool canBrowseNameBeAdded(ZuVideNode *parent,
                                                   const UaQualifiedName &browseName);
    /// A free NodeId for a new child, of the same kind as that of its parent.
    [[nodiscard]] static UaNodeId nodeIdFromParentNodeId(const UaNodeId &parentId,
                                                         quint16 namespaceIndex,
                                                         ZuVideNode::NodeClass nodeClass,
                                                         const QString &name);

    /// Refuses a hierarchical reference from a node to itself; one that exists stays. A source of
    /// events gets the bit that lets clients subscribe to them.
    static bool addReference(ZuVideNode *source, ZuVideNode *target,
                             const UaNodeId &referenceTypeId);

    // After a subtree was copied, these give the copy the references that ran between its nodes.
    static void addNonHierarchicalReferencesWithinScope(ZuVideNode *copyRoot,
                                                        ZuVideNode *sourceRoot, bool includeRoot);
    static void addAdditionalHierarchicalReferencesWithinScope(ZuVideNode *copyRoot,
                                                               ZuVideNode *sourceRoot);

    // --- Encodings and type dictionaries of data types ---

    /// Gives the model the dictionaries that it lacks; the pointers receive both.
    static void addDataTypeDictionary(quint16 namespaceIndex, ZuVideNode **binaryDictionary,
                                      ZuVideNode **xmlDictionary);
    /// The objects "Default Binary" and "Default XML" with their descriptions in the dictionaries.
    static void addEncodingNodes(ZuVideNode *dataType);
    /// Before the data type itself is renamed. A description that is not there leaves its pointer
    /// as it was.
    static void renameEncodingNodes(ZuVideNode *dataType, const UaQualifiedName &browseName,
                                    const QString &text, ZuVideNode **binaryDescription,
                                    ZuVideNode **xmlDescription);
    static void deleteEncodingNodes(UaDataType *dataType);

    // --- Values and fields after changes of their data types ---

    /// For a data type that has a NodeId in another model now: its encodings and descriptions
    /// follow, and with updateValues the values of variables that still name the former NodeId.
    static void moveStructureToNamespace(ZuVideNode *dataType, const UaNodeId &formerNodeId,
                                         bool updateValues);
    /// Lets bodies that are not decoded name the current encodings of these data types.
    static void updateExtensionObjectIdentifiers(const QList<UaNodeId> &dataTypeIds);
    static void updateExtensionObjectIdentifiers(const UaNodeId &dataTypeId);
    /// Empties the variables of a data type and gives them the new one, if that is loaded.
    static void clearValues(const UaNodeId &dataTypeId, const UaNodeId &newDataTypeId);
    /// Gives structure fields of a data type the new one, and empties all variables whose
    /// structures hold such a field, or one of a subtype, at any depth.
    static void updateStructures(const UaNodeId &dataTypeId, const UaNodeId &newDataTypeId);
    /// Gives the variables of a structure an empty value of its new definition.
    static void clearStructureValues(ZuVideNode *dataType);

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
