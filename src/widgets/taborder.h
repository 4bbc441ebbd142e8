#pragma once

class QWidget;

/// Moves a widget with all its parts in front of another one in the tab order. A widget that is
/// added to a finished form would come last.
void moveInTabOrder(QWidget *widget, QWidget *before);

/// Whether Tab, or Shift+Tab, finds another field of the editor behind this one.
[[nodiscard]] bool hasFurtherField(const QWidget *editor, const QWidget *field, bool forward);
