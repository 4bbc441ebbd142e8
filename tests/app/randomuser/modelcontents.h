#pragma once

#include <QByteArray>
#include <QList>
#include <QMap>

/// Those that the user may change, which are neither locked nor part of the program.
[[nodiscard]] QList<quint16> changeableModels();

/// What the files of these models would hold now, by their URIs.
using ModelContents = QMap<QString, QByteArray>;

[[nodiscard]] ModelContents modelContents();
/// What a model file holds, to be compared with these.
[[nodiscard]] QByteArray savedContent(const QString &fileName);

/// What can be read around the first byte that differs.
[[nodiscard]] QString firstDifference(const QByteArray &before, const QByteArray &now);
/// Without the texts of the type dictionaries, with their lengths: an export renews them, which is
/// no change.
[[nodiscard]] QByteArray withoutDictionaries(QByteArray content);
