#include "uaenumvaluetype.h"

#include "core/abstractdecoder.h"
#include "core/abstractencoder.h"

using namespace Qt::StringLiterals;

class UaEnumValueTypePrivate final : public ZuVideStructurePrivate
{
public:
    [[nodiscard]] Kind kind() const override { return EnumValueType; }
    [[nodiscard]] UaNodeId xmlIdentifier() const override { return BaseNodeId::EnumValueTypeXml; }
    [[nodiscard]] QString read(const QString &key) const override;

    qint64 m_iValue = 0;
    UaLocalizedText m_displayName;
    UaLocalizedText m_description;
};

QString UaEnumValueTypePrivate::read(const QString &key) const
{
    if (key == "Value"_L1)
        return QString::number(m_iValue);
    if (key == "DisplayName"_L1)
        return m_displayName.text();
    if (key == "Description"_L1)
        return m_description.text();
    return {};
}

UaEnumValueType::UaEnumValueType()
    : ZuVideStructure(sharedEmpty<UaEnumValueTypePrivate>())
{}

UaEnumValueType::UaEnumValueType(qint64 value, const UaLocalizedText &displayName,
                                 const UaLocalizedText &description)
    : ZuVideStructure(new UaEnumValueTypePrivate)
{
    auto *data = m_pPrivate.detachedAs<UaEnumValueTypePrivate>();
    data->m_iValue = value;
    data->m_displayName = displayName;
    data->m_description = description;
}

UaEnumValueType::UaEnumValueType(const ZuVideStructure &structure)
    : ZuVideStructure(structure.kind() == ZuVideStructurePrivate::EnumValueType ? structure
                                                                                : UaEnumValueType())
{}

qint64 UaEnumValueType::value() const
{
    return m_pPrivate.as<UaEnumValueTypePrivate>()->m_iValue;
}

void UaEnumValueType::setValue(qint64 value)
{
    m_pPrivate.detachedAs<UaEnumValueTypePrivate>()->m_iValue = value;
}

UaLocalizedText UaEnumValueType::displayName() const
{
    return m_pPrivate.as<UaEnumValueTypePrivate>()->m_displayName;
}

void UaEnumValueType::setDisplayName(const UaLocalizedText &name)
{
    m_pPrivate.detachedAs<UaEnumValueTypePrivate>()->m_displayName = name;
}

UaLocalizedText UaEnumValueType::description() const
{
    return m_pPrivate.as<UaEnumValueTypePrivate>()->m_description;
}

void UaEnumValueType::setDescription(const UaLocalizedText &description)
{
    m_pPrivate.detachedAs<UaEnumValueTypePrivate>()->m_description = description;
}

bool UaEnumValueType::operator==(const UaEnumValueType &other) const
{
    return m_pPrivate == other.m_pPrivate
        || (value() == other.value() && displayName() == other.displayName()
            && description() == other.description());
}

void UaEnumValueType::encode(AbstractEncoder *encoder) const
{
    const auto *data = m_pPrivate.as<UaEnumValueTypePrivate>();
    encoder->writeInt64(u"Value"_s, data->m_iValue);
    encoder->writeEncodeable(u"DisplayName"_s, &data->m_displayName);
    encoder->writeEncodeable(u"Description"_s, &data->m_description);
}

void UaEnumValueType::decode(AbstractDecoder *decoder)
{
    UaEnumValueType fresh(0, {}, {});
    auto *data = fresh.m_pPrivate.detachedAs<UaEnumValueTypePrivate>();
    decoder->readInt64(u"Value"_s, data->m_iValue);
    decoder->readEncodeable(u"DisplayName"_s, &data->m_displayName);
    decoder->readEncodeable(u"Description"_s, &data->m_description);
    *this = fresh;
}
