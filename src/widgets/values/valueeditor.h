#pragma once

#include "core/uanodeid.h"
#include "core/uavalue.h"

#include <QObject>

#include <memory>

/// One of the widgets inside of DialogWidgetValue2, seen as an editor of a UaValue.
class ValueEditor : public QObject
{
    Q_OBJECT

public:
    /// What is to be edited.
    struct Subject
    {
        UaNodeId dataType;
        UaValue::ValueType valueType = UaValue::Null;
        int valueRank = -1;
    };

    /// The editor for the subject, or null when there is none. The current one is taken for
    /// that if it fits and can keep its content.
    [[nodiscard]] static std::unique_ptr<ValueEditor>
    fitting(const Subject &subject, std::unique_ptr<ValueEditor> &current);

    [[nodiscard]] virtual QWidget *widget() = 0;
    [[nodiscard]] virtual UaValue value() const = 0;
    [[nodiscard]] virtual bool isValid() const { return true; }
    /// False for a value that the editor cannot show, which changes nothing.
    virtual bool setValue(const UaValue &value) = 0;
    /// Shows that nothing was entered.
    virtual void clear() { setValue({}); }
    /// Whether nothing is left of what the user entered: every text is empty. A 0 is something.
    [[nodiscard]] virtual bool isBlank() const;
    /// After clear(): makes sure that value() is one of the data type.
    virtual void propose() {}

    [[nodiscard]] virtual QList<quint32> arrayDimensions() const { return {}; }
    virtual void setMaxNamespaceIndex(quint16 /*index*/) {}
    virtual void clearSelection() {}

signals:
    /// Some widgets also emit it when they are filled.
    void changed();
};
