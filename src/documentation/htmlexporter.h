#pragma once

#include "core/uanodeid.h"
#include "documentation/htmlexportersettings.h"

#include <QList>

class Category;
class DoxPage;
class ZuVideNode;

/// Writes the Doxygen pages that document the types of one namespace.
class HtmlExporter
{
public:
    HtmlExporter() = default;
    /// The nodes get a page of their own each.
    explicit HtmlExporter(const QList<UaNodeId> &nodeIdsSinglePage);

    [[nodiscard]] QList<UaNodeId> nodeIdsSinglePage() const { return m_lstNodeIdsSinglePage; }
    void setNodeIdsSinglePage(const QList<UaNodeId> &nodeIds) { m_lstNodeIdsSinglePage = nodeIds; }

    /// Replaces earlier pages, except the root page. False when not all could be written.
    bool exportHtml(const HtmlExporterSettings &settings, quint16 namespaceIndex);

private:
    // Both note a failure.
    bool createDirectory(const QString &parent, const QString &name);
    void save(const DoxPage &page);

    [[nodiscard]] QList<ZuVideNode *> nodesOfCategory(const Category *category) const;
    [[nodiscard]] QString rootPage() const;
    [[nodiscard]] bool rootPageExists() const;
    void writeRootPage();
    // Nothing is written where there are no nodes.
    void createDocForNodesWithoutCategory(const QString &folder);
    void createDocForCategory(const QString &folder, const Category *category);
    /// The page of a category, with the pages of its types below it.
    void createCategoryOverview(const QString &folder, const QString &name, const QString &title,
                                const QList<ZuVideNode *> &nodes);
    void createDocumentationPage(const QString &folder, const QString &name, const QString &title,
                                 const QList<ZuVideNode *> &nodes);
    void writeSinglePage(const QString &folder, ZuVideNode *node);
    void writeObjectTypeOrVariableType(DoxPage &page, ZuVideNode *node,
                                       const QString &sectionKind) const;
    void writeArguments(DoxPage &page, const ZuVideNode *method) const;
    /// Nothing when the node has no documentation.
    void writeDocumentation(DoxPage &page, const ZuVideNode *node, const QString &end) const;

    QList<UaNodeId> m_lstNodeIdsSinglePage;
    QList<ZuVideNode *> m_lstNodes;
    QList<ZuVideNode *> m_lstNodesWithoutCategory;
    QMap<QString, QString> m_mapAllPrefixes; ///< with that of the exported namespace
    HtmlExporterSettings m_settings;
    quint16 m_iNamespaceIndex = 0;
    bool m_bComplete = true;
};
