#pragma once

#include "core/iencodeable.h"
#include "core/ualocalizedtext.h"
#include "core/zuvidestructure.h"

/// The OPC UA structure EUInformation: the engineering unit of an analog variable.
class UaEUInformation : public ZuVideStructure, public IEncodeable
{
public:
    UaEUInformation();
    UaEUInformation(const QString &namespaceUri, int unitId, const UaLocalizedText &displayName,
                    const UaLocalizedText &description);
    /// Shares the structure's data when it is an engineering unit, else empty.
    explicit UaEUInformation(const ZuVideStructure &structure);

    [[nodiscard]] QString namespaceUri() const;
    void setNamespaceUri(const QString &uri);
    /// -1 when there is none.
    [[nodiscard]] int unitId() const;
    void setUnitId(int id);
    [[nodiscard]] UaLocalizedText displayName() const;
    void setDisplayName(const UaLocalizedText &name);
    [[nodiscard]] UaLocalizedText description() const;
    void setDescription(const UaLocalizedText &description);
    bool operator==(const UaEUInformation &other) const;

    void encode(AbstractEncoder *encoder) const override;
    void decode(AbstractDecoder *decoder) override;
};
