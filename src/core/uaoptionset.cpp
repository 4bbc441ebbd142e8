/*
 * Keeps the value and valid-bits bytes of an option set in private data that copies can share,
 * with a link to the enumeration that names the bits. Getters read that data and setters ask for a
 * detached one first. Choosing an enumeration derives the mask and zeroes the value, so a value
 * has to be set after it. Encoding carries the two byte strings only, not the enumeration.
 */
#include "uaoptionset.h"

#include "core/abstractdecoder.h"
#include "core/abstractencoder.h"
#include "core/daenumeration.h"
#include "core/namespaceglobals.h"

using namespace Qt::StringLiterals;

class UaOptionSetPrivate final : public ZuVideStructurePrivate
{
public:
    [[nodiscard]] Kind kind() const override { return OptionSet; }
    [[nodiscard]] UaNodeId xmlIdentifier() const override { return BaseNodeId::OptionSetXml; }

    [[nodiscard]] const DaEnumeration *enumeration() const
    {
        // The token is tested before the raw pointer is handed out. An empty weak_ptr counts as
        // expired too, so a null enumeration needs no case of its own.
        return m_pLifetime.expired() ? nullptr : m_pEnumeration;
    }
    void setEnumeration(const DaEnumeration *enumeration)
    {
        m_pEnumeration = enumeration;
        m_pLifetime = enumeration ? enumeration->lifetime() : std::weak_ptr<const void>();
    }

    QByteArray m_value;
    QByteArray m_validBits;

private:
    const DaEnumeration *m_pEnumeration = nullptr;
    std::weak_ptr<const void> m_pLifetime;
};

UaOptionSet::UaOptionSet()
    : ZuVideStructure(sharedEmpty<UaOptionSetPrivate>())
{}

UaOptionSet::UaOptionSet(const QByteArray &value, const QByteArray &validBits)
    : ZuVideStructure(new UaOptionSetPrivate)
{
    auto *data = m_pPrivate.detachedAs<UaOptionSetPrivate>();
    data->m_value = value;
    data->m_validBits = validBits;
}

UaOptionSet::UaOptionSet(const DaEnumeration *enumeration)
    : ZuVideStructure(new UaOptionSetPrivate)
{
    setEnumeration(enumeration);
}

UaOptionSet::UaOptionSet(const QByteArray &value, const DaEnumeration *enumeration)
    : UaOptionSet(enumeration)
{
    // Has to follow the delegated constructor, which fills the value with zeros.
    setValue(value);
}

// Data of another kind is not taken over, because the accessors read it as UaOptionSetPrivate.
UaOptionSet::UaOptionSet(const ZuVideStructure &structure)
    : ZuVideStructure(structure.kind() == ZuVideStructurePrivate::OptionSet ? structure
                                                                            : UaOptionSet())
{}

QByteArray UaOptionSet::value() const
{
    return m_pPrivate.as<UaOptionSetPrivate>()->m_value;
}

void UaOptionSet::setValue(const QByteArray &value)
{
    m_pPrivate.detachedAs<UaOptionSetPrivate>()->m_value = value;
}

QByteArray UaOptionSet::validBits() const
{
    return m_pPrivate.as<UaOptionSetPrivate>()->m_validBits;
}

void UaOptionSet::setValidBits(const QByteArray &validBits)
{
    m_pPrivate.detachedAs<UaOptionSetPrivate>()->m_validBits = validBits;
}

const DaEnumeration *UaOptionSet::enumeration() const
{
    return m_pPrivate.as<UaOptionSetPrivate>()->enumeration();
}

void UaOptionSet::setEnumeration(const DaEnumeration *enumeration)
{
    m_pPrivate.detachedAs<UaOptionSetPrivate>()->setEnumeration(enumeration);
    validBitsFromEnumeration();
    // As long as the mask: 10 options give two zero bytes. With a null enumeration the former mask
    // stays and sets the length.
    setValue(QByteArray(validBits().size(), '\0'));
}

void UaOptionSet::validBitsFromEnumeration()
{
    if (!enumeration())
        return;
    const int options = enumeration()->numChildren();
    // Rounds up to whole bytes: 10 options need (10 + 7) / 8 = 2.
    QByteArray bits((options + 7) / 8, char(0xFF));
    // The last byte keeps only the options left over: 10 % 8 = 2 gives (1 << 2) - 1 = 0x03, so the
    // mask is FF 03. The test also keeps back() away from the empty array of an enumeration
    // without values.
    if (options % 8 != 0)
        bits.back() = char((1 << options % 8) - 1);
    setValidBits(bits);
}

// The enumeration does not count: sets with the same bytes are equal whatever names their bits.
bool UaOptionSet::operator==(const UaOptionSet &other) const
{
    return m_pPrivate == other.m_pPrivate
        || (value() == other.value() && validBits() == other.validBits());
}

void UaOptionSet::encode(AbstractEncoder *encoder) const
{
    encoder->pushNamespace(NamespaceGlobals::Schema_OPC_UA_Types);
    encoder->writeByteString(u"Value"_s, value());
    encoder->writeByteString(u"ValidBits"_s, validBits());
    encoder->popNamespace();
}

// Replaces the whole object, so a link to an enumeration is gone afterwards and must be set again,
// which in turn clears the value.
void UaOptionSet::decode(AbstractDecoder *decoder)
{
    QByteArray value;
    QByteArray validBits;
    decoder->pushNamespace(NamespaceGlobals::Schema_OPC_UA_Types);
    decoder->readByteString(u"Value"_s, value);
    decoder->readByteString(u"ValidBits"_s, validBits);
    decoder->popNamespace();
    *this = UaOptionSet(value, validBits);
}
