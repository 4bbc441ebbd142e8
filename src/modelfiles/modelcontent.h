#pragma once

#include "core/uanodeid.h"
#include "modelfiles/binaryencoder.h"

#include <QDataStream>
#include <QDeadlineTimer>

#include <memory>
#include <optional>

class ZuVideNode;

/// What the file of a loaded model holds. Large models take a second to encode, so this can be done
/// little by little. Who lets nodes change in between has to begin anew.
class ModelContent
{
public:
    explicit ModelContent(quint16 namespaceIndex);
    Q_DISABLE_COPY_MOVE(ModelContent)

    /// Goes on for a while. True once all is encoded.
    bool encodeUntil(const QDeadlineTimer &deadline);

    // The file holds the one behind the other.
    [[nodiscard]] const QByteArray &head() const { return m_head; }
    [[nodiscard]] const QByteArray &body() const { return m_body; }

private:
    /// The byte strings behind the extension mask of a model, and the place that each user and
    /// group has in the file.
    struct Extensions
    {
        explicit Extensions(quint16 namespaceIndex);
        void add(int bit, const QByteArray &content);
        void addNames(int bit, const QStringList &names);

        quint32 mask = 0;
        QList<QByteArray> contents;
        QList<quint16> userMapping;
        QList<quint16> groupMapping;
    };

    /// A reference that waits for a node, and its place among those of the file.
    struct Waiting
    {
        qsizetype position = 0;
        std::shared_ptr<IEncodeable> record;
    };

    /// A walk over the nodes, and what follows it.
    struct Pass
    {
        void (ModelContent::*visit)(const ZuVideNode *node);
        void (ModelContent::*end)();
    };

    bool visitSome(const Pass &pass);

    void findNamespaces(const ZuVideNode *node);
    void writeNode(const ZuVideNode *node);
    template <auto List>
    void writeLinks(const ZuVideNode *node);
    void writeWaiting(qsizetype lastPosition);
    void write(const IEncodeable *entry);

    void beginNodes();
    template <typename Record>
    void beginLinks();
    void beginList();
    void endList();
    void finish();

    const quint16 m_iNamespaceIndex;
    const Extensions m_extensions;
    QList<quint16> m_lstFirstNamespaces;
    size_t m_iPass = 0;
    UaNodeId m_nextNode;

    QByteArray m_head;
    QByteArray m_body;
    QDataStream m_stream{ &m_body, QIODevice::WriteOnly };
    std::optional<BinaryEncoder> m_encoder; ///< of the body
    qint64 m_iCountPlace = 0; ///< where the number of entries of the present list stands
    quint32 m_iCount = 0;
    QList<Waiting> m_lstWaiting; ///< for that list
};
