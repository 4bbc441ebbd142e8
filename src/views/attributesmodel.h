#pragma once

#include "views/attributesmodelnode.h"

#include <QAbstractItemModel>

class ProjectModel;
class ProjectModelNodeModel;
class ZuVideNode;

/// The rows of the attributes panel, as they were when it was filled.
class AttributesModel : public QAbstractItemModel
{
    Q_OBJECT

public:
    enum class Mode { Project, Model, TemplateSet, Node };

    using QAbstractItemModel::QAbstractItemModel;

    // Each replaces all rows; a null pointer leaves none.
    void sltSetNodeData(const ZuVideNode *node);
    void sltSetProjectData(const ProjectModel *project);
    void sltSetModelData(const ProjectModelNodeModel *model);
    void setTemplateSetData(const ProjectModel *project);

    [[nodiscard]] Mode mode() const { return m_eMode; }
    /// The first row of the top level; invalid when there is none.
    [[nodiscard]] QModelIndex indexWithType(AttributesModelNode::AttributeType type) const;
    /// Null for an invalid index.
    [[nodiscard]] static const AttributesModelNode *node(const QModelIndex &index);

    [[nodiscard]] QModelIndex index(int row, int column,
                                    const QModelIndex &parent = {}) const override;
    using QObject::parent;
    [[nodiscard]] QModelIndex parent(const QModelIndex &index) const override;
    [[nodiscard]] int rowCount(const QModelIndex &parent = {}) const override;
    [[nodiscard]] int columnCount(const QModelIndex & = {}) const override { return 2; }
    [[nodiscard]] QVariant data(const QModelIndex &index, int role) const override;
    [[nodiscard]] QVariant headerData(int section, Qt::Orientation orientation,
                                      int role) const override;

private:
    template <typename Subject>
    void fill(Mode mode, const Subject *subject,
              void (*addRows)(AttributesModelNode &, const Subject *));
    [[nodiscard]] const AttributesModelNode *nodeOrRoot(const QModelIndex &index) const;

    Mode m_eMode = Mode::Node;
    AttributesModelNode m_root;
};
