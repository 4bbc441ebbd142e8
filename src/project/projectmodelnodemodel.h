#pragma once

#include "project/projectmodelnode.h"

#include <QColor>
#include <QMap>

/// One model of a project, with everything that the project keeps for it.
class ProjectModelNodeModel final : public ProjectModelNode
{
    Q_OBJECT

public:
    ProjectModelNodeModel(const QString &displayName, const QString &fileName,
                          const QString &namespaceUri);

    /// Marked with "*" while the model has unsaved changes.
    [[nodiscard]] QString displayName() const override;
    [[nodiscard]] QIcon icon() const override;

    [[nodiscard]] QString fileName() const { return m_strFileName; }
    void setFileName(const QString &fileName) { m_strFileName = fileName; }
    [[nodiscard]] QString namespaceUri() const { return m_lstNamespaceUris.constFirst(); }
    void setNamespaceUri(const QString &uri);
    /// Behind the present one stand those that the model had since the project was opened.
    [[nodiscard]] const QStringList &namespaceUris() const { return m_lstNamespaceUris; }
    /// -1 when the model could not be loaded.
    [[nodiscard]] int namespaceIndex() const;

    /// Whether the model is marked for code generation.
    [[nodiscard]] bool generate() const { return m_bGenerate; }
    void setGenerate(bool generate);

    /// The template variables of the model, by name.
    [[nodiscard]] const QMap<QString, QString> &variables() const { return m_mapVariables; }
    /// Replaces an earlier value.
    void addVariable(const QString &name, const QString &value);
    void addVariables(const QMap<QString, QString> &variables);
    void clearVariables();

    [[nodiscard]] QColor color() const { return m_color; }
    void setColor(const QColor &color) { m_color = color; }

    /// Whether the model came with the template set; it is never saved.
    [[nodiscard]] bool isStandard() const { return m_bStandard; }
    void setStandard(bool standard);

    /// Whether the user locked the model. One that could not be loaded remembers it.
    [[nodiscard]] bool isLocked() const;
    void setLocked(bool locked) { m_bLocked = locked; }

    /// Whether something that the model refers to could not be loaded. Saving it would lose that.
    [[nodiscard]] bool isIncomplete() const { return !m_lstLackingUris.isEmpty(); }
    /// The namespaces of what could not be loaded.
    [[nodiscard]] const QStringList &lackingUris() const { return m_lstLackingUris; }
    void setLackingUris(const QStringList &uris) { m_lstLackingUris = uris; }
    /// Whether references were left out at loading, also to models that the project does not list.
    [[nodiscard]] bool hasLostReferences() const { return m_bLostReferences; }
    void setLostReferences(bool lost) { m_bLostReferences = lost; }
    /// Why neither code nor an export can be made then, as a sentence; empty when they can.
    [[nodiscard]] QString lostReferencesObstacle() const;

signals:
    void variablesChanged();

private:
    QString m_strFileName;
    QStringList m_lstNamespaceUris;
    QMap<QString, QString> m_mapVariables;
    QStringList m_lstLackingUris;
    bool m_bLostReferences = false;
    QColor m_color = Qt::blue;
    bool m_bGenerate = false;
    bool m_bStandard = false;
    bool m_bLocked = false; ///< only of a model that is not loaded
};
