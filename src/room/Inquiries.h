// What only the service knows, and is asked for again when somebody says that it has changed.
//
// However often that is said, it is asked one question after the other, and at most once a second each.
#pragma once

#include "base/Clock.h"
#include "room/RoomMessage.h"

#include <map>

class Inquiries
{
public:
    // Asks the service, and takes over what it answers; done when it has. `hint` is the latest message that gave the reason:
    // anybody may have written it.
    using Question = std::function<Task<>(const RoomMessage &hint)>;

    explicit Inquiries(Clock &clock) : m_clock(clock) {}

    void setQuestion(Matter matter, Question question);
    void ask(Matter matter, const RoomMessage &hint);

private:
    struct Inquiry {
        Question question;
        std::optional<RoomMessage> hint;
        Scope asking;
    };

    Task<> pursue(Inquiry &inquiry, Clock::Duration pause);

    Clock &m_clock;
    std::map<Matter, Inquiry> m_inquiries;
};
