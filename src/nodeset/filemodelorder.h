#pragma once

#include "nodeset/xmlelement.h"

#include <QHash>
#include <QList>

#include <set>

/// Which models of one NodeSet file build on which others of it: by types, data types, parents,
/// names and reference types of their nodes, and by values. Other references do not count.
///
/// Models are told apart by their namespace index in the file.
class FileModelOrder
{
public:
    explicit FileModelOrder(const XmlElement &root);

    /// Each model after those that it builds on. Models that need each other keep their order.
    [[nodiscard]] QList<int> sorted(const QList<int> &models) const;

private:
    using Models = std::set<int>;

    void addNode(const XmlElement &node);
    /// All NodeIds in definitions and values.
    void addContent(const XmlElement &element, Models &needed) const;
    void addReference(const XmlElement &reference, Models &needed) const;
    /// What an alias stands for; any other text stands for itself.
    [[nodiscard]] QString nodeId(const QString &text) const;
    /// Directly or through others.
    [[nodiscard]] bool buildsOn(int model, int other) const;

    QHash<QString, QString> m_mapAliases;
    QHash<int, Models> m_mapNeeded;
};
