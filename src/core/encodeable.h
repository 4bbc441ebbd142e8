#pragma once

#include "core/iencodeable.h"

#include <QObject>

/// A QObject that writes and reads itself: without fields of its own, its Qt properties.
class Encodeable : public QObject, public IEncodeable
{
    Q_OBJECT

public:
    explicit Encodeable(QObject *parent = nullptr);

    void encode(AbstractEncoder *encoder) const override;
    void decode(AbstractDecoder *decoder) override;
};
