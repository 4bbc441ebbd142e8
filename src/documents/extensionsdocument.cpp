/*
 * Edits the access rights, XML extensions and documentation of a node on the pages of a tool box,
 * with OK and Cancel below. setNode() is the centre: it loads the editors, clears the modified
 * flag and enables what can be used, and save() and cancel() reload through it. Signals of the
 * editors lead to sltModified(), which sets the flag; save() writes to the node only if it is set
 * and the extensions are valid. Pages exist only for features that are switched on, so loading,
 * applying and checking test the pointers first.
 */
#include "extensionsdocument.h"

#include "core/availablefeatures.h"
#include "core/quorvanesettings.h"
#include "documentation/nodedocumentation.h"
#include "nodes/zuvidenode.h"
#include "project/modellocking.h"
#include "project/projectmodel.h"
#include "services/edits/nodeaccess.h"
#include "services/models/editablemodel.h"
#include "services/models/modifiednamespaces.h"
#include "widgets/duzatoolbox.h"
#include "widgets/fields/dialogwidgetdocumentationedit.h"
#include "widgets/fields/dialogwidgetnodeaccessinfo.h"
#include "widgets/values/dialogwidgetsimpleextensions.h"

#include <QBoxLayout>
#include <QComboBox>
#include <QLabel>
#include <QPushButton>
#include <QScrollArea>

using namespace Qt::StringLiterals;

static constexpr auto openExtensionsKey = "ExtensionsDocument/OpenTabs"_L1;

ExtensionsDocument::ExtensionsDocument(ZuVideNode *node, QWidget *parent)
    : QWidget(parent)
    , m_pToolBox(new DuzaToolBox)
{
    if (AvailableFeatures::isNodeAccessInfoEnabled())
        addPage(AccessPage, tr("NodeAccessInfo"), 6, createAccessPage());
    if (AvailableFeatures::isSimpleExtensionViewEnabled())
        addPage(ExtensionsPage, tr("Custom Extensions"), 5, createExtensionsPage());
    if (AvailableFeatures::isDocumentationEnabled())
        addPage(DocumentationPage, tr("Node Documentation"), 6, createDocumentationPage());

    auto *pages = new QScrollArea;
    pages->setFrameShape(QFrame::NoFrame);
    pages->setWidgetResizable(true);
    pages->setFocusPolicy(Qt::NoFocus);
    pages->setWidget(m_pToolBox);
    auto *layout = new QVBoxLayout(this);
    layout->addWidget(pages);
    layout->addLayout(createButtonRow());

    // Restored before the signal is connected, so that opening the saved pages does not write them
    // back.
    readSettings();
    connect(m_pToolBox, &DuzaToolBox::visiblePagesChanged, this,
            &ExtensionsDocument::writeSettings);
    connect(ModelLocking::createInstace(), &ModelLocking::lockingChanged, this,
            &ExtensionsDocument::enableWidgets);
    // Comes last, as it ends in enableWidgets(), which needs the buttons and all pages.
    setNode(node);
}

void ExtensionsDocument::addPage(Page page, const QString &title, int priority, QWidget *content)
{
    DuzaToolBoxPageSettings settings;
    // The page number serves as type, so the settings name the open pages by number and do not
    // depend on title or order.
    settings.setType(page);
    settings.setTitle(title);
    settings.setPriorirty(priority);
    settings.setForbidsStretch(true);
    settings.setWidget(content);
    m_pToolBox->addPage(settings);
}

QWidget *ExtensionsDocument::createAccessPage()
{
    m_pAccess = new DialogWidgetNodeAccessInfo(DialogWidgetNodeAccessInfo::modeOfSettings());
    auto *line = new QFrame;
    line->setFrameStyle(QFrame::HLine | QFrame::Raised);
    m_pApplyMode = new QComboBox;
    m_pApplyMode->setObjectName(u"applyMode"_s);
    m_pApplyMode->addItem(tr("this node"), int(ApplyNodeAccessInfo::ThisNode));
    m_pApplyMode->addItem(tr("all children"), int(ApplyNodeAccessInfo::AllChildren));
    m_pApplyMode->addItem(tr("all hierarchically"), int(ApplyNodeAccessInfo::AllHierarchically));
    auto *label = new QLabel(tr("Apply NodeAccessInfo to:"));
    label->setBuddy(m_pApplyMode);
    connect(m_pAccess, &DialogWidgetNodeAccessInfo::modified, this,
            &ExtensionsDocument::sltModified);
    // Connected after the items are in: the first addItem() moves the index from -1 to 0, and
    // sltModified() would then reach m_pOk, which is still null while the pages are built.
    connect(m_pApplyMode, &QComboBox::currentIndexChanged, this, &ExtensionsDocument::sltModified);

    auto *modeRow = new QHBoxLayout;
    modeRow->addWidget(label);
    modeRow->addWidget(m_pApplyMode);
    modeRow->addStretch();
    auto *column = new QVBoxLayout;
    column->addWidget(m_pAccess);
    column->addWidget(line);
    column->addLayout(modeRow);
    column->addStretch();
    auto *page = new QWidget;
    auto *layout = new QHBoxLayout(page);
    layout->addLayout(column);
    layout->addStretch();
    return page;
}

QWidget *ExtensionsDocument::createExtensionsPage()
{
    m_pExtensions = new DialogWidgetSimpleExtensions;
    connect(m_pExtensions, &DialogWidgetSimpleExtensions::modified, this,
            &ExtensionsDocument::sltModified);
    // The default is read once and then follows the signal of this project. Without a current
    // project the editor gets none.
    if (const ProjectModel *project = ProjectModel::current()) {
        m_pExtensions->setDefaultNamespace(project->defaultExtensionNamespace());
        connect(project, &ProjectModel::defaultNamespaceChanged, m_pExtensions,
                &DialogWidgetSimpleExtensions::setDefaultNamespace);
    }
    return m_pExtensions;
}

QWidget *ExtensionsDocument::createDocumentationPage()
{
    m_pDocumentation = new DialogWidgetDocumentationEdit;
    connect(m_pDocumentation, &DialogWidgetDocumentationEdit::modified, this,
            &ExtensionsDocument::sltModified);
    return m_pDocumentation;
}

QLayout *ExtensionsDocument::createButtonRow()
{
    m_pOk = new QPushButton(tr("OK"));
    m_pOk->setObjectName(u"okButton"_s);
    m_pCancel = new QPushButton(tr("Cancel"));
    m_pCancel->setObjectName(u"cancelButton"_s);
    connect(m_pOk, &QPushButton::clicked, this, &ExtensionsDocument::save);
    connect(m_pCancel, &QPushButton::clicked, this, &ExtensionsDocument::cancel);
    auto *row = new QHBoxLayout;
    row->addStretch();
    row->addWidget(m_pOk);
    row->addWidget(m_pCancel);
    return row;
}

void ExtensionsDocument::readSettings()
{
    if (m_pToolBox->count() == 1) // open, as there is no other page to make room for
        return;
    QList<int> pages;
    // An entry that is no number becomes 0, which is no Page.
    for (const QString &page : SettingsStore().value(openExtensionsKey).toStringList())
        pages.append(page.toInt());
    m_pToolBox->setVisiblePageTypes(pages);
}

void ExtensionsDocument::writeSettings() const
{
    const QList<int> pages = m_pToolBox->visiblePageTypes();
    SettingsStore().setValue(openExtensionsKey, QVariantList(pages.cbegin(), pages.cend()));
}

void ExtensionsDocument::setNode(ZuVideNode *node)
{
    m_pNode = node;
    // Without this, the end of a node shown earlier would empty the pane while it shows another
    // one. On the first call the connection is empty and nothing happens.
    disconnect(m_watch);
    if (node)
        m_watch = connect(node, &QObject::destroyed, this, [this] { setNode(nullptr); });
    loadEditors();
    // Cleared only after loading, since loading can set the flag itself: with "all children"
    // chosen, setCurrentIndex(0) emits currentIndexChanged and so runs sltModified().
    m_bModified = false;
    enableWidgets();
}

bool ExtensionsDocument::save()
{
    if (!m_bModified || !m_pNode)
        return true;
    if (!isValid())
        return false;
    applyEditors();
    ModifiedNamespaces::createInstance()->namespaceMofified(m_pNode->nodeId().namespaceIndex());
    // Shows the node as it is now and clears the flag before the signal, so that receivers of
    // extensionsSaved() find modified() false.
    setNode(m_pNode);
    emit extensionsSaved();
    return true;
}

void ExtensionsDocument::cancel()
{
    setNode(m_pNode);
}

void ExtensionsDocument::loadEditors()
{
    if (m_pAccess) {
        m_pAccess->setNodeAccessInfo(m_pNode ? m_pNode->nodeAccessInfo() : NodeAccessInfo());
        if (m_pNode)
            m_pAccess->setNodeClass(m_pNode->nodeClass());
        // Back to "this node", so that a wider choice counts for one save and is not carried on to
        // the next node.
        m_pApplyMode->setCurrentIndex(0);
    }
    if (m_pExtensions)
        m_pExtensions->setExtensions(m_pNode ? m_pNode->extensions() : QList<QDomNode>());
    if (m_pDocumentation)
        m_pDocumentation->setDocumentation(m_pNode ? m_pNode->documentation() : nullptr);
}

void ExtensionsDocument::applyEditors()
{
    // Written on each save, also when only the documentation was edited, as this page is not asked
    // whether it was modified. currentData() is the int that createAccessPage() stored with the
    // item.
    if (m_pAccess)
        setNodeAccessInfo(m_pNode, m_pAccess->nodeAccessInfo(),
                          ApplyNodeAccessInfo(m_pApplyMode->currentData().toInt()));
    if (m_pExtensions && m_pExtensions->isModified()) {
        bool ok = true;
        m_pNode->setExtensions(m_pExtensions->extensions(ok));
    }
    if (m_pDocumentation && m_pDocumentation->isModified()) {
        // The node hands out a bare pointer, so the former documentation is deleted here, at the
        // end of the block, when the node already has the new one.
        const std::unique_ptr<NodeDocumentation::NodeDocumentation> former(
            m_pNode->documentation());
        m_pNode->setDocumentation(m_pDocumentation->documentation().release());
    }
}

bool ExtensionsDocument::isValid() const
{
    return !m_pExtensions || m_pExtensions->allValid();
}

void ExtensionsDocument::enableWidgets()
{
    // Runs after each edit, for each node set and when the locking changes. With a broken
    // extension, for example, OK is off but Cancel stays on, so that the edit can still be
    // dropped.
    const bool isEditable = m_pNode && isInEditableModel(m_pNode);
    for (int page = 0; page < m_pToolBox->count(); ++page)
        m_pToolBox->widget(page)->setEnabled(isEditable);
    m_pOk->setEnabled(isEditable && m_bModified && isValid());
    m_pCancel->setEnabled(isEditable && m_bModified);
}

void ExtensionsDocument::sltModified()
{
    m_bModified = true;
    enableWidgets();
}

#include "moc_extensionsdocument.cpp"
