/*
 * Builds the tables that list the members of a node, either for comments in generated C++ code or
 * for the Doxygen page of a type. Each public method collects the children whose model parent is
 * the node, turns them into rows of text cells and leaves the layout to MemberTableCreatorTable.
 * The C++ variants share MemberTables and link to accessors, while doxyTable() has a single table
 * whose links are made by PageLinks. Rows must supply their cells in the order of the table's
 * header, as nothing but the position ties a cell to its column.
 */
#include "membertablecreator.h"

#include "core/textforms.h"
#include "documentation/membertablecreatortable.h"
#include "nodes/nodeclasses.h"
#include "nodes/uadatatype.h"
#include "nodes/uareference.h"

using namespace Qt::StringLiterals;

namespace NodeDocumentation {

namespace {

// One table for each kind of member. A change to a header needs the same change in objectRow(),
// variableRow() or the method row in cppTables().
struct MemberTables
{
    MemberTableCreatorTable objects{ { u"Browse Name"_s, u"TypeDefinition"_s, u"Modelling Rule"_s,
                                       u"See Also"_s } };
    MemberTableCreatorTable variables{ { u"Browse Name"_s, u"DataType"_s, u"TypeDefinition"_s,
                                         u"Modelling Rule"_s, u"See Also"_s } };
    MemberTableCreatorTable methods{ { u"Browse Name"_s, u"Modelling Rule"_s } };
};

/// The browse name, with the brackets of a placeholder shown instead of read as HTML. Neither can
/// it start the next cell.
QString escapedName(const ZuVideNode *node)
{
    // A null node gives an empty cell, so callers can pass the result of findNode() directly.
    // "<Drive>" becomes "\<Drive\>".
    QString name = node ? node->browseName().name() : QString();
    for (const QChar character : { u'<', u'>', u'|' })
        name.replace(character, u'\\' + QString(character));
    return name;
}

// A node without a rule, or with a rule that is not loaded, is shown as "None".
QString modellingRuleName(const ZuVideNode *node)
{
    const ZuVideNode *rule = ZuVideNode::findNode(node->modellingRule());
    return rule ? rule->browseName().name() : u"None"_s;
}

// Decides whether a row links to accessors. Any other rule, such as that of a placeholder, gives a
// row without links.
bool hasAccessor(const ZuVideNode *node)
{
    const UaNodeId rule = node->modellingRule();
    return rule == BaseNodeId::Mandatory || rule == BaseNodeId::Optional;
}

QStringList objectRow(const ZuVideNode *node, const QString &seeAlso)
{
    return { escapedName(node), escapedName(ZuVideNode::findNode(node->typeDefinitionId())),
             modellingRuleName(node), seeAlso };
}

QStringList variableRow(const ZuVideNode *node, const QString &seeAlso)
{
    return { escapedName(node), escapedName(ZuVideNode::findNode(node->dataTypeId())),
             escapedName(ZuVideNode::findNode(node->typeDefinitionId())), modellingRuleName(node),
             seeAlso };
}

/// The references from the node to the children that belong to it.
QList<const UaReference *> memberReferences(const ZuVideNode *node)
{
    QList<const UaReference *> members;
    for (const QPointer<UaReference> &reference : node->outgoingReferences()) {
        const ZuVideNode *target = reference->target();
        // A node can also refer to nodes that live elsewhere, such as its type definition; the
        // model parent tells them from its own children.
        if (target && target->modelParent() == node)
            members.append(reference);
    }
    return members;
}

/// The members that the type adds to what it inherits.
QList<const ZuVideNode *> ownMembers(const ZuVideNode *node)
{
    QList<const ZuVideNode *> members;
    for (const UaReference *reference : memberReferences(node)) {
        const ZuVideNode *target = reference->target();
        // A member that overrides an inherited one is left out, so the table of a subtype does not
        // repeat it.
        if (!target->overridedNode())
            members.append(target);
    }
    return members;
}

QString tableBlock(const MemberTableCreatorTable &table, const QString &title)
{
    // A kind without members leaves no title behind.
    if (table.rows() == 0)
        return {};
    QString text = u" *\n *  **%1:**\n *\n"_s.arg(title);
    for (const QString &line : table.toFormatedStringList())
        text += " *  "_L1 + line + u'\n';
    return TextForms::blockComment(text);
}

// Joins the three tables and closes with a " *" line, so the result is not empty even for a node
// without members.
QString tableBlocks(const MemberTables &tables, const ZuVideNode *node)
{
    // For a type "PumpType" the titles read "Object members of the PumpType" and so on; for other
    // nodes they are just "Objects", "Variables" and "Methods".
    const QString suffix = node->nodeClass() & NodeClasses::InstanceTypes
        ? " members of the "_L1 + node->browseName().name()
        : u"s"_s;
    return tableBlock(tables.objects, "Object"_L1 + suffix)
        + tableBlock(tables.variables, "Variable"_L1 + suffix)
        + tableBlock(tables.methods, "Method"_L1 + suffix) + " *"_L1;
}

/// Variables of a generated base class, each with its accessors.
void addVariableRow(MemberTableCreatorTable &table, const ZuVideNode *child)
{
    // Both places take the same name: "Speed" gives "\ref getSpeed, \ref setSpeed".
    const QString accessors = u"\\ref get%1, \\ref set%1"_s.arg(child->symbolicName());
    table.addRow(variableRow(child, hasAccessor(child) ? accessors : QString()));
}

/// Makes the links on the page of a type.
class PageLinks
{
public:
    PageLinks(const ZuVideNode *from, const QString &prefix,
              const QMap<QString, QString> &namespaceMapping)
        : m_pFrom(from)
        , m_strPrefix(prefix)
        , m_mapNamespaces(namespaceMapping)
    {}

    // With the prefix "plant", the type "PumpType" of the page's own namespace gives \ref
    // plant_PumpType "PumpType". A type of another namespace takes its prefix from the mapping,
    // which is keyed by URI because indexes depend on the loaded models. A null target gives an
    // empty cell.
    [[nodiscard]] QString toType(const ZuVideNode *target) const
    {
        if (!target)
            return {};
        const quint16 index = target->nodeId().namespaceIndex();
        const QString prefix = index == m_pFrom->nodeId().namespaceIndex()
            ? m_strPrefix
            : m_mapNamespaces.value(UaNodeId::namespaceUri(index));
        return u"\\ref %1_%2 \"%3\""_s.arg(prefix, target->symbolicName(), escapedName(target));
    }

    /// The simple data types of the base namespace have no page.
    [[nodiscard]] QString toDataType(const UaNodeId &id) const
    {
        const ZuVideNode *node = ZuVideNode::findNode(id);
        const auto *dataType = dynamic_cast<const UaDataType *>(node);
        // In namespace 0 only enumerations and structures are linked, so a type such as Double
        // appears as its bare name.
        const bool hasPage = id.namespaceIndex() != 0
            || (dataType && (dataType->isEnum() || dataType->isStructure()));
        // A missing node goes to toType() as well, which turns it into an empty cell.
        if (!node || hasPage)
            return toType(node);
        return node->browseName().name();
    }

private:
    const ZuVideNode *m_pFrom;
    QString m_strPrefix;
    // Held by reference, so the map must outlive this object; doxyTable() uses it only within one
    // call.
    const QMap<QString, QString> &m_mapNamespaces;
};

/// The cells after the browse name.
QStringList pageCells(const ZuVideNode *child, const PageLinks &links)
{
    const ZuVideNode *type = ZuVideNode::findNode(child->typeDefinitionId());
    // The cells fill the columns from DataType to ModellingRule. Empty strings hold the places
    // that do not apply to a node class, or the later cells would move to the left.
    switch (child->nodeClass()) {
    case ZuVideNode::Variable:
        return { links.toDataType(child->dataTypeId()),
                 ZuVideNode::valueRankToString(child->valueRank()), links.toType(type),
                 modellingRuleName(child) };
    case ZuVideNode::Method:
        return { QString(), QString(), QString(), modellingRuleName(child) };
    case ZuVideNode::Object:
        return { QString(), QString(), links.toType(type), modellingRuleName(child) };
    default:
        // Other node classes add nothing, so their row ends after the browse name.
        return {};
    }
}

} // namespace

// Lists all children of the node, including those that override an inherited member, unlike the
// two variants below.
QString MemberTableCreator::cppTables(ZuVideNode *node)
{
    MemberTables tables;
    for (const UaReference *reference : memberReferences(node)) {
        const ZuVideNode *child = reference->target();
        const bool linked = hasAccessor(child);
        const auto accessor = [&](const QString &verb) {
            // For the node "PumpType", the child "Speed" and the verb "get" this gives \ref
            // PumpTypeBase::getSpeed "getSpeed".
            return u"\\ref %1Base::%3%2 \"%3%2\""_s.arg(node->symbolicName(), child->symbolicName(),
                                                        verb);
        };
        switch (child->nodeClass()) {
        case ZuVideNode::Variable: {
            const QString links = accessor(u"get"_s) + ", "_L1 + accessor(u"set"_s);
            tables.variables.addRow(variableRow(child, linked ? links : QString()));
            break;
        }
        case ZuVideNode::Object:
            // An object is linked to its getter only; a variable has a setter too.
            tables.objects.addRow(objectRow(child, linked ? accessor(u"get"_s) : QString()));
            break;
        case ZuVideNode::Method:
            // A method links by its browse name, not by an accessor made from the symbolic name.
            tables.methods.addRow({ linked ? "\\ref "_L1 + escapedName(child) : escapedName(child),
                                    modellingRuleName(child) });
            break;
        default:
            break;
        }
    }
    return tableBlocks(tables, node);
}

// Covers only what the type adds itself. Methods are not collected, so their table stays empty and
// tableBlocks() leaves it out.
QString MemberTableCreator::cppTablesBase(ZuVideNode *node)
{
    MemberTables tables;
    for (const ZuVideNode *child : ownMembers(node)) {
        if (child->nodeClass() == ZuVideNode::Variable) {
            addVariableRow(tables.variables, child);
        } else if (child->nodeClass() == ZuVideNode::Object) {
            const QString accessor = "\\ref get"_L1 + child->symbolicName();
            tables.objects.addRow(objectRow(child, hasAccessor(child) ? accessor : QString()));
        }
    }
    return tableBlocks(tables, node);
}

// Keeps the variables only, under a title for event fields. Unlike the other C++ variants, it
// returns an empty text when there are none.
QString MemberTableCreator::cppTablesData(ZuVideNode *node)
{
    MemberTables tables;
    for (const ZuVideNode *child : ownMembers(node)) {
        if (child->nodeClass() == ZuVideNode::Variable)
            addVariableRow(tables.variables, child);
    }
    return tableBlock(tables.variables, "Event Fields of the "_L1 + node->browseName().name());
}

QString MemberTableCreator::doxyTable(ZuVideNode *node, const QString &prefix,
                                      const QMap<QString, QString> &namespaceMapping)
{
    MemberTableCreatorTable table({ u"Reference"_s, u"NodeClass"_s, u"BrowseName"_s, u"DataType"_s,
                                    u"ValueRank"_s, u"TypeDefinition"_s, u"ModellingRule"_s });
    const PageLinks links(node, prefix, namespaceMapping);
    // The supertype is not a member, so memberReferences() does not supply it and it gets the
    // first row. Its cells end with the link in the BrowseName column.
    if (const ZuVideNode *superType = node->superType()) {
        table.addRow({ u"HasSupertype"_s, ZuVideNode::nodeClassToString(superType->nodeClass()),
                       links.toType(superType) });
    }
    for (const UaReference *reference : memberReferences(node)) {
        const ZuVideNode *child = reference->target();
        // Children that another namespace added to this type are left out of the page.
        if (child->nodeId().namespaceIndex() != node->nodeId().namespaceIndex())
            continue;
        QString name = escapedName(child);
        // Only a documented child is linked, to an identifier made of prefix, type and child, such
        // as "plant_PumpType_Speed". Others show their plain name.
        if (child->documentation()) {
            name = u"\\ref %1_%2_%3 \"%4\""_s.arg(prefix, node->symbolicName(),
                                                  child->symbolicName(), name);
        }
        table.addRow(QStringList{ escapedName(ZuVideNode::findNode(reference->referenceType())),
                                  ZuVideNode::nodeClassToString(child->nodeClass()), name }
                     + pageCells(child, links));
    }
    // A type with neither a supertype nor members gets no comment block at all.
    if (table.rows() == 0)
        return {};
    return TextForms::blockComment(table.toFormatedStringList().join(u'\n'));
}

} // namespace NodeDocumentation
