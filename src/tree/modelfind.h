#pragma once

#include <QList>
#include <QPointer>
#include <QString>

class ZuVideNode;

/// Finds a node by its NodeId ("1:5001"), or all nodes of a browse name one after the other.
class ModelFind
{
public:
    /// The next hit when the text is that of the last search, the first one again after the last.
    /// Null when there is none.
    ZuVideNode *findNode(const QString &text);
    /// Forgets the last search.
    void clear();

private:
    /// After nodes have come, gone or got other names. The search goes on behind the last hit.
    void findAgain();
    ZuVideNode *nextHit();

    QString m_strText;
    quint32 m_iRevision = 0; ///< of the models when the hits were found
    QList<QPointer<ZuVideNode>> m_lstHits;
    qsizetype m_iCurrent = -1;
};
