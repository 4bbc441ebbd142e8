#pragma once

#include <QString>
#include <QStringList>

#include <vector>

/// What stands in "${}", between quotes or behind the word of an instruction.
struct TemplateExpression
{
    enum class Kind {
        Text,
        Join, ///< the texts of all operands
        Path,
        Defined,
        Or,
        And,
        Not,
        Equal,
        NotEqual,
        Less,
        LessOrEqual,
        Greater,
        GreaterOrEqual,
        Add,
        Subtract,
        Multiply,
        Divide,
        Negate
    };

    Kind kind = Kind::Text;
    QString text;
    QStringList path; ///< of Defined too, with one name
    std::vector<TemplateExpression> operands;
};

/// A line of a template, together with the block that it opens.
struct TemplateStatement
{
    enum class Kind { Text, Set, Message, Error, Include, For, If, File };

    Kind kind = Kind::Text;
    int line = 0;
    QString name; ///< the variable of Set and For
    TemplateExpression value;
    bool implementation = false; ///< a file that users complete by hand
    bool dated = false; ///< a text that changes from day to day
    std::vector<TemplateStatement> body;
    std::vector<TemplateStatement> otherwise; ///< an "elif" is an If in here
};
