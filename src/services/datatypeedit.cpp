/*
 * Carries the consequences of an edited data type over to the nodes that depend on it: its
 * definition, encodings, descriptions, type dictionaries and properties. Each operation also
 * records which nodes were added or changed and which models were touched. Renaming descriptions
 * has to happen while the type still has its old names, whereas followMove expects the type to
 * have its new id already.
 */
#include "datatypeedit.h"

#include "core/daabstractencoding.h"
#include "core/trace.h"
#include "nodes/complexdatautils.h"
#include "nodes/forwardreferences.h"
#include "nodes/uadatatype.h"
#include "services/instantiator.h"
#include "services/nameddatatypes.h"

using namespace Qt::StringLiterals;

// Returns at the first hit, so the result is the lowest namespace only as long as allNodes() goes
// through the namespaces in ascending order. The type's mention of itself does not count, and
// 0xFFFF means that no other node names it.
quint16 DataTypeEdit::lowestNamespaceUsing(const UaDataType *type)
{
    const UaNodeId typeId = type->nodeId();
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        if (node && node != type && namedDataTypes(node).contains(typeId))
            return node->nodeId().namespaceIndex();
    }
    return 0xFFFF;
}

void DataTypeEdit::nameDefinition(UaDataType *type)
{
    DaAbstractEncoding *definition = type->definition();
    if (!definition)
        return;
    definition->setName(type->browseName());
    if (type->symbolicName() != type->browseName().name())
        definition->setSymbolicName(type->symbolicName());
}

void DataTypeEdit::addDictionaries(const UaDataType *type)
{
    const quint16 namespaceIndex = type->nodeId().namespaceIndex();
    // Noted before the call below, after which an old dictionary can't be told from a new one. If
    // only the XML dictionary was missing, only that one is reported as added.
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

void DataTypeEdit::addEncodings(UaDataType *type)
{
    // The descriptions of the encodings lie in the dictionaries, which therefore have to exist
    // first.
    addDictionaries(type);
    Instantiator::addEncodingNodes(type);
    touch(type);
}

void DataTypeEdit::deleteEncodings(UaDataType *type)
{
    Instantiator::deleteEncodingNodes(type);
    touch(type);
}

void DataTypeEdit::renameDescriptions(UaDataType *type, const UaQualifiedName &browseName,
                                      const QString &symbolicName)
{
    // Compares with the names the type has now. Once the type is renamed, this would return early
    // and leave the descriptions with their old names.
    if (browseName == type->browseName() && symbolicName == type->symbolicName())
        return;
    ZuVideNode *binary = nullptr;
    ZuVideNode *xml = nullptr;
    Instantiator::renameEncodingNodes(type, browseName, symbolicName, &binary, &xml);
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
    const quint16 to = type->nodeId().namespaceIndex();
    if (from == to)
        return;

    // Properties in the former namespace go along; on a move from 2 to 4, one in namespace 0 stays
    // where it is.
    for (ZuVideNode *property : forwardTargets(type, BaseNodeId::HasProperty)) {
        if (property->nodeId().namespaceIndex() == from)
            moveToNamespace(property, to);
    }
    // Simple types and option sets without encodings have no entry in a dictionary, so none is
    // created in the new namespace for them.
    if ((type->isBitfield() || type->isSimpleDataType())
        && forwardTargets(type, BaseNodeId::HasEncoding).isEmpty())
        return;

    addDictionaries(type);
    Instantiator::moveStructureToNamespace(type, formerId, false);
    Instantiator::updateExtensionObjectIdentifiers(type->nodeId());
    // The description leaves one dictionary and enters the other, so both models have changes. A
    // dictionary that does not exist comes back as null, which noteChanged ignores.
    for (const auto dictionary :
         { ComplexDataUtils::getBinaryDictionary, ComplexDataUtils::getXmlDictionary }) {
        noteChanged(dictionary(from));
        noteChanged(dictionary(to));
    }
}

void DataTypeEdit::noteChanged(ZuVideNode *node)
{
    if (node)
        m_lstChanged.append(node);
}
