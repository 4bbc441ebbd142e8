#pragma once

#include <QString>

#include <optional>

/// What a name in a template stands for: a text or a part of the model.
class BrowseResult
{
public:
    BrowseResult() = default;
    explicit BrowseResult(const QString &text);

    [[nodiscard]] bool isText() const;
    [[nodiscard]] QString text() const { return m_strText; }
    /// A property of a part of the model; nothing when there is none of this name.
    [[nodiscard]] std::optional<BrowseResult> read(const QString &key) const;

private:
    QString m_strText;
};
