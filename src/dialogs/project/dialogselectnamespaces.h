#pragma once

#include <QDialog>

class QCheckBox;

/// Chooses the namespaces that the tree of the information model shows.
class DialogSelectNamespaces : public QDialog
{
    Q_OBJECT

public:
    explicit DialogSelectNamespaces(QWidget *parent = nullptr, Qt::WindowFlags flags = {});

    void selectedNamespaces(bool &all, QList<quint16> &indexes) const;

private:
    void sltSelectAllClicked(bool checked);
    void sltSelectClicked();

    /// In the order of the namespaces.
    QList<QCheckBox *> m_lstBoxes;
    QCheckBox *m_pSelectAll;
};
