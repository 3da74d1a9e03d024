// Cards at the top of the room that invite somebody who has just entered to what goes on there. Each appears once, and
// disappears by itself when the user has had it in sight for a while and doesn't close it.
#pragma once

#include "room/Stay.h"

class EntryHint : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(bool isShown READ isShown NOTIFY changed)
    Q_PROPERTY(QString title READ title NOTIFY changed)
    Q_PROPERTY(QString text READ text NOTIFY changed)
    Q_PROPERTY(bool isSeen MEMBER m_isSeen WRITE setSeen NOTIFY seenChanged) // its view tells

public:
    EntryHint(Clock &clock, const RoomConnection &connection) : m_clock(clock), m_connection(connection) {}

    // Shows the hint in ten seconds, until the user has had it in sight for as long as `stay`.
    void schedule(const QString &title, std::function<QString()> text, Clock::Duration stay);
    Q_INVOKABLE void dismissEntryHint(); // works before the hint has appeared, too

    bool isShown() const { return m_isShown; }
    const QString &title() const { return m_title; }
    QString text() const { return m_text ? m_text() : QString(); }
    void setSeen(bool isSeen);

Q_SIGNALS:
    void changed();
    void seenChanged();

private:
    Task<> comeAndGo(Clock::Duration stay);

    Clock &m_clock;
    const RoomConnection &m_connection;
    QString m_title;
    std::function<QString()> m_text;
    bool m_isShown = false;
    bool m_isSeen = true;
    Scope m_flow;
};

class EntryHints : public QObject, public AppWide<EntryHints>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(EntryHint *talkChallenge READ talkChallenge NOTIFY roomChanged)
    Q_PROPERTY(EntryHint *luckyWheel READ luckyWheel NOTIFY roomChanged)

public:
    EntryHints(const Ui &ui, ServiceApi &api, RoomController &room);

    // Invites to a contest that the service holds among those who talk, with the service's own text.
    EntryHint *talkChallenge() const { return &m_parts->talkChallenge; }
    EntryHint *luckyWheel() const { return &m_parts->luckyWheel; }

    // Announces that the wheel will open after `wait`.
    void scheduleLuckyWheelHint(std::chrono::minutes wait, bool isGuest);

Q_SIGNALS:
    void roomChanged();

private:
    struct Parts {
        Parts(Clock &clock, const RoomConnection &connection)
            : talkChallenge(clock, connection), luckyWheel(clock, connection)
        {}

        EntryHint talkChallenge;
        EntryHint luckyWheel;
        Scope loading;
    };

    std::unique_ptr<Parts> makeParts(RoomSession &session);
    Task<> loadTalkChallengeHint(RoomSession &session);

    const Ui m_ui;
    ServiceApi &m_api;
    const Stay<Parts> m_parts;
};
