/*
 * Keeps the number and the optional custom theme of the room's look, and picks the theme to draw
 * with. A "template_update" message brings the look itself, while a fetch asks the service for it.
 * Both end in applyRoomTemplate, which alone sets the two values.
 */
#include "ChatTemplate.h"

#include "base/Json.h"

// Anything but an object, also null, means that there is no custom theme, so the number decides.
static std::optional<RoomTheme> readOptionalTheme(const QJsonValue &theme)
{
    return theme.isObject() ? std::optional(readRoomTheme(theme.toObject())) : std::nullopt;
}

ChatTemplate::ChatTemplate(RoomNeeds &needs, const LocalUser &user, const Standing &standing, RoomMessages &messages)
    : m_api(needs.api), m_user(user), m_settings(needs.settings)
{
    connect(&m_settings, &UserSettings::changed, this, &ChatTemplate::changed);
    messages.on("template_update", [this](const RoomMessage &message) {
        const auto theme = readOptionalTheme(message.content.value("template_data"));
        applyRoomTemplate(int(message.content.integer("template_id", 1)), theme);
        // Counts even when the message changes nothing, as the answer to a fetch under way may be
        // older than it.
        ++m_choices;
    });
    messages.setInquiry(
        Matter::Theme, [this](const RoomMessage &) { return fetchChatTemplate(); },
        [this] { return m_chatTemplateId; });
    connect(&standing, &Standing::returned, this, [this] { m_fetching.restart(fetchChatTemplate()); });
    if (user.join().roomNumber > 0)
        m_fetching.run(fetchChatTemplate());
}

const RoomTheme &ChatTemplate::currentRoomTheme() const
{
    return m_theme ? *m_theme : roomThemePreset(m_chatTemplateId);
}

const RoomTheme &ChatTemplate::effectiveRoomTheme() const
{
    return m_settings.darkMode() ? darkModeRoomTheme() : currentRoomTheme();
}

void ChatTemplate::applyRoomTemplate(int id, const std::optional<RoomTheme> &theme)
{
    // A custom theme can change under the same number, so both are compared: 3 with a new theme is
    // applied, 3 with the same one isn't.
    if (id < 1 || (id == m_chatTemplateId && theme == m_theme))
        return;
    m_chatTemplateId = id;
    m_theme = theme;
    Q_EMIT changed();
}

Task<> ChatTemplate::fetchChatTemplate()
{
    // Taken before the request: if it is 4 here and 5 after the reply, the reply is dropped.
    const int choices = m_choices;
    const QJsonObject question{{"room_number", m_user.join().roomNumber}};
    const ApiReply reply = co_await m_api.postJson(m_api.addresses().buildApiUrl("get_chat_template"), question);
    if (!reply.isSuccess() || choices != m_choices) // the staff may have changed the look since the request
        co_return;
    applyRoomTemplate(int(jsonInteger(reply.json["chat_template"]).value_or(1)),
                      readOptionalTheme(reply.json["chat_template_data"]));
}

Task<std::optional<QList<QJsonObject>>> ChatTemplate::fetchChatTemplates()
{
    const ApiReply reply = co_await m_api.postJson(m_api.addresses().buildApiUrl("get_chat_templates"), QJsonObject());
    const QJsonValue templates = reply.json["templates"];
    if (!reply.isSuccess() || !isListOrAbsent(templates))
        co_return std::nullopt;
    co_return jsonList(templates, [](const QJsonObject &entry) { return entry; });
}
