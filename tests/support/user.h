#pragma once

#include <QAbstractButton>
#include <QAbstractItemView>
#include <QApplication>
#include <QComboBox>
#include <QDialog>
#include <QFileDialog>
#include <QKeyEvent>
#include <QLineEdit>
#include <QTest>
#include <QTimer>

#include <functional>

/// What users do with widgets, by keys and clicks.
namespace User {

/// Shows a widget as the active window, so that its fields get and lose the focus.
inline void show(QWidget *window)
{
    window->show();
    window->activateWindow();
    QVERIFY(QTest::qWaitForWindowActive(window));
}

/// The widget with that object name, or the first of its class.
template <typename Widget = QWidget>
Widget *field(const QWidget *parent, const char *name = nullptr)
{
    auto *widget = parent->findChild<Widget *>(QString::fromLatin1(name));
    if (!widget)
        qFatal("There is no %s \"%s\".", Widget::staticMetaObject.className(), name ? name : "");
    return widget;
}

/// The button or check box with that text, without the "&" of its shortcut. Hidden ones don't
/// count.
inline QAbstractButton *button(const QWidget *parent, const QString &text)
{
    for (QAbstractButton *button : parent->findChildren<QAbstractButton *>()) {
        if (button->text().remove(u'&') == text && button->isVisibleTo(parent))
            return button;
    }
    qFatal("There is no button \"%s\".", qPrintable(text));
}

/// Whether it reads "&Ok" or "OK".
inline QAbstractButton *okButton(const QDialog *dialog)
{
    for (QAbstractButton *button : dialog->findChildren<QAbstractButton *>()) {
        if (button->text() == u"&Ok")
            return button;
    }
    return button(dialog, QStringLiteral("OK"));
}

/// At the left, where check boxes and radio buttons take clicks, too.
inline void click(QAbstractButton *button)
{
    QTest::mouseClick(button, Qt::LeftButton, {}, QPoint(8, button->height() / 2));
}

inline void click(const QWidget *parent, const QString &buttonText)
{
    click(button(parent, buttonText));
}

/// As slowly as a hand: the press may close a cell, and the rows move before the button is let go.
inline void click(QAbstractItemView *view, const QModelIndex &index)
{
    view->scrollTo(index);
    QCoreApplication::processEvents();
    const QPoint place = (view->visualRect(index) & view->viewport()->rect()).center();
    QTest::mousePress(view->viewport(), Qt::LeftButton, {}, place);
    QCoreApplication::processEvents();
    QTest::mouseRelease(view->viewport(), Qt::LeftButton, {}, place);
}

/// Replaces the text of a field. QTest::keyClicks() knows only ASCII.
inline void type(QWidget *field, const QString &text)
{
    field->setFocus();
    QTest::keyClick(field, Qt::Key_A, Qt::ControlModifier);
    if (text.isEmpty())
        QTest::keyClick(field, Qt::Key_Delete);
    for (const QChar character : text) {
        QKeyEvent press(QEvent::KeyPress, Qt::Key_unknown, Qt::NoModifier, character);
        QApplication::sendEvent(field, &press);
    }
}

/// Into the line edit with that object name, or into the one that is part of such a widget.
inline void type(const QWidget *parent, const char *name, const QString &text)
{
    QWidget *named = field(parent, name);
    type(qobject_cast<QLineEdit *>(named) ? named : field<QLineEdit>(named), text);
}

/// How a field says that its text is not valid.
inline bool isRed(const QWidget *field)
{
    return field->palette().color(QPalette::Text) == Qt::red;
}

/// Opens the list of a combo box and takes an entry.
inline void choose(QComboBox *box, const QString &text)
{
    const int row = box->findText(text);
    QVERIFY2(row >= 0, qPrintable(text));
    box->showPopup();
    box->view()->setCurrentIndex(box->model()->index(row, box->modelColumn()));
    QTest::keyClick(box->view(), Qt::Key_Return);
}

/// While it lives, fills in the next modal dialog of that class. One that stays open is cancelled.
template <typename Dialog = QDialog>
class NextDialog
{
public:
    explicit NextDialog(std::function<void(Dialog *)> answer)
    {
        QObject::connect(&m_timer, &QTimer::timeout, &m_timer, [this, answer] {
            const QPointer dialog = qobject_cast<Dialog *>(QApplication::activeModalWidget());
            if (!dialog)
                return;
            m_timer.stop();
            m_bCame = true;
            answer(dialog);
            if (dialog && dialog->isVisible())
                static_cast<QDialog *>(dialog)->reject();
        });
        m_timer.start(0);
    }

    [[nodiscard]] bool came() const { return m_bCame; }

private:
    QTimer m_timer;
    bool m_bCame = false;
};

/// Answers a file dialog with this file.
inline std::function<void(QFileDialog *)> choosingFile(const QString &path)
{
    return [path](QFileDialog *dialog) {
        field<QLineEdit>(dialog, "fileNameEdit")->setText(path);
        static_cast<QDialog *>(dialog)->accept();
    };
}

/// Presses a button that opens a file dialog, and chooses a file there.
inline void browse(QAbstractButton *button, const QString &path)
{
    const NextDialog<QFileDialog> next(choosingFile(path));
    click(button);
}

} // namespace User
