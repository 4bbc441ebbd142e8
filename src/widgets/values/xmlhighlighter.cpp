/*
 * Paints a line of XML by running a fixed list of patterns over it in order. No state is carried
 * from one block to the next, so a pattern has to match within a single line. The colours for
 * light and dark backgrounds stand side by side in the list, which is built once, and the choice
 * between them is made anew for each block.
 */
#include "xmlhighlighter.h"

#include <QGuiApplication>
#include <QPalette>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

struct Highlight
{
    // With Unicode properties, \w also matches letters outside ASCII in names.
    Highlight(const QString &expression, const QColor &onLight, const QColor &onDark)
        : pattern(expression, QRegularExpression::UseUnicodePropertiesOption)
        , onLight(onLight)
        , onDark(onDark)
    {}

    /// Its group is coloured if it has one, else the whole match.
    QRegularExpression pattern;
    QColor onLight;
    QColor onDark;
};

/// A later one paints over those before it.
const QList<Highlight> &rules()
{
    static const QColor lightBlue(0x7f, 0xb4, 0xff);
    static const QList<Highlight> s_rules{
        { uR"(<\s*/?\s*([^\n]\w*)(?=[\s/>]))"_s, Qt::blue, lightBlue }, // element names
        { uR"(<\?|</|/>|\?>|<|>)"_s, Qt::blue, lightBlue },
        { uR"(\w+(?==))"_s, Qt::red, QColor(0xff, 0x8f, 0x85) }, // attribute names
        { uR"(<!--[^\n]*-->)"_s, Qt::gray, Qt::gray },
        { uR"("[^\n"]+"(?=[\s/>]))"_s, Qt::darkMagenta, QColor(0xe3, 0xa5, 0xf0) }, // their values
    };
    return s_rules;
}

} // namespace

XmlHighlighter::XmlHighlighter(QObject *parent)
    : QSyntaxHighlighter(parent)
{}

void XmlHighlighter::highlightBlock(const QString &text)
{
    // Read from the palette on each call, so that blocks highlighted after a change of theme get
    // the matching colours.
    const bool isDark = QGuiApplication::palette().color(QPalette::Base).lightness() < 128;
    for (const Highlight &rule : rules()) {
        for (const QRegularExpressionMatch &match : rule.pattern.globalMatch(text)) {
            // Is 1 for the element names, whose pattern has a group, and 0, the whole match, for
            // the others: of "<item>" the first rule paints "item".
            const int group = match.lastCapturedIndex();
            setFormat(int(match.capturedStart(group)), int(match.capturedLength(group)),
                      isDark ? rule.onDark : rule.onLight);
        }
    }
}
