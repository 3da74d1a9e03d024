// Keeps members from flooding the chat. Each member has an allowance of thirty messages, as many as one may write in a
// minute; it recovers by one message every two seconds. So messages that a bad connection has held up and delivers all
// at once pass. After a break the user gets all at once what was written meanwhile, so each member has more then. The same
// text twice within three seconds is dropped. What counts there is the sender's time, since messages can be held up on
// their way.
#pragma once

#include "base/Clock.h"

#include <QHash>

class FloodGuard
{
public:
    explicit FloodGuard(const Clock &clock) : m_clock(clock) {}

    // Whether the message may pass; if so, it is counted. `text` tells whether two messages are the same. `writtenAt`
    // is in ms, by the sender's clock.
    bool passesChatFloodGuard(const QString &sender, const QString &text, qint64 writtenAt);

    void expectMissed(); // the user's connection was broken

private:
    struct Sender {
        QString lastText;
        qint64 lastTextAt = 0;
        double used = 0; // how much of his allowance he has used; negative while he has more
        Clock::Duration usedAt = {};
    };

    const Clock &m_clock;
    QHash<QString, Sender> m_senders;
    Clock::Duration m_missedComeUntil = {};
};
