/*
 * Loads the settings of the room's assistant and carries out orders to save them or to switch it
 * on or off. load() fills m_config and m_voices through fetchSettings(). An order goes from
 * order() to pursue(), which hands the free function carryOut() to AccountChanges under the key
 * matter(); the same key tells isBusy() about it and makes loading wait. Saving merges the user's
 * values with those the service has by then, and switching comes after it.
 */
#include "RoomAssistant.h"

#include "admin/ContestedValues.h"
#include "base/Json.h"

using namespace std::chrono_literals;

// A field that the service leaves out keeps the default of AssistantConfig where one is passed on,
// and is otherwise empty, false or zero. A value that isn't an object reads the same way.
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
    // A voice is chosen and saved by its voice_id, so an entry without one is no use as a choice.
    return voice.voiceId.isEmpty() ? std::nullopt : std::optional(voice);
}

// Nothing means that the request failed. A successful reply without settings still gives a config,
// made of defaults.
static Task<std::optional<AssistantConfig>> fetchConfig(ModerationCalls calls)
{
    const ApiReply reply = co_await calls.post("tavu_ai/config");
    co_return reply.isSuccess() ? std::optional(readAssistantConfig(reply.json["tavu_ai"])) : std::nullopt;
}

RoomAssistant::RoomAssistant(const Ui &ui, PanelActions &actions, const UnsavedForms &unsaved)
    : m_ui(ui), m_actions(actions), m_unsaved(unsaved)
{
    // isBusy() reads its answer from the account's changes, so whoever shows it must look again
    // when those change.
    connect(&ui.changes, &AccountChanges::changed, this, &RoomAssistant::changed);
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
        m_errorText = m_ui.text("error.no_session");
    m_isLoading = false;
    Q_EMIT changed();
}

Task<> RoomAssistant::fetchSettings()
{
    // Waits for an order that is still under way, as the service could otherwise answer with the
    // values from before it.
    co_await m_ui.changes.settled(matter());
    const auto config = co_await fetchConfig(m_actions.calls());
    if (!config) {
        m_errorText = assistantText("load_failed");
        co_return;
    }
    if (config->isEnabled) {
        const ApiReply voices = co_await m_actions.calls().post("tavu_ai/voices");
        // A reply without the list passes as one without voices, but anything else in its place is
        // a failure.
        if (!voices.isSuccess() || !isListOrAbsent(voices.json["voices"])) {
            m_errorText = assistantText("load_failed");
            co_return;
        }
        m_voices = jsonList(voices.json["voices"], readAssistantVoice);
    }
    // Assigned only after the voices have arrived. When either request fails, the earlier config
    // and voices both stay, and loaded() isn't emitted.
    m_config = config;
    Q_EMIT loaded();
}

static QJsonObject savedValues(const AssistantChoice &choice)
{
    return {{"bot_name", choice.botName}, {"voice_id", choice.voiceId}, {"style", choice.style}};
}

static QJsonObject savedValues(const AssistantConfig &config)
{
    // Goes through AssistantChoice so that both kinds of values get the same keys, which the merge
    // and the request rely on.
    return savedValues(AssistantChoice{config.botName, config.voiceId, config.style});
}

static QString assistantText(const Ui &ui, const QString &key)
{
    return ui.text("admin.tavu_ai." + key);
}

static Task<AssistantChange> mergeAndSave(Ui ui, ModerationCalls calls, UnsavedForm form, QPointer<QObject> view)
{
    // The service is asked first, because others may have saved since the form was loaded. The
    // merge needs all three: the loaded, the wanted and the present values.
    const auto present = co_await fetchConfig(calls);
    if (!present)
        co_return AssistantChange{Outcome::failed(ui.text("error.connection_error"))};
    const QJsonObject before = savedValues(*present);
    const FormMerge merge{form.loaded, form.wanted, before};
    const QHash<QString, QString> names{{"bot_name", "admin.tavu_ai.bot_name_label"},
                                        {"voice_id", "admin.tavu_ai.voice_section"},
                                        {"style", "admin.tavu_ai.talk_style"}};
    if (!merge.contested().isEmpty()) {
        const auto decided = co_await askWhose(ui, merge, names, view);
        if (!decided)
            co_return AssistantChange{Outcome::dropped()};
        // What the service has now becomes the basis and the user's decision the wish. Then
        // everything starts anew, since the values can have changed again while he was deciding.
        form.loaded = before;
        form.wanted = *decided;
        co_return co_await mergeAndSave(ui, calls, form, view);
    }
    const QJsonObject question = merge.merged();
    // A second try writes the same values again, so two are allowed here, while switchAssistant()
    // doesn't ask for any.
    Change change;
    change.tries = 2;
    change.send = [calls, question] { return calls.postOnce("tavu_ai/update_room", question); };
    change.holds = [calls, question, before]() -> Task<std::optional<bool>> {
        const auto now = co_await fetchConfig(calls);
        // When the service can't be asked, the answer is nothing rather than false, because the
        // values may have been saved all the same.
        co_return now ? std::optional(hasTaken(question, before, savedValues(*now))) : std::nullopt;
    };
    const ChangeResult result = co_await makeChange(ui.clock, change);
    AssistantChange done{Outcome::of(ui, result, assistantText(ui, "saved_success"), assistantText(ui, "save_failed"))};
    if (!result.isDone())
        co_return done;
    const QJsonValue told = result.reply.json["tavu_ai"]; // the service may have corrected the name
    // Without settings in the reply, the config read before the request serves, with the three
    // sent values put in, so that points and picture aren't lost.
    done.config = told.isObject() ? readAssistantConfig(told) : *present;
    if (!told.isObject()) {
        done.config->botName = question["bot_name"].toString();
        done.config->voiceId = question["voice_id"].toString();
        done.config->style = question["style"].toString();
    }
    co_return done;
}

// The request is sent only once, as switching the assistant on costs points.
static Task<Outcome> switchAssistant(Ui ui, ModerationCalls calls, bool active)
{
    Change change;
    change.send = [calls, active] { return calls.postOnce("tavu_ai/set_active", {{"active", active}}); };
    change.holds = [calls, active]() -> Task<std::optional<bool>> {
        const auto now = co_await fetchConfig(calls);
        co_return now ? std::optional(now->isActive == active) : std::nullopt;
    };
    const ChangeResult result = co_await makeChange(ui.clock, change);
    const QString done = ui.text(active ? "admin.report_actions.tavu_ai_start" : "admin.report_actions.tavu_ai_stop");
    co_return Outcome::of(ui, result, done, assistantText(ui, "toggle_failed"));
}

static Task<AssistantChange> carryOut(Ui ui, ModerationCalls calls, AssistantOrder order, UnsavedForms unsaved)
{
    // Read before the first wait, so that the form is kept for the account that gave the order.
    const qint64 account = ui.changes.account();
    // Starts as done, so an order that only switches goes straight on to that step.
    AssistantChange change{Outcome::done({})};
    if (order.edit) {
        const UnsavedForm form{account, savedValues(order.edit->loaded), savedValues(order.edit->wanted)};
        change = co_await mergeAndSave(ui, calls, form, order.view);
        // An open form still holds the user's values. Only when it is closed must they be kept
        // elsewhere.
        if (!change.outcome.isDone() && !order.view) {
            unsaved.keep(calls.matter(RoomAssistant::settings), form);
            change.outcome.text += u'\n' + ui.text("admin.kept_in_panel");
        }
    }
    // After a failed save nothing is switched, or the assistant could start with the old name or
    // voice.
    if (change.outcome.isDone() && order.active)
        change.outcome = co_await switchAssistant(ui, calls, *order.active);
    co_return change;
}

void RoomAssistant::order(const AssistantOrder &order)
{
    if (isBusy() || !m_actions.calls().hasSession())
        return;
    // An absent value differs from false too, so a name is needed for saving alone and for
    // switching on. Only an order that switches off may come with an empty one.
    if (order.edit && order.active != false && order.edit->wanted.botName.isEmpty())
        return m_ui.refuse("admin.tavu_ai.enter_bot_name");
    // Counts code points, not UTF-16 units: forty emoji of two units each make 80 in size(), but
    // 40 here, and pass.
    if (order.edit && order.edit->wanted.botName.toUcs4().size() > longestName)
        return m_ui.refuse("common.text_too_long");
    m_changing.restart(pursue(order));
}

Task<> RoomAssistant::pursue(AssistantOrder order)
{
    // Captures copies and not this, as the order can outlast the panel.
    const auto send = [ui = Ui(m_ui), calls = m_actions.calls().lasting(), order, unsaved = m_unsaved] {
        return carryOut(ui, calls, order, unsaved);
    };
    const auto tell = [ui = Ui(m_ui), order](const AssistantChange &change) {
        const bool isSeen = order.active && order.view && change.outcome.isDone(); // on the button itself
        if (!isSeen)
            change.outcome.tell(ui);
    };
    const AssistantChange change = co_await m_ui.changes.run<AssistantChange>(matter(), send, tell);
    // Only a successful save sets the config, so order.edit has a value here, even if the
    // switching after it failed.
    if (change.config) {
        m_config = change.config;
        Q_EMIT saved(order.edit->wanted);
    }
    if (!order.active)
        co_return;
    // The button must not offer the same again until the settings are loaded, which can also fail.
    if (m_config && change.outcome.isDone())
        m_config->isActive = *order.active;
    // Runs after a failed switch too, since the button should then show what the service really
    // has.
    loadAssistantSettings();
}
