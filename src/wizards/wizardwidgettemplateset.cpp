/*
 * Fills a folder tree and turns the template sets of the selected folder into radio buttons.
 * setFolderView() installs a folder model and selects a row; the selection signal leads through
 * sltFolderChanged() to showTemplateSets(), which reads the files, rebuilds m_lstChoices with a
 * button for each readable set and ticks the preferred one. The choice itself is not stored:
 * templateSet() and the description ask checkedChoice() for the ticked button. m_strPreselected
 * keeps the set given at construction and is consulted again for later folders.
 */
#include "wizardwidgettemplateset.h"

#include "project/templates.h"
#include "project/templatesetprojectreader.h"
#include "widgets/waitcursor.h"
#include "wizards/wizardfoldermodel.h"

#include <QButtonGroup>
#include <QFileDialog>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QRadioButton>
#include <QScrollArea>
#include <QTreeView>
#include <QVBoxLayout>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr int descriptionHeight = 75;

bool areVersionsOfOneSet(const TemplateSetProject &a, const TemplateSetProject &b)
{
    // The template version is left out on purpose: sets that differ only there count as versions
    // of each other.
    return a.name == b.name && a.sdkVersion == b.sdkVersion;
}

} // namespace

WizardWidgetTemplateSet::WizardWidgetTemplateSet(const QString &templateSet, QWidget *parent)
    : QWidget(parent)
    , m_strPreselected(templateSet)
    , m_pFolderView(new QTreeView)
    , m_pButtonArea(new QScrollArea)
    , m_pDescription(new QPlainTextEdit)
{
    m_pFolderView->setWhatsThis(
        tr("Select a template set. A template set is responsible for the kind of generated "
           "code.\n\nIf the view is empty, then use the button below to browse the filesystem to "
           "find the template sets."));
    auto *browse = new QPushButton(tr("Browse for other template directory"));
    // In a dialog a push button is an auto-default one, so the Enter key could open the file
    // dialog instead of going on.
    browse->setAutoDefault(false);
    m_pButtonArea->setWidgetResizable(true);
    m_pButtonArea->setFocusPolicy(Qt::NoFocus);
    m_pDescription->setReadOnly(true);
    m_pDescription->setFocusPolicy(Qt::NoFocus);
    m_pDescription->viewport()->setEnabled(false);
    m_pDescription->setMaximumHeight(descriptionHeight);
    m_pDescription->setWhatsThis(tr("Description of the currently selected Template Set. Describes "
                                    "which kind of code will be created."));

    auto *layout = new QHBoxLayout(this);
    layout->setContentsMargins({});
    auto *folders = new QVBoxLayout;
    layout->addLayout(folders, 1);
    folders->addWidget(m_pFolderView);
    folders->addWidget(browse);
    auto *sets = new QVBoxLayout;
    layout->addLayout(sets, 2);
    sets->addWidget(m_pButtonArea);
    sets->addWidget(m_pDescription);

    connect(browse, &QPushButton::clicked, this, &WizardWidgetTemplateSet::sltBrowse);
    // The layouts above have to be in place, since they give the views their parent;
    // showTemplateSets() sets a tab order, which needs widgets of one window.
    setFolderView(Templates::lastTemplateFolder());
    const int count = m_pFolders->rowCount();
    if (count > 0 && QFileInfo(templateSet).isFile())
        return; // also where it cannot be read: only the user replaces a project's set
    // The first folders may hold only sets that this program cannot read.
    for (int row = 1; row < count && m_lstChoices.isEmpty(); ++row)
        m_pFolderView->setCurrentIndex(m_pFolders->index(row, 0));
    if (count == 0 || m_lstChoices.isEmpty())
        setFolderView(Templates::defaultTemplatesFolder());
}

QString WizardWidgetTemplateSet::templateSet() const
{
    const Choice *choice = checkedChoice();
    return choice ? choice->set.fileName : QString();
}

void WizardWidgetTemplateSet::setFolderView(const QString &rootFolder)
{
    const WaitCursor cursor;
    // m_pFolders changes before the view does, because sltFolderChanged() looks up paths in it.
    // The old model is deleted only after the view has let go of it; on the first call it is null.
    const WizardFolderModel *old
        = std::exchange(m_pFolders, new WizardFolderModel(rootFolder, this));
    m_pFolderView->setModel(m_pFolders);
    delete old;
    // setModel() gives the view a new selection model, so the connection is made anew each time.
    // It has to stand before setCurrentIndex() below, or the first folder would show no sets.
    connect(m_pFolderView->selectionModel(), &QItemSelectionModel::selectionChanged, this,
            &WizardWidgetTemplateSet::sltFolderChanged);

    QModelIndex folder = m_pFolders->folderIndex(m_strPreselected);
    // A set that lies elsewhere stays chosen until the user picks a folder.
    if (!folder.isValid() && !QFileInfo(m_strPreselected).isFile())
        folder = m_pFolders->index(0, 0);
    if (folder.isValid())
        m_pFolderView->setCurrentIndex(folder);
    else
        showTemplateSets({ m_strPreselected });
}

void WizardWidgetTemplateSet::showTemplateSets(const QStringList &files)
{
    // The list is filled completely before any button is made, because createButton() counts
    // versions across all of it. From then on its elements stay in place, and pointers to them
    // hold until the next call.
    m_lstChoices.clear();
    for (const QString &file : files) {
        if (const auto set = TemplateSetProjectReader().readTemplateSetProject(file))
            m_lstChoices.append({ .set = *set });
    }

    auto *buttons = new QWidget;
    auto *layout = new QVBoxLayout(buttons);
    auto *group = new QButtonGroup(buttons); // without it a click unselects the only set
    for (Choice &choice : m_lstChoices) {
        choice.button = createButton(choice.set);
        group->addButton(choice.button);
        layout->addWidget(choice.button);
    }
    layout->addStretch();
    // The scroll area deletes the widget it had before, and with it the buttons of the previous
    // folder. The new buttons get into this window here, which setTabOrder() below requires.
    m_pButtonArea->setWidget(buttons);
    QWidget *previous = m_pFolderView;
    // Links the widgets in pairs: with two buttons, the tree to the first and then the first to
    // the second.
    for (const Choice &choice : std::as_const(m_lstChoices))
        setTabOrder(std::exchange(previous, choice.button), choice.button);
    if (const Choice *choice = preferredChoice())
        choice->button->setChecked(true);
    // Ticking a button has already called this through toggled, but without a preferred choice
    // nothing else would clear the old description or report the change.
    sltTemplateSetChanged();
}

QRadioButton *WizardWidgetTemplateSet::createButton(const TemplateSetProject &set)
{
    // The set itself is in the list and counts too, so only a number above 1 means that there is
    // another version.
    const auto versions
        = std::ranges::count_if(std::as_const(m_lstChoices), [&](const Choice &other) {
              return areVersionsOfOneSet(other.set, set);
          });
    const bool needsUpdate = VersionNumber::needsProgramUpdate(set.version);
    QString text = set.name.isEmpty() ? QFileInfo(set.fileName).fileName() : set.name;
    // The first reason that applies wins, so a template version is shown only for a set that can
    // be chosen. With versions 3 and 4 of one set, the texts end in "(Template Version 3)" and
    // "(Template Version 4)".
    if (needsUpdate)
        text = tr("%1 (Quorvane needs an update)").arg(text);
    else if (set.version.isOutOfDate())
        text = tr("%1 (Out of Date)").arg(text);
    else if (versions > 1)
        text = tr("%1 (Template Version %2)").arg(text, QString::number(set.templateVersion));

    // A single & in the text of a button would mark a shortcut key and not be shown.
    auto *button = new QRadioButton(text.replace(u'&', "&&"_L1));
    button->setEnabled(!needsUpdate && !set.version.isOutOfDate());
    button->setToolTip(set.toolTip);
    button->setAccessibleName(set.fileName);
    button->setAccessibleDescription(set.description);
    // Switching sets emits toggled from the button that is ticked and from the one that is
    // released, so the slot runs twice.
    connect(button, &QRadioButton::toggled, this, &WizardWidgetTemplateSet::sltTemplateSetChanged);
    return button;
}

/// The preselected set, or else the last one that is the newest of its versions.
const WizardWidgetTemplateSet::Choice *WizardWidgetTemplateSet::preferredChoice() const
{
    const Choice *preferred = nullptr;
    for (const Choice &choice : m_lstChoices) {
        if (!choice.button->isEnabled())
            continue;
        if (choice.set.fileName == m_strPreselected)
            return &choice;
        // Disabled sets supersede nothing. Among equal versions the earlier element wins, which
        // the addresses tell, as the list is contiguous. With versions 1, 3 and 3 of one set, the
        // first loses to a lead of 2 and the third to its equal before it, so the second is
        // preferred.
        const bool isSuperseded = std::ranges::any_of(m_lstChoices, [&](const Choice &other) {
            const int lead = other.set.templateVersion - choice.set.templateVersion;
            return other.button->isEnabled() && areVersionsOfOneSet(other.set, choice.set)
                && (lead > 0 || (lead == 0 && &other < &choice));
        });
        if (!isSuperseded)
            preferred = &choice;
    }
    return preferred;
}

const WizardWidgetTemplateSet::Choice *WizardWidgetTemplateSet::checkedChoice() const
{
    const auto checked = std::ranges::find_if(
        m_lstChoices, [](const Choice &choice) { return choice.button->isChecked(); });
    return checked == m_lstChoices.end() ? nullptr : &*checked;
}

void WizardWidgetTemplateSet::sltFolderChanged()
{
    // An empty selection gives an invalid index, and the buttons shown so far stay.
    const QModelIndex folder = m_pFolderView->selectionModel()->selectedIndexes().value(0);
    if (folder.isValid())
        showTemplateSets(Templates::findTemplateSets(m_pFolders->dirPath(folder)));
}

void WizardWidgetTemplateSet::sltTemplateSetChanged()
{
    const Choice *choice = checkedChoice();
    m_pDescription->setPlainText(choice ? choice->set.description : QString());
    emit completeChanged();
}

void WizardWidgetTemplateSet::sltBrowse()
{
    const QString folder = QFileDialog::getExistingDirectory(this, tr("Find template sets"),
                                                             Templates::defaultTemplatesFolder());
    if (folder.isEmpty())
        return;
    setFolderView(folder);
    if (m_pFolders->rowCount() > 0) // else each later wizard would search it in vain
        Templates::setLastTemplateFolder(folder);
}

#include "moc_wizardwidgettemplateset.cpp"
