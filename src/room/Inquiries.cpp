#include "Inquiries.h"

using namespace std::chrono_literals;

static constexpr Clock::Duration longestPause = 1min;

void Inquiries::setInquiry(Matter matter, Question question, Known known)
{
    m_inquiries[matter].question = std::move(question);
    m_inquiries[matter].known = std::move(known);
}

void Inquiries::ask(Matter matter, const RoomMessage &hint)
{
    const auto found = m_inquiries.find(matter);
    if (found == m_inquiries.end())
        return;
    Inquiry &inquiry = found->second;
    inquiry.hint = hint;
    // A running question isn't cancelled, because the service counts them: it gives each user only a limited number of
    // room tokens. The question for his standing takes one, so it is asked less often.
    if (!inquiry.asking.isRunning())
        inquiry.asking.run(pursue(inquiry, matter == Matter::Standing ? 5s : 1s));
}

Task<> Inquiries::pursue(Inquiry &inquiry, Clock::Duration shortestPause)
{
    Clock::Duration pause = shortestPause;
    while (inquiry.hint) {
        const RoomMessage hint = *std::exchange(inquiry.hint, std::nullopt);
        const QVariant before = inquiry.known ? inquiry.known() : QVariant();
        try {
            co_await inquiry.question(hint);
        } catch (const FailureError &) {
            // The hint or the answer can't be read, so nothing changes.
        }
        co_await m_clock.sleep(pause);
        const bool isSame = inquiry.known && inquiry.known() == before;
        pause = isSame ? std::min(2 * pause, longestPause) : shortestPause;
    }
}
