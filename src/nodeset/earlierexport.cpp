#include "earlierexport.h"

#include "core/namespaceglobals.h"
#include "nodeset/documenthash.h"
#include "nodeset/xmlreadernewschema.h"

using namespace Qt::StringLiterals;

/// What the program tells in its files about itself; null in the files of others.
static XmlElement programInfo(const XmlDocument &document)
{
    for (const XmlElement extension : document.root().firstChild("Extensions")) {
        for (const XmlElement content : extension) {
            if (content.isNamed("ModelInfo")
                && content.isIn(NamespaceGlobals::Schema_Velmora_Extensions))
                return content;
        }
    }
    return {};
}

QString EarlierExport::loss(const QString &fileName, const QStringList &modelUris)
{
    const XmlDocument document = XmlDocument::read(fileName, XmlDocument::Check::WellFormed);
    const XmlElement info = programInfo(document);
    if (info.isNull())
        return tr("%1 was not written by Quorvane.").arg(fileName);
    if (info.attribute("Hash") != DocumentHash::ofXml(document.content()))
        return tr("%1 was changed since Quorvane wrote it.").arg(fileName);

    QStringList others;
    QStringList usedUris;
    XmlReaderNewSchema(fileName, document).readNamespaceUris(fileName, others, usedUris);
    others.removeIf([&modelUris](const QString &uri) { return modelUris.contains(uri); });
    return others.isEmpty()
        ? QString()
        : tr("%1 also holds other models: %2.").arg(fileName, others.join(", "_L1));
}
