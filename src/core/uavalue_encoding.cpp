/*
 * Saves a value as named fields and rebuilds it from them. Type and array form come first, because
 * they decide which fields follow; types with a case of their own use dedicated fields, and the
 * others that are written share one variant field. Each encode function has a decode twin with the
 * same cases, field names and order, so a change to one needs the same change in the other.
 */
#include "core/abstractdecoder.h"
#include "core/abstractencoder.h"
#include "core/uavalueprivate.h"

using namespace Qt::StringLiterals;

// The record of a value in a model file. Its fields are fixed: stored files have them, and the code
// of a status is not among them.

void UaValue::encode(AbstractEncoder *encoder) const
{
    encoder->writeInt32(u"ValueType"_s, m_pPrivate->m_eType);
    encoder->writeInt32(u"ArrayType"_s, m_pPrivate->m_eArrayType);
    if (m_pPrivate->m_eArrayType == Scalar)
        m_pPrivate->encodeScalar(encoder);
    else
        m_pPrivate->encodeArray(encoder);
}

void UaValuePrivate::encodeScalar(AbstractEncoder *encoder) const
{
    switch (m_eType) {
    case UaValue::Guid:
        // value(0) supplies a default Guid for an empty list, so the field is written in any case.
        encoder->writeGuid(u"Guid"_s, m_lstGuids.value(0));
        break;
    case UaValue::ExtensionObject:
        encoder->writeExtensionObject(u"ExtensionObject"_s, m_lstExtensionObjects.value(0));
        break;
    case UaValue::LocalizedText: {
        // A named copy is needed because the writer takes an address and value(0) returns a
        // temporary.
        const UaLocalizedText text = m_lstLocalizedTexts.value(0);
        encoder->writeEncodeable(u"LocalizedText"_s, &text);
        break;
    }
    case UaValue::NodeId:
        encoder->writeNodeId(u"NodeId"_s, m_lstNodeIds.value(0));
        break;
    case UaValue::QualifiedName:
        encoder->writeQualifiedName(u"QualifiedName"_s, m_lstQualifiedNames.value(0));
        break;
    default:
        if (isVariantType(m_eType))
            encoder->writeVariant(u"Variant"_s, m_variant);
    }
}

void UaValuePrivate::encodeArray(AbstractEncoder *encoder) const
{
    switch (m_eType) {
    case UaValue::Guid:
        encoder->writeGuidArray(u"ListOfGuid"_s, m_lstGuids);
        break;
    case UaValue::ExtensionObject:
        encoder->writeExtensionObjectArray(u"ListOfExtensionObjects"_s, m_lstExtensionObjects);
        break;
    case UaValue::LocalizedText:
        // The texts are written one by one under the same field name, so the count goes ahead to
        // tell decodeArray() how many to read.
        encoder->writeUInt32(u"NoOfLocalizedTexts"_s, quint32(m_lstLocalizedTexts.size()));
        for (const UaLocalizedText &text : m_lstLocalizedTexts)
            encoder->writeEncodeable(u"LocalizedText"_s, &text);
        break;
    case UaValue::NodeId:
        encoder->writeNodeIdArray(u"ListOfNodeIds"_s, m_lstNodeIds);
        break;
    case UaValue::QualifiedName:
        encoder->writeQualifiedNameArray(u"ListOfQualifiedNames"_s, m_lstQualifiedNames);
        break;
    default:
        // The field name is the same as for a scalar; ArrayType in the record tells the two apart.
        if (isVariantType(m_eType))
            encoder->writeVariant(u"Variant"_s, m_variant);
    }
}

void UaValue::decode(AbstractDecoder *decoder)
{
    // These stand if a read leaves its variable untouched, giving a Null scalar.
    int type = Null;
    int arrayType = Scalar;
    decoder->readInt32(u"ValueType"_s, type);
    decoder->readInt32(u"ArrayType"_s, arrayType);

    // New data is needed because decodeScalar() appends while the getters read element 0: with an
    // old Guid still in the list, guid() would return the old one.
    SharedValuePtr<UaValuePrivate> fresh(new UaValuePrivate(ValueType(type)));
    UaValuePrivate *data = fresh.detached();
    data->m_eArrayType = ValueArrayType(arrayType);
    if (arrayType == Scalar)
        data->decodeScalar(decoder);
    else
        data->decodeArray(decoder);
    // Assigned last, so the value keeps its old content until the whole record has been read.
    m_pPrivate = fresh;
}

void UaValuePrivate::decodeScalar(AbstractDecoder *decoder)
{
    switch (m_eType) {
    case UaValue::Guid:
        // emplaceBack() adds a default element and the reader fills it in place, so the list has
        // an element even if the read brings nothing.
        decoder->readGuid(u"Guid"_s, m_lstGuids.emplaceBack());
        break;
    case UaValue::ExtensionObject:
        decoder->readExtensionObject(u"ExtensionObject"_s, m_lstExtensionObjects.emplaceBack());
        break;
    case UaValue::LocalizedText:
        decoder->readEncodeable(u"LocalizedText"_s, &m_lstLocalizedTexts.emplaceBack());
        break;
    case UaValue::NodeId:
        decoder->readNodeId(u"NodeId"_s, m_lstNodeIds.emplaceBack());
        break;
    case UaValue::QualifiedName:
        decoder->readQualifiedName(u"QualifiedName"_s, m_lstQualifiedNames.emplaceBack());
        break;
    default:
        // Must be the same test as in encodeScalar(), or a field would be read that was not
        // written.
        if (isVariantType(m_eType))
            decoder->readVariant(u"Variant"_s, m_variant);
    }
}

void UaValuePrivate::decodeArray(AbstractDecoder *decoder)
{
    switch (m_eType) {
    case UaValue::Guid:
        decoder->readGuidArray(u"ListOfGuid"_s, m_lstGuids);
        break;
    case UaValue::ExtensionObject:
        decoder->readExtensionObjectArray(u"ListOfExtensionObjects"_s, m_lstExtensionObjects);
        break;
    case UaValue::LocalizedText: {
        quint32 count = 0;
        // Without a readable count no text is attempted.
        if (!decoder->readUInt32(u"NoOfLocalizedTexts"_s, count))
            count = 0;
        for (quint32 i = 0; i < count; ++i) {
            UaLocalizedText text;
            // Reading stops at the first failure and keeps what came before: with a count of 5 and
            // a failing third text, two remain.
            if (!decoder->readEncodeable(u"LocalizedText"_s, &text))
                break;
            m_lstLocalizedTexts.append(text);
        }
        break;
    }
    case UaValue::NodeId:
        decoder->readNodeIdArray(u"ListOfNodeIds"_s, m_lstNodeIds);
        break;
    case UaValue::QualifiedName:
        decoder->readQualifiedNameArray(u"ListOfQualifiedNames"_s, m_lstQualifiedNames);
        break;
    default:
        if (isVariantType(m_eType))
            decoder->readVariant(u"Variant"_s, m_variant);
    }
}
