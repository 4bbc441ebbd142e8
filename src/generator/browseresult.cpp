#include "browseresult.h"

BrowseResult::BrowseResult(const QString &text)
    : m_strText(text)
{}

bool BrowseResult::isText() const
{
    return true;
}

std::optional<BrowseResult> BrowseResult::read(const QString &) const
{
    return std::nullopt;
}
