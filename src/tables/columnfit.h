#pragma once

#include <QByteArray>
#include <QHash>
#include <QList>
#include <QObject>

class QTreeView;

/// Gives the columns of a table their widths. Those of texts shrink alike where the view is too
/// narrow, so that the icons at the end stay in sight, and share free room as far as the font may
/// need it. Once somebody has changed a width, all stay as they are until the program ends, also in
/// other tables of that kind.
class ColumnFit final : public QObject
{
    Q_OBJECT

public:
    /// Belongs to the view.
    ColumnFit(QTreeView *view, const QByteArray &kind, int columns, const QList<int> &iconColumns);

    /// What a column of texts has in place of the usual width, before it shrinks or grows.
    static void setWantedWidth(QTreeView *view, int column, int width);
    /// For what is shown now. Other tables of the kind don't follow.
    static void makeWider(QTreeView *view, int column, int width);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    [[nodiscard]] int wantedWidth(int column) const;
    void fit();
    /// Both for the widths that somebody chose.
    void keepWidths() const;
    void restoreWidths();
    void sltSectionResized(int column, int oldWidth, int newWidth);

    QTreeView *m_pView;
    QByteArray m_kind;
    int m_iColumns;
    QList<int> m_lstIconColumns;
    QHash<int, int> m_hashWantedWidths; ///< by column
    bool m_bFitting = false;
    bool m_bResized = false;
};
