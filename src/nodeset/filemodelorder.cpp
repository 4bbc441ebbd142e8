/*
 * Collects from the XML, for each model index in a file, the indexes that its nodes need, and
 * sorts models by that. The aliases must be read before the nodes, because nodeId() resolves them
 * while needs are gathered. sorted() then asks buildsOn(), which follows needs through other
 * models.
 */
#include "filemodelorder.h"

#include "nodeset/xmlnames.h"
#include "nodeset/xmlnodereader.h"

#include <algorithm>

using namespace Qt::StringLiterals;

FileModelOrder::FileModelOrder(const XmlElement &root)
{
    for (const XmlElement alias : root.firstChild("Aliases"))
        m_mapAliases.insert(alias.attribute("Alias"), alias.text().trimmed());
    for (const XmlElement element : root) {
        if (XmlNodeReader::isUaNode(element))
            addNode(element);
    }
}

QList<int> FileModelOrder::sorted(const QList<int> &models) const
{
    QList<int> order;
    for (const int model : models) {
        // Each model goes before the first one placed that needs it, otherwise to the end. If 1
        // needs 2, the list 1, 2, 3 becomes 2, 1, 3. Mutual need moves nothing.
        const auto user = std::ranges::find_if(std::as_const(order), [&](int other) {
            return buildsOn(other, model) && !buildsOn(model, other);
        });
        order.insert(user - order.cbegin(), model);
    }
    return order;
}

void FileModelOrder::addNode(const XmlElement &node)
{
    // The reference stays valid because nothing else is inserted into the hash while this node is
    // read.
    Models &needed = m_mapNeeded[XmlNames::fileIndexOf(node.attribute("NodeId"))];
    // "2:Motor" gives 2; a name without a prefix is no number and gives 0, the base namespace.
    needed.insert(node.attribute("BrowseName").section(u':', 0, 0).toInt());
    needed.insert(XmlNames::fileIndexOf(nodeId(node.attribute("ParentNodeId"))));
    needed.insert(XmlNames::fileIndexOf(nodeId(node.attribute("DataType"))));
    for (const XmlElement child : node) {
        if (!child.isNamed("References")) {
            addContent(child, needed);
            continue;
        }
        for (const XmlElement reference : child)
            addReference(reference, needed);
    }
}

void FileModelOrder::addContent(const XmlElement &element, Models &needed) const
{
    needed.insert(XmlNames::fileIndexOf(nodeId(element.attribute("DataType"))));
    // Recognised by its start alone, as in "ns=2;s=Motor", and only in elements without children.
    if (element.firstChild().isNull() && element.text().trimmed().startsWith("ns="_L1))
        needed.insert(XmlNames::fileIndexOf(element.text()));
    for (const XmlElement child : element)
        addContent(child, needed);
}

void FileModelOrder::addReference(const XmlElement &reference, Models &needed) const
{
    const QString type = nodeId(reference.attribute("ReferenceType"));
    needed.insert(XmlNames::fileIndexOf(type));
    // HasTypeDefinition is followed forward and HasSubtype backward, so a type doesn't need its
    // instances or subtypes.
    const auto *const upward = reference.boolAttribute("IsForward", true) ? "i=40" : "i=45";
    if (type == QLatin1StringView(upward)) // to the type, or to the supertype
        needed.insert(XmlNames::fileIndexOf(nodeId(reference.text())));
}

QString FileModelOrder::nodeId(const QString &text) const
{
    return m_mapAliases.value(text.trimmed(), text.trimmed());
}

bool FileModelOrder::buildsOn(int model, int other) const
{
    // The list grows while it is walked, hence the index. Models already reached are not added
    // again, which ends the search in circles.
    QList<int> reached{ model };
    for (qsizetype i = 0; i < reached.size(); ++i) {
        for (const int needed : m_mapNeeded.value(reached.at(i))) {
            if (needed == other)
                return true;
            if (!reached.contains(needed))
                reached.append(needed);
        }
    }
    return false;
}
