#pragma once

#include "core/uanodeid.h"
#include "core/uavalue.h"

#include <QWidget>

#include <memory>

class QCheckBox;
class ValueEditor;

/// Edits the value of a variable or of a field in the editor that fits its data type and rank.
class DialogWidgetValue2 final : public QWidget
{
    Q_OBJECT

public:
    DialogWidgetValue2(const UaNodeId &dataType, int valueRank, QWidget *parent = nullptr);
    /// Has no editor until setDataType() names a data type.
    DialogWidgetValue2(UaValue::ValueType valueType, int valueRank, QWidget *parent = nullptr);
    ~DialogWidgetValue2() override;

    // An editor that also fits the new type and rank keeps its content; a new one starts with Null.
    void setDataType(const UaNodeId &dataType);
    void setValueRank(int valueRank);
    /// The highest namespace that NodeIds and names are offered. Keeps the value.
    void setMaxNamespaceIndex(quint16 index);

    /// Shows or hides the check box "Null".
    void setNillable(bool nillable);
    [[nodiscard]] bool isNillable() const;

    /// Null while nothing was set or entered, while "Null" is ticked, and without an editor.
    /// Includes what is being typed into a cell.
    [[nodiscard]] UaValue value() const;
    /// Whether nothing is left of what the user entered. A 0 is.
    [[nodiscard]] bool isBlank() const;
    /// False while the text is none of a value of the data type.
    [[nodiscard]] bool isValid() const;
    /// Ticks "Null" for the Null value, but never unticks it.
    void setValue(const UaValue &value);
    /// After setValue(), for a value that was entered where there was none: when it is cleared
    /// there is none again.
    void letClear() { m_bWasNull = true; }
    /// The length of the edited array; none unless the value rank is above 0.
    [[nodiscard]] QList<quint32> arrayDimensions() const;
    void clear();
    /// Leaves the current cell of a structure.
    void clearSelection();

signals:
    /// The user edited the value. No setter emits it.
    void valueChanged();

private:
    void followValue(const UaValue &value);
    void build();
    void retire(ValueEditor *editor);
    void embedEditor();
    void sltValueChanged();
    void sltNullClicked(bool isNull);

    std::unique_ptr<ValueEditor> m_pEditor;
    QCheckBox *m_pNullBox;
    UaValue::ValueType m_eValueType;
    UaNodeId m_dataType;
    quint16 m_iMaxNamespaceIndex;
    int m_iValueRank;
    /// Nothing was set or entered, whatever the editor would make of its empty fields.
    bool m_bNull = true;
    /// What is entered into an editor without a value, and cleared again, leaves it without one.
    bool m_bWasNull = true;
    /// Some editors also signal the changes that the program makes.
    bool m_bLoading = false;
};
