// Splits a reply that arrives piece by piece into lines. The bytes are split before they are decoded, because a piece
// can end in the middle of a letter.
#pragma once

#include "base/Clock.h"
#include "platform/HttpClient.h"

class ReplyLines
{
public:
    // The reply counts as failed when nothing arrives for as long as `patience`.
    ReplyLines(Clock &clock, HttpStream &reply, Clock::Duration patience)
        : m_clock(clock), m_reply(reply), m_patience(patience)
    {}

    // The next line without its line break, or nothing after the last one. Throws FailureError
    // when the reply breaks off.
    Task<std::optional<QByteArray>> next();

private:
    Clock &m_clock;
    HttpStream &m_reply;
    const Clock::Duration m_patience;
    QByteArray m_received;
    qsizetype m_start = 0; // where the next line begins in `m_received`
    bool m_isWhole = false;
};
