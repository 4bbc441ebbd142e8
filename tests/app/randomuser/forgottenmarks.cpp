/*
 * Compares the content of the unmarked models with that at the previous check, and sends a fault
 * to the journal if one differs without a reason. A mark, a save in between and a newly made link
 * count as reasons.
 */
#include "forgottenmarks.h"

#include "journal.h"
#include "nodes/zuvidenode.h"
#include "project/projectmodel.h"
#include "services/instances/declaredplaces.h"
#include "services/models/editablemodel.h"
#include "services/models/modifiednamespaces.h"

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

/// Whether a copy is linked to what is declared at its place, and was not before. The first edit of
/// a declaration does that, and a file without these links says the same.
static bool isNewlyLinked(const UaNodeId &id, const UaNodeId &formerDeclaration)
{
    const ZuVideNode *node = ZuVideNode::findNode(id);
    const ZuVideNode *declaration = node ? node->instanceDeclarationNode() : nullptr;
    return declaration && declaration->nodeId() != formerDeclaration
        && declaration == DeclaredPlaces().placeOf(node).nearest();
}

ForgottenMarks::Links ForgottenMarks::links()
{
    Links links;
    for (const ZuVideNode *node : ZuVideNode::allNodes()) {
        if (!node || !isInEditableModel(node))
            continue;
        // A node without a declaration is entered with an empty id, so that a link made later is
        // seen as new.
        const ZuVideNode *declaration = node->instanceDeclarationNode();
        links[node->nodeId()] = declaration ? declaration->nodeId() : UaNodeId();
    }
    return links;
}

void ForgottenMarks::check()
{
    // Both snapshots are replaced on every call. A marked model is taken out of the new one, so
    // the first check after its mark is gone only records it.
    const ModelContents former = std::exchange(m_unmarked, modelContents());
    const Links formerLinks = std::exchange(m_mapLinks, links());
    m_unmarked.removeIf([](ModelContents::iterator model) {
        const int index = UaNodeId::namespaceIndex(model.key());
        return ModifiedNamespaces::createInstance()->isNamespaceModified(quint16(index));
    });
    for (const auto &[uri, content] : std::as_const(m_unmarked).asKeyValueRange()) {
        // A model that the former snapshot lacks is skipped, as after forget().
        if (!former.contains(uri) || former.value(uri) == content || isSaved(uri, content))
            continue;
        const int index = UaNodeId::namespaceIndex(uri);
        // One new link excuses its whole model for this check. Nodes made since the last check are
        // not asked, as formerLinks lacks them.
        const bool isLinked = std::ranges::any_of(formerLinks, [index](const auto &link) {
            return link.first.namespaceIndex() == index && isNewlyLinked(link.first, link.second);
        });
        if (!isLinked)
            m_journal.fault(u"%1 changed, and is not marked:%2"_s.arg(
                uri, firstDifference(former.value(uri), content)));
    }
}
