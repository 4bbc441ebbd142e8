#pragma once

#include "core/uaargument.h"

#include <QPointer>
#include <QWidget>

#include <memory>

class ArgumentFields;
class QGridLayout;

/// One argument of a method as a row of a dialog's grid. The row's widgets stand in that grid and
/// go with this object, which itself is never seen.
class DialogWidgetArgumentLine final : public QWidget
{
    Q_OBJECT

public:
    /// Appends the row to the grid.
    DialogWidgetArgumentLine(QGridLayout *layout, const UaArgument &argument,
                             QWidget *parent = nullptr);
    ~DialogWidgetArgumentLine() override;

    [[nodiscard]] QString name() const;
    void setName(const QString &name);
    [[nodiscard]] UaNodeId dataType() const;
    void setDataType(const UaNodeId &dataType);
    /// No data types of higher models are offered.
    void setMaxNamespaceIndex(quint16 namespaceIndex);
    [[nodiscard]] int valueRank() const;
    void setValueRank(int valueRank);
    /// As they are typed: "2;3".
    [[nodiscard]] QString arrayDimensions() const;
    void setArrayDimensions(const QString &dimensions);

    /// The given argument with what was edited; while the name is empty, as it was last read.
    [[nodiscard]] UaArgument argument();
    /// In the order of their columns.
    [[nodiscard]] QList<QWidget *> widgets() const;

signals:
    void sigNextClicked(DialogWidgetArgumentLine *line);
    /// The receiver deletes the row with deleteLater().
    void sigRemoveClicked(DialogWidgetArgumentLine *line);

private:
    void sltNextButtonClicked();
    void sltRemoveButtonClicked();

    std::unique_ptr<ArgumentFields> m_pFields;
    /// Their parent may delete them before this object.
    QList<QPointer<QWidget>> m_lstWidgets;
    UaArgument m_argument;
};
