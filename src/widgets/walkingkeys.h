#pragma once

#include <QObject>

class QWidget;

/// Lets the user walk through the cells of a table with the keys while editors open and close on
/// the way.
///
/// A closed box passes on the keys that would change its choice or number, unless Alt is held. The
/// field gets what an input method composes on a closed cell.
class WalkingKeys final : public QObject
{
public:
    /// Belongs to the editor of a cell.
    explicit WalkingKeys(QWidget *editor);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    QWidget *m_pEditor;
};
