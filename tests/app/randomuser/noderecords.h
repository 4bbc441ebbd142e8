#pragma once

#include <QList>
#include <QMap>

/// What the files of the models that the user may change would say of each node: its attributes,
/// and behind them its references and links in an order that does not depend on theirs.
using NodeRecords = QMap<QString, QList<QByteArray>>;

[[nodiscard]] NodeRecords nodeRecords();

/// What the first node that differs had and has now; empty when none does.
[[nodiscard]] QString firstDifference(const NodeRecords &before, const NodeRecords &now);
