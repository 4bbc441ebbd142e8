#pragma once

#include <QList>
#include <QWidget>

class QLineEdit;

/// The ArrayDimensions attribute as a text such as "3;4".
class DialogWidgetArrayDimensions : public QWidget
{
    Q_OBJECT

public:
    explicit DialogWidgetArrayDimensions(QWidget *parent = nullptr);
    explicit DialogWidgetArrayDimensions(const QList<quint32> &dimensions,
                                         QWidget *parent = nullptr);

    /// Empty while the text is not valid.
    [[nodiscard]] QList<quint32> arrayDimensions() const;
    void setArrayDimensions(const QList<quint32> &dimensions);
    [[nodiscard]] bool isValid() const;

    [[nodiscard]] QString text() const;
    void setText(const QString &text);

signals:
    /// For every change to a valid text, also that of the setter.
    void sigArrayDimensionsChanged(const QList<quint32> &dimensions);

private:
    void sltTextChanged();

    QLineEdit *m_pText;
};
