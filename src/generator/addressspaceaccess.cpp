/*
 * Answers queries by name about the address space: single variables, lists of namespace indexes,
 * and the nodes or other items found from a starting node. Names such as "2.Uri" are split into a
 * namespace index and a key, which then leads to the model's URI, dependencies, access rights or
 * project variables. One browse filters references by direction, type and class; the other picks a
 * helper by keyword and treats an unknown keyword as the name of a reference type. Both return
 * BrowseResult entries, and an empty list when the starting node does not exist.
 */
#include "addressspaceaccess.h"

#include "core/daabstractencoding.h"
#include "core/openproject.h"
#include "core/symbolicnamevalidator.h"
#include "core/textforms.h"
#include "generator/browseresult.h"
#include "generator/cppnames.h"
#include "generator/nodeproperties.h"
#include "generator/typeorder.h"
#include "modelfiles/nodeidnames.h"
#include "nodes/nodesofmodel.h"
#include "nodes/supertypes.h"
#include "nodes/uadatatype.h"
#include "services/datatypes/methodarguments.h"
#include "services/models/modeldependencies.h"
#include "services/models/modelextensions.h"

#include <QSet>

using namespace Qt::StringLiterals;

namespace {

// The OPC UA node classes are single bits from 1 for Object to 128 for View, so this mask covers
// all eight.
constexpr int allClasses = 0xff;

/// The classes that the name of a namespace's list stands for, 0 for another name.
int nodeClasses(const QString &keyword)
{
    if (keyword == "Nodes"_L1)
        return allClasses;
    // "Objects" is cut to "Object" and looked up; without the plural the result is 0.
    return keyword.endsWith(u's') ? ZuVideNode::nodeClassFromString(keyword.chopped(1)) : 0;
}

/// Each entry also gets the name under which a list of NodeIds has it.
QList<BrowseResult> namespaceNodes(quint16 namespaceIndex, const QString &keyword)
{
    // Each node of the model is offered to the order, which has the class mask and decides the
    // sequence.
    TypeOrder order(namespaceIndex, nodeClasses(keyword));
    for (ZuVideNode *node : nodesOfModel(namespaceIndex))
        order.add(node);

    QList<BrowseResult> result;
    NodeIdNames names;
    QSet<QString> usedNames;
    for (ZuVideNode *node : order.nodes()) {
        // Only the list of all nodes carries names. A node for which no name is found is still
        // listed, but without one.
        const std::optional<QString> path = keyword == "Nodes"_L1 ? names.name(node) : std::nullopt;
        if (!path) {
            result.append(BrowseResult(node));
            continue;
        }
        QString name = SymbolicNameValidator::toIdentifier(*path);
        // Different paths can end up as the same identifier, and some are C++ keywords. If A_B is
        // taken, the next try is A_B_ followed by the identifier of the NodeId, and this goes on
        // until the name is free.
        while (usedNames.contains(name) || CppNames::keywords().contains(name))
            name = SymbolicNameValidator::toIdentifier(name + u'_'
                                                       + node->nodeId().identifierString());
        usedNames.insert(name);
        result.append(BrowseResult(node, name));
    }
    return result;
}

/// Each once, also when several references lead to it.
QList<BrowseResult> children(const ZuVideNode *node)
{
    QList<BrowseResult> result;
    QSet<const ZuVideNode *> seen;
    for (const QPointer<UaReference> &reference : node->outgoingReferences()) {
        ZuVideNode *target = reference->target();
        // A reference alone does not make a child. The target must have this node as its model
        // parent, which leaves out type definitions, modelling rules and nodes that belong
        // elsewhere.
        if (!target || target->modelParent() != node || seen.contains(target))
            continue;
        seen.insert(target);
        result.append(BrowseResult(target));
    }
    return result;
}

/// What the nearest supertype has under that name, without what later models add. The node's link
/// may be older.
QList<BrowseResult> overridden(const ZuVideNode *node)
{
    const ZuVideNode *parent = node->modelParent();
    // Starts with the direct supertype of the parent and goes upwards, so the first match is the
    // nearest.
    for (const ZuVideNode *type : withSuperTypes(parent ? parent->superType() : nullptr)) {
        for (const QPointer<ZuVideNode> &part : type->modelChildren()) {
            // A part from namespace 3 below a type of namespace 2 was added by a later model and
            // does not count; one from namespace 2 or 0 does.
            if (part->browseName() == node->browseName()
                && part->nodeId().namespaceIndex() <= type->nodeId().namespaceIndex())
                return { BrowseResult(part) };
        }
    }
    return {};
}

QList<BrowseResult> fields(ZuVideNode *node)
{
    QList<BrowseResult> result;
    auto *dataType = dynamic_cast<UaDataType *>(node);
    const DaAbstractEncoding *definition = dataType ? dataType->definition() : nullptr;
    // A node that is no data type, or has no definition, ends the loop before its first pass and
    // gives an empty list.
    for (int i = 0; definition && i < definition->numChildren(); ++i)
        result.append(BrowseResult(dataType, i));
    return result;
}

QList<BrowseResult> arguments(ZuVideNode *method)
{
    QList<BrowseResult> result;
    QStringList parameters;
    // Inputs come first, so that their names are known when the outputs have to avoid them.
    for (const bool output : { false, true }) {
        const QString property = output ? u"OutputArguments"_s : u"InputArguments"_s;
        const QList<UaArgument> arguments = MethodArguments(method, property).arguments();
        QStringList names;
        for (const UaArgument &argument : arguments)
            names.append(argument.name());
        // These names are distinct only within their own property; the parameter names made from
        // them below are distinct across both.
        names = SymbolicNameValidator::distinctNames(names, &SymbolicNameValidator::repaired,
                                                     CppNames::keywords());

        // An output may be named like an input.
        QStringList ownParameters = names;
        // With an input and an output both called Value, the output keeps Value as its name but
        // becomes ValueOut as a parameter.
        for (QString &name : ownParameters) {
            if (parameters.contains(name))
                name += "Out"_L1;
        }
        // The suffix can itself collide, as when an input is already called ValueOut. This second
        // pass therefore also avoids all parameters used so far.
        ownParameters = SymbolicNameValidator::distinctNames(
            ownParameters, &SymbolicNameValidator::repaired,
            QSet<QString>(parameters.cbegin(), parameters.cend()));
        parameters += ownParameters;
        for (qsizetype i = 0; i < arguments.size(); ++i) {
            result.append(BrowseResult(arguments.at(i), output, names.at(i), ownParameters.at(i)));
        }
    }
    return result;
}

/// Whether the reference type, or a supertype of it, has the BrowseName forward or the InverseName
/// backwards.
bool isNamed(const UaNodeId &referenceType, bool forward, const QString &name)
{
    const auto hasName = [&](const ZuVideNode *type) {
        return (forward ? type->browseName().name() : type->inverseName().text()) == name;
    };
    // Supertypes count too, so "Aggregates" also finds references of the type HasComponent.
    return std::ranges::any_of(withSuperTypes(ZuVideNode::findNode(referenceType)), hasName);
}

QList<BrowseResult> namedReferences(const ZuVideNode *node, const QString &name)
{
    QList<BrowseResult> result;
    // The references of both directions are gone through, and the side on which the node stands
    // tells which name applies. A node reached by two matching references is listed twice.
    for (const QPointer<UaReference> &reference : node->references()) {
        const bool forward = reference->source() == node;
        ZuVideNode *other = forward ? reference->target() : reference->source();
        if (other && isNamed(reference->referenceType(), forward, name))
            result.append(BrowseResult(other));
    }
    return result;
}

QList<BrowseResult> references(const ZuVideNode *node)
{
    QList<BrowseResult> result;
    for (const QPointer<UaReference> &reference : node->references()) {
        // The entry keeps the reference together with the node it is seen from. A reference that
        // lacks one of its ends is left out.
        if (reference->source() && reference->target())
            result.append(BrowseResult(reference, node));
    }
    return result;
}

/// Takes "2.Uri" apart; without an index when the name does not begin with one.
std::pair<std::optional<quint16>, QString> namespaceKey(const QString &name)
{
    // For "2.Uri" the point is at 1, which gives index 2 and key "Uri". Without a point the
    // position is -1: the number is then read from an empty text, which fails, and the key is the
    // whole name. A number above 65535 gives no index either.
    const qsizetype point = name.indexOf(u'.');
    bool isIndex = false;
    const quint16 index = QStringView(name).first(std::max<qsizetype>(point, 0)).toUShort(&isIndex);
    return { isIndex ? std::optional(index) : std::nullopt, name.sliced(point + 1) };
}

} // namespace

QString AddressSpaceAccess::getVariable(const QString &name)
{
    // Has to be handled before the name is split, since "Namespaces" is no number and would end in
    // the empty result below.
    if (name == "Namespaces.Length"_L1)
        return QString::number(getList(u"Namespaces"_s).size());

    const auto [index, key] = namespaceKey(name);
    if (!index)
        return {};
    if (key == "RequiredNamespaces.Length"_L1)
        return QString::number(ModelDependencies::requiredModels(*index).size());
    if (key == "Uri"_L1) { // it can't end a C string, nor continue a comment on the next line
        // A backslash, which the literal holds doubled, becomes an octal escape. As such an escape
        // has at most three digits, a digit that follows in the URI is not drawn into it.
        return TextForms::cStringLiteral(UaNodeId::namespaceUri(*index))
            .replace(R"(\\)"_L1, R"(\134)"_L1);
    }
    // The access rights go before the variables of the project, which are asked only for keys that
    // are unknown up to here.
    if (const auto access
        = NodeProperties::readAccess(ModelExtensions::defaultNodeAccessInfo(*index), key))
        return *access;
    const OpenProject *project = OpenProject::current();
    return project ? project->modelVariable(key, *index) : QString();
}

QStringList AddressSpaceAccess::getList(const QString &name)
{
    QStringList result;
    if (const auto [user, key] = namespaceKey(name); user && key == "RequiredNamespaces"_L1) {
        for (const quint16 index : ModelDependencies::requiredModels(*user))
            result.append(QString::number(index));
        return result;
    }
    if (name != "Namespaces"_L1)
        return result;
    // With three namespaces the list is 0, 1, 2. Put before a point and a key, as in "2.Uri", an
    // entry can be used with getVariable.
    for (int index = 0; index < UaNodeId::namespaceNumber(); ++index)
        result.append(QString::number(index));
    return result;
}

QList<BrowseResult> AddressSpaceAccess::browse(const UaNodeId &node, QString &direction,
                                               const UaNodeId &referenceType, bool withSubtypes,
                                               int nodeClasses)
{
    const bool forward = direction == "Forward"_L1 || direction == "Both"_L1;
    const bool inverse = direction == "Inverse"_L1 || direction == "Both"_L1;
    // Emptying the caller's string marks an unknown direction, which an empty list alone could not
    // be told apart from a node without matches.
    if (!forward && !inverse)
        direction.clear();

    QList<BrowseResult> result;
    const ZuVideNode *start = forward || inverse ? ZuVideNode::findNode(node) : nullptr;
    if (!start)
        return result;
    for (const QPointer<UaReference> &reference : start->references()) {
        const bool fromHere = reference->source() == start;
        ZuVideNode *other = fromHere ? reference->target() : reference->source();
        const UaNodeId type = reference->referenceType();
        // A class mask of 0 lets every class pass, otherwise one common bit is enough: 3 takes
        // Objects and Variables. A reference from the node to itself counts as forward only.
        if (other && (fromHere ? forward : inverse)
            && (nodeClasses == 0 || (other->nodeClass() & nodeClasses))
            && (withSubtypes ? ZuVideNode::isTypeOrSubtype(type, referenceType)
                             : type == referenceType))
            result.append(BrowseResult(other));
    }
    return result;
}

QList<BrowseResult> AddressSpaceAccess::browse(const UaNodeId &node, const QString &keyword)
{
    // The identifier 0 stands for the namespace as a whole, not for a node, so it is caught before
    // the search for one.
    if (node == UaNodeId(0, node.namespaceIndex()))
        return namespaceNodes(node.namespaceIndex(), keyword);

    ZuVideNode *start = ZuVideNode::findNode(node);
    if (!start)
        return {};
    // The fixed keywords come first; a reference type with the same name as one of them cannot be
    // reached here.
    if (keyword == "Children"_L1)
        return children(start);
    if (keyword == "Overridden"_L1)
        return overridden(start);
    if (keyword == "Fields"_L1)
        return fields(start);
    if (keyword == "Arguments"_L1)
        return arguments(start);
    // The value is wrapped so that BrowseResult itself can unfold it; if it offers no list, the
    // result is empty.
    if (keyword == "Value"_L1)
        return BrowseResult(TemplateValue(start->value()))
            .list(keyword)
            .value_or(QList<BrowseResult>());
    if (keyword == "References"_L1)
        return references(start);
    // What is left is taken as a BrowseName, such as "HasComponent", or as an InverseName, such as
    // "ComponentOf".
    return namedReferences(start, keyword);
}
