#pragma once

#include "services/checks/unreferencednodes.h"

#include <QObject>

class NodeDocuments;
class ProjectLifeCycle;

/// Repairs the user's models after those below them have changed. Locked models stay as they are.
class ModelRepair : public QObject
{
    Q_OBJECT

public:
    ModelRepair(const ProjectLifeCycle *lifeCycle, NodeDocuments *documents, QObject *parent);

    /// Lists the nodes that cannot be reached from the root.
    void sltFindUnreferencedNodes();
    /// Deletes them, unless others need them.
    void sltRemoveUnreferencedNodes();
    /// Methods have no type.
    void sltRemoveHasTypeDefinitionMethod();
    /// Brings all instances up to date with their types.
    void sltUpdateInstances();

signals:
    /// Any nodes may have come, gone or changed.
    void repaired();
    /// Tells that a command found nothing to do, for a StatusTime.
    void statusChanged(const QString &text, int time);

private:
    /// For models that do not remember what was inherited: what differs from the declarations may
    /// be outdated, or the user's own. Once he has told, they remember it.
    static void beginRecords();
    // Both return false when he leaves that open.

    /// Gives parts of instances the attributes of their declarations, if the user wants that.
    static bool resetParts(const QList<quint16> &models);
    /// Takes away the references that the declarations lack, if the user wants that.
    static bool resetReferences(const QList<quint16> &models);
    [[nodiscard]] static QList<ZuVideNode *> editableNodes();
    /// Says so when there are none.
    [[nodiscard]] UnreferencedNodes searchUnreferencedNodes();

    const ProjectLifeCycle *m_pLifeCycle;
    NodeDocuments *m_pDocuments;
};
