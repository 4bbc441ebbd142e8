/*
 * Makes a few random edits in a node's form, takes them back in reverse order, confirms, and
 * expects the nodes to be as before. Each edit returns an Opposite, a function that undoes it
 * through the same widgets and tells whether the former state is shown again; an empty one means
 * that nothing was edited. stepsIn() only builds the list of steps, which its caller runs one at a
 * time. They share m_before, m_lstOpposites and m_bTakenBack, so they have to run in the given
 * order, and the form must live as long as they do.
 */
#include "secondthoughts.h"

#include "dialogs/node/dialogaddoptional.h"
#include "dice.h"
#include "documents/abstractnodedocument.h"
#include "documents/formfields.h"
#include "hands.h"
#include "journal.h"
#include "support/browsing.h"
#include "support/usertable.h"
#include "tables/definitionmodel.h"

#include <memory>

using namespace Qt::StringLiterals;

namespace {

/// What takes the text: a line edit, a list or a check box. Null when there is none.
QWidget *inputOf(QWidget *editor)
{
    if (!editor || qobject_cast<QLineEdit *>(editor) || qobject_cast<QCheckBox *>(editor))
        return editor;
    auto *box = qobject_cast<QComboBox *>(editor);
    box = box ? box : editor->findChild<QComboBox *>();
    // A list that cannot be typed into is used as it is. An editable one goes on to the line edit
    // inside it, and is typed into like any text.
    if (box && !box->isEditable())
        return box;
    auto *text = editor->findChild<QLineEdit *>(u"text"_s); // beside the locale
    return text ? text : editor->findChild<QLineEdit *>();
}

QString textOf(const QWidget *input)
{
    if (const auto *box = qobject_cast<const QComboBox *>(input))
        return box->currentText();
    if (const auto *box = qobject_cast<const QCheckBox *>(input))
        return box->isChecked() ? u"true"_s : u"false"_s;
    // Read as a property, so that the widget's class does not matter. One without such a property
    // gives an empty text.
    return input->property("text").toString();
}

QStringList otherEntries(const QComboBox *box)
{
    QStringList texts;
    for (int row = 0; row < box->count(); ++row) {
        if (row != box->currentIndex() && box->model()->index(row, 0).flags() & Qt::ItemIsEnabled)
            texts.append(box->itemText(row));
    }
    return texts;
}

void enterText(QWidget *input, const QString &text)
{
    // Also guards the check box below: its text differs here, so a single press of Space brings
    // the wanted state.
    if (textOf(input) == text)
        return;
    auto *box = qobject_cast<QComboBox *>(input);
    // A text that the list does not offer is not entered at all. Callers notice by comparing
    // textOf() afterwards.
    if (box && otherEntries(box).contains(text))
        User::choose(box, text);
    else if (qobject_cast<QCheckBox *>(input))
        QTest::keyClick(input, Qt::Key_Space);
    else if (!box)
        User::type(input, text);
    // An open list of completions would count as the active popup, and the next input would go
    // there.
    if (QWidget *completions = QApplication::activePopupWidget())
        completions->hide();
}

bool isEditable(const QModelIndex &cell)
{
    return cell.flags().testFlags(Qt::ItemIsEditable | Qt::ItemIsEnabled);
}

/// Those of a row, and of its attributes that other ones depend on.
QList<QPersistentModelIndex> editableCells(const QModelIndex &row)
{
    // Compared with the titles shown in the first column of the rows below; the value stands in
    // the column beside it.
    static const QStringList attributes{ u"NamespaceIndex"_s, u"ReferenceType"_s, u"ValueRank"_s };
    const QAbstractItemModel *model = row.model();
    QList<QPersistentModelIndex> cells;
    for (int column = 0; column < model->columnCount(); ++column)
        cells.append(row.siblingAtColumn(column));
    for (int position = 0; position < model->rowCount(row); ++position) {
        const QModelIndex title = model->index(position, 0, row);
        if (attributes.contains(title.data().toString()))
            cells.append(title.siblingAtColumn(1));
    }
    cells.removeIf([](const QModelIndex &cell) { return !isEditable(cell); });
    return cells;
}

/// All below the index, each before those that stand below it.
QList<QPersistentModelIndex> allRows(const QAbstractItemModel *model, const QModelIndex &parent)
{
    QList<QPersistentModelIndex> rows;
    // For A with the children A1 and A2, followed by B, this gives A, A1, A2, B.
    // tickOptionalPart() relies on this order being the same when its dialog opens again.
    for (int position = 0; position < model->rowCount(parent); ++position) {
        rows.append(model->index(position, 0, parent));
        rows += allRows(model, rows.last());
    }
    return rows;
}

bool isTicked(const QModelIndex &row)
{
    // A partly ticked box counts as ticked, and a row without a box as unticked.
    return row.data(Qt::CheckStateRole).toInt() != Qt::Unchecked;
}

void pressBox(QTreeView *view, const QModelIndex &row)
{
    // A click only reaches a row that is in view, and the key goes to the row that was clicked.
    view->scrollTo(row);
    User::click(view, row);
    QTest::keyClick(view, Qt::Key_Space);
}

} // namespace

SecondThoughts::SecondThoughts(Dice &dice, Hands &hands, Journal &journal)
    : m_dice(dice)
    , m_hands(hands)
    , m_journal(journal)
{}

QList<std::function<void()>> SecondThoughts::stepsIn(AbstractNodeDocument *document)
{
    auto *form = User::field<NodeForm>(document);
    const auto begin = [this, form] {
        m_journal.step(u"try something"_s);
        // editAnything() passes over fields that are not visible, so the pages have to be opened
        // first.
        form->toolBox->setVisiblePages({ true, true, true, true, true });
        m_before = nodeRecords();
        m_lstOpposites.clear();
        m_bTakenBack = true;
    };
    const auto edit = [this, form] {
        // An edit that found nothing to do returns an empty function and is not kept, so there may
        // be fewer opposites than edits.
        if (const Opposite opposite = editAnything(form))
            m_lstOpposites.append(opposite);
    };
    const auto takeBack = [this] {
        // The last edit is undone first, since a later one may build on an earlier one. A single
        // failure is remembered until the next start, while the other edits are still taken back.
        if (!m_lstOpposites.isEmpty() && !m_lstOpposites.takeLast()())
            m_bTakenBack = false;
    };
    const auto confirm = [this, form] {
        // OK is only pressed when every edit was taken back, as otherwise a real change would be
        // stored. In the other case Cancel has to leave the nodes as they were, and compare()
        // checks that too.
        m_hands.click(m_bTakenBack && form->okButton->isEnabled() ? form->okButton
                                                                  : form->cancelButton);
    };
    QList<std::function<void()>> steps{ begin };
    const int edits = 1 + m_dice.below(3);
    // With two edits the list is begin, edit, edit, takeBack, takeBack, confirm and compare, seven
    // steps in all.
    steps.insert(steps.size(), edits, edit);
    steps.insert(steps.size(), edits, takeBack);
    return steps << confirm << [this, document] { compare(document); };
}

void SecondThoughts::compare(const AbstractNodeDocument *document)
{
    const QString loss = firstLoss(m_before, nodeRecords());
    if (!loss.isEmpty())
        m_journal.fault("All was taken back, and yet this changed: "_L1 + loss);
    else if (document->modified())
        m_hands.click(User::field<QAbstractButton>(document, "cancelButton"));
}

// --- Fields ---

SecondThoughts::Opposite SecondThoughts::editAnything(NodeForm *form)
{
    QList<QWidget *> fields{ form->name,          form->typeDefinition, form->dataType,
                             form->valueRank,     form->referenceType,  form->modellingRule,
                             form->nodeNamespace, form->parentNode };
    // Repeated entries raise the odds. With all fields usable there are 8 + 6 + 3 = 17, so the
    // table is drawn 6 times in 17, the button for optional parts 3 times and each other field
    // once.
    fields.insert(0, 6, form->childrenTable);
    fields.insert(0, 3, form->optionalButton);
    fields.removeIf(
        [](const QWidget *field) { return !field->isVisible() || !field->isEnabled(); });
    QWidget *field = m_dice.oneOf(fields);
    if (!field)
        return {};
    if (field == form->childrenTable)
        return m_dice.percent(40) ? removeRow(form->childrenTable)
                                  : changeCell(form->childrenTable);
    if (field == form->parentNode)
        return changeParent(form->parentNode);
    return field == form->optionalButton ? tickOptionalPart(form->optionalButton)
                                         : changeField(field);
}

SecondThoughts::Opposite SecondThoughts::changeField(QWidget *field)
{
    QWidget *input = inputOf(field);
    if (!input)
        return {};
    // Has to be read before the edit, since it is what the opposite enters again.
    const QString former = textOf(input);
    enterAnother(input);
    // Leaving the field with Tab ends the input, both here and when it is taken back.
    QTest::keyClick(input, Qt::Key_Tab);
    return [this, field, input, former] {
        m_journal.step(u"back to \"%1\" in %2"_s.arg(former, field->objectName()));
        enterText(input, former);
        QTest::keyClick(input, Qt::Key_Tab);
        return textOf(input) == former;
    };
}

void SecondThoughts::enterAnother(QWidget *input)
{
    if (auto *box = qobject_cast<QComboBox *>(input)) {
        // Empty when the list has no other enabled entry. The field then stays as it is, and its
        // opposite finds nothing to do.
        const QString other = m_dice.oneOf(otherEntries(box));
        if (other.isEmpty())
            return;
        m_journal.step(u"choose \"%1\" in place of \"%2\""_s.arg(other, textOf(input)));
        enterText(input, other);
    } else if (qobject_cast<QCheckBox *>(input)) {
        m_journal.step(u"tick"_s);
        QTest::keyClick(input, Qt::Key_Space);
    } else {
        m_hands.use(input);
    }
    if (QWidget *completions = QApplication::activePopupWidget())
        completions->hide();
}

SecondThoughts::Opposite SecondThoughts::changeParent(DialogWidgetParent *field)
{
    // Becomes null if the node is deleted in the meantime, where a plain pointer would dangle.
    const QPointer former = field->parentNode();
    auto *browse = field->findChild<QAbstractButton *>();
    if (!former || !browse->isEnabled())
        return {};
    // Has to exist before the click below, which does not return until the dialog is closed.
    const User::NextDialog<> next([this, former](QDialog *dialog) {
        auto *view = User::field<QTreeView>(dialog);
        // A child without a rule may hang inside a type, and is offered objects only.
        if (!qobject_cast<UaInformationModel *>(view->model())->provideRow(former).isValid())
            return User::click(dialog, u"Cancel"_s);
        QModelIndex row;
        // Tries up to 20 random rows for one that can be chosen. If none is found, the parent may
        // stay the same, and the opposite then returns true at once.
        for (int attempt = 0; attempt < 20 && !row.flags().testFlag(Qt::ItemIsEnabled); ++attempt)
            row = m_hands.anyIndex(view);
        m_journal.step("choose the parent "_L1 + row.data().toString());
        User::click(view, row);
        User::click(dialog, u"OK"_s);
    });
    m_hands.click(browse);
    return [this, field, browse, former] {
        if (field->parentNode() == former)
            return true;
        m_journal.step("back to the parent "_L1 + former->browseName().name());
        const User::NextDialog<> again(User::picking(former));
        m_hands.click(browse);
        return field->parentNode() == former;
    };
}

SecondThoughts::Opposite SecondThoughts::tickOptionalPart(QAbstractButton *button)
{
    // Filled while the dialog is open and read by the opposite long after this method has
    // returned, so both share its ownership.
    const auto before = std::make_shared<QList<bool>>();
    const User::NextDialog<DialogAddOptional> next([this, before](QDialog *dialog) {
        auto *view = User::field<QTreeView>(dialog);
        QList<QPersistentModelIndex> rows = allRows(view->model(), {});
        // Taken from all rows, before those without a box are dropped below. The opposite compares
        // by position and needs an entry for each row.
        std::ranges::transform(rows, std::back_inserter(*before), isTicked);
        rows.removeIf(
            [](const QModelIndex &row) { return !row.flags().testFlag(Qt::ItemIsUserCheckable); });
        if (const QModelIndex row = m_dice.oneOf(rows); row.isValid()) {
            m_journal.step("tick or untick "_L1 + row.data().toString());
            pressBox(view, row);
        }
        User::click(dialog, u"OK"_s);
    });
    m_hands.click(button);
    if (!next.came())
        return {};
    return [this, button, before] {
        // Stays false when the dialog does not come up again.
        bool isRestored = false;
        const User::NextDialog<DialogAddOptional> again([&](QDialog *dialog) {
            m_journal.step(u"tick what was ticked"_s);
            auto *view = User::field<QTreeView>(dialog);
            const QList<QPersistentModelIndex> rows = allRows(view->model(), {});
            // With another number of rows the positions no longer fit, and nothing is pressed.
            isRestored = rows.size() == before->size();
            for (qsizetype i = 0; isRestored && i < rows.size(); ++i) {
                // Two presses are allowed, as one may lead from partly to fully ticked, which
                // isTicked() takes for the same. The first row that cannot be restored ends the
                // outer loop.
                for (int presses = 0; presses < 2 && isTicked(rows[i]) != before->at(i); ++presses)
                    pressBox(view, rows[i]);
                isRestored = isTicked(rows[i]) == before->at(i);
            }
            User::click(dialog, u"OK"_s);
        });
        m_hands.click(button);
        return isRestored;
    };
}

// --- Tables ---

SecondThoughts::Opposite SecondThoughts::changeCell(QTreeView *table)
{
    const int entries = table->model()->rowCount(table->rootIndex()) - 1; // the last row is empty
    // Persistent, because the opposite uses the cell after other edits may have moved its row.
    const QPersistentModelIndex cell = entries < 1
        ? QPersistentModelIndex()
        : m_dice.oneOf(editableCells(User::cell(table, m_dice.below(entries))));
    const QString shown = cell.data().toString();
    QWidget *input = cell.isValid() ? inputOf(User::openCell(table, cell)) : nullptr;
    if (!input || shown.isEmpty())
        return {};
    const QString former = textOf(input); // a list may say more than the cell
    m_journal.step(u"another text than \"%1\" in row %2"_s.arg(shown, User::rowText(cell)));
    enterAnother(input);
    if (table->focusWidget())
        User::pressEnter(table);
    return [this, table, cell, shown, former] {
        // The last comparison is needed where the editor's text is longer than the cell's. If the
        // list says "Int32 (i=6)" and the cell "Int32", enter() compares the cell with the longer
        // text and returns false, although the cell is as it was.
        return cell.data() == shown || enter(table, cell, former) || cell.data() == shown;
    };
}

bool SecondThoughts::enter(QTreeView *table, const QModelIndex &cell, const QString &text)
{
    // The given index may be a plain one, which is no longer valid once entering the text adds or
    // moves rows.
    const QPersistentModelIndex guard = cell;
    // A cell that already shows the text needs no input. One whose row is gone counts as a
    // failure.
    if (cell.data() == text || !cell.isValid())
        return cell.isValid();
    m_journal.step(u"enter \"%1\" in place of \"%2\""_s.arg(text, cell.data().toString()));
    QWidget *input = isEditable(cell) ? inputOf(User::openCell(table, cell)) : nullptr;
    if (!input)
        return false;
    enterText(input, text);
    if (table->focusWidget())
        User::pressEnter(table);
    return guard.data() == text;
}

SecondThoughts::Opposite SecondThoughts::removeRow(QTreeView *table)
{
    auto *model = qobject_cast<AbstractNodeDocumentModel *>(table->model());
    // The count includes the empty last row, so 4 rows mean 3 entries, and the empty row is not
    // chosen for removal.
    const int entries = model->childrenCount() - 1;
    if (entries < 1)
        return {};
    const int position = m_dice.below(entries);
    const QModelIndex row = User::cell(table, position);
    // The icon that removes a row stands in the last of the small columns. Rows without it cannot
    // be removed.
    const QModelIndex icon = row.siblingAtColumn(model->smallColumns().constLast());
    if (icon.data(Qt::DecorationRole).isNull())
        return {};
    // Collected before the click, after which the row and its texts are gone.
    QStringList texts;
    for (int column = 0; column < model->columnCount(); ++column)
        texts.append(row.siblingAtColumn(column).data().toString());
    m_journal.step("remove the row "_L1 + texts.join(u'|'));
    User::click(table, icon);
    // From 4 rows a removal leaves 3, which equals the entries counted before. If there are still
    // more, the row was kept and there is nothing to take back.
    if (model->childrenCount() > entries)
        return [] { return true; }; // a question may have come
    const bool isOrdered = qobject_cast<DefinitionModel *>(model);
    return [this, table, model, texts, position, isOrdered] {
        if (!typeRow(table, texts))
            return false;
        // The order of fields and entries means something, and a new row comes last.
        const int upIcon = model->smallColumns().at(DefinitionModel::Up);
        // The new row stands just above the empty one. With 4 rows and the former position 0 it is
        // at 2, and clicks on the rows 2 and 1 bring it up to 0.
        for (int last = model->childrenCount() - 2; isOrdered && last > position; --last)
            User::click(table, User::cell(table, last, upIcon));
        return true;
    };
}

/// Into the empty row.
bool SecondThoughts::typeRow(QTreeView *table, const QStringList &texts)
{
    // Persistent, since filling the row turns it into an entry and a new empty row may follow it.
    const QPersistentModelIndex row
        = User::cell(table, table->model()->rowCount(table->rootIndex()) - 1);
    bool isTaken = true;
    for (int column = 0; column < texts.size(); ++column) {
        // Whether a cell can be edited is asked only when its turn comes, as the texts entered to
        // its left may decide that.
        const QModelIndex cell = row.sibling(row.row(), column);
        if (!texts.at(column).isEmpty() && isEditable(cell))
            isTaken = enter(table, cell, texts.at(column)) && isTaken;
    }
    return isTaken;
}
