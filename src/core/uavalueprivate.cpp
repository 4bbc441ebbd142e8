/*
 * Copies, compares and measures the data behind a value, which sits either in one variant or in
 * one of six typed lists. The type decides which member counts, and the switches in the copy
 * constructor, length() and operator== must agree on that choice. A type that gets a list of its
 * own needs a case in each of them, or it is treated as living in the variant.
 */
#include "uavalueprivate.h"

// Types with a list of their own give false, and so does Null. A new type kept in the variant must
// be added here, or length() gives 0 for its arrays.
bool UaValuePrivate::isVariantType(UaValue::ValueType type)
{
    switch (type) {
    case UaValue::Boolean:
    case UaValue::ByteString:
    case UaValue::DateTime:
    case UaValue::Double:
    case UaValue::Float:
    case UaValue::SByte:
    case UaValue::Int16:
    case UaValue::Int32:
    case UaValue::Int64:
    case UaValue::String:
    case UaValue::Byte:
    case UaValue::UInt16:
    case UaValue::UInt32:
    case UaValue::UInt64:
    case UaValue::Enumeration:
        return true;
    default:
        return false;
    }
}

// Takes over only the member that the type selects; what an earlier type left in the others stays
// behind.
UaValuePrivate::UaValuePrivate(const UaValuePrivate &other)
    : RefCounted(other)
    , m_eType(other.m_eType)
    , m_eArrayType(other.m_eArrayType)
{
    switch (m_eType) {
    case UaValue::Guid:
        m_lstGuids = other.m_lstGuids;
        break;
    case UaValue::ExtensionObject:
        m_lstExtensionObjects = other.m_lstExtensionObjects;
        break;
    case UaValue::LocalizedText:
        m_lstLocalizedTexts = other.m_lstLocalizedTexts;
        break;
    case UaValue::NodeId:
        m_lstNodeIds = other.m_lstNodeIds;
        break;
    case UaValue::QualifiedName:
        m_lstQualifiedNames = other.m_lstQualifiedNames;
        break;
    case UaValue::StatusCode:
        m_lstStatusCodes = other.m_lstStatusCodes;
        break;
    default:
        m_variant = other.m_variant;
    }
}

QVariant UaValuePrivate::defaultVariant(UaValue::ValueType type)
{
    switch (type) {
    case UaValue::Boolean:
        return false;
    case UaValue::ByteString:
        return QByteArray();
    case UaValue::DateTime:
        return QDateTime();
    case UaValue::Double:
        return 0.0;
    case UaValue::Float:
        return 0.0f;
    case UaValue::Int64:
        return qint64(0);
    case UaValue::String:
        return QString();
    case UaValue::UInt32:
        return quint32(0);
    case UaValue::UInt64:
        return quint64(0);
    default:
        // Int16, Byte, Enumeration and the other variant types without a case share an int 0, so
        // the variant's own type does not tell them apart. The rest get an invalid variant.
        return isVariantType(type) ? QVariant(0) : QVariant();
    }
}

QVariantList UaValuePrivate::elements() const
{
    // The variant would also make a list of the characters of a text.
    const int held = m_variant.typeId();
    return held == QMetaType::QVariantList || held == QMetaType::QStringList ? m_variant.toList()
                                                                             : QVariantList();
}

// A scalar of a list type counts as its one element, but a scalar in the variant gives 0, because
// elements() finds no list there.
int UaValuePrivate::length() const
{
    switch (m_eType) {
    case UaValue::Guid:
        return int(m_lstGuids.size());
    case UaValue::ExtensionObject:
        return int(m_lstExtensionObjects.size());
    case UaValue::LocalizedText:
        return int(m_lstLocalizedTexts.size());
    case UaValue::NodeId:
        return int(m_lstNodeIds.size());
    case UaValue::QualifiedName:
        return int(m_lstQualifiedNames.size());
    case UaValue::StatusCode:
        return int(m_lstStatusCodes.size());
    default:
        return isVariantType(m_eType) ? int(elements().size()) : 0;
    }
}

// A scalar and an array of one element differ even with equal contents, as the array type is
// compared too. Leftovers in members that the type does not use have no effect.
bool UaValuePrivate::operator==(const UaValuePrivate &other) const
{
    if (m_eArrayType != other.m_eArrayType || m_eType != other.m_eType)
        return false;
    switch (m_eType) {
    case UaValue::Guid:
        return m_lstGuids == other.m_lstGuids;
    case UaValue::ExtensionObject:
        return m_lstExtensionObjects == other.m_lstExtensionObjects;
    case UaValue::LocalizedText:
        return m_lstLocalizedTexts == other.m_lstLocalizedTexts;
    case UaValue::NodeId:
        return m_lstNodeIds == other.m_lstNodeIds;
    case UaValue::QualifiedName:
        return m_lstQualifiedNames == other.m_lstQualifiedNames;
    case UaValue::StatusCode:
        return m_lstStatusCodes == other.m_lstStatusCodes;
    default:
        return m_variant == other.m_variant;
    }
}
