// The lines of a reply that comes piece by piece. They are cut as bytes, so no letter is cut in two.
#pragma once

#include "base/Clock.h"
#include "platform/HttpClient.h"

class ReplyLines
{
public:
    // Without a piece for `patience` the reply has failed.
    ReplyLines(Clock &clock, HttpStream &reply, Clock::Duration patience) : m_clock(clock), m_reply(reply), m_patience(patience) {}

    // Without its end; nothing after the last one. Throws FailureError when the reply breaks off.
    Task<std::optional<QByteArray>> next();

private:
    Clock &m_clock;
    HttpStream &m_reply;
    const Clock::Duration m_patience;
    QByteArray m_received;
    qsizetype m_start = 0; // of the next line
    bool m_isWhole = false;
};
