#pragma once

#include "app/mainwindow.h"
#include "app/outputedit.h"
#include "app/windowstyle.h"
#include "documents/abstractnodedocument.h"
#include "documents/childrentable.h"
#include "support/messages.h"
#include "support/usertable.h"

#include <QDockWidget>
#include <QMenu>
#include <QMenuBar>
#include <QToolButton>

/// Somebody in front of a new main window, who has only keys and a mouse, and knows things only by
/// the texts on the screen. What cannot be found there ends the test.
class Engineer
{
public:
    /// The screen of the tests is small, and the paths to the types are long.
    Engineer()
    {
        QApplication::setStyle(new WindowStyle); // as the program does
        window.resize(1920, 1200);
        User::show(&window);
        window.resizeDocks({ User::field<QDockWidget>(&window, "dwInformationModel") }, { 500 },
                           Qt::Horizontal);
    }

    QString output() const { return User::field<OutputEdit>(&window)->toPlainText(); }

    /// An entry of a menu of the menu bar.
    void run(const QString &menu, const QString &entry)
    {
        User::show(&window);
        QMenuBar *bar = window.menuBar();
        const QPoint place = bar->actionGeometry(action(bar, menu)).center();
        QTest::mouseMove(bar, place); // a menu takes no click of a mouse that never moved
        QTest::mouseClick(bar, Qt::LeftButton, {}, place);
        chooseInMenu(entry);
    }

    void press(Qt::Key key, Qt::KeyboardModifiers modifiers = {})
    {
        User::show(&window);
        QTest::keyClick(&window, key, modifiers);
    }

    /// Clicks down a path such as "Objects/Server".
    void select(const QString &path)
    {
        User::show(&window);
        QPersistentModelIndex row = nodeTree()->rootIndex();
        for (const QString &name : path.split(u'/')) {
            if (row != nodeTree()->rootIndex() && !nodeTree()->isExpanded(row))
                QTest::keyClick(nodeTree(), Qt::Key_Right);
            QCoreApplication::processEvents(); // the column widens for the new rows
            row = rowBelow(nodeTree(), row, name);
            User::click(nodeTree(), row);
            if (nodeTree()->currentIndex() != row)
                qFatal("A click does not select \"%s\".", qPrintable(name));
        }
    }

    /// An entry of the context menu of a node.
    void runOnNode(const QString &path, const QString &entry)
    {
        select(path);
        runOnCurrentRow(nodeTree(), entry);
    }

    /// The same for a model in the tree of the project.
    void runOnModel(const QString &model, const QString &entry)
    {
        User::show(&window);
        auto *tree = User::field<QTreeView>(&window, "tvProject");
        const QModelIndex models = tree->model()->index(0, 0, tree->model()->index(0, 0));
        User::click(tree, rowBelow(tree, models, model));
        runOnCurrentRow(tree, entry);
    }

    AbstractNodeDocument *document() const
    {
        QCoreApplication::processEvents();
        for (AbstractNodeDocument *document : window.findChildren<AbstractNodeDocument *>()) {
            if (document->isVisible())
                return document;
        }
        qFatal("No document is shown.");
    }

    /// Unfolds a page of the document.
    void openPage(const QString &title) const
    {
        for (QToolButton *button : document()->findChildren<QToolButton *>()) {
            if (button->accessibleName() == title && !button->isChecked())
                User::click(button);
        }
    }

    /// Types into a field of the document, or into a part of it, and leaves it.
    void fill(const char *name, const QString &text, const char *part = nullptr)
    {
        User::show(&window);
        QWidget *field = User::field(document(), name);
        if (part)
            field = User::field(field, part);
        while (field->focusProxy())
            field = field->focusProxy();
        if (!field->isVisible() || !field->isEnabled())
            qFatal("The field \"%s\" is out of reach.", name);
        User::type(field, text);
        if (QWidget *completions = QApplication::activePopupWidget())
            QTest::keyClick(completions, Qt::Key_Escape);
        User::show(&window);
        QTest::keyClick(field, Qt::Key_Tab);
    }

    void click(const QString &button) const { User::click(document(), button); }

    ChildrenTable *table() const { return User::field<ChildrenTable>(document()); }

    /// Fills in the empty row at the end of the table, column by column, and returns it.
    QModelIndex addRow(const QMap<int, QString> &cells) const
    {
        const int row = table()->model()->rowCount(table()->rootIndex()) - 1;
        for (const auto &[column, text] : cells.asKeyValueRange())
            User::enter(table(), User::cell(table(), row, column), text);
        return User::cell(table(), row);
    }

    static QModelIndex rowBelow(const QTreeView *tree, const QModelIndex &parent,
                                const QString &text)
    {
        QStringList others;
        for (int position = 0; position < tree->model()->rowCount(parent); ++position) {
            const QModelIndex row = tree->model()->index(position, 0, parent);
            if (row.data() == text)
                return row;
            others.append(row.data().toString());
        }
        qFatal("There is no row \"%s\" among: %s", qPrintable(text), qPrintable(others.join(u' ')));
    }

    MainWindow window;
    Messages messages;

private:
    QTreeView *nodeTree() const { return User::field<QTreeView>(&window, "tvInformationModel"); }

    static QAction *action(const QWidget *menu, const QString &text)
    {
        for (QAction *entry : menu->actions()) {
            if (entry->text().remove(u'&') == text && entry->isVisible() && entry->isEnabled())
                return entry;
        }
        qFatal("The menu does not offer \"%s\".", qPrintable(text));
    }

    static void chooseInMenu(const QString &entry)
    {
        auto *menu = qobject_cast<QMenu *>(QApplication::activePopupWidget());
        if (!menu)
            qFatal("No menu has opened for \"%s\".", qPrintable(entry));
        QTest::mouseClick(menu, Qt::LeftButton, {},
                          menu->actionGeometry(action(menu, entry)).center());
    }

    static void runOnCurrentRow(const QTreeView *tree, const QString &entry)
    {
        const QPoint place
            = (tree->visualRect(tree->currentIndex()) & tree->viewport()->rect()).center();
        QContextMenuEvent event(QContextMenuEvent::Mouse, place,
                                tree->viewport()->mapToGlobal(place));
        // Queued, because a menu may run an event loop of its own.
        QObject hand;
        QMetaObject::invokeMethod(
            &hand, [&entry] { chooseInMenu(entry); }, Qt::QueuedConnection);
        QApplication::sendEvent(tree->viewport(), &event);
        QCoreApplication::sendPostedEvents(&hand);
    }
};
