#pragma once

#include <QList>
#include <QString>

#include <optional>

/// A message or a question to the user. The window shows it in a box; without a window its text
/// goes to stderr and the harmless answer holds.
struct UserMessage
{
    enum class Kind { Information, Warning, Error, Question };
    enum class Answer { Ok, Yes, No, Save, Discard, Abort, Ignore, Cancel };

    Kind kind = Kind::Information;
    QString title;
    QString text;
    /// Smaller text below the first, mostly the question itself.
    QString informativeText = {};
    QList<Answer> answers = { Answer::Ok };
    /// Taken when nobody can answer; also the button that has the focus.
    Answer harmlessAnswer = Answer::Ok;
    /// When given, closing the message without a button is an answer of its own.
    std::optional<Answer> closedAnswer = {};
    /// When given, the message has a box "Don't ask again" and sets this when it was ticked.
    bool *dontAskAgain = nullptr;

    /// Shows the message and waits for the answer.
    Answer show() const;

    static void showWarning(const QString &title, const QString &text);
    static void showError(const QString &title, const QString &text);
};

/// What shows messages: the window's boxes, or a list in tests.
class UserMessageDisplay
{
public:
    virtual ~UserMessageDisplay() = default;

    virtual UserMessage::Answer show(const UserMessage &message) = 0;

    /// The display stays the caller's; null sends the texts to stderr.
    static void setDisplay(UserMessageDisplay *display);

private:
    friend struct UserMessage;
    static UserMessageDisplay *ms_pDisplay;
};
