/*
 * Saves the room's settings and its picture, and tells the people inside what they must learn at
 * once. The free functions do the work at the service with copies of what they need, so they can
 * go on without the form. The methods start them through AccountChanges and handle what belongs to
 * the open room: save() sends messages about changed rules and look, and chooseImage() keeps the
 * picked picture until the room's own can be shown. One key for settings and one for the picture
 * keep each from running twice at a time.
 */
#include "RoomChanges.h"

#include "admin/ContestedValues.h"
#include "base/FailureTexts.h"
#include "ui/PictureToSend.h"

static constexpr QSize largestImage(300, 300);
static constexpr int imageQuality = 80; // of a JPEG, up to 100

namespace {

// Labels for the question whose value shall count, by the keys under which the service knows the
// settings.
const QHash<QString, QString> namesOfSettings{
    {"camera_mode", "admin.settings_camera_permission"},
    {"room_locked", "admin.settings_lock_room"},
    {"lock_message", "admin.settings_lock_message_label"},
    {"private_chat_members_only", "admin.settings_private_chat"},
    {"welcome_message", "admin.settings_welcome_message"},
    {"talk_time_visitor", "admin.settings_visitor_talk_time"},
    {"talk_time_member", "admin.settings_member_talk_time"},
    {"talk_time_admin", "admin.settings_admin_talk_time"},
    {"chat_template", "admin.settings_room_color"},
    {"description", "admin.settings_room_description"},
    {"switch_login_enabled", "admin.settings_switch_login_enable"},
};

// Turns the exception for unreadable settings into an empty result, which a caller must not take
// for settings that are all empty.
std::optional<QJsonObject> readSaved(const QJsonValue &settings)
{
    try {
        return savedValues(readRoomSettingsToChange(settings));
    } catch (const FailureError &) {
        return std::nullopt;
    }
}

struct SavedSettings {
    Outcome outcome;
    QJsonObject settings = {}; // all, as the service has them now
    QJsonObject sent = {};
};

Task<SavedSettings> mergeAndSave(Ui ui, ModerationCalls calls, SettingsToSave form)
{
    const QString failed = ui.text("admin.settings_save_failed");
    const ApiReply reply = co_await calls.post("get_room_settings");
    if (!reply.isSuccess()) {
        // At this point only a question has been sent, so the save certainly hasn't happened.
        // Whatever isn't a refusal is therefore told as not done, and not as unknown.
        const bool isRefused = resultOf(reply) == ChangeResult::Refused;
        const ChangeResult nothing{isRefused ? ChangeResult::Refused : ChangeResult::NotDone, reply};
        co_return SavedSettings{Outcome::of(ui, nothing, {}, failed)};
    }
    SavedSettings saved{Outcome::failed(failed), reply.json["settings"].toObject()};
    auto present = readSaved(saved.settings);
    if (!present)
        co_return saved;
    // What the service leaves out was read as a default value, which would look like a change by somebody else.
    for (const QString &key : present->keys()) {
        // With the loaded value filled in, the loaded and the present form agree on this key, so
        // the merge sees no change by others.
        if (isOptionalSetting(key) && !saved.settings.contains(key))
            present->insert(key, form.loaded[key]);
    }
    const FormMerge merge{form.loaded, form.wanted, *present};
    if (!merge.contested().isEmpty()) {
        const auto decided = co_await askWhose(ui, merge, namesOfSettings, form.view);
        if (!decided) {
            saved.outcome = Outcome::dropped();
            co_return saved;
        }
        // The present values become the new basis, and the service is asked again before anything
        // is sent. If somebody saves while the user is deciding, the next round finds that as
        // well.
        form.loaded = *present;
        form.wanted = *decided;
        co_return co_await mergeAndSave(ui, calls, form);
    }
    QJsonObject question = merge.merged();
    // Taken out after the merge, which compares whole forms. As the keys are then missing from
    // sent too, save() doesn't pass on a description that was never sent.
    for (const QString &key : std::as_const(form.leftOut))
        question.remove(key);

    Change change;
    // The request carries values and not steps, so a repeated one leaves the same settings behind.
    change.tries = 2;
    change.send = [calls, question] { return calls.postOnce("update_room_settings", question); };
    change.holds = [calls, question, before = *present] {
        return calls.look("get_room_settings", [question, before](const QJsonObject &now) {
            const auto values = readSaved(now["settings"]);
            // Settings that can't be read leave the question open. They don't count as a failed
            // save.
            return values ? std::optional(hasTaken(question, before, *values)) : std::nullopt;
        });
    };
    const ChangeResult result = co_await makeChange(ui.clock, change);
    // The sent values are laid over those read before, so settings outside the form keep what the
    // service had. This is done before the result is looked at, so settings counts only when the
    // outcome is done.
    for (const QString &key : question.keys())
        saved.settings.insert(key, question[key]);
    saved.sent = question;
    saved.outcome = Outcome::of(ui, result, ui.text("admin.settings_saved_success"), failed);
    co_return saved;
}

// When he has closed the form meanwhile, it must still have his words the next time.
Task<SavedSettings> saveOrKeep(Ui ui, ModerationCalls calls, SettingsToSave form, UnsavedForms unsaved)
{
    // The account is noted before the first wait, so that the words are kept for the one who wrote
    // them.
    const qint64 account = ui.changes.account();
    SavedSettings saved = co_await mergeAndSave(ui, calls, form);
    if (!saved.outcome.isDone() && !form.view) {
        unsaved.keep(calls.matter(RoomChanges::settings), {account, form.loaded, form.wanted});
        saved.outcome.text += u'\n' + ui.text("admin.kept_in_panel");
    }
    co_return saved;
}

struct SavedImage {
    Outcome outcome;
    QString address = {}; // empty also when the service has the picture, but doesn't tell where
};

// Nothing means that there was no good answer, and an empty string that the service answered
// without naming an address. The upload's check needs that difference.
Task<std::optional<QString>> imageOnService(ModerationCalls calls)
{
    const ApiReply reply = co_await calls.post("get_room_settings");
    co_return reply.isSuccess() ? std::optional(reply.json["settings"]["room_image_url"].toString()) : std::nullopt;
}

Task<SavedImage> uploadRoomImage(Ui ui, ModerationCalls calls, QString googleId, QString path)
{
    PictureToSend picture;
    try {
        // The picture is made before any request, so a file that can't be used fails here and the
        // service is left alone.
        picture = co_await makePictureToSend(path, largestImage, imageQuality);
    } catch (const FailureError &error) {
        co_return SavedImage{Outcome::failed(imageUploadErrorMessage(ui.texts, error.failure.kind))};
    }
    // Agreed: the picture goes to the service's own address, even while the room's other calls go to another server.
    const FileUpload upload{.address = calls.addresses().fixedApiUrl("upload_room_image"),
                            .fields = {{"google_id", googleId}},
                            .name = "room_image",
                            .fileName = "room" + picture.ending,
                            .bytes = picture.bytes};
    // Read before the upload, as the check below can tell a new picture only by comparing
    // addresses.
    const auto before = co_await imageOnService(calls);
    Change change;
    change.send = [calls, upload] { return calls.postFile(upload); };
    change.holds = [calls, before]() -> Task<std::optional<bool>> {
        const auto now = co_await imageOnService(calls);
        // The service may use the same address for every picture, so an unchanged address proves nothing.
        co_return (before && now && now != before) ? std::optional(true) : std::nullopt;
    };
    const ChangeResult result = co_await makeChange(ui.clock, change);
    const QString failed = ui.text("error.upload_image_failed");
    SavedImage saved{Outcome::of(ui, result, ui.text("admin.settings_image_uploaded"), failed),
                     result.reply.json["image_url"].toString()};
    // The upload has succeeded without telling the address, so it is asked for once more. If that
    // fails too, the address stays empty and the outcome stays done.
    if (result.isDone() && saved.address.isEmpty()) {
        const auto now = co_await imageOnService(calls);
        saved.address = now.value_or(QString());
    }
    co_return saved;
}

} // namespace

RoomChanges::RoomChanges(const Ui &ui, RoomController &room, RoomSession &session, PanelActions &actions,
                         FilePicker &files, const UnsavedForms &unsaved)
    : m_ui(ui), m_room(room), m_session(session), m_actions(actions), m_files(files), m_unsaved(unsaved)
{}

bool RoomChanges::isUnderWay(const char *what) const
{
    return m_ui.changes.isUnderWay(m_actions.calls().matter(what));
}

void RoomChanges::saveRoomSettings(const SettingsToSave &form)
{
    // A save that is still under way makes a second click do nothing.
    if (!isSaving() && m_actions.calls().hasSession())
        m_saving.run(save(form));
}

// What the others in the room must learn follows while the user is there. Who enters later learns it from the service.
Task<> RoomChanges::save(SettingsToSave form)
{
    // Only premium rooms send a description, and only users from roles::master upwards send the
    // setting for switching the login. The rest of the form is saved without them.
    if (!m_room.roomIsPremium())
        form.leftOut << "description";
    if (m_session.localUser().localRole() < roles::master)
        form.leftOut << "switch_login_enabled";
    const auto send = [ui = Ui(m_ui), calls = m_actions.calls().lasting(), form, unsaved = m_unsaved] {
        return saveOrKeep(ui, calls, form, unsaved);
    };
    const auto tell = [ui = Ui(m_ui)](const SavedSettings &saved) { saved.outcome.tell(ui); };
    const QString matter = m_actions.calls().matter(settings);
    const SavedSettings saved = co_await m_ui.changes.run<SavedSettings>(matter, send, tell);
    if (!saved.outcome.isDone())
        co_return;
    // These rules bind also who is inside, so the programs there ask the service for them.
    const auto isChanged = [&](const char *key) {
        // Compares with what this form had loaded. A key that was left out counts as unchanged,
        // since nothing was sent for it.
        return saved.sent.contains(QLatin1String(key)) &&
               saved.sent[QLatin1String(key)] != form.loaded[QLatin1String(key)];
    };
    // While the room is locked, it doesn't tell them.
    const bool isUnlocked = isChanged("room_locked") && !saved.sent["room_locked"].toBool();
    // The message names no rule, so one is enough however many have changed. Going from locked to
    // unlocked sends it, and locking alone doesn't.
    if (isChanged("camera_mode") || isChanged("private_chat_members_only") || isUnlocked)
        m_session.messages().send({{"type", "rules_change"}});
    if (saved.sent.contains("description"))
        m_room.setRoomDetails(m_room.roomIsPremium(), saved.sent["description"].toString());
    // The local variable has the same name as the signal, hence this->. The signal comes before
    // the look is sent round, because that waits for the service.
    Q_EMIT this->saved(saved.settings);
    const int look = saved.sent["chat_template"].toInt();
    if (look != m_session.chatTemplate().chatTemplateId())
        co_await broadcastTemplateUpdate(look);
}

// Everybody in the room gets the look that newcomers get from the service.
Task<> RoomChanges::broadcastTemplateUpdate(int id)
{
    ChatTemplate &look = m_session.chatTemplate();
    const int before = look.chatTemplateId();
    co_await look.fetchChatTemplate();
    // save() comes here only when the wanted look differs from the shown one, so an unchanged id
    // means that fetching brought nothing. The wanted id is then applied without any data from the
    // service.
    if (look.chatTemplateId() == before) // there was no answer
        look.applyRoomTemplate(id, std::nullopt);
    // Sent last, so that id and theme are read from the look that is now in force here.
    m_session.messages().send({{"type", "template_update"},
                               {"template_id", look.chatTemplateId()},
                               {"template_data", roomThemeToJson(look.currentRoomTheme())}});
}

void RoomChanges::pickAndUploadRoomImage()
{
    if (!m_choosing.isRunning() && !isUploading())
        m_choosing.run(chooseImage());
}

Task<> RoomChanges::chooseImage()
{
    const FileWish wish{.title = m_ui.text("admin.settings_room_image"), .endings = FileWish::pictures()};
    const QString path = co_await m_files.pickFile(wish);
    // No path means that no file was picked, and nothing needs to be told.
    if (path.isEmpty())
        co_return;
    // Looked up after the file dialog, which can stay open for long, so that the upload uses the
    // identity of this moment.
    const QString googleId = m_session.localUser().localGoogleId();
    if (googleId.isEmpty() || !m_actions.calls().hasSession()) {
        const char *reason = googleId.isEmpty() ? "admin.settings_session_error" : "error.no_session";
        co_return m_ui.refuse(reason, {}, Notices::Failure);
    }
    // Set before the upload, so that the picked picture is there to show while it runs.
    m_pickedImage = QUrl::fromLocalFile(path);
    const auto send = [ui = Ui(m_ui), calls = m_actions.calls().lasting(), googleId, path] {
        return uploadRoomImage(ui, calls, googleId, path);
    };
    const auto tell = [ui = Ui(m_ui)](const SavedImage &image) { image.outcome.tell(ui); };
    const SavedImage image = co_await m_ui.changes.run<SavedImage>(m_actions.calls().matter(picture), send, tell);
    // After a failure the picked picture would be wrong, and with an address it is no longer
    // needed. It stays only when the upload succeeded and the address is unknown, as there is
    // nothing else to show then.
    if (!image.outcome.isDone() || !image.address.isEmpty())
        forgetPickedImage(); // the room's own picture is shown from now on
    if (!image.address.isEmpty())
        Q_EMIT imageUploaded(image.address);
}

void RoomChanges::forgetPickedImage()
{
    m_pickedImage.clear();
    Q_EMIT changed();
}
