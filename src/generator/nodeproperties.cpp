/*
 * Answers the property names that templates ask of a node with a text, a truth value, a number or
 * another node. read() tries a table of small reader functions first, then the access rights, then
 * the comments, which are documentation and member tables. The helpers at the top turn raw values
 * into a BrowseResult, so that the table entries stay one call long. An empty result means that
 * the node has nothing to tell, while std::nullopt means that the name is not known. isComment()
 * and the reading of comments share one pattern and so agree on the names.
 */
#include "nodeproperties.h"

#include "core/daabstractencoding.h"
#include "core/textforms.h"
#include "documentation/details.h"
#include "documentation/membertablecreator.h"
#include "documentation/nodedocumentation.h"
#include "documentation/paragraph.h"
#include "documentation/printerfactory.h"
#include "documentation/text.h"
#include "generator/templatevalue.h"
#include "nodes/uadatatype.h"
#include "nodes/usermanagerment.h"
#include "nodeset/xmlforms.h"
#include "services/instances/instantiator.h"

#include <QHash>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

using Documentation = NodeDocumentation::NodeDocumentation;
using NodeDocumentation::MemberTableCreator;
using Reader = BrowseResult (*)(ZuVideNode *);

BrowseResult text(const QString &text)
{
    return BrowseResult(text);
}
// The 64-bit parameter takes negative numbers as well as unsigned 32-bit ones, so 4294967295 does
// not turn into -1.
BrowseResult number(qint64 number)
{
    return BrowseResult(QString::number(number));
}
BrowseResult truth(bool value)
{
    return BrowseResult(TextForms::fromBool(value));
}
// Gives the template the node behind the id instead of the id as text, so that it can read on from
// there.
BrowseResult node(const UaNodeId &id)
{
    return BrowseResult(ZuVideNode::findNode(id));
}

// The key is passed on to TemplateValue, so the name in the table and the name read from the value
// have to be the same.
BrowseResult valueProperty(const ZuVideNode *node, const QString &key)
{
    return BrowseResult(TemplateValue(node->value()).read(key));
}

/// Without its type, as it stands behind "i=", "s=", "g=" or "b=".
QString identifier(UaNodeId id)
{
    // The id is a copy, so the node keeps its namespace. Index 0 drops the "ns=" part from the XML
    // form: "ns=2;i=85" becomes "i=85", and cutting two characters leaves "85".
    id.setNamespaceIndex(0);
    return id.toXmlString().sliced(2);
}

QString identifierType(const UaNodeId &id)
{
    switch (id.identifierType()) {
    case UaNodeId::Numeric:
        return u"Numeric"_s;
    case UaNodeId::String:
        return u"String"_s;
    case UaNodeId::Guid:
        return u"Guid"_s;
    case UaNodeId::ByteString:
        return u"ByteString"_s;
    }
    return {};
}

// Empty for nodes that are no data types. Otherwise the kind comes from the data type, and only
// unions need a look at the definition.
QString kind(const ZuVideNode *node)
{
    const auto *dataType = dynamic_cast<const UaDataType *>(node);
    if (!dataType)
        return {};
    switch (dataType->type()) {
    case UaDataType::StructureKind: {
        const DaAbstractEncoding *definition = dataType->definition();
        // A structure without a definition counts as a plain "Structure", since only the
        // definition can tell that it is a union.
        const bool isUnion = definition && definition->type() == DaAbstractEncoding::Union;
        return isUnion ? u"Union"_s : u"Structure"_s;
    }
    case UaDataType::EnumerationKind:
        return u"Enumeration"_s;
    case UaDataType::BitfieldKind:
        return u"OptionSet"_s;
    case UaDataType::SimpleKind:
        break;
    }
    return u"Simple"_s;
}

// The rule is stored as an id, and its name is the browse name of the node found there; empty when
// no such node is found.
QString modellingRule(const ZuVideNode *node)
{
    const ZuVideNode *rule = ZuVideNode::findNode(node->modellingRule());
    return rule ? rule->browseName().name() : QString();
}

// The table is built on the first call and shared by later ones. The lambdas capture nothing,
// which lets them convert to plain function pointers; a lambda with a capture would not compile
// here. Keys are compared with their case, so "needsImport" has to begin with a small letter.
const QHash<QString, Reader> &readersByKey()
{
    static const QHash<QString, Reader> map{
        { u"NodeId"_s, [](ZuVideNode *n) { return text(n->nodeId().toXmlString()); } },
        { u"Identifier"_s, [](ZuVideNode *n) { return text(identifier(n->nodeId())); } },
        { u"IdentifierType"_s, [](ZuVideNode *n) { return text(identifierType(n->nodeId())); } },
        { u"NamespaceIndex"_s, [](ZuVideNode *n) { return number(n->nodeId().namespaceIndex()); } },
        { u"NodeClass"_s,
          [](ZuVideNode *n) { return text(ZuVideNode::nodeClassToString(n->nodeClass())); } },
        { u"BrowseName"_s, [](ZuVideNode *n) { return text(n->browseName().name()); } },
        { u"BrowseNameIndex"_s,
          [](ZuVideNode *n) { return number(n->browseName().namespaceIndex()); } },
        { u"InverseName"_s, [](ZuVideNode *n) { return text(n->inverseName().text()); } },
        { u"DisplayName"_s, [](ZuVideNode *n) { return text(n->displayName().text()); } },
        { u"Description"_s,
          [](ZuVideNode *n) { return text(TextForms::cStringLiteral(n->description().text())); } },
        { u"DescriptionComment"_s,
          [](ZuVideNode *n) { return text(TextForms::blockComment(n->description().text())); } },
        { u"DescriptionLocal"_s, [](ZuVideNode *n) { return text(n->description().locale()); } },
        { u"DisplayNameLocale"_s, [](ZuVideNode *n) { return text(n->displayName().locale()); } },
        { u"InverseNameLocale"_s, [](ZuVideNode *n) { return text(n->inverseName().locale()); } },
        { u"WriteMask"_s, [](ZuVideNode *n) { return number(n->writeMask()); } },
        { u"UserWriteMask"_s, [](ZuVideNode *n) { return number(n->userWriteMask()); } },
        { u"Symmetric"_s, [](ZuVideNode *n) { return truth(n->symmetric()); } },
        { u"ContainsNoLoops"_s, [](ZuVideNode *n) { return truth(n->containsNoLoops()); } },
        { u"EventNotifier"_s, [](ZuVideNode *n) { return number(n->eventNotifier()); } },
        { u"Executable"_s, [](ZuVideNode *n) { return truth(n->executable()); } },
        { u"UserExecutable"_s, [](ZuVideNode *n) { return truth(n->userExecutable()); } },
        { u"AccessLevel"_s, [](ZuVideNode *n) { return number(n->accessLevel()); } },
        { u"UserAccessLevel"_s, [](ZuVideNode *n) { return number(n->userAccessLevel()); } },
        { u"MinimumSamplingInterval"_s,
          [](ZuVideNode *n) { return text(TextForms::fromNumber(n->minimumSamplingInterval())); } },
        { u"Historizing"_s, [](ZuVideNode *n) { return truth(n->historizing()); } },
        { u"ArrayDimensions"_s,
          [](ZuVideNode *n) {
              return text(XmlForms::arrayDimensionsHelper(n->arrayDimensions()));
          } },
        { u"ValueType"_s, [](ZuVideNode *n) { return valueProperty(n, u"ValueType"_s); } },
        { u"IsArray"_s, [](ZuVideNode *n) { return valueProperty(n, u"IsArray"_s); } },
        { u"IsAbstract"_s, [](ZuVideNode *n) { return truth(n->isAbstract()); } },
        { u"ValueRank"_s, [](ZuVideNode *n) { return number(n->valueRank()); } },
        { u"Value"_s, [](ZuVideNode *n) { return text(n->value().setString()); } },
        { u"SuperType"_s, [](ZuVideNode *n) { return BrowseResult(n->superType()); } },
        { u"TypeDefinition"_s, [](ZuVideNode *n) { return node(n->typeDefinitionId()); } },
        { u"DataType"_s, [](ZuVideNode *n) { return node(n->dataTypeId()); } },
        { u"Parent"_s, [](ZuVideNode *n) { return BrowseResult(n->modelParent()); } },
        { u"InstanceDeclaration"_s,
          [](ZuVideNode *n) { return BrowseResult(n->instanceDeclarationNode()); } },
        { u"ModellingRule"_s, [](ZuVideNode *n) { return text(modellingRule(n)); } },
        { u"IsMandatory"_s, [](ZuVideNode *n) { return truth(Instantiator::isMandatory(n)); } },
        { u"IsOptional"_s, [](ZuVideNode *n) { return truth(Instantiator::isOptional(n)); } },
        { u"IsMandatoryPlaceholder"_s,
          [](ZuVideNode *n) { return truth(Instantiator::isMandatoryPlaceHolder(n)); } },
        { u"IsOptionalPlaceholder"_s,
          [](ZuVideNode *n) { return truth(Instantiator::isOptionalPlaceHolder(n)); } },
        { u"IsInstanceDeclaration"_s,
          [](ZuVideNode *n) { return truth(Instantiator::isInstanceDeclaration(n)); } },
        { u"Kind"_s, [](ZuVideNode *n) { return text(kind(n)); } },
        { u"needsImport"_s, [](ZuVideNode *n) { return truth(ZuVideNode::needsImport(n)); } },
    };
    return map;
}

std::unique_ptr<NodeDocumentation::Paragraph> paragraph(const QString &text)
{
    auto paragraph = std::make_unique<NodeDocumentation::Paragraph>();
    paragraph->addText(std::make_unique<NodeDocumentation::PlainText>(text));
    return paragraph;
}

/// The description is the brief of a node without documentation. Where that is only a link, as in
/// official models, both are printed.
QString documentation(ZuVideNode *node, int indent, const QString &part)
{
    // The whole text has to be one address without blanks. A sentence that contains a link is
    // documentation of its own and does not match.
    static const QRegularExpression link(u"^https?://\\S+$"_s);
    // Has to live until the printing is done, because source may point to it.
    Documentation fromDescription;
    const Documentation *source = node->documentation();
    const QString description = node->description().text();
    const QString documented = source ? source->toString() : QString();
    // With a description "Speed" and no documentation, "Speed" is the brief. With a link as
    // documentation, "Speed" is the brief and the link becomes the details. With real
    // documentation, or without a description, the documentation stays as it is.
    if (!description.isEmpty() && (!source || link.match(documented).hasMatch())) {
        fromDescription.setBrief(paragraph(description));
        if (source) {
            fromDescription.setDetails(std::make_unique<NodeDocumentation::Details>());
            fromDescription.details()->addElement(paragraph(documented));
        }
        source = &fromDescription;
    }
    // Neither documentation nor a description: the result is an empty text, not even the frame of
    // a comment.
    if (!source)
        return {};

    // The printer gathers the output of the calls below, and its content is read once they are
    // done.
    const auto printer = NodeDocumentation::PrinterFactory::createPrinter(node, indent);
    if (part == "Brief"_L1)
        source->printBrief(printer.get());
    else if (part == "Details"_L1)
        source->printDetails(printer.get());
    else
        source->print(printer.get());
    return TextForms::blockComment(printer->content());
}

// Group 1 is the indent, group 2 the part of the documentation, group 3 the part of the member
// table. "Documentation4Brief" gives "4" and "Brief", "MemberTableCppBase" gives "Base" in group
// 3. Three digits at most keep the indent far from an overflow.
QRegularExpressionMatch matchComment(const QString &key)
{
    static const QRegularExpression form(
        u"^(?:Documentation([0-9]{0,3})(|Brief|Details)|MemberTableCpp(|Base|Data))$"_s);
    return form.match(key);
}

// std::nullopt tells that the key has not the form of a comment; a node without documentation
// gives an empty text instead.
std::optional<QString> comment(ZuVideNode *node, const QString &key)
{
    const QRegularExpressionMatch match = matchComment(key);
    if (!match.hasMatch())
        return std::nullopt;
    // The pattern has matched already, so the beginning is enough to tell the two forms apart.
    // Without digits the captured text is empty, and toInt() makes an indent of 0 of it.
    if (key.startsWith("Documentation"_L1))
        return documentation(node, match.captured(1).toInt(), match.captured(2));

    const QString part = match.captured(3);
    QString table = part == "Base"_L1 ? MemberTableCreator::cppTablesBase(node)
        : part == "Data"_L1           ? MemberTableCreator::cppTablesData(node)
                                      : MemberTableCreator::cppTables(node);
    // One line break at the end would otherwise become an empty last line of the comment.
    if (table.endsWith(u'\n'))
        table.chop(1);
    return TextForms::blockComment(table);
}

} // namespace

std::optional<BrowseResult> NodeProperties::read(ZuVideNode *node, const QString &key)
{
    // An unknown key gives a null function pointer. The table has to come first: "AccessLevel" is
    // an entry of it, but also begins with "Access" and would be refused below.
    if (const Reader reader = readersByKey().value(key))
        return reader(node);
    // A name that begins with "Access" is not tried as a comment, as no comment begins that way.
    if (key.startsWith("Access"_L1)) {
        if (const auto access = readAccess(node->nodeAccessInfo(), key))
            return BrowseResult(*access);
    } else if (const auto text = comment(node, key)) {
        return BrowseResult(*text);
    }
    return std::nullopt;
}

bool NodeProperties::isComment(const QString &key)
{
    // Looks at the form of the key alone, so no node is needed and nothing is printed.
    return matchComment(key).hasMatch();
}

// Works on the access information and not on a node, so it also serves callers that have only the
// former.
std::optional<QString> NodeProperties::readAccess(const NodeAccessInfo &info, const QString &key)
{
    // The rights are printed as one decimal number that holds all their bits.
    const auto rights = [](const Permissions &permissions) {
        return QString::number(permissions.accessRights());
    };
    if (key == "AccessUser"_L1)
        return UserManagerment::createUserInstace()->user(info.user().user());
    if (key == "AccessUserRights"_L1)
        return rights(info.user());
    // Groups have a table of their own, but it is asked with the same user() call as the table of
    // users.
    if (key == "AccessGroup"_L1)
        return UserManagerment::createGroupInstace()->user(info.group().user());
    if (key == "AccessGroupRights"_L1)
        return rights(info.group());
    if (key == "AccessOtherRights"_L1)
        return rights(info.other());
    if (key == "AccessSigning"_L1)
        return TextForms::fromBool(info.signingRequired());
    if (key == "AccessEncryption"_L1)
        return TextForms::fromBool(info.encryptionRequired());
    // Lets read() tell an unknown name from a right whose text is empty.
    return std::nullopt;
}
