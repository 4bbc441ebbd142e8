#pragma once

#include <QUuid>
#include <QWidget>

class QLineEdit;

/// A GUID as text, with a button that makes a new one.
class DialogWidgetGuid : public QWidget
{
    Q_OBJECT

public:
    explicit DialogWidgetGuid(QWidget *parent = nullptr);
    explicit DialogWidgetGuid(const QUuid &value, QWidget *parent = nullptr);

    /// Null when the text is no GUID.
    [[nodiscard]] QUuid value() const;
    void setValue(const QUuid &value);
    /// The empty text is, and stands for the null GUID.
    [[nodiscard]] bool isValid() const;

signals:
    /// Also for the changes of the setter.
    void valueChanged();

private:
    void sltEdited();

    QLineEdit *m_pText;
};
