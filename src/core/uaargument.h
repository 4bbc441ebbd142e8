#pragma once

#include "core/iencodeable.h"
#include "core/ualocalizedtext.h"
#include "core/zuvidestructure.h"

#include <QList>

namespace NodeDocumentation {
class NodeDocumentation;
}

/// The OPC UA structure Argument: one argument of a method.
class UaArgument : public IEncodeable, public ZuVideStructure
{
public:
    UaArgument();
    UaArgument(const QString &name, const UaLocalizedText &description, const UaNodeId &dataTypeId,
               int valueRank, const QList<quint32> &arrayDimensions);
    /// Shares the structure's data when it is an argument, else empty.
    explicit UaArgument(const ZuVideStructure &structure);

    [[nodiscard]] QString name() const;
    void setName(const QString &name);
    [[nodiscard]] UaLocalizedText description() const;
    void setDescription(const UaLocalizedText &description);
    [[nodiscard]] UaNodeId dataTypeId() const;
    void setDataTypeId(const UaNodeId &id);
    [[nodiscard]] int valueRank() const;
    void setValueRank(int valueRank);
    [[nodiscard]] QList<quint32> arrayDimensions() const;
    [[nodiscard]] int arrayDimensionCount() const;
    void setArrayDimensions(const QList<quint32> &dimensions);
    void setArrayDimensions(quint32 count, const quint32 *values);

    /// Owned by the argument and never written; null when there is none.
    [[nodiscard]] NodeDocumentation::NodeDocumentation *documentation() const;
    /// Takes ownership and deletes the documentation held before.
    void setDocumentation(NodeDocumentation::NodeDocumentation *documentation);

    /// The documentation takes no part.
    bool operator==(const UaArgument &other) const;

    void encode(AbstractEncoder *encoder) const override;
    void decode(AbstractDecoder *decoder) override;
};
