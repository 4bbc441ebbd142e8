/*
 * Keeps the elements of a list in step with their joined text while that text is edited. change()
 * finds the stretch between the common head and tail of the old and new text, maps its ends to
 * elements with elementAt(), and replaces only those.
 */
#include "listtext.h"

#include <QRegularExpression>

#include <algorithm>
#include <utility>

using namespace Qt::StringLiterals;

void ListText::set(const QStringList &elements)
{
    m_lstElements.clear();
    for (const QString &element : elements)
        m_lstElements.append({ element });
    m_strText = elements.join(u',');
}

QStringList ListText::elements() const
{
    QStringList texts;
    for (const Element &element : m_lstElements) {
        if (!element.isTyped || !element.text.isEmpty())
            texts.append(element.text);
    }
    return texts;
}

// Needs a list that is not empty and a position within the text. For "ab" and "c", position 2 is
// the end of element 0, and position 3, past the comma, is { 1, 0 }.
std::pair<qsizetype, qsizetype> ListText::elementAt(qsizetype position) const
{
    qsizetype index = 0;
    while (position > m_lstElements.at(index).text.size())
        position -= m_lstElements.at(index++).text.size() + 1;
    return { index, position };
}

void ListText::change(const QString &text)
{
    static const QRegularExpression separator(u"[,\\t\\r\\n]"_s);
    const QString before = std::exchange(m_strText, text);
    if (text == before)
        return;
    // Gives elementAt() an element to find; as a typed one it does not count while it is empty.
    if (m_lstElements.isEmpty())
        m_lstElements.append({ {}, true });

    const qsizetype shorter = std::min(text.size(), before.size());
    qsizetype start = 0;
    while (start < shorter && text.at(start) == before.at(start))
        ++start;
    qsizetype rest = 0;
    // The limit keeps the tail from overlapping the head: from "aa" to "aaa" the head takes both
    // letters and the tail none.
    while (rest < shorter - start
           && text.at(text.size() - 1 - rest) == before.at(before.size() - 1 - rest))
        ++rest;

    // When "a,b" becomes "ab", the head ends in element 0 and the tail starts in element 1. The
    // split of the empty middle still gives one part, which becomes "ab" and replaces both.
    const auto [first, headSize] = elementAt(start);
    const auto [last, tailStart] = elementAt(before.size() - rest);
    QStringList edited = text.mid(start, text.size() - rest - start).split(separator);
    edited.first().prepend(m_lstElements.at(first).text.left(headSize));
    edited.last().append(m_lstElements.at(last).text.mid(tailStart));

    QList<Element> elements = m_lstElements.first(first);
    for (const QString &element : std::as_const(edited))
        elements.append({ element, true });
    m_lstElements = elements + m_lstElements.mid(last + 1);
}
