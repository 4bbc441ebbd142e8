#pragma once

#include "core/uanodeid.h"
#include "modelcontents.h"

#include <map>

class Journal;

/// Asks after each step whether a model changed without being marked: its file would then be
/// written otherwise than it was, and nobody would be told to save it.
class ForgottenMarks
{
public:
    explicit ForgottenMarks(Journal &journal)
        : m_journal(journal)
    {}

    /// The next check takes the models as they are.
    void forget() { m_unmarked.clear(); }
    void check();

private:
    /// The nodes with the declarations that they follow by a link.
    using Links = std::map<UaNodeId, UaNodeId>;

    [[nodiscard]] static Links links();

    Journal &m_journal;
    ModelContents m_unmarked;
    Links m_mapLinks;
};
