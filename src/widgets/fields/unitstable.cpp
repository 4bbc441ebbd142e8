/*
 * Parses the tab-separated unit list into two hashes, one from id to unit and one from symbol to
 * id. The shared table is built at the first call of instance() and is constant from then on. A
 * search by symbol goes through the id.
 */
#include "unitstable.h"

#include <QFile>

using namespace Qt::StringLiterals;

int Pellumet_UnitIdFromCommonCode(const char *code)
{
    quint32 id = 0;
    // "MTR" is 0x4D, 0x54, 0x52 and becomes 0x4D5452, or 5067858.
    for (; *code; ++code)
        id = id << 8 | quint8(*code);
    return int(id);
}

UnitsTable::UnitsTable()
{
    QFile file(u":/ressources/units.txt"_s);
    const bool isOpen = file.open(QIODevice::ReadOnly);
    Q_ASSERT(isOpen);
    for (const QByteArray &line : file.readAll().split('\n')) {
        if (line.isEmpty() || line.startsWith('#'))
            continue;
        const QByteArrayList columns = line.split('\t');
        const Unit unit{ .id = Pellumet_UnitIdFromCommonCode(columns.first().constData()),
                         .name = QString::fromUtf8(columns.value(1)),
                         .symbol = QString::fromUtf8(columns.value(2)) };
        m_mapUnits.insert(unit.id, unit);
        // A later line with the same symbol replaces the id of an earlier one.
        if (!unit.symbol.isEmpty())
            m_mapIdsBySymbol.insert(unit.symbol, unit.id);
    }
    m_lstSymbols = m_mapIdsBySymbol.keys();
    m_lstSymbols.sort(Qt::CaseInsensitive);
}

const UnitsTable &UnitsTable::instance()
{
    static const UnitsTable s_table;
    return s_table;
}

const UnitsTable::Unit *UnitsTable::withId(int id) const
{
    const auto found = m_mapUnits.constFind(id);
    return found != m_mapUnits.cend() ? &*found : nullptr;
}

const UnitsTable::Unit *UnitsTable::withSymbol(const QString &symbol) const
{
    // An unknown symbol gives the id 0, which no code with characters has.
    return withId(m_mapIdsBySymbol.value(symbol));
}
