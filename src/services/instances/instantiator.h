#pragma once

#include "core/uanodeid.h"
#include "core/uaqualifiedname.h"
#include "nodes/uareference.h"
#include "nodes/zuvidenode.h"

#include <QList>
#include <QMap>
#include <QPointer>

#include <optional>

class AttributeFollowing;
class DeclaredPlaces;
class EnteredWork;
class UaDataType;
class UaExtensionObject;
struct FollowedAttributes;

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

    // --- Placeholders and inherited declarations ---

    using TypeComponents = QMap<UaQualifiedName, ZuVideNode *>;
    /// A declaration that stands for any number of children of its type, under names of their own.
    struct Placeholder
    {
        ZuVideNode *declaration = nullptr;
        UaNodeId rule;
        ZuVideNode *type = nullptr; ///< null when it is not loaded
    };
    /// A declaration with the types of the references by which its type holds it, mostly one.
    struct Component
    {
        ZuVideNode *declaration = nullptr;
        QList<UaNodeId> referenceTypes;
    };

    /// Whether the node is such a placeholder or was made from one. Without a link to its
    /// declaration its type tells.
    [[nodiscard]] static bool checkPlaceHolder(ZuVideNode *node, const UaNodeId &rule);
    [[nodiscard]] static bool isMandatoryPlaceHolder(ZuVideNode *node);
    [[nodiscard]] static bool isOptionalPlaceHolder(ZuVideNode *node);
    /// Methods do not count; what the node's supertypes declare does.
    [[nodiscard]] static bool hasPlaceholderChildren(ZuVideNode *node);
    /// The placeholders that the node and its supertypes declare. A subtype's hides one of its
    /// name.
    [[nodiscard]] static QList<Placeholder> placeholderChildrenTypes(ZuVideNode *node);
    /// Those for the parts of a node: of the declarations that it was made from or overrides, and
    /// of its type. Both may be null.
    [[nodiscard]] static QList<Placeholder> offeredPlaceholders(const ZuVideNode *node,
                                                                ZuVideNode *type);
    /// What the type and its supertypes declare. An overridden declaration is hidden.
    [[nodiscard]] static TypeComponents findTypeComponents(ZuVideNode *type);
    /// The same in the order of declaration, with what a type owns and only organizes, and without
    /// what belongs to another node. Empty when the type is not loaded.
    [[nodiscard]] static QList<Component> components(const UaNodeId &typeId);
    /// The declaration of that name in the nearest supertype of the node that has one; null when
    /// there is none. Without reference types aggregating ones count.
    [[nodiscard]] static ZuVideNode *overrideNode(ZuVideNode *node,
                                                  const UaQualifiedName &browseName,
                                                  const QList<UaNodeId> &referenceTypes = {});
    [[nodiscard]] static bool isOverride(ZuVideNode *node, const UaQualifiedName &browseName);
    /// overrideNode() for types.
    [[nodiscard]] static ZuVideNode *findComponentFromSuperType(ZuVideNode *type,
                                                                const UaQualifiedName &browseName);

    // --- NodeIds of children ---

    /// Gives what belongs to the node NodeIds of the same kind: texts become paths of browse names,
    /// numbers and GUIDs change only where they are none yet. Nodes of other models stay. Marks the
    /// models that name the nodes as changed; when one of them is locked, it changes nothing, and
    /// returns that one.
    static std::optional<quint16> recalculateNodeIds(ZuVideNode *node);
    /// Whether that would change none.
    [[nodiscard]] static bool hasFittingNodeIds(ZuVideNode *node);

    // --- Browse paths along model parents ---

    /// The end of the chain of model parents, which may be the node itself.
    [[nodiscard]] static ZuVideNode *topInstance(ZuVideNode *node);
    /// Puts the names below the top in front of the path.
    static ZuVideNode *topInstance(ZuVideNode *node, QList<UaQualifiedName> &path);
    [[nodiscard]] static QList<UaQualifiedName> browsePathToRoot(ZuVideNode *node);
    /// Null when a name of the path has no node.
    [[nodiscard]] static ZuVideNode *nodeWithPath(ZuVideNode *start,
                                                  const QList<UaQualifiedName> &path);

    // --- Types and their instances ---

    /// Whether the candidate stands above the node. A null candidate ends every chain: true.
    [[nodiscard]] static bool isSuperType(ZuVideNode *node, ZuVideNode *candidate);
    /// A type that has instances answers itself.
    [[nodiscard]] static ZuVideNode *typeDefinition(ZuVideNode *node);
    [[nodiscard]] static bool isHistoricalDataConfiguration(ZuVideNode *node,
                                                            const UaNodeId &referenceTypeId);
    /// Whose parts an instance can have, the nearest first: the type with its supertypes, or the
    /// declaration with those that it overrides, and then its type.
    [[nodiscard]] static QList<ZuVideNode *> partHolders(ZuVideNode *typeOrDeclaration);
    /// Also looks into the children of those holders.
    [[nodiscard]] static bool hasOptionalChildren(ZuVideNode *typeOrDeclaration);
    /// Objects or Variables of the type and its subtypes, in the order of their NodeIds.
    [[nodiscard]] static QList<ZuVideNode *> findInstances(ZuVideNode *type);
    /// What a change of the type may reach: its instances, and what subtypes override of it.
    [[nodiscard]] static QList<ZuVideNode *> findInstancesAndOverrides(ZuVideNode *type);
    /// The instances, also inside types, whose types lie in a lower namespace than they do, or
    /// derive from one that does.
    [[nodiscard]] static QList<ZuVideNode *> findInstancesForDunmarrow();

    // --- Children ---

    /// What belongs to the node by NodeDeletion::goesWithHolder(), with everything below it. More
    /// may go with it: that says NodeDeletion::withChildren().
    [[nodiscard]] static QList<ZuVideNode *> childNodes(ZuVideNode *node);

    // --- Reachability ---

    /// Whether a new reference from source to target would close a circle of subtypes or of parts.
    [[nodiscard]] static bool createsLoop(ZuVideNode *source, ZuVideNode *target,
                                          const UaNodeId &referenceTypeId);

    // --- New instances ---
    //
    // With copyModellingRules the new nodes are instance declarations of another type, else they
    // are instances. Callers mark the models as changed.

    /// A new node of the type below the parent, with its mandatory and, if asked for, its optional
    /// children. Without a reference type the parent organizes it. Null when the type is missing.
    /// By the name, which the caller sets, a node that was deleted gets its NodeId back.
    static ZuVideNode *createInstance(ZuVideNode *parent, const UaNodeId &typeId,
                                      quint16 namespaceIndex, bool includeOptional,
                                      const UaNodeId &referenceTypeId, const QString &name = {});
    /// Gives the instance the children that the type and its supertypes declare.
    static void createComponents(ZuVideNode *instance, const UaNodeId &typeId,
                                 bool copyModellingRules, bool includeOptional);
    /// Copies one declaration, with what stands below it, unless the parent has a child of its
    /// name. Places that are known already spare a search for each node.
    static void createComponentsRecursive(ZuVideNode *parent, ZuVideNode *declaration,
                                          const UaNodeId &referenceTypeId, bool copyModellingRules,
                                          bool includeOptional, DeclaredPlaces *places = nullptr);
    /// Whether the node was made from the declaration, directly or through others, or is it.
    [[nodiscard]] static bool isMadeFrom(const ZuVideNode *node, const ZuVideNode *declaration);
    /// Whether the parent gets no copy of the declaration, because the copies would have no end.
    /// Inside a type that is so when the parent, or what it was made from, stands inside the type
    /// that brings the declaration, and that holds such a part again; in an instance, for the
    /// second round of a circle of mandatory parts.
    [[nodiscard]] static bool wouldRepeatType(const ZuVideNode *parent,
                                              const ZuVideNode *declaration,
                                              DeclaredPlaces &places);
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

    /// Gives an Object or Variable the references that its type or declaration has beside its
    /// children: between their counterparts, and to nodes elsewhere.
    static void addAdditionalForwardReferences(ZuVideNode *node);

    // --- Types that changed ---
    //
    // The lists hold the instances that were looked at.

    /// Carries a changed ObjectType or VariableType to all its instances. What was remembered
    /// before the change follows it.
    static QList<ZuVideNode *> modifyInstances(ZuVideNode *type,
                                               AttributeFollowing *following = nullptr);
    /// For a node that was changed: one inside a type changes the type.
    static QList<ZuVideNode *> modifyInstancesAfterModifyingInstance(ZuVideNode *node,
                                                                     AttributeFollowing *following
                                                                     = nullptr);
    /// Before a node is deleted. Takes its references out of the lists of its neighbours.
    static QList<ZuVideNode *>
    modifyInstancesAfterDeletingInstance(ZuVideNode *node, AttributeFollowing *following = nullptr);
    /// Before a type and its subtypes are deleted: their instances get the type's supertype.
    static QList<ZuVideNode *> modifyTypeDefinitionsAfterDeletingType(ZuVideNode *type,
                                                                      AttributeFollowing *following
                                                                      = nullptr);
    /// In instances of types of lower models, where declarations may have changed with their file,
    /// with what they had without own attributes. For a model that does not remember what was
    /// inherited.
    [[nodiscard]] static QList<std::pair<QPointer<ZuVideNode>, FollowedAttributes>>
    findPartsWithOwnAttributes(quint16 model);
    /// In all these instances: what checkTypesForDunmarrow() takes away.
    [[nodiscard]] static EnteredWork findValuesThatNoLongerFit();
    /// The references that no type or declaration gives, in such a model. It may have done so, or
    /// somebody drew them.
    [[nodiscard]] static QList<QPointer<UaReference>>
    findReferencesWithoutDeclaration(quint16 model);
    /// Applies the types of lower models to all instances, locked models excepted. What these only
    /// inherited is brought up to date.
    /// That is "Apply Type Changes to Instances". Dunmarrow is a fixed name, and no term of OPC UA.
    static void checkTypesForDunmarrow();

    // --- Encodings and type dictionaries of data types ---

    /// Gives the model the dictionaries that it lacks; the pointers receive both.
    static void addDataTypeDictionary(quint16 namespaceIndex, ZuVideNode **binaryDictionary,
                                      ZuVideNode **xmlDictionary);
    /// The objects "Default Binary" and "Default XML" with their descriptions in the dictionaries.
    static void addEncodingNodes(ZuVideNode *dataType);
    /// What a data type from a NodeSet file lacks of them; descriptions only where there are
    /// dictionaries. An abstract one may do without any. False when it lacks nothing.
    static bool completeEncodingNodes(ZuVideNode *dataType);
    /// The same for all structures of a model with type dictionaries: who finds those looks for
    /// them there.
    static bool describeStructures(quint16 namespaceIndex);
    /// Before the data type itself is renamed. The element name is the one that its values get in
    /// XML. A description that is not there leaves its pointer as it was.
    static void renameEncodingNodes(ZuVideNode *dataType, const UaQualifiedName &browseName,
                                    const QString &elementName, ZuVideNode **binaryDescription,
                                    ZuVideNode **xmlDescription);
    /// Lets the descriptions hold the names that the dictionaries' writers use. False when they
    /// did.
    static bool correctDescriptions(const UaDataType *dataType);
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
    /// Both of these for many data types, without a walk through all nodes for each.
    static void replaceDataTypes(const QList<UaNodeId> &dataTypeIds, const UaNodeId &newDataTypeId);
    /// Gives the variables of a structure an empty value of its new definition; arrays get none.
    static void clearStructureValues(ZuVideNode *dataType);

    // --- Fixed functions that the program does not call ---

    [[nodiscard]] static bool isChild(ZuVideNode *node);
    /// The declaration for an instance node whose names below the top are the path. Where the type
    /// ends, the types of the nodes on the way go on.
    [[nodiscard]] static ZuVideNode *
    findInstanceDeclarationHelper(ZuVideNode *node, QList<UaQualifiedName> path, ZuVideNode *type);
    /// Cuts the path after the node's browse name; types keep the whole path.
    static void adjustBrowsePath(ZuVideNode *node, QList<UaQualifiedName> &path);
    [[nodiscard]] static bool hasEnumsOrStructures(quint16 namespaceIndex);
    /// The targets of aggregating references.
    [[nodiscard]] static QList<QPointer<ZuVideNode>> componentsOfInstance(ZuVideNode *node);
    /// False for the Root folder itself and for a null node.
    [[nodiscard]] static bool isHierarchicallyReferencedByRoot(ZuVideNode *node);
    // After a subtree was copied, these give the copy the references that ran between its nodes.
    static void addNonHierarchicalReferencesWithinScope(ZuVideNode *copyRoot,
                                                        ZuVideNode *sourceRoot, bool includeRoot);
    static void addAdditionalHierarchicalReferencesWithinScope(ZuVideNode *copyRoot,
                                                               ZuVideNode *sourceRoot);
    // These heed no lock: setNodeAccessInfo() does.
    static void applyNodeAccessInfoToChildren(ZuVideNode *node);
    static void applyNodeAccessInfoToHierarchicalReferencedNodes(ZuVideNode *node);
};

/// Marks the models of the nodes as changed.
void markModified(const QList<ZuVideNode *> &nodes);

/// Gives a type dictionary the property that names its model.
void addNamespaceUri(ZuVideNode *dictionary, const UaNodeId &declaration, const QString &uri);

/// Gives a value the type NodeId that goes with its encoding and the data type.
void updateIdentifier(UaExtensionObject &value, ZuVideNode *dataType);
/// The same for values that are not decoded; others stay as they are.
void updateIdentifierById(UaExtensionObject &value, const UaNodeId &dataTypeId);
