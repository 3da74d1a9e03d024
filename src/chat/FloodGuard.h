// Keeps members from filling the chat. Each has an allowance that fills up while he writes nothing: thirty messages at most,
// as many as one may write in a minute, and one more every two seconds. So what was held up on its way and comes all at once
// passes whole. No text comes twice in a row within three seconds; when it was written the sender's program knows best.
#pragma once

#include "base/Clock.h"

#include <QHash>

class FloodGuard
{
public:
    explicit FloodGuard(const Clock &clock) : m_clock(clock) {}

    // Whether it may pass; then it counts. `text` tells two messages apart; `writtenAt` in ms, by whatever clock.
    bool passesChatFloodGuard(const QString &sender, const QString &text, qint64 writtenAt);

private:
    struct Sender {
        QString lastText;
        qint64 lastTextAt = 0;
        double used = 0; // of his allowance
        Clock::Duration usedAt = {};
    };

    const Clock &m_clock;
    QHash<QString, Sender> m_senders;
};
