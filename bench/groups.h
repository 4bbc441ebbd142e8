#pragma once

// The groups of benchmarks. Each has a file of its name.

// --- Through the main window, on the large model ---

/// What has a limit: opening the project, clicks in the tree, and OK.
void benchWindow();
/// Edits that reach thousands of nodes or rows.
void benchEdits();
/// Commands for a whole model or the project.
void benchCommands();

// --- Single parts ---

/// Converting, loading and saving the official models.
void benchModelFiles();
/// Comparing and copying NodeIds and values.
void benchValues();
/// Making and deleting nodes and references.
void benchAddressSpace();
/// A new project with all official models, and one with copies of them.
void benchProjects();
/// The C++ headers of the official models.
void benchGeneration();
/// Making and filling the editors of attributes and simple values.
void benchFields();
/// Long lists and all official values in the editor of a variable's value.
void benchValueEditors();
/// Type choosers, and the dialogs that show a tree of nodes.
void benchChoosers();
/// Pages and layout of the graphical view, and long values in the attributes panel.
void benchViews();
