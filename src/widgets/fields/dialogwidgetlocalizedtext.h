#pragma once

#include "core/ualocalizedtext.h"

#include <QWidget>

class QCompleter;
class QLineEdit;

/// A text with its locale before it. The focus goes to the text, and with Alt+Up to the locale.
class DialogWidgetLocalizedText : public QWidget
{
    Q_OBJECT

public:
    explicit DialogWidgetLocalizedText(QWidget *parent = nullptr);

    [[nodiscard]] UaLocalizedText localizedText() const;
    void setLocalizedText(const UaLocalizedText &text);
    [[nodiscard]] QString text() const;
    void setText(const QString &text);
    [[nodiscard]] QString locale() const;
    void setLocale(const QString &locale);

    void setCompleter(QCompleter *completer);
    void setPlaceholderText(const QString &text);

signals:
    /// The user edited the text or the locale.
    void textEdited(const QString &text);
    void localeEdited();
    /// Anybody changed the text.
    void textChanged(const QString &text);

private:
    void sltLocaleChanged();

    QLineEdit *m_pLocale;
    QLineEdit *m_pText;
};
