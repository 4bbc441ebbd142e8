#pragma once

#include "modelfiles/modelcontent.h"

#include <QFile>
#include <QObject>
#include <QTimer>

/// Writes what the file of a large model would hold, a little whenever there is nothing else to do,
/// so that the user can go on.
class CopyWriter : public QObject
{
    Q_OBJECT

public:
    CopyWriter();
    ~CopyWriter() override;

    [[nodiscard]] bool isActive() const { return m_timer.isActive(); }
    /// Writes over what the file holds: to delete a large one would block while the disk is still
    /// busy with it.
    void start(quint16 namespaceIndex, const QString &fileName);
    /// The file may hold a part of the copy then.
    void stop();

signals:
    void written(const QString &fileName);
    /// There is no file.
    void failed();
    /// A node has changed: the file would have held something of both states.
    void interrupted();

private:
    void sltGoOn();
    bool writeUntil(const QDeadlineTimer &deadline);
    void finish();
    void fail();

    std::optional<ModelContent> m_content; ///< until all is encoded
    QByteArrayList m_lstParts; ///< that the file lacks
    quint32 m_iRevision = 0; ///< of the models when it was begun
    QFile m_file;
    QTimer m_timer;
};
