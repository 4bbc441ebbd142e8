#pragma once

#include "addressspace.h"

class Touched;

/// Asks after a step whether what was entered is still there: what the user did not touch stays,
/// unless it followed its declaration, lost its place in its type, or the program told of the loss.
class LostWork
{
public:
    /// The lines are those of the Output and the questions since then.
    LostWork(const AddressSpace &before, const AddressSpace &now, const Touched &touched,
             const QStringList &lines);

    [[nodiscard]] QStringList faults() const;

private:
    using Key = AddressSpace::Key;
    using Node = AddressSpace::Node;

    [[nodiscard]] QString faultOf(Key key, const Node &old) const;
    [[nodiscard]] bool mayBeGone(Key key, const Node &old) const;
    /// Whether the user saw the value go, or was asked about it.
    [[nodiscard]] bool isValueGivenUp(Key key, const Node &old) const;
    [[nodiscard]] bool hasPlace(Key key, const Node &old, Key parent) const;
    [[nodiscard]] bool lostPlaceholder(const Node &old, Key parent) const;
    /// What declarations have for the parts of the node, also of one that was made for a
    /// placeholder, or stands in one that was.
    [[nodiscard]] QList<Key> partsOfPlaceholders(Key holder) const;
    [[nodiscard]] bool mayHaveValue(Key key, const Node &old, const UaValue &value) const;
    [[nodiscard]] bool followsDeclaration(Key key, const Node &old, const UaValue &value) const;
    [[nodiscard]] bool mayHaveDescription(Key key, const Node &old,
                                          const UaLocalizedText &text) const;
    [[nodiscard]] bool mayHaveId(Key key, const Node &old, const UaNodeId &id) const;
    /// Whether a line has the text and the NodeId, if there is one.
    [[nodiscard]] bool isAnnounced(const char *text, const UaNodeId &id = {}) const;

    const AddressSpace &m_before;
    const AddressSpace &m_now;
    const Touched &m_touched;
    const QStringList &m_lstLines;
};
