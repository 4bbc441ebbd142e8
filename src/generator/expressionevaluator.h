#pragma once

#include "generator/templatestatement.h"

class Browser;

/// Works out expressions. After an error the results mean nothing.
class ExpressionEvaluator
{
public:
    explicit ExpressionEvaluator(Browser *browser);

    [[nodiscard]] QString text(const TemplateExpression &expression);
    [[nodiscard]] bool condition(const TemplateExpression &expression);

    /// Of the first error, else empty.
    [[nodiscard]] QString errorText() const { return m_strError; }

private:
    qint64 number(const TemplateExpression &expression);
    qint64 calculated(const TemplateExpression &expression);
    bool truth(const QString &text);
    bool compared(const TemplateExpression &expression);
    void fail(const QString &text);

    Browser *m_pBrowser;
    QString m_strError;
};
