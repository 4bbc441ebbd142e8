#include "nodesetschema.h"

#include "core/trace.h"
#include "nodeset/xmlerrorpointer.h"

#include <QFile>

#include <cstring>
#include <libxml/parser.h>
#include <libxml/xmlIO.h>
#include <libxml/xmlschemas.h>
#include <memory>

using namespace Qt::StringLiterals;

namespace {

constexpr char s_resourceScheme[] = "qrc://";

// The schemas name each other by these addresses. They are files inside the program.

int isResource(const char *address)
{
    return std::strncmp(address, s_resourceScheme, std::strlen(s_resourceScheme)) == 0;
}

void *openResource(const char *address)
{
    auto file = std::make_unique<QFile>(
        u':' + QString::fromUtf8(address + std::strlen(s_resourceScheme)));
    // Once open, the file belongs to libxml2 until it calls `closeResource`. Otherwise it is
    // deleted here, and null reports the failure.
    return file->open(QIODevice::ReadOnly) ? file.release() : nullptr;
}

int readResource(void *file, char *buffer, int size)
{
    return int(static_cast<QFile *>(file)->read(buffer, size));
}

int closeResource(void *file)
{
    delete static_cast<QFile *>(file);
    return 0;
}

void traceError(void * /*context*/, XmlErrorPointer error)
{
    Trace::writeLine(QString::fromUtf8(error->message).trimmed(), Trace::Info);
}

xmlSchema *compile()
{
    xmlInitParser();
    xmlRegisterDefaultInputCallbacks();
    // Registered after the defaults, because libxml2 asks the latest callbacks first.
    xmlRegisterInputCallbacks(isResource, openResource, readResource, closeResource);
    const std::unique_ptr<xmlSchemaParserCtxt, decltype(&xmlSchemaFreeParserCtxt)> parser(
        xmlSchemaNewParserCtxt("qrc:///ressources/velmora_super.xsd"), xmlSchemaFreeParserCtxt);
    xmlSchemaSetParserStructuredErrors(parser.get(), traceError, nullptr);
    xmlSchema *schema = xmlSchemaParse(parser.get());
    if (!schema)
        Trace::writeLine(u"Schema is not valid."_s, Trace::Info);
    return schema;
}

} // namespace

_xmlSchema *NodeSetSchema::get()
{
    // Set up once, even when several threads ask. A failure is kept as well: later calls get null
    // without another attempt.
    static const std::unique_ptr<xmlSchema, decltype(&xmlSchemaFree)> schema(compile(),
                                                                             xmlSchemaFree);
    return schema.get();
}
