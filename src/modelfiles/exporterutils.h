#pragma once

#include <QStringList>

/// What the writers of model files ask alike.
class ExporterUtils
{
public:
    /// The users whom the access rights of the nodes name, ascending by id, then those whom only
    /// the model's default access rights name.
    [[nodiscard]] static QStringList userNamesInModel(quint16 namespaceIndex);
    [[nodiscard]] static QStringList groupNamesInModel(quint16 namespaceIndex);

    // The same for who knows the ids that the nodes name, ascending.
    [[nodiscard]] static QStringList userNamesInModel(quint16 namespaceIndex,
                                                      const QList<quint16> &ids);
    [[nodiscard]] static QStringList groupNamesInModel(quint16 namespaceIndex,
                                                       const QList<quint16> &ids);
};
