// What the service answers to the wish to enter a room: the token that opens it, with all that it decides about the
// user there, or why not.
#pragma once

#include "base/Permissions.h"
#include "base/Translations.h"
#include "services/ServiceApi.h"

#include <QDateTime>

struct RoomTokenResult {
    bool success = false;

    QString token;
    QString identity;
    int roleCode = 0; // see RoomRoles
    QString roleLabel = "Visitor";
    QString welcomeMessage;
    bool canPublishVideo = true;
    int cameraMode = 0;
    bool privateChatMembersOnly = false;
    Permissions memberPermissions;

    bool isRegistered = false;
    QString registrationType; // this and the next four are null when there is none
    QString registrationMessage;
    QString registrationAlk;
    QString registrationNameBg;
    QString registrationPic;
    bool isReseller = false;

    QString mediaServerUrl;
    QString apiBaseUrl;
    QString kitBaseUrl;

    bool isChatMuted = false;
    bool isMicMuted = false;
    bool isCameraMuted = false;
    bool isPrivateMuted = false;
    QString mutedBy;
    QDateTime chatMutedUntil; // these are invalid without an end
    QDateTime micMutedUntil;
    QDateTime cameraMutedUntil;
    QDateTime privateMutedUntil;

    // Of a refusal
    QString refusal;   // "The room is full"
    QString errorText; // "room_full: The room is full", and the service's notes below it
    QString errorDetail;
    QString errorCode;
    QDateTime banExpiresAt;
};

// Throws FailureError when a value of a granted token has an unexpected type.
RoomTokenResult readRoomTokenReply(const ApiReply &reply, const Translations &texts);
