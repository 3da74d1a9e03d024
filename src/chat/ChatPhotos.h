// A photo of the user's own, which he looks at once more before all others do.
#pragma once

#include "chat/Chat.h"
#include "platform/FilePicker.h"
#include "ui/PictureToSend.h"

class ChatPhotos
{
public:
    ChatPhotos(const ChatNeeds &needs, RoomController &room, Chat &chat, FilePicker &files);

private:
    Task<> sendChatPhoto();
    Task<> showBusy();
    Task<QString> choose();
    Task<std::optional<PictureToSend>> prepare(QString path);
    Task<QString> uploadChatPhoto(PictureToSend photo);
    void tell(const QString &key, Failure::Kind reason = Failure::Other) const;

    const ChatNeeds m_needs;
    RoomController &m_room;
    Chat &m_chat;
    FilePicker &m_files;
};
