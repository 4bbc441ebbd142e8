#include "propertynode.h"

#include "core/textforms.h"
#include "nodes/complexdatautils.h"
#include "tables/argumentnode.h"
#include "tables/modelnode.h"

#include <QMetaEnum>

using namespace Qt::StringLiterals;

PropertyNode::PropertyNode(PropertyType type)
    : m_eType(type)
{}

QList<PropertyNode::PropertyType> PropertyNode::typesOf(ZuVideNode::NodeClass nodeClass)
{
    using Types = QList<PropertyType>;
    const Types common{ ReferenceType, NamespaceIndex, DisplayName,  BrowseName,
                        Description,   WriteMask,      UserWriteMask };
    const Types ofValue{ Value, ValueRank, ArrayDimensions };
    switch (nodeClass) {
    case ZuVideNode::NoClass:
        break;
    case ZuVideNode::Object:
        return common + Types{ EventNotifier };
    case ZuVideNode::Variable:
        return common + ofValue
            + Types{ AccessLevel, UserAccessLevel, MinimumSamplingInterval, IsHistorizing };
    case ZuVideNode::Method:
        return common + Types{ Executable, UserExecutable };
    case ZuVideNode::ObjectType:
    case ZuVideNode::DataType:
        return common + Types{ IsAbstract };
    case ZuVideNode::VariableType:
        return common + Types{ IsAbstract } + ofValue;
    case ZuVideNode::ReferenceType:
        return common + Types{ IsAbstract, Symmetric, InverseName };
    case ZuVideNode::View:
        return common + Types{ ContainsNoLoops, EventNotifier };
    }
    return {};
}

QString PropertyNode::name() const
{
    return QString::fromLatin1(QMetaEnum::fromType<PropertyType>().valueToKey(m_eType));
}

ModelNode *PropertyNode::child() const
{
    return dynamic_cast<ModelNode *>(parentNode());
}

ArgumentNode *PropertyNode::argument() const
{
    return dynamic_cast<ArgumentNode *>(parentNode());
}

ChildAttributes PropertyNode::attributes() const
{
    if (child())
        return child()->attributes();

    const UaArgument &fields = argument()->uaArgument();
    ChildAttributes values;
    values.description = fields.description();
    values.dataTypeId = fields.dataTypeId();
    values.valueRank = fields.valueRank();
    values.arrayDimensions = fields.arrayDimensions();
    return values;
}

bool ChildAttributes::*PropertyNode::flagMember() const
{
    switch (m_eType) {
    case IsAbstract:
        return &ChildAttributes::isAbstract;
    case IsHistorizing:
        return &ChildAttributes::historizing;
    case Executable:
        return &ChildAttributes::executable;
    case UserExecutable:
        return &ChildAttributes::userExecutable;
    case Symmetric:
        return &ChildAttributes::symmetric;
    case ContainsNoLoops:
        return &ChildAttributes::containsNoLoops;
    default:
        return nullptr;
    }
}

UaLocalizedText ChildAttributes::*PropertyNode::textMember() const
{
    switch (m_eType) {
    case DisplayName:
        return &ChildAttributes::displayName;
    case Description:
        return &ChildAttributes::description;
    case InverseName:
        return &ChildAttributes::inverseName;
    default:
        return nullptr;
    }
}

static QString textOf(const UaLocalizedText &text)
{
    return text.locale().isEmpty() ? text.text() : u"%1; %2"_s.arg(text.locale(), text.text());
}

static QString textOf(const UaQualifiedName &name)
{
    return name.namespaceIndex() == 0
        ? name.name()
        : u"%1; %2"_s.arg(QString::number(name.namespaceIndex()), name.name());
}

static QString textOf(const QList<quint32> &dimensions)
{
    QStringList lengths;
    for (const quint32 length : dimensions)
        lengths.append(QString::number(length));
    return lengths.join(u';');
}

static QString textOf(const UaValue &value, const UaNodeId &dataTypeId)
{
    if (value.type() == UaValue::Null || !ComplexDataUtils::isEnum(dataTypeId))
        return value.typeName() + u'\n' + value.setString();
    const QString text = value.arrayType() == UaValue::Scalar
        ? ComplexDataUtils::enumString(dataTypeId, value.getInt())
        : value.setString();
    return u"%1:\n%2"_s.arg(AbstractModelNode::typeFromId(dataTypeId), text);
}

QString PropertyNode::valueText() const
{
    const ChildAttributes values = attributes();
    if (const auto flag = flagMember())
        return TextForms::fromBool(values.*flag);
    if (const auto text = textMember())
        return textOf(values.*text);

    switch (m_eType) {
    case NamespaceIndex:
        return QString::number(values.namespaceIndex);
    case BrowseName:
        return textOf(values.browseName);
    case WriteMask:
        return QString::number(values.writeMask);
    case UserWriteMask:
        return QString::number(values.userWriteMask);
    case EventNotifier:
        return ZuVideNode::eventNotifierToString(values.eventNotifier);
    case DataType:
        return typeFromId(values.dataTypeId);
    case ValueRank:
        return ZuVideNode::valueRankToString(values.valueRank);
    case ArrayDimensions:
        return textOf(values.arrayDimensions);
    case AccessLevel:
        return ZuVideNode::accessLevelToString(values.accessLevel);
    case UserAccessLevel:
        return ZuVideNode::accessLevelToString(values.userAccessLevel);
    case MinimumSamplingInterval:
        return QString::number(values.minimumSamplingInterval);
    case ReferenceType:
        return typeFromId(values.referenceTypeId);
    case Value:
        return textOf(values.value, values.dataTypeId);
    case Name:
        return parentNode()->name();
    default:
        return {};
    }
}

#include "moc_propertynode.cpp"
