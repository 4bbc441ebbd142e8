#pragma once

#include "core/usermessage.h"

#include <QStringList>

#include <utility>

/// Collects what the user is told, and answers for the user.
struct Messages final : UserMessageDisplay
{
    Messages() { setDisplay(this); }
    ~Messages() override { setDisplay(nullptr); }

    UserMessage::Answer show(const UserMessage &message) override
    {
        titles.append(message.title);
        texts.append(message.text);
        if (message.dontAskAgain)
            *message.dontAskAgain = dontAskAgain;
        return answers.isEmpty() ? message.harmlessAnswer : answers.takeFirst();
    }

    QStringList takeTitles() { return std::exchange(titles, {}); }

    /// One for each message to come; the harmless answers hold when none is left.
    QList<UserMessage::Answer> answers;
    bool dontAskAgain = false;
    QStringList titles;
    QStringList texts;
};
