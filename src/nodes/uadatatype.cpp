/*
 * Sorts data types into bitfields, structures, enumerations and simple types by their supertypes,
 * and collects the types that their mandatory scalar fields use. isHelper() does the climbing for
 * the classification, and type() puts the single tests in their order. The collecting methods
 * build on each other, one for the type's own fields and one that goes on into the structures
 * found. A static list of namespaces, shared by the data types, lets hasDictionary() answer
 * without a look at the nodes.
 */
#include "uadatatype.h"

#include "core/dastructure.h"
#include "core/namespaceglobals.h"
#include "core/structurelevel.h"
#include "nodes/complexdatautils.h"
#include "nodes/forwardreferences.h"
#include "nodes/typehierarchy.h"

#include <QSet>

#include <algorithm>
#include <set>

using namespace Qt::StringLiterals;

// The constructors add the OPC UA namespace while the list is empty, so it is not entered again
// for each data type.
QStringList UaDataType::ms_lstNamespaces;

namespace {

/// The supertype that counts for the classification: the first one.
const ZuVideNode *firstSuperType(const ZuVideNode *type, const QList<UaNodeId> &referenceTypes)
{
    // Without given reference types the cached answer serves, which includes subtypes of
    // HasSubtype. Given types are matched exactly, by a walk each time.
    if (referenceTypes.isEmpty())
        return TypeHierarchy::firstSuperType(type);
    for (const UaReference *reference : type->references()) {
        if (reference->target() == type && referenceTypes.contains(reference->referenceType()))
            return reference->source();
    }
    return nullptr;
}

} // namespace

UaDataType *UaDataType::findDataType(const UaNodeId &id)
{
    // Null both for an unknown id and for a node of another class.
    return dynamic_cast<UaDataType *>(findNode(id));
}

UaDataType::UaDataType()
{
    if (ms_lstNamespaces.isEmpty())
        ms_lstNamespaces.append(NamespaceGlobals::OPC_UA);
}

UaDataType::UaDataType(const UaNodeId &nodeId)
    : ZuVideNode(nodeId)
{
    if (ms_lstNamespaces.isEmpty())
        ms_lstNamespaces.append(NamespaceGlobals::OPC_UA);
}

UaDataType::~UaDataType()
{
    // The definition belongs to the data type and ends with it.
    delete m_pDefinition;
}

void UaDataType::setNodeId(const UaNodeId &nodeId)
{
    changeNodeId(nodeId);
}

UaDataType::DataTypeKind UaDataType::type() const
{
    // Has to come first: a type two levels below OptionSet passes isStructure() too, which looks
    // for OptionSet in the direct supertype only.
    if (isBitfield())
        return BitfieldKind;
    if (isStructure())
        return StructureKind;
    return isEnum() ? EnumerationKind : SimpleKind;
}

QString UaDataType::elementName() const
{
    const QString name = m_pDefinition ? m_pDefinition->elementName() : QString();
    return name.isEmpty() ? browseName().name() : name;
}

bool UaDataType::isEnum() const
{
    // isHelper() begins with the supertype, so Enumeration itself needs its own comparison.
    return nodeId() == BaseNodeId::Enumeration || isHelper(BaseNodeId::Enumeration, {});
}

bool UaDataType::isStructure() const
{
    if (nodeId() == BaseNodeId::Structure)
        return true;
    if (!isHelper(BaseNodeId::Structure, {}))
        return false;
    const ZuVideNode *parent = superType();
    // Types directly below OptionSet are left to isBitfield(), although OptionSet descends from
    // Structure. OptionSet itself counts as a structure.
    return parent && parent->nodeId() != BaseNodeId::OptionSet;
}

bool UaDataType::isBitfield() const
{
    if (isHelper(BaseNodeId::OptionSet, {}))
        return true;
    const ZuVideNode *parent = superType();
    if (!parent)
        return false;
    // The second way to be a bitfield: an unsigned integer as direct supertype, with the bits
    // named by an enumeration definition or an OptionSetValues property. Without such names a
    // subtype of UInt32 is no bitfield.
    const bool namesBits
        = m_pDefinition && m_pDefinition->type() == DaAbstractEncoding::Enumeration;
    if (!namesBits && !getProperty(UaQualifiedName(u"OptionSetValues"_s, 0)))
        return false;
    static constexpr BaseNodeId unsignedTypes[]{ BaseNodeId::Byte, BaseNodeId::UInt16,
                                                 BaseNodeId::UInt32, BaseNodeId::UInt64 };
    return std::ranges::any_of(unsignedTypes,
                               [parent](BaseNodeId id) { return parent->nodeId() == id; });
}

bool UaDataType::isSimpleDataType() const
{
    return type() == SimpleKind;
}

bool UaDataType::isHelper(const UaNodeId &typeId,
                          const QList<UaNodeId> &subtypeReferenceTypes) const
{
    // Ends the climb when a file holds a circle of supertypes.
    QSet<const ZuVideNode *> visited;
    const ZuVideNode *type = this;
    while (type && type->nodeClass() == DataType && !visited.contains(type)) {
        visited.insert(type);
        type = firstSuperType(type, subtypeReferenceTypes);
        if (type && type->nodeId() == typeId)
            return true;
    }
    return false;
}

QList<UaNodeId> UaDataType::ownScalarNonOptionalDataTypes() const
{
    QList<UaNodeId> types;
    for (QList<StructureLevel> levels = StructureLevel::of(this); !levels.isEmpty();) {
        const DaStructure *definition = levels.takeLast().definition;
        // A level without a definition contributes nothing, and the loop goes on with the next
        // one.
        for (int i = 0; definition && i < definition->numChildren(); ++i) {
            const DaField *field = definition->child(i);
            // A value rank of -1 means a scalar in OPC UA; arrays are left out.
            if (!field->isOptional() && field->valueRank() == -1)
                types.append(field->dataTypeId());
        }
    }
    return types;
}

QList<UaNodeId> UaDataType::usedScalarNonOptionalDataTypes() const
{
    QList<UaNodeId> types;
    std::set<UaNodeId> found;
    QList<UaNodeId> waiting = ownScalarNonOptionalDataTypes();
    while (!waiting.isEmpty()) {
        const UaNodeId id = waiting.takeFirst();
        // Skips types that were already found, which also stops structures that contain each other
        // from being expanded forever.
        if (!found.insert(id).second)
            continue;
        types.append(id);
        // The new types go in front, so a structure is followed by what it uses: from A, B with C
        // inside A comes A, C, B. An id whose data type is not loaded is listed but not expanded.
        if (const UaDataType *used = findDataType(id); used && used->isStructure())
            waiting = used->ownScalarNonOptionalDataTypes() + waiting;
    }
    return types;
}

bool UaDataType::hasDictionary(quint16 namespaceIndex)
{
    // A listed namespace counts without its dictionary node being loaded; for others, a component
    // of the binary type system has to match.
    if (ms_lstNamespaces.contains(UaNodeId::namespaceUri(namespaceIndex)))
        return true;
    const ZuVideNode *typeSystem = findNode(BaseNodeId::OpcBinaryTypeSystem);
    if (!typeSystem)
        return false;
    const QList<ZuVideNode *> components = forwardTargets(typeSystem, BaseNodeId::HasComponent);
    return std::ranges::any_of(components, [namespaceIndex](const ZuVideNode *component) {
        return ComplexDataUtils::isDictionaryOf(component, namespaceIndex);
    });
}
