#pragma once

#include "nodes/uabrowsepath.h"
#include "tables/abstractmodelnode.h"

#include <set>

class ChildrenTable;
class DeclaredPlace;
class DeclaredPlaces;
class ModelNode;
class OptionalParts;

/// The new rows that stand for parts of an instance's type, as far as the user added them or
/// entered something, while another type is chosen. What that one lacks waits for the next.
class ChosenParts
{
public:
    void clear();
    /// Takes them out of the table, and notes the optional parts that were ticked deeper below.
    void take(const ChildrenTable *table, const OptionalParts &optionalParts);
    /// Puts them back where the place, which the instance has with its new type, has such parts.
    /// False when there were none.
    bool giveBack(ChildrenTable *table, OptionalParts &optionalParts, const DeclaredPlace &place,
                  DeclaredPlaces &places, quint16 namespaceIndex);

private:
    AbstractModelNode m_rows;
    std::set<UaBrowsePath> m_setTicked;
};
