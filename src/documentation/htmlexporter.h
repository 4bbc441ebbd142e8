#pragma once

#include "core/uanodeid.h"
#include "documentation/htmlexportersettings.h"

#include <QList>

class Category;
class DoxPage;
class ZuVideNode;

/// Writes the Doxygen pages that document the types of one namespace. Serves one export.
class HtmlExporter
{
public:
    HtmlExporter() = default;
    /// The nodes get a page of their own each.
    explicit HtmlExporter(const QList<UaNodeId> &nodeIdsSinglePage);

    [[nodiscard]] QList<UaNodeId> nodeIdsSinglePage() const { return m_lstNodeIdsSinglePage; }
    void setNodeIdsSinglePage(const QList<UaNodeId> &nodeIds) { m_lstNodeIdsSinglePage = nodeIds; }

    void exportHtml(const HtmlExporterSettings &settings, quint16 namespaceIndex);

    /// The mappings of the settings and that of the exported namespace.
    [[nodiscard]] QMap<QString, QString> allPrefixMappings() const { return m_mapAllPrefixes; }
    [[nodiscard]] bool rootPageExists() const;

private:
    void writeRootPage() const;
    bool createDocForNodesWithoutCategory(const QString &folder) const;
    bool createDocForCategory(const QString &folder, Category *category) const;
    void createCategoryOverview(const QString &folder, const QString &name, const QString &title,
                                const QList<ZuVideNode *> &nodes) const;
    void createDocumentationPage(const QString &folder, const QString &name, const QString &title,
                                 const QList<ZuVideNode *> &nodes) const;
    void writeObjectTypeOrVariableType(DoxPage &page, ZuVideNode *node,
                                       const QString &sectionKind) const;
    void writeDocumentation(DoxPage &page, ZuVideNode *node) const;

    QList<UaNodeId> m_lstNodeIdsSinglePage;
    QList<ZuVideNode *> m_lstNodes;
    QList<ZuVideNode *> m_lstNodesWithoutCategory;
    QMap<QString, QString> m_mapAllPrefixes;
    HtmlExporterSettings m_settings;
    quint16 m_uNamespaceIndex = 0;
};
