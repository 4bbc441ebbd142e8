/*
 * Applies edits of a data type to everything that describes it: names in the definition,
 * encodings, dictionaries, descriptions and properties. An object has to be created before the
 * type changes, because the constructor has the layouts of its model kept. The operations then
 * change the nodes through the Instantiator and record the nodes and models affected. Encodings
 * rely on dictionaries, and structures are described last, when both are in place.
 */
#include "datatypeedit.h"

#include "core/dastructure.h"
#include "core/structurelevel.h"
#include "core/symbolicnamevalidator.h"
#include "core/trace.h"
#include "nodes/complexdatautils.h"
#include "nodes/forwardreferences.h"
#include "nodes/uadatatype.h"
#include "services/datatypes/datatypelayouts.h"
#include "services/instances/instantiator.h"

#include <algorithm>
#include <set>

using namespace Qt::StringLiterals;

DataTypeEdit::DataTypeEdit(const ZuVideNode *type)
{
    DataTypeLayouts::keep(type->nodeId().namespaceIndex());
}

bool DataTypeEdit::canBeSupertype(const ZuVideNode *node, const UaDataType *subtype)
{
    // An option set can derive only from the unsigned integers or OptionSet, whatever its present
    // supertype is.
    if (subtype->isBitfield())
        return optionSetSupertypes().contains(node->nodeId());
    const auto *type = dynamic_cast<const UaDataType *>(node);
    if (!type || type->isBitfield() || type->nodeId() == BaseNodeId::OptionSet)
        return false;
    // Union itself passes, as its own supertype is another one; a type directly below Union is
    // refused.
    const ZuVideNode *above = type->superType();
    if (above && above->nodeId() == BaseNodeId::Union) // which has no subtypes
        return false;
    // A type without a supertype has no kind yet and may go below whatever passed the checks
    // above. Once it has one, the kind must stay: a structure can't move below an enumeration.
    const bool hasKind = subtype->superType() || subtype->nodeId() == BaseNodeId::BaseDataType;
    return !hasKind || type->type() == subtype->type();
}

const QList<UaNodeId> &DataTypeEdit::optionSetSupertypes()
{
    using enum BaseNodeId;
    static const QList<UaNodeId> types{ Byte, UInt16, UInt32, UInt64, OptionSet };
    return types;
}

void DataTypeEdit::nameDefinition(UaDataType *type)
{
    if (DaAbstractEncoding *definition = type->definition())
        definition->setNames(type->browseName(), type->symbolicName());
}

void DataTypeEdit::addDictionaries(const UaDataType *type)
{
    const quint16 namespaceIndex = type->nodeId().namespaceIndex();
    // Both states are read before anything is created, so that a dictionary that was there already
    // is not reported as added.
    const bool hadBinary = ComplexDataUtils::getBinaryDictionary(namespaceIndex);
    const bool hadXml = ComplexDataUtils::getXmlDictionary(namespaceIndex);
    if (hadBinary && hadXml)
        return;
    ZuVideNode *binary = nullptr;
    ZuVideNode *xml = nullptr;
    Instantiator::addDataTypeDictionary(namespaceIndex, &binary, &xml);
    if (!hadBinary)
        noteAdded(ZuVideNode::findNode(BaseNodeId::OpcBinaryTypeSystem), binary);
    if (!hadXml)
        noteAdded(ZuVideNode::findNode(BaseNodeId::XmlSchemaTypeSystem), xml);
    touch(namespaceIndex);
}

void DataTypeEdit::describeStructures(quint16 namespaceIndex)
{
    if (Instantiator::describeStructures(namespaceIndex))
        touch(namespaceIndex);
}

void DataTypeEdit::addEncodings(UaDataType *type)
{
    // The order matters: encodings need the dictionaries for their descriptions, and structures
    // are described once the new encodings exist.
    addDictionaries(type);
    Instantiator::addEncodingNodes(type);
    describeStructures(type->nodeId().namespaceIndex());
    touch(type);
}

void DataTypeEdit::deleteEncodings(UaDataType *type)
{
    Instantiator::deleteEncodingNodes(type);
    touch(type);
}

void DataTypeEdit::touchDictionaries(const UaDataType *type, bool isRenamed)
{
    // They name a structure where a field has it, but don't repeat what it holds.
    const bool isOtherField = isRenamed || !type->isStructure();
    // The type's subtypes are included, since their entries depend on it too. If S gets another
    // field but keeps its name, S and its subtypes are touched, but not a structure T with a field
    // of type S. If S is renamed, T is touched as well. For a type that is no structure, such as
    // an enumeration, the structures with such fields are always looked up.
    const QList<UaNodeId> subtypes = ZuVideNode::allSubTypesOf(type->nodeId(), true);
    const std::set<UaNodeId> types(subtypes.cbegin(), subtypes.cend());
    const auto isOfType
        = [&types](const DaField *field) { return types.contains(field->dataTypeId()); };
    QList<ZuVideNode *> structures;
    for (const UaNodeId &id : ZuVideNode::allSubTypesOf(BaseNodeId::Structure, false)) {
        UaDataType *structure = UaDataType::findDataType(id);
        // In a model without dictionaries there is nothing to bring up to date, so its structures
        // are left out.
        if ((types.contains(id)
             || (isOtherField
                 && std::ranges::any_of(StructureLevel::fieldsOf(structure), isOfType)))
            && UaDataType::hasDictionary(id.namespaceIndex()))
            structures.append(structure);
    }
    touchEditable(structures);
}

void DataTypeEdit::renameDescriptions(UaDataType *type, const UaQualifiedName &browseName,
                                      const QString &symbolicName)
{
    // Must run before the type takes its new names, or the comparison finds no difference and the
    // descriptions keep the old ones.
    if (browseName == type->browseName() && symbolicName == type->symbolicName())
        return;
    // A temporary structure works out the element name from both names, so the descriptions follow
    // the same naming rule as a definition. Invalid characters are replaced first.
    DaStructure renamed;
    renamed.setNames(browseName, SymbolicNameValidator().repalceInvalidChars(symbolicName));
    ZuVideNode *binary = nullptr;
    ZuVideNode *xml = nullptr;
    Instantiator::renameEncodingNodes(type, browseName, renamed.elementName(), &binary, &xml);
    // Either description may be missing. That is logged, and the other one is still noted.
    for (ZuVideNode *description : { binary, xml }) {
        Trace::writeLine(!description,
                         u"DataTypeDescription node not found when renaming structure"_s,
                         Trace::Error);
        noteChanged(description);
    }
    touch(type);
}

void DataTypeEdit::followMove(UaDataType *type, const UaNodeId &formerId)
{
    const quint16 from = formerId.namespaceIndex();
    // The type already has its new id here; the former one is known only from the parameter.
    const quint16 to = type->nodeId().namespaceIndex();
    if (from == to)
        return;

    for (ZuVideNode *property : forwardTargets(type, BaseNodeId::HasProperty)) {
        if (property->nodeId().namespaceIndex() == from)
            moveToNamespace(property, to);
    }
    // Simple types and option sets enter a dictionary only if they have encodings. The others
    // always do, so the dictionaries of the new namespace must exist before the move.
    if ((!type->isBitfield() && !type->isSimpleDataType())
        || !forwardTargets(type, BaseNodeId::HasEncoding).isEmpty()) {
        addDictionaries(type);
        Instantiator::moveStructureToNamespace(type, formerId, false);
        if (type->isHelper(BaseNodeId::Structure, {})) // also an option set
            Instantiator::completeEncodingNodes(type); // its values name one that some files lack
        Instantiator::updateExtensionObjectIdentifiers(type->nodeId());
        for (const auto dictionary :
             { ComplexDataUtils::getBinaryDictionary, ComplexDataUtils::getXmlDictionary }) {
            // Both sides of the move have changed, and a missing dictionary is skipped as null.
            noteChanged(dictionary(from));
            noteChanged(dictionary(to));
        }
    }
    // Also runs for types without encodings, and only after the move, so that it sees the
    // structures in their new namespace.
    describeStructures(to);
}

void DataTypeEdit::noteChanged(ZuVideNode *node)
{
    // Callers pass on lookup results unchecked and rely on null being ignored. Nothing stops a
    // node from being listed twice.
    if (node)
        m_lstChanged.append(node);
}
