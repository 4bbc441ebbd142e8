/*
 * Gives callers a NodeSet writer that they own, behind the abstract interface.
 */
#include "abstractxmlwriter.h"

#include "nodeset/xmlwriternewschema.h"

std::unique_ptr<AbstractXmlWriter> AbstractXmlWriter::createInstance()
{
    return std::make_unique<XmlWriterNewSchema>();
}
