#include "RoomChanges.h"

#include "admin/ContestedValues.h"
#include "base/FailureTexts.h"
#include "ui/PictureToSend.h"

static constexpr QSize largestImage(300, 300);
static constexpr int imageQuality = 80; // of a JPEG, up to 100

RoomChanges::RoomChanges(const Ui &ui, RoomController &room, RoomSession &session, PanelActions &actions,
                         FilePicker &files)
    : m_ui(ui), m_room(room), m_session(session), m_actions(actions), m_files(files)
{}

void RoomChanges::saveRoomSettings(const RoomSettings &loaded, const RoomSettings &wanted, const QJsonObject &look)
{
    if (!m_isSaving && m_actions.calls().hasSession())
        m_saving.run(save(loaded, wanted, look));
}

Task<> RoomChanges::save(RoomSettings loaded, RoomSettings wanted, QJsonObject look)
{
    m_isSaving = true;
    Q_EMIT changed();
    const Outcome outcome = co_await mergeAndSave(savedValues(loaded), savedValues(wanted), look);
    m_isSaving = false;
    outcome.tell(m_ui);
    // This must come before `changed`, whose receivers would otherwise take the old settings from the dashboard.
    if (outcome.isDone())
        m_actions.markChanged();
    Q_EMIT changed();
}

static const QHash<QString, QString> namesOfSettings{
    {"camera_mode", "admin.settings_camera_permission"},
    {"room_locked", "admin.settings_lock_room"},
    {"lock_message", "admin.settings_lock_message_label"},
    {"private_chat_members_only", "admin.settings_private_chat"},
    {"welcome_message", "admin.settings_welcome_message"},
    {"talk_time_visitor", "admin.settings_visitor_time"},
    {"talk_time_member", "admin.settings_member_time"},
    {"talk_time_admin", "admin.settings_admin_time"},
    {"chat_template", "admin.settings_room_color"},
    {"description", "admin.settings_room_description"},
    {"switch_login_enabled", "admin.settings_switch_login_enable"},
};

static std::optional<QJsonObject> readSaved(const QJsonValue &settings)
{
    try {
        return savedValues(readRoomSettingsToChange(settings));
    } catch (const FailureError &) {
        return std::nullopt;
    }
}

Task<Outcome> RoomChanges::mergeAndSave(QJsonObject loaded, QJsonObject wanted, QJsonObject look)
{
    const QString failed = m_ui.text("admin.settings_save_failed");
    const ApiReply reply = co_await m_actions.calls().post("get_room_settings");
    if (!reply.isSuccess()) {
        const bool isRefused = resultOf(reply) == ChangeResult::Refused;
        const ChangeResult nothing{isRefused ? ChangeResult::Refused : ChangeResult::NotDone, reply};
        co_return Outcome::of(m_ui, nothing, {}, failed);
    }
    const QJsonObject settings = reply.json["settings"].toObject();
    auto present = readSaved(settings);
    if (!present)
        co_return Outcome::failed(failed);
    // What the service leaves out was read as a default value, which would look like a change by somebody else.
    for (const QString &key : present->keys()) {
        if (isOptionalSetting(key) && !settings.contains(key))
            present->insert(key, loaded[key]);
    }
    const FormMerge form{loaded, wanted, *present};
    const auto merged = co_await mergeAndAsk(m_ui, form, namesOfSettings);
    if (!merged)
        co_return Outcome::dropped();
    QJsonObject question = *merged;
    if (!m_room.roomIsPremium())
        question.remove("description");
    if (m_session.localUser().localRole() < roles::master)
        question.remove("switch_login_enabled");

    Change change;
    change.tries = 2;
    change.send = [this, question] { return m_actions.calls().postOnce("update_room_settings", question); };
    change.holds = [this, question, before = *present] {
        return m_actions.calls().look("get_room_settings", [question, before](const QJsonObject &now) {
            const auto values = readSaved(now["settings"]);
            return values ? std::optional(hasTaken(question, before, *values)) : std::nullopt;
        });
    };
    const ChangeResult result = co_await makeChange(m_ui.clock, change);
    if (result.isDone())
        takeSaved(settings, question, wanted["chat_template"] == question["chat_template"] ? look : QJsonObject());
    co_return Outcome::of(m_ui, result, m_ui.text("admin.settings_saved_success"), failed);
}

void RoomChanges::takeSaved(QJsonObject settings, const QJsonObject &question, const QJsonObject &look)
{
    for (const QString &key : question.keys())
        settings.insert(key, question[key]);
    const int chatTemplate = question["chat_template"].toInt();
    if (chatTemplate != m_session.chatTemplate().chatTemplateId())
        broadcastTemplateUpdate(chatTemplate, look);
    if (question.contains("description"))
        m_room.setRoomDetails(m_room.roomIsPremium(), question["description"].toString());
    Q_EMIT saved(settings);
}

// Changes the room's look here and for everybody in the room. Without `theme`, the programs use their
// own theme of that number.
void RoomChanges::broadcastTemplateUpdate(int id, const QJsonObject &theme)
{
    m_session.chatTemplate().applyRoomTemplate(id,
                                               theme.isEmpty() ? std::nullopt : std::optional(readRoomTheme(theme)));
    QJsonObject message{{"type", "template_update"}, {"template_id", id}};
    if (!theme.isEmpty())
        message.insert("template_data", theme);
    m_session.messages().send(message);
}

void RoomChanges::pickAndUploadRoomImage()
{
    if (!m_choosing.isRunning())
        m_choosing.run(chooseImage());
}

Task<> RoomChanges::chooseImage()
{
    const FileWish wish{.title = m_ui.text("admin.settings_room_image"), .endings = FileWish::pictures()};
    const QString path = co_await m_files.pickFile(wish);
    if (path.isEmpty())
        co_return;
    m_pickedImage = QUrl::fromLocalFile(path);
    m_isUploading = true;
    Q_EMIT changed();
    const Outcome outcome = co_await uploadRoomImage(path);
    m_isUploading = false;
    m_pickedImage.clear(); // the room's own picture is shown from now on
    outcome.tell(m_ui);
    Q_EMIT changed();
}

Task<Outcome> RoomChanges::uploadRoomImage(QString path)
{
    const QString googleId = m_session.localUser().localGoogleId();
    if (googleId.isEmpty() || !m_actions.calls().hasSession())
        co_return Outcome::failed(m_ui.text("admin.settings_session_error"));
    PictureToSend picture;
    try {
        picture = co_await makePictureToSend(path, largestImage, imageQuality);
    } catch (const FailureError &error) {
        co_return Outcome::failed(imageUploadErrorMessage(m_ui.texts, error.failure.kind));
    }
    // Agreed: the picture goes to the service's own address, even while the room's other calls go to another server.
    const FileUpload upload{.address = m_actions.calls().addresses().fixedApiUrl("upload_room_image"),
                            .fields = {{"google_id", googleId}},
                            .name = "room_image",
                            .fileName = "room" + picture.ending,
                            .bytes = picture.bytes};
    const auto before = co_await imageOnService();
    Change change;
    change.send = [this, upload] { return m_actions.calls().postFile(upload); };
    change.holds = [this, before]() -> Task<std::optional<bool>> {
        const auto now = co_await imageOnService();
        // The service may use the same address for every picture, so an unchanged address proves nothing.
        co_return (before && now && now != before) ? std::optional(true) : std::nullopt;
    };
    const ChangeResult result = co_await makeChange(m_ui.clock, change);
    QString address = result.reply.json["image_url"].toString();
    if (result.isDone() && address.isEmpty())
        address = (co_await imageOnService()).value_or(QString());
    if (result.isDone() && address.isEmpty())
        co_return Outcome::failed(m_ui.text("error.upload_image_failed"));
    if (result.isDone()) {
        m_actions.markChanged();
        Q_EMIT imageUploaded(address);
    }
    co_return Outcome::of(m_ui, result, m_ui.text("admin.settings_image_uploaded"),
                          m_ui.text("error.upload_image_failed"));
}

Task<std::optional<QString>> RoomChanges::imageOnService() const
{
    const ApiReply reply = co_await m_actions.calls().post("get_room_settings");
    co_return reply.isSuccess() ? std::optional(reply.json["settings"]["room_image_url"].toString()) : std::nullopt;
}
