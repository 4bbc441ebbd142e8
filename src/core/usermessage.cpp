/*
 * Routes messages through one static display pointer, which setDisplay() must fill before show()
 * can ask anybody. The two static helpers build a message with the default answer Ok and drop what
 * show() returns.
 */
#include "usermessage.h"

#include <cstdio>

UserMessageDisplay *UserMessageDisplay::ms_pDisplay = nullptr;

UserMessage::Answer UserMessage::show() const
{
    if (UserMessageDisplay::ms_pDisplay)
        return UserMessageDisplay::ms_pDisplay->show(*this);

    // Empty parts leave no blank line.
    for (const QString &part : { title, text, informativeText }) {
        if (!part.isEmpty())
            std::fprintf(stderr, "%s\n", qUtf8Printable(part));
    }
    return harmlessAnswer;
}

void UserMessage::showWarning(const QString &title, const QString &text)
{
    UserMessage{ .kind = Kind::Warning, .title = title, .text = text }.show();
}

void UserMessage::showError(const QString &title, const QString &text)
{
    UserMessage{ .kind = Kind::Error, .title = title, .text = text }.show();
}

void UserMessageDisplay::setDisplay(UserMessageDisplay *display)
{
    ms_pDisplay = display;
}
