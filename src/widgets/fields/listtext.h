#pragma once

#include <QStringList>

#include <utility>

/// The text of a list of Strings, with commas between its elements, while the user edits it. What
/// is pasted from a spreadsheet has tabs and line ends there.
///
/// It knows which commas belong to an element, and which elements were empty from the start: those
/// that an edit does not touch stay as they are.
class ListText
{
public:
    /// Starts with the elements, also for a scalar.
    void set(const QStringList &elements);
    /// Follows an edit that led to this text.
    void change(const QString &text);

    [[nodiscard]] QString text() const { return m_strText; }
    /// Without the empty ones that the user's commas made.
    [[nodiscard]] QStringList elements() const;

private:
    struct Element
    {
        QString text;
        bool isTyped = false;
    };

    /// The element that holds the position, and the position in it.
    [[nodiscard]] std::pair<qsizetype, qsizetype> elementAt(qsizetype position) const;

    QString m_strText;
    QList<Element> m_lstElements; ///< with one character between them in the text
};
