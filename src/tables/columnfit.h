#pragma once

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

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void fit();
    void sltSectionResized(int column, int oldWidth, int newWidth);

    QTreeView *m_pView;
    int m_iColumns;
    QList<int> m_lstIconColumns;
    bool m_bFitting = false;
    bool m_bResized = false;
};
