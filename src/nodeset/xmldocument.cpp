/*
 * Parses XML bytes into a libxml2 tree and keeps the first syntax fault and the first schema fault
 * met on the way. XmlDocument::parse() builds a Parser on the bytes, runs it once, copies its
 * fault and takes the tree, which it drops again unless the text was well-formed. The Parser puts
 * its own handlers into the SAX table of libxml2, so depth, blanks and entities are dealt with
 * while the tree grows. For a schema check, a validator is plugged in front of these handlers for
 * the length of the run.
 */
#include "xmldocument.h"

#include "core/trace.h"
#include "nodeset/nodesetschema.h"
#include "nodeset/xmlerrorpointer.h"

#include <QFile>

#include <cstring>
#include <libxml/SAX2.h>
#include <libxml/parser.h>
#include <libxml/parserInternals.h>
#include <libxml/xmlschemas.h>

using namespace Qt::StringLiterals;

namespace {

// Far more than any model has; the program walks elements recursively.
constexpr int s_deepestElement = 250;

/// One run of the parser over a file.
class Parser
{
public:
    explicit Parser(const QByteArray &content);

    void run(XmlDocument::Check check);
    [[nodiscard]] bool isWellFormed() const { return m_pContext && m_pContext->wellFormed; }
    /// Without text when the file is all right.
    [[nodiscard]] const XmlDocument::Fault &fault() const
    {
        return m_syntaxFault.text.isEmpty() ? m_schemaFault : m_syntaxFault;
    }
    /// The caller owns it.
    [[nodiscard]] xmlDoc *takeDocument();

private:
    static void startElement(void *context, const xmlChar *name, const xmlChar *prefix,
                             const xmlChar *uri, int namespaceCount, const xmlChar **namespaces,
                             int attributeCount, int defaultedCount, const xmlChar **attributes);
    static void addBlanks(void *context, const xmlChar *text, int length);
    static void declareEntity(void *context, const xmlChar *name, int type, const xmlChar *publicId,
                              const xmlChar *systemId, xmlChar *content);
    static void noteError(void *parser, XmlErrorPointer error);

    [[nodiscard]] static Parser &of(xmlParserCtxt *context)
    {
        return *static_cast<Parser *>(context->_private);
    }
    void parseWithSchema(xmlSchema *schema);
    void note(XmlDocument::Fault &fault, const QString &text);
    void refuse(const QString &text);

    std::unique_ptr<xmlParserCtxt, decltype(&xmlFreeParserCtxt)> m_pContext;
    XmlDocument::Fault m_syntaxFault;
    XmlDocument::Fault m_schemaFault;
};

Parser::Parser(const QByteArray &content)
    : m_pContext(xmlCreateMemoryParserCtxt(content.constData(), int(content.size())),
                 xmlFreeParserCtxt)
{
    // Without a context, as for empty content, the object stays usable: run() sets a fault and
    // takeDocument() gives null.
    if (!m_pContext)
        return;
    // Without the option for huge files a text could have 10 MB at most. What else the option
    // allows is limited here: depth and entities.
    xmlCtxtUseOptions(m_pContext.get(),
                      XML_PARSE_NONET | XML_PARSE_HUGE | XML_PARSE_NOBLANKS | XML_PARSE_COMPACT);
    // The static handlers find their way back through this pointer, so a Parser has to stay where
    // it was built.
    m_pContext->_private = this;
    m_pContext->sax->startElementNs = startElement;
    m_pContext->sax->ignorableWhitespace = addBlanks;
    // The predefined entities such as &amp; need no declaration and so still work.
    m_pContext->sax->entityDecl = declareEntity;
}

void Parser::run(XmlDocument::Check check)
{
    if (!m_pContext) {
        m_syntaxFault = { 1, 1, u"The file is empty"_s };
        return;
    }
    const bool needsSchema = check == XmlDocument::Check::NodeSetSchema;
    // The schema is fetched before the error function is set, so that faults of the schema itself
    // are not taken for faults of the file. If it can't be had, the file is still parsed but ends
    // as Invalid at best.
    xmlSchema *schema = needsSchema ? NodeSetSchema::get() : nullptr;
    if (needsSchema && !schema)
        note(m_schemaFault, u"The schema could not be read"_s);
    xmlSetStructuredErrorFunc(this, noteError);
    if (schema)
        parseWithSchema(schema);
    else
        xmlParseDocument(m_pContext.get());
    // The error function is global to the thread and holds a pointer to this object, which would
    // dangle after parse() returns.
    xmlSetStructuredErrorFunc(nullptr, nullptr);
}

void Parser::parseWithSchema(xmlSchema *schema)
{
    const std::unique_ptr<xmlSchemaValidCtxt, decltype(&xmlSchemaFreeValidCtxt)> validator(
        xmlSchemaNewValidCtxt(schema), xmlSchemaFreeValidCtxt);
    xmlSchemaSetValidStructuredErrors(validator.get(), noteError, this);
    // The plug takes over the context's handlers and user data and passes events on to those set
    // in the constructor. They must therefore be in place before, and they still get the parser
    // context as their first argument.
    xmlSchemaSAXPlugStruct *plug
        = xmlSchemaSAXPlug(validator.get(), &m_pContext->sax, &m_pContext->userData);
    xmlParseDocument(m_pContext.get());
    // Gives the context its own handlers back. This has to come before the validator is freed at
    // the end of the method.
    xmlSchemaSAXUnplug(plug);
}

xmlDoc *Parser::takeDocument()
{
    // Freeing the context leaves the tree alone, so parse() takes it after a faulty run too. A
    // second call gives null.
    return m_pContext ? std::exchange(m_pContext->myDoc, nullptr) : nullptr;
}

/// Keeps the first fault only: later ones mostly follow from it.
void Parser::note(XmlDocument::Fault &fault, const QString &text)
{
    if (!fault.text.isEmpty())
        return;
    const xmlParserInput *input = m_pContext->input;
    fault = { input ? input->line : 0, input ? input->col : 0, text };
}

void Parser::refuse(const QString &text)
{
    // Noted first, while the parser still stands at the offending place. Clearing the flag
    // afterwards makes parse() call the file Malformed and drop the half-built tree.
    note(m_syntaxFault, text);
    xmlStopParser(m_pContext.get());
    m_pContext->wellFormed = 0;
}

void Parser::noteError(void *context, XmlErrorPointer error)
{
    // The program declares a namespace for each model, and the URI of a model may be any text.
    if (error->level <= XML_ERR_WARNING || error->code == XML_WAR_NS_URI)
        return;
    auto *parser = static_cast<Parser *>(context);
    parser->note(error->domain == XML_FROM_SCHEMASV ? parser->m_schemaFault : parser->m_syntaxFault,
                 QString::fromUtf8(error->message).trimmed());
}

void Parser::startElement(void *context, const xmlChar *name, const xmlChar *prefix,
                          const xmlChar *uri, int namespaceCount, const xmlChar **namespaces,
                          int attributeCount, int defaultedCount, const xmlChar **attributes)
{
    auto *parserContext = static_cast<xmlParserCtxt *>(context);
    // The count is that of the elements still open, so 250 may be nested and the 251st is refused.
    if (parserContext->nodeNr >= s_deepestElement)
        of(parserContext).refuse(u"Elements are nested too deeply"_s);
    else
        xmlSAX2StartElementNs(context, name, prefix, uri, namespaceCount, namespaces,
                              attributeCount, defaultedCount, attributes);
}

/// Called for blanks that may stand between elements. Those that begin a text belong to it.
void Parser::addBlanks(void *context, const xmlChar *text, int length)
{
    const auto *next
        = reinterpret_cast<const char *>(static_cast<xmlParserCtxt *>(context)->input->cur);
    next += std::strspn(next, " \t\r\n");
    // Blanks before "<b>" are dropped, while those before "x" are kept. A CDATA section is text
    // too but begins with '<', hence the extra test below.
    const bool isText = *next && *next != '<';
    // The rest of the file is one string: what measures it makes reading quadratic.
    if (isText || std::strncmp(next, "<![CDATA[", std::strlen("<![CDATA[")) == 0)
        xmlSAX2Characters(context, text, length);
}

void Parser::declareEntity(void *context, const xmlChar * /*name*/, int /*type*/,
                           const xmlChar * /*publicId*/, const xmlChar * /*systemId*/,
                           xmlChar * /*content*/)
{
    of(static_cast<xmlParserCtxt *>(context)).refuse(u"Entities are not allowed"_s);
}

} // namespace

XmlDocument XmlDocument::read(const QString &fileName, Check check)
{
    QFile file(fileName);
    // A file that can't be opened keeps the default state, Unreadable, and has no fault text.
    return file.open(QIODevice::ReadOnly) ? parse(file.readAll(), check) : XmlDocument();
}

XmlDocument XmlDocument::parse(const QByteArray &content, Check check)
{
    Parser parser(content);
    parser.run(check);
    XmlDocument document;
    document.m_eState = State::Malformed;
    document.m_content = content;
    document.m_fault = parser.fault();
    document.m_pDocument.reset(parser.takeDocument(), xmlFreeDoc);
    // A well-formed text with a fault is Invalid but keeps its tree, so root() still works on it.
    if (parser.isWellFormed())
        document.m_eState = document.m_fault.text.isEmpty() ? State::Valid : State::Invalid;
    else
        document.m_pDocument.reset();
    return document;
}

void XmlDocument::traceFault() const
{
    // One call fills in all three, so a "%1" inside the fault text is not taken for a placeholder.
    Trace::writeLine(u"line %1, column %2: %3"_s.arg(QString::number(m_fault.line),
                                                     QString::number(m_fault.column), m_fault.text),
                     Trace::Error);
}

XmlElement XmlDocument::root() const
{
    return XmlElement(m_pDocument ? xmlDocGetRootElement(m_pDocument.get()) : nullptr);
}
