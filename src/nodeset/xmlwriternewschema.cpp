#include "xmlwriternewschema.h"

#include "core/namespaceglobals.h"
#include "core/progress.h"
#include "core/savefile.h"
#include "core/trace.h"
#include "core/versionnumber.h"
#include "core/xmltext.h"
#include "modelfiles/exporterutils.h"
#include "nodes/zuvidenode.h"
#include "nodeset/documenthash.h"
#include "nodeset/nodeorder.h"
#include "nodeset/xmlforms.h"
#include "nodeset/xmlnodewriter.h"
#include "services/models/modeldependencies.h"
#include "services/models/modelextensions.h"
#include "services/models/modelpublisher.h"

#include <QCoreApplication>
#include <QFileInfo>

#include <algorithm>
#include <optional>

using namespace Qt::StringLiterals;

namespace {

QDomElement createRoot(QDomDocument &document)
{
    QDomElement root = document.createElement(u"UANodeSet"_s);
    root.setAttribute(u"xmlns"_s, NamespaceGlobals::Schema_OPC_NodeSet);
    root.setAttribute(u"xmlns:uax"_s, NamespaceGlobals::Schema_OPC_UA_Types);
    root.setAttribute(u"xmlns:xsi"_s, XmlForms::SchemaInstanceNamespace);
    root.setAttribute(u"xmlns:xsd"_s, XmlForms::SchemaNamespace);
    root.setAttribute(u"xmlns:ua"_s, NamespaceGlobals::Schema_Velmora_Extensions);
    document.appendChild(root);
    return root;
}

constexpr int s_indent = 4;

/// Removes the children of the root and gives the lines that they have in the file.
QByteArray takeChildren(QDomElement &root)
{
    const QString text = XmlText::fromNode(root, s_indent);
    while (root.hasChildNodes())
        root.removeChild(root.firstChild());
    const qsizetype start = text.indexOf(u'\n') + 1;
    return QStringView(text).sliced(start, text.lastIndexOf(u'<') - start).toUtf8();
}

/// The lines of the nodes follow the children that the root has.
QByteArray toText(const QDomElement &root, const QByteArray &nodes)
{
    QByteArray text = "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n"
        + XmlText::fromNode(root, s_indent).toUtf8();
    return text.insert(text.lastIndexOf('<'), nodes);
}

/// Models that nobody published in this program have known versions all the same.
ModelPublishSettings publishSettings(quint16 namespaceIndex)
{
    ModelPublishSettings settings = ModelPublisher::getSettings(namespaceIndex, {});
    if (!settings.isNull())
        return settings;
    const QString uri = UaNodeId::namespaceUri(namespaceIndex);
    if (namespaceIndex == 0) {
        settings.setVersion(u"1.03"_s);
        settings.setDate(QDateTime({ 2013, 12, 2 }, {}, Qt::UTC));
    } else if (uri == "http://opcfoundation.org/UA/DI/"_L1) {
        settings.setVersion(u"1.01"_s);
        settings.setDate(QDateTime({ 2013, 12, 2 }, {}, Qt::UTC));
    } else if (uri == "http://PLCopen.org/OpcUa/IEC61131-3/"_L1) {
        settings.setVersion(u"1.00"_s);
        settings.setDate(QDateTime({ 2010, 3, 24 }, {}, Qt::UTC));
    }
    return settings;
}

void describeModel(QDomElement model, quint16 namespaceIndex)
{
    const ModelPublishSettings settings = publishSettings(namespaceIndex);
    model.setAttribute(u"ModelUri"_s, UaNodeId::namespaceUri(namespaceIndex));
    model.setAttribute(u"Version"_s, settings.version());
    model.setAttribute(u"PublicationDate"_s, XmlForms::dateTimeToString(settings.date()));
}

/// Whether one set of default access rights holds for all these models.
bool haveEqualDefaultRights(const QList<quint16> &namespaces)
{
    const NodeAccessInfo first = ModelExtensions::defaultNodeAccessInfo(namespaces.first());
    return std::ranges::all_of(namespaces, [&](quint16 namespaceIndex) {
        const NodeAccessInfo info = ModelExtensions::defaultNodeAccessInfo(namespaceIndex);
        return info.isNull() == first.isNull() && info == first;
    });
}

/// Of all the models, each name once.
QStringList namesIn(const QList<quint16> &namespaces, QStringList (*namesInModel)(quint16))
{
    QStringList names;
    for (const quint16 namespaceIndex : namespaces)
        names += namesInModel(namespaceIndex);
    names.removeDuplicates();
    return names;
}

/// Null, with a line in the log, when one of the models is not loaded.
std::optional<QList<quint16>> loadedNamespaces(const QStringList &uris)
{
    QList<quint16> namespaces;
    for (const QString &uri : uris) {
        const int index = UaNodeId::namespaceIndex(uri);
        if (index < 0) {
            Trace::writeLine(u"No model with the namespace %1 is loaded"_s.arg(uri), Trace::Error);
            return std::nullopt;
        }
        if (!namespaces.contains(quint16(index)))
            namespaces.append(quint16(index));
    }
    return namespaces;
}

/// The base model is always the first of a file's namespaces.
QList<quint16> fileNamespaces(QList<quint16> namespaces)
{
    namespaces.removeAll(0);
    namespaces.prepend(0);
    return namespaces;
}

} // namespace

bool XmlWriterNewSchema::saveFile(const QString &fileName, const QString &namespaceUri)
{
    return saveFile(fileName, QStringList{ namespaceUri });
}

bool XmlWriterNewSchema::saveFile(const QString &fileName, const QStringList &namespaceUris)
{
    const std::optional<Content> content = contentFor(fileName, namespaceUris);
    if (!content)
        return false;
    if (m_mayReplace && QFileInfo::exists(fileName) && !hasContent(fileName, content->text)
        && !m_mayReplace())
        return true;
    const QString error = content->hash.isEmpty() ? u"the model has texts that XML cannot hold"_s
                                                  : ::saveFile(fileName, content->text);
    if (!error.isEmpty()) {
        Trace::writeLine(u"Could not write %1: %2"_s.arg(fileName, error), Trace::Error);
        return false;
    }
    Trace::writeLine(
        u"Exported %1 nodes to %2"_s.arg(QString::number(content->nodeCount), fileName),
        Trace::Info);
    return true;
}

QString XmlWriterNewSchema::digestOf(const QString &namespaceUri)
{
    const std::optional<Content> content = contentFor({}, { namespaceUri });
    return content ? content->hash : QString();
}

std::optional<XmlWriterNewSchema::Content>
XmlWriterNewSchema::contentFor(const QString &fileName, const QStringList &namespaceUris)
{
    const std::optional<QList<quint16>> namespaces = loadedNamespaces(namespaceUris);
    if (!namespaces || namespaces->isEmpty())
        return std::nullopt;

    QDomDocument document;
    QDomElement root = createRoot(document);
    m_aliases.startFile();
    XmlNodeWriter nodeWriter(document, fileNamespaces(*namespaces), &m_aliases);
    nodeWriter.setWritesDefaultRights(!haveEqualDefaultRights(*namespaces));
    const QString title = QCoreApplication::translate("XmlWriterNewSchema", "Saving model %1")
                              .arg(QFileInfo(fileName).fileName());
    QList<ZuVideNode *> nodes;
    for (const quint16 namespaceIndex : *namespaces)
        nodes += NodeOrder::nodesOf(namespaceIndex);
    const QByteArray nodeLines = writeNodes(root, nodeWriter, nodes, title);

    // What stands in front of the nodes is complete only now.
    writeAliases(root, nodeWriter);
    QDomElement modelInfo = writeExtensions(root, nodeWriter, *namespaces);
    if (std::ranges::any_of(*namespaces, ModelPublisher::isPublished))
        writeModels(root, nodeWriter, *namespaces);
    writeNamespacesUris(root, nodeWriter);

    const QString hash = DocumentHash::ofXml(toText(root, nodeLines));
    modelInfo.setAttribute(u"Hash"_s, hash);
    return Content{ toText(root, nodeLines), hash, nodes.size() };
}

QDomNode XmlWriterNewSchema::removeRedundantNamespaceAttributes(QDomDocument &document,
                                                                const QDomNode &node)
{
    // Parsed elements know their namespaces without attributes.
    const QDomDocument parsed = XmlText::toDocument(XmlText::fromNode(node));
    return document.importNode(parsed.documentElement(), true);
}

QByteArray XmlWriterNewSchema::writeNodes(QDomElement &root, XmlNodeWriter &nodeWriter,
                                          const QList<ZuVideNode *> &nodes, const QString &title)
{
    // As elements, nodes take thirty times the memory of their text.
    constexpr int nodesAtOnce = 100;
    Progress progress(title, int(nodes.size()));
    QByteArray lines;
    int written = 0;
    for (const ZuVideNode *node : nodes) {
        nodeWriter.setCurrentNamespace(node->nodeId().namespaceIndex());
        root.appendChild(nodeWriter.writeNode(node));
        progress.setValue(++written);
        if (written % nodesAtOnce == 0 || written == nodes.size())
            lines += takeChildren(root);
    }
    return lines;
}

void XmlWriterNewSchema::writeAliases(QDomElement &root, XmlNodeWriter &nodeWriter)
{
    QDomElement aliases = nodeWriter.appendElement(root, u"Aliases"_s);
    const QMap<UaNodeId, QString> &used = m_aliases.used();
    for (auto it = used.cbegin(); it != used.cend(); ++it)
        nodeWriter.appendText(aliases, u"Alias"_s, nodeWriter.namespaces().nodeIdToString(it.key()))
            .setAttribute(u"Alias"_s, it.value());
}

QDomElement XmlWriterNewSchema::writeExtensions(QDomElement &root, XmlNodeWriter &nodeWriter,
                                                const QList<quint16> &namespaces)
{
    QDomElement extensions = nodeWriter.appendElement(root, u"Extensions"_s);
    for (const quint16 namespaceIndex : namespaces) {
        for (const QDomNode &kept : ModelExtensions::extensions(namespaceIndex))
            XmlText::appendCopy(nodeWriter.appendExtension(extensions), kept);
    }
    writeNames(extensions, nodeWriter, u"User"_s,
               namesIn(namespaces, ExporterUtils::userNamesInModel));
    writeNames(extensions, nodeWriter, u"Group"_s,
               namesIn(namespaces, ExporterUtils::groupNamesInModel));
    const NodeAccessInfo defaultInfo = ModelExtensions::defaultNodeAccessInfo(namespaces.first());
    if (!defaultInfo.isNull() && haveEqualDefaultRights(namespaces)) {
        QDomElement element = nodeWriter.appendOwnExtension(extensions, u"DefaultNodeAccessInfo"_s);
        nodeWriter.setNodeAccessInfoContent(element, defaultInfo);
    }

    QDomElement extension = nodeWriter.appendExtension(extensions);
    QDomElement modelInfo = nodeWriter.appendElement(extension, u"ua:ModelInfo"_s);
    modelInfo.setAttribute(u"Tool"_s, u"Quorvane"_s);
    modelInfo.setAttribute(u"Version"_s, VersionNumber::current().toString());
    return modelInfo;
}

/// The names of users or groups; nothing when there are none.
void XmlWriterNewSchema::writeNames(QDomElement &extensions, XmlNodeWriter &nodeWriter,
                                    const QString &elementName, const QStringList &names)
{
    if (names.isEmpty())
        return;
    QDomElement list = nodeWriter.appendOwnExtension(extensions, elementName + u's');
    for (const QString &name : names)
        nodeWriter.appendText(list, elementName, name);
}

void XmlWriterNewSchema::writeModels(QDomElement &root, XmlNodeWriter &nodeWriter,
                                     const QList<quint16> &namespaces)
{
    QDomElement models = root.ownerDocument().createElement(u"Models"_s);
    root.insertBefore(models, root.firstChild());
    for (const quint16 namespaceIndex : namespaces) {
        QDomElement model = nodeWriter.appendElement(models, u"Model"_s);
        describeModel(model, namespaceIndex);
        for (const quint16 required : ModelDependencies::requiredModels(namespaceIndex))
            describeModel(nodeWriter.appendElement(model, u"RequiredModel"_s), required);
    }
}

void XmlWriterNewSchema::writeNamespacesUris(QDomElement &root, XmlNodeWriter &nodeWriter)
{
    QDomElement uris = root.ownerDocument().createElement(u"NamespaceUris"_s);
    root.insertBefore(uris, root.firstChild());
    const QList<quint16> namespaces = nodeWriter.namespaces().namespaces();
    for (qsizetype i = 1; i < namespaces.size(); ++i) {
        nodeWriter.appendText(uris, u"Uri"_s, UaNodeId::namespaceUri(namespaces.at(i)));
        root.setAttribute(u"xmlns:s%1"_s.arg(i), UaNodeId::xsdNamespaceUri(namespaces.at(i)));
    }
}
