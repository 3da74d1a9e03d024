// What somebody is muted from in a room, and until when.
#pragma once

#include <QDateTime>
#include <QJsonObject>

#include <array>
#include <optional>

struct Mute {
    bool isOn = false;
    QDateTime expiresAt = {}; // invalid: without an end

    bool operator==(const Mute &) const = default;
};

struct MuteStatus {
    Mute chat, mic, camera, privateChat;
    QString mutedBy;

    // Describes one of the four kinds, for loops over all of them: `status.*kind.mute`
    struct Kind {
        Mute MuteStatus::*mute;
        const char *name; // the name that the service uses, as in "chat_expires_at"
        size_t place;     // in `kinds`

        QString flag() const; // "is_chat_muted"
    };
    static const std::array<Kind, 4> kinds;
    static QList<Kind> kindsNamed(const QString &name); // also for "all"; empty for an unknown name

    MuteStatus at(const QDateTime &now) const; // without mutes that have ended by then
    bool isAny() const { return chat.isOn || mic.isOn || camera.isOn || privateChat.isOn; }
    bool operator==(const MuteStatus &) const = default;
};

// Reads the answer of one of the service's calls for mutes. Nothing when it doesn't tell them, or can't be read.
std::optional<MuteStatus> readMuteStatusReply(const QJsonObject &reply);

// Reads the same flags from the service's record of a participant.
MuteStatus readMuteFlags(const QJsonObject &json);

// Combines two states: somebody is muted when either says so, until the later end.
MuteStatus mergeMuteStatus(const MuteStatus &first, const MuteStatus &second);
