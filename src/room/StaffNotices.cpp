/*
 * Shows notices about staff actions in the chat and passes them to the other programs. A notice is
 * sent as a finished sentence and also as a text key with arguments; the receiver here uses only
 * the key and arguments, and builds the sentence from its own translations. Alerts are sent just
 * to participants whose role is admin or higher, and the receiver shows them only if its user is
 * staff.
 */
#include "StaffNotices.h"

#include "base/ChatText.h"
#include "room/LocalUser.h"
#include "room/RoomConnection.h"

QString muteRestrictionText(const Translations &texts, MuteType type)
{
    return texts.text("error.mute_restriction_" + memberName(type));
}

static QString oneLine(const QString &text)
{
    return sanitizeText(removeLoneSurrogates(text), Lines::One, 300);
}

StaffNotices::StaffNotices(const Clock &clock, const Translations &texts, const RoomConnection &connection,
                           const LocalUser &user, const RoomRoles &roles, const ParticipantNames &names,
                           RoomMessages &messages, ChatLog &chatLog)
    : m_clock(clock), m_texts(texts), m_connection(connection), m_user(user), m_roles(roles), m_names(names),
      m_messages(messages), m_chatLog(chatLog)
{
    // The handlers keep copies of this after the constructor has returned, so the ChatLog must
    // outlive them. Skipping empty texts is also how a rejected system notification disappears.
    const auto add = [&chatLog](const QString &text, const QString &type) {
        if (!text.isEmpty())
            chatLog.addSystemChatMessage(text, type);
    };
    messages.on("admin_notification", [this, add](const RoomMessage &message) {
        const QString text = oneLine(message.content.text("text"));
        // The text is checked before it goes into the sentence, since add() would see only the
        // filled sentence.
        if (!text.isEmpty() && m_roles.isStaff(m_user.localIdentity()))
            add(m_texts.text("error.staff_alert", {{"name", nameOf(message)}, {"text", text}}), "admin_alert");
    });
    messages.on("system_notification", [this, add](const RoomMessage &message) {
        // Any other type that the sender gives is shown as an ordinary system message.
        const bool isAlert = message.content.text("messageType") == "admin_alert";
        add(formatSystemNotification(message), isAlert ? "admin_alert" : "system");
    });
    QObject::connect(&messages, &RoomMessages::unsignedNotice, &chatLog, [&texts, add](const QString &told) {
        const QString text = oneLine(told);
        if (!text.isEmpty())
            add(texts.text("error.unsigned_notice", {{"text", text}}), "unsigned");
    });
}

// The words are sent beside the kind, as older programs know only them.
void StaffNotices::nameMute(QVariantMap &values) const
{
    const auto type = memberNamed<MuteType>(values.value("muteType").toString());
    // An unknown or missing kind still fills its place in the sentence; argumentsOf() relies on
    // that, as it calls this for every notice.
    values["type"] = type ? muteRestrictionText(m_texts, *type) : "…";
}

void StaffNotices::broadcastSystemNotification(const Notice &notice)
{
    if (!m_connection.wasConnected())
        return;
    QVariantMap values = notice.values;
    if (values.contains("muteType"))
        nameMute(values);
    const QString text = notice.prefix + m_texts.text(notice.key, values);
    m_chatLog.addSystemChatMessage(text, notice.type);
    QJsonObject message{{"type", "system_notification"}, {"text", text},
                        {"messageType", notice.type},    {"ts", m_clock.msSinceEpoch()},
                        {"trKey", notice.key},           {"trArgs", QJsonObject::fromVariantMap(values)}};
    if (!notice.prefix.isEmpty())
        message.insert("trPrefix", notice.prefix);
    if (!notice.target.isEmpty())
        message.insert("targetIdentity", notice.target);
    m_messages.send(message);
}

void StaffNotices::broadcastAdminAlert(const QString &text)
{
    if (!m_connection.wasConnected())
        return;
    if (m_user.localRole() >= roles::admin)
        m_chatLog.addSystemChatMessage(text, "admin_alert");
    QStringList staff;
    for (const MediaParticipant *other : m_connection.others()) {
        if (m_roles.participantRole(other->identity) >= roles::admin)
            staff << other->identity;
    }
    // The list must not be empty here: SpeakingTime passes an empty one to reach everybody, so the
    // alert would go to the whole room.
    if (!staff.isEmpty())
        m_messages.send({{"type", "admin_notification"}, {"text", text}, {"ts", m_clock.msSinceEpoch()}}, staff);
}

QString StaffNotices::formatSystemNotification(const RoomMessage &message) const
{
    // A key that isn't listed gives an empty text, and nothing is shown. A new kind of notice must
    // therefore be added here too, or only its sender sees it.
    static const QStringList sentences{
        "error.shared_talk_granted",      "error.mic_transferred",  "error.admin_kicked_user",
        "error.admin_banned_user",        "error.admin_muted_user", "error.admin_unmuted_user",
        "error.admin_removed_from_queue",
    };
    const QString key = message.content.text("trKey");
    if (!sentences.contains(key))
        return {};
    const QString emoji = sanitizeShortName(message.content.text("trPrefix"));
    // A prefix that isn't exactly one emoji is dropped, but the sentence stays.
    return (isSingleEmoji(emoji) ? emoji + u' ' : QString()) + m_texts.text(key, argumentsOf(message));
}

QString StaffNotices::nameOf(const RoomMessage &message) const
{
    return m_names.participantDisplayLabel(message.sender, message.senderName);
}

QVariantMap StaffNotices::argumentsOf(const RoomMessage &message) const
{
    const QString admin = nameOf(message);
    const QString target = message.content.text("targetIdentity").trimmed();
    const QVariantMap given = message.content.value("trArgs").toObject().toVariantMap();
    QVariantMap arguments{{"admin", admin}};
    // Names are looked up here instead of being taken as sent: if trArgs names somebody else as
    // "admin", the sender's own label still appears. The target's label comes from his identity
    // when there is one, else from the name given. Keys that aren't handled here are dropped,
    // among them "type", which nameMute() fills in afterwards.
    for (const auto &[key, value] : given.asKeyValueRange()) {
        const QString text = value.toString();
        if (key == "admin" || key == "name")
            arguments[key] = admin;
        else if (key == "user" || key == "target")
            arguments[key] =
                target.isEmpty() ? m_names.labelForParticipantName(text) : m_names.participantDisplayLabel(target);
        else if (key == "muteType")
            arguments[key] = text;
    }
    nameMute(arguments);
    return arguments;
}
