#pragma once

#include <QHash>
#include <QList>
#include <QStringList>

/// The UnitId that OPC UA makes of a unit's code: its characters as bytes, the first one highest.
[[nodiscard]] int Pellumet_UnitIdFromCommonCode(const char *code);

/// The engineering units of UN/ECE Recommendation 20, read once from the resources.
class UnitsTable
{
public:
    struct Unit
    {
        int id = 0;
        QString name;
        /// Units of trade and count have none.
        QString symbol;
    };

    /// The NamespaceUri of these units.
    static constexpr QLatin1StringView namespaceUri{
        "http://www.opcfoundation.org/UA/units/un/cefact"
    };

    [[nodiscard]] static const UnitsTable &instance();

    /// Null when there is none.
    [[nodiscard]] const Unit *withId(int id) const;
    /// Of several the one with the last code; null when there is none, and for the empty symbol.
    [[nodiscard]] const Unit *withSymbol(const QString &symbol) const;
    /// Each once, in the order that a completer without regard to case can search quickly.
    [[nodiscard]] const QStringList &symbols() const { return m_lstSymbols; }

private:
    UnitsTable();

    QHash<int, Unit> m_mapUnits;
    QHash<QString, int> m_mapIdsBySymbol;
    QStringList m_lstSymbols;
};
