#pragma once

#include "core/uaargument.h"
#include "tables/abstractmodelnode.h"

#include <optional>

class ZuVideNode;

/// The row "InputArguments" or "OutputArguments" below a Method, with a row for each argument and
/// an empty one for the next.
class ArgumentsNode final : public AbstractModelNode
{
public:
    /// Starts with the arguments in the method's property of that name; the method may be null.
    ArgumentsNode(const QString &groupName, const ZuVideNode *method);

    [[nodiscard]] QString name() const override { return m_strName; }
    /// The named ones.
    [[nodiscard]] QList<UaArgument> arguments() const;
    /// The method's argument of that name, when only a new row bears it by now; else none.
    [[nodiscard]] std::optional<UaArgument> returningArgument(const QString &name) const;
    /// Before the empty row.
    void addUaArgument(const UaArgument &argument);

    [[nodiscard]] int columns() const override { return 6; }
    [[nodiscard]] Qt::ItemFlags flags(const QModelIndex &index) const override;

private:
    QString m_strName;
    QList<UaArgument> m_lstLoadedArguments;
};
