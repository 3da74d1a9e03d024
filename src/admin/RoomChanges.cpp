#include "RoomChanges.h"

#include "base/FailureTexts.h"
#include "ui/PictureToSend.h"

static constexpr QSize largestImage(300, 300);

RoomChanges::RoomChanges(const Ui &ui, RoomController &room, RoomSession &session, PanelActions &actions, FilePicker &files)
    : m_ui(ui), m_room(room), m_session(session), m_actions(actions), m_files(files)
{
}

void RoomChanges::tell(const Outcome &outcome) const
{
    m_ui.notices.showSnackBar(outcome.text, outcome.color, outcome.shownFor);
}

void RoomChanges::saveRoomSettings(const RoomSettings &settings, const QJsonObject &look)
{
    if (!m_isSaving && m_actions.calls().hasSession())
        m_saving.run(save(settings, look));
}

Task<> RoomChanges::save(RoomSettings settings, QJsonObject look)
{
    m_isSaving = true;
    Q_EMIT changed();
    const ApiReply reply = co_await m_actions.calls().post("update_room_settings", question(settings));
    m_isSaving = false;
    if (reply.isSuccess()) {
        if (settings.chatTemplate != m_session.chatTemplate().chatTemplateId())
            broadcastTemplateUpdate(settings.chatTemplate, look);
        if (m_room.roomIsPremium())
            m_room.setRoomDetails(true, settings.description);
        tell(Outcome::done(m_ui.text("admin.settings_saved_success")));
        Q_EMIT m_actions.changed(); // before the others hear of it: they would take the old settings
    } else {
        tell(Outcome::failed(refusalText(reply, m_ui.text("admin.settings_save_failed"))));
    }
    Q_EMIT changed();
}

// Here, and for everybody in the room. Without a theme it is the one that their programs know by that number.
void RoomChanges::broadcastTemplateUpdate(int id, const QJsonObject &theme)
{
    m_session.chatTemplate().applyRoomTemplate(id, theme.isEmpty() ? std::nullopt : std::optional(readRoomTheme(theme)));
    QJsonObject message{{"type", "template_update"}, {"template_id", id}};
    if (!theme.isEmpty())
        message.insert("template_data", theme);
    m_session.messages().send(message);
}

QJsonObject RoomChanges::question(const RoomSettings &settings) const
{
    QJsonObject question{{"shared_talk_enabled", settings.sharedTalkEnabled},
                         {"camera_mode", settings.cameraMode},
                         {"voice_message_mode", settings.voiceMessageMode},
                         {"room_locked", settings.roomLocked},
                         {"lock_message", settings.lockMessage},
                         {"private_chat_members_only", settings.privateChatMembersOnly},
                         {"welcome_message", settings.welcomeMessage},
                         {"talk_time_visitor", settings.talkTimeVisitor},
                         {"talk_time_member", settings.talkTimeMember},
                         {"talk_time_admin", settings.talkTimeAdmin},
                         {"chat_template", settings.chatTemplate}};
    if (m_room.roomIsPremium())
        question.insert("description", settings.description);
    if (m_session.localUser().localRole() >= 10)
        question.insert("switch_login_enabled", settings.switchLoginEnabled);
    return question;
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
    if (outcome.isDone())
        m_pickedImage.clear();
    tell(outcome);
    Q_EMIT changed();
}

Task<Outcome> RoomChanges::uploadRoomImage(QString path)
{
    const QString googleId = m_session.localUser().localGoogleId();
    if (googleId.isEmpty() || !m_actions.calls().hasSession())
        co_return Outcome::failed(m_ui.text("admin.settings_session_error"));
    PictureToSend picture;
    try {
        picture = co_await makePictureToSend(path, largestImage, 80);
    } catch (const FailureError &error) {
        co_return Outcome::failed(imageUploadErrorMessage(m_ui.texts, error.failure.kind));
    }
    const FileUpload upload{.address = m_actions.calls().addresses().fixedApiUrl("upload_room_image"),
                            .fields = {{"google_id", googleId}},
                            .name = "room_image",
                            .fileName = "room" + picture.ending,
                            .bytes = picture.bytes};
    const ApiReply reply = co_await m_actions.calls().postFile(upload);
    const QString address = reply.json["image_url"].toString();
    if (!reply.isSuccess() || address.isEmpty())
        co_return Outcome::failed(refusalText(reply, m_ui.text("error.upload_image_failed")));
    Q_EMIT m_actions.changed();
    Q_EMIT imageUploaded(address);
    co_return Outcome::done(m_ui.text("admin.settings_image_uploaded"));
}
