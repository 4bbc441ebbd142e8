#pragma once

class QBoxLayout;
class QDialog;
class QPushButton;

/// Both captions are in use: "&Ok" and "&Cancel", or "OK" and "Cancel".
enum class ButtonCaptions { WithShortcuts, Plain };

/// Ends a dialog with the buttons that accept and reject it. Returns the one that accepts.
QPushButton *addButtonRow(QDialog *dialog, QBoxLayout *layout,
                          ButtonCaptions captions = ButtonCaptions::WithShortcuts);
