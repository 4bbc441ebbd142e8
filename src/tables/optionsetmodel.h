#pragma once

#include "tables/enumerateddatatypemodel.h"

/// The bits of an option set. Those for which its integer type has no room are red.
class OptionSetModel final : public EnumeratedDataTypeModel
{
public:
    static constexpr int NoLimit = -1;

    OptionSetModel(const EnumContent &content, int maxBits, QObject *parent = nullptr);

    void setMaxBits(int maxBits);

private:
    [[nodiscard]] QStringList columnTitles() const override;
    [[nodiscard]] QVariant cellData(const QModelIndex &index, int role) const override;

    int m_iMaxBits;
};
