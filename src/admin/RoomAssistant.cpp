#include "RoomAssistant.h"

#include "admin/ContestedValues.h"
#include "base/Json.h"

using namespace std::chrono_literals;

AssistantConfig readAssistantConfig(const QJsonValue &json)
{
    AssistantConfig config;
    config.isEnabled = json["enabled"].toBool();
    config.isActive = json["active"].toBool();
    config.botName = jsonText(json["bot_name"], config.botName);
    // The service has two names for the same balance.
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

Task<std::optional<AssistantConfig>> RoomAssistant::fetchConfig() const
{
    const ApiReply reply = co_await m_actions.calls().post("tavu_ai/config");
    co_return reply.isSuccess() ? std::optional(readAssistantConfig(reply.json["tavu_ai"])) : std::nullopt;
}

Task<> RoomAssistant::fetchSettings()
{
    const auto config = co_await fetchConfig();
    if (!config) {
        m_errorText = assistantText("load_failed");
        co_return;
    }
    if (config->isEnabled) {
        const ApiReply voices = co_await m_actions.calls().post("tavu_ai/voices");
        if (!voices.isSuccess() || !isListOrAbsent(voices.json["voices"])) {
            m_errorText = assistantText("load_failed");
            co_return;
        }
        m_voices = jsonList(voices.json["voices"], readAssistantVoice);
    }
    m_config = config;
    Q_EMIT loaded();
}

void RoomAssistant::saveAssistantSettings(const AssistantEdit &edit)
{
    if (m_isBusy || !m_actions.calls().hasSession())
        return;
    if (edit.wanted.botName.isEmpty())
        return m_ui.refuse("admin.tavu_ai.enter_bot_name");
    m_changing.restart([this, edit]() -> Task<> {
        const Outcome outcome = co_await save(edit);
        outcome.tell(m_ui);
    });
}

static QJsonObject savedValues(const AssistantChoice &choice)
{
    return {{"bot_name", choice.botName}, {"voice_id", choice.voiceId}, {"style", choice.style}};
}

static QJsonObject savedValues(const AssistantConfig &config)
{
    return savedValues(AssistantChoice{config.botName, config.voiceId, config.style});
}

Task<Outcome> RoomAssistant::save(AssistantEdit edit)
{
    setBusy(true);
    const Outcome outcome = co_await mergeAndSave(savedValues(edit.loaded), savedValues(edit.wanted));
    if (outcome.isDone()) {
        Q_EMIT saved(edit.wanted);
        m_actions.markChanged();
    }
    setBusy(false);
    co_return outcome;
}

Task<Outcome> RoomAssistant::mergeAndSave(QJsonObject loaded, QJsonObject wanted)
{
    const auto present = co_await fetchConfig();
    if (!present)
        co_return Outcome::failed(m_ui.text("error.connection_error"));
    const FormMerge form{loaded, wanted, savedValues(*present)};
    const QHash<QString, QString> names{{"bot_name", "admin.tavu_ai.bot_name_label"},
                                        {"voice_id", "admin.tavu_ai.voice_section"},
                                        {"style", "admin.tavu_ai.talk_style"}};
    const auto merged = co_await mergeAndAsk(m_ui, form, names);
    if (!merged)
        co_return Outcome::dropped();
    const QJsonObject question = *merged;
    Change change;
    change.tries = 2;
    change.send = [this, question] { return m_actions.calls().postOnce("tavu_ai/update_room", question); };
    change.holds = [this, question, before = savedValues(*present)]() -> Task<std::optional<bool>> {
        const auto now = co_await fetchConfig();
        co_return now ? std::optional(hasTaken(question, before, savedValues(*now))) : std::nullopt;
    };
    const ChangeResult result = co_await makeChange(m_ui.clock, change);
    if (result.isDone()) {
        const QJsonValue told = result.reply.json["tavu_ai"]; // the service may have corrected the name
        m_config = told.isObject() ? readAssistantConfig(told) : *present;
        if (!told.isObject()) {
            m_config->botName = question["bot_name"].toString();
            m_config->voiceId = question["voice_id"].toString();
            m_config->style = question["style"].toString();
        }
    }
    co_return Outcome::of(m_ui, result, assistantText("saved_success"), assistantText("save_failed"));
}

void RoomAssistant::toggleRoomAssistant(bool active, const std::optional<AssistantEdit> &unsaved)
{
    if (m_isBusy || !m_actions.calls().hasSession())
        return;
    if (active && unsaved && unsaved->wanted.botName.isEmpty())
        return m_ui.refuse("admin.tavu_ai.enter_bot_name");
    m_changing.restart(toggle(active, unsaved));
}

Task<> RoomAssistant::toggle(bool active, std::optional<AssistantEdit> unsaved)
{
    if (active && unsaved) {
        const Outcome outcome = co_await save(*unsaved);
        if (!outcome.isDone()) {
            outcome.tell(m_ui);
            co_return;
        }
    }
    setBusy(true);
    // The request is sent only once, as switching the assistant on costs points. Afterwards its state is
    // loaded, whatever the result was.
    Change change;
    change.send = [this, active] { return m_actions.calls().postOnce("tavu_ai/set_active", {{"active", active}}); };
    change.holds = [this, active]() -> Task<std::optional<bool>> {
        const auto now = co_await fetchConfig();
        co_return now ? std::optional(now->isActive == active) : std::nullopt;
    };
    const ChangeResult result = co_await makeChange(m_ui.clock, change);
    if (result.isDone()) {
        // The button must not offer the same again until the settings are loaded, which can also fail.
        if (m_config)
            m_config->isActive = active;
        m_actions.markChanged();
    } else {
        Outcome::of(m_ui, result, {}, assistantText("toggle_failed")).tell(m_ui);
    }
    if (result.kind != ChangeResult::Refused)
        loadAssistantSettings();
    setBusy(false);
}
