#pragma once

#include <QMap>
#include <QStringList>

/// What the file of its model would say of a node.
struct NodeRecord
{
    QByteArray attributes;
    QStringList references; ///< to and from it, and to its parent, each as a text
};

/// Of the models that the user may change, by names that begin with the NodeIds.
using NodeRecords = QMap<QString, NodeRecord>;

[[nodiscard]] NodeRecords nodeRecords();

/// The first node that has other attributes now, or lacks a reference; empty when there is none.
/// What is new does not count: an edit of a type adds what its instances lack.
[[nodiscard]] QString firstLoss(const NodeRecords &before, const NodeRecords &now);
