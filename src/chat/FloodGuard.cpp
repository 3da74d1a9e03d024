#include "FloodGuard.h"

using namespace std::chrono_literals;

static constexpr double allowance = 30;

bool FloodGuard::passesChatFloodGuard(const QString &sender, const QString &text, qint64 writtenAt)
{
    if (sender.trimmed().isEmpty())
        return false;
    const auto now = m_clock.elapsed();
    if (!m_senders.contains(sender.trimmed())) // who has his whole allowance again needs no entry
        m_senders.removeIf([now](const auto &entry) { return now - entry->usedAt > allowance * 2s; });
    Sender &known = m_senders[sender.trimmed()];
    const QString plain = text.simplified();
    if (!plain.isEmpty() && plain == known.lastText && std::abs(writtenAt - known.lastTextAt) < 3000) {
        known.lastTextAt = writtenAt;
        return false;
    }
    const double given = std::chrono::duration<double>(now - known.usedAt) / 2s;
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
