#include "abstractxmlwriter.h"

#include "core/namespaceglobals.h"
#include "nodeset/xmlwriternewschema.h"

#include <QFile>
#include <QXmlStreamReader>

using namespace Qt::StringLiterals;

std::unique_ptr<AbstractXmlWriter> AbstractXmlWriter::createInstance()
{
    return std::make_unique<XmlWriterNewSchema>();
}

bool AbstractXmlWriter::isOwnExport(const QString &fileName)
{
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly))
        return false;
    QXmlStreamReader reader(&file);
    while (!reader.atEnd()) {
        if (reader.readNext() == QXmlStreamReader::StartElement && reader.name() == "ModelInfo"_L1
            && reader.namespaceUri() == NamespaceGlobals::Schema_Velmora_Extensions)
            return true;
    }
    return false;
}
