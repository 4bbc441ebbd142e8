/*
 * Turns stored text into a sequence of paragraphs, lists and tables, one line at a time. The
 * constructor decides once whether markdown counts; process() then hands each line to the list or
 * table still open, or starts a new element. The open list and table are raw pointers to elements
 * that m_lstElements owns, and takeElements() yields nothing before process() has run.
 */
#include "documentationparser.h"

#include "core/availablefeatures.h"
#include "documentation/list.h"
#include "documentation/paragraph.h"
#include "documentation/table.h"
#include "documentation/text.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace NodeDocumentation {

namespace {

std::unique_ptr<Paragraph> createParagraph(const QString &line)
{
    // Leading blanks go and other whitespace turns into blanks one for one: "\ta\tb" gives "a b".
    const auto start
        = std::find_if_not(line.begin(), line.end(), [](QChar c) { return c.isSpace(); });
    QString text(start, line.end() - start);
    std::replace_if(
        text.begin(), text.end(), [](QChar c) { return c.isSpace(); }, u' ');

    auto paragraph = std::make_unique<Paragraph>();
    // An empty line still yields a paragraph, though one without text, so blank lines keep their
    // place in the sequence.
    if (!text.isEmpty())
        paragraph->addText(std::make_unique<PlainText>(text));
    return paragraph;
}

/// Most texts have no lists and tables: for them the settings need not be asked.
bool mayHoldMarkdown(const QString &text)
{
    return text.contains(u'|') || text.contains("- "_L1);
}

} // namespace

DocumentationParser::DocumentationParser(const QString &text)
    : m_strText(text)
    , m_bMarkdown(mayHoldMarkdown(text) && AvailableFeatures::isDocumentationMarkDownEnabled())
{}

void DocumentationParser::process()
{
    for (const QString &line : m_strText.split(u'\n'))
        processLine(line);
}

void DocumentationParser::processLine(const QString &line)
{
    const bool bullet = m_bMarkdown && line.startsWith("- "_L1);
    const bool tableLine = m_bMarkdown && Table::hasSeparator(line);

    // An open table comes before the bullet test: a line that is both, such as "- a | b", is a row
    // here but a bullet when no table is open.
    if (m_pTable && tableLine) {
        addRow(line);
    } else if (bullet) {
        addBullet(line);
    } else if (tableLine) {
        startTable(line);
    } else {
        // A plain line ends both, so the next bullet or table line starts a new element.
        m_pList = nullptr;
        m_pTable = nullptr;
        m_lstElements.push_back(createParagraph(line));
    }
}

void DocumentationParser::addBullet(const QString &line)
{
    m_pTable = nullptr;
    if (!m_pList) {
        auto list = std::make_unique<List>();
        m_pList = list.get();
        m_lstElements.push_back(std::move(list));
    }
    m_pList->addBullet(createParagraph(line.mid(2).trimmed()));
}

void DocumentationParser::startTable(const QString &line)
{
    m_pList = nullptr;
    auto table = std::make_unique<Table>(Table::splitLine(line));
    m_pTable = table.get();
    m_lstElements.push_back(std::move(table));
}

void DocumentationParser::addRow(const QString &line)
{
    const QStringList cells = Table::splitLine(line);
    if (Table::isRuleLine(cells))
        return;
    const int row = m_pTable->addRow();
    for (int column = 0; column < cells.size(); ++column)
        m_pTable->setTableElement(row, column, createParagraph(cells.at(column)));
}

} // namespace NodeDocumentation
