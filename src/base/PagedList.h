// How much of a list is loaded that the service hands out page by page. The entries belong to the class that uses this
// one: its function fetches a page, stores the entries, and tells how many were new.
//
//     PagedList m_pages{[this](int number) { return takePage(number); }};
//
//     Task<PagedList::Page> Comments::takePage(int number)
//     {
//         const CommentsPage page = co_await fetchComments(number); // throws FailureError
//         ... // the first page replaces what was there
//         co_return {.newEntries = added, .hasMore = page.hasMore, .total = page.total};
//     }
//
// Loading the first page, or a certain one, ends any loading that still runs, so an older answer never replaces a newer
// one. A page without new entries is taken for the last one, whatever the service says.
#pragma once

#include "Failure.h"
#include "Task.h"

#include <QObject>

class PagedList : public QObject
{
    Q_OBJECT

public:
    struct Page {
        qsizetype newEntries = 0;
        bool hasMore = false;
        qint64 total = 0; // of all pages, as the service counts
    };
    using TakePage = std::function<Task<Page>(int number)>;

    explicit PagedList(TakePage takePage, QObject *parent = nullptr) : QObject(parent), m_takePage(std::move(takePage))
    {}

    int page() const { return m_page; } // the last one that is here; 0 before the first
    qint64 total() const { return m_total; }
    bool hasMore() const { return m_hasMore; }
    bool isLoading() const { return !m_settled.isSet(); }
    bool hasFailed() const { return m_failure.has_value(); } // the latest try failed; the pages loaded before stay
    const std::optional<Failure> &failure() const { return m_failure; }

    Q_INVOKABLE void reload();
    Q_INVOKABLE void loadMore(); // goes on where it stopped; does nothing while a page is loaded
    void loadPage(int number) { start(number); } // for lists that show one page at a time
    void stop();
    void goOnAfter(int page, bool hasMore); // for a list that was stored with its pages up to this one

    Eventual<> settled() const { return m_settled; } // set while nothing is loaded

Q_SIGNALS:
    void changed();

private:
    void start(int number);
    Task<> load(int number);
    void settle();

    const TakePage m_takePage;
    int m_page = 0;
    qint64 m_total = 0;
    bool m_hasMore = true;
    std::optional<Failure> m_failure;
    Eventual<> m_settled = alreadySet();
    Scope m_loading;

    static Eventual<> alreadySet();
};
