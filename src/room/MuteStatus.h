// From what somebody is muted in a room, and until when.
#pragma once

#include <QDateTime>
#include <QJsonObject>

#include <array>
#include <optional>

struct Mute {
    bool isOn = false;
    QDateTime expiresAt = {}; // invalid: no end

    bool operator==(const Mute &) const = default;
};

struct MuteStatus {
    Mute chat, mic, camera, privateChat;
    QString mutedBy;

    // For going through all four: `status.*kind.mute`
    struct Kind {
        Mute MuteStatus::*mute;
        const char *name; // as in "chat_expires_at"
        size_t place;     // in `kinds`

        QString flag() const; // "is_chat_muted"
    };
    static const std::array<Kind, 4> kinds;
    static QList<Kind> kindsNamed(const QString &name); // also "all"; empty for another name

    MuteStatus at(const QDateTime &now) const; // without what is over by then
    bool isAny() const { return chat.isOn || mic.isOn || camera.isOn || privateChat.isOn; }
    bool operator==(const MuteStatus &) const = default;
};

// The answer of one mute-status endpoint; nothing when it didn't tell, or can't be read.
std::optional<MuteStatus> readMuteStatusReply(const QJsonObject &reply);

// The same flags where the service stamps them.
MuteStatus readMuteFlags(const QJsonObject &json);

// Muted is who is muted in either, for the longer time.
MuteStatus mergeMuteStatus(const MuteStatus &first, const MuteStatus &second);
