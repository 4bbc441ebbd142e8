#pragma once

#include <QMap>

/// Makes room for a namespace: the entries from its index on move up.
template <typename T>
void insertNamespaceKey(QMap<quint16, T> &map, quint16 index)
{
    QMap<quint16, T> moved;
    for (auto it = map.cbegin(); it != map.cend(); ++it)
        moved.insert(it.key() < index ? it.key() : quint16(it.key() + 1), it.value());
    map = moved;
}

/// Drops the entry of a namespace; the entries above it move down.
template <typename T>
void removeNamespaceKey(QMap<quint16, T> &map, quint16 index)
{
    map.remove(index);
    QMap<quint16, T> moved;
    for (auto it = map.cbegin(); it != map.cend(); ++it)
        moved.insert(it.key() < index ? it.key() : quint16(it.key() - 1), it.value());
    map = moved;
}
