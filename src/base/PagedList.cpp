/*
 * Runs one page load at a time and keeps the list's position, failure and settled state in step
 * with it.
 */
#include "PagedList.h"

Eventual<> PagedList::alreadySet()
{
    Eventual<> settled;
    settled.set();
    return settled;
}

void PagedList::reload()
{
    start(1);
}

void PagedList::loadMore()
{
    if (!isLoading() && m_hasMore)
        start(m_page + 1);
}

void PagedList::start(int number)
{
    // A restart keeps the same Eventual, so whoever waits for it waits for the newer load.
    if (!isLoading())
        m_settled = {};
    m_failure.reset();
    m_loading.restart(load(number));
    Q_EMIT changed();
}

Task<> PagedList::load(int number)
{
    try {
        const Page page = co_await m_takePage(number);
        m_page = number;
        m_total = page.total;
        m_hasMore = page.hasMore && page.newEntries > 0;
    } catch (const FailureError &error) {
        // `m_page` stays, so the next loadMore() tries the same page again.
        m_failure = error.failure;
    }
    settle();
}

void PagedList::stop()
{
    m_loading.end();
    // The ended load no longer settles, so waiters are released here.
    settle();
}

void PagedList::settle()
{
    if (!isLoading())
        return;
    const Eventual<> settled = m_settled;
    settled.set();
    Q_EMIT changed();
}

void PagedList::goOnAfter(int page, bool hasMore)
{
    m_page = page;
    m_hasMore = hasMore;
    Q_EMIT changed();
}
