#pragma once

#include <QString>

#include <optional>

/// What values, nodes and documentation ask of the open project, which implements this.
class OpenProject
{
public:
    virtual ~OpenProject() = default;

    /// Null while no project is open. Not owned.
    [[nodiscard]] static OpenProject *current() { return ms_pCurrent; }
    static void setCurrent(OpenProject *project) { ms_pCurrent = project; }

    /// Where the numbers of new nodes of a class start: as the project says, else by default.
    [[nodiscard]] static quint32 startingNodeId(int nodeClass);

    /// Nothing when the project leaves the default.
    [[nodiscard]] virtual std::optional<quint32> ownStartingNodeId(int nodeClass) const = 0;
    /// The path of the template-set project; empty when the project has none.
    [[nodiscard]] virtual QString templateSet() const = 0;
    /// A template variable of one model; empty when it is not set.
    [[nodiscard]] virtual QString modelVariable(const QString &name, int namespaceIndex) const = 0;
    /// The file that the project lists for a model; empty when it lists none.
    [[nodiscard]] virtual QString modelFile(const QString &uri) const = 0;
    /// Whether the file of the model may be written. Those that came with the program stay as they
    /// are, and so do those that miss what they build on: it would be lost.
    [[nodiscard]] virtual bool isWritableModel(const QString &uri) const = 0;

private:
    static inline OpenProject *ms_pCurrent = nullptr;
};
