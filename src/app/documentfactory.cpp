/*
 * Sorts nodes into kinds and builds the document that fits: one that edits a node, or one that
 * adds a subtype, an instance or a history below it. kindOf() makes the choice for
 * newModifyDocument() and for part of newSubtypeDocument(). The make templates then connect the
 * document's own signal to a slot of ChangePropagation, which is how a finished edit gets
 * reported. Wishes for an option set or a deletion leave as signals of the factory instead. No
 * parent is passed to the documents here, so the caller has to take them over.
 */
#include "documentfactory.h"

#include "app/changepropagation.h"
#include "documents/addhistorydocument.h"
#include "documents/addinstancedocument.h"
#include "documents/addnodedocument.h"
#include "documents/addreferencetypedocument.h"
#include "documents/datatypes/addbitfielddocument.h"
#include "documents/datatypes/addenumerateddatatypedocument.h"
#include "documents/datatypes/addsimpledatatypedocument.h"
#include "documents/datatypes/addstructuredocument.h"
#include "documents/datatypes/modifybitfielddocument.h"
#include "documents/datatypes/modifyenumerateddatatypedocument.h"
#include "documents/datatypes/modifysimpledatatypedocument.h"
#include "documents/datatypes/modifystructuredocument.h"
#include "documents/modifyhistorydocument.h"
#include "documents/modifyinstancedeclarationdocument.h"
#include "documents/modifyinstancedocument.h"
#include "documents/modifymethoddocument.h"
#include "documents/modifyreferencetypedocument.h"
#include "nodes/uadatatype.h"
#include "services/instances/instantiator.h"

using Kind = DocumentFactory::Kind;

// Goes from the special to the general, and the first match wins. The two base types are
// recognised by NodeId before isEnum() and isStructure() are asked, so that they keep a kind of
// their own. A type with the NodeId of Structure gives BaseStructure, another type that counts as
// a structure gives Structure, and one that matches nothing gives SimpleDataType.
static Kind kindOfDataType(const UaDataType *type)
{
    if (type->nodeId() == BaseNodeId::Enumeration)
        return Kind::BaseEnumeration;
    if (type->isEnum())
        return Kind::Enumeration;
    if (type->isBitfield())
        return Kind::OptionSet;
    if (type->nodeId() == BaseNodeId::Structure)
        return Kind::BaseStructure;
    return type->isStructure() ? Kind::Structure : Kind::SimpleDataType;
}

// Hands the same pointer back, so that a document can be made, locked and returned in one
// expression.
static AbstractNodeDocument *readOnly(AbstractNodeDocument *document)
{
    document->disableAll();
    return document;
}

Kind DocumentFactory::kindOf(ZuVideNode *node)
{
    switch (node->nodeClass()) {
    case ZuVideNode::Object:
        // Has to come before the question for instance declarations, which would otherwise sort a
        // history configuration among the ordinary objects.
        if (ZuVideNode::isTypeOrSubtype(node->typeDefinitionId(),
                                        BaseNodeId::HistoricalDataConfigurationType))
            return Kind::History;
        // Other objects are sorted like variables.
        [[fallthrough]];
    case ZuVideNode::Variable:
        return Instantiator::isInstanceDeclaration(node) ? Kind::InstanceDeclaration
                                                         : Kind::Instance;
    case ZuVideNode::Method:
        return Kind::Method;
    case ZuVideNode::ObjectType:
    case ZuVideNode::VariableType:
        return Kind::Type;
    case ZuVideNode::ReferenceType:
        return Kind::ReferenceType;
    case ZuVideNode::DataType:
        // The cast relies on the node class that the switch has just established.
        return kindOfDataType(static_cast<const UaDataType *>(node));
    default:
        return Kind::Other;
    }
}

DocumentFactory::DocumentFactory(ChangePropagation *changes, QObject *parent)
    : QObject(parent)
    , m_pChanges(changes)
{}

// Signal and slot are member pointers, so a document without a fitting signal fails to compile.
// ChangePropagation is the receiver, which means that Qt drops the connections when either side is
// destroyed.
template <typename Document, typename Signal, typename Slot>
Document *DocumentFactory::make(ZuVideNode *node, Signal signal, Slot slot)
{
    auto *document = new Document(node);
    connect(document, signal, m_pChanges, slot);
    connect(document, &AbstractNodeDocument::instancesUpdated, m_pChanges,
            &ChangePropagation::showInstances);
    return document;
}

// For documents that announce their edit with a signal called typeModified; the others name their
// signal in a direct call of make().
template <typename Document>
Document *DocumentFactory::makeForType(ZuVideNode *node)
{
    return make<Document>(node, &Document::typeModified, &ChangePropagation::sltNodeModified);
}

template <typename Document>
Document *DocumentFactory::makeForNewDataType(ZuVideNode *supertype)
{
    return make<Document>(supertype, &Document::dataTypeAdded, &ChangePropagation::sltTypeAdded);
}

// Returns a document for any node, never null. The switch has no default label, so a compiler can
// warn when a new kind is added to the enumeration and forgotten here.
AbstractNodeDocument *DocumentFactory::newModifyDocument(ZuVideNode *node)
{
    switch (kindOf(node)) {
    case Kind::History:
        return make<ModifyHistoryDocument>(node, &ModifyHistoryDocument::instanceModified,
                                           &ChangePropagation::sltNodeModified);
    case Kind::InstanceDeclaration:
        return makeForType<ModifyInstanceDeclarationDocument>(node);
    case Kind::Instance:
        return make<ModifyInstanceDocument>(node, &ModifyInstanceDocument::instanceModified,
                                            &ChangePropagation::sltNodeModified);
    case Kind::Method:
        return makeForType<ModifyMethodDocument>(node);
    case Kind::Type:
        return makeForType<ModifyNodeDocument>(node);
    case Kind::ReferenceType:
        return makeForType<ModifyReferenceTypeDocument>(node);
    case Kind::BaseEnumeration:
        // Made with plain new, as a disabled document has no edits to report. The same holds for
        // the base structure below.
        return readOnly(new ModifyEnumeratedDataTypeDocument(node));
    case Kind::Enumeration:
        return makeForType<ModifyEnumeratedDataTypeDocument>(node);
    case Kind::OptionSet:
        return makeForType<ModifyBitfieldDocument>(node);
    case Kind::BaseStructure:
        return readOnly(new ModifyStructureDocument(node));
    case Kind::Structure:
        return newStructureDocument(node);
    case Kind::SimpleDataType:
        return newSimpleDataTypeDocument(node);
    case Kind::Other:
        break;
    }
    return new ModifyNodeDocument(node);
}

// Editing a structure can also create a type or ask for a node to be deleted, so two connections
// are added to those of makeForType(). The deletion is only passed on as a signal; the factory
// deletes nothing.
AbstractNodeDocument *DocumentFactory::newStructureDocument(ZuVideNode *node)
{
    auto *document = makeForType<ModifyStructureDocument>(node);
    connect(document, &ModifyStructureDocument::typeAdded, m_pChanges,
            &ChangePropagation::sltTypeAdded);
    connect(document, &ModifyStructureDocument::nodeToBeDeleted, this,
            &DocumentFactory::nodeToBeDeleted);
    return document;
}

AbstractNodeDocument *DocumentFactory::newSimpleDataTypeDocument(ZuVideNode *node)
{
    auto *document = makeForType<ModifySimpleDataTypeDocument>(node);
    connect(document, &ModifySimpleDataTypeDocument::addOptionSet, this,
            &DocumentFactory::addOptionSet);
    return document;
}

// Types and reference types are chosen by kind. Data types need a coarser choice, because the base
// enumeration and its subtypes get the same document for adding, so they leave the switch and are
// asked directly.
AbstractNodeDocument *DocumentFactory::newSubtypeDocument(ZuVideNode *supertype)
{
    switch (kindOf(supertype)) {
    case Kind::Type:
        return make<AddNodeDocument>(supertype, &AddNodeDocument::typeAdded,
                                     &ChangePropagation::sltTypeAdded);
    case Kind::ReferenceType:
        return make<AddReferenceTypeDocument>(supertype,
                                              &AddReferenceTypeDocument::referenceTypeAdded,
                                              &ChangePropagation::sltTypeAdded);
    default:
        break;
    }
    // Turns away instances, methods and the like, and also protects the cast below.
    if (supertype->nodeClass() != ZuVideNode::DataType)
        return nullptr;
    const auto *dataType = static_cast<const UaDataType *>(supertype);
    if (dataType->isEnum())
        return makeForNewDataType<AddEnumeratedDataTypeDocument>(supertype);
    if (dataType->isStructure())
        return makeForNewDataType<AddStructureDocument>(supertype);
    // Whatever is neither enumeration nor structure ends here, for instance a numeric type.
    return makeForNewDataType<AddSimpleDataTypeDocument>(supertype);
}

// The supertype is taken as it is, so the caller has to pass a data type that may have an option
// set below it.
AbstractNodeDocument *DocumentFactory::newOptionSetDocument(ZuVideNode *supertype)
{
    return makeForNewDataType<AddBitfieldDocument>(supertype);
}

// New instances go to the same slot as new types.
AbstractNodeDocument *DocumentFactory::newInstanceDocument(ZuVideNode *parent)
{
    return make<AddInstanceDocument>(parent, &AddInstanceDocument::instanceAdded,
                                     &ChangePropagation::sltTypeAdded);
}

AbstractNodeDocument *DocumentFactory::newHistoryDocument(ZuVideNode *variable)
{
    return make<AddHistoryDocument>(variable, &AddHistoryDocument::nodeAdded,
                                    &ChangePropagation::sltTypeAdded);
}

#include "moc_documentfactory.cpp"
