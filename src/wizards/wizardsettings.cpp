/*
 * Carries the wizard's choices between the settings store and a plain struct. read() checks the
 * folders and unpacks the nested map of model variables; write() packs it again under the same
 * keys. What read() leaves empty, write() does not store, so an old entry survives until a new
 * value replaces it.
 */
#include "wizardsettings.h"

#include "core/quorvanesettings.h"

#include <QDir>

using namespace Qt::StringLiterals;

namespace {

constexpr auto projectPathKey = "Project/ProjectPath"_L1;
constexpr auto outputPathKey = "Project/OutputPath"_L1;
constexpr auto lastModelPathKey = "Project/LastModelPath"_L1;
constexpr auto lastTemplateSetKey = "Project/LastTemplateSet"_L1;
constexpr auto userModelsKey = "LastUserDefinedModels"_L1;
constexpr auto modelVariablesKey = "ModelVariables"_L1;

QString existingFolder(const QVariant &value)
{
    // An entry that was never stored gives an empty path, which is no folder either.
    const QString path = value.toString();
    return QFileInfo(path).isDir() ? path : QString();
}

} // namespace

WizardSettings WizardSettings::read()
{
    const SettingsStore store;
    WizardSettings settings;
    settings.projectPath = existingFolder(store.value(projectPathKey));
    // The project path alone gets a substitute; the other two folders stay empty when they are
    // gone.
    if (settings.projectPath.isEmpty())
        settings.projectPath = QDir::homePath();
    settings.outputPath = existingFolder(store.value(outputPathKey));
    settings.lastModelPath = existingFolder(store.value(lastModelPathKey));
    settings.lastTemplateSet = store.value(lastTemplateSetKey).toString();
    settings.userModels = store.value(userModelsKey).toStringList();

    const QVariantMap models = store.value(modelVariablesKey).toMap();
    for (const auto &[file, entry] : models.asKeyValueRange()) {
        // Creates the entry for the file even if it has no variables. The outer map goes by file,
        // the inner one by variable name.
        QMap<QString, QString> &variables = settings.modelVariables[file];
        const QVariantMap values = entry.toMap();
        for (const auto &[name, value] : values.asKeyValueRange())
            variables.insert(name, value.toString());
    }
    return settings;
}

void WizardSettings::write() const
{
    SettingsStore store;
    for (const auto &[key, value] :
         { std::pair(projectPathKey, projectPath), std::pair(outputPathKey, outputPath),
           std::pair(lastModelPathKey, lastModelPath),
           std::pair(lastTemplateSetKey, lastTemplateSet) }) {
        // A folder that was missing during read(), such as one on an unplugged drive, is thus not
        // erased from the store.
        if (!value.isEmpty())
            store.setValue(key, value);
    }
    // Written even when empty, unlike the values above; otherwise a list that was emptied would
    // come back.
    store.setValue(userModelsKey, userModels);

    QVariantMap models;
    for (const auto &[file, variables] : modelVariables.asKeyValueRange()) {
        QVariantMap values;
        for (const auto &[name, value] : variables.asKeyValueRange())
            values.insert(name, value);
        models.insert(file, values);
    }
    store.setValue(modelVariablesKey, models);
}

int WizardSettings::maxAdditionalModels()
{
    using namespace QuorvaneSettings;
    SettingsStore store;
    store.beginGroup(Wizard_Group);
    // The default applies when the key is missing. Text that is no number gives 0, which means no
    // limit.
    return store.value(Wizard_MaxAdditionalModels, Wizard_MaxAdditionalModels_Default).toInt();
}
