/*
 * Fills a list with models from three sources and checks that the ticked ones fit together.
 * Entering the page with another template set rebuilds the list in a fixed order: standard models,
 * installed ones, then the user's remembered files, each later source skipping paths already
 * listed. Ticking a row leads to sltSelectionChanged(), which reports namespaces ticked twice and
 * offers to tick what is still needed. These checks and the page's result rest on
 * chosenModelWidgets(), which sorts the ticked rows by their needs. Files that the user adds or
 * removes are written to the settings at once.
 */
#include "wizardpageexistingmodels.h"

#include "core/filepaths.h"
#include "core/usermessage.h"
#include "project/nodesetconversion.h"
#include "widgets/waitcursor.h"
#include "wizards/wizardmodelswidget.h"
#include "wizards/wizardsettings.h"
#include "wizards/wizardwidgetmodel.h"

#include <QFileDialog>
#include <QPushButton>
#include <QSet>
#include <QVBoxLayout>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

using Rows = QList<WizardWidgetModel *>;

bool isModelFile(const QString &name)
{
    // The comparison is case-sensitive, so a name that ends in .XML is passed over.
    return name.endsWith(".xml"_L1) || name.endsWith(".ua"_L1);
}

/// Template sets name these although not every installation has them.
bool isOptionalModel(const QString &path)
{
    return path.endsWith("Opc.Ua.Di.NodeSet.ua"_L1)
        || path.endsWith("Opc.Ua.PLCopen.NodeSet.ua"_L1);
}

/// Takes a waiting row, and those that it needs before it.
void moveWithNeeds(qsizetype position, Rows &waiting, Rows &sorted)
{
    // The row leaves the waiting list before its needs are followed, so two models that need each
    // other cannot recurse forever.
    WizardWidgetModel *row = waiting.takeAt(position);
    for (qsizetype i = 0; i < waiting.size();) {
        // The call removes rows on either side of i, so the old position is passed on and the scan
        // starts again at 0. Take A, B, C waiting, where A needs C and C needs B: A is taken, then
        // C, then B, and the sorted order becomes B, C, A.
        if (row->neededNamespaceUris().contains(waiting.at(i)->namespaceUri()))
            moveWithNeeds(std::exchange(i, 0), waiting, sorted);
        else
            ++i;
    }
    sorted.append(row);
}

} // namespace

WizardPageExistingModels::WizardPageExistingModels(WizardSettings *settings,
                                                   AbstractProjectWizard *wizard)
    : AbstractWizardPage(wizard)
    , m_pSettings(settings)
{
    setTitle(tr("Choose Base Models"));
}

QList<WizardWidgetModel *> WizardPageExistingModels::chosenModelWidgets() const
{
    // There is no list until the page is first entered, and the result is empty then. The copy
    // lets rows be taken out without touching the list itself.
    Rows waiting = m_pList ? m_pList->models() : Rows();
    waiting.removeIf([](const WizardWidgetModel *row) { return !row->isChosen(); });
    Rows sorted;
    while (!waiting.isEmpty())
        moveWithNeeds(0, waiting, sorted);
    return sorted;
}

int WizardPageExistingModels::numberOfNonStandardModels() const
{
    return int(std::ranges::count(chosenModelWidgets(), false, &WizardWidgetModel::isStandard));
}

bool WizardPageExistingModels::isComplete() const
{
    // The list pointer is tested first because the wizard may ask before the page has been
    // entered.
    return m_pList && m_pList->isComplete() && duplicates().isEmpty();
}

// --- The rows ---

void WizardPageExistingModels::enter()
{
    // Coming back with the same set file keeps the rows, with their ticks and typed values.
    // Another set file discards them and lays the page out anew.
    const TemplateSetProject set = projectWizard()->templateSetProject();
    if (m_pList && set.fileName == m_set.fileName)
        return;
    m_set = set;
    initLayout();
}

void WizardPageExistingModels::initLayout()
{
    const WaitCursor cursor;
    auto *layout = renewLayout<QVBoxLayout>();
    // Has to be set before the add functions run, since they append to this list and isListed()
    // searches it.
    m_pList = new WizardModelsWidget(m_set.modelVariables);
    layout->addWidget(m_pList);
    addStandardModels();
    addInstalledModels();
    // Rows added from here on can be removed by the user. That covers the remembered ones below
    // and those that sltFindModel() appends later.
    m_pList->setFurtherModelsTitle();
    addRememberedModels();

    auto *find = new QPushButton(tr("Find another model"));
    find->setAutoDefault(false);
    find->setWhatsThis(tr("Opens a dialog to add other information models"));
    layout->addWidget(find, 0, Qt::AlignRight);
    connect(find, &QPushButton::clicked, this, &WizardPageExistingModels::sltFindModel);
    connect(m_pList, &WizardModelsWidget::modelRemoved, this,
            &WizardPageExistingModels::sltModelRemoved);
}

/// Without the base model a project shows nothing, so it is always among them.
void WizardPageExistingModels::addStandardModels()
{
    std::vector<std::unique_ptr<WizardWidgetModel>> rows = standardRows();
    auto base = std::ranges::find_if(rows, &WizardWidgetModel::isBaseModel);
    // Used only when the set brings no base model of its own. insert() returns the new position,
    // which replaces the end iterator, so the block below ticks and locks this row as well.
    if (const QString path = FilePaths::installedModels() + "/Opc.Ua.NodeSet2.ua"_L1;
        base == rows.end() && QFileInfo::exists(path))
        base = rows.insert(rows.begin(), createStandardRow(path, {}));
    if (base != rows.end()) {
        (*base)->setChosen(true);
        (*base)->setEnabled(false);
    }
    for (std::unique_ptr<WizardWidgetModel> &row : rows)
        addRow(std::move(row));
}

std::vector<std::unique_ptr<WizardWidgetModel>> WizardPageExistingModels::standardRows() const
{
    std::vector<std::unique_ptr<WizardWidgetModel>> rows;
    for (qsizetype i = 0; i < m_set.standardModels.size(); ++i) {
        const QString path = m_set.absoluteFilename(m_set.standardModels.at(i));
        if (!isModelFile(path))
            continue;
        if (!QFileInfo::exists(path)) {
            if (!isOptionalModel(path))
                UserMessage::showWarning(tr("Missing Model"),
                                         tr("The model %1 does not exist").arg(path));
            continue;
        }
        // The position in standardModels also selects the default variables, so i counts skipped
        // files too. If the first file is missing, the second still gets the entry at 1; a
        // position without an entry gives an empty map.
        rows.push_back(createStandardRow(path, m_set.defaultVariables.value(i)));
    }
    return rows;
}

void WizardPageExistingModels::addInstalledModels()
{
    const QDir folder(FilePaths::installedModels());
    for (const QString &name : folder.entryList(QDir::Files)) {
        const QString path = folder.filePath(name);
        // "Export XML" writes beside the model file, which comes first.
        if (!isModelFile(path) || isListed(NodeSetConversion::modelFileBeside(path)))
            continue;
        auto row = createRow();
        row->setModel(path);
        addRow(std::move(row));
    }
}

/// Forgets those whose files are gone.
void WizardPageExistingModels::addRememberedModels()
{
    const int maximum = WizardSettings::maxAdditionalModels();
    int count = 0;
    // Iterates over a copy, because entries are removed from the settings inside the loop.
    for (const QString &entry : QStringList(m_pSettings->userModels)) {
        if (!isModelFile(entry))
            continue;
        const QString path = m_set.absoluteFilename(entry);
        if (!QFileInfo::exists(path)) {
            m_pSettings->userModels.removeOne(entry);
            continue;
        }
        // If the path is listed already or the model cannot be set, the unique pointer deletes the
        // row again. The entry itself stays in the settings.
        auto row = createRow();
        if (isListed(path) || !row->setModel(path))
            continue;
        addRow(std::move(row));
        // Counts added rows, not entries. With a maximum of 3 and five entries whose second file
        // is gone, the first, third and fourth are shown, and the fifth stays in the settings
        // unseen.
        if (++count == maximum)
            break;
    }
}

std::unique_ptr<WizardWidgetModel> WizardPageExistingModels::createRow() const
{
    return std::make_unique<WizardWidgetModel>(m_set.modelVariables);
}

std::unique_ptr<WizardWidgetModel>
WizardPageExistingModels::createStandardRow(const QString &path,
                                            const QMap<QString, QString> &variables) const
{
    auto row = createRow();
    row->setModel(path);
    row->setStandard(variables);
    return row;
}

WizardWidgetModel *WizardPageExistingModels::addRow(std::unique_ptr<WizardWidgetModel> row)
{
    // Standard rows keep the values of the template set; others get those stored under their file
    // name. This comes before the connections, so filling in the values triggers no slot of this
    // page.
    if (!row->isStandard())
        row->setVariables(m_pSettings->modelVariables.value(row->filename()));
    connect(row.get(), &WizardWidgetModel::sigChanged, this, &QWizardPage::completeChanged);
    connect(row.get(), &WizardWidgetModel::sigNowSelcted, this,
            &WizardPageExistingModels::sltSelectionChanged);
    m_pList->addModel(row.get());
    // Released only after addModel() has put the row into the layout, which makes it a child of
    // the list's widget. Qt deletes it from then on.
    return row.release();
}

bool WizardPageExistingModels::isListed(const QString &path) const
{
    return std::ranges::count(m_pList->models(), path, &WizardWidgetModel::filename) > 0;
}

// --- What the ticked models need ---

QList<WizardWidgetModel *> WizardPageExistingModels::duplicates() const
{
    // The first ticked row with a namespace, in sorted order, is not reported. Three rows with the
    // same URI give two duplicates.
    QSet<QString> seen;
    Rows duplicates;
    for (WizardWidgetModel *row : chosenModelWidgets()) {
        if (seen.contains(row->namespaceUri()))
            duplicates.append(row);
        seen.insert(row->namespaceUri());
    }
    return duplicates;
}

QStringList WizardPageExistingModels::missingNamespaces() const
{
    const Rows chosen = chosenModelWidgets();
    QStringList missing;
    for (const WizardWidgetModel *row : chosen)
        missing += row->neededNamespaceUris();
    // Needed because removeOne() below drops a single entry for each ticked row. If two rows need
    // A and one needs B, and A is ticked, only B remains.
    missing.removeDuplicates();
    for (const WizardWidgetModel *row : chosen)
        missing.removeOne(row->namespaceUri());
    return missing;
}

void WizardPageExistingModels::selectFurtherModels()
{
    QStringList missing = missingNamespaces();
    const auto isMissing = [&missing](const WizardWidgetModel *row) {
        return missing.contains(row->namespaceUri());
    };
    // A ticked model can bring needs of its own, so the list is computed anew after each tick, and
    // the search starts over. The lambda refers to the same variable and sees the new list. The
    // loop ends when no row offers a missing namespace.
    const Rows &rows = m_pList->models();
    for (auto row = std::ranges::find_if(rows, isMissing); row != rows.end();
         row = std::ranges::find_if(rows, isMissing)) {
        (*row)->setChosen(true);
        missing = missingNamespaces();
    }
    emit completeChanged();
    m_pList->showIncompleteRow();

    // What is left is needed by a ticked model but offered by no row in the list.
    if (missing.isEmpty())
        return;
    const QString text = missing.size() == 1 ? tr("The NamespaceUri %1 could not be selected")
                                             : tr("The NamespaceUris %1 could not be selected");
    UserMessage::showWarning(tr("Could not select all models"), text.arg(missing.join(", "_L1)));
}

void WizardPageExistingModels::sltSelectionChanged()
{
    using enum UserMessage::Answer;
    for (WizardWidgetModel *row : duplicates()) {
        // Puts the focus on the row in question before the message opens, so the user can see
        // which one to deselect.
        row->fields().constFirst()->setFocus();
        UserMessage{ .kind = UserMessage::Kind::Warning,
                     .title = tr("Warning"),
                     .text = tr("Two models with the same NamespaceUri are chosen."),
                     .informativeText = tr("Please deselect a model") }
            .show();
    }
    const UserMessage offer{ .kind = UserMessage::Kind::Warning,
                             .title = tr("Warning"),
                             .text = tr("The selected model is based on more models"),
                             .informativeText = tr("Do you want to select them?"),
                             .answers = { Yes, No },
                             .harmlessAnswer = Yes };
    // The question appears only if something is missing. With any answer but Yes the selection
    // stays as it is.
    if (!missingNamespaces().isEmpty() && offer.show() == Yes)
        selectFurtherModels();
}

// --- The user's own models ---

void WizardPageExistingModels::sltFindModel()
{
    // Dropping the last section gives the folder of the previous choice: /a/b/c.ua opens the
    // dialog in /a/b.
    m_strLastDialogPath = QFileDialog::getOpenFileName(
        this, tr("Add Information Model"), m_strLastDialogPath.section(u'/', 0, -2),
        tr("Information Model (*.ua);;Information Model (*.xml)"));
    const QString path = m_strLastDialogPath;
    if (path.isEmpty() || isListed(path))
        return;
    auto row = createRow();
    const WizardWidgetModel::Reading reading = row->readModel(path);
    if (reading == WizardWidgetModel::Reading::NoReader)
        return;
    // A model without a namespace could not be matched with what others need. Returning here
    // deletes the row before it reaches the list or the settings.
    if (row->namespaceUri().isEmpty()) {
        UserMessage::showWarning(
            tr("Invalid Input"),
            tr("Chosen model file is not a valid input file for the Quorvane."));
        return;
    }
    addRow(std::move(row))->setChosen(true);
    // Moves the path to the front without doubling it. addRememberedModels() reads from the front
    // and stops at its maximum, so the latest choices are the ones shown next time.
    m_pSettings->userModels.removeAll(path);
    m_pSettings->userModels.prepend(path);
    m_pList->showRow(m_pList->models().constLast());
    sltSelectionChanged();
    emit completeChanged();
}

void WizardPageExistingModels::sltModelRemoved(const QString &filename)
{
    // Drops only the path; the stored variables of the model are not touched here. The page may
    // become complete by this, as the removed row could have been the one that lacked a value or
    // doubled a namespace.
    m_pSettings->userModels.removeOne(filename);
    emit completeChanged();
}

#include "moc_wizardpageexistingmodels.cpp"
