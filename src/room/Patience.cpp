#include "Patience.h"

#include "room/Standing.h"

using namespace std::chrono_literals;

bool Patience::noteAnswer()
{
    const bool isNews = !serviceAnswers();
    m_answeredAt = m_clock.elapsed();
    return isNews;
}

bool Patience::serviceAnswers() const
{
    return m_answeredAt && m_clock.elapsed() - *m_answeredAt < 6s;
}

void Patience::noteAttempt()
{
    m_triedAt = m_clock.elapsed();
    m_isNetworkBack = false;
}

void Patience::noteConnected()
{
    m_isNetworkBack = false;
    m_mediaGaveUpAt.reset();
    m_triedAt.reset();
}

Task<> Patience::untilNextAttempt()
{
    const auto isOver = [this](std::optional<Clock::Duration> since, Clock::Duration span) {
        return since && m_clock.elapsed() - *since >= span;
    };
    const auto begin = m_clock.elapsed();
    // Longer than serviceAnswers() looks back, so an answer from before the media room gave up doesn't count.
    const auto patience = 6s + roughly(1s);
    while (!isOver(begin, 30s)) {
        const auto pause = m_isNetworkBack ? 8s : 15s; // a server with problems must not be asked too often
        const bool mayTryAgain = !m_triedAt || isOver(m_triedAt, pause);
        if (mayTryAgain && (m_isNetworkBack || (serviceAnswers() && isOver(m_mediaGaveUpAt, patience))))
            co_return;
        co_await m_clock.sleep(1s);
    }
}
