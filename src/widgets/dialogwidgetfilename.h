#pragma once

#include <QWidget>

class QLineEdit;

/// A field for the name of a file, with a button that lets the user choose one.
class DialogWidgetFilename : public QWidget
{
    Q_OBJECT

public:
    /// The file dialog starts at the name.
    explicit DialogWidgetFilename(const QString &name, QWidget *parent = nullptr);

    /// Cleaned, with "/" between its parts.
    [[nodiscard]] virtual QString filename() const;
    void setFilename(const QString &name);

    /// Also true for the field itself.
    [[nodiscard]] bool hasFocus() const;
    void setColor(Qt::GlobalColor color);
    void setDefaultColor();

signals:
    void sigFileChanged(const QString &text);
    void sigFocus();

protected:
    virtual void sltButtonClicked();
    void focusInEvent(QFocusEvent *event) override;

    [[nodiscard]] QString name() const { return m_strName; }
    [[nodiscard]] QLineEdit *lineEdit() const { return m_pLineEdit; }

private:
    QString m_strName;
    QLineEdit *m_pLineEdit;
};
