#pragma once

#include "nodes/permissions.h"
#include "widgets/fields/dialogwidgetnodeaccessinfosinglepermission.h"

#include <QList>
#include <QWidget>

class QLabel;

/// A row of check boxes for each access right, and one that ticks whole columns.
class PermissionMatrix final : public QWidget
{
    Q_OBJECT

public:
    using Row = DialogWidgetNodeAccessInfoSinglePermission;
    using Column = Row::UserCategory;

    PermissionMatrix(const QString &ownerName, const QString &groupName, bool ownerIsInGroup,
                     QWidget *parent = nullptr);

    /// Puts the rights that mean nothing for the class in brackets.
    void setNodeClass(int nodeClass);
    void setColumnEnabled(Column column, bool enabled);

    [[nodiscard]] Permissions::AccessRights rights(Column column) const;
    /// A column also gets the rights that follow from the others.
    void setRights(const Permissions &owner, const Permissions &group, const Permissions &other);

signals:
    void edited();

private:
    void sltAllChanged(Column column, bool checked);
    void sltEdited();

    void createHead(QGridLayout *grid, const QStringList &columnNames);
    void createRows(QGridLayout *grid, const QStringList &columnNames, bool ownerIsInGroup);
    void updateAllBoxes();

    QList<QCheckBox *> m_lstAllBoxes;
    QList<QLabel *> m_lstLabels;
    QList<Row *> m_lstRows;
};
