/*
 * Turns the room list's figures into rows of a list model. An update sorts the countries, puts
 * each one at its row in turn, and then cuts off what is left behind them. Views are told of
 * single inserts, moves and changes instead of a reset, so a row that stays the same isn't built
 * anew.
 */
#include "CountryRows.h"

// The countries come from the room counts alone. One without an online count gets 0, and one that
// has only an online count is left out.
QList<CountryRows::Country> CountryRows::sortCountriesForPicker(const CountryFigures &roomCounts,
                                                                const CountryFigures &onlineCounts)
{
    QList<Country> countries;
    for (const auto &[code, count] : roomCounts.asKeyValueRange())
        countries.append({code, count, onlineCounts.value(code)});
    // With 10 online in 3 rooms, 10 online in 5 rooms and 2 online in 9 rooms, the order is 5, 3,
    // 9 rooms. Full ties keep the order of the figures.
    std::stable_sort(countries.begin(), countries.end(), [](const Country &one, const Country &other) {
        return one.onlineCount != other.onlineCount ? one.onlineCount > other.onlineCount
                                                    : one.roomCount > other.roomCount;
    });
    return countries;
}

void CountryRows::update(const RoomListFigures &figures)
{
    // The constructor has made this row, so only its counts can change.
    put(0, {{}, figures.totalCount, figures.totalOnline});
    int row = 1;
    for (const Country &country : sortCountriesForPicker(figures.countryRoomCounts, figures.countryOnlineCounts))
        put(row++, country);
    // With five old rows and two countries now, `row` is 3, and rows 3 and 4 are removed.
    if (row < m_countries.size()) {
        beginRemoveRows({}, row, int(m_countries.size()) - 1);
        m_countries.resize(row);
        endRemoveRows();
    }
}

// Moves the country to this row, or inserts it there. The rows before it already have their places.
void CountryRows::put(int row, const Country &country)
{
    const auto present = std::find_if(m_countries.begin() + row, m_countries.end(),
                                      [&](const Country &other) { return other.code == country.code; });
    const int before = int(present - m_countries.begin());
    if (present == m_countries.end()) {
        beginInsertRows({}, row, row);
        m_countries.insert(row, country);
        endInsertRows();
        return;
    }
    // The search began at `row`, so a country only ever moves up. For that direction the target
    // row is the same for beginMoveRows() and for the list.
    if (before != row) {
        beginMoveRows({}, before, before, {}, row);
        m_countries.move(before, row);
        endMoveRows();
    }
    if (m_countries[row] != country) {
        m_countries[row] = country;
        Q_EMIT dataChanged(index(row), index(row));
    }
}

QVariant CountryRows::data(const QModelIndex &index, int role) const
{
    if (!checkIndex(index, CheckIndexOption::IndexIsValid))
        return {};
    const Country &country = m_countries[index.row()];
    switch (role) {
    case Code:
        return country.code;
    case RoomCount:
        return country.roomCount;
    case OnlineCount:
        return country.onlineCount;
    default:
        return {};
    }
}

QHash<int, QByteArray> CountryRows::roleNames() const
{
    return {{Code, "code"}, {RoomCount, "roomCount"}, {OnlineCount, "onlineCount"}};
}
