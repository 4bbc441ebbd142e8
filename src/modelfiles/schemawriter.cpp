/*
 * Finds the data types of a namespace and gives the dictionary writers their tools for building
 * and storing an XML document. The search walks down the type tree from a base type. The helpers
 * add elements to a document that the caller owns, and save puts the finished text into the
 * dictionary variable and, if wanted, into a file.
 */
#include "schemawriter.h"

#include "core/openproject.h"
#include "core/savefile.h"
#include "core/trace.h"
#include "core/xmltext.h"
#include "nodes/uadatatype.h"

#include <QSet>

using namespace Qt::StringLiterals;

namespace {

void collect(const ZuVideNode *type, quint16 namespaceIndex, QSet<const ZuVideNode *> &visited,
             QList<const UaDataType *> &types)
{
    // Null targets and other node classes end the walk here. The set of visited types stops
    // circles and keeps a type from being listed twice.
    if (!type || type->nodeClass() != ZuVideNode::DataType || visited.contains(type))
        return;
    visited.insert(type);
    // Types of other namespaces are not listed but still walked through, because a type of this
    // model may derive from one of them. Adding a type before going down puts it ahead of its
    // subtypes.
    if (type->nodeId().namespaceIndex() == namespaceIndex)
        types.append(static_cast<const UaDataType *>(type));
    for (const QPointer<UaReference> &reference : type->outgoingReferences()) {
        // Other outgoing references are skipped: the target must name this type as its supertype.
        if (reference->target() && reference->target()->superType() == type)
            collect(reference->target(), namespaceIndex, visited, types);
    }
}

QList<const UaDataType *> typesBelow(BaseNodeId id, quint16 namespaceIndex)
{
    QSet<const ZuVideNode *> visited;
    QList<const UaDataType *> types;
    collect(ZuVideNode::findNode(id), namespaceIndex, visited, types);
    return types;
}

/// Those of official models stay as they were published.
bool isOwnDictionary(const ZuVideNode *dictionary)
{
    const OpenProject *project = OpenProject::current();
    const quint16 index = dictionary->nodeId().namespaceIndex();
    // Without an open project, dictionaries of any namespace count as own.
    return !project || project->isWritableModel(UaNodeId::namespaceUri(index));
}

} // namespace

QList<const UaDataType *> SchemaWriter::allStructures(quint16 namespaceIndex)
{
    return typesBelow(BaseNodeId::Structure, namespaceIndex);
}

QList<const UaDataType *> SchemaWriter::allEnums(quint16 namespaceIndex)
{
    return typesBelow(BaseNodeId::Enumeration, namespaceIndex);
}

QDomElement SchemaWriter::addRoot(QDomDocument &document, const QString &name,
                                  const Attributes &attributes)
{
    QDomElement element = document.createElement(name);
    document.appendChild(element);
    for (const auto &[attribute, value] : attributes)
        element.setAttribute(attribute, value);
    return element;
}

QDomElement SchemaWriter::addElement(QDomElement parent, const QString &name,
                                     const Attributes &attributes)
{
    // A QDomElement is a handle to shared data, so the parent passed by value still changes the
    // caller's document. The new element belongs to the tree only once it is appended.
    QDomElement element = parent.ownerDocument().createElement(name);
    parent.appendChild(element);
    for (const auto &[attribute, value] : attributes)
        element.setAttribute(attribute, value);
    return element;
}

void SchemaWriter::addDescription(const QDomElement &parent, const QString &name,
                                  const UaDataType *dataType)
{
    const QString text = dataType->description().text();
    if (!text.isEmpty())
        addElement(parent, name).appendChild(parent.ownerDocument().createTextNode(text));
}

bool SchemaWriter::save(const QDomDocument &document, ZuVideNode *dictionary,
                        const QString &fileName)
{
    // A missing or read-only dictionary does not stop the file from being written. The variable
    // keeps its new text even if the file then fails.
    if (dictionary && isOwnDictionary(dictionary))
        dictionary->setValue(UaValue(XmlText::fromNode(document, 1).toUtf8()));
    if (fileName.isEmpty())
        return true;
    const QString fault = saveFile(fileName, XmlText::fromNode(document, 4).toUtf8());
    if (fault.isEmpty())
        return true;
    Trace::writeLine(u"Could not write file %1: %2"_s.arg(fileName, fault), Trace::Error);
    return false;
}
