/*
 * Stores a QObject as one variant per Qt property, in the order of the meta object. Since
 * metaObject() is virtual, properties of derived classes are included, and their order and names
 * are part of the format.
 */
#include "encodeable.h"

#include "core/abstractdecoder.h"
#include "core/abstractencoder.h"

#include <QMetaProperty>

static constexpr int firstOwnProperty = 1; // 0 is the object name

Encodeable::Encodeable(QObject *parent)
    : QObject(parent)
{}

void Encodeable::encode(AbstractEncoder *encoder) const
{
    for (int i = firstOwnProperty; i < metaObject()->propertyCount(); ++i) {
        const QMetaProperty property = metaObject()->property(i);
        encoder->writeVariant(QString::fromLatin1(property.name()), property.read(this));
    }
}

void Encodeable::decode(AbstractDecoder *decoder)
{
    for (int i = firstOwnProperty; i < metaObject()->propertyCount(); ++i) {
        const QMetaProperty property = metaObject()->property(i);
        // Fresh in each turn, so that no property receives what was read for the one before.
        QVariant value;
        decoder->readVariant(QString::fromLatin1(property.name()), value);
        property.write(this, value);
    }
}

#include "moc_encodeable.cpp"
