// The rows of a list that comes in pages, for views. A further page is added to what is there. It may repeat entries,
// as new ones on the service move the others on; those aren't added again. A page that fails changes nothing.
//
//     PagedRows m_followers{[this](int page) { return fetchFollowers(page); }};
//
// What views show of an entry is their `entry`: any value with properties.
#pragma once

#include "base/PagedList.h"

#include <QAbstractListModel>
#include <QQmlEngine>

class PagedRows : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the class that has the entries makes them")
    Q_PROPERTY(int count READ count NOTIFY changed)
    Q_PROPERTY(int total READ total NOTIFY changed) // of all pages
    Q_PROPERTY(bool hasMore READ hasMore NOTIFY changed)
    Q_PROPERTY(bool isKnown READ isKnown NOTIFY changed) // it was loaded, even if it is empty
    Q_PROPERTY(bool isLoading READ isLoading NOTIFY changed)
    Q_PROPERTY(bool hasFailed READ hasFailed NOTIFY changed)

public:
    struct Row {
        qint64 id; // 0: the entry has none, and counts as a new one each time
        QVariant entry;
    };
    struct Page {
        QList<Row> rows;
        qint64 total = 0;
        bool hasMore = false;
        qsizetype leftOut = 0; // entries that are not for this list
    };
    using Fetch = std::function<Task<Page>(int number)>; // throws FailureError

    explicit PagedRows(Fetch fetch);

    int count() const { return int(m_rows.size()); }
    int total() const { return int(std::max<qint64>(m_pages.total() - m_removed, count())); }
    bool hasMore() const { return m_pages.hasMore(); }
    bool isKnown() const { return m_isKnown; }
    bool isLoading() const { return m_pages.isLoading(); }
    bool hasFailed() const { return m_pages.hasFailed(); }

    Q_INVOKABLE void reload();       // the present rows stay until the answer comes
    Q_INVOKABLE void loadMore();
    Q_INVOKABLE void loadOnce();     // when it is seen for the first time
    void forget();                   // before another list is loaded
    void remove(qint64 id);

    int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : count(); }
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override { return {{Qt::UserRole, "entry"}}; }

Q_SIGNALS:
    void changed();

private:
    Task<PagedList::Page> takePage(int number);
    void show(const QList<Row> &rows);

    const Fetch m_fetch;
    QList<Row> m_rows;
    bool m_isKnown = false;
    bool m_isAdding = false; // the page that is loaded adds to the rows
    qint64 m_removed = 0;    // since the latest page
    qint64 m_pageSize = 1;   // of the latest page
    PagedList m_pages;
};
