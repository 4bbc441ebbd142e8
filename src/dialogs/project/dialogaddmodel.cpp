/*
 * Creates a model from the form and puts it into the project. While the user types the model name,
 * proposeUri() keeps the URI in step with it, until the URI is edited by hand. apply() makes all
 * its checks first and changes namespaces and project only after they have passed.
 */
#include "dialogaddmodel.h"

#include "project/modelnames.h"
#include "project/projectmodel.h"
#include "project/projectupdate.h"
#include "services/models/modifiednamespaces.h"
#include "widgets/filelocationfields.h"
#include "widgets/variableeditors.h"

#include <QLineEdit>
#include <QPushButton>

using namespace Qt::StringLiterals;

DialogAddModel::DialogAddModel(ProjectModel *project, QWidget *parent)
    : AbstractDialogModel(project, parent)
{
    setWindowTitle(tr("Add New Model"));
    m_pFile->browseButton()->hide();
    m_pFile->setLocation(project->ownModelsFolder());
    proposeUri(u"NewModel"_s);
    connect(m_pModelName, &QLineEdit::textChanged, this, &DialogAddModel::proposeUri);
    // textEdited() reports typing only. The setText() in proposeUri() does not emit it, so a
    // proposal never counts as an edit by the user.
    connect(m_pUri, &QLineEdit::textEdited, this, [this] { m_bUriEdited = true; });
}

bool DialogAddModel::checkDialog() const
{
    return m_pVariables->isComplete() && !m_pFile->name().isEmpty() && m_pFile->hasLocation()
        && QFileInfo(filename()).dir().exists() && !namespaceUri().isEmpty();
}

bool DialogAddModel::apply()
{
    // The checks must see the path with its suffix, as that is the file the model gets.
    const QString path = ModelNames::withSuffix(filename());
    if (!checkUriIsNew() || !checkFileIsNew(path) || !mayReplace(path))
        return false;

    const quint16 index = namespaceIndex();
    ProjectUpdate::createInstance()->insertNamespace(index, namespaceUri());
    auto model = std::make_unique<ProjectModelNodeModel>(m_pFile->name(), path, namespaceUri());
    model->setGenerate(true);
    model->addVariables(m_pVariables->values());
    // The model is handed over here, and the pointer is null afterwards: set it up before this
    // line.
    m_pProject->insertModel(m_pProject->rowForNamespace(index), std::move(model));
    ModifiedNamespaces::createInstance()->namespaceMofified(index);
    return true;
}

void DialogAddModel::proposeUri(const QString &modelName)
{
    if (!m_bUriEdited)
        m_pUri->setText(ModelNames::proposedUri(modelName));
}

#include "moc_dialogaddmodel.cpp"
