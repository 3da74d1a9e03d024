#include "AssistantSettings.h"

#include <cmath>

static constexpr double pointsPerMinute = 0.055; // the price that the service takes

QString assistantRuntimeText(const RoomAssistant &assistant, double points)
{
    if (points <= 0)
        return assistant.assistantText("no_balance");
    const qint64 minutes = std::llround(points / pointsPerMinute);
    if (minutes < 1)
        return assistant.assistantText("runtime_under_minute");
    if (minutes < 60)
        return assistant.assistantText("runtime_minutes", {{"count", minutes}});
    const qint64 hours = minutes / 60;
    if (minutes % 60 == 0)
        return assistant.assistantText("runtime_hours", {{"count", hours}});
    const QString hourWord = hours == 1 ? assistant.assistantText("hour_singular")
                                        : assistant.assistantText("hour_plural", {{"count", hours}});
    return assistant.assistantText("runtime_hours_minutes",
                                   {{"hours", hours}, {"hourWord", hourWord}, {"mins", minutes % 60}});
}

AssistantSettings::AssistantSettings(const PanelNeeds &needs) : m_needs(needs)
{
    const RoomAssistant *assistant = needs.assistant.get();
    connect(assistant, &RoomAssistant::changed, this, &AssistantSettings::changed);
    connect(assistant, &RoomAssistant::loaded, this, [this] {
        if (!std::exchange(m_isKnown, true))
            takeUnsaved();
        // Neither refreshing nor switching the assistant off saves the user's changes, so they must still be there.
        followOthers();
        Q_EMIT loaded();
    });
    // After a save the form shows the service's values: it may have corrected the name, and others of the staff
    // may have changed something. What the user has changed since he pressed "save" is kept.
    connect(assistant, &RoomAssistant::saved, this, [this](const AssistantChoice &sent) {
        if (!m_isKnown)
            return; // it was sent from a form that is closed
        m_loaded = sent;
        followOthers();
    });
    reload();
}

// A voice or a style that the lists don't offer stays until the user chooses another.
void AssistantSettings::discardAssistantChanges()
{
    const AssistantConfig saved = config();
    m_loaded = {saved.botName, saved.voiceId, saved.style};
    m_botName = saved.botName;
    m_voiceId = saved.voiceId;
    m_style = saved.style;
    Q_EMIT changed();
}

void AssistantSettings::takeUnsaved()
{
    const auto unsaved = m_needs.unsaved.take(m_needs.assistant->matter(), m_needs.ui.changes.account());
    if (!unsaved)
        return;
    const auto read = [](const QJsonObject &values) {
        return AssistantChoice{values["bot_name"].toString(), values["voice_id"].toString(),
                               values["style"].toString()};
    };
    m_loaded = read(unsaved->loaded);
    const AssistantChoice wanted = read(unsaved->wanted);
    m_botName = wanted.botName;
    m_voiceId = wanted.voiceId;
    m_style = wanted.style;
}

// Shows what others of the staff have changed, but keeps what the user has changed himself.
void AssistantSettings::followOthers()
{
    const AssistantConfig saved = config();
    const auto follow = [](QString &shown, QString &loaded, const QString &now) {
        if (shown.trimmed() == loaded || shown.trimmed() == now)
            shown = loaded = now;
    };
    follow(m_botName, m_loaded.botName, saved.botName);
    follow(m_voiceId, m_loaded.voiceId, saved.voiceId);
    follow(m_style, m_loaded.style, saved.style);
    Q_EMIT changed();
}

bool AssistantSettings::assistantSettingsChanged() const
{
    const AssistantConfig saved = config();
    return m_isKnown && (m_botName.trimmed() != saved.botName || m_voiceId != saved.voiceId || m_style != saved.style);
}

void AssistantSettings::toggleRoomAssistant(bool active)
{
    // Switching it off doesn't save what he has changed.
    const bool saves = active && assistantSettingsChanged();
    m_needs.assistant->order({saves ? std::optional(edit()) : std::nullopt, active, this});
}

QVariantList AssistantSettings::styles() const
{
    const std::pair<const char *, const char *> all[] = {
        {"natural", "record-voice-over"}, {"funny", "mood"}, {"smart", "lightbulb"}, {"warm", "favorite"}};
    QVariantList styles;
    for (const auto &[id, icon] : all) {
        const QString key = QStringLiteral("style_%1_").arg(id);
        styles << QVariantMap{{"id", id},
                              {"icon", icon},
                              {"text", m_needs.assistant->assistantText(key + "label")},
                              {"hint", m_needs.assistant->assistantText(key + "hint")}};
    }
    return styles;
}

QVariantMap AssistantSettings::shown(const AssistantVoice &voice) const
{
    const RoomAssistant &assistant = *m_needs.assistant;
    const QString key = "dialect_" + voice.dialect.toLower();
    const QString dialect = m_needs.ui.texts.has("admin.tavu_ai." + key) ? assistant.assistantText(key) : voice.dialect;
    const QString gender = assistant.assistantText(voice.isFemale ? "gender_female" : "gender_male");
    return {
        {"voiceId", voice.voiceId},
        {"number", voice.id},
        {"gender", gender},
        {"dialect", dialect},
        {"line", assistant.assistantText("voice_detail", {{"id", voice.id}, {"gender", gender}, {"dialect", dialect}})},
        {"picture", voice.avatarUrl},
        {"isFemale", voice.isFemale}};
}

QVariantList AssistantSettings::voices() const
{
    QVariantList voices;
    for (const AssistantVoice &voice : m_needs.assistant->voices())
        voices << shown(voice);
    return voices;
}

QVariantMap AssistantSettings::voice() const
{
    const QList<AssistantVoice> &all = m_needs.assistant->voices();
    const auto chosen =
        std::find_if(all.begin(), all.end(), [this](const AssistantVoice &each) { return each.voiceId == m_voiceId; });
    if (chosen != all.end())
        return shown(*chosen);
    return {{"line", m_needs.assistant->assistantText("default_voice")},
            {"picture", config().avatarUrl},
            {"isFemale", false}};
}
