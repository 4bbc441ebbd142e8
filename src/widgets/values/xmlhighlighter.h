#pragma once

#include <QSyntaxHighlighter>

/// Colours XML, each line by itself.
class XmlHighlighter final : public QSyntaxHighlighter
{
public:
    /// The owner attaches it to a document.
    explicit XmlHighlighter(QObject *parent);

protected:
    void highlightBlock(const QString &text) override;
};
