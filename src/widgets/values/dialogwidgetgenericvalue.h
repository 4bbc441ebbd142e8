#pragma once

#include "core/uanodeid.h"
#include "core/uavalue.h"

#include <QWidget>

class GenericValueDelegate;
class GenericValueModel;
class QTreeView;
class UaGenericValue;
class UaUnion;

/// Edits a structure, a union or a list of them in a tree.
class DialogWidgetGenericValue final : public QWidget
{
    Q_OBJECT

public:
    /// Shows nothing yet.
    explicit DialogWidgetGenericValue(QWidget *parent = nullptr);
    /// Shows one value for the rank -1, and a list for any other.
    DialogWidgetGenericValue(const UaNodeId &dataTypeId, int valueRank, quint16 maxNamespaceIndex,
                             QWidget *parent = nullptr);

    /// Shows a new value or an empty list of a structure or union; for other types nothing changes.
    void setDataTypeId(const UaNodeId &dataTypeId);
    void setMaxNamespaceIndex(quint16 index);

    /// An extension object or an array of them. What cannot be taken apart is one row, and comes
    /// back as it was given.
    void setContent(const UaValue &content);
    [[nodiscard]] UaValue content() const;
    /// Whether a field holds what the user entered, be it a 0, or a list was emptied.
    [[nodiscard]] bool isEntered() const;
    /// How many entries a list has.
    [[nodiscard]] int count() const;

    // The content as structures or unions. The first of a list is its single value.
    void setValue(const UaGenericValue &value);
    [[nodiscard]] UaGenericValue value() const;
    void setValues(const QList<UaGenericValue> &values);
    [[nodiscard]] QList<UaGenericValue> values() const;
    void setUnion(const UaUnion &value);
    [[nodiscard]] UaUnion genericUnion() const;
    void setUnions(const QList<UaUnion> &values);
    [[nodiscard]] QList<UaUnion> genericUnions() const;

    /// Also closes the open cell.
    void clearSelection();

signals:
    void valueChanged();

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    void initLayout();
    void resetModel(GenericValueModel *model);
    void fitNameColumn();
    void sltRowsInserted(const QModelIndex &parent, int first);
    void sltModelClicked(const QModelIndex &index);

    QTreeView *m_pTreeView;
    GenericValueDelegate *m_pDelegate;
    GenericValueModel *m_pModel = nullptr;
    UaNodeId m_dataTypeId;
    int m_iValueRank;
};
