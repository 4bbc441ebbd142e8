#pragma once

#include <QByteArray>
#include <QMap>

/// What the files of the models that the user may change would hold now, by their URIs.
using ModelContents = QMap<QString, QByteArray>;

[[nodiscard]] ModelContents modelContents();
/// What a model file holds, to be compared with these.
[[nodiscard]] QByteArray savedContent(const QString &fileName);

/// What can be read around the first byte that differs.
[[nodiscard]] QString firstDifference(const QByteArray &before, const QByteArray &now);
/// The same of the first model that differs; empty when none does.
[[nodiscard]] QString firstDifference(const ModelContents &before, const ModelContents &now);
