/*
 * Collects characters until white space closes the word, so runs of blanks yield no empty entries.
 */
#include "words.h"

namespace NodeDocumentation {

QStringList splitWords(const QString &text)
{
    QStringList words;
    QString word;
    for (const QChar character : text) {
        if (!character.isSpace()) {
            word += character;
        } else if (!word.isEmpty()) {
            words.append(word);
            word.clear();
        }
    }
    // The last word may have no white space behind it.
    if (!word.isEmpty())
        words.append(word);
    return words;
}

} // namespace NodeDocumentation
