// Who is muted: the user himself, which closes his microphone, camera and chat, and others, which is shown.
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

    Mutes(RoomNeeds &needs, RoomConnection &connection, const LocalUser &user,
          const ServiceRecords &records, ChatLog &chatLog);

    const MuteStatus &own() const { return m_own; }
    bool localChatMuted() const { return m_own.chat.isOn; }
    bool localMicMuted() const { return m_own.mic.isOn; }
    bool localCameraMuted() const { return m_own.camera.isOn; }
    bool localPrivateMuted() const { return m_own.privateChat.isOn; }

    // Of anybody, also of who has left and may come back.
    MuteStatus of(const QString &identity) const;

    // Asks the service for the user's own.
    Task<> refreshOwn();

    // Make it the user's own state. `announce` tells him in the chat.
    void applyMuteStatus(const MuteStatus &status, bool announce = false);
    void setOwn(const Kinds &kinds, const Mute &mute);

    // The same without what he only tells of himself.
    MuteStatus decided(const QString &identity) const;

    // From what others are muted: by the staff, and by what each tells of himself. That may add a mute, but neither
    // lift nor shorten one.
    void decide(const QString &identity, const Kinds &kinds, const Mute &mute);
    void addOwnWord(const QString &identity, const Kinds &kinds, const Mute &mute);
    void applyRemoteMuteFlags(const QString &identity, const JsonRecord &profile);

Q_SIGNALS:
    void ownChanged();
    void changed(const QString &identity); // of another

private:
    void readRecord(const MediaParticipant &participant, bool hasJustCome);
    Task<> followOwnRecord();
    void takeLatest(const MuteStatus &latest, bool isFirst);
    Task<std::optional<MuteStatus>> fetchMuteStatusFromService();
    Task<> expireOwnMutes();
    Task<> tellOfEnd(QString identity, QDateTime end); // of another's
    void announceOwn() const;

    RoomNeeds &m_needs;
    const LocalUser &m_user;
    const ServiceRecords &m_records;
    ChatLog &m_chatLog;
    MuteStatus m_own;
    bool m_isAnnounced = false;
    QHash<QString, MuteStatus> m_inRecord; // as last read
    int m_orders = 0; // of the staff
    Turns m_turns;
    QHash<QString, std::array<std::optional<Mute>, 4>> m_decided; // by the staff; else the service's record holds
    QHash<QString, MuteStatus> m_ownWords;
    Scope m_following;
    Scope m_refreshing;
    Scope m_expiring;
    Scope m_ending;
};
