/*
 * Turns a constant table of commands into the window's actions and keeps them enabled or disabled.
 * The constructor makes one QAction per entry, disabled at first, and files it under its command.
 * Later, setCondition() records the program's state as bits in one integer, and on a change has
 * updateAction() decide about each action afresh. An action is enabled when the condition in its
 * entry is met and its command is in m_setConnected; during code generation a stricter rule
 * applies. The keys of disabled actions are caught, so that they don't reach the focused widget.
 */
#include "windowcommands.h"

#include <QActionGroup>
#include <QCoreApplication>
#include <QIcon>
#include <QShortcut>
#include <QWidget>

using namespace Qt::StringLiterals;

namespace {

using enum Command;

// One row of the table below. The members have defaults, so an entry names just what it needs, and
// a null pointer leaves that property of the action unset. Designated initializers must follow the
// order of the members, so whoever moves a member here has to reorder the entries as well.
struct Description
{
    // The key under which the action is filed and found again. A command may have one entry only:
    // updateAction() takes the first match, while the constructor would make an action for each.
    Command command = {};
    // The one text that each entry must give, since the constructor translates it without a test
    // for null. An ampersand marks the letter that selects the item in a menu, as the N in &New
    // Project.
    const char *text = nullptr;
    // The bare file name of a PNG in the resources: gear becomes :/icons/gear.png. Commands may
    // share one, as Compile and Generate do.
    const char *icon = nullptr;
    // In the notation of QKeySequence, such as Ctrl+Shift+T, and not translated. An entry with
    // keys also gets a shortcut object that catches them while the action is disabled.
    const char *shortcut = nullptr;
    // Plain text without markup, because toolTip() escapes the long ones. If there is none, Qt
    // shows the action's text instead.
    const char *toolTip = nullptr;
    // Set as translated, without the treatment that long tool tips get.
    const char *whatsThis = nullptr;
    // The state that the command needs, tested in updateAction(). Always stands for no
    // requirement, yet even such a command is disabled while code is generated.
    WindowCommands::Condition condition = WindowCommands::Always;
    // Set for the three views, which the constructor joins in a group. A checkable command outside
    // that group would toggle on its own.
    bool checkable = false;
    const char *name = nullptr; ///< of the action as an object
};

// QT_TRANSLATE_NOOP leaves the literal as it is and merely marks it for the translation tools; the
// look-up follows in translated(). Its first argument has to stay MainWindow, because translated()
// asks for that context and would not find a text filed under another. The constructor and
// setCondition() both walk through this table, so a new command gets its action and its enabling
// rule from an entry here.
constexpr Description descriptions[]{
    { .command = NewProject,
      .text = QT_TRANSLATE_NOOP("MainWindow", "&New Project..."),
      .icon = "filenew",
      .whatsThis = QT_TRANSLATE_NOOP("MainWindow", "Create a new Quorvane project"),
      .name = "actNewProject" },
    { .command = OpenProject,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Open..."),
      .icon = "fileopen",
      .whatsThis = QT_TRANSLATE_NOOP("MainWindow", "Load an existing Quorvane project"),
      .name = "actLoadProject" },
    { .command = SaveProjectAs,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Save Project File &As..."),
      .icon = "filesaveas",
      .whatsThis = QT_TRANSLATE_NOOP("MainWindow", "Save the current project file with a new name"),
      .condition = WindowCommands::ProjectSaving,
      .name = "actSaveProjectAs" },
    { .command = SaveAll,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Save"),
      .icon = "filesave",
      .shortcut = "Ctrl+S",
      .toolTip = QT_TRANSLATE_NOOP("MainWindow", "Save Models and Project"),
      .whatsThis = QT_TRANSLATE_NOOP("MainWindow", "Saves the project and all modified models"),
      .condition = WindowCommands::Unsaved,
      .name = "actSaveAll" },
    { .command = Quit,
      .text = QT_TRANSLATE_NOOP("MainWindow", "&Quit"),
      .icon = "fileexit",
      .shortcut = "Ctrl+Q",
      .whatsThis = QT_TRANSLATE_NOOP("MainWindow", "Exit Quorvane"),
      .name = "actQuit" },

    { .command = FindNode,
      .text = QT_TRANSLATE_NOOP("MainWindow", "&Find Node..."),
      .icon = "find",
      .shortcut = "Ctrl+F",
      .whatsThis = QT_TRANSLATE_NOOP(
          "MainWindow",
          "Opens a dialog to find nodes. Enter the node id (e.g. 1:5001) or the browse name. For "
          "browse names only the name of the node must be entered. The namespace index will be "
          "ignored."),
      .condition = WindowCommands::ModelLoaded,
      .name = "actFind" },
    { .command = UpdateInstances,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Apply Type Changes to Instances"),
      .toolTip = QT_TRANSLATE_NOOP(
          "MainWindow", "This action must only be triggered once (when the project is loaded)."),
      .condition = WindowCommands::ModelLoaded },
    { .command = RemoveUnreferencedNodes,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Remove unreferenced nodes"),
      .toolTip = QT_TRANSLATE_NOOP(
          "MainWindow",
          "Removes the nodes that are not referenced hierarchically by the root node."),
      .whatsThis = QT_TRANSLATE_NOOP(
          "MainWindow",
          "Removes the nodes that are not referenced hierarchically by the root node.\nIf base "
          "models have changed it can occur that referenced nodes do not belong to the "
          "addressspace anymore."),
      .condition = WindowCommands::ModelLoaded },
    { .command = FindUnreferencedNodes,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Find unreferenced nodes"),
      .toolTip = QT_TRANSLATE_NOOP(
          "MainWindow", "Find the nodes that are not referenced hierarchically by the root node."),
      .whatsThis = QT_TRANSLATE_NOOP(
          "MainWindow",
          "Find the nodes that are not referenced hierarchically by the root node.\nIf base models "
          "have changed it can occur that referenced nodes do not belong to the addressspace "
          "anymore."),
      .condition = WindowCommands::ModelLoaded },
    { .command = RemoveTypesOfMethods,
      .text = QT_TRANSLATE_NOOP("MainWindow",
                                "Remove HasTypeDefinition References from Method to Method"),
      .condition = WindowCommands::ModelLoaded },

    { .command = AddStandardModel,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Add Standard Model..."),
      .condition = WindowCommands::ProjectOpen },
    { .command = AddExistingModel,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Add &Existing Model..."),
      .condition = WindowCommands::ProjectOpen,
      .name = "actAddExistingModel" },
    { .command = AddNewModel,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Add &New Model..."),
      .condition = WindowCommands::ProjectOpen,
      .name = "actAddNewModel" },
    { .command = ProjectSettings,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Project Settings..."),
      .icon = "templateset",
      .shortcut = "Ctrl+Shift+T",
      .toolTip = QT_TRANSLATE_NOOP("MainWindow", "Change Project Settings"),
      .whatsThis
      = QT_TRANSLATE_NOOP("MainWindow", "Select another template set for generating other code"),
      .condition = WindowCommands::ProjectOpen,
      .name = "actChange_TemplateSet" },
    { .command = SetOutputPath,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Set Output Path..."),
      .whatsThis = QT_TRANSLATE_NOOP("MainWindow",
                                     "Select an existing folder as target for the generated code"),
      .condition = WindowCommands::ProjectOpen },
    { .command = OpenOutputPath,
      .text = QT_TRANSLATE_NOOP("MainWindow", "&Open Output Folder..."),
      .whatsThis = QT_TRANSLATE_NOOP("MainWindow", "Opens the target of the codegeneration"),
      .condition = WindowCommands::ProjectOpen },
    { .command = OverwriteFiles,
      .text = QT_TRANSLATE_NOOP("MainWindow", "&Overwrite generated files manually..."),
      .whatsThis = QT_TRANSLATE_NOOP(
          "MainWindow",
          "If there are files generated but not overwritten in the code generation destination "
          "folder, you can select these files and overwrite them."),
      .condition = WindowCommands::ProjectOpen },
    { .command = ImportDocumentation,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Import Documentation..."),
      .condition = WindowCommands::ProjectOpen },
    { .command = ExportModels,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Export Models..."),
      .condition = WindowCommands::ProjectOpen },
    { .command = EditNodeAccessInfoNames,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Edit names for NodeAccessInfo..."),
      .condition = WindowCommands::ProjectOpen },

    { .command = ViewModel,
      .text = QT_TRANSLATE_NOOP("MainWindow", "View &Model"),
      .icon = "model_big",
      .shortcut = "Ctrl+M",
      .toolTip = QT_TRANSLATE_NOOP("MainWindow", "Graphics View"),
      .whatsThis = QT_TRANSLATE_NOOP("MainWindow", "Switch to the graphics view"),
      .condition = WindowCommands::ModelLoaded,
      .checkable = true,
      .name = "actViewModel" },
    { .command = ViewTypes,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Edit Model"),
      .icon = "type",
      .shortcut = "Ctrl+T",
      .toolTip = QT_TRANSLATE_NOOP("MainWindow", "Types View"),
      .whatsThis = QT_TRANSLATE_NOOP("MainWindow", "Switch to the types view"),
      .condition = WindowCommands::ModelLoaded,
      .checkable = true,
      .name = "actViewTypes" },
    { .command = ViewExtensions,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Edit Extensions"),
      .icon = "textjustify",
      .shortcut = "Ctrl+E",
      .toolTip = QT_TRANSLATE_NOOP("MainWindow", "View and edit node specific extensions"),
      .condition = WindowCommands::ExtensionsShown,
      .checkable = true,
      .name = "actEditExtensions" },
    { .command = Back,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Back"),
      .icon = "back",
      .shortcut = "Alt+Left",
      .whatsThis
      = QT_TRANSLATE_NOOP("MainWindow", "Navigate one selected node back in the graphics view"),
      .condition = WindowCommands::CanGoBack,
      .name = "actBack" },
    { .command = Forward,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Forward"),
      .icon = "forward",
      .shortcut = "Alt+Right",
      .whatsThis
      = QT_TRANSLATE_NOOP("MainWindow", "Navigate one selected node forward in the graphics view"),
      .condition = WindowCommands::CanGoForward,
      .name = "actForward" },
    { .command = Compile,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Compile"),
      .icon = "gear",
      .shortcut = "F7",
      .whatsThis = QT_TRANSLATE_NOOP("MainWindow", "Generate Code"),
      .condition = WindowCommands::ModelLoaded,
      .name = "actCompile" },
    { .command = CancelGeneration,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Cancel"),
      .icon = "standardbutton-cancel-128",
      .toolTip = QT_TRANSLATE_NOOP("MainWindow", "Abort Code Generation"),
      .condition = WindowCommands::Generating,
      .name = "actCancel" },

    { .command = EditSettings, .text = QT_TRANSLATE_NOOP("MainWindow", "Edit Settings...") },
    { .command = SelectNamespaces,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Select Namespaces for TreeView..."),
      .condition = WindowCommands::ProjectOpen },
    { .command = SelectNodeIds,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Select NodeIds for new nodes..."),
      .toolTip = QT_TRANSLATE_NOOP("MainWindow",
                                   "Select a range of numeric identifier that are used for the "
                                   "NodeIds of newly created nodes."),
      .condition = WindowCommands::ProjectOpen },

    { .command = WhatsThis,
      .text = QT_TRANSLATE_NOOP("MainWindow", "What's this"),
      .icon = "helpwhatsthis",
      .shortcut = "Ctrl+H",
      .name = "actWhatsThis" },
    { .command = OpenHandbook,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Open Handbook..."),
      .icon = "helpcontents",
      .shortcut = "F1",
      .name = "actOpenHandbook" },
    { .command = CheckForUpdates, .text = QT_TRANSLATE_NOOP("MainWindow", "Check for Updates...") },
    { .command = About,
      .text = QT_TRANSLATE_NOOP("MainWindow", "About Quorvane..."),
      .whatsThis = QT_TRANSLATE_NOOP("MainWindow", "Shows product information"),
      .name = "actHelpAbout" },

    { .command = Generate,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Generate Namespace"),
      .icon = "gear" },
    { .command = DontGenerate,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Don't Generate Namespace") },
    { .command = ModelSettings,
      .text = QT_TRANSLATE_NOOP("MainWindow", "&Model Settings..."),
      .whatsThis = QT_TRANSLATE_NOOP(
          "MainWindow",
          "Changes the settings of the model. These settings are thefilename, the NamespaceURI and "
          "all project depending settings. If the filename or NamespaceURI changes,a copy of the "
          "model is created. The new settings are used for the current project.") },
    { .command = RemoveModel,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Remove Model..."),
      .whatsThis = QT_TRANSLATE_NOOP("MainWindow",
                                     "Check if model can be removed and remove if there are no "
                                     "references to other models") },
    { .command = UpdateFromFile, .text = QT_TRANSLATE_NOOP("MainWindow", "Update From File...") },
    { .command = CompressNodeIds,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Compress Numeric NodeIds...") },
    { .command = SetColor, .text = QT_TRANSLATE_NOOP("MainWindow", "Set Model Color...") },
    { .command = PublishModel, .text = QT_TRANSLATE_NOOP("MainWindow", "Publish Model...") },
    { .command = ExportXml, .text = QT_TRANSLATE_NOOP("MainWindow", "Export XML") },
    { .command = ExportNodeIds, .text = QT_TRANSLATE_NOOP("MainWindow", "Export NodeIds") },
    { .command = ExportHtml, .text = QT_TRANSLATE_NOOP("MainWindow", "Export HTML...") },
    { .command = LockModel,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Lock Model"),
      .icon = "encrypted",
      .whatsThis = QT_TRANSLATE_NOOP("MainWindow",
                                     "Lock model for editing. If a model is locked, no nodes can "
                                     "be added to the model") },
    { .command = UnlockModel,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Unlock Model"),
      .icon = "unencrypted",
      .whatsThis = QT_TRANSLATE_NOOP("MainWindow",
                                     "Lock model for editing. If a model is locked, no nodes can "
                                     "be added to the model") },
    { .command = SetExtensions,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Set model extensions...") },
    { .command = CheckConsistency,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Check Consistency...") },

    { .command = AddType,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Add New Type"),
      .condition = WindowCommands::ModelLoaded },
    { .command = ModifyType,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Modify Type"),
      .condition = WindowCommands::ModelLoaded },
    { .command = ModifyInstanceDeclaration,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Modify Instance Declaration") },
    { .command = AddInstance,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Add Instance"),
      .condition = WindowCommands::ModelLoaded },
    { .command = ModifyInstance, .text = QT_TRANSLATE_NOOP("MainWindow", "Modify Instance") },
    { .command = CheckChildren,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Add/Remove Children"),
      .condition = WindowCommands::ModelLoaded },
    { .command = AddReferenceType,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Add New ReferenceType") },
    { .command = ModifyReferenceType,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Modify ReferenceType") },
    { .command = AddEnumeratedDataType,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Add New Enumerated DataType") },
    { .command = ModifyEnumeratedDataType,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Modify Enumerated DataType") },
    { .command = AddStructuredDataType,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Add New Structured DataType") },
    { .command = ModifyStructuredDataType,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Modify Structured DataType") },
    { .command = AddUnionDataType,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Add New Union DataType") },
    { .command = ModifyUnionDataType,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Modify Union DataType") },
    { .command = AddOptionSetDataType,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Add New OptionSet DataType") },
    { .command = ModifyOptionSetDataType,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Modify OptionSet DataType") },
    { .command = AddHistoricalConfiguration,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Add HistoricalConfiguration") },
    { .command = ModifyHistoricalConfiguration,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Modify HistoricalConfiguration") },
    { .command = SelectAggregates, .text = QT_TRANSLATE_NOOP("MainWindow", "Select Aggregates") },
    { .command = DeleteNode,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Delete Node"),
      .condition = WindowCommands::ModelLoaded,
      .name = "actDeleteNode" },
    { .command = RecalculateNodeIds,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Recalculate NodeIds"),
      .toolTip = QT_TRANSLATE_NOOP(
          "MainWindow",
          "Creates new NodeIds for the children of the selected node depending on the identifier "
          "type of the selected node. E.g. if the selected node has a string NodeId, the children "
          "will get string NodeIds, too. The identifier will be composed of the identifier of the "
          "node and the browse name of the child. The NodeIds will be updated recursively for all "
          "children.") },
    { .command = AdditionalReferences,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Additional References...") },

    { .command = AddNode,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Add &Node (Advanced)"),
      .toolTip = QT_TRANSLATE_NOOP("MainWindow", "Setting all properties is possible"),
      .condition = WindowCommands::ModelLoaded,
      .name = "actAddNode" },
    { .command = AddReference,
      .text = QT_TRANSLATE_NOOP("MainWindow", "Add &Reference"),
      .condition = WindowCommands::ModelLoaded,
      .name = "actAddReference" },
    { .command = ChangeNode,
      .text = QT_TRANSLATE_NOOP("MainWindow", "&Modify Node (Advanced)"),
      .condition = WindowCommands::ModelLoaded,
      .name = "actChangeNode" },
    { .command = AddArguments, .text = QT_TRANSLATE_NOOP("MainWindow", "Add Arguments") },
};

// The table is fixed at compile time, when no translation is known, so the look-up happens here
// while the actions are made. The result is a copy: a translator has to be installed before the
// constructor runs, as one that comes later does not change the texts of existing actions. A text
// without a translation comes back as it stands in the table.
QString translated(const char *text)
{
    return QCoreApplication::translate("MainWindow", text);
}

/// Tool tips only break their lines in rich text.
QString toolTip(const char *text)
{
    // Counted in characters of the translated text: one of 100 stays plain, one of 101 becomes
    // rich text. The same entry may thus be plain in one language and rich in another.
    constexpr qsizetype longestLine = 100;
    const QString toolTip = translated(text);
    // Escaping keeps an ampersand or an angle bracket in the text from being read as markup. The
    // short text is returned unescaped, since plain text would show the escapes themselves. The
    // long explanation of RecalculateNodeIds takes the first way, the few words of ViewModel the
    // second.
    return toolTip.size() > longestLine ? u"<qt>%1</qt>"_s.arg(toolTip.toHtmlEscaped()) : toolTip;
}

/// While a command is not possible, its keys would reach what has the focus: a tree takes Alt+Left
/// for Left.
void keepKeys(QAction *action, QWidget *window)
{
    // The keeper has the action's keys but no slot, so pressing them does nothing except use up
    // the key press. It copies the keys now: the action must have its shortcut already, and keys
    // given to it later would not be kept. The window owns the keeper.
    auto *keeper = new QShortcut(action->shortcut(), window);
    // Only one of the two may be enabled, because Qt treats keys with two enabled shortcuts as
    // ambiguous and triggers neither action. A new keeper is enabled, which fits an action that is
    // still disabled. For Back this means that the keeper holds Alt+Left at first; when the action
    // is enabled, the signal carries true and the keeper is turned off, and the reverse happens
    // when going back is no longer possible.
    QObject::connect(action, &QAction::enabledChanged, keeper,
                     [keeper](bool isEnabled) { keeper->setEnabled(!isEnabled); });
}

} // namespace

// The actions, their keepers and the group become children of the window, which deletes them. The
// pointers in m_mapActions are therefore valid only as long as the window exists.
WindowCommands::WindowCommands(QWidget *window)
{
    for (const Description &description : descriptions) {
        // Inside the loop this variable hides the method action(), which the code after the loop
        // uses again.
        auto *action = new QAction(translated(description.text), window);
        // Without the test, an entry with no icon would ask for the file :/icons/.png.
        if (description.icon)
            action->setIcon(QIcon(u":/icons/%1.png"_s.arg(QLatin1StringView(description.icon))));
        // Has to come before keepKeys(), which reads the keys back from the action.
        if (description.shortcut)
            action->setShortcut(QKeySequence(QLatin1StringView(description.shortcut)));
        if (description.toolTip)
            action->setToolTip(toolTip(description.toolTip));
        if (description.whatsThis)
            action->setWhatsThis(translated(description.whatsThis));
        action->setCheckable(description.checkable);
        // Needs no test, unlike the others: a null pointer makes an empty string view, and an
        // empty object name is what the action has anyway.
        action->setObjectName(QLatin1StringView(description.name));
        // Lets code that is handed just the action, such as a slot for a menu's triggered(), read
        // the command back from it.
        action->setData(QVariant::fromValue(description.command));
        // Qt makes actions enabled, so this one is turned off until updateAction() finds its
        // condition met and its command connected. keepKeys() starts from this state.
        action->setEnabled(false);
        if (description.shortcut)
            keepKeys(action, window);
        m_mapActions.insert(description.command, action);
    }
    // A QActionGroup is exclusive by default: checking one view unchecks the other two, and the
    // checked one can't be unchecked by another click. The group is filled after the loop because
    // the three actions have to exist by then.
    auto *views = new QActionGroup(window);
    views->addAction(action(ViewModel));
    views->addAction(action(ViewTypes));
    views->addAction(action(ViewExtensions));
}

// Changes the bits of this condition alone and leaves the others as they are. Nothing is derived
// from one condition for another, so a caller must report each that changes, for instance
// ModelLoaded as well as CanGoBack. Reporting the same state twice does no work.
void WindowCommands::setCondition(Condition condition, bool isMet)
{
    // As an example with made-up bits: from 5, which is 4 and 1, meeting 2 gives 5 | 2 = 7, and
    // ending 4 then gives 7 & ~4 = 3.
    const int conditions = isMet ? m_iConditions | condition : m_iConditions & ~condition;
    // exchange() stores the new value and returns the old one for the comparison. Meeting 4 when
    // the value is 5 gives 5 again, and the actions are left alone. The value has to be stored
    // before the loop, as updateAction() works from the stored conditions.
    if (std::exchange(m_iConditions, conditions) == conditions)
        return;
    // Goes through all entries, not just those that name the condition: Generating also decides
    // about commands that need something else.
    for (const Description &description : descriptions)
        updateAction(description.command);
}

// Works the state out from the table, the conditions and m_setConnected, and not from what the
// action was before. It may therefore be called repeatedly and in any order. A command that joins
// m_setConnected has its action enabled with the next call for it.
void WindowCommands::updateAction(Command command) const
{
    // The search compares the command member of the entries and yields a pointer into the table.
    // It is used without a test for the end, so a command passed here must have an entry.
    const auto *description = std::ranges::find(descriptions, command, &Description::command);
    const Condition needed = description->condition;
    // While code is generated, only an entry that asks for Generating is possible, which is
    // Cancel; even New Project with its Always has to wait. With a model loaded, Compile is
    // possible and Cancel is not; once Generating is met the two swap, and they swap back when it
    // ends. Always gets its own comparison, since it stands for no state that could be met.
    const bool isPossible
        = isMet(Generating) ? needed == Generating : needed == Always || isMet(needed);
    // Both have to hold, so a command outside m_setConnected stays disabled whatever the
    // conditions are. When this really changes the action, enabledChanged() goes out and switches
    // the keeper of its keys the other way.
    action(command)->setEnabled(isPossible && m_setConnected.contains(command));
}

#include "moc_windowcommands.cpp"
