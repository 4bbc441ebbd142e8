/*
 * Shows model rows in a scroll area whose header is a separate widget, laid over the top viewport
 * margin. The heading widths are the shared state of the columns: addHeading() sets their start
 * values, and fitColumns() compares each new row with them and widens the column where needed.
 * Rows added after setFurtherModelsTitle() are also kept in a second list, which decides where the
 * context menu appears. Removing such a row takes it out of both lists before the signal tells the
 * owner.
 */
#include "wizardmodelswidget.h"

#include "widgets/darklabel.h"
#include "wizards/wizardwidgetmodel.h"

#include <QContextMenuEvent>
#include <QCoreApplication>
#include <QLabel>
#include <QLineEdit>
#include <QMenu>
#include <QVBoxLayout>

#include <algorithm>

namespace {

enum LineColumn { CheckColumn, NameColumn, UriColumn };

constexpr int spacing = 2;
constexpr int leastColumnWidth = 150;
/// Between the edge of a field and its text.
constexpr int textIndent = 4;

int textWidth(const QWidget *field, const QString &text)
{
    // Three indents are 12 pixels, so a text 100 pixels wide asks for 112.
    return field->fontMetrics().horizontalAdvance(text) + 3 * textIndent;
}

int neededWidth(const QWidget *field, int column)
{
    // Of the line edits, only the file name claims room for its text. The others return 0 and so
    // take the width of their heading, while a field of another kind asks for its size hint.
    if (const auto *line = qobject_cast<const QLineEdit *>(field))
        return column == NameColumn ? textWidth(line, line->text()) : 0;
    return field->sizeHint().width();
}

/// The URIs get the room that is left over. They may be cut, so that what Next waits for is in
/// sight.
void setColumnWidth(QWidget *field, int column, int width)
{
    if (column == UriColumn)
        field->setMinimumWidth(width);
    else
        field->setFixedWidth(width);
}

} // namespace

WizardModelsWidget::WizardModelsWidget(const QList<TemplateSetVariable> &variables, QWidget *parent)
    : QScrollArea(parent)
    , m_pRowLayout(new QVBoxLayout)
    , m_pHeader(new QHBoxLayout(new QWidget(this)))
{
    setFrameShape(NoFrame);
    setFocusPolicy(Qt::NoFocus);
    setWidgetResizable(true);
    auto *list = new QWidget;
    auto *layout = new QVBoxLayout(list);
    layout->setContentsMargins({});
    layout->setSpacing(spacing);
    layout->addLayout(m_pRowLayout);
    layout->addStretch();
    setWidget(list);

    m_pHeader->setContentsMargins({});
    m_pHeader->setSpacing(spacing);
    m_pHeader->addWidget(new QWidget); // above the check boxes
    addHeading(tr("File name"), tr("Filename of the model"));
    addHeading(tr("Namespace URI"), tr("Unique Recource Identifier of the model"));
    for (const TemplateSetVariable &variable : variables)
        addHeading(variable.shortDescription(), variable.description);
    // Keeps a strip free above the viewport for the header: with a font height of 16 it is 20
    // pixels high.
    setViewportMargins(0, fontMetrics().height() + 2 * spacing, 0, 0);
}

void WizardModelsWidget::addModel(WizardWidgetModel *row)
{
    // The row has to be in the list before fitColumns() runs, because a widened column is applied
    // to the rows in that list, the new one included.
    m_lstRows.append(row);
    if (m_bFurther)
        m_lstAdditionalRows.append(row);
    m_pRowLayout->addWidget(row);
    fitColumns(row);
    row->show();
}

void WizardModelsWidget::setFurtherModelsTitle()
{
    m_pRowLayout->addWidget(new DarkLabel(tr("Choose additional models"), widget()));
    m_bFurther = true;
}

bool WizardModelsWidget::isComplete() const
{
    return std::ranges::all_of(m_lstRows, &WizardWidgetModel::isComplete);
}

void WizardModelsWidget::showRow(WizardWidgetModel *row)
{
    // A row that was just added has no place yet.
    widget()->layout()->activate();
    // Activating the layout can post further layout requests. They are delivered now, since
    // ensureWidgetVisible() scrolls to the geometry that the row has at this moment.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::LayoutRequest);
    ensureWidgetVisible(row);
    row->focusMissingValue();
}

void WizardModelsWidget::showIncompleteRow()
{
    const auto row = std::ranges::find(models(), false, &WizardWidgetModel::isComplete);
    if (row != models().end())
        showRow(*row);
}

/// The header stays in sight above the rows, and follows them sideways.
bool WizardModelsWidget::eventFilter(QObject *watched, QEvent *event)
{
    // QScrollArea filters the events of its widget, and scrolling moves that widget. Taking over
    // its x and width keeps the headings above their columns, while y stays 0.
    if (watched == widget() && (event->type() == QEvent::Move || event->type() == QEvent::Resize))
        m_pHeader->parentWidget()->setGeometry(widget()->x(), 0, widget()->width(),
                                               viewportMargins().top());
    return QScrollArea::eventFilter(watched, event);
}

void WizardModelsWidget::contextMenuEvent(QContextMenuEvent *event)
{
    // The geometry of a row is relative to the scrolled widget, so the click is mapped there and
    // scrolling needs no correction.
    const QPoint place = widget()->mapFromGlobal(event->globalPos());
    const auto row
        = std::ranges::find_if(std::as_const(m_lstAdditionalRows), [&](const QWidget *candidate) {
              return candidate->geometry().contains(place);
          });
    if (row == m_lstAdditionalRows.cend())
        return;
    QMenu menu(this);
    menu.setToolTipsVisible(true);
    menu.addAction(tr("Remove model."))
        ->setToolTip(tr("Removes this model from the view. When this wizard is executed the next "
                        "time, this model will not be shown again."));
    if (menu.exec(event->globalPos()))
        remove(*row);
}

void WizardModelsWidget::addHeading(const QString &text, const QString &whatsThis)
{
    auto *label = new QLabel(text);
    label->setWhatsThis(whatsThis);
    label->setIndent(textIndent);
    // The count before the append is the index of the new column: the blank widget above the check
    // boxes is 0, so the first heading gets 1, which is NameColumn.
    setColumnWidth(label, m_pHeader->count(), qMax(leastColumnWidth, textWidth(this, text)));
    m_pHeader->addWidget(label);
}

/// The header knows the widths. A row that needs more widens the whole column.
void WizardModelsWidget::fitColumns(const WizardWidgetModel *row)
{
    const QList<QWidget *> fields = row->fields();
    for (int column = 0; column < fields.size(); ++column) {
        QWidget *heading = m_pHeader->itemAt(column)->widget();
        const int width = neededWidth(fields.at(column), column);
        // A fixed width sets the minimum width too, so the minimum holds the column width for
        // either kind of column. With a heading at 150, a name that needs 102 gets 150, and one
        // that needs 212 moves the heading and all listed rows to 212.
        if (width <= heading->minimumWidth()) {
            setColumnWidth(fields.at(column), column, heading->minimumWidth());
            continue;
        }
        setColumnWidth(heading, column, width);
        for (const WizardWidgetModel *other : std::as_const(m_lstRows))
            setColumnWidth(other->fields().at(column), column, width);
    }
}

void WizardModelsWidget::remove(WizardWidgetModel *row)
{
    // Both lists drop the row before the signal, so a receiver that asks isComplete() no longer
    // counts it. The object lives until the event loop deletes it, so its file name can still be
    // read below.
    m_lstRows.removeOne(row);
    m_lstAdditionalRows.removeOne(row);
    row->hide();
    row->deleteLater(); // the click came through it
    emit modelRemoved(row->filename());
}

#include "moc_wizardmodelswidget.cpp"
