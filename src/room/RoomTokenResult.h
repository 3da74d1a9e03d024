// The service's answer when the user wants to enter a room: the token that lets him in, together with all his rights
// there; or the reason why he can't enter.
#pragma once

#include "base/Permissions.h"
#include "base/Translations.h"
#include "room/MuteStatus.h"
#include "services/ServiceApi.h"

#include <QDateTime>

// Who may show his camera in a room, as the service numbers it
enum CameraMode { CamerasForAll = 0, CamerasForMembers = 1, CamerasForStaff = 2 };

struct RoomTokenResult {
    bool success = false;
    Clock::Duration askedAt = {}; // by Clock::elapsed(); what the service has decided since then, this doesn't know

    QString token;
    QString identity;
    int roleCode = 0; // see base/Roles.h
    QString roleLabel = "Visitor";
    QString welcomeMessage;
    int cameraMode = CamerasForAll; // with any number that CameraMode lacks, the next value decides
    bool canPublishVideo = true;
    bool privateChatMembersOnly = false;
    Permissions memberPermissions;

    bool isRegistered = false;
    QString registrationType; // null when there is none, like the next four
    QString registrationMessage;
    QString profileKey; // lets the user edit his profile
    QString registrationNameBg;
    QString registrationPic;
    bool isReseller = false;

    // The room's own servers; the last two are for the service's calls, see ServiceAddresses
    QString mediaServerUrl;
    QString apiBaseUrl;
    QString kitBaseUrl;

    bool isChatMuted = false;
    bool isMicMuted = false;
    bool isCameraMuted = false;
    bool isPrivateMuted = false;
    QString mutedBy;
    QDateTime chatMutedUntil; // invalid without an end, like the next ones
    QDateTime micMutedUntil;
    QDateTime cameraMutedUntil;
    QDateTime privateMutedUntil;

    // When he can't enter
    QString refusal;     // a sentence for him: "The room is full"
    QString errorCode;   // "room_full"; empty when the service gave no reason that is known here
    QString errorDetail; // what people have written: why he is banned, or when the room opens again
    QDateTime banExpiresAt;
    std::optional<Failure> lost; // why the service hasn't answered

    MuteStatus mutes() const
    {
        return {.chat = {isChatMuted, chatMutedUntil},
                .mic = {isMicMuted, micMutedUntil},
                .camera = {isCameraMuted, cameraMutedUntil},
                .privateChat = {isPrivateMuted, privateMutedUntil},
                .mutedBy = mutedBy};
    }
};

// Throws FailureError when a value of a granted token has an unexpected type.
RoomTokenResult readRoomTokenReply(const ApiReply &reply, const Translations &texts);
