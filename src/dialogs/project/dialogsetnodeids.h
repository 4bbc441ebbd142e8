#pragma once

#include "nodes/zuvidenode.h"

#include <QDialog>
#include <QMap>

class DialogWidgetNumber;
class ProjectModel;

/// Sets, for each node class, the number from which the project's new nodes get theirs.
class DialogSetNodeIds : public QDialog
{
    Q_OBJECT

public:
    explicit DialogSetNodeIds(ProjectModel *project, QWidget *parent = nullptr);

    void accept() override;

private:
    ProjectModel *m_pProject;
    QMap<ZuVideNode::NodeClass, DialogWidgetNumber *> m_mapNumbers;
};
