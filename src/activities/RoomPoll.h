// The poll in a room, during one stay.
//
// Each program counts the votes for itself. At the end the creator's program sends its count, which replaces all
// others. Each program measures the time from the poll's arrival, so wrong clocks do no harm. If the creator has left,
// the programs end the poll by themselves soon after its time, each with its own count.
//
// A new poll replaces the running one. When two people ask at the same moment, their messages cross, and arrive in a
// different order here and there. All programs then keep the later poll.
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
    Q_PROPERTY(QVariantList options READ options NOTIFY changed) // each a PollOptionView
    Q_PROPERTY(int totalVoters READ totalVoters NOTIFY changed)
    Q_PROPERTY(int remainingSeconds READ remainingSeconds NOTIFY changed)
    Q_PROPERTY(bool canVote READ canVote NOTIFY changed)
    Q_PROPERTY(bool isTallyShown READ isTallyShown NOTIFY changed)
    Q_PROPERTY(bool isOwn READ isOwn NOTIFY changed)
    Q_PROPERTY(bool isSending READ isSending NOTIFY changed) // the poll's end or its results are being sent

public:
    RoomPoll(const Ui &ui, SoundEffectsPlayer &sounds, RoomSession &session);

    // The latest poll; it stays here after its end.
    const Poll &poll() const { return m_poll; }
    bool isActive() const { return m_isActive; } // until the results have arrived
    const QString &question() const { return m_poll.question; }
    const QString &creatorName() const { return m_poll.creatorName; }
    bool allowMultiple() const { return m_poll.allowMultiple; }
    QVariantList options() const;
    int totalVoters() const { return m_poll.votes.voters(); }
    int remainingSeconds() const;
    bool canVote() const { return m_isActive && !m_poll.isClosed && remainingSeconds() > 0; }
    // Hidden from those who haven't voted yet, so that it doesn't influence them.
    bool isTallyShown() const { return !m_ownVotes.isEmpty() || !canVote(); }
    bool isOwn() const;
    bool isSending() const { return m_isSending; }

    // Returns whether the poll was sent. It begins here only if it was.
    Task<bool> createPoll(Poll draft);

    Q_INVOKABLE void choose(int option); // votes for the option, or takes the vote back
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
    void handlePollResults(const RoomMessage &message);

    bool yieldsToRunningPoll(const Poll &poll, Clock::Duration age = {}) const;
    void begin(const Poll &poll, Clock::Duration age = {});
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
    Clock::Duration m_beganAt{};
    Clock::Duration m_endsAt{};
    QSet<QString> m_finished; // ids of polls that are over
    QSet<int> m_ownVotes;
    QSet<int> m_sentVotes; // the user's votes that were sent successfully
    int m_votesOnTheWay = 0;
    bool m_isSending = false;
    Scope m_sending;
    Scope m_running;
};
