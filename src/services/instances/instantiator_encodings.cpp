#include "core/namespaceglobals.h"
#include "core/openproject.h"
#include "nodes/complexdatautils.h"
#include "nodes/formernodeids.h"
#include "nodes/forwardreferences.h"
#include "nodes/nodesofmodel.h"
#include "nodes/uadatatype.h"
#include "services/edits/nodedeletion.h"
#include "services/instances/instantiator.h"

using namespace Qt::StringLiterals;

namespace {

void setName(ZuVideNode *node, const QString &name, quint16 namespaceIndex)
{
    node->setBrowseName(UaQualifiedName(name, namespaceIndex));
    node->setDisplayName(UaLocalizedText(name, QString()));
}

void makeReadable(ZuVideNode *variable)
{
    variable->setAccessLevel(1);
    variable->setUserAccessLevel(1);
    variable->setValueRank(-1);
    variable->setHistorizing(false);
}

QString dictionaryName(quint16 namespaceIndex)
{
    const OpenProject *project = OpenProject::current();
    for (const QString &variable : { u"NamespaceName"_s, u"Namespace"_s }) {
        const QString name = project ? project->modelVariable(variable, namespaceIndex) : QString();
        if (!name.isEmpty())
            return name;
    }
    return u"TypeDictionary"_s;
}

/// The property has the declaration of its type system.
ZuVideNode *createDictionary(BaseNodeId typeSystem, quint16 namespaceIndex, const QString &uri,
                             const UaNodeId &uriDeclaration)
{
    const QString name = dictionaryName(namespaceIndex);
    ZuVideNode *system = ZuVideNode::findNode(typeSystem);
    ZuVideNode *dictionary = system
        ? Instantiator::createInstance(system, BaseNodeId::DataTypeDictionaryType, namespaceIndex,
                                       false, BaseNodeId::HasComponent, name)
        : nullptr;
    if (!dictionary)
        return nullptr;
    setName(dictionary, name, namespaceIndex);
    dictionary->setDescription(UaLocalizedText(
        u"Collects the data type descriptions of %1"_s.arg(UaNodeId::namespaceUri(namespaceIndex)),
        QString()));
    makeReadable(dictionary);

    addNamespaceUri(dictionary, uriDeclaration, uri);
    return dictionary;
}

ZuVideNode *createNode(ZuVideNode::NodeClass nodeClass, const UaQualifiedName &name,
                       const ZuVideNode *parent, quint16 namespaceIndex, BaseNodeId typeId)
{
    const UaNodeId id = FormerNodeIds::findOrNext(parent ? parent->nodeId() : UaNodeId(),
                                                  namespaceIndex, nodeClass, name.name());
    ZuVideNode *node = ZuVideNode::createInstance(nodeClass, id);
    if (const ZuVideNode *type = ZuVideNode::findNode(typeId))
        ZuVideNode::copy(type, node);
    node->setTypeDefinitionId(typeId);
    setName(node, name.name(), name.namespaceIndex());
    return node;
}

ZuVideNode *addDataTypeEncoding(const QString &name, ZuVideNode *dataType)
{
    ZuVideNode *encoding
        = createNode(ZuVideNode::Object, { name, 0 }, dataType, dataType->nodeId().namespaceIndex(),
                     BaseNodeId::DataTypeEncodingType);
    encoding->setEventNotifier(0);
    Instantiator::addReference(dataType, encoding, BaseNodeId::HasEncoding);
    return encoding;
}

ZuVideNode *addDataTypeEncodingBinary(ZuVideNode *dataType)
{
    ZuVideNode *encoding = addDataTypeEncoding(u"Default Binary"_s, dataType);
    encoding->setSymbolicName(u"DefaultBinary"_s);
    return encoding;
}

ZuVideNode *addDataTypeEncodingXml(ZuVideNode *dataType)
{
    ZuVideNode *encoding = addDataTypeEncoding(u"Default XML"_s, dataType);
    encoding->setSymbolicName(u"DefaultXml"_s);
    return encoding;
}

void addDataTypeDescription(ZuVideNode *dictionary, ZuVideNode *encoding, const QString &name,
                            const QString &value)
{
    const quint16 namespaceIndex = encoding->nodeId().namespaceIndex();
    ZuVideNode *description = createNode(ZuVideNode::Variable, { name, namespaceIndex }, dictionary,
                                         namespaceIndex, BaseNodeId::DataTypeDescriptionType);
    description->setDescription({});
    makeReadable(description);
    description->setValue(UaValue(value));
    Instantiator::addReference(dictionary, description, BaseNodeId::HasComponent);
    description->setModelParent(dictionary);
    Instantiator::addReference(encoding, description, BaseNodeId::HasDescription);
}

/// Where the XML Schema of a model describes a data type.
QString xmlPath(const QString &name)
{
    return u"//xs:element[@name='%1']"_s.arg(name);
}

/// False when there are none.
bool addMissingEncodings(ZuVideNode *dataType)
{
    const quint16 index = dataType->nodeId().namespaceIndex();
    const QString name = dataType->browseName().name();
    bool isCompleted = false;
    const auto complete = [&](const QString &encodingName, auto addEncoding, ZuVideNode *dictionary,
                              const QString &value) {
        ZuVideNode *encoding
            = forwardTarget(dataType, BaseNodeId::HasEncoding, { encodingName, 0 });
        isCompleted |= !encoding;
        if (!encoding)
            encoding = addEncoding(dataType);
        if (!dictionary || encoding->nodeId().namespaceIndex() != index
            || !forwardTargets(encoding, BaseNodeId::HasDescription).isEmpty())
            return;
        addDataTypeDescription(dictionary, encoding, name, value);
        isCompleted = true;
    };
    complete(u"Default Binary"_s, addDataTypeEncodingBinary,
             ComplexDataUtils::getBinaryDictionary(index), name);
    complete(u"Default XML"_s, addDataTypeEncodingXml, ComplexDataUtils::getXmlDictionary(index),
             xmlPath(static_cast<UaDataType *>(dataType)->elementName()));
    return isCompleted;
}

void renameDescription(const ZuVideNode *dictionary, const UaQualifiedName &oldName,
                       const UaQualifiedName &newName, const QString &value, ZuVideNode **renamed)
{
    if (!dictionary)
        return;
    for (const QPointer<UaReference> &reference : dictionary->references()) {
        ZuVideNode *description = reference->target();
        if (!description || description == dictionary || description->browseName() != oldName)
            continue;
        setName(description, newName.name(), newName.namespaceIndex());
        description->setValue(UaValue(value));
        *renamed = description;
        return;
    }
}

} // namespace

void addNamespaceUri(ZuVideNode *dictionary, const UaNodeId &declaration, const QString &uri)
{
    ZuVideNode *property = Instantiator::createInstance(dictionary, BaseNodeId::PropertyType,
                                                        dictionary->nodeId().namespaceIndex(),
                                                        false, {}, u"NamespaceUri"_s);
    if (!property)
        return;
    property->setModelParent(dictionary);
    property->setInstanceDeclarationNodeId(declaration);
    setName(property, u"NamespaceUri"_s, 0);
    property->setDescription({});
    makeReadable(property);
    property->setDataTypeId(BaseNodeId::String);
    property->setValue(UaValue(uri));
}

void Instantiator::addDataTypeDictionary(quint16 namespaceIndex, ZuVideNode **binaryDictionary,
                                         ZuVideNode **xmlDictionary)
{
    const QString uri = UaNodeId::namespaceUri(namespaceIndex);
    if (!UaDataType::ms_lstNamespaces.contains(uri))
        UaDataType::ms_lstNamespaces.append(uri);

    *binaryDictionary = ComplexDataUtils::getBinaryDictionary(namespaceIndex);
    if (!*binaryDictionary)
        *binaryDictionary = createDictionary(BaseNodeId::OpcBinaryTypeSystem, namespaceIndex, uri,
                                             UaNodeId(7619, 0));
    *xmlDictionary = ComplexDataUtils::getXmlDictionary(namespaceIndex);
    if (!*xmlDictionary)
        *xmlDictionary
            = createDictionary(BaseNodeId::XmlSchemaTypeSystem, namespaceIndex,
                               NamespaceGlobals::typesNamespace(namespaceIndex), UaNodeId(107, 0));
}

void Instantiator::addEncodingNodes(ZuVideNode *dataType)
{
    ZuVideNode *binaryDictionary = nullptr;
    ZuVideNode *xmlDictionary = nullptr;
    addDataTypeDictionary(dataType->nodeId().namespaceIndex(), &binaryDictionary, &xmlDictionary);
    addMissingEncodings(dataType);
}

bool Instantiator::completeEncodingNodes(ZuVideNode *dataType)
{
    if (dataType->isAbstract() && forwardTargets(dataType, BaseNodeId::HasEncoding).isEmpty())
        return false;
    return addMissingEncodings(dataType);
}

bool Instantiator::describeStructures(quint16 namespaceIndex)
{
    if (!ComplexDataUtils::getBinaryDictionary(namespaceIndex)
        && !ComplexDataUtils::getXmlDictionary(namespaceIndex))
        return false;
    bool isCompleted = false;
    for (ZuVideNode *node : nodesOfModel(namespaceIndex)) {
        const auto *type = dynamic_cast<const UaDataType *>(node);
        if (type && type->isHelper(BaseNodeId::Structure, {}) && completeEncodingNodes(node))
            isCompleted = true;
    }
    return isCompleted;
}

void Instantiator::renameEncodingNodes(ZuVideNode *dataType, const UaQualifiedName &browseName,
                                       const QString &elementName, ZuVideNode **binaryDescription,
                                       ZuVideNode **xmlDescription)
{
    const quint16 index = dataType->nodeId().namespaceIndex();
    renameDescription(ComplexDataUtils::getBinaryDictionary(index), dataType->browseName(),
                      browseName, browseName.name(), binaryDescription);
    renameDescription(ComplexDataUtils::getXmlDictionary(index), dataType->browseName(), browseName,
                      xmlPath(elementName), xmlDescription);
}

bool Instantiator::correctDescriptions(const UaDataType *dataType)
{
    const std::pair<QString, QString> values[]{
        { u"Default Binary"_s, dataType->browseName().name() },
        { u"Default XML"_s, xmlPath(dataType->elementName()) },
    };
    bool isCorrected = false;
    for (const auto &[name, value] : values) {
        const ZuVideNode *encoding = forwardTarget(dataType, BaseNodeId::HasEncoding, { name, 0 });
        for (ZuVideNode *description : encoding
                 ? forwardTargets(encoding, BaseNodeId::HasDescription)
                 : QList<ZuVideNode *>()) {
            if (description->value().getString() == value)
                continue;
            description->setValue(UaValue(value));
            isCorrected = true;
        }
    }
    return isCorrected;
}

void Instantiator::deleteEncodingNodes(UaDataType *dataType)
{
    QList<QPointer<ZuVideNode>> nodes;
    for (ZuVideNode *encoding : forwardTargets(dataType, BaseNodeId::HasEncoding)) {
        nodes.append(encoding);
        for (ZuVideNode *description : forwardTargets(encoding, BaseNodeId::HasDescription))
            nodes.append(description);
    }
    NodeDeletion::deleteNodes(nodes);
}
