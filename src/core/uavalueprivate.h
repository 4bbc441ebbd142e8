/*
 * Holds one value as a type, an array type and the member that the type selects. setVariant() and
 * setList() change all three together; elements() looks at the variant alone, while length() and
 * the comparison go by the type.
 */
#pragma once

#include "core/refcounted.h"
#include "core/uaextensionobject.h"
#include "core/ualocalizedtext.h"
#include "core/uanodeid.h"
#include "core/uaqualifiedname.h"
#include "core/uastatuscode.h"
#include "core/uavalue.h"

#include <QList>
#include <QUuid>
#include <QVariant>

/// Only the member that the type uses counts; a scalar is the first element of its list.
class UaValuePrivate final : public RefCounted
{
public:
    UaValuePrivate() = default;
    explicit UaValuePrivate(UaValue::ValueType type)
        : m_eType(type)
    {}
    // The array type stays Scalar even when the variant holds a list; setVariant() sets both.
    UaValuePrivate(UaValue::ValueType type, const QVariant &variant)
        : m_eType(type)
        , m_variant(variant)
    {}
    UaValuePrivate(const UaValuePrivate &other);

    /// Whether values of the type live in the variant.
    [[nodiscard]] static bool isVariantType(UaValue::ValueType type);
    [[nodiscard]] static QVariant defaultVariant(UaValue::ValueType type);

    /// None unless the variant holds a list.
    [[nodiscard]] QVariantList elements() const;
    /// Of an array.
    [[nodiscard]] int length() const;
    bool operator==(const UaValuePrivate &other) const;

    // Leaves the typed lists as they were; they do not count while the type lives in the variant.
    void setVariant(UaValue::ValueType type, UaValue::ValueArrayType arrayType,
                    const QVariant &variant)
    {
        m_eType = type;
        m_eArrayType = arrayType;
        m_variant = variant;
    }
    // The member pointer picks the list, such as &UaValuePrivate::m_lstGuids for Guid. It must be
    // the list that length() and operator== use for this type, or they look at another one.
    template <typename T>
    void setList(UaValue::ValueType type, UaValue::ValueArrayType arrayType,
                 QList<T> UaValuePrivate::*member, const QList<T> &values)
    {
        m_eType = type;
        m_eArrayType = arrayType;
        this->*member = values;
    }

    void encodeScalar(AbstractEncoder *encoder) const;
    void encodeArray(AbstractEncoder *encoder) const;
    void decodeScalar(AbstractDecoder *decoder);
    void decodeArray(AbstractDecoder *decoder);

    UaValue::ValueType m_eType = UaValue::Null;
    UaValue::ValueArrayType m_eArrayType = UaValue::Scalar;
    QVariant m_variant;
    QList<UaNodeId> m_lstNodeIds;
    QList<UaLocalizedText> m_lstLocalizedTexts;
    QList<UaQualifiedName> m_lstQualifiedNames;
    QList<UaStatusCode> m_lstStatusCodes;
    QList<QUuid> m_lstGuids;
    QList<UaExtensionObject> m_lstExtensionObjects;
};
