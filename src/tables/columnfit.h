#pragma once

#include <QHash>
#include <QList>
#include <QObject>

class QTreeView;

/// Gives the columns of a table their widths. Where the view is too narrow for those, the columns
/// of texts shrink alike, so that the icons at the end stay in sight. Once somebody has changed a
/// width, all stay as they are.
class ColumnFit final : public QObject
{
    Q_OBJECT

public:
    /// Belongs to the view.
    ColumnFit(QTreeView *view, int columns, const QList<int> &iconColumns);

    /// What a column of texts gets in place of the usual width, where there is room.
    static void setWantedWidth(QTreeView *view, int column, int width);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    [[nodiscard]] int wantedWidth(int column) const;
    void fit();
    void sltSectionResized(int column, int oldWidth, int newWidth);

    QTreeView *m_pView;
    int m_iColumns;
    QList<int> m_lstIconColumns;
    QHash<int, int> m_hashWantedWidths; ///< by column
    bool m_bFitting = false;
    bool m_bResized = false;
};
