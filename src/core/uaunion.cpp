/*
 * Keeps a union as a data type, a switch number and a single value. The data type comes first,
 * because its definition is what turns a number into a field. The number is checked against the
 * definition whenever the field is asked for. Encoding writes the number and then the selected
 * field; decoding reads the number, looks up the field and its name, and stores value and number
 * together. Both open and close the structure body and the namespace in pairs.
 */
#include "uaunion.h"

#include "core/abstractdecoder.h"
#include "core/abstractencoder.h"
#include "core/dastructure.h"
#include "core/elementnames.h"
#include "core/structurebodyreader.h"
#include "core/structurelevel.h"
#include "core/uaabstractgenericvalueprivate.h"
#include "core/uagenericvalue.h"
#include "core/uavalue.h"
#include "nodes/complexdatautils.h"

using namespace Qt::StringLiterals;

class UaUnionPrivate final : public UaAbstractGenericValuePrivate
{
public:
    [[nodiscard]] Kind kind() const override { return Union; }

    /// Counts the fields from 1; 0 selects none.
    int m_iSwitchField = 0;
    // Belongs to the field that m_iSwitchField selects and has a meaning only while that is not 0.
    UaValue m_value;
};

UaUnion::UaUnion()
    : UaAbstractGenericValue(sharedEmpty<UaUnionPrivate>())
{}

UaUnion::UaUnion(const UaNodeId &dataTypeId)
    : UaUnion()
{
    setDataType(dataTypeId);
}

UaUnion::UaUnion(const UaNodeId &encodingId, const QList<quint16> &namespaceMap,
                 const QDomNode &body)
    : UaUnion()
{
    // The type must be known before the body is read, since decode() finds the fields through its
    // definition. An unknown encoding leaves the union without one.
    if (const UaDataType *type = ComplexDataUtils::dataTypeFromEncoding(encodingId))
        setDataType(type->nodeId());
    StructureBodyReader::read(*this, namespaceMap, body);
}

UaUnion::UaUnion(const UaNodeId &encodingId, const QList<quint16> &namespaceMap,
                 const QByteArray &body)
    : UaUnion()
{
    if (const UaDataType *type = ComplexDataUtils::dataTypeFromEncoding(encodingId))
        setDataType(type->nodeId());
    // An empty body keeps the data type with nothing selected, whereas a failed read drops the
    // type too.
    if (!body.isEmpty() && !StructureBodyReader::read(*this, namespaceMap, body))
        *this = UaUnion();
}

UaUnion::UaUnion(const ZuVideStructure &structure)
    : UaUnion()
{
    // The accessors read the data as UaUnionPrivate, so another kind leaves the union empty.
    if (structure.kind() == ZuVideStructurePrivate::Union)
        ZuVideStructure::operator=(structure);
}

void UaUnion::setDataType(const UaNodeId &id)
{
    // Setting the same type again keeps the value.
    if (id == dataTypeId())
        return;
    auto *data = m_pPrivate.detachedAs<UaUnionPrivate>();
    data->m_pDataType = UaDataType::findDataType(id);
    data->m_value.clear();
}

UaValue UaUnion::value() const
{
    return m_pPrivate.as<UaUnionPrivate>()->m_value;
}

DaField *UaUnion::field() const
{
    const int number = m_pPrivate.as<UaUnionPrivate>()->m_iSwitchField;
    const DaStructure *definition = daStructure();
    // The definition may have changed since the field was selected.
    return definition && number >= 1 && number <= definition->numChildren()
        ? definition->child(number - 1)
        : nullptr;
}

// Takes the first field of that name and leaves the rest to the other overload.
void UaUnion::setField(const QString &name, const UaValue &value)
{
    const DaStructure *definition = daStructure();
    for (int i = 0; definition && i < definition->numChildren(); ++i) {
        if (definition->child(i)->name() == name)
            return setField(definition->child(i), value);
    }
    m_pPrivate.detachedAs<UaUnionPrivate>()->m_iSwitchField = 0;
}

void UaUnion::setField(const DaField *field, const UaValue &value)
{
    auto *data = m_pPrivate.detachedAs<UaUnionPrivate>();
    // Reset first, so that leaving the loop without a match selects nothing.
    data->m_iSwitchField = 0;
    const DaStructure *definition = daStructure();
    for (int i = 0; definition && i < definition->numChildren(); ++i) {
        // Fields are compared by address: one from another definition does not match, even under
        // the same name.
        if (definition->child(i) != field)
            continue;
        data->m_value = value;
        // Child 0 is number 1, because 0 means no field; field() subtracts the 1 again.
        data->m_iSwitchField = i + 1;
        return;
    }
}

bool UaUnion::operator==(const UaUnion &other) const
{
    // Fields are compared by address here too, so both unions need the same definition.
    return m_pPrivate == other.m_pPrivate
        || (daStructure() == other.daStructure() && field() == other.field()
            && value() == other.value());
}

void UaUnion::encode(AbstractEncoder *encoder) const
{
    const DaField *selected = field();
    StructureBody &body = encoder->structureBody();
    // Only the outermost body decides this; a nested union leaves the setting as it is.
    if (body.isOutermost())
        body.setInheritedMasks(selected && UaGenericValue::setsInheritedFields(selected, value()));
    body.enter({});
    encoder->pushNamespace(UaNodeId::xsdNamespaceUri(dataTypeId().namespaceIndex()));
    // Writes 0 when the stored number no longer fits the definition, so that a number without its
    // value never goes out.
    encoder->writeInt32(u"SwitchField"_s,
                        selected ? m_pPrivate.as<UaUnionPrivate>()->m_iSwitchField : 0);
    if (selected)
        encodeField(selected, value(), encoder);
    encoder->popNamespace();
    body.leave();
}

void UaUnion::decode(AbstractDecoder *decoder)
{
    const DaStructure *definition = daStructure();
    const int fieldCount = definition ? definition->numChildren() : 0;
    int number = 0;
    decoder->structureBody().enter({});
    decoder->pushNamespace(UaNodeId::xsdNamespaceUri(dataTypeId().namespaceIndex()));
    // A failed nesting or an unreadable number counts as no selection.
    if (decoder->beginNesting() && !decoder->readInt32(u"SwitchField"_s, number))
        number = 0;
    // With three fields, -1 and 4 are refused. Without a definition the count is 0 and only 0
    // passes, so the branch below can use the definition unchecked.
    if (number < 0 || number > fieldCount) {
        const QString name = definition ? definition->name().name() : QString();
        decoder->report(u"Invalid SwitchField %1 in union %2"_s.arg(QString::number(number), name));
        if (decoder->encodingType() == IEncoderDecoder::BinaryEncoding)
            decoder->setCorrupt(); // what follows would be read as something else
    } else if (number > 0) {
        const DaField *field = definition->child(number - 1);
        QList<const DaField *> others = StructureLevel::fieldsOf(dataType());
        // Taken before the field leaves the list, because the same position picks its name below;
        // value() gives an empty name if there is none.
        const qsizetype index = others.indexOf(field);
        others.removeAt(index);
        const QStringList names = ElementNames::inBody(dataType(), decoder, others);
        const UaValue value = decodeField(field, names.value(index), decoder);
        // Touched only after the value is decoded, so that value and number change together.
        auto *data = m_pPrivate.detachedAs<UaUnionPrivate>();
        data->m_value = value;
        data->m_iSwitchField = number;
    }
    // Closes in reverse order of opening, on the error paths as well.
    decoder->endNesting();
    decoder->popNamespace();
    decoder->structureBody().leave();
}
