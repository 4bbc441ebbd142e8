#pragma once

#include "documentation/abstracttextprinter.h"

#include <QStringList>

class ZuVideNode;

namespace NodeDocumentation {

class IPrintable;

/// The lines between the opening and the closing mark of a C++ Doxygen comment.
class DoxygenPrinter : public AbstractTextPrinter
{
public:
    enum State : int {
        Normal,
        InList,
        TableCell ///< everything on one line, without comment marks
    };

    /// Every line but the first starts with as many blanks as the indent says.
    DoxygenPrinter(State state, int indent);

    /// What the generated code calls a type, without the namespace of its model.
    [[nodiscard]] static QString typeName(const ZuVideNode *node, const QString &name);

    /// Renders links and see-also references in place of this printer. Not owned.
    void setLinkPrinter(AbstractTextPrinter *printer) { m_pLinkPrinter = printer; }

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

protected:
    DoxygenPrinter(State state, int indent, int width);

    void writeTableText(const Table *table, AbstractTextPrinter *cellPrinter);
    /// Adds the words that refer to what the generated code has for the node.
    virtual void linkNodeText(QString &line, const ZuVideNode *node, const QString &command);
    /// Adds a link or a see-also reference to the open line.
    void writeReference(const IPrintable *element, const ZuVideNode *node, const QString &command);
    /// Adds a word to the open line, which first goes to the finished lines when it is full.
    /// Punctuation sticks to what stands before it, unless that is a word of the same text.
    void addWord(const QString &word, QString &line, bool followsWord = false);
    /// The last line, on which the next text goes on, taken out of the lines.
    [[nodiscard]] QString takeOpenLine();

    /// The lines in the place of one description, without comment marks around them.
    [[nodiscard]] QString joinedLines(const QString &start, const QString &lineBreak,
                                      const QString &emptyLine) const;

    QStringList m_lstLines;
    State m_state;

private:
    [[nodiscard]] static bool needsSpace(const QString &word);
    /// Whether the word has to start a new line.
    [[nodiscard]] bool isFull(const QString &line, const QString &word) const;
    /// Leaves one empty line at the end where there are two.
    void trimEmptyLines(qsizetype minimumLines);

    int m_iIndent;
    int m_iWidth;
    AbstractTextPrinter *m_pLinkPrinter = nullptr;
};

} // namespace NodeDocumentation
