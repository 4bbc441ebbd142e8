#pragma once

#include "core/uavalue.h"

#include <QWidget>

class ArrayModel;
class QTreeView;

/// Edits an array in a small table.
class DialogWidgetArray : public QWidget
{
    Q_OBJECT

public:
    virtual void setValue(const UaValue &value) = 0;
    [[nodiscard]] virtual UaValue value() const = 0;

    /// Null until one is set.
    [[nodiscard]] ArrayModel *model() const;

signals:
    void valueChanged();

protected:
    explicit DialogWidgetArray(QWidget *parent);

    void setModel(ArrayModel *model);

private:
    void sltClicked(const QModelIndex &index);

    QTreeView *m_pTreeView;
};
