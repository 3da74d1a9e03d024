#include "FloodGuard.h"

bool FloodGuard::passesChatFloodGuard(const QString &sender, const QString &text, qint64 nowMs)
{
    if (sender.trimmed().isEmpty())
        return false;
    Sender &known = m_senders[sender.trimmed()];
    const QString plain = text.simplified();
    if (!plain.isEmpty() && plain == known.lastText && nowMs - known.lastTextAt < 3000) {
        known.lastTextAt = nowMs;
        return false;
    }
    known.passedAt.removeIf([&](qint64 time) { return nowMs - time > 30'000; });
    const auto lately = std::count_if(known.passedAt.begin(), known.passedAt.end(),
                                      [&](qint64 time) { return nowMs - time <= 5000; });
    if (lately >= 5 || known.passedAt.size() >= 15)
        return false;
    known.passedAt << nowMs;
    if (!plain.isEmpty()) {
        known.lastText = plain;
        known.lastTextAt = nowMs;
    }
    return true;
}
