/*
 * Runs the SAX parser of libxml2 over a text and feeds an MD5 hash with a normalised account of
 * its elements, attributes and text. ofXml() installs the callbacks and passes the Digest as user
 * data, by which the static functions find their object again. Text is gathered until the next tag
 * and then hashed ahead of it. An error is only noted, and result() answers it with an empty
 * string once parsing is over.
 */
#include "documenthash.h"

#include "core/namespaceglobals.h"
#include "nodeset/xmlerrorpointer.h"

#include <QCryptographicHash>

#include <algorithm>
#include <libxml/parser.h>
#include <libxml/parserInternals.h>
#include <memory>
#include <string>
#include <tuple>
#include <vector>

using namespace Qt::StringLiterals;

namespace {

// Tells digests of this program from others over the same content. Never change it.
constexpr QByteArrayView s_integrityConstant = "Quorvane-Model1";

// A null pointer gives an empty view, so an element without a namespace is hashed with an empty
// URI.
QByteArrayView view(const xmlChar *text)
{
    return QByteArrayView(reinterpret_cast<const char *>(text));
}

/// Gets from libxml2 what it reads.
class Digest
{
public:
    [[nodiscard]] static xmlSAXHandler handler();
    /// Empty after an error.
    [[nodiscard]] QString result();

private:
    static void startElement(void *digest, const xmlChar *name, const xmlChar *prefix,
                             const xmlChar *uri, int namespaceCount, const xmlChar **namespaces,
                             int attributeCount, int defaultedCount, const xmlChar **attributes);
    static void endElement(void *digest, const xmlChar *name, const xmlChar *prefix,
                           const xmlChar *uri);
    static void addCharacters(void *digest, const xmlChar *text, int length);
    static void noteError(void *digest, XmlErrorPointer error);

    void addText();
    /// With its length, so that no text can pass for two.
    void add(QByteArrayView text);

    QCryptographicHash m_hash{ QCryptographicHash::Md5 };
    QByteArray m_text; // since the last tag
    bool m_bFailed = false;
};

xmlSAXHandler Digest::handler()
{
    // The magic number makes libxml2 use the callbacks that know namespaces and structured errors.
    // Callbacks left null are not called, so comments leave no trace in the digest, while CDATA
    // sections arrive through characters.
    xmlSAXHandler handler{};
    handler.initialized = XML_SAX2_MAGIC;
    handler.startElementNs = startElement;
    handler.endElementNs = endElement;
    handler.characters = addCharacters;
    handler.ignorableWhitespace = addCharacters;
    handler.serror = noteError;
    return handler;
}

void Digest::startElement(void *digest, const xmlChar *name, const xmlChar * /*prefix*/,
                          const xmlChar *uri, int /*namespaceCount*/,
                          const xmlChar ** /*namespaces*/, int attributeCount,
                          int /*defaultedCount*/, const xmlChar **attributes)
{
    auto *self = static_cast<Digest *>(digest);
    self->addText();
    self->add(view(uri));
    self->add(view(name));
    // The attribute that stores the digest can't be part of it. Only a "Hash" without prefix on
    // this one element is left out; others count.
    const bool isModelInfo = view(name) == "ModelInfo"
        && QString::fromUtf8(view(uri)) == NamespaceGlobals::Schema_Velmora_Extensions;
    // Sorted, so that the order of attributes in the file doesn't matter. The views point into
    // memory of the parser and must be used before the callback returns.
    std::vector<std::tuple<QByteArrayView, QByteArrayView, QByteArrayView>> sorted;
    for (int i = 0; i < attributeCount; ++i) {
        // name, prefix, namespace, value, and the end of the value
        const xmlChar **attribute = attributes + qsizetype(i) * 5;
        if (!isModelInfo || attribute[1] || view(attribute[0]) != "Hash")
            sorted.emplace_back(view(attribute[2]), view(attribute[0]),
                                QByteArrayView(attribute[3], attribute[4] - attribute[3]));
    }
    std::ranges::sort(sorted);
    for (const auto &[attributeUri, attributeName, value] : sorted) {
        self->m_hash.addData("@"_ba);
        self->add(attributeUri);
        self->add(attributeName);
        self->add(value);
    }
}

void Digest::endElement(void *digest, const xmlChar * /*name*/, const xmlChar * /*prefix*/,
                        const xmlChar * /*uri*/)
{
    auto *self = static_cast<Digest *>(digest);
    self->addText();
    // Marks where the element ends, which tells children from siblings: b inside a gives
    // "0:1:a0:1:b//", b after a gives "0:1:a/0:1:b/".
    self->m_hash.addData("/"_ba);
}

// libxml2 may deliver one text in several pieces, which must be joined before their length is
// hashed.
void Digest::addCharacters(void *digest, const xmlChar *text, int length)
{
    static_cast<Digest *>(digest)->m_text.append(reinterpret_cast<const char *>(text), length);
}

/// Also of prefixes without a namespace, with which libxml2 reads on.
void Digest::noteError(void *digest, XmlErrorPointer error)
{
    // A namespace name that is no valid URI is reported as an error under this code, but doesn't
    // spoil the digest.
    if (error->level > XML_ERR_WARNING && error->code != XML_WAR_NS_URI)
        static_cast<Digest *>(digest)->m_bFailed = true;
}

void Digest::addText()
{
    // Text of white space alone is dropped, as between indented elements. Other text counts with
    // the spaces around it.
    if (!QString::fromUtf8(m_text).trimmed().isEmpty()) {
        m_hash.addData("#"_ba);
        add(m_text);
    }
    m_text.clear();
}

void Digest::add(QByteArrayView text)
{
    // The length is in bytes. "ab" and "c" give "2:ab1:c", but "a" and "bc" give "1:a2:bc".
    m_hash.addData(std::to_string(text.size()) + ':');
    m_hash.addData(text);
}

// To be called once, after parsing: each call adds the constant again and would change the digest.
QString Digest::result()
{
    m_hash.addData(s_integrityConstant);
    return m_bFailed ? QString() : QString::fromLatin1(m_hash.result().toBase64());
}

} // namespace

QString DocumentHash::ofXml(const QByteArray &xml)
{
    const std::unique_ptr<xmlParserCtxt, decltype(&xmlFreeParserCtxt)> parser(
        xmlCreateMemoryParserCtxt(xml.constData(), int(xml.size())), xmlFreeParserCtxt);
    if (!parser)
        return {};
    // No network access, no size limits, and entities are replaced by their content. The handler
    // is then copied into the struct that the context owns and frees.
    xmlCtxtUseOptions(parser.get(), XML_PARSE_NONET | XML_PARSE_HUGE | XML_PARSE_NOENT);
    *parser->sax = Digest::handler();
    Digest digest;
    // The callbacks cast this pointer to Digest; by default it would be the parser context.
    parser->userData = &digest;
    xmlParseDocument(parser.get());
    return digest.result();
}
