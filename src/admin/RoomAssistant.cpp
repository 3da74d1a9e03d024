#include "RoomAssistant.h"

#include "base/Json.h"

using namespace std::chrono_literals;

AssistantConfig readAssistantConfig(const QJsonValue &json)
{
    AssistantConfig config;
    config.isEnabled = json["enabled"].toBool();
    config.isActive = json["active"].toBool();
    config.botName = jsonText(json["bot_name"], config.botName);
    config.points = jsonReal(json["points_balance"]).value_or(jsonReal(json["minutes_balance"]).value_or(0));
    config.voiceId = jsonText(json["voice_id"]);
    config.avatarUrl = jsonText(json["avatar_url"]);
    config.style = jsonText(json["style"], config.style);
    return config;
}

static std::optional<AssistantVoice> readAssistantVoice(const QJsonObject &json)
{
    const AssistantVoice voice{.id = jsonInteger(json["id"]).value_or(0),
                               .voiceId = jsonText(json["voice_id"]),
                               .isFemale = json["gender"] == "female",
                               .dialect = jsonText(json["dialect"], "neutral"),
                               .avatarUrl = jsonText(json["avatar_url"])};
    return voice.voiceId.isEmpty() ? std::nullopt : std::optional(voice);
}

void RoomAssistant::tell(const QString &key, const QColor &color) const
{
    m_ui.notices.showSnackBar(assistantText(key), color, 4s);
}

void RoomAssistant::setBusy(bool is)
{
    m_isBusy = is;
    Q_EMIT changed();
}

void RoomAssistant::loadAssistantSettings()
{
    m_loading.restart(load());
}

Task<> RoomAssistant::load()
{
    m_errorText.clear();
    m_isLoading = true;
    Q_EMIT changed();
    if (m_actions.calls().hasSession())
        co_await fetchSettings();
    else
        m_errorText = assistantText("not_connected");
    m_isLoading = false;
    Q_EMIT changed();
}

Task<> RoomAssistant::fetchSettings()
{
    const ApiReply reply = co_await m_actions.calls().post("tavu_ai/config");
    if (!reply.isSuccess()) {
        m_errorText = assistantText("load_failed");
        co_return;
    }
    const AssistantConfig config = readAssistantConfig(reply.json["tavu_ai"]);
    if (config.isEnabled) {
        const ApiReply voices = co_await m_actions.calls().post("tavu_ai/voices");
        m_voices = voices.isSuccess() ? jsonList(voices.json["voices"], readAssistantVoice) : QList<AssistantVoice>();
    }
    m_config = config;
    Q_EMIT loaded();
}

void RoomAssistant::saveAssistantSettings(const AssistantChoice &choice)
{
    if (m_isBusy || !m_actions.calls().hasSession())
        return;
    m_changing.restart([this, choice]() -> Task<> { co_await save(choice, false); });
}

Task<bool> RoomAssistant::save(AssistantChoice choice, bool isSilent)
{
    if (choice.botName.isEmpty()) {
        tell("enter_bot_name", Outcome::orange);
        co_return false;
    }
    setBusy(true);
    const QJsonObject question{{"bot_name", choice.botName}, {"voice_id", choice.voiceId}, {"style", choice.style}};
    const ApiReply reply = co_await m_actions.calls().post("tavu_ai/update_room", question);
    if (reply.isSuccess()) {
        m_config = readAssistantConfig(reply.json["tavu_ai"]);
        Q_EMIT saved();
        Q_EMIT m_actions.changed();
        if (!isSilent)
            tell("saved_success", Outcome::green);
    } else {
        tell("save_failed", Outcome::red);
    }
    setBusy(false);
    co_return reply.isSuccess();
}

void RoomAssistant::toggleRoomAssistant(bool active, const std::optional<AssistantChoice> &unsaved)
{
    if (!m_isBusy && m_actions.calls().hasSession())
        m_changing.restart(toggle(active, unsaved));
}

Task<> RoomAssistant::toggle(bool active, std::optional<AssistantChoice> unsaved)
{
    if (active && unsaved) {
        const bool isSaved = co_await save(*unsaved, true);
        if (!isSaved)
            co_return;
    }
    setBusy(true);
    const QJsonObject question{{"active", active}};
    const ApiReply reply = co_await m_actions.calls().post("tavu_ai/set_active", question);
    if (reply.isSuccess()) {
        loadAssistantSettings();
        Q_EMIT m_actions.changed();
    } else {
        tell("toggle_failed", Outcome::red);
    }
    setBusy(false);
}
