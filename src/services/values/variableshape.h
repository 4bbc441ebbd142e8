#pragma once

#include "nodes/zuvidenode.h"

#include <QCoreApplication>

struct NodeAttributes;

/// What a variable can hold.
struct ValueShape
{
    [[nodiscard]] static ValueShape of(const ZuVideNode *variable);
    [[nodiscard]] static ValueShape of(const NodeAttributes &attributes);
    /// As a declaration with that rule bounds what follows it. Placeholders for any value mostly
    /// leave their ValueRank out, and are filled with arrays, too.
    [[nodiscard]] ValueShape asBound(const UaNodeId &modellingRule) const;
    /// Whether a variable or subtype may have this shape where its type or declaration has the
    /// bound. A data type that is not loaded forbids nothing.
    [[nodiscard]] bool fits(const ValueShape &bound) const;
    /// Whether the ArrayDimensions are those of that list.
    [[nodiscard]] bool isLengthOf(const UaValue &value) const;
    /// This shape, but for what the bound forbids.
    [[nodiscard]] ValueShape within(const ValueShape &bound) const;

    UaNodeId dataType;
    int valueRank = -1;
    QList<quint32> arrayDimensions; ///< one with the rank

    bool operator==(const ValueShape &other) const = default;
};

/// Whether the VariableType allows the present shape, but not the other one.
[[nodiscard]] bool forbidsChange(const UaNodeId &typeId, const ValueShape &present,
                                 const ValueShape &other);

/// That of a variable as it is, or will be by an edit, with what leaves it no other choice: its
/// VariableType, and the declaration that it follows or overrides. A VariableType has only its
/// supertype, as its declaration.
struct VariableShape : ValueShape
{
    Q_DECLARE_TR_FUNCTIONS(VariableShape)

public:
    [[nodiscard]] static VariableShape of(const ZuVideNode *node);
    /// The node from which the variable was made, else the declaration at whose place it stands:
    /// files need not link them. Where its holder's type declares it more narrowly, that one.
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

    /// Why a data type cannot get that supertype: a variable or VariableType has it or a subtype,
    /// and could not have it then. Walks all nodes.
    [[nodiscard]] static QString obstacleToSupertype(const ZuVideNode *dataType,
                                                     const ZuVideNode *supertype);

    UaNodeId typeDefinition;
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

/// For another rank: the dimensions as they were entered, if it has as many, else the present ones
/// as far as it has them.
[[nodiscard]] QList<quint32> dimensionsForRank(int valueRank, const QList<quint32> &present,
                                               const QList<quint32> &entered);

/// For a variable whose type the user is still choosing: what one type forbids comes back with the
/// next one that allows it.
class ShapeChoice
{
public:
    /// The shape that is shown, as its type allows it. Array dimensions are not looked at.
    [[nodiscard]] VariableShape fitted(VariableShape shown);

private:
    ValueShape m_wanted;
    ValueShape m_fitted; ///< what is still so was not chosen since
};

/// Gives the variable another shape. Its value is carried over where it keeps its meaning, else the
/// other one takes its place, which may be null; a line tells of a value that is lost.
void reshape(ZuVideNode *variable, const ValueShape &shape, const UaValue &otherwise);
/// Whether reshape() would take its value away.
[[nodiscard]] bool losesValue(const ZuVideNode *variable, const ValueShape &shape);

/// Lets a node that follows the declaration give up what contradicts it. All else stays.
void fitToDeclaration(ZuVideNode *node, const ZuVideNode *declaration);
/// The same of its rule alone: inside types, what follows a mandatory part is mandatory, too.
void keepMandatory(ZuVideNode *node, const ZuVideNode *declaration);

/// Whether a node that follows the declaration can also be what the other one says of its place,
/// and has less choice then. What the declaration follows itself has no say.
[[nodiscard]] bool narrows(const ZuVideNode *other, const ZuVideNode *declaration);
/// The same of their types and shapes alone.
[[nodiscard]] bool narrows(const VariableShape &other, const VariableShape &declaration);
