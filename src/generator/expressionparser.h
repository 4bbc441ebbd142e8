#pragma once

#include "generator/templatestatement.h"

/// Reads the parts of one template line, from left to right. After the first error everything
/// else reads as empty.
class ExpressionParser
{
public:
    explicit ExpressionParser(QStringView line);

    /// The rest of the line as text to copy.
    [[nodiscard]] TemplateExpression text();
    [[nodiscard]] TemplateExpression expression();
    [[nodiscard]] TemplateExpression path();
    [[nodiscard]] QString name();
    /// Any word, empty when something else comes next.
    [[nodiscard]] QString word();
    /// Skips the symbol or word if it comes next.
    bool accept(QStringView symbol);
    void expect(QStringView symbol);
    void expectEnd();

    [[nodiscard]] QString errorText() const { return m_strError; }

private:
    TemplateExpression joined(bool quoted);
    TemplateExpression conjunction();
    TemplateExpression test();
    TemplateExpression sum();
    TemplateExpression product();
    TemplateExpression factor();

    /// Ends what would take more than the stack.
    void countStep();
    void skipBlanks();
    QStringView next();
    void fail(const QString &text);
    void failUnexpected();

    QStringView m_line;
    qsizetype m_iPosition = 0;
    int m_iSteps = 0;
    QString m_strError;
};
