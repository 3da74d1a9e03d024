/*
 * Cuts lines out of a buffer and waits for another piece only when no line break is left in it. An
 * empty piece marks the reply's end.
 */
#include "ReplyLines.h"

#include "base/Failure.h"

Task<std::optional<QByteArray>> ReplyLines::next()
{
    for (;;) {
        const qsizetype end = m_received.indexOf('\n', m_start);
        if (end >= 0) {
            const QByteArray line = m_received.sliced(m_start, end - m_start);
            m_start = end + 1;
            co_return line;
        }
        // Drops the returned lines together, as removing each one singly would move the remaining
        // bytes every time.
        m_received.remove(0, std::exchange(m_start, 0));
        if (m_isWhole) {
            if (m_received.isEmpty())
                co_return std::nullopt;
            // The last line may lack a line break; the emptied buffer makes the next call return
            // nothing.
            co_return std::exchange(m_received, {});
        }
        const auto piece = co_await within(m_clock, m_patience, m_reply.next());
        if (!piece)
            throw FailureError({.kind = Failure::TimedOut, .message = "the reply fell silent"});
        m_isWhole = piece->isEmpty();
        m_received += *piece;
    }
}
