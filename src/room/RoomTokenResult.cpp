/*
 * Turns the service's reply to a request for a room token into one result: a grant with role,
 * rights, mutes and addresses, or a refusal with a text for the user and a code for the program. A
 * reply with a failure goes to refusal(), which tells a real refusal from a request that failed
 * otherwise. `success` is only set once a token has been found, so it has to be tested before the
 * other fields are used.
 */
#include "RoomTokenResult.h"

#include "base/JoinErrorCodes.h"
#include "base/Json.h"
#include "base/JsonRecord.h"
#include "base/Times.h"
#include "room/ConnectError.h"
#include "services/Change.h"
#include "services/RefusalKind.h"

// To be called only with a failure in the reply, as it is dereferenced untested. The text starts
// as a general description and gives way to the service's own words where these are fit to be
// shown.
static RoomTokenResult refusal(const ApiReply &reply, const Translations &texts)
{
    const JsonRecord json(reply.json);
    const Failure &failure = *reply.failure;
    RoomTokenResult result;
    result.refusal = describeConnectError(texts, failure);
    // Without a definite refusal, `lost` keeps the failure, and neither a code nor a ban is read
    // from the reply.
    if (resultOf(reply) != ChangeResult::Refused) {
        result.lost = failure;
        return result;
    }

    // A stock message is treated as no words at all: it is neither shown nor searched for a code.
    const QString words = reply.hasStockMessage ? QString() : jsonText(json.value("message")).trimmed();
    const bool isSentence = !words.isEmpty() && !isRefusalCode(words);
    // The message can be a bare code, which means nothing to a user. A refusal then shows the
    // general text, while other kinds of failure keep the description from above.
    if (isSentence || failure.kind == Failure::Refused)
        result.refusal = isSentence ? words : texts.text("error.token_failed");
    result.errorDetail = jsonText(json.value("detail"));
    result.banExpiresAt = parseFlexibleDateTime(json.value("expires_at"));
    // The failure's own code goes first, then a message that is itself a code, and last a code
    // found within the sentence.
    result.errorCode =
        failure.code.isEmpty() ? isRefusalCode(words) ? words.toLower() : joinErrorCodeIn(words) : failure.code;
    // Only a code that the table doesn't know is replaced, so a more exact one survives. With an
    // unknown code, a RateLimited failure becomes "rate_limited".
    if (joinErrorCode(result.errorCode).code.isEmpty()) { // by another code, or by words, it is the same
        if (failure.kind == Failure::SessionEnded)
            result.errorCode = "invalid_session";
        else if (failure.kind == Failure::RateLimited)
            result.errorCode = "rate_limited";
    }
    // The reason for a ban can stand in either field.
    const bool isBan = joinErrorCode(result.errorCode).concerned == JoinErrorCode::Present;
    // A detail that the service gave is kept, and a bare code is no reason. This has to follow the
    // choice of errorCode, on which isBan depends.
    if (result.errorDetail.isEmpty() && isBan && isSentence)
        result.errorDetail = words;
    return result;
}

RoomTokenResult readRoomTokenReply(const ApiReply &reply, const Translations &texts)
{
    if (reply.failure)
        return refusal(reply, texts);
    const JsonRecord json(reply.json);
    RoomTokenResult grant;
    grant.token = json.text("token");
    // Without a token nobody can enter, so this counts as refused although the service reported no
    // failure.
    if (grant.token.isEmpty()) {
        grant.refusal = texts.text("error.no_token_response");
        return grant;
    }

    const auto time = [&](const char *key) { return parseFlexibleDateTime(json.value(key)); };
    const auto muted = [&](const char *key) { return jsonBool(json.value(key)); };
    // Kept as raw JSON, because its comparison below also regards the type: the text "1" doesn't
    // equal the number 1.
    const QJsonValue reseller = json.value("is_reseller");

    grant.success = true;
    // The media server goes by the token, which names him, too.
    grant.identity = json.text("identity", jsonText(decodeJwtPayload(grant.token)["sub"]));
    // A master can have a lower role in the room's list as well; the higher one counts.
    grant.roleCode = json.truth("is_master") ? roles::master : int(json.integer("tp"));
    grant.roleLabel = json.text("role", grant.roleLabel);
    grant.welcomeMessage = json.text("welcome_message");
    grant.cameraMode = int(json.integer("camera_mode"));
    // A missing field counts as permission here.
    grant.canPublishVideo = json.truth("can_publish_video", true);
    grant.privateChatMembersOnly = json.truth("private_chat_members_only");
    // Needs roleCode, so it has to stay below it.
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
    // Flag and end are read separately, and the end isn't compared with the clock. So a mute can
    // be on here although its time has passed.
    grant.chatMutedUntil = time("chat_expires_at");
    grant.micMutedUntil = time("mic_expires_at");
    grant.cameraMutedUntil = time("camera_expires_at");
    grant.privateMutedUntil = time("private_expires_at");
    return grant;
}
