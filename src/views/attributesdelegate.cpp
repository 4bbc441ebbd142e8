/*
 * Draws the values of certain rows over several lines, in place of the single line of the base
 * class. isWrapped() picks those rows, and wrap() cuts their text to the column's width.
 * sizeHint() and paint() share the cut lines through a cache keyed by row pointer, so
 * forgetLines() must be called when the rows are replaced, the column is resized or the font
 * changes.
 */
#include "attributesdelegate.h"

#include "views/attributesmodel.h"

#include <QPainter>
#include <QTreeView>

using namespace Qt::StringLiterals;

namespace {

constexpr int cellMargin = 3;
/// A tree view keeps the height of a row in 16 bits.
constexpr int highestRow = 32000;
/// More than any line shows. Qt lays out all that it is given.
constexpr qsizetype longestLine = 1000;

bool isWrapped(const QModelIndex &index)
{
    using enum AttributesModelNode::AttributeType;
    static const QList types{ Text,
                              Name,
                              Value,
                              AccessLevel,
                              UserAccessLevel,
                              ProjectName,
                              ProjectFilename,
                              ProjectOutputPath,
                              ModelFilename,
                              ModelNamespaceUri,
                              TemplateSetDescription,
                              TemplateSetVariable };
    const AttributesModelNode *row = AttributesModel::node(index);
    // An invalid index has column -1, which ends the test before the row, null in that case, is
    // read.
    return index.column() == 1 && types.contains(row->type()) && !row->value().isEmpty();
}

/// Breaks after blanks, and anywhere in a word that is too long. It adds up the widths of single
/// characters, as shaping the text would take seconds.
QStringList wrap(const QString &text, const QFontMetricsF &metrics, qreal width, qsizetype most)
{
    // Zero means not measured yet; only characters below 256 are cached.
    std::array<qreal, 256> latin1{};
    const auto advance = [&](QChar character) {
        if (character.unicode() >= latin1.size())
            return metrics.horizontalAdvance(character);
        qreal &known = latin1[character.unicode()];
        return known > 0 ? known : known = metrics.horizontalAdvance(character);
    };

    QStringList lines;
    const QChar *const end = text.constEnd();
    for (const QChar *start = text.constBegin(); start != end;) {
        // The mark comes on top of the limit, so a cut text has most + 1 lines.
        if (lines.size() == most)
            return lines << u"..."_s;
        const QChar *next = start;
        const QChar *afterBlank = nullptr;
        for (qreal used = 0; next != end && *next != u'\n'; ++next) {
            used += advance(*next);
            if (*next == u' ') {
                afterBlank = next + 1;
            } else if (used > width && next != start && !next->isLowSurrogate()) {
                // With room for five equal characters, "abc defg" overflows at e and is cut into
                // "abc " and "defg". Breaking only after the first character gives every line at
                // least one, so the loop advances at any width; the surrogate test keeps a pair
                // together.
                next = afterBlank ? afterBlank : next;
                break;
            }
        }
        lines.append(QString(start, next - start));
        // Only a line break is skipped; after a break by width the next line starts at this
        // character. A final line break adds no empty line.
        start = next != end && *next == u'\n' ? next + 1 : next;
    }
    return lines;
}

} // namespace

AttributesDelegate::AttributesDelegate(QTreeView *view)
    : QStyledItemDelegate(view)
    , m_pView(view)
{}

QStringList AttributesDelegate::lines(const QModelIndex &index) const
{
    const AttributesModelNode *row = AttributesModel::node(index);
    QStringList &lines = m_mapLines[row];
    if (lines.isEmpty()) {
        // At a font height of 16 this allows 2000 lines; with the mark they take 32016 pixels,
        // still within a signed 16-bit number.
        lines = wrap(row->value(), QFontMetricsF(m_pView->font()),
                     m_pView->columnWidth(1) - 2 * cellMargin,
                     highestRow / m_pView->fontMetrics().height());
    }
    return lines;
}

void AttributesDelegate::initStyleOption(QStyleOptionViewItem *option,
                                         const QModelIndex &index) const
{
    QStyledItemDelegate::initStyleOption(option, index);
    option->displayAlignment = Qt::AlignLeft | Qt::AlignTop; // beside the first line of the value
    // The base class gets no text for a wrapped row, since paint() draws the lines itself.
    option->text.truncate(isWrapped(index) ? 0 : longestLine);
}

QSize AttributesDelegate::sizeHint(const QStyleOptionViewItem &option,
                                   const QModelIndex &index) const
{
    if (!isWrapped(index))
        return QStyledItemDelegate::sizeHint(option, index);
    return { m_pView->columnWidth(1), int(lines(index).size()) * option.fontMetrics.height() };
}

void AttributesDelegate::paint(QPainter *painter, const QStyleOptionViewItem &option,
                               const QModelIndex &index) const
{
    QStyledItemDelegate::paint(painter, option, index);
    if (!isWrapped(index))
        return;
    const QRect visible = option.rect & m_pView->viewport()->rect();
    painter->save();
    painter->setPen(option.palette.color(QPalette::Text));
    if (option.state.testFlag(QStyle::State_Selected)) {
        painter->fillRect(visible, Qt::darkBlue);
        painter->setPen(Qt::white);
    }
    const QStringList all = lines(index);
    const int height = option.fontMetrics.height();
    const int last = std::min((visible.bottom() - option.rect.top()) / height, int(all.size()) - 1);
    for (int line = std::max(0, -option.rect.top() / height); line <= last; ++line) {
        painter->drawText(option.rect.left() + cellMargin,
                          option.rect.top() + line * height + option.fontMetrics.ascent(),
                          all.at(line));
    }
    painter->restore();
}
