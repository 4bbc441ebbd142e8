#include "xmlreadernewschema.h"

#include "core/batchmode.h"
#include "core/progress.h"
#include "core/trace.h"
#include "core/uavalue.h"
#include "core/usermessage.h"
#include "nodes/complexdatautils.h"
#include "nodes/modelnodes.h"
#include "nodes/zuvidenode.h"
#include "nodeset/accessrightsreader.h"
#include "nodeset/documenthash.h"
#include "nodeset/instancedeclarations.h"
#include "nodeset/namespaceglobals.h"
#include "nodeset/xmldefinitionreader.h"
#include "nodeset/xmlnodereader.h"
#include "services/modelextensions.h"
#include "services/modelinformation.h"

#include <QCoreApplication>
#include <QFileInfo>

#include <set>

using namespace Qt::StringLiterals;

namespace {

bool isVariable(const ZuVideNode *node)
{
    return node->nodeClass() & (ZuVideNode::Variable | ZuVideNode::VariableType);
}

bool isInstance(const ZuVideNode *node)
{
    return node->nodeClass() & (ZuVideNode::Object | ZuVideNode::Variable | ZuVideNode::Method);
}

/// Files hold enumeration values as plain numbers.
void restoreEnumeration(ZuVideNode *node)
{
    const UaValue number = node->value();
    if (number.type() != UaValue::Int32 || !ComplexDataUtils::isEnum(node->dataTypeId()))
        return;
    UaValue value;
    if (number.arrayType() == UaValue::Array)
        value.toListOfEnumerations(number.listOfInt32());
    else
        value.toEnumeration(number.getInt());
    node->setValue(value);
}

void restoreArrayDimension(ZuVideNode *node)
{
    const UaValue value = node->value();
    if (node->valueRank() == 1 && node->arrayDimensions().isEmpty() && !value.isNull()
        && value.arrayType() == UaValue::Array)
        node->setArrayDimension(quint32(value.arrayLength()));
}

/// A few files leave out below which node the parts of a type stand. When a single node of the
/// model has the node as its part, that one is meant.
void restoreModelParent(ZuVideNode *node)
{
    if (node->hasModelParent() || !node->hasModellingRule())
        return;
    ZuVideNode *parent = nullptr;
    for (const QPointer<UaReference> &reference : node->references()) {
        ZuVideNode *source
            = reference && reference->target() == node ? reference->source() : nullptr;
        if (!source || source->nodeId().namespaceIndex() != node->nodeId().namespaceIndex()
            || !ZuVideNode::isTypeOrSubtype(reference->referenceType(), BaseNodeId::Aggregates))
            continue;
        if (parent && parent != source)
            return;
        parent = source;
    }
    if (parent)
        node->setModelParent(parent);
}

void removeIncompleteReferences(const ZuVideNode *node)
{
    for (const QPointer<UaReference> &reference : node->references()) {
        const ZuVideNode *source = reference ? reference->source() : nullptr;
        const ZuVideNode *target = reference ? reference->target() : nullptr;
        if (!reference || (source && target))
            continue;
        const QString text = source ? u"Skipping reference from %1 (%2). Target not valid."_s
                                    : u"Skipping reference to %1 (%2). Source not valid."_s;
        Trace::writeLine(text.arg(node->browseName().name(), node->nodeId().toString()),
                         Trace::Info);
        delete reference;
    }
}

/// Collects the namespace indexes of all NodeIds inside the element.
void collectFileIndexes(const XmlElement &element, std::set<int> &indexes)
{
    const auto collect = [&indexes](const QString &text) {
        if (text.startsWith("ns="_L1))
            indexes.insert(XmlNames::fileIndexOf(text));
    };
    if (element.firstChild().isNull())
        collect(element.text());
    for (const char *name : { "NodeId", "ParentNodeId", "DataType", "ReferenceType" })
        collect(element.attribute(name));
    for (const XmlElement child : element)
        collectFileIndexes(child, indexes);
}

} // namespace

bool XmlReaderNewSchema::setFileContent(const QString &fileName)
{
    if (fileName == m_strFileName)
        return true;
    if (!readDocument(fileName, m_document))
        return false;
    m_strFileName = fileName;
    return true;
}

// --- Namespaces ---

QStringList XmlReaderNewSchema::fileNamespaceUris() const
{
    QStringList uris;
    for (const XmlElement uri : m_document.root().firstChild("NamespaceUris")) {
        if (uri.isNamed("Uri"))
            uris.append(uri.text().trimmed());
    }
    // The base model has the index 0 and is listed by few files.
    if (uris.value(0) != NamespaceGlobals::OPC_UA)
        uris.prepend(NamespaceGlobals::OPC_UA);
    return uris;
}

QList<int> XmlReaderNewSchema::ownFileIndexes() const
{
    QList<int> indexes;
    for (const XmlElement element : m_document.root()) {
        if (!XmlNodeReader::isUaNode(element))
            continue;
        const int index = XmlNames::fileIndexOf(element.attribute("NodeId"));
        if (index >= 0 && !indexes.contains(index))
            indexes.append(index);
    }
    return indexes;
}

void XmlReaderNewSchema::readNamespaceUris(const QString &fileName, QString &namespaceUri,
                                           QStringList &otherUris)
{
    if (!setFileContent(fileName))
        return;
    QStringList uris = fileNamespaceUris();
    const qsizetype own = ownFileIndexes().value(0, uris.size() > 1 ? 1 : 0);
    if (own >= uris.size())
        return;
    namespaceUri = uris.takeAt(own);
    otherUris = uris;
}

void XmlReaderNewSchema::readNamespaceUris(const QString &fileName, QStringList &namespaceUris,
                                           QStringList &otherUris)
{
    if (!setFileContent(fileName))
        return;
    const QStringList uris = fileNamespaceUris();
    QList<int> own = ownFileIndexes();
    if (own.isEmpty())
        own.append(uris.size() > 1 ? 1 : 0);
    QStringList ownUris;
    otherUris.clear();
    for (qsizetype i = 0; i < uris.size(); ++i)
        (own.contains(int(i)) ? ownUris : otherUris).append(uris.at(i));
    namespaceUris = ownUris + namespaceUris;
}

QStringList XmlReaderNewSchema::requiredNamespaceUris(const QString &fileName)
{
    if (!setFileContent(fileName))
        return {};
    const QStringList uris = fileNamespaceUris();
    std::set<int> indexes = { 0 }; // NodeIds of the base model name no namespace
    if (uris.size() > 1)
        collectFileIndexes(m_document.root(), indexes);
    const QList<int> own = ownFileIndexes();
    QStringList required;
    for (const int index : indexes) {
        if (index >= 0 && index < uris.size() && !own.contains(index))
            required.append(uris.at(index));
    }
    return required;
}

/// The namespace table stays as it is until all nodes are known to fit in.
bool XmlReaderNewSchema::checkNodeIds(const QStringList &fileUris) const
{
    QList<int> loadedIndexes;
    QStringList newUris;
    for (const QString &uri : fileUris) {
        int index = UaNodeId::namespaceIndex(uri);
        if (index < 0) {
            if (!newUris.contains(uri))
                newUris.append(uri);
            index = int(UaNodeId::namespaceNumber() + newUris.indexOf(uri));
        }
        loadedIndexes.append(index);
    }

    std::set<UaNodeId> known;
    for (const XmlElement element : m_document.root()) {
        if (!XmlNodeReader::isUaNode(element))
            continue;
        const QString text = element.attribute("NodeId").trimmed();
        const int fileIndex = XmlNames::fileIndexOf(text);
        if (fileIndex < 0 || fileIndex >= fileUris.size()) {
            Trace::writeLine(fileIndex < 0
                                 ? u"\"%1\" is no valid NodeId of a node"_s.arg(text)
                                 : u"The file lists no namespace for the NodeId %1"_s.arg(text),
                             Trace::Error);
            return false;
        }
        UaNodeId id = UaNodeId::fromXmlString(text);
        id.setNamespaceIndex(quint16(loadedIndexes.at(fileIndex)));
        if (ZuVideNode::findNode(id)) {
            Trace::writeLine(
                u"NodeId %1 is already existing in one of the loaded models"_s.arg(id.toString()),
                Trace::Info);
            return false;
        }
        if (!known.insert(id).second) {
            Trace::writeLine(
                u"There is more than one node with the NodeId %1 in the current model"_s.arg(
                    id.toString()),
                Trace::Info);
            return false;
        }
    }
    return true;
}

void XmlReaderNewSchema::registerNamespaces(const QStringList &fileUris)
{
    m_lstNamespaceMapping.clear();
    for (const QString &uri : fileUris) {
        const int index = UaNodeId::namespaceIndex(uri);
        m_lstNamespaceMapping.append(quint16(index < 0 ? UaNodeId::createNamespaces(uri) : index));
    }
    m_names = XmlNames(m_lstNamespaceMapping);

    m_lstNamespaceUris.clear();
    for (const int index : ownFileIndexes())
        m_lstNamespaceUris.append(fileUris.at(index));
    if (m_lstNamespaceUris.isEmpty())
        m_lstNamespaceUris.append(fileUris.value(1, fileUris.first()));
    m_lstNamespaceUris.removeDuplicates();
}

QList<quint16> XmlReaderNewSchema::ownNamespaces() const
{
    QList<quint16> namespaces;
    for (const QString &uri : m_lstNamespaceUris)
        namespaces.append(quint16(UaNodeId::namespaceIndex(uri)));
    return namespaces;
}

// --- Loading ---

bool XmlReaderNewSchema::readFile(const QString &fileName)
{
    if (!setFileContent(fileName))
        return false;
    const QStringList fileUris = fileNamespaceUris();
    if (!checkNodeIds(fileUris))
        return false;
    registerNamespaces(fileUris);
    m_names.parseAliases(m_document.root().firstChild("Aliases"));
    parseDocumentExtensions();
    parseNodes();

    QList<quint16> namespaces = ownNamespaces();
    std::ranges::sort(namespaces);
    for (const quint16 index : std::as_const(namespaces))
        repairModel(index);
    return true;
}

void XmlReaderNewSchema::parseNodes()
{
    std::vector<std::pair<ZuVideNode *, XmlElement>> nodes;
    const XmlNodeReader reader(m_names);
    for (const XmlElement element : m_document.root()) {
        if (XmlNodeReader::isUaNode(element))
            nodes.emplace_back(reader.parseNode(element), element);
    }

    Progress progress(QCoreApplication::translate("XmlReaderNewSchema", "Loading model %1")
                          .arg(QFileInfo(m_strFileName).fileName()),
                      int(nodes.size()));
    int done = 0;
    for (const auto &[node, element] : nodes) {
        reader.parseLinks(node, element);
        progress.setValue(++done);
    }
    for (const auto &[node, element] : nodes)
        XmlNodeReader::completeReferences(node);
    const XmlDefinitionReader definitions(m_names);
    for (const auto &[node, element] : nodes) {
        if (node->nodeClass() == ZuVideNode::DataType)
            definitions.addEncoding(element);
    }
}

void XmlReaderNewSchema::repairModel(quint16 namespaceIndex) const
{
    for (ZuVideNode *node : modelNodes(namespaceIndex)) {
        if (isVariable(node)) {
            restoreEnumeration(node);
            restoreArrayDimension(node);
        }
        if (node->nodeClass() == ZuVideNode::DataType) {
            checkStructureDefinition(node);
            checkAndUpdateEncodingNodes(node);
        }
        checkTypeDefinition(node);
        removeIncompleteReferences(node);
        if (isInstance(node))
            restoreModelParent(node);
    }
    decodeExtensionObject(namespaceIndex);
    findOverrides(namespaceIndex);
    validateDataTypesOfStructures(namespaceIndex);
    checkAndUpdateDictionaryUris(namespaceIndex);
    traceFaults(namespaceIndex);

    InstanceDeclarations declarations;
    for (ZuVideNode *node : modelNodes(namespaceIndex)) {
        if (isInstance(node))
            declarations.addInstanceDeclarationReference(node);
    }
}

// --- What the program itself adds to files ---

void XmlReaderNewSchema::parseDocumentExtensions()
{
    const QList<quint16> namespaces = ownNamespaces();
    XmlElement modelInfo;
    for (const XmlElement extension : m_document.root().firstChild("Extensions")) {
        for (const XmlElement content : extension) {
            const bool isOwn = content.isIn(NamespaceGlobals::Schema_Velmora_Extensions);
            if (content.isNamed("ModelInfo")
                && (isOwn || content.isIn(NamespaceGlobals::Schema_OPC_NodeSet))) {
                modelInfo = content;
            } else if (isOwn && content.isNamed("Users")) {
                AccessRightsReader::readUsers(content);
            } else if (isOwn && content.isNamed("Groups")) {
                AccessRightsReader::readGroups(content);
            } else if (isOwn && content.isNamed("DefaultNodeAccessInfo")) {
                const NodeAccessInfo info = AccessRightsReader::parseNodeAccessInfo(content);
                for (const quint16 index : namespaces)
                    ModelExtensions::addDefaultNodeAccessInfo(index, info);
            } else {
                ModelExtensions::addExtension(namespaces.first(), content.toDocument());
            }
        }
    }
    createModelInformation();
    readProgramInfo(modelInfo);
}

/// As for a file of another program.
void XmlReaderNewSchema::createModelInformation() const
{
    for (const quint16 index : ownNamespaces()) {
        ModelInformation information = ModelInformations::createModelInformation(index);
        information.setCreationMode(ModelInformation::XmlFileForeign);
        information.setProgramVersionXmlFile(VersionNumber::current());
        ModelInformations::setModelInformation(index, information);
    }
}

/// Notes which program wrote the file, and whether the file was changed since.
void XmlReaderNewSchema::readProgramInfo(const XmlElement &modelInfo)
{
    if (modelInfo.isNull()) {
        Trace::writeLine(u"Model was not created with Quorvane 1.3 or higher."_s, Trace::Info);
        if (!BatchMode::isActive()) {
            UserMessage::showWarning(
                QCoreApplication::translate("XmlReaderNewSchema", "Unknown source"),
                QCoreApplication::translate(
                    "XmlReaderNewSchema",
                    "XML file was not created with Quorvane 1.3. There might be inconsisties in "
                    "the model that could not be found in the consistency check."));
        }
        return;
    }
    const QString version = modelInfo.attribute("Version");
    Trace::writeLine(u"Model was created with %1 %2"_s.arg(modelInfo.attribute("Tool"), version),
                     Trace::Info);
    const bool isUnchanged
        = modelInfo.attribute("Hash") == DocumentHash::ofXml(m_document.content());
    for (const quint16 index : ownNamespaces()) {
        ModelInformation information = ModelInformations::modelInformation(index);
        information.setProgramVersionXmlFile(VersionNumber::fromString(version));
        information.setCreationMode(isUnchanged ? ModelInformation::XmlFileCreatedByTool
                                                : ModelInformation::XmlFileModified);
        ModelInformations::setModelInformation(index, information);
    }
    if (isUnchanged)
        return;
    if (!BatchMode::isActive()) {
        UserMessage::showWarning(
            QCoreApplication::translate("XmlReaderNewSchema", "Model modified"),
            QCoreApplication::translate(
                "XmlReaderNewSchema",
                "XML file was modified outside Quorvane. There might be inconsisties in the model "
                "that could not be found in the consistency check."));
    }
    Trace::writeLine(u"XML file was modified outside of Quorvane."_s, Trace::Info);
}
