// The entries of the country picker: all countries first, then those that have rooms, the liveliest first.
#pragma once

#include "browse/RoomListPage.h"

#include <QAbstractListModel>

class CountryRows : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the list's state has it")

public:
    enum Role { Code = Qt::UserRole, RoomCount, OnlineCount };

    struct Country {
        QString code; // empty for all countries
        qint64 roomCount = 0;
        qint64 onlineCount = 0;

        bool operator==(const Country &) const = default;
    };

    explicit CountryRows(QObject *parent = nullptr) : QAbstractListModel(parent), m_countries(1) {} // all countries

    static QList<Country> sortCountriesForPicker(const CountryFigures &roomCounts, const CountryFigures &onlineCounts);
    void update(const RoomListFigures &figures);

    int rowCount(const QModelIndex &parent = {}) const override
    {
        return parent.isValid() ? 0 : int(m_countries.size());
    }
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

private:
    void put(int row, const Country &country);

    QList<Country> m_countries;
};
