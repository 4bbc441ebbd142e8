/*
 * Compares the official NodeSet files with those that a separate exporter process writes from the
 * model files. ContentReader turns an XML file into a Content, made of plain texts in which the
 * same meaning has the same text, so the comparison needs no knowledge of the format. compare and
 * compareNodes sort what differs by its kind, such as a lost node or a changed value. The test
 * then demands exact counts for the known differences and none of other kinds, so even an export
 * that loses less needs new counts.
 */
#include "nodeset/xmldocument.h"
#include "nodeset/xmlnames.h"
#include "nodeset/xmlnodereader.h"

#include <QDir>
#include <QProcess>
#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

namespace {

using Texts = QMap<QString, QString>;

/// What a NodeSet file says, without how it says it: names with their namespaces instead of numbers
/// and aliases, defaults in place of missing attributes, references without a direction.
struct Content
{
    QMap<QString, Texts> nodes; // by NodeId; the content of a node by the kind of each piece
    // Each is one text with source, type and target, in the forward direction.
    QSet<QString> references;
};

// The constructor gathers the namespaces and aliases, without which the NodeIds of the file can't
// be understood. read then goes through the nodes.
class ContentReader
{
public:
    explicit ContentReader(const XmlElement &root);
    [[nodiscard]] Content read() const;

private:
    [[nodiscard]] QString nodeId(const QString &text) const;
    [[nodiscard]] QString qualifiedName(const QString &text) const;
    [[nodiscard]] Texts readNode(const XmlElement &element) const;
    [[nodiscard]] QString readValue(const XmlElement &element) const;
    [[nodiscard]] QString readField(const XmlElement &field) const;
    [[nodiscard]] static QString localizedText(const XmlElement &element);

    XmlElement m_root;
    QStringList m_uris;
    Texts m_aliases;
};

ContentReader::ContentReader(const XmlElement &root)
    : m_root(root)
{
    for (const XmlElement uri : root.firstChild("NamespaceUris"))
        m_uris.append(uri.text());
    // Index 0 is the namespace of OPC UA itself, which a file may leave out of its list. With it
    // in front, an index used in the file is a place in m_uris.
    if (m_uris.value(0) != "http://opcfoundation.org/UA/"_L1)
        m_uris.prepend(u"http://opcfoundation.org/UA/"_s);
    for (const XmlElement alias : root.firstChild("Aliases"))
        m_aliases.insert(alias.attribute("Alias"), alias.text());
}

QString ContentReader::nodeId(const QString &text) const
{
    // The text is either an alias or already a NodeId, which then stands for itself.
    const QString id = m_aliases.value(text.trimmed(), text.trimmed());
    // Replaces the index, if there is one, and keeps the rest even if it has more semicolons:
    // ns=1;s=a;b becomes the second URI followed by s=a;b, and i=24 the first URI followed by
    // i=24.
    return m_uris.value(XmlNames::fileIndexOf(id)) + u' '
        + id.section(u';', id.startsWith("ns="_L1));
}

QString ContentReader::qualifiedName(const QString &text) const
{
    bool hasIndex = false;
    const int index = text.section(u':', 0, 0).toInt(&hasIndex);
    // 1:Motor becomes the second URI followed by Motor. a:b has no number in front and 5 has no
    // colon, so both stay whole and get the first URI.
    return hasIndex && text.contains(u':') ? m_uris.value(index) + u' ' + text.section(u':', 1)
                                           : m_uris.first() + u' ' + text;
}

QString ContentReader::localizedText(const XmlElement &element)
{
    return element.attribute("Locale") + u'|' + element.text();
}

QString ContentReader::readField(const XmlElement &field) const
{
    // Missing attributes are filled in with their defaults, so a field that spells them out gives
    // the same text as one that doesn't.
    QString text = field.attribute("Name") + u' ' + field.attribute("Value") + u' '
        + nodeId(field.attribute("DataType", u"i=24"_s)) + u' '
        + field.attribute("ValueRank", u"-1"_s)
        + (field.boolAttribute("IsOptional", false) ? u"optional"_s : QString());
    for (const XmlElement child : field)
        text += u' ' + localizedText(child);
    return text + u'\n';
}

/// The last part of a value's element is its text, in one form for each kind.
QString ContentReader::readValue(const XmlElement &element) const
{
    QString content;
    for (const XmlElement child : element)
        content += readValue(child);
    // An element with children is the sum of their texts. Only one without children has a text of
    // its own to bring into a common form.
    if (element.firstChild().isNull()) {
        content = element.text().simplified();
        // Identifiers and namespace indexes depend on the namespace list of their file, so they
        // are compared with the URI in place of the number.
        if (element.isNamed("Identifier"))
            content = nodeId(content);
        else if (element.isNamed("NamespaceIndex"))
            content = m_uris.value(content.toInt());
        else if (element.isNamed("ByteString") || content.size() > 200)
            content.remove(u' ');
        // Numbers can be written in several ways: 1.50 and 1.5 both become 1.5 here. 17 digits are
        // enough to tell any two doubles apart.
        bool isNumber = false;
        const double number = content.toDouble(&isNumber);
        if (isNumber)
            content = QString::number(number, 'g', 17);
    }
    // Empty elements vanish, and so do parents that hold nothing else. An empty element and a
    // missing one are thereby equal.
    return content.isEmpty() ? QString() : element.name() + u'(' + content + u')';
}

/// Leaves out what is as by default.
Texts ContentReader::readNode(const XmlElement &element) const
{
    // An empty default marks the attributes that have none: they are entered whenever they have a
    // text.
    static constexpr std::pair<const char *, QLatin1StringView> attributes[] = {
        { "SymbolicName", {} },
        { "WriteMask", "0"_L1 },
        { "UserWriteMask", "0"_L1 },
        { "IsAbstract", "false"_L1 },
        { "EventNotifier", "0"_L1 },
        { "ValueRank", "-1"_L1 },
        { "ArrayDimensions", {} },
        { "AccessLevel", "1"_L1 },
        { "UserAccessLevel", "1"_L1 },
        { "MinimumSamplingInterval", "0"_L1 },
        { "Historizing", "false"_L1 },
        { "Executable", "true"_L1 },
        { "UserExecutable", "true"_L1 },
        { "Symmetric", "false"_L1 },
        { "ContainsNoLoops", "false"_L1 },
    };
    Texts node;
    // Since no piece is entered with an empty text, compareNodes can take an empty text for a lost
    // piece.
    const auto insert = [&node](const char *kind, const QString &text) {
        if (!text.isEmpty())
            node.insert(QString::fromLatin1(kind), text);
    };
    for (const auto &[name, defaultValue] : attributes) {
        if (const QString text = element.attribute(name); text != defaultValue)
            insert(name, text);
    }
    insert("class", element.name());
    insert("BrowseName", qualifiedName(element.attribute("BrowseName")));
    // Entered for nodes of other classes too, which does no harm: without the attribute both files
    // give the same text.
    insert("DataType", nodeId(element.attribute("DataType", u"i=24"_s)));
    // The attribute has to be there, because nodeId gives a URI even for an empty text and that
    // would count as a piece.
    for (const char *name : { "ParentNodeId", "MethodDeclarationId" }) {
        if (element.hasAttribute(name))
            insert(name, nodeId(element.attribute(name)));
    }
    for (const char *name : { "DisplayName", "Description", "InverseName", "Documentation" }) {
        const XmlElement child = element.firstChild(name);
        // The text is tested first, because localizedText contains a separator and is never empty.
        // A locale without a text is ignored.
        if (!child.text().isEmpty())
            insert(name, localizedText(child));
    }
    insert("Value", readValue(element.firstChild("Value")));

    const XmlElement definition = element.firstChild("Definition");
    QString fields;
    // The fields are joined in the order of the file, so a different order counts as a changed
    // definition.
    for (const XmlElement field : definition)
        fields += readField(field);
    insert("Definition", fields);
    for (const char *name : { "IsUnion", "IsOptionSet" })
        insert(name, definition.boolAttribute(name, false) ? u"true"_s : QString());
    return node;
}

Content ContentReader::read() const
{
    Content content;
    for (const XmlElement element : m_root) {
        // The root also holds other children, such as the aliases.
        if (!XmlNodeReader::isUaNode(element))
            continue;
        const QString id = nodeId(element.attribute("NodeId"));
        content.nodes.insert(id, readNode(element));
        for (const XmlElement reference : element.firstChild("References")) {
            const QString other = nodeId(reference.text());
            const bool isForward = reference.boolAttribute("IsForward", true);
            // An inverse reference is turned round: B naming A at the inverse end gives the same
            // text as A naming B. In the set, a connection told at both ends therefore counts
            // once.
            content.references.insert(QStringList{ isForward ? id : other,
                                                   nodeId(reference.attribute("ReferenceType")),
                                                   isForward ? other : id }
                                          .join(u" > "_s));
        }
    }
    return content;
}

Content contentOf(const QString &fileName)
{
    const XmlDocument document = XmlDocument::read(fileName, XmlDocument::Check::NodeSetSchema);
    // An invalid file gives an empty content. Its nodes then show up as lost or added, so the
    // counts at the end don't match.
    if (document.state() != XmlDocument::State::Valid) {
        qWarning() << fileName << document.fault().line << document.fault().text;
        return {};
    }
    return ContentReader(document.root()).read();
}

/// The differences by their kind.
using Differences = QMap<QString, QStringList>;

void compareNodes(const QString &id, const Texts &original, const Texts &copy,
                  Differences &differences)
{
    for (auto it = original.cbegin(); it != original.cend(); ++it) {
        const QString now = copy.value(it.key());
        // The whole texts are compared, but only 1500 characters of each are kept for the output.
        if (now != *it)
            differences[it.key() + (now.isEmpty() ? " lost"_L1 : " changed"_L1)].append(
                id + ": "_L1 + it->left(1500) + "\n    -> "_L1 + now.left(1500));
    }
    for (auto it = copy.cbegin(); it != copy.cend(); ++it) {
        if (!original.contains(it.key()))
            differences[it.key() + " added"_L1].append(id + ": "_L1 + it->left(1500));
    }
}

void compare(const Content &original, const Content &copy, Differences &differences)
{
    for (auto it = original.nodes.cbegin(); it != original.nodes.cend(); ++it) {
        const auto node = copy.nodes.constFind(it.key());
        // A node that is on one side only is reported by its id, not piece by piece.
        if (node == copy.nodes.cend())
            differences[u"node lost"_s].append(it.key());
        else if (*node != *it)
            compareNodes(it.key(), *it, *node, differences);
    }
    for (auto it = copy.nodes.cbegin(); it != copy.nodes.cend(); ++it) {
        if (!original.nodes.contains(it.key()))
            differences[u"node added"_s].append(it.key());
    }
    for (const QString &reference : original.references - copy.references)
        differences[u"reference lost"_s].append(reference);
    for (const QString &reference : copy.references - original.references)
        differences[u"reference added"_s].append(reference);
}

} // namespace

/// Every official model goes from its NodeSet file into a model file, which the build has done, and
/// back again in another process. Nothing may get lost on the way.
class tst_NodeSetRoundTrip : public QObject
{
    Q_OBJECT

private slots:
    void comeBackWhole();
};

void tst_NodeSetRoundTrip::comeBackWhole()
{
    const QTemporaryDir folder;
    QProcess exporter;
    exporter.setProcessChannelMode(QProcess::ForwardedChannels);
    // Starts the exporter and doesn't wait, so that it works while the originals are read below.
    // The paths are macros joined into the string literals.
    exporter.start(u"" EXPORT_MODELS ""_s, { u"" MODELS ""_s, folder.path() });

    const QDir folderOfOriginals(u"" QUORVANE_NODESETS ""_s);
    QMap<QString, Content> originals;
    for (const QString &name : folderOfOriginals.entryList({ u"*.xml"_s }))
        originals.insert(name, contentOf(folderOfOriginals.filePath(name)));
    // Notices an incomplete folder of originals, for which the comparison would have less to find.
    QCOMPARE(originals.size(), 38);

    // The copies can't be read before the exporter has finished. It gets four minutes for that.
    QVERIFY(exporter.waitForFinished(240'000));
    QCOMPARE(exporter.exitStatus(), QProcess::NormalExit);
    QCOMPARE(exporter.exitCode(), 0);
    Differences differences;
    // The exporter keeps the base name of a model file, so a copy is looked up under the file name
    // of its original.
    for (auto it = originals.cbegin(); it != originals.cend(); ++it)
        compare(*it, contentOf(folder.filePath(it.key())), differences);

    // The accepted differences with their exact numbers. A kind that isn't listed is expected zero
    // times.
    const QMap<QString, qsizetype> expected{
        { u"ArrayDimensions added"_s, 29 }, // of arrays without, from their values
        { u"MethodDeclarationId added"_s, 95 }, // found anew by the names of methods
        { u"ParentNodeId added"_s, 92 }, // of parts without
        { u"SymbolicName added"_s, 174 }, // of names that code can't use
        { u"SymbolicName lost"_s, 1 }, // equal to the name
        { u"Value changed"_s, 2 }, // the URIs of type dictionaries
        { u"Value lost"_s, 23 }, // matrices
    };
    // Prints the details of the kinds with an unexpected number, before the comparison below ends
    // the test with numbers alone.
    for (auto it = differences.cbegin(); it != differences.cend(); ++it) {
        if (it->size() != expected.value(it.key()))
            qWarning().noquote() << it.key() << u'\n' + it->join(u'\n');
    }
    QMap<QString, qsizetype> counts;
    for (auto it = differences.cbegin(); it != differences.cend(); ++it)
        counts.insert(it.key(), it->size());
    // Comparing the whole maps also catches an expected kind that no longer occurs at all, which
    // the loop over the differences can't see.
    QCOMPARE(counts, expected);
}

QTEST_GUILESS_MAIN(tst_NodeSetRoundTrip)
#include "tst_nodesetroundtrip.moc"
