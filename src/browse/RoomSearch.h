// The search for rooms. The service searches for a number; a name is searched among the known rooms.
#pragma once

#include "browse/RoomDirectory.h"
#include "browse/RoomRows.h"

class RoomSearch : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the list's state has it")
    Q_PROPERTY(bool isOpen READ isOpen NOTIFY changed)
    Q_PROPERTY(QString query READ query NOTIFY changed)
    Q_PROPERTY(Body body READ body NOTIFY changed)
    Q_PROPERTY(QString errorKey READ errorKey NOTIFY changed)
    Q_PROPERTY(bool isIncomplete READ isIncomplete NOTIFY changed)
    Q_PROPERTY(RoomRows *results READ results CONSTANT)

public:
    enum Body { Prompt, Searching, Results, NoResults, Incomplete, Failed };
    Q_ENUM(Body)

    RoomSearch(Clock &clock, RoomFeed &feed, RoomDirectory &directory, FavoriteRooms &favorites,
               QObject *parent = nullptr);

    bool isOpen() const { return m_isOpen; }
    const QString &query() const { return m_query; } // the text that the results belong to
    Body body() const;
    const QString &errorKey() const { return m_errorKey; } // of the text that is shown above the results
    bool isIncomplete() const; // rooms with that name may not be loaded yet
    RoomRows *results() { return &m_results; }

    // Opens the search and searches for this text. When the search is already open, an empty text only moves the
    // keyboard into the field.
    Q_INVOKABLE void applyRoomSearchQuery(const QString &query = {});
    Q_INVOKABLE void closeRoomSearch();

    Q_INVOKABLE void onSearchTextChanged(const QString &text); // searches when the user stops typing
    Q_INVOKABLE void searchRooms(const QString &text); // searches at once

Q_SIGNALS:
    void changed();
    void focusWanted();
    void textGiven(const QString &text); // the view has to put this text into the field

private:
    void startRoomSearch(const QString &query);
    void showNothing(const QString &query);
    void search(const QString &query, Clock::Duration pause);
    Task<> run(QString query, Clock::Duration pause);
    Task<> findRooms(QString query);

    Clock &m_clock;
    RoomFeed &m_feed;
    RoomDirectory &m_directory;
    RoomRows m_results;

    bool m_isOpen = false;
    bool m_isSearching = false;
    bool m_hasFailed = false;
    bool m_isOverKnownRooms = false; // the results change with the known rooms
    QString m_query;
    QString m_errorKey;
    std::optional<Clock::Duration> m_lastStart;
    Scope m_search;
};
