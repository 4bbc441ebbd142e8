/*
 * Holds one thing that a template path can reach and answers for its properties. The constructor
 * decides which alternative of m_value is filled, and the accessors ask for it with std::get_if,
 * so a question that does not fit yields null, false or nothing. Nodes and data types are held by
 * QPointer and fields by their position, so a node or field that has vanished is noticed on access
 * and then counts as an empty text. read() passes the key to the helper for the alternative, while
 * names that must differ from those of siblings come from the CppNames given to symbolicName().
 */
#include "browseresult.h"

#include "core/daabstractencoding.h"
#include "core/daenumvalue.h"
#include "core/dafield.h"
#include "core/textforms.h"
#include "generator/cppnames.h"
#include "generator/nodeproperties.h"
#include "generator/typeorder.h"
#include "nodes/uadatatype.h"

using namespace Qt::StringLiterals;

BrowseResult::BrowseResult(const QString &text)
    : m_value(text)
{}

BrowseResult::BrowseResult(ZuVideNode *node)
    : BrowseResult(node, QString())
{}

BrowseResult::BrowseResult(ZuVideNode *node, const QString &nodeIdName)
    : m_value(Node{ node, nodeIdName })
{}

BrowseResult::BrowseResult(UaDataType *dataType, int field)
    : m_value(Field{ dataType, field })
{}

BrowseResult::BrowseResult(const UaArgument &argument, bool output, const QString &symbolicName,
                           const QString &parameterName)
    : m_value(Argument{ argument, output, symbolicName, parameterName })
{}

BrowseResult::BrowseResult(const TemplateValue &value)
    : m_value(value)
{}

// Stores the far end: asked from A, a reference from A to B keeps B and is forward; asked from B,
// it keeps A and is not. A reference from a node to itself counts as forward. The parts are copied
// out, so the UaReference itself is not needed afterwards.
BrowseResult::BrowseResult(const UaReference *reference, const ZuVideNode *start)
    : m_value(Reference{ reference->source() == start ? reference->target() : reference->source(),
                         reference->referenceType(), reference->source() == start })
{}

bool BrowseResult::isText() const
{
    // Browser branches on isText() before it looks for properties, so a vanished node or field
    // takes the path for texts there.
    if (const Node *entry = std::get_if<Node>(&m_value))
        return !entry->node;
    if (const Field *entry = std::get_if<Field>(&m_value))
        return !definition(*entry);
    return std::holds_alternative<QString>(m_value);
}

QString BrowseResult::text() const
{
    const QString *text = std::get_if<QString>(&m_value);
    // A vanished node or field still fills its own alternative and has no QString, hence the empty
    // one.
    return text ? *text : QString();
}

ZuVideNode *BrowseResult::node() const
{
    const Node *entry = std::get_if<Node>(&m_value);
    return entry ? entry->node.data() : nullptr;
}

bool BrowseResult::canBeDocumented() const
{
    return node() || std::holds_alternative<Argument>(m_value);
}

std::optional<BrowseResult> BrowseResult::read(const QString &key) const
{
    // A deleted node matches none of the branches here and ends at the last line with nothing.
    if (const Node *entry = std::get_if<Node>(&m_value); entry && entry->node) {
        // The name given for this list entry comes before what the node itself would answer.
        if (key == "NodeIdName"_L1 && !entry->nodeIdName.isEmpty())
            return BrowseResult(entry->nodeIdName);
        return NodeProperties::read(entry->node, key);
    }
    if (const Field *entry = std::get_if<Field>(&m_value))
        return readField(*entry, key);
    if (const Argument *entry = std::get_if<Argument>(&m_value))
        return readArgument(*entry, key);
    if (const Reference *entry = std::get_if<Reference>(&m_value))
        return readReference(*entry, key);
    // The type of a structure is returned as a node, so that a path can go on to its properties.
    // Other keys give what the value itself reads, so this branch has a result for unknown keys
    // too.
    if (const TemplateValue *value = std::get_if<TemplateValue>(&m_value))
        return key == "DataType"_L1 && !value->structureTypeId().isNull()
            ? BrowseResult(ZuVideNode::findNode(value->structureTypeId()))
            : BrowseResult(value->read(key));
    return std::nullopt;
}

std::optional<QList<BrowseResult>> BrowseResult::list(const QString &key) const
{
    const TemplateValue *value = std::get_if<TemplateValue>(&m_value);
    // A value without parts gives an empty list, but an unsuitable key gives nothing, which
    // Browser reports as an unknown list.
    if (!value || (key != "Value"_L1 && key != "Fields"_L1))
        return std::nullopt;
    QList<BrowseResult> result;
    for (const TemplateValue &part : key == "Value"_L1 ? value->entries() : value->fields())
        result.append(BrowseResult(part));
    return result;
}

bool BrowseResult::isRecursiveField(TypeOrder &order) const
{
    const Field *field = std::get_if<Field>(&m_value);
    // The cast gives null for a child that is no DaField, such as an enumeration value, and for a
    // field that has vanished.
    const auto *child = field ? dynamic_cast<const DaField *>(definition(*field)) : nullptr;
    return child && order.isRecursive(child, field->dataType);
}

std::optional<QString> BrowseResult::symbolicName(CppNames &names) const
{
    if (node())
        return names.memberName(node());
    const Field *field = std::get_if<Field>(&m_value);
    // CppNames dereferences the data type, so definition() has to show first that it still exists.
    return field && definition(*field)
        ? std::optional(names.fieldName(field->dataType, field->index))
        : std::nullopt;
}

/// Null when the data type changed since.
DaAbstractChild *BrowseResult::definition(const Field &field)
{
    // The QPointer becomes null when the type is deleted, and a living type may have no
    // definition.
    const DaAbstractEncoding *fields = field.dataType ? field.dataType->definition() : nullptr;
    // The position is checked on each access, as the type may have fewer children by now: index 3
    // in a type cut down to three children gives null.
    return fields && field.index < fields->numChildren() ? fields->child(field.index) : nullptr;
}

std::optional<BrowseResult> BrowseResult::readField(const Field &field, const QString &key)
{
    const DaAbstractChild *child = definition(field);
    // An empty text and not std::nullopt, because the field is gone and the key need not be wrong.
    if (!child)
        return BrowseResult();
    // Either pointer can be null. Keys that suit just one kind of child get a neutral answer for
    // the other, so one template loop can serve structures and enumerations.
    const auto *structureField = dynamic_cast<const DaField *>(child);
    const auto *enumValue = dynamic_cast<const DaEnumValue *>(child);

    if (key == "Name"_L1)
        return BrowseResult(child->name());
    if (key == "Description"_L1)
        return BrowseResult(TextForms::cStringLiteral(child->description().text()));
    if (key == "DescriptionComment"_L1)
        return BrowseResult(TextForms::blockComment(child->description().text()));
    if (key == "DescriptionLocal"_L1)
        return BrowseResult(child->description().locale());
    if (key == "DataType"_L1)
        return structureField ? BrowseResult(ZuVideNode::findNode(structureField->dataTypeId()))
                              : BrowseResult();
    // -1 is the rank of a scalar in OPC UA, so whatever is not a structure field counts as a
    // single value.
    if (key == "ValueRank"_L1)
        return BrowseResult(QString::number(structureField ? structureField->valueRank() : -1));
    if (key == "IsOptional"_L1)
        return BrowseResult(TextForms::fromBool(structureField && structureField->isOptional()));
    // Structure fields know this key too and yield an empty text, not an error.
    if (key == "Value"_L1)
        return enumValue ? BrowseResult(QString::number(enumValue->value())) : BrowseResult();
    // Browser turns this into its message about an unknown property.
    return std::nullopt;
}

// Not an optional: a key that is not handled here goes to the argument itself, and the text it
// reads is taken as it is. An unknown key therefore does not become an error in Browser.
BrowseResult BrowseResult::readArgument(const Argument &argument, const QString &key)
{
    if (key == "DataType"_L1)
        return BrowseResult(ZuVideNode::findNode(argument.argument.dataTypeId()));
    if (key == "IsOutput"_L1)
        return BrowseResult(TextForms::fromBool(argument.output));
    // This name and the next were worked out by whoever built the entry, since telling arguments
    // apart takes knowledge of the others.
    if (key == "SymbolicName"_L1)
        return BrowseResult(argument.symbolicName);
    if (key == "ParameterName"_L1)
        return BrowseResult(argument.parameterName);
    return BrowseResult(argument.argument.read(key));
}

std::optional<BrowseResult> BrowseResult::readReference(const Reference &reference,
                                                        const QString &key)
{
    if (key == "ReferenceType"_L1)
        return BrowseResult(ZuVideNode::findNode(reference.type));
    // A target deleted since is null here and so reads as an empty text, while the type and the
    // direction can still be asked for.
    if (key == "TargetNode"_L1)
        return BrowseResult(reference.target.data());
    if (key == "IsForward"_L1)
        return BrowseResult(TextForms::fromBool(reference.forward));
    return std::nullopt;
}
