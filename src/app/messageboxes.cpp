/*
 * Turns a UserMessage into a modal QMessageBox and the clicked button back into an answer. One
 * table serves both directions, so show() adds the buttons from it and looks up the result in it.
 * A result that the table doesn't know counts as the harmless answer.
 */
#include "messageboxes.h"

#include "widgets/arrowcursor.h"

#include <QApplication>
#include <QCheckBox>
#include <QKeyEvent>
#include <QMessageBox>
#include <QPushButton>

namespace {

using Answer = UserMessage::Answer;

// An answer without an entry here gets no button. The closedAnswer of a message must have one,
// because show() uses the entry it finds without a check.
constexpr std::pair<Answer, QMessageBox::StandardButton> buttons[]{
    { Answer::Ok, QMessageBox::Ok },           { Answer::Yes, QMessageBox::Yes },
    { Answer::No, QMessageBox::No },           { Answer::Save, QMessageBox::Save },
    { Answer::Discard, QMessageBox::Discard }, { Answer::Abort, QMessageBox::Abort },
    { Answer::Ignore, QMessageBox::Ignore },   { Answer::Cancel, QMessageBox::Cancel },
};

/// A letter alone answers nothing: it may belong to a word that somebody is typing when the box
/// comes. With Alt it does.
class Box final : public QMessageBox
{
public:
    using QMessageBox::QMessageBox;

protected:
    // Enter and Escape have a control character as text and arrow keys have none, so they pass. A
    // plain "y" is dropped, where QMessageBox would take it for the shortcut of a button.
    void keyPressEvent(QKeyEvent *event) override
    {
        const QString text = event->text();
        if (text.isEmpty() || !text.front().isLetter())
            QMessageBox::keyPressEvent(event);
    }
};

QMessageBox::Icon icon(UserMessage::Kind kind)
{
    switch (kind) {
    case UserMessage::Kind::Information:
        return QMessageBox::Information;
    case UserMessage::Kind::Warning:
        return QMessageBox::Warning;
    case UserMessage::Kind::Error:
        return QMessageBox::Critical;
    case UserMessage::Kind::Question:
        return QMessageBox::Question;
    }
    // Reached only by a value outside the enumeration.
    return QMessageBox::NoIcon;
}

} // namespace

UserMessage::Answer MessageBoxes::show(const UserMessage &message)
{
    // Starts without buttons, so that the loop below alone decides which are offered. Without an
    // active window the box has no parent.
    Box box(icon(message.kind), message.title, message.text, QMessageBox::NoButton,
            QApplication::activeWindow());
    box.setTextFormat(Qt::PlainText); // names from files may look like markup
    box.setInformativeText(message.informativeText);
    for (const auto &[answer, button] : buttons) {
        if (!message.answers.contains(answer))
            continue;
        box.addButton(button);
        if (answer == message.harmlessAnswer)
            box.setDefaultButton(button);
    }
    if (message.closedAnswer) {
        const auto entry = std::ranges::find(buttons, *message.closedAnswer,
                                             [](const auto &entry) { return entry.first; });
        QPushButton *unseen = box.addButton(entry->second); // Qt closes a box only by a button
        unseen->hide();
        // Escape and the close button of the frame now click the hidden button. With closedAnswer
        // Cancel, exec() returns QMessageBox::Cancel, which becomes Answer::Cancel below.
        box.setEscapeButton(unseen);
    }
    QCheckBox *dontAskAgain = nullptr;
    if (message.dontAskAgain != nullptr) {
        dontAskAgain
            = new QCheckBox(QCoreApplication::translate("MessageBoxes", "Don't ask again"));
        box.setCheckBox(dontAskAgain);
    }

    const ArrowCursor cursor;
    const int clicked = box.exec();
    // Stored whatever the answer was, even if the box was just closed.
    if (dontAskAgain)
        *message.dontAskAgain = dontAskAgain->isChecked();
    const auto given
        = std::ranges::find(buttons, clicked, [](const auto &entry) { return entry.second; });
    return given != std::end(buttons) ? given->first : message.harmlessAnswer;
}
