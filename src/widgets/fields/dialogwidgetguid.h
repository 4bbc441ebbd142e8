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

signals:
    /// Also for the changes of the setter.
    void valueChanged();

private:
    void sltEdited(const QString &text);

    QLineEdit *m_pText;
};
