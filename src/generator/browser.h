#pragma once

#include "generator/browseresult.h"
#include "generator/cppnames.h"
#include "generator/typeorder.h"

#include <QHash>
#include <QSet>
#include <QStringList>

class DataModelInterface;

/// Finds what a template names: its variables, and lists and properties of the model.
class Browser
{
public:
    struct Variable
    {
        BrowseResult value;
        std::optional<QString> comma = {}; ///< what separates a loop's entry from the next one
    };

    explicit Browser(DataModelInterface *model);

    void setVariable(const QString &name, const Variable &variable);
    [[nodiscard]] std::optional<Variable> variable(const QString &name) const;
    void removeVariable(const QString &name);
    /// Begins anew, but remembers what it has found out about the models.
    void reset();

    /// Nothing, and an errorText(), when the path leads nowhere.
    [[nodiscard]] std::optional<BrowseResult> value(const QStringList &path);
    [[nodiscard]] std::optional<QList<BrowseResult>> list(const QStringList &path);
    [[nodiscard]] QString errorText() const { return m_strError; }

private:
    std::optional<BrowseResult> part(const Variable &variable, const QStringList &path);
    [[nodiscard]] std::optional<BrowseResult> textProperty(const QString &text, const QString &key);
    [[nodiscard]] bool isHidden(const QString &cppNamespace);
    [[nodiscard]] std::optional<QStringList> modelTexts(const QString &name);
    [[nodiscard]] std::optional<BrowseResult> property(const BrowseResult &value,
                                                       const QString &key);
    std::optional<QList<BrowseResult>> modelList(const QString &name);
    std::optional<QList<BrowseResult>> nodeList(const QStringList &path);
    bool isNodeList(const QString &name);

    DataModelInterface *m_pModel;
    CppNames m_cppNames;
    TypeOrder m_typeOrder;
    bool m_bWithoutComments; ///< a setting, read once: asking the store for every node is slow
    QHash<QString, Variable> m_mapVariables;
    QHash<QString, std::optional<QStringList>> m_mapModelTexts;
    QSet<QString> m_setNodeLists; ///< what can follow a node in "for"; filled when needed
    QString m_strError;
};
