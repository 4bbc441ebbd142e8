#pragma once

#include <QColor>
#include <QList>

class QAbstractItemView;
class QComboBox;
class QFont;
class QFormLayout;
class QHBoxLayout;
class QLineEdit;
class QPlainTextEdit;
class QPushButton;
class QWidget;

/// What makes all input fields look and act alike.
namespace FieldStyle {

/// Between the parts of one field.
constexpr int spacing = 2;

/// Makes a row without margins the layout of a field.
QHBoxLayout *layOutRow(QWidget *field, std::initializer_list<QWidget *> parts);
/// The same for a field of several labelled rows.
QFormLayout *layOutForm(QWidget *field);
/// The narrow "..." button that opens a dialog. A layout takes it over.
[[nodiscard]] QPushButton *newDialogButton();

/// Without a valid color the text follows the theme again.
void setTextColor(QWidget *field, const QColor &color);
/// Text that is not valid is red.
void showValidity(QLineEdit *field, bool valid);
/// The same for a field that can say why: the fault is a sentence, empty for a valid text. It is
/// the tool tip, too.
void showFault(QLineEdit *field, const QString &fault);
/// For a field that a button waits for: says so while it is empty.
void showRequired(QLineEdit *field, bool required);
/// For the name of a file with that path: it may begin with folders, which have to exist.
void showFolderOf(QLineEdit *name, const QString &path);
/// Why the text of a wrong field is not taken, as a sentence.
[[nodiscard]] QString faultOf(const QLineEdit *field);
/// The same for where the field is not seen: in a table it begins with what the cell is for.
[[nodiscard]] QString reportOf(const QLineEdit *field);
/// Those in sight whose text the user edited, and left not valid: the widget itself, or parts of
/// it.
[[nodiscard]] QList<QLineEdit *> wrongFields(const QWidget *editor);

/// The table in which the editor of a cell stands. Null for any other widget.
[[nodiscard]] QAbstractItemView *tableOf(const QObject *editor);

/// For texts of several lines whose layout matters.
[[nodiscard]] QFont fixedFont();
/// Sets the text so that its beginning is seen, unless the user is in the field.
void showText(QLineEdit *edit, const QString &text);
/// Of a name or URI: what the user typed or pasted counts without blanks and line ends around it.
[[nodiscard]] QString enteredName(const QLineEdit *edit);
/// Unlike toPlainText(), keeps no-break spaces.
[[nodiscard]] QString exactText(const QPlainTextEdit *edit);
/// A line edit cuts its text at 32,767 characters unless it is told otherwise.
void allowLongText(QLineEdit *edit);
/// Lets the list of a narrow box show its entries whole. Call it before the list opens.
void fitListToEntries(QComboBox *box);
void fitListToEntries(QAbstractItemView *list);

} // namespace FieldStyle
