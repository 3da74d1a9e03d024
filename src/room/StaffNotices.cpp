#include "StaffNotices.h"

#include "base/ChatText.h"

StaffNotices::StaffNotices(const Translations &texts, const ParticipantNames &names, RoomMessages &messages,
                           ChatLog &chatLog)
    : m_texts(texts), m_names(names)
{
    const auto add = [&chatLog](const QString &text, const QString &type) {
        if (!text.isEmpty())
            chatLog.addSystemChatMessage(text, type);
    };
    messages.on("admin_notification", [add](const RoomMessage &message) {
        add(sanitizeChatText(message.content.text("text")), "admin_alert");
    });
    messages.on("system_notification", [this, add](const RoomMessage &message) {
        add(formatSystemNotification(message), message.content.text("messageType", "system"));
    });
}

QString StaffNotices::formatSystemNotification(const RoomMessage &message) const
{
    static const QStringList sentences{
        "error.shared_talk_granted",      "error.mic_transferred",  "error.admin_kicked_user",
        "error.admin_banned_user",        "error.admin_muted_user", "error.admin_unmuted_user",
        "error.admin_removed_from_queue",
    };
    if (message.isFromService())
        return sanitizeChatText(message.content.text("text"));
    const QString key = message.content.text("trKey");
    if (!sentences.contains(key))
        return {};
    const QString emoji = sanitizeShortName(message.content.text("trPrefix"));
    return (emoji.isEmpty() ? emoji : emoji + u' ') + m_texts.text(key, argumentsOf(message));
}

QVariantMap StaffNotices::argumentsOf(const RoomMessage &message) const
{
    const QString admin = m_names.participantDisplayLabel(message.sender, message.senderName);
    const QString target = message.content.text("targetIdentity").trimmed();
    const QVariantMap given = message.content.value("trArgs").toObject().toVariantMap();
    QVariantMap arguments{{"admin", admin}};
    for (const auto &[key, value] : given.asKeyValueRange()) {
        const QString text = value.toString();
        if (key == "admin" || key == "name")
            arguments[key] = admin;
        else if (key == "user" || key == "target")
            arguments[key] = target.isEmpty() ? m_names.labelForParticipantName(text)
                                              : m_names.participantDisplayLabel(target);
        else
            arguments[key] = sanitizeSingleLine(text);
    }
    return arguments;
}
