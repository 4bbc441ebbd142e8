#include "optionsetmodel.h"

#include <QColor>

OptionSetModel::OptionSetModel(const EnumContent &content, int maxBits, QObject *parent)
    : EnumeratedDataTypeModel(content, parent)
    , m_iMaxBits(maxBits)
{}

void OptionSetModel::setMaxBits(int maxBits)
{
    m_iMaxBits = maxBits;
    emit dataChanged(indexOf(root()->at(0)),
                     indexOf(root()->at(childrenCount() - 1), Row::Description),
                     { Qt::ForegroundRole });
}

QStringList OptionSetModel::columnTitles() const
{
    return { tr("OptionName"), tr("SymbolicName"), tr("Bit"), tr("Description") };
}

QVariant OptionSetModel::cellData(const QModelIndex &index, int role) const
{
    if (role == Qt::ForegroundRole && m_iMaxBits != NoLimit
        && Row::of<Row>(index)->entry().value >= m_iMaxBits)
        return QColor(Qt::red);
    return EnumeratedDataTypeModel::cellData(index, role);
}
