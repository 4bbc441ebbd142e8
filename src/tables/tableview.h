#pragma once

class AbstractNodeDocumentModel;
class QTreeView;

/// What all views of a document's table need.
namespace TableView {

/// Shows the rows below the model's root, in columns that are wide for texts and narrow for
/// icons. The model stays with its owner.
void setModel(QTreeView *view, AbstractNodeDocumentModel *model);

/// Writes the open cell editor into its row and closes it, and takes selection and focus from the
/// view. For OK and Save: a shortcut, or a button that takes no focus, leaves the cell open.
void commitCell(QTreeView *view);

} // namespace TableView
