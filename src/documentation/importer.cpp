/*
 * Reads a documentation file line by line through the base class, whose callbacks here resolve
 * names such as "prefix::Type::Member" to loaded nodes. The new texts are first collected in two
 * maps, one keyed by node id and one by method and argument name. A class or member entry sets
 * m_pNode and m_iEntryNamespace, and the parameters and unqualified names that follow depend on
 * both. Only when the file has been read to its end does attachDocumentation() hand the collected
 * objects to the model, so a failed import leaves the nodes as they were.
 */
#include "importer.h"

#include "core/changevalues.h"
#include "core/trace.h"
#include "core/uaargument.h"
#include "core/uaextensionobject.h"
#include "documentation/nodedocumentation.h"
#include "documentation/paragraph.h"
#include "documentation/see.h"
#include "documentation/text.h"
#include "nodes/zuvidenode.h"

#include <QFile>
#include <QTextStream>

using namespace Qt::StringLiterals;

namespace NodeDocumentation {

namespace {

// A method may lack either property, so the list holds up to two nodes, with the inputs first. The
// names are looked up in namespace 0, where OPC UA defines them.
QList<ZuVideNode *> argumentProperties(const ZuVideNode *method)
{
    QList<ZuVideNode *> properties;
    for (const QString &name : { u"InputArguments"_s, u"OutputArguments"_s }) {
        if (ZuVideNode *property = method->getProperty(UaQualifiedName(name, 0)))
            properties.append(property);
    }
    return properties;
}

// The type is tested first, so argument() is only asked of an object that holds one.
bool isArgument(const UaExtensionObject &object, const QString &name)
{
    return object.type() == UaExtensionObject::Argument && object.argument().name() == name;
}

// Looks for the name among the inputs and outputs of the method. The method is null when its entry
// was skipped, and that is logged here. A node of another class is refused silently, because
// startNewParam() then logs the refusal.
bool isArgumentNameValid(const ZuVideNode *method, const QString &name)
{
    if (!method) {
        Trace::writeLine(u"Warning: No method found for argument %1"_s.arg(name), Trace::Info);
        return false;
    }
    if (method->nodeClass() != ZuVideNode::Method)
        return false;
    for (const ZuVideNode *property : argumentProperties(method)) {
        for (const UaExtensionObject &object : property->value().listOfExtensionObjects()) {
            if (isArgument(object, name))
                return true;
        }
    }
    return false;
}

void addArgumentDocumentation(const ZuVideNode *method, const QString &name,
                              std::unique_ptr<NodeDocumentation> documentation)
{
    // Taken before the first match releases the pointer, because a second match is rebuilt from
    // this text. With "Handle" as both input and output, the input gets the original and the
    // output a parsed copy.
    const QString text = documentation->toString();
    for (ZuVideNode *property : argumentProperties(method)) {
        UaValue value = property->value();
        const auto document = [&](UaExtensionObject &object) {
            if (!isArgument(object, name))
                return false;
            // An output argument with the name of an input argument gets a copy.
            if (!documentation)
                documentation = NodeDocumentation::fromString(text);
            // The argument is changed outside its object and put back with setArgument();
            // release() ends the ownership held here.
            UaArgument argument = object.argument();
            argument.setDocumentation(documentation.release());
            object.setArgument(argument);
            return true;
        };
        // The lambda changes the local value, so the property sees the result only through
        // setValue(). A property without a matching argument is not written.
        if (changeOwnObjects(value, document))
            property->setValue(value);
    }
}

} // namespace

Importer::Importer() = default;
Importer::~Importer() = default;

bool Importer::import(const QString &fileName, const QMap<QString, quint16> &prefixes)
{
    Trace::writeLine(u"Importing documentation %1..."_s.arg(fileName), Trace::Info);
    start(prefixes);
    // The index must be complete before the first line is read, since the callbacks search it.
    // Several nodes of a namespace can share a browse name, and the first one listed is kept.
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        const std::pair key(node->nodeId().namespaceIndex(), node->browseName().name());
        if (!m_mapNodesByName.contains(key))
            m_mapNodesByName.insert(key, node);
    }

    if (!readFile(fileName)) {
        Trace::writeLine(u"Importing documentation %1 failed."_s.arg(fileName), Trace::Error);
        return false;
    }
    attachDocumentation();
    Trace::writeLine(u"Documentation %1 imported"_s.arg(fileName), Trace::Info);
    return true;
}

bool Importer::readFile(const QString &fileName)
{
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly | QIODevice::Text))
        return false;

    QTextStream stream(&file);
    int lineNumber = 0;
    while (!stream.atEnd()) {
        if (!processLine(stream.readLine(), ++lineNumber))
            return false;
    }
    finish();
    // An empty file counts as a failure. The error is checked after the loop, because a failed
    // read can end it just as the end of the file does.
    return lineNumber > 0 && file.error() == QFile::NoError;
}

// Moves the collected documentation into the model. It must run only after a complete read, as it
// replaces what the nodes had before.
void Importer::attachDocumentation()
{
    createGroups();
    for (auto &[nodeId, documentation] : m_mapNodes) {
        ZuVideNode *node = ZuVideNode::findNode(nodeId);
        // The node keeps a plain pointer, so the old object has to go before setDocumentation()
        // overwrites it. The new one leaves the map through release().
        delete node->documentation();
        node->setDocumentation(documentation.release());
    }
    // startNewParam() stored only what isArgumentNameValid() accepted, so the method is not null
    // here.
    for (auto &[argument, documentation] : m_mapArguments) {
        addArgumentDocumentation(argument.methodNode(), argument.argumentName(),
                                 std::move(documentation));
    }
}

// Splits at each "\ref": "See \ref P::Pump" gives the plain text "See ", then a link to the node,
// then a plain text with what remains. The last plain text is added even if it is empty.
std::vector<std::unique_ptr<Text>> Importer::splitText(QString text)
{
    std::vector<std::unique_ptr<Text>> texts;
    for (qsizetype ref = text.indexOf("\\ref"_L1); ref >= 0; ref = text.indexOf("\\ref"_L1)) {
        texts.push_back(std::make_unique<PlainText>(text.left(ref)));
        // Cutting off the four characters of "\ref" lets the next search move on. A name that
        // leads to no node adds no link, and the search continues in the remaining text.
        text = text.mid(ref + 4).trimmed();
        if (ZuVideNode *node = findNode(refNodeText(text))) {
            auto link = std::make_unique<LinkText>();
            link->setBaseNode(node);
            texts.push_back(std::move(link));
        }
    }
    texts.push_back(std::make_unique<PlainText>(text));
    return texts;
}

void Importer::startNewClass(const QString &name)
{
    const QStringList parts = name.split("::"_L1);
    if (parts.size() == 2) {
        startNodeEntry(State::TypeEntry, findNode(parts.at(0), parts.at(1)), parts.at(0));
        return;
    }
    const QString message = u"Argument %1 not valid for class. There must be exactly one \"::\""_s;
    Trace::writeLine(message.arg(name), Trace::Info);
    // A malformed name still opens an entry, without a node. Otherwise m_pNode would keep pointing
    // to the previous node and later parameters would attach to it.
    startNodeEntry(State::TypeEntry, nullptr, parts.at(0));
}

void Importer::startNewMember(const QString &name)
{
    const QStringList parts = name.split("::"_L1);
    // value() tolerates a name with fewer than three parts, where at() would assert. The at(0)
    // below is valid because split() returns at least one part.
    ZuVideNode *node = findNode(parts.value(0), parts.value(1), parts.value(2));
    if (!node)
        Trace::writeLine(u"Warning: Member %1 not found in model"_s.arg(name), Trace::Info);
    startNodeEntry(State::MemberEntry, node, parts.at(0));
}

void Importer::startNewParam(const QString &name)
{
    QString rest = name;
    const QString argumentName = refNodeText(rest);
    if (isArgumentNameValid(m_pNode, argumentName)) {
        // Elements of a std::map stay in place, so the pointer given to setDocumentation()
        // survives later insertions. Documenting the same argument again replaces the earlier
        // text.
        auto &documentation = m_mapArguments[ArgumentDescription(m_pNode, argumentName)];
        documentation = std::make_unique<NodeDocumentation>();
        setDocumentation(documentation.get());
        if (!rest.isEmpty()) { // until a text below replaces it
            documentation->setBrief(std::make_unique<Paragraph>());
            documentation->brief()->setTexts(splitText(rest.trimmed()));
        }
        return;
    }
    // Without a node, isArgumentNameValid() has already logged the reason.
    if (m_pNode) {
        const QString message = u"Argument %1 not valid for %2"_s;
        Trace::writeLine(message.arg(argumentName, m_pNode->browseName().name()), Trace::Error);
    }
    skipEntry();
}

bool Importer::isGroupNameValid(const QString &name) const
{
    const QStringList parts = name.split("::"_L1);
    if (parts.size() != 2)
        return false;
    const bool known = prefixes().contains(parts.at(0).trimmed());
    const QString message = u"Prefix for %1 not valid for group name"_s;
    Trace::writeLine(!known, message.arg(parts.at(0)), Trace::Info);
    return known;
}

// A name without a prefix belongs to the namespace of the current entry: "Speed" below a node of
// namespace 3 becomes "Speed" in namespace 3. An unknown prefix or more than two parts give a
// default name.
UaQualifiedName Importer::qualifiedNameFromName(const QString &name) const
{
    const QStringList parts = name.split("::"_L1);
    if (parts.size() == 1)
        return UaQualifiedName(name, m_iEntryNamespace);
    const auto prefix = prefixes().constFind(parts.at(0).trimmed());
    if (parts.size() != 2 || prefix == prefixes().cend())
        return {};
    return UaQualifiedName(parts.at(1), *prefix);
}

std::unique_ptr<See> Importer::parseSee(const QString &name)
{
    ZuVideNode *node = findNode(name);
    return node ? std::make_unique<See>(node) : nullptr;
}

void Importer::addMapping(const QString &prefix, const QString &namespaceUri)
{
    // A URI without a loaded model becomes an index that no node has.
    setPrefix(prefix, static_cast<quint16>(UaNodeId::namespaceIndex(namespaceUri)));
}

// Makes the node the target of the lines that follow. A second entry for the same node replaces
// the documentation collected by the first.
void Importer::startNodeEntry(State state, ZuVideNode *node, const QString &prefix)
{
    setEntryState(state);
    m_pNode = node;
    if (!node) {
        // The namespace is set for a skipped entry too, so unqualified names do not resolve in
        // that of the previous entry. An unknown prefix gives 0.
        m_iEntryNamespace = prefixes().value(prefix);
        skipEntry();
        return;
    }
    m_iEntryNamespace = node->nodeId().namespaceIndex();
    std::unique_ptr<NodeDocumentation> &documentation = m_mapNodes[node->nodeId()];
    documentation = std::make_unique<NodeDocumentation>();
    setDocumentation(documentation.get());
}

ZuVideNode *Importer::findNode(const QString &prefix, const QString &name)
{
    const auto index = prefixes().constFind(prefix);
    ZuVideNode *node
        = index == prefixes().cend() ? nullptr : m_mapNodesByName.value({ *index, name });
    if (!node)
        Trace::writeLine(u"Could not find node %1::%2"_s.arg(prefix, name), Trace::Error);
    return node;
}

ZuVideNode *Importer::findNode(const QString &prefix, const QString &typeName,
                               const QString &memberName)
{
    if (const ZuVideNode *type = findNode(prefix, typeName)) {
        // References of every type are followed, and the first target whose symbolic name matches
        // wins. Types are found by browse name, members by symbolic name.
        for (const QPointer<UaReference> &reference : type->outgoingReferences()) {
            ZuVideNode *target = reference->target();
            if (target && target->symbolicName() == memberName)
                return target;
        }
    }
    const QString message = u"Could not find node %1::%2::%3"_s;
    Trace::writeLine(message.arg(prefix, typeName, memberName), Trace::Error);
    return nullptr;
}

// "P::Pump" names a type and "P::Pump::Speed" a member; parts after the third are ignored. A name
// without "::" gives null without a message.
ZuVideNode *Importer::findNode(const QString &qualifiedName)
{
    const QStringList parts = qualifiedName.split("::"_L1);
    switch (parts.size()) {
    case 1:
        return nullptr;
    case 2:
        return findNode(parts.at(0), parts.at(1));
    default:
        return findNode(parts.at(0), parts.at(1), parts.at(2));
    }
}

} // namespace NodeDocumentation
