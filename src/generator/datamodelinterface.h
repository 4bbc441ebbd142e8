#pragma once

#include <QList>
#include <QStringList>

class BrowseResult;
class UaNodeId;

/// All that templates see of a model.
class DataModelInterface
{
public:
    DataModelInterface() = default;
    virtual ~DataModelInterface() = default;
    Q_DISABLE_COPY_MOVE(DataModelInterface)

    /// Empty when there is no such variable.
    [[nodiscard]] virtual QString getVariable(const QString &name) = 0;
    [[nodiscard]] virtual QStringList getList(const QString &name) = 0;
    /// The nodes at the other ends of a node's references. `direction` is "Forward", "Inverse" or
    /// "Both", and comes back empty when it is none of them. A mask of 0 stands for all classes.
    [[nodiscard]] virtual QList<BrowseResult> browse(const UaNodeId &node, QString &direction,
                                                     const UaNodeId &referenceType,
                                                     bool withSubtypes, int nodeClasses)
        = 0;
    /// A list under its name. Identifier 0 of a namespace stands for the whole namespace.
    [[nodiscard]] virtual QList<BrowseResult> browse(const UaNodeId &node, const QString &keyword)
        = 0;
};
