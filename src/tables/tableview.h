#pragma once

class AbstractNodeDocumentModel;
class QTreeView;

/// What all views of a document's table need.
namespace TableView {

/// Shows the rows below the model's root, in columns that are wide for texts and narrow for
/// icons. The model stays with its owner.
void setModel(QTreeView *view, AbstractNodeDocumentModel *model);

/// Writes the open cell editor into its row and closes it, and takes selection and focus from the
/// view. A click on a button does not do that for an editor that is a widget around its field.
void commitCell(QTreeView *view);

} // namespace TableView
