#include "uaeuinformation.h"

#include "core/abstractdecoder.h"
#include "core/abstractencoder.h"

using namespace Qt::StringLiterals;

class UaEUInformationPrivate final : public ZuVideStructurePrivate
{
public:
    [[nodiscard]] Kind kind() const override { return EUInformation; }
    [[nodiscard]] UaNodeId xmlIdentifier() const override { return BaseNodeId::EUInformationXml; }
    [[nodiscard]] QString read(const QString &key) const override;

    QString m_strNamespaceUri;
    int m_iUnitId = -1;
    UaLocalizedText m_displayName;
    UaLocalizedText m_description;
};

QString UaEUInformationPrivate::read(const QString &key) const
{
    if (key == "NamespaceUri"_L1)
        return m_strNamespaceUri;
    if (key == "UnitId"_L1)
        return QString::number(m_iUnitId);
    if (key == "DisplayName"_L1)
        return m_displayName.text();
    if (key == "DisplayNameLocale"_L1)
        return m_displayName.locale();
    if (key == "Description"_L1)
        return m_description.text();
    if (key == "DescriptionLocale"_L1)
        return m_description.locale();
    return {};
}

UaEUInformation::UaEUInformation()
    : ZuVideStructure(sharedEmpty<UaEUInformationPrivate>())
{}

UaEUInformation::UaEUInformation(const QString &namespaceUri, int unitId,
                                 const UaLocalizedText &displayName,
                                 const UaLocalizedText &description)
    : ZuVideStructure(new UaEUInformationPrivate)
{
    auto *data = m_pPrivate.detachedAs<UaEUInformationPrivate>();
    data->m_strNamespaceUri = namespaceUri;
    data->m_iUnitId = unitId;
    data->m_displayName = displayName;
    data->m_description = description;
}

UaEUInformation::UaEUInformation(const ZuVideStructure &structure)
    : ZuVideStructure(structure.kind() == ZuVideStructurePrivate::EUInformation ? structure
                                                                                : UaEUInformation())
{}

QString UaEUInformation::namespaceUri() const
{
    return m_pPrivate.as<UaEUInformationPrivate>()->m_strNamespaceUri;
}

void UaEUInformation::setNamespaceUri(const QString &uri)
{
    m_pPrivate.detachedAs<UaEUInformationPrivate>()->m_strNamespaceUri = uri;
}

int UaEUInformation::unitId() const
{
    return m_pPrivate.as<UaEUInformationPrivate>()->m_iUnitId;
}

void UaEUInformation::setUnitId(int id)
{
    m_pPrivate.detachedAs<UaEUInformationPrivate>()->m_iUnitId = id;
}

UaLocalizedText UaEUInformation::displayName() const
{
    return m_pPrivate.as<UaEUInformationPrivate>()->m_displayName;
}

void UaEUInformation::setDisplayName(const UaLocalizedText &name)
{
    m_pPrivate.detachedAs<UaEUInformationPrivate>()->m_displayName = name;
}

UaLocalizedText UaEUInformation::description() const
{
    return m_pPrivate.as<UaEUInformationPrivate>()->m_description;
}

void UaEUInformation::setDescription(const UaLocalizedText &description)
{
    m_pPrivate.detachedAs<UaEUInformationPrivate>()->m_description = description;
}

bool UaEUInformation::operator==(const UaEUInformation &other) const
{
    return m_pPrivate == other.m_pPrivate
        || (namespaceUri() == other.namespaceUri() && unitId() == other.unitId()
            && displayName() == other.displayName() && description() == other.description());
}

void UaEUInformation::encode(AbstractEncoder *encoder) const
{
    const auto *data = m_pPrivate.as<UaEUInformationPrivate>();
    encoder->writeString(u"NamespaceUri"_s, data->m_strNamespaceUri);
    encoder->writeInt32(u"UnitId"_s, data->m_iUnitId);
    encoder->writeEncodeable(u"DisplayName"_s, &data->m_displayName);
    encoder->writeEncodeable(u"Description"_s, &data->m_description);
}

void UaEUInformation::decode(AbstractDecoder *decoder)
{
    UaEUInformation fresh({}, -1, {}, {});
    auto *data = fresh.m_pPrivate.detachedAs<UaEUInformationPrivate>();
    decoder->readString(u"NamespaceUri"_s, data->m_strNamespaceUri);
    decoder->readInt32(u"UnitId"_s, data->m_iUnitId);
    decoder->readEncodeable(u"DisplayName"_s, &data->m_displayName);
    decoder->readEncodeable(u"Description"_s, &data->m_description);
    *this = fresh;
}
