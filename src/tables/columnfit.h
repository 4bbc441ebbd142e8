#pragma once

#include <QByteArray>
#include <QHash>
#include <QList>
#include <QObject>

#include <optional>

class QTreeView;

/// Gives the columns of a table their widths. Those of texts share the room that numbers, flags and
/// icons leave, so that no text is cut beside free room, and the icons at the end stay in sight.
/// A column whose width somebody has changed keeps it until the program ends, also in other tables
/// of that kind; the others share the rest.
class ColumnFit final : public QObject
{
    Q_OBJECT

public:
    /// Belongs to the view.
    ColumnFit(QTreeView *view, const QByteArray &kind, int columns, const QList<int> &iconColumns);

    /// What a column has in place of the usual width. For texts that is a share in the room.
    static void setWantedWidth(QTreeView *view, int column, int width);
    /// For what is shown now. Other tables of the kind don't follow.
    static void makeWider(QTreeView *view, int column, int width);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    /// None for a text that has a share in the room.
    [[nodiscard]] std::optional<int> fixedWidth(int column) const;
    [[nodiscard]] int wantedWidth(int column) const;
    /// From the column that is shown at this position on.
    void fit(int position = 0);
    void sltSectionResized(int column, int oldWidth, int newWidth);

    QTreeView *m_pView;
    QByteArray m_kind;
    int m_iColumns;
    QList<int> m_lstIconColumns;
    QHash<int, int> m_hashWantedWidths; ///< by column, like those that were chosen
    QHash<int, int> m_hashChosenWidths;
    bool m_bFitting = false;
};
