/*
 * Stores each text in a node of its own and keeps one empty node after them, where the next text
 * can be typed. arrayLength() leaves that last row out, and so does localizedTexts(). Once the
 * last row gets a text, setValue() adds the next empty one.
 */
#include "localizedtextarraymodel.h"

#include "core/uanodeid.h"

namespace {

struct LocalizedTextItem final : ArrayModelNode
{
    explicit LocalizedTextItem(const UaLocalizedText &text = {})
        : localizedText(text)
    {}

    UaLocalizedText localizedText;
};

} // namespace

LocalizedTextArrayModel::LocalizedTextArrayModel(QObject *parent)
    : ArrayModel(parent)
{
    addNode(std::make_unique<LocalizedTextItem>());
}

void LocalizedTextArrayModel::setLocalizedTexts(const QList<UaLocalizedText> &texts)
{
    // Row ranges include their end, so the empty row goes too: with 3 texts, rows 0 to 3 are
    // removed.
    beginRemoveRows(rootIndex(), 0, arrayLength());
    clear();
    endRemoveRows();

    beginInsertRows(rootIndex(), 0, int(texts.size()));
    for (const UaLocalizedText &text : texts)
        addNode(std::make_unique<LocalizedTextItem>(text));
    addNode(std::make_unique<LocalizedTextItem>());
    endInsertRows();
}

QList<UaLocalizedText> LocalizedTextArrayModel::localizedTexts() const
{
    QList<UaLocalizedText> texts;
    for (int row = 0; row < arrayLength(); ++row)
        texts.append(textAt(row));
    return texts;
}

void LocalizedTextArrayModel::addEmptyNode()
{
    const int row = rowCount(rootIndex());
    beginInsertRows(rootIndex(), row, row);
    addNode(std::make_unique<LocalizedTextItem>());
    endInsertRows();
}

QVariant LocalizedTextArrayModel::displayData(const QModelIndex &index) const
{
    return textAt(index.row()).text();
}

UaNodeId LocalizedTextArrayModel::dataType() const
{
    return BaseNodeId::LocalizedText;
}

UaValue LocalizedTextArrayModel::value(int row) const
{
    return UaValue(textAt(row));
}

void LocalizedTextArrayModel::setValue(int row, const UaValue &value)
{
    textAt(row) = value.localizedText();
    // With 2 texts, row 2 is the empty one; a text in it makes it an entry.
    if (row == arrayLength() && !textAt(row).isEmpty())
        addEmptyNode();
}

UaLocalizedText &LocalizedTextArrayModel::textAt(int row) const
{
    // The cast relies on each node having been added here as a LocalizedTextItem.
    return static_cast<LocalizedTextItem *>(entry(row))->localizedText;
}
