#include "FloodGuard.h"

using namespace std::chrono_literals;

static constexpr double allowance = 30;
static constexpr Clock::Duration recovery = 2s; // of one message
static constexpr double mostMissed = 150; // what one can write in the five minutes for which a text is sent again
static constexpr Clock::Duration untilMissedHaveCome = 2min; // they are sent no faster than programs take them
static constexpr qint64 repetitionMs = 3000;    // the same text can come again after this time

void FloodGuard::expectMissed()
{
    m_senders.clear();
    m_missedComeUntil = m_clock.elapsed() + untilMissedHaveCome;
}

bool FloodGuard::passesChatFloodGuard(const QString &sender, const QString &text, qint64 writtenAt)
{
    const auto now = m_clock.elapsed();
    if (!m_senders.contains(sender)) { // who has his whole allowance again needs no entry
        m_senders.removeIf([now](const auto &entry) { return now - entry->usedAt > allowance * recovery; });
        m_senders[sender].used = now < m_missedComeUntil ? -mostMissed : 0;
    }
    Sender &known = m_senders[sender];
    const QString plain = text.simplified();
    if (!plain.isEmpty() && plain == known.lastText && std::abs(writtenAt - known.lastTextAt) < repetitionMs) {
        known.lastTextAt = writtenAt;
        return false;
    }
    const double given = std::chrono::duration<double>(now - known.usedAt) / recovery;
    const double used = std::max(std::min(0.0, known.used), known.used - given) + 1;
    if (used > allowance)
        return false;
    known.used = used;
    known.usedAt = now;
    if (!plain.isEmpty()) {
        known.lastText = plain;
        known.lastTextAt = writtenAt;
    }
    return true;
}
