#pragma once

#include <QWidget>

class QLineEdit;

/// A field for an absolute URL. Any other text is red, and the tool tip says why.
class DialogWidgetUrl : public QWidget
{
    Q_OBJECT

public:
    explicit DialogWidgetUrl(QWidget *parent = nullptr);
    explicit DialogWidgetUrl(const QString &url, QWidget *parent = nullptr);

    [[nodiscard]] QString url() const;
    void setUrl(const QString &url);

private:
    void sltUrlModified();

    QLineEdit *m_pText;
};
