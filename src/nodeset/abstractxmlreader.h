#pragma once

#include "modelfiles/abstractimporter.h"
#include "nodeset/xmldocument.h"

#include <QCoreApplication>

/// Reads models from XML files.
class AbstractXmlReader : public AbstractImporter
{
    Q_DECLARE_TR_FUNCTIONS(AbstractXmlReader)

public:
    /// The reader for the file's schema; null, with the reason told to the user, when there is none
    /// or the file is not valid.
    [[nodiscard]] static std::unique_ptr<AbstractXmlReader> createReader(const QString &fileName);

    /// The first of namespaceUris().
    [[nodiscard]] QString namespaceUri() const override { return m_lstNamespaceUris.value(0); }
    /// The models whose nodes the file holds.
    [[nodiscard]] QStringList namespaceUris() const override { return m_lstNamespaceUris; }

protected:
    /// Without a root, and with the reason in the log, when the file can't be read.
    [[nodiscard]] static XmlDocument readDocument(const QString &fileName,
                                                  XmlDocument::Check check);
    /// False, with the fault told to the user, when the document does not match the schema.
    [[nodiscard]] static bool validate(const QString &fileName, const XmlDocument &document);

    /// For each namespace of the file the index that it has in the namespace table, or will get.
    /// Empty, with a line in the log, when there are more than NodeIds can tell apart.
    [[nodiscard]] static QList<quint16> namespaceMapping(const QStringList &fileUris);
    /// Adds those that are new to the namespace table.
    static void registerNamespaces(const QStringList &fileUris);
    /// False, with a line in the log, when one is null, taken or there twice.
    [[nodiscard]] static bool checkNodeIds(const QList<UaNodeId> &nodeIds);

    /// The loaded indexes of namespaceUris().
    [[nodiscard]] QList<quint16> ownNamespaces() const;
    /// Brings the models into shape when all their nodes are there.
    void repairModels();

    QStringList m_lstNamespaceUris;

private:
    void repairModel(quint16 namespaceIndex);
};
