/*
 * Builds the common layouts of input fields, marks wrong text in them, and evens out how they show
 * and return text. The verdict on a text is kept in dynamic properties of its line edit:
 * showValidity() and showFault() write them, and wrongFields(), faultOf() and reportOf() read them
 * later. So a form can collect and report wrong fields without knowing what checked them.
 */
#include "fieldstyle.h"

#include <QAbstractItemView>
#include <QComboBox>
#include <QDir>
#include <QFormLayout>
#include <QHBoxLayout>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QPushButton>

#include <limits>

static constexpr char wrongTextProperty[] = "hasWrongText";
static constexpr char faultProperty[] = "fault";

QHBoxLayout *FieldStyle::layOutRow(QWidget *field, std::initializer_list<QWidget *> parts)
{
    auto *row = new QHBoxLayout(field);
    row->setContentsMargins({});
    row->setSpacing(spacing);
    for (QWidget *part : parts)
        row->addWidget(part);
    return row;
}

QFormLayout *FieldStyle::layOutForm(QWidget *field)
{
    auto *form = new QFormLayout(field);
    form->setContentsMargins({});
    form->setVerticalSpacing(spacing);
    return form;
}

QPushButton *FieldStyle::newDialogButton()
{
    constexpr int widest = 40;
    auto *button = new QPushButton(QPushButton::tr("..."));
    button->setMaximumWidth(widest);
    // In a dialog, Enter could otherwise press this button.
    button->setAutoDefault(false);
    return button;
}

void FieldStyle::setTextColor(QWidget *field, const QColor &color)
{
    QPalette palette; // a widget takes only the roles that were set
    if (color.isValid())
        palette.setBrush(QPalette::Text, color);
    field->setPalette(palette);
}

void FieldStyle::showValidity(QLineEdit *field, bool valid)
{
    field->setProperty(wrongTextProperty, !valid);
    setTextColor(field, valid ? QColor() : QColor(Qt::red));
}

void FieldStyle::showFault(QLineEdit *field, const QString &fault)
{
    // A field that never had a fault has no such property, which reads as an empty string. So an
    // empty fault changes nothing there.
    if (field->property(faultProperty).toString() == fault)
        return;
    showValidity(field, fault.isEmpty());
    field->setProperty(faultProperty, fault);
    field->setToolTip(fault);
}

void FieldStyle::showRequired(QLineEdit *field, bool required)
{
    field->setPlaceholderText(required ? QLineEdit::tr("Required") : QString());
}

void FieldStyle::showFolderOf(QLineEdit *name, const QString &path)
{
    const QDir folder = QFileInfo(path).dir();
    // A bare name is not blamed for a missing folder. With the name "sub/a.txt" and the path
    // "/data/sub/a.txt", the folder "/data/sub" has to exist.
    const bool isWrong = name->text().contains(u'/') && !folder.exists();
    showFault(name,
              isWrong ? QLineEdit::tr("The folder %1 does not exist.").arg(folder.path())
                      : QString());
}

QAbstractItemView *FieldStyle::tableOf(const QObject *editor)
{
    // An item view makes its editors children of the viewport, which is itself a child of the
    // view.
    const QObject *viewport = editor->parent();
    return viewport ? qobject_cast<QAbstractItemView *>(viewport->parent()) : nullptr;
}

/// What the editor of a table's cell is for; empty for a field that stands in none.
static QString titleOfCell(const QWidget *field)
{
    // tableOf() knows only the editor itself, so this climbs from a part of it until the editor is
    // reached. Outside of tables it runs out of parents and ends with null.
    while (field && !FieldStyle::tableOf(field))
        field = field->parentWidget();
    return field ? field->accessibleName() : QString();
}

QString FieldStyle::faultOf(const QLineEdit *field)
{
    const QString fault = field->property(faultProperty).toString();
    return fault.isEmpty() ? QLineEdit::tr("\"%1\" is not valid here.").arg(field->text()) : fault;
}

QString FieldStyle::reportOf(const QLineEdit *field)
{
    const QString title = titleOfCell(field);
    return title.isEmpty() ? faultOf(field) : QLineEdit::tr("%1: %2").arg(title, faultOf(field));
}

QList<QLineEdit *> FieldStyle::wrongFields(const QWidget *editor)
{
    QList<QLineEdit *> fields = editor->findChildren<QLineEdit *>();
    fields.removeIf([editor](const QLineEdit *field) { return !field->isVisibleTo(editor); });
    // findChildren() does not include the editor itself. It is added after the test for
    // visibility, which is meant for its parts.
    if (const auto *field = qobject_cast<const QLineEdit *>(editor))
        fields.append(const_cast<QLineEdit *>(field));
    // setText() clears the modified flag, so a wrong text that the program put there is not
    // listed, even if it is red.
    fields.removeIf([](const QLineEdit *field) {
        return !field->isModified() || !field->property(wrongTextProperty).toBool();
    });
    return fields;
}

QFont FieldStyle::fixedFont()
{
    QFont font(QStringLiteral("Courier"), 10);
    font.setFixedPitch(true);
    font.setStyleHint(QFont::Monospace);
    return font;
}

void FieldStyle::showText(QLineEdit *edit, const QString &text)
{
    edit->setText(text);
    // setText() leaves the cursor at the end, and a long text would be scrolled there.
    if (!edit->hasFocus())
        edit->setCursorPosition(0);
}

QString FieldStyle::enteredName(const QLineEdit *edit)
{
    // A text set by the program keeps its blanks, so a name that nobody edited comes back
    // unchanged.
    return edit->isModified() ? edit->text().trimmed() : edit->text();
}

QString FieldStyle::exactText(const QPlainTextEdit *edit)
{
    // The raw text separates paragraphs with U+2029, and lines within a paragraph with U+2028.
    QString text = edit->document()->toRawText();
    return text.replace(QChar::ParagraphSeparator, u'\n').replace(QChar::LineSeparator, u'\n');
}

void FieldStyle::allowLongText(QLineEdit *edit)
{
    edit->setMaxLength(std::numeric_limits<int>::max());
}

void FieldStyle::fitListToEntries(QComboBox *box)
{
    fitListToEntries(box->view());
}

void FieldStyle::fitListToEntries(QAbstractItemView *list)
{
    const int scrollBar = list->style()->pixelMetric(QStyle::PM_ScrollBarExtent);
    // Without the width of the scroll bar, the bar would cover the ends of the longest entries.
    list->setMinimumWidth(list->sizeHintForColumn(0) + scrollBar);
}
