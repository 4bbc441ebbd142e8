/*
 * Checks the nodes outside namespace 0 against rules of the information model: names of parts,
 * mandatory parts, bounds of types and ranks, values and references. The constructor runs all
 * checks and fills a map from node and rule to a detail text. since() then reports the breaches
 * that an earlier object did not have, except those that are allowed, inherited, in a locked model
 * or a result of what the user did. The checks also ask the loaded nodes themselves, so the
 * snapshot must still match them when the object is built.
 */
#include "modelbreaches.h"

#include "core/daabstractencoding.h"
#include "core/daenumvalue.h"
#include "nodes/complexdatautils.h"
#include "nodes/nodeclasses.h"
#include "nodes/uadatatype.h"
#include "project/modellocking.h"
#include "touched.h"

#include <QSet>

using namespace Qt::StringLiterals;

namespace {

// isAllowed() recognises missing parts by this beginning of the rule, so checkMandatoryParts() has
// to build its rules with it.
const QString lacking = u"lacks the mandatory "_s;

/// A data type that is not loaded forbids nothing.
bool isNarrower(const UaNodeId &dataType, const UaNodeId &bound)
{
    return dataType.isNull() || !ZuVideNode::findNode(bound) || !ZuVideNode::findNode(dataType)
        || ZuVideNode::isTypeOrSubtype(dataType, bound);
}

bool isNarrower(int rank, int bound)
{
    // Rank -1 is a scalar, 0 a list of one or more dimensions, and a positive rank the exact
    // number of them. So 2 fits the bound 0 but not 1, and 0 does not fit -3, since it also allows
    // two dimensions.
    constexpr int any = -2;
    constexpr int scalarOrList = -3;
    return rank == bound || bound == any || (bound == scalarOrList && (rank == -1 || rank == 1))
        || (bound == 0 && rank > 0);
}

bool hasRank(const UaValue &value, int rank)
{
    // A list fits any rank but -1, and other values need a negative one. The number of dimensions
    // is not compared.
    return value.arrayType() == UaValue::Array ? rank != -1 : rank < 0;
}

bool hasType(const UaValue &value, const UaNodeId &dataType)
{
    const UaValue::ValueType type = ComplexDataUtils::valueTypeFromDataType(dataType);
    // Data types that map to Null or AnyValue set no limit. Int32 passes for an enumeration, since
    // OPC UA transmits enumeration values as Int32.
    return type == UaValue::Null || type == UaValue::AnyValue || type == value.type()
        || (type == UaValue::Enumeration && value.type() == UaValue::Int32);
}

bool hasEntry(const UaValue &value, const UaNodeId &dataType)
{
    const UaDataType *type = UaDataType::findDataType(dataType);
    const DaAbstractEncoding *entries = type && type->isEnum() ? type->definition() : nullptr;
    // Only a single value of an enumeration with known entries can fail: with the entries 0, 1 and
    // 2, the number 3 does.
    if (!entries || entries->numChildren() == 0 || value.arrayType() == UaValue::Array)
        return true;
    for (int i = 0; i < entries->numChildren(); ++i) {
        // The cast relies on isEnum() above, which makes the children of the definition
        // enumeration values.
        if (static_cast<DaEnumValue *>(entries->child(i))->value() == value.getInt32())
            return true;
    }
    return false;
}

} // namespace

ModelBreaches::ModelBreaches(const AddressSpace &space)
    : m_space(space)
{
    for (const auto &[key, node] : space.nodes().asKeyValueRange()) {
        if (node.id.namespaceIndex() == 0)
            continue;
        checkNames(key);
        checkMandatoryParts(key);
        if (node.nodeClass & NodeClasses::Values) {
            checkBounds(key);
            checkValue(key);
        }
        checkReferences(key);
    }
}

QStringList ModelBreaches::since(const ModelBreaches &earlier, const Touched &touched) const
{
    const QList<quint16> lockedModels = ModelLocking::createInstace()->lockedModels();
    QStringList faults;
    for (const auto &[breach, text] : m_mapBreaches.asKeyValueRange()) {
        const Key key = breach.first;
        // The key is node and rule, so a breach whose detail text alone has changed is not new.
        // The last question goes to the earlier object, because its snapshot still records the
        // parts and the selected node as they were before the step.
        if (!earlier.m_mapBreaches.contains(breach) && !isAllowed(breach) && !isInherited(breach)
            && !lockedModels.contains(m_space.at(key).id.namespaceIndex())
            && !earlier.isAskedFor(key, touched))
            faults.append(u"Wrong: %1 %2%3"_s.arg(m_space.path(key), breach.second, text));
    }
    return faults;
}

bool ModelBreaches::isInherited(const Breach &breach) const
{
    // The fault is reported at the declaration, not again at each copy. A declaration that is
    // merely allowed its breach excuses nothing: an override in a type may lack a part, but an
    // instance made from it may not.
    return std::ranges::any_of(m_space.declarations(breach.first), [&](Key declaration) {
        const Breach ofDeclaration{ declaration, breach.second };
        return m_mapBreaches.contains(ofDeclaration) && !isAllowed(ofDeclaration);
    });
}

/// Inside types overrides need not repeat the parts of what they override, and placeholders need
/// none.
bool ModelBreaches::isAllowed(const Breach &breach) const
{
    const UaNodeId rule = m_space.at(breach.first).rule;
    return breach.second.startsWith(lacking) && m_space.holdingType(breach.first)
        && (!m_space.declarations(breach.first).isEmpty() || rule == BaseNodeId::OptionalPlaceholder
            || rule == BaseNodeId::MandatoryPlaceholder);
}

bool ModelBreaches::isAskedFor(Key key, const Touched &touched) const
{
    const Node &selected = m_space.at(touched.selected());
    // A null pointer with a recorded node class means that the step deleted the selected type. Its
    // consequences can turn up anywhere, so this excuses the breaches of all nodes.
    const bool isTypeDeleted = !selected.node && (selected.nodeClass & NodeClasses::Types);
    // A node that moves keeps the references that lead to it.
    const auto isOrHasSelected = [&](const ZuVideNode *node) {
        return node == touched.selected()
            || (node
                && std::ranges::any_of(node->outgoingReferences(), [&](const UaReference *each) {
                       return each->target() == touched.selected();
                   }));
    };
    const bool isMoved = touched.isField("parentNode") && isOrHasSelected(m_space.at(key).node);
    // The last condition excuses the holder of a part that the user worked on: who deletes the
    // mandatory Speed of a pump has asked for a pump that lacks it.
    return isTypeDeleted || isMoved || touched.isField("referencesTable")
        || touched.hasRun({ Command::AddReference, Command::AdditionalReferences })
        || std::ranges::any_of(m_space.at(key).parts, [&](Key part) {
               return touched.selected() == part || touched.isRow(part, m_space.at(part));
           });
}

void ModelBreaches::add(Key key, const QString &rule, const QString &text)
{
    // Keeps one text per node and rule; a later one replaces the former.
    m_mapBreaches.insert({ key, rule }, text);
}

void ModelBreaches::checkNames(Key key)
{
    // Reads the type from the loaded node, and gives a null NodeId when there is none.
    const auto typeOf = [this](Key each) {
        const ZuVideNode *node = m_space.at(each).node;
        return node ? node->typeDefinitionId() : UaNodeId();
    };
    const bool isDictionary = typeOf(key) == BaseNodeId::DataTypeDictionaryType;
    QSet<QString> names;
    for (Key part : m_space.at(key).parts) {
        // A variable that the user puts into a dictionary does not keep a data type from its name.
        if (isDictionary && typeOf(part) != BaseNodeId::DataTypeDescriptionType)
            continue;
        const QString name = m_space.at(part).name.toString();
        // The name belongs to the rule and not to the text, so that a second pair of equal names
        // is a breach of its own.
        if (names.contains(name))
            add(key, "has two parts "_L1 + name);
        names.insert(name);
    }
}

void ModelBreaches::checkMandatoryParts(Key key)
{
    const Node &node = m_space.at(key);
    if (!(node.nodeClass & NodeClasses::Instances))
        return;
    QSet<QString> names;
    for (Key part : node.parts)
        names.insert(m_space.at(part).name.toString());
    for (Key part : m_space.declaredParts(key)) {
        const QString name = m_space.at(part).name.toString();
        // Relies on declaredParts() giving near declarations before far ones. When a near one
        // makes Speed optional, its name is already in the set, and a mandatory Speed further up
        // is not asked for.
        if (!names.contains(name) && isRequired(part, key))
            add(key, lacking + name);
        names.insert(name); // the nearest declaration tells
    }
}

/// Not below a higher model's declaration. What several nodes hold belongs to one of them alone,
/// and a type that contains itself is not repeated without end.
bool ModelBreaches::isRequired(Key declaration, Key instance) const
{
    const Node &part = m_space.at(declaration);
    // A part declared in namespace 3 does not bind an instance in namespace 2. The last condition
    // ends the recursion: if a type has a mandatory part of its own type, an instance needs that
    // part, but the part, whose parent already stands under this type, needs no further one.
    return part.rule == BaseNodeId::Mandatory && part.parents.size() == 1
        && part.id.namespaceIndex() <= m_space.at(instance).id.namespaceIndex()
        && !m_space.typesAbove(m_space.at(instance).parents.value(0))
                .contains(m_space.holdingType(declaration));
}

/// Of several declarations the nearest binds: official types have some that contradict each other.
void ModelBreaches::checkBounds(Key key)
{
    const Node &node = m_space.at(key);
    const bool isType = node.nodeClass == ZuVideNode::VariableType;
    // Checks against the nearest declaration, and then the supertype of a variable type or the
    // type of a variable. An entry without a node sets no bound. If both are violated in the same
    // way, that is one breach, with the text of the second.
    for (Key above : { m_space.declarations(key).value(0), isType ? node.supertype : node.type }) {
        const Node &bound = m_space.at(above);
        if (!bound.node)
            continue;
        if (!isNarrower(node.dataType, bound.dataType))
            add(key, u"has a DataType that does not fit"_s, u' ' + m_space.path(above));
        if (!isNarrower(node.valueRank, bound.valueRank))
            add(key, u"has a ValueRank that does not fit"_s, u' ' + m_space.path(above));
    }
}

void ModelBreaches::checkValue(Key key)
{
    const Node &node = m_space.at(key);
    const auto isDictionary = [this](Key parent) { // the program writes what stands below it
        return m_space.at(m_space.at(parent).type).id == BaseNodeId::DataTypeDictionaryType;
    };
    if (node.value.isNull() || std::ranges::any_of(node.parents, isDictionary))
        return;
    if (!hasRank(node.value, node.valueRank))
        add(key, u"has a value of another rank"_s);
    // The entry is only looked up once the type fits, so that a wrong type is not reported a
    // second time as an unknown number.
    if (!hasType(node.value, node.dataType))
        add(key, u"has a value of another type"_s, ": "_L1 + node.value.typeName());
    else if (!hasEntry(node.value, node.dataType))
        add(key, u"has a number without an entry"_s, ": "_L1 + node.value.getString());
}

/// Where a type refers to its own declarations, its instances refer to their own parts. They may
/// refer to declarations of other types, as those of official state machines do.
void ModelBreaches::checkReferences(Key key)
{
    for (const UaReference *reference : m_space.at(key).node->outgoingReferences()) {
        // A target with a modelling rule is a declaration. Say the type Pump has Start referring
        // to State: within Pump both have the same holding type, which is fine. In an instance of
        // Pump, Start must refer to the instance's own State; if it still leads to the one in
        // Pump, that is the breach.
        const ZuVideNode *target = reference->target();
        if (!reference->isHierarchical() && !m_space.at(target).rule.isNull()
            && m_space.holdingType(target) != m_space.holdingType(key)
            && m_space.typesAbove(key).contains(m_space.holdingType(target)))
            add(key, u"refers to a declaration of its type"_s, ": "_L1 + m_space.path(target));
    }
}
