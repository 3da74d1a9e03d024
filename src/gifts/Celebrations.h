// Celebrates arriving gifts, one after the other, above the room: first it announces a gift, then it counts down from
// three, and a large gift also gets its animation with the names of sender and receiver. Afterwards each gift has its
// row in the chat. The timing is decided here; the views only show the present phase, so no view can hold a
// celebration up.
//
// A large gift covers the room, so it waits while the user is busy, unless he has given it himself. Meanwhile the chat
// tells of it, and small gifts are celebrated first. While he has something to answer, those only get their rows. So do
// all that have waited for a minute, and those that are celebrated when a question comes. Nothing covers an open
// question, also not what he has given himself.
#pragma once

#include "gifts/GiftEvents.h"
#include "ui/Ui.h"

#include <QQmlEngine>

class MovingPictures;

// The sender or the receiver of a gift.
class GiftParty
{
    Q_GADGET
    QML_VALUE_TYPE(giftParty)
    Q_PROPERTY(QString name MEMBER name)
    Q_PROPERTY(QString avatarUrl MEMBER avatarUrl)
    Q_PROPERTY(QString accountType MEMBER accountType)

public:
    QString name = {};
    QString avatarUrl = {};
    QString accountType = {};
};

class Celebrations : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(GiftCelebrationPhase phase READ phase NOTIFY changed)
    Q_PROPERTY(int countdown READ countdown NOTIFY changed)
    Q_PROPERTY(bool isLarge READ isLarge NOTIFY changed)
    Q_PROPERTY(GiftParty sender READ sender NOTIFY changed)
    Q_PROPERTY(GiftParty receiver READ receiver NOTIFY changed)
    Q_PROPERTY(QString animation READ animation NOTIFY changed) // the address; empty for an unknown gift
    Q_PROPERTY(QString thumbnail READ thumbnail NOTIFY changed) // the same

public:
    enum GiftCelebrationPhase {
        Nothing,
        Intro, // announces a gift
        Countdown,
        Animation, // only of a large one
    };
    Q_ENUM(GiftCelebrationPhase)

    Celebrations(const Ui &ui, MovingPictures &pictures, const GiftCatalog &catalog, GiftEvents &events,
                 RoomSession &session);

    Q_INVOKABLE void skip(); // ends the present one, and the next begins

    // While the window is hidden, gifts skip their celebration and go straight to the chat.
    void setSuspended(bool suspended);

    GiftCelebrationPhase phase() const { return m_phase; }
    int countdown() const { return m_countdown; }
    bool isLarge() const { return m_coming.event.isLarge; }
    const GiftParty &sender() const { return m_sender; }
    const GiftParty &receiver() const { return m_receiver; }
    const QString &animation() const { return m_gift.celebration(); }
    const QString &thumbnail() const { return m_gift.thumbnail; }

Q_SIGNALS:
    void changed();

private:
    struct Coming {
        GiftEvent event;
        Clock::Duration since; // when it arrived
        bool isExpected = false; // the user gave it himself, or has clicked the card that told of it
        bool isWritten = false; // into the chat
    };

    void enqueue(const GiftEvent &event);
    void giveWay();
    void begin(const Coming &gift);
    Task<> celebrateAll();
    void writeRow(const Coming &gift);
    Clock::Duration freshFor(const Coming &gift) const; // how long it may still wait for its celebration
    void putOff(Coming gift);
    Task<> waitForTurns();
    Task<> celebrate();
    Task<> playAnimation(Eventual<Clock::Duration> length);
    void show(GiftCelebrationPhase phase, int countdown = 0);
    GiftParty party(QString identity, const QString &name) const;

    const Ui m_ui;
    MovingPictures &m_pictures;
    const GiftCatalog &m_catalog;
    GiftEvents &m_events;
    RoomSession &m_session;

    QList<Coming> m_waiting;
    QList<Coming> m_late; // large gifts that wait until the user is free
    bool m_isSuspended = false;

    GiftCelebrationPhase m_phase = Nothing;
    int m_countdown = 0;
    Coming m_coming; // the gift that is celebrated now
    GiftCatalogItem m_gift;
    GiftParty m_sender;
    GiftParty m_receiver;

    Scope m_turns; // brings the late gifts back, one after the other
    Scope m_flow; // celebrates the waiting ones
};
