#include "RoomSettings.h"

#include "base/Json.h"
#include "base/JsonRecord.h"

namespace {

template <typename Value>
struct Field {
    const char *key;
    Value RoomSettings::*value;
};

const Field<QString> texts[] = {
    {"room_name", &RoomSettings::roomName},
    {"owner_name", &RoomSettings::ownerName},
    {"created_at", &RoomSettings::createdAt},
    {"expires_at", &RoomSettings::expiresAt},
    {"room_image_url", &RoomSettings::roomImageUrl},
    {"lock_message", &RoomSettings::lockMessage},
    {"welcome_message", &RoomSettings::welcomeMessage},
};
const Field<bool> switches[] = {
    {"shared_talk_enabled", &RoomSettings::sharedTalkEnabled},
    {"room_locked", &RoomSettings::roomLocked},
    {"private_chat_members_only", &RoomSettings::privateChatMembersOnly},
    {"switch_login_enabled", &RoomSettings::switchLoginEnabled},
};
const Field<int> numbers[] = {
    {"room_number", &RoomSettings::roomNumber},
    {"max_participants", &RoomSettings::maxParticipants},
    {"voice_message_mode", &RoomSettings::voiceMessageMode},
    {"camera_mode", &RoomSettings::cameraMode},
    {"talk_time_visitor", &RoomSettings::talkTimeVisitor},
    {"talk_time_member", &RoomSettings::talkTimeMember},
    {"talk_time_admin", &RoomSettings::talkTimeAdmin},
    {"max_admin", &RoomSettings::maxAdmin},
    {"max_member", &RoomSettings::maxMember},
    {"max_tp4", &RoomSettings::maxTp4},
    {"max_tp5", &RoomSettings::maxTp5},
    {"current_admins", &RoomSettings::currentAdmins},
    {"current_members", &RoomSettings::currentMembers},
    {"current_tp4", &RoomSettings::currentTp4},
    {"current_tp5", &RoomSettings::currentTp5},
};

// The service writes some numbers and truth values as texts.
int numberOf(const JsonRecord &record, const QString &key)
{
    const auto number = jsonReal(record.value(key));
    if (!number || std::abs(*number) > INT_MAX)
        JsonRecord::refuse(key);
    return int(*number);
}

int readChatTemplateId(const JsonRecord &record)
{
    if (!record.has("chat_template"))
        return 1;
    const auto id = jsonInteger(record.value("chat_template"));
    if (!id || *id > INT_MAX)
        JsonRecord::refuse("chat_template");
    // A look that the program doesn't bring along is kept: the service may have more.
    return int(std::max<qint64>(1, *id));
}

bool truthOf(const JsonRecord &record, const QString &key)
{
    const QString text = record.value(key).toVariant().toString().toLower();
    const bool isTrue = text == "true" || text == "1";
    if (!isTrue && text != "false" && text != "0")
        JsonRecord::refuse(key);
    return isTrue;
}

} // namespace

RoomSettings readRoomSettings(const QJsonValue &json)
{
    if (!json.isObject())
        JsonRecord::refuse("settings");
    const JsonRecord record(json.toObject());
    RoomSettings settings;
    for (const auto &[key, text] : texts)
        settings.*text = record.text(key);
    for (const auto &[key, isOn] : switches) {
        if (record.has(key))
            settings.*isOn = truthOf(record, key);
    }
    for (const auto &[key, number] : numbers) {
        if (record.has(key))
            settings.*number = numberOf(record, key);
    }
    if (record.values().contains("description"))
        settings.description = record.text("description", "");
    settings.chatTemplate = readChatTemplateId(record);
    return settings;
}

RoomSettings readRoomSettingsToChange(const QJsonValue &json)
{
    const RoomSettings settings = readRoomSettings(json);
    // The service may leave out what is empty. Of any other setting that it doesn't tell, nobody knows how it stands.
    const JsonRecord told(json.toObject());
    const QJsonObject usual = savedValues({});
    for (auto each = usual.begin(); each != usual.end(); ++each) {
        const bool isEmpty = *each == QJsonValue(false) || *each == QJsonValue(0) || *each == QJsonValue("");
        if (!isEmpty && !isOptionalSetting(each.key()) && !told.has(each.key()))
            JsonRecord::refuse(each.key());
    }
    return settings;
}

bool isOptionalSetting(const QString &key)
{
    return key == "description" || key == "switch_login_enabled";
}

QJsonObject savedValues(const RoomSettings &settings)
{
    return {{"shared_talk_enabled", settings.sharedTalkEnabled},
            {"camera_mode", settings.cameraMode},
            {"voice_message_mode", settings.voiceMessageMode},
            {"room_locked", settings.roomLocked},
            {"lock_message", settings.lockMessage},
            {"private_chat_members_only", settings.privateChatMembersOnly},
            {"welcome_message", settings.welcomeMessage},
            {"talk_time_visitor", settings.talkTimeVisitor},
            {"talk_time_member", settings.talkTimeMember},
            {"talk_time_admin", settings.talkTimeAdmin},
            {"chat_template", settings.chatTemplate},
            {"description", settings.description},
            {"switch_login_enabled", settings.switchLoginEnabled}};
}
