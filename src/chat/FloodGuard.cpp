#include "FloodGuard.h"

using namespace std::chrono_literals;

static constexpr double allowance = 30;
static constexpr Clock::Duration recovery = 2s; // of one message
static constexpr qint64 repetitionMs = 3000;    // the same text can come again after this time

bool FloodGuard::passesChatFloodGuard(const QString &sender, const QString &text, qint64 writtenAt)
{
    const auto now = m_clock.elapsed();
    if (!m_senders.contains(sender)) // who has his whole allowance again needs no entry
        m_senders.removeIf([now](const auto &entry) { return now - entry->usedAt > allowance * recovery; });
    Sender &known = m_senders[sender];
    const QString plain = text.simplified();
    if (!plain.isEmpty() && plain == known.lastText && std::abs(writtenAt - known.lastTextAt) < repetitionMs) {
        known.lastTextAt = writtenAt;
        return false;
    }
    const double given = std::chrono::duration<double>(now - known.usedAt) / recovery;
    const double used = std::max(0.0, known.used - given) + 1;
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
