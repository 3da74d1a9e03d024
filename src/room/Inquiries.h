// Asks the service again for something that only the service knows, when somebody in the room says that it has changed.
//
// However many such messages arrive, the questions follow one after the other, and each at most once a second.
#pragma once

#include "base/Clock.h"
#include "room/RoomMessage.h"

#include <map>

class Inquiries
{
public:
    // Asks the service and applies its answer; the task ends when that is done. `hint` is the latest message that has
    // caused the question. Anybody may have written it, so it must not be trusted.
    using Question = std::function<Task<>(const RoomMessage &hint)>;

    explicit Inquiries(Clock &clock) : m_clock(clock) {}

    void setInquiry(Matter matter, Question question);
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
