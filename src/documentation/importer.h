#pragma once

#include "core/uanodeid.h"
#include "documentation/abstractimporter.h"
#include "documentation/argumentdescription.h"

#include <QHash>

#include <map>

class ZuVideNode;

namespace NodeDocumentation {

/// Imports one documentation file and attaches what it documents to nodes and method arguments.
class Importer final : public AbstractImporter
{
public:
    Importer();
    ~Importer() override;

    /// True when the whole file was read. Otherwise no node has changed.
    bool import(const QString &fileName, const QMap<QString, quint16> &prefixes) override;

private:
    std::vector<std::unique_ptr<Text>> splitText(QString text) override;
    void startNewClass(const QString &name) override;
    void startNewMember(const QString &name) override;
    void startNewParam(const QString &name) override;
    [[nodiscard]] bool isGroupNameValid(const QString &name) const override;
    [[nodiscard]] UaQualifiedName qualifiedNameFromName(const QString &name) const override;
    [[nodiscard]] std::unique_ptr<See> parseSee(const QString &name) override;
    void addMapping(const QString &prefix, const QString &namespaceUri) override;

    bool readFile(const QString &fileName);
    void attachDocumentation();
    void startNodeEntry(State state, ZuVideNode *node, const QString &prefix);
    [[nodiscard]] ZuVideNode *findNode(const QString &prefix, const QString &name);
    [[nodiscard]] ZuVideNode *findNode(const QString &prefix, const QString &typeName,
                                       const QString &memberName);
    [[nodiscard]] ZuVideNode *findNode(const QString &qualifiedName);

    std::map<UaNodeId, std::unique_ptr<NodeDocumentation>> m_mapNodes;
    std::map<ArgumentDescription, std::unique_ptr<NodeDocumentation>> m_mapArguments;
    ZuVideNode *m_pNode = nullptr; ///< of the current entry; null when it is skipped
    quint16 m_iEntryNamespace = 0;
    /// The first node of every namespace and name.
    QHash<std::pair<quint16, QString>, ZuVideNode *> m_mapNodesByName;
};

} // namespace NodeDocumentation
