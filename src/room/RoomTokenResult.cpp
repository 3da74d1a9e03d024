#include "RoomTokenResult.h"

#include "base/Json.h"
#include "base/JsonRecord.h"
#include "base/Times.h"
#include "room/ConnectError.h"

static RoomTokenResult refusal(const ApiReply &reply, const Translations &texts)
{
    const JsonRecord json(reply.json);
    RoomTokenResult result;
    result.errorCode = json.text("error");
    result.errorDetail = json.text("detail");
    result.banExpiresAt = parseFlexibleDateTime(json.value("expires_at"));

    // Only the service's own explanations are shown to the user. With these codes there was no answer,
    // so there is no explanation.
    static const QStringList unanswered = {"network_error", "http_error", "parse_error", "endpoint_not_found",
                                           "server_unavailable"};
    const QString message = unanswered.contains(result.errorCode)
                                ? describeConnectError(texts, *reply.failure)
                                : json.text("message", texts.text("error.token_failed"));
    // The reason for a ban can stand in either field.
    const bool isReason = result.isBan() && json.has("message") && !reply.hasStockMessage;
    if (result.errorDetail.isEmpty() && isReason)
        result.errorDetail = message;
    result.refusal = message;
    result.errorText = result.errorCode + ": " + message;
    if (!result.errorDetail.isEmpty())
        result.errorText += u'\n' + result.errorDetail;
    return result;
}

RoomTokenResult readRoomTokenReply(const ApiReply &reply, const Translations &texts)
{
    if (reply.failure)
        return refusal(reply, texts);
    const JsonRecord json(reply.json);
    RoomTokenResult grant;
    if (!json.has("token")) {
        grant.refusal = grant.errorText = texts.text("error.no_token_response");
        return grant;
    }

    const auto time = [&](const char *key) { return parseFlexibleDateTime(json.value(key)); };
    const auto muted = [&](const char *key) { return jsonBool(json.value(key)); };
    const QJsonValue reseller = json.value("is_reseller");

    grant.success = true;
    grant.token = json.text("token");
    grant.identity = json.text("identity");
    // A master can have a lower role in the room's list as well; the higher one counts.
    grant.roleCode = json.truth("is_master") ? roles::master : int(json.integer("tp"));
    grant.roleLabel = json.text("role", grant.roleLabel);
    grant.welcomeMessage = json.text("welcome_message");
    grant.cameraMode = int(json.integer("camera_mode"));
    grant.canPublishVideo = json.truth("can_publish_video", true);
    grant.privateChatMembersOnly = json.truth("private_chat_members_only");
    grant.memberPermissions = readPermissions(grant.roleCode, json.value("member_permissions"));

    grant.isRegistered = json.truth("is_registered");
    grant.registrationType = json.text("registration_type");
    grant.registrationMessage = json.text("registration_message");
    grant.profileKey = json.text("registration_alk");
    grant.registrationNameBg = json.text("registration_name_bg");
    grant.registrationPic = json.text("registration_pic");
    // Agreed: the service writes it as true or as 1, and nothing else counts.
    grant.isReseller = reseller == QJsonValue(true) || reseller == QJsonValue(1);

    grant.mediaServerUrl = json.text("livekit_url");
    grant.apiBaseUrl = json.text("go_api_url");
    grant.kitBaseUrl = json.text("kit_url");

    grant.isChatMuted = muted("is_chat_muted");
    grant.isMicMuted = muted("is_mic_muted");
    grant.isCameraMuted = muted("is_camera_muted");
    grant.isPrivateMuted = muted("is_private_muted");
    grant.mutedBy = json.text("muted_by");
    grant.chatMutedUntil = time("chat_expires_at");
    grant.micMutedUntil = time("mic_expires_at");
    grant.cameraMutedUntil = time("camera_expires_at");
    grant.privateMutedUntil = time("private_expires_at");
    return grant;
}
