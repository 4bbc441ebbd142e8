/*
 * Repairs and completes a model after its nodes have been read, and picks the importer for a file.
 * Most methods walk the nodes of one namespace index and correct them in place: data types,
 * encodings, dictionaries, type definitions, model parents and decoded values. Corrections that
 * change what the file said are mostly traced. Some steps build on others: findOverrides needs the
 * model parents that guessModelParents can supply, and the encoding step renames a node before it
 * adapts the symbolic name.
 */
#include "abstractimporter.h"

#include "core/changevalues.h"
#include "core/dafield.h"
#include "core/daunion.h"
#include "core/namespaceglobals.h"
#include "core/structurelevel.h"
#include "core/symbolicnamevalidator.h"
#include "core/trace.h"
#include "core/uaextensionobject.h"
#include "modelfiles/binaryimporter.h"
#include "nodes/complexdatautils.h"
#include "nodes/forwardreferences.h"
#include "nodes/nodeclasses.h"
#include "nodes/nodesofmodel.h"
#include "nodes/uadatatype.h"
#include "nodeset/abstractxmlreader.h"
#include "services/checks/consistencycheck.h"
#include "services/instances/declaredplaces.h"
#include "services/instances/instantiator.h"

#include <QFileInfo>
#include <QHash>
#include <QMap>

using namespace Qt::StringLiterals;

namespace {

// Makes the NamespaceUri property of a dictionary a scalar String with the given URI. A missing
// property is added; in an existing one value, rank and data type are corrected separately, so
// each message names a real change.
void checkNamespaceUri(ZuVideNode *dictionary, const ZuVideNode *typeSystem, const QString &uri)
{
    ZuVideNode *property = dictionary->getProperty({ u"NamespaceUri"_s, 0 });
    if (!property) {
        addNamespaceUri(dictionary, BaseNodeId::DataTypeDictionaryNamespaceUri, uri);
        return;
    }
    const QString name = dictionary->browseName().name();
    const QString systemName = typeSystem->browseName().name();
    if (property->value().getString() != uri) {
        property->setValue(UaValue(uri));
        Trace::writeLine(
            u"Updated NamespaceUri of dictionary %1 in %2 to %3"_s.arg(name, systemName, uri),
            Trace::Info);
    }
    // In OPC UA a value rank of -1 means a scalar.
    if (property->valueRank() != -1) {
        property->setValueRank(-1);
        Trace::writeLine(u"Updated ValueRank of dictionary %1 in %2 to -1"_s.arg(name, systemName),
                         Trace::Info);
    }
    if (!(property->dataTypeId() == BaseNodeId::String)) {
        property->setDataTypeId(BaseNodeId::String);
        Trace::writeLine(
            u"Updated DataType of dictionary %1 in %2 to String"_s.arg(name, systemName),
            Trace::Info);
    }
}

void checkDictionaries(quint16 namespaceIndex, const UaNodeId &typeSystemId, const QString &uri)
{
    const ZuVideNode *typeSystem = ZuVideNode::findNode(typeSystemId);
    if (!typeSystem)
        return;
    for (ZuVideNode *dictionary : forwardTargets(typeSystem, BaseNodeId::HasComponent)) {
        // Dictionaries of different models hang below the same type system node, so those of other
        // models are passed over.
        if (dictionary->nodeId().namespaceIndex() == namespaceIndex)
            checkNamespaceUri(dictionary, typeSystem, uri);
    }
}

/// The first HasTypeDefinition reference of the node; null when it has none.
UaReference *typeDefinitionReference(const ZuVideNode *node)
{
    // A node lists references in both directions. A type also has the HasTypeDefinition references
    // of its instances, which the comparison with the source leaves out.
    for (const QPointer<UaReference> &reference : node->references()) {
        if (reference && reference->source() == node
            && reference->referenceType() == BaseNodeId::HasTypeDefinition)
            return reference;
    }
    return nullptr;
}

void setBaseType(ZuVideNode *node, const UaNodeId &typeId, const QString &typeName)
{
    ZuVideNode *type = ZuVideNode::findNode(typeId);
    Trace::writeLine(type ? u"Setting TypeDefinition to %1"_s.arg(typeName)
                          : u"%1 not found"_s.arg(typeName),
                     Trace::Info);
    // The reference is added by its id even if the type was not found; only the message differs.
    node->addReference(typeId, BaseNodeId::HasTypeDefinition);
}

/// The declarations below a type that belong to nobody yet belong to what holds them.
void adoptDeclarations(ZuVideNode *parent)
{
    for (ZuVideNode *child : forwardTargets(parent, BaseNodeId::Aggregates)) {
        // Ends the descent, too: what lies below a child that already has a parent, or has no
        // modelling rule, is left as it is.
        if (child->hasModelParent() || !child->hasModellingRule())
            continue;
        child->setModelParent(parent);
        if (child->modelParent() == parent) // not when that would close a circle
            adoptDeclarations(child);
    }
}

/// The parts of an instance belong to it as those of the same name belong to its declaration.
void applyModelParents(const ZuVideNode *declaration, ZuVideNode *instance)
{
    // A multimap, because several declarations can share a browse name. The part then follows each
    // of them, and its own parts can match the children of any.
    QMultiMap<UaQualifiedName, const ZuVideNode *> declared;
    for (const QPointer<ZuVideNode> &child : declaration->modelChildren())
        declared.insert(child->browseName(), child);
    for (ZuVideNode *part : forwardTargets(instance, BaseNodeId::Aggregates)) {
        for (const ZuVideNode *child : declared.values(part->browseName())) {
            part->setModelParent(instance);
            applyModelParents(child, part);
        }
    }
}

void guessForType(ZuVideNode *type)
{
    // Has to come first: applyModelParents reads the model children of the type, which this call
    // completes.
    adoptDeclarations(type);
    // The references that end at the type lead to its instances.
    for (const QPointer<UaReference> &reference : type->references()) {
        if (reference->referenceType() == BaseNodeId::HasTypeDefinition
            && reference->target() == type && reference->source())
            applyModelParents(type, reference->source());
    }
}

void guessForDataType(ZuVideNode *dataType)
{
    ZuVideNode *property = dataType->getProperty({ u"EnumStrings"_s, 0 });
    // EnumValues is looked up only when there is no EnumStrings, so at most one property gets the
    // data type as parent.
    if (!property)
        property = dataType->getProperty({ u"EnumValues"_s, 0 });
    if (property)
        property->setModelParent(dataType);
}

} // namespace

// The caller owns the reader. Null means an unknown ending or a ".ua" file that does not exist,
// and both give the same message; for ".xml" the result is that of AbstractXmlReader.
std::unique_ptr<AbstractImporter> AbstractImporter::createReader(const QString &fileName)
{
    if (fileName.endsWith(".xml"_L1, Qt::CaseInsensitive))
        return AbstractXmlReader::createReader(fileName);
    if (fileName.endsWith(".ua"_L1, Qt::CaseInsensitive) && QFileInfo::exists(fileName))
        return std::make_unique<BinaryImporter>();
    Trace::writeLine(u"Could not import file %1"_s.arg(fileName), Trace::Error);
    return nullptr;
}

void AbstractImporter::readNamespaceUris(const QString &fileName, QStringList &namespaceUris,
                                         QStringList &otherUris)
{
    QString uri;
    readNamespaceUris(fileName, uri, otherUris);
    // Appended even if it is empty, so the list grows by exactly one entry with each call.
    namespaceUris.append(uri);
}

QStringList AbstractImporter::requiredNamespaceUris(const QString &fileName)
{
    QString uri;
    QStringList others;
    readNamespaceUris(fileName, uri, others);
    return others;
}

// Gives fields of a structure different symbolic names when their names differ. If "A b" and "A_b"
// both have the symbolic name "A_b", the first keeps it and the second gets a new one.
void AbstractImporter::separateFieldNames(quint16 namespaceIndex)
{
    for (const ZuVideNode *node : nodesOfModel(namespaceIndex)) {
        const auto *dataType = dynamic_cast<const UaDataType *>(node);
        const auto *structure
            = dataType ? dynamic_cast<const DaStructure *>(dataType->definition()) : nullptr;
        if (!structure)
            continue;
        QHash<QString, QString> names; // by symbolic name
        // These names belong to the member that tells which fields are present: the switch of a
        // union or the mask of a structure with optional fields. They map to no field name, so a
        // named field that uses one is renamed.
        if (structure->type() == DaAbstractEncoding::Union)
            names.insert(u"SwitchField"_s, {});
        else if (structure->numOptional() > 0)
            names.insert(u"EncodingMask"_s, {});
        // Inherited fields count as taken as well, since they share one structure with the new
        // ones.
        for (const DaField *field :
             StructureLevel::fieldsOf(dynamic_cast<const UaDataType *>(dataType->superType())))
            names.insert(field->symbolicName(), field->name());
        for (int i = 0; i < structure->numChildren(); ++i) {
            DaField *field = structure->child(i);
            // A free symbolic name yields the default, which is the field's own name, and so no
            // clash. A field that repeats an inherited name and symbolic name passes for the same
            // reason.
            if (names.value(field->symbolicName(), field->name()) != field->name()) {
                const QStringList taken = names.keys();
                field->setSymbolicName(SymbolicNameValidator::distinctName(
                    field->symbolicName(), { taken.cbegin(), taken.cend() }, i));
            }
            // Entered after a possible renaming, so later fields avoid the new name, too.
            names.insert(field->symbolicName(), field->name());
        }
    }
}

// Decodes the extension objects inside the values of a model, with the namespace mapping of the
// import. A failure is no end: the value stays, and one message for each node tells what that
// means for it.
void AbstractImporter::decodeExtensionObject(quint16 namespaceIndex) const
{
    for (ZuVideNode *node : nodesOfModel(namespaceIndex)) {
        // Works on a copy, which goes back to the node only if an object has changed.
        UaValue value = node->value();
        QString effect;
        const bool changed = changeExtensionObjects(value, [&](UaExtensionObject &object) {
            const UaExtensionObject undecoded = object;
            // When several objects in one value fail, the message describes the last of them.
            if (!object.decode(m_lstNamespaceMapping))
                effect = object.type() == UaExtensionObject::XmlBody
                    ? u"It is exported as it was read."_s
                    : u"It can neither be shown nor exported."_s;
            // Compares the objects instead of using the result of decode(), so a change made by a
            // failed attempt is kept as well.
            return !(object == undecoded);
        });
        if (changed)
            node->setValue(value);
        if (!effect.isEmpty()) {
            Trace::writeLine(
                u"The value of %1 (%2) does not fit its data type as it is here. %3"_s.arg(
                    node->browseName().name(), node->nodeId().toString(), effect),
                Trace::Error);
        }
    }
}

// Marks members of object and variable types that replace a declaration found for the same place.
// Nodes without a model parent are skipped, so the parents have to be set before this runs.
void AbstractImporter::findOverrides(quint16 namespaceIndex)
{
    DeclaredPlaces places;
    for (ZuVideNode *node : nodesOfModel(namespaceIndex)) {
        const ZuVideNode *parent
            = node->nodeClass() & NodeClasses::Members ? node->modelParent() : nullptr;
        if (!parent || !(parent->nodeClass() & NodeClasses::InstanceTypes))
            continue;
        const DeclaredPlace::Part *overridden = places.placeOf(parent).partFor(node);
        if (overridden && overridden->aggregatingType())
            node->setOverridedNode(overridden->declaration);
    }
}

void AbstractImporter::validateDataTypesOfStructures(quint16 namespaceIndex)
{
    for (ZuVideNode *node : nodesOfModel(namespaceIndex)) {
        const auto *dataType = dynamic_cast<const UaDataType *>(node);
        const auto *structure
            = dataType ? dynamic_cast<const DaStructure *>(dataType->definition()) : nullptr;
        for (int i = 0; structure && i < structure->numChildren(); ++i) {
            DaField *field = structure->child(i);
            // Only a null id is replaced. The id of a type that does not exist stays as it is.
            if (!field->dataTypeId().isNull())
                continue;
            field->setDataTypeId(BaseNodeId::BaseDataType);
            Trace::writeLine(u"Field %1 in structure %2 (%3) has no data type. Fallback to "
                             "BaseDataType."_s.arg(field->name(), dataType->browseName().name(),
                                                   dataType->nodeId().toString()),
                             Trace::Error);
        }
    }
}

void AbstractImporter::checkAndUpdateDictionaryUris(quint16 namespaceIndex)
{
    // The binary dictionaries carry the URI of the model itself, the XML ones below the URI of its
    // types.
    checkDictionaries(namespaceIndex, BaseNodeId::OpcBinaryTypeSystem,
                      UaNodeId::namespaceUri(namespaceIndex));
    checkDictionaries(namespaceIndex, BaseNodeId::XmlSchemaTypeSystem,
                      NamespaceGlobals::typesNamespace(namespaceIndex));
    if (namespaceIndex == 0) // the official dictionaries have names of their own
        return;
    for (const ZuVideNode *node : nodesOfModel(namespaceIndex)) {
        if (node->nodeClass() != ZuVideNode::DataType)
            continue;
        // The cast relies on the node class tested just before.
        const bool isCorrected
            = Instantiator::correctDescriptions(static_cast<const UaDataType *>(node));
        Trace::writeLine(isCorrected,
                         u"Updated the description of %1 in the type dictionaries"_s.arg(
                             node->browseName().name()),
                         Trace::Info);
    }
}

// Brings the kind of definition in line with the supertype: a union directly below the Union node,
// a structure elsewhere. The other kind is converted to the one that the supertype asks for.
void AbstractImporter::checkStructureDefinition(ZuVideNode *dataType)
{
    auto *type = dynamic_cast<UaDataType *>(dataType);
    auto *definition = type ? dynamic_cast<DaStructure *>(type->definition()) : nullptr;
    const ZuVideNode *superType = definition ? type->superType() : nullptr;
    if (!superType)
        return;
    const bool belowUnion = superType->nodeId() == BaseNodeId::Union;
    const auto *asUnion = dynamic_cast<DaUnion *>(definition);
    // True when both say union or both say structure; nothing has to change then. Only the direct
    // supertype is looked at.
    if (belowUnion == (asUnion != nullptr))
        return;
    const QString text = asUnion
        ? u"Wrong Definition for DataType %1. Unions have to be subtypes of Union node. "
          "Fallback to structure"_s
        : u"Wrong Definition for DataType %1. Structures must mot be subtypes of Union node. "
          "Fallback to union"_s;
    Trace::writeLine(text.arg(type->browseName().name()), Trace::Info);
    if (asUnion)
        type->setDefinition(ComplexDataUtils::newStructureFromUnion(asUnion));
    else
        type->setDefinition(ComplexDataUtils::newUnionFromStructure(definition));
    // Comes last, because the new definition is made from this one and the type points to it until
    // setDefinition. asUnion is the same object, so one delete covers both cases.
    delete definition;
}

// The standard encoding names belong to namespace 0. Nodes that use them with another index are
// corrected, but only below structures and direct subtypes of OptionSet; encodings with other
// names stay untouched.
void AbstractImporter::checkAndUpdateEncodingNodes(ZuVideNode *dataType)
{
    const auto *type = dynamic_cast<const UaDataType *>(dataType);
    const ZuVideNode *superType = type ? type->superType() : nullptr;
    if (!type
        || !(type->isStructure() || (superType && superType->nodeId() == BaseNodeId::OptionSet)))
        return;
    for (ZuVideNode *encoding : forwardTargets(type, BaseNodeId::HasEncoding)) {
        const UaQualifiedName name = encoding->browseName();
        if (name.namespaceIndex() == 0
            || (name.name() != "Default Binary"_L1 && name.name() != "Default XML"_L1))
            continue;
        encoding->setBrowseName({ name.name(), 0 });
        // Needs the corrected browse name, since it compares with index 0.
        setSymbolicNameForObjects(encoding);
        Trace::writeLine(u"Updated namespace index of browse name of encoding node of %1"_s.arg(
                             type->browseName().name()),
                         Trace::Info);
    }
}

// Gives an object or variable without a usable type definition the most general type of its class.
// Other node classes have no type definition and are passed over.
void AbstractImporter::checkTypeDefinition(ZuVideNode *node)
{
    const bool isObject = node->nodeClass() == ZuVideNode::Object;
    if ((!isObject && node->nodeClass() != ZuVideNode::Variable)
        || Instantiator::typeDefinition(node))
        return;
    Trace::writeLine(u"Node %1 (%2) TypeDefinition error"_s.arg(node->browseName().name(),
                                                                node->nodeId().toString()),
                     Trace::Error);
    UaReference *reference = typeDefinitionReference(node);
    Trace::writeLine(
        reference ? u"TypeDefinition not found (%1)"_s.arg(reference->targetNodeId().toString())
                  : u"No TypeDefinition set"_s,
        Trace::Error);
    // The message above still reads the reference, so it is deleted only now, and before the new
    // one is added, or the node would have two. Deleting null does nothing.
    delete reference;
    if (isObject)
        setBaseType(node, BaseNodeId::BaseObjectType, u"BaseObjectType"_s);
    else
        setBaseType(node, BaseNodeId::BaseDataVariableType, u"BaseDataVariableType"_s);
}

// Replaces only the two symbolic names with an underscore. A name that the model has chosen itself
// is kept.
void AbstractImporter::setSymbolicNameForObjects(ZuVideNode *node)
{
    const UaQualifiedName name = node->browseName();
    if (name == UaQualifiedName(u"Default Binary"_s, 0)
        && node->symbolicName() == "Default_Binary"_L1)
        node->setSymbolicName(u"DefaultBinary"_s);
    else if (name == UaQualifiedName(u"Default XML"_s, 0)
             && node->symbolicName() == "Default_XML"_L1)
        node->setSymbolicName(u"DefaultXml"_s);
}

// Fills in parents for types with instances and for the enumeration properties of data types.
// Parents of declarations that are already set are kept, but parts of instances follow their
// declaration in any case.
void AbstractImporter::guessModelParents(quint16 namespaceIndex)
{
    for (ZuVideNode *node : nodesOfModel(namespaceIndex)) {
        if (node->nodeClass() & NodeClasses::InstanceTypes)
            guessForType(node);
        else if (node->nodeClass() == ZuVideNode::DataType)
            guessForDataType(node);
    }
}

void AbstractImporter::traceFaults(quint16 namespaceIndex, bool isEditable)
{
    // It also deletes what it finds. MissingNodes tells of data types that are not valid, once for
    // each model.
    QList tests{ ConsistencyCheck::ReferenceTypesExist };
    // Values and loops are tested only in models that can be edited; the others get the test of
    // reference types alone.
    if (isEditable)
        tests += { ConsistencyCheck::ValuesFitDataTypes, ConsistencyCheck::StructuresHaveNoLoops };
    for (const auto test : std::as_const(tests)) {
        QString faults;
        // start() collects the faults of one test in this text, which is written only if the test
        // did not pass.
        if (!ConsistencyCheck::start(namespaceIndex, test, faults))
            Trace::write(faults, Trace::Info);
    }
}
