#include "forgottenmarks.h"

#include "core/uanodeid.h"
#include "journal.h"
#include "project/projectmodel.h"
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

void ForgottenMarks::check()
{
    const ModelContents former = std::exchange(m_unmarked, modelContents());
    m_unmarked.removeIf([](ModelContents::iterator model) {
        const int index = UaNodeId::namespaceIndex(model.key());
        return ModifiedNamespaces::createInstance()->isNamespaceModified(quint16(index));
    });
    for (const auto &[uri, content] : std::as_const(m_unmarked).asKeyValueRange()) {
        if (former.contains(uri) && former.value(uri) != content && !isSaved(uri, content))
            m_journal.fault(u"%1 changed, and is not marked:%2"_s.arg(
                uri, firstDifference(former.value(uri), content)));
    }
}
