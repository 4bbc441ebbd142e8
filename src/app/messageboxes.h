#pragma once

#include "core/usermessage.h"

/// Shows messages in boxes, and waits for the answer.
class MessageBoxes final : public UserMessageDisplay
{
public:
    UserMessage::Answer show(const UserMessage &message) override;
};
