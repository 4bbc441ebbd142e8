#include "browseresult.h"

#include "core/daabstractencoding.h"
#include "core/daenumvalue.h"
#include "core/dafield.h"
#include "core/symbolicnamevalidator.h"
#include "core/textforms.h"
#include "generator/nodeproperties.h"
#include "generator/typeorder.h"
#include "nodes/uadatatype.h"

using namespace Qt::StringLiterals;

namespace {

/// Repairs can make names alike, as those of "+" and "-": then the position follows.
QString symbolicFieldName(const DaAbstractEncoding *definition, int index)
{
    const auto repaired = [definition](int i) {
        return SymbolicNameValidator().repalceInvalidChars(definition->child(i)->symbolicName());
    };
    QString name = repaired(index);
    if (name == definition->child(index)->symbolicName())
        return name;
    for (int i = 0; i < definition->numChildren(); ++i) {
        if (i != index && repaired(i) == name)
            return name + u'_' + QString::number(index);
    }
    return name;
}

} // namespace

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

BrowseResult::BrowseResult(const UaArgument &argument, bool output)
    : m_value(Argument{ argument, output })
{}

BrowseResult::BrowseResult(const UaExtensionObject &value)
    : m_value(value)
{}

bool BrowseResult::isText() const
{
    if (const Node *entry = std::get_if<Node>(&m_value))
        return !entry->node;
    if (const Field *entry = std::get_if<Field>(&m_value))
        return !definition(*entry);
    return std::holds_alternative<QString>(m_value);
}

QString BrowseResult::text() const
{
    const QString *text = std::get_if<QString>(&m_value);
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
    if (const Node *entry = std::get_if<Node>(&m_value); entry && entry->node) {
        if (key == "NodeIdName"_L1 && !entry->nodeIdName.isEmpty())
            return BrowseResult(entry->nodeIdName);
        return NodeProperties::read(entry->node, key);
    }
    if (const Field *entry = std::get_if<Field>(&m_value))
        return readField(*entry, key);
    if (const Argument *entry = std::get_if<Argument>(&m_value))
        return readArgument(*entry, key);
    if (const UaExtensionObject *value = std::get_if<UaExtensionObject>(&m_value))
        return BrowseResult(value->read(key));
    return std::nullopt;
}

bool BrowseResult::isRecursiveField(TypeOrder &order) const
{
    const Field *field = std::get_if<Field>(&m_value);
    const auto *child = field ? dynamic_cast<const DaField *>(definition(*field)) : nullptr;
    return child && order.isRecursive(child, field->dataType);
}

/// Null when the data type changed since.
DaAbstractChild *BrowseResult::definition(const Field &field)
{
    const DaAbstractEncoding *fields = field.dataType ? field.dataType->definition() : nullptr;
    return fields && field.index < fields->numChildren() ? fields->child(field.index) : nullptr;
}

std::optional<BrowseResult> BrowseResult::readField(const Field &field, const QString &key)
{
    const DaAbstractChild *child = definition(field);
    if (!child)
        return BrowseResult();
    const auto *structureField = dynamic_cast<const DaField *>(child);
    const auto *enumValue = dynamic_cast<const DaEnumValue *>(child);

    if (key == "Name"_L1)
        return BrowseResult(child->name());
    if (key == "SymbolicName"_L1)
        return BrowseResult(symbolicFieldName(field.dataType->definition(), field.index));
    if (key == "Description"_L1)
        return BrowseResult(TextForms::cStringLiteral(child->description().text()));
    if (key == "DescriptionComment"_L1)
        return BrowseResult(TextForms::blockComment(child->description().text()));
    if (key == "DescriptionLocal"_L1)
        return BrowseResult(child->description().locale());
    if (key == "DataType"_L1)
        return structureField ? BrowseResult(ZuVideNode::findNode(structureField->dataTypeId()))
                              : BrowseResult();
    if (key == "ValueRank"_L1)
        return BrowseResult(QString::number(structureField ? structureField->valueRank() : -1));
    if (key == "IsOptional"_L1)
        return BrowseResult(TextForms::fromBool(structureField && structureField->isOptional()));
    if (key == "Value"_L1)
        return enumValue ? BrowseResult(QString::number(enumValue->value())) : BrowseResult();
    return std::nullopt;
}

BrowseResult BrowseResult::readArgument(const Argument &argument, const QString &key)
{
    if (key == "DataType"_L1)
        return BrowseResult(ZuVideNode::findNode(argument.argument.dataTypeId()));
    if (key == "IsOutput"_L1)
        return BrowseResult(TextForms::fromBool(argument.output));
    return BrowseResult(argument.argument.read(key));
}
