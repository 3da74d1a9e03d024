// The rows of a list of cards. When the list is loaded again only the rows that differ change, so the user keeps his
// place in it. A card is made when it comes into sight.
//
//     CardList<IpBan> m_addresses{[this](const IpBan &ban) { return cardOf(ban); },
//                                 [this](const IpBan &ban, const QString &) { unban(ban); }};
//     m_addresses.show(bans);
//
// A record has a `key()`, by which it is known in the next state, and can be compared.
#pragma once

#include "ui/CardContent.h"

#include <QAbstractListModel>
#include <QSet>

class CardRows : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the class that has the records makes them")
    Q_PROPERTY(int count READ count NOTIFY countChanged)

public:
    enum Role { Card = Qt::UserRole }; // `required property cardContent card`

    int count() const { return rowCount(); }
    QHash<int, QByteArray> roleNames() const override { return {{Card, "card"}}; }

    // The user has chosen an entry of the card, or with an empty id the card itself.
    Q_INVOKABLE virtual void choose(int row, const QString &entry) = 0;

Q_SIGNALS:
    void countChanged();

protected:
    void addRows(int first, int count, const std::function<void()> &change);
    void dropRows(int first, int count, const std::function<void()> &change);
    void shiftRow(int from, int to, const std::function<void()> &change);
    void tellChange(int row);
    void replaceRows(const std::function<void()> &change);
};

// `Shown` is what the views get of a record.
template <typename Record, typename Shown = CardContent>
class CardList : public CardRows
{
public:
    using Show = std::function<Shown(const Record &)>;
    using Choose = std::function<void(const Record &, const QString &entry)>;

    explicit CardList(Show show, Choose choose = {}) : m_show(std::move(show)), m_choose(std::move(choose)) {}

    const QList<Record> &records() const { return m_records; }
    void show(const QList<Record> &next);
    void showOthers(const QList<Record> &others) // other records, and not a newer state of the same ones
    {
        replaceRows([&] { m_records = others; });
    }
    void showAnew() // the same records, of which something else is to be shown
    {
        for (int row = 0; row < count(); ++row)
            tellChange(row);
    }
    template <typename IsUnwanted>
    void removeIf(IsUnwanted isUnwanted);

    int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : int(m_records.size()); }
    QVariant data(const QModelIndex &index, int role) const override
    {
        const bool isCard = role == Card && checkIndex(index, CheckIndexOption::IndexIsValid);
        return isCard ? QVariant::fromValue(m_show(m_records[index.row()])) : QVariant();
    }
    void choose(int row, const QString &entry) override
    {
        if (m_choose && row >= 0 && row < m_records.size())
            m_choose(Record(m_records[row]), entry); // a copy: the list may change meanwhile
    }

private:
    const Show m_show;
    const Choose m_choose;
    QList<Record> m_records;
};

template <typename Record, typename Shown>
void CardList<Record, Shown>::show(const QList<Record> &next)
{
    using Key = std::decay_t<decltype(next.first().key())>;
    QSet<Key> wanted, known;
    for (const Record &record : next)
        wanted.insert(record.key());
    removeIf([&](const Record &record) { return !wanted.contains(record.key()); });
    for (const Record &record : std::as_const(m_records))
        known.insert(record.key());

    for (qsizetype row = 0; row < next.size(); ++row) {
        const auto isIt = [&](const Record &record) { return record.key() == next[row].key(); };
        const auto place = m_records.begin() + std::min(row, m_records.size());
        const auto found =
            known.contains(next[row].key()) ? std::find_if(place, m_records.end(), isIt) : m_records.end();
        if (found == m_records.end()) {
            qsizetype end = row + 1;
            while (end < next.size() && !known.contains(next[end].key()))
                ++end;
            const QList<Record> added = next.mid(row, end - row);
            addRows(int(row), int(added.size()),
                    [&] { m_records = m_records.mid(0, row) + added + m_records.mid(row); });
            row = end - 1;
            continue;
        }
        if (found != place) {
            const qsizetype from = found - m_records.begin();
            shiftRow(int(from), int(row), [&] { m_records.move(from, row); });
        }
        if (!(m_records[row] == next[row])) {
            m_records[row] = next[row];
            tellChange(int(row));
        }
    }
    // Rows are left over when the service had sent a record twice before.
    if (const qsizetype rest = m_records.size() - next.size(); rest > 0)
        dropRows(int(next.size()), int(rest), [&] { m_records.remove(next.size(), rest); });
}

template <typename Record, typename Shown>
template <typename IsUnwanted>
void CardList<Record, Shown>::removeIf(IsUnwanted isUnwanted)
{
    for (qsizetype end = m_records.size(); end > 0; --end) {
        qsizetype first = end;
        while (first > 0 && isUnwanted(m_records[first - 1]))
            --first;
        if (first == end)
            continue;
        dropRows(int(first), int(end - first), [&] { m_records.remove(first, end - first); });
        end = first + 1;
    }
}
