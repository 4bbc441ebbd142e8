#pragma once

#include <QMap>
#include <QStringList>

/// What the new-project wizard remembers from one run to the next.
struct WizardSettings
{
    /// Leaves out folders that are gone.
    [[nodiscard]] static WizardSettings read();
    void write() const;

    /// How many of the user's models are offered; all when it is not positive.
    [[nodiscard]] static int maxAdditionalModels();

    QString projectPath;
    QString outputPath;
    QString lastModelPath;
    QString lastTemplateSet;
    /// The files that the user added to the base models, newest first.
    QStringList userModels;
    /// For each model file, the values of its variables by name.
    QMap<QString, QMap<QString, QString>> modelVariables;
};
