// The poll in a room, during one stay.
//
// Every program counts the votes for itself, and the creator's tells the tally at the end. Its time runs from when it
// came, so nobody's clock matters. When the creator has left, each program ends it soon after with its own tally.
#pragma once

#include "activities/Poll.h"
#include "room/RoomSession.h"

class RoomPoll : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(QString question READ question NOTIFY changed)
    Q_PROPERTY(QString creatorName READ creatorName NOTIFY changed)
    Q_PROPERTY(bool allowMultiple READ allowMultiple NOTIFY changed)
    Q_PROPERTY(QVariantList options READ options NOTIFY changed) // of PollOptionView
    Q_PROPERTY(int totalVoters READ totalVoters NOTIFY changed)
    Q_PROPERTY(int remainingSeconds READ remainingSeconds NOTIFY changed)
    Q_PROPERTY(bool canVote READ canVote NOTIFY changed)
    Q_PROPERTY(bool isTallyShown READ isTallyShown NOTIFY changed)
    Q_PROPERTY(bool isOwn READ isOwn NOTIFY changed)
    Q_PROPERTY(bool isSending READ isSending NOTIFY changed) // its end or its results

public:
    RoomPoll(const Ui &ui, SoundEffectsPlayer &sounds, RoomSession &session);

    // Of the latest poll, also after its end
    const Poll &poll() const { return m_poll; }
    bool isActive() const { return m_isActive; } // until its results are there
    const QString &question() const { return m_poll.question; }
    const QString &creatorName() const { return m_poll.creatorName; }
    bool allowMultiple() const { return m_poll.allowMultiple; }
    QVariantList options() const;
    int totalVoters() const { return m_poll.votes.voters(); }
    int remainingSeconds() const;
    bool canVote() const { return m_isActive && !m_poll.isClosed && remainingSeconds() > 0; }
    bool isTallyShown() const { return !m_ownVotes.isEmpty() || !canVote(); } // it shall not lead those who still think
    bool isOwn() const;
    bool isSending() const { return m_isSending; }

    // Whether it has gone out; only then it begins here, too.
    Task<bool> createPoll(Poll draft);

    Q_INVOKABLE void choose(int option); // a tap on it
    Q_INVOKABLE void closePoll();
    Q_INVOKABLE void sharePollResults();

Q_SIGNALS:
    void changed();
    void begun();
    void finished();

private:
    void handlePollCreate(const RoomMessage &message);
    void applyPollVote(const RoomMessage &message);
    void handlePollClose(const RoomMessage &message);
    void handlePollMessage(const RoomMessage &message);

    void begin(const Poll &poll);
    Task<> runOut();
    void finishActivePoll();

    Task<> sendVote(int option, bool isWithdrawn);
    void showOwnVotes(const QSet<int> &votes);
    QString ownVoterKey() const;
    Task<> close();
    Task<> publishPollResults();
    Eventual<> sendClose();
    Eventual<> sendResults();

    const Ui m_ui;
    SoundEffectsPlayer &m_sounds;
    RoomSession &m_session;

    Poll m_poll;
    bool m_isActive = false;
    Clock::Duration m_endsAt{};
    QSet<QString> m_finished; // by id
    QSet<int> m_ownVotes;
    QSet<int> m_sentVotes; // those that the room has heard of
    int m_votesOnTheWay = 0;
    bool m_isSending = false;
    Scope m_sending;
    Scope m_running;
};
