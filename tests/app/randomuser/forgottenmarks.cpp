#include "forgottenmarks.h"

#include "journal.h"
#include "modelfiles/binaryexporter.h"
#include "nodes/zuvidenode.h"
#include "project/projectmodel.h"
#include "services/declaredplaces.h"
#include "services/editablemodel.h"
#include "services/modifiednamespaces.h"

using namespace Qt::StringLiterals;

/// One may be marked and saved within a step.
static bool isSaved(const QString &uri, const QByteArray &content)
{
    const auto isOfUri
        = [&uri](const ProjectModelNodeModel *model) { return model->namespaceUri() == uri; };
    const QList<ProjectModelNodeModel *> models = ProjectModel::current()->models();
    const auto model = std::ranges::find_if(models, isOfUri);
    return model != models.end() && savedContent((*model)->fileName()) == content;
}

static std::set<UaNodeId> unlinkedNodes()
{
    std::set<UaNodeId> nodes;
    for (const ZuVideNode *node : ZuVideNode::allNodes()) {
        if (node && isInEditableModel(node) && !node->hasInstanceDeclarationNode())
            nodes.insert(node->nodeId());
    }
    return nodes;
}

/// The first edit of a declaration links the copies that followed it by their places alone. That
/// changes nothing: a file without these links says the same.
static QByteArray contentWithoutNewLinks(quint16 model, const std::set<UaNodeId> &unlinked)
{
    QList<std::pair<ZuVideNode *, ZuVideNode *>> links;
    DeclaredPlaces places;
    for (const UaNodeId &id : unlinked) {
        ZuVideNode *node = id.namespaceIndex() == model ? ZuVideNode::findNode(id) : nullptr;
        ZuVideNode *declaration = node ? node->instanceDeclarationNode() : nullptr;
        if (declaration && declaration == places.of(node).nearest())
            links.emplace_back(node, declaration);
    }
    for (const auto &[node, declaration] : std::as_const(links))
        node->setInstanceDeclarationNode(nullptr);
    const QByteArray content = withoutDictionaries(BinaryExporter::fileContent(model));
    for (const auto &[node, declaration] : std::as_const(links))
        node->setInstanceDeclarationNode(declaration);
    return content;
}

void ForgottenMarks::check()
{
    const ModelContents former = std::exchange(m_unmarked, modelContents());
    const std::set<UaNodeId> unlinked = std::exchange(m_setUnlinked, unlinkedNodes());
    m_unmarked.removeIf([](ModelContents::iterator model) {
        const int index = UaNodeId::namespaceIndex(model.key());
        return ModifiedNamespaces::createInstance()->isNamespaceModified(quint16(index));
    });
    for (const auto &[uri, content] : std::as_const(m_unmarked).asKeyValueRange()) {
        if (!former.contains(uri) || former.value(uri) == content || isSaved(uri, content))
            continue;
        const auto index = quint16(UaNodeId::namespaceIndex(uri));
        if (contentWithoutNewLinks(index, unlinked) != former.value(uri))
            m_journal.fault(u"%1 changed, and is not marked:%2"_s.arg(
                uri, firstDifference(former.value(uri), content)));
    }
}
