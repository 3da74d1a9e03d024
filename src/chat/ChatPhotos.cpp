/*
 * Takes a photo from the user's choice to a sent chat message, as one coroutine that waits for
 * each step in turn: choose, prepare, preview, upload, send. The steps hand back an empty value
 * when there is nothing to go on with, and they have then told the user about failures themselves,
 * so the flow just ends. The recipient is fixed at the start and used to the end.
 */
#include "ChatPhotos.h"

#include "base/FailureTexts.h"
#include "chat/ChatLinks.h"
#include "ui/MemberSignIn.h"

#include <QFileInfo>
#include <QScopeGuard>

using namespace std::chrono_literals;

static constexpr QSize largest(1920, 1920);
// 10,485,760 bytes; a photo of exactly this size is still uploaded.
static constexpr qsizetype mostBytes = 10 * 1024 * 1024;

ChatPhotos::ChatPhotos(const ChatNeeds &needs, RoomController &room, Chat &chat, FilePicker &files)
    : m_needs(needs), m_room(room), m_chat(chat), m_files(files)
{
    needs.openers.offer("chat_photo", {.icon = "photo", .color = 0x2196F3, .text = "chat.more_option.photo"},
                        [this](const QVariantMap &) { m_room.session().flows().run(sendChatPhoto()); });
}

void ChatPhotos::tell(const QString &key, Failure::Kind reason) const
{
    const QVariantMap values{{"error", imageUploadErrorMessage(m_needs.texts, reason)}};
    m_needs.notices.showSnackBar(m_needs.text(key, values), Notices::Failure);
}

Task<> ChatPhotos::sendChatPhoto()
{
    if (!m_room.localUser()->hasRegisteredName()) {
        m_needs.refuse("chat.more_option.registered_only");
        co_return;
    }
    // The user may open another conversation during the upload.
    const PrivateConversation to = m_chat.conversations()->open();
    // Asked before the user takes the trouble to choose, and again after the waits, as the answer
    // may have changed by then.
    if (!m_chat.outgoing()->ensureMaySendTo(to))
        co_return;
    const QString path = co_await choose();
    if (path.isEmpty())
        co_return;
    const std::optional<PictureToSend> photo = co_await prepare(path);
    if (!photo)
        co_return;
    const QVariantMap values{{"picture", QUrl::fromLocalFile(path)}};
    const bool isSure = co_await m_needs.dialogs.confirm("PhotoPreviewDialog", values);
    if (!isSure)
        co_return;
    // Runs when the coroutine is destroyed while it waits. It holds its own copy of Ui, so it
    // needs nothing of this object then.
    auto left = qScopeGuard([ui = Ui(m_needs)] { ui.refuse("chat.photo.left"); }); // when this flow ends in a wait
    const QString address = co_await uploadChatPhoto(*photo);
    if (address.isEmpty()) {
        // The upload has already told the user why, so a second notice is held back.
        left.dismiss();
        co_return;
    }
    co_await m_chat.outgoing()->waitForConnection(to.peerIdentity); // else he would have to choose and upload it again
    left.dismiss();
    if (!m_chat.outgoing()->ensureMaySendTo(to))
        co_return;
    const OutgoingChat::Draft message{.imageUrl = address, .to = to.peerIdentity, .toLabel = to.peerName};
    co_await m_chat.outgoing()->sendChatMessage(message); // tells the user when it fails
}

Task<QString> ChatPhotos::choose()
{
    const auto source = co_await m_needs.dialogs.showAppDialog("PhotoSourceDialog");
    // Only whether there is an answer counts. Without one, the empty path ends the flow without a
    // notice.
    if (!source)
        co_return QString();
    const FileWish wish{.title = m_needs.text("chat.photo.choose"), .endings = FileWish::pictures()};
    co_return co_await m_files.pickFile(wish);
}

// Shown while the picture is prepared and uploaded, which takes long in a slow network.
Task<> ChatPhotos::showBusy()
{
    // The wait comes first, so that quick work doesn't make a dialog flash up.
    co_await m_needs.clock.sleep(300ms);
    const QVariantMap values{{"dismissible", false}, {"focus", false}}; // he writes on meanwhile
    co_await m_needs.dialogs.showAppDialog("LoadingDialog", values);
}

// The path is taken by value, so the coroutine has its own copy across its waits.
Task<std::optional<PictureToSend>> ChatPhotos::prepare(QString path)
{
    // Capital letters in the ending don't matter, as it is compared in lower case.
    if (!FileWish::pictures().contains(QFileInfo(path).suffix().toLower())) {
        tell("chat.photo.select_error", Failure::Unreadable);
        co_return std::nullopt;
    }
    Scope busy;
    busy.run(showBusy());
    try {
        co_return co_await makePictureToSend(path, largest);
    } catch (const FailureError &error) {
        tell("chat.photo.select_error", error.failure.kind);
        co_return std::nullopt;
    }
}

// Returns the photo's address. When it is empty, the user has been told why.
Task<QString> ChatPhotos::uploadChatPhoto(PictureToSend photo)
{
    Scope busy;
    busy.run(showBusy());
    // Measured on the prepared picture, not on the chosen file, and before a session is asked for.
    if (photo.bytes.size() > mostBytes) {
        tell("chat.photo.upload_failed", Failure::FileTooLarge);
        co_return QString();
    }
    const QString token = co_await sessionToAct(m_needs, m_needs.sessionStore);
    if (token.isEmpty()) {
        tell("chat.photo.token_error");
        co_return QString();
    }
    FileUpload upload{.address = m_needs.api.addresses().photoUpload(),
                      .fields = {{"session_token", token}},
                      .name = "photo",
                      .fileName = "photo" + photo.ending,
                      .bytes = photo.bytes,
                      .limit = 30s,
                      .withAppKey = false}; // this page isn't one of the API's calls
    // A number of 0 or less isn't sent at all.
    if (const qint64 room = m_room.roomNumber(); room > 0)
        upload.fields << std::pair("room_number", QString::number(room));
    try {
        const HttpReply reply = co_await m_needs.api.sendFile(upload);
        const QString address = QString::fromUtf8(reply.body).trimmed();
        // Status 200 alone isn't enough: the body must be a web address too. Any other text counts
        // as a failed upload, so it never becomes the message's picture.
        if (reply.status == 200 && isPictureAddress(address))
            co_return address;
        tell("chat.photo.upload_failed");
    } catch (const FailureError &error) {
        tell("chat.photo.upload_failed", error.failure.kind);
    }
    co_return QString();
}
