/*
 * Builds up to two pages for one namespace, depending on the enabled features, and writes them
 * back when the dialog is accepted. The extensions go first because they alone can be refused:
 * invalid ones keep the dialog open before the access rights are touched. While the user edits
 * extensions, sltModified() keeps the OK button in step with their validity.
 */
#include "dialogmodelextensions.h"

#include "core/availablefeatures.h"
#include "project/projectmodel.h"
#include "services/models/modelextensions.h"
#include "services/models/modifiednamespaces.h"
#include "widgets/buttonrow.h"
#include "widgets/duzatoolbox.h"
#include "widgets/fields/dialogwidgetnodeaccessinfo.h"
#include "widgets/values/dialogwidgetsimpleextensions.h"

#include <QPushButton>
#include <QScreen>
#include <QScrollArea>
#include <QVBoxLayout>

// Both pages go through here, so they share the ban on stretching and differ only in what the
// caller passes.
static void addPage(DuzaToolBox *pages, const QString &title, int priority, int type,
                    QWidget *content)
{
    DuzaToolBoxPageSettings page;
    page.setTitle(title);
    page.setPriorirty(priority);
    page.setType(type);
    page.setForbidsStretch(true);
    page.setWidget(content);
    pages->addPage(page);
}

DialogModelExtensions::DialogModelExtensions(quint16 namespaceIndex, QWidget *parent)
    : QDialog(parent)
    , m_iNamespaceIndex(namespaceIndex)
{
    setWindowTitle(tr("Extensions of %1").arg(UaNodeId::namespaceUri(namespaceIndex)));
    auto *pages = new DuzaToolBox;
    if (AvailableFeatures::isNodeAccessInfoEnabled())
        addRightsPage(pages);
    if (AvailableFeatures::isSimpleExtensionViewEnabled())
        addExtensionsPage(pages);
    auto *area = new QScrollArea;
    area->setWidgetResizable(true);
    area->setFrameShape(QFrame::NoFrame);
    area->setWidget(pages);
    auto *layout = new QVBoxLayout(this);
    layout->addWidget(area);
    m_pOk = addButtonRow(this, layout, ButtonCaptions::Plain);
    constexpr int startWidth = 600;
    constexpr int heightForOnePage = 520;
    constexpr int heightForTwoPages = 760;
    const QSize size(startWidth, pages->count() > 1 ? heightForTwoPages : heightForOnePage);
    // On a screen with 768 available pixels in height, the 760 for two pages are cut to 691, nine
    // tenths of it. The scroll area makes up for the missing room.
    resize(size.boundedTo(screen()->availableSize() * 0.9));
}

void DialogModelExtensions::addRightsPage(DuzaToolBox *pages)
{
    m_pRights = new DialogWidgetNodeAccessInfo(DialogWidgetNodeAccessInfo::modeOfSettings());
    m_pRights->setNodeAccessInfo(ModelExtensions::defaultNodeAccessInfo(m_iNamespaceIndex));
    auto *content = new QWidget;
    auto *layout = new QVBoxLayout(content);
    // The alignment keeps the widget at its own size in the corner; without it the layout would
    // stretch it over the page.
    layout->addWidget(m_pRights, 0, Qt::AlignTop | Qt::AlignLeft);
    addPage(pages, tr("NodeAccessInfo"), 6, 1, content);
}

void DialogModelExtensions::addExtensionsPage(DuzaToolBox *pages)
{
    const ProjectModel *project = ProjectModel::current();
    // Without an open project the default namespace is an empty string.
    m_pExtensions = new DialogWidgetSimpleExtensions(project ? project->defaultExtensionNamespace()
                                                             : QString());
    m_pExtensions->setExtensions(ModelExtensions::extensions(m_iNamespaceIndex));
    // Connected after setExtensions(), so that filling the widget cannot call sltModified() while
    // m_pOk is still unset.
    connect(m_pExtensions, &DialogWidgetSimpleExtensions::modified, this,
            &DialogModelExtensions::sltModified);
    addPage(pages, tr("Custom Extensions"), 5, 2, m_pExtensions);
}

void DialogModelExtensions::accept()
{
    if (m_pExtensions && !applyExtensions())
        return;
    // Unlike the extensions, the rights are handed over on each OK, without a test for changes.
    if (m_pRights)
        ModelExtensions::changeDefaultNodeAccessInfo(m_iNamespaceIndex,
                                                     m_pRights->nodeAccessInfo());
    QDialog::accept();
}

bool DialogModelExtensions::applyExtensions() const
{
    // Leaves early so that a model whose extensions were not edited is neither rewritten nor
    // reported as modified.
    if (!m_pExtensions->isModified())
        return true;
    bool areValid = true;
    const QList<QDomNode> extensions = m_pExtensions->extensions(areValid);
    // Must be tested before the deletion below, or the old extensions would be gone with no valid
    // ones to replace them.
    if (!areValid)
        return false;
    // The whole list is replaced. In the opposite order the deletion would also take the new
    // extensions.
    ModelExtensions::deleteExtensions(m_iNamespaceIndex);
    ModelExtensions::addExtensions(m_iNamespaceIndex, extensions);
    ModifiedNamespaces::createInstance()->namespaceMofified(m_iNamespaceIndex);
    return true;
}

void DialogModelExtensions::sltModified()
{
    // Works both ways: a correction enables the button again.
    m_pOk->setEnabled(m_pExtensions->allValid());
}

#include "moc_dialogmodelextensions.cpp"
