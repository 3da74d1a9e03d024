// Asks the service again for something that only the service knows, when somebody in the room says that it has changed.
//
// However many such messages arrive, the questions follow one after the other, and each at most once a second. Anybody
// can write such a message, again and again, and each program in the room would ask. So after an answer that has changed
// nothing, the next question waits longer each time.
#pragma once

#include "base/Clock.h"
#include "room/RoomMessage.h"

#include <QVariant>

#include <map>

class Inquiries
{
public:
    // Asks the service and applies its answer; the task ends when that is done. `hint` is the latest message that has
    // caused the question. Anybody may have written it, so it must not be trusted.
    using Question = std::function<Task<>(const RoomMessage &hint)>;

    // What the program knows of the matter. It shows whether an answer has changed anything; without it, each counts as
    // if it had.
    using Known = std::function<QVariant()>;

    explicit Inquiries(Clock &clock) : m_clock(clock) {}

    void setInquiry(Matter matter, Question question, Known known);
    void ask(Matter matter, const RoomMessage &hint);

private:
    struct Inquiry {
        Question question;
        Known known;
        std::optional<RoomMessage> hint;
        Scope asking;
    };

    Task<> pursue(Inquiry &inquiry, Clock::Duration shortestPause);

    Clock &m_clock;
    std::map<Matter, Inquiry> m_inquiries;
};
