#include "PagedRows.h"

#include <QSet>

PagedRows::PagedRows(Fetch fetch) : m_fetch(std::move(fetch)), m_pages([this](int number) { return takePage(number); })
{
    connect(&m_pages, &PagedList::changed, this, &PagedRows::changed);
}

void PagedRows::reload()
{
    m_isAdding = false;
    m_pages.reload();
}

void PagedRows::loadMore()
{
    if (isLoading())
        return;
    m_isAdding = m_isKnown;
    m_pages.loadMore();
}

void PagedRows::loadOnce()
{
    if (!m_isKnown && !isLoading())
        reload();
}

void PagedRows::forget()
{
    m_pages.stop();
    m_isKnown = false;
    m_removed = 0;
    show({});
}

Task<PagedList::Page> PagedRows::takePage(int number)
{
    const Page page = co_await m_fetch(number);
    QSet<qint64> known;
    for (const Row &row : std::as_const(m_rows)) {
        if (m_isAdding)
            known.insert(row.id);
    }
    QList<Row> added;
    for (const Row &row : page.rows) {
        if (row.id != 0 && known.contains(row.id))
            continue;
        known.insert(row.id);
        added << row;
    }
    if (!m_isAdding) {
        show(added);
    } else if (!added.isEmpty()) {
        beginInsertRows({}, count(), count() + int(added.size()) - 1);
        m_rows << added;
        endInsertRows();
    }
    m_isKnown = true;
    m_removed = 0;
    m_pageSize = std::max<qint64>(1, page.rows.size() + page.leftOut);
    co_return PagedList::Page{.newEntries = added.size() + page.leftOut, .hasMore = page.hasMore, .total = page.total};
}

void PagedRows::show(const QList<Row> &rows)
{
    beginResetModel();
    m_rows = rows;
    endResetModel();
    Q_EMIT changed();
}

// On the service, all entries behind it move up by one. So the last page is loaded again: the next one would leave out
// the entry that has moved to the page before. When as many as a page holds were removed, that takes one more.
void PagedRows::remove(qint64 id)
{
    const auto isIt = [id](const Row &row) { return row.id == id; };
    const int row = int(std::find_if(m_rows.cbegin(), m_rows.cend(), isIt) - m_rows.cbegin());
    if (row == count())
        return;
    beginRemoveRows({}, row, row);
    m_rows.removeAt(row);
    endRemoveRows();
    if (m_removed++ % m_pageSize == 0 && hasMore())
        m_pages.goOnAfter(m_pages.page() - 1, hasMore());
    Q_EMIT changed();
}

QVariant PagedRows::data(const QModelIndex &index, int role) const
{
    const bool isEntry = role == Qt::UserRole && checkIndex(index, CheckIndexOption::IndexIsValid);
    return isEntry ? m_rows[index.row()].entry : QVariant();
}
