/*
 * Reads NodeSet XML files, both to tell which namespaces a file holds and needs and to load its
 * nodes. The public methods go through setFileContent first, which keeps the last accepted
 * document, so that several questions about one file cost one reading. A namespace index in the
 * file is a position in the list from fileNamespaceUris, and readFile maps these positions to
 * loaded indexes before it turns a NodeId into a loaded one. Loading runs from the checks to the
 * registration of namespaces, then to aliases, extensions and nodes, and each of these steps
 * relies on what the earlier ones left in the members.
 */
#include "xmlreadernewschema.h"

#include "core/batchmode.h"
#include "core/knownfiles.h"
#include "core/namespaceglobals.h"
#include "core/progress.h"
#include "core/trace.h"
#include "core/usermessage.h"
#include "nodes/uadatatype.h"
#include "nodeset/accessrightsreader.h"
#include "nodeset/documenthash.h"
#include "nodeset/filemodelorder.h"
#include "nodeset/unsupportedcontent.h"
#include "nodeset/xmldefinitionreader.h"
#include "nodeset/xmlnodereader.h"
#include "services/models/modelextensions.h"
#include "services/models/modelinformation.h"
#include "services/models/modelpublisher.h"

#include <QFileInfo>

#include <algorithm>
#include <set>

using namespace Qt::StringLiterals;

namespace {

/// Collects the namespace indexes of all NodeIds inside the element.
void collectFileIndexes(const XmlElement &element, std::set<int> &indexes)
{
    // A text counts when it begins with "ns=" after blanks are dropped, as "ns=2;i=5" does. "i=85"
    // and alias names add nothing here: index 0 is put in by the caller, and the NodeId behind an
    // alias is met as the text of its own element in the alias table.
    const auto collect = [&indexes](const QString &text) {
        if (QStringView(text).trimmed().startsWith("ns="_L1))
            indexes.insert(XmlNames::fileIndexOf(text));
    };
    // Text is examined in elements without children, such as a reference that holds "ns=1;i=7".
    // The texts further down are reached by the recursion below.
    if (element.firstChild().isNull())
        collect(element.text());
    // These attributes can name a namespace that no text in the file mentions, such as the data
    // type of a variable.
    for (const char *name : { "NodeId", "ParentNodeId", "DataType", "ReferenceType" })
        collect(element.attribute(name));
    for (const XmlElement child : element)
        collectFileIndexes(child, indexes);
}

} // namespace

// The document is taken over without a check. setFileContent then accepts it for the same file
// name without reading the file, provided that it has a root.
XmlReaderNewSchema::XmlReaderNewSchema(const QString &fileName, const XmlDocument &document)
    : m_strFileName(fileName)
    , m_document(document)
{}

// The members change after the last check has passed, so a refused file leaves the document held
// before in place.
bool XmlReaderNewSchema::setFileContent(const QString &fileName)
{
    // Files are compared by name alone, so one that changes on disk is not read again by the same
    // reader. The root is tested as well, because a matching name does not show that a document is
    // held.
    if (fileName == m_strFileName && !m_document.root().isNull())
        return true;
    const XmlDocument document = XmlDocument::read(fileName, XmlDocument::Check::NodeSetSchema);
    if (document.state() == XmlDocument::State::Unreadable) {
        Trace::writeLine(u"Cannot open file %1"_s.arg(fileName), Trace::Info);
        return false;
    }
    if (document.state() == XmlDocument::State::Malformed) {
        Trace::writeLine(u"Cannot set XML content of file %1"_s.arg(fileName), Trace::Info);
        document.traceFault();
        return false;
    }
    // The schema also knows the elements of values, which make no NodeSet.
    if (!validate(fileName, document)
        || !document.root().isIn(NamespaceGlobals::Schema_OPC_NodeSet)) {
        Trace::writeLine(u"File %1 does not match the schema"_s.arg(fileName), Trace::Info);
        return false;
    }
    // Name and document belong together: the shortcut at the top returns the held document on the
    // strength of the name.
    m_strFileName = fileName;
    m_document = document;
    return true;
}

// --- Namespaces ---

QStringList XmlReaderNewSchema::fileNamespaceUris() const
{
    // NodeIds in the file count from the base model. A file that lists A and B yields base, A, B,
    // so "ns=2" means B. A file without a list yields the base model alone, because value(0) of an
    // empty list is an empty string and the base model is then put in front.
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

// Indexes stand in the order in which the nodes first use them: nodes in the namespaces 2, 1, 2
// give {2, 1}.
QList<int> XmlReaderNewSchema::ownFileIndexes() const
{
    QList<int> indexes;
    for (const XmlElement element : m_document.root()) {
        if (!XmlNodeReader::isUaNode(element))
            continue;
        const int index = XmlNames::fileIndexOf(element.attribute("NodeId"));
        // Negative indexes are kept out, so callers have to test the upper bound only.
        if (index >= 0 && !indexes.contains(index))
            indexes.append(index);
    }
    // A file without usable nodes stands for the first namespace it lists, which has index 1 after
    // the base model, or for the base model when it lists no other. This keeps first() allowed for
    // callers.
    if (indexes.isEmpty())
        indexes.append(fileNamespaceUris().size() > 1 ? 1 : 0);
    return indexes;
}

// Both results stay as they were when the file is refused or its first index lies outside the
// list. Otherwise, with base, A, B and a first node in namespace 2, the result is B, and base and
// A go to the other list.
void XmlReaderNewSchema::readNamespaceUris(const QString &fileName, QString &namespaceUri,
                                           QStringList &otherUris)
{
    if (!setFileContent(fileName))
        return;
    QStringList uris = fileNamespaceUris();
    const qsizetype own = ownFileIndexes().first();
    if (own >= uris.size())
        return;
    namespaceUri = uris.takeAt(own);
    otherUris = uris;
}

// The first list grows at its front, while the second is replaced. If the caller passes {X} and
// the file has nodes in A and B, with B building on A, the first list becomes {A, B, X}.
void XmlReaderNewSchema::readNamespaceUris(const QString &fileName, QStringList &namespaceUris,
                                           QStringList &otherUris)
{
    if (!setFileContent(fileName))
        return;
    const QStringList uris = fileNamespaceUris();
    QList<int> own = ownFileIndexes();
    // A node may carry an index that the file does not list. Such an index has no URI, so it is
    // dropped before the lookup.
    own.removeIf([&uris](int index) { return index >= uris.size(); });
    // Sorting first makes the input of FileModelOrder independent of the order of the nodes in the
    // file.
    std::ranges::sort(own);
    if (own.size() > 1)
        own = FileModelOrder(m_document.root()).sorted(own);
    QStringList ownUris;
    for (const int index : std::as_const(own))
        ownUris.append(uris.value(index));
    namespaceUris = ownUris + namespaceUris;
    otherUris.clear();
    for (qsizetype i = 0; i < uris.size(); ++i) {
        if (!own.contains(int(i)))
            otherUris.append(uris.at(i));
    }
}

QStringList XmlReaderNewSchema::requiredNamespaceUris(const QString &fileName)
{
    if (!setFileContent(fileName))
        return {};
    const QStringList uris = fileNamespaceUris();
    std::set<int> indexes = { 0 }; // NodeIds of the base model name no namespace
    // With a single URI the base model is the sole namespace, and its index is in the set already,
    // so the walk through the whole document can be spared.
    if (uris.size() > 1)
        collectFileIndexes(m_document.root(), indexes);
    const QList<int> own = ownFileIndexes();
    QStringList required;
    // The set is sorted, so the result follows the order of the file's own list. With base, A, B,
    // nodes in A and references to "ns=2", the indexes are {0, 1, 2}, and base and B are required.
    // A file that holds nodes of the base model does not require it.
    for (const int index : indexes) {
        if (index >= 0 && index < uris.size() && !own.contains(index))
            required.append(uris.at(index));
    }
    return required;
}

// Gives one entry for each node element in document order, which parseNodes relies on when it
// pairs ids with elements by position. m_names must hold the mapping of this file before the call.
QList<UaNodeId> XmlReaderNewSchema::nodeIds() const
{
    QList<UaNodeId> ids;
    for (const XmlElement element : m_document.root()) {
        if (XmlNodeReader::isUaNode(element))
            ids.append(m_names.nodeIdFromString(element.attribute("NodeId")));
    }
    return ids;
}

// --- Loading ---

bool XmlReaderNewSchema::readFile(const QString &fileName)
{
    if (!setFileContent(fileName))
        return false;
    KnownFiles::remember(fileName, m_document.content());
    const QStringList fileUris = fileNamespaceUris();
    // The order matters: XmlNames needs the mapping, and nodeIds needs XmlNames to give loaded
    // ids. An empty mapping means that the file can't be loaded.
    m_lstNamespaceMapping = namespaceMapping(fileUris);
    if (m_lstNamespaceMapping.isEmpty())
        return false;
    m_names = XmlNames(m_lstNamespaceMapping);
    // The ids are checked before namespaces are registered and nodes are made, so a collision is
    // found while the model is still untouched.
    const QList<UaNodeId> ids = nodeIds();
    if (!checkNodeIds(ids))
        return false;
    registerNamespaces(fileUris);
    // at() needs indexes that lie inside the file's list.
    for (const int index : ownFileIndexes())
        m_lstNamespaceUris.append(fileUris.at(index));
    // A namespace that is in the list already keeps its earlier place.
    m_lstNamespaceUris.removeDuplicates();
    // Aliases must be known before parseNodes hands m_names to the node reader, because references
    // and data types may be written as aliases.
    m_names.parseAliases(m_document.root());
    parseDocumentExtensions();
    parseNodes(ids);
    UnsupportedContent::trace(m_document.root());
    repairModels();
    // This has to follow parseNodes, since the metadata objects are themselves nodes of the file.
    traceLostVersions();
    return true;
}

/// A model keeps its version and date in its metadata object.
void XmlReaderNewSchema::traceLostVersions() const
{
    for (const XmlElement model : m_document.root().firstChild("Models")) {
        const QString uri = model.attribute("ModelUri");
        // A model with neither attribute has nothing to lose. Models listed merely as requirements
        // are passed over too, as their URIs are not among the loaded ones.
        const bool isDated = model.hasAttribute("Version") || model.hasAttribute("PublicationDate");
        if (!isDated || !m_lstNamespaceUris.contains(uri)
            || ModelPublisher::isPublished(quint16(UaNodeId::namespaceIndex(uri))))
            continue;
        Trace::writeLine(
            tr("The version and publication date of %1 are left out: the file has no metadata "
               "object for them. \"Publish Model...\" makes one.")
                .arg(uri),
            Trace::Info);
    }
}

// Works in passes over the same nodes. All nodes exist before the first link is read, so a
// reference may point to a node further down in the file. References are completed after all links
// are read, and encodings are added last.
void XmlReaderNewSchema::parseNodes(const QList<UaNodeId> &ids)
{
    // Two steps are planned for each node, one for making it and one for its links: three nodes
    // give a range of 6. The later passes are not counted.
    Progress progress(tr("Loading model %1").arg(QFileInfo(m_strFileName).fileName()),
                      int(ids.size() * 2));
    int done = 0;
    const XmlNodeReader reader(m_names);
    std::vector<std::pair<ZuVideNode *, XmlElement>> nodes;
    for (const XmlElement element : m_document.root()) {
        if (!XmlNodeReader::isUaNode(element))
            continue;
        // "done" is also the position of the id that belongs to this element, so it may grow only
        // after the call, and the filter above must stay the same as in nodeIds.
        nodes.emplace_back(reader.parseNode(element, ids.at(done)), element);
        progress.setValue(++done);
    }
    for (const auto &[node, element] : nodes) {
        reader.parseLinks(node, element);
        progress.setValue(++done);
    }
    for (const auto &[node, element] : nodes)
        XmlNodeReader::completeReferences(node);
    const XmlDefinitionReader definitions(m_names);
    // The test of the node class is what permits the cast to UaDataType.
    for (const auto &[node, element] : nodes) {
        if (node->nodeClass() == ZuVideNode::DataType)
            definitions.addEncoding(static_cast<UaDataType *>(node), element);
    }
}

// --- What the program itself adds to files ---

void XmlReaderNewSchema::parseDocumentExtensions()
{
    // Default access rights go to all own namespaces, whereas content that is not recognized is
    // kept with the first one alone. If ModelInfo occurs more than once, the last one counts.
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
                ModelExtensions::addExtension(namespaces.first(),
                                              XmlNodeReader::parseExtension(content));
            }
        }
    }
    // Marks the models as foreign before ModelInfo is looked at. readProgramInfo then changes the
    // records made here, and without a ModelInfo they stay as they are.
    createModelInformation();
    if (modelInfo.isNull())
        showUnknownSource();
    else
        readProgramInfo(modelInfo);
}

/// As for a file of another program.
void XmlReaderNewSchema::createModelInformation() const
{
    for (const quint16 index : ownNamespaces()) {
        ModelInformation information = ModelInformations::createModelInformation(index);
        information.setCreationMode(ModelInformation::XmlFileForeign);
        information.setProgramVersionXmlFile(VersionNumber::current());
        information.setInheritedRecord({});
        ModelInformations::setModelInformation(index, information);
    }
}

// The log gets its line in batch mode too, but a window would wait for a user who is not there.
void XmlReaderNewSchema::showUnknownSource()
{
    Trace::writeLine(u"Model was not created with Quorvane 1.3 or higher."_s, Trace::Info);
    if (!BatchMode::isActive())
        UserMessage::showWarning(
            tr("Unknown source"),
            tr("XML file was not created with Quorvane 1.3. There might be inconsisties in "
               "the model that could not be found in the consistency check."));
}

/// Notes which program wrote the file, and whether the file was changed since.
void XmlReaderNewSchema::readProgramInfo(const XmlElement &modelInfo)
{
    const QString version = modelInfo.attribute("Version");
    Trace::writeLine(u"Model was created with %1 %2"_s.arg(modelInfo.attribute("Tool"), version),
                     Trace::Info);
    // The stored hash is compared with one computed from the content just read. Any difference
    // turns the creation mode into "modified" for all own namespaces.
    const bool isUnchanged
        = modelInfo.attribute("Hash") == DocumentHash::ofXml(m_document.content());
    for (const quint16 index : ownNamespaces()) {
        // The record is changed as a local object and takes effect when it is set again below.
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
            tr("Model modified"),
            tr("XML file was modified outside Quorvane. There might be inconsisties in the model "
               "that could not be found in the consistency check."));
    }
    Trace::writeLine(u"XML file was modified outside of Quorvane."_s, Trace::Info);
}
