#pragma once

#include "modelfiles/abstractimporter.h"

#include <QPointer>

class BinaryDecoder;

/// Reads binary model files, those of older versions of the format too.
class BinaryImporter : public AbstractImporter
{
public:
    BinaryImporter() = default;

    bool readFile(const QString &fileName) override;
    using AbstractImporter::readNamespaceUris;
    /// Changes nothing when the file is no model file.
    void readNamespaceUris(const QString &fileName, QString &namespaceUri,
                           QStringList &otherUris) override;
    [[nodiscard]] QString namespaceUri() const override;
    [[nodiscard]] QStringList namespaceUris() const override { return { namespaceUri() }; }

private:
    /// What the file keeps for its model beside nodes.
    struct ModelData;

    bool readHead(BinaryDecoder &decoder, const QString &fileName);
    void registerNamespaces();
    bool readModel(BinaryDecoder &decoder, ModelData &data);
    bool readNodes(BinaryDecoder &decoder);
    bool readNode(BinaryDecoder &decoder);
    bool readReferences(BinaryDecoder &decoder) const;
    bool readInternalReferences(BinaryDecoder &decoder) const;
    void repairModel(quint16 namespaceIndex, bool isEditable);
    void removeModel();

    QStringList m_lstNamespaceUris;
    // What this file added, to be taken back when it turns out to be damaged.
    QStringList m_lstNewNamespaceUris;
    QList<QPointer<ZuVideNode>> m_lstNewNodes;
};
