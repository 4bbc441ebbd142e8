#pragma once

#include "core/uanodeid.h"
#include "modelcontents.h"

#include <set>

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
    Journal &m_journal;
    ModelContents m_unmarked;
    std::set<UaNodeId> m_setUnlinked; ///< nodes that follow their places, if anything
};
