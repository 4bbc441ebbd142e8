#pragma once

#include "generator/templatestatement.h"

class ExpressionParser;

/// Turns the text of a template into statements.
class TemplateParser
{
public:
    /// False after an error in the text; `statements` is then unchanged.
    [[nodiscard]] bool parse(const QString &text, std::vector<TemplateStatement> &statements);

    [[nodiscard]] int errorLine() const { return m_iErrorLine; }
    [[nodiscard]] QString errorText() const { return m_strError; }

private:
    /// What ended a block: nothing but the end of the text, or one of these instructions.
    enum class Closer { Nothing, End, Else, Elif };

    Closer readBlock(std::vector<TemplateStatement> &statements);
    void readText(QStringView line, std::vector<TemplateStatement> &statements);
    void readInstruction(const QString &word, ExpressionParser &line, TemplateStatement &statement);
    void readBranches(TemplateStatement &statement, int ifLine);
    void refuseBranch(Closer closer);
    void checkDepth();
    void checkLine(const ExpressionParser &line);
    void fail(int line, const QString &text);

    QList<QStringView> m_lstLines;
    qsizetype m_iLine = 0; ///< the lines already read, so also the number of the current one
    TemplateExpression m_elifCondition;
    int m_iDepth = 0; ///< of blocks and branches inside each other
    int m_iErrorLine = 0;
    QString m_strError;
};
