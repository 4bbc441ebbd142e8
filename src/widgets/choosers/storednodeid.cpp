/*
 * Converts NodeIds to texts that name their model by URI, and back through the index that this URI
 * has now. The escaping keeps a semicolon within the URI from ending it early.
 */
#include "storednodeid.h"

using namespace Qt::StringLiterals;

static constexpr auto uriSign = "nsu="_L1;

static QString uriOf(const QString &text)
{
    QString uri = text.section(u';', 0, 0).sliced(uriSign.size());
    // "%25" comes last: "a%253Bb" has to give "a%3Bb", which the other order would turn into
    // "a;b".
    return uri.replace("%3B"_L1, ";"_L1).replace("%25"_L1, "%"_L1);
}

QString StoredNodeId::toText(const UaNodeId &id)
{
    if (id.namespaceIndex() == 0)
        return id.toXmlString();
    QString uri = UaNodeId::namespaceUri(id.namespaceIndex());
    uri.replace(u'%', "%25"_L1).replace(u';', "%3B"_L1);
    return uriSign + uri + u';' + id.toXmlString().section(u';', 1);
}

std::optional<UaNodeId> StoredNodeId::fromText(const QString &text)
{
    if (!text.startsWith(uriSign)) {
        const UaNodeId id = UaNodeId::fromXmlString(text);
        return id.namespaceIndex() == 0 ? std::optional(id) : std::nullopt;
    }
    const int model = UaNodeId::namespaceIndex(uriOf(text));
    if (model < 0)
        return std::nullopt;
    // Both go into one arg() call, so that a "%1" within the identifier stays as it is.
    return UaNodeId::fromXmlString(
        u"ns=%1;%2"_s.arg(QString::number(model), text.section(u';', 1)));
}

bool StoredNodeId::isOfOtherProject(const QString &text)
{
    return text.startsWith(uriSign) && UaNodeId::namespaceIndex(uriOf(text)) < 0;
}
