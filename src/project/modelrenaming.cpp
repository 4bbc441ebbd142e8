#include "modelrenaming.h"

#include "core/usermessage.h"
#include "modelfiles/abstractimporter.h"
#include "nodes/complexdatautils.h"
#include "project/modellocking.h"
#include "project/modeloutput.h"
#include "project/projectmodel.h"
#include "services/models/modelpublisher.h"
#include "services/models/modifiednamespaces.h"

#include <algorithm>

namespace {

/// The loaded nodes cannot tell: a file also names a model for plain references and for names.
bool fileNames(const ProjectModelNodeModel *model, const QString &uri)
{
    QStringList ownUris;
    QStringList otherUris;
    if (const auto reader = AbstractImporter::createReader(model->fileName()))
        reader->readNamespaceUris(model->fileName(), ownUris, otherUris);
    return otherUris.contains(uri);
}

bool isLocked(const ProjectModelNodeModel *model)
{
    return !ProjectModel::current()->isWritableModel(model->namespaceUri())
        || !ModelLocking::createInstace()->canEditModel(quint16(model->namespaceIndex()));
}

/// Their copies for the case of a crash may name the old URI.
void markUnsavedModelsAgain()
{
    ModifiedNamespaces *modified = ModifiedNamespaces::createInstance();
    for (int index = 0; index < UaNodeId::namespaceNumber(); ++index) {
        if (modified->isNamespaceModified(quint16(index)))
            modified->namespaceMofified(quint16(index));
    }
}

} // namespace

ModelRenaming::ModelRenaming(ProjectModelNodeModel *model, const QString &uri)
    : m_pModel(model)
    , m_strOldUri(model->namespaceUri())
    , m_strNewUri(uri)
{
    if (m_strNewUri == m_strOldUri)
        return;
    const int own = model->namespaceIndex();
    const int withMetadata = ModelPublisher::modelWithMetadata(quint16(own));
    for (ProjectModelNodeModel *other : ProjectModel::current()->models()) {
        const int index = other->namespaceIndex();
        if (index != own
            && (index == withMetadata || (index > own && fileNames(other, m_strOldUri))))
            m_lstUsers.append(other);
    }
}

bool ModelRenaming::check() const
{
    const ProjectModelNodeModel *locked = nullptr;
    if (m_strNewUri != m_strOldUri && isLocked(m_pModel))
        locked = m_pModel;
    else if (const auto user = std::ranges::find_if(m_lstUsers, isLocked); user != m_lstUsers.end())
        locked = *user;
    if (!locked)
        return true;
    UserMessage::showWarning(
        tr("Cannot change NamespaceUri"),
        tr("The locked model %1 would have to change.").arg(locked->namespaceUri()));
    return false;
}

bool ModelRenaming::apply(const QString &fileName) const
{
    const bool isNewUri = m_strNewUri != m_strOldUri;
    if (isNewUri)
        setUri(m_strNewUri);
    using enum ModelOutput::Result;
    const ModelOutput::Result result = ModelOutput::saveModelAs(m_pModel, fileName);
    if (result == Refused || result == Failed) {
        if (isNewUri)
            setUri(m_strOldUri);
        if (isNewUri && result == Failed)
            ModelOutput::saveDictionaries(m_pModel); // they are made before the model file
        return false;
    }
    for (ProjectModelNodeModel *user : m_lstUsers) {
        ModifiedNamespaces::createInstance()->namespaceMofified(quint16(user->namespaceIndex()));
        (void)ModelOutput::saveModel(user); // or it stays marked
    }
    markUnsavedModelsAgain();
    return true;
}

void ModelRenaming::setUri(const QString &uri) const
{
    const auto index = quint16(m_pModel->namespaceIndex());
    ModelPublisher::changeNamespaceUri(index, uri);
    ComplexDataUtils::updateNamespaceUri(index, uri);
    m_pModel->setNamespaceUri(uri);
}
