// Who is muted. The user's own mutes close his microphone, camera and chat; those of others are only shown.
#pragma once

#include "base/JsonRecord.h"
#include "room/ChatLog.h"
#include "room/RoomConnection.h"
#include "room/ServiceRecords.h"

class Mutes : public QObject
{
    Q_OBJECT

public:
    using Kinds = QList<MuteStatus::Kind>;

    Mutes(RoomNeeds &needs, Standing &standing, RoomConnection &connection, const LocalUser &user,
          const ServiceRecords &records, ChatLog &chatLog);

    const MuteStatus &own() const { return m_own; }
    bool localChatMuted() const { return m_own.chat.isOn; }
    bool localMicMuted() const { return m_own.mic.isOn; }
    bool localCameraMuted() const { return m_own.camera.isOn; }
    bool localPrivateMuted() const { return m_own.privateChat.isOn; }

    // For anybody, also for people who have left and may come back.
    MuteStatus of(const QString &identity) const;

    // Asks the service for the user's own mutes. It finds him by his Google id; without one, his room token tells them.
    Task<> refreshOwn();

    // Sets the user's own mutes. With `announce` he is told of them in the chat.
    void applyMuteStatus(const MuteStatus &status, bool announce = false);
    void setOwn(const Kinds &kinds, const Mute &mute);

    // Without the mutes that only the member himself has reported.
    MuteStatus decided(const QString &identity) const;

    // decide() takes what staff have ordered for another member, addOwnWord() what he reports of himself.
    void decide(const QString &identity, const Kinds &kinds, const Mute &mute);
    void addOwnWord(const QString &identity, const Kinds &kinds, const Mute &mute);
    void applyRemoteMuteFlags(const QString &identity, const JsonRecord &profile);

Q_SIGNALS:
    void ownChanged();
    void changed(const QString &identity); // of another member

private:
    struct Known { // of another member
        MuteStatus inRecord; // the service's record of him, as last read
        MuteStatus decided; // by the service or the staff, whoever spoke last
        MuteStatus reported; // by himself: that can add a mute, but neither lift nor shorten one
    };

    void readRecord(const MediaParticipant &participant, bool hasJustCome);
    Task<> followOwnRecord();
    void takeLatest(const MuteStatus &latest, bool isFirst);
    Task<std::optional<MuteStatus>> fetchMuteStatusFromService();
    Task<> expireOwnMutes();
    Task<> tellOfEnd(QString identity, QDateTime end); // emits changed() when another member's mute ends
    void announceOwn() const;

    RoomNeeds &m_needs;
    Standing &m_standing;
    const LocalUser &m_user;
    const ServiceRecords &m_records;
    ChatLog &m_chatLog;
    MuteStatus m_own;
    bool m_hasAnswer = false; // the service has told the user's own mutes since he entered
    Clock::Duration m_orderedAt = {}; // when staff last muted or unmuted him; earlier questions don't know it
    QHash<QString, Known> m_known; // by identity, also of people who have left
    Turns m_turns;
    Scope m_following;
    Scope m_refreshing;
    Scope m_expiring;
    Scope m_ending;
};
