#pragma once

#include "core/uavalue.h"

#include <QWidget>

class DialogWidgetListExtensionObjects;
class DialogWidgetLocalizedText;
class DialogWidgetNodeId;
class DialogWidgetQualifiedName;
class QComboBox;
class QLineEdit;

/// Edits a single value of a built-in type that the user chooses. Knows no data types and ranks.
class DialogWidgetValue final : public QWidget
{
    Q_OBJECT

public:
    explicit DialogWidgetValue(QWidget *parent = nullptr);

    /// The Null value leaves type and editor as they are.
    void setValue(const UaValue &value);
    /// The value that was set, until the user changes its type or content.
    [[nodiscard]] UaValue value() const;

signals:
    /// Another type is chosen, and with it another editor shown.
    void sigChange();

private:
    void addTypes();
    [[nodiscard]] QWidget *editorOf(UaValue::ValueType type) const;
    [[nodiscard]] QList<QWidget *> editors() const;
    [[nodiscard]] UaValue::ValueType chosenType() const;
    [[nodiscard]] UaValue enteredValue() const;
    void sltTypeChanges();

    QComboBox *m_pTypeBox;
    QLineEdit *m_pLineEdit;
    DialogWidgetLocalizedText *m_pLocalizedText;
    DialogWidgetQualifiedName *m_pQualifiedName;
    DialogWidgetNodeId *m_pNodeId;
    DialogWidgetListExtensionObjects *m_pExtensionObjects;
    UaValue m_value;
    // What setValue() left in the fields.
    QString m_strShownText;
    UaValue m_shownValue;
};
