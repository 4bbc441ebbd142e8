/*
 * Builds the XML element of a node from the model: its attributes, texts, references, extensions
 * and what its node class adds. writeNode() leads through these steps and returns an element that
 * belongs to the document but has no place in its tree yet. On the way, the namespace list and the
 * caller's aliases pick up what the written ids need, so both are complete only after the last
 * node. setCurrentNamespace() has to come before the nodes, because the filter for references
 * starts at namespace 0 and lets through nothing above it.
 */
#include "xmlnodewriter.h"

#include "core/daenumeration.h"
#include "core/dastructure.h"
#include "core/namespaceglobals.h"
#include "core/textforms.h"
#include "core/xmltext.h"
#include "documentation/nodedocumentation.h"
#include "nodes/awaitedreferences.h"
#include "nodes/nodeclasses.h"
#include "nodes/uadatatype.h"
#include "nodes/uamethod.h"
#include "nodes/usermanagerment.h"
#include "nodeset/nodesetdefaults.h"
#include "nodeset/xmlencoder.h"
#include "nodeset/xmlforms.h"
#include "nodeset/xmlvaluewriter.h"
#include "services/models/modelextensions.h"

using namespace Qt::StringLiterals;

namespace {

// T is deduced from both arguments, so value and default must have exactly the same type or the
// call does not compile. QString::number() promotes a quint8 to int, so 5 gives the digit and not
// a character.
template <typename T>
void setNumber(QDomElement &element, const QString &name, T value, T defaultValue)
{
    if (value != defaultValue)
        element.setAttribute(name, QString::number(value));
}

// A reader takes a missing attribute for its default, so the default passed here must be the one
// that the reader of the file assumes.
void setBool(QDomElement &element, const QString &name, bool value, bool defaultValue)
{
    if (value != defaultValue)
        element.setAttribute(name, TextForms::fromBool(value));
}

/// The order of a node's list of references, but without what depends on how they came into it: the
/// same model always gives the same file.
bool standsBefore(const UaReference *a, const UaReference *b)
{
    // For an inverse reference the target is the node being written, so all inverse ones share one
    // name and are ordered by type and source id instead. A missing target counts as an empty name
    // and sorts to the front.
    const auto name = [](const UaReference *reference) {
        const ZuVideNode *target = reference->target();
        return target ? target->displayName().text() : QString();
    };
    // Names that differ only in case, such as Pump and pump, give 0 here and leave the order to
    // the ids.
    if (const int order = name(a).compare(name(b), Qt::CaseInsensitive))
        return order < 0;
    if (a->referenceType() != b->referenceType())
        return a->referenceType() < b->referenceType();
    if (a->targetNodeId() != b->targetNodeId())
        return a->targetNodeId() < b->targetNodeId();
    // Two references that agree in all keys give false both ways round. The sort needs this strict
    // ordering, so the last comparison must not become "less or equal".
    return a->sourceNodeId() < b->sourceNodeId();
}

} // namespace

// A copied QDomDocument shares its content with the original, so elements made here belong to the
// caller's document. The aliases are used without a check for null and have to outlive the writer.
XmlNodeWriter::XmlNodeWriter(const QDomDocument &document, const QList<quint16> &fileNamespaces,
                             XmlAliases *aliases)
    : m_document(document)
    , m_namespaces(fileNamespaces)
    , m_pAliases(aliases)
{}

// --- Elements ---

QDomElement XmlNodeWriter::appendElement(QDomElement &parent, const QString &name)
{
    QDomElement element = m_document.createElement(name);
    // A QDomElement is a handle to the node in the tree, so the caller can go on filling the
    // returned element after it has been appended.
    parent.appendChild(element);
    return element;
}

QDomElement XmlNodeWriter::appendText(QDomElement &parent, const QString &name, const QString &text)
{
    QDomElement element = appendElement(parent, name);
    // The text goes in as it is; Qt escapes characters such as the ampersand when the document is
    // saved, so callers must not do it themselves.
    element.appendChild(m_document.createTextNode(text));
    return element;
}

QDomElement XmlNodeWriter::appendExtension(QDomElement &extensions)
{
    return appendElement(extensions, u"Extension"_s);
}

// Returns the inner element, not the Extension around it, so what the caller adds lands in the
// program's own namespace. Each call makes a new Extension.
QDomElement XmlNodeWriter::appendOwnExtension(QDomElement &extensions, const QString &name)
{
    QDomElement extension = appendExtension(extensions);
    QDomElement element = appendElement(extension, name);
    // appendElement() makes elements without a namespace, so it is declared as a plain attribute.
    // When the file is read back, children without a prefix, such as User and Group, fall into
    // this namespace too.
    element.setAttribute(u"xmlns"_s, NamespaceGlobals::Schema_Velmora_Extensions);
    return element;
}

void XmlNodeWriter::appendLocalizedText(QDomElement &parent, const QString &name,
                                        const UaLocalizedText &text)
{
    // An empty text still gives an element. Callers that want none test for it first, as
    // writeNode() does with the description.
    QDomElement element = appendText(parent, name, text.text());
    if (!text.locale().isEmpty())
        element.setAttribute(u"Locale"_s, text.locale());
}

// --- Nodes ---

QDomElement XmlNodeWriter::writeNode(const ZuVideNode *node)
{
    QDomElement element
        = m_document.createElement("UA"_L1 + ZuVideNode::nodeClassToString(node->nodeClass()));
    setAttributes(element, node);
    // The schema fixes the order of the children: the ones common to all nodes stand before those
    // of a node class. This is why setClassAttributes() runs last, as it may append Value,
    // InverseName or Definition.
    appendLocalizedText(element, u"DisplayName"_s, node->displayName());
    if (!node->description().isEmpty())
        appendLocalizedText(element, u"Description"_s, node->description());
    if (node->documentation())
        appendText(element, u"Documentation"_s, node->documentation()->toString());
    setReferences(element, node);
    setExtensions(element, node);
    setClassAttributes(element, node);
    return element;
}

void XmlNodeWriter::setAttributes(QDomElement &element, const ZuVideNode *node)
{
    const UaQualifiedName browseName = node->browseName();
    // Ids in a NodeSet file count namespaces by the file's own table, so they go through
    // m_namespaces instead of being printed with the program's indexes.
    element.setAttribute(u"NodeId"_s, m_namespaces.nodeIdToString(node->nodeId()));
    element.setAttribute(u"BrowseName"_s, m_namespaces.qualifiedNameToString(browseName));
    setSymbolicName(element, node->storedSymbolicName(), browseName.name());
    setNumber(element, u"WriteMask"_s, node->writeMask(), g_uiWriteMaskDefault);
    setNumber(element, u"UserWriteMask"_s, node->userWriteMask(), g_uiUserWriteMaskDefault);
    const UaNodeId parentId = AwaitedReferences::linkedNodeId(node, InternalReference::ModelParent);
    // Node classes are single bits and Types is a mask of them. In the schema ParentNodeId belongs
    // to instances, so a type goes without it even if the model knows a parent.
    if (!parentId.isNull() && !(node->nodeClass() & NodeClasses::Types))
        element.setAttribute(u"ParentNodeId"_s, m_namespaces.nodeIdToString(parentId));
}

void XmlNodeWriter::setClassAttributes(QDomElement &element, const ZuVideNode *node)
{
    switch (node->nodeClass()) {
    case ZuVideNode::Object:
        // The cast gives the zero the type of the attribute; a plain 0 would be an int and
        // setNumber() could not deduce T.
        setNumber(element, u"EventNotifier"_s, node->eventNotifier(), quint8(0));
        break;
    case ZuVideNode::Variable:
        setVariableAttributes(element, node);
        setNumber(element, u"AccessLevel"_s, node->accessLevel(), g_uiDefaultAccessLevel);
        setNumber(element, u"UserAccessLevel"_s, node->userAccessLevel(), g_uiDefaultAccessLevel);
        // Through setNumber() a double would keep just six significant digits: 1234567.5 would
        // become 1.23457e+06.
        if (node->minimumSamplingInterval() != g_dDefaultSamplingInterval)
            element.setAttribute(u"MinimumSamplingInterval"_s,
                                 XmlForms::fromNumber(node->minimumSamplingInterval()));
        setBool(element, u"Historizing"_s, node->historizing(), g_bDefaultHistorizing);
        break;
    case ZuVideNode::Method: {
        setBool(element, u"Executable"_s, node->executable(), g_bDefaultExecutable);
        setBool(element, u"UserExecutable"_s, node->userExecutable(), g_bDefaultUserExecutable);
        // The node class is all that tells that this node is a UaMethod, so the cast has to stay
        // inside this case.
        const ZuVideNode *declaration = static_cast<const UaMethod *>(node)->methodDeclaration();
        if (declaration)
            element.setAttribute(u"MethodDeclarationId"_s,
                                 m_namespaces.nodeIdToString(declaration->nodeId()));
        break;
    }
    case ZuVideNode::ObjectType:
        setBool(element, u"IsAbstract"_s, node->isAbstract(), g_bDefaultIsAbstract);
        break;
    case ZuVideNode::VariableType:
        setBool(element, u"IsAbstract"_s, node->isAbstract(), g_bDefaultIsAbstract);
        // A variable type shares data type, rank, dimensions and value with a variable, but gets
        // no access levels, sampling interval or historizing.
        setVariableAttributes(element, node);
        break;
    case ZuVideNode::ReferenceType:
        setBool(element, u"IsAbstract"_s, node->isAbstract(), g_bDefaultIsAbstract);
        setBool(element, u"Symmetric"_s, node->symmetric(), g_bDefaultSymmetric);
        if (!node->inverseName().isEmpty())
            appendLocalizedText(element, u"InverseName"_s, node->inverseName());
        break;
    case ZuVideNode::DataType:
        setBool(element, u"IsAbstract"_s, node->isAbstract(), g_bDefaultIsAbstract);
        setDefinition(element, static_cast<const UaDataType *>(node));
        break;
    case ZuVideNode::View:
        setBool(element, u"ContainsNoLoops"_s, node->containsNoLoops(), g_bDefaultContainsNoLoops);
        break;
    case ZuVideNode::NoClass:
        break;
    }
}

void XmlNodeWriter::setVariableAttributes(QDomElement &element, const ZuVideNode *node)
{
    setDataType(element, node->dataTypeId());
    setNumber(element, u"ValueRank"_s, node->valueRank(), g_iDefaultValueRank);
    if (!node->arrayDimensions().isEmpty())
        element.setAttribute(u"ArrayDimensions"_s,
                             XmlForms::arrayDimensionsHelper(node->arrayDimensions()));
    setValue(element, XmlValueWriter::valueOf(node));
}

void XmlNodeWriter::setTypeAttribute(QDomElement &element, const QString &name,
                                     const UaNodeId &typeId)
{
    // An empty alias means that the id itself is written: a HasComponent reference shows its alias
    // if there is one, otherwise i=47.
    const QString alias = m_pAliases->use(typeId);
    element.setAttribute(name, alias.isEmpty() ? m_namespaces.nodeIdToString(typeId) : alias);
}

void XmlNodeWriter::setDataType(QDomElement &element, const UaNodeId &dataTypeId)
{
    // Fields of structures come through here as well, so they share the default data type with
    // variables.
    if (dataTypeId != g_defaultDataTypeId)
        setTypeAttribute(element, u"DataType"_s, dataTypeId);
}

void XmlNodeWriter::setSymbolicName(QDomElement &element, const QString &symbolicName,
                                    const QString &name)
{
    // With the name "Flow rate" the symbolic name FlowRate is worth writing; with the name
    // FlowRate it would only repeat it. One that isSymbolicName() rejects is left out without a
    // message.
    if (symbolicName != name && XmlForms::isSymbolicName(symbolicName))
        element.setAttribute(u"SymbolicName"_s, symbolicName);
}

void XmlNodeWriter::setValue(QDomElement &element, const UaValue &value)
{
    if (value.isNull())
        return;
    XmlEncoder encoder(appendElement(element, u"Value"_s));
    encoder.setTypesPrefix(u"uax"_s);
    encoder.setNamespaceMapping(m_namespaces.namespaces());
    XmlValueWriter::write(value, encoder);
    // The encoder works on its own list of namespaces, which can grow when a value holds ids.
    // Without taking it back, the next new namespace could get an index that the value has already
    // used for another one.
    m_namespaces = FileNamespaces(encoder.namespaceMapping());
}

// --- References ---

void XmlNodeWriter::setReferences(QDomElement &element, const ZuVideNode *node)
{
    if (node->references().isEmpty())
        return;
    QList<const UaReference *> written;
    for (const QPointer<UaReference> &reference : node->references()) {
        // A QPointer turns null when its reference is deleted, so the list can have empty entries.
        if (!reference || isStandIn(reference))
            continue;
        // The list holds both directions, and the node is the source of the forward ones. The
        // filter looks at the other end, and each direction has its own list of excluded types.
        const bool isForward = reference->source() == node;
        const UaNodeId other = isForward ? reference->targetNodeId() : reference->sourceNodeId();
        const QList<UaNodeId> &excluded = isForward ? g_lstExcludeForward : g_lstExcludeInverse;
        // With 2 as the current namespace, a reference to a node of namespace 1 is written and one
        // to namespace 3 is not.
        if (other.namespaceIndex() <= m_iCurrentNamespace
            && !excluded.contains(reference->referenceType()))
            written.append(reference);
    }
    std::ranges::sort(written, standsBefore);
    QDomElement references = appendElement(element, u"References"_s);
    for (const UaReference *reference : std::as_const(written)) {
        const bool isForward = reference->source() == node;
        setReference(references, reference->referenceType(),
                     isForward ? reference->targetNodeId() : reference->sourceNodeId(), isForward);
    }
    // Awaited references follow the sorted ones in their own order. Neither the namespace filter
    // nor the excluded types apply to them.
    for (const AwaitedReference &awaited : AwaitedReferences::ofNode(node)) {
        if (!awaited.linkType)
            setReference(references, awaited.type, awaited.otherId, awaited.startsAtNode);
    }
}

void XmlNodeWriter::setReference(QDomElement &references, const UaNodeId &type,
                                 const UaNodeId &otherId, bool isForward)
{
    QDomElement element
        = appendText(references, u"Reference"_s, m_namespaces.nodeIdToString(otherId));
    setTypeAttribute(element, u"ReferenceType"_s, type);
    // The schema's default for IsForward is true, so only inverse references state it.
    if (!isForward)
        element.setAttribute(u"IsForward"_s, u"false"_s);
}

// --- Definitions of data types ---

void XmlNodeWriter::setDefinition(QDomElement &element, const UaDataType *dataType)
{
    const DaAbstractEncoding *definition = dataType->definition();
    // No element at all, because a Definition without fields would stand for a structure that is
    // empty.
    if (!definition)
        return;
    QDomElement child = appendElement(element, u"Definition"_s);
    child.setAttribute(u"Name"_s, m_namespaces.qualifiedNameToString(definition->name()));
    // Compared with the bare name: against the form with its namespace, such as 1:Mode, an equal
    // symbolic name would look different.
    setSymbolicName(child, definition->symbolicName(), definition->name().name());
    if (definition->type() == DaAbstractEncoding::Enumeration) {
        // Whether the values are bits is asked of the data type, not of its definition.
        setBool(child, u"IsOptionSet"_s, dataType->isBitfield(), false);
        const auto *enumeration = static_cast<const DaEnumeration *>(definition);
        for (int i = 0; i < enumeration->numChildren(); ++i)
            setEnumValue(child, enumeration->child(i));
        return;
    }
    // Whatever is not an enumeration is handled as a DaStructure from here on; a union differs
    // from a structure just by this flag.
    setBool(child, u"IsUnion"_s, definition->type() == DaAbstractEncoding::Union, false);
    const auto *structure = static_cast<const DaStructure *>(definition);
    for (int i = 0; i < structure->numChildren(); ++i)
        setField(child, structure->child(i));
}

void XmlNodeWriter::setField(QDomElement &definition, const DaField *field)
{
    QDomElement element = appendElement(definition, u"Field"_s);
    element.setAttribute(u"Name"_s, field->name());
    setDataType(element, field->dataTypeId());
    setNumber(element, u"ValueRank"_s, field->valueRank(), g_iDefaultValueRank);
    setSymbolicName(element, field->symbolicName(), field->name());
    setBool(element, u"IsOptional"_s, field->isOptional(), false);
    if (!field->description().isEmpty())
        appendLocalizedText(element, u"Description"_s, field->description());
}

void XmlNodeWriter::setEnumValue(QDomElement &definition, const DaEnumValue *value)
{
    QDomElement element = appendElement(definition, u"Field"_s);
    element.setAttribute(u"Name"_s, value->name());
    // Written even when it is 0, since the schema's default for a missing Value is -1.
    element.setAttribute(u"Value"_s, QString::number(value->value()));
    setSymbolicName(element, value->symbolicName(), value->name());
    if (!value->description().isEmpty())
        appendLocalizedText(element, u"Description"_s, value->description());
}

// --- Access rights and what the program only keeps ---

void XmlNodeWriter::setExtensions(QDomElement &element, const ZuVideNode *node)
{
    const NodeAccessInfo defaultInfo
        = ModelExtensions::defaultNodeAccessInfo(node->nodeId().namespaceIndex());
    NodeAccessInfo info = node->nodeAccessInfo();
    // In this mode a node without rights of its own gets the defaults of its namespace spelled
    // out, as the file says them nowhere else.
    if (info.isNull() && m_bWritesDefaultRights)
        info = defaultInfo;
    // Normally only rights that differ from the defaults are written, so equal ones are dropped
    // even if set at the node. When default rights are to be written, any info that is not null
    // goes out.
    const bool writesInfo = !info.isNull() && (m_bWritesDefaultRights || !(info == defaultInfo));
    const QList<QDomNode> kept = node->extensions();
    // Avoids an empty Extensions element.
    if (!writesInfo && kept.isEmpty())
        return;

    QDomElement extensions = appendElement(element, u"Extensions"_s);
    if (writesInfo) {
        QDomElement child = appendOwnExtension(extensions, u"NodeAccessInfo"_s);
        setNodeAccessInfoContent(child, info);
    }
    // A copy is needed because appendChild() moves a node that already has a parent: the model
    // would lose its extension with the first save. Each one gets an Extension of its own.
    for (const QDomNode &extension : kept)
        XmlText::appendCopy(appendExtension(extensions), extension);
}

void XmlNodeWriter::setNodeAccessInfoContent(QDomElement &element, const NodeAccessInfo &info)
{
    setBool(element, u"EncryptionRequired"_s, info.encryptionRequired(), false);
    setBool(element, u"SigningRequired"_s, info.signingRequired(), false);
    // Entries refer to a user by entry.user(), which is looked up here for the ID in the file.
    // Groups use the same call but have their own instance, so the two must not be mixed up.
    const UserManagerment *users = UserManagerment::createUserInstace();
    for (const AssignedPermissions &entry : info.users())
        setAssignedPermission(element, u"User"_s, users->user(entry.user()), entry);
    const UserManagerment *groups = UserManagerment::createGroupInstace();
    for (const AssignedPermissions &entry : info.groups())
        setAssignedPermission(element, u"Group"_s, groups->user(entry.user()), entry);
    // Without any rights for others the element is left out, so its absence means none.
    if (info.other().accessRights())
        appendText(element, u"Other"_s, XmlForms::permissionsToString(info.other()));
}

void XmlNodeWriter::setAssignedPermission(QDomElement &element, const QString &name,
                                          const QString &id, const Permissions &permissions)
{
    // The returned handle is a temporary, but it points to the node in the tree, so the attribute
    // stays.
    appendText(element, name, XmlForms::permissionsToString(permissions)).setAttribute(u"ID"_s, id);
}
