/*
 * Edits the program's settings on three pages that can be opened and closed. The constructor has
 * DialogBase call createLayout(), which fills each page by one of the add functions; these bind
 * most fields to a settings key. On OK, accept() lets every page store its fields and then saves
 * by hand what has no such key: the answer about overwriting, the second key for multiple
 * namespaces and the extension namespace of the project. Which pages are open is stored in any
 * case, by the destructor.
 */
#include "dialogeditsettings.h"

#include "core/availablefeatures.h"
#include "core/quorvanesettings.h"
#include "core/usermessage.h"
#include "dialogs/project/settingspage.h"
#include "generator/generatedfiles.h"
#include "project/projectmodel.h"
#include "widgets/duzatoolbox.h"
#include "widgets/fields/dialogwidgeturl.h"

#include <QBoxLayout>
#include <QCheckBox>
#include <QComboBox>
#include <QScreen>
#include <QScrollArea>
#include <QScrollBar>
#include <QSpinBox>

using namespace Qt::StringLiterals;
using namespace QuorvaneSettings;

namespace {

constexpr auto openSettingsKey = "EditSettings/ActiveTabs"_L1;
// Has to match the number of addPage() calls in createLayout(): it gives the length of the list of
// closed pages and the priority of the first page.
constexpr int pageCount = 3;

// Sets the fields to the present state of the box and then lets them follow it. Both are needed,
// since toggled() tells only of later changes. With the field as the receiver, a connection ends
// when its field is deleted.
void enableWhileOn(const QCheckBox *box, std::initializer_list<QWidget *> fields)
{
    for (QWidget *field : fields) {
        field->setEnabled(box->isChecked());
        QObject::connect(box, &QCheckBox::toggled, field, &QWidget::setEnabled);
    }
}

// The lambda keeps copies of title and text, because the references may point to temporaries that
// are gone by the time the box is toggled. A box that is on already when this is called does not
// warn; turning it off and on again does.
void warnWhenTurnedOn(const QCheckBox *box, const QString &title, const QString &text)
{
    QObject::connect(box, &QCheckBox::toggled, box, [title, text](bool isOn) {
        if (isOn)
            UserMessage::showWarning(title, text);
    });
}

} // namespace

// m_pPages has to exist before initLayout(), which reaches createLayout() and adds the pages to
// it. The size is limited only afterwards, when the stored geometry is known: on a screen with
// 1000 free pixels of height, the dialog gets at most 900.
DialogEditSettings::DialogEditSettings(QWidget *parent)
    : DialogBase(parent)
    , m_pPages(new DuzaToolBox)
{
    initLayout(u"EditSettings"_s, u"WindowGeometry"_s);
    resize(size().boundedTo(screen()->availableSize() * 0.9)); // also the size that was stored
}

// Runs after OK and after Cancel alike. The child widgets are still alive here, as QWidget deletes
// them only after this body.
DialogEditSettings::~DialogEditSettings()
{
    SettingsStore().setValue(openSettingsKey, m_pPages->visiblePages());
}

void DialogEditSettings::createLayout(QBoxLayout *layout)
{
    setWindowTitle(tr("Edit Settings"));
    addUpdates(addPage(tr("Quorvane")));
    addCodeGeneration(addPage(tr("Code Generation")));
    addModeling(addPage(tr("Modeling")));

    auto *area = new QScrollArea;
    area->setWidgetResizable(true);
    area->setFrameShape(QFrame::NoFrame);
    // All pages are open yet. With them too wide, the arrows at the right would get out of sight.
    area->setMinimumWidth(m_pPages->minimumSizeHint().width()
                          + area->verticalScrollBar()->sizeHint().width());
    // On first use there is no stored list, and three times false closes all pages.
    m_pPages->setVisiblePages(
        SettingsStore().value(openSettingsKey, QVariantList(pageCount, false)).toList());
    // This makes the pages descendants of the dialog, which accept() relies on to find them.
    area->setWidget(m_pPages);
    layout->addWidget(area);
    constexpr QSize startSize(460, 600);
    // Holds only until a stored geometry replaces it, which initLayout() sees to after this
    // function.
    resize(startSize);
}

// The number of pages so far gives both values: the first page gets type 0 and priority 3, the
// second 1 and 2, the third 2 and 1. So the order of the calls in createLayout() matters, and both
// are read before addPage() of the tool box raises the count.
SettingsPage *DialogEditSettings::addPage(const QString &title)
{
    auto *page = new SettingsPage;
    DuzaToolBoxPageSettings settings;
    settings.setTitle(title);
    settings.setType(m_pPages->count());
    settings.setPriorirty(pageCount - m_pPages->count());
    settings.setWidget(page);
    m_pPages->addPage(settings);
    return page;
}

void DialogEditSettings::addUpdates(SettingsPage *page)
{
    // A section names the settings group, and the rows after it pass a key without a group. Thus
    // it has to come before its rows, here and on the other pages.
    page->addSection(tr("Automatic Check for Updates"), AutomaticUpdate_Group);
    const QCheckBox *check = page->addSwitch(tr("Check for Updates"), AutomaticUpdate_Check,
                                             AutomaticUpdate_Check_Default);
    enableWhileOn(check,
                  { page->addNumber(tr("Update Interval (days)"), AutomaticUpdate_Interval,
                                    AutomaticUpdate_Interval_Default) });
}

void DialogEditSettings::addCodeGeneration(SettingsPage *page)
{
    page->addSection(tr("General"), Codegeneration_Group);
    page->addSwitch(tr("Generate Date"), Codegeneration_GenerateDate,
                    Codegeneration_GenerateDate_Default)
        ->setWhatsThis(tr("The date will be added to the fileheader of the generated code."));
    // Made by hand and not through addChoice(), because OverwriteQuestion reads and stores this
    // answer itself. The name lets the box be found as a child object.
    m_pOverwrite = new QComboBox;
    m_pOverwrite->setObjectName(u"overwriteFiles"_s);
    // Each entry carries its answer as data. The entries can be translated or put in a different
    // order without changing what is stored, as findData() and accept() go by the data and not by
    // the position.
    m_pOverwrite->addItem(tr("Ask for overwriting"), int(OverwriteQuestion::Keep));
    m_pOverwrite->addItem(tr("Overwrite all"), int(OverwriteQuestion::WriteAll));
    m_pOverwrite->addItem(tr("Overwrite all including implementation files"),
                          int(OverwriteQuestion::WriteAllAndImplementation));
    m_pOverwrite->addItem(tr("Overwrite none"), int(OverwriteQuestion::KeepAll));
    m_pOverwrite->setCurrentIndex(m_pOverwrite->findData(int(OverwriteQuestion::storedAnswer())));
    page->addRow(tr("Overwrite Files"), m_pOverwrite);

    page->addSection(tr("Author"), Author_Group);
    page->addText(tr("Author Name"), Author_Name);
    page->addText(tr("Author E-Mail"), Author_EMail);
}

// Sections for features that are not available are left out altogether. Code that uses their
// fields later has to allow for that, as accept() does with the extension namespace.
void DialogEditSettings::addModeling(SettingsPage *page)
{
    page->addSection(tr("Edit NodeIds"), NodeDocument_Group);
    page->addSwitch(tr("Enable editing of NodeIds"), NodeDocument_NodeIdEditable,
                    NodeDocument_NodeIdEditable_Default);
    if (AvailableFeatures::haveNodeAccessInfo())
        addAccessRights(page);
    if (AvailableFeatures::haveSimpleExtensionView())
        addExtensions(page);
    if (AvailableFeatures::haveDocumentation())
        addDocumentation(page);
    if (AvailableFeatures::haveHtmlExporter()) {
        page->addSection(tr("HTML Exporter"), HtmlDocumentation_Group);
        page->addFile(tr("Doxygen EXE"), HtmlDocumentation_DoxygenExe);
    }
    addMultipleNamespaces(page);
}

void DialogEditSettings::addAccessRights(SettingsPage *page)
{
    page->addSection(tr("Editing of NodeAccessInfo"), NodeAccessInfo_Group);
    const QCheckBox *enabled = page->addSwitch(tr("NodeAccessInfo enabled"), NodeAccessInfo_Enabled,
                                               NodeAccessInfo_Enabled_Default);
    // The numbers are the stored values of the two modes, so they must stay with their texts.
    QComboBox *mode = page->addChoice(tr("Mode"), NodeAccessInfo_Mode,
                                      { { tr("Role - Role"), 0 }, { tr("User - Group"), 1 } },
                                      NodeAccessInfo_Mode_Default);
    QCheckBox *defaultRoles
        = page->addSwitch(tr("Add Default Roles"), NodeAccessInfo_AddDefaultRoles,
                          NodeAccessInfo_AddDefaultRoles_Default);
    defaultRoles->setWhatsThis(tr("If checked, the default roles / groups are added.\nIf "
                                  "unchecked, the default roles / groups are NOT removed."));
    // Mode and default roles matter only while the feature is on.
    enableWhileOn(enabled, { mode, defaultRoles });
    warnWhenTurnedOn(
        enabled, tr("NodeAccessInfo"),
        tr("The Editor for node access related permissions is an experimental feature to support "
           "related built-in features in the OPC UA SDKs from Velmora.\nIt is expected that this "
           "feature will be updated to the OPC UA standard behavior that is currently under "
           "development by the OPC UA working group."));
}

void DialogEditSettings::addExtensions(SettingsPage *page)
{
    page->addSection(tr("Editing of User Defined Extensions"), SimpleExtensionsView_Group);
    const QCheckBox *enabled
        = page->addSwitch(tr("User defined extensions enabled"), SimpleExtensionsView_Enabled,
                          SimpleExtensionsView_Enabled_Default);
    m_pExtensionNamespace = new DialogWidgetUrl;
    m_pExtensionNamespace->setObjectName(u"extensionNamespace"_s);
    // The URI belongs to the project and not to the settings. Without an open project the field
    // stays disabled, even when the switch is on; with one, it follows the switch.
    m_pExtensionNamespace->setEnabled(false);
    page->addWideRow(tr("Default Extension Namespace URI"), m_pExtensionNamespace);
    if (const ProjectModel *project = ProjectModel::current()) {
        m_pExtensionNamespace->setUrl(project->defaultExtensionNamespace());
        enableWhileOn(enabled, { m_pExtensionNamespace });
    }
    warnWhenTurnedOn(
        enabled, tr("User Defined Extensions"),
        tr("User defined extensions can be created with the built-in XML editor.\nQuorvane doesn't "
           "generate code for these extensions.\nIt is recommended to specify a separate XML "
           "namespace for extensions.\nQuorvane does not validate the extension content against a "
           "user defined\nXML schema. So the user of the Quorvane is responsible that the content "
           "is valid.\n"));
}

void DialogEditSettings::addDocumentation(SettingsPage *page)
{
    page->addSection(tr("Information Model Documentation"), Documentation_Group);
    const QCheckBox *enabled = page->addSwitch(tr("Documentation enabled"), Documentation_Enabled,
                                               Documentation_Enabled_Default);
    QCheckBox *markdown
        = page->addSwitch(tr("Table and List Support"), Documentation_MarkdownEnabled,
                          Documentation_MarkdownEnabled_Default);
    QCheckBox *noCode
        = page->addSwitch(tr("Disable Code Generation"), Documentation_DisableCodegeneration,
                          Documentation_DisableCodegeneration_Default);
    enableWhileOn(enabled, { markdown, noCode });
}

void DialogEditSettings::addMultipleNamespaces(SettingsPage *page)
{
    page->addSection(tr("Multiple Namespace Support"), MultipleNamespaces_Group);
    // The page binds this box to the import key only. accept() writes the same state to the export
    // key, so that the two agree after OK.
    m_pMultipleNamespaces = page->addSwitch(tr("Support multiple namespaces in one XML file"),
                                            MultipleNamespaces_ImportEnabled, false);
    warnWhenTurnedOn(
        m_pMultipleNamespaces, tr("NodeSet2 XML files with multiple namespaces"),
        tr("NodeSet2 XML files defining multiple namespace are not supported fully.\nYou can only "
           "add these XML files using the \"Add Existing Model\" dialog.\nYou cannot use these XML "
           "files for updating a model from an external file."));
}

// Nothing here can refuse the input: after storing, the dialog always closes.
void DialogEditSettings::accept()
{
    SettingsStore settings;
    // The search goes through all levels, as the pages lie inside the scroll area and the tool
    // box.
    for (const SettingsPage *page : findChildren<SettingsPage *>())
        page->store(settings);
    // Opened only after the pages have stored their fields: an open group is put before every key,
    // and theirs would end up inside this one.
    settings.beginGroup(MultipleNamespaces_Group);
    settings.setValue(MultipleNamespaces_ExportEnabled, m_pMultipleNamespaces->isChecked());
    OverwriteQuestion::storeAnswer(OverwriteQuestion::Answer(m_pOverwrite->currentData().toInt()));
    // There may be no project, and no field either when user defined extensions are not available.
    if (ProjectModel *project = ProjectModel::current(); project && m_pExtensionNamespace)
        project->setDefaultExtensionNamespace(m_pExtensionNamespace->url());
    QDialog::accept();
}

#include "moc_dialogeditsettings.cpp"
