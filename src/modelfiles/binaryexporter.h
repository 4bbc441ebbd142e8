#pragma once

#include <QByteArray>
#include <QString>

/// Writes models as binary model files.
class BinaryExporter
{
public:
    BinaryExporter() = default;
    virtual ~BinaryExporter() = default;
    Q_DISABLE_COPY_MOVE(BinaryExporter)

    /// Writes the loaded model with that URI; the name gets ".ua" when it lacks it. The old file
    /// stays as it is until the new one is complete. False for an unknown URI, for a model that
    /// came with the program, and on errors, which the user is told.
    virtual bool saveFile(const QString &fileName, const QString &namespaceUri);

    /// What the file of a loaded model holds.
    [[nodiscard]] static QByteArray fileContent(quint16 namespaceIndex);
    /// Whether the file holds the loaded model, apart from when and by what it was written, and
    /// from what it remembers of former nodes and inherited things.
    [[nodiscard]] static bool isSavedIn(const QString &fileName, quint16 namespaceIndex);
};
