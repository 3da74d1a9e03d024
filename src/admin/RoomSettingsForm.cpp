/*
 * Keeps two copies of the room's settings, the ones last loaded and the ones in the fields, and
 * compares them to find unsaved changes. Settings come from the dashboard's reply, from a request
 * of its own or from the reply to a save, and pass through applySettingsToForm(), which has to
 * succeed once before the form counts as known. Edits go to m_settings, except talk times out of
 * range, which wait as text in m_badTimes and block save(). The looks are fetched apart from this,
 * and presets stand in for them until they arrive.
 */
#include "RoomSettingsForm.h"

#include "admin/RoomLooks.h"
#include "base/FormMerge.h"
#include "base/Numbers.h"

namespace {

struct TalkTime {
    const char *key;
    QRgb color;
    int RoomSettings::*seconds;
};
// The index in this table is the row that talkTime(), talkTimeError() and enterTalkTime() take,
// and the key in m_badTimes.
const TalkTime talkTimeRows[] = {
    {"admin.settings_visitor_time", 0x9E9E9E, &RoomSettings::talkTimeVisitor},
    {"admin.settings_member_time", 0x2196F3, &RoomSettings::talkTimeMember},
    {"admin.settings_admin_time", 0xF44336, &RoomSettings::talkTimeAdmin},
};
constexpr int shortestTalk = 10, longestTalk = 600;

} // namespace

RoomSettingsForm::RoomSettingsForm(const PanelNeeds &needs) : m_needs(needs)
{
    connect(&needs.dashboard, &AdminDashboardStore::changed, this, &RoomSettingsForm::takeWhatThePanelKnows);
    connect(needs.room.localUser(), &LocalUser::changed, this, &RoomSettingsForm::changed);
    connect(&needs.ui.changes, &AccountChanges::changed, this, &RoomSettingsForm::changed);
    connect(needs.changes.get(), &RoomChanges::changed, this, &RoomSettingsForm::changed);
    // Both copies get the address, so that an uploaded picture doesn't count as an unsaved change.
    connect(needs.changes.get(), &RoomChanges::imageUploaded, this,
            [this](const QString &address) { m_loaded.roomImageUrl = m_settings.roomImageUrl = address; });
    connect(needs.changes.get(), &RoomChanges::saved, this, &RoomSettingsForm::showSaved);
    m_loadingLooks.run(fetchLooks());
    // The dashboard may have finished loading before this form was made, so its signal can't be
    // relied on alone.
    takeWhatThePanelKnows();
}

// Loading

// Uses the settings that the panel has already loaded. While something is being loaded or saved they are outdated; then
// the panel loads them anew.
void RoomSettingsForm::takeWhatThePanelKnows()
{
    const AdminDashboardStore &panel = m_needs.dashboard;
    // Once the form is known, later signals from the dashboard are ignored, so they can't
    // overwrite what the user is editing.
    if (m_isKnown || m_loading.isRunning() || panel.isLoading() || isSaving() || isUploading())
        return;
    const bool isUpToDate = panel.reply() && panel.errorText().isEmpty();
    if (!isUpToDate || !applySettingsToForm(panel.reply()->value("settings")))
        m_loading.run(fetchRoomSettings());
}

void RoomSettingsForm::reload()
{
    m_errorText.clear();
    m_loading.restart(fetchRoomSettings());
    Q_EMIT changed();
}

Task<> RoomSettingsForm::fetchRoomSettings()
{
    // A reply fetched before a running save has settled could still hold the old values.
    co_await m_needs.ui.changes.settled(m_needs.actions->calls().matter(RoomChanges::settings));
    // Tested after the wait, because the session may have ended meanwhile.
    if (!m_needs.actions->calls().hasSession()) {
        m_errorText = m_needs.ui.text("error.no_session");
    } else {
        const ApiReply reply = co_await m_needs.actions->calls().post("get_room_settings");
        if (!reply.isSuccess() || !applySettingsToForm(reply.json["settings"]))
            m_errorText = m_needs.ui.text("admin.settings_fetch_failed");
    }
    Q_EMIT changed();
}

// Returns false and leaves the form untouched when the settings can't be read.
bool RoomSettingsForm::applySettingsToForm(const QJsonValue &settings)
{
    try {
        m_loaded = readRoomSettingsToChange(settings);
    } catch (const FailureError &) {
        return false;
    }
    // An empty description stays as it is; only a null one is filled in. This has to happen before
    // the copy to m_settings, or the form would seem changed at once.
    if (m_loaded.description.isNull())
        m_loaded.description = m_needs.room.roomDescription();
    m_settings = m_loaded;
    if (!isUploading())
        m_needs.changes->forgetPickedImage(); // others may have changed the picture since
    const auto unsaved =
        m_needs.unsaved.take(m_needs.actions->calls().matter(RoomChanges::settings), m_needs.ui.changes.account());
    if (unsaved)
        layOver(settings.toObject(), {unsaved->loaded, unsaved->wanted, savedValues(m_loaded)});
    m_isKnown = true;
    m_errorText.clear();
    Q_EMIT changed();
    return true;
}

// After a save the form shows the service's values, which include changes by others. What the user has changed since
// he pressed "save" is kept.
void RoomSettingsForm::showSaved(QJsonObject settings)
{
    // Read before applySettingsToForm(), which overwrites m_settings.
    const QJsonObject edited = savedValues(m_settings);
    if (!m_isKnown || !applySettingsToForm(settings))
        return;
    // Example: 60 seconds were sent, he enters 90 during the save, and the service answers 60. The
    // field keeps 90 while m_loaded has 60, so the form still counts as changed.
    layOver(settings, {savedValues(m_sent), edited, savedValues(m_loaded)});
    Q_EMIT changed();
}

// The merged values are put into the complete settings, which are then read anew, so keys outside
// the merge stay as the service sent them.
void RoomSettingsForm::layOver(QJsonObject settings, const FormMerge &form)
{
    const QJsonObject values = form.merged();
    for (const QString &key : values.keys())
        settings.insert(key, values[key]);
    m_settings = readRoomSettings(settings);
}

// Looks

Task<> RoomSettingsForm::fetchLooks()
{
    const auto templates = co_await m_needs.room.chatTemplate()->fetchChatTemplates();
    // Without an answer the presets stay.
    if (!templates)
        co_return;
    m_looks = readRoomLooks(*templates);
    m_areLooksOurs = false;
    Q_EMIT looksChanged();
    Q_EMIT changed();
}

QVariantList RoomSettingsForm::looks() const
{
    QVariantList looks;
    for (const RoomTheme &look : m_looks)
        looks << QVariant::fromValue(look);
    return looks;
}

QString RoomSettingsForm::selectedTemplateName() const
{
    const auto look = std::ranges::find(m_looks, m_settings.chatTemplate, &RoomTheme::id);
    if (look != m_looks.end() && !look->name.isEmpty())
        return look->name;
    // The program shows its first look for a number that it doesn't know.
    return m_areLooksOurs ? m_looks.first().name : m_needs.ui.text("admin.info_not_specified");
}

// Talk times

QVariantList RoomSettingsForm::talkTimes() const
{
    QVariantList rows;
    for (const TalkTime &row : talkTimeRows)
        rows << QVariantMap{{"text", m_needs.ui.text(row.key)}, {"color", QColor(row.color)}};
    return rows;
}

QString RoomSettingsForm::talkTime(int row) const
{
    // An entry that can't be saved is shown as it was typed, not as the last good number.
    return m_badTimes.value(row, QString::number(m_settings.*talkTimeRows[row].seconds));
}

QString RoomSettingsForm::talkTimeError(int row) const
{
    return m_badTimes.contains(row) ? QStringLiteral("%1–%2").arg(shortestTalk).arg(longestTalk) : QString();
}

void RoomSettingsForm::enterTalkTime(int row, const QString &text)
{
    // Text that isn't a whole number counts as 0 and so falls below the range: "abc" and "5" are
    // both kept as typed, while "30" is stored. The range is tested before the cast to int, so a
    // huge number can't wrap into it.
    const qint64 seconds = readWholeNumber(text).value_or(0);
    if (seconds < shortestTalk || seconds > longestTalk) {
        m_badTimes[row] = text;
    } else {
        m_badTimes.remove(row);
        m_settings.*talkTimeRows[row].seconds = int(seconds);
    }
    Q_EMIT changed();
}

// Saving

void RoomSettingsForm::save()
{
    if (!m_badTimes.isEmpty())
        return m_needs.ui.refuse("admin.settings_talk_times");
    // showSaved() compares with this to tell later edits from those that were sent.
    m_sent = m_settings;
    m_needs.changes->saveRoomSettings({savedValues(m_loaded), savedValues(m_settings), this});
}
