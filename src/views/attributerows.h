#pragma once

class AttributesModelNode;
class ProjectModel;
class ProjectModelNodeModel;
class ZuVideNode;

/// What the attributes panel lists; each function appends its rows below the root.
namespace AttributeRows {

void addNode(AttributesModelNode &root, const ZuVideNode *node);
void addProject(AttributesModelNode &root, const ProjectModel *project);
void addModel(AttributesModelNode &root, const ProjectModelNodeModel *model);
void addTemplateSet(AttributesModelNode &root, const ProjectModel *project);

} // namespace AttributeRows
