#pragma once

class QBoxLayout;
class QDialog;
class QPushButton;

/// Ends a dialog with the buttons that accept and reject it. Returns the one that accepts.
QPushButton *addButtonRow(QDialog *dialog, QBoxLayout *layout);
