#pragma once

#include "nodes/zuvidenode.h"

#include <QCoreApplication>

/// How a variable is typed, or will be by an edit, and what leaves it no other choice: its
/// VariableType, and the declaration that it follows or overrides. A VariableType has only its
/// supertype, as its declaration.
struct VariableShape
{
    Q_DECLARE_TR_FUNCTIONS(VariableShape)

public:
    [[nodiscard]] static VariableShape of(const ZuVideNode *node);
    /// The node from which the variable was made, or what its type inherits under its name.
    [[nodiscard]] static const ZuVideNode *declarationOf(const ZuVideNode *node);

    /// The DataType that may only be narrowed. What the variable breaks already does not count.
    [[nodiscard]] UaNodeId dataTypeBound() const;
    /// The ValueRank that may only be narrowed.
    [[nodiscard]] int valueRankBound() const;
    /// With the DataType and ValueRank that the VariableType wants, where the declaration lets it.
    [[nodiscard]] VariableShape fittedToType() const;

    /// Why the variable cannot be typed so, as a sentence; empty when it can. It may stay as odd as
    /// the former one, which is null for a new variable without a declaration.
    [[nodiscard]] QString obstacle(const QString &name, const ZuVideNode *former) const;

    UaNodeId typeDefinition;
    UaNodeId dataType;
    int valueRank = -1;
    const ZuVideNode *declaration = nullptr;

private:
    [[nodiscard]] const ZuVideNode *variableType() const;
    /// Declaration and VariableType, as far as there are such.
    [[nodiscard]] QList<const ZuVideNode *> bounds() const;

    // What the bounds forbid; empty when it is nothing.
    [[nodiscard]] QString typeFault(const QString &name) const;
    [[nodiscard]] QString dataTypeFault(const QString &name) const;
    [[nodiscard]] QString valueRankFault(const QString &name) const;
};
