#pragma once

#include "documentation/abstracttextprinter.h"

#include <QStringList>

class ZuVideNode;

namespace NodeDocumentation {

/// The lines of a .NET XML documentation comment.
class NetPrinter final : public AbstractTextPrinter
{
public:
    enum State : int {
        CommentLines,
        Inline ///< all lines joined into one text
    };

    /// Where the .NET base library declares the data types of the base namespace.
    static constexpr QLatin1StringView baseDataTypeNamespace{ "PellumetBase" };

    /// Every line starts with as many blanks as the indent says.
    NetPrinter(int indent, State state);

    void writeDetails(const Details *details) override;
    void writeLinkText(const LinkText *link) override;
    void writePlaintext(const PlainText *text) override;
    void writeList(const List *list) override;
    void writeTable(const Table *table) override;
    void writeParagraph(const Paragraph *paragraph) override;
    void writeBrief(const Paragraph *brief) override;
    void writeToDo(const ToDo *toDo) override;
    void writeSee(const See *see) override;

    [[nodiscard]] QString content() const override;
    void initialize() override;
    void clear() override;

private:
    /// Adds a word to the last line, or starts a new one when it does not fit. Punctuation sticks
    /// to what stands before it, unless that is a word of the same text.
    void addWord(const QString &word, bool followsWord = false);
    /// The element that refers to what the generated code has for the node.
    [[nodiscard]] static QString refText(const ZuVideNode *node);
    [[nodiscard]] static QString namespaceName(const ZuVideNode *node);
    void removeEmptyLine();

    QStringList m_lstLines;
    int m_iIndent;
    State m_state;
    int m_iContinuationIndent = 0;
};

} // namespace NodeDocumentation
