#pragma once

#include "core/uanodeid.h"
#include "modelfiles/binaryencoder.h"
#include "modelfiles/bytecollector.h"
#include "services/instances/inheritedrecord.h"

#include <QDataStream>
#include <QDeadlineTimer>

#include <memory>
#include <optional>
#include <set>

class ZuVideNode;

/// What the file of a loaded model holds. Large models take a second to encode, so this can be done
/// little by little. Who lets nodes change in between has to begin anew.
///
/// It comes in parts: one long byte array would have to be moved again and again while it grows.
class ModelContent
{
public:
    explicit ModelContent(quint16 namespaceIndex);
    Q_DISABLE_COPY_MOVE(ModelContent)

    /// Goes on for a while. True once all is encoded.
    bool encodeUntil(const QDeadlineTimer &deadline);

    /// Hands them over. The file holds the one behind the other. The last one tells when and by
    /// which versions of the program the model was made.
    [[nodiscard]] QByteArrayList takeParts() { return std::exchange(m_lstParts, {}); }

private:
    /// The byte strings behind the extension mask of a model, and the place that each user and
    /// group has in the file.
    struct Extensions
    {
        Extensions(quint16 namespaceIndex, const QList<quint16> &userIds,
                   const QList<quint16> &groupIds);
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
        /// False when the time is up before the node is done.
        bool (ModelContent::*visit)(const ZuVideNode *node);
        void (ModelContent::*end)();
    };

    bool visitNodes(const Pass &pass);
    bool isTimeUp();

    bool findNames(const ZuVideNode *node);
    void findNamespaces(const ZuVideNode *node);
    bool writeNode(const ZuVideNode *node);
    template <auto List>
    bool writeLinks(const ZuVideNode *node);
    void writeWaiting(qsizetype lastPosition);
    void write(const IEncodeable *entry);

    void beginNodes();
    template <typename Record>
    void beginLinks();
    void beginList();
    void endList();
    void finish();

    void endPart();

    const quint16 m_iNamespaceIndex;
    QDeadlineTimer m_deadline;
    int m_iSteps = 0; ///< since the beginning
    size_t m_iPass = 0;
    UaNodeId m_nextNode;
    qsizetype m_iNextLink = 0; ///< of that node

    std::set<quint16> m_setUsers; ///< whom the nodes name
    std::set<quint16> m_setGroups;
    std::optional<InheritedRecord> m_inherited; ///< if the nodes know that
    std::optional<Extensions> m_extensions;
    QList<quint16> m_lstFirstNamespaces;

    QByteArrayList m_lstParts;
    ByteCollector m_part; ///< that grows
    QDataStream m_stream{ &m_part };
    std::optional<BinaryEncoder> m_encoder; ///< of the body
    qsizetype m_iCountPart = 0; ///< which begins with the number of entries of the present list
    quint32 m_iCount = 0;
    QList<Waiting> m_lstWaiting; ///< for that list
};
