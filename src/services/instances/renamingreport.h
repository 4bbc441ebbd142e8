#pragma once

#include "core/uanodeid.h"

#include <QMap>
#include <QString>

class ZuVideNode;

/// Tells what becomes of the nodes whose declarations have other names when it is made. Nobody can
/// know whether a declaration was renamed elsewhere, or its NodeId went to another one.
class RenamingReport
{
public:
    RenamingReport();
    ~RenamingReport();
    Q_DISABLE_COPY_MOVE(RenamingReport)

private:
    struct Names
    {
        QString own;
        QString declared;
    };

    QMap<UaNodeId, Names> m_mapBefore;
};
